/*
 * Runs the sheet in which a user picks one SKU of a product and a quantity, then puts it into the
 * cart, orders it at once or changes an existing cart line. It opens with the little that is known
 * and fills in when the product has loaded. From then on the SKU search reports each change, the
 * matching SKU gets its quantity rules, and the whole sheet is redrawn from the fields of the
 * controller. Each button builds the order line anew and sends it only if the quantity passes
 * those rules.
 */
import { publish } from '../../../app/pageLoader';
import { pricesHidden, session } from '../../../app/session';
import { open } from '../../../app/views';
import type { ProductSku, SkuLineItem } from '../../../records/product';
import {
  pairOf,
  type QuantityPair,
  type QuantityProblem,
  type QuantityRules,
  quantityItem,
  quantityProblem,
  startPair,
} from '../../../records/quantityPair';
import {
  createRef,
  html,
  icon,
  type Layer,
  nothing,
  oneAtATime,
  openLayer,
  ref,
  showPictures,
  stayAboveKeyboard,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../ui';
import { goodsLine } from '../goodsLine';
import { addToCart, changeCartLine, orderAtOnce } from '../orderRequests';
import { showProductTips } from '../productTips';
import { currencySign, pictureSize, price, shownPrice, stockMark } from '../productView';
import { orderRules, quantityFields } from '../quantityField';
import { flyToCart } from './flyToCart';
import type { CartLineToChange } from './openSkuChooser';
import { SkuSearch } from './SkuSearch';
import type { ProductToOrder, SkuInfo } from './skuInfo';
import { lineAmount, priceSteps, productPrice, unitPrice } from './skuPrices';

const t = texts('services', 'productPage');

/** A SKU that can be ordered, and how much of it. */
interface Chosen {
  /**
   * The three belong together: another SKU brings other rules, and the quantity is rebuilt for
   * them.
   */
  sku: ProductSku;
  rules: QuantityRules;
  quantity: QuantityPair;
}

/** Lets the user choose one SKU of a product. Each opening has a controller of its own. */
export class ProductPageController {
  private product!: SkuInfo;
  private isLoading = true;
  /**
   * If set, the sheet changes this line: it offers "确认修改" in place of the cart and order buttons.
   */
  private cartLine?: CartLineToChange;
  /** Absent until the SKUs are known. */
  private search?: SkuSearch;
  /**
   * Absent while the choices made don't lead to one SKU. The code that needs it must check this or
   * be reachable only with a SKU.
   */
  private chosen?: Chosen;
  /** What was typed, or stands in the cart: it stays when another SKU is chosen, until it has been added. */
  private entered?: QuantityPair;
  private layer!: Layer;
  /**
   * Filled when the layer draws; `open` relies on it right after `openLayer`.
   */
  private readonly sheet = createRef<HTMLElement>();

  /**
   * All three actions pass through `send`, so none of them makes a request without a valid line.
   */
  private readonly order = oneAtATime(() => this.send(orderAtOnce));
  private readonly add = oneAtATime(() => this.send((items) => this.addItems(items)));
  private readonly change = oneAtATime(() => this.send((items) => this.changeLine(items[0]!)));

  /** Opens at once with what is known of the product; its SKUs follow. */
  async open(known: ProductToOrder, loading: Promise<SkuInfo | undefined>, cartLine?: CartLineToChange): Promise<void> {
    // The order matters: what is known overrides the defaults, while any SKUs in it are dropped,
    // since they count only once the product has loaded.
    this.product = { cName: '', bizId: 0, ...known, lsProductSkus: [] };
    this.cartLine = cartLine;
    this.entered = cartLine?.quantity;
    let isOpen = true;
    // Uses `release`, which gets its value only after the layer has opened, because the element it
    // is made for doesn't exist before.
    const closed = () => {
      isOpen = false;
      release();
    };
    this.layer = openLayer('sheet', () => this.view(), { closed });
    const release = stayAboveKeyboard(this.sheet.value!.parentElement!);
    const product = await loading;
    // The user may have closed the sheet during loading; then there is nothing left to update or
    // close.
    if (!isOpen) return;
    if (!product) {
      this.layer.close();
      return;
    }
    this.isLoading = false;
    this.product = product;
    this.search = new SkuSearch(product, {
      speciIds: cartLine?.speciIds,
      staysInGroup: !!cartLine,
      changed: () => this.findSku(),
      update: () => this.update(),
    });
    // The first look is made here, once `search` is assigned, because `findSku` reads the SKU from
    // it. A cart line thus shows its SKU and quantity at once.
    this.findSku();
  }

  update(): void {
    this.layer.update();
  }

  /**
   * Rebuilds `chosen` for the SKU the search has arrived at. What was entered carries over, fitted
   * to the new rules; without it the SKU begins with its own starting quantity. `putRight` may
   * overwrite `entered` by way of `enter`, so the value read at the start is put back at the end.
   * If 2 was typed and this SKU demands 5, it shows 5, yet the next SKU with a minimum of 1 shows
   * 2 again.
   */
  private findSku() {
    const { product, search, entered } = this;
    const sku = search?.sku;
    this.chosen = undefined;
    if (sku) {
      const rules = orderRules(product, sku);
      const quantity = entered ? pairOf(rules, entered.main, entered.aux) : startPair(rules);
      this.chosen = { sku, rules, quantity };
    }
    this.update();
    if (this.chosen) this.putRight(quantityProblem(this.chosen.rules, this.chosen.quantity));
    // The minimum of this SKU is none of the next one's.
    this.entered = entered;
  }

  /**
   * Stores the quantity twice: for the present SKU, and as what the next one begins with.
   */
  private enter(quantity: QuantityPair) {
    if (this.chosen) this.chosen.quantity = quantity;
    this.entered = quantity;
    this.update();
  }

  /** Tells what was wrong with a quantity. Too little becomes the minimum, also when another SKU is chosen. */
  private putRight(problem?: QuantityProblem) {
    // Needs a chosen SKU: `findSku` checks for one, and the quantity fields are drawn only with
    // one.
    const { rules } = this.chosen!;
    if (problem === 'aboveLimit') toast(t('订购数量已超出限购数量'), 'tips');
    // A quantity above the limit is left as typed, and `line` refuses it later. An empty one is
    // replaced only if there is a minimum; otherwise the field may stay empty until a button is
    // tapped.
    if (problem !== 'belowMinimum' && !(problem === 'missing' && rules.minimum > 0)) return;
    toast(t('输入数量小于最小起订量，已改为最小起订量'), 'tips');
    this.enter(startPair(rules));
  }

  /** The line as it is to be ordered; nothing, and the user knows why, when it can't be. */
  private line(): SkuLineItem | undefined {
    const { product, chosen } = this;
    // Checked again at sending, because a button can be tapped before the quantity has been put
    // right.
    const problem = chosen && quantityProblem(chosen.rules, chosen.quantity);
    if (!chosen || problem) {
      const reasons = {
        missing: t('请输入订购数量'),
        belowMinimum: t('订购数量不能小于起订量'),
        aboveLimit: t('订购数量已超出限购数量'),
      };
      // Without a problem the reason can only be that no SKU is chosen.
      toast(problem ? reasons[problem] : t('请选择正确的商品属性'), 'tips');
      return undefined;
    }
    const { sku, quantity } = chosen;
    // The organisation of the SKU goes out under two names, and ids the SKU or product lacks are
    // sent as null.
    return {
      iSKUId: sku.id,
      ...quantityItem(quantity),
      bizId: product.bizId,
      bizProductId: product.bizProductId,
      saleOrgId: sku.saleOrgId,
      salesOrgId: sku.saleOrgId,
      bizSkuId: sku.bizSkuId ?? null,
      iProductId: product.id,
      presaleId: product.presaleId ?? null,
    };
  }

  /**
   * Stops silently without a line, as `line` has already told the user why.
   */
  private async send(request: (items: SkuLineItem[]) => Promise<unknown>) {
    const line = this.line();
    if (line) await request([line]);
  }

  /** Where there are other SKUs, the next one can be chosen at once. */
  private async addItems(items: SkuLineItem[]) {
    // Read before the request, so the amount belongs to the SKU being sent even if another is
    // chosen meanwhile.
    const { sku, quantity } = this.chosen!;
    const priceAount = pricesHidden() ? undefined : lineAmount(sku, quantity.main);
    if (!(await addToCart(items, { priceAount }))) return;
    const sheet = this.sheet.value!;
    sheet.querySelector<HTMLElement>('input:focus')?.blur();
    // Comes after the blur, since a field being left may still report a quantity through `enter`,
    // which would then survive. From here the next SKU begins with its own starting quantity.
    this.entered = undefined;
    const isDone = !!this.search?.hasNoChoice;
    // Starts while the sheet is still open, because the flight begins at the picture inside it.
    // The cart button of the sheet is its target only if the sheet stays.
    flyToCart(sheet.querySelector('.product-picture'), isDone ? undefined : sheet.querySelector('.chooser-cart'));
    if (isDone) this.layer.close();
  }

  /**
   * The sheet stays open when the change is refused, so the user can correct it. `sent` hears of
   * both outcomes.
   */
  private async changeLine(item: SkuLineItem) {
    const { aid, sent } = this.cartLine!;
    const isTaken = await changeCartLine(aid, item);
    if (isTaken) this.layer.close();
    sent(isTaken);
  }

  private view(): TemplateResult {
    const { lsProductSkus, productTip } = this.product;
    const choices = () => html`
      <div class="sheet-body">${this.prices()}${this.search?.view()}</div>
      ${this.quantities()}${this.buttons()}`;
    const nothingLeft = () => html`
      <div class="chooser-quantity hint">${stockMark(productTip) || t('暂无规格参数！')}</div>`;
    const rest = () => (lsProductSkus.length > 0 ? choices() : nothingLeft());
    return html`
      <section class="sheet chooser" ${ref(this.sheet)}>
        ${this.head()} ${this.isLoading ? this.waiting() : rest()}
      </section>`;
  }

  /** Holds the room of the quantity and the buttons. */
  private waiting() {
    return html`
      <div class="chooser-quantity" aria-busy="true">
        <div class="skeleton" style="width:30%;height:16px"></div>
        <div class="skeleton" style="width:45%;height:38px;margin-top:12px"></div>
      </div>
      ${session.isTourist ? nothing : html`<footer class="bottom-bar"><div class="skeleton" style="flex:1;height:44px"></div></footer>`}`;
  }

  /** What is known of the cost before the SKUs are there. */
  private knownCost() {
    // Only checks that there is a price; the amount itself comes from `shownPrice`.
    const { fSalePrice, iMinPrice } = this.product;
    return when(fSalePrice ?? iMinPrice, () => price(shownPrice(this.product)));
  }

  private head() {
    const { product, chosen } = this;
    const { cName, cCode, oUnit, iProductLimitQuantity, iProductLimitTotalQuantity } = product;
    const mark = chosen ? showProductTips(chosen.sku.productTip) : stockMark(product.productTip);
    // Once the search exists its picture counts, even if it has none.
    const picture = this.search ? this.search.picture : product.imgUrl;
    // A minimum of 0, or none, reads "大于0"; "5.00" reads 5.
    const minimum = Number((chosen?.sku ?? product).iMinOrderQuantity) || t('大于0');
    const limit = () => html`
      <span>${t('限购：')}${iProductLimitQuantity}/${iProductLimitTotalQuantity}${oUnit?.cName}</span>`;
    // The unit price depends on the quantity, so it is worked out anew with each redraw while the
    // user types.
    const cost = () => html`
        ${price(chosen ? unitPrice(chosen.sku, chosen.quantity.main) : productPrice(product))}
        <span class="chooser-note">${t('{0}{1} 起订', minimum, oUnit?.cName ?? '')}</span>`;
    return html`
      <header class="chooser-head">
        ${goodsLine({
          name: cName,
          code: cCode,
          picture,
          mark,
          note: when(iProductLimitQuantity !== undefined, limit),
          openPicture: () => picture && showPictures([pictureSize(picture, 'PL')]),
          more: html`<div class="chooser-price">${this.isLoading ? this.knownCost() : cost()}</div>`,
        })}
        <button class="sheet-button" aria-label=${t('关闭')} @click=${() => this.layer.close()}>${icon('x')}</button>
      </header>`;
  }

  private prices() {
    const { chosen } = this;
    const steps = chosen ? priceSteps(chosen.sku) : [];
    return when(
      steps.length > 0,
      () => html`
        <ul class="chooser-prices">
          ${steps.map((step) => html`<li>${price(step.price)}<span>${step.label}${this.product.oUnit?.cName}</span></li>`)}
        </ul>`,
    );
  }

  private quantities() {
    const { chosen, product } = this;
    // Comes first, so a used-up limit of the product is told before a SKU is chosen.
    if (this.isUsedUp()) return html`<div class="chooser-quantity hint">${t('已超过最大限购数量！')}</div>`;
    if (!chosen) return html`<div class="chooser-quantity hint">${t('请选择规格属性')}</div>`;
    const { sku, rules, quantity } = chosen;
    const unitName = product.oUnit?.cName ?? '';
    // Called only when the rules have a limit, which is why it may be taken as given.
    const limit = () => t('(限购：{0} / {1}{2})', rules.limit!, sku.iSkuLimitTotalQuantity ?? '', unitName);
    return html`
      <div class="chooser-quantity">
        <div>${t('订购数量')} <span class="chooser-note">${sku.cInventoryDisplay} ${when(rules.limit, limit)}</span></div>
        <div class="chooser-fields">${quantityFields({
          rules,
          quantity,
          changed: (entered) => this.enter(entered),
          left: (problem) => this.putRight(problem),
        })}</div>
        <div class="chooser-total">
          ${when(!this.cartLine && !session.isTourist, () => this.cart())}
          ${t('共{0}{1}', quantity.main || 0, unitName || t('件'))} ${price(lineAmount(sku, quantity.main))}
          ${when(!currencySign(), () => t('元'))}
        </div>
      </div>`;
  }

  /**
   * The button is also where an added product flies to, found by its class. The sheet closes
   * before the cart page opens.
   */
  private cart() {
    const show = () => {
      this.layer.close();
      void open('pages/scart.html');
    };
    return html`
      <button class="chooser-cart reach" aria-label=${t('购物车')} @click=${show}>
        ${icon('shopping-cart')}<count-badge of="cart"></count-badge>
      </button>`;
  }

  /**
   * An undefined limit means there is none, while 0 means nothing may be ordered any more. Either
   * the product or the chosen SKU is enough to block the order.
   */
  private isUsedUp = () =>
    [this.product, this.chosen?.sku].some(
      (limited) => limited?.iProductLimitQuantity !== undefined && !Number(limited.iProductLimitQuantity),
    );

  private buttons() {
    if (session.isTourist || this.isUsedUp()) return nothing;
    const unavailable = !!showProductTips(this.chosen?.sku.productTip);
    const change = () => html`
      <button class="button" ?disabled=${unavailable} @click=${this.change}>${t('确认修改')}</button>`;
    const add = () => html`<button class="button outline" @click=${this.add}>${t('加入购物车')}</button>`;
    // A presale can only be ordered at once, not put into the cart.
    const order = () => html`
      ${when(!this.product.presaleId, add)}
      <button class="button" ?disabled=${unavailable} @click=${this.order}>${t('立即订购')}</button>`;
    // Preventing the mousedown keeps the focus in the quantity field, so tapping a button doesn't
    // make the keyboard close and the bar move first.
    return html`
      <footer class="bottom-bar" @mousedown=${(event: Event) => event.preventDefault()}>${this.cartLine ? change() : order()}</footer>`;
  }
}
// Published under the name of the class, so renaming it changes the name it is found by.
publish({ ProductPageController });
