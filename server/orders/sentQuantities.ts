import { FloatCalc, sum } from '../../records/decimal';
import type { Delivery } from '../../records/delivery';
import type { Order, OrderDetail } from '../../records/order';
import type { World } from '../world';

const deliveriesOf = ({ deliveries }: World, orderNo: string | undefined): Delivery[] =>
  deliveries.filter(({ cOrderNo }) => cOrderNo === orderNo);

/** How much of an order's line these deliveries take. */
const takenBy = (deliveries: Delivery[], lineId?: number): number =>
  sum(
    deliveries
      .flatMap(({ oDeliveryDetails }) => oDeliveryDetails)
      .filter(({ iOrderDetailId }) => iOrderDetailId === lineId)
      .map(({ iSendQuantity }) => iSendQuantity),
  );

const isAudited = ({ cStatusCode }: Delivery): boolean => cStatusCode !== 'NOTDELIVER';

/** How much of an order's line has left so far, with all its deliveries that were audited. */
export const sentOf = (world: World, orderNo: string, lineId?: number): number =>
  takenBy(deliveriesOf(world, orderNo).filter(isAudited), lineId);

/** How much of a line no delivery takes yet. */
export function leftOf(world: World, { cOrderNo }: Order, { id, iQuantity, bClosed }: OrderDetail): number {
  return bClosed ? 0 : Number(FloatCalc.sub(iQuantity, takenBy(deliveriesOf(world, cOrderNo), id)));
}

/** How far deliveries, and lines that were closed, have brought a confirmed order. */
export function progressOf(world: World, order: Order): 'CONFIRMORDER' | 'DELIVERGOODS' | 'ENDORDER' | 'closed' {
  const deliveries = deliveriesOf(world, order.cOrderNo);
  if (order.oOrderDetails.some((line) => leftOf(world, order, line) > 0)) return 'CONFIRMORDER';
  if (deliveries.length === 0) return 'closed';
  if (!deliveries.every(isAudited)) return 'CONFIRMORDER';
  return deliveries.every(({ cStatusCode }) => cStatusCode === 'DELIVERED') ? 'ENDORDER' : 'DELIVERGOODS';
}
