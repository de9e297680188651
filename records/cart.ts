import type { Numeric } from './decimal';
import type { Product, ProductSku } from './product';

/** A stored line of the cart: one SKU of one supplier. */
export interface CartLine {
  id: number;
  iSKUId: number;
  iProductId: number;
  /** The unit price in the main unit; a text when it is hidden. */
  fSalePrice?: Numeric;
  iQuantity: number;
  iAuxUnitQuantity?: number | null;
  bizId: number;
  bizName?: string;
  bizProductId: number;
  bizSkuId?: number | null;
  saleOrgId?: number;
  /** 1 discount, 2 cut, 3 gift, 4 fixed price. */
  lsPromotionFlags?: number[];
  oSKU: CartSkuRecord;
}

/** What the cart tells of a product. */
export type CartProductRecord = Pick<
  Product,
  'id' | 'cName' | 'cCode' | 'imgUrl' | 'iStatus' | 'oUnit' | 'isAuxUnitOrder' | 'oProductAuxUnit'
>;

/** The line's SKU, which knows its product. */
export interface CartSkuRecord extends ProductSku {
  /** 0: taken off the shelf. */
  iStatus?: number;
  oProduct: CartProductRecord;
}

/** A combination package in the cart. Each of its lines holds the quantity for all the packages together. */
export interface CartGroup {
  iCombinationGroupId: number;
  cPreName: string;
  /** How many packages. */
  iGroupQuantity: number;
  /** 1 discount, 2 cut, 3 gift, 4 fixed price. */
  iPromotionType: number;
  /** Whether it can still be ordered; the server spells it so. */
  bVlid: boolean;
  oGroup?: { iMinOrderQuantity?: number } | null;
  lsCarts: CartLine[];
}

/** The whole cart, as the server sends it. */
export interface ShoppingCart {
  /** The lines outside any package. */
  carts?: CartLine[];
  cartgroups?: CartGroup[];
  bizGroups?: { bizId: number; bizName: string }[];
}
