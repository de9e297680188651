/*
 * Prepares the lines of an order for pricing. offerOf finds the offer under which a customer gets
 * a line's product, and completeLine uses it to write the catalogue's price, names and units over
 * what the line carried. mergeLines needs no catalogue: it compares the lines' own fields, with
 * the help of kindOf and orgOf.
 */
import { randomUUID } from 'node:crypto';
import { FloatCalc } from '../../../records/decimal';
import type { Order, OrderDetail } from '../../../records/order';
import { tierPrice } from '../../../records/product';
import { unitConvert, unknownUnit } from '../../../records/unit';
import { refuse } from '../../endpoints';
import { auxUnitOf } from '../../goods/articles';
import { type Offer, offerTo, priceIn } from '../../goods/offers';
import { type Presale, promotionsOf } from '../../goods/promotionSeed';
import type { Customer } from '../../people/company';

/**
 * A missing, zero or unreadable id becomes undefined, so such lines count as having the same
 * organisation in mergeLines.
 */
const orgOf = ({ salesOrgId, saleOrgId }: OrderDetail) => Number(salesOrgId ?? saleOrgId) || undefined;

export const offerOf = (customer: Customer, line: OrderDetail): Offer =>
  offerTo(customer, line.bizProductId, orgOf(line));

/** A line at its list price: what the user decides is taken over, all the rest comes from the catalogue. */
export function completeLine(line: OrderDetail, { article, shop, percent }: Offer, presale?: Presale): OrderDetail {
  // The id is made a number first, as the comparison is strict.
  const sku = article.lsProductSkus.find(({ id }) => id === Number(line.iSKUId));
  if (!sku) throw refuse('商品规格不存在');
  const { cName, cCode, imgUrl, oUnit, isAuxUnitOrder } = article;
  const { oProductAuxUnit } = sku;
  const auxUnit = auxUnitOf(sku);
  const iQuantity = Number(line.iQuantity);
  // The order matters: the line is spread first, so catalogue values replace whatever it brought
  // along. The list price depends on the quantity through tierPrice, and a presale's percent goes
  // before that of the offer.
  return {
    ...line,
    idKey: line.idKey || randomUUID(),
    iProductId: article.id,
    iSKUId: sku.id,
    cProductName: cName,
    cProductCode: cCode,
    cSkuCode: sku.cCode,
    cProductImgUrl: imgUrl,
    cSpecDescription: sku.cSpecDescription,
    cProductUnitName: oUnit?.cName,
    cProductAuxUnitName: oProductAuxUnit?.oUnit.cName,
    iQuantity,
    iAuxUnitQuantity: Number(unitConvert(1, iQuantity, oUnit ?? unknownUnit, auxUnit)) || undefined,
    iConversionRate: auxUnit?.iConversionRate,
    iMinOrderQuantity: sku.iMinOrderQuantity,
    fSalePrice: priceIn(shop, tierPrice(sku, iQuantity), presale?.percent ?? percent),
    lsPromotionFlags: [...new Set(promotionsOf(article).map(({ type }) => type))],
    bizId: shop.bizId,
    bizProductId: article.bizProductId,
    bizSkuId: sku.bizSkuId,
    saleOrgId: shop.saleOrgId,
    salesOrgId: shop.saleOrgId,
    oSKU: {
      id: sku.id,
      bizId: shop.bizId,
      bizProductId: article.bizProductId,
      bizSkuId: sku.bizSkuId,
      cCode: sku.cCode,
      cSpecDescription: sku.cSpecDescription,
      imgUrl: sku.imgUrl,
      oProductAuxUnit,
      iConversionRate: sku.iConversionRate,
      oProduct: { imgUrl, isAuxUnitOrder, oUnit },
    },
  };
}

/**
 * A rebate product id outweighs the type written on the line, and a line without a type is a sale.
 */
export const kindOf = ({ cOrderProductType, iRebateReturnProductId }: OrderDetail) =>
  iRebateReturnProductId ? 'REBATE' : (cOrderProductType ?? 'SALE');

/** The lines without those that are down to nothing. New ones are added to what is there of the same goods. */
export function mergeLines({ oOrderDetails }: Order): OrderDetail[] {
  const merged: OrderDetail[] = [];
  for (const { bNewOrderDetail, ...line } of oOrderDetails) {
    // Put this way round, the test also drops a quantity that is no number.
    if (!(Number(line.iQuantity) > 0)) continue;
    const isSame = (one: OrderDetail) =>
      !one.iComPreGroupId &&
      kindOf(one) === kindOf(line) &&
      one.iSKUId === line.iSKUId &&
      one.bizProductId === line.bizProductId &&
      orgOf(one) === orgOf(line) &&
      !!one.bUserAddGiveaway === !!line.bUserAddGiveaway;
    // Only a new line is added to another, and only to one before it: a new 2 joins an earlier 3
    // to make 5. Older lines of the same goods stay apart.
    const same = bNewOrderDetail && merged.find(isSame);
    // This changes the copy made in the loop head, not the order that was passed in.
    if (same) same.iQuantity = FloatCalc.add(same.iQuantity, line.iQuantity);
    else merged.push(line);
  }
  return merged;
}
