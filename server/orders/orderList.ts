/*
 * Lists orders page by page and tells which buttons their rows show. Both endpoints start from
 * ordersOf, which keeps to the customers that the asker is allowed to see. The list then runs each
 * query parameter through its entry in tests, cuts out a page and turns it into rows with toRow;
 * the buttons come from rowFlags in a second request by order id. Amounts and payment states are
 * worked out from the ledger for each row.
 */
import { router } from '../../app/router';
import { FloatCalc } from '../../records/decimal';
import type { Order, OrderDetail, OrderRow, OrderRowFlags } from '../../records/order';
import type { PayStatus } from '../../records/payment';
import { type Call, type Endpoint, get, post } from '../endpoints';
import { articleIn } from '../goods/allArticles';
import { moneyOf } from '../payments/ledger';
import { listedCustomers } from '../people/customers';
import type { World } from '../world';
import { flagsOf } from './orderFlags';
import { sellerOf } from './orderStore';

export const seed = () => ({});

/**
 * The Record type makes the compiler ask for a name as soon as PayStatus gets another value.
 */
const payStatusNames: Record<PayStatus, string> = {
  NOTPAYMENT: '未付款',
  PARTPAYMENT: '部分付款',
  CONFIRMPAYMENT: '部分付款待确认',
  CONFIRMPAYMENT_ALL: '付款待确认',
  FINISHPAYMENT: '已付款',
};

/** The orders that the asker may see, the latest first. */
export function ordersOf({ world, asker }: Pick<Call, 'world' | 'asker'>): Order[] {
  const agentIds = listedCustomers({ world, asker }).map(({ agentId }) => agentId);
  // The store has the latest order last. filter makes a new array, so reverse doesn't turn the
  // store itself around.
  return world.orders.filter(({ iAgentId }) => agentIds.includes(iAgentId)).reverse();
}

/** Something of it can still be paid. */
export const isPayable = (world: World, order: Order): boolean =>
  !['SAVEORDER', 'OPPOSE'].includes(order.cStatusCode!) && moneyOf(world, order.cOrderNo!).unpaid > 0;

/**
 * Values arrive as text from the query; each test converts its own.
 */
type Test = (order: Order, value: string, world: World) => boolean;

const someLine = ({ oOrderDetails }: Order, isMeant: (line: OrderDetail) => unknown): boolean =>
  oOrderDetails.some(isMeant);

/** What the parameters of the list ask for. */
const tests: Record<string, Test> = {
  // PAYMENT is no step but asks for what can still be paid. Other values are compared with the
  // next step, so CONFIRMORDER finds orders that are submitted and wait to be confirmed.
  status: (order, value, world) => (value === 'PAYMENT' ? isPayable(world, order) : order.cNextStatus === value),
  payStatus: (order, value, world) =>
    value === 'PAYMENT' ? isPayable(world, order) : moneyOf(world, order.cOrderNo!).status === value,
  searchOrderNo: ({ cOrderNo }, value) => cOrderNo!.toLowerCase().includes(value.toLowerCase()),
  // Dates are compared as text, which works as long as both are written year first in the same
  // form. An order without a date fails here.
  startDate: ({ dOrderDate = '' }, value) => dOrderDate >= value,
  endDate: ({ dOrderDate = '' }, value) => dOrderDate <= value,
  // An order may go to several suppliers.
  bizId: (order, value) => someLine(order, ({ bizId }) => bizId === Number(value)),
  // Dealers choose a supplier where managers choose one of his organisations.
  salesOrgId: (order, value) => someLine(order, ({ bizId, salesOrgId }) => [bizId, salesOrgId].includes(Number(value))),
  // The text 'true' asks for presale orders, and another value for those without a presale.
  isPresell: ({ presaleId }, value) => !!presaleId === (value === 'true'),
  iProductId: (order, value) => someLine(order, ({ iProductId }) => iProductId === Number(value)),
  // A line holds no classes, so they are looked up in the article. An article that isn't found
  // matches no class.
  iPrdouctClassId: (order, value) =>
    someLine(order, ({ iProductId, bizId }) => articleIn(bizId, iProductId)?.classIds.includes(Number(value))),
};

export function toRow(world: World, order: Order): OrderRow {
  // Missing amounts count as 0. An order of 500 with 20 of cash rebate shows 480 as its real
  // money.
  const { fPayMoney = 0, fRebateCashMoney = 0, oAgent } = order;
  return {
    id: order.id!,
    cOrderNo: order.cOrderNo!,
    presaleId: order.presaleId,
    isAgentSubmit: order.isAgentSubmit,
    cSource: order.cSource,
    cStatusCode: order.cStatusCode,
    cNextStatusName: order.cNextStatusName,
    cDownloadSource: order.cDownloadSource,
    isDownSuccess: order.isDownSuccess,
    cDownloadMsg: order.cDownloadMsg,
    cOrderPaymentStatusName: payStatusNames[moneyOf(world, order.cOrderNo!).status],
    iAgentId: order.iAgentId,
    oAgent: {
      cName: oAgent.cName,
      isEnableAgent: world.company.customers.find(({ agentId }) => agentId === order.iAgentId)?.activate,
    },
    bizId: order.bizId,
    bizName: order.oOrderBizGroups.map(({ bizName }) => bizName).join('、'),
    salesOrgId: order.salesOrgId,
    salesOrgName: sellerOf(world, order),
    fRealMoney: Number(FloatCalc.sub(fPayMoney, fRebateCashMoney)),
    fPayMoney,
    iDetailCount: order.oOrderDetails.length,
    dOrderDate: order.dOrderDate,
  };
}

function rowFlags(world: World, order: Order): OrderRowFlags {
  // Works out the flags of the whole order, lines included, though the row needs just two of them.
  const { isShowPayBtn, isShowSaleReturnBtn } = flagsOf(world, order);
  return {
    cNextStatus: order.cNextStatus!,
    cPayStatusCode: moneyOf(world, order.cOrderNo!).status,
    bizId: order.bizId,
    isDeliverying: world.deliveries.some(
      ({ cOrderNo, cStatusCode }) => cOrderNo === order.cOrderNo && cStatusCode !== 'NOTDELIVER',
    ),
    isShowPayBtn,
    isShowSaleReturnBtn,
  };
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_ORDER_GETORDERS, (call) => {
    // What remains in query after the page is taken out are the filters.
    const { pageIndex = 1, pageSize = 20, ...query } = call.query;
    // An order must pass each filter. Empty values and names without a test are passed over, so an
    // unknown parameter doesn't empty the list.
    const found = ordersOf(call).filter((order) =>
      Object.entries(query).every(([name, value]) => !value || (tests[name]?.(order, value, call.world) ?? true)),
    );
    // Pages count from 1: page 3 with 20 orders each starts at index 40 and ends before 60.
    const start = (Number(pageIndex) - 1) * Number(pageSize);
    const orders = found.slice(start, start + Number(pageSize)).map((order) => toRow(call.world, order));
    return { orders, count: orders.length };
  }),

  post<{ orderIds: number[] }>(router.HTTP_ORDER_GETORDERSBUTTONS, (call) => {
    // Ids outside the asker's orders are dropped silently rather than refused.
    const asked = ordersOf(call).filter(({ id }) => call.body.orderIds.includes(id!));
    // The answer is keyed by order number, although the request names ids.
    return Object.fromEntries(asked.map((order) => [order.cOrderNo, rowFlags(call.world, order)]));
  }),
];
