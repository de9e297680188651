/*
 * Loads the promotions of a product and draws them as list rows. What is loaded has to pass
 * through `promotionTexts` and `combinationsOf` first: the texts then go to `promotionRow`, the
 * combinations to `combinationsRow`. Gifts inside a sentence are drawn as links to their own
 * product pages. Nothing is kept between calls.
 */
import { maskPrices } from '../../../app/reply';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { pricesHidden } from '../../../app/session';
import { open } from '../../../app/views';
import type { ProductPromotions } from '../../../records/promotion';
import { closeLayers, html, productPicture, type TemplateResult, texts, when } from '../../ui';
import { detailAddress, productName } from '../productView';
import type { Combination, Gift, PromotionText, Sentence } from './promotionTexts';

const t = texts('services', 'promotionView');

/** A product as the request for its promotions names it. */
export interface PromotedProduct {
  productId: number;
  bizId?: number;
  bizProductId?: number;
  /** The customer for whom a manager asks. */
  iAgentId?: number;
}

/** Every promotion that touches a product; nothing when they could not be loaded. A fixed price is a price, too. */
export async function fetchPromotions(product: PromotedProduct): Promise<ProductPromotions | undefined> {
  const reply = await rest.getJSON<ProductPromotions | null>({
    url: router.HTTP_PRODUCT_GETPROMOTIONSBYID,
    params: { ...product },
    isAwaited: true,
  });
  // No reply gives undefined, while a reply without data gives an empty object, so a caller can
  // tell a failure from a product without promotions.
  if (!reply) return undefined;
  const promotions = reply.data ?? {};
  // The mask goes in before the words are made, so the sentence reads 一口价单价￥***.
  const hidden = [{ cSettingCode: 'HIDPRICE', cFieldsCode: 'fixPrice', cReplaceValue: '***' }];
  return pricesHidden() ? maskPrices(promotions, hidden) : promotions;
}

function giftLink(gift: Gift) {
  const show = () => {
    // The sheet that holds the sentence is closed first, so that it doesn't stay over the
    // product's page.
    closeLayers('sheet');
    void open(detailAddress(gift));
  };
  return html`<a role="link" tabindex="0" @click=${show}>${productName(gift.cName)}</a>`;
}

const sentence = (pieces: Sentence) => html`
  <p>${pieces.map((piece) => (typeof piece === 'string' ? piece : giftLink(piece)))}</p>`;

export const promotionRow = ({ badge, name, scope, steps, period }: PromotionText): TemplateResult => html`
  <li class="promotion">
    <span class="tag red">${badge}</span>
    <div>
      <h3>${name}</h3>
      ${when(scope, () => html`<p class="promotion-scope">${scope}</p>`)}
      ${steps.map(sentence)}
      ${when(period, () => html`<p class="promotion-period">${period}</p>`)}
    </div>
  </li>`;

/**
 * A plus stands before every picture but the first. Gift groups that list no products, such as
 * those for the original product, add no picture.
 */
const pictures = (products: { oProduct?: Partial<Gift> }[]) =>
  products.map(
    ({ oProduct }, index) => html`${when(index > 0, () => html`<i>+</i>`)}${productPicture(oProduct?.imgUrl)}`,
  );

/** What is bought together, and what it brings. */
export const combinationPictures = ({ products, gifts }: Combination): TemplateResult => html`
  <span class="promotion-pictures">
    ${pictures(products)}
    ${when(gifts.length, () => html`<b class="tag red">${t('赠')}</b>${pictures(gifts.flatMap(({ lsGiveaways = [] }) => lsGiveaways))}`)}
  </span>`;

/** All combinations in one row. `choose` gets the promotion of the tapped one. */
export function combinationsRow(combinations: Combination[], choose?: (promotionId: number) => void): TemplateResult {
  // The numbers run from 1 across all promotions, but `choose` gets the promotion's id, which the
  // combinations of one promotion share. Without `choose` the buttons are disabled and the row
  // only informs.
  const row = (combination: Combination, index: number) => html`
    <button class="promotion-set" ?disabled=${!choose} @click=${() => choose?.(combination.id)}>
      <span>${t('组合{0}', index + 1)}</span>
      ${combinationPictures(combination)}
    </button>`;
  return html`
    <li class="promotion">
      <span class="tag red">${t('组合促')}</span>
      <div>
        <h3>${t('共{0}个组合', combinations.length)}</h3>
        ${combinations.map(row)}
      </div>
    </li>`;
}
