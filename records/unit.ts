import Big from 'big.js';
import { decimalCount, decimalText, FloatCalc, type Numeric } from './decimal';

/** A unit of measure, with the decimals a quantity in it may have. */
export interface Unit {
  id?: number;
  cName: string;
  unitPrecision?: number;
  /** 0 half up, 1 truncate, 2 up; any other leaves quantities as they are. */
  unitRoundType?: number;
}

/** How many decimals a quantity may have where its unit doesn't say. */
export const USUAL_DECIMALS = 2;

export const decimalsOf = (unit?: Pick<Unit, 'unitPrecision'>): number => unit?.unitPrecision ?? USUAL_DECIMALS;

/** A unit as those see it who keep the supplier's units. */
export interface KeptUnit {
  id: number;
  name: string;
  code?: string;
  /** What the supplier's own system calls it. */
  outSysKey?: string;
  unitPrecision?: number;
  unitRoundType?: number;
  /** No product counts in it. */
  isShowDel?: boolean;
}

/** For records that come without their unit: nothing is rounded by it. */
export const unknownUnit: Unit = { cName: '', unitPrecision: USUAL_DECIMALS, unitRoundType: -1 };

/** For what is counted in whole numbers, such as packages. */
export const wholeUnit: Unit = { cName: '', unitPrecision: 0, unitRoundType: 1 };

/** The unit in which a product is sold beside its main unit. */
export interface ProductAuxUnit {
  /** How many main units make one of this. */
  iConversionRate: number;
  oUnit: Unit;
}

/** How the amounts of a trade relation are written. */
export interface Currency {
  id?: number;
  currTypeSign: string;
  moneyDigit: number;
  /** The same codes as a unit's. */
  moneyRount: number;
}

type Optional<T> = T | null | undefined;

const isAbsent = (value: Optional<Numeric>): value is null | undefined | '' => value == null || value === '';

const toInteger = (value: Numeric) => Number.parseInt(String(value), 10);

function floor(value: Big, decimals: number): Big {
  const cut = value.round(decimals, Big.roundDown);
  return cut.gt(value) ? cut.minus(`1e-${decimals}`) : cut;
}

const roundings: Record<number, ((value: Big, decimals: number) => Big) | undefined> = {
  0: (value, decimals) => floor(value.plus(`5e-${decimals + 1}`), decimals),
  1: floor,
  2: (value, decimals) => floor(value.neg(), decimals).neg(),
};

/**
 * Rounds a value that has more decimals than allowed; any other keeps its own, with no zeros added.
 * Without a precision or a rounding kind the value comes back as it is.
 */
export function unitPreciseCalc(value: Numeric, precision: Numeric, roundType: Numeric): string;
export function unitPreciseCalc<Value extends Optional<Numeric>>(
  value: Value,
  precision?: Optional<Numeric>,
  roundType?: Optional<Numeric>,
): Value | string;
export function unitPreciseCalc(
  value: Optional<Numeric>,
  precision?: Optional<Numeric>,
  roundType?: Optional<Numeric>,
): Optional<Numeric> {
  if (value == null || isAbsent(precision) || isAbsent(roundType)) return value;
  const number = Number.parseFloat(String(value));
  if (!Number.isFinite(number)) return 'NaN';
  const text = decimalText(number);
  const decimals = toInteger(precision);
  const round = roundings[toInteger(roundType)];
  return round && decimalCount(text) > decimals ? round(new Big(text), decimals).toFixed(decimals) : text;
}

/** A quantity as its unit counts it. */
export const countedIn = (unit: Partial<Unit> = unknownUnit, quantity: Numeric): string =>
  unitPreciseCalc(quantity, decimalsOf(unit), unit.unitRoundType ?? 0);

/** Whether a value has no more decimals than allowed. */
export function checkPrecise(
  value: Optional<Numeric>,
  precision?: Optional<Numeric>,
  roundType?: Optional<Numeric>,
): boolean {
  if (value == null || isAbsent(precision) || isAbsent(roundType)) return true;
  const text = decimalText(value);
  const decimals = toInteger(precision);
  if (decimals === 0) return !text.includes('.');
  return !(/^\d/.test(text) && decimalCount(text) > decimals);
}

/** Direction 1 converts from the main unit to the auxiliary one, 2 back; 0 without an auxiliary unit. */
export function unitConvert(
  direction: 1 | 2,
  quantity: Numeric,
  unit: Optional<Unit>,
  auxUnit: Optional<ProductAuxUnit>,
): string | 0 {
  if (!unit || !auxUnit?.iConversionRate) return 0;
  const { iConversionRate, oUnit } = auxUnit;
  if (direction === 1) return countedIn(oUnit, FloatCalc.divide(quantity, iConversionRate));
  if (direction === 2) return countedIn(unit, FloatCalc.mult(quantity, iConversionRate));
  return 0;
}

/** Adds to a running total of quantities; an absent quantity adds nothing. */
export function addByMaxPrecise(total?: Optional<Numeric>, quantity?: Optional<Numeric>): number {
  return FloatCalc.add(Number.parseFloat(String(total ?? 0)), Number.parseFloat(String(quantity ?? 0)));
}
