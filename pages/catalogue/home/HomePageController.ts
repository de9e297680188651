/*
 * Draws the dealer's home tab from parts that are fetched side by side, such as carousel, adverts,
 * menus, notices and products. `pageInit` starts `load` and lets the greeting with terms and
 * notices follow; `afterFromPageBack` makes up for a greeting still due and loads again what
 * failed or grew old. `isDrawn` and `isWhole` take the screen from placeholders to the first cards
 * and then to the full lists. When the trade in use changes, `parts` becomes a new object, and by
 * that late answers for the former one are recognised.
 */
import { device } from '../../../app/device';
import { entryParam } from '../../../app/entry';
import { isQelApp } from '../../../app/host';
import { checkTourist, outLogin } from '../../../app/login/otherLogins';
import { publish } from '../../../app/pageLoader';
import { getSuppliers, renewRelations, switchRelation } from '../../../app/relations';
import { Screen } from '../../../app/Screen';
import { actsForCompany, isDemoLogin, isStaff, orderingFor, session, tradeInUse } from '../../../app/session';
import { settings } from '../../../app/settings';
import { emptyOtherTabs } from '../../../app/shell/tabs';
import { loadDefineMenus, reloadShoppingCartCount } from '../../../app/tenant';
import { currentPage, open } from '../../../app/views';
import type { Product } from '../../../records/product';
import type { DefinedMenu } from '../../../records/session';
import type { Supplier, SupplierRow } from '../../../records/supplier';
import { followLink } from '../../../services/business/followLink';
import { openMenu } from '../../../services/business/openMenu';
import { checkVersion } from '../../../services/device/version';
import { documentPage } from '../../../services/documents/documentPages';
import { productGrid } from '../../../services/goods/productCard';
import {
  html,
  icon,
  loadFailed,
  menuGrid,
  nothing,
  oneAtATime,
  openSheet,
  painted,
  pickCell,
  slides,
  type TemplateResult,
  texts,
  toast,
} from '../../../services/ui';
import {
  type Banner,
  fetchAdverts,
  fetchCarousel,
  fetchNotices,
  fetchProducts,
  type Notice,
  openPromotions,
} from './homeRequests';
import { shortTitle } from './shortTitle';

const t = texts('pages', 'homePage');

const CAROUSEL_PERIOD = 2000;
/**
 * In milliseconds, like the other times here. On a fresh start the terms come no sooner than 1
 * second after loading, and the notices 2 seconds after the terms are settled.
 */
const GREETING_AFTER = 1000;
const NOTICES_AFTER = 2000;
/** As many as a phone shows at first. */
const FIRST_CARDS = 4;
const ALL_PRODUCTS = 'pages/products.html?dataType=allProduct';
/** How long the parts wait for each other. */
const PATIENCE = 1000;

/** What the server sends for the screen; each part is absent until it has arrived. */
interface Parts {
  carousel?: Banner[];
  upperAdverts?: Banner[];
  lowerAdverts?: Banner[];
  menus?: DefinedMenu[];
  /**
   * An empty list means there is no news and shows a line saying so; while it is absent, the line
   * stays blank.
   */
  notices?: Notice[];
  /**
   * When this is empty or absent, all products move up into the first screen.
   */
  recommended?: Product[];
  products?: Product[];
}

/** What the user comes back to is no older than this. */
const STAYS_FRESH = 300_000;

/** The dealer's first tab. What it showed stays until its successor has arrived, unless it was another supplier's. */
export class HomePageController extends Screen {
  private parts: Parts = {};
  /**
   * The trade that `parts` belongs to. `load` and `renewSuppliers` compare it with the one in use.
   */
  private shownFor = '';
  /**
   * While this is false, parts that arrive are only stored, and the placeholders stay.
   */
  private isDrawn = false;
  /** What lies below the first screen follows when that has been painted. */
  private isWhole = false;
  /**
   * Only the list of all products sets this; any other part that fails is simply left out.
   */
  private hasFailed = false;
  /**
   * When the last load began, not when it ended; 0 before the first.
   */
  private loadedAt = 0;
  /** He had gone on, or there was no answer: the greeting waits for his return. */
  private isGreetingDue = false;
  private leaveDemo = oneAtATime(outLogin);

  pageInit() {
    // Whoever acts for the company has to choose a client first, so nothing is loaded here.
    if (actsForCompany()) {
      void open('pages/chooseClient.html', undefined, { replace: true });
      return;
    }
    // `greet` takes a set flag for a return and skips its pauses; a fresh start needs them.
    this.isGreetingDue = false;
    void this.load().then(() => {
      void reloadShoppingCartCount();
      document.dispatchEvent(new Event('messageChange'));
      this.startGreeting();
    });
    void checkVersion();
    this.followEntry();
  }

