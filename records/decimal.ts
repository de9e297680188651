import Big from 'big.js';
import dayjs from 'dayjs';

export type Numeric = number | string;

/** An empty text counts as 0; what isn't a number gives nothing. */
export function toDecimal(value: Numeric): Big | undefined {
  try {
    return new Big(String(value).trim() || 0);
  } catch {
    return undefined;
  }
}

/** The text as it stands, trailing zeros included, but never with an exponent. */
export function decimalText(value: Numeric): string {
  const text = String(value).trim();
  return /\de/i.test(text) ? (toDecimal(text)?.toFixed() ?? text) : text;
}

/** How many decimals the text has, trailing zeros included. */
export const decimalCount = (value: Numeric) => decimalText(value).split('.')[1]?.length ?? 0;

function calculate(a: Numeric, b: Numeric, operation: (a: Big, b: Big) => Big): number {
  const first = toDecimal(a);
  const second = toDecimal(b);
  return first && second ? operation(first, second).toNumber() : Number.NaN;
}

/** What all of them come to; absent ones and those that aren't numbers add nothing. */
export const sum = (values: (Numeric | null | undefined)[]): number =>
  values.reduce((total, value) => (value ? total.plus(toDecimal(value) ?? 0) : total), new Big(0)).toNumber();

/** All arithmetic with money and quantities: it counts in decimals, as people do. */
export const FloatCalc = {
  add: (a: Numeric, b: Numeric): number => calculate(a, b, (x, y) => x.plus(y)),

  /** A text with as many decimals as the longer operand: 2 − 0.50 is "1.50". */
  sub(a: Numeric, b: Numeric): string {
    const first = toDecimal(a);
    const second = toDecimal(b);
    return first && second ? first.minus(second).toFixed(Math.max(decimalCount(a), decimalCount(b))) : 'NaN';
  },

  mult: (a: Numeric, b: Numeric): number => calculate(a, b, (x, y) => x.times(y)),

  divide: (a: Numeric, b: Numeric): number => (Number(b) === 0 ? Number(a) / 0 : calculate(a, b, (x, y) => x.div(y))),

  /** The later of two date texts. */
  compareDate: (first: string, second: string): string => (dayjs(first).isAfter(dayjs(second)) ? first : second),
};
