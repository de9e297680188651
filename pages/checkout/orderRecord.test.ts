/*
 * Checks how an order is opened, copied, priced and compared at checkout, by calling the order
 * record's functions on small hand-made orders. What a server's reply or an outside page would
 * bring is passed in as a plain object. takeAnswer and useRebates change the order they are given,
 * so their tests look at that same object afterwards; the other tests look at what is returned.
 * The long table runs pairs of orders through isWorse to settle which losses count.
 */
import { expect, test } from 'vitest';
import type { Order, OrderDetail } from '../../records/order';
import type { OrderRebate } from '../../records/rebate';
import {
  asCopy,
  chosenRebates,
  chosenReductions,
  isWorse,
  openOrder,
  rebatesInUse,
  type SeenOrder,
  takeAnswer,
  takePrices,
  useRebates,
} from './orderRecord';

/**
 * The list of lines is there by default because the functions map or filter it without checking.
 * Fields are spread last, so a test can put in its own lines.
 */
const orderOf = (fields: object = {}): Order => ({ oOrderDetails: [], ...fields }) as unknown as Order;
const goodsLine = {
  cOrderProductType: 'REBATE',
  idKey: 'g',
  iRebateReturnProductId: 1,
  iSKUId: 7,
  iQuantity: 24,
  iAuxUnitQuantity: 2,
  fSaleCost: 3,
};
const sale = { cOrderProductType: 'SALE', idKey: 's', iSKUId: 7, iQuantity: 1 };

// A code is split off only where something stands before the first space. A number with no space,
// or with one in front, doesn't match the pattern and stays whole, space included.
test.each([
  ['86 13800000001', ['86', '13800000001']],
  ['13800000001', [undefined, '13800000001']],
  [' 13800000001', [undefined, ' 13800000001']],
])('the phone "%s" is read', (phone, expected) => {
  const { cReceiveContacterCountryCode, cReceiveContacterPhone } = openOrder(
    orderOf({ cReceiveContacterPhone: phone }),
  );
  expect([cReceiveContacterCountryCode, cReceiveContacterPhone]).toEqual(expected);
});

test.each([[null], [[]]])('an order that names no groups (%j) goes to its business', (oOrderBizGroups) => {
  expect(openOrder(orderOf({ bizId: 11, oOrderBizGroups })).oOrderBizGroups).toEqual([{ bizId: 11 }]);
});

// A day that has passed is dropped and one to come is kept as written. Null stays null, since a
// day that formats to nothing counts as today, which hasn't passed.
test.each([
  ['2020-05-04 00:00:00', undefined],
  ['2099-05-04', '2099-05-04'],
  [null, null],
])('a copy takes over a day only if it is still to come: %s', (day, expected) => {
  const dates = { dSendDate: day };
  const order = { dHopeReceiveDate: day, ...dates, oOrderDetails: [{ ...dates, oOrderDetailDefine: dates }] };
  const copied = { dSendDate: expected };
  expect(asCopy(orderOf(order))).toMatchObject({
    dHopeReceiveDate: expected,
    ...copied,
    oOrderDetails: [{ ...copied, oOrderDetailDefine: copied }],
  });
});

test('prices come from the server, what the user decides does not', () => {
  const before = orderOf({ cReceiver: '周雨桐', cRemark: '', fReight: 0 });
  const priced = takePrices(
    orderOf({ cReceiver: '王', cRemark: '急', fReight: 8, oOrderDetails: [{ iSKUId: 1 }] }),
    before,
  );
  // Freight isn't among the fields that the user decides, so 8 replaces 0. His empty remark must
  // win over the server's although it is falsy.
  expect(priced).toMatchObject({ cReceiver: '周雨桐', cRemark: '', fReight: 8 });
  expect(priced.oOrderDetails[0]!.idKey).toBeTruthy();
});

test('a page outside may answer with nulls: what it has emptied is gone, and every line can be drawn', () => {
  const oOrderBizGroups = [{ bizId: 11 }];
  const oAgent = { id: 2001, cName: '百味源' };
  const order = orderOf({ cReceiver: '周雨桐', presaleId: 1, oAgent, oOrderBizGroups, oOrderDetails: [sale] });
  const nothing = null as unknown as undefined;
  takeAnswer(order, { presaleId: null, oRebates: nothing, oOrderDetails: nothing, oOrderDefine: { define1: null } });
  // The presaleId is gone because answered fields are deleted before the result is assigned:
  // Object.assign alone can't remove a key. The rebates end up undefined, which toEqual treats as
  // absent.
  expect(order).toEqual({
    cReceiver: '周雨桐',
    oAgent,
    oOrderBizGroups,
    oOrderDefine: { define1: null },
    oOrderDetails: [{ ...sale, oSKU: { oProduct: {} } }],
  });
});

const sold = (fSalePrice: number, fPromotionMoney = 0) => ({
  oOrderDetails: [{ ...sale, fSalePrice, fPromotionMoney }],
});
const gifts = (...skus: number[]) => ({
  oOrderDetails: skus.map((iSKUId) => ({ cOrderProductType: 'GIFT', iSKUId, iQuantity: 1 })),
});
const old = { showsOldPrices: true };
const choosing = { choosesPromotions: true };

