/*
 * Draws a promotion on the gift page: a head with its name, countdown and counts, then cards with
 * the groups of gifts that each step grants. The path runs from stepCards through cardsOf to
 * giftGroup and giftLine, and GiftActions is handed down all the way. Nothing here changes an
 * order or keeps state: taps and typed quantities go to the actions, and whether a card is folded
 * is asked of them at each drawing.
 */
import { pricesHidden } from '../../../app/session';
import { FloatCalc, type Numeric, sum } from '../../../records/decimal';
import {
  countGifts,
  countsPieces,
  type GiftCount,
  giftMoney,
  giftNumber,
  giftsOf,
  isBoundByMoney,
  isOfSets,
} from '../../../records/giftCount';
import type { OrderDetailGroup, OrderGiveaway, OrderGiveawayGroup, PreProGroup } from '../../../records/order';
import { unknownUnit } from '../../../records/unit';
import { goodsLine } from '../../../services/goods/goodsLine';
import { masked, money } from '../../../services/goods/productView';
import { quantityField } from '../../../services/goods/quantityField';
import { html, icon, repeat, swipeRow, type TemplateResult, texts, when } from '../../../services/ui';
import { asShown } from './giftChanges';
import './TimeLeft';

const t = texts('pages', 'giftRows');

/** What can be done with the gifts of the promotion that is shown. */
export interface GiftActions {
  /**
   * The step is a key compared by identity, so fold and isFolded must be given the same object.
   */
  isFolded(step: object): boolean;
  fold(step: object): void;
  setQuantity(gift: OrderGiveaway, quantity: string): void;
  remove(gift: OrderGiveaway): void;
  changeSku(gift: OrderGiveaway): void;
  /** Adds any product of the catalogue. */
  pick(group: OrderGiveawayGroup): void;
}

/**
 * An empty first name also falls back to the second, which a test for null alone would not do.
 */
export const promotionName = ({ cApportionName, cEntityGiveawayPreName = '' }: OrderDetailGroup): string =>
  cApportionName || cEntityGiveawayPreName;

export const giftName = ({ bOriginal, oProduct }: OrderGiveaway): string =>
  bOriginal ? t('原品') : (oProduct?.cName ?? '');

const inMoney = (amount: Numeric): string => money(masked(amount));

/** What has been bought for the promotion, what of it the gifts take, and how much they are. */
function countsText(promotion: OrderDetailGroup, { purchased, taken }: GiftCount): string {
  // Where prices are hidden, a promotion that counts money shows the same masked figure in all
  // three places, so the text gives no amount away. One that counts pieces goes on, as its
  // quantities are no prices.
  if (pricesHidden() && !countsPieces(promotion)) return t('购买金额:{0};折抵金额:{0};赠品金额:{0};', masked(0));
  const gifts = giftsOf(promotion).map(asShown);
  // The purchased product is worth its fSaleCost where it has one; if that is missing or 0, it is
  // worked out like any other gift.
  const worth = (gift: OrderGiveaway) => (gift.bOriginal && gift.fSaleCost) || giftMoney([gift]);
  // What is chosen and what is purchased are told by two separate tests, so a promotion may count
  // pieces on one side and money on the other.
  const chosen = isBoundByMoney(promotion)
    ? t('已选金额: {0};', inMoney(sum(gifts.map(worth).map(Number))))
    : t('已选数量: {0};', giftNumber(gifts));
  const purchase = countsPieces(promotion)
    ? t('购买数量: {0}; 折抵数量: {1}; ', purchased, taken)
    : t('购买金额: {0}; 折抵金额: {1}; ', inMoney(purchased), inMoney(taken));
  return purchase + chosen;
}

/** Stays in view while the gifts scroll below it. */
export function promotionHead(promotion: OrderDetailGroup): TemplateResult {
  const { pEndDate, cPromotionType, lsPreProGroups = [] } = promotion;
  // For other types the list stays empty, and the line with the products is left out.
  const products = cPromotionType === 'SINGLEPRODUCT' ? lsPreProGroups.map(({ oProduct }) => oProduct?.cName) : [];
  // Counted once for both uses, so that the warning colour and the figures agree.
  const count = countGifts(promotion);
  return html`
    <header class="gift-head">
      <div class="gift-title">
        <h2>${promotionName(promotion)}</h2>
        ${when(pEndDate, () => html`<time-left role="timer" until=${pEndDate!}></time-left>`)}
      </div>
      ${when(products.length > 0, () => html`<p class="gift-products">${products.join('、')}</p>`)}
      <p class="gift-counts ${count.isOverLimit ? 'over' : ''}">${countsText(promotion, count)}</p>
    </header>`;
}

/** What earns the gifts of a card: "主商品[燕麦X2袋 ]". */
function purchaseText({ cPromotionType }: OrderDetailGroup, { lsProductClasses = [], lsGroupProes }: PreProGroup) {
  if (cPromotionType === 'SINGLECLASS')
    return t('分类:[{0}]', lsProductClasses.map(({ cName }) => `${cName} `).join(''));
  // Without a list of products in the purchase the bare words have to do; the name may then come
  // from Card.product.
  if (!lsGroupProes) return t('主商品');
  const products = lsGroupProes.map(
    ({ oProduct, iOrderQuantity }) => `${oProduct.cName}X${iOrderQuantity}${oProduct.oUnit?.cName ?? ''} `,
  );
  return t('主商品[{0}]', products.join(''));
}

/** What stands in one card: a step of a purchase, or all steps of a set of products. */
interface Card {
  /**
   * What folding is remembered by: the step, or the purchase for a set. It has to be an object of
   * the order, since one made at each drawing would never be found folded.
   */
  key: object;
  title: string;
  /** The product that earns the gifts, where several do. */
  product?: string;
  groups: OrderGiveawayGroup[];
}

