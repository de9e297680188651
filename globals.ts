/*
 * Gathers functions and state from all over the client into a few global objects, and puts them on
 * window as soon as the module is evaluated. Most entries are plain references to imported
 * functions. Values that change while the client runs are getters instead, so a script reads the
 * present state and not that of the start. Two of them also have setters, which write through to
 * the shared state. The string methods at the end are installed before the globals are handed
 * over.
 */
import { doLogin } from './app/afterLogin';
import { reportLogin } from './app/analytics';
import { cache } from './app/cache';
import { serverAddress } from './app/device';
import { getDeviceInfo, getUDID } from './app/deviceId';
import * as host from './app/host';
import { loadMobileCountry, validMobile } from './app/login/countries';
import { DemoPicker } from './app/login/demoAccounts';
import { loginPopup } from './app/login/gate';
import { dualAuthentication, execLogin } from './app/login/login';
import * as logins from './app/login/otherLogins';
import * as mult from './app/multilingual';
import { options } from './app/options';
import { controllerClasses } from './app/pageLoader';
import { maskPrices } from './app/reply';
import { getUrl, isLoading, setHttpHeader } from './app/rest';
import { mapping } from './app/routeMapping';
import { fillSlots, router } from './app/router';
import { isDemoLogin, isLoggedIn, session, status } from './app/session';
import { settings } from './app/settings';
import { backStatus } from './app/shell/backKey';
import { initApp, showTab } from './app/shell/tabs';
import { execCheckedLogined, welcomeScreenFunc } from './app/start';
import { store } from './app/store';
import { loadBizsFunctionOptions, loadFunctionOptions } from './app/tenant';
import { clearUrlCache, urlCache } from './app/urlCache';
import { getGUID, getUrlParam, isPlainObject, removeLinkNode } from './app/utils';
import { back, open } from './app/views';
import { qzFormatDate } from './records/date';
import { FloatCalc } from './records/decimal';
import { qzmodels } from './services/business/insteadOrder';
import { bridge } from './services/device/bridge';
import { getDistance } from './services/device/distance';
import { frameReDirect, frames, showPaid } from './services/device/frames';
import { getMactPrintPid, plusReady } from './services/device/hardware';
import { getLocation } from './services/device/location';
import { initPlusReady, messageTimer } from './services/device/nativeStart';
import { openLink } from './services/device/openLink';
import { checkMainViewPushMsg, playAudio } from './services/device/push';
import { scanCallBack } from './services/device/scan';
import { isUploading, uploadPaper } from './services/device/upload';
import { checkVersion } from './services/device/version';
import { openedView, openNewView, openWebView } from './services/device/views';
import { localPrint, printData } from './services/printing/localPrint';
import { appContext } from './services/scripts/appContext';
import * as loader from './services/scripts/loader';
import * as forScripts from './services/scripts/operations';
import { qzcommon } from './services/scripts/qzcommon';
import { extend, isArray, isJson, jsLoaded, removeScriptNode, styleOnload } from './services/scripts/utils';
import { statistics } from './services/statistics';
import { hideToast, monthSelect, type ToastKind, toast } from './services/ui';
import { bindUserOpenId, wxBindUser } from './services/weixin/binding';
import { wxTask } from './services/weixin/entry';
import { execWxTask } from './services/weixin/messageTask';
import { initWxConfig, isWxConfigured } from './services/weixin/sdk';

/**
 * The names by which tenant scripts and the hosts know the client.
 * Our own code imports what it needs.
 */
