/*
 * Tests which conditions the lists send for a tab and a filter. A row names the function, the tab
 * and the filter fields, and gives the conditions as short texts in the order in which they are
 * sent. The last test runs through all exported functions and checks that a chosen organisation
 * gets into each of them.
 */
import { expect, test } from 'vitest';
import type { FilterValues } from '../../services/filters/filterForm';
import * as queries from './queries';

/**
 * A plain copy of the module, so that functions can be looked up by name. A new export joins the
 * last test by itself, so `queries` may export nothing but functions that make conditions.
 */
const lists = { ...queries };

/**
 * Wraps each text as `{ value }`, the shape in which `valueIn` finds it.
 */
const toFilter = (fields: Record<string, string>): FilterValues =>
  Object.fromEntries(Object.entries(fields).map(([field, value]) => [field, { value }]));

const days = (from: string, to: string) => ({ [from]: '2026-09-01', [to]: '2026-12-01' });
/**
 * Most ranges of days run from the first second of one day to the last second of the other;
 * `hopeReceiveDate` is expected with the bare days.
 */
const START = '2026-09-01 00:00:00';
const END = '2026-12-01 23:59:59';

// The delivery row fills in `orderEndDate` alone and expects no condition on `createdDate`: half a
// range is not sent.
test.each<[keyof typeof lists, string, Record<string, string>, string[]]>([
  ['orderConditions', 'all', {}, []],
  [
    'orderConditions',
    'DELIVERGOODS',
    { orderNo: '04' },
    ['statusCode eq DELIVERGOODS STRING', 'searchOrderNo like 04 STRING'],
  ],
  // What a tab asks for stands beside the same of the filter.
  [
    'orderConditions',
    'PAYMENT',
    { orderPayType: 'PARTPAYMENT', orderSource: '0' },
    ['payStatus eq NOTPAYMENT STRING', 'payStatus eq PARTPAYMENT STRING', 'source eq 0 LONG'],
  ],
  [
    'orderConditions',
    'all',
    { ...days('orderConfirmStart', 'orderConfirmEnd'), ...days('hopeReceiveStartDate', 'hopeReceiveEndDate') },
    [`confirmDate between ${START} ${END} STRING`, 'hopeReceiveDate between 2026-09-01 2026-12-01 STRING'],
  ],
  [
    'presaleConditions',
    'all',
    { ...days('hopeReceiveStartDate', 'hopeReceiveEndDate'), presaleId: '701' },
    ['isPresell eq true BOOLEAN', 'presaleId eq 701 LONG', `presaleEndDate between ${START} ${END} LOCALDATETIME`],
  ],
  [
    'channelOrderConditions',
    'CONFIRMORDER',
    { channelAgentName: '2003' },
    ['isOtherFranchiser eq true BOOLEAN', 'statusCode eq CONFIRMORDER STRING', 'iAgentId eq 2003 LONG'],
  ],
  [
    'deliveryConditions',
    'DELIVERED',
    { orderAgentName: '2001', existLogisticWay: 'false', orderEndDate: '2026-12-01' },
    ['statusCode eq DELIVERED STRING', 'agentId like 2001 LONG', 'existLogisticWay like false BOOLEAN'],
  ],
  [
    'returnConditions',
    'SALERETURNING',
    { orderAgentName: '2001', orderAgentArea: '355' },
    ['saleReturnStatus eq SALERETURNING STRING', 'agentId eq 2001 LONG', 'agentAreaId eq 355 LONG'],
  ],
  [
    'expenseConditions',
    'all',
    { orderAgentName: '20010', orderStatus: 'CANCEL', salesOrgId: '110' },
    ['agentRelationId eq 20010 LONG', 'statusCode eq CANCEL STRING', 'salesOrgId eq 110 LONG'],
  ],
  ['receiptConditions', '4', { payNo: 'SK' }, ['payMentStatusCode eq 4 STRING', 'payNo like SK STRING']],
  // The channel counts only for payments online.
  ['receiptConditions', 'all', { orderPayType: '1', orderSettlementWays: '4' }, ['paytype eq 4 INTEGER']],
  ['receiptConditions', 'all', { orderPayType: '2', orderSettlementWays: '4' }, ['paytype eq 2 INTEGER']],
  ['receiptConditions', 'all', { orderSettlementWays: '4' }, []],
  ['refundConditions', 'all', {}, []],
  ['refundConditions', 'NOTCONFIRM', {}, ['payMentStatusCode eq 4 INTEGER']],
  ['rebateConditions', 'NOTCONFIRM', {}, ['rebateStatus eq NOTCONFIRM STRING']],
  ['withdrawalConditions', '1', {}, ['statusCode in 1,2 STRING']],
  ['withdrawalConditions', '0', {}, ['statusCode eq 0 STRING']],
])('%s at the tab %s with %j', (name, tab, fields, expected) => {
  const conditions = lists[name]({ tab, filter: toFilter(fields) });
  // Undefined parts are left out, so a single value reads `presaleId eq 701 LONG` and a range
  // shows both ends. Comparing the whole list also catches conditions that are too many or in
  // another order.
  expect(
    conditions.map(({ name: field, conditionType, v1, v2, valueType }) =>
      [field, conditionType, v1, v2, valueType].filter((part) => part !== undefined).join(' '),
    ),
  ).toEqual(expected);
});

test('every list is narrowed to the chosen organisation', () => {
  // Looks for the value and not the name, because the organisation isn't called the same
  // everywhere: rebates ask for `salesOrgId`, orders for `orgId`. Exactly one hit means that it is
  // neither forgotten nor added twice where one function builds on another.
  const asked = Object.values(lists).map((conditionsOf) =>
    conditionsOf({ tab: 'all', filter: {}, orgId: 110 }).filter(({ v1 }) => v1 === 110),
  );
  expect(asked.every((conditions) => conditions.length === 1)).toBe(true);
});
