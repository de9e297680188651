/*
 * Draws a list of products with its search, sort and filter controls, and reloads it as the user
 * changes them. Each visit keeps two descriptions of the query: state, which the controls change
 * at once, and asked, which is taken from state when page 1 is fetched. A change therefore reaches
 * the rows only when the list starts over, which each handler that alters the query sees to, the
 * filter once its panel is done. The head takes brand, class and filter count from asked, so they
 * go with the last request for page 1, while keyword and sort come from state.
 */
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

/**
 * Keyed by the dataType of the query. A type without an entry gets no title, and the head then
 * puts the search box in the title's place.
 */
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

/** One visit to the list, with all that the user has chosen and found. */
class Visit {
  /**
   * Both callbacks look up this.state and this.changed when they are called, so a handler may
   * replace the whole state object and the next page 1 still sees it.
   */
  readonly list = new PagedList<Product>(
    (page) => this.fetchPage(page),
    () => this.changed(),
    productKey,
  );
  /** What the rows on the screen were asked for with. The next pages go on with it. */
  asked = { url: '', params: {}, filter: emptyFilter() };
  readonly searchBox = new SearchBox(() => this.changed());
  inColumns = false;
  /**
   * Stays false until the user picks from the menu. A list opened as promotionProducts thus shows
   * the default label on the first button, not the short name of that kind.
   */
  kindIsChosen = false;

  constructor(
    public state: ListState,
    private readonly changed: () => void,
  ) {}

  private async fetchPage(page: number) {
    // Only page 1 reads the state. If page 2 did so too, a filter changed while its panel is still
    // open would mix the rows of two different queries.
    if (page === 1) {
      const url = endpointOf(this.state.kind, option('QUICKADDCARTWITHSIGNSKU') === true);
      this.asked = { url, params: listParameters(this.state), filter: this.state.filter };
    }
    const { url, params } = this.asked;
    return fetchPage<Product>({ url, params: { ...params, currentPage: page }, page, pageSize: PAGE_SIZE });
  }
}

/** The dealer's product list: of all products, a class, a brand, a search or his own. */
export class ProductsPageController extends Screen<Visit> {
  readonly servesAll = true;

  pageInit({ query }: Page) {
    const { id, cName, keyword = '', dataType, classid, brandid, name, className } = query;
    // An id stands for a class and wins over classid, which stands for a class within a brand.
    // With classid 2 and brandid 4 the filter holds brand 4 and category 2 marked ofBrand, and
    // listParameters sends that category as cid instead of classid.
    const ofClass = id && { id, name: cName || t('已选分类') };
    const ofBrand = classid && { id: classid, name: className || t('已选分类'), ofBrand: true };
    const state = {
      kind: id ? undefined : dataType,
      keyword,
      filter: {
        ...emptyFilter(),
        brands: brandid ? [{ id: Number(brandid), name: name || t('已选品牌') }] : [],
        category: ofClass || ofBrand || undefined,
      },
    };
    // The visit has to be in place before the list loads, since view() and the handlers read
    // everything from it.
    this.visit = new Visit(state, () => this.update());
    void this.visit.list.refresh();
    void reloadShoppingCartCount();
    void prepareSkuChooser();
    if (query.from === 'search') setTimeout(() => this.focusSearch(), 300);
  }

  afterFromPageBack({ fromPage }: Page) {
    const { list, state } = this.visit;
    // A product that isn't a favourite any more is gone from them.
    const mayBeGone = state.kind === 'favoriteProduct' && fromPage?.name === 'productDetail';
    // A list whose loading failed gets another try on the way back, whichever page the user comes
    // from.
    if (mayBeGone || list.failed) void list.renew();
  }

  view() {
    const { list, inColumns } = this.visit;
    // Where it covers neither a price nor a button.
    const cartPlace = inColumns ? '' : session.showImage ? 'left' : 'left in-middle';
    return html`
      ${this.head()}
      <div class="floating ${cartPlace}">
        <to-top></to-top>
        <button class="float-button" aria-label=${t('购物车')} @click=${() => open('pages/scart.html')}>
          ${icon('shopping-cart')}<count-badge of="cart"></count-badge>
        </button>
      </div>
      ${pagedContent({
        list,
        rows: (products) => (inColumns ? productGrid(products) : productRows(products, buy)),
        empty: this.emptyNote(),
        loading: waiting(),
      })}`;
  }

