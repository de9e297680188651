import type { CompanyPicture } from './companyPicture';
import type { Numeric } from './decimal';

/** An entry of the supplier's master data; its id stands in a field of its own. */
interface Entry {
  id?: number;
  name?: string;
}

/** What a supplier keeps about a customer. Fields that nobody changes go back as they came. */
export interface CustomerRecord {
  /** Absent until he has been saved. */
  id?: number;
  code: string;
  name: string;
  /** His code in the supplier's own system, and in that of the business unit. */
  outSysKey?: string;
  erpCodeInBiz?: string;
  agentCategoryId?: number | null;
  agentCategory?: Entry | null;
  agentAreaId?: number | null;
  agentArea?: Entry | null;
  agentLevelId?: number;
  agentLevel?: Entry | null;
  agentIndustryId?: number;
  agentIndustry?: Entry | null;
  channelAgentCategory?: Entry | null;
  channelAgentArea?: Entry | null;
  channelAgentIndustry?: Entry | null;
  channelAgentLevel?: Entry | null;
  /** The salesman in charge of him. */
  corprationContactsId?: number;
  corprationContact?: { id?: number; fullName?: string; mobile?: string; email?: string } | null;
  /** Whether he is held to his credit line. */
  cusCreCtl?: boolean;
  cusCreLine?: Numeric;
  creditValue?: Numeric;
  /** The organisation from which he buys unless he says otherwise. */
  orgId?: number;
  orgName?: string;
  stockIds?: number[] | number | null;
  stocks?: Entry[] | null;
  settlementWayId?: number;
  settlementWay?: Entry | null;
  shippingChoiceId?: number;
  shippingChoice?: Entry | null;
  /** "FIRSTPAY": payment before delivery. */
  payway?: string;
  taxNo?: string;
  address?: {
    country?: string;
    province?: string;
    city?: string;
    area?: string;
    address?: string;
    zipCode?: Numeric;
  } | null;
  privateUserSize?: Numeric;
  /** Where he came from. */
  customerResourceType?: unknown;
  customerResourceTypeName?: string;
  businessLicences?: CompanyPicture[];
  /** The values of the fields that the tenant has defined, by their names. */
  agentDefine?: Record<string, string> | null;
  /** The day on which his login ends. */
  invalidDate?: string;
  user?: CustomerUser | null;
  [field: string]: unknown;
}

/** The login of a customer. */
export interface CustomerUser {
  userId?: number | string;
  /** With the tenant's alias: "zhou@yuanhe". */
  userName?: string;
  alias?: string;
  fullName?: string;
  /** Without "+". */
  countryCode?: string;
  mobile?: string;
  email?: string;
  qq?: Numeric;
}
