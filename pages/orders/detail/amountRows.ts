import { followsPrices } from '../../../records/coupon';
import { FloatCalc, type Numeric } from '../../../records/decimal';
import type { Order, OrderDetail, PromotionOffer } from '../../../records/order';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'amountRows');

/** What decides on the amounts that are shown of an order. */
export interface AmountConditions {
  /** Customers see "***" for what the goods cost and what was taken off. */
  isMasked: boolean;
  /** From this user all prices are hidden. */
  pricesHidden: boolean;
  hidesPromotions: boolean;
  hasRebates: boolean;
  hasFreight: boolean;
  hasPoints: boolean;
  /** A presale takes neither rebates nor points. */
  isPresale: boolean;
  /** The coupon in use, where there are coupons. */
  coupon: string;
}

export interface AmountRow {
  name: string;
  sign: '' | '-' | '+';
  amount: Numeric;
}

/** The promotions for the whole order that are in force, by name. */
export function wholeOrderOffers({ oOrderDetailGroups }: Order): { name: string; value: string }[] {
  const group = oOrderDetailGroups?.find(({ index }) => index === 0);
  const inForce = (offers: PromotionOffer[] = [], chosen?: number | null) =>
    offers.length === 0 ? undefined : chosen === 0 ? t('不使用') : offers.find(({ id }) => id === chosen)?.pName;
  return [
    {
      name: t('整单优惠(赠品类)活动:'),
      value: inForce(group?.lsGiveawayPromotions, group?.iEntityGiveawayPreId) ?? '',
    },
    { name: t('整单优惠(金额类)活动:'), value: inForce(group?.lsMoneyPromotions, group?.iEntityMoneyPreId) ?? '' },
  ].filter(({ value }) => value);
}

/** How an order's amount comes about. */
export function amountRows(order: Order, conditions: AmountConditions): AmountRow[] {
  const { isMasked, pricesHidden, hidesPromotions, hasRebates, hasFreight, hasPoints, isPresale, coupon } = conditions;
  const masked = (amount: Numeric = 0, isHidden = isMasked || pricesHidden) =>
    isHidden && Number(amount) !== 0 ? '***' : amount;
  const row = (isShown: unknown, name: string, sign: AmountRow['sign'], amount: Numeric = 0) =>
    isShown ? [{ name, sign, amount }] : [];
  const saved = order.fCouponsMoney;
  const hasPaid = !isPresale && Number(order.fRebateCashMoney ?? 0) !== 0;
  const paid = row(hasPaid, t('已付'), '-', masked(order.fRebateCashMoney, pricesHidden));
  return [
    ...(hidesPromotions
      ? []
      : [
          ...row(true, t('促销优惠'), '-', masked(order.fPromotionMoney)),
          ...row(!isPresale && hasRebates, t('返利'), '-', masked(order.fRebateMoney)),
          ...paid,
          ...row(true, t('商品金额'), '', masked(order.fTotalMoney)),
        ]),
    ...row(coupon, coupon, '-', order.orderCoupons?.some(followsPrices) ? masked(saved) : saved),
    ...row(hasFreight, t('运费'), '+', order.fReight),
    ...(hidesPromotions ? paid : []),
    ...row(!isPresale && hasPoints, t('积分抵扣'), '-', order.fPointsMoney),
    ...row(
      !hidesPromotions && Number(order.fParticularlyMoney ?? 0) !== 0,
      t('特殊优惠'),
      '-',
      masked(order.fParticularlyMoney),
    ),
  ];
}

/** "75.00%" of the list price. */
export function discountRate({
  fSalePrice = 0,
  fTransactionPrice = 0,
}: Pick<OrderDetail, 'fSalePrice' | 'fTransactionPrice'>): string {
  return Number(fSalePrice) === 0
    ? ''
    : `${FloatCalc.mult(FloatCalc.divide(fTransactionPrice, fSalePrice), 100).toFixed(2)}%`;
}
