/*
 * Answers the requests about vouchers: recording, confirming, rejecting and deleting them, listing
 * them, and paying documents from money that is still free. Handlers first look up the voucher or
 * document on behalf of the asker, then check rights, state and amounts, and only after that
 * change world.payments. Balances and statuses are never stored here; they are asked of the ledger
 * whenever a voucher is shown. A transfer's money is tied to its document when it is recorded and
 * counts as paid once a manager confirms it, while an online payment is tied when the provider
 * reports it.
 */
import { router } from '../../app/router';
import { sum } from '../../records/decimal';
import {
  type PaymentAttachment,
  type PaymentDetail,
  type PaymentStatus,
  type PaymentVerification,
  type PaymentVoucher,
  paymentStatus,
  type VoucherCard,
} from '../../records/payment';
import { checkReader } from '../asker';
import { type ListRequest, select } from '../conditions';
import { now } from '../dates';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import { customerOf, findDocument, listedCustomers } from '../people/customers';
import { entryOf, pathTo } from '../tenant/masterData';
import type { World } from '../world';
import {
  availableOf,
  moneyOf,
  PAID_OUT,
  payableOf,
  spend,
  type Use,
  usedOf,
  usesFor,
  usesOf,
  type Voucher,
  voucherOf,
} from './ledger';
import { payeeOf } from './payees';
import { seedPayments } from './paymentSeed';

export const seed = seedPayments;

const { confirmed, waiting, closed } = paymentStatus;

export const statusNames: Record<PaymentStatus, { statusName: string; refundStatusName: string }> = {
  [waiting]: { statusName: '待确认', refundStatusName: '待审核' },
  [confirmed]: { statusName: '已确认', refundStatusName: '已审核' },
  [closed]: { statusName: '已关闭', refundStatusName: '已关闭' },
};

export const payTypes = [
  { value: 1, cName: '在线支付' },
  { value: 2, cName: '线下支付' },
];

/** Online payments are also known by the kind of channel that they came through. */
const channelOf = (name: string): number | undefined =>
  [
    { kind: 5, sign: '微信' },
    { kind: 4, sign: '支付宝' },
    { kind: 3, sign: 'Ostrel' },
  ].find(({ sign }) => name.includes(sign))?.kind;

export const refundDirections = [
  { value: 'ADVANCE', name: '退至预付款账户' },
  { value: PAID_OUT, name: '线下退款' },
];

const useNames = { CANCEL: '已取消', CONFIRM: '已支付', UNCONFIRM: '待确认' };

type Asked = Pick<Call, 'world' | 'asker'>;

export const findVoucher = (call: Asked, isAsked: (voucher: Voucher) => boolean): Voucher =>
  findDocument(call, call.world.payments.vouchers, isAsked);

/** Where a voucher's money has gone, as its readers see it. */
function toVerification(world: World, use: Use): PaymentVerification {
  const { id, cVoucherNo, iAmount, dPayDate } = use;
  const document = payableOf(world, cVoucherNo);
  const status = voucherOf(world, use)?.iPayMentStatusCode;
  // A use is over if its voucher was closed or if its document is gone or closed, whatever the
  // other side says. A confirmed voucher in a rejected order is therefore shown as cancelled.
  const isOver = status === closed || !document || document.isClosed;
  const cStatus = isOver ? 'CANCEL' : status === confirmed ? 'CONFIRM' : 'UNCONFIRM';
  const cVoucherType = document?.cVoucherType ?? 'ORDER';
  return { id, cVoucherNo, cVoucherType, cStatus, cStatusName: useNames[cStatus], iAmount, dPayDate };
}

/** The bank accounts of both sides, as a voucher shows them. */
function cardsOf({ bankAccounts }: World, { iAgentFinanId, iCorpFinanId }: Voucher): Partial<PaymentDetail> {
  // Customers' and business units' accounts are searched as one list, and the first with the id is
  // taken.
  const all = [...bankAccounts.accounts, ...Object.values(bankAccounts.ofUnits).flat()];
  const cardOf = (id: unknown): VoucherCard | null => {
    const account = all.find((one) => one.id === Number(id));
    return account ? { oBank: account.bank, cBankName: account.bankName, cBankAccount: account.bankAccount } : null;
  };
  const [payer, payee] = [cardOf(iAgentFinanId), cardOf(iCorpFinanId)];
  return {
    oAgentFinancial: payer,
    cAgentBank: payer?.oBank?.name,
    cAgentBankBranch: payer?.cBankName,
    cAgentBankCartNo: payer?.cBankAccount,
    oCorpFinancial: payee,
    cCorpBank: payee?.oBank?.name,
    cCorpBankBranch: payee?.cBankName,
    cCorpBankCartNo: payee?.cBankAccount,
  };
}

