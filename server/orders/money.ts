import { toDecimal } from '../../records/decimal';
import { type Currency, unitPreciseCalc } from '../../records/unit';

/** Rounds an amount as the currency writes it. */
export const moneyIn =
  ({ moneyDigit, moneyRount }: Currency) =>
  (amount: number): number =>
    Number(unitPreciseCalc(amount, moneyDigit, moneyRount));

/**
 * Splits an amount in proportion to the weights. The parts add up to it, and none exceeds its weight
 * unless the amount exceeds them all.
 */
export function apportion(amount: number, weights: number[], { moneyDigit }: Currency): number[] {
  const total = weights.reduce((sum, weight) => sum.plus(weight), toDecimal(0)!);
  if (total.eq(0)) return weights.map(() => 0);
  let passed = toDecimal(0)!;
  let given = toDecimal(0)!;
  return weights.map((weight) => {
    passed = passed.plus(weight);
    const until = passed.times(amount).div(total).round(moneyDigit, 0);
    const part = until.minus(given);
    given = until;
    return part.toNumber();
  });
}
