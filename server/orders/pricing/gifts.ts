/*
 * Works out which gifts the promotions on some goods give, and how many of each are chosen.
 * giftPromotions goes through the promotions of the goods; earnedIn turns their rules into groups
 * of reached steps, whose gifts are built afresh from the catalogue with a quantity of 0. The
 * quantities then come from chooseAgain, which carries over an earlier choice, or from chooseFirst
 * when there is none or it goes over the limit. Both write into the group they are given.
 * chosenGifts reads the result back, added up by SKU.
 */
import { FloatCalc, sum } from '../../../records/decimal';
import { countGifts, giftsOf, isBoundByMoney } from '../../../records/giftCount';
import type {
  GiveawayStep,
  OrderDetailGroup,
  OrderGiveaway,
  OrderGiveawayGroup,
  PreProGroup,
} from '../../../records/order';
import type { GiveawayGroup, PromotionStep } from '../../../records/promotion';
import { articles } from '../../goods/catalogueSeed';
import {
  amountOf,
  GIFTS,
  type Goods,
  IN_MONEY,
  IN_PIECES,
  type OrderOffer,
  type Purchase,
  reachedSteps,
} from '../../goods/discounts';
import { type Offer, priceIn } from '../../goods/offers';
import { type Promotion, promotionsOf } from '../../goods/promotionSeed';

/** Gifts are bounded by their number. */
const BY_NUMBER = 2;

/** What kinds of gifts a group has besides those it lists. */
const THE_SAME = 2;
/**
 * For a group of this kind chooseAgain also accepts products that its list doesn't have.
 */
const ANY = 3;

const articleIn = ({ shop }: Offer, productId?: number) => articles[shop.bizId]?.find(({ id }) => id === productId);

/** A product as a gift that comes with the goods `main`; nothing if they aren't sold at the same place. */
function toGiveaway(main: Offer, productId?: number, skuId?: number): OrderGiveaway[] {
  const article = articleIn(main, productId);
  // Without a SKU id, or with one that is 0 or NaN, the first SKU of the product is taken. An id
  // the product doesn't have gives no gift at all.
  const sku = article?.lsProductSkus.find((one) => !skuId || one.id === skuId);
  if (!article || !sku) return [];
  const { id, bizProductId, cName, cCode, imgUrl, oUnit, hasSpecs } = article;
  return [
    {
      iProductId: id,
      iSkuId: sku.id,
      bizProductId,
      saleOrgId: main.shop.saleOrgId,
      iQuantity: 0,
      fSalePrice: priceIn(main.shop, sku.fSalePrice),
      hasSpecs,
      oProduct: { id, cName, cCode, imgUrl, oUnit },
      oSku: { id: sku.id, cCode: sku.cCode, cSpecDescription: sku.cSpecDescription },
    },
  ];
}

/** The gifts of a group, as the order offers them for the goods `main`. */
function toOrderGroup(group: GiveawayGroup, main: Goods, rate: number): OrderGiveawayGroup {
  // The gifts are new objects for each group, because chooseFirst writes quantities into them.
  const { iGiveawayType, iGiveawayNum, iGiveawayMoney, lsGiveaways = [] } = group;
  const theSame = toGiveaway(main, main.article.id, main.sku.id).map((gift) => ({ ...gift, bOriginal: true }));
  // A listed entry marked bOriginal names no product of its own but stands for the goods bought,
  // in the SKU that was bought. The others come in their first SKU until the user picks another.
  const listed = lsGiveaways.flatMap(({ oProduct, bOriginal }) =>
    bOriginal ? theSame : toGiveaway(main, oProduct?.id),
  );
  // The money limit is converted at the rate, so that it can be divided by gift prices in the
  // order's money: 50 at a rate of 0.5 becomes 25. A missing limit stays missing.
  return {
    iGiveawayType,
    iGiveawayNum,
    iGiveawayMoney: iGiveawayMoney && FloatCalc.mult(iGiveawayMoney, rate),
    lsGiveaways: iGiveawayType === THE_SAME ? theSame : listed,
  };
}

