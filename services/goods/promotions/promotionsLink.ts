import { html, icon, type TemplateResult, texts, when } from '../../ui';
import { promotionName } from './promotionName';
import { showGiftInfo } from './showGiftInfo';

const t = texts('services', 'promotionsLink');

/** The kind of a promotion: "折". */
export const promotionTag = (flag: number | undefined) =>
  when(promotionName(flag ?? 0), () => html`<span class="tag red">${promotionName(flag!)}</span>`);

/** The kinds of promotions that a product has. A tap explains them. */
export const promotionsLink = (
  flags: number[] | undefined,
  product: Parameters<typeof showGiftInfo>[0],
): TemplateResult | undefined =>
  flags?.length
    ? html`
      <button class="promotions-link reach" @click=${() => showGiftInfo(product)}>
        ${flags.map(promotionTag)}<span class="promotions-word">${t('优惠说明')}${icon('chevron-down')}</span>
      </button>`
    : undefined;
