import type { Envelope } from '../records/envelope';
import type { RequestBody, Shown } from '../records/shown';
import { tidy } from '../records/tidy';
import { busy, confirm, dialog, texts, toast } from '../services/ui';
import { fetchJson, read } from './headStart';
import { isApp, isWeiXin } from './host';
import { option, options } from './options';
import { actionFor, maskReply } from './reply';
import { type Params, requestAddress, requestBase, requestBody, requestHeaders, type Sender } from './request';
import { router } from './router';
import { endLoginKeepingPicks, relationInUse, rememberLogin, session } from './session';
import { settings } from './settings';
import { cachedReply, keepReply } from './urlCache';
import { inTime, isPlainObject } from './utils';

const t = texts('app', 'rest');

interface RequestOptions<T> {
  /** A path of the endpoint table with its slots filled, or an absolute address. */
  url: string;
  success?: (reply: Envelope<T>) => void;
  /** Takes over when the server refuses; without it the user is told by a toast. */
  error?: (reply: Envelope<T>) => void;
  /** Told of every refusal, also of those that are dealt with here. */
  refused?: (reply: Envelope<T>) => void;
  /** Nobody works with its token yet: when that has ended, no login has. */
  isTrial?: boolean;
  /** Leaves the null that stands where the server has nothing: for tenant scripts, and for records that go to others as they came. */
  keepsNulls?: boolean;
}

interface GetOptions<T> extends RequestOptions<T> {
  params?: Params;
  /** The user waits for it: a dialog tells him when there is no answer. */
  isAwaited?: boolean;
  /** The same for tenant scripts, by its presence. */
  netError?: (failure: unknown) => void;
}

interface PostOptions<T> extends RequestOptions<T> {
  params?: RequestBody;
  netError?: (address: string) => void;
  /** Covers the screen while the request runs. */
  showPreloader?: boolean;
  /** It changes nothing on the server. */
  isRead?: boolean;
  /** The user didn't ask for it: he isn't told when there is no answer. */
  quiet?: boolean;
  /** Once it is aborted, the reply counts no more. */
  signal?: AbortSignal;
}

/** What others do when a reply concerns the login itself. */
export const onReply = {
  sessionEnded: () => {},
  passwordRecovery: (_query?: unknown) => {},
};

function sender(): Sender {
  const named = options.tenant && !option('ORDERSHOWWAY');
  return {
    ...session,
    relationId: named ? relationInUse() : undefined,
  };
}

export function getUrl(path: string, params?: Params): string {
  const base = requestBase(settings.serviceUrl, new URL(document.baseURI), isApp() || isWeiXin());
  return requestAddress(base, path, sender(), params);
}

/** The headers of a request, as they would be now. */
export const setHttpHeader = (): Record<string, string> => requestHeaders(sender());

async function askForNewPassword(message: string, query: unknown) {
  if (await confirm(message)) onReply.passwordRecovery(query);
}

function refuse<T>(reply: Envelope<T>, { error, url }: RequestOptions<T>): void {
  if (reply.code === 999 && !reply.message) reply.message = t('服务响应数据异常：未返回错误消息！[{0}]', url);
  const fixed: Record<number, string> = {
    944: t('非法的请求（禁止访问)'),
    996: t('无效的数据'),
    998: t('数据不合法！'),
  };
  if (error) error(reply);
  else toast(fixed[reply.code] ?? reply.message, 'error');
}

function unknownCode<T>(reply: Envelope<T>, { error }: RequestOptions<T>): void {
  const { isDev, errorTips } = settings.runtime;
  if (error) error(isDev ? reply : ({ message: errorTips } as Envelope<T>));
  else toast(isDev ? reply.message : errorTips, isDev ? 'error' : 'tips');
}

