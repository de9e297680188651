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
