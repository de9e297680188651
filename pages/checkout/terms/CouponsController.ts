/*
 * Shows the coupons for an order in two tabs, usable and not usable, and hands the chosen one back
 * to the screen before. The choice is held as a serial number and looked up in the usable list
 * when it is drawn and when it is saved. The screen is drawn in the currency of the order, so the
 * amounts on the cards follow it.
 */
import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor } from '../../../app/session';
import { back } from '../../../app/views';
import { followsPrices, type UsableCoupon } from '../../../records/coupon';
import {
  couponAmount,
  couponColour,
  couponFace,
  couponPeriod,
  couponScope,
} from '../../../services/documents/couponCard';
import { masked } from '../../../services/goods/productView';
import {
  bottomButton,
  chosenMark,
  empty,
  html,
  icon,
  navbar,
  segments,
  type TemplateResult,
  texts,
  when,
} from '../../../services/ui';
import { amountOf, inOrderCurrency } from '../amounts';
import type { CouponChoices } from '../subScreens';

const t = texts('pages', 'coupons');

type Choice = CouponChoices['usable'][number];

/**
 * Anything but an array, undefined included, becomes an empty list, so the rest can count and map
 * without checks.
 */
const listOf = (coupons: unknown): Choice[] => (Array.isArray(coupons) ? coupons : []);

/** The customer's coupons: at most one of those that suit the order is used on it. */
export class CouponsController extends Screen {
  private usable: Choice[] = [];
  private disabled: Choice[] = [];
  private tab: 'ableUse' | 'disable' = 'ableUse';
  /** The serial of the one to use. */
  private chosen?: string;

  pageInit({ query }: Page) {
    const { usable, disable } = query.coupons ?? {};
    this.usable = listOf(usable);
    this.disabled = listOf(disable);
    this.tab = 'ableUse';
    // Starts with the coupon already marked on the order. If several were marked, the first would
    // win; with none, nothing is chosen.
    this.chosen = this.usable.find(({ isChecked }) => isChecked)?.sn;
  }

  override update() {
    // Every redraw passes through here, so a change of tab or choice keeps the order's currency
    // too.
    inOrderCurrency(this.page.query.order, () => super.update());
  }

  private save() {
    // With nothing chosen this finds no coupon, and the page goes back with coupon undefined: that
    // is how one is taken off the order.
    const coupon = this.usable.find(({ sn }) => sn === this.chosen);
    // The copy loses its mark and carries its serial as couponPk as well; the coupon in the list
    // isn't touched.
    void back({ coupon: coupon && { ...coupon, isChecked: undefined, couponPk: coupon.sn }, isSelect: true });
  }

  view() {
    const { tab, usable, disabled } = this;
    const isUsable = tab === 'ableUse';
    const choose = (value: typeof tab) => {
      this.tab = value;
      this.update();
      // Comes after the redraw, so that the other list starts at its top instead of where the last
      // one was scrolled to.
      this.page.container.querySelector('.page-content')!.scrollTop = 0;
    };
    const items = [
      { value: 'ableUse' as const, text: t('可用优惠券({0})', usable.length) },
      { value: 'disable' as const, text: t('不可用优惠券({0})', disabled.length) },
    ];
    // The index gives a usable card its colour by position. map passes one to overdue as well,
    // which ignores it.
    const coupons = isUsable ? usable.map((coupon, index) => this.usableCoupon(coupon, index)) : disabled.map(overdue);
    return html`
      ${navbar({ title: t('优惠券'), note: orderingFor() })}
      ${segments({ items, value: tab, choose })}
      <div class="page-content">
        ${coupons.length > 0 ? coupons : empty({ icon: icon('ticket'), text: t('啊哦，您还没有相关的单据信息～') })}
      </div>
      ${when(isUsable, () => bottomButton(t('确定'), () => this.save()))}`;
  }

  private usableCoupon(coupon: UsableCoupon, index: number) {
    const isChosen = coupon.sn === this.chosen;
    // Another tap on the one in use takes it off the order.
    const toggle = () => {
      // With A in use, a tap on B switches to B, and a second tap on B leaves none.
      this.chosen = isChosen ? undefined : coupon.sn;
      this.update();
    };
    return html`
      <button
        class="card coupon ${couponColour(index)}"
        role="checkbox"
        aria-checked=${isChosen ? 'true' : 'false'}
        @click=${toggle}
      >
        ${couponText(coupon, html`<span class="tag">${coupon.title}</span>`)} ${chosenMark(isChosen)}
      </button>`;
  }
}
publish({ CouponsController });

/**
 * As a const it is set only after the class above has been defined; that works because view reads
 * it when drawing, not before.
 */
const overdue = (coupon: UsableCoupon) => html`<div class="card coupon overdue">${couponText(coupon)}</div>`;

/**
 * Shared by both kinds of card; only the usable ones pass a badge, here their title.
 */
function couponText(coupon: UsableCoupon, badge?: TemplateResult) {
  const { scopeType, scopeName, effectDate, expDate } = coupon;
  // Taken in the order's currency first; for a coupon that follows prices the result then goes
  // through masked, while the starting amount does not.
  const worth = amountOf(coupon, 'reduceAmount');
  return couponFace(
    couponAmount(followsPrices(coupon) ? masked(worth) : worth),
    amountOf(coupon, 'startAmount'),
    html`
      ${badge}
      <span>${couponScope(scopeType)}</span>
      ${couponPeriod(effectDate, expDate)}
      <span class="cell-note">${t('使用范围：')}${scopeName}</span>`,
  );
}
