/*
 * Fixes the rules of the pay screen by tables: which types are offered, what is due, whether that
 * has changed, and which earlier payment counts. The rows mostly change one thing against a base,
 * so a failing row points to the condition that broke.
 */
import { expect, test } from 'vitest';
import type { PayableDocument } from '../../../records/payment';
import type { Begun } from './begunPayments';
import type { Charged } from './channels/posTerminal';
import { amountDue, earlierPayment, isSameMoney, offeredTypes } from './payRules';

const order = {
  accepted: [1, 2],
  isOnlinePossible: true,
  purpose: 'document' as const,
  mayUseBalance: true,
  isDelivery: false,
};

// Type 3 needs a document and the right to the balance, but not the supplier's consent: with
// `accepted` empty it is the one left. Type 4 comes with a delivery only.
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

// A defined `isDepositPeriod`, even false, marks a presale order. Then 30 or 70 is due, though 100
// is unpaid.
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
  // 100.1 + 200.2 makes 300.3, so a confirmation that moves everything to `paidMoney` changes
  // nothing. With 400.3 unconfirmed the sum is 500.4, which counts as a change.
  const document = { unPaidMoney: 100, paidMoney: 100.1, unConfirmMoney: 200.2 } as PayableDocument;
  expect(isSameMoney(document, { ...document, ...change })).toBe(isSame);
});

/**
 * Only its presence matters to `earlierPayment`.
 */
const document = {};
const voucher = { cPayNo: 'this' };

// The columns after the name are what is paid, the charges of the terminal, the payments begun
// online, and the result. For a document, "page" in `begun.paidNo` is passed over, so the open
// "code" is asked about. For a voucher, a paid number is shown only if it or `voucherNo` is
// "this"; otherwise the user is asked.
test.each<[string, Parameters<typeof earlierPayment>[0], Charged, Partial<Begun>, ReturnType<typeof earlierPayment>]>([
  ['nothing', {}, {}, {}, {}],
  ['a charge for a document', { document }, { paidNo: 'card' }, { open: ['page'] }, { toShow: 'card' }],
  ['no paid part of a document', { document }, { aheadNo: 'old' }, { paidNo: 'page' }, {}],
  ['what is open beside that', { document }, {}, { paidNo: 'page', open: ['code'] }, { toAskAbout: 'code' }],
  ['money paid ahead', {}, { openNo: 'card', aheadNo: 'old' }, { paidNo: 'page' }, { toShow: 'page' }],
  ['a charge for nobody known', {}, { openNo: 'card', aheadNo: 'old' }, {}, { toShow: 'old' }],
  ['the changed voucher', { voucher }, { paidNo: 'this' }, { paidNo: 'page', voucherNo: 'page' }, { toShow: 'this' }],
  ['the bank’s own one for it', { voucher }, {}, { paidNo: 'bank', voucherNo: 'this' }, { toShow: 'bank' }],
  ['another one', { voucher }, { openNo: 'card' }, { paidNo: 'page', voucherNo: 'page' }, { toAskAbout: 'page' }],
  ['a charge that is refused', { document }, { openNo: 'card' }, { open: ['page'] }, { toAskAbout: 'card' }],
  ['the last that is open', { document }, {}, { open: ['page', 'code'] }, { toAskAbout: 'code' }],
])('of earlier payments counts %s', (_, paid, charged, begun, earlier) => {
  // The empty `open` is needed, since its last entry is read when nothing else is found.
  expect(earlierPayment(paid, charged, { hasBegun: true, open: [], ...begun })).toEqual(earlier);
});
