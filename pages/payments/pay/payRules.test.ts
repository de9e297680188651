import { expect, test } from 'vitest';
import type { PayableDocument } from '../../../records/payment';
import { amountDue, isSameMoney, offeredTypes } from './payRules';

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

test.each<[string, Partial<PayableDocument>, boolean]>([
  ['nothing', {}, true],
  ['a confirmed payment', { paidMoney: 300.3, unConfirmMoney: 0 }, true],
  ['another payment', { unConfirmMoney: 400.3 }, false],
  ['another price', { unPaidMoney: 90 }, false],
])('after %s the same is still due: %s', (_, change, isSame) => {
  const document = { unPaidMoney: 100, paidMoney: 100.1, unConfirmMoney: 200.2 } as PayableDocument;
  expect(isSameMoney(document, { ...document, ...change })).toBe(isSame);
});
