/*
 * Checks how a due amount is used up along the list of prepayments, and how entered texts are
 * counted and added.
 */
import { expect, test } from 'vitest';
import { propose, takenOf } from './allocation';

test.each([
  ['100', [60, 70, 30], ['60.00', '40.00', '']],
  ['100', [30, 120], ['30.00', '70.00']],
  ['0.3', [0.1, 0, 0.5], ['0.10', '', '0.20']],
  ['58.146', [18, 70], ['18.00', '40.146']],
])('of %s the prepayments %o pay %o', (due, left, amounts) => {
  // The iAmount of 999 would show in the results if limitOf took it instead of iNotUsedMoney, even
  // where that is 0.
  const prepayments = left.map((iNotUsedMoney, id) => ({ id, iAmount: 999, iNotUsedMoney }));
  expect([...propose(prepayments, due).values()]).toEqual(amounts);
});

test('a 0 counts as chosen, an empty field does not', () => {
  const amounts = new Map([
    [1, '0'],
    [2, ''],
    [3, '30.5'],
  ]);
  expect(takenOf(amounts, '30')).toEqual({ count: 2, total: 30.5, rest: -0.5 });
});
