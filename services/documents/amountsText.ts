import { roundMoney } from '../../records/money';
import { numberIn } from '../../records/quantityPair';
import type { StoredKind } from './storedKinds';

/** What a document says in numbers, however the server writes, rounds or sorts them. */
export function amountsText<Written>(kind: StoredKind<never, Written>, document: Written): string {
  const goods = (kind.quantities(document) ?? [])
    .filter(([, quantity]) => numberIn(quantity) !== 0)
    .map(([key, quantity]) => `${key}:${numberIn(quantity)}`);
  return [...kind.amounts(document).map((amount) => roundMoney(numberIn(amount))), ...goods.sort()].join();
}

/** A way by its name, a date by its day. */
const textOf = (value: unknown): string =>
  String((value as { cName?: string } | undefined)?.cName ?? value ?? '').replace(/ \d\d:\d\d:\d\d$/, '');

/** What a document says of its terms, and into which warehouses its goods go. */
export function termsText<Document>(
  kind: StoredKind<Document, never>,
  document: Document,
  hasOrganisations = false,
): string {
  const terms = [...kind.terms(document), ...(hasOrganisations ? kind.organisations(document) : [])];
  const stocks = (kind.stocks(document) ?? []).map(([key, stock]) => `${key}:${stock ?? ''}`);
  return [...terms.map(textOf), ...stocks.sort()].join();
}
