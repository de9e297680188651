/*
 * Keeps which users are bound to which WeChat ids, in two lists of the world, and hands pages the
 * values they need for WeChat's script. Bindings are added in batches, looked up by `weId` and
 * user, and ended by the user himself.
 */
import { randomUUID } from 'node:crypto';
import { router } from '../../app/router';
import type { LoginContext } from '../../records/session';
import { del, type Endpoint, get, post, refuse } from '../endpoints';

interface Binding {
  userId: LoginContext['userId'];
  openId: string;
  weId: string;
}

export const seed = () => ({
  /** Users who get messages through the supplier's official account. */
  bindings: [] as Binding[],
  /** The WeChat users behind dealers' logins. */
  fans: [] as Omit<Binding, 'weId'>[],
});

export const endpoints: Endpoint[] = [
  get(router.HTTP_COMMON_GETJSAPITICKET, ({ query }) => {
    // A missing address is refused like one with a fragment.
    if (!query.pageUrl?.startsWith('http') || query.pageUrl.includes('#')) throw refuse('无效的数据', 996);
    return {
      appId: 'wx-stand-in',
      timestamp: Math.floor(Date.now() / 1000),
      nonceStr: randomUUID(),
      signature: randomUUID(),
    };
  }),

  get(router.HTTP_COMMON_WXUSERSTATUS, ({ world, query }) =>
    world.wechat.bindings.filter(({ weId, userId }) => weId === query.weId && String(userId) === query.userId),
  ),

  post<Binding[]>(router.HTTP_COMMON_BINDUSER, ({ world, body }) => {
    // The whole batch is checked before any of it is stored, so one incomplete binding keeps out
    // the rest. An empty batch passes and adds nothing.
    if (!body.every(({ userId, openId, weId }) => userId && openId && weId)) throw refuse('无效的数据', 996);
    world.wechat.bindings.push(...body);
  }),

  del(router.HTTP_COMMON_UNBINDUSER, ({ world, asker }, account) => {
    // Both must match, so nobody ends another user's binding.
    const isEnded = ({ userId, weId }: Binding) => userId === asker.account.user.userId && weId === account;
    world.wechat.bindings = world.wechat.bindings.filter((binding) => !isEnded(binding));
  }),

  post<{ open_id: string }>(router.HTTP_AGENT_BINDAGENTUSEROPENID, ({ world, asker, body }) => {
    world.wechat.fans.push({ userId: asker.account.user.userId, openId: body.open_id });
  }),

  get(router.HTTP_AGENT_INITTHIRDURL, ({ asker }) => `?userId=${asker.account.user.userId}&from=dovrik`),
];
