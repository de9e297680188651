import { ask } from '../../../app/views';

/** A customer as the supplier's list of all of them has him. */
export interface ListedCustomer {
  agentId: number;
  name: string;
  activate?: boolean;
}

export async function chooseCustomer(): Promise<ListedCustomer | undefined> {
  return (await ask<{ client: ListedCustomer }>('corpPages/selectClients.html'))?.client;
}
