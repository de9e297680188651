import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { isStaff, ownAgentId, session } from '../../../app/session';
import type { Envelope } from '../../../records/envelope';
import type { ShipToAddress } from '../../../records/shipToAddress';
import type { Writing } from '../../../services/screens/RecordPost';
import { showError } from '../../../services/ui';

/** Answers nothing when the server refused or didn't answer. */
export async function fetchAddresses(agentId = ownAgentId()): Promise<ShipToAddress[] | undefined> {
  const { userType, userId } = session.context ?? {};
  const isSubAccount = !isStaff() && userType === 0;
  const reply = await rest.postData<ShipToAddress[] | null>({
    url: router.HTTP_AGENT_GETAGENTADDRESSLISTBYAGENTID,
    params: { agentId, ...(isSubAccount && { userId }) },
    isRead: true,
  });
  return reply && (reply.data ?? []);
}

/** The region's names and the county's id stand in the record a second time. */
interface FormFields {
  cDistrct?: string;
  cRegion?: ShipToAddress['region'];
}

type Send = (writing: Writing) => Promise<Envelope<ShipToAddress | null> | undefined>;

const sendAtOnce: Send = (writing) => rest.postData({ ...writing, showPreloader: true, error: showError });

/** Answers with the address as it is kept now, or with nothing: the user has been told why. */
export async function saveAddress(
  address: Partial<ShipToAddress> & FormFields,
  send = sendAtOnce,
): Promise<ShipToAddress | undefined> {
  const reply = await send({ url: router.HTTP_BASE_SAVESHIPTOADDRESS, params: address, isNew: !address.id });
  if (reply && !reply.data) showError(reply);
  return reply?.data ?? undefined;
}

/** `agentid` is named by managers who look after a customer. */
export const addressDeletion = (id: number, agentid?: number): Writing => ({
  url: format(router.HTTP_AGENT_DELETESHIPTOADDRESSBYID, id),
  params: { _method: 'DELETE', agentid },
});

export const deleteAddress = async (id: number): Promise<boolean> => !!(await sendAtOnce(addressDeletion(id)));
