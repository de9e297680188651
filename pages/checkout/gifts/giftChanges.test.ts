/*
 * Checks the rules by which gifts are removed, added, exchanged, limited and written back, and how
 * the countdown splits its time. The builders make a small order with one promotion, one purchase,
 * one step and one group, and most tests change that group and look at what is left. The order
 * passes through copyForGifts first, as it does on the page, so tests must take their gifts from
 * the order and not from the builder's arguments.
 */
import { expect, test } from 'vitest';
import type { Order, OrderDetail, OrderGiveaway, OrderGiveawayGroup } from '../../../records/order';
import type { PickedProduct } from '../../../services/pickers/products/pickProducts';
import {
  addGifts,
  asShown,
  chosenGifts,
  copyForGifts,
  finishGifts,
  promotionOverLimit,
  removeGift,
  replaceSku,
} from './giftChanges';
import { timeUntil } from './timeUntil';

/**
 * One piece at a price of 5 unless told otherwise, which keeps the expected amounts easy to work
 * out.
 */
const gift = (iProductId: number, iSkuId: number, more: Partial<OrderGiveaway> = {}): OrderGiveaway => ({
  iProductId,
  iSkuId,
  bizProductId: iProductId,
  iQuantity: 1,
  fSalePrice: 5,
  ...more,
});
const line = (iProductId: number, iSKUId: number, more: Partial<OrderDetail> = {}) =>
  ({ iProductId, iSKUId, cOrderProductType: 'GIFT', ...more }) as OrderDetail;

/**
 * Ten pieces of product 1 are bought, and the step at 10 gives 2. The five order lines differ in
 * one respect each: the sale itself, a gift of the same SKU, one of another SKU, one that the user
 * added and one of another product.
 */
function orderWith(...lsGiveaways: OrderGiveaway[]): Order {
  const group = { iGiveawayType: 2, iGiveawayNum: 2, lsGiveaways };
  const step = { iOriginalStepId: 1, iQuantity: 10, lsGiveawayGroups: [group] };
  const purchase = { iProductId: 1, iSKUId: 11, iQuantity: 10, iTotalMoney: 50, iNotUsedPreNum: 10 };
  const promotion = {
    index: 1,
    cApportionType: 'GIVEAWAY',
    lsPreProGroups: [{ ...purchase, lsGiveawaySteps: [step] }],
  };
  const oOrderDetails = [
    line(1, 11, { cOrderProductType: 'SALE' }),
    line(1, 11),
    line(1, 12),
    line(1, 11, { bUserAddGiveaway: true }),
    line(2, 21),
  ];
  return copyForGifts({ oOrderDetails, oOrderDetailGroups: [promotion] } as Partial<Order> as Order);
}

const groupOf = ({ oOrderDetailGroups }: Order): OrderGiveawayGroup =>
  oOrderDetailGroups![0]!.lsPreProGroups![0]!.lsGiveawaySteps[0]!.lsGiveawayGroups[0]!;

// The number is how many of the five lines remain. Without specifications both gift lines of
// product 1 go, SKU 11 and SKU 12, which leaves 3; with them only SKU 11 goes, which leaves 4. The
// sale and the line the user added stay in each case.
test.each<[string, Partial<OrderGiveaway>, number]>([
  ['another product stays until the order is priced', {}, 5],
  ['the purchased product goes with its gift lines', { bOriginal: true }, 3],
  ['one with specifications only with those of its SKU', { bOriginal: true, hasSpecs: true }, 4],
])('a gift that is taken off: %s', (_, more, left) => {
  const order = orderWith(gift(1, 11, more), gift(2, 21));
  const group = groupOf(order);
  // The gift is found by identity, so an equal one that was built anew would not be removed.
  removeGift(order, order.oOrderDetailGroups![0]!, group.lsGiveaways[0]!);
  expect(group.lsGiveaways).toEqual([gift(2, 21)]);
  expect(order.oOrderDetails.length).toBe(left);
});

