/*
 * Fetches what the server holds for the tenant and the user at work, and puts it where the screens
 * read it: into the shared options, the session or the counts on the icons. A missing reply means
 * that the request failed, which the loaders keep apart from an empty answer. The menus need a
 * session context first; the other loaders can run without one.
 */
import type { Envelope } from '../records/envelope';
import type { DefinedMenu, HidePriceSetting, PricePrecision } from '../records/session';
import { setCount, texts, toast } from '../services/ui';
import { shell } from './host';
import { options, toOptions } from './options';
import { rest } from './rest';
import { router } from './router';
import { isStaff, type Rights, session, status } from './session';

const t = texts('app', 'tenant');

const showError = ({ message }: { message?: string }) => toast(message ?? t('加载失败'), 'error');

/** Options stay in force until their successors have arrived. Answers whether they did. */
export async function loadFunctionOptions(refused?: () => void): Promise<boolean> {
  const reply = await rest.getJSON<{ code: string; value: string }[] | null>({
    url: router.HTTP_COMMON_GETFUNCTIONOPTIONSBYCODES,
    error: showError,
    refused,
  });
  // An answer without data counts as an answer: it replaces the former options with an empty set.
  if (reply) options.tenant = toOptions(reply.data ?? []);
  return reply !== undefined;
}

export async function loadBizsFunctionOptions(refused?: () => void): Promise<boolean> {
  const reply = await rest.getJSON<
    { bizId: number; optionKeyValues: { code: string; value: string }[] | null }[] | null
  >({
    url: router.HTTP_COMMON_LOADBIZSOPTIONS,
    error: showError,
    refused,
  });
  if (!reply) return false;
  // The table starts empty, so a business that the reply no longer names loses its options.
  const loaded: typeof options.biz = {};
  for (const { bizId, optionKeyValues } of reply.data ?? []) {
    loaded[bizId] = toOptions(optionKeyValues ?? []);
    // Each row overwrites the one before, so after several rows the last business stays in the
    // context.
    if (session.context?.bizMode === 1) session.context.bizId = bizId;
  }
  options.biz = loaded;
  return true;
}

/**
 * A list of records named a and b becomes { a: true, b: true }. A right that isn't granted is
 * absent, not false, and anything but a list grants nothing.
 */
const toRights = (list: unknown): Rights =>
  Array.isArray(list) ? Object.fromEntries(list.map(({ name }) => [name, true])) : {};

/** Loads the rights of the customer for whom a manager orders. */
export async function loadCustomerAuths(iAgentId: number | null): Promise<Envelope | undefined> {
  const reply = await rest.getJSON({
    url: router.HTTP_COMMON_QUERYAUTHS,
    params: { iAgentId },
    error: showError,
    isAwaited: true,
  });
  // A failure overwrites the former rights here, unlike in loadAuths: they may belong to the
  // customer before.
  session.autData = reply ? toRights(reply.data) : status.ajaxErrorCode;
  return reply;
}

/** Loads the rights of the side in use. */
export async function loadAuths(params?: { iAgentId?: number }): Promise<Envelope | undefined> {
  const reply = await rest.getJSON({
    url: router.HTTP_COMMON_QUERYAUTHS,
    params,
    error: showError,
  });
  const side = isStaff() ? 'corpAutData' : 'autData';
  // The error code goes in only where the field is still null or undefined.
  if (!reply) {
    // Those that are known stay in force.
    session[side] ??= status.ajaxErrorCode;
    return undefined;
  }
  const rights = toRights(reply.data);
  // Staff with the first right get the second even when the server doesn't list it.
  if (isStaff() && rights.qzcProductCenter) rights.commodityList = true;
  session[side] = rights;
  return reply;
}

/** Answers whether they have arrived. */
export async function loadDefineMenus(): Promise<boolean> {
  // The context is held from here on: if the session gets another one during the wait, the menus
  // still land in the one they were asked for.
  const { context } = session;
  if (!context) return false;
  // Emptied before the request, so menus of an earlier load show neither during the wait nor after
  // a failure.
  context.defineMenus = [];
  const reply = await rest.getJSON<DefinedMenu[]>({
    url: router.HTTP_DEFINES_GETMENUS,
    params: { iCorpId: context.corpId },
    // A failure stays silent on the screen; only the return value tells of it.
    error: () => {},
  });
  context.defineMenus = reply?.data ?? [];
  return reply !== undefined;
}

export async function loadPricePrecision(refused?: () => void): Promise<boolean> {
  const reply = await rest.getJSON<PricePrecision>({ url: router.HTTP_AGENT_GETPRICEPRECISION, refused });
  if (reply) session.pricePrecision = reply.data;
  return reply !== undefined;
}

/** These amounts are shown while they are zero. */
const SHOWN_WHEN_ZERO = ['fPromotionMoney', 'fParticularlyMoney', 'fRebateMoney'];

export async function loadHidePrice(): Promise<boolean> {
  const reply = await rest.getJSON<HidePriceSetting[] | null>({
    url: router.HTTP_AGENT_GETUSESETTINGFORHIDEPRICE,
    error: () => {},
  });
  if (!reply) return false;
  const hidden = reply.data ?? [];
  for (const setting of hidden) if (SHOWN_WHEN_ZERO.includes(setting.cFieldsCode)) setting.checkZero = true;
  // An answer without settings leaves a marker instead of an empty list, so readers must expect
  // both forms.
  session.hidePrice = hidden.length > 0 ? hidden : status.notData;
  return true;
}

let cartCounts = 0;

/** Refreshes the count on every cart icon. Of several that are on their way, the one asked for last holds. */
export async function reloadShoppingCartCount(): Promise<number | undefined> {
  cartCounts += 1;
  // With two calls under way, numbered 1 and 2, a late reply to 1 finds the counter at 2 and
  // leaves the icons alone. Its caller still gets the number.
  const asked = cartCounts;
  const reply = await rest.getJSON<number>({ url: router.HTTP_SHOPPINGCART_COUNT });
  if (reply && asked === cartCounts) setCount('cart', reply.data);
  return reply?.data;
}

/** Refreshes the unread mark of the home screens and the badge of the app. */
export async function reloadMessageCount(): Promise<void> {
  const reply = await rest.getJSON<number>({ url: router.HTTP_AGENT_GETBULLETINCOUNTBYUSERID });
  if (reply?.code !== 200) return;
  const count = reply.data || 0;
  setCount('messages', count);
  // 99 is shown as it is, 100 becomes 99+. Without a shell there is no badge to set.
  shell()?.badge.set(count > 99 ? '99+' : count);
}
