/*
 * Calculates a customer's order figures and his account statement from the orders, deliveries,
 * payments, expenses and rebates of the world at each request; nothing is stored. `askedOf`
 * settles whose figures are meant, `salesOf` turns his orders into dated amounts, and the totals,
 * charts and monthly rows add these up. The statement merges all kinds of documents by date and
 * has `balancesAt` work out the balances anew for each line. Dates stay text that starts with
 * year, month and day, so slicing and comparing them as strings is enough.
 */
import dayjs from 'dayjs';
import { router } from '../../app/router';
import { FloatCalc, sum } from '../../records/decimal';
import type { Order } from '../../records/order';
import { paymentStatus } from '../../records/payment';
import { rebateMoney } from '../../records/rebate';
import type { AccountRow } from '../../records/statistics';
import { now } from '../dates';
import { type Call, type Endpoint, get } from '../endpoints';
import { countingOrders } from '../orders/countingOrders';
import { payableOf, usesOf } from '../payments/ledger';
import { customerOf } from '../people/customers';

export const seed = () => ({});

/**
 * The position plus one is the number that `quarterOf` returns.
 */
const quarters = ['第一季度', '第二季度', '第三季度', '第四季度'];

/** Whose figures are asked for, at one of his suppliers or at all. */
function askedOf(call: Call) {
  // A `bizId` that is left out, not a number or 0 becomes `undefined`, which the functions below
  // take as all suppliers.
  return { agentId: customerOf(call, undefined).agentId, bizId: Number(call.query.bizId) || undefined };
}

const monthOf = (date: string): string => date.slice(0, 7);

/**
 * Takes a month such as "2024-05": 5 / 3 is rounded up to 2, the second quarter.
 */
const quarterOf = (month: string): number => Math.ceil(Number(month.slice(5)) / 3);

interface Sale {
  order: Order;
  date: string;
  /**
   * What the order counts for in this request, which may be less than its full price.
   */
  amount: number;
}

/** What the customer has ordered. Of an order that several supply, only one's part may be meant. */
function salesOf(call: Call): Sale[] {
  const { agentId, bizId } = askedOf(call);
  // If lines of 300 and 200 belong to two suppliers, asking for the first gives 300 and asking for
  // none gives the order's `fPayMoney`. An order without `bBizs` counts in full, as the filter
  // below has already dropped those with no group for the supplier.
  const amountOf = ({ bBizs, fPayMoney = 0, oOrderDetails }: Order) =>
    bBizs && bizId
      ? sum(oOrderDetails.filter((line) => line.bizId === bizId).map(({ fSalePayMoney }) => fSalePayMoney))
      : Number(fPayMoney);
  return countingOrders(call.world, agentId)
    .filter(({ oOrderBizGroups }) => !bizId || oOrderBizGroups.some((group) => group.bizId === bizId))
    .map((order) => ({ order, date: order.dOrderDate ?? '', amount: amountOf(order) }));
}

const total = (sales: Sale[]): number => sum(sales.map(({ amount }) => amount));

/**
 * Makes an endpoint that adds up the sales of the year in the query, while `isAsked` narrows them
 * to a part of it. With year 2024 and quarter 2, the months 2024-04 to 2024-06 remain. An order
 * without a date has an empty text and falls out at the year.
 */
const totalFor = (path: string, isAsked: (month: string, query: Call['query']) => boolean): Endpoint =>
  get(path, (call) =>
    total(
      salesOf(call).filter(({ date }) => date.startsWith(`${call.query.year}-`) && isAsked(monthOf(date), call.query)),
    ),
  );

/** The last twelve months, this one included. */
const lastYear = (): string[] =>
  Array.from({ length: 12 }, (_, index) =>
    dayjs()
      .subtract(11 - index, 'month')
      .format('YYYY-MM'),
  );

function monthlyRows(call: Call) {
  const sales = salesOf(call);
  const { agentId, bizId } = askedOf(call);
  const received = call.world.deliveries.filter(
    (delivery) =>
      delivery.iAgentId === agentId &&
      delivery.cStatusCode === 'DELIVERED' &&
      (!bizId || Number(delivery.bizId) === bizId),
  );
  const priceIn = (month: string) => total(sales.filter(({ date }) => monthOf(date) === month));
  // Just months with an order get a row, the newest first. Sorting as text works because months
  // are written with two digits.
  const months = [...new Set(sales.map(({ date }) => monthOf(date)))].sort().reverse();
  return months.map((month) => {
    // The calendar month before, not the row below: if it had no orders, this is 0 and `margin`
    // stays blank, so the division by zero in the next step never shows.
    const before = priceIn(dayjs(month).subtract(1, 'month').format('YYYY-MM'));
    // From 1000 to 1200 gives 20 and "环比+20%"; from 1000 to 900 gives -10, which brings its own
    // sign.
    const change = Math.round((priceIn(month) / before - 1) * 100);
    return {
      year: Number(month.slice(0, 4)),
      month: Number(month.slice(5)),
      margin: before ? `环比${change < 0 ? '' : '+'}${change}%` : '',
      orderCount: sales.filter(({ date }) => monthOf(date) === month).length,
      orderPrice: priceIn(month),
      deliveryPrice: sum(
        received
          .filter(({ oDeliveryStatuse }) => monthOf(oDeliveryStatuse.dCreated) === month)
          .map(({ fPayMoney }) => fPayMoney),
      ),
    };
  });
}

