/*
 * Makes the sample orders that the store starts with. pastOrder builds each one as a real order is
 * built: newOrder writes the header, priceOrder works out the money, and reach then takes the
 * steps one by one, so that status and records agree. seedOrders lays what is special to a sample,
 * such as a download result or a reason for refusal, over the finished order.
 */
import type { Order, OrderDetail } from '../../records/order';
import { daysAgo } from '../dates';
import type { Article } from '../goods/articles';
import { sample } from '../goods/catalogueSeed';
import { type Customer, seed as seedCompany } from '../people/company';
import { newOrder } from './orderHeader';
import { reach, type Step } from './orderSteps';
import { priceOrder } from './pricing/priceOrder';

/**
 * A tuple, to keep the samples below short; the article's first SKU is the one that is ordered.
 */
type Line = [article: Article, quantity: number, cMemo?: string];

/** Who looks after the customers at the supplier. */
const SALESMAN = '何俊杰';

/** An order as it was a while ago: it took each step a day after the one before. No client has given its lines keys. */
function pastOrder(customer: Customer, number: number, days: number, steps: Step[], lines: Line[]): Order {
  // Line ids come from the order's number: the lines of order 3 are 300, 301 and so on. They
  // repeat between customers whose orders have the same number.
  const order = priceOrder(
    newOrder(
      customer,
      lines.map(([{ bizProductId, lsProductSkus }, iQuantity, cMemo], index) => ({
        id: number * 100 + index,
        iSKUId: lsProductSkus[0]!.id,
        bizProductId,
        iQuantity,
        cMemo,
      })),
    ),
    {
      customer,
      mayEditPrices: false,
      mayAddGifts: false,
      rebates: [],
      coupons: [],
      points: 0,
      // No sample carries freight, so the amount to pay comes from the goods alone.
      freight: () => 0,
    },
  );
  // Done after pricing, which starts from a draft. Order 3 of a customer with id 5 gets the id 503
  // and the number XSDD-5-0003. Numbers must stay below 100, or the ids would run into those of
  // the next customer.
  Object.assign(order, {
    id: customer.agentId * 100 + number,
    cOrderNo: `XSDD-${customer.agentId}-${String(number).padStart(4, '0')}`,
    cDraftNo: undefined,
    isAgentSubmit: true,
    dOrderDate: daysAgo(days),
    dOrderCreateDate: daysAgo(days),
  });
  for (const line of order.oOrderDetails as Partial<OrderDetail>[]) delete line.idKey;
  // The steps must be given in the order they were taken, because reach makes the last one the
  // order's status.
  for (const [index, step] of steps.entries()) {
    // Saving, submitting and receiving are done by the customer; the other steps are recorded
    // under the salesman.
    const isOwn = ['SAVEORDER', 'SUBMITORDER', 'TAKEDELIVERY'].includes(step);
    // An order of 24 days ago with five steps took them 24, 23, 22, 21 and 20 days ago. The floor
    // of 0 keeps steps from lying in the future.
    reach(order, step, isOwn ? customer.contact : SALESMAN, daysAgo(Math.max(0, days - index)));
  }
  return order;
}

/** Not the customer has written it. */
const bySalesman = (order: Order): Order => ({
  ...order,
  isAgentSubmit: false,
  oStatusRecord: order.oStatusRecord!.map((step) => ({ ...step, oCreater: { cFullName: SALESMAN } })),
});

/** Orders in every state. */
export function seedOrders(): Order[] {
  // Taken by position, so the company's seed must keep these three customers first and in this
  // sequence.
  const [grocer, wineShop, chain] = seedCompany().customers as [Customer, Customer, Customer];
  const { oneSpec, longName, plain, twoSpecs, tiers, withGift, cartonsOnly, discounted, shared, sharedElsewhere } =
    sample;
  return [
    {
      ...pastOrder(
        grocer,
        1,
        24,
        ['SUBMITORDER', 'CONFIRMORDER', 'DELIVERGOODS', 'TAKEDELIVERY', 'ENDORDER'],
        [
          [oneSpec, 48, '请发最新日期的批次'],
          [longName, 1, '礼盒不要压，单独装车；送到后先联系仓库李师傅，验货后再签收。'],
          [plain, 20],
        ],
      ),
      cDownloadSource: 1,
      isDownSuccess: true,
    },
    {
      ...pastOrder(
        grocer,
        2,
        9,
        ['SUBMITORDER', 'CONFIRMORDER', 'DELIVERGOODS'],
        [
          [twoSpecs, 120],
          [tiers, 12],
        ],
      ),
      cDownloadSource: 1,
      cDownloadMsg: '客户编码不存在',
    },
    pastOrder(grocer, 3, 4, ['SUBMITORDER', 'CONFIRMORDER'], [[withGift, 96]]),
    pastOrder(
      grocer,
      4,
      1,
      ['SUBMITORDER'],
      [
        [cartonsOnly, 24],
        [plain, 10],
      ],
    ),
    pastOrder(grocer, 5, 0, ['SAVEORDER'], [[discounted, 48]]),
    bySalesman(pastOrder(wineShop, 1, 2, ['SUBMITORDER'], [[cartonsOnly, 60]])),
    {
      ...pastOrder(wineShop, 2, 6, ['SUBMITORDER', 'OPPOSE'], [[longName, 3]]),
      cOpposeMemo: '礼盒装已停产，请改订散装',
    },
    pastOrder(
      chain,
      1,
      3,
      ['SUBMITORDER'],
      [
        [shared, 40],
        [sharedElsewhere, 60],
      ],
    ),
  ];
}
