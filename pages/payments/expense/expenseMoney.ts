import { unmasked } from '../../../app/reply';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Numeric } from '../../../records/decimal';
import type { ExpenseOrder } from '../../../records/expenseOrder';
import { showError } from '../../../services/ui';

/** What the customer of an expense order has to pay it with. */
export interface Balance {
  iPayNotUsedAmount?: Numeric;
  creditValue?: Numeric;
  /** In spite of its name: the customer's credit is shown. */
  isHideCusCreLine?: boolean;
}

/** Nobody waits for it: it comes after the document, or not at all. */
export async function fetchBalance({ agent, agentId, bizId, orgId }: ExpenseOrder) {
  const params = { iAgentId: agent?.id ?? agentId, bizId, ...(orgId && { orgId }) };
  const reply = await rest.getJSON<Balance | null>({ url: router.HTTP_PAYMENT_GETBALANCE, params, error: showError });
  return reply && unmasked(reply);
}
