import { readUnmasked } from '../../../app/readUnmasked';
import { router } from '../../../app/router';
import type { Numeric } from '../../../records/decimal';
import type { ExpenseOrder } from '../../../records/expenseOrder';

/** What the customer of an expense order has to pay it with. */
export interface Balance {
  iPayNotUsedAmount?: Numeric;
  creditValue?: Numeric;
  /** In spite of its name: the customer's credit is shown. */
  isHideCusCreLine?: boolean;
}

export const fetchBalance = ({ agent, agentId, bizId, orgId }: ExpenseOrder) =>
  readUnmasked<Balance>(router.HTTP_PAYMENT_GETBALANCE, {
    iAgentId: agent?.id ?? agentId,
    bizId,
    ...(orgId && { orgId }),
  });
