/*
 * Checks the way from document lines to remark lines and on to what the opener gets, and the limit
 * of length.
 */
import { expect, test } from 'vitest';
import { isTooLong, toRemark, toRemarkLines } from './remarkLines';

test('lines come back with the keys that they have', () => {
  const [line] = toRemarkLines([{ iSKUId: 7, idKey: 'a', cMemo: '' }]);
  // Ids become text. `toEqual` passes over undefined fields, so the absent group needs no mention.
  expect(toRemark(line!)).toEqual({ val: '', skuid: '7', idKey: 'a' });
  expect(toRemark({ iSKUId: 7, iGroupId: 3, cMemo: '轻放' })).toEqual({ val: '轻放', skuid: '7', igroupId: '3' });
});

// The line has both remarks, so the result shows that the field asked for decides, and that the
// group is dropped for an order.
test('a delivery keeps its remarks in a field of its own, and names the group of a line', () => {
  const line = { cRemark: '已换箱', cMemo: '轻放', iGroupId: 3 };
  expect(toRemarkLines([line], 'cRemark')).toMatchObject([{ cMemo: '已换箱', iGroupId: 3 }]);
  expect(toRemarkLines([line])).toMatchObject([{ cMemo: '轻放', iGroupId: undefined }]);
});

// Tested on both sides of the limit, with 255 and 256.
test('255 characters fit, one more does not', () => {
  expect(isTooLong({ cMemo: '货'.repeat(255) })).toBe(false);
  expect(isTooLong({ cMemo: '货'.repeat(256) })).toBe(true);
});
