import { texts } from '../services/ui/texts';

const t = texts('app', 'settings');

/** The settings of one deployment. The build or the server writes them into the index page. */
export interface Settings {
  /** The business server: scheme, host and optional path, without a trailing slash. */
  serviceUrl: string;
  /** The client wears the skin of the suite it belongs to. */
  isMl?: boolean;
  /** Join links open the variant join screen. */
  isDefineJoin?: boolean;
  defineRouters?: {
    /** An outside login page in place of the login popup. */
    login?: string;
    /** Outside pages in place of tab pages. */
    pages?: { path: string; router?: string }[];
  };
  /** Where the relative logos of banks and coupons lie, by server type. */
  staticHosts: PictureHosts;
  /** The same for the pictures of product classes. */
  classPictureHosts: PictureHosts;
  /** Where WeChat names a user to the supplier's official account. */
  weixinLogin: string;
  /** The script with which the Qel host's bridge comes, for hosts that don't bring it themselves. */
  qelBridge: string;
  /** The provider's own pages: what users agree to, and where they get the app. */
  agreements?: { terms: string; privacy: string };
  appPages?: { android?: string; ios?: string };
  /** Where QQ chats in a browser, and as what we come to its Android app. */
  qqChat: { page: string; webSource: string };
  analytics?: { productionKey: string; testKey: string; uploadUrl: string };
  runtime: RuntimeSettings;
}

/** What a deployment sets of them. */
export type GivenSettings = Partial<Omit<Settings, 'runtime'>> & { runtime?: Partial<RuntimeSettings> };

export type ServerType = 'FORMAL' | 'NEW' | 'NEXT';

type PictureHosts = Partial<Record<ServerType, string>>;

export interface RuntimeSettings {
  /** "q9x" is the edition for the maker's cloud ERP. */
  env?: string;
  /** Which of the provider's servers it is: it decides where pictures lie. */
  serverType: ServerType;
  /** Users choose a language. Otherwise all is in Chinese. */
  isOpenMultilingual?: boolean;
  /** Developer messages instead of the fixed texts. The only setting that changes at run time. */
  isDev?: boolean;
  /** What users are told of an unexpected error. */
  errorTips: string;
  /** What they are told where a function isn't open yet. */
  noport: string;
  /** What they are told without a network. */
  netError: string;
  /** Managers print receipts on terminals with a printer. */
  isShowPrint?: boolean;
  /** Notices over orders, and what a manager's list of documents begins with where he prints. */
  pageConfig?: {
    orderDetail?: { agentTips?: string; corpTips?: string };
    orderListManage?: { default?: { orderType?: string; currentNav?: string } };
  };
  /** The home screen's promotions turn, by themselves after so many milliseconds. */
  promotionSwiper?: { autoplay?: number };
  /** Scanned links are told who comes. */
  addLinkParams?: boolean;
  /** New devices begin without the welcome slides. */
  hideWelCome?: boolean;
  /** WeChat users are offered the official account's messages. */
  bindWxUser?: boolean;
  /** A push message is heard. */
  playAudio?: boolean;
  /** Where a partner's own pay page begins. */
  redirectNorvalePay?: string;
  /** Origins besides the server's own whose extension scripts are fetched. */
  extendScriptOrigins?: string[];
}

const defaults: Settings = {
  serviceUrl: location.origin,
  // A server that renders the page says it there.
  isMl: document.body.classList.contains('merolin-content'),
  staticHosts: {},
  classPictureHosts: {},
  weixinLogin: 'https://open.weixin.qq.com/connect/oauth2/authorize',
  qelBridge: 'lib/HvQelBridge.js',
  qqChat: { page: 'https://wpa.qq.com', webSource: '' },
  runtime: {
    serverType: 'FORMAL',
    errorTips: t('好像出了点小问题，请稍后再试'),
    noport: t('该功能暂未开放，敬请期待'),
    netError: t('网络不给力，请检查网络设置后重试'),
    // Native printing reads this record as soon as it is on.
    pageConfig: {},
  },
};

function readSettings(): Settings {
  const written = JSON.parse(document.getElementById('settings')?.textContent || '{}') as GivenSettings;
  return { ...defaults, ...written, runtime: { ...defaults.runtime, ...written.runtime } };
}

export const settings = readSettings();

/** The settings are read before the text tables have come. What the deployment has worded itself stays. */
export function translateSettings(): void {
  const { runtime } = settings;
  for (const name of ['errorTips', 'noport', 'netError'] as const) runtime[name] = t(runtime[name]);
}
