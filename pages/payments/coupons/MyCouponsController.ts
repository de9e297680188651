import { publish } from '../../../app/pageLoader';
import { pictureAddress } from '../../../app/pictures';
import { fetchRows } from '../../../app/query';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { orderingFor } from '../../../app/session';
import { type Coupon, couponState, couponType } from '../../../records/coupon';
import {
  couponAmount,
  couponColour,
  couponFace,
  couponPeriod,
  couponScope,
} from '../../../services/documents/couponCard';
import { empty, html, icon, loadFailed, navbar, segments, skeletonRows, texts, when } from '../../../services/ui';
import { hasScope, hasStart, inTabs, worthOf } from './couponView';

const t = texts('pages', 'myCoupons');

/** All coupons that a customer holds or has held. */
export class MyCouponsController extends Screen {
  /** Absent until they are there. */
  private coupons?: Coupon[];
  private hasFailed = false;
  private state: number = couponState.unused;

  pageInit() {
    this.coupons = undefined;
    this.state = couponState.unused;
    void this.load();
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const coupons = await fetchRows<Coupon>({ url: router.HTTP_AGENT_COUPONSLIST, body: {} });
    if (page !== this.page) return;
    this.coupons = coupons;
    this.hasFailed = !coupons;
    this.update();
  }

  view() {
    return html`
      ${navbar({ title: t('我的优惠券'), note: orderingFor() })}
      ${this.coupons ? this.list(this.coupons) : this.waiting()}`;
  }

  private waiting() {
    const content = this.hasFailed ? loadFailed(() => this.load()) : skeletonRows();
    return html`<div class="page-content">${content}</div>`;
  }

  private list(all: Coupon[]) {
    const tabs = inTabs(all);
    const { coupons } = tabs.find(({ state }) => state === this.state)!;
    const items = tabs.map((tab) => ({ value: tab.state, text: `${tab.name}(${tab.coupons.length})` }));
    const choose = (state: number) => {
      this.state = state;
      this.update();
      this.page.container.querySelector('.page-content')!.scrollTop = 0;
    };
    return html`
      ${segments({ items, value: this.state, choose })}
      <div class="page-content">
        ${
          coupons.length > 0
            ? coupons.map(({ coupon, place }) => card(coupon, place))
            : empty({ icon: icon('ticket'), text: t('啊哦，您还没有相关的单据信息～') })
        }
      </div>`;
  }
}
publish({ MyCouponsController });

function card(coupon: Coupon, place: number) {
  const style = coupon.status === couponState.unused ? couponColour(place) : 'overdue';
  return html`<div class="card coupon ${style}">${face(coupon)}</div>`;
}

function face(coupon: Coupon) {
  const { type, title = '', cEPLogoUrl, start_amount = 0, scope_type, scopeName, couponCoding } = coupon;
  const worth = worthOf(coupon);
  if (!worth) return undefined;
  const logo = pictureAddress(cEPLogoUrl);
  return couponFace(
    'money' in worth ? couponAmount(worth.money) : html`<b>${worth.words}</b>`,
    hasStart(coupon) ? start_amount : undefined,
    html`
      ${logo ? html`<img class="coupon-logo" src=${logo} alt=${title} />` : html`<b>${title}</b>`}
      ${when(hasScope(coupon), () => html`<span>${couponScope(scope_type)}</span>`)}
      ${when(type !== couponType.cash, () => html`<span class="cell-note">${t('卡号：')}${couponCoding}</span>`)}
      ${couponPeriod(coupon.effect_date, coupon.exp_date)}
      ${when(type === couponType.cash, () => html`<span class="cell-note">${t('使用范围：')}${scopeName}</span>`)}`,
  );
}