/** A voucher as the server shows it: with what has become of its money and what may be done with it. */
export function toDetail(world: World, voucher: Voucher): PaymentDetail {
  const { cPayType, iPayType, iPayMentStatusCode: value, iAgentId, bizId, cOrderNo } = voucher;
  const customer = world.company.customers.find(({ agentId }) => agentId === iAgentId)!;
  const isRefund = cPayType === 'REFUND';
  // Refunds are dealt with on a screen of their own.
  const isTransfer = !isRefund && iPayType === 2;
  const isWaiting = value === waiting;
  const iUsedMoney = usedOf(world, voucher);
  // The derived fields come after the voucher's own and replace them. A waiting voucher of 1100
  // for an order that needs 1052 shows 1100 as not used, because its own document doesn't count
  // yet; once confirmed it shows 48. That figure is for display: what can be spent on other
  // documents is 0 until confirmation.
  return {
    ...voucher,
    ...payeeOf(world, voucher),
    ...cardsOf(world, voucher),
    agent: iAgentId,
    oAgent: { id: iAgentId, cName: customer.name, cCode: customer.code, bizId },
    cPayBusinessCode: isRefund ? 'REFUND' : (cOrderNo && payableOf(world, cOrderNo)?.cVoucherType) || 'RECHARGE',
    oPaymentStatus: { value, ...statusNames[value] },
    oPayType: payTypes.find((one) => one.value === iPayType)!,
    cRefundPayDirectionName: refundDirections.find(({ value: one }) => one === voucher.cRefundPayDirection)?.name,
    cSettlementWay: entryOf('settlementWays', voucher.iSettlementId)?.name,
    iUsedMoney,
    iNotUsedMoney: value === closed ? 0 : sum([voucher.iAmount, -iUsedMoney]),
    lsPaymentVerifications: usesOf(world, voucher).map((use) => toVerification(world, use)),
    isShowDeletedBtn: !isRefund && value !== confirmed,
    isShowModifyBtn: !isRefund && isWaiting,
    isShowOpposeBtn: isWaiting && isTransfer,
    isShowConfirmBtn: isWaiting && isTransfer,
    isShowUnConfirmBtn: value === confirmed && isTransfer,
  };
}

/** The vouchers of the customers whom the asker deals with, the latest first. */
export function vouchersOf(call: Asked, bizId?: unknown): Voucher[] {
  const agentIds = listedCustomers(call).map(({ agentId }) => agentId);
  // The filter makes a new array, so sorting it leaves the ledger's own order alone.
  return call.world.payments.vouchers
    .filter((voucher) => agentIds.includes(voucher.iAgentId) && (!bizId || voucher.bizId === Number(bizId)))
    .sort((one, other) => other.dPayCreateDate.localeCompare(one.dPayCreateDate));
}

const pageOf = <Row>(rows: Row[], { pageIndex = '1', pageSize = '10' }: Call['query']): Row[] => {
  // Pages count from 1 and arrive as text: page 3 of 10 starts at row 20. A page past the end is
  // empty.
  const start = (Number(pageIndex) - 1) * Number(pageSize);
  return rows.slice(start, start + Number(pageSize));
};

/**
 * The total counts all vouchers, while details are worked out for the page alone.
 */
const toPage = (call: Call, vouchers: Voucher[]) => ({
  data: pageOf(vouchers, call.query).map((voucher) => toDetail(call.world, voucher)),
  totalCount: vouchers.length,
});

