import { ask } from '../../../app/views';

/** The customer of a bill that a manager writes. */
export type BillCustomer = {
  id: number;
  bizId: number;
  cName: string;
  relationId: number;
};

export const chooseBillCustomer = (): Promise<BillCustomer | undefined> =>
  ask<BillCustomer>('pages/chooseClient.html?fromCorpNewBill=true');
