/*
 * Holds the form for a new or stored refund: customer and organisations in parties, the other
 * fields and the proofs in typed. Edits to typed go through set, which also has the page drawn
 * again. On saving, problem() comes first, and then saving() lays both parts over the saved
 * refund.
 */
import { router } from '../../app/router';
import { isKept } from '../../pages/payments/pay/payVoucher';
import { proofGrid } from '../../pages/payments/pay/proofs';
import { customerNameIn } from '../../records/customerInList';
import { type PaymentAttachment, type PaymentDetail, paymentStatus, type RefundRow } from '../../records/payment';
import { twinIn } from '../../services/documents/DocumentSaving';
import { BillParties } from '../../services/pickers/billParties/BillParties';
import { chipsField, html, textField, texts } from '../../services/ui';
import { type Option, withStored } from './options';
import type { VoucherForm } from './VoucherEditor';

const t = texts('corpPages', 'refundForm');

interface Options {
  directions: Option[];
  ways: Option[];
}

interface Typed {
  amount: string;
  direction?: string;
  way?: string;
  remark: string;
  proofs: PaymentAttachment[];
}

/** Looks for a new refund of the same amount for the same customer. */
const findTwin = (customer: string, amount: string) =>
  twinIn<RefundRow>(
    { url: router.HTTP_REFUND_GETREFUNDLISTSCHEMA, within: 'querySchema', conditions: [] },
    (refund) =>
      Number(refund.iPayMentStatusCode) === paymentStatus.waiting &&
      customerNameIn(refund) === customer &&
      Number(refund.iAmount) === Number(amount),
    ({ cPayNo: number, dPayCreateDate: createDate }) => ({ number, createDate }),
  );

/** Money that goes back to a customer. */
export class RefundForm implements VoucherForm {
  private readonly parties: BillParties;
  private readonly options: Options;
  private readonly typed: Typed;

  constructor(
    private readonly changed: () => void,
    { directions, ways }: Options,
    private readonly saved?: PaymentDetail,
  ) {
    this.parties = new BillParties(changed);
    // A new refund starts with the first direction and the first way, or with none where a list is
    // empty.
    if (!saved) {
      this.options = { directions, ways };
      this.typed = { amount: '', direction: directions[0]?.value, way: ways[0]?.value, remark: '', proofs: [] };
      return;
    }
    const { agent, oAgent, bizId = 0, iAmount, cRefundPayDirection: direction, cRefundPayDirectionName } = saved;
    const { iSettlementId, cSettlementWay, remark, lsPaymentAttachments } = saved;
    this.options = {
      directions: withStored(directions, direction, cRefundPayDirectionName),
      ways: withStored(ways, iSettlementId, cSettlementWay),
    };
    // The id and the empty name only stand in where oAgent lacks them, as its own fields are
    // spread over them. bizId is set last: the customer's own, else that of the refund, else 0.
    // With none in oAgent and 5 in the refund it is 5.
    this.parties.restore({ id: agent, cName: '', ...oAgent, bizId: oAgent?.bizId ?? bizId }, saved);
    // The way is held as text, so a stored 12 becomes "12"; a missing, null or 0 id means that
    // none is chosen.
    this.typed = {
      amount: String(iAmount ?? ''),
      direction,
      way: iSettlementId ? String(iSettlementId) : undefined,
      remark: remark ?? '',
      proofs: lsPaymentAttachments ?? [],
    };
  }

  private set(part: Partial<Typed>) {
    Object.assign(this.typed, part);
    this.changed();
  }

  problem() {
    // The customer and organisations are checked first, so a missing amount is told only once they
    // are in order.
    return this.parties.problem() ?? (this.typed.amount ? undefined : t('请输入退款金额'));
  }

  saving() {
    const { amount, direction, way, remark, proofs } = this.typed;
    // Relies on problem() having passed, which is what makes sure of a customer.
    const oAgent = this.parties.customer!;
    // Fields that the form does not show are kept from the saved refund. Proofs that isKept turns
    // down are left out, and actionStatus is taken off the others, so it is not sent.
    const refund = {
      ...this.saved,
      oAgent,
      bizId: oAgent.bizId,
      agent: oAgent.id,
      ...this.parties.organisationIds(),
      iAmount: amount,
      cRefundPayDirection: direction,
      cVoucherType: 'NORMAL',
      iSettlementId: way,
      remark,
      lsPaymentAttachments: proofs.filter(isKept).map(({ actionStatus, ...proof }) => proof),
    };
    // The voucher is the bare refund, while the request wants it under the name refund. Only a new
    // refund is compared with others, as a stored one could be taken for its own twin.
    return {
      url: router.HTTP_REFUND_SAVE,
      voucher: refund,
      params: { refund },
      findTwin: this.saved ? undefined : () => findTwin(oAgent.cName, amount),
    };
  }

  /**
   * The customer of a stored refund can't be changed. An edit of the proofs is applied to the list
   * as it is when the edit arrives, not as it was drawn, so that a late one does not undo those
   * before it.
   */
  view(isChecked: boolean) {
    const { amount, direction, way, remark, proofs } = this.typed;
    return html`
      <section class="card">
        ${this.parties.customerField({ readOnly: !!this.saved, isChecked })}
        ${this.parties.organisationFields({ isChecked })}
        ${textField({
          label: t('退款金额'),
          value: amount,
          hint: t('￥0'),
          required: true,
          isChecked,
          keyboard: 'decimal',
          decimals: 2,
          changed: (text) => this.set({ amount: text }),
        })}
        ${chipsField({
          label: t('退款去向'),
          items: this.options.directions,
          value: direction,
          choose: (value) => this.set({ direction: value }),
        })}
        ${chipsField({
          label: t('结算方式'),
          items: this.options.ways,
          value: way,
          choose: (value) => this.set({ way: value }),
        })}
        ${textField({
          label: t('备注'),
          value: remark,
          placeholder: t('255字以内'),
          long: true,
          maxLength: 255,
          tooLong: t('最多只能输入255个字'),
          changed: (text) => this.set({ remark: text }),
        })}
      </section>
      ${proofGrid(proofs, (edit) => this.set({ proofs: edit(this.typed.proofs) }))}`;
  }
}
