import { FloatCalc, type Numeric } from './decimal';
import type { ProductAuxUnit, Unit } from './unit';

/** One tier of a SKU's price list. */
export interface PriceJustifyItem {
  iLowerlimit: number;
  /** Absent or 0: open above. */
  iHigherlimit?: number;
  iPrice?: Numeric;
}

/** One saleable variant of a product. */
export interface ProductSku {
  id: number;
  bizSkuId?: number | null;
  bizId?: number;
  bizProductId?: number;
  iProductId?: number;
  saleOrgId?: number;
  /** The ids of its spec items joined by ";". */
  speciIds?: string;
  lsSkuSpecItems?: { id: number }[];
  /** In words: "颜色:红;尺码:L". */
  cSpecDescription?: string;
  cCode?: string;
  imgUrl?: string;
  /** A text when it is hidden. */
  fSalePrice?: Numeric;
  lsPriceJustifyItems?: PriceJustifyItem[];
  lInventoryCount?: number;
  cInventoryDisplay?: string;
  iMinOrderQuantity?: number;
  /** The most that the customer may still order; 0 or absent: no limit. */
  iSkuLimitQuantity?: Numeric;
  iSkuLimitTotalQuantity?: number;
  /** The product's own limit; 0: used up. */
  iProductLimitQuantity?: Numeric;
  productTip?: number;
  oProductAuxUnit?: ProductAuxUnit | null;
  /** The SKU's own rate, where a tenant keeps one for each SKU. */
  iConversionRate?: number;
}

/** A SKU as an order's line carries it, with its product's picture and units. */
export interface OrderSku extends Partial<ProductSku> {
  id: number;
  /** `createBizName`: the business that has created the product. */
  oProduct: {
    bizProductId?: number;
    cName?: string;
    cCode?: string;
    imgUrl?: string;
    isAuxUnitOrder?: string;
    oUnit?: Unit;
    createBizName?: string;
  };
  oProductAuxUnit?: ProductAuxUnit | null;
}

export interface SpecItem {
  id: number;
  cSpecItemName: string;
}

export interface SpecGroup {
  id: number;
  cName: string;
  lsSpecItem: SpecItem[];
}

/** "AUXUNIT": only the auxiliary quantity is entered; "ONLYUNIT": only the main one; else both. */
export type AuxUnitOrder = 'AUXUNIT' | 'ONLYUNIT' | (string & {});

export interface Product {
  id: number;
  bizProductId: number;
  bizId: number;
  bizName?: string;
  bizUrl?: string;
  saleOrgId?: number;
  orgId?: number;
  cName: string;
  cCode?: string;
  cBarCode?: string;
  imgUrl?: string;
  lsAlbums?: { imgUrl: string }[];
  fSalePrice?: Numeric;
  originalPrice?: Numeric;
  iMinPrice?: Numeric;
  iMaxPrice?: Numeric;
  /** 0: taken off the shelf. */
  iStatus?: number;
  /** Whether it can be opened and bought. */
  isValid?: boolean;
  /** 0: sold out, 1: taken off the shelf. */
  productTip?: number;
  cInventoryDisplay?: string;
  hasSpecs?: boolean;
  oUnit?: Unit;
  isAuxUnitOrder?: AuxUnitOrder;
  oProductAuxUnit?: ProductAuxUnit | null;
  iMinOrderQuantity?: number;
  /** Absent: no limit; 0: used up. */
  iProductLimitQuantity?: Numeric;
  iProductLimitTotalQuantity?: number;
  lsProductSkus?: ProductSku[];
  lsPresales?: { id: number; name: string }[];
  /** 1 discount, 2 cut, 3 gift, 4 fixed price. */
  lsPromotionFlags?: number[];
  lsProductParameters?: { cName: string; cParamValue: string }[];
  oProductSub?: { titleMemo?: string; description?: string };
  bFavorited?: boolean;
}

/** A product with what is needed to choose one of its SKUs. */
export interface ProductSpeciSkuInfo extends Product {
  lsSpecs?: SpecGroup[];
  /** Pictures of one spec item, or of several joined by ";". */
  lsSpecAlbums?: { speciItemId: Numeric; imgUrl: string }[];
  presaleId?: number | null;
}

/** A class of products, with those below it. */
export interface ProductClass {
  id: number;
  cName: string;
  /** 1: a first level. */
  iDepth: number;
  iParentId?: number;
  cImgUrl?: string;
  lsChildClass?: ProductClass[];
}

/** A class as its supplier keeps it. */
export interface KeptClass extends ProductClass {
  cCode: string;
  /** 1 when dealers see it. */
  iStatus: number;
  /** Its place among its siblings. */
  iOrder?: number;
  iSPTemplateId?: number;
  speciTplName?: string;
  oParentClass?: { id: number; cName: string };
  lsChildClass?: KeptClass[];
}

export interface Brand {
  id: number;
  name: string;
  code?: string;
  initialLetter?: string;
  logoImgUrl?: string;
}

export interface BrandGroup {
  initialLetter: string;
  brandList: Brand[];
}

/** One SKU line of a request that fills the cart or makes an order. */
export interface SkuLineItem {
  iSKUId: number | null;
  iQuantity: Numeric;
  iAuxUnitQuantity?: Numeric | null;
  bizId?: number;
  bizProductId?: number;
  iProductId?: number;
  saleOrgId?: number;
  /** The same as `saleOrgId`, under the name that some readers know. */
  salesOrgId?: number;
  bizSkuId?: number | null;
  presaleId?: number | null;
  orgId?: number;
  iComPreGroupId?: number;
  iGroupQuantity?: Numeric;
  /** The cart line that is being settled. */
  id?: number;
}

/** The unit price at a quantity: of the tiers it has reached, the last one in the list counts. */
export function tierPrice(
  sku: Pick<ProductSku, 'fSalePrice' | 'lsPriceJustifyItems'>,
  quantity: Numeric,
): Numeric | undefined {
  const reached = (sku.lsPriceJustifyItems ?? []).filter((tier) => tier.iLowerlimit <= Number(quantity));
  return reached.length > 0 ? reached.at(-1)!.iPrice : sku.fSalePrice;
}

/** "10-19", or "≥20" without an upper limit. */
export const tierLabel = ({ iLowerlimit, iHigherlimit }: PriceJustifyItem): string =>
  iHigherlimit ? `${iLowerlimit}-${iHigherlimit}` : `≥${iLowerlimit}`;

/** What a product costs, from its cheapest SKU to its dearest; nothing when it has no price. */
export function priceRange({ iMinPrice, iMaxPrice }: Pick<Product, 'iMinPrice' | 'iMaxPrice'>): string | undefined {
  if (String(iMinPrice ?? 0) !== String(iMaxPrice ?? 0)) return `${iMinPrice ?? 0}-${iMaxPrice ?? 0}`;
  return Number(iMinPrice ?? 0) === 0 ? undefined : String(iMinPrice);
}

/** The line total at the price of its quantity. */
export const lineTotal = (sku: ProductSku, quantity: Numeric): number =>
  FloatCalc.mult(tierPrice(sku, quantity) ?? 0, quantity);

/** The spec pairs of a SKU's description: none where the server has null. */
export function splitAttr(description?: string | null): { cName: string; cSpecItemName: string }[] {
  return (description ?? '')
    .split(';')
    .filter((piece) => piece.indexOf(':') > 0)
    .map((piece) => {
      const [cName = '', cSpecItemName = ''] = piece.split(':');
      return { cName, cSpecItemName };
    });
}
