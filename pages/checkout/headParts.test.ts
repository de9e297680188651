/*
 * Checks that the functions which write a screen's answer back into an order touch just the right
 * fields. Each test writes into one order and compares it with a fresh one from `order()`.
 */
import { expect, test } from 'vitest';
import type { Order } from '../../records/order';
import { baseInfoOf, invoiceOf, takeAddress, takeBaseInfo, takeInvoice, takePaymentTerms } from './headParts';

const order = () =>
  ({
    oAgent: { id: 1, cName: '百味源' },
    cReceiveContacter: '周雨桐',
    cReceiveContacterPhone: '13800000001',
    cInvoiceType: 'PLAIN',
    cBankAccount: '6222',
    cBank: { id: 3 },
    oPayWayCode: { cCode: 'CREDIT', cName: '信用支付' },
    oSettlementWay: { id: 408, cName: '月结' },
  }) as Order;

test('what is left empty in the base information stays as it was, and so does freight priced meanwhile', () => {
  const shown = baseInfoOf({ ...order(), fReight: 15 });
  const changed = { ...order(), fReight: 0 };
  // The freight in the answer equals the one `shown` (15), so it counts as unchanged and the order
  // keeps its newer 0. The phone did change, but to an empty text, which is skipped.
  takeBaseInfo(changed, { ...shown, cReceiveContacter: '王五', cReceiveContacterPhone: '' }, shown);
  expect(changed).toEqual({ ...order(), fReight: 0, cReceiveContacter: '王五' });
});

test('an address leaves nothing of what the order had, also when it is the same one, corrected', () => {
  const here = { iReceiveId: 1, cReceiver: '周雨桐', cReceiveZipCode: '312030', receiveCountryCode: '86' };
  const corrected = { iReceiveId: 1, cReceiver: '周雨桐', cReceiveZipCode: '', receiveCountryCode: '852' };
  const changed = { ...order(), ...here };
  // The empty zip code has to overwrite '312030', although the address id is the same.
  takeAddress(changed, corrected);
  expect(changed).toEqual({ ...order(), ...corrected });
});

test('another invoice profile leaves nothing of the one before', () => {
  const changed = order();
  // Without `iBankId` the bank becomes null, and without `cBankAccount` the old '6222' is
  // overwritten with undefined.
  const { cBankAccount, iBankId, ...rest } = invoiceOf(changed);
  takeInvoice(changed, { ...rest, cInvoiceType: 'NONE', invoiceTypeName: '不开发票' });
  expect(changed).toMatchObject({ cInvoiceType: 'NONE', oDefaultInvoiceType: { cName: '不开发票' }, cBank: null });
  expect(changed.cBankAccount).toBeUndefined();
});

test('only the terms that were chosen change', () => {
  const changed = order();
  // The settlement id comes as text and is stored as the number 409.
  takePaymentTerms(changed, { paywayCode: '', settlementuid: '409', settlementName: '现结', shippingCode: '' });
  expect(changed).toEqual({ ...order(), oSettlementWay: { id: 409, cName: '现结' } });
});
