/*
 * Checks how the lines of a return are picked, added, grouped, removed and opened. Goods from
 * deliveries are told apart by delivery line, goods without a source by product and SKU. The
 * functions hand back a new return, so fromTwo can serve several tests.
 */
import { expect, test } from 'vitest';
import type { ReturnableLine, SaleReturn, SaleReturnDetail } from '../../../../records/saleReturn';
import type { PickedProduct } from '../../../../services/pickers/products/pickProducts';
import { addProducts, leftOf, openReturn, removeLines, takePicked, toEntries } from './lines';

const line = (idkey: string, rest: Partial<SaleReturnDetail> = {}) =>
  ({ idkey, iProductId: 1, iSKUId: 7, fReturnQuantity: 1, fTransactionPrice: 2, ...rest }) as SaleReturnDetail;

const draft = (rest: Partial<SaleReturn>) =>
  ({
    cSaleReturnSourceType: 'DELIVERYEND',
    oSaleReturnPrices: [],
    oSaleReturnDetails: [],
    ...rest,
  }) as unknown as SaleReturn;

const fromTwo = draft({
  oSaleReturnPrices: ['A', 'B'].map((cVoucherNo) => ({ cVoucherNo, fTotalMoney: 0, fPayMoney: 0 })),
  oSaleReturnDetails: [
    line('a', { cDeliveryNo: 'A', iDeliveryDetailId: 1 }),
    line('b', { cDeliveryNo: 'B', iDeliveryDetailId: 2 }),
  ],
});

/**
 * The SKU is 7 by default, as in the lines of fromTwo, so a match by SKU instead of by delivery
 * line would show up as a wrong result.
 */
const source = (id: number, iSKUId = 7) => ({ id, iSKUId, cDeliveryNo: 'C', iSendQuantity: 9 }) as ReturnableLine;

const quantities = ({ oSaleReturnDetails }: SaleReturn) =>
  oSaleReturnDetails.map(({ iDeliveryDetailId, fReturnQuantity }) => [iDeliveryDetailId, fReturnQuantity]);

// Each case gives the picked pairs of delivery line and quantity, then the pairs expected in the
// return. Picked quantities stay strings, while lines that weren't picked keep the number 1.
test.each<[string, [id: number, quantity: string][], [number, number | string][]]>([
  [
    'another delivery of the same SKU gets its own line',
    [[3, '4']],
    [
      [1, 1],
      [2, 1],
      [3, '4'],
    ],
  ],
  [
    'a line that is there gets the new quantity',
    [[2, '5']],
    [
      [1, 1],
      [2, '5'],
    ],
  ],
  [
    'what was emptied is not given back',
    [
      [1, ''],
      [3, ''],
    ],
    [[2, 1]],
  ],
  [
    'nothing is a quantity',
    [[3, '0']],
    [
      [1, 1],
      [2, 1],
      [3, '0'],
    ],
  ],
])('picked goods: %s', (_case, picked, result) => {
  const chosen = picked.map(([id, quantity]) => ({ line: source(id), quantity }));
  expect(quantities(takePicked(fromTwo, chosen))).toEqual(result);
});

test('the same SKU of two deliveries stands and leaves by delivery', () => {
  expect(toEntries(fromTwo).map(({ key, lines }) => [key, lines.length])).toEqual([
    ['A', 1],
    ['B', 1],
  ]);
  // Line a was the only one of delivery A, so the block of A has to go with it.
  const left = removeLines(fromTwo, new Set(['a']));
  expect(left.oSaleReturnPrices.map(({ cVoucherNo }) => cVoucherNo)).toEqual(['B']);
});

test('of goods that nobody has given back yet all can be', () => {
  const sku = { iSKUId: 7, cProductName: '乌龙茶', iSendQuantity: 5 };
  // The server may send null, which a default value in the parameters would let through; leftOf
  // turns it into 0, and 5 - 0 = 5.
  expect(leftOf({ ...sku, fSaleReturnQuantity: null as unknown as undefined })).toBe(5);
});

test('a saved line without a price of its own is worth its sale price', () => {
  // The null has to come after the spread, or the helper's price of 2 would stay.
  const saved = { ...line('a', { fSalePrice: 3.5 }), fTransactionPrice: null } as unknown as SaleReturnDetail;
  const { oSaleReturnDetails } = openReturn(draft({ cSaleReturnSourceType: 'NONE', oSaleReturnDetails: [saved] }));
  expect(oSaleReturnDetails).toMatchObject([{ fTransactionPrice: 3.5 }]);
});

test('goods without a source add up by SKU and stand together by product', () => {
  const product = (...skus: [id: number, iQuantity: number][]) =>
    ({
      iProductId: 1,
      bizProductId: 11,
      bizId: 1,
      cName: '茶',
      lsProductSkus: skus.map(([id, iQuantity]) => ({ id, iQuantity, fSalePrice: 2.5 })),
    }) as unknown as PickedProduct;
  const once = addProducts(draft({ cSaleReturnSourceType: 'NONE' }), [product([7, 2], [8, 1])]);
  // SKU 7 is found again by bizProductId, bizId and the id in oSKU, so 2 + 3 = 5 goes into its
  // line. SKU 8 keeps 1 piece at 2.5.
  const twice = addProducts(once, [product([7, 3])]);
  expect(twice.oSaleReturnDetails).toMatchObject([{ fReturnQuantity: 5 }, { fReturnQuantity: 1, fSalePayMoney: 2.5 }]);
  // Both SKUs share iProductId and bizId, and so the key 1/1.
  expect(toEntries(twice)).toHaveLength(1);
});
