/*
 * Checks the wording of promotions and the choice of combinations against literal Chinese
 * sentences. Small builders wrap one step in the nested shape of a product, order or class
 * promotion, so that a case states only what matters to it. `asText` flattens the first sentence
 * of the result to one string for the table. The later tests look at units, scope, period,
 * incomplete data and combinations.
 */
import { expect, test } from 'vitest';
import type { GiveawayGroup, ProductPromotions } from '../../../records/promotion';
import { combinationsOf, promotionTexts } from './promotionTexts';

/**
 * The trailing ".0" has to vanish from the period: only the first 19 characters are parsed.
 */
const rules = { pName: '整箱更划算', pStartDate: '2024-09-01 00:00:00.0', pEndDate: '2024-10-31 23:59:59.0' };
/**
 * Values of `iCalculateRule`: 1 sets the threshold in pieces, 2 in money.
 */
const pieces = 1;
const money = 2;

/**
 * `step` is spread last, so a case may override the threshold of 2. Giveaway rule 2 makes gifts
 * count by number; the 1 in `onOrder` makes them count by money.
 */
const onProduct = (pType: number, iCalculateRule: number, step: object, oSku?: object): ProductPromotions => ({
  productpre: [
    {
      oProductPreferential: { ...rules, pType, iCalculateRule, iGiveawayRule: 2 },
      oSku,
      lsPreferentialSteps: [{ consumerSpending: 2, ...step }],
    },
  ],
});

const onOrder = (pType: number, iCalculateRule: number, step: object): ProductPromotions => ({
  pricepre: [
    { ...rules, pType, iCalculateRule, iGiveawayRule: 1, pricePreferentialItem: [{ consumerSpending: 100, ...step }] },
  ],
});

/**
 * The same group stands twice, because each class group becomes a text of its own.
 */
const onClass = (pType: number, iCalculateRule: number, step: object, iGiveawayRule = 2): ProductPromotions => {
  const lsProductClassProes = ['坚果', '炒货'].map((cName, id) => ({ oProductClass: { id, cName } }));
  const lsProductClassSteps = [{ consumerSpending: 3, ...step }];
  const group = { lsProductClassProes, lsProductClassSteps };
  return { productclasspre: [{ ...rules, pType, iCalculateRule, iGiveawayRule, lsClassProGroups: [group, group] }] };
};

const unit = (cName: string) => ({ cName, unitPrecision: 0, unitRoundType: 0 });
const gift = (id: number, cName: string) => ({ oProduct: { id, bizProductId: id, cName, oUnit: unit('袋') } });
/**
 * The empty third gift names no product and must drop out, without leaving a stray 或 behind.
 */
const listed: GiveawayGroup = {
  iGiveawayType: 1,
  iGiveawayNum: 2,
  lsGiveaways: [gift(1, '核桃'), gift(2, '麦片'), {}],
};
const original: GiveawayGroup = { iGiveawayType: 2, iGiveawayNum: 1, iGiveawayMoney: 5 };
const any: GiveawayGroup = { iGiveawayType: 3, iGiveawayNum: 1, iGiveawayMoney: 150 };
const condition = (conditionType: number, conditionNum: number) => ({
  conditionType,
  conditionObjName: 'A',
  conditionNum,
});

/**
 * A gift becomes its name in angle brackets, to tell it from plain text.
 */
const asText = (promotions: ProductPromotions, unitName?: string) => {
  const [first] = promotionTexts(promotions, unitName);
  const step = first!.steps[0]!.map((piece) => (typeof piece === 'string' ? piece : `<${piece.cName}>`));
  return `${first!.badge} ${step.join('')}`;
};

