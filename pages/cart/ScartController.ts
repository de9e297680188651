import { checkTourist } from '../../app/login/otherLogins';
import { option } from '../../app/options';
import { preparePage, publish } from '../../app/pageLoader';
import { unmasked } from '../../app/reply';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { type Page, Screen } from '../../app/Screen';
import { orderingFor, tradeInUse } from '../../app/session';
import { reloadShoppingCartCount } from '../../app/tenant';
import { currentPage, open } from '../../app/views';
import type { ShoppingCart } from '../../records/cart';
import { leastOf, type QuantityPair, type QuantityProblem } from '../../records/quantityPair';
import { tapsArrived } from '../../services/goods/buying';
import { openSkuChooser } from '../../services/goods/chooser/openSkuChooser';
import { currencyInUse } from '../../services/goods/productView';
import { totalBar } from '../../services/goods/totalBar';
import { unitSettings } from '../../services/goods/unitSettings';
import {
  busy,
  closeLayers,
  confirm,
  DrawnRows,
  dialog,
  empty,
  html,
  icon,
  ignoreSecondTap,
  type ListPage,
  labelledTick,
  navbar,
  nothing,
  oneAtATime,
  PagedList,
  pagedContent,
  readAgain,
  setCount,
  showError,
  texts,
  toast,
  when,
} from '../../services/ui';
import {
  type CartEntry,
  type CartModel,
  type CartPackage,
  type CartProduct,
  type CartSku,
  type CountedEntry,
  formatData,
  loadedQuantity,
  packageItems,
  quantityItems,
} from './cartModel';
import { type CartActions, cartRows } from './cartRows';
import { UnsavedQuantities } from './unsavedQuantities';

const t = texts('pages', 'scart');

async function save(entry: CountedEntry): Promise<boolean | undefined> {
  const request =
    'products' in entry
      ? { url: router.HTTP_SHOPPINGCART_UPDATECOMGROUPCARTS, params: { carts: packageItems(entry) } }
      : { url: router.HTTP_SHOPPINGCART_UPDATE, params: { items: quantityItems(entry) } };
  let isRefused = false;
  const error: typeof showError = (reply) => {
    isRefused = true;
    showError(reply);
  };
  const reply = await rest.postData({ ...request, error });
  if (isRefused) return false;
  return reply && true;
}

/** How often the cart has been asked for, from all of its pages. */
let requests = 0;

/** The cart that the user has seen last. */
let shown: ScartController | undefined;

/** What the server doesn't know yet of one customer's cart: nobody else's gets it. */
const newUnsaved = (trade: string) => ({
  trade,
  quantities: new UnsavedQuantities<CountedEntry>(
    async (entry) => (trade === tradeInUse() ? save(entry) : undefined),
    async (hasRefused) => shown?.loadSaved(hasRefused),
  ),
});

let unsaved = newUnsaved('');

export class ScartController extends Screen implements CartActions {
  readonly servesAll = true;
  private list!: PagedList<CartModel>;
  private editing = false;
  private drawn!: DrawnRows;
  private opened?: string;
  private unsaved!: UnsavedQuantities<CountedEntry>;
  /** Until then the cart may lack something that the user has put into it. */
  private arrival = Promise.resolve();
  /** The cart from which goods were settled: its page begins anew once they are ordered, and the rest keeps its ticks. */
  private readonly settled = new WeakMap<Page, CartModel>();

  private readonly settle = oneAtATime(() => this.createOrder());
  private readonly remove = oneAtATime(() => this.removeTicked());
  private readonly move = oneAtATime(() => this.moveTicked());

  /** Absent until it has been loaded, and when it is empty. */
  private get cart(): CartModel | undefined {
    return this.list.rows?.[0];
  }

  pageInit() {
    this.editing = false;
    this.drawn = new DrawnRows(() => this.update());
    this.opened = undefined;
    this.list = new PagedList(
      () => this.load(),
      () => this.update(),
    );
    // The user may come back, or open the cart from elsewhere, before the server knows his last quantity.
    if (unsaved.trade !== tradeInUse()) unsaved = newUnsaved(tradeInUse());
    this.unsaved = unsaved.quantities;
  }

  afterFromPageBack() {
    shown = this;
    // They may have been typed in another cart, which lay over this one.
    for (const { key, quantity } of this.unsaved.entries) {
      const entry = this.cart?.find(key);
      if (entry) this.cart!.enter(entry, quantity);
    }
    const loaded = this.list.refresh(true);
    void reloadShoppingCartCount();
    this.arrival = this.loadArrived(loaded);
  }

  /** What was tapped in a list may get to the cart after the user, who sees the rest meanwhile. */
  private async loadArrived(loaded: Promise<void>) {
    const { page } = this;
    if (!(await tapsArrived())) return;
    await loaded;
    if (page === currentPage()) await this.list.refresh(true);
  }

