/*
 * Checks the texts and the percentage that `balanceView` derives from a fund, and which reminders
 * show the credit.
 */
import { expect, test } from 'vitest';
import { balanceView, showsCredit } from './balanceView';

/**
 * In floating point 0.1 + 0.2 is slightly more than 0.3, which must not show in the texts.
 */
const fund = { iPayNotUsedAmount: 17_119.3, iRebateNotUsedAmount: 0.1 + 0.2 };

test('amounts have two decimals, and their total is exact', () => {
  expect(balanceView(fund)).toMatchObject({ prepaid: '17,119.30', rebates: '0.30', total: '17,119.60' });
});

// A negative credit counts by its size; 1500 of 1200 would be 125 and stops at 100.
test.each([
  [300, 1200, '300.00', '1,200.00', 25],
  [-300, 1200, '-300.00', '1,200.00', 25],
  [1500, 1200, '1,500.00', '1,200.00', 100],
  [300, 0, '300.00', '0.00', 100],
  [undefined, undefined, '', '0', 100],
  [null, 1200, '', '1,200.00', 0],
])('credit of %s on a line of %s', (iCreditValue, iCusCreLine, credit, line, share) => {
  expect(balanceView({ ...fund, iCreditValue, iCusCreLine })).toMatchObject({ credit, line, share });
});

test.each([
  [true, true],
  ['ALLCONTROL', true],
  [false, false],
  ['OTHER', false],
  [undefined, false],
])('the reminder "%s" shows the credit: %s', (reminder, isShown) => expect(showsCredit(reminder)).toBe(isShown));
