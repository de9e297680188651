import { sum } from '../../../records/decimal';
import type { Order, OrderDetail, OrderDetailGroup } from '../../../records/order';
import { GIFTS, type OrderOffer, orderOffers, type Purchase, promotedPrice } from '../../goods/discounts';
import { countPackages, findPackage, packagePrice } from '../../goods/packages';
import { type Account, type Bill, leftOf } from './bill';

/** The package that a line belongs to, by what it says itself or by its group. */
const packageOf = (groups: OrderDetailGroup[], { iComPreGroupId, iGroupIndex }: OrderDetail) =>
  iComPreGroupId || (iGroupIndex && groups.find(({ index }) => index === iGroupIndex)?.iComPromotionGroupId) || 0;

/** Sells packages at their own prices. One that isn't whole any more falls apart into ordinary lines. */
export function pricePackages(bill: Bill, accounts: Account[], before: OrderDetailGroup[]): OrderDetailGroup[] {
  const ids = accounts.map(({ line }) => packageOf(before, line));
  const groups: OrderDetailGroup[] = [];
  for (const { line } of accounts) Object.assign(line, { iGroupIndex: 0, iComPreGroupId: undefined });
  for (const id of new Set(ids.filter(Boolean))) {
    const found = findPackage(id);
    const own = accounts.filter((_, place) => ids[place] === id);
    const iGroupQuantity = countPackages(
      found,
      own.map(({ line }) => line),
    );
    if (!iGroupQuantity) continue;
    const index = groups.length + 1;
    for (const account of own) {
      bill.sellAt(account, packagePrice(found, account.goods, account.goods.sku.id));
      Object.assign(account.line, { iGroupIndex: index, iComPreGroupId: id });
    }
    groups.push({
      index,
      iComPromotionGroupId: id,
      cApportionName: found.cName,
      iPreType: found.iPromotionType,
      iMinOrderQuantity: found.iMinOrderQuantity,
      iGroupQuantity,
      bizId: found.bizId,
    });
  }
  return groups;
}

/** Sells each line under the promotion that is best for the customer. */
export function pricePromotions(bill: Bill, accounts: Account[], purchase: Purchase): void {
  for (const account of accounts) bill.sellAt(account, promotedPrice(account.goods, purchase));
}

/** The group of the whole order, with what it is offered and what has been chosen. */
export function priceWholeOrder(
  bill: Bill,
  accounts: Account[],
  purchase: Purchase,
  order: Order,
): { group: OrderDetailGroup; giftOffer?: OrderOffer } {
  const offers = orderOffers(purchase);
  const ofMoney = offers.filter(({ promotion }) => promotion.type !== GIFTS);
  const ofGifts = offers.filter(({ promotion }) => promotion.type === GIFTS);
  const heldFor = (offer: OrderOffer) => accounts.filter(({ goods }) => offer.goods.includes(goods));
  const savingOf = (offer: OrderOffer) => bill.money(offer.saving(sum(heldFor(offer).map(leftOf))));
  /** 0 chooses none. Who hasn't chosen, or whose choice doesn't hold any more, gets the best. */
  const choose = (from: OrderOffer[], id: number | null | undefined) => {
    if (id === 0) return undefined;
    const [best] = [...from].sort((one, other) => savingOf(other) - savingOf(one));
    return from.find(({ promotion }) => promotion.id === id) ?? best;
  };
  // Without an offer there is nothing to choose yet.
  const chosen = (from: OrderOffer[], offer?: OrderOffer) => (from.length > 0 ? (offer?.promotion.id ?? 0) : undefined);
  const toOffer = ({ promotion }: OrderOffer) => ({ id: promotion.id, pName: promotion.name });

  const before = order.oOrderDetailGroups?.find(({ index }) => index === 0);
  const moneyOffer = choose(ofMoney, before?.iEntityMoneyPreId);
  const giftOffer = choose(ofGifts, before?.iEntityGiveawayPreId);
  if (moneyOffer) bill.takeOff(heldFor(moneyOffer), 'promotion', savingOf(moneyOffer));
  const group = {
    index: 0,
    lsMoneyPromotions: ofMoney.map(toOffer),
    lsGiveawayPromotions: ofGifts.map(toOffer),
    iEntityMoneyPreId: chosen(ofMoney, moneyOffer),
    iEntityGiveawayPreId: chosen(ofGifts, giftOffer),
  };
  return { group, giftOffer };
}
