/*
 * Opens the refund form, empty or for the stored refund whose number is in the page's query. read
 * gathers the refund and both lists of choices, and VoucherEditor does the checking and saving
 * with the form.
 */
import { publish } from '../../app/pageLoader';
import { router } from '../../app/router';
import type { PaymentDetail } from '../../records/payment';
import { StoredDocument } from '../../services/documents/StoredDocument';
import { storedKinds, type WrittenPayment } from '../../services/documents/storedKinds';
import { texts } from '../../services/ui';
import { fetchOptions } from './options';
import { RefundForm } from './RefundForm';
import { VoucherEditor } from './VoucherEditor';

const t = texts('corpPages', 'refundOrderModify');

/** Money that the supplier gives back, written or changed by a manager. */
export class RefundOrderModifyController extends VoucherEditor<RefundForm, WrittenPayment> {
  protected readonly stored = new StoredDocument(storedKinds.payment);

  protected title() {
    return this.page.query.cPayNo ? t('编辑退款单') : t('新增退款单');
  }

  protected async read() {
    const { cPayNo } = this.page.query;
    // The three loads don't need each other's results, so they run side by side.
    const [saved, directions, ways] = await Promise.all([
      cPayNo
        ? this.stored.read<PaymentDetail>(router.HTTP_REFUND_GETREFUNDDETAIL, { cPayNo }, this.refused)
        : undefined,
      fetchOptions(router.HTTP_REFUND_GETREFUNDPAYDIRECTIONS),
      fetchOptions(router.HTTP_BASE_GETSETTLEMENTWAYLIST),
    ]);
    // null is passed on before the next check, which would make it undefined. There, one list that
    // failed to load is enough to give no form, since the form needs both.
    if (saved === null) return null;
    if ((cPayNo && !saved) || !directions || !ways) return undefined;
    return this.unsaved.begin(saved) ?? new RefundForm(this.changed, { directions, ways }, saved);
  }
}
publish({ RefundOrderModifyController });
