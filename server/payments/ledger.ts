import { FloatCalc, sum } from '../../records/decimal';
import { type PaidDocument, type PaymentDetail, type PayStatus, paymentStatus } from '../../records/payment';
import { now } from '../dates';
import { nextId } from '../ids';
import type { World } from '../world';

/** What follows from the ledger instead of standing in it. */
type Derived =
  | 'iUsedMoney'
  | 'iNotUsedMoney'
  | 'lsPaymentVerifications'
  | 'oPaymentStatus'
  | 'oPayType'
  | 'oAgent'
  | 'cPayBusinessCode'
  | 'agent';

/** Money that came from a customer, or that the supplier gave back to him. */
export interface Voucher extends Omit<PaymentDetail, Derived> {
  iAgentId: number;
  bizId: number;
  iAmount: number;
}

/** A part of a voucher's money that went into a document. */
export interface Use {
  id: number;
  paymentId: number;
  cVoucherNo: string;
  iAmount: number;
  dPayDate: string;
}

/**
 * All money there is. Nobody books a balance, a rest or a pay status: they are asked for below and follow from these
 * entries and from the documents, so that they can't disagree.
 */
export interface Ledger {
  vouchers: Voucher[];
  uses: Use[];
}

/** What an order, an expense order or a delivery asks to be paid. */
export interface Payable {
  cVoucherType: PaidDocument;
  cVoucherNo: string;
  iAgentId: number;
  bizId?: number;
  salesOrgId?: number;
  total: number;
  /** Rebates that count as paid. */
  rebates: number;
  /** Rejected or cancelled: the money that went into it is free again. */
  isClosed: boolean;
}

export function payableOf(world: World, cVoucherNo: string): Payable | undefined {
  const order = world.orders.find(({ cOrderNo }) => cOrderNo === cVoucherNo);
  if (order) {
    const { iAgentId, bizId, salesOrgId, fPayMoney = 0, fRebateCashMoney = 0, cStatusCode } = order;
    const amounts = { total: Number(fPayMoney), rebates: Number(fRebateCashMoney) };
    const isClosed = cStatusCode === 'OPPOSE';
    return { cVoucherType: 'ORDER', cVoucherNo, iAgentId, bizId, salesOrgId, ...amounts, isClosed };
  }
  const expense = world.expenseOrders.find(({ expenseOrderNo }) => expenseOrderNo === cVoucherNo);
  if (expense) {
    const { agentId: iAgentId, bizId, salesOrgId, price, statusCode } = expense;
    const amounts = { total: Number(price), rebates: 0 };
    const isClosed = statusCode === 'CANCEL';
    return { cVoucherType: 'EXPENSEORDER', cVoucherNo, iAgentId, bizId, salesOrgId, ...amounts, isClosed };
  }
  const delivery = world.deliveries.find(({ cDeliveryNo }) => cDeliveryNo === cVoucherNo);
  if (!delivery) return;
  const { iAgentId, bizId, salesOrgId, fPayMoney } = delivery;
  const amounts = { total: Number(fPayMoney), rebates: 0 };
  return { cVoucherType: 'SHIPPING', cVoucherNo, iAgentId, bizId, salesOrgId, ...amounts, isClosed: false };
}

const isOpen = (world: World, { cVoucherNo }: Use): boolean => payableOf(world, cVoucherNo)?.isClosed === false;

export const voucherOf = ({ payments }: World, { paymentId }: Use): Voucher | undefined =>
  payments.vouchers.find(({ id }) => id === paymentId);

/** Where a voucher's money has gone, documents that were closed since included. */
export const usesOf = ({ payments }: World, { id }: Voucher): Use[] =>
  payments.uses.filter(({ paymentId }) => paymentId === id);

/** The direction of a refund whose money goes to the customer himself, so that none is left here. */
export const PAID_OUT = 'OFFLINE';

/** How much of it is bound. Until a voucher is confirmed, its own document doesn't count: the amount may still change. */
export function usedOf(world: World, voucher: Voucher): number {
  if (voucher.iPayMentStatusCode === paymentStatus.closed) return 0;
  if (voucher.cRefundPayDirection === PAID_OUT) return voucher.iAmount;
  const isWaiting = voucher.iPayMentStatusCode === paymentStatus.waiting;
  const bound = usesOf(world, voucher).filter(
    (use) => isOpen(world, use) && !(isWaiting && use.cVoucherNo === voucher.cOrderNo),
  );
  return sum(bound.map(({ iAmount }) => iAmount));
}

