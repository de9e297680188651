/*
 * Draws product rows with their SKUs and the list of what has been picked. It keeps no state: the
 * view object brings the selection, the key of the open field and the actions to call, and the
 * owner has to draw again after a change. Rows are guarded by identity, so a change shows only if
 * it replaces the picked entry, as QuickOrderSelection does, and doesn't alter it in place.
 */
import { option } from '../../app/options';
import { pricesHidden } from '../../app/session';
import { open } from '../../app/views';
import type { Product } from '../../records/product';
import type { QuantityPair, QuantityProblem } from '../../records/quantityPair';
import { goodsLine, specText } from '../../services/goods/goodsLine';
import { supplier } from '../../services/goods/productCard';
import {
  currencyInUse,
  detailAddress,
  orWording,
  price,
  pricesShown,
  stockMark,
} from '../../services/goods/productView';
import { quantityField } from '../../services/goods/quantityField';
import { guard, html, icon, repeat, swipeRow, type TemplateResult, texts, when } from '../../services/ui';
import { lineAmount, type PickedSku, type QuickOrderSelection } from './QuickOrderSelection';
import type { QuickProduct, QuickSku } from './quickProducts';

const t = texts('pages', 'quickRows');

/** What a tap or a typed quantity does. */
export interface QuickActions {
  /**
   * Reached only from the plus button, which is drawn for SKUs that aren't picked yet.
   */
  add(sku: QuickSku): void;
  /** Quantities become fields when they are tapped. */
  openField(sku: QuickSku): void;
  enter(sku: QuickSku, quantity: QuantityPair): void;
  /** The quantity stands as it is now. */
  leave(sku: QuickSku, problem: QuantityProblem | undefined, tapped: boolean): void;
  remove(picked: PickedSku): void;
  showPromotions(product: Product): void;
}

interface QuickView {
  selected: QuickOrderSelection;
  /** The key of the SKU whose quantity is a field. */
  opened?: string;
  actions: QuickActions;
  /** There is no room beside the pictures. */
  isNarrow: boolean;
}

/**
 * Decides whether prices have a place at all; whether the figure in it is masked is settled
 * separately by unitPrice.
 */
export const quickPricesShown = (): boolean => !!option('QUICKORDERISSHOWPRICE') && pricesShown();

const specsOf = ({ record }: QuickSku) => (option('QUICKORDERISSHOWSKUDESC') ? record.cSpecDescription : '');

/**
 * A picked SKU shows the price kept for its quantity, any other the sale price of its record.
 * Since ?? skips only null and undefined, a price of 0 is kept.
 */
const unitPrice = (sku: QuickSku, picked?: PickedSku) =>
  pricesHidden() ? '***' : orWording(picked?.price ?? sku.record.fSalePrice);

/**
 * open is left out just for the SKU whose key is the opened one. As the view holds a single key,
 * opening one field closes the one before.
 */
const quantityOf = (picked: PickedSku, { opened, actions }: QuickView, isShort = false) =>
  quantityField({
    rules: picked.rules,
    quantity: picked.quantity,
    changed: (quantity) => actions.enter(picked, quantity),
    left: (problem, tapped) => actions.leave(picked, problem, tapped),
    toNothing: true,
    isShort,
    open: picked.key === opened ? undefined : () => actions.openField(picked),
  });

function skuRow(sku: QuickSku, view: QuickView): TemplateResult {
  const { record, rules } = sku;
  const picked = view.selected.find(sku);
  // A mark appears as a grey tag and also disables the plus button. A SKU that is already picked
  // keeps its quantity field in spite of it, so it can still be changed.
  const mark = stockMark(record.productTip);
  const hasStock = option('QUICKORDERISSHOWINVENTORY') && option('INVENTORYDISPLAY') !== 'NONE';
  // Drops empty texts and the false of an option that is off, so that no blank line is drawn when
  // neither specification nor code is left.
  const notes = [specText(specsOf(sku)), option('QUICKORDERISSHOWSKUCODE') && record.cCode].filter(Boolean);
  const add = () => html`
    <button class="product-add" aria-label=${t('选购')} ?disabled=${!!mark} @click=${() => view.actions.add(sku)}>
      ${icon('plus')}
    </button>`;
  return html`
    <div class="quick-sku">
      <div class="quick-sku-text">
        ${when(notes.length > 0, () => html`<div>${notes.join(' ')}</div>`)}
        ${when(quickPricesShown(), () => html`${price(unitPrice(sku, picked))}<wbr /><span class="quick-whole">/${rules.unit?.cName}</span>`)}
        ${when(hasStock, () => html`<span class="product-stock">${record.cInventoryDisplay}</span>`)}
        ${when(mark, () => html`<span class="tag grey">${mark}</span>`)}
      </div>
      ${picked ? quantityOf(picked, view, true) : add()}
    </div>`;
}

