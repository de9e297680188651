/*
 * Carries out the steps that people take with saved orders. All but the last two endpoints go
 * through orderFor, which finds the order, checks the asker's right and then the flag that flagsOf
 * derives from the order's present state; after that the order is changed in place. Submitting and
 * confirming test stock and credit before reach records the step. Closing and opening lines end in
 * settle, which takes the new status from what is delivered and closed. The last two endpoints
 * check the asker themselves.
 */
import { router } from '../../app/router';
import type { Order, OrderDetail, OrderFlags } from '../../records/order';
import { paymentStatus } from '../../records/payment';
import { checkRight, type Side } from '../asker';
import { now } from '../dates';
import { type Call, type Endpoint, post, refuse } from '../endpoints';
import { notePurchases } from '../goods/catalogue';
import { presales } from '../goods/promotionSeed';
import { usesFor, voucherOf } from '../payments/ledger';
import { customerOf } from '../people/customers';
import { checkCredit } from './credit';
import { flagsOf } from './orderFlags';
import { reach } from './orderSteps';
import { findOrder } from './orderStore';
import { completeLine, offerOf } from './pricing/lines';
import { progressOf } from './sentQuantities';
import { stockProblem } from './stock';

export const seed = () => ({});

type Asked = Pick<Call, 'world' | 'asker'>;

/**
 * What orderFor demands together: the right on the given side, and a state of the order that sets
 * the flag.
 */
interface Rule {
  right: string;
  /** What the order's state must allow. */
  flag: keyof OrderFlags;
  by: Side;
}

const reject: Rule = { right: 'orderReject', flag: 'isShowOpposeBtn', by: 'anyManager' };
const confirm: Rule = { right: 'orderConfirm', flag: 'isShowConfirmBtn', by: 'anyManager' };
/**
 * The flag also needs an order without money paid or waiting to be confirmed, so a paid order
 * can't be removed.
 */
const remove: Rule = { right: 'agentOrderDel', flag: 'isShowDelBtn', by: 'buyer' };
/**
 * A single delivery of the order clears this flag, so rolling back has to come before the first
 * one.
 */
const rollBack: Rule = { right: 'orderReturn', flag: 'isShowOrderRollBack', by: 'manager' };
const close: Rule = { right: 'closedOrderDetail', flag: 'isShowClosedDetail', by: 'manager' };
/**
 * One closed line sets the flag, whatever the status, so an order that ended by closing can come
 * back.
 */
const reopen: Rule = { right: 'openOrderDetail', flag: 'isShowOpenDetail', by: 'manager' };
const submit: Rule = { right: 'agentOrderSubmit', flag: 'isShowAgentUserSubmitBtn', by: 'buyer' };

/** The order that is asked for, if the asker may do this with it now. */
export function orderFor(call: Asked, orderNo: unknown, { right, flag, by }: Rule): Order {
  const order = findOrder(call, orderNo);
  // The result isn't used: checkRight can stop the request only by throwing. It stands before the
  // state check, so that somebody without the right isn't told the status.
  checkRight(call.asker, by, right);
  // The flags are worked out anew for each request, so a button on a stale page doesn't help. For
  // a confirmed order the message reads 订单待发货，不能进行此操作.
  if (!flagsOf(call.world, order)[flag]) throw refuse(`订单${order.cNextStatusName}，不能进行此操作`);
  return order;
}

interface Body {
  cOrderNo: string;
  /** Of one line. */
  iOrderDetailId?: number;
  cMemo?: string;
  opposeMemo?: string;
  dSendDate?: string;
}

const nameOf = ({ asker }: Asked): string | undefined => asker.account.user.fullName;

/** Leads a confirmed order to where its deliveries and closed lines have brought it; maybe back again. */
export function settle(call: Asked, order: Order, ledBack?: string): void {
  // Gives a step or 'closed', which is no step and has to be turned into ENDORDER. It must be
  // asked after the lines have changed.
  const progress = progressOf(call.world, order);
  const who = nameOf(call);
  // For a step that is over, reach also uses the given name as the order's status text, so the
  // order shows 已关闭 instead of 已完成.
  if (progress === 'closed') reach(order, 'ENDORDER', who, now(), '已关闭');
  else if (progress !== order.cStatusCode) {
    // Closing the rest can end an order that waits for its receipt. The receipt is noted first,
    // because timelineOf looks up a time for each step.
    if (progress === 'ENDORDER') reach(order, 'TAKEDELIVERY', who);
    // With undefined, reach makes up the usual name. Only an order that falls back to CONFIRMORDER
    // is marked with ledBack, such as 已打开.
    reach(order, progress, who, now(), progress === 'CONFIRMORDER' ? ledBack : undefined);
  }
}

/**
 * The change runs only when orderFor hasn't thrown, so it can rely on the right and the state.
 */
const action = (path: string, rule: Rule, change: (order: Order, call: Call<Body>) => void): Endpoint =>
  post(path, (call: Call<Body>) => change(orderFor(call, call.body.cOrderNo, rule), call));

/** The whole order, or the one line that is named, if that can still be closed or opened. */
function linesOf({ oOrderDetails }: Order, { iOrderDetailId }: Body, areClosed: boolean): OrderDetail[] {
  // A line without bClosed counts as open. Without a line id, each line in the asked state is
  // taken; the id goes through Number, as a request may send it as text.
  const lines = oOrderDetails.filter(
    ({ id, bClosed = false }) => bClosed === areClosed && (!iOrderDetailId || id === Number(iOrderDetailId)),
  );
  // Thrown before a line is changed, for instance when somebody else has closed the named line in
  // the meantime.
  if (lines.length === 0) throw refuse('订单行状态已变化，请刷新后重试');
  return lines;
}

