/*
 * Draws the user's own tab in one of three forms: an invitation to log in for tourists, a way back
 * to the manager's side for staff, and document menus with links for dealers. `pageInit` resets
 * the state and starts the loading that the form needs; coming back to the page refreshes the
 * counts and retries menus that failed. Each load stores its result in a field and calls `update`,
 * after which `view` draws anew from the fields and the session. What a dealer sees depends on
 * `dealerRights`, the edition and the hidden prices.
 */
import { entryParam } from '../../../app/entry';
import { outLogin } from '../../../app/login/otherLogins';
import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { isStaff, pricesHidden, type Rights, rememberLogin, session } from '../../../app/session';
import { settings } from '../../../app/settings';
import { loadDefineMenus } from '../../../app/tenant';
import { open } from '../../../app/views';
import type { LoginContext } from '../../../records/session';
import type { Customer } from '../../../services/business/customers';
import { returnToManager } from '../../../services/business/insteadOrder';
import { openMenu } from '../../../services/business/openMenu';
import { fetchOtherAccounts, switchAccount } from '../../../services/business/switchAccount';
import {
  avatar,
  empty,
  html,
  icon,
  menuGrid,
  navbar,
  nothing,
  oneAtATime,
  showError,
  type TemplateResult,
  texts,
  when,
} from '../../../services/ui';
import { documentMenus } from './documentMenus';

const t = texts('pages', 'userPage');

interface ProductCounts {
  favoriteCount: number;
  recentbuycount: number;
  exploreCount: number;
}

const isCloudEdition = () => settings.runtime.env === 'q9x';

/**
 * Without a context this is false, so a missing session does not count as a sub-account.
 */
const isSubAccount = () => session.context?.userType === 0;

/** What a dealer may do. The edition and the kind of his account take some of it back until his rights come anew. */
function dealerRights(): Rights {
  const rights = session.autData;
  // `typeof null` is 'object' too, hence the second test. Callers get an empty object when there
  // are no rights, and can take fields from it without checking.
  if (typeof rights !== 'object' || !rights) return {};
  if (isCloudEdition()) delete rights.agentReturnAccountShow;
  if (isSubAccount()) delete rights.agentExpenseOrderList;
  return rights;
}

/** A partner's site that shows the client within itself offers no way out of it. */
const isFixedEntry = () => location.href.includes('tplogin') && entryParam('noBack') === 'true';

/** The last tab of the dealer's side: all that is his. A manager who orders for a customer finds his way back here. */
export class UserPageController extends Screen {
  private counts?: ProductCounts;
  private otherAccounts: LoginContext[] = [];
  /**
   * Kept apart from the menus themselves, which are read from the session: `documents` needs to
   * tell a failed load from a dealer who has no menus.
   */
  private menus: 'loading' | 'loaded' | 'failed' = 'loading';
  private leave = oneAtATime(outLogin);

  pageInit() {
    // What was loaded earlier may belong to another account, so nothing of it is kept when the
    // page starts.
    this.counts = undefined;
    this.otherAccounts = [];
    this.menus = 'loading';
    if (session.isTourist) return;
    void this.loadAccounts();
    // Staff get `wayBack` instead of the document menus, so there is nothing to load for them.
    if (!isStaff()) void this.loadMenus();
  }

  /** What he has looked at or ordered meanwhile counts. */
  afterFromPageBack() {
    this.update();
    // Menus that loaded are kept; only a failure is worth another request here.
    if (this.menus === 'failed') void this.loadMenus();
    if (!session.isTourist) void this.loadCounts();
  }

  private async loadCounts() {
    const reply = await rest.getJSON<ProductCounts>({ url: router.HTTP_AGENT_GETUSERSTATISTICS, error: showError });
    // A failed request leaves the earlier counts on the screen.
    if (!reply) return;
    this.counts = reply.data;
    this.update();
  }

  private async loadAccounts() {
    // If the accounts cannot be fetched, the list stays as it was, and with it the button for
    // switching.
    this.otherAccounts = (await fetchOtherAccounts()) ?? this.otherAccounts;
    this.update();
  }

