import { type Numeric, toDecimal } from '../../records/decimal';

/** An amount in a larger unit, with two decimals. Nothing, and what isn't a number, stays as it is. */
export function inUnit(amount: Numeric, unit: 1000 | 10000): Numeric {
  const decimal = toDecimal(amount);
  return decimal && !decimal.eq(0) ? decimal.div(unit).toFixed(2) : amount;
}
