import type { Numeric } from './decimal';

export const couponState = { unused: 0, used: 1, expired: 2 } as const;
export const couponType = { cash: 1, discount: 2, counted: 5, exchange: 6 } as const;

/** Whether what it takes off follows from what the goods cost, and so tells that. Only cash is the same for any order. */
export const followsPrices = ({ type }: { type: number }): boolean => type !== couponType.cash;

/** A coupon as its customer holds it. */
export interface Coupon {
  status: number;
  /** One of `couponType`. */
  type: number;
  title?: string;
  /** The title of those that aren't money, where `title` is missing. */
  coupon_name?: string;
  /** The issuer's logo. */
  cEPLogoUrl?: string;
  reduce_amount?: Numeric;
  /** "9.5": what is left of a price, in tenths. */
  discount?: Numeric;
  remainTimes?: number;
  /** What an order must come to. */
  start_amount?: Numeric;
  /** 1: for all goods. */
  scope_type?: number;
  scopeName?: string;
  couponCoding?: string;
  /** The card's number, where `couponCoding` is missing. */
  sn?: string;
  effect_date?: string;
  exp_date?: string;
}

/** A coupon as an order can use it. */
export interface UsableCoupon {
  /** Its serial. */
  sn: string;
  title: string;
  type: number;
  reduceAmount: Numeric;
  /** The order's amount from which on it holds. */
  startAmount: Numeric;
  /** 1: for goods of every class. */
  scopeType: number;
  scopeName: string;
  effectDate: string;
  expDate: string;
}

export interface OrderCoupons {
  usable: UsableCoupon[];
  disable: UsableCoupon[];
}

/** The coupon in use on an order: its serial is `couponPk`. */
export interface OrderCoupon extends Partial<UsableCoupon> {
  couponPk: string;
  type: number;
  title: string;
}
