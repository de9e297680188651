/*
 * Draws a dialog with a barcode and its count, and adds both to the shell's stored list when the
 * user confirms. Barcode and user name come in as extras of the window. Cancelling closes it
 * without storing anything; the scanner underneath goes on once it is closed.
 */
import type { NativeShell } from '../../../records/nativeShell';
import { addCode } from '../../../records/scanCode';
import { codesInShell, keepInShell, TYPED_CODE } from '../../../services/device/codeStorage';
import { shellReady } from '../../../services/device/outside/hostPage';
import { html, render } from '../../../services/ui/html';
import { texts } from '../../../services/ui/texts';
import { CodeCount } from '../CodeCount';

const t = texts('pages', 'scanCount');

/** Asks how many there shall be of a code and keeps it. It lies over the scanner. */
function askCount(native: NativeShell): void {
  const { own } = native.views;
  const [barcode, userName] = [String(own.extras.result), String(own.extras.userName)];
  // The arrow looks up draw only when the count changes; draw itself is declared further down.
  const field = new CodeCount(() => draw());
  let isKept = false;
  const keep = () => {
    // The window may take a moment to close.
    if (isKept) return;
    // The list is read at the tap, so the code joins what is stored at that moment.
    keepInShell(native, addCode(codesInShell(native), { barcode, count: field.count, userName }));
    isKept = true;
    own.close();
  };
  const draw = () =>
    render(
      html`
        <div class="layer open">
          <main class="dialog">
            <div class="dialog-body">
              <h1 class="scan-result">${barcode}</h1>
              ${field.view()}
            </div>
            <div class="dialog-buttons">
              <button class="dialog-button" @click=${() => own.close()}>${t('取消')}</button>
              <button class="dialog-button strong" @click=${keep}>${t('加入清单')}</button>
            </div>
          </main>
        </div>`,
      document.body,
    );
  // The typed code has arrived here as the barcode. Left in storage, it would turn up again when
  // the user next closes the typing window without a code.
  native.storage.removeItem(TYPED_CODE);
  draw();
}

void shellReady().then(askCount);
