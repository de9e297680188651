/*
 * Checks how rows are grouped by calendar month and how a single day is labelled.
 */
import { expect, test } from 'vitest';
import { byMonth, dayOf } from './months';

test('rows stand under their months, each year apart, in the order in which they came', () => {
  const dates = ['2020-06-30 23:59:59', '2020-07-01 00:00:00.0', '2019-06-05 08:00:00', '2020-06-01 00:00:00'];
  // Month 6 of a Date is July, so only the 2020-07 row is titled as the current month.
  const months = byMonth(dates, (date) => date, new Date(2020, 6, 15));
  expect(months.map(({ title, rows }) => [title, rows.length])).toEqual([
    ['6月', 2],
    ['本月', 1],
    ['6月', 1],
  ]);
});

test('a day has its name and no leading zeros', () => {
  expect(dayOf('2020-03-05 10:00:00.0')).toEqual({ weekday: '周四', day: '3-5' });
});
