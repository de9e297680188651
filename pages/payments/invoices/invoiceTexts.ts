import type { AgentInvoice } from '../../../records/agentInvoice';
import { texts } from '../../../services/ui/texts';
import type { Invoice } from '../../checkout/subScreens';

const t = texts('pages', 'invoiceTexts');

/** What a list shows of a profile: its name, the name of its type beside that, and what stands below. */
export function shownInvoice({ invoiceType, invoiceTypeName = '', title = '', content, bankEntity }: AgentInvoice) {
  if (invoiceType === 'NONE') return { name: invoiceTypeName, type: '', notes: [] };
  const notes = [content, bankEntity?.name && t('开户行：{0}', bankEntity.name)];
  return { name: title, type: invoiceTypeName, notes: notes.filter((note): note is string => !!note) };
}

/** A profile as an order takes it over: its values stand there under names of the order's own. */
export function orderInvoice({ id, ...profile }: AgentInvoice): Omit<AgentInvoice, 'id'> & Invoice {
  const { bankEntity, bankId } = profile;
  return {
    ...profile,
    cBankAccount: profile.bankAccount,
    cBankName: bankEntity?.name ?? '',
    iBankId: Number(bankEntity?.id ?? bankId) || null,
    cSubBankName: profile.bankName,
    cInvoiceContent: profile.content,
    cInvoiceAddress: profile.detailAddress,
    cInvoiceType: profile.invoiceType,
    cTaxNum: profile.taxNum,
    cInvoiceTelephone: profile.telephone,
    cInvoiceTitle: profile.title,
    invoiceId: id,
  };
}

/** Whether an invoice says the same with a profile as it was and as it is now. Nobody can correct its content. */
export function saysTheSame(before: AgentInvoice, now: AgentInvoice): boolean {
  const written = (profile: AgentInvoice) => {
    const { invoiceType, invoiceTitleType, title, taxNum, bankName, bankAccount, detailAddress, telephone } = profile;
    const { iBankId } = orderInvoice(profile);
    return [invoiceType, invoiceTitleType, title, taxNum, iBankId, bankName, bankAccount, detailAddress, telephone];
  };
  return written(before).join('\n') === written(now).join('\n');
}
