/*
 * Checks that the code matters only once the balance falls short: 100 − 100 passes, while 99.99 −
 * 100 is below 0 and blocks.
 */
import { expect, test } from 'vitest';
import { creditVerdict } from './credit';

test.each([
  ['ORDERCONTROL', 100, 'passes'],
  ['ORDERCONTROL', 99.99, 'blocks'],
  ['ALLCONTROL', 0, 'blocks'],
  ['DELIVERYCONTROL', 0, 'passes'],
  [false, 0, 'passes'],
  [true, 0, 'asks'],
  ['true', 0, 'asks'],
  ['else', 0, 'unknown'],
])('credit control %s with %s left of a price of 100', (code, balance, verdict) => {
  expect(creditVerdict(code, { line: 500, balance }, 100)).toBe(verdict);
});
