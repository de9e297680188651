import { texts, topLayer } from '../../services/ui';
import { shell } from '../host';
import { loginPopup } from '../login/gate';
import { leaveEntryPage } from '../login/otherLogins';
import { controllerOf } from '../pageLoader';
import { isLoggedIn, session } from '../session';
import { back, currentPage, depth, tapBack } from '../views';
import { backAction } from './backRule';

const t = texts('app', 'backKey');

/** False while an upload runs: the back key then does nothing. */
export const backStatus = { free: true };

let presses = 0;
let isLeaving = false;

/** The second press within a second leaves the client. */
function leave(): void {
  if (presses === 0) {
    shell()?.ui.toast(t('再次点击返回可退出！'));
    setTimeout(() => {
      presses = 0;
    }, 1000);
  }
  presses += 1;
  if (presses < 2) return;
  if (shell()) shell()!.runtime.quit();
  else {
    isLeaving = true;
    history.back();
  }
}

/** Where nothing lies before the client, a step back leads nowhere by then. */
const STEP = 500;

/** Inside WeChat on Android the phone's back key arrives as a step back in the browser's history. */
export function catchHistoryBack(): void {
  const hold = () => history.pushState({ page: `home${Math.random()}` }, '');
  hold();
  addEventListener('popstate', () => {
    document.dispatchEvent(new Event('backEvent'));
    if (isLeaving) setTimeout(() => window.wx?.closeWindow(), STEP);
    else hold();
  });
}

export function pressBack(): void {
  const page = currentPage();
  const action = backAction({
    locked: !backStatus.free,
    layer: !topLayer() ? 'none' : loginPopup.isTop() ? 'login' : 'other',
    loggedIn: isLoggedIn() && !session.isVisitor,
    page: page?.name ?? '',
    isDeep: depth() > 1,
  });
  switch (action) {
    case 'closeLayer':
      topLayer()?.close();
      break;
    case 'leave':
      leave();
      break;
    case 'backToLogin':
      void leaveEntryPage();
      void back();
      break;
    case 'back':
      if (!(page && controllerOf(page.url)?.takesBack?.())) tapBack();
  }
}
