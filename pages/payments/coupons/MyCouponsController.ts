import { publish } from '../../../app/pageLoader';
import { fetchRows } from '../../../app/query';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { orderingFor } from '../../../app/session';
import { withoutNulls } from '../../../records/absent';
import { type Coupon, couponState } from '../../../records/coupon';
import { empty, html, icon, loadFailed, navbar, segments, skeletonRows, texts } from '../../../services/ui';
import { inTabs } from './couponView';
import { fullCoupon } from './fullCoupon';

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
    const coupons = withoutNulls(await fetchRows<Coupon>({ url: router.HTTP_AGENT_COUPONSLIST, body: {} }));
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
            ? coupons.map(({ coupon, place }) => fullCoupon(coupon, place))
            : empty({ icon: icon('ticket'), text: t('啊哦，您还没有相关的单据信息～') })
        }
      </div>`;
  }
}
publish({ MyCouponsController });
