import { render, type TemplateResult } from './html';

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
  /** The button that was touched, and what it said. */
  button?: Element | null;
  text?: string | null;
}

/** Buttons, each with its place and what it says. */
type Buttons = Map<Element, string>;

/** Something has come up, gone or moved. */
interface Surprise {
  /** When it could be seen. */
  at: number;
  /** The last touch before it. */
  last: Touch;
  /** What has been drawn again, and its buttons before: those that haven't changed may be tapped all the same. */
  drawn?: { place: Element; before: Buttons };
}

const BUTTON = 'button, a, label';

/** Its place and text. A page that slides takes its buttons along. */
function lookOf(button: Element, page: Element): string {
  const { x, y } = button.getBoundingClientRect();
  return [Math.round(x - page.getBoundingClientRect().x), Math.round(y), button.textContent].join(' ');
}

function wayOf(target: Element): Way {
  if (target.closest('.tabbar')) return 'tab';
  return target.closest('.navbar-link.back') ? 'back' : undefined;
}

let touched: Touch = { x: -REACH, y: -REACH, way: undefined };
let surprises: Surprise[] = [];
/** What has changed since the last frame: the whole screen, or places on it. */
const changed = new Set<Element>();

function surprise(place: Element, drawn?: Surprise['drawn']): void {
  const change: Surprise = { at: Number.POSITIVE_INFINITY, last: touched, drawn };
  const now = performance.now();
  surprises = [...surprises.filter(({ at }) => now - at < DOUBLE_TAP), change];
  changed.add(place);
  requestAnimationFrame(() => {
    changed.clear();
    // Right after the frame has been drawn.
    setTimeout(() => {
      change.at = performance.now();
    });
  });
}

/** What lies under the finger has changed. Taps that begin before the user can have seen it were not meant for it. */
export function ignoreSecondTap(): void {
  if (!changed.has(document.body)) surprise(document.body);
}

/** Those in sight. Long lists aren't laid out for it as a whole. */
function buttonsIn(place: Element, part = place, found: Buttons = new Map()): Buttons {
  for (const element of part.children) {
    const { top, bottom } = element.getBoundingClientRect();
    if (bottom <= 0 || top >= innerHeight) continue;
    if (element.matches(BUTTON)) found.set(element, lookOf(element, place));
    buttonsIn(place, element, found);
  }
  return found;
}

/** A place on the screen is about to be drawn again: taps wait under which a button changes. */
export function watchButtons(place: Element): void {
  if (changed.has(document.body) || changed.has(place)) return;
  surprise(place, { place, before: buttonsIn(place) });
}

/** Draws a page, or what lies over it. What a user's tap does at once is no surprise to him. */
export function draw(view: TemplateResult, container: HTMLElement): void {
  if (!window.event) watchButtons(container);
  render(view, container);
}

/** Whether a button looks as it did. One that has been drawn anew may stand in the place of another that looked so. */
const wasThere = (button: Element, look: string, before: Buttons): boolean =>
  before.has(button)
    ? before.get(button) === look
    : [...before].some(([old, earlier]) => earlier === look && !old.isConnected);

/** Whether a tap, or a press of the back key, began before the user can have seen what it would meet. */
function isTooSoon({ timeStamp, target, clientX, clientY }: MouseEvent, { at, last, drawn }: Surprise): boolean {
  // The back key lies nowhere on the screen.
  const tapped = target instanceof Element ? target : undefined;
  const goesOn = tapped && last.way && wayOf(tapped) === last.way;
  if (goesOn && last.way === 'tab') return false;
  const isAgain = !goesOn && Math.hypot(clientX - last.x, clientY - last.y) < REACH;
  if (!(timeStamp - at < (isAgain ? DOUBLE_TAP : GLANCE))) return false;
  if (!drawn) return true;
  const { place, before } = drawn;
  const button = tapped?.closest(BUTTON);
  // Who taps a button again and again goes on, also where it has moved a little: it is still under his finger.
  if (!button || (button === last.button && button.textContent === last.text)) return false;
  return place.contains(button) && !wasThere(button, lookOf(button, place), before);
}

/** From now on nothing is tapped that the user can't have seen. */
export function watchTaps(): void {
  const touch = ({ clientX: x, clientY: y, target }: PointerEvent) => {
    const button = (target as Element).closest(BUTTON);
    touched = { x, y, way: wayOf(target as Element), button, text: button?.textContent };
  };
  const tap = (event: Event) => {
    // A click without a finger comes from the keyboard, or from our own code.
    const isTap = event.type !== 'click' || (event as MouseEvent).detail > 0;
    if (!isTap || !surprises.some((surprise) => isTooSoon(event as MouseEvent, surprise))) return;
    console.debug('A tap came before its user could see what it would meet:', event.target);
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  addEventListener('pointerdown', touch, true);
  addEventListener('click', tap, true);
  addEventListener('backEvent', tap, true);
}
