import { isAndroid } from '../../app/host';

/** Below this part of its height, the page has given the rest to the keyboard. */
const WITH_KEYBOARD = 0.75;

/** Android's keyboard makes the page smaller: bars then leave what remains to the field that is typed into. */
export function watchKeyboard(): void {
  if (!isAndroid()) return;
  let fullHeight = innerHeight;
  addEventListener('resize', () => {
    const field = document.activeElement?.matches('input, textarea') ? document.activeElement : undefined;
    // Without a field to type into the phone has been turned.
    if (!field) fullHeight = innerHeight;
    const isOpen = innerHeight <= fullHeight * WITH_KEYBOARD;
    document.body.classList.toggle('keyboard-open', isOpen);
    if (isOpen) field?.scrollIntoView({ block: 'nearest' });
  });
}

/** The keyboard has come by then. */
const SLIDE = 500;

const bringIntoSight = ({ target }: Event) => {
  setTimeout(() => (target as Element).scrollIntoView({ behavior: 'smooth', block: 'nearest' }), SLIDE);
};

/** Brings these fields into sight whenever the user begins to type. */
export function loginreKeyboard(inputs: Iterable<Element>): void {
  for (const input of inputs) input.addEventListener('focus', bringIntoSight);
}

/** The same for every matching field of a container, also for those to come. */
export function autoKeyboard(container: Element, selector: string): void {
  container.addEventListener('focusin', (event) => {
    if ((event.target as Element).matches(selector)) bringIntoSight(event);
  });
}
