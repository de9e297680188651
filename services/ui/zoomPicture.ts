import { html, type TemplateResult } from './html';

/** How much two taps enlarge, and two fingers at most. */
const ENLARGED = 2.5;
const LARGEST = 5;

/** A tap is a single one when no other has followed by then. */
const SECOND_TAP = 300;

const middle = ([one, other]: TouchList | Touch[]) => ({
  x: (one!.clientX + other!.clientX) / 2,
  y: (one!.clientY + other!.clientY) / 2,
  distance: Math.hypot(one!.clientX - other!.clientX, one!.clientY - other!.clientY),
});

/** A picture that two taps or two fingers enlarge; it is scrolled then. A single tap is told. */
export function zoomPicture(address: string, tapped: () => void): TemplateResult {
  let scale = 1;
  let pinch: { distance: number; scale: number } | undefined;
  let firstTap: ReturnType<typeof setTimeout> | undefined;

  /** The point of the picture that lies at x and y stays there. */
  function enlarge({ currentTarget }: Event, wanted: number, { x, y }: { x: number; y: number }) {
    const frame = currentTarget as HTMLElement;
    const picture = frame.firstElementChild as HTMLElement;
    const { left, top } = picture.getBoundingClientRect();
    const before = scale;
    scale = Math.min(Math.max(wanted, 1), LARGEST);
    picture.style.width = `${scale * 100}%`;
    picture.style.height = picture.style.width;
    frame.scrollLeft += (x - left) * (scale / before - 1);
    frame.scrollTop += (y - top) * (scale / before - 1);
  }

  const tap = (event: MouseEvent) => {
    clearTimeout(firstTap);
    if (firstTap) enlarge(event, scale > 1 ? 1 : ENLARGED, event);
    firstTap = firstTap
      ? undefined
      : setTimeout(() => {
          firstTap = undefined;
          tapped();
        }, SECOND_TAP);
  };
  const touch = ({ touches }: TouchEvent) => {
    pinch = touches.length === 2 ? { distance: middle(touches).distance, scale } : undefined;
  };
  const move = (event: TouchEvent) => {
    if (!pinch) return;
    event.preventDefault();
    const fingers = middle(event.touches);
    enlarge(event, (pinch.scale * fingers.distance) / pinch.distance, fingers);
  };
  return html`
    <div class="zoom" @click=${tap} @touchstart=${touch} @touchmove=${move} @touchend=${touch}>
      <img src=${address} alt="" />
    </div>`;
}
