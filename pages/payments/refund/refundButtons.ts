/*
 * Decides which buttons a refund gets. A table pairs each status with an action and a condition;
 * the rows that match the refund's status and whose condition holds become buttons, in the table's
 * order.
 */
import type { Rights } from '../../../app/session';
import { type PaymentDetail, type PaymentStatus, paymentStatus } from '../../../records/payment';
import type { ActionButton } from '../../../services/documents/actionBar';
import { emphasised } from '../../../services/documents/emphasised';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'refundButtons');

export type RefundAction = 'confirm' | 'refundReturn' | 'edit' | 'del' | 'refundAbandon';

const { waiting, confirmed, closed } = paymentStatus;

/** What a manager can do with a refund. Once money of it has been used, it can't be taken back. */
export function refundButtons(
  { oPaymentStatus, lsPaymentVerifications = [] }: Pick<PaymentDetail, 'oPaymentStatus' | 'lsPaymentVerifications'>,
  rights: Rights,
): ActionButton<RefundAction>[] {
  // A refund without a list of uses counts as unused.
  const isUnused = lsPaymentVerifications.length === 0;
  const rows: [status: PaymentStatus, kind: RefundAction, text: string, isPossible: unknown][] = [
    [waiting, 'confirm', t('审核'), rights.refundConfrim],
    [waiting, 'refundReturn', t('驳回'), rights.refundReturn],
    [waiting, 'edit', t('编辑'), rights.modifyRefund],
    [waiting, 'del', t('删除'), rights.delRefund],
    [confirmed, 'refundAbandon', t('弃审'), isUnused && rights.refundAbandon],
    [closed, 'del', t('删除'), rights.delRefund],
  ];
  // The status can come as a string, so '5' is turned into 5 before the strict comparison. A
  // missing status becomes NaN, which equals nothing, and leaves no buttons.
  const possible = rows.filter(([status, , , isPossible]) => status === Number(oPaymentStatus?.value) && isPossible);
  return emphasised(
    possible.map(([, kind, text]) => ({ kind, text })),
    ['confirm'],
  );
}
