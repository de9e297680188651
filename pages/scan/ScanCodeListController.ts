/*
 * Shows the scanned barcodes, lets the user set counts, pick among SKUs and remove codes, and
 * orders the list. The codes live twice: in a field that the view draws, and in the store behind
 * readCodes and changeCodes. Edits go through change(), which updates both, while load() replaces
 * the drawn list with the stored one. New codes come from a scanner window in the app, or from a
 * loop of single scans in WeChat. Ordering first asks the server for the SKUs of codes that need
 * it, then sorts again and sends the lines.
 */
import { isWeiXin, shell } from '../../app/host';
import { checkTourist } from '../../app/login/otherLogins';
import { option } from '../../app/options';
import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { Screen } from '../../app/Screen';
import { orderingFor } from '../../app/session';
import { currentPage } from '../../app/views';
import type { ChildView } from '../../records/nativeShell';
import {
  addCode,
  type CodeSku,
  countCodes,
  MOST_CODES,
  pickSku,
  resolveCodes,
  type ScanCode,
  sortCodes,
} from '../../records/scanCode';
import { changeCodes, readCodes, scanningUser } from '../../services/business/codeList';
import { openCodeScanner } from '../../services/device/views';
import { orderAtOnce } from '../../services/goods/orderRequests';
import { totalBar } from '../../services/goods/totalBar';
import {
  confirm,
  empty,
  guard,
  html,
  icon,
  navbar,
  oneAtATime,
  repeat,
  showError,
  texts,
  toast,
} from '../../services/ui';
import { chooseCodeSku } from './chooseCodeSku';
import { codeRow } from './codeRow';
import { scanInWechat } from './scanInWechat';

const t = texts('pages', 'scanCodeList');

/** The barcodes that the dealer has scanned on this phone: he orders them all at once. */
export class ScanCodeListController extends Screen {
  private codes: ScanCode[] = [];
  /** The count that is a field, as it is typed. */
  private typed?: Pick<ScanCode, 'barcode'> & { text: string };
  private scanner?: ChildView;

  private readonly scan = oneAtATime(() => this.scanCodes());
  private readonly settle = oneAtATime(() => this.order());

  pageInit() {
    this.codes = [];
    this.typed = undefined;
    if (this.page.query.autoOpen) void this.scanFirst();
  }

  /**
   * pageInit only empties the list; here it is filled from the store.
   */
  afterFromPageBack() {
    void this.load();
  }

  private async load() {
    this.codes = await readCodes();
    // The count may be another one by now.
    this.typed = undefined;
    this.update();
  }

  /** Shows the change at once; the phone keeps it meanwhile. */
  private change(change: (codes: ScanCode[]) => ScanCode[]) {
    // The same function goes to changeCodes as well, so it has to work from its argument alone and
    // not from this.codes.
    this.codes = change(this.codes);
    this.update();
    void changeCodes(change);
  }

  private async scanFirst() {
    // Asks the store, because pageInit has just emptied this.codes. Outside the app and WeChat
    // nothing happens, so opening the page there shows no hint.
    if ((await readCodes()).length === 0 && (shell() || isWeiXin())) await this.scan();
  }

  private async scanCodes() {
    if (this.codes.length >= MOST_CODES) toast(t('请先对已扫描的商品进行结算'), 'tips');
    else if (shell()) {
      // It adds to what is stored, which may have come from an earlier version.
      await changeCodes((codes) => codes);
      this.openScanner();
    } else if (isWeiXin()) await this.scanOneAfterTheOther();
    else toast(t('请在App中或微信中使用！'), 'tips');
  }

  private openScanner() {
    const userName = scanningUser();
    // One scanner window at a time, and none without a user, whose name goes along with the
    // window.
    if (this.scanner || !userName) return;
    this.scanner = openCodeScanner(userName);
    this.scanner.on('closed', () => {
      // Cleared so that the next tap can open a scanner again. The window writes to the store on
      // its own, hence the reload.
      this.scanner = undefined;
      void this.load();
    });
  }

  private async scanOneAfterTheOther() {
    const { page } = this;
    const userName = scanningUser();
    // Goes on until the user wants no more, leaves the page or the list is full.
    while (userName && currentPage() === page && this.codes.length <= MOST_CODES) {
      const scanned = await scanInWechat();
      // Scanning and asking for the count take time. If another user is signed in by then, the
      // code is dropped instead of being kept under the wrong name.
      if (!scanned || userName !== scanningUser()) return;
      // A field left open for this same barcode would go on showing its old text over the new
      // count.
      this.typed = undefined;
      this.change((codes) => addCode(codes, { ...scanned, userName }));
    }
  }

  private openField({ barcode, count }: ScanCode) {
    this.typed = { barcode, text: String(count) };
    this.update();
  }

