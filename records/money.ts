import { decimalText, FloatCalc, type Numeric, toDecimal } from './decimal';
import { type Currency, unitPreciseCalc } from './unit';

/** Terminals count in fen: 19.99 is 1999. */
export const toFen = (amount: Numeric): number => Math.round(FloatCalc.mult(amount, 100));

/** An amount, or two with a dash between: "12.5-36". */
const AMOUNTS = /^-?\d+(\.\d*)?(-\d+(\.\d*)?)?$/;

function written(digits: string, decimals: number): string {
  const [whole = '', rest = ''] = digits.split('.');
  const fraction = rest.replace(/0+$/, '').padEnd(decimals, '0');
  return whole.replace(/\B(?=(\d{3})+$)/g, ',') + (fraction && `.${fraction}`);
}

/**
 * An amount as it is drawn, never as it is sent: in groups of three, with at least the currency's decimals.
 * Further decimals that it has stay. What is no amount, like a mask or a wording, stays as it is. Where the server has
 * null, there is nothing to pay.
 */
export function moneyText(sum: Numeric | null, currency?: Pick<Currency, 'moneyDigit'> | null): string {
  const amount = sum ?? 0;
  const text = decimalText(amount);
  const decimals = currency?.moneyDigit ?? 2;
  return AMOUNTS.test(text) ? text.replace(/\d+(\.\d*)?/g, (digits) => written(digits, decimals)) : String(amount);
}

/** An amount as it is added up and sent: by the currency's digits where one is known, else with two decimals. */
export function roundMoney(amount: Numeric, currency?: Currency | null): string {
  // A hidden price arrives as a mask in place of the number.
  if (typeof amount === 'string' && Number.isNaN(Number.parseFloat(amount))) return amount;
  if (currency) return unitPreciseCalc(amount, currency.moneyDigit, currency.moneyRount);
  const rounded = unitPreciseCalc(amount, 2, 0);
  return toDecimal(rounded)?.toFixed(2) ?? rounded;
}
