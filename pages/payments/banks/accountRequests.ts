import { equals, fetchRows } from '../../../app/query';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { BankAccount } from '../../../records/bankAccount';
import type { Numeric } from '../../../records/decimal';
import { showError } from '../../../services/ui';

/** The accounts of a customer, or of one of his users, also those that are stopped. */
export const fetchAccounts = (agentId: Numeric, userId?: Numeric | null) =>
  fetchRows<BankAccount>({
    url: router.HTTP_AGENT_GETAGENTFINANCIALLISTWITHOUTSTOPED,
    conditions: [...(userId ? [equals('userId', userId, 'LONG')] : []), equals('agentId', agentId, 'LONG')],
  });

/** Null when it is gone. */
export async function fetchAccount(id: Numeric): Promise<BankAccount | null | undefined> {
  const url = format(router.HTTP_AGENT_GETAGENTFINANCIALSBYID, id);
  const reply = await rest.getJSON<BankAccount | null>({ url, isAwaited: true });
  return reply && (reply.data ?? null);
}

/** Answers with the account as it is from now on. */
export async function enableAccount(id: number, agentId: Numeric | undefined, enabled: boolean) {
  const reply = await rest.postData<BankAccount | null>({
    url: router.HTTP_AGENT_STOPAGENTFINANCIAL,
    params: { id, agentId, enabled },
    showPreloader: true,
    error: showError,
  });
  return reply?.data ?? undefined;
}
