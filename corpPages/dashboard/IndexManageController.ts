/*
 * Runs the manager's home screen: counters of waiting documents, an overview, a trend and two
 * rankings. Each block has its own Figures object, which fetches by itself and calls changed to
 * have the screen drawn again. pageInit builds these objects, and afterFromPageBack sets the
 * loading off, with the organisations first where the user sees them. The chosen organisation is
 * kept in the session, where other screens find it too. Refreshing keeps old figures in sight,
 * while choosing another organisation or ranking marks them as outdated.
 */
import { cache } from '../../app/cache';
import { testCorpAut } from '../../app/corpRights';
import {
  fetchSalesOrganisations,
  type Organisation,
  runsChannel,
  seesOrganisations,
  worksForUnit,
} from '../../app/organisations';
import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { Screen } from '../../app/Screen';
import { changeUser, rememberLogin, session } from '../../app/session';
import { showTab, tabRefusal } from '../../app/shell/tabs';
import { currentPage, open } from '../../app/views';
import type { LoginContext } from '../../records/session';
import type { TopItem, WaitingCounts } from '../../records/statistics';
import { frames } from '../../services/device/frames';
import { checkVersion } from '../../services/device/version';
import {
  avatar,
  empty,
  html,
  icon,
  navbar,
  patiently,
  segments,
  showError,
  texts,
  titleMenu,
  toast,
  topLayer,
  when,
} from '../../services/ui';
import { Figures } from './Figures';
import { ManagerPanel } from './ManagerPanel';
import { OverviewCard } from './OverviewCard';
import { retryLine } from './retryLine';
import { fetchTop, fetchWaiting, type Ranking } from './statistics';
import { TrendCard } from './TrendCard';
import { topRows, waitingTopRows } from './topRows';

const t = texts('corpPages', 'indexManage');

/** How many rows of a ranking show here. */
const TOP = 5;

type TopFigures = Figures<{ list?: TopItem[] | null }>;

/** The manager's first tab: what waits for him, and how the business goes. */
export class IndexManageController extends Screen {
  /**
   * An arrow function, because it is handed to the figures and cards and must keep its this.
   */
  private readonly changed = () => this.update();
  private panel = new ManagerPanel();
  private organisations: Organisation[] = [];
  private waiting!: Figures<WaitingCounts>;
  private overview!: OverviewCard;
  private trend!: TrendCard;
  private products!: TopFigures;
  private customers!: TopFigures;
  private ranking: Ranking = 'customerOrder';

  /**
   * Everything is made anew, so that nothing from an earlier use of this controller, such as
   * another login's organisations, stays on the screen.
   */
  pageInit() {
    this.panel = new ManagerPanel();
    this.organisations = [];
    this.waiting = new Figures(fetchWaiting, this.changed);
    this.overview = new OverviewCard(this.changed);
    this.trend = new TrendCard(this.changed);
    this.products = new Figures(() => fetchTop('product'), this.changed);
    // The ranking is read at each fetch and not fixed here, so chooseRanking only has to set it
    // and ask again.
    this.customers = new Figures(() => fetchTop(this.ranking), this.changed);
    this.ranking = 'customerOrder';
    void checkVersion();
  }

  /** Much may have happened since he has looked last. */
  afterFromPageBack() {
    // None of these waits for another, so a slow or failed one doesn't hold up the rest.
    void this.load();
    void this.loadUser();
    void this.panel.loadAccounts();
    void this.showNotice();
    void loadProductCentre();
    document.dispatchEvent(new Event('messageChange'));
  }

  /**
   * Worked out at each call, so that a change of the rights in the session counts from the next
   * drawing or refresh on.
   */
  private get mayLook(): boolean {
    return testCorpAut('orderDetail', session.corpAutData).state;
  }

  private async load() {
    // Taken before the first wait: replies that arrive after the user has changed must not touch
    // the new session.
    const isSameLogin = rememberLogin();
    if (seesOrganisations() && this.organisations.length === 0) {
      const found = await patiently(fetchSalesOrganisations(), () => {
        if (isSameLogin()) this.refresh();
      });
      if (!isSameLogin()) return;
      // Another load may have filled the list during the wait. The first one wins, otherwise the
      // organisation that the user has chosen meanwhile would be set back to the first. If none
      // were found, the list stays empty and the next load asks again.
      if (this.organisations.length === 0) {
        this.organisations = found;
        session.context!.currentOrg = found[0];
        this.update();
      }
    }
    this.refresh();
  }

