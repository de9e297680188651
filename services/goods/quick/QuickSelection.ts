import { FloatCalc, type Numeric, sum } from '../../../records/decimal';
import { roundMoney } from '../../../records/money';
import type { SkuLineItem } from '../../../records/product';
import { type QuantityPair, quantityItem } from '../../../records/quantityPair';
import { type Currency, unitPreciseCalc } from '../../../records/unit';
import type { QuickSku } from './quickProducts';

export interface PickedSku extends QuickSku {
  quantity: QuantityPair;
  /** Of one main unit at this quantity. Until it has arrived, that of the quantity before. */
  price: Numeric;
  /** The quantity whose price that is. Absent until one has arrived. */
  pricedFor?: number;
  /** It was sent to the cart, where it may get another specification. */
  mayBeInCart?: boolean;
}

const amountOf = ({ price, quantity }: PickedSku): number => FloatCalc.mult(price, quantity.main) || 0;

export const lineAmount = (picked: PickedSku, currency?: Currency): string => roundMoney(amountOf(picked), currency);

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
    ...quantityItem({ ...quantity, aux: Number(quantity.aux) ? quantity.aux : undefined }),
    ...(presaleId && { presaleId }),
  };
}

/** What the dealer has picked, in the order in which he did. A change replaces the entry and keeps its place. */
export class QuickSelection {
  private readonly entries = new Map<string, PickedSku>();

  get list(): PickedSku[] {
    return [...this.entries.values()];
  }

  get isPresale(): boolean {
    return this.list.some(({ presaleId }) => presaleId);
  }

  /** What their quantities cost isn't known yet. */
  get unpriced(): PickedSku[] {
    return this.list.filter(({ quantity, pricedFor }) => Number(quantity.main) !== pricedFor);
  }

  find({ key }: QuickSku): PickedSku | undefined {
    return this.entries.get(key);
  }

  /** Takes a quantity, also while it is being typed. */
  set(sku: QuickSku, quantity: QuantityPair): void {
    const { price = sku.record.fSalePrice ?? 0, pricedFor, mayBeInCart } = this.find(sku) ?? {};
    this.entries.set(sku.key, { ...sku, quantity, price, pricedFor, mayBeInCart });
  }

  /** Takes what a quantity costs, unless the dealer has changed it since he asked. */
  setPrice(asked: PickedSku, price: Numeric): void {
    const picked = this.find(asked);
    if (picked && Number(picked.quantity.main) === Number(asked.quantity.main)) {
      this.entries.set(asked.key, { ...picked, price, pricedFor: Number(picked.quantity.main) });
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
    return roundMoney(this.list.reduce<Numeric>(add, 0), currency);
  }

  /** The lines of a request that orders them or puts them into the cart. */
  collect(): SkuLineItem[] {
    return this.list.filter(({ quantity }) => Number(quantity.main) > 0).map(toItem);
  }
}