  /** First the terms, then what the supplier wants everybody to read; never over another screen. */
  private greet = oneAtATime(async () => {
    const isReturn = this.isGreetingDue;
    // On a return both pauses shrink to 0, as the user has waited already.
    const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, isReturn ? 0 : time));
    const wait = () => {
      this.isGreetingDue = true;
    };
    // Due from the start, so that a failure on the way, for instance in an import, leaves the
    // greeting for the next return.
    wait();
    // Both bring what rich text takes, which is much: a user who taps at once goes first.
    await pause(GREETING_AFTER);
    const [terms, notices] = await Promise.all([
      import('./serviceTerms'),
      import('../../../services/notices/popNotices'),
    ]);
    const mayGoOn = await terms.acceptTerms();
    if (mayGoOn) await pause(NOTICES_AFTER);
    // The user may have logged out or opened another screen during the pauses, so this is looked
    // up only now.
    const isHere = session.token && currentPage()?.url === this.page.url;
    // No answer at all, or consent given when the user has already gone on: both are tried again
    // later. An answer of false ends the greeting without notices.
    if (mayGoOn === undefined || (mayGoOn && !isHere)) {
      // Home may have begun anew since.
      wait();
      return;
    }
    this.isGreetingDue = false;
    // `wait` goes along so that the notices, too, can put the greeting off until the next return.
    if (mayGoOn) await notices.loadPopNotices(wait);
  });

  private startGreeting() {
    // A failed greeting is only logged; the screen works without it.
    this.greet().catch((failure) => console.warn('No greeting', failure));
  }

  /** The parts are drawn together, so that nothing jumps. A slow one follows when it is there. */
  private async load() {
    this.loadedAt = Date.now();
    // For another trade everything starts from placeholders. For the same one the old parts stay
    // in view while new ones load.
    if (this.shownFor !== tradeInUse()) {
      this.parts = {};
      this.isDrawn = false;
      this.isWhole = false;
    }
    this.shownFor = tradeInUse();
    this.hasFailed = false;
    // Held locally, because `this.parts` may be replaced during a wait. Comparing the two tells
    // whether this load still counts.
    const { parts } = this;
    const show = async <Name extends keyof Parts>(name: Name, loading: Promise<Parts[Name]>) => {
      // An answer of undefined keeps what was there, so a failed refresh doesn't empty a part.
      parts[name] = (await loading) ?? parts[name];
      if (parts !== this.parts) return;
      // Failed means there are no products to show, not even earlier ones. An empty list counts as
      // loaded.
      if (name === 'products') this.hasFailed = !parts.products;
      // Before the first drawing `load` itself draws all parts at once; later each part shows
      // itself as it arrives.
      if (this.isDrawn) this.update();
    };
    const arrived = Promise.all([
      show('carousel', fetchCarousel()),
      show('upperAdverts', fetchAdverts(1)),
      show('lowerAdverts', fetchAdverts(2)),
      show('menus', fetchMenus()),
      show('recommended', fetchProducts(true)),
    ]);
    // Requested together with the others but not part of `arrived`: the first screen waits for it
    // only if nothing is recommended.
    const products = show('products', fetchProducts(false));
    // What is recommended fills the first screen.
    const firstScreen = arrived.then(() => (parts.recommended?.length ? undefined : products));
    // If all is there after 400 ms, the screen is drawn then. If one part takes 3 seconds, the
    // rest is drawn after 1 second and that part follows through `show`.
    await Promise.race([firstScreen, new Promise((resolve) => setTimeout(resolve, PATIENCE))]);
    if (parts !== this.parts) return;
    this.isDrawn = true;
    this.update();
    // Their line has its room already.
    void show('notices', fetchNotices());
    // Not waited for. It may begin a load for another trade, which is why `parts` is compared
    // again further down.
    void this.renewSuppliers();
    // The long lists come only after the first cards have been painted, so that they don't hold
    // those up.
    await painted();
    if (parts !== this.parts) return;
    this.isWhole = true;
    this.update();
  }

  /** A dealer without a supplier may have one now: then the screen is loaded for it. */
  private async renewSuppliers() {
    if (!(await renewRelations())) return;
    // If the trade is still the same, only the supplier line can differ and a redraw is enough;
    // otherwise all parts have to be fetched again.
    if (this.shownFor === tradeInUse()) this.update();
    else await this.load();
  }

  /** The address may name a document to open once. It needn't be one of the customer for whom a manager orders. */
  private followEntry() {
    const number = entryParam('voucherno');
    if (!number || session.qzOrderId || session.isAgentOrder) return;
    // Set before anything opens, so that a later `pageInit` with the same address doesn't open the
    // document again. A type that isn't known below uses up the one chance too.
    session.qzOrderId = true;
    const type = entryParam('type');
    if (type === 'orderdetail') void open(documentPage('order', number));
    else if (type === 'paydetail') void open(documentPage('payment', number));
  }

  afterFromPageBack() {
    if (this.isGreetingDue) this.startGreeting();
    // Back after 4 minutes, the user finds the screen as it was; after 6 it loads again, with the
    // old parts in view meanwhile if the trade is the same.
    if (this.hasFailed || Date.now() - this.loadedAt > STAYS_FRESH) void this.load();
  }

  view() {
    return html`
      ${this.head()}
      <div class="page-content home">${this.isDrawn ? this.content() : waiting()}</div>
      ${isDemoLogin() ? html`<button class="demo-exit" @click=${this.leaveDemo}>${t('退出')}</button>` : nothing}`;
  }

  /**
   * All products wait for `isWhole` only when recommended ones fill the first screen. Without
   * those they are shown at once, as a list, an error or placeholders.
   */
  private content(): TemplateResult {
    const { upperAdverts, lowerAdverts, recommended } = this.parts;
    return html`
      ${this.carouselSlides()} ${this.advertSlot(upperAdverts)} ${this.menuGrid()} ${this.noticeLine()}
      ${this.advertSlot(lowerAdverts)}
      ${this.section(t('为您甄选'), recommended, 'pages/products.html?dataType=advProduct')}
      ${this.isWhole || !recommended?.length ? this.allProducts() : nothing}
      <button class="link home-all" @click=${() => open(ALL_PRODUCTS)}>${t('查看全部商品')}</button>`;
  }

  private allProducts() {
    const { products } = this.parts;
    if (this.hasFailed) return loadFailed(() => this.load());
    return products ? this.section(t('全部商品'), products, ALL_PRODUCTS) : waitingProducts();
  }

  private head(): TemplateResult {
    const openMessages = () => open('pages/messageCenter.html');
    const chooseCustomer = () => open('pages/chooseClient.html?click=true');
    const search = () => open('pages/products.html?from=search');
    const messages = html`
      <button class="navbar-link home-messages" aria-label=${t('消息')} @click=${openMessages}>
        ${icon('bell')}<count-badge id="spanMsgMark" of="messages" dot></count-badge>
      </button>`;
    const customers = html`
      <button class="navbar-link" aria-label=${t('切换客户')} @click=${chooseCustomer}>${icon('users-round')}</button>`;
    const isCloud = settings.runtime.env === 'q9x';
    return html`
      <header class="home-head">
        ${this.supplierLine()}
        <div class="home-tools">
          <button class="searchbar-box" @click=${search}>${icon('search')}<span>${t('商品名称/编码/条形码')}</span></button>
          <button class="navbar-link" aria-label=${t('扫一扫')} @click=${this.scan}>${icon('scan-line')}</button>
          ${isStaff() ? customers : isCloud ? nothing : messages}
        </div>
      </header>`;
  }

  /** The supplier in use; a manager sees for whom he orders. */
  private supplierLine() {
    if (session.isAgentOrder) return html`<div class="home-supplier"><span>${orderingFor()}</span></div>`;
    const suppliers = getSuppliers();
    // A supplier with organisations counts as one row for each of them, any other as a row itself:
    // one with 2 and one without give 3 rows.
    const rows = suppliers.flatMap((supplier): SupplierRow[] => supplier.orgs ?? [supplier]);
    const inUse = rows.find((row) => row.agentRelationId === session.context?.currentRelationId);
    if (rows.length === 0) return nothing;
    // The relation in use may have ended meanwhile.
    const name = html`<span>${inUse?.bizName ?? t('选择供应商')}</span>`;
    // Plain text only if the single row is already in use. A single row that isn't in use still
    // needs the button, or it couldn't be chosen.
    return inUse && rows.length === 1
      ? html`<div class="home-supplier">${name}</div>`
      : html`<button class="home-supplier" @click=${() => this.chooseSupplier(suppliers)}>${name}${icon('chevron-down')}</button>`;
  }

  private chooseSupplier(suppliers: Supplier[]) {
    const choose = (row: SupplierRow) => {
      layer.close();
      // Without a switch the other tabs and this screen stay as they are. After one they would
      // still show the former supplier's data, so the tabs are emptied and the page is opened
      // anew.
      if (!switchRelation(row.agentRelationId)) return;
      emptyOtherTabs();
      void open(this.page.url, undefined, { alone: true });
    };
    const node = (row: SupplierRow, name: string) => {
      const chosen = row.agentRelationId === session.context?.currentRelationId;
      return pickCell({ key: row, name, chosen }, () => choose(row));
    };
    const group = ({ bizName, orgs = [] }: Supplier) => html`
      <h3 class="home-group">${bizName}</h3>
      ${orgs.map((row) => node(row, row.orgName ?? row.bizName))}`;
    const layer = openSheet({
      title: () => t('选择供应商'),
      content: () => html`${suppliers.map((one) => (one.orgs ? group(one) : node(one, one.bizName)))}`,
    });
  }

  private carouselSlides() {
    const { carousel } = this.parts;
    if (!carousel?.length) return nothing;
    const pictures = carousel.map((banner) => picture(banner, () => this.follow(banner)));
    return html`<div class="home-carousel">${slides(pictures, { every: CAROUSEL_PERIOD })}</div>`;
  }

  private advertSlot(adverts: Banner[] = []) {
    if (adverts.length === 0) return nothing;
    const pictures = adverts.map((banner) => picture(banner, () => openPromotions(banner)));
    // Without this setting all adverts stand in the slot together and don't move.
    const swiper = settings.runtime.promotionSwiper;
    return html`<div class="home-adverts">${swiper ? slides(pictures, { every: swiper.autoplay }) : pictures}</div>`;
  }

  private menuGrid() {
    const { menus } = this.parts;
    if (!menus?.length) return nothing;
    const isPicture = (address = '') => /^(https?:|\/)/.test(address);
    return menuGrid(
      menus.map((menu) => ({
        name: menu.name,
        picture: isPicture(menu.imgClass) ? menu.imgClass : undefined,
        tapped: () => openMenu(menu),
      })),
    );
  }

  private noticeLine() {
    const { notices } = this.parts;
    const rows = notices?.length === 0 ? [{ id: 0, title: t('暂无头条') }] : (notices ?? []);
    const line = (notice: Notice) => html`
      <button class="home-notice" @click=${() => this.openNotice(notice)}>${shortTitle(notice.title)}</button>`;
    const openAll = () => open('pages/noticeList.html');
    // The first line follows the last one.
    const lines = rows.length > 1 ? [...rows, rows[0]!] : rows;
    // `--lines` counts the notices without the repeated first one: 3 of them give 4 lines and a
    // value of 3. A single notice doesn't move.
    return html`
      <div class="home-notices">
        ${icon('megaphone')}
        <div class="home-ticker ${lines.length > 1 ? 'moving' : ''}" style="--lines:${rows.length}">
          <div><div>${lines.map(line)}</div></div>
        </div>
        ${notices?.length ? html`<button class="link" @click=${openAll}>${t('全部')}</button>` : nothing}
      </div>`;
  }

  private section(title: string, products: Product[] | undefined, more: string) {
    // A part that is absent or empty takes its heading with it.
    if (!products?.length) return nothing;
    // Of 20 products the first 4 are drawn until `isWhole` is set, then all.
    return html`
      <section class="home-section">
        <h2>${title}<button class="link soft" @click=${() => open(more)}>${t('更多')}${icon('chevron-right')}</button></h2>
        ${productGrid(this.isWhole ? products : products.slice(0, FIRST_CARDS))}
      </section>`;
  }

  /**
   * Type 1 leads to a link and type 2 to promotions; a banner of another type does nothing when
   * tapped.
   */
  private follow(banner: Banner) {
    if (banner.carouselType === 1) followLink(banner.redirectUrl);
    else if (banner.carouselType === 2) void openPromotions(banner, 'carousel');
  }

  private openNotice(notice: Notice) {
    if (checkTourist() || !notice.noticeType) return;
    if (notice.noticeType === 'URL') followLink(notice.url);
    else void open(`pages/noticeDetail.html?id=${notice.id}`);
  }

  private scan = async () => {
    if (device.scan && !isQelApp()) await device.scanAndOpen();
    else toast(t('请在App或微信公众号中使用该功能！'), 'tips');
  };
}
publish({ HomePageController });

