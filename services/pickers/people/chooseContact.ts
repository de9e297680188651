import { ask } from '../../../app/views';

export interface Contact {
  id: number;
  fullName?: string;
  mobile?: string;
  countryCode?: string;
  email?: string;
  department?: string;
  isDefault?: boolean;
}

/** One of the people of the dealer, or of the customer for whom a manager orders. */
export async function chooseContact(): Promise<Contact | undefined> {
  return (await ask<{ contact: Contact }>('pages/selectContacts.html'))?.contact;
}
