import type { Numeric } from '../../records/decimal';
import type { Order } from '../../records/order';
import type { SkuLineItem } from '../../records/product';
import { PricedDocument } from '../../services/documents/PricedDocument';

/** Why the server must price an order anew. */
export type Change =
  /** Quantities, and lines added or taken away. Gifts are found anew. */
  | 'lines'
  /** A promotion for the whole order, the gifts chosen, the order's date. */
  | 'promotions'
  | 'invoice'
  /** Unit prices and amounts of lines that the user has typed. */
  | 'prices'
  | 'rebates'
  | 'coupon'
  | 'points'
  /** The freight, and numbers in fields that others are calculated from. */
  | 'formulas';

/**
 * The order being written.
 * It holds true prices also for users from whom they are hidden: `amountOf` is what may be shown.
 */
export class Checkout extends PricedDocument<Order, Change> {
  /** The freight that the supplier has set, if any: new prices don't change it. */
  freight?: Numeric;
  /** Goods of a stored order, as they were deleted together. It has them until it is sent: then they go to the cart. */
  forCart: SkuLineItem[][] = [];
  private readonly opened = this.document;

  get order(): Order {
    return this.document;
  }

  /** Its prices are those with which it was opened. */
  get isAsOpened(): boolean {
    return this.document === this.opened;
  }
}