  private async loadMenus() {
    this.menus = 'loading';
    // Redraws before the request, so that a retry replaces the failure message with the
    // placeholder at once.
    this.update();
    // Taken before the wait, to compare with the login that is in force afterwards.
    const isSameLogin = rememberLogin();
    const hasLoaded = await loadDefineMenus();
    // The answer belongs to the login that asked. If that has changed meanwhile, the result must
    // not set the state of the menus for the new one.
    if (!isSameLogin()) return;
    this.menus = hasLoaded ? 'loaded' : 'failed';
    this.update();
  }

  view() {
    if (session.isTourist) return this.invitation();
    return html`
      ${this.bar()}
      <div class="page-content">
        ${this.head()} ${isStaff() ? this.wayBack() : this.dealerLinks()}
      </div>`;
  }

  /**
   * Replaces the whole page for a tourist, navigation bar included, so neither the settings nor
   * the account switch is offered. Both the login button and the one for joining leave this page;
   * the latter appears only where `bizMode` is 1.
   */
  private invitation() {
    const join = () => open('pages/join.html');
    const action = html`
      <button class="button" @click=${this.leave}>${t('立即登录')}</button>
      ${when(session.context?.bizMode === 1, () => html`<button class="button soft" @click=${join}>${t('申请加盟')}</button>`)}`;
    return html`
      ${navbar({ title: t('我的'), back: false })}
      <div class="page-content">
        ${empty({ icon: icon('store'), text: t('加入我们，随时随地订货无忧'), action })}
      </div>`;
  }

  /**
   * The switch appears once `loadAccounts` has found at least one other account, so it may turn up
   * after the first drawing. A fixed entry gets no settings button.
   */
  private bar() {
    const change = () => switchAccount(this.otherAccounts);
    const openSettings = () => open('pages/accountSafety.html');
    return navbar({
      title: t('我的'),
      back: false,
      left: html`${when(this.otherAccounts.length > 0, () => html`<button class="link" @click=${change}>${t('切换账号')}</button>`)}`,
      right: isFixedEntry()
        ? nothing
        : html`<button class="navbar-link" aria-label=${t('设置')} @click=${openSettings}>${icon('settings')}</button>`,
    });
  }

  private head() {
    const { context } = session;
    const openProfile = () => open('pages/userBaseInfor.html');
    // Staff see the name of the business they work for, dealers that of their own company. Without
    // a name the line is left out.
    const company = isStaff() ? context?.bizName : context?.agentName;
    return html`
      <div class="mine-head">
        <button class="mine-person" @click=${openProfile}>
          ${avatar(context?.userAvatar)}
          <span class="cell-text">
            <span class="mine-name">${context?.userName ?? context?.cUserName}${icon('pencil')}</span>
            ${when(company, () => html`<span class="cell-note">${company}</span>`)}
          </span>
        </button>
        ${when(dealerRights().agentProductMenu, () => this.productCounts())}
      </div>`;
  }

  /**
   * The three buttons open the same product page and differ only in `dataType`. Until the counts
   * have come, the values are undefined but the buttons already work.
   */
  private productCounts() {
    const count = (name: string, value: number | undefined, dataType: string) => html`
      <button class="mine-count" @click=${() => open(`pages/products.html?dataType=${dataType}&nosort=yes`)}>
        <strong>${value}</strong>${name}
      </button>`;
    const { favoriteCount, recentbuycount, exploreCount } = this.counts ?? {};
    return html`
      <div class="mine-counts">
        ${count(t('收藏商品'), favoriteCount, 'favoriteProduct')}
        ${count(t('最近订购'), recentbuycount, 'recentBuyProduct')}
        ${count(t('浏览记录'), exploreCount, 'historyProduct')}
      </div>`;
  }

  /**
   * Shows a placeholder while the menus load and a retry button after a failure. Once they are
   * loaded, `documentMenus` picks the entries by rights, kind of account and options; if none
   * remain, no grid is drawn.
   */
  private documents() {
    if (this.menus === 'loading') return html`<div class="menu-grid skeleton mine-waiting"></div>`;
    if (this.menus === 'failed') {
      return html`
        <div class="card">
          <div class="cell">
            <span class="cell-text">${t('单据菜单加载失败')}</span>
            <button class="link" @click=${() => this.loadMenus()}>${t('重新加载')}</button>
          </div>
        </div>`;
    }
    // The coupon entry depends on two options at once; with just one of them `hasCoupons` is
    // false.
    const menus = documentMenus(session.context?.defineMenus ?? [], {
      rights: dealerRights(),
      isSubAccount: isSubAccount(),
      hasCoupons: !!option('OPENCOUPONS') && !!option('AGENTSYNCWMB'),
    });
    const entry = (menu: (typeof menus)[number]) => ({
      name: menu.name,
      icon: menu.icon,
      picture: menu.imgClass,
      tapped: () => openMenu(menu),
    });
    return when(menus.length > 0, () => menuGrid(menus.map(entry)));
  }

