/*
 * Groups picked SKUs by the offer they belong to and gives one product entry for each offer, with
 * the chosen SKUs inside. The result is a deep copy, so the opener can change it without touching
 * the records behind the list.
 */
import { quantityItem } from '../../../records/quantityPair';
import type { PickedSku as Picked } from '../../goods/quick/QuickSelection';
import { offerKey } from '../../goods/quick/quickProducts';
import type { PickedProduct, PickedSku, ProductQuery } from './pickProducts';

function toSku({ record, rules, quantity, price }: Picked, isGift: boolean): PickedSku {
  // The record's own rate is taken out and comes back only from the rules, so a SKU without an
  // auxiliary unit carries none.
  const { iConversionRate, ...sku } = record;
  const { unit, auxUnit } = rules;
  return {
    ...sku,
    fSalePrice: price,
    ...quantityItem(quantity),
    unit: unit?.cName,
    ...{ unitPrecision: unit?.unitPrecision, unitRoundType: unit?.unitRoundType },
    ...(auxUnit && {
      // The line keeps the rate by which it was picked.
      oProductAuxUnit: auxUnit,
      iConversionRate: auxUnit.iConversionRate,
      auxUnit: auxUnit.oUnit.cName,
      auxUnitPrecision: auxUnit.oUnit.unitPrecision,
      auxUnitRoundType: auxUnit.oUnit.unitRoundType,
      cProductAuxUnitName: auxUnit.oUnit.cName,
    }),
    ...(isGift && { cOrderProductType: 'GIFT', bUserAddGiveaway: true }),
  };
}

/** What has been picked as it is handed back: the products, each with those of its SKUs that were chosen. */
export function pickedProducts(picked: Picked[], { salesOrgId, type }: Partial<ProductQuery>): PickedProduct[] {
  // A map keeps the order of insertion, so products stand in the order of their first pick.
  const products = new Map<string, PickedProduct>();
  for (const one of picked) {
    // Written as a negation so that text that is no number is skipped too: an empty quantity
    // counts as 0, and NaN is not greater than 0.
    if (!(Number(one.quantity.main) > 0)) continue;
    const { id, ...product } = one.product;
    const key = offerKey(one.product);
    const entry = products.get(key) ?? {
      ...product,
      iProductId: id,
      salesOrgId: salesOrgId ?? product.saleOrgId,
      lsProductSkus: [],
    };
    entry.lsProductSkus.push(toSku(one, type === 'chooseGift'));
    products.set(key, entry);
  }
  return structuredClone([...products.values()]);
}
