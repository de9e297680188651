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

/**
 * The kinds of documents that a manager may choose from. One that he was led to is among them if he has the right to
 * it, also where it is usually found elsewhere.
 */
export function visibleTypes(reader: Reader, asked?: string): DocumentKey[] {
  const anywhere = { ...reader, hasPresales: true, runsChannel: true, worksForUnit: false };
  const isAllowed = offeredTypes(rules, anywhere).some((key) => key === asked);
  return offeredTypes(rules, reader, isAllowed ? asked : undefined);
}

/** The same on the tab for money. */
export const visibleMoney = (rights: Rights): MoneyKey[] => offeredTypes(moneyRules, rights);

const channelRules = {
  salesOrder: (rights: Rights) => rights.orderList,
  saleReturnOrder: (rights: Rights) => rights.returnedPurchaseList,
};

/** And of what others sell on the company's platform. */
export const visibleInChannel = (rights: Rights, asked?: string) => offeredTypes(channelRules, rights, asked);
