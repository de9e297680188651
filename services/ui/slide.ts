import { isMotionReduced } from './motion';

const IN_PLACE = 'none';
const BESIDE = 'translate3d(100%, 0, 0)';
const BELOW = 'translate3d(-24%, 0, 0)';

/** Every slide has ended by then, also one that nobody sees. */
const PATIENCE = 500;

/** Moves a page from one place to another, or from where a finger has left it. */
async function move(page: HTMLElement, from: string, to: string): Promise<void> {
  const duration = isMotionReduced() ? 1 : 240;
  const movement = page.animate(
    { transform: [page.style.transform || from, to] },
    { duration, easing: 'cubic-bezier(0.22, 0.8, 0.32, 1)', fill: 'forwards' },
  );
  page.style.transform = '';
  await new Promise((resolve) => {
    movement.onfinish = resolve;
    setTimeout(resolve, PATIENCE);
  });
  // A page that has left the screen stays out of it.
  if (to !== BESIDE) movement.cancel();
}

/** A page slides over the one below it. */
export const slideIn = (top: HTMLElement, below: HTMLElement): Promise<unknown> =>
  Promise.all([move(top, BESIDE, IN_PLACE), move(below, IN_PLACE, BELOW)]);

/** A page slides away from the one below it. */
export const slideOff = (top: HTMLElement, below: HTMLElement): Promise<unknown> =>
  Promise.all([move(top, IN_PLACE, BESIDE), move(below, BELOW, IN_PLACE)]);

/** As far from the left edge a finger may begin to draw a page off. */
const EDGE = 30;
/** A finger that is quicker needs no long way. */
const FLICK = 300;

/**
 * A finger that comes in from the left edge draws a page off the one below it, as long as there is one.
 * Tells whether far enough to leave.
 */
export function letDrawOff(
  page: HTMLElement,
  below: () => HTMLElement | undefined,
  released: (under: HTMLElement, isFar: boolean) => void,
): void {
  let start: { x: number; y: number; at: number } | undefined;
  let way = 0;

  const release = ({ type, timeStamp }: Event) => {
    if (!start) return;
    const isFar = way > (timeStamp - start.at < FLICK ? 10 : innerWidth / 2);
    start = undefined;
    const under = below();
    if (way > 0 && under) released(under, type === 'touchend' && isFar);
  };

  const touched = ({ touches, target, timeStamp }: TouchEvent) => {
    const { clientX, clientY } = touches[0]!;
    if (start || clientX > EDGE) return;
    start = { x: clientX, y: clientY, at: timeStamp };
    way = 0;
    // What is touched may leave the page meanwhile, and hears of the end all the same.
    for (const end of ['touchend', 'touchcancel']) target!.addEventListener(end, release, { once: true });
  };

  const drawn = (event: TouchEvent) => {
    const under = below();
    if (!start || !under) return;
    const { clientX, clientY } = event.touches[0]!;
    const across = clientX - start.x;
    // A page that has begun to scroll goes on with that.
    if (way === 0 && (!event.cancelable || across <= Math.abs(clientY - start.y))) {
      start = undefined;
      return;
    }
    event.preventDefault();
    way = Math.max(across, 1);
    page.style.transform = `translate3d(${way}px, 0, 0)`;
    under.style.transform = `translate3d(${(way / innerWidth - 1) * 24}%, 0, 0)`;
  };

  page.addEventListener('touchstart', touched, { passive: true });
  page.addEventListener('touchmove', drawn, { passive: false });
}
