import { equals, fetchRows } from '../../../app/query';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { withoutNulls } from '../../../records/absent';
import type { BankAccount } from '../../../records/bankAccount';
import type { Numeric } from '../../../records/decimal';
import { showError } from '../../../services/ui';

/** The accounts of a customer, or one user's of his. */
export const fetchAccounts = async (agentId: Numeric, userId?: Numeric | null): Promise<BankAccount[] | undefined> =>
  withoutNulls(
    await fetchRows<BankAccount>({
      url: router.HTTP_AGENT_GETAGENTFINANCIALLISTWITHOUTSTOPED,
      conditions: [...(userId ? [equals('userId', userId, 'LONG')] : []), equals('agentId', agentId, 'LONG')],
    }),
  );

export async function fetchAccount(id: Numeric): Promise<BankAccount | undefined> {
  const url = format(router.HTTP_AGENT_GETAGENTFINANCIALSBYID, id);
  return (await rest.getJSON<BankAccount | null>({ url, isAwaited: true }))?.data ?? undefined;
}

const change = <Data>(url: string, params: object) =>
  rest.postData<Data | null>({ url, params, showPreloader: true, error: showError });

export const saveAccount = async (account: object): Promise<boolean> =>
  !!(await change(router.HTTP_AGENT_SAVEAGENTFINANCIAL, account));

export const deleteAccount = async (id: number): Promise<boolean> =>
  !!(await change(format(router.HTTP_AGENT_DELETEAGENTFINANCIAL, id), { _method: 'DELETE' }));

/** Answers with the account as it is from now on. */
export const enableAccount = async (id: number, agentId: Numeric | undefined, enabled: boolean) =>
  (await change<BankAccount>(router.HTTP_AGENT_STOPAGENTFINANCIAL, { id, agentId, enabled }))?.data ?? undefined;