/** The pictures of a voucher, each with an id by which it can be told from the others. */
export function keepPictures(voucherId: number, pictures: PaymentAttachment[] = []): PaymentAttachment[] {
  // New ids go on from the highest one in use. Voucher 12 without pictures starts at 1201; if it
  // already has 1203, the next is 1204, so a kept picture never shares its id with a new one.
  let last = Math.max(voucherId * 100, ...pictures.map(({ id = 0 }) => id));
  return pictures.map((picture) => ({ ...picture, id: picture.id ?? ++last }));
}

/**
 * Staff who act on behalf of a customer don't count as managers here, so the rights below aren't
 * asked of them.
 */
const isManager = ({ asker }: Asked): boolean => !asker.account.user.isAgent && !asker.onBehalf;

function needRight({ asker }: Asked, right: string): void {
  if (!asker.account.rights.includes(right)) throw refuse('您没有此操作的权限');
}

/** A new voucher, or one that is changed while it waits. Its money goes to its document as far as that needs it. */
export function save(call: Call<{ pv: PaymentVoucher }>): Pick<Voucher, 'cPayNo' | 'id'> {
  const { world, body } = call;
  // The amount and the customer are taken out of what was sent, so that their raw values don't end
  // up in the voucher.
  const { agent, iAmount, ...sent } = body.pv;
  const amount = Number(iAmount);
  const { agentId, relations } = customerOf(call, agent);
  const saved = sent.id ? findVoucher(call, ({ id }) => id === Number(sent.id)) : undefined;
  if (isManager(call)) needRight(call, saved ? 'editReceipt' : 'newReceipt');
  // Written as a negation so that text which is no number is refused as well: NaN > 0 is false.
  if (!(amount > 0)) throw refuse('付款金额必须大于0');
  if (saved && saved.iPayMentStatusCode !== waiting) throw refuse('支付单已处理，不能再修改');
  // The voucher's own document doesn't count while it waits, so this protects money in other
  // documents. If a voucher of 1100 has 1052 in its own order and 48 in another and is put back to
  // waiting, it can be cut to 48 but not below.
  if (saved && amount < usedOf(world, saved)) throw refuse('支付单修改金额不能小于已核销金额');
  const document = sent.cOrderNo ? payableOf(world, sent.cOrderNo) : undefined;
  // A document that doesn't exist has no customer and fails the same comparison as someone else's,
  // with the same answer.
  if (sent.cOrderNo && (document?.iAgentId !== agentId || document.isClosed)) throw refuse('单据不存在');
  // Asked of new vouchers only: a changed one may itself be what covers the document.
  if (document && !saved && moneyOf(world, document.cVoucherNo).unpaid <= 0) throw refuse('单据已付清');

  const { payments } = world;
  const id = saved?.id ?? nextId(payments.vouchers);
  // Later entries win: what was sent replaces what was saved, and the id, number, date, customer
  // and status are set by the server whatever the request holds. A new voucher takes its business
  // unit from its document first.
  const voucher: Voucher = {
    cPayType: 'PAYMENT',
    cVoucherType: 'NORMAL',
    ...saved,
    ...sent,
    id,
    cPayNo: saved?.cPayNo ?? `SK-${agentId}-${String(id).padStart(4, '0')}`,
    dPayCreateDate: saved?.dPayCreateDate ?? now(),
    iAgentId: agentId,
    bizId: Number(document?.bizId ?? sent.bizId ?? saved?.bizId ?? relations[0]!.bizId),
    iPayType: Number(sent.iPayType) as 1 | 2,
    iAmount: amount,
    iPayMentStatusCode: waiting,
    lsPaymentAttachments: keepPictures(id, sent.lsPaymentAttachments),
  };
  if (saved) payments.vouchers[payments.vouchers.indexOf(saved)] = voucher;
  else payments.vouchers.push(voucher);
  const { cOrderNo, cPayNo } = voucher;
  // The earlier use has to go before the money is booked again. Left in place it would still cover
  // the document, and the changed amount would find little or nothing to pay.
  payments.uses = payments.uses.filter((use) => use.paymentId !== id || use.cVoucherNo !== cOrderNo);
  // What is paid online counts once the provider says so.
  if (cOrderNo && voucher.iPayType === 2) spend(world, voucher, cOrderNo, amount);
  return { cPayNo, id };
}

type Action = Call<{ paymentId: number; cMemo?: string }>;

