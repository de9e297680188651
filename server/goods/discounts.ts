import { FloatCalc } from '../../records/decimal';
import type { ConditionStep } from '../../records/promotion';
import type { Article, ArticleSku } from './articles';
import { type Promotion, promotionsOf } from './promotionSeed';

/** Goods of an order, as promotions count them. */
export interface Goods {
  article: Article;
  sku: ArticleSku;
  quantity: number;
  /** The list price of one piece. */
  price: number;
}

const GIFTS = 3;
const IN_PIECES = 1;
const IN_MONEY = 2;

export const sumOf = <Item>(items: Item[], amount: (item: Item) => number): number =>
  items.reduce((total, item) => FloatCalc.add(total, amount(item)), 0);

const worthOf = ({ quantity, price }: Goods): number => FloatCalc.mult(price, quantity);

/** How much of the goods there is, in pieces or in the money in which promotions are written. */
export const amountOf = (goods: Goods[], inMoney: boolean, rate: number): number =>
  inMoney ? FloatCalc.divide(sumOf(goods, worthOf), rate) : sumOf(goods, ({ quantity }) => quantity);

interface Step {
  consumerSpending: number;
  conditionSteps?: ConditionStep[];
}

const meets = (goods: Goods[], { conditionObjName, conditionNum }: ConditionStep, inMoney: boolean, rate: number) =>
  amountOf(
    goods.filter(({ article }) => article.cName === conditionObjName),
    inMoney,
    rate,
  ) >= conditionNum;

/** The steps that the goods have reached, the highest first. `all` are the order's, for further conditions. */
export const reachedSteps = <OwnStep extends Step>(
  steps: OwnStep[],
  goods: Goods[],
  all: Goods[],
  inMoney: boolean,
  rate: number,
): OwnStep[] =>
  steps
    .filter(({ consumerSpending }) => amountOf(goods, inMoney, rate) >= consumerSpending)
    .filter(({ conditionSteps = [] }) => conditionSteps.every((condition) => meets(all, condition, inMoney, rate)))
    .sort((one, other) => other.consumerSpending - one.consumerSpending);

/** A promotion that changes what one piece costs. */
interface PriceRule {
  inMoney: boolean;
  /** The goods that are counted together. */
  counts(goods: Goods): boolean;
  steps: (Step & { price(list: number): number })[];
}

const percentOf = (list: number, percent: number) => FloatCalc.divide(FloatCalc.mult(list, percent), 100);

function priceRules({ holdsFor, rules }: Promotion, { article, sku }: Goods, rate: number): PriceRule[] {
  const cutBy = (list: number, cut: number) => Math.max(0, Number(FloatCalc.sub(list, FloatCalc.mult(cut, rate))));
  const ofProduct = (rules.productpre ?? [])
    .filter(({ oProductPreferential }) => oProductPreferential.pType !== GIFTS)
    .filter(({ oSku }) => !oSku || oSku.cSpecDescription === sku.cSpecDescription)
    .map(({ oProductPreferential, oSku, lsPreferentialSteps }) => ({
      inMoney: oProductPreferential.iCalculateRule !== IN_PIECES,
      counts: (other: Goods) => other.article === article && (!oSku || other.sku === sku),
      steps: lsPreferentialSteps.map((step) => ({
        ...step,
        price(list: number) {
          if (step.discountNum) return percentOf(list, step.discountNum);
          return step.fixPrice ? FloatCalc.mult(step.fixPrice, rate) : cutBy(list, step.fireNum ?? 0);
        },
      })),
    }));
  const ofClass = (rules.productclasspre ?? [])
    .filter(({ pType }) => pType !== GIFTS)
    .flatMap(({ iCalculateRule, lsClassProGroups }) =>
      lsClassProGroups.map(({ lsProductClassSteps }) => ({
        inMoney: iCalculateRule === IN_MONEY,
        counts: (other: Goods) => holdsFor(other.article),
        steps: lsProductClassSteps.map((step) => ({
          ...step,
          price: (list: number) =>
            step.iDisrate ? FloatCalc.mult(list, step.iDisrate) : cutBy(list, step.iFireMoney ?? 0),
        })),
      })),
    );
  return [...ofProduct, ...ofClass];
}

/** What one piece costs under the promotion that is best for the customer. `rate`: what one yuan is worth in the order's money. */
export function promotedPrice(goods: Goods, all: Goods[], rate: number): number {
  const prices = promotionsOf(goods.article)
    .flatMap((promotion) => priceRules(promotion, goods, rate))
    .flatMap(({ inMoney, counts, steps }) => reachedSteps(steps, all.filter(counts), all, inMoney, rate).slice(0, 1))
    .map(({ price }) => price(goods.price));
  return Math.min(goods.price, ...prices);
}

/** A promotion for whole orders that some goods have earned. */
export interface OrderOffer {
  promotion: Promotion;
  goods: Goods[];
  /** What it takes off, in the order's money; 0 if it gives gifts. */
  saving(amount: number): number;
}

/** The promotions for whole orders that hold for the goods. */
export function orderOffers(all: Goods[], rate: number): OrderOffer[] {
  const promotions = new Set(all.flatMap(({ article }) => promotionsOf(article)));
  return [...promotions].flatMap((promotion) =>
    (promotion.rules.pricepre ?? []).flatMap(({ iCalculateRule, pricePreferentialItem }) => {
      const goods = all.filter(({ article }) => promotion.holdsFor(article));
      const inMoney = iCalculateRule === IN_MONEY;
      const [step] = reachedSteps(pricePreferentialItem, goods, all, inMoney, rate);
      if (!step) return [];
      const times = step.isCapping ? Math.floor(amountOf(goods, inMoney, rate) / step.consumerSpending) : 1;
      const saving = (amount: number) =>
        step.discountNum
          ? percentOf(amount, FloatCalc.mult(10 - step.discountNum, 10))
          : Math.min(amount, FloatCalc.mult((step.fireNum ?? 0) * times, rate));
      return { promotion, goods, saving };
    }),
  );
}
