/*
 * Lists a supplier's products page by page, takes a quantity for each SKU and hands the picks back
 * to the opener. Each opening starts with a new selection, class choice and list, and then puts
 * back what an earlier opening left unsaved. A search or another class restarts the list, while
 * the selection lives apart from the rows, so picks outlast both. Confirming goes through missing
 * prices, collects the picks, asks what the customer may buy, and only then closes the unsaved
 * form and goes back. Answers that come after the user has moved on are dropped.
 */
import { publish } from '../../../app/pageLoader';
import { fetchPage } from '../../../app/query';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { actsForCompany, isStaff, orderingFor, pricesHidden } from '../../../app/session';
import { back, currentPage } from '../../../app/views';
import type { Product, ProductClass } from '../../../records/product';
import type { QuantityPair, QuantityProblem } from '../../../records/quantityPair';
import { fetchClasses, fetchHot } from '../../goods/catalogueRequests';
import { showProductTips } from '../../goods/productTips';
import { currencyInUse, pricesShown } from '../../goods/productView';
import { ClassChoice } from '../../goods/quick/ClassChoice';
import { QuickScreen } from '../../goods/quick/QuickScreen';
import { QuickSelection } from '../../goods/quick/QuickSelection';
import { type QuickProduct, type QuickSku, rowKey, toQuickProduct } from '../../goods/quick/quickProducts';
import { type QuickLook, quickRows } from '../../goods/quick/quickRows';
import { totalBar } from '../../goods/totalBar';
import { unitSettings } from '../../goods/unitSettings';
import { documentBelow, UnsavedForm } from '../../screens/UnsavedForm';
import {
  confirm,
  empty,
  html,
  icon,
  type ListPage,
  navbar,
  oneAtATime,
  PagedList,
  pagedContent,
  readAgain,
  searchBar,
  texts,
  toast,
  when,
} from '../../ui';
import { pickedProducts } from './pickedProducts';
import type { PickedProduct, ProductQuery } from './pickProducts';

const t = texts('services', 'commodtyList');

/** Limits are for what a customer orders himself, not for gifts and returns. */
const withoutLimit = (sku: QuickSku): QuickSku => ({ ...sku, rules: { ...sku.rules, limit: undefined } });

/** The products of a supplier, to be picked with their quantities for a document. */
export class CommodtyListController extends QuickScreen {
  private query!: ProductQuery;
  /**
   * Made anew at each opening, so its identity also tells a late reply which opening it was asked
   * for.
   */
  private list!: PagedList<QuickProduct>;
  private keyword = '';
  /** Stand before the classes, also where those could not be loaded. */
  private hot: ProductClass[] = [];
  /**
   * Undefined until loaded. As long as it is, the next tap on the class button asks for the
   * classes again.
   */
  private classes?: ProductClass[];
  private classChoice!: ClassChoice;
  private showsClasses = false;
  private readonly unsaved = new UnsavedForm<QuickSelection>();

  pageInit(page: Page) {
    this.query = page.query as ProductQuery;
    const { iAgentId, bizId, salesOrgId, type, held } = this.query;
    this.agentId = iAgentId;
    // What was left is taken here, before `typed` is called with the new and still empty
    // selection.
    const left = this.unsaved.open(documentBelow(page, iAgentId, bizId, salesOrgId, type, held));
    this.selected = new QuickSelection();
    this.unsaved.typed(this.selected);
    this.keyword = '';
    this.hot = [];
    this.classes = undefined;
    this.showsClasses = false;
    this.classChoice = new ClassChoice(
      () => this.list.restart(),
      () => this.update(),
    );
    this.list = new PagedList(
      (page) => this.fetchPage(page),
      () => this.update(),
      rowKey,
    );
    void this.list.restart();
    // The first page is still loading at this point. A pick is its own record, so it can be set
    // without a row in the list, and its price is asked for again.
    for (const picked of left?.list ?? []) {
      this.selected.set(picked, picked.quantity);
      void this.getPrice(picked);
    }
  }

  beforeRemove(page: Page) {
    // The removal of another page must not close the unsaved form of the page that is showing.
    if (page === this.page) this.unsaved.close();
  }

