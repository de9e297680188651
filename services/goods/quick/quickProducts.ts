import type { Numeric } from '../../../records/decimal';
import type { Product, ProductSku } from '../../../records/product';
import { type QuantityRules, quantityRules, type UnitSettings } from '../../../records/quantityPair';
import { type ProductAuxUnit, type Unit, unknownUnit } from '../../../records/unit';

/** A SKU that can be picked, with all that an order needs to know of it. */
export interface QuickSku {
  key: string;
  product: Product;
  record: ProductSku;
  rules: QuantityRules;
  /** 0: from stock. */
  presaleId: number;
}

export interface QuickProduct {
  record: Product;
  skus: QuickSku[];
}

/** Several suppliers may sell the same product, each through several of his organisations. */
export const offerKey = ({ id, bizId, saleOrgId, bizProductId }: Product): string =>
  [id, bizId, saleOrgId, bizProductId].join('/');

/** What tells a product of a list from the others. */
export const rowKey = ({ record, skus }: QuickProduct): string | number => skus[0]?.key ?? record.id;

/** These lists have a name of their own for what may still be ordered. */
type ListedSku = ProductSku & { productLimitQuantity?: number };

export function toQuickProduct(record: Product, settings: UnitSettings, presaleId = 0): QuickProduct {
  const { oUnit = unknownUnit, isAuxUnitOrder } = record;
  const toSku = (sku: ListedSku): QuickSku => ({
    key: `${offerKey(record)}/${sku.id}`,
    product: record,
    record: sku,
    rules: quantityRules(
      { oUnit, isAuxUnitOrder },
      { ...sku, iSkuLimitQuantity: sku.productLimitQuantity ?? sku.iSkuLimitQuantity },
      settings,
    ),
    presaleId,
  });
  return { record, skus: (record.lsProductSkus ?? []).map(toSku) };
}

type PresaleUnit = Omit<Unit, 'cName'> & { name: string };

interface PresaleSku {
  id: number;
  code?: string;
  specDescription?: string;
  salePrice?: Numeric;
  minOrderQuantity?: number;
  productAuxUnit?: { unit?: PresaleUnit | null; conversionRate: number };
}

/** A product of a presale, which has field names of its own. */
export interface PresaleProduct extends Pick<Product, 'id' | 'bizId' | 'bizProductId' | 'isAuxUnitOrder'> {
  name: string;
  code?: string;
  salePrice?: Numeric;
  minOrderQuantity?: number;
  inventoryDisplay?: string;
  unit?: PresaleUnit;
  lsProductSkus?: PresaleSku[];
}

const toUnit = ({ name, ...unit }: PresaleUnit): Unit => ({ ...unit, cName: name });

const toAuxUnit = ({ unit, conversionRate }: NonNullable<PresaleSku['productAuxUnit']>): ProductAuxUnit | undefined =>
  unit ? { iConversionRate: conversionRate, oUnit: toUnit(unit) } : undefined;

/** The product under the names that all others have. */
export function fromPresale(presaleProduct: PresaleProduct): Product {
  const { name, code, salePrice, minOrderQuantity, inventoryDisplay, unit, lsProductSkus, ...product } = presaleProduct;
  return {
    ...product,
    cName: name,
    cCode: code,
    fSalePrice: salePrice,
    iMinOrderQuantity: minOrderQuantity,
    cInventoryDisplay: inventoryDisplay,
    oUnit: unit && toUnit(unit),
    lsProductSkus: (lsProductSkus ?? []).map((sku) => ({
      ...sku,
      cCode: sku.code,
      cSpecDescription: sku.specDescription,
      fSalePrice: sku.salePrice,
      iMinOrderQuantity: sku.minOrderQuantity,
      oProductAuxUnit: sku.productAuxUnit && toAuxUnit(sku.productAuxUnit),
    })),
  };
}
