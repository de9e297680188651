/*
 * Keeps one dialog open while the shell reports the network type as `none` or `unknown`. The
 * shell's `network` event and the retry button both run `check`, which opens or closes it.
 */
import type { NativeShell } from '../../records/nativeShell';
import { empty, html, icon, type Layer, openLayer, texts } from '../ui';

const t = texts('services', 'network');

let popup: Layer | undefined;

/** Tells the user while the phone has no network. */
export function watchNetwork(native: NativeShell): void {
  const check = () => {
    if (!['none', 'unknown'].includes(native.network.type())) popup?.close();
    else popup ??= openPopup();
  };
  const openPopup = () =>
    openLayer(
      'dialog',
      () => html`
        <div class="dialog popup-network">
          ${empty({
            icon: icon('wifi-off'),
            text: t('网络不给力'),
            action: html`<button class="button" @click=${check}>${t('点击重试')}</button>`,
          })}
        </div>`,
      {
        name: t('网络不给力'),
        fixed: true,
        isMessage: true,
        // Without this reset `??=` would keep the closed layer, and the next loss of network would
        // show nothing.
        closed: () => {
          popup = undefined;
        },
      },
    );
  native.on('network', check);
}
