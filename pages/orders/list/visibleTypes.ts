import type { Rights } from '../../../app/session';

const documentKeys = [
  'salesOrder',
  'deliveryOrder',
  'saleReturnOrder',
  'expenseOrders',
  'refundOrderList',
  'rebateOrderList',
  'agentWithdrawalList',
] as const;

export type DocumentKey = (typeof documentKeys)[number];

/** Who looks for documents. */
export interface Reader {
  isCorpUser: boolean;
  /** A manager acts for a customer. */
  isOnBehalf: boolean;
  /** Those of the user's side. */
  rights: Rights;
  isBiz?: boolean;
  userType?: number;
  env?: string;
}

const rules: Record<DocumentKey, (reader: Reader) => unknown> = {
  salesOrder: ({ rights }) => rights.agentOrderShow,
  deliveryOrder: ({ rights, isCorpUser }) => rights[isCorpUser ? 'deliveryOrderList' : 'agentDeliveryList'],
  saleReturnOrder: ({ rights }) => rights.agentRetunListShow,
  expenseOrders: ({ rights, isBiz }) => rights.agentExpenseOrderList && !isBiz,
  refundOrderList: ({ userType, isOnBehalf, env }) => userType !== 0 && !isOnBehalf && env !== 'q9x',
  rebateOrderList: ({ rights, isOnBehalf, env }) => rights.agentReturnAccountShow && !isOnBehalf && env !== 'q9x',
  agentWithdrawalList: ({ env }) => env !== 'q9x',
};

/** The kinds of documents that a reader may choose from. One that he was led to is among them. */
export function visibleTypes(reader: Reader, asked?: string): DocumentKey[] {
  const keys = documentKeys.filter((key) => rules[key](reader) || key === asked);
  return keys.length > 0 ? keys : ['salesOrder'];
}
