/*
 * Lists the dealer's own contacts and leads to the page that shows, changes or adds one. Opening
 * the page only clears the old state and asks whether contacts may be added; the list itself is
 * loaded in afterFromPageBack. The button for adding appears once the answer allows it.
 */
import { publish } from '../../../app/pageLoader';
import { open } from '../../../app/views';
import type { Contact } from '../../../records/contact';
import { fetchContacts } from '../../../services/business/contacts';
import { mayMaintain } from '../../../services/business/mayMaintain';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { empty, html, icon, navbar, texts, when } from '../../../services/ui';
import { contactRow } from './contactRow';

const t = texts('pages', 'contacts');

/** The dealer's own people, the default ones first. */
export class ContactsController extends LoadedScreen<Contact[]> {
  private mayAdd = false;
  protected read = () => fetchContacts();

  /**
   * Doesn't pass the call on to the base class, and starts no loading itself.
   */
  override pageInit() {
    this.data = undefined;
    this.mayAdd = false;
    void this.askWhetherToAdd();
  }

  private async askWhetherToAdd() {
    const { page } = this;
    const may = await mayMaintain();
    // An answer for a page that is no longer the current one is dropped.
    if (page !== this.page) return;
    this.mayAdd = may;
    this.update();
  }

  /** One of them may have been changed on the page that was left. */
  afterFromPageBack() {
    void this.load();
  }

  view() {
    const add = () => html`
      <button class="navbar-link" aria-label=${t('新增联系人')} @click=${() => open('pages/contactsNew.html')}>
        ${icon('plus')}
      </button>`;
    return html`
      ${navbar({ title: t('联系人'), right: html`${when(this.mayAdd, add)}` })}
      <div class="page-content">${this.content((contacts) => this.list(contacts))}</div>`;
  }

  private list(contacts: Contact[]) {
    if (contacts.length === 0) return empty({ icon: icon('users-round'), text: t('您还没有联系人') });
    // Two filters keep the order within each group: of A, B and C with B as default, the cards
    // hold B, then A and C. A group without members is left out, or an empty card would show.
    const groups = [contacts.filter(({ isDefault }) => isDefault), contacts.filter(({ isDefault }) => !isDefault)];
    return groups
      .filter((group) => group.length > 0)
      .map(
        (group) =>
          html`<div class="card">${group.map((contact) =>
            contactRow(contact, () => open('pages/contactsNew.html', { id: contact.id })),
          )}</div>`,
      );
  }
}
publish({ ContactsController });