/** What some goods have earned, if anything. By the `key` what is chosen for it is found again. */
function earnedBy(
  goods: Goods[],
  purchase: Purchase,
  inMoney: boolean,
  steps: PromotionStep[],
  key: number,
): PreProGroup[] {
  // The first of the goods speaks for them all: its name and SKU go into the result, and "the
  // same" as a gift means that SKU.
  const [main] = goods;
  const reached = reachedSteps(purchase, goods, inMoney, steps);
  if (!main || reached.length === 0) return [];
  // Pieces and money are both passed on, whichever the steps are measured in; supplyOf picks one
  // of them by bCalcWithNum.
  const iQuantity = amountOf(goods, false);
  return [
    {
      oProduct: { cName: main.article.cName },
      iProductId: main.article.id,
      iSKUId: main.sku.id,
      iQuantity,
      iTotalMoney: amountOf(goods, true),
      iNotUsedPreNum: iQuantity,
      lsGiveawaySteps: reached.reverse().map(
        (step): GiveawayStep => ({
          iOriginalStepId: key * 10 + steps.indexOf(step),
          iQuantity: FloatCalc.mult(step.consumerSpending, inMoney ? purchase.rate : 1),
          bCapping: !!step.isCapping,
          lsGiveawayGroups: (step.lsGiveawayGroups ?? []).map((group) => toOrderGroup(group, main, purchase.rate)),
        }),
      ),
    },
  ];
}

/** What the last of the promotion's sets of products has earned that has been bought. */
function earnedBySets({ id, rules }: Promotion, { goods, rate }: Purchase): PreProGroup[] {
  // Adds up all lines of a product, whatever their SKU, so 2 of one SKU and 3 of another meet a
  // demand for 5.
  const ordered = (productId?: number) =>
    amountOf(
      goods.filter(({ article }) => article.id === productId),
      false,
    );
  const sets = (rules.productgrouppre ?? []).flatMap((one) => one.lsProductPreGroups[0]?.lsGroupSteps ?? []);
  // Each product of a set must reach its own quantity. The last such set in the order of the rules
  // wins, so only that one gives gifts, even if earlier ones are met too.
  const set = sets
    .filter(({ lsPreProes }) =>
      lsPreProes.every(({ oProduct, consumerSpending }) => ordered(oProduct?.id) >= consumerSpending),
    )
    .at(-1);
  const main = goods.find(({ article }) => article.id === set?.lsPreProes[0]?.oProduct?.id);
  if (!set || !main) return [];

  const lsGroupProes = set.lsPreProes.map(({ oProduct, consumerSpending }) => ({
    oProduct: { cName: oProduct!.cName, oUnit: oProduct!.oUnit },
    iOrderQuantity: ordered(oProduct!.id),
    consumerSpending,
    iQuantity: ordered(oProduct!.id),
  }));
  const iQuantity = sum(lsGroupProes.map((one) => one.iOrderQuantity));
  // The place is counted in the flattened list of all sets, not among those reached, so it doesn't
  // shift when the quantities change. The second set of promotion 5 gets 51.
  const iOriginalStepId = id * 10 + sets.indexOf(set);
  const lsGiveawayGroups = (set.lsGiveawayGroups ?? []).map((group) => toOrderGroup(group, main, rate));
  return [
    {
      iQuantity,
      iTotalMoney: 0,
      iNotUsedPreNum: iQuantity,
      lsGroupProes,
      iOriginalStepId,
      lsGiveawaySteps: [{ iOriginalStepId, iQuantity: 1, lsGiveawayGroups }],
    },
  ];
}

type Earned = Pick<OrderDetailGroup, 'cPromotionType' | 'iGiveawayRule' | 'bCalcWithNum' | 'pEndDate'> & {
  lsPreProGroups: PreProGroup[];
};

