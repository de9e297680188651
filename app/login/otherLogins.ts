import type { Envelope } from '../../records/envelope';
import type { LoginContext, LoginResult } from '../../records/session';
import { busy, dialog, showError, texts, toast } from '../../services/ui';
import { doLogin, wantsRetry } from '../afterLogin';
import { companyKey, entryParam, lastEntryParam } from '../entry';
import { shell } from '../host';
import { rest, unlessRefused } from '../rest';
import { format, router } from '../router';
import type { PageQuery } from '../Screen';
import {
  beginVisit,
  closeEntry,
  commitLogin,
  endLoginKeepingPicks,
  eraseLogin,
  goesOn,
  isEntryClosed,
  isLoggedIn,
  lastToken,
  restoreContext,
  saveContext,
  session,
  setContext,
  takeToken,
} from '../session';
import { settings } from '../settings';
import { showTabbar } from '../shell/tabs';
import { inTab, store } from '../store';
import { clearUrlCache } from '../urlCache';
import { open } from '../views';
import { loginPopup, toLogin } from './gate';
import { execLogin, isLogin, logOutHere } from './login';

const t = texts('app', 'otherLogins');

/** Opens a page before or beside a login, as the only one, without a way back. Answers whether it opened. */
export async function openEntryPage(url: string, query?: PageQuery): Promise<boolean> {
  showTabbar(false);
  const opened = await open(url, { noback: true, ...query }, { alone: true });
  if (opened) loginPopup.close();
  else showTabbar(isLoggedIn());
  return opened;
}

export const joinPage = (): string => (settings.isDefineJoin ? 'pages/defineJoin.html' : 'pages/join.html');

const askForTourist = (key: string, refused?: () => void) =>
  rest.postData<LoginResult>({
    url: router.HTTP_AGENT_TOURISTLOGIN,
    params: { data: key === 'razezarevad' ? 'norvale' : key },
    error: showError,
    refused,
    quiet: !!refused,
  });

const loginIn = (reply?: Envelope<LoginResult>) => (reply && isLogin(reply.data) ? reply.data : undefined);

/** Fetches a tourist's login for a company without taking it over. */
export const fetchTouristLogin = async (key: string): Promise<LoginResult | undefined> =>
  loginIn(await askForTourist(key));

/** Lets a visitor look at a company's catalogue. */
export async function touristLogin(key: string): Promise<void> {
  const result = await busy(fetchTouristLogin(key));
  if (!result) return;
  commitLogin(result);
  await doLogin();
}

/** Lets somebody without an account act for a moment. Answers whether the server allows it. */
export async function visitorLogin(key: string): Promise<boolean> {
  const result = loginIn(await askUntilAnswered((refused) => askForTourist(key, refused)));
  if (!result) return false;
  beginVisit(result);
  return true;
}

export async function demoLogin(key: string): Promise<void> {
  const reply = await rest.postData<LoginResult>({
    url: format(router.HTTP_AGENT_DEMOLOGIN, key),
    showPreloader: true,
  });
  if (!reply || !isLogin(reply.data)) return;
  clearUrlCache();
  commitLogin(reply.data);
  closeEntry();
  store.set('isDemoLogin', '1');
  await doLogin();
}

/** Who comes by an address may have no password: as long as there is no answer, he may try again. */
async function askUntilAnswered<T>(
  ask: (refused: () => void) => Promise<Envelope<T> | undefined>,
): Promise<Envelope<T> | undefined> {
  const reply = await busy(unlessRefused(ask, null));
  if (reply === undefined && (await wantsRetry())) return askUntilAnswered(ask);
  return reply ?? undefined;
}

interface MemberReply {
  needJoin?: boolean;
  alias?: string;
  potentialAgent?: unknown;
  context?: LoginResult;
}

/** Whether the login that this tab has stored at this address still holds. */
async function stillHolds(): Promise<boolean> {
  if (!goesOn()) return false;
  session.token = lastToken();
  const url = router.HTTP_AGENT_GETUSERINFO;
  return !!(await askUntilAnswered((refused) => rest.getJSON({ url, error: () => {}, refused, isTrial: true })));
}

