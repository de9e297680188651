/*
 * Checks the rules that decide where a user goes after sending an order. Two builders supply an
 * order and conditions under which payment is offered, and the table rows override single fields
 * to show what takes the offer away. One table compares the whole list of steps, the other the yes
 * or no of going straight to payment.
 */
import { expect, test } from 'vitest';
import type { Order } from '../../records/order';
import { nextSteps, paysAtOnce, type ResultConditions } from './submitRules';

/**
 * The overrides are spread last, so even an undefined one counts: { biz: undefined } takes the
 * business away.
 */
const conditions = (rest: Partial<ResultConditions> = {}): ResultConditions => ({
  sending: 'submit',
  pricesHidden: false,
  mayPay: true,
  biz: { entersPayment: true, paysOnceConfirmed: false },
  isRelationOrder: false,
  partnerPays: false,
  ...rest,
});
const order = (rest: Partial<Order> = {}) => ({ fPayMoney: 10, cNextStatus: 'CONFIRMORDER', ...rest }) as Order;
const opposed = { cNextStatus: 'OPPOSE' };

test.each<[string, Partial<Order>, Partial<ResultConditions>, string[]]>([
  ['an order', {}, {}, ['view', 'pay', 'goOn']],
  ['a paid one', { cPayStatusCode: 'FINISHPAYMENT' }, {}, ['view', 'goOn']],
  ['one for nothing', { fPayMoney: 0 }, {}, ['view', 'goOn']],
  ['one of which nothing is said to be due', { fPayMoney: undefined }, {}, ['view', 'goOn']],
  ['one that was only saved', {}, { sending: 'save' }, ['view', 'goOn']],
  ['one at hidden prices', {}, { pricesHidden: true }, ['view', 'goOn']],
  ['one of several businesses', {}, { biz: undefined }, ['view', 'goOn']],
  [
    'one that is paid once it is confirmed',
    {},
    { biz: { entersPayment: true, paysOnceConfirmed: true } },
    ['view', 'goOn'],
  ],
  ['an opposed one', opposed, {}, ['goOn']],
  ['an opposed one that a partner lets pay', opposed, { partnerPays: true }, ['partnerPay', 'goOn']],
])('the ways on from %s', (_, fields, special, steps) => {
  // The order of the steps counts too, as the dialog shows its buttons in it.
  expect(nextSteps(order(fields), conditions(special))).toEqual(steps);
});

test.each<[boolean, Partial<Order>, Partial<ResultConditions>]>([
  [true, {}, {}],
  [false, opposed, {}],
  [false, { fPayMoney: 0 }, {}],
  [false, { oPayWayCode: { cCode: 'LATER', cName: '月结' } }, {}],
  [false, {}, { biz: { entersPayment: false, paysOnceConfirmed: false } }],
  [false, {}, { pricesHidden: true }],
  [false, {}, { sending: 'save' }],
  [false, {}, { mayPay: false }],
])('leads straight to the payment: %s', (expected, fields, special) => {
  // The fields come after FIRSTPAY, so the row with LATER replaces it; the other rows keep it and
  // fail, where they do, for their own reason.
  const paidFirst = order({ oPayWayCode: { cCode: 'FIRSTPAY', cName: '先款后货' }, ...fields });
  expect(paysAtOnce(paidFirst, conditions(special))).toBe(expected);
});