  private async fetchPage(page: number): Promise<ListPage<QuickProduct> | undefined> {
    const { bizId, salesOrgId, iAgentId, isShowAllProduct } = this.query;
    // The organisation goes along only with a supplier: `bizId` 11 without `salesOrgId` sends 11
    // and an empty `orgId`, while a `salesOrgId` without `bizId` sends neither. The customer is
    // named only when staff are asking.
    const params = {
      keyword: this.keyword,
      classid: this.classChoice.id,
      needPrice: true,
      ...(bizId && { bizId, orgId: salesOrgId ?? '' }),
      ...(isStaff() && { iAgentId }),
    };
    const loaded = await fetchPage<Product>({
      page,
      pageSize: 10,
      ...(isShowAllProduct
        ? { url: router.HTTP_PRODUCT_GETPRODUCTSWITHSKU, body: { ...params, status: -1 } }
        : { url: router.HTTP_PRODUCT_GETQIUCKALLPRODUCTS, params, isUnmasked: true }),
    });
    // A failed load stays undefined, so that it differs from a page without rows.
    if (!loaded) return undefined;
    const toRow = (product: Product): QuickProduct => {
      const { record, skus } = toQuickProduct(product, unitSettings());
      return { record, skus: skus.map(withoutLimit) };
    };
    return { rows: loaded.rows.map(toRow), total: loaded.total };
  }

  /**
   * The column is shown or hidden before anything is loaded, so the button answers at once.
   */
  private async toggleClasses() {
    this.showsClasses = !this.showsClasses;
    this.update();
    if (this.classes) return;
    const { list } = this;
    const [hot, classes] = await Promise.all([fetchHot(), fetchClasses()]);
    // If the screen was opened again meanwhile, `pageInit` has put another list here and emptied
    // the class fields, and this reply must not fill them.
    if (list !== this.list) return;
    // Both entries have the id 0. With a count of 120 the first reads "全部商品(120)"; a count that is
    // zero or absent is left out. The second carries the hot classes as its children.
    this.hot = [
      { id: 0, iDepth: 1, cName: hot.count ? t('全部商品({0})', hot.count) : t('全部商品') },
      { id: 0, iDepth: 1, cName: t('热门商品'), lsChildClass: hot.classes },
    ];
    this.classes = classes;
    this.update();
  }

  private search(keyword: string) {
    // Has to be set before the restart, because `fetchPage` reads the keyword from the field.
    this.keyword = keyword;
    void this.list.restart();
  }

  /**
   * A missing quantity gives no text when `tapped` is set. Any problem other than a missing
   * quantity is reported as being below the minimum, so with a `least` of 6 the text names 6.
   */
  protected problemText(problem: QuantityProblem, tapped: boolean, least: number): string {
    if (problem === 'missing') return tapped ? '' : t('请输入正确数量');
    return t('不能低于起订量{0}', least);
  }

  /** What is given away or back begins with the least that can be ordered; where there are two units, it may be less. */
  override enter(sku: QuickSku, quantity: QuantityPair) {
    // It counts as a sale only when `isOrder` and an order are both given. A SKU with a minimum of
    // 6 keeps it in a sale; otherwise, with auxiliary units switched on, `enter` gets a copy with
    // minimum 0, and the row's own rules stay as they are.
    const { isOrder, order } = this.query;
    const isSold = isOrder && order;
    const mayBeLess = unitSettings().openAuxUnit && !isSold;
    super.enter(mayBeLess ? { ...sku, rules: { ...sku.rules, minimum: 0 } } : sku, quantity);
  }

  /**
   * `isShowAllProduct` works in two places that must agree: `fetchPage` chooses the endpoint by
   * it, and here it lets invalid SKUs be taken.
   */
  protected look(): QuickLook {
    const { isOrder, isShowAllProduct } = this.query;
    return {
      pictures: true,
      productCodes: true,
      skuCodes: true,
      specs: true,
      prices: pricesShown(),
      stock: true,
      suppliers: true,
      bothUnits: true,
      takesInvalid: isShowAllProduct,
      mark: (tip) => (isOrder ? showProductTips(tip) : ''),
    };
  }

  /** A return counts with the prices that are handed back; any other document gets the server's. */
  private async isPriced(): Promise<boolean> {
    const { page, selected } = this;
    // There is something to ask only for a document that shows all products, with prices visible
    // and at least one pick without a price.
    if (!this.query.isShowAllProduct || pricesHidden() || selected.unpriced.length === 0) return true;
    await readAgain(Promise.all(selected.unpriced.map((picked) => this.fetchPrice(picked))));
    if (page !== currentPage()) return false;
    // `unpriced` is read again after the requests, so it holds just those that still have no
    // price. The set names a product once, even if several of its SKUs are concerned.
    const names = new Set(selected.unpriced.map(({ product }) => product.cName));
    return names.size === 0 || confirm(t('[{0}]该数量的单价没有查到，是否按当前单价加入？', [...names].join('、')));
  }

