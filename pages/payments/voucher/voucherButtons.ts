/*
 * Decides which buttons the reader of a voucher gets. Managers and customers have separate tables
 * of status, action and condition; one filter picks the rows for the voucher's status, and they
 * become buttons in the table's order.
 */
import { type PaymentDetail, paymentStatus } from '../../../records/payment';
import type { ActionButton } from '../../../services/documents/actionBar';
import { emphasised } from '../../../services/documents/emphasised';
import { texts } from '../../../services/ui/texts';
import type { Reader } from '../reader';

const t = texts('pages', 'voucherButtons');

export type VoucherAction = 'delete' | 'edit' | 'reject' | 'agree' | 'backConfirm';

const { waiting, confirmed, closed } = paymentStatus;

/**
 * isPossible is tested for truth only, so an absent flag counts as no. A row without a right asks
 * for none.
 */
type Row = [status: number, kind: VoucherAction, text: string, isPossible: unknown, right?: string];

/**
 * Each action needs both the server's flag and the manager's right. Taking back a confirmation
 * also needs iPayType 2: with 1 the button is missing even if the flag is set.
 */
const managerRows = (voucher: PaymentDetail): Row[] => [
  [waiting, 'delete', t('删除'), voucher.isShowDeletedBtn, 'receivablesDelete'],
  [waiting, 'edit', t('编辑'), voucher.isShowModifyBtn, 'editReceipt'],
  [waiting, 'reject', t('驳回'), voucher.isShowOpposeBtn, 'receiptReturn'],
  [waiting, 'agree', t('确认收款'), voucher.isShowConfirmBtn, 'receivablesConfrim'],
  [confirmed, 'backConfirm', t('弃审'), voucher.iPayType === 2 && voucher.isShowUnConfirmBtn, 'receiptAbandon'],
  [closed, 'delete', t('删除'), voucher.isShowDeletedBtn, 'receivablesDelete'],
];

/**
 * isShowModifyBtn governs both rows: when it is false, a customer can't delete either, though
 * isShowDeletedBtn is true. Hidden prices take away only the editing.
 */
const customerRows = ({ isShowModifyBtn, isShowDeletedBtn }: PaymentDetail, { pricesHidden }: Reader): Row[] => [
  [waiting, 'delete', t('删除'), isShowModifyBtn && isShowDeletedBtn],
  [waiting, 'edit', t('编辑'), isShowModifyBtn && !pricesHidden],
];

/** What the reader of a voucher can do with it, as far as its status, the server and his rights allow. */
export function voucherButtons(voucher: PaymentDetail, reader: Reader): ActionButton<VoucherAction>[] {
  const rows = reader.isStaff ? managerRows(voucher) : customerRows(voucher, reader);
  // The status is compared strictly and without conversion, so it must be a number; a voucher
  // without one gets no buttons.
  const possible = rows.filter(
    ([status, , , isPossible, right]) =>
      status === voucher.iPayMentStatusCode && isPossible && (!right || reader.rights[right]),
  );
  return emphasised(
    possible.map(([, kind, text]) => ({ kind, text })),
    ['agree'],
  );
}
