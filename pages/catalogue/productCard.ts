import { session } from '../../app/session';
import { open } from '../../app/views';
import type { Product } from '../../records/product';
import { html, icon, nothing, repeat, type TemplateResult, texts, when } from '../../services/ui';
import {
  detailAddress,
  price,
  pricesShown,
  productName,
  productPicture,
  shownPrice,
  stockMark,
  suppliersShown,
} from './productView';

const t = texts('pages', 'productCard');

/** A product in a list; one that the server marks as not valid can neither be opened nor bought. */
export type ListedProduct = Product & { isValid?: boolean };

const isValid = (product: ListedProduct): boolean => product.isValid !== false;

/** Its tap area is the whole row or card, so that other buttons can stand in it. */
const openingName = (product: ListedProduct) => html`
  <button class="product-name" ?disabled=${!isValid(product)} @click=${() => open(detailAddress(product))}>
    ${productName(product.cName)}
  </button>`;

const stock = ({ cInventoryDisplay }: Product) =>
  when(cInventoryDisplay, () => html`<span class="product-stock">${cInventoryDisplay}</span>`);

const supplier = ({ bizName }: Product) =>
  when(
    suppliersShown() && bizName,
    () => html`<span class="product-supplier">${icon('store')}<span>${bizName}</span></span>`,
  );

/** A product over the whole width, with a button to buy it. `add` gets the button, to place a menu at it. */
export function productRow(
  product: ListedProduct,
  add?: (product: ListedProduct, button: HTMLElement) => void,
): TemplateResult {
  const mark = stockMark(product.productTip);
  const addButton = () => html`
    <button
      class="product-add"
      aria-label=${t('加入购物车')}
      @click=${(event: Event) => add?.(product, event.currentTarget as HTMLElement)}
    >
      ${icon('plus')}
    </button>`;
  return html`
    <article class="product-row ${isValid(product) ? '' : 'invalid'}">
      ${session.showImage ? productPicture(product.imgUrl, mark) : nothing}
      <div class="product-text">
        ${openingName(product)}
        <span class="product-codes">
          ${when(!session.showImage && mark, () => html`<span class="tag grey">${mark}</span>`)}
          ${when(product.cCode, () => html`<span>${t('编码:')}${product.cCode}</span>`)}
          ${when(product.cBarCode, () => html`<span>${t('条码:')}${product.cBarCode}</span>`)}
        </span>
        ${supplier(product)}
        <div class="product-foot">
          <span>${pricesShown() ? price(shownPrice(product)) : nothing} ${stock(product)}</span>
          ${add && isValid(product) ? addButton() : nothing}
        </div>
      </div>
    </article>`;
}

/** A product as one of several side by side. */
export const productCard = (product: ListedProduct): TemplateResult => html`
  <article class="product-card ${isValid(product) ? '' : 'invalid'}">
    ${productPicture(product.imgUrl, stockMark(product.productTip))}
    <div class="product-text">
      ${openingName(product)}
      ${supplier(product)}
      <div class="product-foot"><span>${pricesShown() ? price(shownPrice(product)) : nothing} ${stock(product)}</span></div>
    </div>
  </article>`;

const keyOf = ({ id, bizProductId }: Product) => `${id}/${bizProductId}`;

/** Cards in columns. */
export const productGrid = (products: ListedProduct[]): TemplateResult =>
  html`<div class="product-grid">${repeat(products, keyOf, productCard)}</div>`;

export const productRows = (products: ListedProduct[], add?: Parameters<typeof productRow>[1]): TemplateResult =>
  html`<div class="product-rows">${repeat(products, keyOf, (product) => productRow(product, add))}</div>`;
