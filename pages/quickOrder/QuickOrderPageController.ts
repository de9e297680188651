/*
 * Lets the dealer pick quantities from product lists and order them together or put them into the
 * cart. Tab, keyword, class and presale decide what fetchPage asks for, and changing one of them
 * restarts the list. The selection is also kept in the cache, from which it is read when the page
 * begins and when the dealer comes back. It never should hold stock and presale goods together, so
 * crossing between them clears it. Slow loads compare the list they began with to the current one
 * and drop their result if pageInit has made a new one.
 */
import { cache } from '../../app/cache';
import { checkTourist } from '../../app/login/otherLogins';
import { option } from '../../app/options';
import { publish } from '../../app/pageLoader';
import type { Page } from '../../app/Screen';
import { orderingFor } from '../../app/session';
import { open } from '../../app/views';
import type { ProductClass, SkuLineItem } from '../../records/product';
import type { QuantityProblem } from '../../records/quantityPair';
import { codesWait } from '../../services/business/codeList';
import { fetchClasses, fetchHotClasses } from '../../services/goods/catalogueRequests';
import { addToCart, orderAtOnce } from '../../services/goods/orderRequests';
import { currencyInUse, currencySign, pricesShown, stockMark } from '../../services/goods/productView';
import { ClassChoice } from '../../services/goods/quick/ClassChoice';
import { QuickScreen } from '../../services/goods/quick/QuickScreen';
import { type PickedSku, QuickSelection } from '../../services/goods/quick/QuickSelection';
import { type QuickProduct, rowKey } from '../../services/goods/quick/quickProducts';
import { pickedRows, type QuickLook, quickRows } from '../../services/goods/quick/quickRows';
import { SearchBox } from '../../services/goods/SearchBox';
import { chosenListButton, totalBar } from '../../services/goods/totalBar';
import {
  confirm,
  empty,
  html,
  icon,
  type Layer,
  type ListPage,
  nothing,
  oneAtATime,
  openSheet,
  PagedList,
  pagedContent,
  segments,
  sideLinks,
  texts,
  toast,
  when,
} from '../../services/ui';
import {
  fetchPresaleProducts,
  fetchPresales,
  fetchProducts,
  type Presale,
  type QuickTab,
  quickTabs,
} from './quickLists';

const t = texts('pages', 'quickOrderPage');

/** Pages that the dealer opens from his list and that leave it as it is. */
const HARMLESS_PAGES = ['productDetail', 'scanCodeList'];

/** The dealer's third tab: he taps quantities down a list and orders them all at once. */
export class QuickOrderPageController extends QuickScreen {
  private tab: QuickTab = 'recentBuy';
  private keyword = '';
  private list!: PagedList<QuickProduct>;
  private searchBox!: SearchBox;
  /** Stand before the classes, also where those could not be loaded. */
  private hot: ProductClass[] = [];
  /**
   * While this is undefined, choosing the tab of all products or coming back to it loads the
   * classes.
   */
  private classes?: ProductClass[];
  private classChoice!: ClassChoice;
  /**
   * Kept while the presales are asked for again, so their column can stay until the new reply is
   * in.
   */
  private presales?: Presale[];
  private presale?: Presale;
  /** Asked for again whenever their tab comes into view. */
  private presalesRead?: Promise<boolean>;
  /**
   * Set only while the sheet with the picked goods is open.
   */
  private panel?: Layer;

  /**
   * Both actions go through send, so the items are collected when the action runs and not when the
   * bar was drawn.
   */
  private readonly order = oneAtATime(() => this.send((items) => orderAtOnce(items, { arePicks: true })));
  private readonly addAll = oneAtATime(() => this.send((items) => this.putIntoCart(items)));

