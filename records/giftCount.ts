import { FloatCalc, type Numeric, sum } from './decimal';
import type { GiveawayStep, OrderDetailGroup, OrderGiveaway, OrderGiveawayGroup, PreProGroup } from './order';

/** What the gifts that are chosen of a promotion take of the purchase that earns them. */
export interface GiftCount {
  /** Pieces or an amount, as the promotion counts: what has been bought, and what of it is taken. */
  purchased: number;
  taken: number;
  isOverLimit: boolean;
}

export const isOfSets = ({ cPromotionType }: OrderDetailGroup): boolean => cPromotionType === 'COMBINATIONPRODUCT';

export const countsPieces = (promotion: OrderDetailGroup): boolean =>
  isOfSets(promotion) || (promotion.bCalcWithNum ?? true);

export const isBoundByMoney = (promotion: OrderDetailGroup): boolean =>
  promotion.iGiveawayRule === 1 && !isOfSets(promotion);

export const giftGroupsOf = ({ lsPreProGroups = [] }: OrderDetailGroup): OrderGiveawayGroup[] =>
  lsPreProGroups.flatMap(({ lsGiveawaySteps }) => lsGiveawaySteps.flatMap(({ lsGiveawayGroups }) => lsGiveawayGroups));

/** All gifts of a promotion, also those of which nothing is chosen. */
export const giftsOf = (promotion: OrderDetailGroup): OrderGiveaway[] =>
  giftGroupsOf(promotion).flatMap(({ lsGiveaways }) => lsGiveaways);

export const giftNumber = (gifts: OrderGiveaway[]): number => sum(gifts.map(({ iQuantity }) => iQuantity));

export const giftMoney = (gifts: OrderGiveaway[]): number =>
  sum(gifts.map(({ iQuantity = 0, fSalePrice = 0 }) => FloatCalc.mult(iQuantity, fSalePrice)));

/** How often a group must be granted for what is chosen of it, or what that comes to at so much `each` time. */
function timesGranted(
  { iGiveawayMoney, iGiveawayNum, lsGiveaways }: OrderGiveawayGroup,
  byMoney: boolean,
  each: Numeric = 1,
): number {
  const chosen = byMoney ? giftMoney(lsGiveaways) : giftNumber(lsGiveaways);
  // 7 thirds of 6 are 14: divided first, they would come to a little more.
  return chosen && FloatCalc.divide(FloatCalc.mult(chosen, each), (byMoney ? iGiveawayMoney : iGiveawayNum) ?? 0);
}

/** What a group of which something is chosen takes of the purchase, of which so much is free. */
function takenBy(
  promotion: OrderDetailGroup,
  { iQuantity, bCapping }: GiveawayStep,
  group: OrderGiveawayGroup,
  free: number,
) {
  if (!bCapping) return Number(iQuantity);
  const byMoney = isBoundByMoney(promotion);
  if (!promotion.bCalcWithDisCount) return FloatCalc.mult(iQuantity, Math.ceil(timesGranted(group, byMoney)));
  const share = FloatCalc.divide(group.iGiveawayPercent ?? 0, 100);
  const chosen = (countsPieces(promotion) ? giftNumber : giftMoney)(group.lsGiveaways);
  const taken = share ? FloatCalc.divide(chosen, share) : timesGranted(group, byMoney, iQuantity);
  // Rounding up takes no more than there is: 12.5 kg earn the share of 12.5 kg.
  return taken > free ? Math.ceil(taken) : Math.min(Math.ceil(taken), free);
}

/**
 * The groups of one step are earned together; each further step takes more of the purchase. All of that counts for
 * reaching a step, but what other promotions have taken of it can't be taken again.
 */
function takenOf(promotion: OrderDetailGroup, purchase: PreProGroup): Omit<GiftCount, 'purchased'> {
  const { iQuantity, iTotalMoney, iNotUsedPreNum = iQuantity, lsGiveawaySteps } = purchase;
  const purchased = Number(countsPieces(promotion) ? iQuantity : iTotalMoney);
  const free = countsPieces(promotion) ? Math.min(purchased, Number(iNotUsedPreNum)) : purchased;
  let taken = 0;
  let isOverLimit = false;
  for (const step of lsGiveawaySteps) {
    const groups = step.lsGiveawayGroups.filter(({ lsGiveaways }) => giftNumber(lsGiveaways) > 0);
    if (groups.length === 0) continue;
    const isReached = FloatCalc.add(taken, step.iQuantity) <= purchased;
    const isGranted = step.bCapping || groups.every((group) => timesGranted(group, isBoundByMoney(promotion)) <= 1);
    taken = FloatCalc.add(taken, Math.max(...groups.map((group) => takenBy(promotion, step, group, free))));
    isOverLimit ||= !isReached || !isGranted || taken > free;
  }
  return { taken, isOverLimit };
}

/** Sets of products are taken whole, the first of them from the start. They may share products. */
function countSets(purchases: PreProGroup[]): GiftCount {
  const ordered = (purchases[0]?.lsGroupProes ?? []).map(({ iOrderQuantity }) => iOrderQuantity);
  const count = { purchased: sum(ordered), taken: 0, isOverLimit: false };
  const takenOfProduct = new Map<string, number>();
  for (const { lsGroupProes = [], lsGiveawaySteps } of purchases) {
    const granted = lsGiveawaySteps.flatMap(({ bCapping, lsGiveawayGroups }) =>
      lsGiveawayGroups.map((group) => ({ bCapping, times: Math.ceil(timesGranted(group, false)) })),
    );
    const sets = Math.max(1, ...granted.map(({ bCapping, times }) => (bCapping ? times : 1)));
    count.isOverLimit ||= granted.some(({ bCapping, times }) => !bCapping && times > 1);
    for (const [place, { oProduct, iOrderQuantity, consumerSpending }] of lsGroupProes.entries()) {
      // SKUs of one product bear the same name.
      const namesakes = lsGroupProes.slice(0, place).filter((one) => one.oProduct.cName === oProduct.cName);
      const key = `${oProduct.cName} ${namesakes.length}`;
      const taken = FloatCalc.mult(consumerSpending, sets);
      count.taken = FloatCalc.add(count.taken, taken);
      if (granted.every(({ times }) => times === 0)) continue;
      const all = FloatCalc.add(takenOfProduct.get(key) ?? 0, taken);
      takenOfProduct.set(key, all);
      count.isOverLimit ||= all > Number(iOrderQuantity);
    }
  }
  return count;
}

export function countGifts(promotion: OrderDetailGroup): GiftCount {
  const { lsPreProGroups: purchases = [] } = promotion;
  if (isOfSets(promotion)) return countSets(purchases);
  const parts = purchases.map((purchase) => takenOf(promotion, purchase));
  return {
    purchased: sum(purchases.map((one) => (countsPieces(promotion) ? one.iQuantity : one.iTotalMoney))),
    taken: sum(parts.map(({ taken }) => taken)),
    isOverLimit: parts.some(({ isOverLimit }) => isOverLimit),
  };
}