/** Admits a member who comes with a token of his own, which is good for once. Answers whether the start goes on. */
export async function memberLogin(): Promise<boolean> {
  const veskToken = entryParam('veskToken');
  if (!entryParam('source') || !veskToken || (await stillHolds())) return true;
  store.set('systemUsed', true);
  eraseLogin();
  session.veskToken ??= veskToken;
  const bizId = entryParam('bizId');
  const reply = await askUntilAnswered((refused) =>
    rest.postData<MemberReply | null>({
      url: router.HTTP_AGENT_MEMBERJOIN,
      params: { bizId: bizId || null, mid: entryParam('mid') || null, mobile: entryParam('mobile') || null },
      error: showError,
      refused,
      quiet: true,
    }),
  );
  if (!reply) return true;
  const { needJoin, alias = '', potentialAgent, context } = reply.data ?? {};
  if (needJoin) {
    const query = new URLSearchParams({ alias, bizId });
    return !(await openEntryPage(`${joinPage()}?${query}`, { data: potentialAgent }));
  }
  if (context && isLogin(context)) commitLogin(context);
  return true;
}

/** Some logins bring a token only: the user comes after it. Answers whether the server knows him. */
async function loadUserContext(told?: (reply: Envelope) => void): Promise<boolean> {
  const reply = await askUntilAnswered((refused) =>
    rest.getJSON<LoginContext | null>({
      url: router.HTTP_AGENT_GETUSERINFO,
      error: ({ message }) => toast(message, 'tips'),
      refused: (reply) => {
        told?.(reply);
        refused();
      },
      isTrial: true,
    }),
  );
  if (!reply) return false;
  setContext(reply.data || { userId: '' });
  saveContext();
  return true;
}

/** Stands in the tab while the deployment's own login page may bring another token for one that was refused. */
const SENT = 'sentToLogin';

/** What the server has said to the token in the address when it refused it. */
let refusal: Envelope | undefined;

/** Takes the identity service's token in the address for this page only. Answers whether there is one that still holds. */
async function enterByIdentity(): Promise<boolean> {
  const name = 'zpk_access_token';
  // A login page puts its new token behind the one that has ended, or before it.
  for (const token of new Set([lastEntryParam(name), entryParam(name)])) {
    if (!token) continue;
    const earlier = refusal;
    refusal = undefined;
    Object.assign(session, { token, zpk_token: token });
    const isKnown = await loadUserContext((reply) => {
      refusal = earlier ?? reply;
    });
    if (isKnown) {
      inTab.remove(SENT);
      return true;
    }
    Object.assign(session, { token: null, zpk_token: null });
    // There was no answer, and the user wants to log in anew.
    if (!refusal) return false;
  }
  return false;
}

/** Leads to the deployment's own login page, unless that has just brought a token that the server refuses. */
export function toOutsideLogin(): void {
  const wasSent = inTab.get(SENT) !== null;
  inTab.remove(SENT);
  if (refusal && wasSent) {
    loginPopup.open();
    toast(refusal.message, 'error');
    return;
  }
  if (refusal) inTab.set(SENT, 'true');
  toLogin(true);
}

/** Resumes the login that the address names, else the one that the last start left behind. Answers false without one. */
export async function resumeLogin(): Promise<boolean> {
  const isOurs = goesOn();
  if (location.pathname === '/tplogin' && !isOurs) return false;
  // A bookmark keeps its token for longer than that holds.
  if (isOurs || !(await enterByIdentity())) {
    const token = lastToken();
    if (!token) return false;
    session.token = token;
    if (!restoreContext() && !(await loadUserContext())) {
      eraseLogin();
      return false;
    }
  }
  await doLogin();
  return true;
}

/** Where a page leads that needs no login: to the one that the last start left behind, or to the popup. */
export async function leaveEntryPage(): Promise<void> {
  if (session.isVisitor) endLoginKeepingPicks();
  if (isLoggedIn() || !(await resumeLogin())) toLogin();
}

