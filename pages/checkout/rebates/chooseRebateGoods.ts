import { ask } from '../../../app/views';
import type { Order } from '../../../records/order';
import type { RebateGoodsLine, UsableRebate } from '../../../records/rebate';

/** Lets the user take goods of a rebate, beginning with those that are taken already. Leaves the rebate as it is. */
export async function chooseRebateGoods(
  rebateOrder: UsableRebate,
  order: Order,
): Promise<RebateGoodsLine[] | undefined> {
  const result = await ask<{ selected?: Record<string, RebateGoodsLine[]> }>('pages/rebateSelectProduct.html', {
    rebateOrder,
    order,
  });
  return result?.selected?.[rebateOrder.cRebateNo];
}
