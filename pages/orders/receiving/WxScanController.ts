/*
 * Takes a delivery number from the link, typed input or a scan, and opens the receiving page if
 * something can still be signed for. preprocess first makes sure there is a login, as a visitor if
 * need be. Every number then goes through check, which asks isEnabled whether the supplier allows
 * such signatures before it asks the server about the delivery.
 */
import { entryParam } from '../../../app/entry';
import { isWeiXin } from '../../../app/host';
import { visitorLogin } from '../../../app/login/otherLogins';
import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { forgetStoredLogin, isLoggedIn } from '../../../app/session';
import { loadFunctionOptions } from '../../../app/tenant';
import { open } from '../../../app/views';
import type { ReceivingNote } from '../../../records/receivingNote';
import { scan } from '../../../services/device/scan';
import { busy, empty, html, icon, navbar, oneAtATime, searchBar, texts, toast } from '../../../services/ui';
import { plainCode } from '../../../services/ui/typedNumber';
import { initWxConfig } from '../../../services/weixin/sdk';

const t = texts('pages', 'wxScan');

/** Lets somebody who has no account sign for a delivery whose number he holds in his hand. */
export class WxScanController extends Screen {
  /**
   * As typed, with any spaces; view derives the number to be checked from it.
   */
  private number = '';
  /** Whether the supplier's options are there: they say if he takes such signatures. */
  private options?: Promise<boolean>;

  /** Who is logged in signs in his own name: a scanned link doesn't log him out. */
  async preprocess(content: HTMLElement, url: string, next: (content: HTMLElement) => void) {
    // The address itself goes before the parameters the app was entered with. The screen opens
    // when next is called, so without a comKey or after a failed visitor login it stays closed.
    const comKey = new URLSearchParams(url.split('?')[1]).get('comKey') || entryParam('comKey');
    if (isLoggedIn()) next(content);
    else if (!comKey) toast(t('链接中没有企业信息！'), 'tips');
    else if (await visitorLogin(comKey)) {
      forgetStoredLogin();
      next(content);
    }
  }

  pageInit({ query }: Page) {
    // Loaded anew for each page and not awaited here; isEnabled waits for it when the answer is
    // needed.
    this.options = loadFunctionOptions();
    this.number = '';
    void initWxConfig();
    const number = query.oid || entryParam('oid');
    // Within WeiXin a number from the link is neither filled in nor checked.
    if (!number || isWeiXin()) return;
    this.number = number;
    void this.check(number);
  }

  private async isEnabled(): Promise<boolean> {
    // Loads again if an earlier failure has cleared the promise. Without that clearing, each later
    // try would get the same failed result until the page is opened anew.
    this.options ??= loadFunctionOptions();
    if (!(await busy(this.options))) {
      this.options = undefined;
      toast(t('加载失败，请稍后再试'), 'tips');
      return false;
    }
    // Read after the options have arrived, since it has no reliable value before. Anything but
    // true counts as off.
    const isOn = option('EXTERNALSCANRECEIVE') === true;
    if (!isOn) toast(t('该企业未启用社会人签收！'), 'tips');
    return isOn;
  }

  private readonly check = oneAtATime(async (deliveryNo: string) => {
    const { page } = this;
    // An empty number ends here without a message and without a request.
    if (!deliveryNo || !(await this.isEnabled())) return;
    const reply = await busy(
      rest.getJSON<ReceivingNote | null>({
        url: router.HTTP_SIGNIN_GETNEWRECEIVE,
        params: { deliveryNo },
        isAwaited: true,
        error: ({ message }) => toast(message, 'tips'),
      }),
    );
    // Nothing opens if the request failed or the user has moved to another page while waiting.
    if (!reply || page !== this.page) return;
    // Covers a reply without data, without lines or with an empty list; in each case there is
    // nothing to sign for.
    if (!reply.data?.receivingNoteDetails?.length) toast(t('该发货单无可签收的商品！'), 'tips');
    else await open(`pages/reviceOrder.html?deliveryNo=${encodeURIComponent(deliveryNo)}`);
  });

  /**
   * Asks isEnabled before the camera is used, so nobody scans in vain. check asks it again, but
   * the options are there by then. It is wrapped apart from check, because it calls check while
   * still running itself.
   */
  private readonly scan = oneAtATime(async () => {
    if (!(await this.isEnabled())) return;
    if (!isWeiXin()) {
      toast(t('请在微信环境中使用！'), 'tips');
      return;
    }
    const text = await scan(() => toast(t('扫码失败！[wx:fail]'), 'error'));
    if (text) await this.check(text);
  });

  view() {
    // The field keeps the text as typed, while the button and the enter key use this plain form.
    // If nothing is left of it, the button is disabled.
    const number = plainCode(this.number.trim());
    const typed = (text: string) => {
      this.number = text;
      this.update();
    };
    const check = () => this.check(number);
    return html`
      ${navbar({ title: t('扫码中心'), back: !this.page.query.noback })}
      ${searchBar({ value: this.number, placeholder: t('请输入'), typed, entered: check })}
      <div class="page-content">
        ${empty({
          icon: icon('scan-line'),
          text: t('扫描或输入发货单号，即可签收'),
          action: html`<button class="button soft" @click=${this.scan}>${t('扫码')}</button>`,
        })}
      </div>
      <footer class="bottom-bar">
        <button class="button wide" ?disabled=${!number} @click=${check}>${t('确定')}</button>
      </footer>`;
  }
}
publish({ WxScanController });
