import { FloatCalc, type Numeric, sum } from '../../records/decimal';
import type { Delivery, DeliveryDetail } from '../../records/delivery';
import { fromMain, numberIn, type QuantityRules, quantityRules, type UnitSettings } from '../../records/quantityPair';
import type { RebateField } from '../../records/rebate';
import { unitPreciseCalc } from '../../records/unit';
import { texts } from '../../services/ui/texts';

const t = texts('corpPages', 'deliveryAmounts');

/** What the server works out for the goods of a delivery: what they are worth, and how much of each rebate is left. */
export type ServerAmounts = Pick<Delivery, 'fTotalMoney' | RebateField>;

/** A delivery while it is written, with its true amounts. */
export interface DeliveryDraft {
  delivery: Delivery;
  /** How much of the order's rebates no other delivery has used. */
  left: Record<RebateField, number>;
  /** Its business unit takes freight. */
  hasFreight: boolean;
  /** The manager has typed less of the cash rebate than there was, which holds until the next price. */
  hasLessCash?: boolean;
}

/** A delivery counts in main units, up to what no other one has sent. It names auxiliary ones wherever there are any. */
export function rulesOf({ oSKU, iQuantity, afterQuantity }: DeliveryDetail, { skuRates }: UnitSettings): QuantityRules {
  const left = Number(FloatCalc.sub(iQuantity ?? 0, afterQuantity ?? 0));
  const rules = quantityRules(oSKU?.oProduct ?? {}, oSKU ?? {}, { openAuxUnit: true, skuRates });
  return { ...rules, entry: 'main', minimum: 0, limit: Math.max(0, left) };
}

/** The line with another quantity, and what follows from it. */
export function withQuantity(line: DeliveryDetail, iSendQuantity: Numeric, settings: UnitSettings): DeliveryDetail {
  const quantity = numberIn(iSendQuantity);
  const rules = rulesOf(line, settings);
  return {
    ...line,
    iSendQuantity,
    fSalePayMoney: Number(unitPreciseCalc(FloatCalc.mult(quantity, line.fTransactionPrice ?? 0), 2, 0)),
    // Where the server counts none, it gets none.
    ...(line.iAuxUnitQuantity != null && rules.auxUnit && { iAuxUnitQuantity: Number(fromMain(rules, quantity).aux) }),
  };
}

/** What is paid for a delivery, be it in money or with the cash rebate. */
export function realMoney({ delivery, hasFreight }: DeliveryDraft): number {
  const { fTotalMoney, fRebateToOrderMoney = 0, fReight = 0 } = delivery;
  return sum([fTotalMoney, -numberIn(fRebateToOrderMoney), hasFreight ? numberIn(fReight) : 0]);
}

const worthFor = (draft: DeliveryDraft, rebate: RebateField): number =>
  rebate === 'fRebateToOrderMoney' ? numberIn(draft.delivery.fTotalMoney) : Math.max(0, realMoney(draft));

/** The most that a rebate may be: what is left of it, and no more than there is to pay. */
export const limitOf = (draft: DeliveryDraft, rebate: RebateField): number =>
  Math.min(draft.left[rebate], worthFor(draft, rebate));

/** Takes over what the server has worked out. All that is left of the rebates is used until the user says less. */
export function takeAmounts(draft: DeliveryDraft, amounts: ServerAmounts): DeliveryDraft {
  const { fTotalMoney = 0, fRebateToOrderMoney = 0, fRebateToCashMoney = 0 } = amounts;
  const left = { fRebateToOrderMoney: Number(fRebateToOrderMoney), fRebateToCashMoney: Number(fRebateToCashMoney) };
  const taken = {
    ...draft,
    left,
    hasLessCash: false,
    delivery: { ...draft.delivery, fTotalMoney: Number(fTotalMoney) },
  };
  // The second depends on the first.
  for (const rebate of ['fRebateToOrderMoney', 'fRebateToCashMoney'] as const) {
    taken.delivery[rebate] = limitOf(taken, rebate);
  }
  return taken;
}

/** The message for a manager who types more than a rebate may be. */
export function tooMuch(draft: DeliveryDraft, rebate: RebateField): string {
  const limit = limitOf(draft, rebate);
  const isUsedUp = worthFor(draft, rebate) > draft.left[rebate];
  if (rebate === 'fRebateToOrderMoney') {
    return isUsedUp
      ? t(
          '整单返利金额过大，应不超过{0}, 请重新填写<br/>每次发货对应的整单返利金额不能超过订单所用整单返利未发货金额',
          limit,
        )
      : t('整单返利金额过大，应不超过{0}, 请重新填写<br/>本次发货对应的整单返利金额不能超过本次发货单合计金额', limit);
  }
  return isUsedUp
    ? t(
        '抵现返利金额过大，应不超过{0}, 请重新填写<br/>每次发货对应的抵现返利金额不能超过订单所用抵现返利未发货金额',
        limit,
      )
    : t('抵现返利金额过大，应不超过{0}, 请重新填写<br/>本次发货对应的抵现金额不能超过本单实际发货金额', limit);
}

/** The rebates that have become too much since they were typed: there may be less to pay now. */
export function rebateProblems(draft: DeliveryDraft): string[] {
  const isTooMuch = (rebate: RebateField) => numberIn(draft.delivery[rebate]) > limitOf(draft, rebate);
  return [
    isTooMuch('fRebateToOrderMoney') &&
      t('整单返利金额过大， 应不超过{0}，请重新填写', limitOf(draft, 'fRebateToOrderMoney')),
    isTooMuch('fRebateToCashMoney') &&
      t('抵现返利金额过大， 应不超过{0}，请重新填写', limitOf(draft, 'fRebateToCashMoney')),
  ].filter((problem) => !!problem) as string[];
}
