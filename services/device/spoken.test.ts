/*
 * Checks that each piece loses at most one mark, the closing one before the opening.
 */
import { expect, test } from 'vitest';
import { joinSpoken } from './spoken';

test.each([
  [['矿泉水。'], '矿泉水'],
  [['，五百', '毫升？'], '五百毫升'],
  [['，两箱！'], '，两箱'],
  ['茶，无糖。', '茶无糖'],
  [['', '牛奶'], '牛奶'],
  [[], ''],
])('%j is heard as "%s"', (heard, text) => {
  expect(joinSpoken(heard)).toBe(text);
});