  private enter({ barcode }: ScanCode, text: string) {
    if (this.typed?.barcode === barcode) this.typed.text = text;
    // Empty text is 0 and letters are NaN, so neither reaches the list. Replacing 12 by 5 passes
    // through "": the field is empty while the list still has 12, then "5" sets it to 5.
    const count = Number(text);
    if (count > 0) this.change((codes) => codes.map((code) => (code.barcode === barcode ? { ...code, count } : code)));
    else this.update();
  }

  /** Without a count the last one holds. */
  private leaveField({ barcode }: ScanCode) {
    const code = this.codes.find((one) => one.barcode === barcode);
    // Opening the field anew writes the list's count into it: emptied from 12 and left, it shows
    // 12 again.
    if (code && this.typed?.barcode === barcode) this.openField(code);
  }

  private remove({ barcode }: ScanCode) {
    this.change((codes) => codes.filter((code) => code.barcode !== barcode));
  }

  private async choose({ barcode, chooseSource = [] }: ScanCode) {
    // No SKU comes back when the sheet is closed without a choice, and the code stays as it was.
    const sku = await chooseCodeSku(chooseSource);
    if (sku) this.change((codes) => pickSku(codes, barcode, sku));
  }

  private async order() {
    if (checkTourist()) return;
    const { barcodes } = this.sorted();
    if (barcodes.length > 0 && !(await this.findSkus(barcodes))) return;
    // findSkus has replaced this.codes, so the errors and lines have to be worked out again; those
    // of the first sorting would lack the SKUs just found.
    const { hasErrors, lines } = this.sorted();
    if (hasErrors && !(await this.goesOnWithout())) return;
    if (lines.length === 0) toast(t('结算条码均有问题，请核对！'), 'tips');
    else await orderAtOnce(lines);
  }

  private sorted = () => sortCodes(this.codes, option('OPENAUXUNIT') === true);

  private goesOnWithout(): Promise<boolean> {
    const answers = { ok: t('继续提交'), cancel: t('我再改改') };
    return confirm(t('扫描到的条码部分有问题，是否继续提交？'), answers);
  }

  /** Asks which SKUs carry the codes. Answers false when that is not known, or nobody waits for it any more. */
  private async findSkus(barcodes: string[]): Promise<boolean> {
    const { page } = this;
    const reply = await rest.postData<Record<string, CodeSku[] | null> | null>({
      url: router.HTTP_ORDER_GENERATEORDERBYBARCODES,
      params: { params: barcodes },
      showPreloader: true,
      isRead: true,
      error: showError,
    });
    if (!reply || currentPage() !== page) return false;
    const skus = new Map(Object.entries(reply.data ?? {}));
    // Each code that was asked for gets an entry, even when the reply leaves it out or has null.
    // For A1 and B2 with the reply {A1: [sku], B2: null}, B2 gets an empty list, so that
    // resolveCodes hears about it too.
    const found = new Map(barcodes.map((barcode) => [barcode, skus.get(barcode) ?? []]));
    this.change((codes) => resolveCodes(codes, found, t('未找到该商品！')));
    return true;
  }

  view() {
    const { codes } = this;
    const { kinds, pieces } = countCodes(codes);
    const scan = html`
      <button class="navbar-link" aria-label=${t('扫描条形码')} @click=${this.scan}>${icon('scan-line')}</button>`;
    return html`
      ${navbar({ title: t('扫码订'), note: orderingFor(), right: scan })}
      <div class="page-content">${codes.length > 0 ? this.rows() : this.nothingScanned()}</div>
      ${totalBar({
        note: html`<b class="scan-count">${t('{0}种{1}件', kinds, kinds > 0 ? pieces.toFixed(2) : 0)}</b>`,
        button: { text: t('去结算'), tapped: this.settle, disabled: kinds === 0 },
      })}`;
  }

  private nothingScanned() {
    return empty({
      icon: icon('scan-barcode'),
      text: t('还没有扫描商品'),
      action: html`<button class="button soft" @click=${this.scan}>${t('扫描条形码')}</button>`,
    });
  }

  private rows() {
    const { codes } = this;
    const row = (code: ScanCode) => {
      const typed = this.typed?.barcode === code.barcode ? this.typed.text : undefined;
      // A row depends on its code object and on the typed text. A changed code must therefore be a
      // new object, as enter() makes it, and not the old one altered in place.
      return guard([code, typed], () =>
        codeRow(code, {
          typed,
          openField: () => this.openField(code),
          enter: (text) => this.enter(code, text),
          leave: () => this.leaveField(code),
          choose: () => this.choose(code),
          remove: () => this.remove(code),
        }),
      );
    };
    return html`<div class="card">${repeat(codes, ({ barcode }) => barcode, row)}</div>`;
  }
}
publish({ ScanCodeListController });
