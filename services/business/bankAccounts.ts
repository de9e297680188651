import type { BankAccount } from '../../records/bankAccount';
import { bankLogo, logoAddress } from '../pickers/smartSelect/bankLogo';
import { html, pickText, type TemplateResult, texts, when } from '../ui';

const t = texts('services', 'bankAccounts');

/** What a row says of an account. */
export const accountText = ({
  id,
  bankEntity,
  isDefault,
  isEnabled,
  region,
  bankName,
  bankAccount,
}: BankAccount): TemplateResult =>
  pickText({
    key: id,
    picture: bankLogo(logoAddress(bankEntity?.phoneImage)),
    name: html`
      <b>${bankEntity?.name ?? bankName}</b> ${when(isDefault, () => html`<span class="tag">${t('默认')}</span>`)}
      ${when(isEnabled === false, () => html`<span class="tag grey">${t('已停用')}</span>`)}
      <span class="cell-note pick-note">${region} ${bankName}</span>`,
    note: bankAccount,
  });
