/*
 * Answers the managers' search over orders. namesFor maps each name that a request can use to a
 * field of the order or to a function that derives the value, with the call's world and asker
 * bound in. select applies the request to the orders that ordersOf lets the asker see, and toRow
 * gives the found ones the same shape as in the plain list.
 */
import { router } from '../../app/router';
import type { Order, OrderRow } from '../../records/order';
import { type ListRequest, type Names, select } from '../conditions';
import { type Call, type Endpoint, post } from '../endpoints';
import { articleIn } from '../goods/allArticles';
import { presales } from '../goods/promotionSeed';
import { moneyOf } from '../payments/ledger';
import { idOf, pathTo } from '../tenant/masterData';
import { ordersOf, toRow } from './orderList';

export const seed = () => ({});

/** What a manager can search orders by. */
function namesFor({ world, asker }: Call<unknown>): Names<Order> {
  // Can count on a customer, because the orders searched come from ordersOf, which picks them by
  // customer.
  const buyerOf = ({ iAgentId }: Order) => world.company.customers.find(({ agentId }) => agentId === iAgentId)!;
  const presaleOf = ({ presaleId }: Order) => presales.find(({ id }) => id === presaleId);
  // reach puts each new step in front, so the last record is the first step.
  const firstStep = ({ oStatusRecord = [] }: Order) => oStatusRecord.at(-1);
  // Gives one value for each line, so that an order can be found by any of its lines.
  const lines =
    (field: 'iProductId' | 'salesOrgId') =>
    ({ oOrderDetails }: Order) =>
      oOrderDetails.map((line) => line[field]);
  return {
    searchOrderNo: 'cOrderNo',
    // What the order waits for.
    statusCode: 'cNextStatus',
    // Nobody pays for what isn't ordered yet, or was refused.
    payStatus: ({ cOrderNo, cStatusCode }) =>
      ['SAVEORDER', 'OPPOSE'].includes(cStatusCode!) ? undefined : moneyOf(world, cOrderNo!).status,
    // An order without a source is searched as source 0.
    source: ({ cSource }) => Number(cSource ?? 0),
    // Without a download source the order hasn't been fetched at all, so the success flag is read
    // only when there is one.
    downloadStatus: ({ cDownloadSource, isDownSuccess }) =>
      cDownloadSource ? (isDownSuccess ? 'successful' : 'failed') : 'notDownload',
    settlementId: ({ oSettlementWay }) => pathTo('settlementWays', oSettlementWay?.cName),
    iTransactionTypeId: 'iTransactionTypeId',
    // The record holds just a name, so the salesman is found by it. A first step taken by somebody
    // else gives undefined.
    iSubmiterId: (order) =>
      world.contacts.salesmen.find(({ fullName }) => fullName === firstStep(order)?.oCreater?.cFullName)?.id,

    orderDate: 'dOrderDate',
    // Records run from new to old, so after a rollback and a second confirmation this is the later
    // date.
    confirmDate: ({ oStatusRecord = [] }) => oStatusRecord.find(({ cCode }) => cCode === 'CONFIRMORDER')?.dCreated,
    // Keeps the date without its time: the first ten characters of 2024-05-06 08:00 are
    // 2024-05-06.
    hopeReceiveDate: ({ dHopeReceiveDate }) => dHopeReceiveDate?.slice(0, 10),

    isPresell: ({ presaleId }) => !!presaleId,
    presaleId: 'presaleId',
    presaleDeliveryDate: (order) => presaleOf(order)?.preDeliveryDate,
    presaleEndDate: (order) => presaleOf(order)?.endDate,

    iAgentLevelId: (order) => idOf('levels', buyerOf(order).level),
    iAgentIndustryId: (order) => idOf('industries', buyerOf(order).industry),
    iAgentCategoryId: (order) => pathTo('categories', buyerOf(order).category),
    iAgentAreaId: (order) => pathTo('areas', buyerOf(order).area),

    iProductId: lines('iProductId'),
    // The classes of all lines come in one flat list; an article that isn't found adds none.
    iPrdouctClassId: ({ oOrderDetails }) =>
      oOrderDetails.flatMap(({ bizId, iProductId }) => articleIn(bizId, iProductId)?.classIds ?? []),

    orgId: lines('salesOrgId'),
    salesOrgId: lines('salesOrgId'),
    settlementOrgId: 'settlementOrgId',
    // Others that sell on the same platform.
    isOtherFranchiser: ({ oOrderDetails }) => oOrderDetails.some(({ bizId }) => bizId !== asker.account.user.bizId),
  };
}

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_ORDER_GETALLORDERSFORCORP, (call): { orders: OrderRow[]; count: number } => {
    // Sorting in place is harmless, since ordersOf returns a new array. Orders of the same time
    // keep its sequence, the one saved later first.
    const latestFirst = ordersOf(call).sort((one, other) => other.dOrderDate!.localeCompare(one.dOrderDate!));
    const { content } = select(latestFirst, call.body, namesFor(call));
    return { orders: content.map((order) => toRow(call.world, order)), count: content.length };
  }),
];
