/*
 * Builds the text that names an order's coupon, title first and kind after it.
 */
import { couponType } from '../../records/coupon';
import type { Order } from '../../records/order';
import { texts } from '../ui';

const t = texts('services', 'couponName');

/** "满减券(代金券)": the coupon in use on an order, with its kind. */
export function couponName({ orderCoupons }: Pick<Order, 'orderCoupons'>): string {
  const { cash, discount, counted, exchange } = couponType;
  const kinds: Record<number, string> = {
    [cash]: t('(代金券)'),
    [discount]: t('(折扣券)'),
    [counted]: t('(计次卡)'),
    [exchange]: t('(兑换)'),
  };
  // Coupons of a type without a text above are skipped; of several that remain, the last one
  // counts.
  const coupon = orderCoupons?.filter(({ type }) => kinds[type]).at(-1);
  return coupon ? `${coupon.title}${kinds[coupon.type]}` : '';
}