/** What the customer had left at a moment of his payments, and of his rebates. */
function balancesAt(call: Call, moment: string): Pick<AccountRow, 'fPayTotalMoney' | 'fRebateTotalMoney'> {
  const { world } = call;
  const { agentId, bizId } = askedOf(call);
  // A payment counts from its creation date if it is confirmed by now. What is left of it is its
  // amount less the uses up to the moment.
  const prepaid = world.payments.vouchers
    .filter(
      (voucher) =>
        voucher.iAgentId === agentId &&
        voucher.iPayMentStatusCode === paymentStatus.confirmed &&
        voucher.dPayCreateDate <= moment &&
        (!bizId || voucher.bizId === bizId),
    )
    .map((voucher) => {
      // Uses for a closed payable, or for one that cannot be found, do not reduce the balance: of
      // 1000 with 300 used on an open order and 200 on a closed one, 700 are left.
      const uses = usesOf(world, voucher).filter(
        ({ dPayDate, cVoucherNo }) => dPayDate <= moment && payableOf(world, cVoucherNo)?.isClosed === false,
      );
      return FloatCalc.sub(voucher.iAmount, sum(uses.map(({ iAmount }) => iAmount)));
    });
  // Rebates spent on orders up to the moment. They are subtracted per `cRebateNo` below, and a
  // rebate that is unconfirmed or expired at the moment drops out together with its uses.
  const used = countingOrders(world, agentId)
    .filter(({ dOrderDate = '' }) => dOrderDate <= moment)
    .flatMap(({ oRebates = [] }) => oRebates);
  const rebates = world.rebates
    .filter(
      ({ agent, isAudited, confirmDate = '', dValidEndDate }) =>
        agent === agentId && isAudited && confirmDate <= moment && !(dValidEndDate && dValidEndDate < moment),
    )
    .map(({ cRebateNo, fRebateMoney = 0 }) =>
      FloatCalc.sub(fRebateMoney, rebateMoney(used.filter((one) => one.cRebateNo === cRebateNo))),
    );
  return { fPayTotalMoney: sum(prepaid), fRebateTotalMoney: sum(rebates) };
}

interface Entry extends AccountRow {
  /**
   * Serves for sorting and filtering; `accountOf` replaces it by year, month and day before the
   * row goes out.
   */
  date: string;
}

/** All that has moved the customer's account, the earliest first. */
function entriesOf(call: Call): Entry[] {
  const { world, query } = call;
  const { agentId, bizId } = askedOf(call);
  // Compares as numbers, since documents may hold the supplier's id in different types.
  const isAsked = (document: { bizId?: unknown }) => !bizId || Number(document.bizId) === bizId;
  // The statement follows either deliveries, by the day they were sent, or orders, never both, as
  // the same goods would count twice. A delivery not yet sent has no date and is left out.
  const goods: Entry[] =
    query.type === 'DELIVERY'
      ? world.deliveries
          .filter((delivery) => delivery.iAgentId === agentId && delivery.dSendDate && isAsked(delivery))
          .map(({ cDeliveryNo, dSendDate = '', fPayMoney }) => ({
            cVoucherType: 'DELIVERY',
            cVoucherNo: cDeliveryNo,
            date: dSendDate,
            fOrderPrice: fPayMoney,
          }))
      : salesOf(call).map(({ order, date, amount }) => ({
          cVoucherType: 'ORDER',
          cVoucherNo: order.cOrderNo,
          date,
          fOrderPrice: amount,
          fRebateTOCashPrice: order.fRebateCashMoney,
        }));
  // The kind of payment decides the column: a refund fills `fRefundPrice`, any other
  // `fPaymentPrice`.
  const money = world.payments.vouchers
    .filter(
      (voucher) =>
        voucher.iAgentId === agentId && voucher.iPayMentStatusCode === paymentStatus.confirmed && isAsked(voucher),
    )
    .map(({ cPayType, cPayNo, dPayCreateDate, iAmount }) => ({
      cVoucherType: cPayType,
      cVoucherNo: cPayNo,
      date: dPayCreateDate,
      [cPayType === 'REFUND' ? 'fRefundPrice' : 'fPaymentPrice']: iAmount,
    }));
  const expenses = world.expenseOrders
    .filter((expense) => expense.agentId === agentId && expense.statusCode === 'ENDCONFIRM' && isAsked(expense))
    .map(({ expenseOrderNo, createDate, price }) => ({
      cVoucherType: 'EXPENSE',
      cVoucherNo: expenseOrderNo,
      date: createDate,
      fExpenseOrderPrice: price,
    }));
  const rebates = world.rebates
    .filter(({ agent, isAudited, fRebateMoney }) => agent === agentId && isAudited && fRebateMoney)
    .map(({ cRebateNo, confirmDate = '', fRebateMoney }) => ({
      cVoucherType: 'REBATE',
      cVoucherNo: cRebateNo,
      date: confirmDate,
      fRebatePrice: fRebateMoney,
    }));
  // The sort is stable, so documents of the same moment keep the order goods, money, expenses,
  // rebates.
  return [...goods, ...money, ...expenses, ...rebates].sort((one, other) => one.date.localeCompare(other.date));
}

