import { FloatCalc, type Numeric, sum } from '../../../records/decimal';
import type { Order } from '../../../records/order';
import {
  isInGoods,
  type OrderRebate,
  rebateMoney,
  rebateRoom,
  takenOf,
  type UsableRebate,
} from '../../../records/rebate';
import { texts } from '../../../services/ui/texts';
import type { RebateChoice } from '../subScreens';
import { goodsLines, type TakenLine, takeLines, takenGoods } from './rebateGoods';

const t = texts('pages', 'rebateUse');

/** A usable rebate with what the order takes of it: of one in money as typed, and nothing while the field is empty. */
export interface RebateEntry extends UsableRebate {
  fOrderRebateMoney?: Numeric;
}

const isUsed = ({ fOrderRebateMoney = '' }: RebateEntry) => fOrderRebateMoney !== '';

/** Whether an entry of the order's is about this rebate. A line of goods that the order has already names no rebate. */
const isAbout =
  ({ cRebateNo, lsRebateReturnProducts = [] }: UsableRebate) =>
  (entry: OrderRebate) =>
    entry.cRebateNo
      ? entry.cRebateNo === cRebateNo
      : lsRebateReturnProducts.some(({ id }) => id === entry.iRebateReturnProductId);

/** Those of the order's rebates that are not among the ones loaded yet. */
export const missing = (inUse: OrderRebate[], loaded: UsableRebate[]): OrderRebate[] =>
  inUse.filter((entry) => !loaded.some((rebate) => isAbout(rebate)(entry)));

/** Takes of a rebate what the order takes of it already. */
export function restore(rebate: RebateEntry, inUse: OrderRebate[]): void {
  const entries = inUse.filter(isAbout(rebate));
  if (isInGoods(rebate)) {
    takeLines(
      rebate,
      entries.flatMap((entry): TakenLine[] => entry.detail ?? [entry]),
    );
  } else {
    rebate.fOrderRebateMoney = entries[0]?.fOrderRebateMoney;
  }
}

/** The rebates in money that are used, as the order keeps them. */
export const usedMoney = (rebates: RebateEntry[]): OrderRebate[] =>
  rebates
    .filter((rebate) => !isInGoods(rebate) && isUsed(rebate))
    .map(({ dValidStartDate, dValidEndDate, ...rebate }) => ({
      ...rebate,
      fOrderRebateMoney: Number(rebate.fOrderRebateMoney) || 0,
    }));

/** What is handed back to the order. */
export function choiceOf(rebates: RebateEntry[]): RebateChoice {
  const resultArray = rebates.flatMap((rebate): OrderRebate[] => {
    if (!isInGoods(rebate)) return usedMoney([rebate]);
    const { cRebateNo, cUseWayCode } = rebate;
    const detail = goodsLines(rebate);
    return detail.length > 0 ? [{ cRebateNo, cUseWayCode, detail }] : [];
  });
  return { rebateAmount: rebateMoney(resultArray), resultArray };
}

/** How much is used in all: money, kinds and pieces of goods, and the number of rebates and SKUs. */
export function totalsOf(rebates: RebateEntry[]) {
  const money = usedMoney(rebates);
  const goods = rebates.flatMap(takenGoods);
  return {
    money: rebateMoney(money),
    kinds: goods.length,
    pieces: sum(goods.map(({ product, skus }) => takenOf(product, skus))),
    count: money.length + goods.flatMap(({ skus }) => skus).length,
  };
}

/** Why an order can't use that much money of its rebates, if so. */
export function excess(order: Order, used: OrderRebate[]): string | undefined {
  const { fPayMoney = 0, fRebateMoney = 0, fReight = 0, fMaxRebateMoney = 0, fMaxRebateRuleMoney = 0 } = order;
  const { inAll, onLines } = rebateRoom(used, order);
  const payable = FloatCalc.sub(FloatCalc.add(fPayMoney, fRebateMoney), fReight);
  if (rebateMoney(used) > Number(payable)) return t('返利金额大于订单金额，请重新选择');
  if (inAll < 0) return t('返利金额已超出可用返利金额{0}元，请重新填写!', fMaxRebateRuleMoney);
  if (onLines < 0) return t('分摊返利金额已超过订单最大可分摊返利金额{0}元，请重新填写!', fMaxRebateMoney);
  return undefined;
}
