/*
 * Checks whether a presale order still lacks part of its deposit, and until when it can be paid.
 * Cases replace parts of one presale whose deposit is 30 percent.
 */
import { expect, test } from 'vitest';
import { depositDue } from './depositNotice';

const presale = {
  depositRule: 2,
  depositConfirmRange: 2,
  depositPercent: 30,
  depositEndDate: 3,
  depositDealUnit: 2,
};
const dOrderDate = '2020-06-29 20:00:00';

// Three hours after 20:00 is 23:00, while unit 1 makes them three days. An unknown unit leaves the
// time empty, yet the deposit stays due.
test.each([
  ['a third of the deposit', {}, 10, { until: '2020-06-29 23:00:00', percent: 30 }],
  ['the deposit', {}, 30, undefined],
  ['nothing, with days to go', { depositDealUnit: 1 }, 0, { until: '2020-07-02 20:00:00', percent: 30 }],
  ['nothing, without a term', { depositDealUnit: 9 }, 0, { until: '', percent: 30 }],
  ['nothing of a presale without deposit', { depositRule: 1 }, 0, undefined],
])('who has paid %s', (_case, rest, paidMoney, due) => {
  expect(depositDue({ dOrderDate, presale: { ...presale, ...rest } }, { fPayMoney: 100, paidMoney }, 2)).toEqual(due);
});

// 30% of 242.88 is 72.864: after 72.86 only 0.004 is missing, less than a cent, but after 72.85 it
// is 0.014. Without decimals the limit is 1.
test.each([
  [242.88, 72.86, 2, false],
  [242.88, 72.85, 2, true],
  [1001, 300, 0, false],
  [1001, 299, 0, true],
])('of %d, %d are paid, with %d decimals: more is due is %s', (fPayMoney, paidMoney, decimals, isDue) => {
  expect(!!depositDue({ dOrderDate, presale }, { fPayMoney, paidMoney }, decimals)).toBe(isDue);
});
