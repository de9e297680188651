import { FloatCalc, sum } from '../../../records/decimal';
import type { OrderDetail, OrderRebate, RebateWay, UsableRebate } from '../../../records/order';
import { refuse } from '../../endpoints';

/** From which amount on an order may use rebates, in yuan, and how much of it they may take off, in percent. */
const MINIMUM = 300;
const SHARE = 50;
/** The same for those that are spread over the lines. */
const SHARE_ON_LINES = 30;

export interface RebateLimits {
  isCanUsedRebate: boolean;
  fMiniRebateRuleMoney: number;
  fMaxRebateMoney: number;
  fMaxRebateRuleMoney: number;
}

/** What an order that costs this much may use. */
export function rebateLimits(amount: number, rate: number, money: (amount: number) => number): RebateLimits {
  const percent = (share: number) => money(FloatCalc.divide(FloatCalc.mult(amount, share), 100));
  const fMiniRebateRuleMoney = MINIMUM * rate;
  return {
    isCanUsedRebate: amount >= fMiniRebateRuleMoney,
    fMiniRebateRuleMoney,
    fMaxRebateMoney: percent(SHARE_ON_LINES),
    fMaxRebateRuleMoney: percent(SHARE),
  };
}

/** The rebates in money that are asked for, each as far as the customer holds it and the limits allow. */
export function allowedRebates(
  asked: OrderRebate[],
  held: UsableRebate[],
  limits: Pick<RebateLimits, 'fMaxRebateMoney' | 'fMaxRebateRuleMoney'>,
): OrderRebate[] {
  const allowed: OrderRebate[] = [];
  for (const { cRebateNo, fOrderRebateMoney } of asked) {
    const rebate = held.find((one) => one.cRebateNo === cRebateNo);
    if (!rebate?.fSurplusMoney || allowed.some((one) => one.cRebateNo === cRebateNo)) continue;
    const free = [FloatCalc.sub(limits.fMaxRebateRuleMoney, rebateMoney(allowed))];
    if (rebate.cUseWayCode === 'TOPRODUCT') {
      free.push(FloatCalc.sub(limits.fMaxRebateMoney, rebateMoney(allowed, 'TOPRODUCT')));
    }
    const used = Math.min(Number(fOrderRebateMoney) || 0, Number(rebate.fSurplusMoney), ...free.map(Number));
    if (used > 0) allowed.push({ ...rebate, fOrderRebateMoney: used });
  }
  return allowed;
}

/** What the rebates come to, all or those of one way. */
export const rebateMoney = (rebates: OrderRebate[], way?: RebateWay): number =>
  sum(rebates.filter(({ cUseWayCode }) => !way || cUseWayCode === way).map((rebate) => rebate.fOrderRebateMoney));

/** Refuses more goods than the customer's rebates have left. */
export function checkRebateGoods(lines: OrderDetail[], held: UsableRebate[]): void {
  const products = held.flatMap(({ lsRebateReturnProducts = [] }) => lsRebateReturnProducts);
  for (const { iRebateReturnProductId, iProductId, cProductName } of lines) {
    const product = products.find(({ id }) => id === iRebateReturnProductId);
    const taken = lines.filter((line) => line.iRebateReturnProductId === iRebateReturnProductId);
    const unit = product?.cUnitType === 'UNIT' ? 'iQuantity' : 'iAuxUnitQuantity';
    const left = product?.iProductId === iProductId ? Number(product.iSurplusQuantity) : 0;
    if (sum(taken.map((line) => line[unit] ?? 0)) > left) throw refuse(`${cProductName}的可用返利数量为${left}`);
  }
}