/** All that a promotion gives for a purchase. */
function earnedIn(promotion: Promotion, purchase: Purchase, isChosen: boolean): Earned[] {
  const { productpre = [], productclasspre = [], pricepre = [], productgrouppre = [] } = promotion.rules;
  // Goods outside the promotion count neither towards its steps nor as the product that "the same"
  // refers to. Sets are the exception: earnedBySets looks at the whole purchase.
  const counted = purchase.goods.filter(({ article }) => promotion.holdsFor(article));
  const ofProducts = productpre
    .filter(({ oProductPreferential }) => oProductPreferential.pType === GIFTS)
    .map(({ oProductPreferential: { iCalculateRule, iGiveawayRule, pEndDate }, lsPreferentialSteps }) => {
      // A rule that is neither pieces nor money counts as money here, but as pieces for classes
      // and whole orders below.
      const inMoney = iCalculateRule !== IN_PIECES;
      // Each product has to reach the steps by itself, with all its SKUs taken together. Its id
      // goes into the key to keep the steps of different products apart: promotion 3 and product
      // 42 give 300042, and the second step then gets 3000421.
      const lsPreProGroups = [...new Set(counted.map(({ article }) => article))].flatMap((article) => {
        const own = counted.filter((one) => one.article === article);
        return earnedBy(own, purchase, inMoney, lsPreferentialSteps, promotion.id * 100_000 + article.id);
      });
      return { cPromotionType: 'SINGLEPRODUCT', bCalcWithNum: !inMoney, iGiveawayRule, pEndDate, lsPreProGroups };
    });
  // Unlike above, all the goods counted reach the steps together, so several products can share
  // one gift.
  const ofClasses = productclasspre
    .filter(({ pType }) => pType === GIFTS)
    .flatMap(({ iCalculateRule, iGiveawayRule, pEndDate, lsClassProGroups }) =>
      lsClassProGroups.map(({ lsProductClassProes, lsProductClassSteps }) => {
        const inMoney = iCalculateRule === IN_MONEY;
        const lsProductClasses = lsProductClassProes.map(({ oProductClass }) => ({ cName: oProductClass.cName }));
        const lsPreProGroups = earnedBy(counted, purchase, inMoney, lsProductClassSteps, promotion.id).map((one) => ({
          ...one,
          lsProductClasses,
        }));
        return { cPromotionType: 'SINGLECLASS', bCalcWithNum: !inMoney, iGiveawayRule, pEndDate, lsPreProGroups };
      }),
    );
  const ofOrders = (isChosen ? pricepre : []).map(
    ({ iCalculateRule, iGiveawayRule, pEndDate, pricePreferentialItem }) => {
      const inMoney = iCalculateRule === IN_MONEY;
      const lsPreProGroups = earnedBy(counted, purchase, inMoney, pricePreferentialItem, promotion.id);
      return { cPromotionType: 'ORDER', bCalcWithNum: !inMoney, iGiveawayRule, pEndDate, lsPreProGroups };
    },
  );
  const ofSets = productgrouppre.map(() => ({
    cPromotionType: 'COMBINATIONPRODUCT',
    bCalcWithNum: true,
    lsPreProGroups: earnedBySets(promotion, purchase),
  }));
  // Rules of which no step has been reached leave an empty list and drop out here, so chooseFirst
  // and hasChoice see only groups that give something.
  return [...ofProducts, ...ofClasses, ...ofOrders, ...ofSets].filter(({ lsPreProGroups }) => lsPreProGroups.length);
}

const stepsOf = ({ lsPreProGroups = [] }: OrderDetailGroup): GiveawayStep[] =>
  lsPreProGroups.flatMap(({ lsGiveawaySteps }) => lsGiveawaySteps);

/** What may be chosen of a group each time its step is reached. */
const allowanceOf = ({ iGiveawayMoney = 0, iGiveawayNum = 0 }: OrderGiveawayGroup, byMoney: boolean) =>
  Number(byMoney ? iGiveawayMoney : iGiveawayNum);

/** What the steps of a purchase draw on: an amount, a quantity, or a number of sets. */
function supplyOf({ bCalcWithNum }: OrderDetailGroup, { lsGroupProes, iQuantity, iTotalMoney }: PreProGroup): number {
  if (!lsGroupProes) return Number(bCalcWithNum ? iQuantity : iTotalMoney);
  // The scarcest product decides: with 7 and 4 ordered where a set needs 2 of each, there are 3
  // and 2, so 2 full sets.
  return Math.min(...lsGroupProes.map((one) => Math.floor(Number(one.iOrderQuantity) / Number(one.consumerSpending))));
}

/** Chooses the first gift of each group, as much of it as there may be, from the highest step down. */
function chooseFirst(promotion: OrderDetailGroup): void {
  const byMoney = isBoundByMoney(promotion);
  for (const purchase of promotion.lsPreProGroups!) {
    let supply = supplyOf(promotion, purchase);
    // Reverses a copy, since the steps stay in the order's own list as they are.
    for (const { iQuantity, bCapping, lsGiveawayGroups } of [...purchase.lsGiveawaySteps].reverse()) {
      // With bCapping a step counts as often as the supply allows, otherwise once. From a supply
      // of 25, a step at 10 counts twice and leaves 5 for the lower steps, or counts once and
      // leaves 15.
      const times = Math.min(Math.floor(supply / Number(iQuantity)), bCapping ? Number.POSITIVE_INFINITY : 1);
      supply -= times * Number(iQuantity);
      for (const group of lsGiveawayGroups) {
        const allowance = allowanceOf(group, byMoney) * times;
        for (const [place, gift] of group.lsGiveaways.entries()) {
          // Within a money limit only whole pieces fit: a step reached twice with 50 each allows
          // 100, which makes 3 gifts at 30.
          const most = byMoney ? Math.floor(allowance / Number(gift.fSalePrice)) : allowance;
          gift.iQuantity = place === 0 ? most : 0;
        }
      }
    }
  }
}

