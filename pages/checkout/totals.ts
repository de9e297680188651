import { option } from '../../app/options';
import { settings } from '../../app/settings';
import { followsPrices } from '../../records/coupon';
import type { Order } from '../../records/order';
import { couponName } from '../../services/documents/couponName';
import { countPieces } from '../../services/documents/orderGoods';
import { totalRow } from '../../services/documents/orderParts';
import { masked } from '../../services/goods/productView';
import { html, type TemplateResult, texts, when } from '../../services/ui';
import { amountOf } from './amounts';
import { hasFreight } from './conditions';

const t = texts('pages', 'totals');

/** How many kinds of goods an order has, how many pieces of them, and how many in auxiliary units. */
export const countGoods = (order: Order) => ({ kinds: order.oOrderDetails.length, ...countPieces(order) });

/** How an order's amount comes about. `defined` are the tenant's own fields among the totals. */
export function totals(order: Order, defined: TemplateResult | undefined): TemplateResult {
  const isSale = !order.presaleId;
  const promotionsShown = !option('HIDEPORDERROMOTION');
  const coupon = couponName(order);
  const saved = amountOf(order, 'fCouponsMoney');
  const special = amountOf(order, 'fParticularlyMoney');
  // A cash rebate is a rebate: where those are hidden, so is it.
  const paid = masked(order.fRebateCashMoney ?? 0);
  const rebate = masked(order.fRebateMoney ?? 0);
  return html`
    <dl class="card order-totals">
      ${when(promotionsShown, () => [
        when(Number(special) !== 0, () => totalRow(t('特殊优惠'), '-', special)),
        totalRow(t('优惠'), '-', masked(order.fPromotionMoney ?? 0)),
        when(isSale && settings.runtime.env !== 'q9x', () => totalRow(t('返利'), '-', rebate)),
      ])}
      ${when(isSale && coupon, () => totalRow(coupon, '-', order.orderCoupons?.some(followsPrices) ? masked(saved) : saved))}
      ${when(isSale && Number(order.fRebateCashMoney), () => totalRow(t('已付'), '-', paid))}
      ${when(isSale && option('AGENTSYNCWMB'), () => totalRow(t('积分抵扣'), '-', amountOf(order, 'fPointsMoney')))}
      ${when(promotionsShown, () => totalRow(t('商品金额'), '', amountOf(order, 'fTotalMoney')))}
      ${when(hasFreight(order), () => totalRow(t('运费'), '+', amountOf(order, 'fReight')))}
      ${defined}
    </dl>`;
}
