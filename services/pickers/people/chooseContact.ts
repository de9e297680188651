import { ask } from '../../../app/views';
import type { Contact } from '../../../records/contact';

/** One of the people of the dealer, or of the customer for whom a manager orders. */
export async function chooseContact(): Promise<Contact | undefined> {
  return (await ask<{ contact: Contact }>('pages/selectContacts.html'))?.contact;
}