/**
 * The columns that the closing row adds up. A new kind of amount in `entriesOf` needs its name
 * here too, or the total leaves it out.
 */
const AMOUNTS = [
  'fOrderPrice',
  'fExpenseOrderPrice',
  'fPaymentPrice',
  'fRefundPrice',
  'fRebatePrice',
  'fRebateTOCashPrice',
] as const;

/** An account of some months: the balances at their beginning, each document, and what it all comes to. */
function accountOf(call: Call): AccountRow[] {
  const { year, startMonth = '1', endMonth = '12' } = call.query;
  // Padding makes "3" into "03", without which the comparison of months as text would put 10
  // before 3.
  const first = `${year}-${startMonth.padStart(2, '0')}`;
  const last = `${year}-${endMonth.padStart(2, '0')}`;
  const entries = entriesOf(call).filter(({ date }) => monthOf(date) >= first && monthOf(date) <= last);
  // The earlier of the period's end and the present, so that a rebate which expires later this
  // month still counts. The 31st serves for short months too, as the text is just compared:
  // "2024-02-31 23:59:59" comes after all of February and before March.
  const end = [`${last}-31 23:59:59`, now()].sort()[0]!;
  const sums = AMOUNTS.map((name) => [name, sum(entries.map((entry) => entry[name]))]);
  return [
    { cVoucherTypeName: '期初余额', ...balancesAt(call, `${first}-01`) },
    ...entries.map(({ date, ...entry }) => ({
      ...entry,
      year: Number(date.slice(0, 4)),
      month: Number(date.slice(5, 7)),
      day: Number(date.slice(8, 10)),
      ...balancesAt(call, date),
    })),
    { ...Object.fromEntries(sums), ...balancesAt(call, end) },
  ];
}

export const endpoints: Endpoint[] = [
  totalFor(router.HTTP_ORDER_ORDERPRICEFORYEAR, () => true),
  totalFor(router.HTTP_ORDER_ORDERPRICEFORQUARTER, (month, { quarter }) => quarterOf(month) === Number(quarter)),
  totalFor(router.HTTP_ORDER_ORDERPRICEFORMONTH, (month, query) => Number(month.slice(5)) === Number(query.month)),

  get(router.HTTP_ORDER_GETORDERPRICEBYMONTH, (call) => {
    const sales = salesOf(call);
    const months = lastYear();
    return { months, prices: months.map((month) => total(sales.filter(({ date }) => monthOf(date) === month))) };
  }),

  get(router.HTTP_ORDER_GETORDERPRICEBYQUARTER, (call) => {
    // Twelve months in a row contain each calendar month once, so a quarter may join two years: in
    // May 2024 the second quarter consists of June 2023, April and May 2024.
    const sales = salesOf(call).filter(({ date }) => lastYear().includes(monthOf(date)));
    const prices = quarters.map((name, index) => ({
      name,
      value: total(sales.filter(({ date }) => quarterOf(monthOf(date)) === index + 1)),
    }));
    return { quarters, prices };
  }),

  get(router.HTTP_ORDER_GETORDERSTATISTICSLIST, (call) => {
    const { pageIndex = 1, pageSize = 10 } = call.query;
    // Pages count from 1: page 2 of 10 takes rows 10 to 19, and a page beyond the end is empty.
    const start = (Number(pageIndex) - 1) * Number(pageSize);
    return { list: monthlyRows(call).slice(start, start + Number(pageSize)) };
  }),

  get(router.HTTP_ORDER_GETACCOUNTCHECKLISTFORMONTH, accountOf),
];
