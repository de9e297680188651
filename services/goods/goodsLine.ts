import { session } from '../../app/session';
import type { Numeric } from '../../records/decimal';
import { splitAttr } from '../../records/product';
import { html, icon, nothing, productPicture, type TemplateResult, texts, when } from '../ui';
import { perUnit, price, productName } from './productView';

const t = texts('services', 'goodsLine');

/** What is said of one SKU, wherever it stands. All of it may be missing. */
export interface SkuLine {
  /** Before everything else: a tick. */
  before?: unknown;
  /** False where this list shows none. */
  picture?: string | false;
  /** "已售罄": stands over the picture, and in words where there is none. */
  mark?: string;
  /** `cSpecDescription`, as the server sends it. */
  specification?: string;
  /** A tap on the specification leads to the other ones. */
  changeSpecification?: () => void;
  unitPrice?: Numeric;
  /** Before the unit price, where it isn't the usual one. */
  priceLabel?: string;
  unitName?: string;
  /** What all of it costs. */
  amount?: Numeric;
  /** Before the amount, where it isn't plain what it is. */
  amountLabel?: string;
  /** A `quantityField`, or the quantity in words. */
  quantity?: unknown;
  more?: unknown;
}

/** A product with its SKU, or with what its SKUs have in common. */
export interface GoodsLine extends SkuLine {
  name: string;
  code?: string;
  barCode?: string;
  /** Stands at the end of the code's line. */
  note?: unknown;
  /** Opens the product: a tap on its name or picture. */
  open?: () => void;
  /** A tap on the picture enlarges it instead. */
  openPicture?: () => void;
}

/** "口味:低糖 规格:500ml" */
export const specText = (description?: string | null): string =>
  splitAttr(description)
    .map(({ cName, cSpecItemName }) => `${cName}:${cSpecItemName}`)
    .join(' ');

const markText = (mark?: string) => when(mark, () => html`<span class="tag grey">${mark}</span>`);

function specs({ specification, changeSpecification }: SkuLine) {
  const text = specText(specification);
  if (!text || !changeSpecification) return when(text, () => html`<div class="goods-note">${text}</div>`);
  return html`<button class="goods-choice reach" @click=${changeSpecification}><span>${text}</span>${icon('chevron-down')}</button>`;
}

function details(line: SkuLine): TemplateResult {
  const { unitPrice, priceLabel = t('单价:'), unitName, amount, amountLabel, quantity, more } = line;
  const each = () => html`
    <span class="goods-unit-price">${priceLabel}${price(unitPrice!)}${perUnit(unitName)}</span>`;
  const money = () => html`
    <div class="goods-money">
      ${when(unitPrice !== undefined, each)}
      ${when(amount !== undefined, () => html`<span class="goods-amount">${when(amountLabel, () => html`<small>${amountLabel}</small>`)}${price(amount!)}</span>`)}
    </div>`;
  return html`
    ${specs(line)}
    ${when(unitPrice !== undefined || amount !== undefined, money)}
    ${quantity ?? nothing} ${more ?? nothing}`;
}

function pictured(picture: TemplateResult, open?: () => void, enlarge?: () => void): TemplateResult {
  if (enlarge)
    return html`<button class="goods-picture" aria-label=${t('查看图片')} @click=${enlarge}>${picture}</button>`;
  // The name says the same to those who can't see the picture.
  return html`<span class="goods-picture" aria-hidden="true" @click=${open}>${picture}</span>`;
}

/** A line of goods as every list of them shows it: a cart, an order, a return. Its styles need nothing around it. */
export function goodsLine(line: GoodsLine): TemplateResult {
  const { name, code, barCode, picture, mark, before, note, open, openPicture } = line;
  const shownName = productName(name);
  const isPictured = session.showImage && picture !== false;
  return html`
    <div class="goods-line ${mark ? 'gone' : ''}">
      ${before ?? nothing} ${when(isPictured, () => pictured(productPicture(picture || undefined, mark), open, openPicture))}
      <div class="goods-text">
        ${
          open
            ? html`<button class="product-name" @click=${open}><span>${shownName}</span></button>`
            : html`<span class="product-name">${shownName}</span>`
        }
        <div class="product-codes">
          ${when(!isPictured, () => markText(mark))}
          ${when(code, () => html`<span>${t('编码:')}${code}</span>`)}
          ${when(barCode, () => html`<span>${t('条码:')}${barCode}</span>`)}
          ${note ?? nothing}
        </div>
        ${details(line)}
      </div>
    </div>`;
}

/** One of several SKUs below their product. */
export const skuLine = (line: SkuLine & { openPicture?: () => void }): TemplateResult => html`
  <div class="goods-line ${line.mark ? 'gone' : ''}">
    ${line.before ?? nothing}
    ${when(
      line.picture,
      () =>
        html`<button class="goods-picture small" aria-label=${t('查看图片')} @click=${line.openPicture}>${productPicture(line.picture || undefined)}</button>`,
    )}
    <div class="goods-text">${markText(line.mark)} ${details(line)}</div>
  </div>`;
