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
  takeBaseInfo(changed, { ...shown, cReceiveContacter: '王五', cReceiveContacterPhone: '' }, shown);
  expect(changed).toEqual({ ...order(), fReight: 0, cReceiveContacter: '王五' });
});

test('another address leaves nothing of the one before; the same one keeps what it has', () => {
  const here = { iReceiveId: 1, cReceiver: '周雨桐', cReceiveZipCode: '312030', receiveCountryCode: '62' };
  const changed = { ...order(), ...here };
  takeAddress(changed, { iReceiveId: 1, cReceiver: '李大壮', cReceiveZipCode: '' });
  expect(changed).toEqual({ ...order(), ...here, cReceiver: '李大壮' });
  takeAddress(changed, { iReceiveId: 2, cReceiver: '欧阳静宜', cReceiveZipCode: '' });
  expect(changed).toEqual({ ...order(), iReceiveId: 2, cReceiver: '欧阳静宜' });
});

test('another invoice profile leaves nothing of the one before', () => {
  const changed = order();
  const { cBankAccount, iBankId, ...rest } = invoiceOf(changed);
  takeInvoice(changed, { ...rest, cInvoiceType: 'NONE', invoiceTypeName: '不开发票' });
  expect(changed).toMatchObject({ cInvoiceType: 'NONE', oDefaultInvoiceType: { cName: '不开发票' }, cBank: null });
  expect(changed.cBankAccount).toBeUndefined();
});

test('only the terms that were chosen change', () => {
  const changed = order();
  takePaymentTerms(changed, { paywayCode: '', settlementuid: '409', settlementName: '现结', shippingCode: '' });
  expect(changed).toEqual({ ...order(), oSettlementWay: { id: 409, cName: '现结' } });
});
