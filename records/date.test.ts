/*
 * Checks how dates and date texts are formatted, and what comes back when the value or the format
 * can't be used.
 */
import { expect, test } from 'vitest';
import { qzFormatDate } from './date';

// With 年 in the format, "hh" still means the 24-hour clock, because its letters are capitalised
// first: 20:05 gives 20时.
test.each([
  ['2020-06-09 08:05:03', 'yyyy-MM-dd HH:mm:ss', '2020-06-09 08:05:03'],
  ['2020/6/9 8:5:3', 'yyyy-MM-dd HH:mm', '2020-06-09 08:05'],
  ['2020-06-09 08:05:03', 'yy/MM/dd', '20/06/09'],
  ['2020-06-09 20:05:03', 'yyyy年MM月dd hh时mm分', '2020年06月09 20时05分'],
  ['2020-06-09', 'yyyy-MM-dd HH:mm:ss', '2020-06-09 00:00:00'],
  ['2020-06-09 08:05', 'MM-dd HH:mm', '06-09 08:05'],
  ['2020-06-09 08:05:03.0', 'HH:mm:ss', '08:05:03'],
] as const)('%s as %s is %s', (value, format, text) => {
  expect(qzFormatDate(value, format)).toBe(text);
});

test('without a date there is no text, without a known format a date', () => {
  expect(['', null, undefined, '待定'].map((value) => qzFormatDate(value, 'yyyy-MM-dd'))).toEqual(
    Array(4).fill(undefined),
  );
  const date = new Date(2020, 5, 9, 8, 5, 3);
  // An unknown format returns the very same object, hence `toBe`; a text is parsed into a new
  // Date, which can only be equal.
  expect(qzFormatDate(date, 'dd.MM.')).toBe(date);
  expect(qzFormatDate('2020-06-09 08:05:03')).toEqual(date);
});
