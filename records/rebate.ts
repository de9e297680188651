import { FloatCalc, type Numeric, sum } from './decimal';
import type { Order, OrderRebate, RebateReturnProduct, RebateWay } from './order';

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

/** What rebates come to in money, all or those of one way. */
export const rebateMoney = (rebates: OrderRebate[], way?: RebateWay): number =>
  sum(rebates.filter(({ cUseWayCode }) => !way || cUseWayCode === way).map((rebate) => rebate.fOrderRebateMoney));

/**
 * How much more money an order may use beside these rebates: in all, and of those that are spread over its lines.
 * Less than nothing when they are too much already.
 */
export const rebateRoom = (
  used: OrderRebate[],
  { fMaxRebateMoney = 0, fMaxRebateRuleMoney = 0 }: Pick<Order, 'fMaxRebateMoney' | 'fMaxRebateRuleMoney'>,
) => ({
  inAll: Number(FloatCalc.sub(fMaxRebateRuleMoney, rebateMoney(used))),
  onLines: Number(FloatCalc.sub(fMaxRebateMoney, rebateMoney(used, 'TOPRODUCT'))),
});

/** How much of a granted product is taken in these SKUs or lines, in the unit in which it was granted. */
export const takenOf = (
  { cUnitType }: Pick<RebateReturnProduct, 'cUnitType'>,
  taken: { iQuantity?: Numeric; iAuxUnitQuantity?: Numeric | null }[],
): number => sum(taken.map((one) => (cUnitType === 'UNIT' ? one.iQuantity : one.iAuxUnitQuantity) ?? 0));
