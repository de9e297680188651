/** A person at a customer's whom the supplier can call. */
export interface Contact {
  id: number;
  agentId: number;
  /** The sub-account that looks after him. */
  subAgentId?: number | string;
  fullName: string;
  department?: string;
  position?: string;
  /** The same as `position` in lists. */
  cPosition?: string;
  /** Without "+". */
  countryCode?: string;
  mobile: string;
  telePhone?: string;
  email?: string;
  /** His code in the supplier's own system. */
  outSysKey?: string;
  isDefault?: boolean;
}
