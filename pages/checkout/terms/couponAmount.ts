import type { Numeric } from '../../../records/decimal';
import { currencySign, money } from '../../../services/goods/productView';
import { html, type TemplateResult } from '../../../services/ui';

/** What a coupon or a rebate is worth: it stands at the left edge of its card, in one line. */
export function couponAmount(amount: Numeric): TemplateResult {
  const text = money(amount);
  return html`<b class=${text.length > 8 ? 'long' : ''}><small>${currencySign()}</small>${text}</b>`;
}
