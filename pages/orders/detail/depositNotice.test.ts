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

test.each([
  ['a third of the deposit', {}, 10, { until: '2020-06-29 23:00:00', percent: 30 }],
  ['the deposit', {}, 30, undefined],
  ['nothing, with days to go', { depositDealUnit: 1 }, 0, { until: '2020-07-02 20:00:00', percent: 30 }],
  ['nothing, without a term', { depositDealUnit: 9 }, 0, { until: '', percent: 30 }],
  ['nothing of a presale without deposit', { depositRule: 1 }, 0, undefined],
])('who has paid %s', (_case, rest, paidMoney, due) => {
  expect(depositDue({ dOrderDate, presale: { ...presale, ...rest } }, { fPayMoney: 100, paidMoney })).toEqual(due);
});
