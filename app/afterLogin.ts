import { busy, dialog, texts } from '../services/ui';
import { reportLogin } from './analytics';
import { entryParam } from './entry';
import { loginPopup, toLogin } from './login/gate';
import { loadTexts } from './multilingual';
import { options } from './options';
import { isOwnPage, preparePage } from './pageLoader';
import { redirectPage } from './redirectPage';
import { loadRelations } from './relations';
import { beginAgentOrder, clearSession, endAgentOrder, type InsteadAgent, session } from './session';
import { settings } from './settings';
import { firstTab, initApp, showTab, showTabbar, tabOf, tabPages } from './shell/tabs';
import { readStored, store } from './store';
import {
  loadAuths,
  loadBizsFunctionOptions,
  loadCustomerAuths,
  loadDefineMenus,
  loadFunctionOptions,
  loadHidePrice,
  loadPricePrecision,
  reloadShoppingCartCount,
} from './tenant';
import { open } from './views';

const t = texts('app', 'afterLogin');

/** Further steps of every login; other modules add theirs. A step may answer with what follows the first page. */
export const onLogin: (() => undefined | (() => void))[] = [];

/** Follows every way of logging in: loads what the screens count on, then opens the first of them. */
export async function doLogin(): Promise<void> {
  const { token } = session;
  const storedImage = store.get('showImage');
  session.showImage = storedImage ? storedImage === 'true' : true;
  if (!storedImage) store.set('showImage', true);

  options.tenant = undefined;
  options.biz = {};
  void loadDefineMenus();
  const optionsLoaded = loadFunctionOptions();
  void loadBizsFunctionOptions();
  void loadTexts();
  void loadPricePrecision();
  void reportLogin();
  void preparePage(session.corpUser ? 'corpPages/indexManage.html' : 'pages/home.html');
  const afterwards = onLogin.map((step) => step());

  const customer = session.corpUser ? readStored<InsteadAgent>('insteadAgent') : undefined;
  const rights = loadAuths();
  const relations = session.corpUser ? undefined : loadRelations(optionsLoaded);
  // No screen may ask for prices before it is known which of them are hidden.
  const awaited = [!session.corpUser || customer ? rights : true, loadHidePrice(), relations] as const;
  const [mayOpen] = await busy(Promise.all(awaited));
  if (session.token !== token) return;
  if (!mayOpen) {
    await offerRetry();
    return;
  }
  let target = redirectTarget();
  if (customer && target) {
    const resumed = await resumeAgentOrder(customer, optionsLoaded);
    if (session.token !== token) return;
    if (!resumed) target = undefined;
  }
  if (session.corpUser && !(customer && target)) endAgentOrder();
  const isManager = Boolean(session.corpUser) && !session.isAgentOrder;
  initApp(isManager);
  session.isAutoRedirect = target !== undefined;
  showTabbar(true);
  loginPopup.close();
  await busy(target ? followRedirect(target) : showTab(firstTab()));
  for (const step of afterwards) step?.();
  if (!isManager) void reloadShoppingCartCount();
  setTimeout(prepareNextPages, 1000);
}

/** Nobody loses his login because the network was gone for a moment. */
async function offerRetry(): Promise<void> {
  const { token } = session;
  const answer = await dialog<'login' | 'retry'>({
    kind: 'warning',
    text: t('加载失败，请稍后再试'),
    buttons: [
      { text: t('重新登录'), value: 'login' },
      { text: t('点击重试'), value: 'retry', strong: true },
    ],
  });
  if (session.token !== token) return;
  if (answer !== 'login') {
    await doLogin();
    return;
  }
  clearSession();
  toLogin();
}

/** What the user is likely to open next is fetched while he looks at the first page. */
function prepareNextPages(): void {
  for (const url of [...tabPages(), 'pages/productDetail.html']) void preparePage(url);
}

/** Goes on ordering for the customer whom the last start left behind. Answers whether his rights arrived. */
async function resumeAgentOrder(customer: InsteadAgent, optionsLoaded: Promise<void>): Promise<boolean> {
  session.insteadAgent = customer;
  beginAgentOrder(customer.agentId);
  const [rights] = await Promise.all([loadCustomerAuths(customer.agentId), loadRelations(optionsLoaded)]);
  return rights !== undefined;
}

/** The page of our own that the address asks for, if it does. */
export function redirectTarget(): string | undefined {
  const redirectUrl = entryParam('redirectUrl');
  const target = redirectPage(redirectUrl, entryParam('redirectUrlparam'));
  return redirectUrl !== '' && isOwnPage(target) ? target : undefined;
}

export async function followRedirect(target: string): Promise<void> {
  const tab = tabOf(target.split('?')[0]!);
  if (tab) {
    await showTab(tab);
    return;
  }
  await showTab(settings.defineRouters?.pages ? 'view-2' : firstTab());
  await open(target, undefined, { replace: !/[?&]reload=(?!true)/.test(target) });
}
