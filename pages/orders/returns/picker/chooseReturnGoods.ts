import { ask } from '../../../../app/views';
import type { SaleReturn } from '../../../../records/saleReturn';

/** Lets the user pick, delivery by delivery, what he gives back. Answers with the return as it is then. */
export const chooseReturnGoods = async (saleReturn: SaleReturn): Promise<SaleReturn | undefined> =>
  (await ask<{ chooseReturnOrders?: SaleReturn }>('pages/chooseReturn.html', { saleReturnInitData: saleReturn }))
    ?.chooseReturnOrders;
