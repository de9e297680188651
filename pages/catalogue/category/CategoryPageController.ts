/*
 * Draws the category tab of a supplier: side links for the classes, the content of the chosen one
 * beside them, and a second view of all brands by letter. What belongs to the supplier is
 * collected in one object, what belongs to a class in another. Each request holds on to the object
 * it was started for, writes its answer there and asks for a new drawing. Choosing a link swaps
 * the class object first and then sends the requests for it. The view tells absent, failed and
 * empty parts apart by the values it finds.
 */
import { device, serverAddress } from '../../../app/device';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { tradeInUse } from '../../../app/session';
import { open } from '../../../app/views';
import type { Brand, BrandGroup, ProductClass } from '../../../records/product';
import {
  fetchBrandGroups,
  fetchClassBrands,
  fetchClasses,
  fetchHotClasses,
} from '../../../services/goods/catalogueRequests';
import {
  empty,
  html,
  icon,
  keyed,
  loadFailed,
  nothing,
  productPicture,
  segments,
  showError,
  sideLinks,
  skeletonRows,
  slides,
  type TemplateResult,
  texts,
  toast,
  watchButtons,
  when,
} from '../../../services/ui';
import { type Banner, openPromotions } from '../home/homeRequests';
import { letterIndex } from './letterIndex';
import { sectionsOf } from './sections';

const t = texts('pages', 'categoryPage');

/**
 * The name is free text and has to be encoded: with a class called A&B the parameter would
 * otherwise end at the ampersand.
 */
const openClass = ({ id, cName }: ProductClass) =>
  open(`pages/products.html?${new URLSearchParams({ id: `${id}`, cName })}`);

/** What one supplier has; each part is absent until it has arrived. */
interface Assortment {
  classes?: ProductClass[] | 'failed';
  hot?: ProductClass[];
  brandGroups?: BrandGroup[] | 'failed';
}

/** What belongs to a class: it comes after its name. */
interface ClassExtras {
  banners: Banner[];
  brands: Brand[];
}

/** The banners of a class, once their pictures are there: those that can't be shown are left out. */
async function fetchBanners(productClassId: number): Promise<Banner[] | undefined> {
  const reply = await rest.getJSON<Banner[] | null>({
    url: router.HTTP_PRODUCT_ADVERTISEMENTIMAGELIST,
    params: { advertisementPlace: 10, productClassId },
    error: showError,
  });
  // No reply differs from a reply without banners: undefined lets the caller keep what it has, an
  // empty list clears it.
  if (!reply) return undefined;
  // decode() rejects when a picture can't be loaded or read, and that drops the banner. The
  // address is read back from the picture, so that the slide asks for exactly what was loaded
  // here.
  const load = async (banner: Banner) => {
    const picture = new Image();
    picture.src = serverAddress(banner.imageUrl);
    await picture.decode();
    return { ...banner, imageUrl: picture.src };
  };
  // One broken picture must not take the others with it, as Promise.all would let it. Of three
  // banners whose second fails, the first and third remain in their order.
  const loaded = await Promise.allSettled((reply.data ?? []).map(load));
  return loaded.flatMap((banner) => (banner.status === 'fulfilled' ? banner.value : []));
}

/**
 * The dealer's second tab: all classes with their content, and all brands. A late answer goes where it belongs, whatever
 * is shown by then.
 */
export class CategoryPageController extends Screen {
  private shownFor = '';
  private showsBrands = false;
  private all: Assortment = {};
  /** The class whose content is shown; none for the hot ones. */
  private current?: ProductClass;
  private extras: ClassExtras = { banners: [], brands: [] };
  /** What has come for a class stands there at once when it is shown again. */
  private readonly known = new WeakMap<ProductClass, ClassExtras>();

  pageInit() {
    // A new object, not a cleared one: requests still under way for the former supplier hold the
    // old object and write there unseen. While the supplier stays the same, its classes remain on
    // show until loadClasses() replaces them.
    if (this.shownFor !== tradeInUse() || this.all.classes === 'failed') this.all = {};
    this.shownFor = tradeInUse();
    this.showsBrands = false;
    // The brands are not loaded here: show() asks for them when it is called for the brands and
    // finds no list.
    this.all.brandGroups = undefined;
    void this.showHot();
    void this.loadClasses();
  }

  afterFromPageBack() {
    this.show(this.showsBrands);
  }

  private async loadClasses() {
    const { all } = this;
    all.classes = (await fetchClasses()) ?? 'failed';
    this.update();
  }

