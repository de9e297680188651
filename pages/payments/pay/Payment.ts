import { option, unitOption } from '../../../app/options';
import type { PageQuery } from '../../../app/Screen';
import { session, sideInUse } from '../../../app/session';
import { qzFormatDate } from '../../../records/date';
import type { Numeric } from '../../../records/decimal';
import { type PayableDocument, type PaymentDetail, type PayType, payType } from '../../../records/payment';
import { hasSalesOrgs, type Seller } from '../../../services/business/sellers';
import type { OfUnit } from '../../../services/goods/productView';
import { savedCard } from './bankCards';
import { type HandedOver, readHandedOver } from './handedOver';
import { amountDue, isSameMoney, type Purpose, usesPrepaid } from './payRules';
import { type PayForm, payerId, type Situation } from './payVoucher';
import { marked } from './proofs';

/** What the screen needs to know before anything can be entered. */
export interface Subject {
  /** The document to pay, or the voucher to change. */
  document?: PayableDocument;
  voucher?: PaymentDetail;
  /** Who may get money that is paid ahead. */
  units?: Seller[];
}

export const purposeOf = ({ orderNo, cPayNo }: PageQuery): Purpose =>
  orderNo ? 'document' : cPayNo ? 'voucher' : 'free';

const dayOf = (date?: string): string => qzFormatDate(date, 'yyyy-MM-dd') ?? '';

const isSame = (one?: Numeric, other?: Numeric): boolean => String(one) === String(other);

/** The payment that is being written: what it is for, and what stands on the screen. */
export class Payment {
  document?: PayableDocument;
  readonly voucher?: PaymentDetail;
  readonly form: PayForm;
  readonly handedOver: HandedOver;
  private readonly units: Seller[];
  /** What had been entered before a channel took all that is due. */
  private entered?: string;
  /** The user has begun to pay the document online: what has been paid of it since may be the part that he has entered. */
  hasBegun = false;

  constructor(
    { document, voucher, units = [] }: Subject,
    readonly offered: PayType[],
    private readonly query: PageQuery,
    private readonly changed: () => void,
  ) {
    this.document = document;
    this.voucher = voucher;
    this.units = units;
    this.handedOver = readHandedOver(query.thirdParam);
    this.form = this.newForm();
  }

  set(values: Partial<PayForm>): void {
    Object.assign(this.form, values);
    this.changed();
  }

  /** Takes over the document as it is now. Answers whether nothing has been paid of it since, nor its price changed. */
  renew(document: PayableDocument): boolean {
    const before = this.document!;
    const isUntouched = isSameMoney(document, before);
    this.document = document;
    if (!isUntouched) {
      this.entered &&= this.stillDue(this.entered, before);
      this.set({ amount: this.stillDue(this.form.amount, before), prepaid: undefined });
    }
    return isUntouched;
  }

  /** A part that was entered stays while so much is due. Who pays all that was due pays all that is due now. */
  private stillDue(amount: string, before: PayableDocument): string {
    const due = amountDue(this.document!);
    const mayBePaid = this.hasBegun && !isSame(this.document!.paidMoney, before.paidMoney);
    const isPart = !mayBePaid && Number(amount) !== Number(amountDue(before)) && Number(amount) <= Number(due);
    return isPart ? amount : due;
  }

  /** Some channels pay a document as a whole. Who leaves them finds again what he has entered. */
  payAll(isAll: boolean): void {
    const { entered, form } = this;
    this.entered = isAll ? (entered ?? form.amount) : undefined;
    const amount = isAll ? amountDue(this.document!) : entered;
    if (amount !== undefined) this.set({ amount });
  }

  /** Goes on with what was written when the last login ended. An amount that isn't due any more is none of it. */
  resume({ form, document, entered = form.amount }: Payment): void {
    const amount = document && !isSameMoney(document, this.document!) ? this.form.amount : entered;
    Object.assign(this.form, form, { amount }, usesPrepaid(form.type) && { type: this.form.type, prepaid: undefined });
  }

  /** What has been stored of it on the server. */
  get known(): PayableDocument | PaymentDetail | undefined {
    return this.document ?? this.voucher;
  }

  /** Who gets the money: all amounts are in his currency. */
  get payee(): OfUnit {
    return this.known ?? { bizId: Number(this.form.payer.bizId) };
  }

  get payerId(): Numeric | undefined {
    return payerId(this.form, this.situation);
  }

  /** The page that led here lets nobody change this field. */
  isSettled(name: string): boolean {
    return this.handedOver.disableFields.includes(name);
  }

  get situation(): Situation {
    const { context, iAgentId, insteadAgent } = session;
    const side = sideInUse();
    const purpose = purposeOf(this.query);
    const unit = this.units.find(({ id }) => isSame(id, this.form.unit?.id));
    return {
      purpose,
      orderNo: this.query.orderNo,
      document: this.document,
      voucher: this.voucher,
      side,
      customerId: { company: undefined, onBehalf: iAgentId, customer: context?.agentId }[side],
      bizId: context?.bizId,
      showsUnits: !!context?.isMultBiz && side === 'customer',
      showsOrgs: !!context?.isShowOrgs && (purpose !== 'free' || hasSalesOrgs(unit)),
      needsProof: !!unitOption(side === 'company' ? insteadAgent?.bizId : context?.bizId, 'PAYMENTACCESSORYEXIST'),
    };
  }

  private newForm(): PayForm {
    const { document, voucher, handedOver } = this;
    const { agent, amount, bizId } = this.query;
    const unit = this.usualUnit();
    const wished = handedOver.payType ?? voucher?.iPayType ?? payType.offline;
    const payer = this.known?.oAgent ?? { ...agent, ...(handedOver.agent && { id: handedOver.agent }) };
    return {
      type: this.offered.find((type) => isSame(type, wished)),
      amount: document ? amountDue(document) : String(voucher?.iAmount ?? handedOver.amount ?? amount ?? ''),
      // An order from several suppliers names none of them.
      payer: { ...payer, bizId: unit?.id || payer.bizId || bizId || session.context?.bizId },
      unit,
      voucherType: voucher?.cVoucherType ?? 'NORMAL',
      payDate: dayOf(voucher?.dPayFinishDate),
      receiptDate: dayOf(voucher?.dReceiptDate),
      payerCard: savedCard(voucher?.iAgentFinanId, voucher?.oAgentFinancial),
      payeeCard: savedCard(voucher?.iCorpFinanId, voucher?.oCorpFinancial),
      typedDefines: {},
      remark: voucher?.remark ?? '',
      proofs: marked(voucher?.lsPaymentAttachments ?? []),
    };
  }

  /** Who gets money that is paid ahead, until the user chooses somebody else. */
  private usualUnit(): Seller | undefined {
    const { relations, currentRelationId } = session.context ?? {};
    const relation = option('ORDERSHOWWAY') ? undefined : relations?.find(({ id }) => id === currentRelationId);
    const wished = [this.handedOver.bizId, this.query.bizId, relation?.bizId];
    const found = wished.map((bizId) => this.units.find(({ id }) => isSame(id, bizId)));
    return found.find(Boolean) ?? this.units[0];
  }
}
