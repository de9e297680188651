/*
 * Checks that `readHandedOver` keeps what is well formed and drops the rest field by field, so
 * that even a string, null or undefined gives a usable result.
 */
import { expect, test } from 'vitest';
import { readHandedOver } from './handedOver';

const nothing = { disableFields: [], paymentDefine: {} };

test.each<[unknown, object]>([
  [
    {
      bizId: 11,
      agent: '2001',
      amount: '500.5',
      disableFields: ['remark'],
      data: { iPayType: 1 },
      paymentDefine: { a: 1 },
    },
    { bizId: 11, agent: '2001', amount: '500.5', disableFields: ['remark'], payType: 1, paymentDefine: { a: 1 } },
  ],
  [{ disableFields: 'remark', paymentDefine: 'a', data: 1, amount: 'much', agent: {} }, nothing],
  [{ disableFields: { 0: 'remark' }, paymentDefine: ['a'], data: null, amount: '' }, nothing],
  ['toPay', nothing],
  [undefined, nothing],
  [null, nothing],
])('an outside page hands over %j', (given, read) => {
  // `toEqual` passes over keys that are undefined, so `nothing` needn't name them.
  expect(readHandedOver(given)).toEqual(read);
});