test('a share of the purchased product shows with two decimals, and can be confirmed as it was granted', () => {
  const order = orderWith(gift(1, 11, { bOriginal: true, iQuantity: 32.9967 }), gift(2, 21, { iQuantity: 0 }));
  const [promotion] = order.oOrderDetailGroups!;
  const [purchase] = promotion!.lsPreProGroups!;
  // The mark is needed for the limit to be checked at all; without it the expectation below would
  // hold for any quantity.
  Object.assign(promotion!, { bCalcWithDisCount: true, bUserSelected: true });
  Object.assign(purchase!, { iQuantity: 99, iNotUsedPreNum: 99 });
  Object.assign(purchase!.lsGiveawaySteps[0]!, { iQuantity: 3, bCapping: true });
  // 33.33 percent of 99 is 32.9967, the quantity the gift was given above. It shows as 33, yet
  // goes back unrounded, because asShown works on a copy.
  groupOf(order).iGiveawayPercent = 33.33;
  expect(groupOf(order).lsGiveaways.map((one) => Number(asShown(one).iQuantity))).toEqual([33, 0]);
  expect(promotionOverLimit(order)).toBeUndefined();
  expect(groupOf(finishGifts(order)).lsGiveaways[0]).toMatchObject({ iQuantity: 32.9967 });
});

test.each(['lsGiveawaySteps', 'lsGiveawayGroups', 'lsGiveaways'])('the server has null for empty %s', (list) => {
  // The reviver puts null in place of one list at a time, at each level of the nesting. A default
  // in a destructuring covers undefined only, so copyForGifts has to fill in null itself.
  const order = JSON.parse(JSON.stringify(orderWith(gift(2, 21)), (name, value) => (name === list ? null : value)));
  expect(copyForGifts(order).oOrderDetailGroups!.flatMap(chosenGifts)).toEqual([]);
});

test('gifts from the catalogue join those of their group, each SKU once', () => {
  const group = groupOf(orderWith(gift(2, 21)));
  const product = {
    iProductId: 2,
    bizProductId: 2,
    cName: '茶',
    lsProductSkus: [21, 22].map((id) => ({ id, iQuantity: 3 })),
  };
  // SKU 21 is listed already and keeps its 1 instead of taking the picked 3; only SKU 22 is added.
  addGifts(group, [product as PickedProduct]);
  expect(group.lsGiveaways).toMatchObject([
    { iSkuId: 21, iQuantity: 1 },
    { iSkuId: 22, iQuantity: 3, bUserSelected: true },
  ]);
});

test('another SKU keeps the quantity, and the price where that is hidden', () => {
  const chosen = gift(2, 21, { iQuantity: 4 });
  // '***' gives NaN as a number, so the old price of 5 stays, whereas the 6 further down replaces
  // it. A SKU without a specification must also clear the former text.
  replaceSku(chosen, { id: 22, fSalePrice: '***', cSpecDescription: '口味:蜜桃' });
  expect(chosen).toMatchObject({ iSkuId: 22, iQuantity: 4, fSalePrice: 5, oSku: { cSpecDescription: '口味:蜜桃' } });
  replaceSku(chosen, { id: 23, fSalePrice: 6 });
  expect(chosen).toMatchObject({ iSkuId: 23, fSalePrice: 6, oSku: { cSpecDescription: '' } });
});

test('the server gets numbers, and finds how much of each group is chosen', () => {
  // '1.50' becomes 1.5 and the empty text 0, so the group holds 1.5 pieces worth 7.5 at 5 each.
  const group = groupOf(finishGifts(orderWith(gift(2, 21, { iQuantity: '1.50' }), gift(3, 31, { iQuantity: '' }))));
  expect(group).toMatchObject({ iQuantity: 1.5, rawiQuantity: 1.5, iMoney: 7.5 });
  // Both gifts carry the index of their group, which is 0 here. It is written only where a group
  // has more than one gift.
  const place = { idkey: expect.any(String), combGroupIndex: 'combGroupIndex_0' };
  expect(group.lsGiveaways).toMatchObject([
    { iQuantity: 1.5, rawiQuantity: 1.5, ...place },
    { iQuantity: 0, rawiQuantity: 0, ...place },
  ]);
});

test('only what the user has chosen himself can be too much', () => {
  // Three are chosen where two are given, but the excess counts only once the promotion is marked.
  const order = orderWith(gift(2, 21, { iQuantity: 3 }));
  expect(promotionOverLimit(order)).toBeUndefined();
  const [promotion] = order.oOrderDetailGroups!;
  promotion!.bUserSelected = true;
  expect(promotionOverLimit(order)).toBe(promotion);
});

// The days may grow beyond two digits: 31, 31, 28 and 31 days to 1 April and 2 more make 123. An
// end that has passed, here by one second, gives zeros and no negative time.
test.each([
  ['2026-12-04 04:05:06', '03 04 05 06'],
  ['2027-04-03 00:00:00', '123 00 00 00'],
  ['2026-11-30 23:59:59', '00 00 00 00'],
])('until %s', (end, left) => {
  expect(timeUntil(new Date(end), new Date('2026-12-01 00:00:00').getTime()).join(' ')).toBe(left);
});