// The columns are the order as seen, the order as priced, whether the loss is noticed, and flags
// that differ from the defaults. The rows with fPayMoney 8 owe no more than the freight of 8, so
// fewer points are accepted there, but a lost coupon still counts.
test.each<[string, object, object, boolean, Partial<SeenOrder>?]>([
  ['a coupon', { orderCoupons: [{}] }, { orderCoupons: [] }, true],
  ['a part of a rebate', { oRebates: [{ fOrderRebateMoney: 50 }] }, { oRebates: [{ fOrderRebateMoney: 40 }] }, true],
  ['rebate goods', { oOrderDetails: [sale, goodsLine] }, { oOrderDetails: [sale] }, true],
  ['a special price', { oOrderDetails: [{ ...sale, fParticularlyMoney: -5 }] }, { oOrderDetails: [sale] }, true],
  ['points that the goods still need', { iPoints: 500 }, { iPoints: 400 }, true],
  ['points, of which fewer goods need fewer', { iPoints: 500 }, { iPoints: 400, fPayMoney: 8 }, false],
  ['a coupon, though points pay for the rest', { orderCoupons: [{}] }, { orderCoupons: [], fPayMoney: 8 }, true],
  ['a coupon, while promotions are chosen', { orderCoupons: [{}] }, { orderCoupons: [] }, true, choosing],
  ['nothing', {}, { iPoints: 400 }, false],
  ['a gift', gifts(1, 2), gifts(1, 3), true],
  ['one of two lines of a gift', gifts(1, 1), gifts(1), false],
  ['a gift, while others are chosen', gifts(1), gifts(2), false, choosing],
  ['a lower price', sold(8), sold(9), false],
  ['a lower old price', sold(8), sold(9), true, old],
  ['a lower old price, while promotions are chosen', sold(8), sold(9), true, { ...old, ...choosing }],
  ['a higher old price', sold(9), sold(8), false, old],
  ['an old promotion', sold(8, 4), sold(8), true, old],
  ['an old promotion, while others are chosen', sold(8, 4), sold(8), false, { ...old, ...choosing }],
  ['a part of an old promotion', sold(8, 4), sold(8, 3), false, old],
  ['goods that the user has taken away', sold(8), {}, false, old],
])('what an order has lost since the user saw it is noticed: %s', (_, before, after, isNoticed, given) => {
  const order = orderOf(before);
  // The reductions are worked out from the order as seen, and the row's flags come last to
  // override the two defaults.
  const seen = { order, chosen: chosenReductions(order), choosesPromotions: false, showsOldPrices: false, ...given };
  expect(isWorse(orderOf({ fPayMoney: 100, fReight: 8, ...after }), seen)).toBe(isNoticed);
});

test('rebates in money and in goods are used as chosen, and no others', () => {
  const order = orderOf({
    oRebates: [{ cRebateNo: 'old', cUseWayCode: 'TOORDER', fOrderRebateMoney: 1 }],
    oOrderDetails: [sale, goodsLine, { ...goodsLine, idKey: 'h', iSKUId: 8 }] as OrderDetail[],
  });
  const money = (cRebateNo: string, cUseWayCode: OrderRebate['cUseWayCode'], fOrderRebateMoney: number) => ({
    cRebateNo,
    cUseWayCode,
    fOrderRebateMoney,
  });
  const cash = money('c', 'TOCASH', 10);
  const discount = money('d', 'TOORDER', 5);
  const goods = { cRebateNo: 'g', cUseWayCode: 'NUMBERPRODUCT' as const };
  // SKU 7 matches the order's line g, which keeps its key and cost; SKU 9 has no line yet and gets
  // a new one. SKU 8 isn't named, so line h has to go.
  const detail = [
    { iRebateReturnProductId: 1, iSKUId: 7, iQuantity: 4 },
    { iRebateReturnProductId: 1, iSKUId: 9, iQuantity: 1 },
  ] as OrderRebate['detail'];
  useRebates(order, [cash, discount, { ...goods, detail }]);
  // Both money rebates make 15, less 10 in cash leaves 5, and the cost of 3 on the kept goods line
  // brings fRebateMoney to 8.
  expect(order).toMatchObject({ oRebates: [cash, discount], fRebateCashMoney: 10, fRebateMoney: 8 });
  expect(order.oOrderDetails).toMatchObject([
    sale,
    { idKey: 'g', iQuantity: 4, iAuxUnitQuantity: 0 },
    { cOrderProductType: 'REBATE', iSKUId: 9, iQuantity: 1 },
  ]);
  expect(chosenRebates(order)).toMatchObject([cash, discount, { ...goods, detail }]);
  // Here goods count by line, so the one goods rebate appears twice, whereas chosenRebates gathers
  // its lines under their number.
  expect(rebatesInUse(order).map(({ cUseWayCode }) => cUseWayCode)).toEqual([
    'TOCASH',
    'TOORDER',
    'NUMBERPRODUCT',
    'NUMBERPRODUCT',
  ]);
});
