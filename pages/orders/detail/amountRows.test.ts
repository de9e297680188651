/*
 * Checks the rows that make up an order's amount, the names of its whole-order promotions and a
 * line's discount rate. One order goes through amountRows under the usual conditions, of which a
 * case replaces a few. The rows are joined into one string, so their sequence and signs count as
 * much as the amounts.
 */
import { expect, test } from 'vitest';
import type { Order } from '../../../records/order';
import { type AmountConditions, amountRows, discountRate, wholeOrderOffers } from './amountRows';

const order = {
  fPromotionMoney: 10,
  fRebateMoney: 0,
  fRebateCashMoney: 5,
  fTotalMoney: 100,
  fCouponsMoney: 3,
  fReight: 15,
  fPointsMoney: 1,
  fParticularlyMoney: 7,
  orderCoupons: [{ couponPk: '1', type: 2, title: '95折' }],
} as Order;

const usual: AmountConditions = {
  isMasked: false,
  pricesHidden: false,
  hidesPromotions: false,
  hasRebates: true,
  hasFreight: true,
  hasPoints: true,
  isPresale: false,
  coupon: '95折(折扣券)',
};

// Zero is never masked, so 返利-0 stays readable, and freight has no mask. What was paid is hidden
// with the prices but not by isMasked: 已付-5 against 已付-***.
test.each<[string, Partial<AmountConditions>, string]>([
  ['an order', {}, '促销优惠-10 返利-0 已付-5 商品金额100 95折(折扣券)-3 运费+15 积分抵扣-1 特殊优惠-7'],
  ['one that hides promotions', { hidesPromotions: true }, '95折(折扣券)-3 运费+15 已付-5 积分抵扣-1'],
  ['a presale', { isPresale: true, coupon: '' }, '促销优惠-10 商品金额100 运费+15 特殊优惠-7'],
  [
    'one whose amounts customers may not see',
    { isMasked: true, hasPoints: false, coupon: '' },
    '促销优惠-*** 返利-0 已付-5 商品金额*** 运费+15 特殊优惠-***',
  ],
  [
    'one for a user who may not see prices',
    { pricesHidden: true, hasPoints: false },
    '促销优惠-*** 返利-0 已付-*** 商品金额*** 95折(折扣券)-*** 运费+15 特殊优惠-***',
  ],
])('the amounts of %s', (_case, rest, rows) => {
  const shown = amountRows(order, { ...usual, ...rest }).map(({ name, sign, amount }) => `${name}${sign}${amount}`);
  expect(shown.join(' ')).toBe(rows);
});

test('promotions for the whole order are named where there is a choice', () => {
  const group = {
    index: 0,
    lsGiveawayPromotions: [{ id: 4, pName: '满千赠酒' }],
    iEntityGiveawayPreId: 0,
    lsMoneyPromotions: [{ id: 5, pName: '满额九折' }],
    iEntityMoneyPreId: 5,
  };
  const offers = (rest = {}) => wholeOrderOffers({ oOrderDetailGroups: [{ ...group, ...rest }] } as Order);
  // The chosen giveaway is 0, which means none of those on offer; 5 is looked up among the money
  // promotions. An empty list leaves no choice, so its row drops out.
  expect(offers().map(({ value }) => value)).toEqual(['不使用', '满额九折']);
  expect(offers({ lsGiveawayPromotions: [] }).map(({ value }) => value)).toEqual(['满额九折']);
});

test('a discount is a part of the list price', () => {
  expect(discountRate({ fSalePrice: 200, fTransactionPrice: 150 })).toBe('75.00%');
  // Without a list price there is nothing to divide by, and the rate stays empty.
  expect(discountRate({ fSalePrice: 0, fTransactionPrice: 150 })).toBe('');
});
