/*
 * Works out which gift promotions a purchase has earned and how many of each gift the order takes.
 * giftGroups goes through the promotions of the bought goods, and earned or earnedBySets turns
 * their rules into purchases with the steps reached. Its inner add wraps these in a group, lets
 * chooseAgain carry over an earlier choice, and falls back on chooseFirst if there is none or
 * isWithinLimits rejects it. Both choosers write into the freshly built group, so their order
 * matters. chosenGifts then sums the quantities by SKU.
 */
import { FloatCalc } from '../../records/decimal';
import type {
  GiveawayStep,
  OrderDetailGroup,
  OrderGiveaway,
  OrderGiveawayGroup,
  PreProGroup,
} from '../../records/order';
import type { GiveawayGroup } from '../../records/promotion';
import { amountOf, type Goods, type OrderOffer, reachedSteps, sumOf } from '../goods/discounts';
import { type Offer, offerTo, priceIn } from '../goods/offers';
import { type Promotion, promotionsOf } from '../goods/promotionSeed';
import type { Customer } from '../people/company';

/**
 * GIFTS is compared with pType, BY_MONEY with iGiveawayRule, THE_SAME and ANY with iGiveawayType,
 * IN_PIECES and IN_MONEY with iCalculateRule. Equal numbers therefore mean different things.
 */
const GIFTS = 3;
const BY_MONEY = 1;
const THE_SAME = 2;
const ANY = 3;
const IN_PIECES = 1;
const IN_MONEY = 2;

/** What has been bought, by whom. */
export interface Purchase {
  customer: Customer;
  goods: Goods[];
  /** What one yuan is worth in the order's money. */
  rate: number;
}

/**
 * Taken from the signature of reachedSteps, so a change there shows up here when compiling.
 */
type Steps = Parameters<typeof reachedSteps<{ consumerSpending: number; lsGiveawayGroups?: GiveawayGroup[] }>>[0];

/**
 * Starts with quantity 0, which the choosers replace. An unknown or absent SKU id falls back to
 * the article's first SKU, so an article needs at least one.
 */
export function toGiveaway({ article, shop }: Offer, skuId?: number): OrderGiveaway {
  const { id, bizProductId, cName, cCode, imgUrl, oUnit, hasSpecs, lsProductSkus } = article;
  const sku = lsProductSkus.find((one) => one.id === skuId) ?? lsProductSkus[0]!;
  return {
    iProductId: id,
    iSkuId: sku.id,
    bizProductId,
    iQuantity: 0,
    fSalePrice: priceIn(shop, sku.fSalePrice),
    hasSpecs,
    oProduct: { id, cName, cCode, imgUrl, oUnit },
    oSku: { id: sku.id, cCode: sku.cCode, cSpecDescription: sku.cSpecDescription },
  };
}

/** The gifts of a group, as the order offers them for the goods `main`. */
function toOrderGroup(group: GiveawayGroup, main: Goods, { customer, rate }: Purchase): OrderGiveawayGroup {
  const { iGiveawayType, iGiveawayNum, iGiveawayMoney, lsGiveaways = [] } = group;
  // The bought product itself, down to its SKU. bOriginal lets isSame tell it from the same
  // product offered as an ordinary gift.
  const theSame = { ...toGiveaway(offerTo(customer, main.article.bizProductId), main.sku.id), bOriginal: true };
  return {
    iGiveawayType,
    iGiveawayNum,
    iGiveawayMoney: iGiveawayMoney && FloatCalc.mult(iGiveawayMoney, rate),
    lsGiveaways:
      iGiveawayType === THE_SAME
        ? [theSame]
        : lsGiveaways.map(({ oProduct, bOriginal }) =>
            bOriginal ? theSame : toGiveaway(offerTo(customer, oProduct?.bizProductId)),
          ),
  };
}

