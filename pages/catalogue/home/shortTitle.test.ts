/*
 * Pins the limit: 15 characters pass, 16 become 13 and three dots.
 */
import { expect, test } from 'vitest';
import { shortTitle } from './shortTitle';

test('a title of 15 characters stays whole, a longer one is cut', () => {
  expect(shortTitle('一二三四五六七八九十一二三四五')).toHaveLength(15);
  expect(shortTitle('一二三四五六七八九十一二三四五六')).toBe('一二三四五六七八九十一二三...');
});
