/*
 * Keeps the customers' coupons and tells which of them an order can use and what they would save,
 * and also how many points it may spend. No use of a coupon is recorded: what is left is counted
 * from the orders in countingOrders, so a rejected order frees its coupons by itself. An order
 * that asks about itself is left out by its number, otherwise it would block its own coupons. The
 * list for the customer goes through toCoupon, the choice for an order through couponsOf and
 * savingOn.
 */
import { router } from '../../app/router';
import { type Coupon, couponState, couponType, type OrderCoupons } from '../../records/coupon';
import { FloatCalc } from '../../records/decimal';
import type { Order, OrderDetail } from '../../records/order';
import { unitPreciseCalc } from '../../records/unit';
import { select } from '../conditions';
import { daysAgo, now } from '../dates';
import { type Call, type Endpoint, get, post } from '../endpoints';
import { findArticle } from '../goods/allArticles';
import { classes } from '../goods/articles';
import { pointsOf } from '../payments/points';
import { customerOf } from '../people/customers';
import type { World } from '../world';
import { countingOrders } from './countingOrders';
import { couponSaving, type HeldCoupon, isInScope } from './pricing/couponSaving';

const { cash: CASH, discount: DISCOUNT, counted: COUNTED, exchange: EXCHANGE } = couponType;

function coupon(
  sn: string,
  title: string,
  type: number,
  startAmount: number,
  rest: Partial<HeldCoupon> & { classPath?: string },
): HeldCoupon {
  // classPath only serves to look up the class and is no field of a held coupon. The last part of
  // the path becomes the scope name: 酒水饮料/水与茶 gives 水与茶. A path that classes doesn't know throws
  // here.
  const { classPath, ...fields } = rest;
  // The fields of the caller come last and replace these defaults, such as uses: 3 or an expiry in
  // the past. A negative number of days lies ahead, so a coupon normally runs for 40 more days.
  return {
    agentId: 2001,
    sn,
    title,
    type,
    startAmount,
    reduceAmount: 0,
    scopeType: classPath ? 2 : 1,
    scopeName: classPath?.split('/').at(-1) ?? '全部商品',
    classId: classPath ? classes.get(classPath)!.id : undefined,
    effectDate: daysAgo(20, '00:00:00'),
    expDate: daysAgo(-40, '23:59:59'),
    uses: 1,
    ...fields,
  };
}

/**
 * Covers the different states: YHQ-0003 can be used three times, YHQ-0005 needs a large order, and
 * YHQ-0006 has already expired.
 */
export const seed = () => ({
  held: [
    coupon('YHQ-0001', '满500减30', CASH, 500, { reduceAmount: 30 }),
    coupon('YHQ-0002', '零食95折', DISCOUNT, 100, { percent: 5, classPath: '休闲食品' }),
    coupon('YHQ-0003', '免配送服务费', COUNTED, 200, { reduceAmount: 12, uses: 3 }),
    coupon('YHQ-0004', '乌龙茶兑换', EXCHANGE, 4.5, { reduceAmount: 4.5, classPath: '酒水饮料/水与茶' }),
    coupon('YHQ-0005', '满20000减800', CASH, 20000, { reduceAmount: 800 }),
    coupon('YHQ-0006', '中秋满减', CASH, 300, { reduceAmount: 20, expDate: daysAgo(5, '23:59:59') }),
  ],
});

/** How often a coupon can still be used, but for what this order uses. */
function usesLeft(world: World, { agentId, sn, uses }: HeldCoupon, orderNo?: string): number {
  const used = countingOrders(world, agentId, orderNo).flatMap(({ orderCoupons = [] }) => orderCoupons);
  // Each order that names the coupon costs one use: with uses 3 and two such orders, 1 is left.
  // Saved and rejected orders don't count.
  return uses - used.filter(({ couponPk }) => couponPk === sn).length;
}

/** The coupons that other orders than this one have left to the customer. */
export const couponsOf = (world: World, agentId: number, orderNo?: string): HeldCoupon[] =>
  world.coupons.held.filter(
    (coupon) => coupon.agentId === agentId && coupon.expDate > now() && usesLeft(world, coupon, orderNo) > 0,
  );

