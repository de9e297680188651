/*
 * Holds the promotions and presales of the supplier as fixed data, built once on loading. Three
 * builders, one for each form of rule, make a Promotion whose test for articles and whose
 * described rules come from the same arguments; the combination offer is written out by hand. The
 * same holdsFor serves both ways: promotionsOf and presalesOf ask it for one article's offers, and
 * other code can use it to find an offer's goods.
 */
import type { PresaleTerms } from '../../records/order';
import type {
  ClassPromotion,
  Giveaway,
  GiveawayGroup,
  OrderPromotion,
  ProductPromotion,
  ProductPromotions,
} from '../../records/promotion';
import { daysAgo } from '../dates';
import { type Article, classes } from './articles';
import { sample } from './catalogueSeed';

/** What a supplier does for the sale of some of his products. */
export interface Promotion {
  id: number;
  name: string;
  /** 1 discount, 2 cut, 3 gift, 4 fixed price. */
  type: number;
  /**
   * Callers may take this function out of its object, so it must not rely on "this"; the ones made
   * here keep what they need in a closure.
   */
  holdsFor(article: Article): boolean;
  /** How it is described to those who ask about one product. */
  rules: ProductPromotions;
}

/** Goods that can be ordered before they are there. */
export interface Presale {
  id: number;
  /**
   * The shop that holds the presale. holdsFor looks at the article alone, so this has to be
   * compared separately, as presalesOf does.
   */
  bizId: number;
  name: string;
  preDeliveryDate: string;
  /** Until when it can be ordered. */
  endDate: string;
  /** What they cost of their usual price. */
  percent: number;
  /** What must be paid early. */
  deposit?: PresaleTerms;
  /**
   * Several presales may hold for the same article.
   */
  holdsFor(article: Article): boolean;
}

/**
 * A negative number of days lies ahead: these promotions began 12 days before the server's start
 * and end 45 days after it. The builders spread the same two dates into their rules.
 */
const dates = { pStartDate: daysAgo(12, '00:00:00'), pEndDate: daysAgo(-45, '23:59:59') };
/**
 * These two say what a step's consumerSpending counts: 24 with inPieces is 24 pieces, 200 with
 * inMoney is an amount of 200.
 */
const inPieces = 1;
const inMoney = 2;

/**
 * Compares ids and not objects, so a copy of an article matches too.
 */
const isOne =
  (...some: Article[]) =>
  ({ id }: Article) =>
    some.some((one) => one.id === id);

/**
 * The path must be a key of classes, or loading fails on the next line. The sample article
 * manyPromotions matches whatever its own class is, which brings it into 606 to 611.
 */
const isOfClass = (path: string) => {
  const { id } = classes.get(path)!;
  return (article: Article) => article.classIds.includes(id) || article.id === sample.manyPromotions.id;
};

/**
 * Takes just the fields that show a product, not the whole article with its prices and SKUs.
 */
const gift = ({ id, bizProductId, cName, imgUrl, oUnit }: Article): Giveaway => ({
  oProduct: { id, bizProductId, cName, imgUrl, oUnit },
});

/**
 * The number counts for the group and not for each gift: oneOf(1, plain, fixedPrice, oneSpec)
 * lists three products with a single iGiveawayNum of 1.
 */
const oneOf = (iGiveawayNum: number, ...gifts: Article[]): GiveawayGroup => ({
  iGiveawayType: 1,
  iGiveawayNum,
  lsGiveaways: gifts.map(gift),
});
/**
 * No products are listed, because the gift is the very product that was bought.
 */
const theSame = (iGiveawayNum: number): GiveawayGroup => ({ iGiveawayType: 2, iGiveawayNum });
/** Any product for this amount: `gifts` are proposed. */
const anyFor = (iGiveawayMoney: number, ...gifts: Article[]): GiveawayGroup => ({
  iGiveawayType: 3,
  iGiveawayMoney,
  lsGiveaways: gifts.map(gift),
});

/**
 * The values of Promotion.type, which the builders also write into the rules as pType; both must
 * agree.
 */