/** The purchase that has earned gifts; none if it hasn't. */
function earned(purchase: Purchase, goods: Goods[], steps: Steps, inMoney: boolean, key: number): PreProGroup[] {
  const { goods: all, rate } = purchase;
  // The first of the goods stands for them all: it names the purchase and is the gift where a
  // group gives the same product.
  const [main] = goods;
  if (!main) return [];
  // The step id is the key times 10 plus the place in steps: key 7 and the second step give 71.
  // chooseAgain finds the earlier choice by it, so it must come out the same each time, and a
  // place above 9 would run into the ids of the next key.
  const lsGiveawaySteps = reachedSteps(steps, goods, all, inMoney, rate).map((step): GiveawayStep => {
    // A money threshold is converted below: 100 yuan at a rate of 0.5 become 50, while a number of
    // pieces stays as it is. The cast is needed because Steps doesn't mention isCapping.
    const { consumerSpending, isCapping, lsGiveawayGroups = [] } = step as typeof step & { isCapping?: boolean };
    return {
      iOriginalStepId: key * 10 + steps.indexOf(step),
      iQuantity: inMoney ? FloatCalc.mult(consumerSpending, rate) : consumerSpending,
      bCapping: !!isCapping,
      lsGiveawayGroups: lsGiveawayGroups.map((group) => toOrderGroup(group, main, purchase)),
    };
  });
  if (lsGiveawaySteps.length === 0) return [];
  const iQuantity = amountOf(goods, false, 1);
  return [
    {
      oProduct: { cName: main.article.cName },
      iProductId: main.article.id,
      iSKUId: main.sku.id,
      iQuantity,
      iTotalMoney: amountOf(goods, true, 1),
      iNotUsedPreNum: iQuantity,
      lsGiveawaySteps: lsGiveawaySteps.reverse(),
    },
  ];
}

/**
 * Compares article objects by identity, so several SKUs of one article yield it once.
 */
const articlesOf = (goods: Goods[]) => [...new Set(goods.map(({ article }) => article))];

/** The best set of products that has been bought together. */
function earnedBySets(purchase: Purchase, { id, rules }: Promotion): PreProGroup[] {
  const sets = (rules.productgrouppre ?? []).flatMap(
    ({ lsProductPreGroups }) => lsProductPreGroups[0]?.lsGroupSteps ?? [],
  );
  const ordered = (productId?: number) =>
    amountOf(
      purchase.goods.filter(({ article }) => article.id === productId),
      false,
      1,
    );
  // The last set whose products all reach their number wins. That is the best one as long as the
  // rules list the sets in rising order.
  const set = sets
    .filter(({ lsPreProes }) =>
      lsPreProes.every(({ oProduct, consumerSpending }) => ordered(oProduct?.id) >= consumerSpending),
    )
    .at(-1);
  // Without a set the id sought is undefined, nothing is found, and the next line reports no
  // purchase.
  const main = purchase.goods.find(({ article }) => article.id === set?.lsPreProes[0]?.oProduct?.id);
  if (!set || !main) return [];
  const lsGroupProes = set.lsPreProes.map(({ oProduct, consumerSpending }) => ({
    oProduct: { cName: oProduct!.cName, oUnit: oProduct!.oUnit },
    iOrderQuantity: ordered(oProduct!.id),
    consumerSpending,
    iQuantity: ordered(oProduct!.id),
  }));
  const iQuantity = sumOf(lsGroupProes, (one) => one.iOrderQuantity);
  // Promotion 7 and its second set give 701. The place counts across the flattened list, so
  // reordering the sets would detach earlier choices.
  const iOriginalStepId = id * 100 + sets.indexOf(set);
  return [
    {
      iQuantity,
      iTotalMoney: 0,
      iNotUsedPreNum: iQuantity,
      lsGroupProes,
      iOriginalStepId,
      lsGiveawaySteps: [
        {
          iOriginalStepId,
          iQuantity: 1,
          lsGiveawayGroups: (set.lsGiveawayGroups ?? []).map((group) => toOrderGroup(group, main, purchase)),
        },
      ],
    },
  ];
}

