/*
 * Draws the cart as templates and changes nothing itself: taps and typed quantities go to the
 * caller's CartActions, and the caller draws again. The cart model supplies packages, products and
 * ticks, and its edit mode decides between quantity fields, SKU choice and package editing. Rows
 * are guarded by identity, which works because the model replaces each product or package it
 * changes; whatever else alters a row has to be among its guard's values.
 */
import { option } from '../../app/options';
import { open } from '../../app/views';
import type { QuantityPair, QuantityProblem } from '../../records/quantityPair';
import type { Unit } from '../../records/unit';
import { goodsLine, type SkuLine, skuLine, specText } from '../../services/goods/goodsLine';
import { detailAddress, masked, orWording, pictureSize, stockMark } from '../../services/goods/productView';
import { promotionsLink, promotionTag } from '../../services/goods/promotions/promotionsLink';
import { quantityField } from '../../services/goods/quantityField';
import { guard, html, icon, repeat, rowTick, showPictures, type TemplateResult, texts, when } from '../../services/ui';
import {
  type CartEntry,
  type CartModel,
  type CartPackage,
  type CartProduct,
  type CartSku,
  type CountedEntry,
  hasChoice,
  hasSpecs,
  productTotal,
} from './cartModel';

const t = texts('pages', 'cartRows');

/** What a tap or a typed quantity does. */
export interface CartActions {
  /**
   * Gets the entry without its new state, so the receiver has to work out whether the tick goes on
   * or off.
   */
  tick(entry: CartEntry): void;
  /** Quantities become fields when they are tapped. */
  openField(entry: CountedEntry): void;
  enter(entry: CountedEntry, quantity: QuantityPair): void;
  /** The quantity stands as it is now. */
  leave(entry: CountedEntry, problem?: QuantityProblem): void;
  refuse(text: string): void;
  changeSku(product: CartProduct, sku: CartSku): void;
  /**
   * Offered in edit mode, and just for packages that are still valid.
   */
  editPackage(group: CartPackage): void;
}

/**
 * The model's keys stay the same when an entry is replaced, so a changed row is updated in its
 * place.
 */
const keyOf = ({ key }: { key: string }) => key;

/**
 * A quantity of 0 is kept, as in 0kg, while a missing one leaves the unit's name alone.
 */
const measured = (quantity: string | number | undefined, unit?: Unit) => `${quantity ?? ''}${unit?.cName ?? ''}`;

/** What one piece costs, and all of them. */
const money = ({ record, rules, total }: CartSku): SkuLine => ({
  unitPrice: masked(orWording(record.fSalePrice)),
  unitName: rules.unit?.cName,
  amount: masked(total),
});

interface CartView {
  cart: CartModel;
  /** How many of the products are drawn. */
  count: number;
  /** The key of the entry whose quantity is a field. */
  opened?: string;
  /**
   * Rows that a guard skips keep the actions they were last drawn with, so a later object has to
   * act like the earlier one.
   */
  actions: CartActions;
}