/**
 * A set gives one card that joins the groups of all its steps, without a threshold. Otherwise each
 * step has its own card, and a step at 10 that counts pieces is titled "主商品满10件；".
 */
function cardsOf(promotion: OrderDetailGroup, purchase: PreProGroup, isOneOfSeveral: boolean): Card[] {
  const { lsGiveawaySteps, oProduct } = purchase;
  const title = purchaseText(promotion, purchase);
  if (isOfSets(promotion)) {
    const groups = lsGiveawaySteps.flatMap(({ lsGiveawayGroups }) => lsGiveawayGroups);
    return [{ key: purchase, title, groups }];
  }
  return lsGiveawaySteps.map((step) => {
    const threshold = countsPieces(promotion) ? t('满{0}件；', step.iQuantity) : t('满{0}元；', step.iQuantity);
    // With a single purchase the name would tell nothing apart, so it is left out.
    const product = isOneOfSeveral ? oProduct?.cName : undefined;
    return { key: step, title: title + threshold, product, groups: step.lsGiveawayGroups };
  });
}

export function stepCards(promotion: OrderDetailGroup, actions: GiftActions): TemplateResult {
  const { lsPreProGroups = [] } = promotion;
  const card = ({ key, title, product, groups }: Card) => {
    const isFolded = actions.isFolded(key);
    return html`
      <section class="card">
        <button class="card-title gift-step" aria-expanded=${isFolded ? 'false' : 'true'} @click=${() => actions.fold(key)}>
          <span>${title}${when(product, () => html`<small>${product}</small>`)}</span>
          ${icon(isFolded ? 'chevron-down' : 'chevron-up')}
        </button>
        ${when(!isFolded, () => groups.map((group) => giftGroup(promotion, group, actions)))}
      </section>`;
  };
  return html`
    ${lsPreProGroups.flatMap((purchase) => cardsOf(promotion, purchase, lsPreProGroups.length > 1)).map(card)}`;
}

function giftGroup(promotion: OrderDetailGroup, group: OrderGiveawayGroup, actions: GiftActions): TemplateResult {
  const { iGiveawayType, iGiveawayNum = 0, iGiveawayMoney = 0, lsGiveaways } = group;
  const granted = isBoundByMoney(promotion) ? t('可赠金额{0}元', iGiveawayMoney) : t('可赠数量{0}', iGiveawayNum);
  // This type alone lets the user pick from the catalogue and take any gift off again.
  const isOfAny = iGiveawayType === 3;
  // There is nothing to do with the purchased product itself where it isn't given.
  const gifts = lsGiveaways.filter(({ bOriginal, iQuantity }) => !bOriginal || Number(iQuantity) > 0);
  const pick = () => html`<button class="link" @click=${() => actions.pick(group)}>${t('去选择')}</button>`;
  const row = (gift: OrderGiveaway) => {
    const content = html`<div class="gift-row">${giftLine(promotion, group, gift, actions)}</div>`;
    // In the other types only the purchased product can be taken off, and in a disabled group
    // nothing can.
    const mayGo = !group.disabled && (isOfAny || gift.bOriginal);
    return mayGo ? swipeRow(content, { text: t('删除'), tapped: () => actions.remove(gift) }) : content;
  };
  return html`
    <div class="gift-group">
      <span>
        ${gifts.length > 1 ? t('以下赠品可以搭配选择；') : t('以下赠品可以选择；')}<b>${granted}</b>
      </span>
      ${when(isOfAny && !group.disabled, pick)}
    </div>
    ${repeat(gifts, (gift) => gift, row)}`;
}

function giftLine(
  promotion: OrderDetailGroup,
  { disabled }: OrderGiveawayGroup,
  gift: OrderGiveaway,
  actions: GiftActions,
): TemplateResult {
  // The figures may come from a rounded copy, but the actions below get the gift itself: they
  // write to it, and removeGift looks for it by identity.
  const { bOriginal, hasSpecs, iQuantity = 0, fSalePrice = 0, iCanUseiQuantity, oProduct, oSku } = asShown(gift);
  const unit = oProduct?.oUnit ?? unknownUnit;
  const inWords = html`<div class="goods-note">X${iQuantity}</div>`;
  // The share of the purchased product is fixed, so it shows in words, without a price or a field.
  if (bOriginal) return goodsLine({ name: giftName(gift), picture: oProduct?.imgUrl, quantity: inWords });
  // A missing or zero iCanUseiQuantity sets no limit, while '5' allows up to 5. Where the
  // promotion counts money, the field has no limit of its own and the total is checked on
  // confirming.
  const limit = countsPieces(promotion) ? Number(iCanUseiQuantity) || undefined : undefined;
  const field = () =>
    quantityField({
      rules: { unit, entry: 'main', minimum: 0, limit },
      quantity: { main: String(iQuantity) },
      label: t('{0}的数量', giftName(gift)),
      toNothing: true,
      changed: ({ main }) => actions.setQuantity(gift, main),
      // A field that is left empty becomes 0, so that no blank quantity stays behind.
      left: (problem) => problem === 'missing' && actions.setQuantity(gift, '0'),
    });
  return goodsLine({
    name: giftName(gift),
    code: oProduct?.cCode,
    note: when(hasSpecs, () => html`<span>${oSku?.cCode}</span>`),
    picture: oProduct?.imgUrl,
    specification: oSku?.cSpecDescription,
    changeSpecification: hasSpecs && !disabled ? () => actions.changeSku(gift) : undefined,
    unitPrice: masked(fSalePrice),
    unitName: unit.cName,
    amount: masked(FloatCalc.mult(iQuantity, fSalePrice)),
    quantity: disabled ? inWords : field(),
  });
}