  /**
   * The page is remembered first and compared after the waiting, since the user may have left
   * while a request or a question was open.
   */
  private readonly confirm = oneAtATime(async () => {
    const { page } = this;
    if (!(await this.isPriced())) return;
    // Picks that are in the loaded rows come first, in the order of the rows. The set keeps the
    // first place of each object: B from the rows, then C and B from the selection, give B, C.
    const inList = (this.list.rows ?? []).flatMap(({ skus }) => skus.flatMap((sku) => this.selected.find(sku) ?? []));
    // What was picked in another search or class follows.
    const picked = [...new Set([...inList, ...this.selected.list])];
    const selectedProducts = await this.allowed(pickedProducts(picked, this.query));
    if (!selectedProducts || page !== currentPage()) return;
    // Closed only after every check has passed. If a question is declined or a request fails, the
    // picks are kept and the picking goes on.
    this.unsaved.close();
    await back({ selectedProducts });
  });

  /** Asks a manager about products that the order's customer may not buy. Answers nothing when the picking goes on. */
  private async allowed(products: PickedProduct[]): Promise<PickedProduct[] | undefined> {
    const { order } = this.query;
    // Only someone acting for the company, with an order that has a number, needs the check. In
    // other cases the products pass unchanged.
    if (!actsForCompany() || !order?.cOrderNo || products.length === 0) return products;
    const reply = await rest.postData<{ noAuthIds?: number[] | null } | null>({
      url: format(router.HTTP_PRODUCT_ORDERVALID, order.agentRelationId ?? ''),
      params: products.map(({ iProductId }) => iProductId),
      showPreloader: true,
      isRead: true,
    });
    // Without an answer nothing is handed back, as it isn't known what the customer may buy.
    if (!reply) return undefined;
    const refused = reply.data?.noAuthIds ?? [];
    const isRefused = ({ iProductId }: PickedProduct) => refused.includes(iProductId);
    if (!products.some(isRefused)) return products;
    const names = products.filter(isRefused).map(({ cName, cCode }) => `${cName}（${cCode}）`);
    const question = t('该客户对所选商品[{0}]没有权限，请确认是否加入订单？', names.join('、'));
    // Yes keeps all products, no keeps those that were not refused: of 7 and 8 with 8 refused, 7
    // goes back. If all were refused, a message is shown and the user stays on the list.
    if (await confirm(question)) return products;
    const others = products.filter((product) => !isRefused(product));
    if (others.length > 0) return others;
    toast(t('请重新选择商品！'), 'tips');
    return undefined;
  }

  view() {
    const { showsClasses, list } = this;
    const classButton = html`
      <button
        class="navbar-link"
        aria-label=${t('商品分类')}
        aria-expanded=${showsClasses ? 'true' : 'false'}
        @click=${() => this.toggleClasses()}
      >
        ${icon('layout-grid')}
      </button>`;
    return html`
      ${navbar({ title: t('商品列表'), note: orderingFor(), right: classButton })}
      ${searchBar({ value: this.keyword, entered: (text) => this.search(text) })}
      <div class="with-side-links">
        ${when(showsClasses, () => this.classChoice.column([...this.hot, ...(this.classes ?? [])]))}
        <div class="quick-list">
          ${when(showsClasses, () => this.classChoice.chips())}
          ${pagedContent({
            list,
            rows: (products) => quickRows(products, this.rowView(showsClasses)),
            empty: empty({ icon: icon('package-open'), text: t('暂无商品，敬请期待哦！') }),
          })}
        </div>
      </div>
      ${this.bar()}`;
  }

  /**
   * The amount is worked out only for an order whose prices may be shown; the kinds and pieces are
   * counted for any document.
   */
  private bar() {
    const { kinds, quantity } = this.selected.count();
    return totalBar({
      amount: this.query.isOrder && pricesShown() ? this.selected.total(currencyInUse()) : undefined,
      note: t('{0}种 {1}件', kinds, quantity),
      button: { text: t('确定'), tapped: this.confirm },
    });
  }
}
publish({ CommodtyListController });
