/*
 * Fills the shared `device` object with what the host can do, then starts the shell's services,
 * the bridge script and the keyboard watch. `startDevice` runs `connect` at once, and again on
 * `plusready` if the shell was absent, so that `scan` is decided anew.
 */
import { device } from '../../app/device';
import { isQelApp, shell } from '../../app/host';
import { settings } from '../../app/settings';
import { watchKeyboard } from './keyboard';
import { initPlusReady } from './nativeStart';
import { openLink } from './openLink';
import { canScan, scan, scanAndOpen } from './scan';
import { openWebView } from './views';

function connect(): void {
  Object.assign(device, {
    openWebView: (address: string) => openWebView(address, true),
    openLink,
    scan: canScan() ? () => scan() : undefined,
    scanAndOpen,
  } satisfies typeof device);
  // Returns at once while the shell is absent, so its listeners are registered by one run only.
  initPlusReady();
}

function loadQelBridge(): void {
  if (!isQelApp() || window.HvQelBridge) return;
  document.head.append(Object.assign(document.createElement('script'), { src: settings.qelBridge }));
}

/** Gives the client what its host can do. The native shell may come a moment later. */
export function startDevice(): void {
  connect();
  if (!shell()) document.addEventListener('plusready', connect, { once: true });
  loadQelBridge();
  watchKeyboard();
}