const vn = {
  router: Object.assign({ mapping }, router),
  cache: { ...cache, showLogin: () => loginPopup.open() },
  confirm: forScripts.askFirst,
  // The session is asked at the call, not when this object is built, so a change of hidePrice
  // counts from the next call on.
  dataLoop: <T>(value: T) => maskPrices(value, session.hidePrice),
  utils: {
    getUrlParam,
    getGUID,
    extend,
    isArray,
    isPlainObject,
    isJson,
    jsLoaded,
    styleOnload,
    removeLinkNode,
    removeScriptNode,
    FloatCalc,
    qzFormatDate,
    validMobile,
    nativeAjax: forScripts.nativeAjax,
    CookieParser: { setCookie: store.setCookie },
    toAbsURL: serverAddress,
    // The same masking as dataLoop with the same session flag, but with false as the third
    // argument of maskPrices.
    FormatHidePrice: <T>(value: T) => maskPrices(value, session.hidePrice, false),
  },
  native: {
    isApp: host.isApp,
    isAndroid: host.isAndroid,
    isIphoneX: host.isIphoneX,
    isWeiXin: host.isWeiXin,
    isWxMiniProgram: host.isWxMiniProgram,
    isAlipayMiniProgram: host.isAlipayMiniProgram,
    isQelApp: host.isQelApp,
    ...bridge,
    localStorage: store,
    localPrint,
    getDeviceInfo,
    getUDID,
    wxTask,
    scanCallBack,
    getLocation,
    getDistance,
    checkVersion,
    openWebView,
    openNewView,
    // A getter, because the opened view is another one from time to time. The spread of bridge
    // above fixes its values once, and the entries written after it win over the bridge's own of
    // the same name.
    get openw() {
      return openedView();
    },
    initPlusReady,
    frames,
    frameReDirect,
  },
  print: {
    plusReady,
    getMactPrintPid,
    printData,
  },
  // Asks for the timer at each read; a plain value would keep whatever it was when this object was
  // built.
  get loadMsgInterval() {
    return messageTimer();
  },
  mult: {
    isOpenMultilingual: mult.isMultilingual(),
    loadMultResource: mult.loadTexts,
    getLangCode: mult.getLangCode,
    getLocaleResource: mult.getLocaleResource,
    getLocaleMessage: mult.getLocaleMessage,
    changeLanguage: mult.changeLanguage,
    runMessage: forScripts.runMessage,
    // Read anew each time, unlike isOpenMultilingual above, which is worked out once while this
    // object is built.
    get AllLocaleResource() {
      return mult.allTexts();
    },
  },
  rest: {
    getJSON: forScripts.getJSON,
    postData: forScripts.postData,
    getUrl,
    setHttpHeader,
    resultFactory: forScripts.resultFactory,
    isType: forScripts.isType,
    urlCache,
    clearUrlCache,
    status,
    execLogin,
    dualAuthentication,
    touristLogin: forScripts.touristLogin,
    demoLogin: logins.demoLogin,
    memberLogin: logins.memberLogin,
    checkWXLogin: logins.checkWXLogin,
    switchAccent: forScripts.switchAccent,
    outLogin: logins.outLogin,
    checkTourist: logins.checkTourist,
    forgetPwdFunc: logins.forgetPwdFunc,
    initToolbars: forScripts.initToolbars,
    loadFunctionOptions,
    loadBizsFunctionOptions,
    loadAuths: forScripts.loadAuths,
    loadDefineMenus: forScripts.loadDefineMenus,
    reloadShoppingCartCount: forScripts.reloadShoppingCartCount,
    yiguanAnalysis: reportLogin,
    loadMobileCountry,
    uploadPaper,
    openLink,
    // The module is imported at the call, so the notices' code need not be loaded at the start.
    // The caller gets a promise in any case, and a failed import rejects it.
    loadPopNotices: async () => (await import('./services/notices/popNotices')).loadPopNotices(),
    initWxConfig,
    wxBindUser,
    bindUserOpenId,
    execWxTask,
    checkLoginStatus: isLoggedIn,
    checkDemoLogin: isDemoLogin,
    runtime: settings.runtime,
    defineRouters: settings.defineRouters,
    isDefineJoin: settings.isDefineJoin,
    appContext: Object.assign(appContext, {
      serviceUrl: settings.serviceUrl,
      clear: forScripts.clear,
      doLogin,
      initApp,
    }),
    // This and the next two getters call their function at every read. Copying the object by
    // spread or Object.assign would freeze them at the value of that moment.
    get loading() {
      return isLoading();
    },
    get isUploadFile() {
      return isUploading();
    },
    get initWxJSSDK() {
      return isWxConfigured();
    },
    // Scripts see a plain boolean, while the client keeps it in the field free of an object that
    // it shares with the back key's code.
    get backStatus() {
      return backStatus.free;
    },
    // Changes the field and not the object, so everybody who holds the imported backStatus sees
    // the new value.
    set backStatus(free: boolean) {
      backStatus.free = free;
    },
  },
  loader: { ...loader },
  temp: {
    addView: showTab,
    isQel: location.pathname.includes('qellogin'),
    get closePopNotices() {
      return session.closePopNotices;
    },
    // Written to the session itself; without this setter, an assignment by a script would not
    // reach it.
    set closePopNotices(closed: boolean) {
      session.closePopNotices = closed;
    },
  },
  statistics,
  execCheckedLogined,
  welcomeScreenFunc,
  // Without a tenant's options a script gets an empty record and can read any name from it without
  // an error. That record is new at each read, so what is written to it is lost.
  get FunctionOptions() {
    return options.tenant ?? {};
  },
  // Handed over as it stands, with no empty record in its place as there is above.
  get bizFunctionOptions() {
    return options.biz;
  },
};

