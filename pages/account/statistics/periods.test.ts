/*
 * Checks that choosing a quarter, month or year keeps the three periods consistent.
 */
import { expect, test } from 'vitest';
import { type Periods, periodsAt, withPeriod } from './periods';

/**
 * Months count from 0 in `Date`, so 4 is May: quarter 2, month 5.
 */
const may = periodsAt(new Date(2026, 4, 31));

test.each<[keyof Periods, number, Periods]>([
  ['quarter', 3, { year: 2026, quarter: 3, month: 7 }],
  ['quarter', 1, { year: 2026, quarter: 1, month: 1 }],
  ['month', 11, { year: 2026, quarter: 4, month: 11 }],
  ['month', 3, { year: 2026, quarter: 1, month: 3 }],
  ['year', 2025, { year: 2025, quarter: 2, month: 5 }],
])('in May, %s %i is chosen', (kind, value, expected) => {
  expect(withPeriod(may, kind, value)).toEqual(expected);
});
