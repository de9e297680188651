import { option } from '../../app/options';
import { pricesHidden, session } from '../../app/session';
import { open } from '../../app/views';
import type { Numeric } from '../../records/decimal';
import type { Unit } from '../../records/unit';
import { promotionName } from '../../services/business/decorators';
import { detailAddress, pictureSize, price, productName, stockMark } from '../../services/goods/productView';
import {
  guard,
  html,
  icon,
  productPicture,
  repeat,
  rowTick,
  showPictures,
  stepper,
  type TemplateResult,
  texts,
  when,
} from '../../services/ui';
import {
  type CartEntry,
  type CartModel,
  type CartPackage,
  type CartProduct,
  type CartSku,
  type CountedEntry,
  productTotal,
  typedQuantity,
} from './cartModel';

const t = texts('pages', 'cartRows');

/** What a tap or a typed quantity does. */
export interface CartActions {
  tick(entry: CartEntry): void;
  /** Quantities become fields when they are tapped. */
  openField(entry: CountedEntry): void;
  type(entry: CountedEntry, text: string): void;
  /** The quantity stands as it is now. */
  leave(entry: CountedEntry): void;
  refuse(text: string): void;
  changeSku(product: CartProduct, sku: CartSku): void;
  showPromotions(product: CartProduct): void;
}

/** Packages are counted in whole numbers. */
const WHOLE: Unit = { cName: '', unitPrecision: 0, unitRoundType: 1 };

const keyOf = ({ key }: { key: string }) => key;

const amount = (value: Numeric): TemplateResult => price(pricesHidden() ? '***' : value);

const measured = (quantity: Numeric | undefined, unit?: Unit) => `${quantity ?? ''}${unit?.cName ?? ''}`;

const promotionTag = (name: string | undefined) => when(name, () => html`<span class="tag red">${name}</span>`);

const specTexts = ({ specItems }: CartSku): string =>
  specItems.map(({ cName, cSpecItemName }) => `${cName}:${cSpecItemName}`).join(' ');

/** What one piece costs, and all of them. */
const money = ({ record, unit, total }: CartSku) => html`
  <div class="cart-money">
    <span class="cart-unit-price">${t('单价:')}${price(record.__renderSalePrice ?? '')}/${unit?.cName}</span>
    <span class="cart-amount">${amount(total)}</span>
  </div>`;

/** The picture and the name of a product, which open it, with what is said of it. */
function productHead({ record, bizProductId }: CartProduct, mark: string, more: unknown): TemplateResult {
  const openDetail = () => open(detailAddress({ id: record.id, bizProductId }));
  const picture = () => html`
    <button class="cart-picture" tabindex="-1" @click=${openDetail}>${productPicture(record.imgUrl, mark)}</button>`;
  return html`
    ${when(session.showImage, picture)}
    <div class="cart-text">
      <button class="cart-name" @click=${openDetail}>${productName(record.cName)}</button>
      <div class="cart-note">${t('编码:')}${record.cCode}</div>
      ${more}
    </div>`;
}

interface CartView {
  cart: CartModel;
  /** How many of the products are drawn. */
  count: number;
  /** The key of the entry whose quantity is a field. */
  opened?: string;
  actions: CartActions;
}

