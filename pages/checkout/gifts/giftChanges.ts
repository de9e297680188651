import { getGUID } from '../../../app/utils';
import { countGifts, giftMoney, giftNumber, giftsOf } from '../../../records/giftCount';
import type { Order, OrderDetailGroup, OrderGiveaway, OrderGiveawayGroup } from '../../../records/order';
import type { ProductSku } from '../../../records/product';
import { unitPreciseCalc } from '../../../records/unit';
import type { PickedProduct } from '../../../services/pickers/products/pickProducts';

/** A copy of the order, whose gifts can be changed without the order knowing. Lists that are empty are there, too. */
export function copyForGifts(order: Order): Order {
  const copy = structuredClone(order);
  const { oOrderDetailGroups = [] } = copy;
  for (const purchase of oOrderDetailGroups.flatMap(({ lsPreProGroups = [] }) => lsPreProGroups)) {
    purchase.lsGiveawaySteps ??= [];
    for (const step of purchase.lsGiveawaySteps) {
      step.lsGiveawayGroups ??= [];
      for (const group of step.lsGiveawayGroups) group.lsGiveaways ??= [];
    }
  }
  return { ...copy, oOrderDetailGroups };
}

/** A gift as it is shown: the purchased product itself is granted by its share, which may have many decimals. */
export const asShown = (gift: OrderGiveaway): OrderGiveaway =>
  gift.bOriginal ? { ...gift, iQuantity: unitPreciseCalc(gift.iQuantity, 2, 0) } : gift;

/** The promotions that an order has earned something of. */
export const promotionsOf = ({ oOrderDetailGroups = [] }: Order): OrderDetailGroup[] =>
  oOrderDetailGroups.filter(({ cApportionType }) => cApportionType);

/** Whether the user may choose the gifts of a promotion. */
export const isOffered = ({ iPreType, bCanChangeGiveaway }: OrderDetailGroup): boolean =>
  iPreType === 3 && !!bCanChangeGiveaway;

export const chosenGifts = (promotion: OrderDetailGroup): OrderGiveaway[] =>
  giftsOf(promotion).filter(({ iQuantity }) => Number(iQuantity) > 0);

/** Takes a gift off the list. The purchased product itself goes with the lines that it has in the order. */
export function removeGift(order: Order, { lsPreProGroups = [] }: OrderDetailGroup, gift: OrderGiveaway): void {
  for (const { lsGiveawaySteps, iProductId, iSKUId } of lsPreProGroups) {
    const group = lsGiveawaySteps
      .flatMap(({ lsGiveawayGroups }) => lsGiveawayGroups)
      .find(({ lsGiveaways }) => lsGiveaways.includes(gift));
    if (!group) continue;
    group.lsGiveaways = group.lsGiveaways.filter((one) => one !== gift);
    if (!gift.bOriginal) continue;
    order.oOrderDetails = order.oOrderDetails.filter(
      (line) =>
        line.cOrderProductType !== 'GIFT' ||
        line.bUserAddGiveaway ||
        line.iProductId !== iProductId ||
        (gift.hasSpecs && line.iSKUId !== iSKUId),
    );
  }
}

/** Adds what has been picked from the catalogue, except for what the group lists already. */
export function addGifts(group: OrderGiveawayGroup, products: PickedProduct[]): void {
  const picked = products.flatMap(({ iProductId, bizProductId, cName, cCode, imgUrl, oUnit, lsProductSkus }) =>
    lsProductSkus.map(
      ({ id, cCode: skuCode, cSpecDescription, fSalePrice, iQuantity }): OrderGiveaway => ({
        iProductId,
        iSkuId: id,
        bizProductId,
        iQuantity,
        fSalePrice,
        oProduct: { id: iProductId, cName, cCode, imgUrl, oUnit },
        oSku: { id, cCode: skuCode, cSpecDescription },
        bUserSelected: true,
      }),
    ),
  );
  const isListed = ({ iProductId, iSkuId }: OrderGiveaway) =>
    group.lsGiveaways.some((gift) => gift.iProductId === iProductId && gift.iSkuId === iSkuId);
  group.lsGiveaways = [...group.lsGiveaways, ...picked.filter((gift) => !isListed(gift))];
}

/** Gives another SKU of the same product. A price that is hidden is no number: the gift keeps the one it counts with. */
export function replaceSku(gift: OrderGiveaway, sku: ProductSku): void {
  const { id, bizId, bizSkuId, cCode, cSpecDescription = '', fSalePrice } = sku;
  const newPrice = Number(fSalePrice) ? fSalePrice : gift.fSalePrice;
  Object.assign(gift, { iSkuId: id, bizId, bizSkuId, fSalePrice: newPrice, oSku: { id, cCode, cSpecDescription } });
}

/** The first promotion of which the user has chosen more than it gives. */
export const promotionOverLimit = (order: Order): OrderDetailGroup | undefined =>
  promotionsOf(order).find((promotion) => promotion.bUserSelected && countGifts(promotion).isOverLimit);

/** Writes how much of a group is chosen where the server reads it: numbers, whatever was typed. */
function finishGroup(group: OrderGiveawayGroup, place: number): void {
  const { lsGiveaways } = group;
  for (const gift of lsGiveaways) {
    const iQuantity = Number(gift.iQuantity) || 0;
    const combGroupIndex = lsGiveaways.length > 1 ? `combGroupIndex_${place}` : undefined;
    Object.assign(gift, { idkey: gift.idkey ?? getGUID(), iQuantity, rawiQuantity: iQuantity, combGroupIndex });
  }
  const iQuantity = giftNumber(lsGiveaways);
  Object.assign(group, { iQuantity, rawiQuantity: iQuantity, iMoney: giftMoney(lsGiveaways) });
}

/** Makes the order ready to go back with the gifts that were chosen. */
export function finishGifts(order: Order): Order {
  const purchases = promotionsOf(order).flatMap(({ lsPreProGroups = [] }) => lsPreProGroups);
  for (const { lsGiveawayGroups } of purchases.flatMap(({ lsGiveawaySteps }) => lsGiveawaySteps)) {
    lsGiveawayGroups.forEach(finishGroup);
  }
  return order;
}
