import { FloatCalc, sum } from '../../records/decimal';
import type { ConditionStep, PromotionStep } from '../../records/promotion';
import type { ArticleSku } from './articles';
import type { Offer } from './offers';
import { type Promotion, promotionsOf } from './promotionSeed';

/** Goods that are ordered, as promotions count them. */
export interface Goods extends Offer {
  sku: ArticleSku;
  quantity: number;
  /** The list price of one piece. */
  price: number;
}

/** All that an order's promotions can count on. */
export interface Purchase {
  goods: Goods[];
  /** What one yuan, in which promotions are written, is worth in the order's money. */
  rate: number;
}

/** The types of promotions that have a reward of their own. */
export const GIFTS = 3;

/** Promotions of products count in pieces if this is their rule, all others in money if that is theirs. */
export const IN_PIECES = 1;
export const IN_MONEY = 2;

/** How much there is of some goods, in pieces or in the order's money. */
export const amountOf = (goods: Goods[], inMoney: boolean): number =>
  sum(goods.map(({ quantity, price }) => (inMoney ? FloatCalc.mult(price, quantity) : quantity)));

/** The steps of a promotion that some goods have reached, the highest first. */
export function reachedSteps<Step extends PromotionStep>(
  { goods: all, rate }: Purchase,
  goods: Goods[],
  inMoney: boolean,
  steps: Step[],
): Step[] {
  const amount = amountOf(goods, inMoney);
  const threshold = (number: number) => (inMoney ? FloatCalc.mult(number, rate) : number);
  const isMet = ({ conditionObjName, conditionNum }: ConditionStep) =>
    amountOf(
      all.filter(({ article }) => article.cName === conditionObjName),
      inMoney,
    ) >= threshold(conditionNum);
  return steps
    .filter(({ consumerSpending }) => amount >= threshold(consumerSpending))
    .filter(({ conditionSteps = [] }) => conditionSteps.every(isMet))
    .sort((one, other) => other.consumerSpending - one.consumerSpending);
}

const percentOf = (amount: number, percent: number) => FloatCalc.divide(FloatCalc.mult(amount, percent), 100);

/** What a step makes of the price of one piece. */
interface Reward {
  percent?: number;
  cut?: number;
  fixed?: number;
}

function rewarded(list: number, { percent, cut = 0, fixed }: Reward, rate: number): number {
  if (percent) return percentOf(list, percent);
  if (fixed) return FloatCalc.mult(fixed, rate);
  return Math.max(0, Number(FloatCalc.sub(list, FloatCalc.mult(cut, rate))));
}

/** What the promotion makes of the price of the goods: its rewards, each for the highest step that is reached. */
function rewardsOf({ holdsFor, rules }: Promotion, { article, sku }: Goods, purchase: Purchase): Reward[] {
  const best = <Step extends PromotionStep>(goods: Goods[], inMoney: boolean, steps: Step[]) =>
    reachedSteps(purchase, goods, inMoney, steps).slice(0, 1);
  const ofProducts = (rules.productpre ?? [])
    .filter(({ oProductPreferential, oSku }) => {
      const isForSku = !oSku || oSku.cSpecDescription === sku.cSpecDescription;
      return isForSku && oProductPreferential.pType !== GIFTS;
    })
    .flatMap(({ oProductPreferential, oSku, lsPreferentialSteps }) => {
      const goods = purchase.goods.filter((one) => one.article === article && (!oSku || one.sku === sku));
      return best(goods, oProductPreferential.iCalculateRule !== IN_PIECES, lsPreferentialSteps);
    })
    .map(({ discountNum, fireNum, fixPrice }) => ({ percent: discountNum, cut: fireNum, fixed: fixPrice }));
  const ofClasses = (rules.productclasspre ?? [])
    .filter(({ pType }) => pType !== GIFTS)
    .flatMap(({ iCalculateRule, lsClassProGroups }) => {
      const goods = purchase.goods.filter((one) => holdsFor(one.article));
      return lsClassProGroups.flatMap((group) => best(goods, iCalculateRule === IN_MONEY, group.lsProductClassSteps));
    })
    .map(({ iDisrate = 0, iFireMoney }) => ({ percent: FloatCalc.mult(iDisrate, 100), cut: iFireMoney }));
  return [...ofProducts, ...ofClasses];
}

/** What one piece costs under the promotion that is best for the customer. */
export const promotedPrice = (goods: Goods, purchase: Purchase): number =>
  Math.min(
    goods.price,
    ...promotionsOf(goods.article)
      .flatMap((promotion) => rewardsOf(promotion, goods, purchase))
      .map((reward) => rewarded(goods.price, reward, purchase.rate)),
  );

/** A promotion for whole orders that a purchase has earned. */
export interface OrderOffer {
  promotion: Promotion;
  /** The goods it holds for. */
  goods: Goods[];
  /** What it takes off what they cost; nothing if it gives gifts. */
  saving(amount: number): number;
}

export function orderOffers(purchase: Purchase): OrderOffer[] {
  const promotions = new Set(purchase.goods.flatMap(({ article }) => promotionsOf(article)));
  return [...promotions].flatMap((promotion) =>
    (promotion.rules.pricepre ?? []).flatMap(({ iCalculateRule, pricePreferentialItem }) => {
      const goods = purchase.goods.filter(({ article }) => promotion.holdsFor(article));
      const inMoney = iCalculateRule === IN_MONEY;
      const [step] = reachedSteps(purchase, goods, inMoney, pricePreferentialItem);
      if (!step) return [];
      const { discountNum, fireNum = 0, consumerSpending, isCapping } = step;
      const perTime = FloatCalc.mult(consumerSpending, inMoney ? purchase.rate : 1);
      const times = isCapping ? Math.floor(amountOf(goods, inMoney) / perTime) : 1;
      const saving = (amount: number) =>
        discountNum
          ? percentOf(amount, FloatCalc.mult(10 - discountNum, 10))
          : Math.min(amount, FloatCalc.mult(fireNum * times, purchase.rate));
      return { promotion, goods, saving };
    }),
  );
}
