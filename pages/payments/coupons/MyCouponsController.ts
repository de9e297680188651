/*
 * Shows a customer's coupons under tabs by state. read() fetches the list once and inTabs() sorts
 * it into tabs; after that, a press on a tab only changes `state` and draws again, with no new
 * request. The tab bar and the list both come from the same loaded data, and `state` links the
 * two.
 */
import { publish } from '../../../app/pageLoader';
import { fetchRows } from '../../../app/query';
import { router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { orderingFor } from '../../../app/session';
import { type Coupon, couponState } from '../../../records/coupon';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { empty, html, icon, navbar, segments, texts, when } from '../../../services/ui';
import { inTabs } from './couponView';
import { fullCoupon } from './fullCoupon';

const t = texts('pages', 'myCoupons');

type CouponTab = ReturnType<typeof inTabs>[number];

/** All coupons that a customer holds or has held. */
export class MyCouponsController extends LoadedScreen<CouponTab[]> {
  private state: number = couponState.unused;

  override pageInit(page: Page) {
    // Set before the base class starts, so that a later start begins on the unused tab and not on
    // the one chosen last.
    this.state = couponState.unused;
    super.pageInit(page);
  }

  protected async read() {
    const coupons = await fetchRows<Coupon>({ url: router.HTTP_AGENT_COUPONSLIST, body: {} });
    return coupons && inTabs(coupons);
  }

  view() {
    return html`
      ${navbar({ title: t('我的优惠券'), note: orderingFor() })}
      ${when(this.data, () => this.tabs(this.data!))}
      <div class="page-content">${this.content((tabs) => this.list(tabs))}</div>`;
  }

  private tabs(tabs: CouponTab[]) {
    const items = tabs.map(({ state, name, coupons }) => ({ value: state, text: `${name}(${coupons.length})` }));
    const choose = (state: number) => {
      this.state = state;
      this.update();
      // The newly chosen list starts at its top, however far the previous one was scrolled.
      this.page.container.querySelector('.page-content')!.scrollTop = 0;
    };
    return segments({ items, value: this.state, choose });
  }

  private list(tabs: CouponTab[]) {
    // A tab is found for any value of `state`: it starts as unused and then takes values from
    // these tabs, and inTabs() returns a tab even when it holds no coupons.
    const { coupons } = tabs.find(({ state }) => state === this.state)!;
    return coupons.length > 0
      ? coupons.map(({ coupon, place }) => fullCoupon(coupon, place))
      : empty({ icon: icon('ticket'), text: t('啊哦，您还没有相关的单据信息～') });
  }
}
publish({ MyCouponsController });
