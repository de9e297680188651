import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { fetchPage } from '../../../app/query';
import { type Page, Screen } from '../../../app/Screen';
import { session } from '../../../app/session';
import { reloadShoppingCartCount } from '../../../app/tenant';
import { open } from '../../../app/views';
import type { Product } from '../../../records/product';
import { buy } from '../../../services/goods/buying';
import { prepareSkuChooser } from '../../../services/goods/chooser/openSkuChooser';
import { productGrid, productKey, productRows } from '../../../services/goods/productCard';
import { SearchBox, searchChip } from '../../../services/goods/SearchBox';
import {
  empty,
  html,
  icon,
  menuAt,
  navbar,
  nothing,
  PagedList,
  pagedContent,
  type TemplateResult,
  texts,
} from '../../../services/ui';
import { openProductFilter } from '../filter/openProductFilter';
import { countChoices, emptyFilter, type ProductFilter } from '../filter/productFilter';
import {
  endpointOf,
  type ListState,
  listParameters,
  nextSort,
  PAGE_SIZE,
  type ProductKind,
  type Sort,
} from './listParameters';

const t = texts('pages', 'productsPage');

const titles: Partial<Record<string, () => string>> = {
  favoriteProduct: () => t('收藏商品'),
  promotionProducts: () => t('促销商品'),
  historyProduct: () => t('浏览记录'),
  searchProduct: () => t('查找结果'),
  recentBuyProduct: () => t('最近订购'),
};

/** What the first button of the sort bar offers, and its own text after the choice. */
const kinds = (): { kind: ProductKind; name: string; short: string }[] => [
  { kind: 'allProduct', name: t('全部商品'), short: t('全部') },
  { kind: 'promotionProducts', name: t('只看促销商品'), short: t('促销') },
  { kind: 'advProduct', name: t('只看推荐商品'), short: t('推荐') },
  { kind: 'haveInventory', name: t('只看有货商品'), short: t('有货') },
];

/** The dealer's product list: of all products, a class, a brand, a search or his own. */
export class ProductsPageController extends Screen {
  readonly servesAll = true;
  private list!: PagedList<Product>;
  private state: ListState = { keyword: '', filter: emptyFilter() };
  /** What the rows on the screen were asked for with. The next pages go on with it. */
  private asked = { url: '', params: {}, filter: emptyFilter() };
  private searchBox = new SearchBox(() => this.update());
  private inColumns = false;
  private kindIsChosen = false;
  private shown?: HTMLElement;
  /** Visits of this address that lie below the one on the screen, as they were left. */
  private readonly below = new WeakMap<HTMLElement, object>();

  pageInit({ query, container }: Page) {
    if (this.shown && this.shown !== container) {
      const { list, state, asked, searchBox, inColumns, kindIsChosen } = this;
      this.below.set(this.shown, { list, state, asked, searchBox, inColumns, kindIsChosen });
    }
    this.shown = container;
    const { id, cName, keyword = '', dataType, classid, brandid, className } = query;
    const ofClass = id && { id, name: cName || t('已选分类') };
    const ofBrand = classid && { id: classid, name: className || t('已选分类'), ofBrand: true };
    this.state = {
      kind: id ? undefined : dataType,
      keyword,
      filter: {
        ...emptyFilter(),
        brandIds: brandid ? [Number(brandid)] : [],
        category: ofClass || ofBrand || undefined,
      },
    };
    this.searchBox = new SearchBox(() => this.update());
    this.inColumns = false;
    this.kindIsChosen = false;
    this.list = new PagedList(
      (page) => this.fetchPage(page),
      () => this.update(),
      productKey,
    );
    void this.list.refresh();
    void reloadShoppingCartCount();
    void prepareSkuChooser();
    if (query.from === 'search') setTimeout(() => this.focusSearch(), 300);
  }

  afterFromPageBack({ fromPage, container }: Page) {
    const left = this.below.get(container);
    if (left) {
      Object.assign(this, left);
      this.below.delete(container);
      // Its rows may have come meanwhile.
      this.update();
    }
    this.shown = container;
    // A product that isn't a favourite any more is gone from them.
    const mayBeGone = this.state.kind === 'favoriteProduct' && fromPage?.name === 'productDetail';
    if (mayBeGone || this.list.failed) void this.list.renew();
  }

  private async fetchPage(page: number) {
    if (page === 1) {
      const url = endpointOf(this.state.kind, option('QUICKADDCARTWITHSIGNSKU') === true);
      this.asked = { url, params: listParameters(this.state), filter: this.state.filter };
    }
    const { url, params } = this.asked;
    return fetchPage<Product>({ url, params: { ...params, currentPage: page }, page, pageSize: PAGE_SIZE });
  }

  view() {
    // Where it covers neither a price nor a button.
    const cartPlace = this.inColumns ? '' : session.showImage ? 'left' : 'left in-middle';
    return html`
      ${this.head()}
      <div class="floating ${cartPlace}">
        <to-top></to-top>
        <button class="float-button" aria-label=${t('购物车')} @click=${() => open('pages/scart.html')}>
          ${icon('shopping-cart')}<count-badge of="cart"></count-badge>
        </button>
      </div>
      ${pagedContent({
        list: this.list,
        rows: (products) => (this.inColumns ? productGrid(products) : productRows(products, buy)),
        empty: this.emptyNote(),
        loading: waiting(),
      })}`;
  }

