import { router } from '../app/router';
import { FloatCalc, type Numeric } from '../records/decimal';
import type { Product } from '../records/product';
import { unitPreciseCalc } from '../records/unit';
import { type Article, classes } from './articles';
import { articles } from './catalogueSeed';
import type { Shop } from './company';
import { type Call, type Endpoint, get, refuse } from './endpoints';
import { shopsOf } from './relations';

/** A product that one customer has put on a list of his. */
interface Mark {
  agentId: number;
  bizProductId: number;
}

const isSame = (one: Mark, other: Mark): boolean =>
  one.agentId === other.agentId && one.bizProductId === other.bizProductId;

export const seed = () => ({
  favourites: [] as Mark[],
  /** What the customers looked at, the latest last. */
  history: [] as Mark[],
  /** What they ordered, with the day. */
  purchases: [] as (Mark & { date: string })[],
});

export type Asked = Pick<Call, 'world' | 'asker' | 'query'>;

/** A product in one of the asker's shops. */
export interface Offer {
  article: Article;
  shop: Shop;
}

const everything = Object.values(articles).flat();
const byOffer = new Map(everything.map((article) => [article.bizProductId, article]));

/** A price of the catalogue in the shop's own money. */
export function priceIn({ priceRate, currency }: Shop, price: number): number {
  if (!priceRate) return price;
  return Number(unitPreciseCalc(FloatCalc.mult(price, priceRate), currency.moneyDigit, currency.moneyRount));
}

function customerOf({ customer }: Call['asker']) {
  if (!customer) throw refuse('请先登录');
  return customer;
}

/** All that the asker may buy. Where a supplier has several organisations, its first counts. */
function offersOf(asked: Asked): Offer[] {
  const shops = shopsOf(asked).filter(
    (shop, index, all) => all.findIndex(({ bizId }) => bizId === shop.bizId) === index,
  );
  return shops.flatMap((shop) => (articles[shop.bizId] ?? []).map((article) => ({ article, shop })));
}

/** Finds a product in the organisation that is named, else in the relation of the request or another of the asker's. */
export function findOffer(asked: Asked, bizProductId: Numeric | undefined, saleOrgId?: number): Offer {
  const article = byOffer.get(Number(bizProductId));
  const sellers = [...shopsOf(asked), ...shopsOf({ ...asked, query: {} })].filter(
    ({ bizId }) => bizId === article?.bizId,
  );
  const shop = sellers.find((one) => one.saleOrgId === saleOrgId) ?? sellers[0];
  if (!article || !shop) throw refuse('商品不存在');
  return { article, shop };
}

const origins = ['浙江绍兴', '江苏苏州', '安徽黄山', '四川宜宾', '山东烟台', '福建漳州', '云南大理'];
const keeping = ['阴凉干燥处', '常温', '冷藏 0–4℃'];

const parametersOf = ({ id, brandId, classIds }: Article) => [
  { cName: '产地', cParamValue: origins[brandId % origins.length]! },
  { cName: '储存方式', cParamValue: keeping[classIds.at(-1)! % keeping.length]! },
  { cName: '保质期', cParamValue: `${[6, 12, 18, 24][id % 4]}个月` },
];

/** The product as the shop sells it to the asker. */
export function toProduct({ world, asker }: Asked, { article, shop }: Offer): Product {
  const { classIds, shape, sales, lsProductSkus, ...product } = article;
  const price = (amount: unknown) => priceIn(shop, Number(amount));
  const { saleOrgId, bizName } = shop;
  return {
    ...product,
    bizName,
    saleOrgId,
    orgId: saleOrgId,
    fSalePrice: price(product.fSalePrice),
    originalPrice: price(product.originalPrice),
    iMinPrice: price(product.iMinPrice),
    iMaxPrice: price(product.iMaxPrice),
    lsProductSkus: lsProductSkus.map((sku) => ({
      ...sku,
      saleOrgId,
      fSalePrice: price(sku.fSalePrice),
      lsPriceJustifyItems: sku.lsPriceJustifyItems?.map((tier) => ({ ...tier, iPrice: price(tier.iPrice) })),
    })),
    isValid: product.iStatus !== 0,
    bFavorited: world.catalogue.favourites.some(
      (mark) => mark.agentId === asker.customer?.agentId && mark.bizProductId === article.bizProductId,
    ),
  };
}

