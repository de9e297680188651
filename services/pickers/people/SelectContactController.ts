/*
 * Lists the fetched contacts in the order that `sortDefault` gives them and searches them on the
 * spot, without another request. The picked one goes back as `contact`, the field that
 * `chooseContact` unwraps.
 */
import { publish } from '../../../app/pageLoader';
import type { Contact } from '../../../records/contact';
import { sortDefault } from '../../../records/sortDefault';
import { contactBadge, fetchContacts } from '../../business/contacts';
import { html, texts, toast } from '../../ui';
import { PickScreen } from '../PickScreen';

const t = texts('services', 'selectContact');

/** The people of the dealer, or of the customer for whom a manager orders. */
export class SelectContactController extends PickScreen<Contact> {
  protected title() {
    return t('选择联系人');
  }

  protected override emptyText() {
    return t('啊哦，您还没有相关的信息～');
  }

  protected async fetch() {
    return sortDefault(await fetchContacts());
  }

  /**
   * One matching field is enough, and a missing one simply doesn't match. The keyword is plain
   * text here, not an expression.
   */
  protected override find(contacts: Contact[], keyword: string) {
    return contacts.filter(({ fullName, email, mobile }) =>
      [fullName, email, mobile].some((text) => text?.includes(keyword)),
    );
  }

  protected override typed(text: string) {
    super.typed(text);
    // As long as `items` is absent there is nothing to search, so typing is answered with a toast.
    if (!this.items) toast(t('暂无相关联系人信息'), 'tips');
  }

  /**
   * Missing parts of the note are dropped before joining, so a lone phone number has no " | "
   * beside it.
   */
  protected row(contact: Contact) {
    const { fullName, mobile, department, isDefault } = contact;
    return {
      name: html`${fullName}${isDefault ? html` <span class="tag">${t('默认')}</span>` : ''}`,
      note: [department, mobile].filter(Boolean).join(' | '),
      picture: contactBadge(contact),
    };
  }

  protected result(contact: Contact) {
    return { contact };
  }
}
publish({ SelectContactController });