  /**
   * Sets the fields anew because the same instance can begin again, and initialisers run just
   * once. The list comes last: its first fetch reads tab, keyword and class, which must be in
   * place by then.
   */
  pageInit() {
    this.tab = 'recentBuy';
    this.keyword = '';
    this.hot = [];
    this.classes = undefined;
    this.presales = undefined;
    this.presale = undefined;
    this.presalesRead = undefined;
    this.opened = undefined;
    this.searchBox = new SearchBox(() => this.update());
    this.resetClass();
    this.readSelection();
    // The page begins with goods from stock, which can't be ordered together with those of a presale.
    if (this.selected.isPresale) this.clear();
    this.list = new PagedList(
      (page) => this.fetchPage(page),
      () => this.update(),
      rowKey,
    );
    void this.list.refresh();
  }

  /** The dealer may have ordered meanwhile, here or in another tab. */
  afterFromPageBack({ fromPage }: Page) {
    this.readSelection();
    this.update();
    // A failed list is loaded again whichever page was in front. Otherwise the name decides: after
    // productDetail the rows stay, while after a page without a name, taken as '', they are loaded
    // again.
    if (this.list.failed || !HARMLESS_PAGES.includes(fromPage?.name ?? '')) {
      this.presalesRead = undefined;
      void this.list.comeBack();
    }
    if (this.tab === 'all' && !this.classes) void this.loadClasses();
  }

  /** It outlives the page, until it has been ordered or somebody else orders here. */
  private readSelection() {
    // A new selection isn't stored here; it gets into the cache with the first selectionChanged.
    this.selected = (cache.get('sanOrderProcuts') as QuickSelection | undefined) ?? new QuickSelection();
  }

  /**
   * A new ClassChoice is how the chosen class is dropped. Its callbacks look up the list when they
   * are called, which is why pageInit can make it before the list exists. The first loads rows
   * again, the second only redraws.
   */
  private resetClass() {
    this.classChoice = new ClassChoice(
      () => this.list.restart(),
      () => this.update(),
    );
  }

  /**
   * Undefined means that the page could not be loaded. Having no presale at all is no failure and
   * gives an empty page with a total of 0.
   */
  private async fetchPage(page: number): Promise<ListPage<QuickProduct> | undefined> {
    const { tab, keyword } = this;
    if (tab !== 'advance') return fetchProducts(tab, page, { keyword, classid: this.classChoice.id });
    // All pages share one promise, so page 2 doesn't ask for the presales again. this.presale may
    // be read only after the wait, because readPresales is what sets it.
    this.presalesRead ??= this.readPresales();
    if (!(await this.presalesRead)) return undefined;
    return this.presale ? fetchPresaleProducts(this.presale, page, keyword) : { rows: [], total: 0 };
  }

  private async readPresales(): Promise<boolean> {
    const { list } = this;
    const presales = await fetchPresales();
    // The page may have begun anew meanwhile, for somebody else.
    if (list !== this.list) return false;
    // Without this, the promise that has resolved to false would stay and every further attempt
    // would fail without asking.
    if (!presales) {
      this.presalesRead = undefined;
      return false;
    }
    // Found by id but taken from the new reply, because column compares presales by identity. With
    // 7 chosen and a reply of 5 and 7, 7 stays chosen; if only 5 comes, 5 is chosen and presale
    // picks are cleared.
    const current = presales.find(({ id }) => id === this.presale?.id);
    // What was picked in one that has ended can't be ordered any more.
    if (!current && this.selected.isPresale) this.clear();
    this.presales = presales;
    this.presale = current ?? presales[0];
    return true;
  }

  private async loadClasses() {
    const { list } = this;
    const [hot, classes] = await Promise.all([fetchHotClasses(), fetchClasses()]);
    if (list !== this.list) return;
    // An invented parent with id 0 gives the popular classes one entry of their own in the column;
    // without any, the entry is left out.
    this.hot = hot.length > 0 ? [{ id: 0, iDepth: 1, cName: t('热门分类'), lsChildClass: hot }] : [];
    this.classes = classes;
    this.update();
  }