// Discounts come in different scales: 85 for a product is divided by 10, 8.5 for an order stays,
// 0.57 for a class is multiplied by 10. So 85.55 becomes 8.555 and shows as 8.56. `isCapping` adds
// nothing to a price cut per piece, `isMoney` changes the conditions of gifts only, and a
// condition of the unknown type 9 is left out.
test.each<[string, ProductPromotions]>([
  ['商品折 满2件打8.5折；', onProduct(1, pieces, { discountNum: 85 })],
  ['商品折 满2元打8.56折；', onProduct(1, money, { discountNum: 85.55 })],
  ['商品减 满2件单价减￥3;', onProduct(2, pieces, { fireNum: 3, isCapping: true })],
  ['一口价 满2件一口价单价￥28.8', onProduct(4, pieces, { fixPrice: 28.8 })],
  ['整单折 满100元打8.5折；', onOrder(1, money, { discountNum: 8.5 })],
  ['整单减 满100元减￥10;上不封顶;', onOrder(2, money, { fireNum: 10, isCapping: true })],
  [
    '整单减 满100元(且满足商品分类[A]满100元)减￥10;',
    onOrder(2, money, { fireNum: 10, isMoney: false, conditionSteps: [condition(2, 100)] }),
  ],
  ['分类折 满3件打5.7折；', onClass(1, pieces, { iDisrate: 0.57 })],
  ['分类减 满3元单价减￥1；', onClass(2, money, { iFireMoney: 1 })],
  ['整单赠 满￥100送(全场任选150元商品）', onOrder(3, money, { lsGiveawayGroups: [any] })],
  ['分类赠 满3元送(全场任选150元赠品）和(原品5元赠品）', onClass(3, money, { lsGiveawayGroups: [any, original] }, 1)],
  [
    '商品赠 满2件送(<核桃>2袋或<麦片>2袋）和(原品1件）上不封顶;',
    onProduct(3, pieces, { lsGiveawayGroups: [listed, original], isCapping: true }),
  ],
  [
    '商品折 满2件(且满足商品[A]满2件;商品分组[A]满3件)打9折；',
    onProduct(1, pieces, { discountNum: 90, conditionSteps: [condition(1, 2), condition(9, 1), condition(3, 3)] }),
  ],
  [
    '商品赠 满2件(且满足商品分类[A]满50元)送(原品1件）',
    onProduct(3, pieces, { isMoney: true, conditionSteps: [condition(2, 50)], lsGiveawayGroups: [original] }),
  ],
])('%s', (text, promotions) => {
  expect(asText(promotions)).toBe(text);
});

test('quantities count in the unit of the product', () => {
  expect(asText(onProduct(3, pieces, { lsGiveawayGroups: [original] }), '瓶')).toBe('商品赠 满2瓶送(原品1瓶）');
});

test('a promotion says for what and when it holds', () => {
  const cSpecDescription = '口味:低糖';
  const period = '2024-09-01 00:00:00 — 2024-10-31 23:59:59';
  expect(promotionTexts(onProduct(1, pieces, {}, { cSpecDescription }))[0]).toMatchObject({
    name: '整箱更划算',
    scope: cSpecDescription,
    period,
  });
  expect(promotionTexts(onClass(1, pieces, {})).map(({ scope }) => scope)).toEqual(['坚果、炒货', '坚果、炒货']);
  expect(promotionTexts({})).toEqual([]);
});

test('a promotion shows without what the server has left out', () => {
  // Entries without rules or without class groups give no text, but missing steps or a nameless
  // class don't hide a promotion. Promotion 7 has no group and so no combination; the empty step
  // of 8 still makes one.
  const bare = { ...rules, pType: 1, iCalculateRule: pieces };
  const promotions = {
    productpre: [{ oProductPreferential: bare }, {}],
    pricepre: [bare],
    productclasspre: [bare, { ...bare, lsClassProGroups: [{ lsProductClassProes: [{}] }] }],
    productgrouppre: [
      { id: 7, pName: '早餐' },
      { id: 8, pName: '晚餐', lsProductPreGroups: [{ lsGroupSteps: [{}] }] },
    ],
  } as unknown as ProductPromotions;
  expect(promotionTexts(promotions).map(({ badge }) => badge)).toEqual(['商品折', '整单折', '分类折']);
  expect(combinationsOf(promotions)).toEqual([{ id: 8, pName: '晚餐', products: [], gifts: [] }]);
});

test('every step of the first group is a combination', () => {
  const lsPreProes = [{ ...gift(1, '核桃'), consumerSpending: 2 }];
  const promotion = (lsGroupSteps: object[]) => ({
    id: 7,
    pName: '早餐',
    cPromotionType: 'COMBINATIONPRODUCT',
    lsProductPreGroups: [{ lsGroupSteps }, { lsGroupSteps }],
  });
  // The second step has an empty list of gift groups, so its loose gifts are wrapped into one
  // group.
  const steps = [
    { lsPreProes, lsGiveawayGroups: [listed, original] },
    { lsPreProes, lsGiveawayGroups: [], lsPreGiveaways: [gift(2, '麦片')] },
  ];
  const found = combinationsOf({ productgrouppre: [promotion(steps)] } as ProductPromotions);
  expect(found.map(({ id, gifts }) => [id, gifts.length])).toEqual([
    [7, 2],
    [7, 1],
  ]);
});
