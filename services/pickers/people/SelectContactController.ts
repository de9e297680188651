import { publish } from '../../../app/pageLoader';
import { equals, fetchRows } from '../../../app/query';
import { router } from '../../../app/router';
import { session } from '../../../app/session';
import { sortDefault } from '../../business/lists';
import { html, personBadge, texts, toast } from '../../ui';
import { PickScreen } from '../PickScreen';
import type { Contact } from './chooseContact';

const t = texts('services', 'selectContact');

/** Short names stand as they are, of longer ones the given name. */
function abbreviation(fullName = ''): string {
  const characters = [...fullName];
  return (characters.length > 2 ? characters.slice(-2) : characters).join('');
}

/** The people of the dealer, or of the customer for whom a manager orders. */
export class SelectContactController extends PickScreen<Contact> {
  protected title() {
    return t('选择联系人');
  }

  protected override emptyText() {
    return t('啊哦，您还没有相关的信息～');
  }

  protected async fetch() {
    const { corpUser, iAgentId, context } = session;
    const isSubAccount = !corpUser && context?.userType === 0;
    const contacts = await fetchRows<Contact>({
      url: isSubAccount ? router.HTTP_AGENT_CONTACTSQUERY : router.HTTP_AGENT_CONTACTSQUERYSCHEMA,
      conditions: [
        equals('agentId', corpUser ? iAgentId : context?.agentId, 'LONG'),
        ...(isSubAccount ? [equals('subAgentId', context?.userId, 'LONG')] : []),
      ],
      pageSize: 9999,
    });
    return contacts && sortDefault(contacts);
  }

  protected override find(contacts: Contact[], keyword: string) {
    return contacts.filter(({ fullName, email, mobile }) =>
      [fullName, email, mobile].some((text) => text?.includes(keyword)),
    );
  }

  protected override typed(text: string) {
    super.typed(text);
    if (!this.items) toast(t('暂无相关联系人信息'), 'tips');
  }

  protected row({ id, fullName, mobile, department, isDefault }: Contact) {
    return {
      name: html`${fullName}${isDefault ? html` <span class="tag">${t('默认')}</span>` : ''}`,
      note: [department, mobile].filter(Boolean).join(' | '),
      picture: personBadge(abbreviation(fullName), id),
    };
  }

  protected result(contact: Contact) {
    return { contact };
  }
}
publish({ SelectContactController });
