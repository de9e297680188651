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
