/*
 * Draws a title bar in this view and opens the outside page in a child view below it, with
 * address, title and payment kind taken from the view's `extras`. Closing the child closes this
 * view too, and `watchPayment` leaves the same way.
 */
import { outsideAddress } from '../../../app/device';
import type { ChildView } from '../../../records/nativeShell';
import { html, render } from '../../ui/html';
import { leaveButton, shellReady, watchPayment } from './hostPage';

/** An outside page in a view of its own, under a title bar. */
async function show(): Promise<void> {
  const { views, ui } = await shellReady();
  const { redictUrl, title, activeType } = views.own.extras;
  let page: ChildView | undefined;
  // Until the child exists, or when the address was refused, the button closes this view itself.
  const leave = () => (page ?? views.own).close();
  if (title) document.title = String(title);
  render(
    html`
      <header class="navbar">
        <div class="navbar-side">${leaveButton('navbar-link', leave)}</div>
        <h1 class="navbar-title">${document.title}</h1>
        <div class="navbar-side"></div>
      </header>`,
    document.body,
  );
  const address = outsideAddress(String(redictUrl));
  if (!address) return;

  // Measured after rendering, since the child has to begin where the bar ends.
  const top = document.querySelector('.navbar')!.getBoundingClientRect().bottom;
  page = views.open({ url: address, id: 'embed', top });
  let endWaiting: (() => void) | undefined;
  const shown = () => {
    endWaiting?.();
    endWaiting = undefined;
  };
  page.on('loading', () => {
    // Repeated `loading` events share one wait, so a single `shown` ends it.
    endWaiting ??= ui.wait();
  });
  page.on('loaded', shown);
  // The phone's own back key closes the page only.
  page.on('closed', () => {
    shown();
    views.own.close();
  });
  void watchPayment(activeType, () => page!.readField('payStatus'), views, leave);
}

void show();
