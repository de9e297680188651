/*
 * Checks what `exactNumber` takes from typed text: surplus digits are cut, not rounded, so "1.239"
 * with two decimals gives "1.23".
 */
import { expect, test } from 'vitest';
import { exactNumber } from './stepper';

test.each<[typed: string, decimals: number | undefined, taken: string]>([
  ['36', 0, '36'],
  ['12.', 0, '12.'],
  ['12.5', 0, '12.'],
  ['1.239', 2, '1.23'],
  ['1,5', 2, '1.5'],
  ['1.5.', 2, '1.5'],
  ['1,234.5', 2, '1234.5'],
  ['-3a', 0, '3'],
  ['0.125', undefined, '0.125'],
])('of "%s" in a field with %s decimals "%s" is taken', (typed, decimals, taken) => {
  // Undefined decimals mean no unit at all, so "0.125" keeps its three digits.
  const unit = decimals === undefined ? undefined : { cName: '瓶', unitPrecision: decimals, unitRoundType: 0 };
  expect(exactNumber(typed, unit)).toBe(taken);
});
