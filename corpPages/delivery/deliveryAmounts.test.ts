/*
 * Checks the arithmetic of a delivery: rebates, freight, amount to pay and quantities. Most drafts
 * are made by passing the server's amounts through `takeAmounts`, so the limits under test come
 * from the same path as on the screen. Some tests then change the draft by hand, as typing would,
 * and look at the limits again.
 */
import { expect, test } from 'vitest';
import type { Delivery, DeliveryDetail } from '../../records/delivery';
import {
  type DeliveryDraft,
  limitOf,
  realMoney,
  rebateProblems,
  rulesOf,
  takeAmounts,
  tooMuch,
  withQuantity,
} from './deliveryAmounts';

/**
 * One object can serve all the drafts, since `takeAmounts` puts a new `left` in its place and
 * doesn't write into this one.
 */
const left = { fRebateToOrderMoney: 0, fRebateToCashMoney: 0 };
const draft = (delivery: Partial<Delivery>, hasFreight = true): DeliveryDraft => ({
  delivery: delivery as Delivery,
  left,
  hasFreight,
});

/** What the server says of a delivery worth `total`. */
const worth = (total: number, toOrder: number, toCash: number, fReight = 0) =>
  takeAmounts(draft({ fReight }), {
    fTotalMoney: total,
    fRebateToOrderMoney: toOrder,
    fRebateToCashMoney: toCash,
  });

// In the first row the order rebate takes 30 of 100 and the freight adds 10, which leaves 80,
// enough for the whole cash rebate of 20. In the last, the goods are used up by the order rebate,
// and the cash rebate can cover only the freight of 5.
test.each([
  ['both rebates', worth(100, 30, 20, 10), 30, 20, 80],
  ['more left than the goods are worth', worth(20, 30, 20), 20, 0, 0],
  ['the freight can be paid with the cash rebate', worth(20, 30, 20, 5), 20, 5, 5],
])('uses all that is left of the rebates, up to what there is to pay: %s', (_, taken, toOrder, toCash, real) => {
  expect(taken.delivery).toMatchObject({ fRebateToOrderMoney: toOrder, fRebateToCashMoney: toCash });
  // The cash rebate is not taken off: it is a way of paying this amount, so the first row gives 80
  // and not 60.
  expect(realMoney(taken)).toBe(real);
  expect(rebateProblems(taken)).toEqual([]);
});

test('freight counts only where the business unit takes any, also while it is typed', () => {
  const amounts = { fTotalMoney: 0.3, fRebateToOrderMoney: '0.1', fReight: '12.' };
  // 0.3 - 0.1 + 12 is 12.2, and 0.2 without freight. Plain floating point would miss the 0.2, so
  // the sum has to be decimal.
  expect([realMoney(draft(amounts)), realMoney(draft(amounts, false))]).toEqual([12.2, 0.2]);
});

// The message depends on which bound is the smaller one. In the last row 40 - 30 leaves 10 to pay,
// less than the 20 left of the cash rebate, so the amount to pay is named.
test.each([
  [worth(100, 30, 20), 'fRebateToOrderMoney', 30, /应不超过30, .*不能超过订单所用整单返利未发货金额$/],
  [worth(20, 30, 20), 'fRebateToOrderMoney', 20, /应不超过20, .*不能超过本次发货单合计金额$/],
  [worth(100, 30, 20), 'fRebateToCashMoney', 20, /应不超过20, .*不能超过订单所用抵现返利未发货金额$/],
  [worth(40, 30, 20), 'fRebateToCashMoney', 10, /应不超过10, .*不能超过本单实际发货金额$/],
] as const)('says what limits a rebate (%#)', (taken, rebate, limit, text) => {
  expect(limitOf(taken, rebate)).toBe(limit);
  expect(tooMuch(taken, rebate)).toMatch(text);
});

test('a cash rebate that has become more than there is to pay is no longer taken', () => {
  // With freight there are 110 to pay, so all 95 are used. Without it 100 still suffice; a total
  // of 90 does not.
  const taken = worth(100, 0, 95, 10);
  taken.delivery.fReight = '';
  expect(rebateProblems(taken)).toEqual([]);
  taken.delivery.fTotalMoney = 90;
  expect(rebateProblems(taken)).toEqual(['抵现返利金额过大， 应不超过90，请重新填写']);
});

test('another quantity changes the amount, and the cartons where the server counts any', () => {
  const unit = { cName: '盒', unitPrecision: 0, unitRoundType: 0 };
  const oSKU = {
    oProduct: { oUnit: unit },
    oProductAuxUnit: { iConversionRate: 24, oUnit: unit },
    iConversionRate: 12,
  };
  const line = { oSKU, fTransactionPrice: 1.005, iAuxUnitQuantity: 4 } as unknown as DeliveryDetail;
  // This setting has no effect on the cartons, since `rulesOf` turns auxiliary units on in any
  // case.
  const settings = { openAuxUnit: false };
  expect(withQuantity(line, '1', settings)).toMatchObject({
    iSendQuantity: '1',
    fSalePayMoney: 1.01,
    iAuxUnitQuantity: 0,
  });
  expect(withQuantity(line, '48', settings).iAuxUnitQuantity).toBe(2);
  // 48 pieces make 2 cartons at the product's rate of 24, but 4 at the SKU's own rate of 12.
  expect(withQuantity(line, '48', { ...settings, skuRates: true }).iAuxUnitQuantity).toBe(4);
  expect(withQuantity({ ...line, iAuxUnitQuantity: undefined }, '', settings).iAuxUnitQuantity).toBeUndefined();
});

test('nothing more can be sent of a line of which too much has been sent', () => {
  const line = { oSKU: { oProduct: {} }, iQuantity: 10, afterQuantity: 12 } as unknown as DeliveryDetail;
  // 10 - 12 would be -2; the limit stops at 0.
  expect(rulesOf(line, { openAuxUnit: false }).limit).toBe(0);
});