  /**
   * Also the action of the first side link. Hot classes fetched earlier stand there during the
   * wait. Their brands are asked for only if nothing else was chosen meanwhile, since begin()
   * makes an extras object for the hot view that is not kept for later.
   */
  private async showHot() {
    const { all } = this;
    const extras = this.begin();
    all.hot = await fetchHotClasses();
    this.update();
    if (extras === this.extras && all.hot.length > 0) await this.loadBrands(extras, all.hot);
  }

  /**
   * A class without children has nothing to show here, so its product list opens and the current
   * class stays chosen. Otherwise begin() must run first, as both requests write into the object
   * it returns.
   */
  private showClass(chosen: ProductClass) {
    if (!chosen.lsChildClass?.length) {
      void openClass(chosen);
      return;
    }
    const extras = this.begin(chosen);
    void this.loadBanners(extras, chosen);
    void this.loadBrands(extras, [chosen]);
  }

  /**
   * Switches to a class, or to the hot ones without an argument, and returns the object its
   * answers belong in. A class shown before gets the same object again, so its banners and brands
   * stand there at once and are refreshed in place. The scrolling comes after the update, which
   * decides which side link is on.
   */
  private begin(chosen?: ProductClass): ClassExtras {
    this.current = chosen;
    this.extras = (chosen && this.known.get(chosen)) ?? { banners: [], brands: [] };
    if (chosen) this.known.set(chosen, this.extras);
    const { container } = this.page;
    watchButtons(container);
    this.update();
    container.querySelector('.class-content')?.scrollTo(0, 0);
    container.querySelector('.side-link.on')?.scrollIntoView({ block: 'center', behavior: 'smooth' });
    return this.extras;
  }

  /** They come above the classes, which stay where they are. */
  private async loadBanners(extras: ClassExtras, { id }: ProductClass) {
    const banners = await fetchBanners(id);
    if (!banners) return;
    const list = this.page.container.querySelector('.class-content');
    // Measured before the banners are drawn. At 120 in a list of 900 that grows to 1080, the new
    // position is 120 + 1080 - 900 = 300, and the same classes stay in sight. This counts on
    // update() having drawn when it returns.
    const { scrollTop = 0, scrollHeight = 0 } = list ?? {};
    extras.banners = banners;
    this.update();
    if (list && extras === this.extras) list.scrollTop = scrollTop + list.scrollHeight - scrollHeight;
  }

  private async loadBrands(extras: ClassExtras, classes: ProductClass[]) {
    extras.brands = await fetchClassBrands(classes.map(({ id }) => id));
    this.update();
  }

  /** Shows the brands or the classes. What did not come is asked for again. */
  private show(brands: boolean) {
    this.showsBrands = brands;
    if (brands && !Array.isArray(this.all.brandGroups)) void this.loadBrandGroups();
    if (!brands && this.all.classes === 'failed') this.pageInit();
    this.update();
  }

  private async loadBrandGroups() {
    const { all } = this;
    // Back to absent, so that a repeat after a failure shows waiting rows instead of the old
    // message.
    all.brandGroups = undefined;
    this.update();
    all.brandGroups = (await fetchBrandGroups()) ?? 'failed';
    this.update();
  }

  view() {
    const tabs = segments({
      items: [
        { value: false, text: t('商品分类') },
        { value: true, text: t('品牌分类') },
      ],
      value: this.showsBrands,
      choose: (brands) => this.show(brands),
    });
    return html`
      <header class="navbar category-head">
        <button class="searchbar-box" @click=${() => open('pages/products.html?from=search')}>
          ${icon('search')}<span>${t('搜索商品')}</span>
        </button>
        <button class="navbar-link" aria-label=${t('扫一扫')} @click=${this.scan}>${icon('scan-line')}</button>
      </header>
      ${tabs} ${this.showsBrands ? this.brandView() : this.classView()}`;
  }

  private classView(): TemplateResult {
    const link = (text: string, isOn: boolean, tapped: () => void) => ({ text, isOn, tapped });
    const { current } = this;
    const { classes = [] } = this.all;
    const hasFailed = classes === 'failed';
    // 'failed' is a string without map(), so it is sorted out first. Ids are compared, not
    // objects, because a reload can bring new objects while the current class is still one from
    // the old list.
    const links = hasFailed
      ? []
      : classes.map((item) => link(item.cName, item.id === current?.id, () => this.showClass(item)));
    const content = html`
      ${this.bannerSlides()}
      <div class="class-body">
        ${when(hasFailed, () => loadFailed(() => this.pageInit()))}
        ${current ? this.classContent(current) : this.hotContent()}
        ${this.brandBlock()}
      </div>`;
    // Each class has its own pictures: none of the last one stands in for them while they load.
    return html`
      <div class="with-side-links">
        ${sideLinks([link(t('热门推荐'), !current, () => this.showHot()), ...links])}
        <div class="class-content">${keyed(current, content)}</div>
      </div>`;
  }

