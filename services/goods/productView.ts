import { isMultilingual } from '../../app/multilingual';
import { option } from '../../app/options';
import { actsForCompany, pricesHidden, session } from '../../app/session';
import type { Numeric } from '../../records/decimal';
import { moneyText } from '../../records/money';
import type { Product } from '../../records/product';
import { type Currency, unitPreciseCalc } from '../../records/unit';
import { html, nothing, type TemplateResult } from '../ui';
import { showProductTips } from './productTips';

/** How products look in every list, card and detail. */

/** A record of one business unit, or of several. An order may also name the trade relation in which it is made. */
export type OfUnit = { bizId?: number | null; agentRelationId?: number | null };

/** The business unit that an address or a choice names, if it does. */
export const unitOf = (bizId?: Numeric): OfUnit | undefined => (bizId ? { bizId: Number(bizId) } : undefined);

/** The document that is being drawn. */
let drawn: OfUnit | null | undefined;

/** The currency of the trade relation that a document names, if it is one of the user's. */
export const relationCurrency = ({ agentRelationId }: OfUnit): Currency | undefined =>
  session.context?.relations?.find(({ id }) => id === agentRelationId)?.currency;

/** Draws a document with its amounts in the currency in which its business unit trades with the user. */
export function inCurrencyOf<Drawn>(document: OfUnit | null | undefined, draw: () => Drawn): Drawn {
  const before = drawn;
  drawn = document;
  try {
    return draw();
  } finally {
    drawn = before;
  }
}

/**
 * The currency of all amounts; none while orders run over several relations at once, or where it can't be told. The
 * amounts of a document are in its own: of the one that is being drawn, elsewhere of the one that is named.
 */
export function currencyInUse(document = drawn): Currency | undefined {
  if (option('ORDERSHOWWAY')) return undefined;
  const { relations = [], currency } = session.context ?? {};
  if (!document) return currency;
  const { bizId } = document;
  const [first = currency, ...others] = relations
    .filter((relation) => !bizId || relation.bizId === bizId)
    .flatMap((relation) => relation.currency ?? []);
  return relationCurrency(document) ?? (others.every(({ id }) => id === first?.id) ? first : undefined);
}

/** The sign before prices. The supplier's own people count in yuan, unless they trade in several countries. */
export const currencySign = (document?: OfUnit): string =>
  currencyInUse(document)?.currTypeSign ?? (actsForCompany() && !isMultilingual() ? '￥' : '');

/** Not a mask or a wording. */
export const isAmount = (amount: Numeric): boolean => !Number.isNaN(Number.parseFloat(String(amount ?? 0)));

/** An amount as text, without its sign: "1,594,413,190.80". For drawing only. */
export const money = (amount: Numeric, document?: OfUnit): string => moneyText(amount, currencyInUse(document));

/** An amount as text, with its sign: "￥1,594,413,190.80". A mask or a wording has none. */
export const signedMoney = (amount: Numeric, document?: OfUnit): string =>
  (isAmount(amount) ? currencySign(document) : '') + money(amount, document);

/** An amount, or the tenant's wording where there is none. */
export const orWording = (amount: Numeric | undefined): Numeric =>
  Number(amount) ? amount! : String(option('PRODUCTPRICESHOW') ?? '');

/** A unit price as it is shown: it may follow from what was typed for a whole line, and have no end. */
export const unitPriceText = (unitPrice: Numeric): string =>
  isAmount(unitPrice)
    ? unitPreciseCalc(unitPrice, session.pricePrecision?.unitPricePrecision ?? 2, 0)
    : String(unitPrice);

/** "/瓶", after what one costs. Some goods have no main unit. */
export const perUnit = (unitName?: string): string => (unitName ? `/${unitName}` : '');

/** The price to show: masked when prices are hidden, a wording when there is none. */
export function shownPrice(product: Pick<Product, 'fSalePrice' | 'iMinPrice'>): Numeric {
  if (pricesHidden()) return product.fSalePrice ?? '***';
  return orWording(product.iMinPrice);
}

/** An amount that the client has worked out itself: a mask in place of it when prices are hidden. */
export const masked = (amount: Numeric, mask = '***'): Numeric => (pricesHidden() ? mask : amount);

/** An amount in its colour and size; the sign stands only before numbers. A translator would make "$" of "￥". */
export function price(amount: Numeric, style = '', sign = currencySign()): TemplateResult {
  const isNumber = isAmount(amount);
  return html`<span class="price ${style}" translate=${isNumber ? 'no' : nothing}>${isNumber ? html`<span class="price-sign">${sign}</span>` : nothing}${money(amount)}</span>`;
}

export const pricesShown = (): boolean => !option('PRODUCTNOTSHOWPRICE');

/** A trade mark's sign stands raised, unless the name begins with it. */
export function productName(given?: string | null): TemplateResult {
  const name = given ?? '';
  if (name.indexOf('®') < 1) return html`${name}`;
  const [first, ...others] = name.split('®');
  return html`${first}${others.map((part) => html`<sup>®</sup>${part}`)}`;
}

/** "已售罄" or "已下架", where the tenant checks stock and shows it. */
export function stockMark(tip: number | undefined): string {
  const shown = option('ORDERINVENTORYCHECK') === true && option('INVENTORYDISPLAY') !== 'NONE';
  return shown && tip !== undefined ? showProductTips(tip) : '';
}

/** The presales in which a product can be bought, sold out or not. */
export const presalesOf = ({ lsPresales }: Product) => (option('OPENPRESALE') ? (lsPresales ?? []) : []);

/** Suppliers are named where a tenant has several organisations. */
export const suppliersShown = (): boolean => session.context?.bizMode === 3 || session.context?.bizMode === 4;

/** The address of a picture in another of the sizes that the server keeps; some pictures have only one. */
export const pictureSize = (address: string, size: 'PS' | 'PM' | 'PL'): string =>
  address.indexOf('!') > 0 ? `${address.split('!')[0]}!${size}` : address;

export const detailAddress = ({ id, bizProductId }: Pick<Product, 'id' | 'bizProductId'>): string =>
  `pages/productDetail.html?pid=${id}&bizProductId=${bizProductId}`;