/** Hands a reply to the screen, or deals with it here. Answers the reply when the request succeeded. */
export function resultFactory<T>(reply: Envelope<T>, request: RequestOptions<T>): Envelope<T> | undefined {
  const { isDev, noport } = settings.runtime;
  switch (actionFor(reply.code)) {
    case 'success':
      request.success?.(reply);
      return reply;
    case 'message':
      toast(reply.message, 'error');
      break;
    case 'sessionEnded':
      if (request.isTrial) break;
      endLoginKeepingPicks();
      onReply.sessionEnded();
      break;
    case 'refused':
      refuse(reply, request);
      break;
    case 'defaultPassword':
      void askForNewPassword(t('检测到密码是默认密码，请修改密码后登陆'), reply.data);
      break;
    case 'newPassword': {
      const detail = (reply.data as { detail?: unknown } | null)?.detail;
      void askForNewPassword(reply.message ?? '', Array.isArray(detail) ? { user: detail[0] } : undefined);
      break;
    }
    case 'missing':
      toast(isDev ? reply.message : noport, isDev ? 'error' : 'tips');
      break;
    case 'unknown':
      unknownCode(reply, request);
  }
  return undefined;
}

let isTold = false;

/** One dialog stands for all the requests that fail while it is open. */
async function noNetwork(text: string, button: string): Promise<void> {
  if (isTold) return;
  isTold = true;
  await dialog({
    kind: 'error',
    title: t('提示信息'),
    text,
    buttons: [{ text: button, value: true, strong: true }],
  });
  isTold = false;
}

/** Tells a failure of our own code apart from one of the network. */
function reportFailure(failure: unknown): void {
  console.error(failure);
  if (settings.runtime.isDev) toast((failure as Error).message, 'error');
  else toast(t('好像出了点小问题,请稍后再试'), 'tips');
}

/** Gateways give up after a minute: nothing comes any more by then, and nobody waits for ever under a covered screen. */
const PATIENCE = 90_000;

let running = 0;

export const isLoading = (): boolean => running > 0;

async function fetchReply<T>(
  address: string,
  init: RequestInit,
  { isRead, keepsNulls }: { isRead?: boolean; keepsNulls?: boolean },
): Promise<Envelope<T>> {
  running += 1;
  try {
    const send = isRead ? read : fetchJson;
    // Through the browser's cache, a request that hangs would hold up the next one to the same address.
    const reply = await inTime(send(address, { ...init, cache: 'no-store' }), PATIENCE);
    if (!isPlainObject(reply)) throw new Error('The reply is no record');
    return tidy(reply, keepsNulls) as unknown as Envelope<T>;
  } finally {
    running -= 1;
  }
}

/** Deals with the reply to a request that was sent with this token. */
function settle<T>(reply: Envelope<T>, request: RequestOptions<T>, token: string | null): Envelope<T> | undefined {
  // What was asked before a login says nothing about whether that one holds.
  if (actionFor(reply.code) === 'sessionEnded' && token !== session.token) return undefined;
  try {
    const answer = resultFactory(reply, request);
    if (!answer) request.refused?.(reply);
    return answer;
  } catch (failure) {
    reportFailure(failure);
    return undefined;
  }
}

/**
 * Reads from the server. Settles however the request ends: with the reply when it succeeded,
 * with nothing when it was refused or failed, or when the login that asked has ended meanwhile.
 */