  /**
   * Absent hot classes give waiting tiles under the heading; an empty list gives neither heading
   * nor tiles.
   */
  private hotContent(): TemplateResult {
    const { hot } = this.all;
    return html`
      <button class="cell class-all" @click=${() => open('pages/products.html?dataType=allProduct')}>
        ${icon('layout-grid')}<span class="cell-text">${t('全部商品')}</span>${icon('chevron-right')}
      </button>
      ${hot?.length === 0 ? nothing : html`<h2 class="class-heading">${t('推荐分类')}</h2>`}
      ${hot ? classTiles(hot) : waitingTiles()}`;
  }

  private bannerSlides() {
    const { banners } = this.extras;
    if (banners.length === 0) return nothing;
    return slides(
      banners.map(
        (banner) => html`
          <button class="class-banner" aria-label=${banner.memo || t('广告')} @click=${() => openPromotions(banner)}>
            <img src=${banner.imageUrl} alt="" />
          </button>`,
      ),
    );
  }

  private classContent(chosen: ProductClass) {
    return sectionsOf(chosen).map(
      ({ heading, tiles }) => html`
        <h2 class="class-heading">
          ${heading.cName}
          <button class="link soft" @click=${() => openClass(heading)}>${t('查看更多')}${icon('chevron-right')}</button>
        </h2>
        ${classTiles(tiles)}`,
    );
  }

  private brandBlock() {
    const { brands } = this.extras;
    if (brands.length === 0) return nothing;
    const { id: classid = '', cName: className } = this.current ?? {};
    const openBrand = ({ id, name }: Brand) =>
      open('pages/products.html', { type: 'brand', classid, className, brandid: id, name });
    return html`
      <h2 class="class-heading">${t('品牌')}</h2>
      <div class="class-tiles">
        ${brands.map((brand) => tile(brand.name, brand.logoImgUrl, () => openBrand(brand), 'brand-logo'))}
      </div>`;
  }

  private brandView(): TemplateResult {
    const groups = this.all.brandGroups;
    if (!groups) return html`<div class="page-content">${skeletonRows(10)}</div>`;
    // Must come before the check of the length: 'failed' is a string with a length of its own and
    // would pass for a filled list.
    if (groups === 'failed') {
      return html`<div class="page-content">${loadFailed(() => this.loadBrandGroups())}</div>`;
    }
    if (groups.length === 0) {
      return html`<div class="page-content">${empty({ icon: icon('tags'), text: t('啊哦，没有相关的品牌信息～') })}</div>`;
    }
    const openBrand = (brand: Brand, initial: string) =>
      open('pages/products.html', { brandid: brand.id, name: brand.name, initial, adsimgurl: brand.logoImgUrl });
    // letterIndex() looks for the .letter headings inside its parent and picks them by position.
    // The bar must therefore stand directly in the element around the list, with one heading for
    // each letter in the same order.
    return html`
      <div class="brand-view">
        <div class="page-content">
          ${groups.map(
            ({ initialLetter, brandList }) => html`
              <h2 class="letter">${initialLetter}</h2>
              <div class="card">
                ${brandList.map(
                  (brand) => html`
                    <button class="cell" @click=${() => openBrand(brand, initialLetter)}>
                      <span class="brand-logo">${productPicture(brand.logoImgUrl)}</span>
                      <span class="cell-text">${brand.name}</span>
                    </button>`,
                )}
              </div>`,
          )}
        </div>
        ${letterIndex(groups.map(({ initialLetter }) => initialLetter))}
      </div>`;
  }

  private scan = async () => {
    if (device.scan) await device.scanAndOpen();
    else toast(t('请在App或微信公众号中使用该功能！'), 'tips');
  };
}
publish({ CategoryPageController });

const tile = (name: string, picture: string | undefined, tapped: () => void, style = '') => html`
  <button class="class-tile ${style}" @click=${tapped}>${productPicture(picture)}<span>${name}</span></button>`;

const classTiles = (classes: ProductClass[]): TemplateResult => html`
  <div class="class-tiles">${classes.map((item) => tile(item.cName, item.cImgUrl, () => openClass(item)))}</div>`;

const waitingTiles = (): TemplateResult => html`
  <div class="class-tiles" aria-hidden="true">
    ${Array.from({ length: 9 }, () => html`<div class="class-tile"><div class="product-picture skeleton"></div></div>`)}
  </div>`;
