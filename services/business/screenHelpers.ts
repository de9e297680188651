import { isAndroid } from '../../app/host';
import { getUrl } from '../../app/rest';
import { router } from '../../app/router';
import { dialog, html, texts } from '../ui';

const t = texts('services', 'screenHelpers');

/** Shows the code by which a document's number can be scanned. */
export function getQRImage(documentNumber: string): void {
  const address = getUrl(router.HTTP_BARCODE_CREATE, { url: documentNumber, _t: Math.random() });
  void dialog({
    kind: 'success',
    title: t('单据条码'),
    content: () => html`<img class="document-code" src=${address} width="250" height="250" alt=${documentNumber} />`,
    buttons: [{ text: t('确定'), value: true, strong: true }],
  });
}

/** Widens an input to its content. */
export function inputWidthAdaption(input?: HTMLInputElement | null, test?: () => boolean): void {
  if (input && (!test || test())) input.style.width = `${input.value.length * 10}px`;
}

/** Android's keyboard may cover the field that it writes into. */
export function scrollIntoView(): void {
  if (isAndroid()) setTimeout(() => document.activeElement?.scrollIntoView({ block: 'nearest' }), 300);
}

/** Handlers that run once, at the next change of the window's size. */
export const winResizeHandlers: (() => void)[] = [];

addEventListener('resize', () => {
  while (winResizeHandlers.length > 0) winResizeHandlers.shift()!();
});
