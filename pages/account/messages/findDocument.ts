import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { type DocumentKind, documentPage } from '../../../services/documents/documentPages';
import { busy, showError, texts, toast } from '../../../services/ui';

const t = texts('pages', 'findDocument');

/** The documents that messages are about, and what answers whether one is still there. */
const kinds: Record<string, { kind: DocumentKind; url?: string; key?: string }> = {
  ORDER: { kind: 'order', url: router.HTTP_ORDER_GETDETAILFLOW, key: 'cOrderNo' },
  SALERETURN: { kind: 'saleReturn', url: router.HTTP_SALERETURN_GETSALERETURNBYSALERETURNNO, key: 'cSaleReturnNo' },
  PAYMENT: { kind: 'payment', url: router.HTTP_PAYMENT_GETPAYMENTDETAIL, key: 'cPayNo' },
  REFUND: { kind: 'refund', url: router.HTTP_REFUND_GETREFUNDDETAIL, key: 'cPayNo' },
  REBATE: { kind: 'rebate', url: router.HTTP_REBATE_LOAD },
  EXPENSEORDER: { kind: 'expenseOrder' },
};

/** The page of the document that a message is about. The user is told when there is none. */
export async function findDocument(type: string, number: string): Promise<string | undefined> {
  const found = kinds[type];
  if (!found) {
    toast(t('暂不支持该类型单据查看,未来版本会支持'), 'tips');
    return undefined;
  }
  const { kind, url, key } = found;
  if (url) {
    const reply = await busy(
      rest.getJSON<unknown>({
        url: format(url, number),
        params: key ? { [key]: number } : undefined,
        error: showError,
        isAwaited: true,
      }),
    );
    if (reply && !reply.data) toast(t('该单据已删除！'), 'tips');
    if (!reply?.data) return undefined;
  }
  return documentPage(kind, number);
}
