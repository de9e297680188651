interface Bank {
  id?: number;
  name?: string;
  /** Its logo: an address, or a path on the host of pictures. */
  phoneImage?: string;
}

/** A bank account of a customer or of the supplier. */
export interface BankAccount {
  id: number;
  agentId?: number;
  userId?: number | string;
  /** The bank's `outSysKey`, or its id. */
  bankId?: number | string;
  /** The bank. Some lists have it under one of these names, others under both. */
  bank?: Bank | null;
  bankEntity?: Bank | null;
  /** The branch. */
  bankName?: string;
  bankAccount: string;
  /** Where the branch is: the names of province, city and county. */
  region?: string;
  country?: string;
  province?: string;
  city?: string;
  area?: string;
  isDefault?: boolean | 0 | 1;
  isEnabled?: boolean;
  /** The same in a customer's list for managers. */
  bEnabled?: boolean;
}

export const bankOf = ({ bank, bankEntity }: BankAccount): Bank | undefined => bankEntity ?? bank ?? undefined;

/** No money is paid from it any more. */
export const isStopped = ({ isEnabled, bEnabled }: Pick<BankAccount, 'isEnabled' | 'bEnabled'>): boolean =>
  (isEnabled ?? bEnabled) === false;

function isOutside(account: BankAccount): boolean {
  const bank = bankOf(account);
  return !bank || !!bank.phoneImage?.startsWith('http');
}

/** Banks whose logos lie elsewhere come last. */
export const byLogo = (accounts: BankAccount[]): BankAccount[] => [
  ...accounts.filter((one) => !isOutside(one)),
  ...accounts.filter(isOutside),
];
