/*
 * Shows a sheet in which one SKU of a product and its quantity are chosen, and sends the result
 * off as an order, a cart entry or a changed cart line. Opening it sets the first choice of items;
 * from then on each tap on an item looks up the SKU again, and each entry in a field replaces the
 * pair of quantities. The buttons all go through one check that builds the line or tells the user
 * what is wrong. Whether a cart line was handed over decides where the quantity starts and which
 * buttons appear.
 */
import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { session } from '../../../app/session';
import type { ProductSku, SkuLineItem, SpecGroup, SpecItem } from '../../../records/product';
import {
  fromAux,
  fromMain,
  pairOf,
  type QuantityPair,
  type QuantityRules,
  quantityItem,
  quantityProblem,
  quantityRules,
  rangeOf,
  startPair,
} from '../../../records/quantityPair';
import {
  firstChoice,
  hasNoChoice,
  isComplete,
  type SpecChoice,
  skuOf,
  skusWith,
  toggleItem,
} from '../../../records/specMatrix';
import { showProductTips } from '../../../services/business/lists';
import {
  chips,
  html,
  icon,
  type Layer,
  nothing,
  once,
  openLayer,
  showPictures,
  stepper,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { addToCart, changeCartLine, orderAtOnce } from '../orderRequests';
import { currencySign, pictureSize, price, productName, productPicture, stockMark } from '../productView';
import type { CartLineToChange } from './openSkuChooser';
import type { SkuInfo } from './skuInfo';
import { lineAmount, priceSteps, productPrice, unitPrice } from './skuPrices';

const t = texts('pages', 'product');

/** A SKU that can be ordered, and how much of it. */
interface Chosen {
  sku: ProductSku;
  rules: QuantityRules;
  quantity: QuantityPair;
}

/** Lets the user choose one SKU of a product. Each opening has a controller of its own. */
export class ProductPageController {
  private product!: SkuInfo;
  private cartLine?: CartLineToChange;
  private groups: SpecGroup[] = [];
  private choice: SpecChoice = {};
  /** Absent until every group has its item, and when no SKU has them all. */
  private chosen?: Chosen;
  private layer!: Layer;

  private readonly order = once(() => this.send(orderAtOnce));
  private readonly add = once(() => this.send((items) => this.addItems(items)));
  /**
   * send() hands over exactly one item, hence the first.
   */
  private readonly change = once(() => this.send((items) => this.changeLine(items[0]!)));

  open(product: SkuInfo, cartLine?: CartLineToChange): void {
    this.product = product;
    this.cartLine = cartLine;
    this.groups = product.hasSpecs ? (product.lsSpecs ?? []) : [];
    this.choice = firstChoice(this.groups, cartLine?.speciIds);
    // The layer has to exist before findSku(), which ends in update() and draws through it.
    this.layer = openLayer('sheet', () => this.view());
    this.findSku();
  }

  update(): void {
    this.layer.update();
  }

  private tapItem(groupId: number, itemId: number) {
    this.choice = toggleItem(this.choice, groupId, itemId);
    this.findSku();
  }

  /**
   * Looks up the SKU for the current choice. The former one is dropped first, so that nothing can
   * be ordered while the choice is incomplete. Each SKU has its own rules, so the quantity starts
   * afresh with every tap: from the cart line if one is being changed, otherwise from startPair().
   * The message is kept for a complete choice that no SKU matches; a half-made one stays silent.
   */
  private findSku() {
    const { product, groups, choice, cartLine } = this;
    const sku = skuOf(product.lsProductSkus, groups, choice);
    this.chosen = undefined;
    if (sku) {
      const rules = quantityRules(product, sku, option('OPENAUXUNIT') === true);
      const quantity = cartLine ? pairOf(rules, cartLine.quantity, cartLine.auxUnitQuantity) : startPair(rules);
      this.chosen = { sku, rules, quantity };
    } else if (groups.length > 0 && isComplete(groups, choice)) toast(t('该商品不可售！'), 'tips');
    this.update();
  }

  /**
   * Needs a chosen SKU: the fields that lead here are drawn only with one.
   */
  private enter(quantity: QuantityPair) {
    this.chosen!.quantity = quantity;
    this.update();
  }

  /**
   * Only a quantity below the minimum is put right here. A missing or too large one stays as it
   * was entered, and line() refuses it when a button is tapped.
   */
  private leaveField() {
    const { rules, quantity } = this.chosen!;
    if (quantityProblem(rules, quantity) !== 'belowMinimum') return;
    toast(t('输入数量小于最小起订量，已改为最小起订量'), 'tips');
    this.enter(startPair(rules));
  }

  /** The line as it is to be ordered; nothing, and the user knows why, when it can't be. */
  private line(): SkuLineItem | undefined {
    const { product, chosen } = this;
    // Without a SKU there is no quantity to judge, problem stays undefined, and the message asks
    // for the specification instead.
    const problem = chosen && quantityProblem(chosen.rules, chosen.quantity);
    if (!chosen || problem) {
      const reasons = {
        missing: t('请输入订购数量'),
        belowMinimum: t('订购数量不能小于起订量'),
        aboveLimit: t('订购数量已超出限购数量'),
      };
      toast(problem ? reasons[problem] : t('请选择正确的商品属性'), 'tips');
      return undefined;
    }
    const { sku, quantity } = chosen;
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
   * The way of all three buttons: without a line no request goes out, and line() has already told
   * the user why.
   */
  private async send(request: (items: SkuLineItem[]) => Promise<unknown>) {
    const line = this.line();
    if (line) await request([line]);
  }

  /**
   * The amount is worked out before the request, because a tap on another item during the wait may
   * leave no chosen SKU. Where there was something to choose, the sheet stays open after adding,
   * ready for another SKU.
   */
  private async addItems(items: SkuLineItem[]) {
    const amount = lineAmount(this.chosen!.sku, this.chosen!.quantity.main);
    if ((await addToCart(items, amount)) && hasNoChoice(this.groups)) this.layer.close();
  }

  /**
   * Its button is drawn only with a cart line. When the change fails, the sheet stays open with
   * what was entered; otherwise it closes before changed() tells the opener.
   */
  private async changeLine(item: SkuLineItem) {
    const { aid, changed } = this.cartLine!;
    if (!(await changeCartLine(aid, item))) return;
    this.layer.close();
    changed();
  }

  private view(): TemplateResult {
    const { product } = this;
    return html`
      <section class="sheet chooser">
        ${this.head()}
        <div class="sheet-body">${when(product.lsProductSkus.length > 0, () => html`${this.prices()}${this.specs()}`)}</div>
        ${when(product.lsProductSkus.length > 0, () => html`${this.quantities()}${this.buttons()}`)}
      </section>`;
  }

  /**
   * Mark, minimum and price are those of the chosen SKU, or of the product while there is none.
   * The price may change with the quantity, which is why unitPrice() is given it.
   */
  private head() {
    const { product, chosen } = this;
    const { cName, cCode, oUnit, iProductLimitQuantity, iProductLimitTotalQuantity } = product;
    const mark = chosen ? showProductTips(chosen.sku.productTip) : stockMark(product.productTip);
    const picture = this.picture();
    // A minimum of 0 falls through to the text as well, which ?? would not do. With 12 and the
    // unit 箱 the note reads 12箱 起订.
    const minimum = (chosen?.sku ?? product).iMinOrderQuantity || t('大于0');
    return html`
      <header class="chooser-head">
        <button class="chooser-picture" aria-label=${t('查看图片')} @click=${() => picture && showPictures([pictureSize(picture, 'PL')])}>
          ${productPicture(picture, mark)}
        </button>
        <div class="chooser-text">
          <h2>${productName(cName)}</h2>
          <div>
            ${price(chosen ? unitPrice(chosen.sku, chosen.quantity.main) : productPrice(product))}
            <span class="chooser-note">${t('{0}{1} 起订', minimum, oUnit?.cName ?? '')}</span>
          </div>
          <div class="chooser-note">
            ${t('编码:')}${cCode}
            ${when(
              iProductLimitQuantity !== undefined,
              () =>
                html`<span>${t('限购：')}${iProductLimitQuantity}/${iProductLimitTotalQuantity}${oUnit?.cName}</span>`,
            )}
          </div>
        </div>
        <button class="sheet-button" aria-label=${t('关闭')} @click=${() => this.layer.close()}>${icon('x')}</button>
      </header>`;
  }

  /** The one tied to what has been chosen; the last in the list counts. */
  private picture(): string | undefined {
    const ids = Object.values(this.choice);
    const { lsSpecAlbums = [], imgUrl } = this.product;
    // Number() is needed since includes() would not find '21' among [11, 21]. With albums for 11
    // and then 21, the picture of 21 is shown; without a match, the product's own.
    return lsSpecAlbums.filter(({ speciItemId }) => ids.includes(Number(speciItemId))).at(-1)?.imgUrl ?? imgUrl;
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

  private specs() {
    const { groups, choice, product } = this;
    // An item is disabled when skusWith() finds no SKU for it, but a chosen one stays open to
    // taps, or the user could not take it back. The note needs a tip on every SKU found: if one of
    // two has none, the item can still be had and shows no note.
    const item = (group: SpecGroup, { id, cSpecItemName }: SpecItem) => {
      const skus = skusWith(product.lsProductSkus, choice, group.id, id);
      const tips = skus.map((sku) => showProductTips(sku.productTip));
      return {
        value: id,
        text: cSpecItemName,
        disabled: skus.length === 0 && choice[group.id] !== id,
        note: tips.every(Boolean) ? tips[0] : undefined,
      };
    };
    return groups.map(
      (group) => html`
        <section class="chooser-group">
          <h3>${group.cName}</h3>
          ${chips({
            items: group.lsSpecItem.map((one) => item(group, one)),
            isOn: (id) => choice[group.id] === id,
            tapped: (id) => this.tapItem(group.id, id),
          })}
        </section>`,
    );
  }

  private quantities() {
    const { chosen, product } = this;
    if (!chosen) return nothing;
    const { sku, rules, quantity } = chosen;
    if (this.isUsedUp()) return html`<p class="chooser-refusal">${t('已超过最大限购数量！')}</p>`;
    // The entry rule decides which quantity can be typed. With 'aux' that stepper comes first and
    // the main quantity follows as a result; with 'main' the auxiliary one is the result, if there
    // is such a unit; otherwise both are steppers. An entry in either builds the whole pair anew,
    // so the two numbers belong together.
    const { unit, auxUnit, entry, limit } = rules;
    const main = () =>
      entry === 'aux'
        ? html`<span>= ${quantity.main}${unit?.cName}</span>`
        : html`
            <span>
              ${stepper({
                value: quantity.main,
                unit,
                ...rangeOf(rules, 'main'),
                changed: (text) => this.enter(fromMain(rules, text)),
                left: () => this.leaveField(),
              })}
              ${unit?.cName}
            </span>`;
    const aux = () =>
      entry === 'main'
        ? html`<span>= ${quantity.aux}${auxUnit?.oUnit.cName}</span>`
        : html`
            <span>
              ${stepper({
                value: quantity.aux ?? '',
                unit: auxUnit?.oUnit,
                ...rangeOf(rules, 'aux'),
                changed: (text) => this.enter(fromAux(rules, text)),
                left: () => this.leaveField(),
              })}
              ${auxUnit?.oUnit.cName}
            </span>`;
    return html`
      <div class="chooser-quantity">
        <div>
          ${t('订购数量')} <span class="chooser-note">${sku.cInventoryDisplay}</span>
          ${when(
            limit,
            () =>
              html`<span class="chooser-note">${t('(限购：{0} / {1}{2})', limit!, sku.iSkuLimitTotalQuantity ?? '', unit?.cName ?? '')}</span>`,
          )}
        </div>
        <div class="chooser-fields">
          ${entry === 'aux' ? html`${aux()}${main()}` : html`${main()}${when(auxUnit, aux)}`}
        </div>
        <div class="chooser-total">
          ${t('共{0}{1}', quantity.main || 0, product.oUnit?.cName ?? t('件'))} ${price(lineAmount(sku, quantity.main))}
          ${when(!currencySign(), () => t('元'))}
        </div>
      </div>`;
  }

  /**
   * A limit of exactly 0, on the product or on the SKU, means that nothing more may be ordered; an
   * absent one doesn't restrict. The buttons go, and the fields give way to a refusal.
   */
  private isUsedUp = () => this.product.iProductLimitQuantity === 0 || this.chosen?.sku.iProductLimitQuantity === 0;

  private buttons() {
    if (session.isTourist || this.isUsedUp()) return nothing;
    const unavailable = !!showProductTips(this.chosen?.sku.productTip);
    const change = () => html`
      <button class="button" ?disabled=${unavailable} @click=${this.change}>${t('确认修改')}</button>`;
    const add = () => html`<button class="button outline" @click=${this.add}>${t('加入购物车')}</button>`;
    // With a presale the cart button is left out, and the order button stands alone.
    const order = () => html`
      ${when(!this.product.presaleId, add)}
      <button class="button" ?disabled=${unavailable} @click=${this.order}>${t('立即订购')}</button>`;
    // Stopping the default of mousedown keeps the focus in the quantity field when a button is
    // pressed; the click still arrives. So line() has to check the quantity itself and can't count
    // on the field having been left.
    return html`
      <footer class="bottom-bar" @mousedown=${(event: Event) => event.preventDefault()}>${this.cartLine ? change() : order()}</footer>`;
  }
}
publish({ ProductPageController });
