import { getDeviceInfo } from '../../app/deviceId';
import { shell } from '../../app/host';
import { session } from '../../app/session';
import { store } from '../../app/store';
import { reloadMessageCount } from '../../app/tenant';
import { plusReady } from './hardware';
import { watchNetwork } from './network';
import { listenForMessages } from './push';
import { updateShareServices } from './share';
import { checkVersion } from './version';

const COUNT_PERIOD = 60_000;

let unreadTimer: ReturnType<typeof setInterval> | undefined;

/** The timer that keeps the app's badge current; none before the app was first left. */
export const messageTimer = () => unreadTimer;

function keepBadgeCurrent(): void {
  clearInterval(unreadTimer);
  shell()?.badge.set(0);
  unreadTimer = setInterval(() => {
    if (session.token) void reloadMessageCount();
  }, COUNT_PERIOD);
}

/** Makes the client part of the app, as soon as the native shell is there. */
export function initPlusReady(): void {
  const native = shell();
  if (!native) return;
  native.statusBar.setStyle('dark');
  void getDeviceInfo();
  if (native.runtime.version) store.set('version', native.runtime.version);
  document.body.classList.add('nativeApp');
  plusReady();
  watchNetwork(native);
  native.on('resume', () => document.dispatchEvent(new CustomEvent('themeChange', { detail: { resume: true } })));
  native.on('pause', keepBadgeCurrent);
  native.on('back', () => document.dispatchEvent(new Event('backEvent')));
  listenForMessages(native);
  void checkVersion();
  void updateShareServices();
}
