import { isWeiXin, shell } from '../../../app/host';
import { returnToPlace } from './wayBack';

/** How often the window around this page is told, until it closes it. */
const PERIOD = 3000;

/** How long the user reads that he has paid. */
const READING = { app: 1000, weixin: 2000 };

/** A payment provider leads back to this page. It says so to the popup in which the client has opened him. */
function tell(): void {
  parent.postMessage({ data: '支付成功！' }, '*');
  setTimeout(tell, PERIOD);
}

function returnInApp(): void {
  setTimeout(() => {
    shell()!.views.closeOthers();
    returnToPlace();
  }, READING.app);
}

if (parent !== window) tell();
else if (isWeiXin() && !shell()) setTimeout(returnToPlace, READING.weixin);
if (shell()) returnInApp();
else document.addEventListener('plusready', returnInApp, { once: true });
