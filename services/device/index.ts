import { device } from '../../app/device';
import { shell } from '../../app/host';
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
  initPlusReady();
}

/** Gives the client what its host can do. The native shell may come a moment later. */
export function startDevice(): void {
  connect();
  if (!shell()) document.addEventListener('plusready', connect, { once: true });
  watchKeyboard();
}
