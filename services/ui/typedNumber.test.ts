import { expect, test } from 'vitest';
import { finishedNumber, plainCode, typedNumber } from './typedNumber';

test.each<[typed: string, decimals: number | undefined, taken: string]>([
  ['36', 0, '36'],
  ['12.', 0, '12.'],
  ['12.5', 0, '12.'],
  ['1.239', 2, '1.23'],
  ['1,5', 2, '1.5'],
  ['12。5', 1, '12.5'],
  ['12，5', 1, '12.5'],
  ['１２．５', 1, '12.5'],
  ['1.5.', 2, '1.5'],
  ['1,200', 2, '1200'],
  ['￥1，234，567.8', 2, '1234567.8'],
  ['12,3456', 2, '12.34'],
  ['0,125', 3, '0.125'],
  ['-3a', 0, '3'],
  ['0.125', undefined, '0.125'],
])('of "%s" in a field with %s decimals "%s" is taken', (typed, decimals, taken) => {
  expect(typedNumber(typed, decimals)).toBe(taken);
});

test('a field that is left holds a whole number or a whole fraction', () => {
  expect(['12.', '.5', '.', '1.5', ''].map(finishedNumber)).toEqual(['12', '0.5', '', '1.5', '']);
});

test('wide letters and digits become plain ones in the numbers of phones and documents', () => {
  expect(['ＸＳＤＤ－２００１', '＋８６ １３９', '浙Ｄ·7K386（临）'].map(plainCode)).toEqual([
    'XSDD-2001',
    '+86 139',
    '浙D·7K386（临）',
  ]);
});
