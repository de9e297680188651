import type { Rights, Side } from '../../../app/session';
import { offeredTypes } from '../../../services/documents/list/offeredTypes';

/** Who looks for documents. */
export interface Reader {
  side: Side;
  /** Those of the user's side. */
  rights: Rights;
  isBiz?: boolean;
  userType?: number;
  env?: string;
}

const rules = {
  salesOrder: ({ rights }: Reader) => rights.agentOrderShow,
  deliveryOrder: ({ rights, side }: Reader) => rights[side === 'customer' ? 'agentDeliveryList' : 'deliveryOrderList'],
  saleReturnOrder: ({ rights }: Reader) => rights.agentRetunListShow,
  expenseOrders: ({ rights, isBiz }: Reader) => rights.agentExpenseOrderList && !isBiz,
  refundOrderList: ({ userType, side, env }: Reader) => userType !== 0 && side !== 'onBehalf' && env !== 'q9x',
  rebateOrderList: ({ rights, side, env }: Reader) =>
    rights.agentReturnAccountShow && side !== 'onBehalf' && env !== 'q9x',
  agentWithdrawalList: ({ env }: Reader) => env !== 'q9x',
};

export type DocumentKey = keyof typeof rules;

/** The kinds of documents that a customer may choose from, or who acts for him. */
export const visibleTypes = (reader: Reader, asked?: string): DocumentKey[] => offeredTypes(rules, reader, asked);
