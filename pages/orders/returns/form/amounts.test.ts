/*
 * Checks the arithmetic of a return on plain records, without a server: line amounts, the cutting
 * of rebates, limits on quantities, and rebates on their way to the server and back. The records
 * hold few fields, hence the casts.
 */
import { expect, test } from 'vitest';
import type { SaleReturn, SaleReturnDetail, SaleReturnPrice } from '../../../../records/saleReturn';
import { blockAmounts, lineAmount, mostOf, takeRecomputed, toRecompute, withQuantity } from './amounts';

const line = (fTransactionPrice: number, fReturnQuantity: number | string, rest: Partial<SaleReturnDetail> = {}) =>
  ({ fTransactionPrice, fReturnQuantity, ...rest }) as SaleReturnDetail;

test.each([
  ['10 delivered, 4 given back before: all that is left', line(3.33, 6), 20],
  ['a part', line(3.33, 5), 16.65],
  ['all, at a lower price', line(3, 6), 18],
  ['nothing yet', line(3.33, ''), 0],
])('what a line comes to: %s', (_case, entered, amount) => {
  // Here 10 - 4 = 6 pieces are left, so 6 at the old price of 3.33 takes the stored 20, where
  // multiplying would give 19.98. At price 3 the old price no longer matches, and 6 × 3 = 18
  // counts.
  const source = {
    iDeliveryDetailId: 1,
    fSendQuantity: 10,
    fAlreadyQuantity: 4,
    oldfTransactionPrice: 3.33,
    oldfSalePayMoney: 20,
  };
  expect(lineAmount({ ...entered, ...source })).toBe(amount);
});

// The cash rebate is cut to what the first one leaves: 50 - 20 = 30, so 40 becomes 30. It isn't
// taken off fPayMoney, which stays 30.
test.each([
  ['both fit', 50, 20, 10, { fRebateToOrderMoney: 20, fRebateToCashMoney: 10, fPayMoney: 30 }],
  ['the second is cut', 50, 20, 40, { fRebateToOrderMoney: 20, fRebateToCashMoney: 30, fPayMoney: 30 }],
  ['the first takes all', 15, 20, 10, { fRebateToOrderMoney: 15, fRebateToCashMoney: 0, fPayMoney: 0 }],
])('rebates are cut to what the goods are worth: %s', (_case, worth, toOrder, toCash, amounts) => {
  const block = { fRebateToOrderMoney: toOrder, fRebateToCashMoney: toCash };
  expect(blockAmounts(block, [line(1, worth)], true)).toEqual({ fTotalMoney: worth, ...amounts });
  expect(blockAmounts(block, [line(1, worth)], false)).toMatchObject({ fRebateToOrderMoney: 0, fPayMoney: worth });
});

test('without a source as much comes back as is typed, whatever the server says was sent', () => {
  // With no iDeliveryDetailId the quantities aren't looked at; otherwise 0 - 0 would be a limit of
  // 0.
  expect(mostOf(line(3, 2, { fSendQuantity: 0, fAlreadyQuantity: 0 }))).toBeUndefined();
});

test('the quantity in boxes follows that in pieces, however the tenant sells', () => {
  const oUnit = { cName: '箱', unitPrecision: 1, unitRoundType: 0 };
  // The line has no iConversionRate itself, so the SKU's 12 is used: 12 pieces make 1 box.
  const oSKU = { id: 1, oProduct: {}, oProductAuxUnit: { iConversionRate: 12, oUnit } };
  expect(withQuantity(line(1, 24, { oSKU, iAuxUnitQuantity: 2 }), '12').iAuxUnitQuantity).toBe(1);
  expect(withQuantity(line(1, 24, { oSKU, iAuxUnitQuantity: 2 }), '').iAuxUnitQuantity).toBe(0);
});

test('the server works out its own rebates; what the user has lowered stays lower', () => {
  const blocks = (...oSaleReturnPrices: Partial<SaleReturnPrice>[]) => ({ oSaleReturnPrices }) as SaleReturn;
  // B has no old value, so its own 8 is its limit and it counts as untouched.
  const before = blocks(
    { cVoucherNo: 'A', fRebateToOrderMoney: '5', oldfRebateToOrderMoney: 20 },
    { cVoucherNo: 'B', fRebateToOrderMoney: 8 },
  );
  expect(toRecompute(before).oSaleReturnPrices).toMatchObject([
    { fRebateToOrderMoney: 20 },
    { fRebateToOrderMoney: 8 },
  ]);
  const computed = blocks({ cVoucherNo: 'A', fRebateToOrderMoney: 12 }, { cVoucherNo: 'B', fRebateToOrderMoney: 9 });
  // A was lowered from 20 to 5 and stays at min(5, 12) = 5, while B follows the server to 9.
  expect(takeRecomputed(computed, before).oSaleReturnPrices).toMatchObject([
    { fRebateToOrderMoney: 5, oldfRebateToOrderMoney: 12 },
    { fRebateToOrderMoney: 9, oldfRebateToOrderMoney: 9 },
  ]);
});
