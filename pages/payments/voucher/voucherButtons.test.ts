/*
 * Checks which buttons managers and customers get for a voucher. Each case combines a voucher,
 * which holds a status and the server's flags, with a reader, and names the expected texts in
 * their order. Most cases change one thing in a shared sample, so that the missing buttons can be
 * put down to it.
 */
import { expect, test } from 'vitest';
import type { Rights } from '../../../app/session';
import type { PaymentDetail } from '../../../records/payment';
import { voucherButtons } from './voucherButtons';

const rightsOf = (...names: string[]): Rights => Object.fromEntries(names.map((name) => [name, true]));
const all = rightsOf('receivablesDelete', 'editReceipt', 'receiptReturn', 'receivablesConfrim', 'receiptAbandon');

/**
 * All flags are set, so a button missing from a case comes from what that case changes or from the
 * reader.
 */
const waiting = {
  iPayMentStatusCode: 4,
  iPayType: 2,
  isShowDeletedBtn: true,
  isShowModifyBtn: true,
  isShowOpposeBtn: true,
  isShowConfirmBtn: true,
} as const;
/**
 * iPayType has to be 2 for the one button of this state; a case below sets it to 1 and expects
 * none.
 */
const confirmed = { iPayMentStatusCode: 2, iPayType: 2, isShowUnConfirmBtn: true } as const;
const closed = { iPayMentStatusCode: 5, iPayType: 2, isShowDeletedBtn: true } as const;

const manager = { isStaff: true, rights: all, pricesHidden: false };
/**
 * Has no rights at all, which shows that a customer's buttons don't depend on them.
 */
const customer = { ...manager, isStaff: false, rights: {} };

test.each<[string, Partial<PaymentDetail>, typeof manager | typeof customer, string]>([
  ['a manager', waiting, manager, '删除 编辑 驳回 确认收款'],
  ['a manager who may only confirm', waiting, { ...manager, rights: rightsOf('receivablesConfrim') }, '确认收款'],
  ['a manager', { ...waiting, isShowConfirmBtn: false, isShowOpposeBtn: false }, manager, '删除 编辑'],
  ['a manager', confirmed, manager, '弃审'],
  ['a manager', { ...confirmed, iPayType: 1 }, manager, ''],
  ['a manager', closed, manager, '删除'],
  ['a manager without rights', closed, { ...manager, rights: {} }, ''],
  ['a customer', waiting, customer, '删除 编辑'],
  ['a customer who may not see prices', waiting, { ...customer, pricesHidden: true }, '删除'],
  ['a customer', { ...waiting, isShowModifyBtn: false }, customer, ''],
  ['a customer', confirmed, customer, ''],
])('what %s can do with a voucher: %j', (_who, voucher, reader, texts) => {
  // The samples hold only the fields that the choice of buttons reads, hence the cast.
  const buttons = voucherButtons(voucher as PaymentDetail, reader);
  expect(buttons.map(({ text }) => text).join(' ')).toBe(texts);
});
