interface Bank {
  name?: string;
  /** Its logo: an address, or a path on the host of pictures. */
  phoneImage?: string;
}

/** A bank account of a customer or of the supplier. */
export interface BankAccount {
  id: number;
  agentId?: number;
  /** The same bank under both names by which screens know it. */
  bank?: Bank | null;
  bankEntity?: Bank | null;
  /** The branch. */
  bankName?: string;
  bankAccount: string;
  isDefault?: boolean | 0 | 1;
  isEnabled?: boolean;
}
