import { pricesHidden } from '../../../app/session';
import type { Numeric } from '../../../records/decimal';
import { roundMoney } from '../../../records/money';
import { lineTotal, type Product, type ProductSku, priceRange, tierLabel, tierPrice } from '../../../records/product';
import { currencyInUse, masked, orWording } from '../productView';

/** What a product costs while no SKU of it has been chosen. */
export const productPrice = (product: Product): Numeric =>
  pricesHidden() ? (product.fSalePrice ?? masked(0)) : (priceRange(product) ?? orWording(0));

/** What one main unit costs at a quantity. */
export const unitPrice = (sku: ProductSku, quantity: Numeric): Numeric => masked(orWording(tierPrice(sku, quantity)));

/** What a line costs. */
export const lineAmount = (sku: ProductSku, quantity: Numeric): Numeric =>
  masked(roundMoney(lineTotal(sku, quantity) || 0, currencyInUse()));

export interface PriceStep {
  label: string;
  price: Numeric;
}

/** The prices by quantity. The one from the minimum on is told with the minimum itself. */
export const priceSteps = ({ lsPriceJustifyItems = [], iMinOrderQuantity }: ProductSku): PriceStep[] =>
  lsPriceJustifyItems
    .filter((tier) => tier.iHigherlimit || tier.iLowerlimit !== Number(iMinOrderQuantity))
    .map((tier) => ({ label: tierLabel(tier), price: masked(orWording(tier.iPrice)) }));
