/*
 * Counts the documents that wait for a next step. The endpoint picks a counter by the voucher in
 * the query and hands it the ids of the customers that the asker may list; without a voucher,
 * waitingCounts answers instead. Counts by status share one helper, while what is still to be paid
 * is worked out separately.
 */
import { router } from '../../app/router';
import { type Call, type Endpoint, get, refuse } from '../endpoints';
import { moneyOf } from '../payments/ledger';
import { listedCustomers } from '../people/customers';
import { waitingCounts } from '../tenant/businessStatistics';
import { isPayable, ordersOf } from './orderList';

export const seed = () => ({});

type Counts = Record<string, number>;

/**
 * Every code gets an entry, 0 if no document has it, and a status outside the codes isn't counted.
 * With the prefix, CONFIRMORDER becomes notCONFIRMORDER.
 */
const count = (statuses: (string | undefined)[], codes: string[], prefix = ''): Counts =>
  Object.fromEntries(codes.map((code) => [prefix + code, statuses.filter((status) => status === code).length]));

/** How many documents wait for somebody, by the tab that lists them. */
const counters: Record<string, (call: Call, agentIds: number[]) => Counts> = {
  order(call) {
    const orders = ordersOf(call);
    const waiting = count(
      orders.map(({ cNextStatus }) => cNextStatus),
      ['CONFIRMORDER', 'DELIVERGOODS', 'TAKEDELIVERY'],
      'not',
    );
    const notPAYMENT = orders.filter((order) => isPayable(call.world, order)).length;
    // The sum starts from notPAYMENT: 2, 1 and 0 waiting with 3 payable give 6. An order that
    // waits and is payable counts twice.
    return { ...waiting, notPAYMENT, notall: Object.values(waiting).reduce((all, one) => all + one, notPAYMENT) };
  },

  delivery: ({ world }, agentIds) =>
    count(
      world.deliveries.filter(({ iAgentId }) => agentIds.includes(iAgentId)).map(({ cStatusCode }) => cStatusCode),
      ['NOTDELIVER', 'DELIVERING'],
    ),

  saleReturn: ({ world }, agentIds) =>
    count(
      world.returns.filter(({ agent }) => agentIds.includes(agent)).map(({ cSaleReturnStatus }) => cSaleReturnStatus),
      ['SUBMITSALERETURN', 'CONFIRMSALERETURNORDER', 'SALERETURNING'],
    ),

  expense({ world }, agentIds) {
    // Cancelled orders go first, so what they leave unpaid isn't counted below.
    const open = world.expenseOrders.filter(
      ({ agentId, statusCode }) => agentIds.includes(agentId) && statusCode !== 'CANCEL',
    );
    return {
      NOTCONFIRM: open.filter(({ statusCode }) => statusCode === 'NOTCONFIRM').length,
      notPAYMENT: open.filter(({ expenseOrderNo }) => moneyOf(world, expenseOrderNo).unpaid > 0).length,
    };
  },

  // Those that the list shows are settled.
  refund: () => ({ 2: 0, 5: 0 }),
};

export const endpoints: Endpoint[] = [
  get(router.HTTP_ORDER_GETORDERSTATUSCOUNTS, (call) => {
    if (!call.query.voucher) return waitingCounts(call);
    const counter = counters[call.query.voucher];
    if (!counter) throw refuse('无效的数据', 996);
    return counter(
      call,
      listedCustomers(call).map(({ agentId }) => agentId),
    );
  }),
];
