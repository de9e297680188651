import type { Numeric } from './decimal';

/** What a supplier prints on the invoices of a customer's orders. */
export interface AgentInvoice {
  id: number;
  agentId?: number;
  userId?: number | string;
  /** "NONE" (no invoice), "PLAIN", "VAT" … */
  invoiceType: string;
  invoiceTypeName?: string;
  /** 0 a company, 1 a person, 2 a non-profit organisation. */
  invoiceTitleType?: number;
  invoiceTitleTypeName?: string;
  title?: string;
  content?: string;
  taxNum?: string;
  bankId?: Numeric;
  invoiceBankName?: string;
  bankEntity?: { id: number; name: string; bankNo?: string } | null;
  /** The branch. */
  bankName?: string;
  bankAccount?: string;
  /** Where the branch is: the names of province, city and county. */
  region?: string;
  country?: string;
  province?: string;
  city?: string;
  area?: string;
  detailAddress?: string;
  telephone?: string;
  /** Its code in the supplier's own system. */
  outSysKey?: string;
  isDefault?: boolean;
}
