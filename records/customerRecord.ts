/** A picture of a business licence. */
export interface Licence {
  /** Present once it has been saved. */
  id?: number;
  url?: string;
  fullUrl?: string;
  extName?: string;
  fileName?: string;
  fileSize?: number;
  folder?: string;
  hash?: string;
  key?: string;
  originalName?: string;
  created?: string;
  /** "C": added since the record was read; "D": to be deleted. */
  actionStatus?: 'C' | 'D';
}

interface Named {
  name?: string;
}

/** What a supplier keeps about a customer. Fields that nobody changes go back as they came. */
export interface CustomerRecord {
  id: number;
  code: string;
  name: string;
  agentCategory?: Named | null;
  agentArea?: Named | null;
  agentLevel?: Named | null;
  agentIndustry?: Named | null;
  corprationContact?: { fullName?: string } | null;
  cusCreLine?: number | string;
  creditValue?: number | string;
  settlementWayId?: number;
  settlementWay?: Named | null;
  shippingChoiceId?: number;
  shippingChoice?: Named | null;
  /** "FIRSTPAY": payment before delivery. */
  payway?: string;
  taxNo?: string;
  address?: {
    country?: string;
    province?: string;
    city?: string;
    area?: string;
    address?: string;
    zipCode?: string;
  } | null;
  businessLicences?: Licence[];
  [field: string]: unknown;
}