/** What other documents can be paid with. */
export const availableOf = (world: World, voucher: Voucher): number =>
  voucher.iPayMentStatusCode === paymentStatus.confirmed
    ? Number(FloatCalc.sub(voucher.iAmount, usedOf(world, voucher)))
    : 0;

/** What a customer has left of all that he paid in, at one supplier or at all. */
export const balanceOf = (world: World, agentId: number, bizId?: number): number =>
  sum(
    world.payments.vouchers
      .filter((voucher) => voucher.iAgentId === agentId && (!bizId || voucher.bizId === bizId))
      .map((voucher) => availableOf(world, voucher)),
  );

/** What went into a document. A payment for a delivery is one for its order, too. */
export function usesFor(world: World, cVoucherNo: string): Use[] {
  const deliveries = world.deliveries.filter(({ cOrderNo }) => cOrderNo === cVoucherNo);
  const numbers = [cVoucherNo, ...deliveries.map(({ cDeliveryNo }) => cDeliveryNo)];
  return world.payments.uses.filter((use) => numbers.includes(use.cVoucherNo));
}

export interface DocumentMoney {
  total: number;
  paid: number;
  /** Waits for the supplier's word. */
  unconfirmed: number;
  /** What can still be paid. */
  unpaid: number;
  status: PayStatus;
}

function statusOf({ total, paid, unconfirmed, unpaid }: Omit<DocumentMoney, 'status'>): PayStatus {
  if (paid >= total) return 'FINISHPAYMENT';
  if (unconfirmed > 0) return unpaid > 0 ? 'CONFIRMPAYMENT' : 'CONFIRMPAYMENT_ALL';
  return paid > 0 ? 'PARTPAYMENT' : 'NOTPAYMENT';
}

/** How far a document is paid. */
export function moneyOf(world: World, cVoucherNo: string): DocumentMoney {
  const { total, rebates } = payableOf(world, cVoucherNo) ?? { total: 0, rebates: 0 };
  const uses = usesFor(world, cVoucherNo);
  const moneyWith = (status: number) =>
    sum(uses.filter((use) => voucherOf(world, use)?.iPayMentStatusCode === status).map(({ iAmount }) => iAmount));
  const paid = FloatCalc.add(rebates, moneyWith(paymentStatus.confirmed));
  const unconfirmed = moneyWith(paymentStatus.waiting);
  const unpaid = Math.max(0, Number(FloatCalc.sub(total, FloatCalc.add(paid, unconfirmed))));
  const money = { total, paid, unconfirmed, unpaid };
  return { ...money, status: statusOf(money) };
}

/** Puts a voucher's money into a document: no more than the document still needs. The rest stays free. */
export function spend(world: World, voucher: Voucher, cVoucherNo: string, amount: number): void {
  const iAmount = Math.min(amount, moneyOf(world, cVoucherNo).unpaid);
  if (iAmount <= 0) return;
  const { uses } = world.payments;
  uses.push({ id: nextId(uses), paymentId: voucher.id, cVoucherNo, iAmount, dPayDate: now() });
}

/** What a document costs less than was paid for it is free again, the latest money first. */
export function release(world: World, cVoucherNo: string): void {
  const { total, paid, unconfirmed } = moneyOf(world, cVoucherNo);
  let excess = sum([paid, unconfirmed, -total]);
  for (const use of usesFor(world, cVoucherNo).reverse()) {
    if (excess <= 0) break;
    if (voucherOf(world, use)?.iPayMentStatusCode === paymentStatus.closed) continue;
    const freed = Math.min(excess, use.iAmount);
    use.iAmount = sum([use.iAmount, -freed]);
    excess = sum([excess, -freed]);
  }
  world.payments.uses = world.payments.uses.filter(({ iAmount }) => iAmount > 0);
}

/** The provider says that the money of an online payment is there. He may say so more than once. */
export function receive(world: World, voucher: Voucher): void {
  if (voucher.iPayMentStatusCode !== paymentStatus.waiting) return;
  Object.assign(voucher, { iPayMentStatusCode: paymentStatus.confirmed, dPayCompleteDate: now() });
  if (voucher.cOrderNo) spend(world, voucher, voucher.cOrderNo, availableOf(world, voucher));
}