  /**
   * Uses refresh and not ask, since the question is the same: what is shown stays until the
   * replies are in, and also if they fail.
   */
  private refresh() {
    for (const figures of this.shownFigures) void figures.refresh();
  }

  private get shownFigures() {
    // Without the right to see the statistics nothing is requested, just as view then shows a
    // notice instead of the cards.
    if (!this.mayLook) return [];
    return [this.waiting, this.overview.figures, this.trend.figures, this.products, this.customers];
  }

  /** His name, his picture or his company's name may have changed since he has logged in. */
  private async loadUser() {
    const reply = await rest.getJSON<LoginContext | null>({ url: router.HTTP_AGENT_GETUSERINFO, error: showError });
    if (!reply?.data) return;
    const { userAvatar, fullName, corpName, bizName } = reply.data;
    changeUser({ userAvatar, fullName, corpName, bizName });
    this.update();
  }

  /** Opens what the supplier wants its managers to see, once for each login. */
  private async showNotice() {
    if (session.closePopNotices) return;
    // Remembered before the request, to tell afterwards whether the user is still on this page.
    const { page } = this;
    const isSameLogin = rememberLogin();
    const reply = await rest.getJSON<{ url: string }[] | null>({ url: router.HTTP_AGENT_CORPPOPNOTICES });
    const notice = reply?.data?.[0];
    // The notice must not cover another page or a layer that has opened meanwhile. As
    // closePopNotices is then still unset, the next return to this page tries again.
    if (!notice || page !== currentPage() || topLayer()) return;
    frames({
      url: notice.url,
      data: {},
      autoRedirect: true,
      onClose: () => {
        // Marked on closing and not on opening, and only for the login that the notice was fetched
        // for.
        if (isSameLogin()) session.closePopNotices = true;
      },
    });
  }

  /**
   * The organisation is set before the requests go out. They use ask, so that a failed request
   * leaves no figures of the previous organisation behind. The product centre is asked about again
   * as well.
   */
  private chooseOrganisation = (index: number) => {
    session.context!.currentOrg = this.organisations[index];
    this.update();
    for (const figures of this.shownFigures) void figures.ask();
    void loadProductCentre();
  };

  private chooseRanking = (ranking: Ranking) => {
    // A tap on the ranking already shown would only mark its rows as outdated and fetch them
    // again.
    if (ranking === this.ranking) return;
    this.ranking = ranking;
    void this.customers.ask();
  };

  view() {
    const { context } = session;
    const openMessages = () => open('pages/messageCenter.html');
    return html`
      ${navbar({
        title: this.title(),
        back: false,
        left: html`
          <button class="navbar-link manager" aria-label=${t('我的')} @click=${() => this.panel.open()}>
            ${avatar(context?.userAvatar)}${icon('ellipsis-vertical')}
          </button>`,
        right: html`
          <button class="navbar-link manager-messages" aria-label=${t('消息')} @click=${openMessages}>
            ${icon('bell')}<count-badge id="spanMsgMark" of="messages" dot></count-badge>
          </button>`,
      })}
      <div class="page-content">
        ${this.mayLook ? this.figures() : empty({ icon: icon('chart-column'), text: t('没有查看统计报表权限.') })}
      </div>`;
  }

  /**
   * Several organisations make a menu, a single one just its name. The menu needs currentOrg to be
   * in the list, which holds because load and chooseOrganisation both take it from there. Without
   * organisations the title is bizName or corpName, depending on whom the user works for.
   */
  private title() {
    const { currentOrg, bizName, corpName } = session.context ?? {};
    const names = this.organisations.map(({ name }) => name);
    const index = this.organisations.findIndex(({ id }) => id === currentOrg?.id);
    if (names.length > 1) return titleMenu(names[index]!, names, index, this.chooseOrganisation);
    return names[0] ?? (worksForUnit() ? bizName : corpName) ?? '';
  }

  private figures() {
    // Retrying runs the whole load, so that organisations still missing are fetched too, and not
    // only the figures of the card that failed.
    const retry = () => void this.load();
    return html`${this.counters()} ${this.overview.view(retry)} ${this.trend.view(retry)} ${this.bestProducts(retry)} ${this.bestCustomers(retry)}`;
  }

