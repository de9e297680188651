import { expect, test } from 'vitest';
import type { PayableDocument } from '../../../records/payment';
import { amountDue, offeredTypes } from './payRules';

const order = {
  accepted: [1, 2],
  isOnlinePossible: true,
  purpose: 'document' as const,
  mayUseBalance: true,
  isDelivery: false,
};

test.each([
  ['an order', {}, [1, 2, 3]],
  ['an order without the right to the balance', { mayUseBalance: false }, [1, 2]],
  ['a delivery', { isDelivery: true }, [1, 2, 3, 4]],
  ['an order inside a mini program', { isOnlinePossible: false }, [2, 3]],
  ['an order of a supplier who accepts nothing', { accepted: [] }, [3]],
  ['money paid ahead', { purpose: 'free' as const }, [1, 2]],
])('%s is paid by %o: %o', (_, given, types) => {
  expect(offeredTypes({ ...order, ...given })).toEqual(types);
});

test.each<[Partial<PayableDocument>, string]>([
  [{ unPaidMoney: 80.5 }, '80.5'],
  [{ unPaidMoney: 100, isDepositPeriod: true, depositPayment: 30, balancePayment: 70 }, '30'],
  [{ unPaidMoney: 100, isDepositPeriod: false, depositPayment: 30, balancePayment: 70 }, '70'],
])('of %o is due %s', (document, due) => expect(amountDue(document as PayableDocument)).toBe(due));