/** Refunds have ways of their own. */
const findPayment = (call: Action): Voucher =>
  findVoucher(call, ({ id, cPayType }) => cPayType === 'PAYMENT' && id === Number(call.body.paymentId));

/** What a manager does with a voucher in a certain state. */
const step = (path: string, right: string, from: PaymentStatus, change: (voucher: Voucher, call: Action) => void) =>
  post(path, (call: Action) => {
    needRight(call, right);
    const voucher = findPayment(call);
    // Both the state and the kind must fit. Online payments are left out, since the provider's
    // report confirms them.
    if (voucher.iPayMentStatusCode !== from || voucher.iPayType !== 2) {
      throw refuse('支付单状态已变化，请刷新后重试');
    }
    change(voucher, call);
  });

/** Money that is put into a document, as the pay screen sends it: the voucher's id, or that of an earlier use. */
interface Part {
  id: number;
  iAmount: string;
}

/** The amounts by id, once all of them hold: a text of JSON in the body. */
function readParts(text: string, limitOf: (id: number) => number, limit: number): Part[] {
  const parts: Part[] = JSON.parse(text);
  // Parts with the same id are added up before they are compared: 300 and 300 from a voucher with
  // 500 left make 600 and are refused, though each alone would pass.
  const isTooMuch = parts.some(({ id }) => {
    const asked = parts.filter((part) => part.id === id).map(({ iAmount }) => iAmount);
    // Each amount must be above zero by itself, or 700 and -200 would pass as 500.
    return asked.some((amount) => !(Number(amount) > 0)) || sum(asked) > limitOf(id);
  });
  if (parts.length === 0 || isTooMuch) throw refuse('预付款余额不足，请重新选择');
  // All checks are done before the caller books the first part, so a refused request changes
  // nothing.
  if (sum(parts.map(({ iAmount }) => iAmount)) > limit) throw refuse('付款金额大于单据待付金额，请刷新后重试');
  return parts;
}

/** The customer's own document. */
export function findPayable(call: Asked, number: unknown) {
  // The number alone decides the kind of document: orders are searched first, then expense orders,
  // then deliveries.
  const document = payableOf(call.world, String(number));
  return findDocument(call, document ? [document] : [], () => true);
}

/** What was paid for an order and can go to one of its deliveries. */
function movable(call: Asked, deliveryNo: unknown): Use[] {
  const { world } = call;
  const delivery = findDocument(call, world.deliveries, ({ cDeliveryNo }) => cDeliveryNo === deliveryNo);
  // Uses that stand at a delivery carry its number instead of the order's, so money that was moved
  // before isn't offered again. Waiting money can't be moved.
  return world.payments.uses.filter(
    (use) =>
      use.cVoucherNo === delivery.cOrderNo && voucherOf(world, use)?.iPayMentStatusCode === paymentStatus.confirmed,
  );
}