  /** Each leads to the documents that it counts. */
  private counters() {
    const { confirmOrderCount, confirmPayCount, confirmSaleReturnCount } = this.waiting.value ?? {};
    // Only a missing count becomes '--'; a count of 0 is shown as 0.
    const tile = (name: string, count: number | undefined, go: () => void) => html`
      <button class="counter" @click=${go}><strong>${count ?? '--'}</strong>${name}</button>`;
    // The counters count what waits, however old it is.
    const receipts = { selectedOrderType: 'receiptOrder', receiptState: '4', undatedTab: '4' };
    // Returns the tap handler. The state is passed twice, as the filter and as the undated tab, so
    // that 'CONFIRMORDER' selects both.
    const openOrders = (selectedOrderType: string, orderState: string) => () =>
      openList('view-2', 'orderListSearchParamsOnce', { selectedOrderType, orderState, undatedTab: orderState });
    // Where others sell for the company, there is no tab for receipts.
    const openReceipts = () =>
      runsChannel()
        ? openList('view-2', 'orderListSearchParamsOnce', receipts)
        : openList('view-5', 'receiptListSearchParams', receipts);
    return html`
      <nav class="card counters">
        ${tile(t('待确认订单'), confirmOrderCount, openOrders('salesOrder', 'CONFIRMORDER'))}
        ${tile(t('待确认收款单'), confirmPayCount, openReceipts)}
        ${tile(t('待确认退货单'), confirmSaleReturnCount, openOrders('saleReturnOrder', 'SUBMITSALERETURN'))}
      </nav>`;
  }

  /**
   * The ranking page reads its kind, its menu entry and the organisation from these parameters;
   * null stands for no organisation.
   */
  private openRanking(type: 'product' | 'customer', menu: Ranking) {
    void open('corpPages/orderRanking.html', { type, menu, orgId: session.context?.currentOrg?.id ?? null });
  }

  private bestProducts(retry: () => void) {
    // An undefined value means still loading, so the card stands there with waiting rows. It
    // disappears once a reply brings null or an empty list, whereas the customers' card stays and
    // says that there is no data.
    const { value, hasFailed } = this.products;
    // Without any, there is nothing to rank.
    const isShown = hasFailed || value === undefined || value?.list?.length;
    return when(
      isShown,
      () => html`
        <section class="card">
          <button class="card-head" @click=${() => this.openRanking('product', 'product')}>
            <h2>${t('商品订货排行')}</h2>${icon('chevron-right')}
          </button>
          ${topOf(this.products, retry)}
        </section>`,
    );
  }

  private bestCustomers(retry: () => void) {
    const kinds = segments<Ranking>({
      items: [
        { value: 'customerOrder', text: t('客户订货排行') },
        { value: 'customerDelivery', text: t('客户发货排行') },
        { value: 'customerMoney', text: t('客户收款排行') },
      ],
      value: this.ranking,
      choose: this.chooseRanking,
    });
    const openAll = () => this.openRanking('customer', 'customerOrder');
    return html`
      <section class="card">
        <header class="card-head">
          ${kinds}<button class="navbar-link" aria-label=${t('更多')} @click=${openAll}>${icon('chevron-right')}</button>
        </header>
        ${topOf(this.customers, retry)}
      </section>`;
  }
}
publish({ IndexManageController });

/**
 * The order of the checks matters: after a failure the value can be undefined as well, and would
 * otherwise look like loading. A value marked as outdated is still drawn, in a class of its own,
 * until the next reply.
 */
function topOf({ value, isOutdated, hasFailed }: TopFigures, retry: () => void) {
  const content = () => {
    if (hasFailed) return retryLine(retry);
    if (value === undefined) return waitingTopRows(TOP);
    return value?.list?.length ? topRows(value.list.slice(0, TOP)) : html`<p class="nothing">${t('暂无数据')}</p>`;
  };
  return html`<div class=${isOutdated ? 'outdated' : ''}>${content()}</div>`;
}

/** Shows a tab with a list of documents, which reads there what it is to show. */
function openList(tab: string, key: 'orderListSearchParamsOnce' | 'receiptListSearchParams', preset: object): void {
  // A tab that the user may not enter gives a reason, which is shown, and nothing is cached for
  // it.
  const refusal = tabRefusal(tab);
  if (refusal) toast(refusal, 'tips');
  else {
    // Stored before the tab is shown, because the list looks for it there.
    cache.set(key, preset);
    void showTab(tab);
  }
}

/** Whether products come from a centre of the group's, as other screens want to know. */
async function loadProductCentre(): Promise<void> {
  const reply = await rest.getJSON<string | null>({ url: router.HTTP_COMMON_QZCSWITCH, error: showError });
  // The switch comes as text, so only 'true' turns it on. If the reply fails or is empty, the
  // earlier setting stays.
  if (reply?.data && session.context) session.context.isProductCenterEnv = reply.data === 'true';
}
