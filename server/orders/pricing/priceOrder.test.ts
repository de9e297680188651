/*
 * Runs whole orders through priceOrder against seeded customers, goods, rebates and coupons, and
 * checks the resulting amounts. Small builders make lines, special discounts, rebates and coupons;
 * price turns them into a new order, and again feeds a priced order back in, as happens when a
 * user changes a draft. The expected numbers in the tables cover single rules, while expectToAddUp
 * checks that the parts of an order agree with its totals, whatever rules applied. The shared
 * terms stand for a user who may edit prices and add gifts, so limits on those permissions are not
 * exercised here.
 */
import { describe, expect, it } from 'vitest';
import { FloatCalc, sum } from '../../../records/decimal';
import { countGifts } from '../../../records/giftCount';
import type { Order, OrderDetail } from '../../../records/order';
import type { Article } from '../../goods/articles';
import { sample } from '../../goods/catalogueSeed';
import { packages } from '../../goods/packages';
import { seed as seedCompany } from '../../people/company';
import { seed as seedCoupons } from '../coupons';
import { newOrder } from '../orderHeader';
import { seed as seedRebates } from '../rebates';
import { priceOrder, type Terms } from './priceOrder';

const [grocer, , chain] = seedCompany().customers;

const terms: Terms = {
  customer: grocer!,
  mayEditPrices: true,
  mayAddGifts: true,
  rebates: seedRebates(),
  coupons: seedCoupons().held,
  points: 5000,
  // The amount arrives in yuan, already divided by the currency's rate, and the result is
  // multiplied by that rate again in priceOrder. Goods of supplier 12 therefore pay 15 yuan below
  // 500 and nothing from 500 on; other suppliers deliver free.
  freight: (bizId, amount) => (bizId === 12 && amount < 500 ? 15 : 0),
};

const line = (article: Article, iQuantity: number, rest: Partial<OrderDetail> = {}): Partial<OrderDetail> => ({
  iSKUId: article.lsProductSkus[0]!.id,
  bizProductId: article.bizProductId,
  iQuantity,
  ...rest,
});

/**
 * A positive amount lowers what the line costs and a negative one raises it: 656 becomes 600 with
 * 56, and 700 with -44.
 */
const special = (fApportionMoney: number): Partial<OrderDetail> => ({
  oOrderProductApportions: [
    { cApportionName: '特殊优惠', cApportionType: 'PARTICULARLY', cOrderProductType: 'SALE', fApportionMoney },
  ],
});

/**
 * A customer given in own reaches both the order header and the terms, so the two can't disagree.
 */
const price = (lines: Partial<OrderDetail>[], rest: Partial<Order> = {}, own: Partial<Terms> = {}): Order =>
  priceOrder({ ...newOrder(own.customer ?? grocer!, lines), ...rest }, { ...terms, ...own });

/**
 * Uses the shared terms without overrides, so it suits only orders of the grocer.
 */
const again = (order: Order, change: Partial<Order> = {}): Order => priceOrder({ ...order, ...change }, terms);

