import { equals, fetchRows } from '../../app/query';
import { router } from '../../app/router';
import { isStaff, session } from '../../app/session';
import type { Contact } from '../../records/contact';
import { personBadge, type TemplateResult } from '../ui';

/** The sub-accounts of a customer look after contacts of their own. */
export const isSubAccount = (): boolean => !isStaff() && session.context?.userType === 0;

const ownCustomer = () => (isStaff() ? session.iAgentId : session.context?.agentId);

/** The people of a customer: unless said, of the dealer himself, or of the one for whom a manager orders. */
export function fetchContacts(agentId = ownCustomer()): Promise<Contact[] | undefined> {
  return fetchRows<Contact>({
    url: isSubAccount() ? router.HTTP_AGENT_CONTACTSQUERY : router.HTTP_AGENT_CONTACTSQUERYSCHEMA,
    conditions: [
      equals('agentId', agentId, 'LONG'),
      ...(isSubAccount() ? [equals('subAgentId', session.context?.userId, 'LONG')] : []),
    ],
    pageSize: 9999,
  });
}

/** Short names stand as they are, of longer ones the given name. */
export function contactBadge({ id, fullName }: Contact): TemplateResult {
  const characters = [...(fullName ?? '')];
  return personBadge((characters.length > 2 ? characters.slice(-2) : characters).join(''), id);
}