export async function getJSON<T>(request: GetOptions<T>): Promise<Envelope<Shown<T>, T> | undefined> {
  const { url, params = {}, netError, isAwaited = !!netError } = request;
  if (!url) return undefined;
  const { token } = session;
  const isOurs = rememberLogin();
  const asked = Date.now();
  const kept = params.useCache === true ? (cachedReply(url) as Envelope<T> | undefined) : undefined;
  // A tenant's script may have asked for it.
  let reply = request.keepsNulls ? kept : tidy(kept);
  if (!reply) {
    const { _method, ...query } = params;
    const headers = { ...setHttpHeader(), ...(_method ? { _method: String(_method) } : {}) };
    try {
      reply = await fetchReply<T>(
        getUrl(url, query),
        { headers },
        { isRead: !_method, keepsNulls: request.keepsNulls },
      );
    } catch (failure) {
      console.warn(`${url} failed`, failure);
      if (!isOurs()) return undefined;
      if (netError && settings.runtime.isDev) netError(failure);
      else if (isAwaited) void noNetwork(settings.runtime.netError, t('知道了'));
      return undefined;
    }
    if (!isOurs()) return undefined;
    // The settings that say what to hide are never masked themselves.
    if (url !== router.HTTP_AGENT_GETUSESETTINGFORHIDEPRICE) maskReply(reply, session.hidePrice);
    if (params.useCache === true) keepReply(url, reply, asked);
  }
  return settle(reply, request, token) as Envelope<Shown<T>, T> | undefined;
}

/** Writes to the server. Settles like `getJSON`; a missing answer is always told. */
export async function postData<T>(request: PostOptions<T>): Promise<Envelope<T> | undefined> {
  if (!request.url) return undefined;
  const { token } = session;
  const { signal } = request;
  const isSameLogin = rememberLogin();
  const isOurs = () => isSameLogin() && !signal?.aborted;
  const address = getUrl(request.url);
  const headers = { ...setHttpHeader(), 'content-type': 'application/json' };
  const init = { method: 'POST', headers, body: requestBody(request.params), signal };
  const sent = fetchReply<T>(address, init, request);
  let reply: Envelope<T>;
  try {
    reply = await (request.showPreloader ? busy(sent) : sent);
  } catch (failure) {
    console.warn(`${request.url} failed`, failure);
    if (!isOurs()) return undefined;
    request.netError?.(address);
    if (request.quiet) return undefined;
    void noNetwork(
      settings.runtime.isDev ? t('{0}发生网络错误!', address) : t('你的网络信号好像飞走了...'),
      t('稍后再试'),
    );
    return undefined;
  }
  if (isOurs()) return settle(reply, request, token);
  // Another request has learned before that the login has ended: this one has changed nothing.
  if (!request.isRead && actionFor(reply.code) === 'sessionEnded') request.refused?.(reply);
  return undefined;
}

/** What became of a request that writes. */
interface Written<T> {
  /**
   * "unsure": it may be done. The answer was lost, was an unknown failure, or came after the end of the login and wasn't
   * that there is none.
   */
  outcome: 'done' | 'refused' | 'unsure';
  reply?: Envelope<T>;
  /**
   * What the screen has to tell the user, also of an unknown failure. Of anything else he knows already, such as the end
   * of his login.
   */
  refusal?: Envelope<T>;
  /** No answer came, and the login still holds. */
  isLost: boolean;
}

/** Writes like `postData`, and says whether it is done: what must not be done twice is not simply sent again. */
export async function write<T>(
  request: Pick<PostOptions<T>, 'url' | 'params' | 'showPreloader' | 'quiet'>,
): Promise<Written<T>> {
  let isRefused = false;
  let refusal: Envelope<T> | undefined;
  let isLost = false;
  const reply = await postData<T>({
    ...request,
    refused: ({ code }) => {
      isRefused = actionFor(code) !== 'unknown';
    },
    error: (answer) => {
      refusal = answer;
    },
    netError: () => {
      isLost = true;
    },
  });
  return { outcome: reply ? 'done' : isRefused ? 'refused' : 'unsure', reply, refusal, isLost };
}

/** What `ask` brings, or `otherwise` when the server refuses it. Nothing only when there is no answer. */
export async function unlessRefused<T>(
  ask: (refused: () => void) => Promise<T | undefined>,
  otherwise: T,
): Promise<T | undefined> {
  let isRefused = false;
  const result = await ask(() => {
    isRefused = true;
  });
  return isRefused ? otherwise : result;
}

export const rest = { getJSON, postData, write, getUrl };
