/*
 * Checks how much of a purchase the chosen gifts use up, and when that is too much. The builders
 * nest: `group` goes into `step`, `step` into `bought`, and the resulting purchases into
 * `countGifts`. The first table covers promotions that count pieces, money or a percentage; the
 * second covers sets of products, which are limited product by product.
 */
import { describe, expect, it, test } from 'vitest';
import { countGifts } from './giftCount';
import type { GiveawayStep, OrderDetailGroup, PreProGroup } from './order';

/** A group of gifts at 50 each, of which so many are chosen; `granted` of them are free each time. */
const group = (chosen: number, granted = 2, more = {}) => ({
  iGiveawayType: 1,
  iGiveawayNum: granted,
  iGiveawayMoney: 100,
  lsGiveaways: [{ iProductId: 1, iSkuId: 1, bizProductId: 1, iQuantity: chosen, fSalePrice: 50 }],
  ...more,
});
/**
 * With `bCapping` the step repeats: 4 gifts at 2 each time take 2 × 10 = 20. Without it the step
 * takes its `iQuantity` once, and choosing more than one grant is over the limit.
 */
const step = (iQuantity: number, groups: ReturnType<typeof group>[], bCapping = false): GiveawayStep => ({
  iOriginalStepId: iQuantity,
  iQuantity,
  bCapping,
  lsGiveawayGroups: groups,
});
/**
 * Pieces cost 20 each, so 30 of them are worth 600. All are still free unless `more`, spread last,
 * lowers `iNotUsedPreNum`.
 */
const bought = (iQuantity: number, steps: GiveawayStep[], more: Partial<PreProGroup> = {}): PreProGroup => ({
  iQuantity,
  iTotalMoney: iQuantity * 20,
  iNotUsedPreNum: iQuantity,
  lsGiveawaySteps: steps,
  ...more,
});

/**
 * Measures the purchase by `iTotalMoney`: 10 pieces are 200, which reaches a step of 100 twice.
 */
const inMoney = { bCalcWithNum: false };
/**
 * Weighs gifts by worth against `iGiveawayMoney`: 2 at 50 fill the 100 although `iGiveawayNum` is
 * 1, and 3 exceed it although that is 9.
 */
const byMoney = { iGiveawayRule: 1 };
/**
 * Matters only for repeated steps. Without a percentage the times aren't rounded up: 3 gifts at 2
 * each are 1.5 × 10 = 15, not 20.
 */
const byShare = { bCalcWithDisCount: true };
/**
 * Chosen gifts are divided by the share: 3 pieces take 30, and one gift worth 50 takes 500.
 */
const tenPercent = { iGiveawayPercent: 10 };

// Steps add up, so 10 and 20 need 30 and fail with 29 bought, while groups within one step count
// by their largest share.
describe('gifts take of a purchase', () => {
  it.each<[string, PreProGroup[], number, boolean, Partial<OrderDetailGroup>?]>([
    ['nothing while none is chosen', [bought(5, [step(10, [group(0)])])], 0, false],
    ['a step, once', [bought(30, [step(10, [group(2)])])], 10, false],
    ['a step, not for more than it grants', [bought(30, [step(10, [group(3)])])], 10, true],
    ['a repeated step, for each time it is needed', [bought(25, [step(10, [group(4)], true)])], 20, false],
    ['more than there is', [bought(25, [step(10, [group(5)], true)])], 30, true],
    ['what another promotion has taken', [bought(30, [step(10, [group(2)])], { iNotUsedPreNum: 9 })], 10, true],
    ['the largest share of one step', [bought(30, [step(10, [group(1), group(0)])])], 10, false],
    ['the shares of all steps', [bought(30, [step(10, [group(1)]), step(20, [group(1)])])], 30, false],
    ['steps that are not reached together', [bought(29, [step(10, [group(1)]), step(20, [group(1)])])], 30, true],
    ['a group that grants nothing', [bought(30, [step(10, [group(1, 0)])])], 10, true],
    ['an amount', [bought(10, [step(100, [group(4)], true)])], 200, false, inMoney],
    ['a step, by what the gifts are worth', [bought(30, [step(10, [group(2, 1)])])], 10, false, byMoney],
    ['a step, by too much worth', [bought(30, [step(10, [group(3, 9)])])], 10, true, byMoney],
    ['a share', [bought(30, [step(10, [group(3, 2, tenPercent)], true)])], 30, false, byShare],
    [
      'a share in money',
      [bought(30, [step(100, [group(1, 2, tenPercent)], true)])],
      500,
      false,
      { ...inMoney, ...byShare },
    ],
    [
      'a share of what other promotions have left',
      [bought(44, [step(10, [group(1, 2, { iGiveawayPercent: 25 })], true)], { iNotUsedPreNum: 4 })],
      4,
      false,
      byShare,
    ],
    [
      'a share of all that was weighed',
      [bought(12.5, [step(10, [group(1.25, 2, tenPercent)], true)])],
      12.5,
      false,
      byShare,
    ],
    ['more than such a share', [bought(12.5, [step(10, [group(1.26, 2, tenPercent)], true)])], 13, true, byShare],
    ['a share without a percentage', [bought(30, [step(10, [group(3)], true)])], 15, false, byShare],
    ['all of it by thirds', [bought(14, [step(6, [group(7, 3)], true)])], 14, false, byShare],
    [
      'too much of one product, whatever stands after it',
      [bought(30, [step(10, [group(3)])]), bought(30, [step(10, [group(1)])])],
      20,
      true,
    ],
  ])('%s', (_, lsPreProGroups, taken, isOverLimit, more) => {
    expect(countGifts({ index: 1, iGiveawayRule: 2, lsPreProGroups, ...more })).toMatchObject({ taken, isOverLimit });
  });
});

/** Sets of 2 and 1, of which 7 and 2 are ordered. */
const sets = (chosen: number, bCapping: boolean, names = ['茶', '杯']) =>
  bought(0, [step(1, [group(chosen, 1)], bCapping)], {
    lsGroupProes: [
      { oProduct: { cName: names[0]! }, iOrderQuantity: 7, consumerSpending: 2, iQuantity: 7 },
      { oProduct: { cName: names[1]! }, iOrderQuantity: 2, consumerSpending: 1, iQuantity: 2 },
    ],
  });

// One set takes 2 + 1 = 3 pieces. Two sets need 4 of 7 and 2 of 2; a third would need 3 of the 2.
// A purchase without a chosen gift still adds its first set to `taken`, but claims no product.
test.each<[string, PreProGroup[], number, boolean]>([
  ['one from the start', [sets(0, true)], 3, false],
  ['as many as there are', [sets(2, true)], 6, false],
  ['one too many', [sets(3, true)], 9, true],
  ['one that does not repeat, for too much', [sets(2, false)], 3, true],
  ['others, with products of their own', [sets(2, true), sets(2, true, ['酒', '盒'])], 12, false],
  ['others, with the same products', [sets(2, true), sets(1, true)], 9, true],
  ['of two SKUs of one name', [sets(2, true, ['茶', '茶'])], 6, false],
  ['others, with the same products but no gift', [sets(2, true), sets(0, true)], 9, false],
])('gifts take sets: %s', (_, lsPreProGroups, taken, isOverLimit) => {
  const promotion = { index: 1, cPromotionType: 'COMBINATIONPRODUCT', lsPreProGroups };
  // `purchased` is 7 + 2 from the first purchase alone, so 12 taken can be within the limit when
  // the products differ.
  expect(countGifts(promotion)).toEqual({ purchased: 9, taken, isOverLimit });
});