const discount = 1;
const cut = 2;
const gifts = 3;
const fixed = 4;

/**
 * Names its articles one by one. With oSku the rule is described for one SKU, but holdsFor still
 * accepts the whole article, as in 605. discountNum is a percentage here: 601 lists 90 from 24
 * pieces and 85 from 96.
 */
function onProducts(
  id: number,
  pName: string,
  pType: number,
  articles: Article[],
  iCalculateRule: number,
  lsPreferentialSteps: ProductPromotion['lsPreferentialSteps'],
  oSku?: ProductPromotion['oSku'],
): Promotion {
  const oProductPreferential = { ...dates, pName, pType, iCalculateRule, iGiveawayRule: 2 };
  return {
    id,
    name: pName,
    type: pType,
    holdsFor: isOne(...articles),
    rules: { productpre: [{ oProductPreferential, oSku, lsPreferentialSteps }] },
  };
}

/**
 * Counts in money over an order. The scale of discountNum differs from the one in onProducts: 9.5
 * means 95 percent of the price here, where a product rule would say 95.
 */
const onOrders = (
  id: number,
  pName: string,
  pType: number,
  path: string,
  pricePreferentialItem: OrderPromotion['pricePreferentialItem'],
): Promotion => ({
  id,
  name: pName,
  type: pType,
  holdsFor: isOfClass(path),
  rules: {
    pricepre: [{ ...dates, pName, pType, iCalculateRule: inMoney, iGiveawayRule: 1, pricePreferentialItem }],
  },
});

/**
 * Steps for classes have field names of their own: iDisrate is a fraction, so 0.92 leaves 92
 * percent of the price, and a cut stands in iFireMoney instead of fireNum. Copying a step from
 * another builder therefore needs its numbers converted and its fields renamed.
 */
function onClass(
  id: number,
  pName: string,
  pType: number,
  path: string,
  iCalculateRule: number,
  lsProductClassSteps: ClassPromotion['lsClassProGroups'][0]['lsProductClassSteps'],
): Promotion {
  // The path must exist in classes here too. The rule describes the class alone, although holdsFor
  // also lets manyPromotions in.
  const lsProductClassProes = [{ oProductClass: { id: classes.get(path)!.id, cName: classes.get(path)!.cName } }];
  const lsClassProGroups = [{ lsProductClassProes, lsProductClassSteps }];
  return {
    id,
    name: pName,
    type: pType,
    holdsFor: isOfClass(path),
    rules: { productclasspre: [{ ...dates, pName, pType, iCalculateRule, iGiveawayRule: 2, lsClassProGroups }] },
  };
}

/**
 * The articles are picked by the part they play, so the rules below don't depend on particular
 * ids. Some play two: fixedPrice has its own promotion and is also a gift in 603.
 */
const { manyPromotions, discounted, reduced, withGift, fixedPrice, oneSpec, plain } = sample;

