/*
 * Builds the address of a barcode picture for a document number and opens a dialog whose image
 * loads from that address.
 */
import { getUrl } from '../../app/rest';
import { router } from '../../app/router';
import { dialog, html, texts } from '../ui';

const t = texts('services', 'documentCode');

/** Shows the code by which a document's number can be scanned. */
export function getQRImage(documentNumber: string): void {
  // The random `_t` makes each address a new one, so the browser doesn't answer with a cached
  // picture.
  const address = getUrl(router.HTTP_BARCODE_CREATE, { url: documentNumber, _t: Math.random() });
  void dialog({
    kind: 'success',
    title: t('单据条码'),
    content: () => html`<img class="document-code" src=${address} width="250" height="250" alt=${documentNumber} />`,
    buttons: [{ text: t('确定'), value: true, strong: true }],
  });
}
