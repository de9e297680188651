/*
 * Checks the buttons that an order gets in the list, by state, payment and conditions. Each case
 * changes a customer who has all the dealer's rights and may pay, and compares the button texts
 * joined by blanks, so their sequence counts too.
 */
import { expect, test } from 'vitest';
import type { OrderRowFlags } from '../../../records/order';
import { dealerRights } from '../../../server/people/rights';
import { orderRowButtons, type RowConditions } from './orderRowButtons';

const customer: RowConditions = {
  isStaff: false,
  isRelationOrder: false,
  rights: Object.fromEntries(dealerRights.map((name) => [name, true as const])),
  mayPay: true,
  pricesHidden: false,
  paysConfirmedOnly: false,
};

/**
 * Payable by its flag and its payment status, so each later case can take away paying by changing
 * one thing.
 */
const submitted = { cNextStatus: 'CONFIRMORDER', isShowPayBtn: true, cPayStatusCode: 'NOTPAYMENT' };
const ended = { cNextStatus: 'ENDORDER', isShowSaleReturnBtn: true };

// A saved order gets no 删除, since deleting needs CONFIRMORDER. An order at DELIVERGOODS can be
// returned just because isDeliverying is set, and at ENDORDER a manager can't return it although
// the flag allows it.
test.each<[string, OrderRowFlags, Partial<RowConditions>, string]>([
  ['saved', { cNextStatus: 'SUBMITORDER' }, {}, '编辑 提交'],
  ['submitted', submitted, {}, '编辑 删除 去付款'],
  ['submitted, without rights', submitted, { rights: {}, mayPay: false }, ''],
  ['submitted, where only confirmed orders are paid', submitted, { paysConfirmedOnly: true }, '编辑 删除'],
  ['submitted, with hidden prices', submitted, { pricesHidden: true }, '编辑 删除'],
  ['submitted, through a relation', submitted, { isRelationOrder: true }, '编辑 删除'],
  ['paid, though not confirmed', { ...submitted, cPayStatusCode: 'CONFIRMPAYMENT_ALL' }, {}, '编辑 删除'],
  ['sent in part', { cNextStatus: 'DELIVERGOODS', isDeliverying: true, isShowSaleReturnBtn: true }, {}, '退货'],
  ['sent, with nothing to return', { cNextStatus: 'TAKEDELIVERY' }, {}, ''],
  ['finished', ended, {}, '退货'],
  ['finished, for a manager', ended, { isStaff: true }, ''],
])('an order that is %s', (_, flags, conditions, texts) => {
  const buttons = orderRowButtons(flags, { ...customer, ...conditions });
  expect(buttons.map(({ text }) => text).join(' ')).toBe(texts);
});
