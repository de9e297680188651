/*
 * Checks decimal arithmetic on numbers and texts, including operands that aren't numbers, and the
 * choice between two dates.
 */
import { expect, test } from 'vitest';
import { FloatCalc } from './decimal';

test('sums, products and quotients are exact decimals', () => {
  expect(FloatCalc.add(0.1, 0.2)).toBe(0.3);
  expect(FloatCalc.add('1.10', 2)).toBe(3.1);
  expect(FloatCalc.mult(1.1, 3)).toBe(3.3);
  expect(FloatCalc.mult(1e-7, 3)).toBe(3e-7);
  expect(FloatCalc.divide(1, 0.25)).toBe(4);
  expect(FloatCalc.divide(0.3, 0.1)).toBe(3);
  expect(FloatCalc.divide(10, 3)).toBeCloseTo(3.3333333333, 10);
});

// The longer operand sets the decimals: "1.10" − "0.1" keeps two and gives "1.00". 1e-7 is written
// out first and so counts as seven.
test.each([
  [5, 3, '2'],
  [2, 0.15, '1.85'],
  [0.1, 0.3, '-0.2'],
  ['1.10', '0.1', '1.00'],
  [1.1, 0.1, '1.0'],
  ['', 1.5, '-1.5'],
  [1, 1e-7, '0.9999999'],
])('%s − %s is the text %s', (a, b, difference) => {
  expect(FloatCalc.sub(a, b)).toBe(difference);
});

test('what is not a number gives not-a-number, never an exception', () => {
  expect([FloatCalc.add('***', 1), FloatCalc.mult(2, 'x'), FloatCalc.divide('-', 2)]).toEqual([NaN, NaN, NaN]);
  expect(FloatCalc.sub('***', 1)).toBe('NaN');
  // Zero is caught before big.js, which would throw on it, and the division is left to plain
  // numbers.
  expect(FloatCalc.divide(1, 0)).toBe(Infinity);
});

test('the later date wins, the second of two equal ones', () => {
  expect(FloatCalc.compareDate('2020-06-30', '2020-06-29')).toBe('2020-06-30');
  // Compared as texts, "2020-9-30" would win, since "9" sorts after "1".
  expect(FloatCalc.compareDate('2020-9-30', '2020-10-01')).toBe('2020-10-01');
  expect(FloatCalc.compareDate('2020-06-30', '2020/06/30')).toBe('2020/06/30');
});
