import { busy, dialog, texts, toast } from '../services/ui';
import { reportLogin } from './analytics';
import { entryParam } from './entry';
import { endHeadStart } from './headStart';
import { needCountries } from './login/countries';
import { loginPopup, toLogin } from './login/gate';
import { isMultilingual, loadTexts } from './multilingual';
import { options } from './options';
import { isPublicPage, loadPageFiles, preparePage } from './pageLoader';
import { redirectPage } from './redirectPage';
import { loadRelations } from './relations';
import { unlessRefused } from './rest';
import {
  actsForCompany,
  arrive,
  beginAgentOrder,
  endAgentOrder,
  endLoginKeepingPicks,
  type InsteadAgent,
  isStaff,
  keptInTab,
  onLoginEnd,
  ownRights,
  session,
} from './session';
import { isAgentTab } from './shell/tabMenus';
import { firstOwnTab, firstTab, initApp, showTab, showTabbar, tabOf, tabPages, tabRefusal } from './shell/tabs';
import { store } from './store';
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
import { currentPage, open } from './views';

const t = texts('app', 'afterLogin');

/** Further steps of every login; other modules add theirs. A step may answer with what follows the first page. */
export const onLogin: (() => undefined | (() => void))[] = [];

/** Once the login has ended, nobody waits for what it needs. */
let stopWaiting = () => {};
onLoginEnd(() => stopWaiting());

/** A user who waits longer than this is asked whether to go on. */
const PATIENCE = 20_000;

/**
 * Loads what every screen counts on, all at once. Answers whether the user may go on: everything was answered in time,
 * and neither his rights nor the prices to hide were refused.
 */
async function loadEssentials(): Promise<boolean> {
  const hasOptions = unlessRefused(loadFunctionOptions, true);
  const loaded = Promise.all([
    hasOptions,
    unlessRefused(loadBizsFunctionOptions, true),
    loadAuths(),
    loadHidePrice(),
    unlessRefused(loadPricePrecision, true),
    isStaff() ? true : loadRelations(hasOptions),
  ]);
  const givenUp = new Promise<[boolean]>((resolve) => {
    stopWaiting = () => resolve([false]);
    setTimeout(stopWaiting, PATIENCE);
  });
  return (await Promise.race([loaded, givenUp])).every(Boolean);
}

/** Follows every way of logging in: loads what the screens count on, then opens the first of them. */
export async function doLogin(): Promise<void> {
  const { token } = session;
  const storedImage = store.get('showImage');
  session.showImage = storedImage ? storedImage === 'true' : true;
  if (!storedImage) store.set('showImage', true);

  options.tenant = undefined;
  options.biz = {};
  // Browsers ask for a few things at a time: what the first page waits for goes first.
  const essentials = loadEssentials();
  preparePage(isStaff() ? 'corpPages/indexManage.html' : 'pages/home.html');
  void loadTexts();
  if (isMultilingual()) needCountries();
  void reportLogin();
  const afterwards = onLogin.map((step) => step());

  const isWhole = await busy(essentials);
  if (session.token !== token) return;
  if (!isWhole) {
    await offerRetry();
    return;
  }
  let target = redirectTarget();
  // Any other page opens on the manager's own side, also after he has left the customer's shop.
  const isInShop = isStaff() && target && isAgentTab(target);
  const customer = isInShop ? keptInTab<InsteadAgent>('insteadAgent') : undefined;
  const isResumed = customer !== undefined && (await busy(resumeAgentOrder(customer)));
  if (session.token !== token) return;
  if (customer && !isResumed) target = undefined;
  if (isStaff() && !isResumed) endAgentOrder();
  arrive();
  const forCompany = actsForCompany();
  initApp(forCompany);
  session.isAutoRedirect = target !== undefined;
  showTabbar(true);
  loginPopup.close();
  await busy(target ? followRedirect(target) : showTab(firstTab()));
  for (const step of afterwards) step?.();
  const page = currentPage();
  // The dealer's home screen asks for both itself.
  if (page?.name !== 'home') {
    void loadDefineMenus();
    if (!forCompany) void reloadShoppingCartCount();
  }
  endHeadStart(session.isAutoRedirect ? undefined : page?.url);
  setTimeout(prepareNextPages, 1000);
}

/** Nobody loses his login because the network was gone for a moment: he may try again, or log in anew. */
export async function wantsRetry(): Promise<boolean> {
  const answer = await dialog<'login' | 'retry'>({
    kind: 'warning',
    text: t('加载失败，请稍后再试'),
    buttons: [
      { text: t('重新登录'), value: 'login' },
      { text: t('点击重试'), value: 'retry', strong: true },
    ],
  });
  return answer !== 'login';
}

/** Nobody works on half a login. */
async function offerRetry(): Promise<void> {
  const { token } = session;
  const isWanted = await wantsRetry();
  if (session.token !== token) return;
  if (isWanted) {
    await doLogin();
    return;
  }
  endLoginKeepingPicks();
  toLogin();
}

/** What the user is likely to open next is fetched while he looks at the first page. */
function prepareNextPages(): void {
  for (const url of [...tabPages(), 'pages/products.html', 'pages/productDetail.html']) preparePage(url);
  if (ownRights().agentBuyProduct && !session.isTourist) void loadPageFiles('pages/editOrderDetail.html');
}

/** Goes on ordering for the same customer as before the restart. Answers whether all that this needs arrived. */
async function resumeAgentOrder(customer: InsteadAgent): Promise<boolean> {
  session.insteadAgent = customer;
  beginAgentOrder(customer.agentId);
  const loaded = [loadCustomerAuths(customer.agentId), unlessRefused(loadBizsFunctionOptions, true), loadRelations()];
  return (await Promise.all<unknown>(loaded)).every(Boolean);
}

/** The page of our own that the address asks for, if it does. */
export function redirectTarget(): string | undefined {
  const redirectUrl = entryParam('redirectUrl');
  const target = redirectPage(redirectUrl, entryParam('redirectUrlparam'));
  return redirectUrl !== '' && isPublicPage(target) ? target : undefined;
}

export async function followRedirect(target: string): Promise<void> {
  const [url, query] = target.split('?');
  const tab = tabOf(url!);
  if (tab) {
    const refusal = tabRefusal(tab);
    await (refusal ? showTab(firstTab()) : showTab(tab, Object.fromEntries(new URLSearchParams(query))));
    if (refusal) toast(refusal, 'tips');
    return;
  }
  await showTab(firstOwnTab());
  await open(target, undefined, { replace: !/[?&]reload=(?!true)/.test(target) });
}
