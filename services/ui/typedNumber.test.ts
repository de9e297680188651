/*
 * Pins down how typed or pasted text becomes a number, a document code or a mobile number. The
 * tables pair each input with the exact string expected, since a number stays text while it is
 * edited.
 */
import { expect, test } from 'vitest';
import { finishedNumber, plainCode, plainMobile, typedNumber } from './typedNumber';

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
  ['Rp 1.500.000', 0, '1500000'],
  ['Rp. 1.500.000,50', 2, '1500000.50'],
  ['1.500', 3, '1.500'],
  ['12,3456', 2, '12.34'],
  ['0,125', 3, '0.125'],
  ['-3a', 0, '3'],
  ['0.125', undefined, '0.125'],
  ['+86.50', 2, '86.50'],
  ['+86 138 0000 0001', 0, '13800000001'],
])('of "%s" in a field with %s decimals "%s" is taken', (typed, decimals, taken) => {
  // Without the third argument the text counts as pasted: "1,200" loses its comma as a thousands
  // group, while "1.500" has a single group after a point and stays a fraction. "0,125" begins
  // with zero, so its comma becomes a point.
  expect(typedNumber(typed, decimals)).toBe(taken);
});

test('a field that is left holds a whole number or a whole fraction', () => {
  // The last point goes before a leading one gets its zero, so "." ends up empty and not as "0".
  expect(['12.', '.5', '.', '1.5', ''].map(finishedNumber)).toEqual(['12', '0.5', '', '1.5', '']);
});

test('wide letters and digits become plain ones in the numbers of phones and documents', () => {
  expect(['ＸＳＤＤ－２００１', '＋８６ １３９', '浙Ｄ·7K386（临）'].map(plainCode)).toEqual([
    'XSDD-2001',
    '+86 139',
    '浙D·7K386（临）',
  ]);
});

test('a copied mobile number is taken in plain digits, without its country; any other text stays as it is', () => {
  const copied = [
    '+86 138 0000 0001',
    '\u202a＋86\u00a0138\u00a00000\u00a00001\u202c',
    '（+86）138-0000-0001',
    '138 0000 0001',
  ];
  // The arrow function keeps the index that `map` passes from being taken as the country code.
  expect(copied.map((text) => plainMobile(text))).toEqual(copied.map(() => '13800000001'));
  const others = [
    '+861380000000',
    '+86 571 8888 1234',
    '1+86 571 888 1234',
    '+852 9123 4567',
    '8613800000001',
    'zhang san',
    'a+86@b.example',
  ];
  expect(others.map((text) => plainMobile(text))).toEqual(others);
});

test('another country goes where its rule tells that the number is whole', () => {
  const taken = (rule: RegExp) => plainMobile('+852 9123 4567', '852', (number) => rule.test(number));
  // The first rule accepts 91234567 but not 85291234567, so the country is cut off. The other two
  // accept both, and the text stays.
  expect([/^[4-9]\d{7}$/, /^\d+$/, /^/].map(taken)).toEqual(['91234567', '+852 9123 4567', '+852 9123 4567']);
});
