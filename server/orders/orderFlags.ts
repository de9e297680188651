/*
 * Derives what can be done with an order from its status, its money and its deliveries, without
 * storing anything or changing the order. The lines come back as copies with flags of their own,
 * and the flags of the whole order are drawn from these.
 */
import type { Order, OrderFlags } from '../../records/order';
import { moneyOf } from '../payments/ledger';
import type { World } from '../world';
import { isReturnable } from './returnedQuantities';
import { leftOf } from './sentQuantities';

/** What may be done with an order as it stands: the screens show their buttons by it, and requests are refused by it. */
export function flagsOf(world: World, order: Order): OrderFlags & Pick<Order, 'oOrderDetails'> {
  const { cOrderNo, cStatusCode = '' } = order;
  const { paid, unconfirmed, unpaid } = moneyOf(world, cOrderNo!);
  const isSubmitted = cStatusCode === 'SUBMITORDER';
  const isConfirmed = cStatusCode === 'CONFIRMORDER';
  // A draft or a refused order isn't open, so it can't be paid.
  const isOpen = !['SAVEORDER', 'OPPOSE'].includes(cStatusCode);
  // The delivery's own status doesn't matter here: one that hasn't left yet blocks the rollback
  // too.
  const isInDelivery = world.deliveries.some((delivery) => delivery.cOrderNo === cOrderNo);
  // What is closed is not delivered any more.
  const oOrderDetails = order.oOrderDetails.map((line) => ({
    ...line,
    isShowClosedDetail: isConfirmed && leftOf(world, order, line) > 0,
    isShowOpenDetail: !!line.bClosed,
    bClosed: undefined,
  }));
  // One line with goods left is enough to offer closing and delivering. As the lines' flag needs
  // isConfirmed, both end with that status.
  const isLeft = oOrderDetails.some(({ isShowClosedDetail }) => isShowClosedDetail);
  return {
    oOrderDetails,
    isShowConfirmBtn: isSubmitted,
    isShowOpposeBtn: isSubmitted,
    isShowDelBtn: ['SAVEORDER', 'SUBMITORDER', 'OPPOSE'].includes(cStatusCode) && paid + unconfirmed === 0,
    isShowOrderRollBack: isConfirmed && !isInDelivery,
    isShowClosedDetail: isLeft,
    isShowOpenDetail: oOrderDetails.some(({ isShowOpenDetail }) => isShowOpenDetail),
    isShowCreateDeliveryBtn: isLeft,
    isShowPayBtn: isOpen && unpaid > 0 && !(isSubmitted && world.tenant.options.ORDERPAYFORCONFIRM),
    isShowSaleReturnBtn: isReturnable(world, order),
    isShowAgentUserSubmitBtn: cStatusCode === 'SAVEORDER',
  };
}
