import { texts } from '../ui/texts';

const t = texts('services', 'lists');

/** Moves a list's default entry, the last one if there are several, to its front. */
export function sortDefault<List>(list: List): List {
  if (!Array.isArray(list)) return list;
  for (let index = list.length - 1; index >= 0; index--) {
    if (!list[index]?.isDefault) continue;
    list.unshift(...list.splice(index, 1));
    break;
  }
  return list;
}

/** Joins parts of an address. Whether a "/" stands between them is seen from the first two alone. */
export function combine(base: string, path: string, ...further: string[]): string {
  return [base, path, ...further].join(base.endsWith('/') || path.startsWith('/') ? '' : '/');
}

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

/** The width of a text in half-width characters: a Chinese one counts twice. */
export const getByteLength = (text: string | null | undefined): number =>
  (text ?? '').replace(/[\u4E00-\u9FA5]/g, '  ').length;

/** Why a product can't be bought, if so. */
export function showProductTips(state?: number | null): string {
  if (state === 0) return t('已售罄');
  return state === 1 ? t('已下架') : '';
}

/** The phone's own form of a date; where hyphens join its parts, month and day have two digits. */
export const dateSuppleZero = (date: Date): string => date.toLocaleDateString().replace(/-(\d)(?!\d)/g, '-0$1');
