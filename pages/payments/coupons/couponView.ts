import { type Coupon, couponState, couponType } from '../../../records/coupon';
import type { Numeric } from '../../../records/decimal';
import { percentOff } from '../../../records/promotion';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'couponView');

/** What a coupon is worth: an amount of money, or in words. */
export type Worth = { money: Numeric } | { words: string };

const { cash, discount, counted, exchange } = couponType;

export function worthOf(coupon: Coupon): Worth | undefined {
  switch (coupon.type) {
    case cash:
      return { money: coupon.reduce_amount || 0 };
    case discount:
      return { words: coupon.discount ? t('{0}折', coupon.discount, percentOff(coupon.discount)) : '0' };
    case counted:
      return { words: t('{0}次', coupon.remainTimes || 0) };
    case exchange:
      return { words: t('兑换券') };
  }
}

/** An order has to come to an amount before it can use the coupon. */
export const hasStart = ({ type }: Coupon): boolean => type !== counted;

/** It may hold for some goods only. */
export const hasScope = ({ type }: Coupon): boolean => type === cash || type === discount;

/** The tabs of the list, each with its coupons and their places in the whole. */
export function inTabs(coupons: Coupon[]) {
  const placed = coupons.map((coupon, place) => ({ coupon, place }));
  const withState = (state: number) => placed.filter(({ coupon }) => coupon.status === state);
  const { unused, expired, used } = couponState;
  return [
    { state: unused, name: t('未使用'), coupons: withState(unused) },
    { state: expired, name: t('已过期'), coupons: withState(expired) },
    { state: used, name: t('已使用'), coupons: withState(used) },
  ];
}
