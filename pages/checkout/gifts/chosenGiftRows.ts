/*
 * Builds the content of the sheet that lists the chosen gifts. Promotions without a chosen gift
 * are left out, and the others get a heading followed by a row for each gift. Deleting and
 * clearing are passed to the caller's actions, which change the order; nothing is changed here.
 */
import { FloatCalc } from '../../../records/decimal';
import { roundMoney } from '../../../records/money';
import type { OrderDetailGroup, OrderGiveaway } from '../../../records/order';
import { goodsLine } from '../../../services/goods/goodsLine';
import { masked } from '../../../services/goods/productView';
import { html, icon, repeat, swipeRow, type TemplateResult, texts, when } from '../../../services/ui';
import { asShown, chosenGifts, isOffered } from './giftChanges';
import { giftName, promotionName } from './giftRows';

const t = texts('pages', 'chosenGiftRows');

interface ChosenActions {
  clear(promotion: OrderDetailGroup): void;
  remove(promotion: OrderDetailGroup, gift: OrderGiveaway): void;
}

/** Every gift that is chosen, promotion by promotion. Those that the user may not choose only show. */
export function chosenGiftRows(promotions: OrderDetailGroup[], { clear, remove }: ChosenActions): TemplateResult {
  const row = (promotion: OrderDetailGroup, gift: OrderGiveaway) => {
    // Only the figures come from the rounded copy. The callbacks below get the gift itself, since
    // a change made to a copy would be lost.
    const { bOriginal, iQuantity = 0, fSalePrice = 0, oProduct, oSku } = asShown(gift);
    const unitName = oProduct?.oUnit?.cName;
    // The purchased product gets just a name and a quantity. Other gifts also show their
    // specification, price and amount, so 3 pieces at 5 come to 15.
    const line = goodsLine({
      name: giftName(gift),
      picture: false,
      quantity: html`<div class="goods-note">X${iQuantity}${unitName}</div>`,
      ...(!bOriginal && {
        specification: oSku?.cSpecDescription,
        unitPrice: masked(fSalePrice),
        unitName,
        amount: masked(roundMoney(FloatCalc.mult(iQuantity, fSalePrice))),
      }),
    });
    const content = html`<div class="gift-row">${line}</div>`;
    const action = { text: t('删除'), tapped: () => remove(promotion, gift) };
    // A row can be swiped only where clearing has an effect: the purchased product is skipped by
    // it, and other promotions are not for the user to change.
    return bOriginal || !isOffered(promotion) ? content : swipeRow(content, action);
  };
  return html`
    ${promotions
      .filter((promotion) => chosenGifts(promotion).length > 0)
      .map((promotion) => {
        const trash = () => html`
          <button class="gift-clear" aria-label=${t('清除')} @click=${() => clear(promotion)}>${icon('trash-2')}</button>`;
        return html`
          <header class="gift-chosen-head">
            <span class="tag red">${t('赠')}</span><b>${promotionName(promotion)}</b>${when(isOffered(promotion), trash)}
          </header>
          ${repeat(
            chosenGifts(promotion),
            (gift) => gift,
            (gift) => row(promotion, gift),
          )}`;
      })}`;
}
