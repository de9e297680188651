import { FloatCalc } from '../../records/decimal';
import type { OrderRebate, UsableRebate } from '../../records/order';

/** From which amount on an order may use rebates, in yuan, and how much of it they may take off, in percent. */
const MINIMUM = 300;
const SHARE = 50;
/** The same for rebates that are spread over the lines. */
const SHARE_OF_LINES = 30;

const percentOf = (amount: number, percent: number) => FloatCalc.divide(FloatCalc.mult(amount, percent), 100);

/** What an order of this amount may use. */
export const rebateLimits = (amount: number, rate: number, money: (amount: number) => number) => ({
  isCanUsedRebate: amount >= MINIMUM * rate,
  fMiniRebateRuleMoney: MINIMUM * rate,
  fMaxRebateMoney: money(percentOf(amount, SHARE_OF_LINES)),
  fMaxRebateRuleMoney: money(percentOf(amount, SHARE)),
});

type Limits = Pick<ReturnType<typeof rebateLimits>, 'isCanUsedRebate' | 'fMaxRebateMoney' | 'fMaxRebateRuleMoney'>;

/** The money rebates that an order asks for, as far as the customer holds them and the order may use them. */
export function allowedRebates(asked: OrderRebate[], held: UsableRebate[], limits: Limits): OrderRebate[] {
  if (!limits.isCanUsedRebate) return [];
  let free = limits.fMaxRebateRuleMoney;
  let freeOfLines = limits.fMaxRebateMoney;
  const numbers = new Set<string>();
  return asked.flatMap(({ cRebateNo = '', fOrderRebateMoney = 0 }) => {
    const rebate = held.find((one) => one.cRebateNo === cRebateNo);
    if (!rebate || rebate.cUseWayCode === 'NUMBERPRODUCT' || numbers.has(cRebateNo)) return [];
    numbers.add(cRebateNo);
    const isOfLines = rebate.cUseWayCode === 'TOPRODUCT';
    const used = Math.min(
      Number(fOrderRebateMoney),
      Number(rebate.fSurplusMoney),
      free,
      isOfLines ? freeOfLines : free,
    );
    if (!(used > 0)) return [];
    free = Number(FloatCalc.sub(free, used));
    if (isOfLines) freeOfLines = Number(FloatCalc.sub(freeOfLines, used));
    return [{ ...rebate, fOrderRebateMoney: used }];
  });
}
