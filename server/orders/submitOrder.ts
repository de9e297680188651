import type { Order } from '../../records/order';
import { now } from '../dates';
import { type Call, refuse } from '../endpoints';
import { findArticle } from '../goods/allArticles';
import { notePurchases } from '../goods/catalogue';
import { nextId } from '../ids';
import { release } from '../payments/ledger';
import type { Customer } from '../people/company';
import { customerOf } from '../people/customers';
import { keepFiles } from '../tenant/files';
import { buyer, settleLines } from './cart';
import { checkCredit } from './credit';
import { addMemo } from './memos';
import { usualWays, waysOf } from './orderHeader';
import { reach, type Step } from './orderSteps';
import { findOrder } from './orderStore';
import { quantityProblem } from './quantities';
import { stockProblem } from './stock';
import { isManaging, price } from './terms';

type Sent = Call<{ neworder: Order }>;

/** The order that is sent again: by its number, or as the draft that it was when the reply got lost. */
function savedBefore(call: Sent, customer: Customer): Order | undefined {
  const { cOrderNo, cDraftNo } = call.body.neworder;
  if (cOrderNo) return findOrder(call, cOrderNo);
  return call.world.orders.find((one) => cDraftNo && one.cDraftNo === cDraftNo && one.iAgentId === customer.agentId);
}

/** A manager changes orders, which takes no step; all others save or submit them. */
function checkRights(call: Sent, step: Step | undefined, saved?: Order): void {
  const { rights } = call.asker.account;
  if (!step) {
    if (!saved || !isManaging(call) || !rights.includes('orderModify')) throw refuse('您没有修改订单的权限');
  } else {
    buyer(call);
    if (step === 'SUBMITORDER' && !rights.includes('agentOrderSubmit')) throw refuse('您没有提交订单的权限');
  }
  if (saved && !['SAVEORDER', 'SUBMITORDER'].includes(saved.cStatusCode!)) throw refuse('订单已处理，不能再修改');
}

/** Prices what was sent. Asks when that isn't what the user has seen. */
function priceAgain(call: Sent, customer: Customer, saved?: Order): Order {
  const { neworder } = call.body;
  const { cPaywayCode } = { ...usualWays, ...call.world.ways[customer.agentId] };
  const ways = waysOf({
    iSettlementWayId: neworder.iSettlementId,
    iShippingChoiceId: neworder.shippingChoiceId,
    // Only a manager chooses how an order is paid.
    cPaywayCode: isManaging(call) ? neworder.cOrderPayType : (saved?.cOrderPayType ?? cPaywayCode),
  });
  const order = price(call, customer, { ...neworder, ...ways, cOrderNo: saved?.cOrderNo }, neworder.fReight);
  const seen = neworder.fPayMoney ?? order.fPayMoney;
  if (Number(seen) === order.fPayMoney || call.query.isVerify === 'false') return order;
  throw refuse(`订单金额已由${seen}变为${order.fPayMoney}，是否继续？`, 987);
}

/** Refuses an order that can't be kept as it is. */
function checkOrder(call: Sent, customer: Customer, order: Order): void {
  const offShelf = order.oOrderDetails.find(({ bizProductId }) => findArticle(bizProductId)?.iStatus === 0);
  if (offShelf) throw refuse(`${offShelf.cProductName}已下架`);
  // A manager may go below the minimum.
  const problem = isManaging(call) ? undefined : quantityProblem(call, order.oOrderDetails);
  if (problem) throw refuse(problem);
  const missing = stockProblem(call.world, order.oOrderDetails, order.cOrderNo);
  if (missing && call.world.stock.control === true) throw refuse(missing);
  checkCredit(call.world, customer, order);
}

const nextNumber = (orders: Order[], agentId: number): string => {
  const numbers = orders.filter(({ iAgentId }) => iAgentId === agentId).map(({ cOrderNo = '' }) => cOrderNo.slice(-4));
  return `XSDD-${agentId}-${String(Math.max(0, ...numbers.map(Number)) + 1).padStart(4, '0')}`;
};

/** The order as a document: what it has become by itself, whatever was sent of that. */
function toDocument({ world, asker }: Sent, order: Order, saved?: Order): Order {
  const id = saved?.id ?? nextId(world.orders);
  let lastLine = Math.max(id * 1000, ...order.oOrderDetails.map((line) => line.id ?? 0));
  return {
    ...order,
    id,
    cOrderNo: saved?.cOrderNo ?? nextNumber(world.orders, order.iAgentId),
    dOrderCreateDate: saved?.dOrderCreateDate ?? now(),
    isAgentSubmit: saved?.isAgentSubmit ?? asker.account.user.isAgent,
    // Whoever asks here does so from a phone.
    cSource: saved ? saved.cSource : 1,
    cStatusCode: saved?.cStatusCode,
    cNextStatus: saved?.cNextStatus,
    cNextStatusName: saved?.cNextStatusName,
    oStatusRecord: saved?.oStatusRecord,
    // Follows from the payments.
    cPayStatusCode: undefined,
    cRemark: undefined,
    oOrderMemos: saved?.oOrderMemos ?? [],
    oAttachments: keepFiles(world, 'order', order.oAttachments),
    oOrderDetails: order.oOrderDetails.map((line) => ({ ...line, id: line.id ?? ++lastLine })),
  };
}

/** Keeps an order, new or changed. `step` is the one that it takes with this, unless it has taken it before. */
export function keepOrder(call: Sent, step?: Step): Order {
  const { world, asker, body } = call;
  const customer = customerOf(call, body.neworder.iAgentId);
  const saved = savedBefore(call, customer);
  checkRights(call, step, saved);
  const priced = priceAgain(call, customer, saved);
  if (step !== 'SAVEORDER') checkOrder(call, customer, priced);

  const order = toDocument(call, priced, saved);
  const remark = body.neworder.cRemark?.trim();
  // Only of a draft does the server know that it comes a second time.
  const isSaid = !body.neworder.cOrderNo && order.oOrderMemos?.some(({ cRemark }) => cRemark === remark);
  if (remark && !isSaid) addMemo(call, order, remark);
  if (step && order.cStatusCode !== 'SUBMITORDER') reach(order, step, asker.account.user.fullName);
  if (saved) world.orders[world.orders.indexOf(saved)] = order;
  else world.orders.push(order);
  release(world, order.cOrderNo!);
  if (step === 'SUBMITORDER') notePurchases(world, order);

  const draft = world.draftOrder.drafts.find((one) => one.order.cDraftNo === order.cDraftNo);
  if (draft) {
    settleLines(world, draft.cartIds, draft.order.oOrderDetails, order.oOrderDetails);
    world.draftOrder.drafts = world.draftOrder.drafts.filter((one) => one !== draft);
  }
  return order;
}
