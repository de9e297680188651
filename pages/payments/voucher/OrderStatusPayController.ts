/*
 * Shows one payment voucher and carries out what its reader can do with it. Reading fetches the
 * voucher together with the definitions of its extra fields, and the view needs both. The buttons
 * come from voucherButtons, and each press goes through run, which checks that a voucher is there
 * and picks the action by its kind. The same voucher is worded for the supplier or for the
 * customer, depending on who reads it and how he got here.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { actsForCompany, isStaff } from '../../../app/session';
import { open } from '../../../app/views';
import { archive, type FieldDefinition, fieldsOnForm } from '../../../records/defines';
import { type PaymentDetail, paymentStatus } from '../../../records/payment';
import { actionBar } from '../../../services/documents/actionBar';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { html, navbar, oneAtATime, showError, texts, toast, when } from '../../../services/ui';
import { settle } from '../pay/begunPayments';
import { reader } from '../reader';
import { type VoucherAction, voucherButtons } from './voucherButtons';
import { voucherView } from './voucherView';

const t = texts('pages', 'orderStatusPay');

/** Money that a customer has paid: where it stands, where it went, and what can be done about it. */
export class OrderStatusPayController extends DocumentScreen<PaymentDetail> {
  /**
   * Kept beside the document, since read() can return only the voucher. Empty until the first
   * reading is through.
   */
  private defines: FieldDefinition[] = [];

  protected async read() {
    const { cPayNo } = this.page.query;
    // The two requests don't depend on each other and run side by side.
    const [voucher, defines] = await Promise.all([
      this.readMoney(router.HTTP_PAYMENT_GETPAYMENTDETAIL, { cPayNo }),
      this.readDefines(),
    ]);
    // Set before the voucher is returned, so that the definitions are in place when it is drawn.
    this.defines = defines;
    // Only a confirmed voucher settles the payment begun under this number; in other states it is
    // left alone.
    if (voucher?.iPayMentStatusCode === paymentStatus.confirmed) settle(cPayNo);
    return voucher;
  }

  private async readDefines(): Promise<FieldDefinition[]> {
    const url = format(router.HTTP_ORDER_GETDEFINES, archive.payment);
    const reply = await rest.getJSON<FieldDefinition[] | null>({ url, error: showError });
    // A failed request or null data gives an empty list, and the voucher is then shown without its
    // extra fields.
    return fieldsOnForm(reply?.data ?? [], actsForCompany());
  }

  private async edit({ cPayNo, salesOrgId, bizId }: PaymentDetail) {
    // URLSearchParams encodes the values. A missing organisation or business is sent as an empty
    // text, as String() alone would write "undefined" or "null" into the address.
    const query = new URLSearchParams({
      type: 'payment',
      cPayNo,
      orgId: String(salesOrgId ?? ''),
      bizId: String(bizId ?? ''),
    });
    await open(`pages/newpaybill.html?${query}`, {}, { replace: true });
  }

  private readonly run = oneAtATime(async (kind: VoucherAction) => {
    const voucher = this.document;
    // The requests below name the voucher by its id, not by the cPayNo of the address, so nothing
    // can be done without one.
    if (!voucher?.id) {
      toast(t('未获取到单据信息'), 'tips');
      return;
    }
    const params = { paymentId: voucher.id };
    // Functions, so that only the chosen one runs. The record type makes the compiler ask for an
    // entry when VoucherAction grows.
    const actions: Record<VoucherAction, () => unknown> = {
      edit: () => this.edit(voucher),
      delete: () =>
        this.act({
          question: t('是否确定要删除此条支付单信息？'),
          url: router.HTTP_PAYMENT_DEL,
          params,
          done: t('删除成功'),
        }),
      // The reason for the rejection is known only once reject() calls back, so it is added to the
      // shared params there.
      reject: () => this.reject((cMemo) => ({ url: router.HTTP_PAYMENT_OPPOSE, params: { ...params, cMemo } })),
      agree: () =>
        this.act({
          url: router.HTTP_PAYMENT_CONFIRM,
          params,
          done: t('确认成功!'),
          agreed: ({ iAmount }) => iAmount,
        }),
      backConfirm: () => this.act({ url: router.HTTP_PAYMENT_BACK, params, done: t('弃审成功') }),
    };
    await actions[kind]();
  });

  view() {
    // A manager must know whose money it is, also when a message has led him here.
    const asSupplier = actsForCompany() || (isStaff() && this.page.query.fromCorp === 'true');
    return html`
      ${navbar({ title: asSupplier ? t('收款单详情') : t('账单详情') })}
      <div class="page-content">${this.content((voucher) => voucherView(voucher, this.defines, asSupplier))}</div>
      ${when(this.document, () => this.bar(this.document!))}`;
  }

  /**
   * The reader is asked for at each drawing, so the buttons follow his present rights.
   */
  private bar(voucher: PaymentDetail) {
    return actionBar(voucherButtons(voucher, reader()), this.run);
  }
}
publish({ OrderStatusPayController });
