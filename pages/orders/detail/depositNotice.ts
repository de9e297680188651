import dayjs from 'dayjs';
import { FloatCalc, type Numeric } from '../../../records/decimal';
import type { Order } from '../../../records/order';

const units = { 1: 'day', 2: 'hour', 3: 'minute', 4: 'second' } as const;

/** How far an order is paid. */
export interface Paid {
  fPayMoney: Numeric;
  paidMoney: Numeric;
}

/**
 * The part of a presale order, in percent, that must be paid by a certain time so that the order stays. Less than the
 * smallest coin can't be paid, so it isn't missing. `decimals`: those of the currency.
 */
export function depositDue(
  { presale, dOrderDate }: Pick<Order, 'presale' | 'dOrderDate'>,
  { fPayMoney, paidMoney }: Paid,
  decimals: number,
): { until: string; percent: number } | undefined {
  const { depositRule, depositConfirmRange, depositPercent, depositDealUnit = 0, depositEndDate } = presale ?? {};
  if (depositRule !== 2 || depositConfirmRange !== 2 || !depositPercent || !(Number(fPayMoney) > 0)) return undefined;
  const deposit = FloatCalc.divide(FloatCalc.mult(fPayMoney, depositPercent), 100);
  if (Number(FloatCalc.sub(deposit, paidMoney)) < 10 ** -decimals) return undefined;
  const unit = units[depositDealUnit as keyof typeof units];
  const until = unit ? dayjs(dOrderDate).add(Number(depositEndDate), unit).format('YYYY-MM-DD HH:mm:ss') : '';
  return { until, percent: depositPercent };
}
