import { type Numeric, sum, toDecimal } from '../../../records/decimal';
import type { AgentFund } from '../../../records/fund';
import { moneyText } from '../../../records/money';

const amount = (value: Numeric): string => moneyText(toDecimal(value)?.toFixed(2) ?? value);

const isNumber = (value: unknown): value is number => typeof value === 'number';

/** How much of the credit line is left, in percent. Without a line nothing bounds it. */
function creditShare({ iCreditValue, iCusCreLine }: AgentFund): number {
  if (!iCusCreLine) return 100;
  return Math.min(100, Math.abs((iCreditValue ?? 0) / iCusCreLine) * 100);
}

/** The amounts of the screen as they are shown. */
export function balanceView(fund: AgentFund) {
  const { iPayNotUsedAmount, iRebateNotUsedAmount, iCreditValue, iCusCreLine } = fund;
  return {
    prepaid: amount(iPayNotUsedAmount),
    rebates: amount(iRebateNotUsedAmount),
    total: amount(sum([iPayNotUsedAmount, iRebateNotUsedAmount])),
    credit: isNumber(iCreditValue) ? amount(iCreditValue) : '',
    line: isNumber(iCusCreLine) ? amount(iCusCreLine) : '0',
    share: creditShare(fund),
  };
}

/** Whether a supplier holds his customers to a credit line, as his option says. */
export const showsCredit = (reminder: unknown): boolean =>
  [true, 'ORDERCONTROL', 'DELIVERYCONTROL', 'ALLCONTROL'].includes(reminder as string);
