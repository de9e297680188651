import { shell } from '../../../app/host';
import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { session } from '../../../app/session';
import { store } from '../../../app/store';
import { dialog, html, navbar, texts } from '../../../services/ui';

const t = texts('pages', 'aboutDovrik');

/** Taps that come later than this are counted anew. */
const PAUSE = 5000;

/** What helps to find out why a login is stuck. The token is not shown to anybody. */
const SHOWN_KEYS = ['qzudid', 'loginContext', 'cUserName', 'userId'];

/** Says which version this is. Eight taps on the sign show what the device keeps of the login. */
export class AboutDovrikController extends Screen {
  private taps = 0;

  pageInit() {
    this.taps = 0;
  }

  private tap = () => {
    setTimeout(() => {
      this.taps = 0;
    }, PAUSE);
    this.taps += 1;
    if (this.taps < 8) return;
    this.taps = 0;
    void dialog({
      title: t('缓存信息'),
      text: SHOWN_KEYS.map((key) => `${key}:${store.get(key) ?? ''}`).join('\n'),
      buttons: [{ text: t('确定'), value: true, strong: true }],
    });
  };

  view() {
    const native = shell();
    const version = native ? native.runtime.version : t('最新版');
    const device = native ? t('(当前设备号：{0})', session.deviceCode ?? t('(无权限获取该信息)')) : '';
    return html`
      ${navbar({ title: t('关于') })}
      <div class="page-content">
        <div class="about">
          <button class="about-logo" aria-label="Dovrik" @click=${this.tap}><img src="img/logo.svg" alt="" /></button>
          <p>${t('当前版本：')}${version}${device}</p>
        </div>
      </div>`;
  }
}
publish({ AboutDovrikController });
