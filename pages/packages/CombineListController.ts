/*
 * Shows the packages that contain a product, one tab for each, and orders the chosen ones or adds
 * them to the cart. load() fetches the package heads and show() fetches the contents of a tab when
 * it is first opened. The forms share one selection, so the total bar and the sheet of chosen
 * goods cover the choices of the tabs opened so far. Both buttons go through send(), which checks
 * the visitor and the selection first. Late replies are recognised by comparing the page or the
 * map of forms with the current one.
 */
import { checkTourist } from '../../app/login/otherLogins';
import { publish } from '../../app/pageLoader';
import { Screen } from '../../app/Screen';
import { orderingFor } from '../../app/session';
import { back, currentPage } from '../../app/views';
import type { SkuLineItem } from '../../records/product';
import { addToCart, orderAtOnce } from '../../services/goods/orderRequests';
import { masked, price } from '../../services/goods/productView';
import { chosenListButton, totalBar } from '../../services/goods/totalBar';
import {
  confirm,
  empty,
  html,
  icon,
  type Layer,
  loadFailed,
  manySegments,
  navbar,
  oneAtATime,
  openSheet,
  skeletonRows,
  texts,
  when,
} from '../../services/ui';
import { chosenPackageRows } from './chosenPackageRows';
import { isWhole } from './isWhole';
import type { PackageChoice, PackageSku } from './PackageChoice';
import { PackageForm } from './PackageForm';
import { PackageSelection } from './PackageSelection';
import { fetchOffered, fetchPackages, type PackageHead, type ProductInShop } from './packageRequests';

const t = texts('pages', 'combineList');

/** The packages in which a product is offered. Several may be put together and ordered at once. */
export class CombineListController extends Screen {
  /**
   * Undefined while loading and after a failure, which failed tells apart; an empty list means
   * that the product is in no package.
   */
  private packages?: PackageHead[];
  private shown?: PackageHead;
  /** Those that have been looked at. */
  private forms = new Map<PackageHead, PackageForm>();
  private selection = new PackageSelection();
  private failed = false;
  private isFolded = false;
  private list?: Layer;

  private readonly order = oneAtATime(() => this.send((items) => orderAtOnce(items, { isChosenBelow: true })));
  private readonly add = oneAtATime(() => this.send((items) => this.addItems(items)));

  pageInit() {
    this.packages = undefined;
    this.shown = undefined;
    // A new map rather than an emptied one: show() compares the map it started with to this one,
    // and so notices that the page has been set up anew.
    this.forms = new Map();
    this.selection = new PackageSelection();
    this.isFolded = false;
    void this.load();
  }

  private get product(): ProductInShop {
    return this.page.query as ProductInShop;
  }

  private async load() {
    const { page } = this;
    this.failed = false;
    this.update();
    const packages = await fetchPackages(this.product);
    // The reply belongs to a page that has since been replaced, so it must not fill the new one.
    if (page !== this.page) return;
    this.packages = packages;
    this.failed = !packages;
    if (packages?.[0]) await this.show(packages[0]);
    else this.update();
  }

  private async show(head: PackageHead) {
    const { forms, selection } = this;
    this.shown = head;
    this.failed = false;
    this.update();
    // A tab that was opened before keeps its form and with it what the user entered there; only
    // the first visit makes a request.
    if (forms.has(head)) return;
    const choice = await fetchOffered(head.id, this.product);
    if (forms !== this.forms) return;
    // Choosing a tab again while it loads sends a second request. The form that arrives first
    // stays, so the later reply can't replace one that may already be in use.
    if (choice && !forms.has(head)) forms.set(head, new PackageForm(choice, selection, () => this.update()));
    // The form is kept for later even when the user has gone to another tab, but its failure must
    // not show up on that one.
    if (head !== this.shown) return;
    this.failed = !choice;
    this.update();
  }

  private fold() {
    this.isFolded = !this.isFolded;
    this.update();
  }

  private async remove(choice: PackageChoice, sku: PackageSku) {
    if (!(await confirm(t('确认删除该商品?')))) return;
    this.selection.removeSku(choice, sku);
    this.selectionChanged();
  }

  private async clear() {
    if (!(await confirm(t('您确定删除全部商品?'), { title: t('确认提示') }))) return;
    this.selection.clear();
    this.selectionChanged();
  }

  private selectionChanged() {
    // With the last SKU gone the sheet has nothing to list, so it closes by itself.
    if (this.selection.size === 0) this.list?.close();
    this.update();
  }

  private openList() {
    this.list = openSheet({
      title: () => t('已选清单包含'),
      action: () => html`<button class="link" @click=${() => this.clear()}>${t('全部清空')}</button>`,
      content: () => chosenPackageRows(this.selection, (choice, sku) => this.remove(choice, sku)),
    });
  }

  private async send(request: (items: SkuLineItem[]) => Promise<unknown>) {
    // Comes before the check of the selection, so a visitor who is stopped here sends nothing,
    // whatever has been chosen.
    if (checkTourist()) return;
    if (isWhole(this.selection)) await request(this.selection.lines());
  }

  private async addItems(items: SkuLineItem[]) {
    const { page } = this;
    // Read before the request, so that it belongs to the items being sent.
    const priceAount = this.selection.listAmount();
    // Goes back only if the goods were added and this page is still in front; otherwise it would
    // close a page that the user has opened meanwhile.
    if ((await addToCart(items, { priceAount, done: t('添加购物车成功') })) && page === currentPage()) await back();
  }

  view() {
    const fold = () => html`
      <button class="navbar-link" @click=${() => this.fold()}>${this.isFolded ? t('展开') : t('折叠')}</button>`;
    return html`
      ${navbar({ title: t('组合套餐'), note: orderingFor(), right: when(this.packages?.length, fold) })}
      ${when((this.packages?.length ?? 0) > 1, () => this.tabs())}
      <div class="page-content">${this.content()}</div>
      ${when(this.packages?.length, () => this.bar())}`;
  }

  private tabs() {
    // The head object itself is the value of a tab, since the forms are looked up by that same
    // object.
    const items = this.packages!.map((head) => ({ value: head, text: head.cName }));
    return manySegments({ items, value: this.shown!, choose: (head) => this.show(head) });
  }

  private content() {
    const { packages, shown, failed } = this;
    // Trying again repeats just what failed: the contents of the tab shown, or the list of
    // packages if there is no tab yet.
    if (failed) return loadFailed(() => (shown ? this.show(shown) : this.load()));
    if (packages?.length === 0) return empty({ icon: icon('package-open'), text: t('暂无组合套餐') });
    const form = shown && this.forms.get(shown);
    // Until the form of the shown tab has arrived, placeholder rows stand in for it.
    return form ? form.view(this.isFolded) : skeletonRows();
  }

  private bar() {
    const { selection } = this;
    return totalBar({
      left: chosenListButton(selection.size, () => this.openList()),
      amount: selection.total(),
      note: html`<span class="goods-unit-price">${t('已省:')}${price(masked(selection.saved()))}</span>`,
      button: { text: t('立即订购'), tapped: this.order },
      other: { text: t('加入购物车'), tapped: this.add },
    });
  }
}
publish({ CombineListController });