const isByMoney = ({ iGiveawayRule }: OrderDetailGroup) => iGiveawayRule === BY_MONEY;

const groupAmount = ({ lsGiveaways }: OrderGiveawayGroup, inMoney: boolean): number =>
  sumOf(lsGiveaways, ({ iQuantity = 0, fSalePrice = 0 }) => FloatCalc.mult(iQuantity, inMoney ? fSalePrice : 1));

/**
 * What a group grants each time its step is reached; a missing value grants 0.
 */
const allowance = (group: OrderGiveawayGroup, inMoney: boolean): number =>
  Number((inMoney ? group.iGiveawayMoney : group.iGiveawayNum) ?? 0);

/** How often the purchase could reach a step of 1. */
function measureOf({ bCalcWithNum }: OrderDetailGroup, { lsGroupProes, iQuantity, iTotalMoney }: PreProGroup): number {
  if (!lsGroupProes) return Number(bCalcWithNum ? iQuantity : iTotalMoney);
  // Counts whole sets: 7 ordered at 2 a set and 5 at 1 a set make min(3, 5) = 3. This matches the
  // quantity of 1 that earnedBySets gives its step.
  return Math.min(...lsGroupProes.map((one) => Math.floor(Number(one.iOrderQuantity) / Number(one.consumerSpending))));
}

/** Chooses the first gift of each group, as many as there may be. */
function chooseFirst(promotion: OrderDetailGroup): void {
  const byMoney = isByMoney(promotion);
  for (const purchase of promotion.lsPreProGroups!) {
    // What one step uses up is gone for the next. Of 250, a step of 100 with bCapping counts twice
    // and leaves 50; without bCapping it counts once and leaves 150.
    let free = measureOf(promotion, purchase);
    // Reverses a copy, which undoes the reversal made in earned for this walk and leaves the
    // group's own order alone.
    for (const { iQuantity, bCapping, lsGiveawayGroups } of [...purchase.lsGiveawaySteps].reverse()) {
      const threshold = Number(iQuantity);
      const times = Math.min(Math.floor(free / threshold), bCapping ? Infinity : 1);
      free -= times * threshold;
      for (const group of lsGiveawayGroups) {
        const limit = FloatCalc.mult(allowance(group, byMoney), times);
        for (const [place, gift] of group.lsGiveaways.entries()) {
          // With money, a limit of 50 pays for 3 gifts at 15; otherwise the limit is already a
          // number of gifts.
          const most = byMoney ? Math.floor(FloatCalc.divide(limit, gift.fSalePrice ?? 0)) : limit;
          // The other gifts are set to 0 explicitly, because chooseAgain may have left quantities
          // on them.
          gift.iQuantity = place === 0 ? most : 0;
        }
      }
    }
  }
}

/** Whether the chosen gifts take no more than has been bought. The groups of a step are earned together. */
export function isWithinLimits(promotion: OrderDetailGroup): boolean {
  const byMoney = isByMoney(promotion);
  return promotion.lsPreProGroups!.every((purchase) => {
    const taken = sumOf(purchase.lsGiveawaySteps, ({ iQuantity, bCapping, lsGiveawayGroups }) => {
      // How often each group needs the step to have been reached: 3 gifts at an allowance of 2
      // need it twice. An amount of 0 is passed on before the division, as the allowance may be 0
      // too.
      const times = lsGiveawayGroups.map((group) => {
        const amount = groupAmount(group, byMoney);
        return amount && Math.ceil(FloatCalc.divide(amount, allowance(group, byMoney)));
      });
      // The groups share the step, so the highest count decides and not their sum. A step of 10
      // needed twice takes 20; without bCapping it can't be had twice, and Infinity makes the
      // comparison fail.
      const most = Math.max(0, ...times);
      return most > 1 && !bCapping ? Infinity : FloatCalc.mult(most, iQuantity);
    });
    return taken <= measureOf(promotion, purchase);
  });
}

