import { router } from '../../app/router';
import { FloatCalc } from '../../records/decimal';
import type { Order, OrderCoupons, OrderDetail } from '../../records/order';
import { daysAgo, now } from '../dates';
import { type Call, type Endpoint, get, post } from '../endpoints';
import { classes } from '../goods/articles';
import { sumOf } from '../goods/discounts';
import { findArticle } from '../goods/offers';
import { customerOf } from '../people/customers';
import type { World } from '../world';
import { countingOrders } from './countingOrders';
import { couponSaving, type HeldCoupon } from './couponRules';

const CASH = 1;
const DISCOUNT = 2;
const COUNTED = 5;
const EXCHANGE = 6;

function coupon(
  sn: string,
  title: string,
  type: number,
  startAmount: number,
  rest: Partial<HeldCoupon> & { classPath?: string },
): HeldCoupon {
  const { classPath, ...fields } = rest;
  return {
    agentId: 2001,
    sn,
    title,
    type,
    startAmount,
    reduceAmount: 0,
    scopeType: classPath ? 2 : 1,
    scopeName: classPath?.split('/').at(-1) ?? '全部商品',
    classId: classPath && classes.get(classPath)!.id,
    effectDate: daysAgo(20, '00:00:00'),
    expDate: daysAgo(-40, '23:59:59'),
    uses: 1,
    ...fields,
  } as HeldCoupon;
}

export const seed = () => ({
  held: [
    coupon('YHQ-0001', '满500减30', CASH, 500, { reduceAmount: 30 }),
    coupon('YHQ-0002', '零食95折', DISCOUNT, 100, { percent: 5, classPath: '休闲食品' }),
    coupon('YHQ-0003', '免配送服务费', COUNTED, 200, { reduceAmount: 12, uses: 3 }),
    coupon('YHQ-0004', '乌龙茶兑换', EXCHANGE, 4.5, { reduceAmount: 4.5, classPath: '酒水饮料/水与茶' }),
    coupon('YHQ-0005', '满20000减800', CASH, 20000, { reduceAmount: 800 }),
    coupon('YHQ-0006', '中秋满减', CASH, 300, { reduceAmount: 20, expDate: daysAgo(5, '23:59:59') }),
  ],
  /** By customer. */
  points: { 2001: 36800, 2002: 1200 } as Record<number, number>,
});

/** The coupons that other orders than this one have left to the customer. */
export function couponsOf(world: World, agentId: number, orderNo?: string): HeldCoupon[] {
  const used = countingOrders(world, agentId, orderNo).flatMap(({ orderCoupons = [] }) => orderCoupons);
  return world.coupons.held.filter(
    ({ agentId: owner, sn, uses, expDate }) =>
      owner === agentId && expDate > now() && used.filter(({ couponPk }) => couponPk === sn).length < uses,
  );
}

export const pointsOf = (world: World, agentId: number, orderNo?: string): number =>
  (world.coupons.points[agentId] ?? 0) -
  sumOf(countingOrders(world, agentId, orderNo), ({ iPoints }) => Number(iPoints ?? 0));

/** What a line costs before coupons, points and rebates. */
const amountOf = ({ fSalePrice = 0, iQuantity, fPromotionMoney = 0, fParticularlyMoney = 0 }: OrderDetail): number =>
  Number(FloatCalc.sub(FloatCalc.mult(fSalePrice, iQuantity), FloatCalc.add(fPromotionMoney, fParticularlyMoney)));

export const endpoints: Endpoint[] = [
  post(router.HTTP_ORDER_GETORDEVALIDCOUPONS, (call: Call<{ order: Order }>): OrderCoupons => {
    const { iAgentId, cOrderNo, oOrderDetails } = call.body.order;
    const { agentId } = customerOf(call, iAgentId);
    const goods = oOrderDetails
      .filter(({ cOrderProductType }) => cOrderProductType === 'SALE')
      .map((line) => ({ article: findArticle(line.bizProductId)!, amount: amountOf(line) }));
    const left = couponsOf(call.world, agentId, cOrderNo);
    const shown = call.world.coupons.held
      .filter((one) => one.agentId === agentId)
      .map((one) => {
        const saving = left.includes(one) ? couponSaving(one, goods) : 0;
        const { agentId: _, classId, percent, uses, ...coupon } = one;
        return { saving, coupon: { ...coupon, reduceAmount: saving || coupon.reduceAmount } };
      });
    return {
      usable: shown.filter(({ saving }) => saving > 0).map(({ coupon }) => coupon),
      disable: shown.filter(({ saving }) => saving === 0).map(({ coupon }) => coupon),
    };
  }),

  get(router.HTTP_ORDER_GETUSEABLEPOINTS, (call, agentId) => ({
    maxPoints: pointsOf(call.world, customerOf(call, agentId).agentId, call.query.orderno),
  })),
];