/** Every amount of an order in cents, and that they add up. */
function expectToAddUp(order: Order): void {
  const { oOrderDetails, oOrderDetailGroups = [], oOrderBizGroups, oRebates = [] } = order;
  const share = (of: OrderDetail, type: string) =>
    of.oOrderProductApportions?.find(({ cApportionType }) => cApportionType === type)?.fApportionMoney ?? 0;
  // What is paid for a line and the five kinds of reduction must together equal its price times
  // its quantity. Coupon and rebate have no field of their own here and are read from the
  // apportions, counting as 0 when absent.
  const partsOf = (one: OrderDetail) => [
    one.fSalePayMoney,
    one.fPromotionMoney,
    one.fParticularlyMoney,
    one.fPointsMoney,
    share(one, 'COUPON'),
    share(one, 'REBATE'),
  ];
  const inCents = (amount: number) => Number(amount.toFixed(2));
  expect(oOrderDetails.map((one) => sum(partsOf(one)))).toEqual(
    oOrderDetails.map(({ fSalePrice = 0, iQuantity }) => inCents(FloatCalc.mult(fSalePrice, iQuantity))),
  );
  // The sums alone would not reveal two parts with fractions of a cent that cancel out, so each
  // part is also compared with itself rounded to cents.
  const parts = oOrderDetails.flatMap(partsOf).map(Number);
  expect(parts).toEqual(parts.map(inCents));
  // A special discount may be negative, but the payment for a line may not.
  expect(oOrderDetails.filter(({ fSalePayMoney }) => Number(fSalePayMoney) < 0)).toEqual([]);
  const ofLines = (amount: (line: OrderDetail) => number | string | undefined) => sum(oOrderDetails.map(amount));
  // These rebates are taken from the order as a whole and appear on no line. They are therefore
  // added to the rebate total and subtracted from the sum of the lines below.
  const onWholeOrder = sum(
    oRebates.filter(({ cUseWayCode }) => cUseWayCode === 'TOORDER').map((rebate) => rebate.fOrderRebateMoney),
  );
  expect(order).toMatchObject({
    fPromotionMoney: ofLines(({ fPromotionMoney }) => fPromotionMoney),
    fParticularlyMoney: ofLines(({ fParticularlyMoney }) => fParticularlyMoney),
    fPointsMoney: ofLines(({ fPointsMoney }) => fPointsMoney),
    fCouponsMoney: ofLines((one) => share(one, 'COUPON')),
    fRebateMoney: FloatCalc.add(
      ofLines((one) => share(one, 'REBATE')),
      onWholeOrder,
    ),
    fReight: sum(oOrderBizGroups.map(({ freight }) => freight)),
  });
  const off = [
    order.fPromotionMoney,
    order.fParticularlyMoney,
    order.fPointsMoney,
    order.fCouponsMoney,
    order.fRebateMoney,
  ];
  // The payment is reached in two ways: here from the order's total plus freight less the
  // reductions, and next from what is left on the lines.
  expect(order.fPayMoney).toBe(Number(FloatCalc.sub(sum([order.fTotalMoney, order.fReight]), sum(off))));
  expect(order.fPayMoney).toBe(
    FloatCalc.add(
      Number(
        FloatCalc.sub(
          ofLines(({ fSalePayMoney }) => fSalePayMoney),
          onWholeOrder,
        ),
      ),
      order.fReight!,
    ),
  );
  // Lines refer to their group by iGroupIndex, so a group's index has to equal its position,
  // counted from 0 without gaps.
  expect(oOrderDetailGroups.map(({ index }) => index)).toEqual([...oOrderDetailGroups.keys()]);
  expect(oOrderDetailGroups.filter((group) => countGifts(group).isOverLimit)).toEqual([]);
}

const inPackage = { iComPreGroupId: packages.party.id };
/**
 * Twice the quantity of each part makes two whole packages. Dropping the first part, as one case
 * does, leaves none whole, and the rest sells as ordinary lines.
 */
const party = packages.party.parts.map(([article, quantity]) => line(article, quantity * 2, inPackage));
/**
 * Only the number and the amount count when pricing: allowedRebates copies the other fields from
 * the rebate the customer holds. That is how 8003 ends up as cash although TOORDER is sent.
 */
const rebate = (cRebateNo: string, fOrderRebateMoney: number) => ({
  cRebateNo: `FL-2001-${cRebateNo}`,
  cUseWayCode: 'TOORDER' as const,
  fOrderRebateMoney,
});
/**
 * The couponPk is matched against the sn of a held coupon, whose type and title then replace the
 * ones given here.
 */
const coupon = (couponPk: string) => ({ orderCoupons: [{ couponPk, type: 1, title: '' }] });

