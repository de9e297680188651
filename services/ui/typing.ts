import { ref } from './html';
import { ignoreSecondTap } from './secondTap';
import { plainMobile, plainSigns, UNSEEN } from './typedNumber';

// Some phones leave a field only when another one is tapped: what was typed must be known before a button goes by it.
addEventListener('mousedown', ({ target, defaultPrevented }) => {
  const field = document.activeElement as HTMLInputElement | null;
  const button = (target as Element).closest('button');
  if (defaultPrevented || !button || !field?.matches('input, textarea')) return;
  const typed = field.value;
  field.blur();
  const isNumber = field.matches('[data-number]');
  if (isNumber && Number(field.value) !== Number(plainSigns(typed)) && button.closest('.bottom-bar')) ignoreTap(button);
});

/** What is put right when its field is left is to be seen before it is sent. */
function ignoreTap(button: Element): void {
  const ignore = (event: Event) => {
    if (button.contains(event.target as Node)) event.stopPropagation();
  };
  addEventListener('click', ignore, { capture: true, once: true });
  // It may have been ignored as a second tap already: the next one counts.
  addEventListener('pointerdown', () => removeEventListener('click', ignore, true), { capture: true, once: true });
  ignoreSecondTap();
}

/** The field in which a Chinese keyboard composes something. Any touch would break that off. */
let composed: EventTarget | null = null;

addEventListener(
  'compositionstart',
  ({ target }) => {
    composed = target;
  },
  true,
);

export const isComposed = (field: EventTarget): boolean => field === composed;

/** Answers whether there was anything to remove. */
function removeUnseen(field: HTMLInputElement): boolean {
  // Only text fields have a caret, which another value would move to its end.
  if (typeof field.selectionEnd !== 'number') return false;
  const found = [...field.value.matchAll(UNSEEN)].reverse();
  for (const { index, 0: marks } of found) field.setRangeText('', index, index + marks.length);
  return found.length > 0;
}

addEventListener(
  'input',
  (event) => {
    // Some keyboards begin with a word that stands there, and don't say so.
    if ((event as InputEvent).isComposing) composed = event.target;
    if (event.target !== composed) removeUnseen(event.target as HTMLInputElement);
  },
  true,
);

/** Browsers tell of no last change. Safari ends composing only after the tap that leaves the field has done its work. */
function endComposing({ type, target }: Event): void {
  const isLeft = type === 'focusout';
  if (isLeft && target !== composed) return;
  composed = null;
  if (removeUnseen(target as HTMLInputElement) || isLeft) target!.dispatchEvent(new Event('input', { bubbles: true }));
}
for (const type of ['compositionend', 'focusout']) addEventListener(type, endComposing, true);

/** Draws what stands in a field, but leaves alone what is being composed. */
export const fieldText = (text: string) =>
  ref((element) => {
    const field = element as HTMLInputElement | undefined;
    if (field && !isComposed(field) && field.value !== text) field.value = text;
  });

/** The digits that stand in a field for nothing else, like a code; the field then holds them alone. */
export function typedDigits(field: HTMLInputElement, plain = plainMobile): string {
  const digits = plain(plainSigns(field.value)).replace(/\D/g, '');
  if (digits !== field.value && !isComposed(field)) field.value = digits;
  return digits;
}

// Browsers tell of no change when the text has become again what it was, though every letter has been told.
let typedIn: EventTarget | null = null;
const remember = ({ type, target }: Event) => {
  typedIn = type === 'input' ? target : null;
};
addEventListener('input', remember, true);
addEventListener('change', remember, true);
addEventListener('focusout', ({ target }) => {
  if (target === typedIn) typedIn?.dispatchEvent(new Event('change', { bubbles: true }));
});

let isPressed = false;
/** The field that has got the focus by the press that still lasts. */
let entered: HTMLInputElement | undefined;

addEventListener(
  'mousedown',
  () => {
    isPressed = true;
    entered = undefined;
  },
  true,
);

addEventListener(
  'mouseup',
  (event) => {
    isPressed = false;
    if (!entered) return;
    // On iPhones the end of a tap would put the cursor into the text.
    event.preventDefault();
    entered.select();
    entered = undefined;
  },
  true,
);

/** What is typed next into the field that has just got the focus takes the place of what stands there. */
export function selectAll(field: HTMLInputElement): void {
  field.select();
  if (isPressed) entered = field;
}

// Browsers look for a caret left behind in a removed field at every frame, through the whole page: long lists would jerk.
addEventListener('focusout', () => getSelection()?.removeAllRanges());
