import type { Numeric } from '../../records/decimal';
import { checkPrecise, unitPreciseCalc } from '../../records/unit';

type RecordOrJson = object | string | null | undefined;

const valuesOf = (value: object | string): unknown[] =>
  Object.values(typeof value === 'string' ? (JSON.parse(value) ?? {}) : value);

export const objToArray = (value: RecordOrJson): unknown[] => (value ? valuesOf(value) : []);

/** A record's values, each between commas: ",1,2,". So an id is found by looking for ",1,". */
export function getObjKeys(value: RecordOrJson): string {
  return value ? [',', ...valuesOf(value).map((item) => `${item},`)].join('') : '';
}

/** Sets a value at a path of names, creating what is missing on the way. A list given as the path is used up. */
export function createObjByArray(
  target: Record<string, unknown>,
  path: string | string[] | null | undefined,
  key: string,
  value: unknown,
): void {
  if (!path?.length) return;
  let innermost = target;
  for (const name of typeof path === 'string' ? path.split(',') : path.splice(0)) {
    innermost[name] ||= {};
    innermost = innermost[name] as Record<string, unknown>;
  }
  innermost[key] = value;
}

/** The phone's own form of a date; where hyphens join its parts, month and day have two digits. */
export const dateSuppleZero = (date: Date): string => date.toLocaleDateString().replace(/-(\d)(?!\d)/g, '-0$1');

/** Rounds a quantity input's text, or the given value, by the unit that the input carries. */
export function unitPrecise(input: HTMLElement & { value: string }, value: Numeric = input.value): string {
  const { unitprecision, unitroundtype } = input.dataset;
  const rounded = String(unitPreciseCalc(value, unitprecision, unitroundtype));
  return rounded === 'NaN' ? '' : rounded;
}

export function checkUnitPrecise(input: HTMLElement & { value: string }, value: Numeric = input.value): boolean {
  return checkPrecise(value, input.dataset.unitprecision, input.dataset.unitroundtype);
}
