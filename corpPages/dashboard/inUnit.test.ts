/*
 * Pins down the rounding and what passes through: 10050 / 10000 is 1.005 and gives '1.01', while
 * zero stays a number.
 */
import { expect, test } from 'vitest';
import { inUnit } from './inUnit';

test.each<[Parameters<typeof inUnit>, ReturnType<typeof inUnit>]>([
  [[500, 10000], '0.05'],
  [['500', 1000], '0.50'],
  [[10050, 10000], '1.01'],
  [[0, 10000], 0],
  [[-50000, 10000], '-5.00'],
  [['***', 10000], '***'],
])('%j is %s', (amount, expected) => {
  expect(inUnit(...amount)).toBe(expected);
});
