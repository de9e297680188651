/*
 * Shows one goods view at a time, chosen from a menu in the title. pageInit keeps the views whose
 * right the user holds and opens the first; show wraps the chosen view in a new GoodsList and
 * starts loading it, and that list calls update when it changes. Drawing depends on the list
 * alone, so without one the screen shows the locked notice. The buttons for adding and for further
 * tools go with the product list only.
 */
import { option } from '../../app/options';
import { publish } from '../../app/pageLoader';
import { type Page, Screen } from '../../app/Screen';
import { ownRights, session } from '../../app/session';
import { open } from '../../app/views';
import { empty, html, icon, menuAt, navbar, texts, titleMenu, toast, when } from '../../services/ui';
import { GoodsList, type GoodsView } from './GoodsList';
import { customerPriceList, discountList, priceList } from './priceViews';
import { productList } from './productList';
import { stockList } from './stockView';

const t = texts('corpPages', 'productManage');

/** A tall phone shows more of them. */
const pageSize = () => (screen.height < 900 ? 10 : Math.ceil(screen.height / 100));

/** Where the goods are kept in order. */
const tools = () => {
  const isOwn = !session.context?.isBiz;
  const hasWarehouses = option('OPENSTOCK') && ownRights().stockSetting;
  return [
    ...(isOwn
      ? [
          { name: t('商品分类'), url: 'corpPages/treeCommodityList.html', right: 'commodityCategory' },
          { name: t('计量单位'), url: 'corpPages/unitsList.html', right: 'measurementUnit' },
        ]
      : []),
    ...(hasWarehouses ? [{ name: t('仓库列表'), url: 'corpPages/stockList.html', right: 'stockSetting' }] : []),
  ];
};

/** The supplier's goods: what there is, what it costs, for whom it is cheaper, and how much is in stock. */
export class ProductManageController extends Screen {
  private views: GoodsView[] = [];
  private list?: GoodsList<unknown>;

  pageInit() {
    const all: GoodsView[] = [productList(), priceList(), customerPriceList(), discountList(), stockList()];
    // Filtering keeps the order, so index 0 is the first view the user may see: with rights for
    // prices and stock alone, the price list opens.
    this.views = all.filter(({ right }) => ownRights()[right]);
    // Without any right show(0) returns before it makes a list, so an earlier one has to be
    // dropped here for the locked notice to appear.
    this.list = undefined;
    this.show(0);
  }

  /** A new product stands at the top. Goods may have been ordered, too. Who has only read about one finds all as it was. */
  afterFromPageBack({ container, fromPage, query }: Page) {
    if (query.isAdded) {
      // With a quick answer the list is never short enough to get there by itself.
      container.querySelector('.page-content')!.scrollTop = 0;
      void this.list?.rows.restart();
    } else if (fromPage?.name !== 'productDetailManage') void this.list?.renew();
  }

  private readonly show = (index: number) => {
    const view = this.views[index];
    if (!view) return;
    // A new GoodsList starts from the view's own default filter, so switching views drops what was
    // searched before. The page size is read once per list: a screen height of 1180 gives 12 rows
    // a page.
    this.list = new GoodsList(view, pageSize(), () => this.update());
    void this.list.rows.restart();
  };

  private readonly add = () => {
    if (ownRights().commodityEdit) void open('corpPages/addCommodity.html');
    else toast(t('您没有新增商品的权限'), 'error');
  };

  private readonly openTool = async ({ currentTarget }: Event) => {
    // The menu's names and the lookup after the wait use this same array, so the index still fits
    // if the rights change meanwhile.
    const offered = tools();
    const names = offered.map(({ name }) => name);
    const index = await menuAt(currentTarget as Element, names);
    // Compared with undefined because 0 is the first entry.
    if (index === undefined) return;
    const { name, url, right } = offered[index]!;
    if (ownRights()[right]) void open(url);
    else toast(t('您没有查看{0}的权限', name), 'error');
  };

  view() {
    const { list, views } = this;
    if (!list) {
      return html`
        ${navbar({ title: t('商品列表'), back: false })}
        <div class="page-content">${empty({ icon: icon('lock'), text: t('没有查看商品列表的权限') })}</div>`;
    }
    const { name, right } = list.view;
    const names = views.map((view) => view.name);
    return html`
      ${navbar({
        title: names.length > 1 ? titleMenu(name, names, views.indexOf(list.view), this.show) : name,
        back: false,
        right: html`${when(right === 'commodityList', () => this.productButtons())} ${list.filterButton()}`,
      })}
      ${list.content()}`;
  }

  private productButtons() {
    const add = () => html`
      <button class="navbar-link" aria-label=${t('新增商品')} @click=${this.add}>${icon('plus')}</button>`;
    const more = () => html`
      <button class="navbar-link" aria-label=${t('更多')} @click=${this.openTool}>${icon('ellipsis')}</button>`;
    return html`${when(!session.context?.isProductCenterEnv, add)} ${when(tools().length > 0, more)}`;
  }
}
publish({ ProductManageController });
