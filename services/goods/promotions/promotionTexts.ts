import { qzFormatDate } from '../../../records/date';
import { FloatCalc } from '../../../records/decimal';
import {
  type CombinationPromotion,
  type Giveaway,
  type GiveawayGroup,
  type OrderPromotion,
  type ProductPromotion,
  type ProductPromotions,
  percentOff,
} from '../../../records/promotion';
import { unitPreciseCalc } from '../../../records/unit';
import { texts } from '../../ui/texts';

const t = texts('services', 'promotionTexts');

/** A product given away: its name leads to it. */
export type Gift = NonNullable<Giveaway['oProduct']>;

/** A sentence, in the pieces between which gifts stand. */
export type Sentence = (string | Gift)[];

/** A promotion in words. */
export interface PromotionText {
  badge: string;
  name: string;
  /** The only SKU, or the classes, that it holds for. */
  scope?: string;
  steps: Sentence[];
  period: string;
}

/** Products that are cheaper together or bring gifts. */
export interface Combination {
  pName: string;
  /** The promotion's. */
  id: number;
  products: CombinationPromotion['lsProductPreGroups'][0]['lsGroupSteps'][0]['lsPreProes'];
  gifts: GiveawayGroup[];
}

type Rules = ProductPromotion['oProductPreferential'];

type Step = Pick<
  OrderPromotion['pricePreferentialItem'][0],
  'consumerSpending' | 'conditionSteps' | 'lsGiveawayGroups' | 'isCapping'
> & {
  /** How the conditions of a gift count, where that differs from the threshold. */
  isMoney?: boolean;
};

const join = <Part>(parts: Part[][], between: Part): Part[] =>
  parts.flatMap((part, index) => (index === 0 ? part : [between, ...part]));

const date = (text?: string) => qzFormatDate(text?.slice(0, 19), 'yyyy-MM-dd HH:mm:ss') ?? '';

const period = ({ pStartDate, pEndDate }: Rules) =>
  pStartDate || pEndDate ? `${date(pStartDate)} — ${date(pEndDate)}` : '';

/** "(且满足商品[A]满2件;商品分类[B]满100元)" */
function conditions({ conditionSteps = [] }: Step, inMoney: boolean): string {
  const kinds: Record<number, string> = { 1: t('商品'), 2: t('商品分类'), 3: t('商品分组') };
  const parts = conditionSteps
    .filter(({ conditionType }) => kinds[conditionType])
    .map(({ conditionType, conditionObjName = '', conditionNum }) => {
      const amount = inMoney ? t('{0}元', conditionNum) : t('{0}件', conditionNum);
      return `${kinds[conditionType]}[${conditionObjName}]${t('满{0}', amount)}`;
    });
  return parts.length > 0 ? t('(且满足{0})', parts.join(';')) : '';
}

/** What a promotion holds for. */
type Kind = 'product' | 'order' | 'class';

function giftGroup(group: GiveawayGroup, counted: boolean, unit: string, kind: Kind): Sentence {
  const { iGiveawayType, iGiveawayNum, iGiveawayMoney = '', lsGiveaways = [] } = group;
  const money = kind === 'class' ? t('{0}元赠品', iGiveawayMoney) : t('{0}元', iGiveawayMoney);
  const amount = (unitName: string) => (counted ? `${iGiveawayNum ?? ''}${unitName}` : money);
  if (iGiveawayType === 2) return [t('原品'), amount(unit)];
  if (iGiveawayType === 3) {
    return [t('全场任选'), !counted && kind === 'class' ? money : t('{0}商品', amount(t('件')))];
  }
  const gifts = lsGiveaways.flatMap(({ oProduct, bOriginal }): Sentence[] => {
    if (bOriginal) return [[t('原品'), amount(unit)]];
    return oProduct ? [[oProduct, amount(oProduct.oUnit?.cName ?? unit)]] : [];
  });
  return join(gifts, t('或'));
}

/** What a step is worth: one of these by the type of its promotion, if it isn't gifts. */
interface Reward {
  /** Of the price, in tenths. */
  discount?: number;
  cut: string;
  fixedPrice?: string;
}

interface Wording<OwnStep> {
  kind: Kind;
  /** By type: discount, cut, gifts, fixed price. The last one stands for all further types. */
  badges: string[];
  scope?: string;
  steps: OwnStep[];
  inMoney: boolean;
  reward: (step: OwnStep) => Reward;
  unit: string;
}

