import { isMotionReduced } from '../../ui';

const FLIGHT = 450;

/** The cart icon of the page on screen, or of the tab bar under it. */
const cartIcon = (): Element | null | undefined =>
  (
    document.querySelector('.tab-active > .page-current count-badge[of=cart]') ??
    document.querySelector('.tabbar:not(.below) count-badge[of=cart]')
  )?.parentElement;

/** Lets a copy of a picture fly to a cart icon, which then jumps. */
export function flyToCart(picture: Element | null, cart = cartIcon()): void {
  if (!picture?.isConnected || !cart || isMotionReduced()) return;
  const from = picture.getBoundingClientRect();
  const to = cart.getBoundingClientRect();
  const copy = picture.cloneNode(true) as HTMLElement;
  copy.classList.add('flying');
  Object.assign(copy.style, { left: `${from.left}px`, top: `${from.top}px`, width: `${from.width}px` });
  document.body.append(copy);
  const x = to.left + to.width / 2 - from.left - from.width / 2;
  const y = to.top + to.height / 2 - from.top - from.height / 2;
  const flight = copy.animate(
    [
      { transform: 'scale(0.9)' },
      { transform: `translate(${x * 0.4}px, ${Math.min(0, y) * 0.4 - 40}px) scale(0.6)`, easing: 'ease-in' },
      { transform: `translate(${x}px, ${y}px) scale(0.15)` },
    ],
    FLIGHT,
  );
  flight.onfinish = () => {
    copy.remove();
    cart.animate([{ transform: 'none' }, { transform: 'scale(1.35)' }, { transform: 'none' }], FLIGHT);
  };
}
