import { qzFormatDate } from '../../records/date';
import type { Numeric } from '../../records/decimal';
import { money, price } from '../goods/productView';
import { html, type TemplateResult, texts } from '../ui';

const t = texts('services', 'couponCard');

/** So many colours tell coupons apart that can be used. */
const COLOURS = 4;

export const couponColour = (index: number): string => `bg-${index % COLOURS}`;

/** What a coupon or a rebate is worth: it stands at the left edge of its card, in one line. */
export function couponAmount(amount: Numeric): TemplateResult {
  return price(amount, money(amount).length > 7 ? 'long' : '');
}

const time = (date?: string) => html`<span class="coupon-time">${qzFormatDate(date, 'yyyy-MM-dd HH:mm')}</span>`;

/** From when until when it holds. */
export const couponPeriod = (from?: string, until?: string): TemplateResult =>
  html`<span class="cell-note">${t('使用期限：')}${time(from)} -- ${time(until)}</span>`;

/** For which goods it holds. */
export const couponScope = (scopeType?: number): string => (scopeType === 1 ? t('全品类') : t('非全品类'));

/** What stands on a coupon: what it is worth and from which amount on, and beside it what else is to be known. */
export const couponFace = (worth: TemplateResult, startAmount: Numeric | undefined, text: TemplateResult) => html`
  <span class="coupon-amount">
    ${worth} ${startAmount === undefined ? '' : html`<span>${t('满{0}元使用', startAmount)}</span>`}
  </span>
  <span class="coupon-text">${text}</span>`;