export const endpoints: Endpoint[] = [
  post(router.HTTP_PAYMENT_SAVE, save),

  // Deleted vouchers are answered with nothing.
  get(router.HTTP_PAYMENT_GETPAYMENTDETAIL, (call) => {
    const { cPayNo } = call.query;
    // Tells a voucher that is gone from one that the asker may not see: the first gives null, the
    // second is left to the lookup below.
    if (!call.world.payments.vouchers.some((voucher) => voucher.cPayNo === cPayNo)) return null;
    return toDetail(
      call.world,
      findVoucher(call, (voucher) => voucher.cPayNo === cPayNo),
    );
  }),

  step(router.HTTP_PAYMENT_CONFIRM, 'receivablesConfrim', waiting, (voucher) => {
    // No money is booked here. The use was made when the transfer was recorded and counts as paid
    // as soon as the status changes.
    Object.assign(voucher, { iPayMentStatusCode: confirmed, dPayCompleteDate: now() });
  }),
  step(router.HTTP_PAYMENT_OPPOSE, 'receiptReturn', waiting, (voucher, { body }) => {
    // The uses are kept as a record. A closed voucher binds nothing, and its documents no longer
    // count them.
    Object.assign(voucher, { iPayMentStatusCode: closed, cRejectMemo: body.cMemo });
  }),
  step(router.HTTP_PAYMENT_BACK, 'receiptAbandon', confirmed, (voucher) => {
    Object.assign(voucher, { iPayMentStatusCode: waiting, dPayCompleteDate: undefined });
  }),

  post(router.HTTP_PAYMENT_DEL, (call: Action) => {
    const { payments } = call.world;
    const voucher = findPayment(call);
    if (isManager(call)) needRight(call, 'receivablesDelete');
    // A waiting transfer for an order can be deleted, since its own document doesn't count as
    // used. Money that went into another open document prevents it.
    if (voucher.iPayMentStatusCode === confirmed || usedOf(call.world, voucher) > 0)
      throw refuse('支付单已使用，不能删除');
    // The provider has the money, and will say so.
    if (call.world.provider.trades.some(({ cPayNo, isPaid }) => isPaid && cPayNo === voucher.cPayNo)) {
      throw refuse('支付处理中，不能删除');
    }
    payments.vouchers.splice(payments.vouchers.indexOf(voucher), 1);
    // Its uses must go too: other code looks up a use's voucher and relies on finding one.
    payments.uses = payments.uses.filter(({ paymentId }) => paymentId !== voucher.id);
  }),

  get(router.HTTP_PAYMENT_GETPAYMENTS, (call) => toPage(call, vouchersOf(call, call.query.bizId))),
  post<ListRequest>(router.HTTP_PAYMENT_GETPAYMENTVOUCHERSCHEMA, (call) => {
    checkReader(call.asker, 'receivablesDetail');
    const { world } = call;
    const buyerOf = ({ iAgentId }: PaymentDetail) => world.company.customers.find((one) => one.agentId === iAgentId)!;
    const receipts = vouchersOf(call)
      .filter(({ cPayType }) => cPayType === 'PAYMENT')
      .map((voucher) => toDetail(world, voucher));
    return select(receipts, call.body, {
      orgId: 'salesOrgId',
      payNo: 'cPayNo',
      // A receipt is found by any document that its money went into, not just by the one it was
      // recorded for.
      orderNo: ({ lsPaymentVerifications }) => lsPaymentVerifications.map(({ cVoucherNo }) => cVoucherNo),
      agentId: 'iAgentId',
      agentCategoryId: (receipt) => pathTo('categories', buyerOf(receipt).category),
      agentAreaId: (receipt) => pathTo('areas', buyerOf(receipt).area),
      payMentStatusCode: 'iPayMentStatusCode',
      payCreateDate: 'dPayCreateDate',
      voucherType: 'cVoucherType',
      // A receipt answers to two values. An online payment whose cashier name contains 微信 matches
      // 1 as well as 5; a transfer matches 2.
      paytype: ({ iPayType, cCyberbankName = '' }) => [iPayType, channelOf(cCyberbankName)],
    });
  }),
  get(router.HTTP_PAYMENT_GETNOTUSEDPAYMENTSPAGER, (call) =>
    toPage(
      call,
      vouchersOf(call, call.query.bizId).filter((voucher) => availableOf(call.world, voucher) > 0),
    ),
  ),

  // Money of the business that the document belongs to.
  get(router.HTTP_PAYMENT_GETNOTUSEDPAYMENTSBYORG, (call) => {
    const { iAgentId, bizId } = findPayable(call, call.query.voucherNos);
    // A manager sees vouchers of several customers, so they are narrowed to the one whom the
    // document belongs to.
    const free = vouchersOf(call, bizId).filter(
      (voucher) => voucher.iAgentId === iAgentId && availableOf(call.world, voucher) > 0,
    );
    return pageOf(free, call.query).map((voucher) => toDetail(call.world, voucher));
  }),

  post(router.HTTP_PAYMENT_SAVEORDERBALANCE, (call: Call<{ paymentVerifies: string; ordernos: string }>) => {
    const { world, body } = call;
    const { cVoucherNo, iAgentId } = findPayable(call, body.ordernos);
    // The customer must match as well, so that one customer's money can't pay for another's
    // document.
    const find = (id: number) => findVoucher(call, (one) => one.id === id && one.iAgentId === iAgentId);
    const limitOf = (id: number) => availableOf(world, find(id));
    for (const { id, iAmount } of readParts(body.paymentVerifies, limitOf, moneyOf(world, cVoucherNo).unpaid)) {
      spend(world, find(id), cVoucherNo, Number(iAmount));
    }
  }),

  get(router.HTTP_PAYMENT_GETPVFLISTBYORDER, (call) =>
    pageOf(movable(call, call.query.cDeliveryNo), call.query).map((use) => ({
      id: use.id,
      cPayNo: voucherOf(call.world, use)?.cPayNo,
      cVoucherType: 'ORDER',
      iAmount: use.iAmount,
      dPayDate: use.dPayDate,
    })),
  ),

  post(router.HTTP_BASE_SAVEPVFORDERTODELIVERY, (call: Call<{ pvfJson: string; cDeliveryNo: string }>) => {
    const { world, body } = call;
    const uses = movable(call, body.cDeliveryNo);
    // An id that isn't among the movable uses has a limit of 0, and so any amount for it is
    // refused.
    const limitOf = (id: number) => uses.find((use) => use.id === id)?.iAmount ?? 0;
    for (const { id, iAmount } of readParts(body.pvfJson, limitOf, moneyOf(world, body.cDeliveryNo).unpaid)) {
      const use = uses.find((one) => one.id === id)!;
      // The list holds the ledger's own objects, so this changes the ledger. Moving 572 out of a
      // use of 900 leaves 328 at the order, and the next line books the 572 at the delivery under
      // the same voucher.
      use.iAmount = sum([use.iAmount, -Number(iAmount)]);
      spend(world, voucherOf(world, use)!, body.cDeliveryNo, Number(iAmount));
    }
    // Uses that were moved entirely are now 0 and are dropped.
    world.payments.uses = world.payments.uses.filter((use) => use.iAmount > 0);
  }),

  // The receipts of an order, and the payments of an expense order.
  get(router.HTTP_ORDER_GETPAYLISTBYORDER, (call) => {
    const uses = usesFor(call.world, findPayable(call, call.query.cVoucherNo).cVoucherNo);
    // Each voucher is listed once, even if its money is split between the order and a delivery.
    const vouchers = vouchersOf(call).filter(({ id }) => uses.some(({ paymentId }) => paymentId === id));
    const list = pageOf(vouchers, call.query).map((voucher) => {
      const { id, cPayNo, oPaymentStatus, oPayType, iAmount, dPayCreateDate, iNotUsedMoney } = toDetail(
        call.world,
        voucher,
      );
      // The amount is the voucher's whole amount, not the part that went into this document.
      return {
        iPaymentId: id,
        cVoucherNo: cPayNo,
        statusCode: oPaymentStatus!.value,
        statusName: oPaymentStatus!.statusName,
        cPvfStatusName: Number(iNotUsedMoney) > 0 ? '部分核销' : '已核销',
        typeName: oPayType!.cName,
        iAmount,
        dPayDate: dPayCreateDate,
      };
    });
    return { list, totalCount: vouchers.length };
  }),
  post(router.HTTP_PAYMENT_GETPAYMENTLISTBTN, (call: Call<{ paymentIds: number[] }>) =>
    vouchersOf(call)
      .filter(({ id }) => call.body.paymentIds.includes(id))
      .map((voucher) => ({ id: voucher.id, isShowConfirmBtn: toDetail(call.world, voucher).isShowConfirmBtn })),
  ),
  get(router.HTTP_PAYMENT_GETPAYMENTBYORDERNO, (call) =>
    usesFor(call.world, findPayable(call, call.query.cOrderNo).cVoucherNo).map((use) => {
      const { cStatusName, iAmount, dPayDate } = toVerification(call.world, use);
      const oPaymentVoucher = voucherOf(call.world, use)!;
      // Refunds give 2, vouchers recorded for a document 0, and prepayments 1. The refund is
      // tested first, so it stays 2 even if it names an order.
      const value = oPaymentVoucher.cPayType === 'REFUND' ? 2 : oPaymentVoucher.cOrderNo ? 0 : 1;
      return {
        cPaymentStatusName: cStatusName,
        oVerificactionType: { value },
        oPaymentVoucher: { iPayType: oPaymentVoucher.iPayType },
        iAmount,
        dPayDate,
      };
    }),
  ),
];
