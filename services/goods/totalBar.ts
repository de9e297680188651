import { pricesHidden } from '../../app/session';
import type { Numeric } from '../../records/decimal';
import { html, nothing, type TemplateResult, texts } from '../ui';
import { price } from './productView';

const t = texts('services', 'totalBar');

interface TotalBarOptions {
  /** At the left edge, such as "全选". */
  left?: TemplateResult;
  label?: string;
  /** Masked by the bar when prices are hidden. Absent where no price is shown. */
  amount?: Numeric;
  /** A line under the amount. */
  note?: string | TemplateResult;
  /** The one thing to do next. */
  button: { text: string; tapped: () => void; disabled?: boolean };
}

/** The bar at the bottom of a screen that adds up to an amount. */
export function totalBar({ left, label = t('合计:'), amount, note, button }: TotalBarOptions): TemplateResult {
  const total = html`<div class="total-amount">${label}${price(pricesHidden() ? '***' : (amount ?? ''))}</div>`;
  return html`
    <footer class="bottom-bar">
      ${left ?? nothing}
      <div class="total">
        ${amount === undefined ? nothing : total}
        ${note ? html`<div class="total-note">${note}</div>` : nothing}
      </div>
      <button class="button" ?disabled=${button.disabled} @click=${button.tapped}>${button.text}</button>
    </footer>`;
}
