import { expect, test } from 'vitest';
import type { Order } from '../../records/order';
import { baseInfoOf, invoiceOf, takeBaseInfo, takeInvoice, takePaymentTerms } from './headParts';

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

test('what is left empty in the base information stays as it was', () => {
  const changed = order();
  takeBaseInfo(changed, { ...baseInfoOf(changed), cReceiveContacter: '王五', cReceiveContacterPhone: '' });
  expect(changed).toEqual({ ...order(), cReceiveContacter: '王五' });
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