/** First the packages, then the products of each supplier. */
export function cartRows({ cart, count, opened, actions }: CartView): TemplateResult {
  const { editing } = cart;

  const tick = (entry: CartEntry, label: string) => rowTick(label, cart.checkStatus(entry), () => actions.tick(entry));

  const field = (entry: CountedEntry, label: string) => html`
    <span data-key=${entry.key}>
      ${quantityField({
        rules: entry.rules,
        quantity: entry.quantity,
        label,
        changed: (quantity) => actions.enter(entry, quantity),
        left: (problem) => actions.leave(entry, problem),
        refused: (text) => actions.refuse(text),
        open: entry.key === opened ? undefined : () => actions.openField(entry),
      })}
    </span>`;

  // Gives the key and not just true, so that the guard also notices when the field moves from one
  // line of a product to another.
  const hasField = ({ skus }: CartProduct) => skus.find((sku) => sku.key === opened)?.key;

  /** Where there are others to choose from, edit mode changes the SKU and its quantity together. */
  function line(product: CartProduct, sku: CartSku): SkuLine {
    const { rules, quantity } = sku;
    // Shows the unit the quantity is typed in: with entry aux, a pair of main 24 and aux 2 shows
    // the 2 with the auxiliary unit.
    const entered = () =>
      rules.entry === 'aux' ? measured(quantity.aux, rules.auxUnit?.oUnit) : measured(quantity.main, rules.unit);
    // A SKU without specifications has nothing to choose, so it keeps its quantity field even in
    // edit mode.
    const isChosen = editing && hasSpecs(sku);
    return {
      ...money(sku),
      specification: sku.record.oSKU.cSpecDescription,
      changeSpecification: isChosen ? () => actions.changeSku(product, sku) : undefined,
      quantity: isChosen ? html`<div class="goods-note">${t('数量:')}${entered()}</div>` : field(sku, t('数量')),
    };
  }

  /** One of several lines of a product. */
  function ownLine(product: CartProduct, sku: CartSku) {
    const { imgUrl, productTip, cSpecDescription } = sku.record.oSKU;
    return skuLine({
      ...line(product, sku),
      before: tick(sku, specText(cSpecDescription)),
      picture: option('SHOWPRODUCTSKUIMAGE') ? imgUrl : undefined,
      openPicture: () => showPictures([pictureSize(imgUrl!, 'PL')]),
      mark: stockMark(productTip),
    });
  }

  function total(product: CartProduct): SkuLine {
    // The sum bears the main unit of the first line: lines of 2 and 3 show as 5 of that unit. The
    // auxiliary sum is left out when it is 0.
    const { quantity, auxUnitQuantity } = productTotal(product);
    const aux = auxUnitQuantity > 0 ? t('(销售数量:{0})', auxUnitQuantity) : '';
    return {
      quantity: html`<div class="goods-note">${measured(quantity, product.skus[0]?.rules.unit)}\u00a0${aux}</div>`,
    };
  }

  /** The product's own part of its line. */
  const head = ({ record, bizProductId, skus }: CartProduct) => {
    // The product is marked only if all its lines are, and then with the mark of the first;
    // otherwise each marked line shows its own.
    const marks = skus.map((sku) => stockMark(sku.record.oSKU.productTip));
    return {
      name: record.cName,
      code: record.cCode,
      picture: record.imgUrl,
      mark: marks.every(Boolean) ? marks[0] : undefined,
      open: () => void open(detailAddress({ id: record.id, bizProductId })),
    };
  };

  function productRow(product: CartProduct) {
    const { key, skus, record, bizId, bizProductId } = product;
    // A single line is merged into the product's row. With several, that row shows the total, and
    // each line follows with its own tick, price and quantity. There is at least one line, because
    // the model creates a product together with its first.
    const several = skus.length > 1;
    return html`
      <article class="cart-product" data-product=${key}>
        ${goodsLine({
          ...head(product),
          ...(several ? total(product) : line(product, skus[0]!)),
          before: tick(product, record.cName),
          note: promotionsLink(skus[0]!.record.lsPromotionFlags, { productId: record.id, bizId, bizProductId }),
        })}
        ${when(several, () => repeat(skus, keyOf, (sku) => ownLine(product, sku)))}
      </article>`;
  }

  const packagedLine = (sku: CartSku) => {
    // Plain text, since these quantities follow from the number of packages. With 2 box and 24 pc
    // it reads ×2box(24pc).
    const { quantity, rules, record } = sku;
    const aux = quantity.aux ? `(${measured(quantity.aux, rules.auxUnit?.oUnit)})` : '';
    return skuLine({
      ...money(sku),
      specification: record.oSKU.cSpecDescription,
      quantity: html`<div class="goods-note">×${measured(quantity.main, rules.unit)}${aux}</div>`,
    });
  };

  function packageCard(group: CartPackage) {
    // An invalid package can be ticked only for deletion, so outside edit mode its tick gets a
    // class of its own. Its count is plain text, as is that of a package with SKUs to choose from,
    // whose editor sets it.
    const { record, invalid, quantity } = group;
    const edit = () => actions.editPackage(group);
    return html`
      <section class="card cart-package ${invalid ? 'invalid' : ''}">
        <header class="cart-title">
          <span class=${invalid && !editing ? 'cart-no-tick' : ''}>${tick(group, record.cPreName)}</span>
          ${promotionTag(record.iPromotionType)}
          <b>${record.cPreName}</b>
          ${when(invalid, () => html`<span class="tag grey">${t('已失效')}</span>`)}
          ${when(editing && !invalid, () => html`<button class="link reach" @click=${edit}>${t('编辑')}</button>`)}
        </header>
        ${group.products.map((product) => goodsLine({ ...head(product), more: product.skus.map(packagedLine) }))}
        <footer class="cart-count">
          ${t('套数：')}${invalid || hasChoice(group) ? quantity.main : field(group, t('套数'))}
        </footer>
      </section>`;
  }

  // Expects products of one supplier, as the first one names them all; without a name there is no
  // header.
  const supplierCard = (products: CartProduct[]) => html`
    <section class="card">
      ${when(
        products[0]!.bizName,
        () => html`<header class="cart-title cart-supplier">${icon('store')}<b>${products[0]!.bizName}</b></header>`,
      )}
      ${repeat(products, keyOf, (product) => guard([product, editing, hasField(product)], () => productRow(product)))}
    </section>`;

  // The count limits the products, while packages are all drawn. The supplier's id can serve as
  // key because the model keeps the products of a supplier next to each other, so no id comes up
  // twice.
  return html`
    ${repeat(cart.groups, keyOf, (group) => guard([group, editing, group.key === opened], () => packageCard(group)))}
    ${repeat(cart.suppliers(count), ([product]) => product!.bizId, supplierCard)}`;
}
