import { FloatCalc, type Numeric, sum } from '../../records/decimal';
import type { SkuLineItem } from '../../records/product';
import {
  fromAux,
  fromMain,
  type QuantityPair,
  quantityItem,
  quantityProblem,
  rangeOf,
  startPair,
} from '../../records/quantityPair';
import { type Currency, formatMoney, type Unit, unitPreciseCalc } from '../../records/unit';
import type { QuickSku } from './quickProducts';

export interface PickedSku extends QuickSku {
  quantity: QuantityPair;
  /** Of one main unit at this quantity. Until it has arrived, that of the quantity before. */
  price: Numeric;
}

/** In which of its units a SKU is counted here. */
const fieldOf = ({ rules }: QuickSku) => (rules.entry === 'aux' ? 'aux' : 'main');

export const entryUnit = (sku: QuickSku): Unit | undefined =>
  fieldOf(sku) === 'aux' ? sku.rules.auxUnit?.oUnit : sku.rules.unit;

export const typedQuantity = (picked: PickedSku): string => picked.quantity[fieldOf(picked)] ?? '';

/** The quantity with which a SKU begins: its minimum, or 1. */
export const firstQuantity = (sku: QuickSku): string => String(rangeOf(sku.rules, fieldOf(sku)).min);

const amountOf = ({ price, quantity }: PickedSku): number => FloatCalc.mult(price, quantity.main) || 0;

export const lineAmount = (picked: PickedSku, currency?: Currency): string => formatMoney(amountOf(picked), currency);

function toItem({ product, record, quantity, presaleId }: PickedSku): SkuLineItem {
  const { id, bizId, bizProductId, saleOrgId, orgId } = product;
  return {
    iProductId: id,
    bizId,
    bizProductId,
    saleOrgId,
    salesOrgId: saleOrgId,
    orgId,
    iSKUId: record.id,
    ...quantityItem(quantity),
    ...(presaleId && { presaleId }),
  };
}

/** What the dealer has picked, in the order in which he did. A change replaces the entry and keeps its place. */
export class QuickOrderSelection {
  private readonly entries = new Map<string, PickedSku>();

  get list(): PickedSku[] {
    return [...this.entries.values()];
  }

  get isPresale(): boolean {
    return this.list.some(({ presaleId }) => presaleId);
  }

  find({ key }: QuickSku): PickedSku | undefined {
    return this.entries.get(key);
  }

  /** Takes a quantity as it is being typed. */
  set(sku: QuickSku, typed: string): void {
    const quantity = (fieldOf(sku) === 'aux' ? fromAux : fromMain)(sku.rules, typed);
    const price = this.find(sku)?.price ?? sku.record.fSalePrice ?? 0;
    this.entries.set(sku.key, { ...sku, quantity, price });
  }

  /**
   * Ends a change: nothing takes the SKU out, too little becomes the minimum, too much that was typed the limit.
   * Answers what was wrong with the quantity.
   */
  settle(sku: QuickSku, tapped = false): ReturnType<typeof quantityProblem> {
    const picked = this.find(sku);
    const problem = picked && quantityProblem(sku.rules, picked.quantity);
    if (problem === 'missing') this.del(sku);
    if (problem === 'belowMinimum') this.entries.set(sku.key, { ...picked!, quantity: startPair(sku.rules) });
    if (problem === 'aboveLimit' && !tapped) this.set(sku, String(rangeOf(sku.rules, fieldOf(sku)).max));
    return problem;
  }

  /** Takes what a quantity costs, unless the dealer has changed it since he asked. */
  setPrice(asked: PickedSku, price: Numeric): void {
    const picked = this.find(asked);
    if (picked && Number(picked.quantity.main) === Number(asked.quantity.main)) {
      this.entries.set(asked.key, { ...picked, price });
    }
  }

  del({ key }: QuickSku): void {
    this.entries.delete(key);
  }

  clear(): void {
    this.entries.clear();
  }

  count() {
    const quantities = this.list.map(({ quantity }) => quantity);
    return {
      kinds: quantities.length,
      quantity: sum(quantities.map(({ main }) => main)),
      auxQuantity: sum(quantities.map(({ aux }) => aux)),
    };
  }

  /** The sum is rounded with every line that it takes in. */
  total(currency?: Currency): string {
    const add = (total: Numeric, picked: PickedSku) =>
      unitPreciseCalc(FloatCalc.add(total, amountOf(picked)), currency?.moneyDigit, currency?.moneyRount);
    return formatMoney(this.list.reduce<Numeric>(add, 0), currency);
  }

  /** The lines of a request that orders them or puts them into the cart. */
  collect(): SkuLineItem[] {
    return this.list.filter(({ quantity }) => Number(quantity.main) > 0).map(toItem);
  }
}
