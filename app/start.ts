import { dialog, html, type Layer, nothing, openLayer, slides, texts } from '../services/ui';
import { startAnalytics } from './analytics';
import { pollBroadcast } from './broadcast';
import { device, outsideAddress } from './device';
import { getUDID } from './deviceId';
import { demoWanted, entryParam, passOnEntry } from './entry';
import { isAndroid, isApp, isWeiXin } from './host';
import { chooseDemoAccount } from './login/demoAccounts';
import { toLogin } from './login/gate';
import { installLoginPopup } from './login/LoginPopup';
import {
  checkWXLogin,
  demoLogin,
  forgetPwdFunc,
  joinPage,
  memberLogin,
  openEntryPage,
  outLogin,
  resumeLogin,
  toOutsideLogin,
} from './login/otherLogins';
import { startTexts } from './multilingual';
import { fetchMissingPictures } from './pictures';
import { passOn } from './providerForm';
import { getUrl, onReply } from './rest';
import { router } from './router';
import type { PageQuery } from './Screen';
import { eraseLogin, goesOn, reopenEntry, session, takeLinkToken } from './session';
import { settings } from './settings';
import { catchHistoryBack, pressBack } from './shell/backKey';
import { initApp } from './shell/tabs';
import { changeTheme } from './shell/themes';
import { store } from './store';
import { loadBizsFunctionOptions, loadFunctionOptions, reloadMessageCount } from './tenant';
import { mainViewReady, open } from './views';

const t = texts('app', 'start');

const OPTIONS_PERIOD = 600_000;

const welcomeSlides = () => [
  { picture: 'welcomescreen-picture1', title: t('随时订货'), text: t('商品、价格、库存，一目了然') },
  { picture: 'welcomescreen-picture2', title: t('全程跟踪'), text: t('发货到收货，每一步都清楚') },
  { picture: 'welcomescreen-picture3', title: t('轻松对账'), text: t('订单、付款、返利，笔笔有数') },
];

/** Three slides on the first start. Settles when they close. */
function welcome(): Promise<void> {
  store.set('systemUsed', true);
  return new Promise((resolve) => {
    const close = () => layer.close();
    const enter = html`<button class="button welcome-enter" @click=${close}>${t('立即进入')}</button>`;
    const pictures = welcomeSlides().map(
      ({ picture, title, text }, index, all) => html`
        <img src="img/${picture}.svg" alt="" />
        <div class="welcome-text">
          <h2>${title}</h2>
          <p>${text}</p>
          ${index === all.length - 1 ? enter : nothing}
        </div>`,
    );
    const view = () => html`
      <div class="popup welcome">
        ${slides(pictures)}<button class="welcome-skip" @click=${close}>${t('跳过')}</button>
      </div>`;
    const layer: Layer = openLayer('popup', view, { closed: resolve });
  });
}

/** Offers a demo instead of the login that the last start left behind. */
async function enterDemo(industriesAtOnce: boolean): Promise<void> {
  store.set('systemUsed', true);
  session.token = store.get('qztoken');
  // A user who could not be logged out stays logged in.
  if (session.token && !(await outLogin()) && (await resumeLogin())) return;
  toLogin();
  // A company's own address offers no demo.
  if (!industriesAtOnce && entryParam('comKey')) return;
  const key = await chooseDemoAccount(industriesAtOnce);
  if (key) await demoLogin(key);
}

/** Decides how this start gets its login. */
export async function execCheckedLogined(): Promise<void> {
  if (demoWanted() && !goesOn()) {
    await enterDemo(demoWanted() === '#agentDemo');
  } else if (!(await resumeLogin())) {
    if (settings.defineRouters?.login) toOutsideLogin();
    else await checkWXLogin();
  }
}

export async function welcomeScreenFunc(): Promise<void> {
  await welcome();
  await execCheckedLogined();
}

