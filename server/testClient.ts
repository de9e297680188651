/*
 * Builds a client that talks to a server over HTTP with the app's own addresses, headers and body
 * format. All requests read one `sender` object, which login fills in, so a test logs in first and
 * then calls get or post as that user.
 */
import { type Params, requestAddress, requestBody, requestHeaders, type Sender } from '../app/request';
import { router } from '../app/router';
import type { Envelope } from '../records/envelope';
import type { LoginAccount, LoginResult } from '../records/session';

/** Asks a running server as the client does. Change `sender` to ask as somebody else. */
export function testClient(url: string) {
  const sender: Sender = {
    token: null,
    userId: null,
    corpUser: null,
    isAgentOrder: false,
    iAgentId: null,
    lang: 'zh-cn',
  };

  async function send<T>(path: string, init: RequestInit, params?: Params): Promise<Envelope<T>> {
    // The sender is read anew for each request, so a change counts from the next one on.
    const response = await fetch(requestAddress(url, path, sender, params), {
      ...init,
      headers: { ...requestHeaders(sender), 'content-type': 'application/json' },
    });
    return (await response.json()) as Envelope<T>;
  }

  const get = <T>(path: string, params?: Params) => send<T>(path, {}, params);
  const post = <T>(path: string, body?: unknown) => send<T>(path, { method: 'POST', body: requestBody(body) });

  async function login(key: string, account: LoginAccount = { password: '123456' }): Promise<Envelope<LoginResult>> {
    const reply = await post<LoginResult>(router.HTTP_AGENT_LOGIN, { key, clientType: 2, ...account });
    const user = reply.data?.detail[0];
    // A refused login leaves the sender as it was, so the earlier user keeps asking.
    if (reply.code === 200 && reply.data.token && user) {
      Object.assign(sender, { token: reply.data.token, userId: user.userId, corpUser: !user.isAgent });
    }
    return reply;
  }

  return { sender, get, post, login };
}