  /**
   * Asks only when the change crosses between presale and stock and something is picked: from
   * recentBuy to favorites the selection stays. A refusal returns before any field has changed, so
   * the old tab remains as it was.
   */
  private async chooseTab(tab: QuickTab) {
    const isPresale = tab === 'advance';
    if (isPresale !== (this.tab === 'advance') && this.selected.list.length > 0) {
      const question = t('预售商品和现货不能同时购买，确定要清空已选择商品吗？');
      const answers = { ok: t('立即清空'), cancel: t('我再想想') };
      if (!(await confirm(question, answers))) return;
      this.clear();
    }
    this.tab = tab;
    // This and the class must be reset before the restart, since fetchPage reads both: the
    // presales are then fetched anew, and a class chosen in one tab doesn't narrow the next.
    this.presalesRead = undefined;
    this.resetClass();
    if (tab === 'all' && !this.classes) void this.loadClasses();
    void this.list.restart();
  }

  /** The back key leads from all products to the first list. */
  takesBack() {
    // Neither of the two tabs is the presale one, so chooseTab puts no question here and the key
    // can be answered at once.
    if (this.tab !== 'all') return false;
    void this.chooseTab('recentBuy');
    return true;
  }

  /**
   * Picks belong to one presale, so another one empties the selection, here without a question.
   * Tapping the current one keeps the picks and only loads the list again.
   */
  private choosePresale(presale: Presale) {
    if (presale !== this.presale) this.clear();
    this.presale = presale;
    void this.list.restart();
  }

  private search(keyword: string) {
    this.keyword = keyword;
    void this.list.restart();
  }

  /**
   * A missing quantity gets no message. The minimum is named only after a tap; a quantity typed
   * too low gets the wording without the number.
   */
  protected problemText(problem: QuantityProblem, tapped: boolean, least: number): string {
    if (problem === 'missing') return '';
    if (problem === 'aboveLimit') return t('订购数量已超出限购数量');
    return tapped ? t('最小订购量不能小于{0}', least) : t('订购数量小于最小起订量');
  }

  async remove(picked: PickedSku) {
    if (!(await confirm(t('确认删除该商品?')))) return;
    this.selected.del(picked);
    this.selectionChanged();
  }

  /**
   * Every change has to end here, or the cache would miss it. When the last SKU goes, the sheet
   * closes too, as it would have nothing to show.
   */
  protected override selectionChanged() {
    cache.set('sanOrderProcuts', this.selected);
    if (this.selected.list.length === 0) this.panel?.close();
    this.update();
  }

  /**
   * Empties the selection in place and removes its cache entry, whereas selectionChanged stores
   * even an empty one. The object stays in use, and the next pick stores it again.
   */
  private clear() {
    this.selected.clear();
    cache.del('sanOrderProcuts');
    this.panel?.close();
    this.update();
  }

  private async clearAll() {
    if (await confirm(t('您确定删除全部商品?'), { title: t('确认提示') })) this.clear();
  }

  /**
   * With nothing to send there is only a notice. The request is awaited so that the promise given
   * to oneAtATime lasts as long as the request does.
   */
  private async send(request: (items: SkuLineItem[]) => Promise<unknown>) {
    if (checkTourist()) return;
    const items = this.selected.collect();
    if (items.length === 0) toast(t('请选择商品'), 'tips');
    else await request(items);
  }

  private putIntoCart(items: SkuLineItem[]) {
    // Held in a local because readSelection may replace this.selected while the request runs; the
    // marks must go to the selection from which the items came.
    const { selected } = this;
    const sent = () => {
      for (const picked of selected.list) picked.mayBeInCart = true;
    };
    return addToCart(items, { done: t('加入购物车成功'), sent });
  }

  private togglePanel() {
    if (this.panel) {
      this.panel.close();
      return;
    }
    this.panel = openSheet({
      title: () => t('已选清单包含'),
      action: () => html`<button class="link" @click=${() => this.clearAll()}>${t('全部清空')}</button>`,
      content: () => pickedRows(this.rowView(false), (picked) => this.remove(picked)),
      foot: () => this.bar(),
      // The sheet is forgotten here and not in togglePanel, because clear and selectionChanged
      // close it as well.
      closed: () => {
        this.panel = undefined;
      },
    });
  }

