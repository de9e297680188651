/*
 * Turns a bank account into a row for a picker, with its logo, name, tags for default and stopped
 * accounts, and number.
 */
import { type BankAccount, bankOf, isStopped } from '../../records/bankAccount';
import { bankLogo, logoAddress } from '../pickers/smartSelect/bankLogo';
import { html, pickText, type TemplateResult, texts, when } from '../ui';

const t = texts('services', 'bankAccounts');

/** What a row says of an account. */
export function accountText(account: BankAccount): TemplateResult {
  const { id, isDefault, region, bankName, bankAccount } = account;
  // The bank may be unknown: then the account's own bankName stands in for the name, and the logo
  // address is built from undefined.
  const bank = bankOf(account);
  return pickText({
    key: id,
    picture: bankLogo(logoAddress(bank?.phoneImage)),
    name: html`
      <b>${bank?.name ?? bankName}</b> ${when(isDefault, () => html`<span class="tag">${t('默认')}</span>`)}
      ${when(isStopped(account), () => html`<span class="tag grey">${t('已停用')}</span>`)}
      <span class="cell-note pick-note">${region} ${bankName}</span>`,
    note: bankAccount,
  });
}
