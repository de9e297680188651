import type { Rights } from '../../app/session';
import { offeredTypes } from '../../services/documents/list/offeredTypes';

/** Who looks for documents. */
export interface Reader {
  rights: Rights;
  /** The tenant sells goods before they are there. */
  hasPresales: boolean;
  /** Others sell through the company. What concerns money then has no tab of its own. */
  runsChannel: boolean;
  worksForUnit: boolean;
}

const moneyRules = {
  receiptOrder: (rights: Rights) => rights.receivablesDetail,
  refundOrderList: (rights: Rights) => rights.refundList,
  rebateOrderList: (rights: Rights) => rights.rebateMoney || rights.rebateProduct,
};

export type MoneyKey = keyof typeof moneyRules;

const rules = {
  salesOrder: ({ rights }: Reader) => rights.orderList,
  preSaleOrders: ({ hasPresales }: Reader) => hasPresales,
  deliveryOrder: ({ rights }: Reader) => rights.deliveryOrderList,
  saleReturnOrder: ({ rights }: Reader) => rights.returnedPurchaseList,
  receiptOrder: ({ rights, runsChannel }: Reader) => runsChannel && moneyRules.receiptOrder(rights),
  expenseOrders: ({ rights, worksForUnit }: Reader) => rights.expenseOrderList && !worksForUnit,
  refundOrderList: ({ rights, runsChannel }: Reader) => runsChannel && moneyRules.refundOrderList(rights),
  rebateOrderList: ({ rights, runsChannel }: Reader) => runsChannel && moneyRules.rebateOrderList(rights),
  withdrawalOrderList: ({ rights }: Reader) => rights.withdrawalList,
};

export type DocumentKey = keyof typeof rules;

/** The kinds of documents that a manager may choose from. */
export const visibleTypes = (reader: Reader, asked?: string): DocumentKey[] => offeredTypes(rules, reader, asked);

/** The same on the tab for money. */
export const visibleMoney = (rights: Rights, asked?: string): MoneyKey[] => offeredTypes(moneyRules, rights, asked);

const channelRules = {
  salesOrder: (rights: Rights) => rights.orderList,
  saleReturnOrder: (rights: Rights) => rights.returnedPurchaseList,
};

/** And of what others sell on the company's platform. */
export const visibleInChannel = (rights: Rights, asked?: string) => offeredTypes(channelRules, rights, asked);
