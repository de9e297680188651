import dayjs from 'dayjs';
import { FloatCalc } from '../../records/decimal';
import type { ListPage, PickRow, TreeNode } from '../ui';

/** What a field asks for. Of a choice, also how it is called. */
export interface FilterValue {
  value: string;
  name?: string;
}

/** What a list is searched for, by the names of its fields. Days are written "yyyy-MM-dd". */
export type FilterValues = Record<string, FilterValue | undefined>;

export const valueIn = (values: FilterValues, field: string): string => values[field]?.value ?? '';

/** Whether the user searches for anything beside what the list begins with. */
export const isFiltered = (values: FilterValues, preset: FilterValues = {}): boolean =>
  Object.entries(values).some(([field, one]) => one?.value && one.value !== preset[field]?.value);

/** A document, a customer, a product to choose; `name` stands for it afterwards. */
export interface FilterEntry extends PickRow {
  key: number | string;
  name: string;
}

export interface FilterOption {
  value: string;
  text: string;
}

interface Labelled {
  label: string;
  /** Whether it means anything beside what else is chosen; if not said, always. */
  isShown?: (values: FilterValues) => boolean;
}

export interface TextRow extends Pick<Labelled, 'isShown'> {
  kind: 'text';
  field: string;
  /** May follow from what else is chosen. */
  label: string | ((values: FilterValues) => string);
  placeholder?: string;
}

export interface DayRow extends Labelled {
  kind: 'day';
  field: string;
}

/** Something that is "true" or "false". "重置" leaves it alone. */
export interface SwitchRow extends Labelled {
  kind: 'switch';
  field: string;
}

/** Two ends of a range of amounts, or of days with quick ranges below. */
export interface RangeRow extends Labelled {
  kind: 'amounts' | 'days';
  fields: [from: string, to: string];
  /** "重置" leaves it alone. */
  stays?: boolean;
  /** When one end passes the other, that one moves along. */
  movesAlong?: boolean;
  /** Days before the first ones of the supplier's history can be chosen, too. */
  anyDay?: boolean;
  /** Where amounts begin when only their upper end is given, for lists that know no range without a lower one. */
  lowest?: string;
}

export interface ChipsRow extends Labelled {
  kind: 'chips';
  field: string;
  /** The choices beside "全部", or how they are loaded. */
  options: FilterOption[] | (() => Promise<FilterOption[] | undefined>);
  /** One of them always holds, at first this one: there is no "全部". */
  first?: string;
}

export interface TreeRow extends Labelled {
  kind: 'tree';
  field: string;
  title: string;
  /** How the row for all of them is called there. */
  all: string;
  load: () => Promise<TreeNode[] | undefined>;
}

export interface ListRow extends Labelled {
  kind: 'list';
  field: string;
  title: string;
  placeholder: string;
  fetchPage: (page: number, keyword: string) => Promise<ListPage<FilterEntry> | undefined>;
  needsKeyword?: string;
  /** It stands for a field to fill in: nothing is chosen, instead of all. */
  isField?: boolean;
}

export type FilterRow = TextRow | DayRow | SwitchRow | RangeRow | ChipsRow | TreeRow | ListRow;

const fieldsOf = (row: FilterRow): string[] => ('fields' in row ? row.fields : [row.field]);

/** Of all rows that a kind of documents may have, those whose fields a list knows. */
export const rowsFor = (rows: FilterRow[], fields: string[]): FilterRow[] =>
  rows.filter((row) => fieldsOf(row).every((field) => fields.includes(field)));

/** The values after "重置". Fields without a row keep theirs. */
export function clearRows(rows: FilterRow[], values: FilterValues): FilterValues {
  const stays = (row: FilterRow) => row.kind === 'switch' || ('stays' in row && row.stays);
  const cleared = rows.filter((row) => !stays(row)).flatMap(fieldsOf);
  return Object.fromEntries(Object.entries(values).filter(([field]) => !cleared.includes(field)));
}

const isShown = (row: FilterRow, values: FilterValues): boolean => row.isShown?.(values) ?? true;

export const shownRows = (rows: FilterRow[], values: FilterValues): FilterRow[] =>
  rows.filter((row) => isShown(row, values));

/** What the list is searched for in the end: nothing that the user no longer sees, and no blanks around a text. */
export function finished(rows: FilterRow[], values: FilterValues): FilterValues {
  const hidden = rows.filter((row) => !isShown(row, values));
  const seen = Object.entries(clearRows(hidden, values));
  return Object.fromEntries(seen.map(([field, one]) => [field, one && { ...one, value: one.value.trim() }]));
}

/** What follows for one end of a range of numbers when the other has been typed. */
export function otherEnd(row: RangeRow, values: FilterValues, moved: string): FilterValues {
  const [from, to] = row.fields;
  const [low, high] = [valueIn(values, from), valueIn(values, to)];
  if (!low && high && row.lowest) return { [from]: { value: row.lowest } };
  if (!row.movesAlong || !low || !high || Number(low) <= Number(high)) return {};
  return moved === from
    ? { [to]: { value: String(FloatCalc.add(low, 1)) } }
    : { [from]: { value: String(FloatCalc.sub(high, 1)) } };
}

export type QuickRange = 'week' | 'month' | 'quarter';

const DAY = 'YYYY-MM-DD';

/** From so long ago until today. Where the earlier month is shorter, it begins with that month's last day. */
export function quickRange(range: QuickRange, today: Date = new Date()): [from: string, to: string] {
  const end = dayjs(today);
  const start = { week: end.subtract(7, 'day'), month: end.subtract(1, 'month'), quarter: end.subtract(3, 'month') };
  return [start[range].format(DAY), end.format(DAY)];
}

/** The values of a range of days that is open. */
export const noDays = ([from, to]: RangeRow['fields']): FilterValues => ({ [from]: undefined, [to]: undefined });

/** The values of a range of days. */
export const dayRange = ([from, to]: RangeRow['fields'], range: QuickRange): FilterValues => {
  const [start, end] = quickRange(range);
  return { [from]: { value: start }, [to]: { value: end } };
};
