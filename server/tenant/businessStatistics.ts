/*
 * Computes the supplier's figures afresh on each call and stores none. Orders, deliveries,
 * payments and returns are first brought into the common `Entry` shape, then filtered by `isAsked`
 * for customer, organisation and period, and at last added up, spread over time by `courseOf` or
 * ranked by `ranking`. The product ranking builds its shares from order lines instead of entries.
 * `waitingCounts` stands apart: it counts documents by their status, whatever their date.
 */
import dayjs from 'dayjs';
import { router } from '../../app/router';
import { sum } from '../../records/decimal';
import { paymentStatus } from '../../records/payment';
import type {
  BusinessOverview,
  MonthAndPrice,
  StatisticsCondition,
  TopItem,
  WaitingCounts,
} from '../../records/statistics';
import { type Call, type Endpoint, post } from '../endpoints';
import { countingOrders } from '../orders/countingOrders';
import { customersOf } from '../people/customers';
import { pathTo } from './masterData';

export const seed = () => ({});

/** A document's part in the figures. */
interface Entry {
  agentId: number;
  /** The organisation that sells. */
  orgId?: number;
  /** "yyyy-MM-dd", and maybe the time. */
  date: string;
  amount: number;
}

type Asked = Call<{ condition?: StatisticsCondition & { pageIndex?: number; pageSize?: number } }>;

/** An order that several supply is one entry for each of them. */
const orderEntries = ({ world }: Pick<Call, 'world'>): Entry[] =>
  countingOrders(world).flatMap(({ iAgentId, dOrderDate = '', bBizs, fPayMoney, salesOrgId, oOrderDetails }) => {
    // Without `bBizs` the order is one entry with its full `fPayMoney`. Otherwise its lines are
    // grouped by seller: lines of 10 and 20 from organisation 1 and of 5 from organisation 2 give
    // entries of 30 and 5. Such an order therefore counts twice in `ordersCount` when no
    // organisation is asked for.
    const entry = { agentId: iAgentId, date: dOrderDate };
    if (!bBizs) return [{ ...entry, orgId: salesOrgId, amount: Number(fPayMoney) }];
    return [...new Set(oOrderDetails.map((line) => line.salesOrgId))].map((orgId) => {
      const own = oOrderDetails.filter((line) => line.salesOrgId === orgId);
      return { ...entry, orgId, amount: sum(own.map(({ fSalePayMoney }) => fSalePayMoney)) };
    });
  });

/**
 * A delivery without a send date has no day to be counted on and is left out.
 */
const deliveryEntries = ({ world }: Pick<Call, 'world'>): Entry[] =>
  world.deliveries
    .filter(({ dSendDate }) => dSendDate)
    .map(({ iAgentId, salesOrgId, dSendDate = '', fPayMoney }) => ({
      agentId: iAgentId,
      orgId: salesOrgId,
      date: dSendDate,
      amount: Number(fPayMoney),
    }));

/**
 * Vouchers of other types, such as REFUND, are not subtracted; they are left out, and so are
 * payments that are not confirmed.
 */
const payEntries = ({ world }: Pick<Call, 'world'>): Entry[] =>
  world.payments.vouchers
    .filter(
      ({ cPayType, iPayMentStatusCode }) => cPayType === 'PAYMENT' && iPayMentStatusCode === paymentStatus.confirmed,
    )
    .map(({ iAgentId, salesOrgId, dPayCreateDate, iAmount }) => ({
      agentId: iAgentId,
      orgId: salesOrgId,
      date: dPayCreateDate,
      amount: iAmount,
    }));

/**
 * Returns count from the day they were created, including those that still wait in
 * SUBMITSALERETURN.
 */
const returnEntries = ({ world }: Pick<Call, 'world'>): Entry[] =>
  world.returns
    .filter(({ cSaleReturnStatus }) => cSaleReturnStatus !== 'OPPOSESALERETURN')
    .map(({ agent, salesOrgId, dCreatedDate = '', fPayMoney }) => ({
      agentId: agent,
      orgId: salesOrgId,
      date: dCreatedDate,
      amount: Number(fPayMoney),
    }));

/** The first and the last day that are asked for. Weeks begin on Monday. */
function daysOf({ timeType, startDate, endDate }: StatisticsCondition): [from: dayjs.Dayjs, to: dayjs.Dayjs] {
  // An empty start date becomes undefined, which dayjs reads as the present time, so the period
  // then lies around today.
  const day = dayjs(startDate || undefined).startOf('day');
  if (timeType === 'DATE') return [day, day];
  if (timeType === 'WEEK') {
    // `day()` gives 0 for Sunday, so the shift is 6 days back for Sunday, 0 for Monday and 2 for
    // Wednesday.
    const monday = day.subtract((day.day() + 6) % 7, 'day');
    return [monday, monday.add(6, 'day')];
  }
  if (timeType === 'MONTH') return [day.startOf('month'), day.endOf('month')];
  if (timeType === 'YEAR') return [day.startOf('year'), day.endOf('year')];
  // Any other `timeType`, or none, takes the two given dates; a missing end means now.
  return [day, dayjs(endDate || undefined)];
}