function productRow({ record }: QuickProduct, skus: QuickSku[], isMerged: boolean, view: QuickView): TemplateResult {
  // Only an explicit false makes a product invalid, which marks the row and takes away its link to
  // the details; a missing flag counts as valid. Merged rows aren't checked for it.
  const isValid = isMerged || record.isValid !== false;
  const promotions = () =>
    isMerged
      ? html`<span class="tag red">${t('促')}</span>`
      : html`
        <button class="tag red quick-promotions" @click=${() => view.actions.showPromotions(record)}>${t('优惠说明')}</button>`;
  const lines = skus.map((sku) => skuRow(sku, view));
  // A single SKU goes beside the picture when there is room. Three SKUs, or one in a narrow view,
  // go below the goods line instead; the two places in the template exclude each other.
  const isBeside = skus.length === 1 && !view.isNarrow;
  return html`
    <article class="product-row ${isValid ? '' : 'invalid'}">
      ${goodsLine({
        name: record.cName,
        code: option('QUICKORDERISSHOWPRODUCTCODE') ? record.cCode : undefined,
        picture: !!option('QUICKORDERISSHOWIMG') && ((isMerged && skus[0]?.record.imgUrl) || record.imgUrl),
        mark: stockMark(record.productTip),
        note: when(record.lsPromotionFlags?.length, promotions),
        open: isValid ? () => void open(detailAddress(record)) : undefined,
        more: html`${when(option('QUICKORDERISSHOWBIZ'), () => supplier(record))}${isBeside ? lines : ''}`,
      })}
      ${isBeside ? '' : lines}
    </article>`;
}

/** The products of a list, each with its SKUs; or each SKU by itself, where the tenant wants it so. */
export function quickRows(products: QuickProduct[], view: QuickView): TemplateResult {
  // A product with three SKUs gives three rows when merged, otherwise one row with three lines. In
  // the unmerged form an invalid product keeps its row but gets no SKUs, so nothing of it can be
  // picked there.
  const isMerged = !!option('QUICKORDERISMERGESKUINFO');
  const row = (product: QuickProduct, skus: QuickSku[]) => {
    const picked = skus.map((sku) => view.selected.find(sku));
    // Stays undefined unless the open field lies in this very row. Moving the field from product A
    // to product B therefore redraws those two rows and no others.
    const opened = skus.find(({ key }) => key === view.opened)?.key;
    // Everything that can change within a row has to be in this array. With the product, the open
    // key and the picked entries in it, typing a quantity redraws one row and not the whole list.
    return guard([product, opened, ...picked], () => productRow(product, skus, isMerged, view));
  };
  return html`
    <div class="product-rows quick-rows">
      ${products.map((product) => {
        if (isMerged) return product.skus.map((sku) => row(product, [sku]));
        return row(product, product.record.isValid === false ? [] : product.skus);
      })}
    </div>`;
}

/** What has been picked, to be changed or taken out. */
export function pickedRows(view: QuickView): TemplateResult {
  const row = (picked: PickedSku) => {
    const { product, rules } = picked;
    // This is false when prices aren't shown, and spreading false adds no fields, so the goods
    // line then gets neither unit price nor amount.
    const money = quickPricesShown() && {
      unitPrice: unitPrice(picked, picked),
      unitName: rules.unit?.cName,
      amount: pricesHidden() ? '***' : lineAmount(picked, currencyInUse()),
    };
    const line = goodsLine({
      name: product.cName,
      picture: false,
      specification: specsOf(picked),
      ...money,
      quantity: quantityOf(picked, view),
    });
    return swipeRow(html`<div class="quick-picked">${line}</div>`, {
      text: t('删除'),
      tapped: () => view.actions.remove(picked),
    });
  };
  // Keyed by SKU, so that after a removal the other rows keep their own elements. The guard also
  // compares whether the row is the opened one, since that can change while the entry stays the
  // same.
  return html`
    ${repeat(
      view.selected.list,
      ({ key }) => key,
      (picked) => guard([picked, picked.key === view.opened], () => row(picked)),
    )}`;
}
