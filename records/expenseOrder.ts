import type { Attachment } from './attachment';
import { FloatCalc, type Numeric } from './decimal';
import type { PayStatus } from './payment';

/** A charge that the supplier raises against a customer. */
export interface ExpenseOrder {
  expenseOrderNo: string;
  /** Not audited, audited, closed. */
  statusCode: 'NOTCONFIRM' | 'ENDCONFIRM' | 'CANCEL';
  statusName: string;
  payStatusCode: PayStatus;
  createDate: string;
  agent?: { id: number; name: string };
  agentId: number;
  agentRelationId?: number;
  bizId: number;
  bizName?: string;
  orgId?: number;
  salesOrgId?: number;
  salesOrgName?: string;
  settlementOrgId?: number;
  settlementOrgName?: string;
  expenseOrderTypeId: number;
  expenseOrderTypeName?: string;
  price: Numeric;
  /** What has been paid of it, and what waits for the supplier's word. */
  confirmPrice?: Numeric;
  unConfirmPrice?: Numeric;
  corpContactId?: number;
  corpContactUserName?: string;
  remark?: string;
  attachments?: Attachment[];
}

/** What a manager writes into one. */
export type WrittenExpense = Pick<
  ExpenseOrder,
  | 'agentId'
  | 'bizId'
  | 'salesOrgId'
  | 'settlementOrgId'
  | 'expenseOrderTypeId'
  | 'price'
  | 'remark'
  | 'corpContactId'
  | 'attachments'
>;

/** What nobody has paid yet. Where the amounts are hidden, so is this one. */
export function unPaidMoney(expense: Pick<ExpenseOrder, 'price' | 'confirmPrice' | 'unConfirmPrice'>): Numeric {
  const { price = 0, confirmPrice = 0, unConfirmPrice = 0 } = expense;
  const hidden = [price, confirmPrice, unConfirmPrice].find((amount) => Number.isNaN(Number(amount)));
  return hidden ?? FloatCalc.sub(price, FloatCalc.add(confirmPrice, unConfirmPrice));
}
