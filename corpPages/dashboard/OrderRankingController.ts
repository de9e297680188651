/*
 * Shows a complete ranking of products or customers, page by page, for a range of days and
 * optionally one customer category. Ranking, days and category are plain fields that fetchPage
 * reads when a page is requested. Whoever changes one of them must therefore restart the list,
 * which drops the rows of the old question and redraws the screen through its callback.
 */
import { publish } from '../../app/pageLoader';
import { fetchPage } from '../../app/query';
import { Screen } from '../../app/Screen';
import type { TopItem } from '../../records/statistics';
import { dayPair, empty, html, icon, navbar, PagedList, pagedContent, texts, titleMenu, when } from '../../services/ui';
import { type Category, categoryLink } from './categoryLink';
import { isThisMonth, monthAfter, shortDay, thisMonth } from './periods';
import { type Ranking, rankings } from './statistics';
import { topRows, waitingTopRows } from './topRows';

const t = texts('corpPages', 'orderRanking');

const PAGE_SIZE = 10;

const ofCustomers: Ranking[] = ['customerOrder', 'customerDelivery', 'customerMoney'];

/** All products or customers by what was ordered, sent or paid in some days. */
export class OrderRankingController extends Screen {
  private ranking!: Ranking;
  private days = thisMonth();
  private category?: Category;
  private list = new PagedList<TopItem>(
    (page) => this.fetchPage(page),
    () => this.update(),
  );

  pageInit() {
    // Has to be one of the keys of rankings, as it picks the address. It is set before the
    // restart, which already needs it. Days and category go back to their defaults, because the
    // field initialisers run only once for each controller.
    this.ranking = this.page.query.menu;
    this.days = thisMonth();
    this.category = undefined;
    void this.list.restart();
  }

  private fetchPage(page: number) {
    const [startDate, endDate] = this.days;
    // The dashboard passes null when no organisation is chosen; here that becomes undefined, like
    // a category that isn't set.
    const orgId = this.page.query.orgId || undefined;
    return fetchPage<TopItem>({
      url: rankings[this.ranking],
      page,
      pageSize: PAGE_SIZE,
      within: 'condition',
      body: { value: '', orgId, startDate, endDate, agentCategoryId: this.category?.id },
    });
  }

  private show(days: typeof this.days) {
    this.days = days;
    void this.list.restart();
  }

  view() {
    const chooseCategory = (category?: Category) => {
      this.category = category;
      void this.list.restart();
    };
    return html`
      ${navbar({ title: this.title(), right: categoryLink(this.category, chooseCategory) })}
      ${this.dateBar()}
      ${pagedContent({
        list: this.list,
        rows: (items) => html`<section class="card">${topRows(items)}</section>`,
        loading: html`<section class="card">${waitingTopRows(PAGE_SIZE)}</section>`,
        empty: empty({ icon: icon('chart-column'), text: t('没有查询到数据!') }),
      })}`;
  }

  private title() {
    // Products have a single ranking, so there is a plain title and nothing to switch.
    if (this.ranking === 'product') return t('商品订货排行');
    // Must be in the same order as ofCustomers, since one index serves both lists: 1 is '客户发货排行'
    // and 'customerDelivery'.
    const names = [t('客户订货排行'), t('客户发货排行'), t('客户收款排行')];
    const index = ofCustomers.indexOf(this.ranking);
    return titleMenu(names[index]!, names, index, (chosen) => {
      this.ranking = ofCustomers[chosen]!;
      void this.list.restart();
    });
  }

  private dateBar() {
    const [from] = this.days;
    // Counts from the first of the two days, so the end of a range of the user's own plays no
    // part. The way forward is hidden once that first day lies in the current month.
    const turn = (count: number) => this.show(monthAfter(from, count));
    return html`
      <div class="ranking-days">
        <button class="link" @click=${() => turn(-1)}>${t('上一月')}</button>
        ${dayPair({
          label: t('日期'),
          days: this.days,
          written: shortDay,
          // Who empties a field keeps the day that stood there.
          changed: ([start, end]) => this.show([start || this.days[0], end || this.days[1]]),
        })}
        ${when(!isThisMonth(from), () => html`<button class="link" @click=${() => turn(1)}>${t('下一月')}</button>`)}
      </div>`;
  }
}
publish({ OrderRankingController });