/**
 * The pages are the very record of the page loader and not a copy, so a class added to that record
 * later can be found here too.
 */
const DovrikApp = {
  pages: controllerClasses,
  /** Finds or makes the record that a dotted name stands for. */
  ns(...names: string[]) {
    // Returned as it is when ns is called without names, and then attached to nothing.
    let found: Record<string, unknown> = {};
    for (const name of names) {
      // Each name starts again from the root. Its leading 'DovrikApp' is filtered out, so
      // 'DovrikApp.a.b' and 'a.b' both lead to DovrikApp.a.b.
      found = DovrikApp;
      for (const part of name.split('.').filter((piece) => piece !== 'DovrikApp')) {
        // Only a missing record is made. One that is there already is kept with all it holds, so
        // several scripts can ask for the same name and add to it.
        found[part] ??= {};
        found = found[part] as Record<string, unknown>;
      }
    }
    // With several names all of them are made, but only the record of the last one is returned.
    return found;
  },
};

/**
 * Wraps the client's own functions in the call shapes that scripts use, such as a toast that is
 * first made and then shown.
 */
const myApp = {
  // Making a toast does nothing yet. show(true) displays the text, and show(false) hides a toast
  // without saying which, as hideToast takes no argument here.
  toast: (text: string, kind?: ToastKind) => ({
    show: (shown: boolean) => (shown ? toast(text, kind) : hideToast()),
  }),
  monthSelect,
  // Hides the constructor behind a plain call, so scripts need no new.
  demoShow: (options: ConstructorParameters<typeof DemoPicker>[0]) => new DemoPicker(options),
  open,
  back,
};

/** Shows a product's promotions; the tapped element says whose product it is. */
async function showGiftInfo({ dataset }: HTMLElement, productId: number): Promise<void> {
  // Loaded at the first tap; later calls get the same module from the browser's module cache.
  const dialog = await import('./services/goods/promotions/showGiftInfo');
  // A missing or empty attribute becomes undefined; Number would turn them into NaN and 0. '12'
  // gives 12.
  const id = (text?: string) => (text ? Number(text) : undefined);
  // HTML lowers the case of attribute names, so data-bizProductId in markup is found as
  // bizproductid.
  const { bizid, bizproductid, iagentid } = dataset;
  await dialog.showGiftInfo({ productId, bizId: id(bizid), bizProductId: id(bizproductid), iAgentId: id(iagentid) });
}

/** Tenant scripts call these on every text, as in `vn.router.HTTP_AGENT_SWITCHLOGININFO.format(userId)`. */
Object.defineProperties(String.prototype, {
  format: {
    // Has to be a method and not an arrow function, since this is the text it is called on.
    // Properties defined this way are not enumerable, so a for...in over a string does not meet
    // them. They can't be assigned or defined anew either.
    value(this: string, ...slots: (string | number)[]) {
      return fillSlots(this, slots);
    },
  },
  startWith: { value: String.prototype.startsWith },
});

// Scripts that use these names have to run after this. qzcommon is spread into a new object, so
// showGiftInfo is added without changing the imported one, while vn goes over by reference and
// keeps its getters live.
Object.assign(window, {
  vn,
  DovrikApp,
  qzcommon: { ...qzcommon, showGiftInfo },
  qzmodels,
  myApp,
  getLocaleMessage: mult.getLocaleMessage,
  scanCallBack,
  showPaid,
  playAudio,
  checkMainViewPushMsg,
});
