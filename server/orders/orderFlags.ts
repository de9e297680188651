import type { Order, OrderDetail, OrderFlags } from '../../records/order';
import { moneyOf } from '../payments/ledger';
import type { World } from '../world';

/** Closed lines are delivered no further. */
const closing = (
  line: OrderDetail,
  isConfirmed: boolean,
): Pick<OrderFlags, 'isShowClosedDetail' | 'isShowOpenDetail'> => ({
  isShowClosedDetail: isConfirmed && !line.bClosed,
  isShowOpenDetail: !!line.bClosed,
});

/** What may be done with an order as it stands: the screens show their buttons by it, and requests are refused by it. */
export function flagsOf(world: World, order: Order): OrderFlags & Pick<Order, 'oOrderDetails'> {
  const { cOrderNo, cStatusCode = '' } = order;
  const { paid, unconfirmed, unpaid } = moneyOf(world, cOrderNo!);
  const isSubmitted = cStatusCode === 'SUBMITORDER';
  const isConfirmed = cStatusCode === 'CONFIRMORDER';
  const isOpen = !['SAVEORDER', 'OPPOSE'].includes(cStatusCode);
  const oOrderDetails = order.oOrderDetails.map((line) => ({ ...line, ...closing(line, isConfirmed) }));
  return {
    oOrderDetails,
    isShowConfirmBtn: isSubmitted,
    isShowOpposeBtn: isSubmitted,
    isShowDelBtn: ['SAVEORDER', 'SUBMITORDER', 'OPPOSE'].includes(cStatusCode) && paid + unconfirmed === 0,
    isShowOrderRollBack: isConfirmed,
    isShowClosedDetail: oOrderDetails.some(({ isShowClosedDetail }) => isShowClosedDetail),
    isShowOpenDetail: oOrderDetails.some(({ isShowOpenDetail }) => isShowOpenDetail),
    isShowCreateDeliveryBtn: isConfirmed,
    isShowPayBtn: isOpen && unpaid > 0 && !(isSubmitted && world.tenant.options.ORDERPAYFORCONFIRM),
    isShowSaleReturnBtn:
      ['TAKEDELIVERY', 'ENDORDER'].includes(cStatusCode) && !order.oOrderDetails.every(({ bClosed }) => bClosed),
    isShowAgentUserSubmitBtn: cStatusCode === 'SAVEORDER',
  };
}
