import { FloatCalc } from '../../records/decimal';
import { decimalsOf, type Unit } from '../../records/unit';
import { html, icon, type TemplateResult } from './html';
import { numberInput } from './numberInput';
import { texts } from './texts';
import { finishedNumber } from './typedNumber';
import { selectAll } from './typing';

const t = texts('services', 'stepper');

interface StepperOptions {
  /** As typed: it may be empty or below the minimum while the user is at it. */
  value: string;
  unit?: Unit;
  /** Absent: any quantity above nothing. */
  min?: number;
  max?: number;
  /** Every change, by typing or by a tap, with no more decimals than the unit allows. */
  changed: (value: string) => void;
  /** The field has been left, or a button tapped: the moment to check the quantity and to save it. */
  left?: (tapped: boolean) => void;
  /** Gets what can't be a quantity, such as "-3"; the field keeps its value. Without it only the digits are taken. */
  refused?: (text: string) => void;
  /**
   * In a long list only the row that is being typed in has a field: browsers search all fields for something
   * to fill in, which takes them seconds. The others pass this; it must draw their row without it.
   */
  open?: () => void;
  /** A tap leads to the next whole number, also from 0.08. */
  wholeSteps?: boolean;
  label?: string;
}

/** A quantity with a minus and a plus, in the precision of its unit. */
export function stepper({
  value,
  unit,
  min,
  max,
  changed,
  left,
  refused,
  open,
  wholeSteps,
  label,
}: StepperOptions): TemplateResult {
  const number = Number(value) || 0;
  const leave = () => {
    const finished = finishedNumber(value);
    if (finished !== value) changed(finished);
    left?.(false);
  };
  const next = (by: 1 | -1): number => {
    const rounded = by > 0 ? Math.floor(number) : Math.ceil(number);
    const reached = FloatCalc.add(wholeSteps ? rounded : number, by);
    return Math.min(Math.max(reached, min ?? reached), max ?? Number.POSITIVE_INFINITY);
  };
  const isLowest = min === undefined ? next(-1) <= 0 : number <= min;
  const step = (by: 1 | -1) => {
    changed(String(next(by)));
    left?.(true);
  };
  const openField = (event: Event) => {
    const group = (event.currentTarget as HTMLElement).parentElement!;
    open?.();
    group.querySelector('input')?.focus();
  };
  const field = () =>
    numberInput({
      value,
      decimals: decimalsOf(unit) || undefined,
      label: label ?? t('数量'),
      focused: ({ target }) => selectAll(target as HTMLInputElement),
      changed,
      left: leave,
      refused,
    });
  return html`
    <div class="stepper" role="group" aria-label=${label ?? t('数量')}>
      <button type="button" class="reach" aria-label=${t('减少')} ?disabled=${isLowest} @click=${() => step(-1)}>${icon('minus')}</button>
      ${open ? html`<button type="button" class="stepper-value reach" @click=${openField}>${value}</button>` : field()}
      <button
        type="button"
        class="reach"
        aria-label=${t('增加')}
        ?disabled=${max !== undefined && number >= max}
        @click=${() => step(1)}
      >
        ${icon('plus')}
      </button>
    </div>`;
}
