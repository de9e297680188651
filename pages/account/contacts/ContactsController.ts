import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { open } from '../../../app/views';
import type { Contact } from '../../../records/contact';
import { fetchContacts } from '../../../services/business/contacts';
import { mayMaintain } from '../../../services/business/mayMaintain';
import { empty, html, icon, loadFailed, navbar, skeletonRows, texts, when } from '../../../services/ui';
import { contactRow } from './contactRow';

const t = texts('pages', 'contacts');

/** The dealer's own people, the default ones first. */
export class ContactsController extends Screen {
  private contacts?: Contact[];
  private hasFailed = false;
  private mayAdd = false;

  pageInit() {
    this.contacts = undefined;
    this.mayAdd = false;
    void this.askWhetherToAdd();
  }

  private async askWhetherToAdd() {
    const { page } = this;
    const may = await mayMaintain();
    if (page !== this.page) return;
    this.mayAdd = may;
    this.update();
  }

  afterFromPageBack() {
    void this.load();
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    const contacts = await fetchContacts();
    if (page !== this.page) return;
    this.contacts = contacts ?? this.contacts;
    this.hasFailed = !this.contacts;
    this.update();
  }

  view() {
    const add = () => html`
      <button class="navbar-link" aria-label=${t('新增联系人')} @click=${() => open('pages/contactsNew.html')}>
        ${icon('plus')}
      </button>`;
    return html`
      ${navbar({ title: t('联系人'), right: html`${when(this.mayAdd, add)}` })}
      <div class="page-content">${this.list()}</div>`;
  }

  private list() {
    const { contacts } = this;
    if (this.hasFailed) return loadFailed(() => this.load());
    if (!contacts) return skeletonRows();
    if (contacts.length === 0) return empty({ icon: icon('users-round'), text: t('您还没有联系人') });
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
