/*
 * Exchanges a key and password for a random token and keeps it in the world's `logins`, mapped to
 * the user id. The map's key is the whole `Bearer …` value, and logging out deletes by the asker's
 * `authorization`, so both must have the same form.
 */
import { randomUUID } from 'node:crypto';
import { router } from '../app/router';
import type { LoginAccount, LoginResult } from '../records/session';
import type { Account } from './accounts';
import { type Endpoint, get, open, refuse } from './endpoints';
import type { World } from './world';

export const seed = () => ({
  /** User ids by the `authorization` that speaks for them. */
  logins: new Map<string, number | string>(),
});

/** Logs an account in, as every way of logging in does at its end. */
export function logIn(world: World, { user }: Account): LoginResult {
  const token = randomUUID();
  world.session.logins.set(`Bearer ${token}`, user.userId);
  // A user whose `agentId` belongs to no customer still logs in, with `relations` undefined.
  const customer = world.company.customers.find((one) => one.agentId === user.agentId);
  return { token, detail: [user], relations: customer?.relations };
}

export const endpoints: Endpoint[] = [
  open.post<LoginAccount>(router.HTTP_AGENT_LOGIN, ({ world, body }) => {
    // The key may be a user name or a mobile number; an unknown key and a wrong password get the
    // same refusal.
    const account = world.accounts.find(({ user }) => [user.cUserName, user.mobile].includes(body.key));
    if (!account || account.password !== body.password) throw refuse('用户名或密码错误');
    return logIn(world, account);
  }),

  open.get(router.HTTP_AGENT_MLOGOUT, ({ world, asker }) => {
    if (asker) world.session.logins.delete(asker.authorization);
  }),

  get(router.HTTP_AGENT_GETUSERINFO, ({ asker }) => ({
    ...asker.account.user,
    relations: asker.customer?.relations,
  })),
];