/** Whether an entry belongs to the asker's business, and to what he asks for. */
function isAsked(call: Asked): (entry: Omit<Entry, 'amount'>) => boolean {
  // The customers and the period are worked out once, and the returned function only compares.
  // Take it before a loop instead of calling `isAsked` for each entry.
  const { condition = {} } = call.body;
  const { agentCategoryId, orgId } = condition;
  // The category asked for may stand anywhere in what `pathTo` returns for the customer's
  // category, so it need not be the customer's own.
  const customers = customersOf(call).filter(
    ({ category }) => !agentCategoryId || pathTo('categories', category).includes(Number(agentCategoryId)),
  );
  const agentIds = new Set(customers.map(({ agentId }) => agentId));
  // Days in the form YYYY-MM-DD sort as text in the order of time, so plain string comparison is
  // enough and both ends are included.
  const [from, to] = daysOf(condition).map((day) => day.format('YYYY-MM-DD')) as [string, string];
  return (entry) => {
    const day = entry.date.slice(0, 10);
    // Without `orgId` every seller matches; with one, an entry that has no organisation is left
    // out.
    return agentIds.has(entry.agentId) && (!orgId || entry.orgId === orgId) && from <= day && day <= to;
  };
}

const total = (entries: Entry[]): number => sum(entries.map(({ amount }) => amount));

/** A point for each month of this year until now, or for each day. */
function courseOf(call: Asked, entries: Entry[]): MonthAndPrice {
  const { condition = {} } = call.body;
  const unit = condition.timeType === 'YEAR' ? 'month' : 'day';
  const [from, to] = daysOf(condition);
  // The end of a running week, month or year lies ahead; cutting it at now avoids empty points for
  // days or months to come.
  const end = to.isAfter(dayjs()) ? dayjs() : to;
  // `diff` counts whole units between the ends, and one more includes both: from 1 January to 15
  // March by month it gives 2, so there are 3 points. A start several days ahead makes a daily
  // count negative, which `Math.max` turns into an empty course.
  const points = Array.from({ length: Math.max(0, end.diff(from, unit) + 1) }, (_, index) => from.add(index, unit));
  const found = entries.filter(isAsked(call));
  // Matches by the same unit as the points, so an entry of 20 March falls to the point of 1 March
  // in a yearly course. The three lists in the answer belong together by index.
  const at = (point: dayjs.Dayjs) => found.filter(({ date }) => dayjs(date).isSame(point, unit));
  return {
    months: points.map((point) => point.format(unit === 'month' ? 'M月' : 'MM-DD')),
    prices: points.map((point) => total(at(point))),
    orderCounts: points.map((point) => at(point).length),
  };
}

/**
 * Shares with an equal `key` are added up; `row` holds the fields to show and has no influence on
 * the grouping.
 */
interface Share {
  key: unknown;
  amount: number;
  row: Partial<TopItem>;
}

/** What belongs together is one row; the largest comes first. */
function ranking(call: Asked, shares: Share[], written: (amount: string) => Partial<TopItem>): { list: TopItem[] } {
  const { pageIndex = 1, pageSize = 10 } = call.body.condition ?? {};
  // The whole covers all shares, not only the page that is returned. With no shares, or amounts
  // that add up to 0, it becomes 1, so that the percentage does not divide by zero.
  const whole = sum(shares.map(({ amount }) => amount)) || 1;
  const rows = [...new Set(shares.map(({ key }) => key))]
    .map((key) => {
      const own = shares.filter((share) => share.key === key);
      // Each key comes from a share, so there is a first one, and its `row` speaks for the whole
      // group.
      return { row: own[0]!.row, amount: sum(own.map(({ amount }) => amount)) };
    })
    .sort((one, other) => other.amount - one.amount);
  // Pages count from 1 and are cut after sorting, so the ranking runs on across pages. Amounts of
  // 30 and 10 give 75 and 25 percent.
  const list = rows.slice((pageIndex - 1) * pageSize, pageIndex * pageSize).map(({ row, amount }) => ({
    ...row,
    ...written(amount.toFixed(2)),
    percent: Number(((amount / whole) * 100).toFixed(2)),
  }));
  return { list };
}

