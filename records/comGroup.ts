import type { Numeric } from './decimal';
import type { Product, ProductSku } from './product';

/** A SKU within a combination package, at the package's price. */
export interface ComGroupSku extends ProductSku {
  /** Its price outside the package. */
  fOriginalSalePrice?: Numeric;
  /** What a cart or an order holds of it. */
  iQuantity?: number;
  iAuxUnitQuantity?: number | null;
}

/** A product of a combination package; its quantity may be split over its SKUs. */
export interface ComGroupProduct {
  iProductId: number;
  bizProductId: number;
  /** How much of it one package holds, in the main unit. */
  consumerSpending: number;
  isAuxUnitOrder?: string;
  oProduct: Product & { cERPCode?: string; lsProductSkus: ComGroupSku[] };
  /** The SKU that stands for the product in short lists. */
  oSku?: ComGroupSku;
}

/** A combination package: products that are sold together, at a better price. */
export interface ComGroup {
  id: number;
  cName: string;
  /** What one package costs outside, and as a package. */
  iOriginalMoney: number;
  iPromotionMoney: number;
  iMinOrderQuantity?: number;
  /** 1 discount, 2 cut, 3 gift, 4 fixed price. */
  iPromotionType: number;
  /** How many packages the cart or the order holds that it was loaded from. */
  iGroupQuantity?: number;
  lsProes: ComGroupProduct[];
}
