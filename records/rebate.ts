import type { Numeric } from './decimal';
import type { RebateWay } from './order';

/** A rebate as lists have it. */
export interface RebateRow {
  id: number;
  cRebateNo: string;
  /** Not audited, audited. */
  cRebateStatus: 'NOTCONFIRM' | 'ENDCONFIRM';
  cUseWayCode: RebateWay;
  agent_cName?: string;
  bizName?: string;
  salesOrgName?: string;
  fRebateMoney?: Numeric;
  /** What is left of a rebate in goods. */
  iSurplusQuantity?: Numeric;
  dCreateDate: string;
}
