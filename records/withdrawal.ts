import type { Numeric } from './decimal';

/** Waits for the supplier's word (0), then to be carried out (1, 2), and is carried out (3). */
export type WithdrawalStatus = 0 | 1 | 2 | 3;

/** Money that is paid out from the account of one side to that of the other. */
export interface Withdrawal {
  withdrawalNo: string;
  statusCode: WithdrawalStatus;
  statusName: string;
  amount: Numeric;
  createDate: string;
  createName?: string;
  confirmerName?: string;
  payName?: string;
  /** Back the way it came, or outside the system. */
  withdrawalWay?: 'RETURNTO' | 'ONLINE' | 'OFFLINE';
  withdrawalChannel?: string;
  settlementWayName?: string;
  payBank?: string;
  payBankBranch?: string;
  payBankCartNo?: string;
  receiptBank?: string;
  receiptBankBranch?: string;
  receiptBankCartNo?: string;
  remark?: string;
  rejectMemo?: string;
  verifications?: { payNo: string; payDate: string; amount: Numeric; status: string }[];
  agent: { id: number; name: string };
  salesOrgName?: string;
  settlementOrgName?: string;
}
