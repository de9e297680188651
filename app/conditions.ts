type ValueType = 'STRING' | 'LONG' | 'INTEGER' | 'SHORT' | 'DOUBLE' | 'BOOLEAN' | 'LOCALDATETIME';

/** What the rows of a list must meet. */
export interface Condition {
  name: string;
  conditionType: 'eq' | 'neq' | 'like' | 'in' | 'between';
  valueType: ValueType;
  v1: unknown;
  v2?: unknown;
  /** True for a field that the tenant has defined. */
  isDefine: boolean;
  isOuterField: boolean;
  isSkip: boolean;
  /** Of the conditions in a group without "and" logic, one is enough. */
  conditionGroup?: { key: number; isAndLogic: boolean };
}

const plain = { isDefine: false, isOuterField: false, isSkip: false };

const typeOf = (value: unknown): ValueType =>
  typeof value === 'boolean' ? 'BOOLEAN' : typeof value === 'number' ? 'LONG' : 'STRING';

export const equals = (name: string, v1: unknown, valueType = typeOf(v1)): Condition => ({
  name,
  conditionType: 'eq',
  valueType,
  v1,
  ...plain,
});

export const contains = (name: string, v1: string): Condition => ({
  name,
  conditionType: 'like',
  valueType: 'STRING',
  v1,
  ...plain,
});

/** The keyword stands in one of these fields. */
export const containsInAny = (names: string[], keyword: string): Condition[] =>
  names.map((name) => ({ ...contains(name, keyword), conditionGroup: { key: 1, isAndLogic: false } }));

export const oneOf = (name: string, values: (string | number)[], valueType = typeOf(values[0])): Condition => ({
  name,
  conditionType: 'in',
  valueType,
  v1: values.join(),
  ...plain,
});

/** Either bound may be missing. */
export const between = (name: string, v1: unknown, v2: unknown, valueType: ValueType = 'LOCALDATETIME'): Condition => ({
  name,
  conditionType: 'between',
  valueType,
  v1,
  v2,
  ...plain,
});
