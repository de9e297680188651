/** How long a user takes to see what has come up; the same spot is tapped again by a quick hand for longer. In milliseconds. */
const GLANCE = 250;
const DOUBLE_TAP = 500;
/** Around the finger, in pixels. */
const REACH = 32;

/** Whoever goes back several pages, or from tab to tab, taps the same spot again and means it. */
type Way = 'back' | 'tab' | undefined;

interface Touch {
  x: number;
  y: number;
  way: Way;
}

/** Something has come up, gone or moved. */
interface Surprise {
  /** When it could be seen. */
  at: number;
  /** The last touch before it. */
  last: Touch;
  /** What stood on the screen before, where that is known: what still stands there may be tapped all the same. */
  before?: Buttons;
}

/** The buttons on the screen, each with its place and what it says. */
type Buttons = Map<Element, string>;

const buttonOf = (target: Element | null) => target?.closest('button, a, label');

function lookOf(button: Element): string {
  const { x, y } = button.getBoundingClientRect();
  return [Math.round(x), Math.round(y), button.textContent].join(' ');
}

function wayOf(target: Element): Way {
  if (target.closest('.tabbar')) return 'tab';
  return target.closest('.navbar-link.back') ? 'back' : undefined;
}

let touched: Touch = { x: -REACH, y: -REACH, way: undefined };
/** The last ones: more don't come in half a second. */
let surprises: Surprise[] = [];
const REMEMBERED = 10;

/** What lies under the finger has changed. Taps that begin before the user can have seen it were not meant for it. */
export function ignoreSecondTap(before?: Buttons): void {
  const surprise = { at: Number.POSITIVE_INFINITY, last: touched, before };
  surprises = [...surprises.slice(1 - REMEMBERED), surprise];
  // Right after the next frame has been drawn.
  requestAnimationFrame(() =>
    setTimeout(() => {
      surprise.at = performance.now();
    }),
  );
}

function buttonsInSight(): Buttons {
  const found: Buttons = new Map();
  for (const button of document.querySelectorAll('button, a, label')) {
    const { top, bottom } = button.getBoundingClientRect();
    if (bottom > 0 && top < innerHeight) found.set(button, lookOf(button));
  }
  return found;
}

/** What is on the screen is read again. The answer is called once that is drawn: taps wait where a button has changed. */
export function watchButtons(): () => void {
  const before = buttonsInSight();
  return () => ignoreSecondTap(before);
}

/** Draws again what has been read anew. */
export function drawAgain(draw: () => void): void {
  const drawn = watchButtons();
  draw();
  drawn();
}

/** Whether a tap, or a press of the back key, began before the user can have seen what it would meet. */
function isTooSoon({ timeStamp, target, clientX, clientY }: MouseEvent, { at, last, before }: Surprise): boolean {
  // The back key lies nowhere on the screen.
  const tapped = target instanceof Element ? target : undefined;
  const goesOn = tapped && last.way && wayOf(tapped) === last.way;
  if (goesOn && last.way === 'tab') return false;
  const isAgain = !goesOn && Math.hypot(clientX - last.x, clientY - last.y) < REACH;
  if (!(timeStamp - at < (isAgain ? DOUBLE_TAP : GLANCE))) return false;
  const button = tapped && buttonOf(tapped);
  return !(before && (!button || before.get(button) === lookOf(button)));
}

/** From now on nothing is tapped that the user can't have seen. */
export function watchTaps(): void {
  const touch = ({ clientX: x, clientY: y, target }: PointerEvent) => {
    touched = { x, y, way: wayOf(target as Element) };
  };
  const tap = (event: Event) => {
    // A click without a finger comes from the keyboard, or from our own code.
    const isTap = event.type !== 'click' || (event as MouseEvent).detail > 0;
    if (!isTap || !surprises.some((surprise) => isTooSoon(event as MouseEvent, surprise))) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  addEventListener('pointerdown', touch, true);
  addEventListener('click', tap, true);
  addEventListener('backEvent', tap, true);
}