const waitingProducts = (): TemplateResult => html`
  <div class="product-grid" aria-hidden="true">
    ${Array.from({ length: 4 }, () => html`<div class="skeleton home-waiting"></div>`)}
  </div>`;

/** Stands for the whole screen until it can be drawn. */
const waiting = (): TemplateResult => html`
  <div class="home-carousel skeleton"></div>
  <div class="menu-grid skeleton home-waiting"></div>
  ${waitingProducts()}`;

/**
 * The button carries the label, so the picture's `alt` is empty and isn't read out as well. An
 * empty `memo` also falls back to "广告".
 */
const picture = (banner: Banner, tapped: () => void): TemplateResult => html`
  <button class="home-banner" aria-label=${banner.memo || t('广告')} @click=${tapped}>
    <img src=${banner.imageUrl} alt="" loading="lazy" decoding="async" />
  </button>`;

/**
 * Undefined stands for a failed load, whereupon `show` keeps the earlier menus. A tenant without a
 * "mobileNavigation" menu gives an empty list, and the grid disappears.
 */
async function fetchMenus(): Promise<DefinedMenu[] | undefined> {
  if (!(await loadDefineMenus())) return undefined;
  return session.context?.defineMenus?.find((menu) => menu.code === 'mobileNavigation')?.children ?? [];
}
