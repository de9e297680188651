import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { PaymentDetail } from '../../records/payment';
import { readUnmasked } from '../../services/documents/DocumentScreen';
import { showError, texts } from '../../services/ui';
import { RefundForm } from './RefundForm';
import { VoucherEditor } from './VoucherEditor';

const t = texts('pages', 'refundOrderModify');

const fetchList = async <Row>(url: string) =>
  (await rest.getJSON<Row[] | null>({ url, isAwaited: true, error: showError }))?.data;

/** Money that the supplier gives back, written or changed by a manager. */
export class RefundOrderModifyController extends VoucherEditor<RefundForm> {
  protected title() {
    return this.page.query.cPayNo ? t('编辑退款单') : t('新增退款单');
  }

  protected async read() {
    const { cPayNo } = this.page.query;
    const [saved, directions, ways] = await Promise.all([
      cPayNo ? readUnmasked<PaymentDetail>(router.HTTP_REFUND_GETREFUNDDETAIL, { cPayNo }) : undefined,
      fetchList<{ name: string; value: string }>(router.HTTP_REFUND_GETREFUNDPAYDIRECTIONS),
      fetchList<{ id: number; name: string }>(router.HTTP_BASE_GETSETTLEMENTWAYLIST),
    ]);
    if (saved === null) return null;
    if ((cPayNo && !saved) || !directions || !ways) return undefined;
    const options = {
      directions: directions.map(({ name, value }) => ({ text: name, value })),
      ways: ways.map(({ id, name }) => ({ text: name, value: String(id) })),
    };
    return new RefundForm(this.changed, options, saved);
  }
}
publish({ RefundOrderModifyController });
