import type { Numeric } from '../../records/decimal';
import { html, icon, nothing, type TemplateResult, texts, when } from '../ui';
import { masked, price } from './productView';

const t = texts('services', 'totalBar');

interface BarButton {
  text: string;
  tapped: () => void;
  disabled?: boolean;
}

interface TotalBarOptions {
  /** At the left edge, such as "全选". */
  left?: TemplateResult;
  label?: string;
  /** Masked by the bar when prices are hidden. Absent where no price is shown. */
  amount?: Numeric;
  /** The user has entered the amount himself: there is nothing to hide from him. */
  isEntered?: boolean;
  /** What stands for a hidden amount. */
  mask?: string;
  /** The amount is being calculated anew. */
  isOld?: boolean;
  /** A line under the amount. */
  note?: string | TemplateResult;
  /** The one thing to do next. Absent where the user may only look. */
  button?: BarButton;
  /** What can be done instead of it. */
  other?: BarButton;
}

/** Opens the list of what has been chosen so far. It stands at the left edge of the bar. */
export const chosenListButton = (count: number, open: () => void): TemplateResult => html`
  <button class="chosen-list" aria-label=${t('已选清单')} ?disabled=${count === 0} @click=${open}>
    ${icon('clipboard-list')}${when(count > 0, () => html`<span class="badge">${count}</span>`)}
  </button>`;

/** The bar at the bottom of a screen that adds up to an amount. */
export function totalBar({
  left,
  label = t('合计:'),
  amount,
  isEntered,
  mask,
  isOld,
  note,
  button,
  other,
}: TotalBarOptions): TemplateResult {
  const sum = amount ?? '';
  const total = html`
    <div class="total-amount ${isOld ? 'unpriced' : ''}">${label}${price(isEntered ? sum : masked(sum, mask))}</div>`;
  const draw = ({ text, tapped, disabled }: BarButton, style = '') => html`
    <button class="button ${style}" ?disabled=${disabled} @click=${tapped}>${text}</button>`;
  return html`
    <footer class="bottom-bar">
      ${left ?? nothing}
      <div class="total">
        ${amount === undefined ? nothing : total}
        ${note ? html`<div class="total-note">${note}</div>` : nothing}
      </div>
      ${other && button ? html`<div class="total-buttons">${draw(other, 'outline')}${draw(button)}</div>` : when(button, () => draw(button!))}
    </footer>`;
}
