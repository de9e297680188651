/*
 * Draws one coupon as a card. fullCoupon() picks the style of the card, and face() fills it with
 * the worth, the conditions and the period, after asking couponView which of these apply to the
 * type.
 */
import { pictureAddress } from '../../../app/pictures';
import { type Coupon, couponState, couponType } from '../../../records/coupon';
import {
  couponAmount,
  couponColour,
  couponFace,
  couponPeriod,
  couponScope,
} from '../../../services/documents/couponCard';
import { html, type TemplateResult, texts, when } from '../../../services/ui';
import { hasScope, hasStart, worthOf } from './couponView';

const t = texts('pages', 'fullCoupon');

/** All that is to be known of a coupon. Its place in the list decides its colour. */
export function fullCoupon(coupon: Coupon, place: number): TemplateResult {
  // The place counts over the whole list, not within a tab, so it is the same number that inTabs()
  // handed out. Expired and used coupons share one style whatever their place.
  const style = coupon.status === couponState.unused ? couponColour(place) : 'overdue';
  return html`<div class="card coupon ${style}">${face(coupon)}</div>`;
}

function face(coupon: Coupon) {
  const { type, cEPLogoUrl, start_amount = 0, scope_type, scopeName, couponCoding, sn } = coupon;
  const title = coupon.title || coupon.coupon_name || '';
  const worth = worthOf(coupon);
  // A type that worthOf() does not know, such as 3, leaves the card without content; the
  // surrounding div is still drawn.
  if (!worth) return undefined;
  const logo = pictureAddress(cEPLogoUrl);
  return couponFace(
    'money' in worth ? couponAmount(worth.money) : html`<b>${worth.words}</b>`,
    hasStart(coupon) ? start_amount : undefined,
    html`
      ${logo ? html`<img class="coupon-logo" src=${logo} alt=${title} />` : html`<b>${title}</b>`}
      ${when(hasScope(coupon), () => html`<span>${couponScope(scope_type)}</span>`)}
      ${when(type !== couponType.cash, () => html`<span class="cell-note">${t('卡号：')}${couponCoding || sn}</span>`)}
      ${couponPeriod(coupon.effect_date, coupon.exp_date)}
      ${when(type === couponType.cash, () => html`<span class="cell-note">${t('使用范围：')}${scopeName}</span>`)}`,
  );
}
