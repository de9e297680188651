import type { CompanyPicture } from './companyPicture';

/** A company that asks a supplier to sell to it. */
export interface JoinApplication {
  corpName: string;
  contact: string;
  countryCode?: string;
  mobile: string;
  legalRepresent: string;
  contactPosition?: string;
  contactEmail?: string;
  corpType: string;
  creditCode: string;
  taxNo: string;
  buildDate: string;
  /** In ten thousands. */
  registerFund: number | string | null;
  /** The region in one text: each of its names is followed by a blank. */
  RegisterAddress: string;
  registerCountry?: string;
  registerProvince?: string;
  registerCity?: string;
  registerArea?: string;
  /** Street and house. */
  registerAddress: string;
  staffCount: number | string;
  businessType: string;
  turnover: string;
  businessScope: string;
  captcha: string;
  businessLicences?: CompanyPicture[];
  /** The values of the fields that the supplier has defined, by their names. */
  potentialAgentDefine?: Record<string, string> | null;
  /** The supplier's company key. */
  alias?: string;
  bizId?: number | string;
}

/** One choice of a list such as the types of companies. */
export interface JoinOption {
  name: string;
  /** May begin with a code in square brackets. */
  title: string;
}

/** An application as the supplier's staff find it. */
export interface Applicant extends Omit<JoinApplication, 'captcha' | 'alias' | 'RegisterAddress'> {
  id: number;
  /** 1: it has become a customer. */
  status?: 0 | 1;
}
