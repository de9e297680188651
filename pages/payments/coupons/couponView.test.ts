/*
 * Checks what a coupon is worth by type, including the fallbacks for missing amounts, and how a
 * list is split into tabs.
 */
import { expect, test } from 'vitest';
import { inTabs, type Worth, worthOf } from './couponView';

test.each<[object, Worth | undefined]>([
  [{ type: 1, reduce_amount: 30 }, { money: 30 }],
  [{ type: 1 }, { money: 0 }],
  [{ type: 2, discount: 9.5 }, { words: '9.5折' }],
  [{ type: 2 }, { words: '0' }],
  [{ type: 5, remainTimes: 3 }, { words: '3次' }],
  [{ type: 5 }, { words: '0次' }],
  [{ type: 6 }, { words: '兑换券' }],
  [{ type: 3 }, undefined],
])('%o is worth %o', (coupon, worth) => expect(worthOf({ status: 0, type: 1, ...coupon })).toEqual(worth));

test('coupons keep their order and their places in the whole', () => {
  // The array index is the place: the two coupons of status 0 stand at 1 and 3, and keep those
  // numbers inside their tab.
  const coupons = [2, 0, 1, 0].map((status) => ({ status, type: 1 }));
  expect(inTabs(coupons).map(({ name, coupons }) => [name, coupons.map(({ place }) => place)])).toEqual([
    ['未使用', [1, 3]],
    ['已过期', [0]],
    ['已使用', [2]],
  ]);
});
