/*
 * Checks what problemOf() says of incomplete returns and what toSave() sends. Each case starts
 * from one complete return and changes only the fields it is about, so a failure points at that
 * change. The expected problems also fix the order of the checks: with receiver and phone both
 * empty, the receiver is named.
 */
import { expect, test } from 'vitest';
import type { SaleReturn } from '../../../../records/saleReturn';
import { problemOf, toSave } from './saving';

const complete = {
  cSaleReturnSourceType: 'DELIVERYEND',
  bizId: 11,
  cReceiver: '周雨桐',
  cReceiveMobile: '13800000001',
  cReceiveAddress: '轻纺城大道288号',
  cReasonMark: '破损',
  oSaleReturnPrices: [{ cVoucherNo: 'A', fRebateToOrderMoney: 20, fRebateToCashMoney: 10 }],
  oSaleReturnDetails: [
    { idkey: 'a', cDeliveryNo: 'A', oSKU: { id: 7 }, fReturnQuantity: '5', fTransactionPrice: '10', fSalePayMoney: 1 },
  ],
} as unknown as SaleReturn;

/**
 * A copy of the line of which nothing comes back; problemOf() takes a return made up only of such
 * lines as having no goods.
 */
const none = { ...complete.oSaleReturnDetails[0]!, fReturnQuantity: '0' };

test.each<[Partial<SaleReturn>, string | undefined]>([
  [{}, undefined],
  [{ bizId: undefined }, '请选择商家'],
  [{ bizId: undefined, cSaleReturnNo: 'THD-1' }, undefined],
  [{ cReceiver: '', cReceiveMobile: '' }, '请输入收货人'],
  [{ cReceiveMobile: '' }, '请输入收货人电话'],
  [{ cReceiveAddress: '' }, '请输入收货地址'],
  [{ oSaleReturnDetails: [] }, '请选择退货商品'],
  [{ oSaleReturnDetails: [none, none] }, '请选择退货商品'],
  [{ oSaleReturnDetails: [none, ...complete.oSaleReturnDetails] }, undefined],
])('a return with %j: %s', (change, problem) => expect(problemOf({ ...complete, ...change }, true)).toBe(problem));

test('what is sent is what the form has shown', () => {
  const other = { ...none, idkey: 'b', cDeliveryNo: 'B' };
  // Voucher B has only a line of quantity 0, so both the line and its price block must be gone
  // from what is sent. For A, 5 × 10 gives 50.00, less the order rebate of 20 gives 30.00, and the
  // stale fSalePayMoney of 1 gives way to 50.
  const written = {
    ...complete,
    oSaleReturnDetails: [...complete.oSaleReturnDetails, other],
    oSaleReturnPrices: [...complete.oSaleReturnPrices, { cVoucherNo: 'B', fTotalMoney: 0, fPayMoney: 0 }],
  };
  const sent = toSave(written, true);
  expect(sent.oSaleReturnPrices).toMatchObject([{ fTotalMoney: '50.00', fPayMoney: '30.00', fRebateToCashMoney: 10 }]);
  expect(sent.oSaleReturnDetails).toMatchObject([{ fReturnQuantity: 5, fTransactionPrice: 10, fSalePayMoney: 50 }]);
  expect(sent.oSaleReturnDetails[0]).not.toHaveProperty('oSKU');
  const withoutSource = toSave({ ...complete, cSaleReturnSourceType: 'NONE', oSaleReturnPrices: [] }, true);
  expect(withoutSource).toMatchObject({ fTotalMoney: '50.00', oSaleReturnDetails: [{ oSKU: { id: 7 } }] });
});
