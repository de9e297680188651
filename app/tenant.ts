import type { Envelope } from '../records/envelope';
import type { DefinedMenu, HidePriceSetting, PricePrecision } from '../records/session';
import { setCount, texts, toast } from '../services/ui';
import { shell } from './host';
import { type Options, options, toOptions } from './options';
import { rest } from './rest';
import { router } from './router';
import { type Rights, session, status } from './session';

const t = texts('app', 'tenant');

const showError = ({ message }: { message?: string }) => toast(message ?? t('加载失败'), 'error');

/** Options stay in force until their successors have arrived. */
export async function loadFunctionOptions(): Promise<void> {
  const reply = await rest.getJSON<{ code: string; value: string }[]>({
    url: router.HTTP_COMMON_GETFUNCTIONOPTIONSBYCODES,
    error: showError,
  });
  if (Array.isArray(reply?.data)) options.tenant = toOptions(reply.data);
}

export async function loadBizsFunctionOptions(): Promise<void> {
  const reply = await rest.getJSON<{ bizId: number; optionKeyValues: { code: string; value: string }[] }[]>({
    url: router.HTTP_COMMON_LOADBIZSOPTIONS,
    error: showError,
  });
  if (!Array.isArray(reply?.data)) return;
  const loaded: Record<string, Options> = {};
  for (const { bizId, optionKeyValues } of reply.data) {
    loaded[bizId] = toOptions(optionKeyValues);
    if (session.context?.bizMode === 1) session.context.bizId = bizId;
  }
  options.biz = loaded;
}

const toRights = (list: unknown): Rights =>
  Array.isArray(list) ? Object.fromEntries(list.map(({ name }) => [name, true])) : {};

/** Loads what the customer may do for whom a manager orders. */
export async function loadCustomerAuths(iAgentId: number | null): Promise<Envelope | undefined> {
  const reply = await rest.getJSON({
    url: router.HTTP_COMMON_QUERYAUTHS,
    params: { iAgentId },
    error: showError,
    isAwaited: true,
  });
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
  const side = session.corpUser ? 'corpAutData' : 'autData';
  if (!reply) {
    session[side] = status.ajaxErrorCode;
    return undefined;
  }
  const rights = toRights(reply.data);
  if (session.corpUser && rights.qzcProductCenter) rights.commodityList = true;
  session[side] = rights;
  return reply;
}

export async function loadDefineMenus(): Promise<void> {
  const { context } = session;
  if (!context) return;
  context.defineMenus = [];
  const reply = await rest.getJSON<DefinedMenu[]>({
    url: router.HTTP_DEFINES_GETMENUS,
    params: { iCorpId: context.corpId },
    error: () => {},
  });
  context.defineMenus = reply?.data ?? [];
}

export async function loadPricePrecision(): Promise<void> {
  const reply = await rest.getJSON<PricePrecision>({ url: router.HTTP_AGENT_GETPRICEPRECISION });
  if (reply) session.pricePrecision = reply.data;
}

/** These amounts are shown while they are zero. */
const SHOWN_WHEN_ZERO = ['fPromotionMoney', 'fParticularlyMoney', 'fRebateMoney'];

export async function loadHidePrice(): Promise<void> {
  const reply = await rest.getJSON<HidePriceSetting[]>({
    url: router.HTTP_AGENT_GETUSESETTINGFORHIDEPRICE,
    error: () => {},
  });
  const hidden = reply?.data ?? [];
  for (const setting of hidden) if (SHOWN_WHEN_ZERO.includes(setting.cFieldsCode)) setting.checkZero = true;
  session.hidePrice = !reply ? status.ajaxErrorCode : hidden.length > 0 ? hidden : status.notData;
}

/** Refreshes the count on every cart icon. */
export async function reloadShoppingCartCount(): Promise<number | undefined> {
  const reply = await rest.getJSON<number>({ url: router.HTTP_SHOPPINGCART_COUNT });
  if (reply) setCount('cart', reply.data);
  return reply?.data;
}

/** Refreshes the unread mark of the home screens and the badge of the app. */
export async function reloadMessageCount(): Promise<void> {
  const reply = await rest.getJSON<number>({ url: router.HTTP_AGENT_GETBULLETINCOUNTBYUSERID });
  if (reply?.code !== 200) return;
  const count = reply.data || 0;
  setCount('messages', count);
  shell()?.badge.set(count > 99 ? '99+' : count);
}
