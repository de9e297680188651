/*
 * Wraps functions of the app so that callers pass handlers for what comes next, and adds a few
 * helpers for requests, types and localised markup. Most wrappers wait for the app's function and
 * then call the handler, some only if there was a result. Little state is held here: login, tabs
 * and tenant data stay with the modules that are called.
 */
import * as logins from '../../app/login/otherLogins';
import { getLocaleMessage } from '../../app/multilingual';
import { resultFactory as deal, rest } from '../../app/rest';
import { eraseLogin, isStaff } from '../../app/session';
import { initApp, showTabbar } from '../../app/shell/tabs';
import * as tenant from '../../app/tenant';
import type { Envelope } from '../../records/envelope';
import type { LoginResult } from '../../records/session';
import { texts } from '../ui';
import { confirm } from '../ui/dialog';
import { removeScriptNode } from './utils';

/** Operations in the form in which tenant scripts call them: what follows comes as a handler. */

const t = texts('services', 'operations');

type Handler<Result = void> = (result: Result) => void;

export function askFirst(
  message: string | Handler,
  title?: string,
  onOk?: Handler,
  onCancel?: Handler,
  ok?: string,
  cancel?: string,
): void {
  // Two forms of call: with a function in first place, that function is the consent handler, the
  // standard question is asked and `onOk` is ignored. `onCancel` stays the fourth argument in
  // both.
  const [text, agreed] = typeof message === 'function' ? [t('确定要删除么？'), message] : [message, onOk];
  void confirm(text, { title: title ?? '', ok, cancel }).then((yes) => (yes ? agreed : onCancel)?.());
}

/**
 * `keepsNulls` comes after the spread, so a request can't switch it off.
 */
export const getJSON: typeof rest.getJSON = (request) => rest.getJSON({ ...request, keepsNulls: true });

export const postData: typeof rest.postData = (request) => rest.postData({ ...request, keepsNulls: true });

export const resultFactory = <T>(
  reply: Envelope<T>,
  success: Handler<Envelope<T>>,
  error: Handler<Envelope<T>> | undefined,
  options: { url: string },
) => deal(reply, { ...options, success, error });

export const loadDefineMenus = (loaded?: Handler) => tenant.loadDefineMenus().then(() => loaded?.());

export const loadAuths = async (loaded?: Handler<Envelope>, params?: { iAgentId?: number }) => {
  // Without a reply the handler isn't called, so a caller can't count on it to learn of a failure.
  const reply = await tenant.loadAuths(params);
  if (reply) loaded?.(reply);
};

export async function reloadShoppingCartCount(loaded?: Handler<number>): Promise<void> {
  const count = await tenant.reloadShoppingCartCount();
  // Compared with undefined because a count of 0 is a result, too, and must reach the handler.
  if (count !== undefined) loaded?.(count);
}

export async function switchAccent(userId: number | string, switched?: Handler): Promise<void> {
  if (await logins.switchAccent(userId)) switched?.();
}

/** With a handler the login is only fetched, not taken over. */
export async function touristLogin(key: string, fetched?: Handler<LoginResult>): Promise<void> {
  if (!fetched) return logins.touristLogin(key);
  const result = await logins.fetchTouristLogin(key);
  if (result) fetched(result);
}

/** Shows the tabs of the side that the login is for. */
export function initToolbars(shown?: Handler): void {
  initApp(isStaff());
  showTabbar(true);
  shown?.();
}

export function clear(cleared?: Handler): void {
  // The login is erased before this function returns; only the handler waits, for 100
  // milliseconds.
  eraseLogin();
  if (cleared) setTimeout(cleared, 100);
}

interface TransferOptions {
  url: string;
  type?: string;
  data?: string;
  success?: Handler<string>;
  fail?: Handler<number>;
}

/** A bare transfer: nothing tells the other side who asks. */
export async function nativeAjax({ url, type = 'GET', data, success, fail }: TransferOptions): Promise<void> {
  const headers = { 'Content-Type': 'application/json; charset=utf-8' };
  // A request that fails without a response becomes undefined here, and `fail` then gets 0. A
  // response such as 404 does arrive, but isn't `ok`, so `fail` gets its status.
  const response = await fetch(url, { method: type.toUpperCase(), body: data, headers }).catch(() => undefined);
  if (response?.ok) success?.(await response.text());
  else fail?.(response?.status ?? 0);
}

/** The kind of a value, or whether it is of that kind. */
export function isType(value: unknown, kind?: string): string | boolean {
  // Cuts the name out of "[object Array]", which leaves "Array". Null gives "Null", and the
  // comparison with `kind` is case-sensitive.
  const found = Object.prototype.toString.call(value).slice(8, -1);
  return kind ? found === kind : found;
}

/** Puts the texts into elements that name their resource keys: those of the page, or of the given markup. */
export function runMessage(markup?: string): string | undefined {
  // Given markup is parsed in a template, apart from the page, and returned as a string with its
  // texts filled in. Without markup the page's own elements are changed in place.
  const root = document.createElement('template');
  root.innerHTML = markup ?? '';
  for (const element of (markup ? root.content : document).querySelectorAll<HTMLElement>('[i18n]')) {
    const target = element.getAttribute('i18n-set') || 'html';
    // An empty or absent message falls back to the element's default text, and without that to an
    // empty one, which still replaces what was there.
    const text = getLocaleMessage(element.getAttribute('i18n')!) || (element.getAttribute('i18n-default') ?? '');
    if (target === 'html') element.innerHTML = removeScriptNode(text);
    else if (target === 'append') element.insertAdjacentHTML('beforeend', removeScriptNode(text));
    else if (target === 'value') (element as HTMLInputElement).value = text;
    else element.setAttribute(target, text);
  }
  return markup && root.innerHTML;
}
