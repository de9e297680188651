import type { CompanyPicture } from './companyPicture';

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
  businessLicences?: CompanyPicture[];
  [field: string]: unknown;
}