  private async load(): Promise<ListPage<CartModel> | undefined> {
    requests += 1;
    const request = requests;
    const reply = await rest.getJSON<ShoppingCart | null>({
      url: router.HTTP_SHOPPINGCART_GETCARTSWITHGROUPINFO,
      isAwaited: true,
    });
    if (!reply) return undefined;
    // Hidden prices still add up: the cart masks them itself.
    const cart = formatData(unmasked(reply) ?? {}, { ...unitSettings(), currency: currencyInUse() });
    // An older one may lack what has come in since.
    const isLatest = request === requests;
    if (cart.empty()) {
      if (isLatest) setCount('cart', 0);
      return { rows: [], total: 0 };
    }
    if (this.editing) cart.edit(true);
    this.keepChanges(cart, isLatest);
    return { rows: [cart], total: 1 };
  }

  /** Ticks last as long as the cart is open. What the server doesn't know yet holds, and so does the field in use. */
  private keepChanges(cart: CartModel, isLatest: boolean) {
    const before = this.list.rows ? this.cart : this.settled.get(this.page);
    if (before) cart.keepTicks(before);
    const field = this.page.container.querySelector('input:focus')?.closest<HTMLElement>('[data-key]');
    const focused = before?.find(field?.dataset.key ?? '');
    for (const changed of [...this.unsaved.entries, ...(focused ? [focused] : [])]) {
      const entry = cart.find(changed.key);
      if (entry) cart.enter(entry, changed.quantity);
      else if (isLatest) this.unsaved.forget(changed.key);
    }
  }

  /** Once a quantity has been saved, prices may be others, and so may the rest of the cart. */
  async loadSaved(hasRefused: boolean): Promise<void> {
    const seen = this.cart;
    await this.list.refresh(true);
    // A refused quantity is what it was again: the user reads why.
    if (!hasRefused) this.tellChanges(seen);
  }

  /** Whether somebody else has changed what the user is about to order since he saw it: he is told. */
  private tellChanges(seen?: CartModel): boolean {
    if (!seen || !this.cart || this.cart.tickedGoods() === seen.tickedGoods()) return false;
    if (this.page === currentPage()) {
      toast(t('购物车已发生变化，请核对后再结算'), 'tips');
      ignoreSecondTap();
    }
    return true;
  }

  tick(entry?: CartEntry) {
    const { cart } = this;
    if (!cart) return;
    const on = !cart.checkStatus(entry);
    if (entry) cart.check(entry, on);
    else cart.checkAll(on);
    this.update();
  }

  openField(entry: CountedEntry) {
    this.endTyping();
    this.opened = entry.key;
    this.update();
  }

  enter(entry: CountedEntry, quantity: QuantityPair) {
    const current = this.cart?.find(entry.key);
    if (!current) return;
    this.unsaved.change(this.cart!.enter(current, quantity));
    this.update();
  }

  refuse(text: string) {
    toast(text.includes('-') ? t('数量不能为负数') : t('数量错误'), 'error');
  }

  leave(entry: CountedEntry, problem?: QuantityProblem) {
    if (problem === 'belowMinimum') toast(t('不能低于最小起订量{0}', leastOf(entry.rules)), 'tips');
    if (problem === 'aboveLimit') toast(t('订购数量已超出限购数量'), 'tips');
    if (problem === 'missing') this.restore(entry);
    else this.unsaved.leave(entry.key);
  }

  /** What can't be ordered becomes what it was. */
  private restore({ key }: CountedEntry) {
    this.unsaved.forget(key);
    const entry = this.cart?.find(key);
    if (!entry) return;
    if (entry.quantity.main !== '') toast(t('数量错误'), 'products' in entry ? 'tips' : 'error');
    this.cart!.enter(entry, loadedQuantity(entry));
    this.update();
  }

  changeSku({ record, bizProductId }: CartProduct, sku: CartSku) {
    const { id, cName, cCode, imgUrl } = record;
    void openSkuChooser(
      { id, cName, cCode, imgUrl, bizProductId, saleOrgId: sku.record.saleOrgId },
      {
        aid: sku.record.id,
        speciIds: sku.record.oSKU.speciIds ?? '',
        quantity: sku.quantity,
        sent: async (isTaken) => {
          if (isTaken) this.unsaved.forget(sku.key);
          await this.list.refresh(true);
          // It has joined another line, or a colleague has deleted it.
          if (!isTaken && !this.cart?.find(sku.key)) closeLayers('sheet');
        },
      },
    );
  }

  /** The editor begins with what the server knows. */
  async editPackage({ record }: CartPackage) {
    if (await this.quantitiesSaved()) await open(`pages/combineEdit.html?id=${record.iCombinationGroupId}`);
  }

  private toggleEditing() {
    this.endTyping();
    this.editing = !this.editing;
    this.cart?.edit(this.editing);
    this.update();
  }

  /** A field that is removed while it has the focus would not tell that it has been left. */
  private endTyping() {
    this.page.container.querySelector<HTMLInputElement>('input:focus')?.blur();
  }

