import dayjs from 'dayjs';
import type { RebateRow } from '../../../records/rebate';

/** Used up, over, or none of both. A rebate is over when its last day begins. */
export function rebateState(
  { cUseWayCode, fSurplusMoney, iSurplusQuantity, dValidEndDate }: RebateRow,
  now = new Date(),
): 'FINISH' | 'TIMEOUT' | 'USABLE' {
  if (Number(cUseWayCode === 'NUMBERPRODUCT' ? iSurplusQuantity : fSurplusMoney) === 0) return 'FINISH';
  return dValidEndDate && dayjs(dValidEndDate).startOf('day').isBefore(now) ? 'TIMEOUT' : 'USABLE';
}
