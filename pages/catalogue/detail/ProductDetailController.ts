/*
 * Shows one product with its pictures, price, promotions, package and description, and leads on to
 * ordering it. Opening the page clears what was there and loads the product, which is drawn as
 * soon as it comes; promotions and package follow in a second step, as they need its ids. What the
 * server tells is kept on the controller, while the chosen tab, the folding and the list of SKUs
 * belong to the single visit. Ordering normally goes through the chooser, with or without a
 * presale; a list of SKUs on the page brings its own quantities and buttons instead.
 */
import { outsideAddress } from '../../../app/device';
import { checkTourist } from '../../../app/login/otherLogins';
import { option } from '../../../app/options';
import { loadPageFiles, publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import { actsForCompany, orderingFor } from '../../../app/session';
import { firstTab, showTab } from '../../../app/shell/tabs';
import { reloadShoppingCartCount } from '../../../app/tenant';
import { open } from '../../../app/views';
import type { ComGroupProduct } from '../../../records/comGroup';
import type { Product } from '../../../records/product';
import type { ProductPromotions } from '../../../records/promotion';
import { frames } from '../../../services/device/frames';
import { openSkuChooser } from '../../../services/goods/chooser/openSkuChooser';
import { productPrice } from '../../../services/goods/chooser/skuPrices';
import { mayBuy } from '../../../services/goods/orderRequests';
import {
  detailAddress,
  masked,
  pictureSize,
  price,
  productName,
  signedMoney,
  stockMark,
  suppliersShown,
} from '../../../services/goods/productView';
import { combinationsOf, promotionTexts } from '../../../services/goods/promotions/promotionTexts';
import { combinationsRow, fetchPromotions, promotionRow } from '../../../services/goods/promotions/promotionView';
import { UnsavedForm } from '../../../services/screens/UnsavedForm';
import {
  chooseAction,
  empty,
  html,
  icon,
  loadFailed,
  navbar,
  nothing,
  oneAtATime,
  productPicture,
  segments,
  showPictures,
  skeletonRows,
  slides,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { richText } from '../../../services/ui/richText';
import { fetchPackage, fetchProduct, setFavourite } from './productRequests';
import { type Quantities, SkuList } from './SkuList';

const t = texts('pages', 'productDetail');

/** More promotions than these are folded, and so many of them are shown then. */
const FEW_PROMOTIONS = 4;
/**
 * Smaller than the limit above, so that unfolding is worth a tap: from five rows on, at least two
 * are hidden.
 */
const SHOWN_PROMOTIONS = 3;

/**
 * Only a status of 0 takes a product off sale; an absent one counts as on sale.
 */
const isOnSale = ({ iStatus }: Product) => iStatus !== 0;

/**
 * What each opening has for itself, unlike the fields of the controller.
 */
interface Visit {
  tab: 'description' | 'parameters';
  /** Whether all promotions are shown. */
  unfolded: boolean;
  /** Absent unless a tenant's script asks for it. */
  skuList?: SkuList;
}

/**
 * One product, with everything that leads to its order. Where it has been opened again on top of its own page, both share
 * what the server tells of it.
 */
export class ProductDetailController extends Screen<Visit> {
  readonly servesAll = true;
  private product?: Product;
  private failed = false;
  private promotions: ProductPromotions = {};
  private package: ComGroupProduct[] = [];
  /** The presale that was chosen last, until the product is opened again. */
  private presaleId?: number;
  /**
   * Belongs to the controller, not to the visit: each SkuList made here is handed the same form.
   */
  private readonly unsaved = new UnsavedForm<Quantities>();
  /**
   * The new state is worked out from the old one, so a second run before the first is answered
   * would ask for the same state again.
   */
  private readonly favour = oneAtATime(() => this.toggleFavourite());

  pageInit({ query }: Page) {
    // Menus hold addresses of the web site, which names a product this way.
    query.pid ??= query.id;
    // A new visit also drops a list of SKUs, so listSkus() has to be called after this.
    this.visit = { tab: 'description', unfolded: false };
    this.product = undefined;
    this.promotions = {};
    this.package = [];
    this.presaleId = undefined;
    void this.load();
    void reloadShoppingCartCount();
  }

  /** For a tenant's script: all SKUs stand on the page, each with its own quantity, and nothing has to be chosen. */
  listSkus() {
    const { query } = this.page;
    // The list needs both ids. Without them nothing changes, and the product is ordered through
    // the chooser.
    if (!query.pid || !query.bizProductId) return;
    this.visit.skuList = new SkuList(query, this.unsaved, () => this.update());
    this.update();
  }

  afterFromPageBack() {
    this.visit.skuList?.keep();
  }

  beforeRemove(page: Page) {
    // When a page other than the current one goes, the form stays open, as the current page still
    // uses it.
    if (page === this.page) this.unsaved.close();
  }

  /**
   * Loads in two steps, so that the product can be read while its promotions are still on their
   * way. A missing product ends it after the first, and waiting() then offers another try.
   * Promise.all holds the second drawing back until promotions, package and page files are all
   * there, so the blocks between the head and the texts appear together.
   */
  private async load() {
    const { query } = this.page;
    this.failed = false;
    const product = await fetchProduct(query.pid, query.bizProductId);
    this.product = product;
    this.failed = !product;
    this.update();
    if (!product) return;
    const { id: productId, bizId, bizProductId } = product;
    const [promotions, parts] = await Promise.all([
      fetchPromotions({ productId, bizId, bizProductId }),
      fetchPackage(product),
      loadPageFiles('pages/product.html'),
    ]);
    this.promotions = promotions ?? {};
    this.package = parts;
    this.update();
  }

  /**
   * The product is held from the start, so that the answer marks the one that was tapped even if
   * another has been loaded by then. The star changes only after the server has agreed.
   */
  private async toggleFavourite() {
    const product = this.product!;
    if (!(await setFavourite(product, !product.bFavorited))) return;
    product.bFavorited = !product.bFavorited;
    this.update();
  }

  /**
   * Without an argument the last presale applies again: after presale 7, the specification row
   * opens the chooser with 7. Passing undefined has the same effect, because it calls up the
   * default. The product is copied, so that the presale of this opening isn't written into the
   * shared one.
   */
  private async choose(presaleId = this.presaleId) {
    this.presaleId = presaleId;
    await openSkuChooser({ ...this.product!, currentPreSaleId: presaleId });
  }

  private async order() {
    if (checkTourist()) return;
    // Has to be cleared here, as choose() can't be told by an argument that no presale is meant.
    this.presaleId = undefined;
    await this.choose();
  }

  private async orderInPresale() {
    if (checkTourist()) return;
    const presales = this.product!.lsPresales ?? [];
    const actions = presales.map(({ id, name }) => ({ text: name, value: id }));
    // A single presale needs no question. When the menu gives no answer, nothing is opened and the
    // earlier presale stays.
    const presaleId = presales.length === 1 ? presales[0]!.id : await chooseAction(actions, t('请选择'));
    if (presaleId !== undefined) await this.choose(presaleId);
  }

  private showAlbum(first: number) {
    const pictures = this.pictures('PL');
    if (pictures.length > 0) showPictures(pictures, first);
    else toast(t('该商品无可用预览图'), 'tips');
  }

  /**
   * Falls back to the product's main picture when there is no album, and leaves out entries
   * without an address. Both sizes leave out the same ones, so the position of a slide is also its
   * position in the large view that showAlbum() opens.
   */
  private pictures(size: 'PM' | 'PL'): string[] {
    const { lsAlbums = [], imgUrl } = this.product!;
    const addresses = lsAlbums.length > 0 ? lsAlbums.map((one) => one.imgUrl) : [imgUrl];
    return addresses.flatMap((address) => (address ? pictureSize(address, size) : []));
  }

  view() {
    const { product } = this;
    const home = html`
      <button class="navbar-link" aria-label=${t('首页')} @click=${() => showTab(firstTab())}>${icon('house')}</button>`;
    return html`
      ${navbar({ title: product?.cName ?? '', note: orderingFor(), right: home })}
      <div class="floating ${this.visit.skuList ? 'left' : ''}"><to-top></to-top></div>
      <div class="page-content" @scroll=${this.scrolled}>${product ? this.content(product) : this.waiting()}</div>
      ${product && !actsForCompany() ? this.bar(product) : nothing}`;
  }

  /** The bar on top covers the pictures little by little. */
  private scrolled = ({ currentTarget }: Event) => {
    // Goes from 0 to 1 and stays there: with an album 348 high, scrolling by 150 gives 150 / 300 =
    // 0.5, and from 300 on it is 1. The value goes straight into a style property, so scrolling
    // needs no new drawing.
    const { scrollTop, firstElementChild: album } = currentTarget as HTMLElement;
    this.page.container.style.setProperty('--covered', String(Math.min(1, scrollTop / (album!.clientHeight - 48))));
  };

  private waiting() {
    // load() clears the failure before its first wait, so the update right after it already shows
    // the skeleton.
    const again = () => {
      void this.load();
      this.update();
    };
    return this.failed ? loadFailed(again) : html`<div class="skeleton detail-album"></div>${skeletonRows(4)}`;
  }

  /**
   * The album has to stay first: scrolled() takes the first child of the content for it.
   */
  private content(product: Product) {
    return html`
      ${this.album(product)}
      ${this.head(product)}
      ${this.promotionList(product)}
      ${this.choices(product)}
      ${when(this.package.length, () => this.packageBlock(product))}
      ${this.texts(product)}`;
  }

  private album(product: Product) {
    const mark = stockMark(product.productTip);
    const pictures = this.pictures('PM');
    const slide = (picture: string | undefined, index: number) => html`
      <button class="detail-picture" aria-label=${t('查看图片')} @click=${() => this.showAlbum(index)}>
        ${productPicture(picture, mark)}
      </button>`;
    // Without pictures one slide with an undefined address holds the place, and a tap on it gets
    // the message from showAlbum().
    return html`<div class="detail-album">${slides(pictures.length > 0 ? pictures.map(slide) : [slide(undefined, 0)])}</div>`;
  }

  private head(product: Product) {
    const { cName, cCode, cBarCode, oProductSub, cInventoryDisplay, fSalePrice, originalPrice } = product;
    const before = masked(originalPrice ?? 0);
    // The old price is struck through only if the option is on, it differs from the sale price,
    // and masked() leaves something to show. Comparing as text makes 100 and '100' equal, so a
    // mere difference of type doesn't look like a reduction.
    const isReduced = option('SHOWPRODUCTORIGINALPRICE') && String(fSalePrice) !== String(originalPrice) && before;
    return html`
      <section class="card detail-head">
        <div class="detail-price">
          ${price(productPrice(product))}
          ${when(isReduced, () => html`<s>${signedMoney(before)}</s>`)}
          <span>${cInventoryDisplay}</span>
        </div>
        <h2>${productName(cName)}</h2>
        ${when(oProductSub?.titleMemo, () => html`<p class="detail-memo">${oProductSub!.titleMemo}</p>`)}
        <p class="product-codes">
          <span>${t('编码：')}${cCode}</span>
          ${when(cBarCode, () => html`<span>${t('条码：')}${cBarCode}</span>`)}
        </p>
      </section>`;
  }

  private promotionList({ oUnit }: Product) {
    const combinations = combinationsOf(this.promotions);
    const openCombinations = (id: number) => open('pages/combinePromotion.html', { data: combinations, id });
    const rows = promotionTexts(this.promotions, oUnit?.cName).map(promotionRow);
    // All combinations share one row, which comes last and counts towards the limit. Three texts
    // and this row make four and are shown in full; with four texts it is the fifth, and is hidden
    // until the list is unfolded.
    if (combinations.length > 0) rows.push(combinationsRow(combinations, openCombinations));
    if (rows.length === 0) return nothing;
    const isFoldable = rows.length > FEW_PROMOTIONS;
    const toggle = () => {
      this.visit.unfolded = !this.visit.unfolded;
      this.update();
    };
    return html`
      <section class="card">
        <ul>${isFoldable && !this.visit.unfolded ? rows.slice(0, SHOWN_PROMOTIONS) : rows}</ul>
        ${when(
          isFoldable,
          () =>
            html`<button class="link detail-more" @click=${toggle}>${this.visit.unfolded ? t('收起更多') : t('展开更多')}</button>`,
        )}
      </section>`;
  }

  private choices(product: Product) {
    const { bizName, bizUrl = '', iProductLimitQuantity, iProductLimitTotalQuantity, oUnit } = product;
    // An address that doesn't begin with http: or https: gives false: the supplier's name is still
    // shown, but the row is disabled and has no arrow.
    const site = /^https?:/i.test(bizUrl) && outsideAddress(bizUrl);
    const supplier = () => html`
      <button class="cell" ?disabled=${!site} @click=${() => site && frames({ url: site, title: bizName })}>
        ${icon('store')}<span class="cell-text">${bizName}</span>${when(site, () => icon('chevron-right'))}
      </button>`;
    const limit = () => html`
      <div class="cell">${t('限购：')}${iProductLimitQuantity}/${iProductLimitTotalQuantity}${oUnit?.cName}</div>`;
    const specification = () => html`
      <button class="cell" @click=${() => this.choose()}>
        <span class="cell-text">${t('请选择颜色分类、具体规格')}</span>${icon('chevron-right')}
      </button>`;
    // Whoever may not buy, or finds the product off sale, gets neither the specification row nor
    // the list of SKUs. The list takes the place of the row, so the two don't stand together.
    const isOffered = isOnSale(product) && mayBuy();
    const rows = [
      when(suppliersShown() && bizName, supplier),
      when(iProductLimitQuantity !== undefined, limit),
      when(isOffered && !this.visit.skuList, specification),
    ].filter((row) => row !== nothing);
    return html`
      ${when(rows.length, () => html`<section class="card">${rows}</section>`)}
      ${when(isOffered && this.visit.skuList, () => this.visit.skuList!.view())}`;
  }

  private packageBlock({ id, bizId, saleOrgId }: Product) {
    const query = new URLSearchParams({ id: `${id}`, bizId: `${bizId}`, saleOrgId: `${saleOrgId ?? ''}` });
    // The first part can't be tapped and has no plus before it; the others open their own pages.
    // Where a part has no price, the text of the option stands in its place.
    const part = ({ oProduct, oSku, consumerSpending }: ComGroupProduct, index: number) => html`
      ${when(index > 0, () => icon('plus'))}
      <button class="detail-part" ?disabled=${index === 0} @click=${() => open(detailAddress(oProduct))}>
        ${productPicture(oProduct.imgUrl)}
        <span>${productName(oProduct.cName)}</span>
        ${price(oSku?.fSalePrice || String(option('PRODUCTPRICESHOW') ?? ''))}
        <small>*${consumerSpending}${oProduct.oUnit?.cName}</small>
      </button>`;
    return html`
      <section class="card">
        <button class="cell" @click=${() => open(`pages/combineList.html?${query}`)}>
          <span class="cell-text">${t('组合套餐')}</span>${icon('chevron-right')}
        </button>
        <div class="detail-package">${this.package.map(part)}</div>
      </section>`;
  }

  private texts({ oProductSub, lsProductParameters = [] }: Product) {
    const tabs = segments<Visit['tab']>({
      items: [
        { value: 'description', text: t('商品详情') },
        { value: 'parameters', text: t('商品参数') },
      ],
      value: this.visit.tab,
      choose: (tab) => {
        this.visit.tab = tab;
        this.update();
      },
    });
    const missing = empty({ icon: icon('file-text'), text: t('呃~ 暂无相关信息！') });
    // Both tabs are functions, so only the one on show is built, and both fall back to the same
    // note when there is nothing to tell.
    const description = () =>
      oProductSub?.description
        ? html`<div class="detail-description" @click=${this.tapDescription}>${richText(oProductSub.description)}</div>`
        : missing;
    const parameters = () =>
      lsProductParameters.length > 0
        ? html`
            <dl class="detail-parameters">
              ${lsProductParameters.map(({ cName, cParamValue }) => html`<dt>${cName}</dt><dd>${cParamValue}</dd>`)}
            </dl>`
        : missing;
    return html`
      <p class="detail-hint">${t('继续拖动，查看图文详情')}</p>
      <section class="card">
        ${tabs} ${this.visit.tab === 'description' ? description() : parameters()}
      </section>`;
  }

  /**
   * One listener on the wrapper serves all pictures of the description. A tap beside them gives
   * the index -1 and does nothing; a tap on the third opens the whole series at index 2.
   */
  private tapDescription = ({ target, currentTarget }: Event) => {
    const pictures = [...(currentTarget as HTMLElement).querySelectorAll('img')];
    const index = pictures.indexOf(target as HTMLImageElement);
    if (index >= 0)
      showPictures(
        pictures.map(({ src }) => src),
        index,
      );
  };

  /** What a dealer can do with it. A manager comes here by the gifts of a promotion, and has no cart. */
  private bar(product: Product) {
    const { bFavorited, lsPresales, productTip } = product;
    const presale = () => html`
      <button class="button outline" @click=${() => this.orderInPresale()}>${t('预售购买')}</button>`;
    // The list of SKUs puts its own buttons here; the usual one appears without a list, or when
    // the list gives none.
    const order = () =>
      this.visit.skuList?.buttons() ??
      html`<button class="button" @click=${() => this.order()}>${t('订购商品')}</button>`;
    const closed = (reason: string) => html`<button class="button" disabled>${reason}</button>`;
    const hasPresale = option('OPENPRESALE') && lsPresales?.length;
    // Stock counts only while the option is on, and only a tip of exactly 0 means sold out; an
    // absent one leaves the product open to orders.
    const isSoldOut = option('ORDERINVENTORYCHECK') === true && productTip === 0;
    const mark = stockMark(productTip);
    // A sold-out product with a presale keeps the presale button alone. Without one it shows the
    // stock mark on a disabled button, if there is a mark. In all other cases the order button is
    // there, next to the presale where there is one.
    const buttons = () => html`
      ${when(hasPresale, presale)} ${isSoldOut ? when(!hasPresale && mark, () => closed(mark)) : order()}`;
    return html`
      <footer class="bottom-bar detail-bar">
        <button class="detail-tool" @click=${() => open('pages/scart.html')}>
          <span>${icon('shopping-cart')}<count-badge of="cart"></count-badge></span>${t('购物车')}
        </button>
        <button class="detail-tool ${bFavorited ? 'on' : ''}" aria-pressed=${bFavorited ? 'true' : 'false'} @click=${this.favour}>
          ${icon('star')}${bFavorited ? t('已收藏') : t('收藏')}
        </button>
        ${isOnSale(product) ? when(mayBuy(), buttons) : closed(t('已下架'))}
      </footer>`;
  }
}
publish({ productDetailController: ProductDetailController });