function describe<OwnStep extends Step>(rules: Rules, wording: Wording<OwnStep>): PromotionText {
  const { kind, badges, scope, steps, inMoney, reward, unit } = wording;
  const type = badges[rules.pType - 1] ? rules.pType : badges.length;
  const gifts = ({ lsGiveawayGroups = [] }: Step): Sentence => {
    const counted = rules.iGiveawayRule === 2;
    const groups = lsGiveawayGroups.map((group) => ['(', ...giftGroup(group, counted, unit, kind), t('）')]);
    return [t('送'), ...join<Sentence[0]>(groups, t('和'))];
  };
  const sentence = (step: OwnStep): Sentence => {
    const { consumerSpending, isCapping, isMoney = inMoney } = step;
    const { discount = 0, cut, fixedPrice = '' } = reward(step);
    const worth = [t('打{0}折；', unitPreciseCalc(discount, 2, 0), percentOff(discount)), cut, undefined, fixedPrice][
      type - 1
    ];
    const isGift = worth === undefined;
    const money = isGift && kind === 'order' ? t('满￥{0}', consumerSpending) : t('满{0}元', consumerSpending);
    const threshold = inMoney ? money : t('满{0}{1}', consumerSpending, unit);
    // What a single piece costs can't repeat.
    const repeats = isCapping && (isGift || kind === 'order');
    return [
      threshold,
      conditions(step, isGift ? isMoney : inMoney),
      ...(isGift ? gifts(step) : [worth]),
      repeats ? t('上不封顶;') : '',
    ];
  };
  return { badge: badges[type - 1]!, name: rules.pName, scope, steps: steps.map(sentence), period: period(rules) };
}

/**
 * Every promotion of a product in words, but for the combinations. `unit` is what its quantities count in. Any list may be
 * missing: the product must show all the same.
 */
export function promotionTexts(promotions: ProductPromotions, unit = t('件')): PromotionText[] {
  const { productpre = [], pricepre = [], productclasspre = [] } = promotions;
  const isKnown = ({ oProductPreferential }: ProductPromotion) => oProductPreferential;
  return [
    ...productpre.filter(isKnown).map(({ oProductPreferential: rules, oSku, lsPreferentialSteps = [] }) =>
      describe(rules, {
        kind: 'product',
        badges: [t('商品折'), t('商品减'), t('商品赠'), t('一口价')],
        scope: oSku?.cSpecDescription,
        steps: lsPreferentialSteps,
        inMoney: rules.iCalculateRule !== 1,
        reward: ({ discountNum = 0, fireNum = '', fixPrice = '' }) => ({
          discount: FloatCalc.divide(discountNum, 10),
          cut: t('单价减￥{0};', fireNum),
          fixedPrice: t('一口价单价￥{0}', fixPrice),
        }),
        unit,
      }),
    ),
    ...pricepre.map((rules) =>
      describe(rules, {
        kind: 'order',
        badges: [t('整单折'), t('整单减'), t('整单赠')],
        steps: rules.pricePreferentialItem ?? [],
        inMoney: rules.iCalculateRule === 2,
        reward: ({ discountNum, fireNum = '' }) => ({ discount: discountNum, cut: t('减￥{0};', fireNum) }),
        unit,
      }),
    ),
    ...productclasspre.flatMap((rules) =>
      (rules.lsClassProGroups ?? []).map(({ lsProductClassProes = [], lsProductClassSteps = [] }) =>
        describe(rules, {
          kind: 'class',
          badges: [t('分类折'), t('分类减'), t('分类赠')],
          scope: lsProductClassProes
            .map(({ oProductClass }) => oProductClass?.cName)
            .filter(Boolean)
            .join('、'),
          steps: lsProductClassSteps,
          inMoney: rules.iCalculateRule === 2,
          reward: ({ iDisrate = 0, iFireMoney = '' }) => ({
            discount: FloatCalc.mult(iDisrate, 10),
            cut: t('单价减￥{0}；', iFireMoney),
          }),
          unit,
        }),
      ),
    ),
  ];
}

const toGroups = (gifts: Giveaway[] = []): GiveawayGroup[] =>
  gifts.length > 0 ? [{ iGiveawayType: 1, lsGiveaways: gifts }] : [];

/** What can be bought together. Of each promotion the first group counts. */
export const combinationsOf = ({ productgrouppre = [] }: ProductPromotions): Combination[] =>
  productgrouppre.flatMap(({ id, pName, lsProductPreGroups = [] }) =>
    (lsProductPreGroups[0]?.lsGroupSteps ?? []).map(({ lsPreProes = [], lsGiveawayGroups, lsPreGiveaways }) => ({
      pName,
      id,
      products: lsPreProes,
      gifts: lsGiveawayGroups?.length ? lsGiveawayGroups : toGroups(lsPreGiveaways),
    })),
  );
