/*
 * Checks how replies are sorted by code, masked, cached and cut into pages. The masking tests
 * follow one reply through the in-place replacement and the copy kept beside it. The cache test
 * works on a store that outlives each call and passes its own clock values, so its steps depend on
 * their order.
 */
import { expect, test } from 'vitest';
import type { HidePriceSetting } from '../records/session';
import { actionFor, maskPrices, maskReply, toPage } from './reply';
import { router } from './router';
import { cachedReply, clearUrlCache, keepReply } from './urlCache';

test.each([
  [[200, 201], 'success'],
  [[900, 909], 'sessionEnded'],
  [[944, 987, 996, 998, 999], 'refused'],
  [[901], 'message'],
  [[997], 'defaultPassword'],
  [[993], 'newPassword'],
  [[404], 'missing'],
  [[500, 0, undefined], 'unknown'],
])('codes %j: %s', (codes, action) => {
  expect(codes.map(actionFor)).toEqual(codes.map(() => action));
});

/**
 * Only the second row spares zero amounts, and the third has another setting code, so `cName` must
 * come through unchanged.
 */
const hidden: HidePriceSetting[] = [
  { cSettingCode: 'HIDPRICE', cFieldsCode: 'fSalePrice', cReplaceValue: '***' },
  { cSettingCode: 'HIDPRICE', cFieldsCode: 'fRebateMoney', cReplaceValue: '***', checkZero: true },
  { cSettingCode: 'OTHER', cFieldsCode: 'cName', cReplaceValue: '***' },
];

test('hidden prices are masked at every depth, and kept apart', () => {
  const reply = maskReply(
    {
      code: 200,
      data: {
        cName: '酒',
        lines: [
          { fSalePrice: 8, fsaleprice: 8, fRebateMoney: '0.00' },
          { fRebateMoney: 3, fSalePrice: null },
        ],
      },
    },
    hidden,
  );
  // '0.00' stays because `Number` makes it 0 and its row has `checkZero`, while 3 is replaced.
  // Null is skipped before a setting is looked up, and field names must match in case.
  expect(reply.data).toEqual({
    cName: '酒',
    lines: [
      { fSalePrice: '***', fsaleprice: 8, fRebateMoney: '0.00' },
      { fRebateMoney: '***', fSalePrice: null },
    ],
  });
  // The copy is made before the masking, which changes the reply itself.
  expect(reply.oldData?.data.lines[0]?.fSalePrice).toBe(8);
  // With `testZero` off, `checkZero` no longer spares a zero.
  expect(maskPrices({ fRebateMoney: 0 }, hidden, false)).toEqual({ fRebateMoney: '***' });
});

test('without settings a reply stays as it is', () => {
  // A number in place of the settings returns the reply without `oldData`. Null masks nothing
  // either but still adds it, so the next line compares `data` alone.
  expect(maskReply({ code: 200, data: { fSalePrice: 8 } }, 404)).toEqual({ code: 200, data: { fSalePrice: 8 } });
  expect(maskReply({ code: 200, data: { fSalePrice: 8 } }, null).data).toEqual({ fSalePrice: 8 });
});

test('a kept reply is served for its time, and only from its own path', () => {
  const path = router.HTTP_PRODUCT_GETCLASSES;
  keepReply(path, { code: 201, data: 0 }, 0);
  keepReply(`${path}?parentId=1`, { code: 200, data: 0 }, 0);
  // Neither the 201 reply nor the one kept under a query may turn up under the bare path.
  expect(cachedReply(path, 0)).toBeUndefined();
  keepReply(path, { code: 200, data: 1 }, 0);
  expect(cachedReply(path, 600_000)?.data).toBe(1);
  expect(cachedReply(path, 600_001)).toBeUndefined();
  keepReply(router.HTTP_PRODUCT_GETMUPPRODUCTS, { code: 200, data: 1 }, 0);
  expect(cachedReply(router.HTTP_PRODUCT_GETMUPPRODUCTS, 0)).toBeUndefined();
  clearUrlCache();
  expect(cachedReply(path, 0)).toBeUndefined();
  // The last argument is the time of asking: a reply asked for before the clearing must not enter
  // the cache after it.
  keepReply(path, { code: 200, data: 'asked before' }, 0);
  expect(cachedReply(path, 0)).toBeUndefined();
});

const [a, b] = [{ id: 1 }, { id: 2 }];

test.each([
  ['a query’s page', { content: [a, b], totalElements: 5 }, [a, b], 5],
  ['products', { data: [a], totalCount: 3 }, [a], 3],
  ['sales orders', { orders: [a], count: 1 }, [a], 1],
  ['a full page that counts itself only', { data: [a, b], count: 2 }, [a, b], Number.POSITIVE_INFINITY],
  ['a bare list that may go on', [a, b], [a, b], Number.POSITIVE_INFINITY],
  ['a bare list that ends', [a], [a], 3],
  ['nothing', null, [], 2],
  ['a record without rows', { totalElements: 0 }, [], 0],
])('%s', (_, data, rows, total) => {
  // Page 2 of size 2 has 2 rows before it. One bare row gives 2 + 1 = 3, while a full page with a
  // count of 2 reaches row 4, so that count can't be the whole.
  expect(toPage(data, 2, 2)).toEqual({ rows, total });
});
