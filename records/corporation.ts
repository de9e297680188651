/** A supplier's company, as it describes itself. */
export interface Corporation {
  name?: string;
  taxNo?: string;
  /** Its name in English. */
  alias?: string;
  /** Its hotline. */
  contact?: string;
  email?: string;
  fax?: string;
  webUrl?: string;
  address?: { country?: string; city?: string; area?: string; address?: string; zipCode?: string };
}