  private dealerLinks() {
    const { agentReturnPayShow, agentReturnAccountShow } = dealerRights();
    const { bizId, agentId } = session.context ?? {};
    // With hidden prices the row gets no address, and `row` then draws it as plain text that
    // cannot be tapped.
    const funds = () => row(icon('wallet'), t('我的资金'), pricesHidden() ? undefined : 'pages/fund.html');
    const statistics = () => row(icon('chart-column'), t('数据统计'), 'pages/dataStatistics.html');
    // `dealerRights` removes `agentReturnAccountShow` in the cloud edition, so this is never true
    // there. As the statistics are left out there too, the whole card disappears; elsewhere it
    // holds the statistics at least.
    const hasFunds = agentReturnPayShow && agentReturnAccountShow;
    return html`
      ${this.documents()}
      ${when(
        hasFunds || !isCloudEdition(),
        () => html`<div class="card">${when(hasFunds, funds)}${when(!isCloudEdition(), statistics)}</div>`,
      )}
      <div class="card">
        ${row(icon('building-2'), t('客户信息'), `pages/clientInfor.html?bizId=${bizId}&agentId=${agentId}`)}
        ${row(icon('receipt'), t('客户发票'), 'pages/invoiceList.html?isSelectModel=false')}
        ${row(icon('users-round'), t('联系人'), 'pages/contacts.html')}
        ${row(icon('map-pin'), t('收货地址'), 'pages/addrList.html?edit=true')}
        ${row(icon('landmark'), t('银行账户信息'), 'pages/bankInfor.html')}
      </div>
      <div class="card">
        ${row(icon('circle-help'), t('帮助中心'), 'pages/helpCenter.html')}
        ${row(icon('headset'), t('联系客服'), 'pages/contactServe.html', t('随时为您服务哦'))}
      </div>`;
  }

  private wayBack() {
    // The customer's card shows only while ordering for him, and not for a relation order. The
    // button back does not depend on it.
    const customer = session.isAgentOrder && !session.isRelationOrder ? session.insteadAgent : undefined;
    return html`
      ${when(customer, () => customerCard(customer as Customer))}
      ${when(
        !isFixedEntry(),
        () => html`
          <div class="mine-back"><button class="button wide" @click=${returnToManager}>${t('返回管理端')}</button></div>`,
      )}`;
  }
}
publish({ UserPageController });

/** Leads to a page, where the user may see it. */
function row(sign: TemplateResult, name: string, url?: string, note?: string): TemplateResult {
  // The content is shared by both forms below: with an address it sits in a button that opens the
  // page, without one in a plain cell that has no arrow.
  const content = html`${sign}<span class="cell-text">${name}</span>${when(note, () => html`<span class="cell-note">${note}</span>`)}`;
  return url
    ? html`<button class="cell mine-row" @click=${() => open(url)}>${content}${icon('chevron-right')}</button>`
    : html`<div class="cell mine-row">${content}</div>`;
}

function customerCard({ name, agentCategoryName, address }: Customer): TemplateResult {
  // `join` turns missing parts into empty text, so 'A', undefined and 'B' give 'AB'. If all parts
  // are missing the result is empty, and the line is left out just as without an address.
  const place = address && [address.country, address.province, address.city, address.area, address.address].join('');
  return html`
    <div class="card">
      <div class="cell mine-row">
        ${icon('store')}
        <div class="cell-text">
          ${name}
          ${when(agentCategoryName, () => html`<div class="cell-note">${agentCategoryName}</div>`)}
          ${when(place, () => html`<div class="cell-note">${place}</div>`)}
        </div>
      </div>
    </div>`;
}
