/*
 * Decides which buttons a delivery gets, by a table in which each action has its text and a
 * condition made of the reader's side, his rights, the delivery's flags and its state. Rows with a
 * falsy condition drop out, and the rest keep the order of the table. The kinds are those that
 * actOnDelivery switches on, so a new one needs a case there, too.
 */
import type { Rights, Side } from '../../../app/session';
import type { Delivery, DeliveryFlags } from '../../../records/delivery';
import type { ActionButton } from '../../../services/documents/actionBar';
import { emphasised } from '../../../services/documents/emphasised';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'deliveryButtons');

/** What decides on the buttons of a delivery besides the delivery itself. */
export interface ButtonConditions {
  side: Side;
  /** Those of the user's side. */
  rights: Rights;
  canPrint: boolean;
  /** Goods are received line by line, with notes. */
  hasNotes: boolean;
  hasInvoices: boolean;
}

export type DeliveryAction =
  | 'print'
  | 'del'
  | 'audit'
  | 'edit'
  | 'auditBack'
  | 'addInvoice'
  | 'signIn'
  | 'received'
  | 'signInOrder'
  | 'loadInvoice'
  | 'toPay';

/** What the user can do with a delivery, in the order in which he reads it. */
export function deliveryButtons(
  { cStatusCode, invoiceMoney }: Pick<Delivery, 'cStatusCode' | 'invoiceMoney'>,
  flags: DeliveryFlags,
  { side, rights, canPrint, hasNotes, hasInvoices }: ButtonConditions,
): ActionButton<DeliveryAction>[] {
  // Somebody acting on behalf of a customer doesn't count as the company: he loses auditing,
  // editing and deleting whatever his rights.
  const forCompany = side === 'company';
  // A customer may sign without any right of his own; anybody else needs saveReceivingNote.
  const maySign = side === 'customer' || rights.saveReceivingNote;
  // Conditions mix booleans with optional values, hence unknown: only their truthiness counts.
  // hasNotes keeps 'signIn' and 'received' apart, so the two can't appear together.
  const rows: [kind: DeliveryAction, text: string, isPossible: unknown][] = [
    ['print', t('打印'), forCompany && canPrint],
    ['del', t('删除'), forCompany && rights.invoiceDel && flags.isShowDeletedBtn],
    ['audit', t('审核'), forCompany && rights.deliveryAuditing && flags.isShowConfirmBtn],
    ['edit', t('编辑'), forCompany && rights.deliveryOrderEdit && flags.isShowModifyBtn],
    ['auditBack', t('弃审'), forCompany && rights.deliveryBackConfirm && flags.isShowUnConfirmBtn],
    ['addInvoice', t('开发票'), forCompany && rights.deliveryOpenInvoice && flags.isShowOpenInvoiceBtn],
    ['signIn', t('签收'), !forCompany && hasNotes && maySign && flags.isShowReceiveBtn],
    ['received', t('确认收货'), !forCompany && !hasNotes && flags.isShowTakeDeliveryBtn],
    ['signInOrder', t('签收记录'), hasNotes && cStatusCode !== 'NOTDELIVER'],
    ['loadInvoice', t('查看发票'), hasInvoices && Number(invoiceMoney) > 0],
    ['toPay', t('付款'), rights.invoicePay && flags.isShowPayBtn],
  ];
  const buttons = rows.filter(([, , isPossible]) => isPossible).map(([kind, text]) => ({ kind, text }));
  // The list is an order of preference, not of display. If both 'audit' and 'toPay' are left,
  // 'audit' is the one that stands out.
  return emphasised(buttons, ['audit', 'signIn', 'received', 'toPay']);
}
