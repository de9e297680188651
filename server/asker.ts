import type { TradeRelation } from '../records/session';
import { refuse } from './endpoints';
import type { Account } from './people/accounts';
import type { Customer } from './people/company';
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

/** As the `SignIn` header has it; plain links carry the same in their query. */
interface SignIn {
  terminal?: number | string;
  representAgent?: boolean | string;
  representId?: number | string;
  relationId?: number | string;
}

function parseSignIn(header: string): SignIn {
  try {
    return JSON.parse(header);
  } catch {
    throw refuse('非法的请求（禁止访问)', 944);
  }
}

/** Finds the login behind a request; none when it has ended or never was. */
export function whoAsks(world: World, authorization: string, header?: string, query: SignIn = {}): Asker | undefined {
  const userId = world.session.logins.get(authorization);
  const account = world.accounts.find(({ user }) => user.userId === userId);
  if (!account) return;
  const { isAgent, agentId, corpId } = account.user;
  const { terminal, representAgent, representId, relationId } = header ? parseSignIn(header) : query;
  const onBehalf = String(representAgent) === 'true';
  const isManagers = onBehalf || Number(terminal) === 1;
  const isStrangers = Number(terminal) === 2 && !authorization.startsWith('VESK ');
  if (isStrangers || (isManagers && isAgent)) throw refuse('非法的请求（禁止访问)', 944);

  const customerId = onBehalf ? Number(representId) : agentId;
  const customer = world.company.customers.find((one) => one.agentId === customerId && one.corpId === corpId);
  if (onBehalf && !customer) throw refuse('代下单的客户不存在', 996);
  const relation = customer?.relations.find(({ id }) => !relationId || id === Number(relationId));
  if (customer && relationId && !relation) throw refuse('交易关系不存在', 996);
  return { account, customer, relation, onBehalf, authorization };
}

/** Managers act for their company, or also on behalf of a customer; buyers are dealers, and managers on their behalf. */
export type Side = 'manager' | 'anyManager' | 'buyer';

/** Refuses who stands on the other side, or lacks the right. Where none is named, the side alone decides. */
export function checkRight({ account, onBehalf }: Asker, by: Side, right?: string): void {
  const { isAgent } = account.user;
  const isRightSide = { manager: !isAgent && !onBehalf, anyManager: !isAgent, buyer: isAgent || onBehalf }[by];
  if (!isRightSide || (right && !account.rights.includes(right))) throw refuse('您没有此操作的权限');
}

/** Refuses managers who lack the right to a list. Dealers find their own documents there. */
export function checkReader(asker: Asker, right: string): void {
  if (!asker.account.user.isAgent) checkRight(asker, 'anyManager', right);
}
