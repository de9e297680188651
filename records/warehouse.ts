/** A warehouse as those see it who keep the supplier's warehouses. */
export interface Warehouse {
  id: number;
  cCode: string;
  cName: string;
  /** What the supplier's own system calls it: as it is written here, and as lists show it. */
  cOutSysKey?: string;
  cERPCode?: string;
  /** The institution that it belongs to. */
  cOrgan?: string;
  stockOrgId?: number;
  stockOrgName?: string;
  departmentId?: number;
  departmentName?: string;
  /** Who is in charge. */
  iCorprationContactsId?: number;
  cContactName?: string;
  cMobilePhone?: string;
  cTelephone?: string;
  cEmail?: string;
  cProvince?: string;
  cCity?: string;
  cArea?: string;
  addressDetail?: string;
  iLongitude?: string;
  iLatitude?: string;
  cRemark?: string;
  /** 1: documents name it, so it can't be deleted. */
  bUsed?: number;
}

/** The same as it is saved. */
export interface WrittenWarehouse extends Omit<Warehouse, 'id' | 'cProvince' | 'cCity' | 'cArea' | 'bUsed'> {
  id?: number;
  bizId?: number;
  oAddress?: { country?: string; province?: string; city?: string; area?: string };
}