  private head(): TemplateResult {
    const { query } = this.page;
    const { list, state, asked, searchBox } = this.visit;
    const { keyword } = state;
    // Brand 山泉 and class 饮料 give "山泉 · 饮料"; if one is missing, the other stands without the dot.
    const within = [this.brandName(), asked.filter.category?.name].filter(Boolean).join(' · ');
    // A list opened by id ignores dataType here just as pageInit does, so the title can't name a
    // kind that isn't shown.
    const title = query.id ? undefined : titles[query.dataType]?.();
    const layout = list.rows?.length ? this.layoutButton() : nothing;
    const clear = () => this.clearSearch();
    // Such a list has neither a search field nor a sort bar, only a chip with which the present
    // search can be cleared.
    if (query.nosort === 'yes') {
      const chip = searchChip([within, keyword], clear);
      return html`
        ${navbar({ title: title ?? t('商品列表'), right: layout })}
        ${chip ? html`<div class="searchbar">${chip}</div>` : nothing}`;
    }
    const box = searchBox.view({ keyword, within, search: (text) => this.search(text), clear });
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
    // Compared as text, because the filter holds numbers and the query may hold a string: [4]
    // gives "4" and matches brandid 4, while [4, 12] gives "4,12" and an empty choice gives "",
    // which don't.
    const brandIds = this.visit.asked.filter.brands.map(({ id }) => id);
    return brandid && brandIds.join() === String(brandid) ? name : undefined;
  }

  private layoutButton(): TemplateResult {
    const { visit } = this;
    // Changes only how the loaded rows are drawn, so a redraw is enough and nothing is requested.
    const change = () => {
      visit.inColumns = !visit.inColumns;
      this.update();
    };
    return html`
      <button class="navbar-link" aria-label=${visit.inColumns ? t('列表显示') : t('大图显示')} @click=${change}>
        ${visit.inColumns ? icon('list') : icon('layout-grid')}
      </button>`;
  }

  private sortBar(): TemplateResult {
    const { state, asked, kindIsChosen } = this.visit;
    const { kind, sort } = state;
    // Undefined until the menu has been used; the button then falls back to its default label.
    const chosen = kindIsChosen ? kinds().find((item) => item.kind === kind) : undefined;
    const filters = countChoices(asked.filter);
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
    // A search without a hit gets another note than a list that has nothing to show.
    const { keyword, kind } = this.visit.state;
    return keyword || kind === 'searchProduct'
      ? empty({ icon: icon('search-x'), text: t('没有查找到商品哦~') })
      : empty({ icon: icon('package-open'), text: t('暂无商品，敬请期待哦！') });
  }

  private focusSearch() {
    // The ?. covers a head without a search field, as with nosort.
    this.page.container.querySelector<HTMLInputElement>('[type=search]')?.focus({ preventScroll: true });
  }

  private search(keyword: string) {
    const { state, list } = this.visit;
    state.keyword = keyword;
    void list.restart();
  }

  private clearSearch() {
    const { visit } = this;
    // Drops the keyword and the class, but keeps specifications and parameters. The brands go only
    // if brandName() still gives a name: opened with the named brand 4, a choice of [4] is
    // emptied, while [4, 12] stays.
    const filter = { ...visit.state.filter, category: undefined };
    visit.state = this.brandName()
      ? { ...visit.state, keyword: '', filter: { ...filter, brands: [] } }
      : { ...visit.state, keyword: '', filter };
    void visit.list.restart();
  }

  private sort(order: Sort['order']) {
    const { state, list } = this.visit;
    // Works on the previous sort, so its direction carries over even when the other key is tapped.
    state.sort = nextSort(state.sort, order);
    void list.restart();
  }

  /**
   * An arrow property, because sortBar hands over the bare function and this must still be the
   * controller. The visit is held in a local, so a choice made after the wait goes to the visit
   * whose menu was opened.
   */
  private chooseKind = async ({ currentTarget }: Event) => {
    const { visit } = this;
    const all = kinds();
    // No kind counts as allProduct, index 0. A kind that the menu doesn't offer, such as
    // favoriteProduct, gives -1, so no entry is in force.
    const inForce = all.findIndex(({ kind }) => kind === (visit.state.kind ?? 'allProduct'));
    const chosen = await menuAt(
      currentTarget as Element,
      all.map(({ name }) => name),
      inForce,
    );
    // Compared with undefined, since the first entry has index 0 and a plain truth test would
    // throw that choice away.
    if (chosen === undefined) return;
    visit.kindIsChosen = true;
    // The sort is dropped, which also lights up the first button again; keyword and filter stay in
    // force.
    visit.state = { ...visit.state, kind: all[chosen]!.kind, sort: undefined };
    void visit.list.restart();
  };

  private openFilter = () => {
    const { visit } = this;
    // Only stores the filter. The rows and the count on the button keep to the old one until done
    // starts the list over.
    const change = (changed: ProductFilter) => {
      visit.state.filter = changed;
    };
    openProductFilter({ filter: visit.state.filter, change, done: () => visit.list.restart() });
  };
}
// The constant below has no value yet at this point, so a screen drawn synchronously from here
// would throw on reaching it.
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
