import { type Numeric, toDecimal } from '../../records/decimal';

/** An amount in a larger unit, with two decimals. What isn't more than nothing stays as it is. */
export function inUnit(amount: Numeric, unit: 1000 | 10000): Numeric {
  const decimal = toDecimal(amount);
  return decimal?.gt(0) ? decimal.div(unit).toFixed(2) : amount;
}
