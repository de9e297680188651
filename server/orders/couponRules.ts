import { FloatCalc } from '../../records/decimal';
import type { UsableCoupon } from '../../records/order';
import type { Article } from '../goods/articles';
import { sumOf } from '../goods/discounts';

/** A coupon as its customer holds it. */
export interface HeldCoupon extends UsableCoupon {
  agentId: number;
  /** The only class of goods it holds for. */
  classId?: number;
  /** What it takes off, where that depends on the order. */
  percent?: number;
  /** How many orders it is good for. */
  uses: number;
}

interface Amount {
  article: Article;
  amount: number;
}

/** The goods that a coupon holds for. */
export const inScope =
  ({ classId }: HeldCoupon) =>
  ({ article }: Pick<Amount, 'article'>): boolean =>
    !classId || article.classIds.includes(classId);

/** What a coupon takes off the goods; 0 when they don't suffice. */
export function couponSaving(coupon: HeldCoupon, goods: Amount[]): number {
  const amount = sumOf(goods.filter(inScope(coupon)), (one) => one.amount);
  if (amount === 0 || amount < Number(coupon.startAmount)) return 0;
  const saving = coupon.percent
    ? FloatCalc.divide(FloatCalc.mult(amount, coupon.percent), 100)
    : Number(coupon.reduceAmount);
  return Math.min(amount, saving);
}
