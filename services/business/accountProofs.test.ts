/*
 * Checks which proofs accountProofs asks for, first for users who act for themselves, then for a
 * manager. The sample owners are spread together to form each pair of user and account.
 */
import { expect, test } from 'vitest';
import { accountProofs } from './accountProofs';

const phone = { mobile: '13800000001', mobileValid: true };
const email = { email: 'zhou@baiweiyuan.example', emailValid: true };
const other = { mobile: '13900000002', mobileValid: true };
const doubtfulPhone = { ...phone, mobileValid: false };
const doubtfulEmail = { ...email, emailValid: false };

// Columns are title, user, other account and expected proofs. The order within the proofs counts,
// since toEqual compares arrays by position and accountProofs puts email first.
test.each([
  ['the same verified number', phone, phone, []],
  ['the same verified e-mail address', { ...other, ...email }, { ...phone, ...email }, []],
  ['the same number, verified by nobody', doubtfulPhone, doubtfulPhone, ['phone']],
  ['the same number, which only the user has verified', phone, doubtfulPhone, ['phone']],
  ['the same number, which only the other has verified', doubtfulPhone, phone, ['phone']],
  ['another number and an unverified address', other, { ...phone, ...doubtfulEmail }, ['email']],
  ['neither verified', other, { ...doubtfulPhone, ...doubtfulEmail }, ['phone']],
  ['both verified, but not shared', other, { ...phone, ...email }, ['email', 'phone']],
  ['no number at all', other, doubtfulEmail, ['email']],
  ['nobody has a number or an address', {}, {}, ['phone']],
])('%s', (_, user, account, proofs) => {
  expect(accountProofs(user, account, false)).toEqual(proofs);
});

test('a manager chooses what to verify where neither is', () => {
  expect(accountProofs(other, { ...doubtfulPhone, ...doubtfulEmail }, true)).toEqual(['email', 'phone']);
  // Only the address is unverified here, so the verified number drops out and even a manager has
  // no choice.
  expect(accountProofs(other, { ...phone, ...doubtfulEmail }, true)).toEqual(['email']);
});
