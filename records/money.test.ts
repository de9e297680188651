/*
 * Separates drawn amounts from sent ones: `moneyText` groups digits and keeps further decimals,
 * while `roundMoney` cuts to a fixed number without grouping.
 */
import { expect, test } from 'vitest';
import type { Numeric } from './decimal';
import { moneyText, roundMoney, toFen } from './money';

// The whole text must be an amount or a range, so a phone number with an extension isn't grouped.
test.each<[amount: Numeric | null, text: string]>([
  ['1594413190.8', '1,594,413,190.80'],
  [100, '100.00'],
  [-1000, '-1,000.00'],
  [0, '0.00'],
  [0.1256, '0.1256'],
  ['3.2000', '3.20'],
  [1e-7, '0.0000001'],
  ['12.5-1360', '12.50-1,360.00'],
  ['***', '***'],
  ['面议', '面议'],
  ['4008123456转1', '4008123456转1'],
  ['', ''],
  [null, '0.00'],
])('%s is drawn as %s', (amount, text) => {
  expect(moneyText(amount)).toBe(text);
});

// `moneyDigit` is a minimum: zeros beyond it go, but 99.5 keeps its half.
test('a currency has its own decimals', () => {
  expect([15000, '8200.00', 99.5].map((amount) => moneyText(amount, { moneyDigit: 0 }))).toEqual([
    '15,000',
    '8,200',
    '99.5',
  ]);
  expect(moneyText(7, { moneyDigit: 3 })).toBe('7.000');
});

test.each<[Numeric, number]>([
  [19.99, 1999],
  ['12.5', 1250],
  [1.15, 115],
  ['1234567.89', 123456789],
])('%s yuan are %d fen', (amount, fen) => expect(toFen(amount)).toBe(fen));

test('money is written by its currency, else with two decimals', () => {
  // With these settings 99.9 becomes 99, not 100.
  const yen = { currTypeSign: '¥', moneyDigit: 0, moneyRount: 1 };
  expect([1.005, 10, '2.5', '***'].map((amount) => roundMoney(amount))).toEqual(['1.01', '10.00', '2.50', '***']);
  expect(roundMoney(99.9, yen)).toBe('99');
});