/** Takes over the gifts that were chosen in an earlier state of the promotion. */
function chooseAgain(promotion: OrderDetailGroup, before: OrderDetailGroup, { customer }: Purchase): void {
  const stepsOf = ({ lsPreProGroups = [] }: OrderDetailGroup) =>
    lsPreProGroups.flatMap(({ lsGiveawaySteps }) => lsGiveawaySteps);
  for (const { iOriginalStepId, lsGiveawayGroups } of stepsOf(promotion)) {
    const earlier = stepsOf(before).find((step) => step.iOriginalStepId === iOriginalStepId);
    for (const [place, group] of lsGiveawayGroups.entries()) {
      // Groups have no id of their own, so within a step they are matched by place.
      const chosen = earlier?.lsGiveawayGroups[place]?.lsGiveaways ?? [];
      // Rebuilds the gift from the present offer, so that price and names don't come from the
      // earlier state. The SKU and quantity are kept, with negative or unreadable quantities
      // becoming 0.
      const taken = (gift: OrderGiveaway): OrderGiveaway => ({
        ...toGiveaway(offerTo(customer, gift.bizProductId), Number(gift.iSkuId)),
        iQuantity: Math.max(0, Number(gift.iQuantity) || 0),
      });
      const isSame = (gift: OrderGiveaway) => (one: OrderGiveaway) =>
        one.iProductId === gift.iProductId && !!one.bOriginal === !!gift.bOriginal;
      const offered = group.lsGiveaways.map((gift) => {
        const earlierGift = chosen.find(isSame(gift));
        // The product id comes from the gift now on offer, not from the earlier one. bOriginal
        // survives because toGiveaway doesn't set it.
        return earlierGift ? { ...gift, ...taken({ ...earlierGift, bizProductId: gift.bizProductId }) } : gift;
      });
      // Gifts outside the offered list are kept for groups of type ANY and dropped for others.
      const added = chosen.filter((gift) => gift.bizProductId && !group.lsGiveaways.some(isSame(gift)));
      group.lsGiveaways = [
        ...offered,
        ...(group.iGiveawayType === ANY ? added.map((gift) => ({ ...taken(gift), bUserSelected: true })) : []),
      ];
    }
  }
}

const hasChoice = ({ lsPreProGroups = [] }: OrderDetailGroup): boolean =>
  lsPreProGroups
    .flatMap(({ lsGiveawaySteps }) => lsGiveawaySteps)
    .flatMap(({ lsGiveawayGroups }) => lsGiveawayGroups)
    .some(({ iGiveawayType, lsGiveaways }) => iGiveawayType === ANY || lsGiveaways.length > 1);