  private head(): TemplateResult {
    const { query } = this.page;
    const { keyword } = this.state;
    const within = [this.brandName(), this.asked.filter.category?.name].filter(Boolean).join(' · ');
    const title = query.id ? undefined : titles[query.dataType]?.();
    const layout = this.list.rows?.length ? this.layoutButton() : nothing;
    const clear = () => this.clearSearch();
    if (query.nosort === 'yes') {
      const chip = searchChip([within, keyword], clear);
      return html`
        ${navbar({ title: title ?? t('商品列表'), right: layout })}
        ${chip ? html`<div class="searchbar">${chip}</div>` : nothing}`;
    }
    const box = this.searchBox.view({ keyword, within, search: (text) => this.search(text), clear });
    return html`
      ${
        title
          ? html`${navbar({ title, right: layout })}<div class="searchbar">${box}</div>`
          : html`
            <header class="navbar search-head">
              <button class="navbar-link back" aria-label=${t('返回')}>${icon('chevron-left')}</button>
              ${box}${layout}
            </header>`
      }
      ${this.sortBar()}`;
  }

  /** The brand from which the list was opened, while it shows no other one. */
  private brandName(): string | undefined {
    const { brandid, name } = this.page.query;
    return brandid && this.asked.filter.brandIds.join() === String(brandid) ? name : undefined;
  }

  private layoutButton(): TemplateResult {
    const change = () => {
      this.inColumns = !this.inColumns;
      this.update();
    };
    return html`
      <button class="navbar-link" aria-label=${this.inColumns ? t('列表显示') : t('大图显示')} @click=${change}>
        ${this.inColumns ? icon('list') : icon('layout-grid')}
      </button>`;
  }

  private sortBar(): TemplateResult {
    const { kind, sort } = this.state;
    const chosen = this.kindIsChosen ? kinds().find((item) => item.kind === kind) : undefined;
    const filters = countChoices(this.asked.filter);
    const sortButton = (order: Sort['order'], name: string) => {
      const isOn = sort?.order === order;
      const arrow = !isOn
        ? icon('chevrons-up-down')
        : sort.orderDirection === 'ASC'
          ? icon('arrow-up')
          : icon('arrow-down');
      return html`<button class="sort ${isOn ? 'on' : ''}" @click=${() => this.sort(order)}>${name}${arrow}</button>`;
    };
    return html`
      <div class="sort-bar">
        <button class="sort ${sort ? '' : 'on'}" aria-haspopup="menu" @click=${this.chooseKind}>
          ${chosen?.short ?? t('默认')}${icon('chevron-down')}
        </button>
        ${sortButton('sales', t('销量'))} ${sortButton('salePrice', t('价格'))}
        <button class="sort ${filters ? 'on' : ''}" @click=${this.openFilter}>
          ${t('筛选')}${filters ? html`<span class="sort-count">${filters}</span>` : icon('list-filter')}
        </button>
      </div>`;
  }

  private emptyNote(): TemplateResult {
    return this.state.keyword || this.state.kind === 'searchProduct'
      ? empty({ icon: icon('search-x'), text: t('没有查找到商品哦~') })
      : empty({ icon: icon('package-open'), text: t('暂无商品，敬请期待哦！') });
  }

  private focusSearch() {
    this.page.container.querySelector<HTMLInputElement>('[type=search]')?.focus({ preventScroll: true });
  }

  private search(keyword: string) {
    this.state.keyword = keyword;
    void this.list.restart();
  }

  private clearSearch() {
    const filter = { ...this.state.filter, category: undefined };
    this.state = this.brandName()
      ? { ...this.state, keyword: '', filter: { ...filter, brandIds: [] } }
      : { ...this.state, keyword: '', filter };
    void this.list.restart();
  }

  private sort(order: Sort['order']) {
    this.state.sort = nextSort(this.state.sort, order);
    void this.list.restart();
  }

  private chooseKind = async ({ currentTarget }: Event) => {
    const all = kinds();
    const inForce = all.findIndex(({ kind }) => kind === (this.state.kind ?? 'allProduct'));
    const chosen = await menuAt(
      currentTarget as Element,
      all.map(({ name }) => name),
      inForce,
    );
    if (chosen === undefined) return;
    this.kindIsChosen = true;
    this.state = { ...this.state, kind: all[chosen]!.kind, sort: undefined };
    void this.list.restart();
  };

  private openFilter = () => {
    const { filter } = this.state;
    const change = (changed: ProductFilter) => {
      this.state.filter = changed;
    };
    openProductFilter({ filter, change, done: () => this.list.restart() });
  };
}
publish({ ProductsPageController });

/** Stands for the rows while they load. */
const waiting = (): TemplateResult => html`
  <div class="product-rows" aria-hidden="true">
    ${Array.from(
      { length: 7 },
      () => html`
        <div class="product-row">
          <div class="goods-line">
            <div class="goods-picture"><div class="product-picture skeleton"></div></div>
            <div class="goods-text">
              <div class="skeleton" style="width:86%;height:16px"></div>
              <div class="skeleton" style="width:52%;height:12px;margin-top:8px"></div>
              <div class="skeleton" style="width:30%;height:18px;margin-top:auto"></div>
            </div>
          </div>
        </div>`,
    )}
  </div>`;
