/*
 * Checks that typing an amount for a line turns the difference into a special discount, and that
 * the line's shares, its unit price and the order's total follow. A second table checks how
 * amountAt rounds. The sample lines count 3 pieces, so expected unit prices are a third of the
 * amount.
 */
import { expect, test } from 'vitest';
import type { Order, OrderDetail, OrderProductApportion } from '../../../records/order';
import { amountAt, setAmount } from './priceEdits';

const share = (cApportionType: string, fApportionMoney: number): OrderProductApportion => ({
  cApportionName: cApportionType,
  cApportionType,
  cOrderProductType: 'SALE',
  fApportionMoney,
});

const line = (idKey: string, rest: Partial<OrderDetail>) => ({ idKey, iQuantity: '3', ...rest }) as OrderDetail;

/**
 * An amount before the edit and what must hold after it; a special of 0 means that the line starts
 * without such a share.
 */
interface Case {
  /** The line's amount, and what special discount it holds already. */
  from: [amount: number, special: number];
  to: string;
  special: number;
  unitPrice: number;
}

// Differences add up: from 90 with 10 already taken off, typing 89.7 gives 0.3 + 10 = 10.3. Typing
// 100 gives -10 + 10 = 0, and 100.2 from 100 gives -0.2, a surcharge.
test.each<[string, Case]>([
  ['less is a special discount', { from: [100, 0], to: '90', special: 10, unitPrice: 30 }],
  ['still less adds to it', { from: [90, 10], to: '89.7', special: 10.3, unitPrice: 29.9 }],
  ['the first amount takes it back', { from: [90, 10], to: '100', special: 0, unitPrice: 100 / 3 }],
  ['more than at first is a surcharge', { from: [100, 0], to: '100.2', special: -0.2, unitPrice: 33.4 }],
  ['nothing at all gives the goods away', { from: [100, 0], to: '0', special: 100, unitPrice: 0 }],
])('an amount is typed: %s', (_, { from: [amount, before], to, special, unitPrice }) => {
  // Stands for a share of another type, which must come through the edit untouched.
  const rebate = share('REBATE', 5);
  const order = {
    oOrderDetails: [
      line('a', {
        fSalePayMoney: amount,
        oOrderProductApportions: [rebate, ...(before ? [share('PARTICULARLY', before)] : [])],
      }),
      line('b', { fSalePayMoney: 50, fParticularlyMoney: 0.1 }),
    ],
  } as Order;
  // Kept from before the edit, to tell a replaced line object from one altered in place.
  const [changed, other] = order.oOrderDetails;
  setAmount(order, 'a', to);
  const [now] = order.oOrderDetails;
  expect(now).toMatchObject({ fSalePayMoney: Number(to), fParticularlyMoney: special });
  expect(now!.fTransactionPrice).toBeCloseTo(unitPrice, 10);
  const shares = now!.oOrderProductApportions!.map(({ cApportionType, fApportionMoney }) => [
    cApportionType,
    fApportionMoney,
  ]);
  // At 0 the special share must be gone altogether, not kept with an amount of 0.
  expect(shares).toEqual([['REBATE', 5], ...(special ? [['PARTICULARLY', special]] : [])]);
  // The other line brings 0.1 into the total. The sum is rounded here because plain addition may
  // leave a binary remainder.
  expect(order.fParticularlyMoney).toBe(Number((special + 0.1).toFixed(2)));
  // The edited line is a new object and its neighbour the same one, which is what lets the list
  // redraw a single row.
  expect([now === changed, order.oOrderDetails[1] === other]).toEqual([false, true]);
});

// 3 × 33.335 is 100.005, which becomes 100.01 at two decimals and 100 at none. In plain floating
// point 0.1 × 3 would not come out as exactly 0.3.
test.each([
  ['3', '33.335', 2, '100.01'],
  ['3', '33.335', 0, '100'],
  ['0.1', '3', 2, '0.3'],
])('%s pieces at %s come to an amount of %s decimals: %s', (iQuantity, price, decimals, amount) => {
  expect(amountAt(line('a', { iQuantity }), price, decimals)).toBe(amount);
});