/** A coupon as the shop system outside describes it, which has names of its own. */
function toCoupon(world: World, coupon: HeldCoupon): Coupon {
  const { type, title, reduceAmount, percent, startAmount, scopeType, scopeName, sn, effectDate, expDate } = coupon;
  // No order number here, so every counting order of the customer reduces the figure.
  const remainTimes = usesLeft(world, coupon);
  const { unused, used, expired } = couponState;
  // A used-up coupon is shown as used even if it has expired as well. The discount is given in
  // tenths of the price still to be paid: percent 5 becomes (100 - 5) / 10 = 9.5. Without a
  // percentage it stays undefined.
  return {
    status: remainTimes <= 0 ? used : expDate > now() ? unused : expired,
    type,
    title,
    reduce_amount: reduceAmount,
    discount: percent && (100 - percent) / 10,
    remainTimes,
    start_amount: startAmount,
    scope_type: scopeType,
    scopeName,
    couponCoding: sn,
    effect_date: effectDate,
    exp_date: expDate,
  };
}

/** What a line costs before anything but promotions is taken off. */
const amountOf = ({ fSalePrice = 0, iQuantity, fPromotionMoney = 0 }: OrderDetail): number =>
  Number(FloatCalc.sub(FloatCalc.mult(fSalePrice, iQuantity), fPromotionMoney));

/** What a coupon would take off the order. */
function savingOn({ oOrderDetails }: Order, coupon: HeldCoupon): number {
  // Gifts and other lines that aren't sold don't help to reach the amount a coupon asks for. Each
  // line's article must exist, since its classes decide the scope.
  const goods = oOrderDetails.filter(
    (line) => line.cOrderProductType === 'SALE' && isInScope(coupon, findArticle(line.bizProductId)!),
  );
  return Number(unitPreciseCalc(couponSaving(coupon, goods.map(amountOf)), 2, 0));
}

export const endpoints: Endpoint[] = [
  post<{ pageIndex: number; pageSize: number; agentId?: number }>(router.HTTP_AGENT_COUPONSLIST, (call) => {
    // The customer comes from customerOf, not straight from the body, and the coupons are filtered
    // by that result.
    const { agentId } = customerOf(call, call.body.agentId);
    const own = call.world.coupons.held.filter((coupon) => coupon.agentId === agentId);
    return select(
      own.map((coupon) => toCoupon(call.world, coupon)),
      { pager: call.body },
    );
  }),

  post(router.HTTP_ORDER_GETORDEVALIDCOUPONS, (call: Call<{ order: Order }>): OrderCoupons => {
    const { order } = call.body;
    const { agentId } = customerOf(call, order.iAgentId);
    const left = couponsOf(call.world, agentId, order.cOrderNo);
    // Starts from all coupons of the customer, so that those which can't be used are listed too.
    // The includes works by identity, because couponsOf returns the held objects themselves;
    // copies would make every saving 0.
    const coupons = call.world.coupons.held
      .filter((coupon) => coupon.agentId === agentId)
      .map((coupon) => ({ coupon, saving: left.includes(coupon) ? savingOn(order, coupon) : 0 }));
    // Takes out the fields that only the server needs. A percentage coupon is held with
    // reduceAmount 0, so the saving on this order replaces it; where nothing is saved, the
    // coupon's own amount is shown.
    const toReply = ({ coupon: { agentId: _, classId, percent, uses, ...coupon }, saving }: (typeof coupons)[0]) => ({
      ...coupon,
      reduceAmount: saving || coupon.reduceAmount,
    });
    return {
      usable: coupons.filter(({ saving }) => saving > 0).map(toReply),
      disable: coupons.filter(({ saving }) => saving === 0).map(toReply),
    };
  }),

  get(router.HTTP_ORDER_GETUSEABLEPOINTS, (call, agentId) => ({
    maxPoints: pointsOf(call.world, customerOf(call, agentId).agentId, call.query.orderno),
  })),
];
