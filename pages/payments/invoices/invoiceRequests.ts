import { equals, fetchRows } from '../../../app/query';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { ownUserId } from '../../../app/session';
import type { AgentInvoice } from '../../../records/agentInvoice';
import type { Numeric } from '../../../records/decimal';
import { busy, showError, toast } from '../../../services/ui';

/** Of a customer who was chosen by a trade relation no user is known: then the profiles of all his users come. */
export const fetchInvoices = (agentId: unknown, userId: unknown = ownUserId()) =>
  fetchRows<AgentInvoice>({
    url: router.HTTP_AGENT_GETAGENTINVOICEBYAGENTID,
    conditions: [...(userId ? [equals('userId', userId, 'LONG')] : []), equals('agentId', agentId, 'LONG')],
  });

export async function makeDefaultInvoice(id: number): Promise<boolean> {
  const url = format(router.HTTP_BASE_SETBANKDEFAULT, id);
  return (await busy(rest.getJSON({ url, isAwaited: true, error: showError })))?.code === 200;
}

export async function deleteInvoice(id: number): Promise<boolean> {
  const reply = await rest.postData({
    url: format(router.HTTP_AGENT_DELETEINVOICEBYID, id),
    params: { _method: 'DELETE' },
    showPreloader: true,
    error: ({ message }) => toast(message, 'tips'),
  });
  return reply?.code === 200;
}

/** The type's code and name. */
export interface InvoiceType {
  cCode: string;
  cName: string;
}

export async function fetchInvoiceTypes(): Promise<InvoiceType[] | undefined> {
  const url = router.HTTP_BASE_GETINVOICETYPES;
  const reply = await rest.getJSON<InvoiceType[] | null>({ url, isAwaited: true });
  return reply && (reply.data ?? []);
}

/** The regions that a text names one after the other, the smallest last. */
export async function findRegions(addresssString: string): Promise<{ code?: Numeric }[] | undefined> {
  const url = router.HTTP_AGENT_GETADDRESSBYSTRING;
  const reading = rest.getJSON<{ code?: Numeric }[] | null>({
    url,
    params: { addresssString },
    isAwaited: true,
    error: showError,
  });
  const reply = await busy(reading);
  return reply && (reply.data ?? []);
}
