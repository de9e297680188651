/*
 * Shows a product's SKUs as rows, each with a quantity field once something is entered for it, and
 * sends the picked ones to the cart or straight to an order. `load` fetches the SKUs and puts back
 * the quantities an earlier login left. From then on `enter` and `leave` change the selection,
 * store it through `keep` and have the owner redraw through `changed`. The one `QuickSelection` is
 * what rows, total and requests share, while `failed` and `skus` decide whether `view` shows an
 * error, placeholders or the list.
 */
import { checkTourist } from '../../../app/login/otherLogins';
import type { PageQuery } from '../../../app/Screen';
import { pricesHidden, tradeInUse } from '../../../app/session';
import { type SkuLineItem, tierPrice } from '../../../records/product';
import { leastOf, type QuantityPair, type QuantityProblem, startPair } from '../../../records/quantityPair';
import { fetchSkuInfo } from '../../../services/goods/chooser/skuInfo';
import { unitPrice } from '../../../services/goods/chooser/skuPrices';
import { skuLine } from '../../../services/goods/goodsLine';
import { addToCart, orderAtOnce, wasSentSince } from '../../../services/goods/orderRequests';
import { currencyInUse, currencySign, masked, price } from '../../../services/goods/productView';
import { quantityField } from '../../../services/goods/quantityField';
import { type PickedSku, QuickSelection } from '../../../services/goods/quick/QuickSelection';
import { type QuickSku, toQuickProduct } from '../../../services/goods/quick/quickProducts';
import { unitSettings } from '../../../services/goods/unitSettings';
import type { UnsavedForm } from '../../../services/screens/UnsavedForm';
import {
  html,
  icon,
  loadFailed,
  oneAtATime,
  skeletonRows,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../../services/ui';

const t = texts('pages', 'skuList');

export interface Quantities {
  /**
   * Milliseconds from `Date.now()`; `load` uses it to pass over SKUs that were sent after this
   * moment.
   */
  typedAt: number;
  /**
   * The keys are those of the SKUs (`sku.key`), by which `load` finds the quantities again.
   */
  bySku: Map<string, QuantityPair>;
}

/** All SKUs of a product, each with a quantity of its own, to be ordered together. */
export class SkuList {
  private skus?: QuickSku[];
  private failed = false;
  private readonly selected = new QuickSelection();
  /** What the last login has left. */
  private readonly left?: Quantities;

  private readonly order = oneAtATime(() => this.send((items) => orderAtOnce(items, { isChosenBelow: true })));
  private readonly addAll = oneAtATime(() => this.send((items) => this.addItems(items)));

  constructor(
    private readonly query: PageQuery,
    private readonly unsaved: UnsavedForm<Quantities>,
    private readonly changed: () => void,
  ) {
    // Read once and held, so that another `load` after a failure can still put the quantities
    // back.
    this.left = unsaved.open(tradeInUse());
    void this.load();
  }

  private async load() {
    const { pid, bizProductId, currentPreSaleId } = this.query;
    this.failed = false;
    const product = await fetchSkuInfo({
      id: Number(pid),
      bizProductId: Number(bizProductId),
      currentPreSaleId: Number(currentPreSaleId) || undefined,
    });
    this.failed = !product;
    this.skus = product && toQuickProduct(product, unitSettings(), product.presaleId ?? 0).skus.map(toListed);
    // With nothing left over, `bySku` is undefined, so no quantity is found below and no SKU is
    // selected.
    const { typedAt, bySku } = this.left ?? { typedAt: 0 };
    for (const sku of this.skus ?? []) {
      const quantity = bySku?.get(sku.key);
      // He may have ordered it another way since.
      if (Number(quantity?.main) && !wasSentSince(sku.record.id, typedAt)) this.select(sku, quantity!);
    }
    this.changed();
  }

  /**
   * Every new quantity goes through here: the price depends on it by tier, so it is set again each
   * time, to 0 when no tier price is found. Clearing `mayBeInCart` makes `keep` store the SKU
   * again, even if it went to the cart before.
   */
  private select(sku: QuickSku, quantity: QuantityPair) {
    const { selected } = this;
    selected.set(sku, quantity);
    const picked = selected.find(sku)!;
    picked.mayBeInCart = false;
    selected.setPrice(picked, tierPrice(sku.record, quantity.main) ?? 0);
  }

  private enter(sku: QuickSku, quantity: QuantityPair) {
    this.select(sku, quantity);
    this.keep();
    this.changed();
  }

  /** The login may end while this list is in view: after the next one, what isn't in the cart yet stands here again. */
  keep() {
    // Before the SKUs are there the selection is still empty, and storing it would hand over an
    // empty map in place of what was left.
    if (!this.skus) return;
    const typed = this.selected.list.filter(({ mayBeInCart }) => !mayBeInCart);
    const bySku = new Map(typed.map(({ key, quantity }) => [key, quantity]));
    this.unsaved.typed({ typedAt: Date.now(), bySku });
  }

  /**
   * A SKU begins with 1 and may be tapped up to its minimum; no other way leads below that. A typed 0 takes it out.
   */
  private leave(before: PickedSku, problem: QuantityProblem | undefined, tapped: boolean) {
    // Taken from the record, because `toListed` has set the minimum in the rules to 0. A missing
    // one becomes 0, below which no quantity counts as too small.
    const minimum = Number(before.record.iMinOrderQuantity) || 0;
    const quantity = Number(this.selected.find(before)!.quantity.main);
    if (problem === 'aboveLimit') toast(t('订购数量已超出限购数量'), 'tips');
    // A typed nothing removes the SKU, and so does a tap to nothing if there is no minimum. With a
    // minimum, the tap goes on to the next branch instead.
    if (problem === 'missing' && !(tapped && minimum)) {
      this.selected.del(before);
      this.keep();
      // With a minimum of 5, a tap that makes 2 out of 1 may stand, as it leads upwards. A tap
      // from 5 to 4, or a typed 3, is answered with the toast and the starting quantity for that
      // minimum.
      this.changed();
    } else if (quantity < minimum && !(tapped && quantity > Number(before.quantity.main))) {
      // A copy with the real minimum, so that both the message and the new quantity are worked out
      // from it and not from the list's 0.
      const rules = { ...before.rules, minimum };
      toast(t('最小订购量不能小于{0}', leastOf(rules)), 'tips');
      this.enter(before, startPair(rules));
    }
  }

  private total(): string {
    return this.selected.total(currencyInUse());
  }

  /**
   * Both buttons pass through here, so a request gets neither an empty list nor a call that
   * `checkTourist` has stopped.
   */
  private async send(request: (items: SkuLineItem[]) => Promise<unknown>) {
    if (checkTourist()) return;
    const items = this.selected.collect();
    if (items.length === 0) toast(t('还没选择商品'), 'tips');
    else await request(items);
  }

  private async addItems(items: SkuLineItem[]) {
    // If the cart didn't take them, the SKUs stay unmarked and remain stored for the next login.
    if (!(await addToCart(items, { priceAount: pricesHidden() ? undefined : this.total() }))) return;
    for (const picked of this.selected.list) picked.mayBeInCart = true;
    // All picked SKUs are marked by now, so this stores an empty map: what is in the cart mustn't
    // come back as typed.
    this.keep();
  }

  buttons(): TemplateResult {
    return html`
      <button class="button outline" @click=${this.addAll}>${t('加入购物车')}</button>
      <button class="button" @click=${this.order}>${t('立即订购')}</button>`;
  }

  view() {
    // `load` clears `failed` before it first waits, so the redraw right after it already shows the
    // placeholders.
    const again = () => {
      void this.load();
      this.changed();
    };
    if (this.failed) return loadFailed(again);
    if (!this.skus) return skeletonRows(3);
    const { kinds, quantity } = this.selected.count();
    // A function, because `skus[0]` exists only if there are rows; it is called only when
    // something is picked. The first SKU's unit name stands for the whole sum.
    const foot = () => html`
      <footer class="detail-sku">
        ${t('共{0}{1}', quantity, this.skus![0]!.rules.unit.cName)}
        <span>${price(masked(this.total()))}${when(!currencySign(), () => t('元'))}</span>
      </footer>`;
    const rows = this.skus.map((sku) => this.row(sku));
    return when(rows.length > 0, () => html`<section class="card">${rows} ${when(kinds > 0, foot)}</section>`);
  }

  private row(sku: QuickSku) {
    const { record, rules } = sku;
    const picked = this.selected.find(sku);
    const unitName = rules.unit.cName;
    const minimum = Number(record.iMinOrderQuantity);
    // Entries that don't apply are falsy and filtered out below. A minimum of 5 "件" and 12 of them
    // to a "箱" give "5件 起订 12件/箱".
    const notes = [
      minimum > 0 && t('{0}{1} 起订', minimum, unitName),
      rules.auxUnit && `${rules.auxUnit.iConversionRate}${unitName}/${rules.auxUnit.oUnit.cName}`,
      record.cInventoryDisplay,
    ];
    const add = () => html`
      <button class="product-add reach" aria-label=${t('选购')} @click=${() => this.enter(sku, startPair(rules))}>
        ${icon('plus')}
      </button>`;
    const field = (before: PickedSku) =>
      quantityField({
        rules,
        quantity: before.quantity,
        // Quantities are entered as they come, even below the minimum; `leave` decides whether
        // they may stay.
        changed: (quantity) => this.enter(sku, quantity),
        left: (problem, tapped) => this.leave(before, problem, tapped),
        toNothing: true,
        isShort: true,
      });
    // As long as nothing is picked, the row shows the price for a quantity of 1.
    const line = skuLine({
      specification: record.cSpecDescription,
      unitPrice: unitPrice(record, picked?.quantity.main ?? 1),
      unitName,
      more: html`<div class="goods-note">${notes.filter(Boolean).join(' ')}</div>`,
    });
    return html`<div class="detail-sku">${line}${picked ? field(picked) : add()}</div>`;
  }
}

/** Where both quantities may be typed, here it is the main one; and it is the list itself that minds the minimum. */
const toListed = (sku: QuickSku): QuickSku => ({
  ...sku,
  product: { ...sku.product, saleOrgId: sku.record.saleOrgId },
  rules: { ...sku.rules, entry: sku.rules.entry === 'aux' ? 'aux' : 'main', minimum: 0 },
});
