/*
 * Runs the scanner window: the camera reads a code, the code is tidied and checked, and a second
 * window asks for the count. Camera and covering window exclude each other: opening a window stops
 * the camera, and its closing starts the camera again or leads to the next window. The windows
 * share the shell's storage, through which a typed code comes back and from which the badge is
 * counted. The first drawing must come before the camera starts, because it makes the area that
 * shows the picture.
 */
import type { Camera, ChildView, CodeFormat, NativeShell } from '../../../records/nativeShell';
import { codesOf, isPlainCode, MOST_CODES } from '../../../records/scanCode';
import { codesInShell, TYPED_CODE } from '../../../services/device/codeStorage';
import { shellReady } from '../../../services/device/outside/hostPage';
import { html, icon, render, when } from '../../../services/ui/html';
import { texts } from '../../../services/ui/texts';
import { scanHead } from './scanHead';

const t = texts('pages', 'scanCode');

const FORMATS: CodeFormat[] = ['QR_CODE', 'EAN_13', 'EAN_8', 'CODE_39', 'CODE_93', 'CODE_128'];

/** Scans one barcode after the other, in a web view of its own, without the client around it. */
class Scanner {
  private readonly userName: string;
  private camera?: Camera;
  private isLit = false;
  /** Lies over this one: meanwhile nothing is scanned. */
  private over?: ChildView;

  constructor(private readonly native: NativeShell) {
    this.userName = String(native.views.own.extras.userName);
    this.update();
    void this.start();
  }

  private async start() {
    const area = document.querySelector<HTMLElement>('.scan-area')!;
    try {
      const camera = await this.native.scanner.start(area, (text) => this.read(text), FORMATS);
      // Starting takes a moment, in which the user may have opened another window. The camera is
      // then stopped at once, or it would go on reading underneath.
      if (this.over) camera.stop();
      else this.camera = camera;
    } catch {
      area.textContent = t('无法打开相机，请检查权限，或手动输入条码');
    }
  }

  private stop() {
    this.camera?.stop();
    this.camera = undefined;
    this.isLit = false;
    this.update();
  }

  private async read(text: string) {
    // Stopped first, so that the same barcode isn't read again while the user answers.
    this.stop();
    // Line breaks and quotes are dropped before the check: "AB12" read with its quotes and a line
    // break becomes AB12.
    const code = text.replace(/[\n\r"]/g, '');
    if (isPlainCode(code)) {
      this.askCount(code);
      return;
    }
    const answers = { title: t('提示信息'), buttons: [t('继续扫描')] };
    await this.native.ui.confirm(t('仅支持字母数字类型条码！'), answers);
    void this.start();
  }

  private open(page: string, id: string, closed: () => void, extras?: Record<string, unknown>) {
    if (this.over) return;
    this.stop();
    const url = new URL(page, document.baseURI).href;
    this.over = this.native.views.open({ url, id, extras, isClear: true });
    this.over.on('closed', () => {
      // Has to be cleared before the callback runs: after typing, the callback opens the count
      // window, and open() does nothing while a window is still noted here.
      this.over = undefined;
      closed();
    });
  }

  private askCount(result: string) {
    const { userName, native } = this;
    const goOn = () => {
      // The window may have added a code, so the badge is counted anew.
      this.update();
      if (codesInShell(native).length > MOST_CODES) native.views.own.close();
      else void this.start();
    };
    this.open('scanCode-popup.html', 'inputNumModal', goOn, { result, userName });
  }

  private typeCode() {
    const { storage } = this.native;
    this.open('scanInputCode.html', 'inputCodeModal', () => {
      // Nothing is stored when the user left without typing a code; scanning then goes on. The
      // count window removes the entry, so it isn't found a second time.
      const code = storage.getItem(TYPED_CODE);
      if (code) this.askCount(code);
      else void this.start();
    });
  }

  private async readPicture() {
    const { album, scanner, ui } = this.native;
    // A failed or cancelled choice becomes an empty list. It ends here, and the camera has been
    // running all along.
    const [picture] = await album.choosePicture().catch(() => []);
    if (!picture) return;
    try {
      await this.read(await scanner.readPicture(picture));
    } catch {
      ui.alert(t('无法识别此图片'));
    }
  }

  private switchLight() {
    if (!this.camera) return;
    this.isLit = !this.isLit;
    this.camera.setLight(this.isLit);
    this.update();
  }

  private update() {
    const { isLit, native } = this;
    const leave = () => native.views.own.close();
    // Counts this user's codes only, though the storage may hold those of others.
    const count = codesOf(codesInShell(native), this.userName).length;
    const album = html`<button class="scan-link" @click=${() => this.readPicture()}>${t('相册')}</button>`;
    render(
      html`
        ${scanHead(t('扫描条形码'), leave, album)}
        <main class="scan-area">${t('...载入中...')}</main>
        <footer class="scan-buttons">
          <button class="scan-button" @click=${() => this.typeCode()}><span>${icon('keyboard')}</span>${t('手动输入')}</button>
          <button class="scan-button" aria-pressed=${isLit ? 'true' : 'false'} @click=${() => this.switchLight()}>
            <span>${icon('lightbulb')}</span>${isLit ? t('关灯') : t('开灯')}
          </button>
          <button class="scan-button" @click=${leave}>
            <span>${icon('clipboard-list')}${when(count > 0, () => html`<b class="badge">${count}</b>`)}</span>${t('已选清单')}
          </button>
        </footer>`,
      document.body,
    );
  }
}

void shellReady().then((native) => new Scanner(native));
