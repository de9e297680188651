import { ask } from '../../../app/views';
import type { Numeric } from '../../../records/decimal';
import type { Order } from '../../../records/order';
import type { Product, ProductSku } from '../../../records/product';

/** A SKU of a picked product, with how much of it. */
export interface PickedSku extends ProductSku {
  iQuantity: Numeric;
  iAuxUnitQuantity?: Numeric | null;
  /** The name of its unit. */
  unit?: string;
  /** Both are set on a gift that is added by hand. */
  cOrderProductType?: 'GIFT';
  bUserAddGiveaway?: true;
}

export interface PickedProduct extends Omit<Product, 'id' | 'lsProductSkus'> {
  iProductId: number;
  salesOrgId?: number | null;
  lsProductSkus: PickedSku[];
}

export interface ProductQuery {
  /** The goods that the document has already, or the place of the gifts: picks that outlast the login are for no others. */
  held: unknown;
  /** The customer for whom the goods are. */
  iAgentId: number;
  /** Only what this supplier sells, and with it, only in this organisation. */
  bizId?: number;
  salesOrgId?: number | null;
  /** The order to which they are added: a manager is told what its customer may not buy. */
  order?: Order;
  /** What is sold out can't be picked. */
  isOrder?: boolean;
  /** The products become gifts that are added by hand. */
  type?: 'chooseGift';
  /** What is off the shelf can be picked, too. */
  isShowAllProduct?: boolean;
}

/** Lets the user pick products with their quantities for a document: none when he has changed his mind. */
export const pickProducts = async (query: ProductQuery): Promise<PickedProduct[] | undefined> =>
  (await ask<{ selectedProducts?: PickedProduct[] }>('pages/commodtyList.html', query))?.selectedProducts;
