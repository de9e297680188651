import type { HidePriceSetting, LoginContext, LoginResult, MobileCountry, PricePrecision } from '../records/session';
import { cache } from './cache';
import { demoWanted } from './entry';
import { settings } from './settings';
import { inTab, readStored, store } from './store';
import { clearUrlCache } from './urlCache';

/** Stands in place of a list of settings that the server does not provide or that failed to load. */
export const status = { notData: 404, ajaxErrorCode: 100 } as const;

export type Rights = Record<string, true>;

/** The customer for whom a manager orders. */
export interface InsteadAgent {
  name?: string;
  agentId: number;
  agentRelationId?: number;
  bizId?: number;
  orgId?: number;
  userId?: number;
  [field: string]: unknown;
}

export interface Session {
  token: string | null;
  /** Set when the token comes from the identity service. */
  zpk_token?: string | null;
  /** Admits a member who may still have to join. */
  veskToken?: string | null;
  context?: LoginContext;
  /**
   * Goes with every request. While a manager orders for a customer it is that customer's `agentId`, after a restart his
   * own again. Who has logged in is `context.userId`.
   */
  userId: number | string | null;
  /** True for the supplier's staff, false for a customer's user, null without a login. */
  corpUser: boolean | null;
  isTourist: boolean;
  /** Somebody without a login acts for a moment: nothing of it is stored. */
  isVisitor: boolean;
  isSingleBiz: boolean;
  isTplogin?: boolean;
  cDeviceId?: string;
  insteadAgent?: InsteadAgent;
  isAgentOrder: boolean;
  isRelationOrder: boolean;
  iAgentId: number | null;
  autData: Rights | typeof status.ajaxErrorCode | null;
  corpAutData: Rights | typeof status.ajaxErrorCode | null;
  /** Null until it is known. */
  hidePrice: HidePriceSetting[] | typeof status.notData | null;
  pricePrecision?: PricePrecision;
  showImage: boolean;
  isAutoRedirect: boolean;
  broadId?: string;
  countryCodes?: MobileCountry[];
  deviceCode?: string;
  deviceInfo?: unknown;
  lang: string;
  iCorpId?: number;
  isDirectJoin?: boolean;
  qzOrderId?: boolean;
  /** The user closed the pop-up notices of this login. */
  closePopNotices: boolean;
}

const loggedOut = {
  token: null,
  zpk_token: null,
  userId: null,
  corpUser: null,
  isTourist: false,
  isVisitor: false,
  isAgentOrder: false,
  isRelationOrder: false,
  iAgentId: null,
  autData: null,
  corpAutData: null,
  hidePrice: null,
  closePopNotices: false,
} satisfies Partial<Session>;

export const session: Session = {
  ...loggedOut,
  isSingleBiz: false,
  showImage: true,
  isAutoRedirect: false,
  lang: '',
};

/** The client speaks the language that was chosen last. */
export function restoreLanguage(): void {
  session.lang = store.get('langCode') || (settings.runtime.isOpenMultilingual ? 'en-us' : 'zh-cn');
}

const LOGIN_KEYS = [
  'corpUser',
  'userId',
  'cUserName',
  'isDemoLogin',
  'loginContext',
  'relationId',
  'insteadAgent',
  'qztoken',
  'headStart',
];

const TAB_KEYS = ['relationId', 'insteadAgent'] as const;

const ended: (() => void)[] = [];

/** Runs whenever a login ends or gives way to another: for state that lives in other modules. */
export function onLoginEnd(handler: () => void): void {
  ended.push(handler);
}

/** Counts how often ordering for a customer began or ended. */
let turns = 0;

/**
 * Answers a test whether the login of this moment still holds: with the same token, and for the same customer
 * where a manager orders for one. What is asked without a login belongs to everybody.
 */
export function rememberLogin(): () => boolean {
  const { token } = session;
  const turn = turns;
  return () => !token || (token === session.token && turn === turns);
}

/**
 * Answers a test whether a manager is still on the side of this moment, his own or a customer's shop, and isn't about to
 * leave it. Another user has left none: it holds for him, too.
 */
export function rememberSide(): () => boolean {
  const { token, insteadAgent } = session;
  const turn = turns;
  const isAnother = () => !!session.token && session.token !== token;
  return () => isAnother() || (turn === turns && insteadAgent === session.insteadAgent);
}

/** Whose something is that the client keeps for later: who has logged in, and for which customer. */
export const ownerInUse = (): string => [session.context?.userId, session.insteadAgent?.agentId].join('/');

/** The same for what also belongs to a trade relation: goods, drafts and prices. */
export const tradeInUse = (): string => [ownerInUse(), session.context?.currentRelationId].join('/');

interface Place {
  trade: string;
  relation?: number;
  bringPicks: () => void;
}

/** Where the server has cut users off by ending their logins, by `ownerInUse()`: each goes on there. */
const places = new Map<string, Place>();

/** Who has found what he works with: his own shop, or a customer's. Nothing while he is on the way. */
let present: string | undefined;

