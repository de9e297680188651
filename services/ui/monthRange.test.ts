/*
 * Checks the month picker's rules without opening its sheet: what taps make of a selection, how
 * months are marked in the grid, and how a range is written.
 */
import { expect, test } from 'vitest';
import { type MonthSelection, monthMark, monthRangeText, monthSelection } from './monthRange';

const chosen = { year: 2026, startMonth: 3, endMonth: 3 };

test.each<[string, MonthSelection, number[], MonthSelection]>([
  ['the first tap begins', {}, [5], { startMonth: 5 }],
  ['the second ends', {}, [5, 8], { startMonth: 5, endMonth: 8 }],
  ['an earlier month becomes the start', {}, [5, 2], { startMonth: 2, endMonth: 5 }],
  ['the same month twice is one month', {}, [5, 5], { startMonth: 5, endMonth: 5 }],
  ['the third clears', {}, [5, 8, 6], {}],
  ['a given range is cleared first', chosen, [7], {}],
  ['… and then chosen anew', chosen, [7, 5, 2], { startMonth: 2, endMonth: 5 }],
])('%s', (_, selection, taps, expected) => {
  // Each tap works on the result of the one before, from the given selection on. `toEqual` passes
  // over a `year` that is undefined.
  expect(taps.reduce(monthSelection, selection)).toEqual(expected);
});

test.each<[MonthSelection, string]>([
  [{}, '|||'],
  [{ startMonth: 2 }, '|start||'],
  [{ startMonth: 2, endMonth: 2 }, '|start||'],
  [{ startMonth: 2, endMonth: 4 }, '|start through| through|end through'],
])('%j marks January to April as %s', (selection, marks) => {
  // The bars only separate the four months, so '|||' means that none is marked.
  expect([1, 2, 3, 4].map((month) => monthMark(selection, month)).join('|')).toBe(marks);
});

test('months are written with two digits', () => {
  const range = { year: 2026, startMonth: 2, endMonth: 11 };
  expect(monthRangeText(range)).toBe('2026-02~2026-11');
  // The first MM takes the start, the second the end.
  expect(monthRangeText(range, 'yyyy年MM-MM月')).toBe('2026年02-11月');
});
