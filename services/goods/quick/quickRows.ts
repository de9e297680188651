import { open } from '../../../app/views';
import type { QuantityPair, QuantityProblem } from '../../../records/quantityPair';
import { guard, html, icon, keyed, repeat, swipeRow, type TemplateResult, texts, when } from '../../ui';
import { goodsLine, specText } from '../goodsLine';
import { supplier } from '../productCard';
import { currencyInUse, detailAddress, masked, orWording, price } from '../productView';
import { promotionsLink } from '../promotions/promotionsLink';
import { quantityField } from '../quantityField';
import { lineAmount, type PickedSku, type QuickSelection } from './QuickSelection';
import type { QuickProduct, QuickSku } from './quickProducts';

const t = texts('services', 'quickRows');

/** What a tap or a typed quantity does. */
export interface QuickActions {
  add(sku: QuickSku): void;
  /** Quantities become fields when they are tapped. */
  openField(sku: QuickSku): void;
  enter(sku: QuickSku, quantity: QuantityPair): void;
  /** The quantity stands as it is now. */
  leave(sku: QuickSku, problem: QuantityProblem | undefined, tapped: boolean): void;
}

/** What a list tells of its products. */
export interface QuickLook {
  pictures: boolean;
  productCodes: boolean;
  skuCodes: boolean;
  specs: boolean;
  prices: boolean;
  stock: boolean;
  suppliers: boolean;
  /** Beside a quantity stands what it comes to in the other unit. */
  bothUnits?: boolean;
  /** Each SKU stands by itself, without its product. */
  isMerged?: boolean;
  /** A tap on a product opens it. */
  opens?: boolean;
  /** What is off the shelf can be picked, too. */
  takesInvalid?: boolean;
  /** Why a product or SKU can't be picked, by its `productTip`: "已售罄". */
  mark: (tip: number | undefined) => string;
}

export interface QuickView {
  selected: QuickSelection;
  /** The key of the SKU whose quantity is a field. */
  opened?: string;
  actions: QuickActions;
  look: QuickLook;
  /** There is no room beside the pictures. */
  isNarrow: boolean;
  /** The customer for whom goods are picked, when it isn't the user. */
  agentId?: number;
}

const specsOf = ({ record }: QuickSku, { specs }: QuickLook) => (specs ? record.cSpecDescription : '');

const unitPrice = (sku: QuickSku, picked?: PickedSku) => masked(orWording(picked?.price ?? sku.record.fSalePrice));

const quantityOf = (picked: PickedSku, { opened, actions }: QuickView, isShort = false) =>
  quantityField({
    rules: picked.rules,
    quantity: picked.quantity,
    changed: (quantity) => actions.enter(picked, quantity),
    left: (problem, tapped) => actions.leave(picked, problem, tapped),
    toNothing: true,
    tapsPassLimit: true,
    isShort,
    open: picked.key === opened ? undefined : () => actions.openField(picked),
  });

function skuRow(sku: QuickSku, view: QuickView): TemplateResult {
  const { record, rules } = sku;
  const { look } = view;
  const picked = view.selected.find(sku);
  const mark = look.mark(record.productTip);
  const specs = specText(specsOf(sku, look));
  const unitName = rules.unit.cName;
  // Beside the classes there is no room for a long one.
  const hasUnit = unitName && !(look.isMerged && view.isNarrow && unitName.length > 2);
  const unit = when(hasUnit, () => html`<span class="quick-whole">/${unitName}</span>`);
  const code = look.skuCodes && record.cCode;
  const add = () => html`
    <button class="product-add reach" aria-label=${t('选购')} ?disabled=${!!mark} @click=${() => view.actions.add(sku)}>
      ${icon('plus')}
    </button>`;
  return html`
    <div class="quick-sku">
      ${when(specs || code, () => html`<div class="quick-specs">${specs} ${when(code, () => html`<span class="quick-whole">${code}</span>`)}</div>`)}
      <div class="quick-sku-text">
        ${when(look.prices, () => html`${price(unitPrice(sku, picked))}<wbr />${unit}`)}
        ${when(look.stock, () => html`<span class="product-stock">${record.cInventoryDisplay}</span>`)}
        ${when(mark, () => html`<span class="tag grey">${mark}</span>`)}
      </div>
      ${picked ? quantityOf(picked, view, !look.bothUnits) : add()}
    </div>`;
}

const isOffered = ({ record }: QuickProduct, { takesInvalid }: QuickLook) => takesInvalid || record.isValid !== false;

function productRow(product: QuickProduct, skus: QuickSku[], view: QuickView): TemplateResult {
  const { record } = product;
  const { look, isNarrow } = view;
  const { isMerged } = look;
  const isValid = isMerged || isOffered(product, look);
  const { id: productId, bizId, bizProductId, lsPromotionFlags } = record;
  const promotions = () =>
    isMerged
      ? html`<span class="tag red">${t('促')}</span>`
      : promotionsLink(lsPromotionFlags, { productId, bizId, bizProductId, iAgentId: view.agentId });
  const lines = skus.map((sku) => skuRow(sku, view));
  const isBeside = skus.length === 1 && !isNarrow;
  return html`
    <article class="product-row ${isValid ? '' : 'invalid'}">
      ${goodsLine({
        name: record.cName,
        code: look.productCodes ? record.cCode : undefined,
        picture: look.pictures && ((isMerged && skus[0]?.record.imgUrl) || record.imgUrl),
        mark: look.mark(record.productTip),
        note: when(lsPromotionFlags?.length, promotions),
        open: look.opens && isValid ? () => void open(detailAddress(record)) : undefined,
        more: html`${when(look.suppliers, () => supplier(record))}${isBeside ? lines : ''}`,
      })}
      ${isBeside ? '' : lines}
    </article>`;
}

/** The products of a list, each with its SKUs; or each SKU by itself, where the list is merged. */
export function quickRows(products: QuickProduct[], view: QuickView): TemplateResult {
  const row = (product: QuickProduct, skus: QuickSku[]) => {
    const picked = skus.map((sku) => view.selected.find(sku));
    const opened = skus.find(({ key }) => key === view.opened)?.key;
    const drawn = guard([product, opened, view.isNarrow, ...picked], () => productRow(product, skus, view));
    // The list may change under the finger: a tap must not hit the product that takes the place.
    return keyed(skus[0]?.key ?? product.record.id, drawn);
  };
  return html`
    <div class="product-rows quick-rows">
      ${products.map((product) => {
        if (view.look.isMerged) return product.skus.map((sku) => row(product, [sku]));
        return row(product, isOffered(product, view.look) ? product.skus : []);
      })}
    </div>`;
}

/** What has been picked, to be changed or taken out. */
export function pickedRows(view: QuickView, remove: (picked: PickedSku) => void): TemplateResult {
  const row = (picked: PickedSku) => {
    const { product, rules } = picked;
    const money = view.look.prices && {
      unitPrice: unitPrice(picked, picked),
      unitName: rules.unit?.cName,
      amount: masked(lineAmount(picked, currencyInUse())),
    };
    const line = goodsLine({
      name: product.cName,
      picture: false,
      specification: specsOf(picked, view.look),
      ...money,
      quantity: quantityOf(picked, view),
    });
    return swipeRow(html`<div class="quick-picked">${line}</div>`, {
      text: t('删除'),
      tapped: () => remove(picked),
    });
  };
  return html`
    ${repeat(
      view.selected.list,
      ({ key }) => key,
      (picked) => guard([picked, picked.key === view.opened], () => row(picked)),
    )}`;
}
