import type { Rights } from '../../../app/session';
import { offeredTypes } from '../../../services/documents/list/offeredTypes';

/** Who looks for documents. */
export interface Reader {
  isStaff: boolean;
  /** A manager acts for a customer. */
  isOnBehalf: boolean;
  /** Those of the user's side. */
  rights: Rights;
  isBiz?: boolean;
  userType?: number;
  env?: string;
}

const rules = {
  salesOrder: ({ rights }: Reader) => rights.agentOrderShow,
  deliveryOrder: ({ rights, isStaff }: Reader) => rights[isStaff ? 'deliveryOrderList' : 'agentDeliveryList'],
  saleReturnOrder: ({ rights }: Reader) => rights.agentRetunListShow,
  expenseOrders: ({ rights, isBiz }: Reader) => rights.agentExpenseOrderList && !isBiz,
  refundOrderList: ({ userType, isOnBehalf, env }: Reader) => userType !== 0 && !isOnBehalf && env !== 'q9x',
  rebateOrderList: ({ rights, isOnBehalf, env }: Reader) =>
    rights.agentReturnAccountShow && !isOnBehalf && env !== 'q9x',
  agentWithdrawalList: ({ env }: Reader) => env !== 'q9x',
};

export type DocumentKey = keyof typeof rules;

/** The kinds of documents that a customer may choose from, or who acts for him. */
export const visibleTypes = (reader: Reader, asked?: string): DocumentKey[] => offeredTypes(rules, reader, asked);
