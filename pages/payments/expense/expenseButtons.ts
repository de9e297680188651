/*
 * Decides which buttons a reader gets for an expense order. A table of rows, one for managers and
 * one for customers, names status, action, text and right; expenseButtons() keeps the rows that
 * fit and marks the main one. The order of the rows is the order of the buttons.
 */
import type { ExpenseOrder } from '../../../records/expenseOrder';
import { unpaid } from '../../../records/payment';
import { emphasised } from '../../../services/documents/emphasised';
import { texts } from '../../../services/ui/texts';
import type { Reader } from '../reader';

const t = texts('pages', 'expenseButtons');

export type ExpenseAction = 'payfor' | 'check' | 'reject' | 'delete' | 'giveup';

type Statuses = Pick<ExpenseOrder, 'statusCode' | 'payStatusCode'>;
type Row = [status: ExpenseOrder['statusCode'], kind: ExpenseAction, text: string, right: string];

/**
 * A function and not a constant, so the texts are looked up when the buttons are made and not when
 * the module loads.
 */
const managerRows = (): Row[] => [
  ['NOTCONFIRM', 'payfor', t('付款'), 'expenseOrderPay'],
  ['NOTCONFIRM', 'check', t('审核'), 'expenseOrderConfirm'],
  ['NOTCONFIRM', 'reject', t('驳回'), 'expenseOrderReject'],
  ['NOTCONFIRM', 'delete', t('删除'), 'expenseOrderDel'],
  ['ENDCONFIRM', 'payfor', t('付款'), 'expenseOrderPay'],
  ['ENDCONFIRM', 'giveup', t('弃审'), 'expenseOrderAbandon'],
  ['CANCEL', 'delete', t('删除'), 'expenseOrderDel'],
];

/** Who has begun to pay before the audit goes on with the right to see the document. */
const customerRows = ({ payStatusCode }: Statuses): Row[] => [
  [
    'NOTCONFIRM',
    'payfor',
    t('付款'),
    payStatusCode === 'NOTPAYMENT' ? 'agentExpenseOrderPay' : 'agentExpenseOrderList',
  ],
  ['ENDCONFIRM', 'payfor', t('付款'), 'agentExpenseOrderPay'],
];

/** What the reader of an expense order can do with it. */
export function expenseButtons(expense: Statuses, { isStaff, rights, pricesHidden }: Reader) {
  // Applies to paying alone; the other actions ignore the payment status and hidden prices.
  const isPayable = unpaid.includes(expense.payStatusCode) && !pricesHidden;
  const rows = isStaff ? managerRows() : customerRows(expense);
  // For a manager with full rights, ENDCONFIRM leaves 'payfor' and 'giveup'; once the order is
  // fully paid, `isPayable` is false and 'giveup' remains.
  const possible = rows.filter(
    ([status, kind, , right]) => status === expense.statusCode && rights[right] && (kind !== 'payfor' || isPayable),
  );
  return emphasised(
    possible.map(([, kind, text]) => ({ kind, text })),
    ['check', 'payfor'],
  );
}
