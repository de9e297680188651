import { html, icon, render } from './html';

export type ToastKind = 'success' | 'tips' | 'error';

const icons = { success: () => icon('circle-check'), tips: () => icon('info'), error: () => icon('circle-x') };

const FADE = 800;
const SHOWN = 1500;
/** So many signs are read in that time; each further one takes as long as this. */
const SHORT = 20;
const PER_SIGN = 70;
/** What is told on leaving a page is read on the next one. */
const TOLD_ON_LEAVING = 400;

let toldAt = 0;

export function hideToast(): void {
  for (const box of document.querySelectorAll('.toast')) {
    box.classList.remove('shown');
    setTimeout(() => box.remove(), FADE);
  }
}

/** The page that it was told on is left. */
export function leaveToast(): void {
  if (Date.now() - toldAt > TOLD_ON_LEAVING) hideToast();
}

/** One toast at a time. The message is text; `<br/>` begins a new line in it. */
export function toast(message: string | undefined, kind?: ToastKind): void {
  for (const box of document.querySelectorAll('.toast')) box.remove();
  toldAt = Date.now();
  const box = document.createElement('div');
  box.className = kind ? `toast ${kind}` : 'toast plain';
  box.setAttribute('role', 'status');
  render(html`${kind && icons[kind]()}<span>${(message ?? '').replace(/<br\s*\/?>/gi, '\n')}</span>`, box);
  document.body.append(box);
  box.getBoundingClientRect();
  box.classList.add('shown');
  const hide = () => {
    box.classList.remove('shown');
    setTimeout(() => box.remove(), FADE);
  };
  // A long message stays until it can have been read, unless the user goes on.
  const rest = Math.max(0, box.textContent.trim().length - SHORT) * PER_SIGN;
  setTimeout(() => {
    setTimeout(hide, rest);
    if (rest) addEventListener('pointerdown', hide, { once: true });
  }, SHOWN);
}

/** Tells why the server refused: the `error` handler of most requests. */
export const showError = ({ message }: { message?: string }): void => toast(message, 'error');