async function tokenLogin(url: string, params: Record<string, string>): Promise<void> {
  const reply = await askUntilAnswered((refused) =>
    rest.postData<{ token?: string } | null>({ url, params, error: () => {}, refused, quiet: true }),
  );
  const token = reply?.data?.token;
  if (!token) return;
  takeToken(token);
  if (await loadUserContext()) await doLogin();
  else logOutHere();
}

const entryParams = (...names: string[]) => Object.fromEntries(names.map((name) => [name, entryParam(name)]));

let addressFailed = false;

/** Logs in as the page's address says, else by the popup. An address that has just failed is not tried again. */
export async function checkWXLogin(): Promise<void> {
  if (!addressFailed && !isEntryClosed()) {
    addressFailed = true;
    await loginByAddress();
  }
  if (isLoggedIn()) addressFailed = false;
  else if (!loginPopup.isOpen()) toLogin();
}

async function loginByAddress(): Promise<void> {
  const entry = entryParams('token', 'siteheader', 'code', 'userkey', 'appkey', 'sign', 'format', 'touristLogin');
  if (location.pathname.includes('qellogin') && entry.code) {
    await tokenLogin(router.HTTP_AGENT_MQELLOGIN, entryParams('code', 'corp', 'type', 'voucherno'));
  } else if (entry.token && entry.siteheader) {
    await tokenLogin(router.HTTP_AGENT_WXLOGIN, entryParams('token', 'siteheader'));
  } else if (location.pathname.includes('tplogin') && entry.userkey && entry.appkey && entry.sign) {
    eraseLogin();
    session.isTplogin = true;
    const path = format(router.HTTP_AGENT_TPLOGIN, entry.appkey, entry.sign, entry.userkey);
    await execLogin({}, entry.format ? `${path}&format=${encodeURIComponent(entry.format)}` : path);
  } else if (entry.touristLogin === 'true' && companyKey()) {
    await touristLogin(companyKey());
  }
}

/** Changes to another account of the same person. Answers whether it did. */
export async function switchAccent(userId: number | string): Promise<boolean> {
  const reply = await busy(
    rest.getJSON<LoginResult | null>({
      url: format(router.HTTP_AGENT_SWITCHLOGININFO, userId),
      error: showError,
      isAwaited: true,
    }),
  );
  if (reply?.code !== 200 || !isLogin(reply.data)) return false;
  const { relations, parameter: _, ...result } = reply.data;
  const relationId = relations?.[0]?.id;
  commitLogin(relationId === undefined ? result : { ...result, relations });
  if (relationId !== undefined) {
    session.context!.currentRelationId = relationId;
    store.set('relationId', relationId);
    saveContext();
  }
  closeEntry();
  clearUrlCache();
  await doLogin();
  return true;
}

/** Logs out, on the server and here. Answers whether it did. */
export async function outLogin(): Promise<boolean> {
  const cDeviceId = shell()?.push.clientId();
  if (cDeviceId) {
    const removed = await rest.postData({
      url: router.HTTP_AGENT_DELMOBILEDEVICE,
      params: { cDeviceId },
      error: showError,
    });
    if (!removed) return false;
  }
  const reply = await rest.getJSON({ url: router.HTTP_AGENT_MLOGOUT, isAwaited: true });
  if (reply?.code !== 200) return false;
  logOutHere();
  return true;
}

/** Stops a tourist from trading: shows what he can do instead, and answers true. */
export function checkTourist(cancelled?: () => void): boolean {
  if (!session.isTourist) return false;
  void dialog<'login' | 'join'>({
    kind: 'info',
    title: t('提示信息'),
    text: t('游客账户不能发生交易，是否立即申请注册为该企业经销商？'),
    note: t('(已有账户请直接登录)'),
    closable: true,
    buttons: [
      { text: t('立即登录'), value: 'login' },
      { text: t('申请加盟'), value: 'join', strong: true },
    ],
  }).then((answer) => {
    if (answer === 'login') logOutHere();
    else if (answer === 'join') void open(`pages/join.html?alias=${encodeURIComponent(companyKey())}`);
    else cancelled?.();
  });
  return true;
}

export const forgetPwdFunc = (query?: PageQuery): Promise<boolean> =>
  openEntryPage('pages/forgetPwd.html', { noback: false, ...query });
