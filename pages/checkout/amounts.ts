import { maskField } from '../../app/reply';
import { session } from '../../app/session';
import type { Numeric } from '../../records/decimal';
import type { Order } from '../../records/order';
import { inCurrencyOf, relationCurrency } from '../../services/goods/productView';

/** An amount as the user may see it: `amountOf(order, 'fPayMoney')`. */
export function amountOf<Field extends string>(record: { [name in Field]?: Numeric }, field: Field): Numeric {
  return maskField(field, record[field] ?? 0, session.hidePrice);
}

/** The order whose currency counts. A new one that names no relation is made in the one that the user has chosen. */
export const pricedBy = (order?: Order): Order | undefined =>
  order && (order.cOrderNo || relationCurrency(order)) ? order : undefined;

/** Draws in the currency of an order. */
export const inOrderCurrency = <Drawn>(order: Order | undefined, draw: () => Drawn): Drawn =>
  inCurrencyOf(pricedBy(order), draw);
