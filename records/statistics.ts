import type { Numeric } from './decimal';

/** A row of a customer's account: the opening one, a document, or the totals. */
export interface AccountRow {
  cVoucherType?: string;
  cVoucherNo?: string;
  cVoucherTypeName?: string;
  year?: number;
  month?: number;
  day?: number;
  fOrderPrice?: Numeric;
  fExpenseOrderPrice?: Numeric;
  fPaymentPrice?: Numeric;
  fRefundPrice?: Numeric;
  fRebatePrice?: Numeric;
  /** Rebates that were used like money. */
  fRebateTOCashPrice?: Numeric;
  /** What is left of all payments, and of the rebates. */
  fPayTotalMoney?: Numeric;
  fRebateTotalMoney?: Numeric;
}

/** What was ordered in a month. */
export interface MonthRow {
  year: number;
  month: number;
  margin?: string;
  orderCount: number;
  orderPrice: Numeric;
  deliveryPrice: Numeric;
}

/** Which figures of a supplier's business are asked for. Days are written "yyyy-MM-dd". */
export interface StatisticsCondition {
  /** "OTHER" means the days from `startDate` to `endDate`; the others are the one in which `startDate` or today lies. */
  timeType?: 'DATE' | 'WEEK' | 'MONTH' | 'YEAR' | 'OTHER';
  startDate?: string;
  endDate?: string;
  /** Empty for the customers of all categories. */
  agentCategoryId?: string;
  /** One of the supplier's organisations, or all of them. */
  orgId?: number | null;
}

/** What waits for the supplier. */
export interface WaitingCounts {
  confirmOrderCount: number;
  confirmPayCount: number;
  confirmSaleReturnCount: number;
}

export interface BusinessOverview {
  ordersPrice: Numeric;
  ordersCount: Numeric;
  paysPrice: Numeric;
  paysCount: Numeric;
  deliverysPrice: Numeric;
  deliverysCount: Numeric;
  saleReturnPrice: Numeric;
  saleReturnCount: Numeric;
}

/** How orders or deliveries went on: an entry of each list for each point of time. */
export interface MonthAndPrice {
  months: string[];
  prices?: Numeric[] | null;
  orderCounts?: Numeric[] | null;
}

/** A row of a ranking, of products or of customers. */
export interface TopItem {
  cProductName?: string;
  cSpecDescription?: string;
  priceFormat?: string;
  agentName?: string;
  totalMoney?: string;
  /** Its share of the whole. */
  percent: Numeric;
}
