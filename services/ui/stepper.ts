import { FloatCalc } from '../../records/decimal';
import { checkPrecise, type Unit, unitPreciseCalc } from '../../records/unit';
import { html, icon, live, type TemplateResult } from './html';
import { texts } from './texts';

const t = texts('services', 'stepper');

interface StepperOptions {
  /** As typed: it may be empty or below the minimum while the user is at it. */
  value: string;
  unit?: Unit;
  min?: number;
  max?: number;
  /** Every change, by typing or by a tap, with no more decimals than the unit allows. */
  changed: (value: string) => void;
  /** The field has been left: the moment to check the quantity and to save it. */
  left?: () => void;
  /** Gets what can't be a quantity, such as "-3"; the field keeps its value. Without it only the digits are taken. */
  refused?: (text: string) => void;
  label?: string;
}

/** Digits and one point; a phone's keyboard may offer more. */
export const numberOnly = (text: string) => text.replace(/,/g, '.').replace(/[^\d.]|\.(?=.*\.)/g, '');

/** A quantity with a minus and a plus, in the precision of its unit. */
export function stepper({ value, unit, min = 0, max, changed, left, refused, label }: StepperOptions): TemplateResult {
  const number = Number(value) || 0;
  const typed = (event: Event) => {
    const input = event.target as HTMLInputElement;
    if (refused && /[^\d.,\s]/.test(input.value)) {
      refused(input.value);
      input.value = value;
      return;
    }
    const text = numberOnly(input.value);
    const fits = checkPrecise(text, unit?.unitPrecision, unit?.unitRoundType);
    const sound = fits ? text : String(unitPreciseCalc(text, unit?.unitPrecision, unit?.unitRoundType));
    if (sound !== input.value) input.value = sound;
    changed(sound);
  };
  const step = (by: 1 | -1) => {
    const next = FloatCalc.add(number, by);
    changed(String(max !== undefined && next > max ? max : Math.max(next, min)));
    left?.();
  };
  return html`
    <div class="stepper" role="group" aria-label=${label ?? t('数量')}>
      <button type="button" aria-label=${t('减少')} ?disabled=${number <= min} @click=${() => step(-1)}>${icon('minus')}</button>
      <input
        inputmode=${unit && unit.unitPrecision === 0 ? 'numeric' : 'decimal'}
        autocomplete="off"
        aria-label=${label ?? t('数量')}
        .value=${live(value)}
        @focus=${(event: Event) => (event.target as HTMLInputElement).select()}
        @input=${typed}
        @change=${() => left?.()}
      />
      <button
        type="button"
        aria-label=${t('增加')}
        ?disabled=${max !== undefined && number >= max}
        @click=${() => step(1)}
      >
        ${icon('plus')}
      </button>
    </div>`;
}
