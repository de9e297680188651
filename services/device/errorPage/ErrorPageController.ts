/*
 * Shows a page with a reload button, and tells the user the state of his network at the start and
 * at each press. The shell is reached through optional calls, since it may not be there yet.
 */
import type { NetworkType } from '../../../records/nativeShell';
import { html, icon, render } from '../../ui/html';
import { texts } from '../../ui/texts';

const t = texts('services', 'errorPage');

const networks: Record<NetworkType, string> = {
  unknown: t('未知'),
  none: t('未连接网络'),
  ethernet: t('有线网络'),
  wifi: t('WiFi网络'),
  '2g': t('2G蜂窝网络'),
  '3g': t('3G蜂窝网络'),
  '4g': t('4G蜂窝网络'),
  '5g': t('5G蜂窝网络'),
};

/** Gives the toast time to be read before the app starts again. */
const RESTART_AFTER = 1500;

function tellNetwork(): NetworkType {
  // Without a shell the type is "unknown", which also keeps reload from restarting.
  const network = window.nativeShell?.network.type() ?? 'unknown';
  window.nativeShell?.ui.toast(t('当前网络状态：{0}', networks[network]));
  return network;
}

function reload(): void {
  const network = tellNetwork();
  // A restart without a connection would gain nothing, so then only the toast appears. With "wifi"
  // the app restarts 1500 ms after it.
  if (network !== 'unknown' && network !== 'none')
    setTimeout(() => window.nativeShell?.runtime.restart(), RESTART_AFTER);
}

// The shell shows this page when it cannot load the client.
render(
  html`
    <main class="empty">
      ${icon('wifi-off')}
      <p>${t('啊哦，网络有点小问题，重新刷新一下吧')}</p>
      <button class="button" @click=${reload}>${t('点击刷新')}</button>
    </main>`,
  document.body,
);

addEventListener('error', ({ message }) => window.nativeShell?.ui.alert(JSON.stringify({ message })));
// The shell may be ready before this script runs; if it isn't, its "plusready" event makes up for
// the first message.
if (window.nativeShell) tellNetwork();
else document.addEventListener('plusready', tellNetwork, { once: true });
