import type { Session } from './session';

/** What a request tells about its sender: the part of the session that it depends on. */
export type Sender = Pick<
  Session,
  | 'token'
  | 'zpk_token'
  | 'veskToken'
  | 'context'
  | 'userId'
  | 'corpUser'
  | 'isAgentOrder'
  | 'insteadAgent'
  | 'iAgentId'
  | 'iCorpId'
  | 'deviceCode'
  | 'lang'
> & {
  /** The trade relation to name when a dealer asks; absent while the tenant's options don't ask for it. */
  relationId?: number | string;
};

export type Params = Record<string, unknown>;

interface SignIn {
  language: string;
  terminal: 0 | 1 | 2;
  clientType: 2;
  deviceId?: string;
  fullName?: string;
  representAgent?: boolean;
  representId?: number;
  relationId?: number | string;
  parameter?: unknown;
}

export function signIn(sender: Sender): SignIn {
  const record: SignIn = { language: sender.lang, terminal: 2, clientType: 2, deviceId: sender.deviceCode };
  if (!sender.token) return record;
  const { insteadAgent, isAgentOrder } = sender;
  record.terminal = sender.corpUser && !isAgentOrder ? 1 : 0;
  record.fullName = encodeURIComponent(sender.context?.fullName ?? '');
  record.representAgent = isAgentOrder;
  if (isAgentOrder) {
    record.representId = insteadAgent?.agentId;
    record.relationId = insteadAgent?.agentRelationId;
  } else if (!sender.corpUser) {
    record.relationId = sender.relationId;
  }
  record.parameter = sender.context?.parameter;
  return record;
}

function authorization(sender: Sender): string | undefined {
  if (sender.token) return `${sender.zpk_token ? 'ZPK' : 'Bearer'} ${sender.token}`;
  return sender.veskToken ? `VESK ${sender.veskToken}` : undefined;
}

/** JSON text without the characters that its way to the server forbids. */
const escapedJson = (value: unknown, forbidden: RegExp): string =>
  JSON.stringify(value).replace(forbidden, (character) => {
    const code = character.charCodeAt(0).toString(16);
    return `\\u${code.padStart(4, '0')}`;
  });

export function requestHeaders(sender: Sender): Record<string, string> {
  const token = authorization(sender);
  // Browsers refuse to send a header with Chinese characters.
  return { SignIn: escapedJson(signIn(sender), /[^ -~]/g), ...(token && { authorization: token }) };
}

/**
 * Where requests go. A page that a browser got from another host than the configured one
 * asks the host it came from.
 */
export function requestBase(serviceUrl: string, page: URL, insideHost: boolean): string {
  if (insideHost || serviceUrl.includes(page.host)) return serviceUrl;
  const folder = page.origin + page.pathname.slice(0, page.pathname.lastIndexOf('/'));
  const [, query] = serviceUrl.split('?');
  return query === undefined ? folder : `${folder}?${query}`;
}

export function requestAddress(base: string, path: string, sender: Sender, params: Params = {}): string {
  const { fullName, parameter, ...identity } = signIn(sender);
  const values: Params = {
    userId: sender.userId ?? undefined,
    corpId: sender.iCorpId,
    iAgentId: (sender.isAgentOrder && sender.iAgentId) || undefined,
    ...identity,
  };
  const query = [...Object.entries(values), ...Object.entries(params)]
    .filter(([, value]) => value !== undefined && value !== '')
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`)
    .join('&');
  const address = /https?:\/\//.test(path) ? path : `${base}/${path}`;
  return `${address}${address.includes('?') ? '&' : '?'}${query}`;
}

/** The JSON text of a body. A raw "&" would be cut out on its way to the server. */
export const requestBody = (params?: unknown): string => (params == null ? '' : escapedJson(params, /&/g));
