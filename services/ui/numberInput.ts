import { html, nothing, type TemplateResult } from './html';
import { finishedNumber, plainSigns, typedNumber } from './typedNumber';
import { fieldText, isComposed } from './typing';

interface NumberInputOptions {
  /** As typed: it may be empty, or end with a point, while the user is at it. */
  value: string;
  /** How many it may have. Absent: a whole number. */
  decimals?: number;
  /** Every change: digits with at most one point. Its owner draws the field again. */
  changed: (text: string) => void;
  /** The field has been left with this number: the moment to put right what can't be, and to say why. */
  left?: (number: string) => void;
  /** Gets what can't be a number, such as "-3"; the field keeps its value. Without it only the digits are taken. */
  refused?: (text: string) => void;
  /** Absent where the field stands in a label that names it. */
  label?: string;
  name?: string;
  placeholder?: string;
  autocomplete?: HTMLInputElement['autocomplete'];
  style?: string;
  focused?: (event: Event) => void;
  /** The keyboard's "next" leads on from here. */
  toNext?: (event: KeyboardEvent) => void;
}

/**
 * The field of every number that is typed. When a tap on a button of the bottom bar ends typing and the number becomes
 * another one by that, the user sees it first: the next tap counts.
 */
export function numberInput(options: NumberInputOptions): TemplateResult {
  const { value, decimals, changed, left, refused, label, name, placeholder, autocomplete, style, focused, toNext } =
    options;
  const read = (event: Event) => {
    const input = event.target as HTMLInputElement;
    const isByKey = (event as InputEvent).data?.length === 1;
    const text = typedNumber(input.value, decimals ?? 0, isByKey);
    const isNumber = !/[^\d.\s]/.test(plainSigns(input.value));
    if (isComposed(input)) {
      if (isNumber) changed(text);
      return;
    }
    if (refused && !isNumber) {
      refused(input.value);
      input.value = value;
      return;
    }
    if (text !== input.value) input.value = text;
    changed(text);
  };
  const leave = ({ target }: Event) => {
    const input = target as HTMLInputElement;
    const number = finishedNumber(typedNumber(input.value, decimals ?? 0));
    if (number !== input.value) input.value = number;
    left?.(number);
  };
  return html`
    <input
      data-number
      class=${style ?? nothing}
      name=${name ?? nothing}
      inputmode=${decimals === undefined ? 'numeric' : 'decimal'}
      enterkeyhint=${toNext ? 'next' : nothing}
      autocomplete=${autocomplete ?? 'off'}
      aria-label=${label ?? nothing}
      placeholder=${placeholder ?? nothing}
      ${fieldText(value)}
      @focus=${focused ?? nothing}
      @input=${read}
      @compositionend=${read}
      @change=${leave}
      @keydown=${toNext ?? nothing}
    />`;
}