/** Refuses an order whose goods can't be had, or whose customer can't have them. */
function checkSupply(call: Asked, order: Order): void {
  const missing = stockProblem(call.world, order.oOrderDetails, order.cOrderNo);
  // A shortage stops the order only where stock control is switched on; the credit is checked
  // either way.
  if (missing && call.world.stock.control === true) throw refuse(missing);
  checkCredit(call.world, customerOf(call, order.iAgentId), order);
}

/** Asks when goods are sold at another price since they were ordered. */
function checkPrices(call: Asked, order: Order): void {
  const customer = customerOf(call, order.iAgentId);
  const presale = presales.find(({ id }) => id === order.presaleId);
  // An unchanged line gives an empty list, which flatMap drops. A line ordered at 12 that now
  // costs 13 gives "…的价格已由12变为13".
  const changes = order.oOrderDetails.flatMap((line) => {
    const { fSalePrice } = completeLine(line, offerOf(customer, line), presale);
    return fSalePrice === line.fSalePrice ? [] : [`${line.cProductName}的价格已由${line.fSalePrice}变为${fSalePrice}`];
  });
  // The changes of all lines go into one message, so that the user decides on them together.
  if (changes.length > 0) throw refuse(changes.join('；'), 987);
}

export const endpoints: Endpoint[] = [
  post(router.HTTP_ORDER_ORDERBATCHCONFIRM, (call: Call<{ orderNos: string[]; isVerify: boolean }>) => {
    const { orderNos, isVerify } = call.body;
    // Each order must pass its right and state before the first supply check.
    const orders = orderNos.map((orderNo) => orderFor(call, orderNo, confirm));
    for (const order of orders) {
      checkSupply(call, order);
      if (isVerify && call.world.tenant.options.ORDERPRICECHECK) checkPrices(call, order);
    }
    // A second loop, because a refusal in the first one must leave the whole batch unconfirmed.
    for (const order of orders) reach(order, 'CONFIRMORDER', nameOf(call));
  }),

  action(router.HTTP_ORDER_OPPOSE, reject, (order, call) => {
    const reason = call.body.opposeMemo?.trim();
    // A memo of nothing but spaces is trimmed to an empty text and refused like a missing one.
    if (!reason) throw refuse('请输入驳回理由');
    order.cOpposeMemo = reason;
    reach(order, 'OPPOSE', nameOf(call));
  }),

  action(router.HTTP_ORDER_DEL, remove, (order, { world }) => {
    // Needs the very object that stands in world.orders. For a copy indexOf would give -1, and
    // splice would then take out the last order.
    world.orders.splice(world.orders.indexOf(order), 1);
  }),

  action(router.HTTP_ORDER_CONFIRMBACK, rollBack, (order, call) =>
    reach(order, 'SUBMITORDER', nameOf(call), now(), '已回退'),
  ),

  action(router.HTTP_ORDER_CLOSE, close, (order, call) => {
    if (!call.body.cMemo?.trim()) throw refuse('请输入关闭原因');
    for (const line of linesOf(order, call.body, false)) line.bClosed = true;
    settle(call, order);
  }),

  action(router.HTTP_ORDER_OPEN, reopen, (order, call) => {
    for (const line of linesOf(order, call.body, true)) line.bClosed = false;
    settle(call, order, '已打开');
  }),

  action(router.HTTP_ORDER_AGENTSUBMITORDERFORSECONDUSER, submit, (order, call) => {
    checkSupply(call, order);
    reach(order, 'SUBMITORDER', nameOf(call));
    // Comes last, so that an order refused by checkSupply isn't noted as a purchase.
    notePurchases(call.world, order);
  }),

  post(router.HTTP_ORDER_MODIFYSENDDATE, (call: Call<Body>) => {
    const order = findOrder(call, call.body.cOrderNo);
    if (call.asker.account.user.isAgent) throw refuse('您没有此操作的权限');
    // This next step means submitted but not yet confirmed; afterwards the date stays as it is.
    if (order.cNextStatus !== 'CONFIRMORDER') throw refuse('订单已处理，不能再修改');
    order.dSendDate = call.body.dSendDate;
  }),

  // All that the customer has paid for these orders and that waits for the supplier's word.
  post(router.HTTP_PAYMENT_ONEKEYPAYMENT, (call: Call<{ voucherNos: string[] }>) => {
    const { account, onBehalf } = call.asker;
    if (account.user.isAgent || onBehalf || !account.rights.includes('receivablesConfrim')) {
      throw refuse('您没有此操作的权限');
    }
    // The numbers sent are those of orders: each leads to its uses of payments, and these to the
    // vouchers. A voucher used for two of the orders stands here twice and is merely set twice.
    const waiting = call.body.voucherNos
      .flatMap((number) => usesFor(call.world, findOrder(call, number).cOrderNo!))
      .map((use) => voucherOf(call.world, use))
      .filter((voucher) => voucher?.iPayMentStatusCode === paymentStatus.waiting && voucher.iPayType === 2);
    if (waiting.length === 0) throw refuse('没有待确认的收款单');
    for (const voucher of waiting) {
      Object.assign(voucher!, { iPayMentStatusCode: paymentStatus.confirmed, dPayCompleteDate: now() });
    }
  }),
];
