/*
 * Filters, sorts and cuts lists of offers into pages. A caller gives pageOf the query, the offers
 * and a function that shapes a row; filterFor turns the query into one test, and only the offers
 * on the page are shaped. toRow makes such a function for the ordinary product lists.
 */
import type { Product, ProductSku } from '../../records/product';
import { type Call, refuse } from '../endpoints';
import type { Article } from './articles';
import { type Offer, toProduct } from './offers';

const origins = ['浙江绍兴', '江苏苏州', '安徽黄山', '四川宜宾', '山东烟台', '福建漳州', '云南大理'];
const keeping = ['阴凉干燥处', '常温', '冷藏 0–4℃'];

/**
 * An article's own parameters win; otherwise they follow from its ids, so they stay the same
 * between calls. Id 6 gives 6 % 4 = 2, a shelf life of 18 months. The article needs at least one
 * class, as the last one decides the storage.
 */
export const parametersOf = ({ id, brandId, classIds, lsProductParameters }: Article) =>
  lsProductParameters ?? [
    { cName: '产地', cParamValue: origins[brandId % origins.length]! },
    { cName: '储存方式', cParamValue: keeping[classIds.at(-1)! % keeping.length]! },
    { cName: '保质期', cParamValue: `${[6, 12, 18, 24][id % 4]}个月` },
  ];

/** "1,2|7": one of the first two, and the third. */
const alternatives = (text = ''): string[][] =>
  text
    .split('|')
    .filter(Boolean)
    .map((group) => group.split(','));

export function filterFor(query: Call['query']): (offer: Offer) => boolean {
  const words = (query.keyword ?? '').toLowerCase().split(/\s+/).filter(Boolean);
  // Missing or empty ids go before the conversion; an empty string would otherwise become class 0
  // and match nothing.
  const classIds = [query.classid, query.cid].filter(Boolean).map(Number);
  const brandIds = query.brandId?.split(',').map(Number);
  const specs = alternatives(query.specItemIds);
  const values = alternatives(query.paramValues);

  const isNamed = (article: Article) => {
    const text = `${article.cName} ${article.cCode} ${article.cBarCode}`.toLowerCase();
    return words.every((word) => text.includes(word));
  };
  const comesIn = ({ lsSpecs = [] }: Article, ids: string[]) =>
    lsSpecs.some(({ lsSpecItem }) => lsSpecItem.some(({ id }) => ids.includes(String(id))));

  // A condition left out holds for all offers, since every() on an empty list is true. Between
  // groups all must hold, within a group one is enough. An article counts as in stock when it has
  // no productTip.
  return ({ article }) =>
    isNamed(article) &&
    classIds.every((id) => article.classIds.includes(id)) &&
    (!brandIds || brandIds.includes(article.brandId)) &&
    (query.haveInventory !== 'true' || article.productTip === undefined) &&
    specs.every((ids) => comesIn(article, ids)) &&
    values.every((some) => parametersOf(article).some(({ cParamValue }) => some.includes(cParamValue)));
}

const sortKeys: Record<string, (offer: Offer) => number> = {
  sales: ({ article }) => article.sales,
  salePrice: ({ article }) => Number(article.iMinPrice),
};

/** A page of the given goods, filtered and sorted as the query asks. */
export function pageOf<Row>(query: Call['query'], goods: Offer[], toRow: (offer: Offer) => Row) {
  const { order = '', orderDirection, pageIndex = 1, pageSize = 12 } = query;
  const start = (Number(pageIndex) - 1) * Number(pageSize);
  // Written as a negation so that NaN is refused too: text that is no number fails both
  // comparisons. Page 0 gives a negative start and is refused as well.
  if (!(start >= 0 && Number(pageSize) > 0)) throw refuse('无效的分页', 996);

  // filter makes a new array, so the sort below leaves the caller's goods in their order.
  const found = goods.filter(filterFor(query));
  const key = sortKeys[order];
  // Anything but ASC sorts downwards, and an unknown order leaves the goods as they came.
  const sign = orderDirection === 'ASC' ? 1 : -1;
  if (key) found.sort((one, other) => sign * (key(one) - key(other)));
  return { totalCount: found.length, data: found.slice(start, start + Number(pageSize)).map(toRow) };
}

/** A product as the lists show it. */
export const toRow =
  (call: Call, withSkus = false) =>
  (offer: Offer): Product => {
    const { lsSpecs, lsSpecAlbums, lsAlbums, lsProductSkus, ...row } = toProduct(call, offer);
    // With their SKUs these lists name the limit in a way of their own.
    const toSku = (sku: ProductSku) => ({ ...sku, productLimitQuantity: sku.iSkuLimitQuantity });
    return withSkus ? { ...row, lsProductSkus: lsProductSkus.map(toSku) } : row;
  };
