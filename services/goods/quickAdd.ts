import { FloatCalc } from '../../records/decimal';
import type { Product, SkuLineItem } from '../../records/product';
import { pairOf, quantityItem, quantityRules, startPair, type UnitSettings } from '../../records/quantityPair';

/** The line that one or more taps put into the cart; nothing when a SKU must be chosen first. */
export function quickLine(product: Product, settings: UnitSettings, taps = 1): SkuLineItem | undefined {
  const { hasSpecs, lsProductSkus = [], bizId, bizProductId, id } = product;
  const sku = lsProductSkus[0];
  if (!sku || (hasSpecs && lsProductSkus.length > 1)) return undefined;
  const rules = quantityRules(product, sku, settings);
  const { main, aux } = startPair(rules);
  const saleOrgId = sku.saleOrgId ?? product.saleOrgId;
  return {
    bizId,
    bizProductId,
    iProductId: id,
    iSKUId: sku.id ?? null,
    bizSkuId: sku.bizSkuId ?? null,
    saleOrgId,
    salesOrgId: saleOrgId,
    ...quantityItem(pairOf(rules, FloatCalc.mult(main, taps), aux && FloatCalc.mult(aux, taps))),
  };
}
