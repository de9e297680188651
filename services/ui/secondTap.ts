/** In milliseconds after something new has come up, and in pixels around the finger. */
const DOUBLE_TAP = 700;
const REACH = 32;

/** Whoever goes back several pages, or taps one tab after another, means it. */
const isMeant = (target: EventTarget | null): boolean => !!(target as Element).closest('.navbar-link.back, .tabbar');

let touched = { x: -REACH, y: -REACH, mayGoOn: false };
let surprise = { ...touched, at: Number.NEGATIVE_INFINITY };
let tapped: { button: Element; text: string | null } | undefined;

/** Something else lies under the finger from now on. The second tap of a quick hand was not meant for it. */
export function ignoreSecondTap(): void {
  surprise = { ...touched, at: performance.now() };
}

/** What is on the screen has been read again. A button that still stands there as it was tapped may be tapped again. */
export function ignoreTapOnChanged(): void {
  if (!tapped?.button.isConnected || tapped.button.textContent !== tapped.text) ignoreSecondTap();
}

/** From now on second taps are ignored where something else has come up. */
export function watchTaps(): void {
  const touch = ({ clientX: x, clientY: y, target }: PointerEvent) => {
    touched = { x, y, mayGoOn: isMeant(target) };
    const button = (target as Element).closest('button');
    if (button) tapped = { button, text: button.textContent };
  };
  const tap = (event: MouseEvent) => {
    const { clientX, clientY, timeStamp, target } = event;
    const isNear = Math.hypot(clientX - surprise.x, clientY - surprise.y) < REACH;
    if (!isNear || timeStamp - surprise.at > DOUBLE_TAP || (surprise.mayGoOn && isMeant(target))) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  addEventListener('pointerdown', touch, true);
  addEventListener('click', tap, true);
}
