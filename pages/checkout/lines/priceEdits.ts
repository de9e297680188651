/*
 * Turns an edited price or amount into a special discount on the line. A unit price is first made
 * into an amount by amountAt; setAmount then books the difference as a share of the line and
 * renews the order's total. Arithmetic goes through the decimal helpers, so that differences such
 * as 100 - 89.7 stay exact.
 */
import { FloatCalc, type Numeric, sum } from '../../../records/decimal';
import type { Order, OrderDetail, OrderProductApportion } from '../../../records/order';
import { unitPreciseCalc } from '../../../records/unit';
import { apportioned } from '../../../services/documents/orderGoods';
import { changeLine } from './lineChanges';

const SPECIAL = 'PARTICULARLY';

export const specialDiscount = (line: OrderDetail): number => apportioned(line, SPECIAL);

/** What a line comes to at a unit price. */
export const amountAt = ({ iQuantity }: OrderDetail, unitPrice: Numeric, decimals: number): string =>
  unitPreciseCalc(FloatCalc.mult(unitPrice, iQuantity), decimals, 0);

/** Gives a line another amount. What it is less than before is a special discount. */
export function setAmount(order: Order, idKey: string, amount: Numeric): void {
  changeLine(order, idKey, (line) => {
    // Must be read before fSalePayMoney is overwritten below. It is negative when the amount goes
    // up.
    const less = FloatCalc.sub(line.fSalePayMoney ?? 0, amount);
    // Counts from the amount before any special discount: 80 with 5 already taken off, changed to
    // 70, gives 10 + 5 = 15.
    const special = FloatCalc.add(less, specialDiscount(line));
    const others = (line.oOrderProductApportions ?? []).filter(({ cApportionType }) => cApportionType !== SPECIAL);
    const share: OrderProductApportion = {
      cApportionName: '特殊优惠',
      cApportionType: SPECIAL,
      cOrderProductType: 'SALE',
      fApportionMoney: special,
    };
    // The old special share is replaced, not added to, and a discount of 0 leaves none behind.
    line.oOrderProductApportions = special === 0 ? others : [...others, share];
    line.fSalePayMoney = Number(amount);
    line.fParticularlyMoney = special;
    line.fTransactionPrice = FloatCalc.divide(amount, line.iQuantity);
  });
  // Comes after changeLine and reads the list anew, because the edited line is then another
  // object.
  order.fParticularlyMoney = sum(order.oOrderDetails.map(({ fParticularlyMoney }) => fParticularlyMoney));
}
