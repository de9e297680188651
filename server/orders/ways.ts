/*
 * Stores for each customer the ways he has chosen; pricing an order lays them over the usual ones
 * to find its payment way.
 */
import { router } from '../../app/router';
import { type Endpoint, post } from '../endpoints';
import { customerOf } from '../people/customers';
import type { Ways } from './orderHeader';

/** How customers settle and get their orders, where they have said so. */
export const seed = () => ({}) as Record<number, Ways>;

export const endpoints: Endpoint[] = [
  post<Ways & { bizId?: number }>(router.HTTP_AGENT_SAVEAGENTWAYS, (call) => {
    const { iSettlementWayId, iShippingChoiceId, cPaywayCode } = call.body;
    const { agentId } = customerOf(call, undefined);
    // A way that is missing, empty or zero in the body keeps its stored value.
    call.world.ways[agentId] = {
      ...call.world.ways[agentId],
      ...(iSettlementWayId && { iSettlementWayId: Number(iSettlementWayId) }),
      ...(iShippingChoiceId && { iShippingChoiceId: Number(iShippingChoiceId) }),
      ...(cPaywayCode && { cPaywayCode }),
    };
  }),
];