/** The gift promotions that the purchase has earned, each with its gifts: those chosen before, else the first. */
export function giftGroups(
  purchase: Purchase,
  offer: OrderOffer | undefined,
  before: OrderDetailGroup[],
): OrderDetailGroup[] {
  const { goods } = purchase;
  const found: OrderDetailGroup[] = [];

  function add(
    promotion: Promotion,
    rules: { iGiveawayRule?: number; pEndDate?: string },
    inMoney: boolean,
    cPromotionType: string,
    lsPreProGroups: PreProGroup[],
  ): void {
    if (lsPreProGroups.length === 0) return;
    const group: OrderDetailGroup = {
      index: 0,
      id: promotion.id,
      cApportionType: 'GIVEAWAY',
      cApportionName: promotion.name,
      iPreType: GIFTS,
      cPromotionType,
      iGiveawayRule: rules.iGiveawayRule ?? 2,
      bCalcWithNum: !inMoney,
      pEndDate: rules.pEndDate,
      lsPreProGroups,
    };
    // Judged before chooseAgain can lengthen the lists, so it reflects what the promotion offers.
    group.bCanChangeGiveaway = hasChoice(group);
    const earlier = before.find(({ id, lsPreProGroups }) => id === promotion.id && lsPreProGroups);
    if (earlier) chooseAgain(group, earlier, purchase);
    // A choice that has become too large, for example after goods were removed, is replaced as a
    // whole and not trimmed.
    if (!earlier || !isWithinLimits(group)) chooseFirst(group);
    found.push(group);
  }

  // The Set makes a promotion shared by several articles run once.
  for (const promotion of new Set(goods.flatMap(({ article }) => promotionsOf(article)))) {
    const { productpre = [], productclasspre = [], pricepre = [], productgrouppre = [] } = promotion.rules;
    const counted = goods.filter(({ article }) => promotion.holdsFor(article));
    for (const { oProductPreferential: rules, lsPreferentialSteps } of productpre) {
      if (rules.pType !== GIFTS) continue;
      // Here everything but IN_PIECES counts as money, while the rules below count in pieces
      // unless IN_MONEY is given.
      const inMoney = rules.iCalculateRule !== IN_PIECES;
      const purchases = articlesOf(counted).flatMap((article) => {
        const own = counted.filter((one) => one.article === article);
        // Each article earns by itself, so its id goes into the key: promotion 3 and article 12
        // give 300012, and the second step 3000121. Article ids must stay below 100,000 to keep
        // keys apart.
        return earned(purchase, own, lsPreferentialSteps, inMoney, promotion.id * 100_000 + article.id);
      });
      add(promotion, rules, inMoney, 'SINGLEPRODUCT', purchases);
    }
    for (const rules of productclasspre) {
      if (rules.pType !== GIFTS) continue;
      const inMoney = rules.iCalculateRule === IN_MONEY;
      for (const { lsProductClassProes, lsProductClassSteps } of rules.lsClassProGroups) {
        const lsProductClasses = lsProductClassProes.map(({ oProductClass }) => ({ cName: oProductClass.cName }));
        const purchases = earned(purchase, counted, lsProductClassSteps, inMoney, promotion.id);
        add(
          promotion,
          rules,
          inMoney,
          'SINGLECLASS',
          purchases.map((one) => ({ ...one, lsProductClasses })),
        );
      }
    }
    for (const rules of pricepre) {
      // Order-wide gifts need the promotion that the order's offer refers to, compared by
      // identity.
      if (offer?.promotion !== promotion) continue;
      const inMoney = rules.iCalculateRule === IN_MONEY;
      add(
        promotion,
        rules,
        inMoney,
        'ORDER',
        earned(purchase, counted, rules.pricePreferentialItem, inMoney, promotion.id),
      );
    }
    // The empty rules make iGiveawayRule 2, so gifts for sets are limited by number and not by
    // money.
    if (productgrouppre.length > 0) add(promotion, {}, false, 'COMBINATIONPRODUCT', earnedBySets(purchase, promotion));
  }
  return found;
}

/** What has been chosen of a promotion's gifts, each SKU once. */
export function chosenGifts({ lsPreProGroups = [] }: OrderDetailGroup): OrderGiveaway[] {
  const chosen = new Map<number, OrderGiveaway>();
  for (const { lsGiveawaySteps } of lsPreProGroups) {
    for (const gift of lsGiveawaySteps.flatMap((step) => step.lsGiveawayGroups.flatMap((one) => one.lsGiveaways))) {
      const same = chosen.get(gift.iSkuId);
      if (Number(gift.iQuantity) > 0) {
        // Stores a copy, so the promotion keeps its own quantities. The same SKU chosen as 1 and 2
        // in two steps comes out once with 3.
        chosen.set(gift.iSkuId, { ...gift, iQuantity: FloatCalc.add(same?.iQuantity ?? 0, gift.iQuantity!) });
      }
    }
  }
  return [...chosen.values()];
}
