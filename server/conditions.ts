import { refuse } from './endpoints';

/** Some lists write `op` and `type` for `conditionType` and `valueType`. */
export interface Condition {
  name: string;
  conditionType?: string;
  valueType?: string;
  op?: string;
  type?: string;
  v1?: unknown;
  v2?: unknown;
  /** Of the conditions in a group without "and" logic, one is enough. */
  conditionGroup?: { key: number | string; isAndLogic?: boolean };
}

export interface QuerySchema {
  conditions?: Condition[];
  pager?: { pageIndex: number; pageSize: number };
}

/** The body of a list request: some lists wrap the schema. */
export type ListRequest = QuerySchema & { querySchema?: QuerySchema; data?: QuerySchema };

/**
 * Where the value stands that a condition names, if not in the row's field of that name. Of several values, one is enough.
 * `null` marks a condition that doesn't choose rows but asks, say, for more fields.
 */
export type Names<Row> = Record<string, keyof Row | ((row: Row) => unknown) | null>;

type Convert = (value: unknown) => string | number;

const isEmpty = (value: unknown): boolean => value === undefined || value === null || value === '';

const toNumber: Convert = (value) => {
  const number = Number(value);
  if (Number.isNaN(number)) throw refuse(`无效的数据：${value}`, 996);
  return number;
};

// Dates are written "yyyy-MM-dd HH:mm:ss", so their texts compare as they do.
const converters: Record<string, Convert> = {
  STRING: String,
  BOOLEAN: String,
  LOCALDATETIME: String,
  STRINGTIME: String,
  LONG: toNumber,
  INTEGER: toNumber,
  SHORT: toNumber,
  DOUBLE: toNumber,
};

type Test = (value: string | number, v1: unknown, v2: unknown, convert: Convert) => boolean;

const between: Test = (value, v1, v2, convert) =>
  (isEmpty(v1) || value >= convert(v1)) && (isEmpty(v2) || value <= convert(v2));

const tests: Record<string, Test> = {
  eq: (value, v1, _, convert) => value === convert(v1),
  neq: (value, v1, _, convert) => value !== convert(v1),
  like: (value, v1) => String(value).toLowerCase().includes(String(v1).toLowerCase()),
  in: (value, v1, _, convert) => String(v1).split(',').map(convert).includes(value),
  between,
};

/** Answers a list request: the rows that meet its conditions, cut to its page. An empty condition asks for nothing. */
export function select<Row extends object>(
  rows: Row[],
  request: ListRequest = {},
  names: Names<Row> = {},
): { content: Row[]; totalElements: number } {
  const { conditions = [], pager } = request.querySchema ?? request.data ?? request;

  function filter({ name, v1, v2, ...condition }: Condition): (row: Row) => boolean {
    const type = (condition.valueType ?? condition.type ?? '').toUpperCase();
    const convert = converters[type];
    // A range of days, whatever its operator says.
    const test = type === 'STRINGTIME' ? between : tests[condition.conditionType ?? condition.op ?? ''];
    const isKnown = name in names || rows.length === 0 || rows.some((row) => name in row);
    if (!convert || !test || !isKnown) throw refuse(`无效的查询条件：${name}`, 996);

    const source = name in names ? names[name] : (name as keyof Row);
    if (source === null || (isEmpty(v1) && isEmpty(v2))) return () => true;
    return (row) => {
      const values = [typeof source === 'function' ? source(row) : row[source]].flat();
      return values.some((value) => !isEmpty(value) && test(convert(value), v1, v2, convert));
    };
  }

  const groups = new Map<unknown, ((row: Row) => boolean)[]>();
  for (const condition of conditions) {
    const { key, isAndLogic = true } = condition.conditionGroup ?? {};
    const group = isAndLogic ? condition : key;
    groups.set(group, [...(groups.get(group) ?? []), filter(condition)]);
  }
  const found = rows.filter((row) => [...groups.values()].every((any) => any.some((accepts) => accepts(row))));
  const { pageIndex, pageSize } = pager ?? { pageIndex: 1, pageSize: found.length + 1 };
  if (!(pageIndex >= 1 && pageSize >= 1)) throw refuse('无效的分页', 996);
  const start = (pageIndex - 1) * pageSize;
  return { content: found.slice(start, start + pageSize), totalElements: found.length };
}