/** The user is there now. Where he was cut off, he finds what he had picked. */
export function arrive(): void {
  present = ownerInUse();
  const place = places.get(present);
  places.delete(present);
  if (place?.trade === tradeInUse()) place.bringPicks();
}

/** The trade relation in which this user was cut off. */
export const relationLeft = (): number | undefined => places.get(ownerInUse())?.relation;

/** The manager's own record. While he orders for a customer, a copy of it stands in the session. */
let ownContext: LoginContext | undefined;

function forgetLogin(): void {
  const hadOne = isLoggedIn();
  ownContext = undefined;
  Object.assign(session, loggedOut);
  delete session.context;
  delete session.insteadAgent;
  delete session.pricePrecision;
  cache.clear();
  clearUrlCache();
  if (hadOne) for (const handler of ended) handler();
}

/** The token of the login that the next start resumes; the tab's own one, when none is stored. */
export const lastToken = (): string | null => store.get('qztoken') ?? inTab.get('qztoken');

/** A login as its tab knows it: by the address under which it was stored. */
const entryOf = (token: string | null): string => `${token} ${location.pathname}${location.search}${demoWanted()}`;

/** Whether this tab has stored the last login under the same address: that one goes on, whatever the address names. */
export const goesOn = (): boolean => inTab.get('entry') === entryOf(lastToken());

/** Whoever logs in otherwise is not followed by the user whom the address names. */
export const closeEntry = (): void => inTab.set('closedEntry', 'true');

export const isEntryClosed = (): boolean => inTab.get('closedEntry') !== null;

export const reopenEntry = (): void => inTab.remove('closedEntry');

/** What a user does in this tab, apart from others. It outlives a reload, and only he finds it. */
export function keepInTab(key: (typeof TAB_KEYS)[number], value: unknown): void {
  inTab.set(key, JSON.stringify({ userId: session.context?.userId, value }));
}

export function keptInTab<T>(key: (typeof TAB_KEYS)[number]): T | undefined {
  const kept = JSON.parse(inTab.get(key) ?? '{}') as { userId?: LoginContext['userId']; value?: T };
  return kept.userId === session.context?.userId ? kept.value : undefined;
}

/** The next start finds no login. */
export function forgetStoredLogin(): void {
  for (const key of LOGIN_KEYS) store.remove(key);
  for (const key of ['qztoken', 'entry', ...TAB_KEYS]) inTab.remove(key);
}

/** Whether what is stored is of the login in use: one may also come with an address, for its page only. */
export const isStored = (): boolean => session.token === lastToken();

/** Ends the login on this device: nothing of it stays in memory or in the store, nor what its user had picked. */
export function eraseLogin(): void {
  const { userId } = session.context ?? {};
  for (const owner of places.keys()) if (owner.startsWith(`${userId}/`)) places.delete(owner);
  forgetStoredLogin();
  forgetLogin();
}

/**
 * The server has ended the login in use, or somebody gives up a visit or half a login. What a user had picked waits for
 * him, and another login that is stored is left alone.
 */
export function endLoginKeepingPicks(): void {
  if (present === ownerInUse()) {
    const bringPicks = cache.remember('sanOrderProcuts', 'codeList');
    places.set(present, { trade: tradeInUse(), relation: session.context?.currentRelationId, bringPicks });
  }
  present = undefined;
  if (isStored()) forgetStoredLogin();
  forgetLogin();
}

export const isLoggedIn = (): boolean => session.corpUser !== null;

/** Somebody of the supplier's, also while he orders for a customer. */
export const isStaff = (): boolean => !!session.corpUser;

/** For whom a user acts: as a manager for his company, as one on behalf of a customer, or as a customer's own user. */
export type Side = 'company' | 'onBehalf' | 'customer';

export function sideInUse(): Side {
  if (!isStaff()) return 'customer';
  return session.isAgentOrder ? 'onBehalf' : 'company';
}

/** A manager who works for his company, not on behalf of a customer. */
export const actsForCompany = (): boolean => sideInUse() === 'company';

/** The rights of the user's side. */
export function ownRights(): Rights {
  const rights = isStaff() ? session.corpAutData : session.autData;
  return typeof rights === 'object' && rights ? rights : {};
}

export const isDemoLogin = (): boolean => store.get('isDemoLogin') === '1';

/** True when prices are hidden from this user. */
export const pricesHidden = (): boolean => Array.isArray(session.hidePrice) && session.hidePrice.length > 0;

/** Takes over a user record, and the flags that follow from it. */
export function setContext(user: LoginContext): void {
  const { userId, isAgent, userType, bizMode } = user;
  session.context = {
    ...user,
    isShowOrgs: (bizMode === 3 || bizMode === 4) && userType !== 9 && userType !== 10,
    isMultBiz: bizMode === 2 || bizMode === 4,
  };
  session.userId = userId;
  session.corpUser = !isAgent;
  session.isTourist = userType === 6;
  session.isSingleBiz = bizMode === 1 || bizMode === 3;
}