/** Takes over what the user has chosen: how much of each gift, its SKU, and gifts from the catalogue where any will do. */
function chooseAgain(promotion: OrderDetailGroup, before: OrderDetailGroup, main: Goods): void {
  // Steps are matched by id and their groups by place, so a step that is newly reached finds
  // nothing chosen and keeps its gifts at 0.
  const earlierSteps = new Map(stepsOf(before).map((step) => [step.iOriginalStepId, step]));
  for (const { iOriginalStepId, lsGiveawayGroups } of stepsOf(promotion)) {
    for (const [place, group] of lsGiveawayGroups.entries()) {
      const chosen = earlierSteps.get(iOriginalStepId)?.lsGiveawayGroups[place]?.lsGiveaways ?? [];
      // Only ids, quantity and bOriginal are taken from the earlier choice; price and names are
      // read again from the catalogue. A gift no longer found there disappears, and a negative or
      // unreadable quantity becomes 0.
      const read = ({ iProductId, iSkuId, iQuantity, bOriginal }: OrderGiveaway) =>
        toGiveaway(main, Number(iProductId), Number(iSkuId)).map((gift) => ({
          ...gift,
          bOriginal,
          iQuantity: Math.max(0, Number(iQuantity) || 0),
        }));
      // The SKU is left out on purpose of the comparison, so one offered gift can come back in
      // another SKU, or in several.
      const isSame = (gift: OrderGiveaway) => (other: OrderGiveaway) =>
        other.iProductId === gift.iProductId && !!other.bOriginal === !!gift.bOriginal;
      const offered = group.lsGiveaways;
      const added = group.iGiveawayType === ANY ? chosen.filter((gift) => !offered.some(isSame(gift))) : [];
      group.lsGiveaways = [
        ...offered.flatMap((gift) => {
          const again = chosen.filter(isSame(gift)).flatMap(read);
          // An offered gift that wasn't chosen stays in the list, so it can still be picked.
          return again.length > 0 ? again : [gift];
        }),
        ...added.flatMap(read).map((gift) => ({ ...gift, bUserSelected: true })),
      ];
    }
  }
}

const hasChoice = (promotion: OrderDetailGroup): boolean =>
  stepsOf(promotion)
    .flatMap(({ lsGiveawayGroups }) => lsGiveawayGroups)
    .some(({ iGiveawayType, lsGiveaways }) => iGiveawayType === ANY || lsGiveaways.length > 1);

/**
 * The promotions that give something for a purchase, each with its gifts: those that were chosen in one of the groups
 * `before`, else the first. Of those for whole orders only the chosen one counts.
 */
export function giftPromotions(
  purchase: Purchase,
  offer: OrderOffer | undefined,
  before: OrderDetailGroup[],
): OrderDetailGroup[] {
  // A promotion shared by several products is looked at once, not once for each of them.
  const promotions = new Set(purchase.goods.flatMap(({ article }) => promotionsOf(article)));
  return [...promotions].flatMap((promotion) =>
    earnedIn(promotion, purchase, promotion === offer?.promotion).map((earned) => {
      const group: OrderDetailGroup = {
        index: 0,
        id: promotion.id,
        cApportionType: 'GIVEAWAY',
        cApportionName: promotion.name,
        iPreType: GIFTS,
        ...earned,
        iGiveawayRule: earned.iGiveawayRule ?? BY_NUMBER,
      };
      // Has to come before chooseAgain, which can lengthen the lists: one gift split over two SKUs
      // would otherwise look like a choice between two gifts.
      group.bCanChangeGiveaway = hasChoice(group);
      const earlier = before.find(({ id, lsPreProGroups }) => id === promotion.id && lsPreProGroups);
      const main = purchase.goods.find(({ article }) => promotion.holdsFor(article))!;
      if (earlier) chooseAgain(group, earlier, main);
      // If the earlier choice is now too much, as after a quantity was lowered, chooseFirst
      // overwrites all its quantities. The SKUs and added gifts stay in the lists.
      if (!earlier || countGifts(group).isOverLimit) chooseFirst(group);
      return group;
    }),
  );
}

/** What has been chosen of a promotion's gifts: how much of each SKU. */
export function chosenGifts(promotion: OrderDetailGroup): OrderGiveaway[] {
  const chosen = new Map<number, OrderGiveaway>();
  for (const gift of giftsOf(promotion).filter(({ iQuantity }) => Number(iQuantity) > 0)) {
    // The same SKU can be chosen in several steps: 2 in one and 3 in another make 5. The other
    // fields come from the last of them.
    const iQuantity = sum([chosen.get(gift.iSkuId)?.iQuantity, gift.iQuantity]);
    chosen.set(gift.iSkuId, { ...gift, iQuantity });
  }
  return [...chosen.values()];
}