/** A payment page opened in another browser only hands over to the payment channel. */
async function handOverPayment(): Promise<void> {
  // There is nothing else on the screen: the reason stays.
  const tell = (text?: string) =>
    dialog({ kind: 'error', text, buttons: [{ text: t('知道了'), value: true, strong: true }] });
  const qrCode = entryParam('alipayQR');
  if (qrCode) {
    const address = outsideAddress(qrCode);
    if (address) location.href = address;
    else await tell(t('支付链接无效，请重新发起支付!'));
    return;
  }
  const address = getUrl(router.HTTP_BASE_NEWONLINEPAY4ALIPAY, {
    iPaymentVoucherId: entryParam('iPaymentVoucherId'),
    corpCyberBankId: entryParam('iCyberbankId'),
    token: session.token,
  });
  const problem = await passOn(address);
  if (problem) await tell(problem);
}

/** Screens that the address asks for before any login. Answers whether one opened. */
async function openRedirect(target: string): Promise<boolean> {
  if (target === 'wxScan') return openEntryPage('pages/wxScan.html');
  // He came to get a login, and has it.
  if (goesOn()) return false;
  if (target === 'regist') return openEntryPage('pages/registerNew.html');
  if (target === 'join') return openEntryPage(`${joinPage()}?${passOnEntry()}`);
  return target === 'forgetPwd' && forgetPwdFunc();
}

/** Chooses between the entry cases of the address, the stored login, the welcome slides and the login popup. */
async function enter(): Promise<void> {
  const redirect = entryParam('_redirect');
  if (location.href.includes('/pages/paymentTips.html?')) {
    const token = entryParam('token');
    // A user who isn't logged in comes back from the provider with this login.
    if (token) takeLinkToken(token);
    store.set('systemUsed', true);
    if (!isWeiXin()) {
      if (token) session.token = token;
      await handOverPayment();
      return;
    }
    // The token stays out of the page's own address, which is counted among the page views.
    const query = Object.fromEntries(new URLSearchParams(location.search));
    void mainViewReady().then(() => open('pages/paymentTips.html', query));
  }
  const paid = entryParam('outer_trade_no');
  if (paid) {
    const address = `pages/orderStatus-pay.html?cPayNo=${encodeURIComponent(paid)}`;
    void mainViewReady().then(() => open(address, { noback: true }));
    // Who returns here after another payment isn't shown this one.
    const entry = new URL(location.href);
    entry.searchParams.delete('outer_trade_no');
    history.replaceState(null, '', entry);
  }
  if (redirect || location.pathname.includes('tplogin')) store.set('systemUsed', true);
  if (redirect && (await openRedirect(redirect))) return;

  void changeTheme();
  if (!(await memberLogin())) return;
  if (store.get('systemUsed') || settings.runtime.hideWelCome) await execCheckedLogined();
  else await welcomeScreenFunc();
}

/** Links stand in texts from the server: they lead out of the client, never away from it. The phone itself dials. */
function followLink(event: MouseEvent): void {
  const link = (event.target as Element).closest<HTMLAnchorElement | HTMLAreaElement>('a[href], area[href]');
  if (!link || /^(tel|sms):$/.test(link.protocol)) return;
  event.preventDefault();
  const address = outsideAddress(link.getAttribute('href')!);
  if (address) device.openWebView(address);
}

export async function start(): Promise<void> {
  onReply.sessionEnded = () => void checkWXLogin();
  onReply.passwordRecovery = (query) => void forgetPwdFunc(query as PageQuery);
  document.addEventListener('themeChange', () => void changeTheme());
  document.addEventListener('messageChange', () => void reloadMessageCount());
  document.addEventListener('backEvent', pressBack);
  document.addEventListener('click', followLink);
  fetchMissingPictures();

  getUDID();
  startAnalytics();
  await startTexts();
  initApp(false);
  installLoginPopup();
  document.body.classList.toggle('nativeApp', isApp());
  document.body.classList.toggle('weixinView', isWeiXin());
  document.body.classList.toggle('merolin-content', settings.isMl === true);
  if (isWeiXin() && isAndroid()) catchHistoryBack();
  setInterval(() => {
    if (!session.token) return;
    void loadFunctionOptions();
    void loadBizsFunctionOptions();
  }, OPTIONS_PERIOD);
  pollBroadcast();
  if (!goesOn()) {
    // Nobody works under this address any more: it counts again.
    reopenEntry();
    if (location.pathname.includes('qellogin') && entryParam('code')) eraseLogin();
  }
  await enter();
}
