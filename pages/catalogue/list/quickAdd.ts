/*
 * Builds a cart line straight from a product in a list, from its first SKU and that SKU's minimum
 * order quantity.
 */
import { FloatCalc } from '../../../records/decimal';
import type { Product, SkuLineItem } from '../../../records/product';
import { unitPreciseCalc } from '../../../records/unit';

/** The line that a tap puts into the cart; nothing when a SKU must be chosen first. */
export function quickLine(product: Product, openAuxUnit: boolean): SkuLineItem | undefined {
  const { hasSpecs, lsProductSkus = [], bizId, bizProductId, id } = product;
  const sku = lsProductSkus[0];
  if (!sku || (hasSpecs && lsProductSkus.length > 1)) return undefined;
  // A missing or zero minimum counts as 1.
  const iQuantity = sku.iMinOrderQuantity || 1;
  const line: SkuLineItem = {
    bizId,
    bizProductId,
    iProductId: id,
    iSKUId: sku.id ?? null,
    bizSkuId: sku.bizSkuId ?? null,
    saleOrgId: sku.saleOrgId,
    salesOrgId: sku.saleOrgId,
    iQuantity,
  };
  const { iConversionRate, oUnit } = (openAuxUnit && sku.oProductAuxUnit) || {};
  if (iConversionRate) {
    // A minimum of 12 at a rate of 6 gives 2 auxiliary units, which then get the unit's own
    // precision and rounding.
    const quantity = FloatCalc.divide(iQuantity, iConversionRate);
    line.iAuxUnitQuantity = Number(unitPreciseCalc(quantity, oUnit?.unitPrecision, oUnit?.unitRoundType));
  }
  return line;
}
