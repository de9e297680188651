import { open } from '../../app/views';
import type { Product } from '../../records/product';
import { guard, html, icon, nothing, productPicture, repeat, type TemplateResult, texts, when } from '../ui';
import { goodsLine } from './goodsLine';
import {
  detailAddress,
  presalesOf,
  price,
  pricesShown,
  productName,
  shownPrice,
  stockMark,
  suppliersShown,
} from './productView';

const t = texts('services', 'productCard');

/** Only lists that ask for it tell whether a product can be opened and bought. */
const isValid = (product: Product): boolean => product.isValid !== false;

/** Its tap area is the whole row or card, so that other buttons can stand in it. */
const openingName = (product: Product) => html`
  <button class="product-name" ?disabled=${!isValid(product)} @click=${() => open(detailAddress(product))}>
    <span>${productName(product.cName)}</span>
  </button>`;

const stock = ({ cInventoryDisplay }: Product) =>
  when(cInventoryDisplay, () => html`<span class="product-stock">${cInventoryDisplay}</span>`);

/** The product's supplier, where there are several. */
export const supplier = ({ bizName }: Product) =>
  when(
    suppliersShown() && bizName,
    () => html`<span class="product-supplier">${icon('store')}<span>${bizName}</span></span>`,
  );

/** A product over the whole width, with a button to buy it. `add` gets the button, to place a menu at it. */
function productRow(product: Product, add?: (product: Product, button: HTMLElement) => void): TemplateResult {
  const { cName, cCode, cBarCode, imgUrl, productTip } = product;
  const mark = stockMark(productTip);
  const addButton = () => html`
    <button
      class="product-add reach ${mark && presalesOf(product).length === 0 ? 'grey' : ''}"
      aria-label=${t('加入购物车')}
      @click=${(event: Event) => add?.(product, event.currentTarget as HTMLElement)}
    >
      ${icon('plus')}
    </button>`;
  const foot = html`
    ${supplier(product)}
    <div class="product-foot">
      <span>${pricesShown() ? price(shownPrice(product)) : nothing} ${stock(product)}</span>
      ${add && isValid(product) ? addButton() : nothing}
    </div>`;
  return html`
    <article class="product-row ${isValid(product) ? '' : 'invalid'}">
      ${goodsLine({
        name: cName,
        code: cCode,
        barCode: cBarCode,
        picture: imgUrl,
        mark,
        open: isValid(product) ? () => void open(detailAddress(product)) : undefined,
        more: foot,
      })}
    </article>`;
}

/** A product as one of several side by side. */
export const productCard = (product: Product): TemplateResult => html`
  <article class="product-card ${isValid(product) ? '' : 'invalid'}">
    ${productPicture(product.imgUrl, stockMark(product.productTip))}
    <div class="product-text">
      ${openingName(product)}
      ${supplier(product)}
      <div class="product-foot"><span>${pricesShown() ? price(shownPrice(product)) : nothing} ${stock(product)}</span></div>
    </div>
  </article>`;

type Identity = Pick<Product, 'id' | 'bizProductId'>;

/** Two suppliers may sell the same product. */
export const productKey = ({ id, bizProductId }: Identity): string => `${id}/${bizProductId}`;

const BLOCK = 12;

/** What lies out of sight costs a phone nothing when it is drawn in blocks, and a block that stays the same isn't drawn again. */
const inBlocks = <Row extends Identity>(products: Row[], style: string, draw: (product: Row) => TemplateResult) =>
  Array.from({ length: Math.ceil(products.length / BLOCK) }, (_, index) => {
    const block = products.slice(index * BLOCK, (index + 1) * BLOCK);
    return guard(block, () => html`<div class=${style}>${repeat(block, productKey, draw)}</div>`);
  });

/** Cards in columns. */
export const productGrid = (products: Product[]): TemplateResult =>
  html`${inBlocks(products, 'product-grid', productCard)}`;

/** Rows below each other. A product that stays the same isn't drawn again. */
export const rowsOfProducts = <Row extends Identity>(rows: Row[], draw: (row: Row) => TemplateResult): TemplateResult =>
  html`<div class="product-rows">${inBlocks(rows, 'product-block', draw)}</div>`;

/** The same for dealers. `add` must stay the same from one drawing to the next. */
export const productRows = (products: Product[], add?: Parameters<typeof productRow>[1]): TemplateResult =>
  rowsOfProducts(products, (product) => productRow(product, add));
