import { ask } from '../../../../app/views';
import type { SaleReturn, SaleReturnDetail } from '../../../../records/saleReturn';

/**
 * Lets the user pick, delivery by delivery, what he gives back. Answers with the return as it is then.
 * One that has been saved comes with the lines that the server knows of it.
 */
export const chooseReturnGoods = async (
  saleReturnInitData: SaleReturn,
  saved: SaleReturnDetail[],
): Promise<SaleReturn | undefined> =>
  (await ask<{ chooseReturnOrders?: SaleReturn }>('pages/chooseReturn.html', { saleReturnInitData, saved }))
    ?.chooseReturnOrders;
