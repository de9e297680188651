import { FloatCalc, type Numeric, sum } from '../../../records/decimal';

/** An earlier payment, or the part of one that went into an order. */
export interface Prepayment {
  id: number;
  cPayNo?: string;
  iAmount: Numeric;
  /** What is left of it; absent of what can be moved to a delivery. */
  iNotUsedMoney?: Numeric;
  iPayType?: number;
  cSettlementWay?: string;
  cPayBusinessCode?: string;
  dPayCreateDate?: string;
  dPayDate?: string;
}

/** How much can be taken of it. */
export const limitOf = ({ iNotUsedMoney, iAmount }: Prepayment): number => Number(iNotUsedMoney ?? iAmount);

/** With two decimals, or with all that it has: rounded up it would be more than is due. */
function amountText(amount: number): string {
  const text = amount.toFixed(2);
  return Number(text) === amount ? text : String(amount);
}

/** What is taken of each, by id, when the first ones are used up before the next: an empty text where nothing is. */
export function propose(prepayments: Prepayment[], due: Numeric): Map<number, string> {
  let rest = Number(due);
  return new Map(
    prepayments.map((prepayment) => {
      const taken = Math.min(rest, limitOf(prepayment));
      if (!(taken > 0)) return [prepayment.id, ''];
      rest = Number(FloatCalc.sub(rest, taken));
      return [prepayment.id, amountText(taken)];
    }),
  );
}

export interface Taken {
  /** How many have an amount, be it 0. */
  count: number;
  total: number;
  /** What is still to pay; below 0 when too much is taken. */
  rest: number;
}

export function takenOf(amounts: Map<number, string>, due: Numeric): Taken {
  const entered = [...amounts.values()].filter(Boolean);
  const total = sum(entered);
  return { count: entered.length, total, rest: Number(FloatCalc.sub(due, total)) };
}
