/*
 * Serves the promotion and presale pages: the rules for one product, the promotions with their
 * goods, and the presales with theirs. The fixed lists of promotions and presales are joined with
 * the goods on the asker's shelf, so what comes back depends on who asks. The goods are then
 * reshaped, since these pages use other field names than the product lists.
 */
import { router } from '../../app/router';
import type { ProductSku } from '../../records/product';
import type { ProductPromotions } from '../../records/promotion';
import type { ProductAuxUnit, Unit } from '../../records/unit';
import { type ListRequest, select } from '../conditions';
import { type Endpoint, get, post, refuse } from '../endpoints';
import { shopsOf } from '../people/relations';
import { type Asked, findOffer, type Offer, onShelf, priceIn, type SoldProduct, toProduct } from './offers';
import { pageOf } from './productLists';
import { type Promotion, presales, promotions, promotionsOf } from './promotionSeed';

export const seed = () => ({});

/**
 * Starts from the shelf of this asker, so the same promotion can show different goods, or none, to
 * different askers.
 */
const goodsOf = (asked: Asked, { holdsFor }: Promotion): Offer[] =>
  onShelf(asked).filter(({ article }) => holdsFor(article));

/** A product as the promotion pages show it. */
const toCard = ({ article, shop }: Offer) => ({
  id: article.id,
  bizId: article.bizId,
  bizProductId: article.bizProductId,
  brandId: article.brandId,
  name: article.cName,
  imgUrl: article.imgUrl,
  salePrice: priceIn(shop, Number(article.fSalePrice)),
  inventoryDisplay: article.cInventoryDisplay,
});

/**
 * Renames cName and passes on the unit's other fields as they are.
 */
const toPresaleUnit = ({ cName, ...unit }: Unit) => ({ ...unit, name: cName });

const toPresaleAuxUnit = ({ iConversionRate, oUnit }: ProductAuxUnit) => ({
  conversionRate: iConversionRate,
  unit: toPresaleUnit(oUnit),
});

/** Presale products have field names of their own. */
function toPresaleProduct({ oUnit, lsProductSkus, ...product }: SoldProduct) {
  // SKUs carry no unit themselves, so each gets the product's. The product must have one: taking
  // an undefined unit apart would throw.
  const toSku = ({ oProductAuxUnit, ...sku }: ProductSku) => ({
    id: sku.id,
    bizSkuId: sku.bizSkuId,
    code: sku.cCode,
    specDescription: sku.cSpecDescription,
    salePrice: sku.fSalePrice,
    minOrderQuantity: sku.iMinOrderQuantity,
    cInventoryDisplay: sku.cInventoryDisplay,
    productTip: sku.productTip,
    unit: toPresaleUnit(oUnit!),
    productAuxUnit: oProductAuxUnit ? toPresaleAuxUnit(oProductAuxUnit) : undefined,
  });
  // The fields are listed one by one, so a field added to SoldProduct doesn't reach these pages
  // until it is named here.
  return {
    id: product.id,
    bizId: product.bizId,
    bizName: product.bizName,
    bizProductId: product.bizProductId,
    saleOrgId: product.saleOrgId,
    orgId: product.orgId,
    code: product.cCode,
    name: product.cName,
    imgUrl: product.imgUrl,
    salePrice: product.fSalePrice,
    minOrderQuantity: product.iMinOrderQuantity,
    inventoryDisplay: product.cInventoryDisplay,
    isAuxUnitOrder: product.isAuxUnitOrder,
    unit: toPresaleUnit(oUnit!),
    lsProductSkus: lsProductSkus.map(toSku),
  };
}

/**
 * Keeps the presales of shops the asker deals with, and four fields of each; the percentage, the
 * deposit and the holdsFor function stay out of the answer.
 */
function heldPresales(call: Asked) {
  const bizIds = shopsOf(call).map(({ bizId }) => bizId);
  return presales
    .filter(({ bizId }) => bizIds.includes(bizId))
    .map(({ id, bizId, name, preDeliveryDate }) => ({ id, bizId, name, preDeliveryDate }));
}

/**
 * When all promotions are loaded, an empty list of ids asks for every one. Ids may come as text or
 * numbers and are compared as numbers. Each promotion shows at most its first eight goods.
 */
export const endpoints: Endpoint[] = [
  get(router.HTTP_PRODUCT_GETPROMOTIONSBYID, (call): ProductPromotions => {
    const { article } = findOffer(call, call.query.bizProductId);
    const rules = promotionsOf(article).map((one) => one.rules);
    // A promotion fills just one of the four lists, and the defaults stand in for the rest. All
    // four are therefore present in the answer, even when empty.
    return {
      productpre: rules.flatMap(({ productpre = [] }) => productpre),
      pricepre: rules.flatMap(({ pricepre = [] }) => pricepre),
      productgrouppre: rules.flatMap(({ productgrouppre = [] }) => productgrouppre),
      productclasspre: rules.flatMap(({ productclasspre = [] }) => productclasspre),
    };
  }),

  post<(string | number)[]>(router.HTTP_PRODUCT_LOADALLPROMOTIONS, (call) =>
    promotions
      .filter(({ id }) => call.body.length === 0 || call.body.map(Number).includes(id))
      .map((one) => ({
        promotionId: one.id,
        promotionName: one.name,
        products: goodsOf(call, one).slice(0, 8).map(toCard),
      })),
  ),

  get(router.HTTP_PRODUCT_GETPROMOTIONDETAIL, (call, id) => {
    const promotion = promotions.find((one) => one.id === Number(id));
    // The id comes as text from the path; one that is unknown or no number finds nothing and is
    // refused here.
    if (!promotion) throw refuse('促销活动不存在');
    const { pageindex = 1, pagesize = 18 } = call.query;
    // Pages count from 1: page 2 of 18 starts at index 18. A page past the end is empty, while
    // totalElements still counts all the goods.
    const start = (Number(pageindex) - 1) * Number(pagesize);
    const goods = goodsOf(call, promotion);
    return { content: goods.slice(start, start + Number(pagesize)).map(toCard), totalElements: goods.length };
  }),

  get(router.HTTP_PRODUCT_PRESALELIST, heldPresales),
  post<ListRequest>(router.HTTP_PRODUCT_GETPRESALELIST, (call) => select(heldPresales(call), call.body)),

  post<{ keyword?: string }>(router.HTTP_PRODUCT_PRESALEPRODUCTLIST, (call, presaleId, pageIndex, pageSize) => {
    const presale = presales.find(({ id }) => id === Number(presaleId));
    // An unknown presale gives an empty page, unlike an unknown promotion, which is refused.
    const goods = presale ? onShelf(call).filter(({ article }) => presale.holdsFor(article)) : [];
    // No order is passed on, so the goods stay as they are on the shelf. pageOf refuses a page
    // number or size that makes no sense.
    const query = { pageIndex, pageSize, keyword: call.body.keyword };
    // The row function runs only for goods that were found, so presale is always defined when it
    // is handed to toProduct.
    const { data, totalCount } = pageOf(query, goods, (offer) => toPresaleProduct(toProduct(call, offer, presale)));
    return { content: data, totalElements: totalCount };
  }),
];
