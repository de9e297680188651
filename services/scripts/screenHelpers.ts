import { isAndroid } from '../../app/host';

/** Widens an input to its content. */
export function inputWidthAdaption(input?: HTMLInputElement | null, test?: () => boolean): void {
  if (input && (!test || test())) input.style.width = `${input.value.length * 10}px`;
}

/** Android's keyboard may cover the field that it writes into. */
export function scrollIntoView(): void {
  if (isAndroid()) setTimeout(() => document.activeElement?.scrollIntoView({ block: 'nearest' }), 300);
}

/** Handlers that run once, at the next change of the window's size. */
export const winResizeHandlers: (() => void)[] = [];

addEventListener('resize', () => {
  while (winResizeHandlers.length > 0) winResizeHandlers.shift()!();
});
