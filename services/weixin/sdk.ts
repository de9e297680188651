import { entryParam } from '../../app/entry';
import { isIos, isWeiXin } from '../../app/host';
import { fetchTouristLogin } from '../../app/login/otherLogins';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { store } from '../../app/store';
import type { WechatSdk } from '../../records/chatApps';
import { toast } from '../ui';

const SDK = 'https://res.wx.qq.com/open/js/jweixin-1.2.0.js';

const OPERATIONS = `
  checkJsApi onMenuShareTimeline onMenuShareAppMessage onMenuShareQQ onMenuShareWeibo hideMenuItems showMenuItems
  hideAllNonBaseMenuItem showAllNonBaseMenuItem translateVoice startRecord stopRecord onRecordEnd playVoice pauseVoice
  stopVoice uploadVoice downloadVoice chooseImage previewImage uploadImage downloadImage getNetworkType openLocation
  getLocation hideOptionMenu showOptionMenu closeWindow scanQRCode chooseWXPay openProductSpecificView addCard chooseCard
  openCard`;

interface Ticket {
  appId: string;
  timestamp: number;
  nonceStr: string;
  signature: string;
}

/** An iPhone checks the signature for the address with which the page was loaded, other phones for the present one. */
const loadedAt = location.href;

function loadSdk(): Promise<WechatSdk | undefined> {
  return new Promise((resolve) => {
    if (window.wx) return resolve(window.wx);
    const script = document.createElement('script');
    script.src = SDK;
    script.addEventListener('load', () => resolve(window.wx));
    script.addEventListener('error', () => resolve(undefined));
    document.head.append(script);
  });
}

/** Answers whether the SDK got its configuration. */
async function configure(): Promise<boolean> {
  const debug = entryParam('wxdebug') !== '';
  const tell = (text?: string) => debug && toast(text, 'error');
  const [wx, reply] = await Promise.all([
    loadSdk(),
    rest.getJSON<Ticket | null>({
      url: router.HTTP_COMMON_GETJSAPITICKET,
      params: { pageUrl: (isIos() ? loadedAt : location.href).split('#')[0] },
      error: ({ message }) => tell(message),
    }),
  ]);
  if (!wx || reply?.code !== 200 || !reply.data) return false;
  const { appId, timestamp, nonceStr, signature } = reply.data;
  wx.config({ debug, appId, timestamp, nonceStr, signature, jsApiList: OPERATIONS.trim().split(/\s+/) });
  wx.error((failure) => tell(JSON.stringify(failure)));
  return true;
}

let configured = false;
let configuring: Promise<boolean> | undefined;

export const isWxConfigured = (): boolean => configured;

/** Lets this page use WeChat's scanner, pictures and location. Once is enough; a failure is tried again. */
export async function initWxConfig(): Promise<void> {
  if (!isWeiXin() || configured) return;
  configuring ??= configure().finally(() => {
    configuring = undefined;
  });
  configured = await configuring;
}

/** A visitor of a company's address may scan before he logs in: a tourist's login speaks for him. */
export async function prepareVisit(): Promise<void> {
  const key = entryParam('comKey');
  if (!isWeiXin() || !key) return;
  if (!session.context) {
    // A login that is about to be resumed brings the configuration itself.
    if (session.token || store.get('qztoken')) return;
    const login = await fetchTouristLogin(key);
    // Meanwhile he may have logged in himself.
    if (!login || session.token) return;
    const tourist = login.detail[0]!;
    session.isSingleBiz = tourist.bizMode === 1 || tourist.bizMode === 3;
    session.token = login.token;
    session.context = tourist;
  }
  await initWxConfig();
}
