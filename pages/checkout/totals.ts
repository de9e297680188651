import { option } from '../../app/options';
import { pricesHidden } from '../../app/session';
import { settings } from '../../app/settings';
import type { Numeric } from '../../records/decimal';
import type { Order } from '../../records/order';
import { addByMaxPrecise } from '../../records/unit';
import { currencySign, money } from '../../services/goods/productView';
import { html, type TemplateResult, texts, when } from '../../services/ui';
import { amountOf } from './amounts';
import { hasFreight } from './conditions';
import { couponName } from './LowerPanel';

const t = texts('pages', 'totals');

const row = (name: string, sign: '' | '-' | '+', amount: Numeric): TemplateResult => html`
  <div class="checkout-total">
    <dt>${name}</dt>
    <dd>${sign} ${when(!Number.isNaN(Number(amount)), currencySign)}${money(amount)}</dd>
  </div>`;

/** How many kinds of goods an order has, how many pieces of them, and how many in auxiliary units. */
export const countGoods = ({ oOrderDetails }: Order) => ({
  kinds: oOrderDetails.length,
  pieces: oOrderDetails.reduce((sum, { iQuantity }) => addByMaxPrecise(sum, iQuantity), 0),
  inAuxUnits: oOrderDetails.reduce((sum, { iAuxUnitQuantity }) => addByMaxPrecise(sum, iAuxUnitQuantity || 0), 0),
});

/** How an order's amount comes about. `defined` are the tenant's own fields among the totals. */
export function totals(order: Order, defined: TemplateResult | undefined): TemplateResult {
  const isSale = !order.presaleId;
  const promotionsShown = !option('HIDEPORDERROMOTION');
  const coupon = couponName(order);
  const special = amountOf(order, 'fParticularlyMoney');
  // A cash rebate is a rebate: where those are hidden, so is it.
  const paid = pricesHidden() ? '***' : (order.fRebateCashMoney ?? 0);
  const rebate = pricesHidden() ? '***' : (order.fRebateMoney ?? 0);
  return html`
    <dl class="card checkout-totals">
      ${when(promotionsShown, () => [
        when(Number(special) !== 0, () => row(t('特殊优惠'), '-', special)),
        row(t('优惠'), '-', pricesHidden() ? '***' : (order.fPromotionMoney ?? 0)),
        when(isSale && settings.runtime.env !== 'q9x', () => row(t('返利'), '-', rebate)),
      ])}
      ${when(isSale && coupon, () => row(coupon, '-', order.fCouponsMoney ?? 0))}
      ${when(isSale && Number(order.fRebateCashMoney), () => row(t('已付'), '-', paid))}
      ${when(isSale && option('AGENTSYNCWMB'), () => row(t('积分抵扣'), '-', order.fPointsMoney ?? 0))}
      ${when(promotionsShown, () => row(t('商品金额'), '', amountOf(order, 'fTotalMoney')))}
      ${when(hasFreight(order), () => row(t('运费'), '+', order.fReight ?? 0))}
      ${defined}
    </dl>`;
}