/** First the packages, then the products of each supplier. */
export function cartRows({ cart, count, opened, actions }: CartView): TemplateResult {
  const { editing } = cart;

  const tick = (entry: CartEntry, label: string) => rowTick(label, cart.checkStatus(entry), () => actions.tick(entry));

  const field = (entry: CountedEntry, label: string, unit?: Unit, min?: number) =>
    stepper({
      value: typedQuantity(entry),
      unit,
      min,
      label,
      changed: (text) => actions.type(entry, text),
      left: () => actions.leave(entry),
      refused: (text) => actions.refuse(text),
      open: entry.key === opened ? undefined : () => actions.openField(entry),
    });

  const hasField = ({ skus }: CartProduct) => skus.find((sku) => sku.key === opened)?.key;

  /** Where there are others to choose from, edit mode changes the SKU and its quantity together. */
  function line(product: CartProduct, sku: CartSku) {
    const { auxOrder, showAuxUnit, unit, auxUnit, specItems } = sku;
    const main = measured(sku.quantity, unit);
    const aux = measured(sku.auxUnitQuantity, auxUnit?.oUnit);
    const entered = auxOrder ? auxUnit?.oUnit : unit;
    const chooser = () => html`
      <button class="cart-chooser" @click=${() => actions.changeSku(product, sku)}>
        <span>${specTexts(sku)}</span>${icon('chevron-down')}
      </button>
      ${money(sku)}
      <div class="cart-note">${t('数量:')}${auxOrder ? aux : main}</div>`;
    if (editing && specItems.length > 0) return chooser();
    return html`
      ${when(specItems.length > 0, () => html`<div class="cart-note">${specTexts(sku)}</div>`)}
      ${money(sku)}
      <div class="cart-quantity" data-key=${sku.key}>
        ${field(sku, t('数量'), entered, entered?.unitPrecision === 0 ? 1 : 0)}
        <span>${entered?.cName}</span>
        ${when(showAuxUnit, () => html`<span class="cart-note">(${auxOrder ? main : aux})</span>`)}
      </div>`;
  }

  /** One of several lines of a product. */
  function ownLine(product: CartProduct, sku: CartSku) {
    const { imgUrl, productTip } = sku.record.oSKU;
    const picture = () => html`
      <button class="cart-sku-picture" aria-label=${t('查看图片')} @click=${() => showPictures([pictureSize(imgUrl!, 'PL')])}>
        ${productPicture(imgUrl)}
      </button>`;
    return html`
      <div class="cart-head">
        ${tick(sku, specTexts(sku))}
        ${when(option('SHOWPRODUCTSKUIMAGE') && imgUrl, picture)}
        <div class="cart-text">
          ${when(stockMark(productTip), () => html`<span class="tag grey">${stockMark(productTip)}</span>`)}
          ${line(product, sku)}
        </div>
      </div>`;
  }

  function total(product: CartProduct) {
    const { quantity, auxUnitQuantity } = productTotal(product);
    const aux = auxUnitQuantity > 0 ? t('(销售数量:{0})', auxUnitQuantity) : '';
    return html`<div class="cart-note">${measured(quantity, product.skus[0]?.unit)}\u00a0${aux}</div>`;
  }

  function productRow(product: CartProduct) {
    const { skus, promotions, record } = product;
    const marks = skus.map((sku) => stockMark(sku.record.oSKU.productTip));
    const several = skus.length > 1;
    const promotionStrip = () => html`
      <button class="cart-promotions" @click=${() => actions.showPromotions(product)}>
        ${promotions.map(({ name }) => promotionTag(name))}${t('优惠说明')}${icon('chevron-down')}
      </button>`;
    return html`
      <article class="cart-product">
        ${when(promotions.length > 0, promotionStrip)}
        <div class="cart-head">
          ${tick(product, record.cName)}
          ${productHead(product, marks.every(Boolean) ? marks[0]! : '', several ? total(product) : line(product, skus[0]!))}
        </div>
        ${when(several, () => repeat(skus, keyOf, (sku) => ownLine(product, sku)))}
      </article>`;
  }

  const packageLine = (sku: CartSku) => html`
    ${when(sku.specItems.length > 0, () => html`<div class="cart-note">${specTexts(sku)}</div>`)}
    ${money(sku)}
    <div class="cart-note">
      ×${measured(sku.quantity, sku.unit)}${when(sku.auxUnitQuantity, () => `(${measured(sku.auxUnitQuantity, sku.auxUnit?.oUnit)})`)}
    </div>`;

  function packageCard(group: CartPackage) {
    const { record, invalid, hasSpecItems, groupQuantity } = group;
    const edit = () => open(`pages/combineEdit.html?id=${record.iCombinationGroupId}`);
    const fixedCount = hasSpecItems || invalid;
    return html`
      <section class="card cart-package ${invalid ? 'invalid' : ''}" data-key=${group.key}>
        <header class="cart-title">
          <span class=${invalid && !editing ? 'cart-no-tick' : ''}>${tick(group, record.cPreName)}</span>
          ${promotionTag(promotionName(record.iPromotionType))}
          <b>${record.cPreName}</b>
          ${when(invalid, () => html`<span class="tag grey">${t('已失效')}</span>`)}
          ${when(editing && !invalid, () => html`<button class="link" @click=${edit}>${t('编辑')}</button>`)}
        </header>
        ${group.products.map(
          (product) => html`
            <div class="cart-head">
              ${productHead(product, stockMark(product.skus[0]!.record.oSKU.productTip), product.skus.map(packageLine))}
            </div>`,
        )}
        <footer class="cart-count">
          ${t('套数：')}${fixedCount ? groupQuantity : field(group, t('套数'), WHOLE, record.oGroup.iMinOrderQuantity)}
        </footer>
      </section>`;
  }

  const supplierCard = (products: CartProduct[]) => html`
    <section class="card">
      ${when(
        products[0]!.bizName,
        () => html`<header class="cart-title cart-supplier">${icon('store')}<b>${products[0]!.bizName}</b></header>`,
      )}
      ${repeat(products, keyOf, (product) => guard([product, editing, hasField(product)], () => productRow(product)))}
    </section>`;

  return html`
    ${repeat(cart.groups, keyOf, (group) => guard([group, editing, group.key === opened], () => packageCard(group)))}
    ${repeat(cart.suppliers(count), ([product]) => product!.bizId, supplierCard)}`;
}
