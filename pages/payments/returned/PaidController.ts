import { entryParam } from '../../../app/entry';
import { shell } from '../../../app/host';
import { PAID, returnToPlace } from './wayBack';

/** How often the window around this page is told, until it closes it. */
const PERIOD = 3000;

/** How long the user reads that he has paid. */
const READING = { app: 1000, browser: 2000 };

/** A payment provider leads back to this page. It says so to the popup in which the client has opened him. */
function tell(): void {
  parent.postMessage(PAID, '*');
  setTimeout(tell, PERIOD);
}

function returnInApp(): void {
  setTimeout(() => {
    shell()!.views.closeOthers();
    returnToPlace();
  }, READING.app);
}

/** Who didn't leave the client in this browser sees his payment there, if the provider names it. */
function returnInBrowser(): void {
  if (shell()) return;
  const number = entryParam('outer_trade_no');
  if (!returnToPlace() && number) location.replace(`../?${new URLSearchParams({ outer_trade_no: number })}`);
}

if (parent !== window) tell();
else setTimeout(returnInBrowser, READING.browser);
if (shell()) returnInApp();
else document.addEventListener('plusready', returnInApp, { once: true });
