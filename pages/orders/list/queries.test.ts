/*
 * Pins down what the document lists send to the server for a tab and a set of search fields. Sales
 * orders are compared as plain parameters, the other lists as conditions shortened to one line of
 * text each. The sequence of the conditions is part of what is expected. Two tests at the end
 * cover the supplier and customer that narrow a search, and the deliveries, whose conditions are
 * written even when empty.
 */
import { expect, test } from 'vitest';
import type { FilterValues } from '../../../services/filters/filterForm';
import {
  deliveryConditions,
  expenseConditions,
  orderParams,
  rebateConditions,
  refundConditions,
  returnConditions,
  withdrawalConditions,
} from './queries';

/**
 * Wraps each plain value as { value }, the shape in which the filter form holds it.
 */
const toFilter = (fields: Record<string, string>): FilterValues =>
  Object.fromEntries(Object.entries(fields).map(([field, value]) => [field, { value }]));

/**
 * The names of the fields differ from list to list, so they are passed in; the two days stay the
 * same.
 */
const days = (from: string, to: string) => ({ [from]: '2026-09-01', [to]: '2026-12-01' });
const START = '2026-09-01 00:00:00';
/**
 * The last day counts in full: 2026-12-01 in the form is sent as one second before midnight.
 */
const END = '2026-12-01 23:59:59';

/** "statusCode neq CANCEL STRING" */
const inShort = (conditions: object[]) =>
  (conditions as Record<string, unknown>[]).map(({ name, conditionType, op, v1, v2, valueType, type }) =>
    [name, conditionType ?? op, v1, v2, valueType ?? type].filter((part) => part !== undefined).join(' '),
  );

// The tab PAYMENT sets both status and payStatus. Once the user picks a payment type, that
// replaces payStatus while status stays PAYMENT.
test.each<[string, Record<string, string>, object]>([
  ['all', {}, {}],
  ['DELIVERGOODS', { orderNo: '04' }, { status: 'DELIVERGOODS', searchOrderNo: '04' }],
  ['PAYMENT', {}, { status: 'PAYMENT', payStatus: 'PAYMENT' }],
  ['PAYMENT', { orderPayType: 'PARTPAYMENT' }, { status: 'PAYMENT', payStatus: 'PARTPAYMENT' }],
  ['all', days('orderDateStart', 'orderDateEnd'), { startDate: START, endDate: END }],
  ['all', { orderDateEnd: '2026-12-01', orderPresell: 'false' }, { endDate: END, isPresell: 'false' }],
  [
    'all',
    { orderProductCategory: '3', orderProductSpecified: '12', bizId: '11' },
    { iPrdouctClassId: '3', iProductId: '12', salesOrgId: '11' },
  ],
])('orders at the tab %s with %j', (tab, fields, expected) => {
  const params = orderParams({ tab, filter: toFilter(fields) });
  // Empty parameters are dropped before comparing, so a case names just what was filled in. The
  // text 'false' is not empty and stays.
  expect(Object.fromEntries(Object.entries(params).filter(([, value]) => value))).toEqual(expected);
});

const lists = {
  expenses: expenseConditions,
  returns: returnConditions,
  refunds: refundConditions,
  rebates: rebateConditions,
  withdrawals: withdrawalConditions,
};

// With a first day but no last one, the condition is still a between and merely lacks its second
// value, as the returns show. A last day without a first one brings no condition at all.
test.each<[keyof typeof lists, string, Record<string, string>, string[]]>([
  ['expenses', 'all', {}, []],
  [
    'expenses',
    'PAYMENT',
    { orderNo: '7', orderMinMoney: '10', orderMaxMoney: '99.5' },
    [
      'statusCode neq CANCEL STRING',
      'payStatusCode in NOTPAYMENT,PARTPAYMENT,CONFIRMPAYMENT STRING',
      'expenseOrderNo like 7 STRING',
      'price between 10 99.5 DOUBLE',
    ],
  ],
  // An upper bound alone asks for nothing.
  ['expenses', 'all', { orderMaxMoney: '99', orderEndDate: '2026-12-01' }, []],
  [
    'expenses',
    'ENDCONFIRM',
    { ...days('orderStartDate', 'orderEndDate'), orderPayType: 'NOTPAYMENT', bizId: '11' },
    [
      'statusCode eq ENDCONFIRM STRING',
      `createDate between ${START} ${END} LOCALDATETIME`,
      'payStatusCode eq NOTPAYMENT STRING',
      'salesOrgId eq 11 LONG',
    ],
  ],
  [
    'returns',
    'SALERETURNING',
    { searchSaleReturnNo: 'T', orderNo: 'X', returnOrderStartDate: '2026-09-01', cReturnStatus: 'ENDREFUND' },
    [
      'saleReturnStatus eq SALERETURNING STRING',
      'saleReturnNo like T STRING',
      'orderNo like X STRING',
      `createdDate between ${START} LOCALDATETIME`,
      'refundStatus eq ENDREFUND STRING',
    ],
  ],
  ['refunds', 'all', {}, ['payMentStatusCode in 2,5 INTEGER']],
  ['refunds', 'CLOSE', {}, ['payMentStatusCode eq 5 INTEGER']],
  ['rebates', 'UNUSEABLE', {}, ['beabled eq disable STRING']],
  ['withdrawals', 'all', {}, []],
  ['withdrawals', '1', {}, ['statusCode in 1,2 STRING']],
  ['withdrawals', '2', {}, ['statusCode eq 3 STRING']],
])('%s at the tab %s with %j', (list, tab, fields, expected) => {
  expect(inShort(lists[list]({ tab, filter: toFilter(fields) }))).toEqual(expected);
});

test('the chosen supplier and the customer for whom a manager orders are asked for first', () => {
  // The two ids differ, so a mix-up between them would show.
  const asked = { tab: 'all', filter: {}, bizId: 11, orgId: 110 };
  expect(inShort(expenseConditions(asked))).toEqual(['orgId eq 110 LONG', 'bizId eq 11 LONG']);
  expect(inShort(returnConditions(asked))).toEqual(['orgId eq 110 LONG', 'bizId eq 11 LONG']);
  // Rebates know the organisation as salesOrgId, not as orgId.
  expect(inShort(rebateConditions(asked))).toEqual(['salesOrgId eq 110 LONG', 'bizId eq 11 LONG']);
  // Withdrawals are narrowed by the tab alone; neither id has any effect.
  expect(inShort(withdrawalConditions(asked))).toEqual([]);
  // Deliveries add the supplier behind their fixed conditions, hence the last entry. The type is
  // written in small letters there.
  expect(inShort(deliveryConditions(asked)).at(-1)).toBe('bizId eq 11 long');
});

test('deliveries are asked for with every field, empty or not', () => {
  const filter = toFilter({ orderNo: 'X', orderAgentName: '2001', ...days('orderStartDate', 'orderEndDate') });
  // Two blanks in a row mark an empty v1: inShort leaves out undefined parts but keeps empty
  // texts. The range of days has no op, so its line goes straight from the name to the values.
  expect(inShort(deliveryConditions({ tab: 'DELIVERING', filter }))).toEqual([
    'cStatusCode eq DELIVERING string',
    'cOrderNo like X string',
    'cDeliveryNo like  string',
    'cLogisticsBillNo like  string',
    'iAgentId eq 2001 long',
    `dCreated ${START} ${END} stringTime`,
    'cPayStatusCode eq  string',
    'iAgentId.iAgentCategoryId eq  long',
  ]);
});