/** Does nothing to one that is a favourite already. */
export function addFavourite({ world, asker }: Asked, bizProductId: number): void {
  const { favourites } = world.catalogue;
  const mark = { agentId: customerOf(asker).agentId, bizProductId };
  if (!favourites.some((one) => isSame(one, mark))) favourites.unshift(mark);
}

/** "1,2|7": one of the first two and the third. */
const alternatives = (text = ''): string[][] =>
  text
    .split('|')
    .filter(Boolean)
    .map((group) => group.split(','));

function filterFor(query: Call['query']): (offer: Offer) => boolean {
  const words = (query.keyword ?? '').toLowerCase().split(/\s+/).filter(Boolean);
  const classIds = [query.classid, query.cid].filter(Boolean).map(Number);
  const brandIds = query.brandId?.split(',').map(Number);
  const specs = alternatives(query.specItemIds);
  const values = alternatives(query.paramValues);
  return ({ article }) => {
    const text = `${article.cName} ${article.cCode} ${article.cBarCode}`.toLowerCase();
    return (
      words.every((word) => text.includes(word)) &&
      classIds.every((id) => article.classIds.includes(id)) &&
      (!brandIds || brandIds.includes(article.brandId)) &&
      (query.haveInventory !== 'true' || article.productTip === undefined) &&
      specs.every((ids) =>
        article.lsSpecs?.some(({ lsSpecItem }) => lsSpecItem.some(({ id }) => ids.includes(`${id}`))),
      ) &&
      values.every((some) => parametersOf(article).some(({ cParamValue }) => some.includes(cParamValue)))
    );
  };
}

/** A page of the given products, filtered and sorted as the query asks. */
function pageOf(call: Call, offers: Offer[], withSkus = false) {
  const { order, orderDirection, pageIndex = 1, pageSize = 12 } = call.query;
  const found = offers.filter(filterFor(call.query));
  const sortKeys: Record<string, (offer: Offer) => number> = {
    sales: ({ article }) => article.sales,
    salePrice: ({ article }) => Number(article.iMinPrice),
  };
  const key = order && sortKeys[order];
  const sign = orderDirection === 'ASC' ? 1 : -1;
  if (key) found.sort((one, other) => sign * (key(one) - key(other)));
  const start = (Number(pageIndex) - 1) * Number(pageSize);
  if (!(start >= 0 && Number(pageSize) > 0)) throw refuse('无效的分页', 996);
  return {
    totalCount: found.length,
    data: found.slice(start, start + Number(pageSize)).map((offer) => {
      const { lsSpecs, lsAlbums, lsProductSkus, ...row } = toProduct(call, offer) as Article;
      return withSkus ? { ...row, lsProductSkus } : row;
    }),
  };
}

const isOnShelf = ({ article }: Offer) => article.iStatus !== 0;

const list = (path: string, choose: (call: Call) => Offer[], withSkus?: boolean): Endpoint =>
  get(path, (call) => pageOf(call, choose(call), withSkus));

const onShelf = (call: Call) => offersOf(call).filter(isOnShelf);

export const endpoints: Endpoint[] = [
  list(router.HTTP_PRODUCT_GETMUPPRODUCTS, onShelf),
  list(router.HTTP_PRODUCT_GETQIUCKALLPRODUCTS, onShelf, true),
  list(router.HTTP_PRODUCT_GETRECOMMENDEDPRODUCTS, (call) =>
    onShelf(call).filter(({ article }) => article.isRecommended),
  ),

  get(router.HTTP_PRODUCT_GETPRODUCT, (call) => {
    const offer = findOffer(call, call.query.bizProductId);
    return {
      product: {
        ...toProduct(call, offer),
        lsProductParameters: parametersOf(offer.article),
        oProductSub: { titleMemo: '', description: '' },
      },
    };
  }),

  get(router.HTTP_PRODUCT_GETPRODUCTSPECISKUINFO, (call) => toProduct(call, findOffer(call, call.query.bizProductId))),

  get(router.HTTP_PRODUCT_GETUPCLASSES, () => [...classes.values()].filter(({ iDepth }) => iDepth === 1)),
];
