import { fetchPage } from '../../../../app/query';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import type { SaleReturn, SaleReturnRow } from '../../../../records/saleReturn';
import { OneTimePost } from '../../../../services/documents/OneTimePost';
import { busy, showError, texts } from '../../../../services/ui';

const t = texts('pages', 'returnSubmission');

/** The way of a return to the server. A new one is never saved twice. */
export class ReturnSubmission {
  private readonly post = new OneTimePost();

  /** Answers whether the server has taken it; if not, the user has been told. */
  async send(saleReturn: SaleReturn): Promise<boolean> {
    const saved = this.post.mayBeDone ? await busy(findSaved(saleReturn), t('正在确认退货单是否已保存')) : null;
    if (saved === undefined) return false;
    // What has been changed since is a change of the one that the server has.
    const cSaleReturnNo = saleReturn.cSaleReturnNo || saved || undefined;
    const params = { saleReturn: { ...saleReturn, cSaleReturnNo } };
    const reply = cSaleReturnNo
      ? await rest.postData({ url: router.HTTP_SALERETURN_MODIFY, params, showPreloader: true, error: showError })
      : await this.post.send(router.HTTP_SALERETURN_SAVE, params);
    return !!reply;
  }
}

/**
 * Looks for a new return among the latest ones: its lines keep their keys. Answers with its number, with null when it
 * isn't there, and with nothing when the server doesn't answer: the user has been told.
 */
async function findSaved({ oSaleReturnDetails }: SaleReturn): Promise<string | null | undefined> {
  const keys = new Set(oSaleReturnDetails.map(({ idkey }) => idkey));
  const latest = await fetchPage<SaleReturnRow>({
    url: router.HTTP_SALERETURN_LISTSCHEMA,
    within: 'querySchema',
    conditions: [],
    pageSize: 5,
  });
  if (!latest) return undefined;
  for (const { cSaleReturnNo } of latest.rows) {
    const reply = await rest.getJSON<SaleReturn>({
      url: router.HTTP_SALERETURN_GETSALERETURNBYSALERETURNNO,
      params: { cSaleReturnNo },
      isAwaited: true,
      error: showError,
    });
    if (!reply) return undefined;
    if (reply.data.oSaleReturnDetails.some(({ idkey }) => keys.has(idkey))) return cSaleReturnNo!;
  }
  return null;
}
