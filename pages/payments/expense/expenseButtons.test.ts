/*
 * Checks which buttons an expense order offers, by its two statuses and by who reads it. Each row
 * is written as the user would see it: the texts in order, with '!' after the emphasised one.
 */
import { expect, test } from 'vitest';
import type { ExpenseOrder } from '../../../records/expenseOrder';
import { dealerRights, managerRights } from '../../../server/people/rights';
import { expenseButtons } from './expenseButtons';

/**
 * Rights are looked up by name, so a list becomes an object: ['a'] gives { a: true }, and a name
 * not in it is undefined.
 */
const rightsOf = (names: string[]) => Object.fromEntries(names.map((name) => [name, true as const]));
const manager = { isStaff: true, rights: rightsOf(managerRights), pricesHidden: false };
const customer = { isStaff: false, rights: rightsOf(dealerRights), pricesHidden: false };
/**
 * Has the right to see the list but not the one to pay, which tells the two customer rights apart.
 */
const reader = { ...customer, rights: rightsOf(['agentExpenseOrderList']) };

// In the first row both paying and auditing are possible, and the audit gets the emphasis although
// paying stands first. In 'ENDCONFIRM PARTPAYMENT' there is no audit, so the emphasis falls to
// paying. The rows with hidden prices lose the payment button and keep the others.
test.each<[string, string, typeof manager, string]>([
  ['NOTCONFIRM NOTPAYMENT', 'a manager', manager, '付款 审核! 驳回 删除'],
  ['NOTCONFIRM CONFIRMPAYMENT', 'a manager', manager, '付款 审核! 驳回 删除'],
  ['NOTCONFIRM CONFIRMPAYMENT_ALL', 'a manager', manager, '审核! 驳回 删除'],
  ['NOTCONFIRM FINISHPAYMENT', 'a manager', manager, '审核! 驳回 删除'],
  ['NOTCONFIRM NOTPAYMENT', 'a manager who may not see prices', { ...manager, pricesHidden: true }, '审核! 驳回 删除'],
  ['NOTCONFIRM NOTPAYMENT', 'a manager without rights', { ...manager, rights: {} }, ''],
  ['ENDCONFIRM PARTPAYMENT', 'a manager', manager, '付款! 弃审'],
  ['ENDCONFIRM FINISHPAYMENT', 'a manager', manager, '弃审'],
  ['CANCEL NOTPAYMENT', 'a manager', manager, '删除'],
  ['NOTCONFIRM NOTPAYMENT', 'a customer', customer, '付款!'],
  ['NOTCONFIRM CONFIRMPAYMENT_ALL', 'a customer', customer, ''],
  ['ENDCONFIRM CONFIRMPAYMENT', 'a customer', customer, '付款!'],
  ['ENDCONFIRM CONFIRMPAYMENT', 'a customer who may not see prices', { ...customer, pricesHidden: true }, ''],
  ['ENDCONFIRM FINISHPAYMENT', 'a customer', customer, ''],
  ['CANCEL NOTPAYMENT', 'a customer', customer, ''],
  ['NOTCONFIRM NOTPAYMENT', 'a customer who may only look', reader, ''],
  ['NOTCONFIRM PARTPAYMENT', 'a customer who may only look', reader, '付款!'],
  ['ENDCONFIRM PARTPAYMENT', 'a customer who may only look', reader, ''],
])('an expense order that is %s, for %s', (statuses, _, who, texts) => {
  const [statusCode, payStatusCode] = statuses.split(' ');
  // The cast is enough, as expenseButtons() reads just these two statuses of the order.
  const buttons = expenseButtons({ statusCode, payStatusCode } as ExpenseOrder, who);
  expect(buttons.map(({ text, strong }) => text + (strong ? '!' : '')).join(' ')).toBe(texts);
});
