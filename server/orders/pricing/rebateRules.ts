import { FloatCalc } from '../../../records/decimal';
import type { OrderDetail } from '../../../records/order';
import { type OrderRebate, rebateRoom, takenOf, type UsableRebate } from '../../../records/rebate';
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
    const { inAll, onLines } = rebateRoom(allowed, limits);
    const free = rebate.cUseWayCode === 'TOPRODUCT' ? Math.min(inAll, onLines) : inAll;
    const used = Math.min(Number(fOrderRebateMoney) || 0, Number(rebate.fSurplusMoney), free);
    if (used > 0) allowed.push({ ...rebate, fOrderRebateMoney: used });
  }
  return allowed;
}

/** Refuses more goods than the customer's rebates have left. */
export function checkRebateGoods(lines: OrderDetail[], held: UsableRebate[]): void {
  const products = held.flatMap(({ lsRebateReturnProducts = [] }) => lsRebateReturnProducts);
  for (const { iRebateReturnProductId, iProductId, cProductName } of lines) {
    const product = products.find(({ id }) => id === iRebateReturnProductId);
    const taken = lines.filter((line) => line.iRebateReturnProductId === iRebateReturnProductId);
    const left = product?.iProductId === iProductId ? Number(product.iSurplusQuantity) : 0;
    if (!product || takenOf(product, taken) > left) throw refuse(`${cProductName}的可用返利数量为${left}`);
  }
}
