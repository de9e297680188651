/*
 * Draws a form for typing a barcode and hands the result over through the shell's storage.
 * Confirming stores the tidied text under TYPED_CODE and closes the window; the scanner reads it
 * once the window is closed. Leaving by the other buttons stores nothing.
 */
import type { NativeShell } from '../../../records/nativeShell';
import { TYPED_CODE } from '../../../services/device/codeStorage';
import { shellReady } from '../../../services/device/outside/hostPage';
import { html, icon, render, when } from '../../../services/ui/html';
import { texts } from '../../../services/ui/texts';
import { UNSEEN } from '../../../services/ui/typedNumber';
import { scanHead } from './scanHead';

const t = texts('pages', 'scanInput');

/** Lets the user type a code that can't be scanned. */
function askCode({ storage, views: { own } }: NativeShell): void {
  let code = '';
  const leave = () => own.close();
  const type = (text: string) => {
    code = text;
    draw();
  };
  const keep = (event: Event) => {
    // Submitting a form would otherwise load the page anew.
    event.preventDefault();
    // Chinese keyboards write wide digits.
    const typed = code.replace(UNSEEN, '').normalize('NFKC').trim();
    // The wide "ＡＢ１２ " has become "AB12" by now. Text of blanks alone ends up empty and isn't
    // stored, so confirming it is the same as leaving.
    if (typed) storage.setItem(TYPED_CODE, typed);
    leave();
  };
  // The keyboard follows the text: "" and "12" count as numbers and ask for digits, "12A" is NaN
  // and asks for letters.
  const draw = () =>
    render(
      html`
        ${scanHead(t('输入条形码'), leave)}
        <form class="scan-form" @submit=${keep}>
          <label class="scan-field">
            <input
              inputmode=${Number.isNaN(Number(code)) ? 'text' : 'numeric'}
              autocomplete="off"
              autofocus
              placeholder=${t('请输入条形码')}
              .value=${code}
              @input=${(event: Event) => type((event.target as HTMLInputElement).value)}
            />
            ${when(code, () => html`<button type="button" class="scan-link" aria-label=${t('清空')} @click=${() => type('')}>${icon('x')}</button>`)}
          </label>
          <div class="scan-choice">
            <button type="button" class="button soft" @click=${leave}>${t('切换扫码')}</button>
            <button class="button">${t('确定')}</button>
          </div>
        </form>`,
      document.body,
    );
  draw();
}

void shellReady().then(askCode);
