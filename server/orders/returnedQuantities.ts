import { sum } from '../../records/decimal';
import type { Order } from '../../records/order';
import type { World } from '../world';

/** How much of a delivery's line was given back, or is about to be, with other returns than this one. */
export function returnedOf({ returns }: World, deliveryDetailId?: number, exceptNo?: string): number {
  const lines = returns
    .filter(
      ({ cSaleReturnNo, cSaleReturnStatus }) => cSaleReturnStatus !== 'OPPOSESALERETURN' && cSaleReturnNo !== exceptNo,
    )
    .flatMap(({ oSaleReturnDetails }) => oSaleReturnDetails)
    .filter(({ iDeliveryDetailId }) => iDeliveryDetailId && iDeliveryDetailId === deliveryDetailId);
  return sum(lines.map(({ fReturnQuantity }) => fReturnQuantity));
}

/** Whether some of an order's goods have arrived and not been given back. */
export const isReturnable = (world: World, { cOrderNo }: Order): boolean =>
  world.deliveries
    .filter((delivery) => delivery.cOrderNo === cOrderNo && delivery.cStatusCode === 'DELIVERED')
    .flatMap(({ oDeliveryDetails }) => oDeliveryDetails)
    .some(({ id, iSendQuantity }) => Number(iSendQuantity) > returnedOf(world, id));