/**
 * Makes one endpoint per source of entries. The names come from `customersOf`, as the customers in
 * `isAsked` do, so each entry that passes the filter finds its customer.
 */
const customerRanking = (path: string, entriesOf: (call: Asked) => Entry[]): Endpoint =>
  post<Asked['body']>(path, (call) => {
    const names = new Map(customersOf(call).map(({ agentId, name }) => [agentId, name]));
    const shares = entriesOf(call)
      .filter(isAsked(call))
      .map(({ agentId, amount }) => ({ key: agentId, amount, row: { agentName: names.get(agentId) } }));
    return ranking(call, shares, (totalMoney) => ({ totalMoney }));
  });

/** What waits for somebody at the supplier, at one of its organisations or at all. */
export function waitingCounts(call: Call): WaitingCounts {
  const agentIds = customersOf(call).map(({ agentId }) => agentId);
  // A missing `orgId` becomes NaN and then undefined, which lifts the restriction to one
  // organisation.
  const orgId = Number(call.query.orgId) || undefined;
  // Takes several sellers because an order passes those of all its lines. It counts once however
  // many of them match, unlike in `orderEntries`.
  const isOwn = (agentId: number, ...sellers: (number | undefined)[]) =>
    agentIds.includes(agentId) && (!orgId || sellers.includes(orgId));
  const { orders, payments, returns } = call.world;
  return {
    // An order may go to several of them.
    confirmOrderCount: orders.filter(
      ({ iAgentId, oOrderDetails, cNextStatus }) =>
        cNextStatus === 'CONFIRMORDER' && isOwn(iAgentId, ...oOrderDetails.map(({ salesOrgId }) => salesOrgId)),
    ).length,
    confirmPayCount: payments.vouchers.filter(
      ({ cPayType, iPayMentStatusCode, iAgentId, salesOrgId }) =>
        cPayType === 'PAYMENT' && iPayMentStatusCode === paymentStatus.waiting && isOwn(iAgentId, salesOrgId),
    ).length,
    confirmSaleReturnCount: returns.filter(
      ({ cSaleReturnStatus, agent, salesOrgId }) =>
        cSaleReturnStatus === 'SUBMITSALERETURN' && isOwn(agent, salesOrgId),
    ).length,
  };
}

export const endpoints: Endpoint[] = [
  post<Asked['body']>(router.HTTP_ORDER_GETDELIVERYCOUNT, (call): BusinessOverview => {
    // The sources stand in the same order as the names on the left; the cast hides a mix-up from
    // the type check.
    const [orders, pays, deliveries, returns] = [orderEntries, payEntries, deliveryEntries, returnEntries].map(
      (entriesOf) => entriesOf(call).filter(isAsked(call)),
    ) as [Entry[], Entry[], Entry[], Entry[]];
    return {
      ordersPrice: total(orders),
      ordersCount: orders.length,
      paysPrice: total(pays),
      paysCount: pays.length,
      deliverysPrice: total(deliveries),
      deliverysCount: deliveries.length,
      saleReturnPrice: total(returns),
      saleReturnCount: returns.length,
    };
  }),

  post<Asked['body']>(router.HTTP_ORDER_GETORDERMONTHANDPRICE, (call) => courseOf(call, orderEntries(call))),
  post<Asked['body']>(router.HTTP_ORDER_GETDELIVERYMONTHANDPRICE, (call) => courseOf(call, deliveryEntries(call))),

  post<Asked['body']>(router.HTTP_ORDER_GETPRODUCTTOP, (call) => {
    // Lines are tested one by one, by their own seller or else the order's, so an order of several
    // sellers gives only the matching lines to the ranking.
    const asked = isAsked(call);
    const shares = countingOrders(call.world).flatMap(({ iAgentId, dOrderDate = '', salesOrgId, oOrderDetails }) =>
      oOrderDetails
        .filter((line) => asked({ agentId: iAgentId, date: dOrderDate, orgId: line.salesOrgId ?? salesOrgId }))
        .map(({ iSKUId, cProductName, cSpecDescription, fSalePayMoney }) => ({
          key: iSKUId,
          amount: Number(fSalePayMoney ?? 0),
          row: { cProductName, cSpecDescription },
        })),
    );
    return ranking(call, shares, (priceFormat) => ({ priceFormat }));
  }),

  customerRanking(router.HTTP_ORDER_GETORDERSBYAGENTTOP, orderEntries),
  customerRanking(router.HTTP_ORDER_GETDELIVERYBYAGENTTOP, deliveryEntries),
  customerRanking(router.HTTP_ORDER_GETPAYSBYAGENTTOP, payEntries),
];