  /** Waits until the server knows every quantity. Answers whether it has taken them. */
  private quantitiesSaved(): Promise<boolean> {
    this.endTyping();
    return busy(this.unsaved.flush());
  }

  /** Brings a product into view. */
  private show(key: string) {
    this.drawn.reach(this.cart!.products.findIndex((product) => product.key === key));
    this.page.container.querySelector(`[data-product="${key}"]`)?.scrollIntoView({ block: 'center' });
  }

  private async createOrder() {
    const seen = this.cart;
    if (checkTourist() || !(await this.quantitiesSaved())) return;
    await readAgain(this.arrival);
    if (!this.cart || this.tellChanges(seen)) return;
    const { result, content } = this.cart.status();
    if (!result) {
      await dialog({
        kind: 'error',
        title: t('包含无效商品信息'),
        text: content.flatMap(({ name, specs }) => [name, ...specs]).join('\n'),
        buttons: [{ text: t('确认'), value: true, strong: true }],
      });
      this.show(content[0]!.key);
      return;
    }
    const items = this.cart.params('settlement');
    if (items.length === 0) {
      toast(t('请先选择商品'), 'tips');
      return;
    }
    const url = router.HTTP_ORDER_GENERATEORDERBYSHOPPINGCART;
    // It may have been changed elsewhere.
    const refused: typeof showError = (reply) => {
      showError(reply);
      void this.list.refresh(true);
    };
    preparePage('pages/editOrderDetail.html');
    const reply = await rest.postData({ url, params: { items }, showPreloader: true, error: refused });
    // The back key may have led away meanwhile.
    if (reply?.code !== 200 || this.page !== currentPage()) return;
    this.settled.set(this.page, this.cart);
    await open('pages/editOrderDetail.html', { isChosenBelow: true });
  }

  /** The lines to delete or to move; when there are none, the user is told. */
  private async tickedLines(kind: 'delete' | 'move'): Promise<number[]> {
    await this.quantitiesSaved();
    const cartIds = this.cart?.params(kind) ?? [];
    if (cartIds.length === 0) toast(t('请先选择商品'), 'tips');
    return cartIds;
  }

  private async removeTicked() {
    const cartIds = await this.tickedLines('delete');
    if (cartIds.length === 0 || !(await confirm(t('您确定要删除吗?')))) return;
    await this.takeOut(router.HTTP_SHOPPINGCART_DEL, cartIds);
  }

  private async moveTicked() {
    const cartIds = await this.tickedLines('move');
    if (cartIds.length === 0) return;
    if (await this.takeOut(router.HTTP_SHOPPINGCART_MOVETOFAVORITE, cartIds)) toast(t('收藏成功'), 'success');
  }

  private async takeOut(url: string, cartIds: number[]): Promise<boolean> {
    const reply = await rest.postData({ url, params: { cartIds }, showPreloader: true, error: showError });
    if (!reply) return false;
    void this.list.refresh(true);
    void reloadShoppingCartCount();
    return true;
  }

  view() {
    const { cart } = this;
    const counted = cart?.count();
    const edit = () => html`
      <button class="navbar-link" @click=${() => this.toggleEditing()}>${this.editing ? t('完成') : t('编辑')}</button>`;
    const toProducts = html`
      <button class="button" @click=${() => open('pages/products.html?dataType=allProduct')}>${t('去订货')}</button>`;
    return html`
      ${navbar({
        title: counted ? t('全部货品({0})', counted.types) : t('全部货品'),
        note: orderingFor(),
        back: this.page.query.ref !== 'index',
        right: when(cart, edit),
      })}
      ${pagedContent({
        list: this.list,
        rows: ([loaded]) => this.rows(loaded!),
        empty: empty({
          icon: icon('shopping-cart'),
          text: t('购物车里空空如也，赶紧去订货吧！'),
          action: toProducts,
        }),
        end: '',
      })}
      ${cart && counted ? this.bar(cart, counted) : nothing}`;
  }

  private rows(cart: CartModel) {
    return html`
      ${cartRows({ cart, count: this.drawn.count, opened: this.opened, actions: this })}
      ${this.drawn.more(cart.products.length)}`;
  }

  private bar(cart: CartModel, { types, count, auxCount }: ReturnType<CartModel['count']>) {
    const all = labelledTick(t('全选'), cart.checkStatus(), () => this.tick());
    if (this.editing) {
      return html`
        <footer class="bottom-bar cart-bar">
          ${all}
          <button class="button soft" @click=${this.move}>${t('移至收藏')}</button>
          <button class="button danger" @click=${this.remove}>${t('删除')}</button>
        </footer>`;
    }
    return totalBar({
      left: all,
      amount: cart.total(),
      note: html`${t('{0}种{1}件', types, count)}${when(option('OPENAUXUNIT'), () => t('(销售数量:{0})', auxCount))}`,
      button: { text: t('立即结算'), tapped: this.settle },
    });
  }
}
publish({ ScartController });
