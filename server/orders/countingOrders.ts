import { FloatCalc } from '../../records/decimal';
import type { Order } from '../../records/order';
import type { World } from '../world';

/**
 * The orders that use something up: credit, rebates, coupons, points, stock. Nothing is booked: what is left
 * follows from these orders, so whatever happens to one of them counts at once.
 */
export const countingOrders = (world: World, agentId?: number, exceptNo?: string): Order[] =>
  world.orders.filter(
    ({ iAgentId, cOrderNo, cStatusCode }) =>
      (!agentId || iAgentId === agentId) &&
      !(exceptNo && cOrderNo === exceptNo) &&
      cStatusCode !== 'SAVEORDER' &&
      cStatusCode !== 'OPPOSE',
  );

/** How much of each SKU of a product has been ordered. */
export function orderedOf(world: World, bizProductId: number, exceptNo?: string): Map<number, number> {
  const ordered = new Map<number, number>();
  for (const { oOrderDetails } of countingOrders(world, undefined, exceptNo)) {
    for (const line of oOrderDetails) {
      if (line.bizProductId !== bizProductId || line.bClosed) continue;
      ordered.set(line.iSKUId, FloatCalc.add(ordered.get(line.iSKUId) ?? 0, line.iQuantity));
    }
  }
  return ordered;
}