describe('an order costs', () => {
  // Each name continues "an order costs". Only the listed fields are compared. Several cases show
  // a cap: of 9000 points asked for, the 5000 held are used, worth 50; rebates on 656 stop at
  // half, 328; and 65.6 lies below the minimum of 300, so no rebate stays.
  it.each<[string, Partial<OrderDetail>[], Partial<Order>, object]>([
    ['the price of the tier', [line(sample.tiers, 10)], {}, { fTotalMoney: 1225.5 }],
    ['less under a discount', [line(sample.discounted, 24)], {}, { fTotalMoney: 211.2, fPayMoney: 190.08 }],
    ['less by a cut for each piece', [line(sample.reduced, 10)], {}, { fPayMoney: 249 }],
    ['less by one for its whole class', [line(sample.tiers, 10)], {}, { fPromotionMoney: 30 }],
    ['a fixed price', [line(sample.fixedPrice, 6)], {}, { fPayMoney: 172.8 }],
    ['the price of its packages', party, {}, { fPromotionMoney: 80, fPayMoney: 320 }],
    ['the usual when a package is torn', party.slice(1), {}, { fPayMoney: 236.8 }],
    ['less with a promotion for all of it', [line(sample.bottlesOnly, 36)], {}, { fPromotionMoney: 200 }],
    [
      'no less when that is turned down',
      [line(sample.bottlesOnly, 36)],
      { oOrderDetailGroups: [{ index: 0, iEntityMoneyPreId: 0 }] },
      { fPromotionMoney: 0, fPayMoney: 4248 },
    ],
    ['less with a coupon', [line(sample.plain, 20)], coupon('YHQ-0001'), { fCouponsMoney: 30, fPayMoney: 626 }],
    ['no less when it asks for more', [line(sample.plain, 10)], coupon('YHQ-0001'), { orderCoupons: [] }],
    ['less for points, as many as there are', [line(sample.plain, 20)], { iPoints: 9000 }, { fPointsMoney: 50 }],
    ['nothing more for points', [line(sample.oneSpec, 2)], { iPoints: 5000 }, { iPoints: 900, fPayMoney: 0 }],
    [
      'less by rebates; those in cash count as paid',
      [line(sample.plain, 20)],
      { oRebates: [rebate('8001', 50), rebate('8002', 30), rebate('8003', 20)] },
      { fRebateMoney: 80, fRebateCashMoney: 20, fPayMoney: 576 },
    ],
    [
      'half at least, whatever rebates there are',
      [line(sample.plain, 20)],
      { oRebates: [rebate('8001', 680), rebate('8002', 200), rebate('8005', 1288)] },
      { fRebateMoney: 328, fPayMoney: 328 },
    ],
    [
      'all when it is too small for rebates',
      [line(sample.plain, 2)],
      { oRebates: [rebate('8002', 30)] },
      { isCanUsedRebate: false, oRebates: [], fPayMoney: 65.6 },
    ],
    ['what a manager says', [line(sample.plain, 20, special(56))], {}, { fParticularlyMoney: 56, fPayMoney: 600 }],
    ['more if he says so', [line(sample.plain, 20, special(-44))], {}, { fPayMoney: 700 }],
    ['nothing when it is empty', [], {}, { fTotalMoney: 0, fPayMoney: 0 }],
  ])('%s', (_, lines, rest, expected) => {
    const order = price(lines, rest);
    expect(order).toMatchObject(expected);
    expectToAddUp(order);
    // Pricing a priced order again must change nothing outside its lines, otherwise totals would
    // drift with each save. The lines are blanked on both sides and so not compared.
    expect({ ...again(order), oOrderDetails: [] }).toEqual({ ...order, oOrderDetails: [] });
  });

  it('in the money of its supplier', () => {
    const [, , abroad] = chain!.relations;
    const rupiah = line(sample.sharedElsewhere, 7, { saleOrgId: abroad!.saleOrgId });
    const order = price([rupiah], { iPoints: 33 }, { customer: chain });
    // The figures imply a rate of 2200: 33 points are 0.33 yuan, or 726, and the 15 yuan of
    // freight are 33,000. The goods come to about 406 yuan, under the 500 that would make delivery
    // free.
    expect(order).toMatchObject({ fPayMoney: 894_740 + 33_000 - 726, fReight: 33_000 });
    expect(() => price([rupiah, line(sample.plain, 1)], {}, { customer: chain })).toThrow('不同币种');
  });

  it('what was typed, to the cent, also with a coupon and points', () => {
    const order = price([line(sample.plain, 20), line(sample.discounted, 24)], { ...coupon('YHQ-0001'), iPoints: 777 });
    const [first] = order.oOrderDetails;
    const typed = 600.07;
    // Typing a price means giving the difference as a special discount. This hits 600.07 exactly
    // because priceOrder takes off coupon and points before the special discount, so their shares
    // stay as they were and the second line keeps its payment.
    const less = special(Number(FloatCalc.sub(first!.fSalePayMoney!, typed)));
    const next = again(order, { oOrderDetails: [{ ...first!, ...less }, ...order.oOrderDetails.slice(1)] });
    expect(next.oOrderDetails).toMatchObject([
      { fSalePayMoney: typed },
      { fSalePayMoney: order.oOrderDetails[1]!.fSalePayMoney },
      { cOrderProductType: 'GIFT', fSalePayMoney: 0 },
    ]);
    expectToAddUp(next);
  });

  it('whatever is combined: the amounts add up', () => {
    let state = 1;
    // A fixed starting state makes each run draw the same numbers, so a failure can be repeated.
    // The result lies between 0 and most, both included. Adding or moving a call changes all later
    // draws.
    const roll = (most: number) => {
      state = (state * 48271) % 2147483647;
      return state % (most + 1);
    };
    // Goods of one supplier only, since priceOrder allows no rebates on an order of several.
    const goods = Object.values(sample).filter(({ bizId, iStatus }) => bizId === 11 && iStatus === 1);
    for (let round = 0; round < 30; round += 1) {
      const lines = goods
        .filter(() => roll(4) === 0)
        .map((article) => line(article, 1 + roll(120), special(roll(30) / 4)));
      // The draws deliberately overshoot: up to 6000 points against 5000 held, and rebates of up
      // to 600 each.
      const order = price([...lines, ...(roll(2) ? party : [])], {
        ...coupon(`YHQ-000${1 + roll(5)}`),
        iPoints: roll(6000),
        oRebates: ['8001', '8002', '8003', '8010'].map((number) => rebate(number, roll(60_000) / 100)),
      });
      expectToAddUp(order);
      // With bClearGiveaway the earlier groups are not passed to giftPromotions, so gifts are
      // worked out without the previous choice.
      expectToAddUp(again(order, { bClearGiveaway: true }));
    }
  });
});

const { withGift, fixedPrice, plain, discounted, threeSpecs } = sample;

// The first two cases mark the edge: 47 of withGift earn nothing even beside fixedPrice, and 48
// earn nothing without it.
it.each<[string, Partial<OrderDetail>[], [Article, number][]]>([
  ['too little', [line(withGift, 47), line(fixedPrice, 1)], []],
  ['a product without the one it asks for', [line(withGift, 48)], []],
  [
    'products, each as often as they were bought, and a set',
    [line(withGift, 100), line(fixedPrice, 2)],
    [
      [plain, 2],
      [withGift, 4],
      [plain, 1],
    ],
  ],
  ['a class', [line(plain, 45)], [[discounted, 1]]],
  ['an amount, for which any product may be chosen', [line(threeSpecs, 18)], [[plain, 4]]],
])('gifts for %s', (_, lines, gifts) => {
  const given = price(lines).oOrderDetails.filter(({ cOrderProductType }) => cOrderProductType === 'GIFT');
  // The order of the gifts counts, and equal products are not summed: plain is expected once with
  // 2 and once with 1.
  expect(given.map(({ iProductId, iQuantity }) => [iProductId, iQuantity])).toEqual(
    gifts.map(([{ id }, quantity]) => [id, quantity]),
  );
});
