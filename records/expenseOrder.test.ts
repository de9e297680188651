/*
 * Checks that paid and pending amounts come off the price, missing ones count as 0, and one mask
 * hides the result.
 */
import { expect, test } from 'vitest';
import { unPaidMoney } from './expenseOrder';

test.each([
  [100, 30.1, 20.2, '49.7'],
  ['800.00', 800, 0, '0.00'],
  ['***', '***', 0, '***'],
  [800, '***', 0, '***'],
  [800, undefined, undefined, '800'],
])('of %s, with %s paid and %s on its way, %s is left', (price, confirmPrice, unConfirmPrice, left) => {
  expect(unPaidMoney({ price, confirmPrice, unConfirmPrice })).toBe(left);
});
