/*
 * Draws one combination package as a card with its count, its products and a quantity field or add
 * button for each SKU. Input changes the shared PackageChoice, directly or through the
 * PackageSelection, and then calls update to redraw the screen. The selection is involved wherever
 * a package may join, leave or change its place among the chosen ones. The form itself keeps only
 * the count text that is still being typed.
 */
import { option } from '../../app/options';
import { pricesHidden } from '../../app/session';
import type { QuantityPair, QuantityProblem } from '../../records/quantityPair';
import { wholeUnit } from '../../records/unit';
import { goodsLine, type SkuLine, skuLine } from '../../services/goods/goodsLine';
import { masked, orWording, perUnit, price } from '../../services/goods/productView';
import { promotionTag } from '../../services/goods/promotions/promotionsLink';
import { quantityField } from '../../services/goods/quantityField';
import { html, icon, stepper, type TemplateResult, texts, toast, when } from '../../services/ui';
import { chosenQuantity, type PackageChoice, type PackageProduct, type PackageSku } from './PackageChoice';
import type { PackageSelection } from './PackageSelection';

const t = texts('pages', 'packageForm');

/** The code is that of its product where there is nothing to choose. */
const notes = ({ cCode, cSpecDescription, cInventoryDisplay }: PackageSku['record']): string =>
  [
    cSpecDescription && cCode && t('编码:{0}', cCode),
    option('INVENTORYDISPLAY') !== 'NONE' && cInventoryDisplay && t('库存:{0}', cInventoryDisplay),
  ]
    .filter(Boolean)
    .join(' ');

/** A combination package on the screen: how many are wanted, and which SKUs make up the share of each product. */
export class PackageForm {
  /**
   * Set only while the count is being typed, so that half-finished text stays in the field without
   * touching the package.
   */
  private typedCount?: string;

  constructor(
    readonly choice: PackageChoice,
    private readonly selection: PackageSelection,
    /** Draws the screen. */
    private readonly update: () => void,
  ) {}

  private typeCount(text: string) {
    this.typedCount = text;
    this.update();
  }

  private leaveCount() {
    const { choice, typedCount } = this;
    // Cleared first, so that the next drawing shows the count of the package again, whatever
    // becomes of the text.
    this.typedCount = undefined;
    let count = Number(typedCount);
    // An emptied field reads as 0: a new package goes to its minimum, whereas an ordered one keeps
    // its count, since 0 is passed over below. Text that is no number becomes NaN and changes
    // nothing in either case.
    if (!choice.isOrdered && count < choice.minimum) {
      toast(t('组合套餐最小起订量为{0}', choice.minimum), 'tips');
      count = choice.minimum;
    }
    // An unchanged count must not get through, because setCount fills or restores the quantities
    // anew. A share of 12 split into 5 and 7 would have its first SKU put back to 12.
    if (count && count !== choice.count) this.selection.setCount(choice, count);
    this.update();
  }

  private add(sku: PackageSku) {
    this.selection.addSku(this.choice, sku);
    this.update();
  }

  private enter(sku: PackageSku, quantity: QuantityPair) {
    sku.quantity = quantity;
    this.update();
  }

  /** The minus leads down to nothing and back; a field that is left with nothing takes its SKU away. */
  private leave(sku: PackageSku, problem: QuantityProblem | undefined, tapped: boolean) {
    // Taking away the last chosen SKU also drops the package from the selection.
    if (problem && !tapped) this.selection.removeSku(this.choice, sku);
    this.update();
  }

  view(isFolded = false): TemplateResult {
    const { record, products } = this.choice;
    return html`
      <section class="card">
        <header class="package-head">
          ${promotionTag(record.iPromotionType)}
          <b>${record.cName}</b>
          ${this.count()}
        </header>
        ${products.map((product) => this.product(product, isFolded))}
      </section>`;
  }

  private count() {
    const { choice, selection } = this;
    const choose = () => {
      selection.add(choice);
      this.update();
    };
    // An ordered package has its count field from the start, even before it is in the selection,
    // and without a lower bound, just as leaveCount spares it the minimum.
    if (!choice.isOrdered && !selection.has(choice)) {
      return html`<button class="button small" @click=${choose}>${icon('plus')}${t('选择')}</button>`;
    }
    const field = stepper({
      value: this.typedCount ?? String(choice.count),
      unit: wholeUnit,
      min: choice.isOrdered ? undefined : choice.minimum,
      label: t('套数'),
      changed: (text) => this.typeCount(text),
      left: () => this.leaveCount(),
    });
    return html`<span class="package-count">${t('套数：')}${field}</span>`;
  }

  private product(product: PackageProduct, isFolded: boolean) {
    const { skus, record } = product;
    const { cName, cCode, imgUrl, oUnit } = record.oProduct;
    const required = this.choice.required(product);
    // A new package already proposes its first SKUs, so without this check it would read 12/12
    // before anyone has chosen it.
    const chosen = this.selection.has(this.choice) ? chosenQuantity(product) : 0;
    const head = {
      name: cName,
      code: cCode,
      picture: imgUrl,
      note: html`
        <span class="package-share">
          ${t('可选')}${required}${oUnit?.cName}
          <b class=${chosen === required ? 'whole' : ''}>${chosen}/${required}</b>
        </span>`,
    };
    const [only] = skus;
    // A lone SKU without a specification has nothing to tell it apart from its product, so both
    // share one line; the SKU adds its price and quantity to the head.
    const isSingle = skus.length === 1 && !only!.record.cSpecDescription;
    if (isFolded) return html`<article class="package-product">${goodsLine(head)}</article>`;
    return html`
      <article class="package-product">
        ${isSingle ? goodsLine({ ...head, ...this.sku(only!) }) : html`${goodsLine(head)}${skus.map((sku) => skuLine(this.sku(sku)))}`}
      </article>`;
  }

  private sku(sku: PackageSku): SkuLine {
    const { record, rules, quantity, isChosen } = sku;
    // A missing original price falls back to the sale price, which leaves nothing to strike
    // through.
    const { fSalePrice = 0, fOriginalSalePrice = fSalePrice } = record;
    // Compared as numbers, so that 4.5 and "4.50" count as the same price.
    const isCheaper = !pricesHidden() && Number(fOriginalSalePrice) !== Number(fSalePrice);
    const add = () => html`
      <button class="product-add reach" aria-label=${t('选购')} @click=${() => this.add(sku)}>${icon('plus')}</button>`;
    const field = () =>
      quantityField({
        rules,
        quantity,
        changed: (entered) => this.enter(sku, entered),
        left: (problem, tapped) => this.leave(sku, problem, tapped),
        refused: (text) => toast(text.includes('-') ? t('数量不能为负数') : t('数量错误'), 'error'),
        toNothing: true,
      });
    return {
      specification: record.cSpecDescription,
      quantity: html`
        <div class="package-sku">
          <div class="package-price">
            <span class="goods-unit-price">
              ${t('订购价:')}${price(masked(orWording(fSalePrice)))}${perUnit(rules.unit.cName)}
              ${when(isCheaper, () => html`<s>${price(fOriginalSalePrice)}</s>`)}
            </span>
            <div class="goods-note">${notes(record)}</div>
          </div>
          ${isChosen ? field() : add()}
        </div>`,
    };
  }
}