/** Whether other tabs find this login, too. */
const isShared = (): boolean => session.token === store.get('qztoken');

/** The trade relation in which this user orders, as far as it is known. */
export const relationInUse = (): number | undefined =>
  session.context?.currentRelationId ??
  (isShared() ? Number(store.get('relationId')) || undefined : keptInTab<number>('relationId'));

/** Keeps the trade relation for the next start. */
export function keepRelation(id?: number): void {
  if (!isShared()) keepInTab('relationId', id);
  else if (id === undefined) store.remove('relationId');
  else store.set('relationId', id);
}

/** Keeps the record of the user to whom the stored token belongs, without what was loaded for a customer. */
export function saveContext(): void {
  if (!isShared()) return;
  // What the screens look up themselves comes anew with every login, and the copy travels as a cookie.
  const fresh = { defineMenus: undefined, currentOrg: undefined, isProductCenterEnv: undefined };
  store.set('loginContext', JSON.stringify({ ...(ownContext ?? session.context), ...fresh }));
}

/** Takes over what the user has changed about himself, also while he orders for a customer. */
export function changeUser(part: Partial<LoginContext>): void {
  for (const context of [session.context, ownContext]) if (context) Object.assign(context, part);
  saveContext();
}

/** The customer for whom a manager orders: stands under the title wherever an order is made. */
export const orderingFor = (): string | undefined => (session.isAgentOrder ? session.insteadAgent?.name : undefined);

/** The dealer, or the customer for whom a manager orders. */
export const ownAgentId = (): number | undefined =>
  session.isAgentOrder ? session.insteadAgent?.agentId : session.context?.agentId;

/** The dealer's user, or that of the customer for whom a manager orders. */
export const ownUserId = () => (session.isAgentOrder ? session.insteadAgent?.userId : session.userId);

/** From now on the manager orders for `insteadAgent`, whom the server knows by this id. */
export function beginAgentOrder(iAgentId: number): void {
  turns += 1;
  ownContext ??= session.context;
  session.autData = null;
  session.context = ownContext && { ...ownContext, currentRelationId: session.insteadAgent?.agentRelationId };
  session.isAgentOrder = true;
  session.iAgentId = iAgentId;
  keepRelation(session.insteadAgent?.agentRelationId);
}

/** Ends ordering on behalf of a customer: the manager is himself again, and nothing of the customer is left. */
export function endAgentOrder(): void {
  if (session.isAgentOrder) turns += 1;
  session.isAgentOrder = false;
  session.isRelationOrder = false;
  session.iAgentId = null;
  session.autData = null;
  delete session.insteadAgent;
  store.remove('insteadAgent');
  inTab.remove('insteadAgent');
  if (!isStaff()) return;
  if (ownContext) session.context = ownContext;
  ownContext = undefined;
  session.userId = session.context?.userId ?? null;
  store.set('userId', session.userId);
  keepRelation();
}

function storeToken(token: string): void {
  store.set('qztoken', token);
  inTab.set('entry', entryOf(token));
}

/** Makes the reply of any login the session, in memory and for the next start. */
export function commitLogin(reply: LoginResult): void {
  const user = reply.detail[0]!;
  const context: LoginContext = { ...user, cUserName: user.cUserName ?? user.userName };
  if (reply.relations) context.relations = reply.relations;
  if (reply.parameter !== undefined) context.parameter = reply.parameter;

  endAgentOrder();
  // Another window may have stored another login.
  if (!isStored()) forgetStoredLogin();
  if (isLoggedIn()) forgetLogin();
  // These were another user's.
  for (const key of ['headStart', 'relationId']) store.remove(key);
  inTab.remove('qztoken');
  session.token = reply.token;
  session.zpk_token = null;
  setContext(context);
  storeToken(reply.token);
  store.set('userId', context.userId);
  if (context.cUserName) store.set('cUserName', context.cUserName);
  store.set('corpUser', session.corpUser);
  saveContext();
}

/** Lets somebody act with a login that is not his own. What is stored stays. */
export function beginVisit({ token, relations, detail }: LoginResult): void {
  forgetLogin();
  session.token = token;
  session.isVisitor = true;
  setContext(relations ? { ...detail[0]!, relations } : detail[0]!);
}

/** Takes back a visit of which nothing has been shown: what is on the screen stays. */
export function endVisit(): void {
  session.corpUser = null;
  forgetLogin();
}

/** Takes over a token that comes without its user: a record that is stored may be somebody else's. */
export function takeToken(token: string): void {
  if (token !== store.get('qztoken')) eraseLogin();
  session.token = token;
  storeToken(token);
}

/** Anybody may have sent the link from which a token comes: it counts only without a login, and in this tab. */
export function takeLinkToken(token: string): void {
  if (store.get('qztoken')) return;
  eraseLogin();
  session.token = token;
  inTab.set('qztoken', token);
}

/** The user record that the last login left behind. */
export function restoreContext(): LoginContext | undefined {
  const context = readStored<LoginContext>('loginContext', 'loginUser');
  if (context) setContext(context);
  return context;
}
