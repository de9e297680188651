import { FloatCalc, type Numeric } from '../../records/decimal';
import type { ProductSku, ProductSpeciSkuInfo } from '../../records/product';
import { unitPreciseCalc } from '../../records/unit';
import { type Call, refuse } from '../endpoints';
import { orderedOf } from '../orders/countingOrders';
import type { Customer, Shop } from '../people/company';
import { buyerOf, shopsOf } from '../people/relations';
import { findArticle, soldIn } from './allArticles';
import { type Article, type ArticleSku, stockOf } from './articles';
import { percentsFor } from './customerTerms';
import { type Presale, presalesOf, promotionsOf } from './promotionSeed';

/** What of a request decides on the goods and their prices. */
export type Asked = Pick<Call, 'world' | 'asker' | 'query'>;

/** A product in one of the asker's shops. */
export interface Offer {
  article: Article;
  shop: Shop;
  /** What the customer pays of the list price, where he has terms of his own. */
  percent?: number;
}

/**
 * All that the asker can see, off the shelf or not, or what of it the supplier and organisation have that he names.
 * Where a supplier has several organisations, the first counts.
 */
export function offersOf(asked: Asked): Offer[] {
  const { bizId, orgId } = asked.query;
  const shops = new Map(
    shopsOf(asked)
      .filter((shop) => (!bizId || shop.bizId === Number(bizId)) && (!orgId || shop.saleOrgId === Number(orgId)))
      .reverse()
      .map((shop) => [shop.bizId, shop]),
  );
  const percentOf = percentsFor(buyerOf(asked));
  return [...shops.values()]
    .reverse()
    .flatMap((shop) =>
      soldIn(asked.world, shop.bizId).map((article) => ({ article, shop, percent: percentOf(article) })),
    );
}

export const onShelf = (asked: Asked): Offer[] => offersOf(asked).filter(({ article }) => article.iStatus !== 0);

/** A product in the organisation that is named, else in the first of the shops that sells it. */
function offerIn(shops: Shop[], buyer: Customer | undefined, bizProductId?: Numeric, saleOrgId?: Numeric): Offer {
  const article = findArticle(bizProductId);
  const selling = shops.filter(({ bizId }) => bizId === article?.bizId);
  const shop = selling.find((one) => one.saleOrgId === Number(saleOrgId)) ?? selling[0];
  if (!article || !shop) throw refuse('商品不存在');
  return { article, shop, percent: percentsFor(buyer)(article) };
}

/** Finds a product in the organisation that is named, else in the relation of the request or another of the asker's. */
export const findOffer = (asked: Asked, bizProductId: Numeric | undefined, saleOrgId?: Numeric): Offer =>
  offerIn([...shopsOf(asked), ...shopsOf({ ...asked, query: {} })], buyerOf(asked), bizProductId, saleOrgId);

/** Finds a product where the customer buys, whoever asks. */
export const offerTo = (buyer: Customer, bizProductId: Numeric | undefined, saleOrgId?: Numeric): Offer =>
  offerIn(buyer.relations, buyer, bizProductId, saleOrgId);

/** A price of the catalogue in the shop's own money. */
export function priceIn({ priceRate, currency }: Shop, price: Numeric = 0, percent = 100): number {
  if (!priceRate && percent === 100) return Number(price);
  const { moneyDigit, moneyRount } = currency;
  return Number(unitPreciseCalc(FloatCalc.mult(price, ((priceRate ?? 1) * percent) / 100), moneyDigit, moneyRount));
}

export type SoldProduct = ProductSpeciSkuInfo & { lsProductSkus: ProductSku[] };

/** The product as the shop sells it to the asker, or as a presale sells it. */
export function toProduct({ world, asker }: Asked, { article, shop, percent }: Offer, presale?: Presale): SoldProduct {
  const { classIds, shape, sales, lsProductSkus, internal, ...product } = article;
  const price = (amount?: Numeric) => priceIn(shop, amount, presale?.percent ?? percent);
  const { saleOrgId, bizName } = shop;
  const { favourites } = world.catalogue;
  const ordered = orderedOf(world, article.bizProductId);
  const stockLeft = ({ id, lInventoryCount = 0 }: ArticleSku) =>
    ordered.has(id) && stockOf(Math.max(0, lInventoryCount - ordered.get(id)!), article.oUnit?.cName);
  return {
    ...product,
    bizName,
    saleOrgId,
    orgId: saleOrgId,
    fSalePrice: price(product.fSalePrice),
    originalPrice: priceIn(shop, product.originalPrice),
    iMinPrice: price(product.iMinPrice),
    iMaxPrice: price(product.iMaxPrice),
    lsProductSkus: lsProductSkus.map((sku) => ({
      ...sku,
      ...stockLeft(sku),
      saleOrgId,
      fSalePrice: price(sku.fSalePrice),
      lsPriceJustifyItems: sku.lsPriceJustifyItems?.map((tier) => ({ ...tier, iPrice: price(tier.iPrice) })),
    })),
    isValid: product.iStatus !== 0,
    lsPromotionFlags: [...new Set(promotionsOf(article).map(({ type }) => type))],
    lsPresales: presalesOf(article).map(({ id, name }) => ({ id, name })),
    bFavorited: favourites.some(
      (mark) => mark.agentId === asker.customer?.agentId && mark.bizProductId === article.bizProductId,
    ),
  };
}
