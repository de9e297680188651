import { type BankAccount, byLogo } from '../../../records/bankAccount';
import { sortDefault } from '../../../records/sortDefault';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'accountRules');

/** Whether an account number has a length that banks use. */
export const isAccountLength = (number = ''): boolean => number.length >= 9 && number.length <= 25;

/** Why the account can't be saved, if so. The number comes before the branch. */
export function problemOf({ bankName, bankAccount = '' }: Partial<BankAccount>): string | undefined {
  if (bankAccount.includes('.')) return t('请输入银行账户');
  if (!bankAccount) return t('请输入正确的银行卡号');
  if (!isAccountLength(bankAccount)) return t('银行账户是9-25位');
  return bankName ? undefined : t('请选择银行');
}

/** The default one leads. */
export const inOrder = (accounts: BankAccount[]): BankAccount[] => sortDefault(byLogo(accounts));
