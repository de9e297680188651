import { expect, test } from 'vitest';
import { addByMaxPrecise, checkPrecise, countedIn, unitConvert, unitPreciseCalc } from './unit';

test.each([
  [1.005, 2, 0, '1.01'],
  [2.344, 2, 0, '2.34'],
  [9.995, 2, 0, '10.00'],
  [2.341, 2, 2, '2.35'],
  [2.349, 2, 1, '2.34'],
  [2.001, 2, 1, '2.00'],
  [2.3, 2, 0, '2.3'],
  ['2.50', 2, 0, '2.5'],
  [2.5, 0, 0, '3'],
  [-2.5, 0, 0, '-2'],
  [2.1, 0, 2, '3'],
  [-2.1, 0, 1, '-3'],
  [2.9, 0, 1, '2'],
  [5, '2', '0', '5'],
  [2.345, 2, 7, '2.345'],
  [3 * 0.1, 2, 2, '0.31'],
  [4e-7, 2, 2, '0.01'],
  ['***', 2, 0, 'NaN'],
])('%s to %s decimals by kind %s is %s', (value, precision, roundType, text) => {
  expect(unitPreciseCalc(value, precision, roundType)).toBe(text);
});

test('without a unit a quantity stays what it is; a unit without a precision has two decimals', () => {
  expect(countedIn({ cName: '公斤' }, 10 / 3)).toBe('3.33');
  expect(unitPreciseCalc(5.678, undefined, undefined)).toBe(5.678);
  expect(checkPrecise(5.678, undefined, undefined)).toBe(true);
});

test.each([
  [1.23, 2, true],
  [1.234, 2, false],
  ['1.230', 2, false],
  [1, 0, true],
  ['1.', 0, false],
  ['.123', 2, true],
])('%s fits %s decimals: %s', (value, precision, fits) => {
  expect(checkPrecise(value, precision, 0)).toBe(fits);
});

test('quantities convert between the units without losing a piece', () => {
  const piece = { cName: '件', unitPrecision: 0, unitRoundType: 1 };
  const kilo = { cName: '千克', unitPrecision: 2, unitRoundType: 0 };
  expect(unitConvert(1, 10, piece, { iConversionRate: 3, oUnit: kilo })).toBe('3.33');
  expect(unitConvert(1, 0.3, kilo, { iConversionRate: 0.1, oUnit: piece })).toBe('3');
  expect(unitConvert(2, 3, { ...kilo, unitRoundType: 2 }, { iConversionRate: 0.1, oUnit: piece })).toBe('0.3');
  expect(unitConvert(1, 10, piece, undefined)).toBe(0);
});

test('running totals', () => {
  expect(addByMaxPrecise(1.1, 2.22)).toBe(3.32);
  expect(addByMaxPrecise('1.5', 2)).toBe(3.5);
  expect(addByMaxPrecise(1.25, null)).toBe(1.25);
  expect(addByMaxPrecise()).toBe(0);
});
