import { router } from '../../app/router';
import { type Call, type Endpoint, get, post } from '../endpoints';
import type { Customer, Shop } from './company';
import { customerOf } from './customers';

type Asked = Pick<Call, 'world' | 'asker' | 'query'>;

/** The customer who asks, or whom a manager names. */
export const buyerOf = (asked: Asked): Customer | undefined =>
  asked.asker.customer ?? (asked.query.iAgentId ? customerOf(asked, asked.query.iAgentId) : undefined);

/**
 * Where the asker buys: in the trade relation that the request names, else in all of his.
 * One who isn't a customer sees what his company sells, or what the customer buys whom he names.
 */
export function shopsOf(asked: Asked): (Shop & { id?: number })[] {
  const { world, asker, query } = asked;
  const { account } = asker;
  const customer = buyerOf(asked);
  if (!customer) return world.company.companies.find(({ corpId }) => corpId === account.user.corpId)?.units ?? [];
  return customer.relations.filter(({ id }) => !query.relationId || id === Number(query.relationId));
}

export const seed = () => ({
  /** Who asked to become a supplier's customer. */
  applications: [] as { alias: string; bizId: number; agentId: number }[],
});

export const endpoints: Endpoint[] = [
  // Whether the customer deals with the supplier himself, not through another dealer.
  get(router.HTTP_AGENT_DIRECTRELATIONEXIST, (call, agentId) => customerOf(call, agentId).relations.length > 0),

  get(router.HTTP_AGENT_RELATIONSEXITS, ({ world }, bizId, agentId) => {
    const customer = world.company.customers.find((one) => one.agentId === Number(agentId));
    return !!customer?.relations.some((relation) => relation.bizId === Number(bizId));
  }),

  post(router.HTTP_AGENT_APPLYPOTENTIALAGENT, ({ world }, alias, bizId, agentId) => {
    world.relations.applications.push({ alias, bizId: Number(bizId), agentId: Number(agentId) });
  }),
];
