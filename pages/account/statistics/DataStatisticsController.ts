/*
 * Switches between three views of a customer's figures: an overview, a list by month and the
 * account with the supplier. Where the customer deals with several sellers, they are fetched first
 * and the first one is chosen; until then no view is drawn. The views share the functions changed
 * and supplier, so they redraw through this screen and ask for the same seller. A view loads its
 * figures when begin opens it.
 */
import { publish } from '../../../app/pageLoader';
import { fetchPage } from '../../../app/query';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { session } from '../../../app/session';
import type { MonthRow } from '../../../records/statistics';
import { fetchSellers, type Seller } from '../../../services/business/sellers';
import { inCurrencyOf, masked, price } from '../../../services/goods/productView';
import {
  chips,
  empty,
  html,
  icon,
  loadFailed,
  navbar,
  PagedList,
  pagedContent,
  skeletonRows,
  texts,
  titleMenu,
  when,
} from '../../../services/ui';
import { AccountCheck } from './AccountCheck';
import { Overview } from './Overview';

const t = texts('pages', 'dataStatistics');

/**
 * The order must match the names in view, since the title menu answers with an index: 1 means
 * statisticsList and its name 订货情况分析.
 */
const VIEWS = ['statisticsPrice', 'statisticsList', 'accountCheckList'] as const;

/** The figures of a customer's dealings with his supplier. */
export class DataStatisticsController extends Screen {
  private shown: (typeof VIEWS)[number] = 'statisticsPrice';
  /** Who sells on a platform. Absent until they are there. */
  private sellers?: Seller[];
  /**
   * Stays undefined where there is no choice of sellers, and requests then carry no bizId.
   */
  private seller?: Seller;
  private hasFailed = false;
  /**
   * This and supplier have to stand above overview, months and account: fields are set from top to
   * bottom, and those three receive both functions.
   */
  private readonly changed = () => this.update();
  /**
   * Looks at seller when called, not when passed on, so the views needn't be built again for
   * another seller.
   */
  private readonly supplier = () => (this.seller ? { bizId: this.seller.id } : {});
  private overview = new Overview(this.changed, this.supplier);
  private months = new PagedList<MonthRow>(
    (page) =>
      fetchPage({
        url: router.HTTP_ORDER_GETORDERSTATISTICSLIST,
        page,
        pageSize: 10,
        params: this.supplier(),
      }),
    this.changed,
  );
  private account = new AccountCheck(this.changed, this.supplier);

  override update() {
    // The whole drawing runs inside inCurrencyOf, so that the prices of all views follow the
    // chosen seller.
    inCurrencyOf(this.seller && this.supplier(), () => super.update());
  }

  pageInit() {
    this.shown = 'statisticsPrice';
    void this.load();
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    // Back to the waiting state: without sellers the view draws a skeleton, and choose ignores the
    // menu.
    this.sellers = undefined;
    this.seller = undefined;
    if (session.context?.isMultBiz) {
      this.update();
      const sellers = await fetchSellers();
      // The screen may have been opened for another page during the request, and then this answer
      // is no longer wanted.
      if (page !== this.page) return;
      this.hasFailed = !sellers;
      if (!sellers) return this.update();
      this.sellers = sellers;
      // An empty list leaves seller undefined, and the views open without a bizId.
      this.seller = sellers[0];
    } else this.sellers = [];
    // Only now may a view load, since its requests depend on the seller. An empty list in sellers
    // means ready, with no choice to offer.
    this.begin();
  }

  /** Shows a view as it opens. */
  private begin() {
    if (this.shown === 'statisticsPrice') this.overview.begin();
    else if (this.shown === 'statisticsList') void this.months.restart();
    else this.account.begin();
  }

  private choose = (index: number) => {
    // Choosing the view that is already open doesn't load it again.
    if (!this.sellers || VIEWS[index] === this.shown) return;
    this.shown = VIEWS[index]!;
    this.begin();
  };

  private chooseSeller = (seller: Seller) => {
    this.seller = seller;
    // The chips stand only above the account, so only that is loaded, by load and not begin, which
    // would reset months and basis. The monthly list asks for the new seller when it is opened
    // next.
    void this.account.load();
  };

  view() {
    const names = [t('订单统计总览'), t('订货情况分析'), t('往来对账')];
    const index = VIEWS.indexOf(this.shown);
    // Drawn as long as sellers is undefined, either because they are on their way or because
    // fetching them failed.
    const waiting = () => html`
      <div class="page-content">${this.hasFailed ? loadFailed(() => void this.load()) : skeletonRows()}</div>`;
    return html`
      ${navbar({ title: titleMenu(names[index]!, names, index, this.choose) })}
      ${this.sellers ? this.content(this.sellers) : waiting()}`;
  }

  /**
   * The chips appear from two sellers on, as a single one leaves nothing to choose.
   */
  private content(sellers: Seller[]) {
    if (this.shown === 'statisticsPrice') return this.overview.view();
    if (this.shown === 'statisticsList') return this.monthlyOrders();
    return html`
      ${when(sellers.length > 1, () =>
        chips({
          items: sellers.map((seller) => ({ value: seller, text: seller.name })),
          isOn: (seller) => seller === this.seller,
          tapped: this.chooseSeller,
          inOneRow: true,
        }),
      )}
      ${this.account.view()}`;
  }

  private monthlyOrders() {
    const amount = (label: string, value: unknown) => html`
      <p class="labelled-amount"><span class="cell-note">${label}</span>${value}</p>`;
    const row = ({ year, month, margin, orderCount, orderPrice, deliveryPrice }: MonthRow) => html`
      <section class="card month-row">
        <h2>${t('{0}年{1}月', year, month)}<span class="cell-note">${margin}</span></h2>
        ${amount(t('订货笔数 : '), orderCount)} ${amount(t('订货金额 : '), price(masked(orderPrice)))}
        ${amount(t('收货金额 : '), price(masked(deliveryPrice)))}
      </section>`;
    // The list fetches ten months at a time, and rows gets the ones it holds.
    return pagedContent({
      list: this.months,
      rows: (months) => html`${months.map(row)}`,
      empty: empty({ icon: icon('chart-column'), text: t('啊哦，您还没有相关的订货信息～') }),
    });
  }
}
publish({ DataStatisticsController });
