import type { UsableCoupon } from '../../../records/coupon';
import { FloatCalc, sum } from '../../../records/decimal';
import type { Article } from '../../goods/articles';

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

export const isInScope = ({ classId }: HeldCoupon, { classIds }: Article): boolean =>
  !classId || classIds.includes(classId);

/** What a coupon takes off goods in its scope that cost this much; 0 when they don't suffice. */
export function couponSaving({ startAmount, percent, reduceAmount }: HeldCoupon, amounts: number[]): number {
  const amount = sum(amounts);
  if (amount < Number(startAmount)) return 0;
  const saving = percent ? FloatCalc.divide(FloatCalc.mult(amount, percent), 100) : Number(reduceAmount);
  return Math.min(amount, saving);
}
