/*
 * Checks the pure functions behind a filter form with fixed dates and values. One set of rows
 * serves the tests of showing, clearing and finishing; the ranges build their own row for each
 * case. Values are held by field name, each wrapped in an object with a value.
 */
import { expect, test } from 'vitest';
import {
  clearRows,
  type FilterRow,
  finished,
  otherEnd,
  type QuickRange,
  quickRange,
  type RangeRow,
  rowsFor,
  valueIn,
} from './filterForm';

test.each<[string, QuickRange, string]>([
  ['2026-03-05', 'week', '2026-02-26'],
  ['2026-01-15', 'month', '2025-12-15'],
  ['2026-02-15', 'quarter', '2025-11-15'],
  // The month before is shorter.
  ['2026-05-31', 'quarter', '2026-02-28'],
])('on %s the last %s begins on %s', (today, range, start) => {
  // A time without a zone is read as local, so today stays the same day wherever the test runs; a
  // bare date would mean midnight in UTC.
  expect(quickRange(range, new Date(`${today}T10:00:00`))).toEqual([start, today]);
});

const rows: FilterRow[] = [
  { kind: 'text', field: 'orderNo', label: '' },
  { kind: 'days', fields: ['from', 'to'], label: '', stays: true },
  { kind: 'days', fields: ['confirmedFrom', 'confirmedTo'], label: '' },
  { kind: 'switch', field: 'isOpen', label: '' },
];

// The confirmed days are left out because only one of their two fields is known.
test('a list shows the rows whose fields it knows', () => {
  expect(rowsFor(rows, ['orderNo', 'from', 'to', 'confirmedFrom', 'others'])).toEqual(rows.slice(0, 2));
});

// The switch keeps its value too, though it isn't marked with stays.
test('clearing empties its rows, but not those that stay, nor fields without a row', () => {
  const values = Object.fromEntries(
    ['orderNo', 'from', 'confirmedFrom', 'tab', 'isOpen'].map((field) => [field, { value: field }]),
  );
  expect(Object.keys(clearRows(rows, values))).toEqual(['from', 'tab', 'isOpen']);
});

test('what no longer shows is no longer searched for', () => {
  const way: FilterRow = {
    kind: 'text',
    field: 'way',
    label: '',
    isShown: (values) => valueIn(values, 'type') === '1',
  };
  const values = { orderNo: { value: ' 04 ' }, type: { value: '1' }, way: { value: '5' } };
  expect(finished([...rows, way], values)).toEqual({ ...values, orderNo: { value: '04' } });
  expect(finished([...rows, way], { ...values, type: undefined })).toEqual({ orderNo: { value: '04' } });
});

const levels = { movesAlong: true };

// The end typed last is kept and the other moves one past it: 5 over 3 makes the high end 6. Ends
// compare as numbers, since as text 9 would come after 10. An empty end isn't moved along, but
// lowest fills an empty low end.
test.each<[low: string, high: string, moved: 'low' | 'high', range: Partial<RangeRow>, then: object]>([
  ['5', '3', 'low', levels, { high: { value: '6' } }],
  ['4', '2', 'high', levels, { low: { value: '1' } }],
  ['9', '10', 'low', levels, {}],
  ['5', '', 'low', levels, {}],
  ['', '5', 'high', levels, {}],
  ['', '5', 'high', { lowest: '0' }, { low: { value: '0' } }],
  ['500', '100', 'high', { lowest: '0' }, {}],
])('from %s to %s, with the %s end typed last', (low, high, moved, range, then) => {
  const row: RangeRow = { kind: 'amounts', fields: ['low', 'high'], label: '', ...range };
  expect(otherEnd(row, { low: { value: low }, high: { value: high } }, moved)).toEqual(then);
});