  /**
   * Prices need both the option and pricesShown, and stock needs its option and a display other
   * than NONE. The bar takes its decision about the total from here too, so it follows the prices
   * in the rows.
   */
  protected look(): QuickLook {
    return {
      pictures: !!option('QUICKORDERISSHOWIMG'),
      productCodes: !!option('QUICKORDERISSHOWPRODUCTCODE'),
      skuCodes: !!option('QUICKORDERISSHOWSKUCODE'),
      specs: !!option('QUICKORDERISSHOWSKUDESC'),
      prices: !!option('QUICKORDERISSHOWPRICE') && pricesShown(),
      stock: !!option('QUICKORDERISSHOWINVENTORY') && option('INVENTORYDISPLAY') !== 'NONE',
      suppliers: !!option('QUICKORDERISSHOWBIZ'),
      isMerged: !!option('QUICKORDERISMERGESKUINFO'),
      opens: true,
      mark: stockMark,
    };
  }

  /**
   * Comparing the column with nothing tells the rows whether they share the width with it.
   */
  view() {
    return html`
      ${this.head()}
      ${segments({ items: quickTabs(), value: this.tab, choose: (tab) => this.chooseTab(tab) })}
      <div class="with-side-links">
        ${this.column()}
        <div class="quick-list">
          ${this.classChoice.chips()}
          ${pagedContent({
            list: this.list,
            rows: (products) => quickRows(products, this.rowView(this.column() !== nothing)),
            empty: empty({ icon: icon('package-open'), text: t('暂无商品，敬请期待哦！') }),
          })}
        </div>
      </div>
      ${this.bar()}`;
  }

  private head() {
    const { keyword } = this;
    // Emptying the box is a search for '', so it restarts the list like any other keyword.
    const search = (text: string) => this.search(text);
    const scan = () => open('pages/scanCodeList.html', { autoOpen: true });
    return html`
      <header class="navbar search-head">
        ${this.searchBox.view({ keyword, search, clear: () => search('') })}
        <button class="navbar-link" aria-label=${t('扫码订')} @click=${scan}>
          <span class="quick-scan">${icon('scan-line')}${when(codesWait(), () => html`<span class="badge dot"></span>`)}</span>
        </button>
      </header>
      ${when(orderingFor(), () => html`<p class="quick-for">${orderingFor()}</p>`)}`;
  }

  /** What parts the list: its classes, or the presales where there are several. */
  private column() {
    // Either part may still be missing: before loading both are empty, and if only the classes
    // failed, the popular ones stand alone.
    if (this.tab === 'all') return this.classChoice.column([...this.hot, ...(this.classes ?? [])]);
    // One presale leaves nothing to choose, so the column appears from two on.
    if (this.tab !== 'advance' || !this.presales || this.presales.length < 2) return nothing;
    return sideLinks(
      this.presales.map((presale) => ({
        text: presale.name,
        isOn: presale === this.presale,
        tapped: () => this.choosePresale(presale),
      })),
    );
  }

  private bar() {
    const { selected } = this;
    const { kinds, quantity, auxQuantity } = selected.count();
    // Goes by the summed quantity and not by the kinds: one kind with quantity 0 still shows the
    // empty notice and disables the buttons.
    const isEmpty = quantity === 0;
    const counted = () => html`
      <span class="quick-whole">${t('{0}种 {1}件', kinds, quantity)}</span
      >${when(option('OPENAUXUNIT'), () => html`<wbr /><span class="quick-whole">${t('(销售数量:{0})', auxQuantity)}</span>`)}`;
    // The amount is left undefined for an empty selection or where prices aren't shown. The cart
    // button depends on its option and is absent in the presale tab, where goods can only be
    // ordered directly.
    return totalBar({
      left: chosenListButton(kinds, () => this.togglePanel()),
      amount: isEmpty || !this.look().prices ? undefined : selected.total(currencyInUse()),
      mask: `${currencySign()}*.**`,
      note: isEmpty ? t('购物清单为空') : counted(),
      button: { text: t('闪订'), tapped: this.order, disabled: isEmpty },
      other:
        option('SHOWQUICKCART') && this.tab !== 'advance'
          ? { text: t('加入购物车'), tapped: this.addAll, disabled: isEmpty }
          : undefined,
    });
  }
}
publish({ QuickOrderPageController });
