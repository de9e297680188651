import { isAndroid } from '../../app/host';

/** Below this part of its height, the page has given the rest to the keyboard. */
const WITH_KEYBOARD = 0.75;

/** Android's keyboard makes the page smaller: bars then leave what remains to the field that is typed into. */
export function watchKeyboard(): void {
  if (!isAndroid()) return;
  const fullHeight = innerHeight;
  addEventListener('resize', () => {
    const isOpen = innerHeight <= fullHeight * WITH_KEYBOARD;
    document.body.classList.toggle('keyboard-open', isOpen);
    if (isOpen) document.activeElement?.scrollIntoView({ block: 'nearest' });
  });
}
