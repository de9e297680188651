import type { TradeRelation } from '../records/session';
import type { Account } from './accounts';
import type { Customer } from './company';
import { refuse } from './endpoints';
import type { World } from './world';

/** Who asks, and for whom. */
export interface Asker {
  account: Account;
  /** The dealer whose business it is: the asker's own company, or the customer a manager orders for. */
  customer?: Customer;
  /** The trade relation that the answer is about. */
  relation?: TradeRelation;
  /** A manager orders on behalf of `customer`. */
  onBehalf: boolean;
  /** The whole `authorization`, under which the login is kept. */
  authorization: string;
}

interface SignIn {
  clientType?: number;
  terminal?: number;
  representAgent?: boolean;
  representId?: number;
  relationId?: number | string;
}

function parseSignIn(header = '{}'): SignIn {
  try {
    return JSON.parse(header);
  } catch {
    throw refuse('非法的请求（禁止访问)', 944);
  }
}

/** Finds the login behind a request; none when it has ended or never was. */
export function whoAsks(world: World, authorization = '', signInHeader?: string): Asker | undefined {
  const account = world.accounts.find((one) => one.user.userId === world.session.logins.get(authorization));
  if (!account) return;
  const { user } = account;
  const signIn = parseSignIn(signInHeader);
  const onBehalf = signIn.representAgent === true;
  const forManagersOnly = onBehalf || signIn.terminal === 1;
  if (signIn.terminal === 2 || (user.isAgent && forManagersOnly)) throw refuse('非法的请求（禁止访问)', 944);

  const agentId = onBehalf ? signIn.representId : user.agentId;
  const customer = world.company.customers.find((one) => one.agentId === agentId);
  if (onBehalf && !customer) throw refuse('代下单的客户不存在', 996);
  const relation = signIn.relationId
    ? customer?.relations.find((one) => one.id === Number(signIn.relationId))
    : customer?.relations[0];
  if (signIn.relationId && !relation) throw refuse('交易关系不存在', 996);
  return { account, customer, relation, onBehalf, authorization };
}