/** Twelve, of every kind and type. `manyPromotions` takes part in nearly all. */
export const promotions: Promotion[] = [
  onProducts(601, '整箱更划算', discount, [discounted, manyPromotions], inPieces, [
    { consumerSpending: 24, discountNum: 90 },
    { consumerSpending: 96, discountNum: 85 },
  ]),
  onProducts(602, '纸品直降', cut, [reduced, manyPromotions], inMoney, [{ consumerSpending: 200, fireNum: 2 }]),
  onProducts(603, '牛奶买赠', gifts, [withGift, manyPromotions], inPieces, [
    {
      consumerSpending: 48,
      conditionSteps: [{ conditionType: 1, conditionObjName: fixedPrice.cName, conditionNum: 2 }],
      lsGiveawayGroups: [oneOf(1, plain, fixedPrice, oneSpec), theSame(2)],
      isCapping: true,
    },
  ]),
  onProducts(604, '麦片一口价', fixed, [fixedPrice, manyPromotions], inPieces, [
    { consumerSpending: 6, fixPrice: 28.8 },
  ]),
  onProducts(605, '低糖新口味尝鲜', discount, [oneSpec], inPieces, [{ consumerSpending: 12, discountNum: 88 }], {
    cSpecDescription: oneSpec.lsProductSkus[1]!.cSpecDescription,
  }),

  onOrders(606, '白酒整单满额折', discount, '酒水饮料/白酒', [
    { consumerSpending: 5000, discountNum: 9.5 },
    { consumerSpending: 20000, discountNum: 9 },
  ]),
  onOrders(607, '葡萄酒整单满减', cut, '酒水饮料/葡萄酒', [{ consumerSpending: 2000, fireNum: 100, isCapping: true }]),
  onOrders(608, '礼盒满额随心选', gifts, '礼盒团购/节庆礼盒', [
    { consumerSpending: 3000, lsGiveawayGroups: [anyFor(150, plain)] },
  ]),

  onClass(609, '膨化零食节', discount, '休闲食品/膨化肉脯', inPieces, [{ consumerSpending: 30, iDisrate: 0.92 }]),
  onClass(610, '食用油囤货季', cut, '粮油调味/食用油', inMoney, [{ consumerSpending: 1000, iFireMoney: 3 }]),
  onClass(611, '坚果炒货买赠', gifts, '休闲食品/坚果炒货', inPieces, [
    {
      consumerSpending: 20,
      lsGiveawayGroups: [{ ...oneOf(1, discounted), lsGiveaways: [gift(discounted), { bOriginal: true }] }],
    },
  ]),

  {
    id: 612,
    name: '早餐组合有礼',
    type: gifts,
    holdsFor: isOne(withGift, fixedPrice, manyPromotions),
    rules: {
      productgrouppre: [
        {
          id: 612,
          pName: '早餐组合有礼',
          cPromotionType: 'COMBINATIONPRODUCT',
          lsProductPreGroups: [
            {
              lsGroupSteps: [
                {
                  lsPreProes: [
                    { ...gift(withGift), consumerSpending: 24 },
                    { ...gift(fixedPrice), consumerSpending: 2 },
                  ],
                  lsGiveawayGroups: [oneOf(1, plain)],
                },
                {
                  lsPreProes: [
                    { ...gift(withGift), consumerSpending: 48 },
                    { ...gift(manyPromotions), consumerSpending: 1 },
                  ],
                  lsGiveawayGroups: [oneOf(2, discounted), oneOf(1, fixedPrice)],
                },
              ],
            },
          ],
        },
      ],
    },
  },
];

/**
 * Ordering ends before delivery in each: 701 can be ordered for 10 more days and is delivered in
 * 30. A percent of 88 turns a price of 100 into 88. Only 701 asks for a deposit. 702 and 703 hold
 * for the same article, so presalesOf can give two for it, in this order.
 */
export const presales: Presale[] = [
  {
    id: 701,
    bizId: 11,
    name: '中秋礼盒预售',
    preDeliveryDate: daysAgo(-30),
    endDate: daysAgo(-10),
    percent: 88,
    deposit: { depositRule: 2, depositConfirmRange: 2, depositPercent: 30, depositDealUnit: 1, depositEndDate: 3 },
    holdsFor: isOne(sample.presale, sample.threeSpecs),
  },
  {
    id: 702,
    bizId: 11,
    name: '产地鲜橙 第一批',
    preDeliveryDate: daysAgo(-20),
    endDate: daysAgo(-5),
    percent: 92,
    holdsFor: isOne(sample.twoPresales),
  },
  {
    id: 703,
    bizId: 11,
    name: '产地鲜橙 第二批',
    preDeliveryDate: daysAgo(-35),
    endDate: daysAgo(-15),
    percent: 85,
    holdsFor: isOne(sample.twoPresales),
  },
];

/**
 * Keeps the order of the list above, and is empty for an article without promotions.
 */
export const promotionsOf = (article: Article): Promotion[] => promotions.filter((one) => one.holdsFor(article));

export const presalesOf = (article: Article): Presale[] =>
  presales.filter((one) => one.bizId === article.bizId && one.holdsFor(article));
