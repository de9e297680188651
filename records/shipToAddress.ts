/** Where a customer wants his goods. */
export interface ShipToAddress {
  id: number;
  agentId: number;
  receiver: string;
  /** Without "+". */
  countryCode?: string;
  mobile: string;
  telePhone?: string;
  country?: string;
  province?: string;
  city?: string;
  area?: string;
  /** Street, block and room. */
  address?: string;
  zipCode?: string;
  /** The id of the county. */
  region?: number | string;
  isDefault?: boolean;
  /** Its code in the supplier's own system. */
  outSysKey?: string;
}
