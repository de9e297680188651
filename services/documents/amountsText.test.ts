import { expect, test } from 'vitest';
import { amountsText, termsText } from './amountsText';

const order = {
  cOrderNo: 'XSDD-1',
  cStatusCode: 'SAVEORDER',
  fPayMoney: 120,
  oOrderDetails: [
    { iSKUId: 1, iQuantity: 10, oSKU: { iStock: 5 } },
    { iSKUId: 2, iQuantity: 3 },
  ],
};
const [first, second] = order.oOrderDetails;
const delivery = {
  cDeliveryNo: 'FHDD-1',
  fTotalMoney: 52,
  fPayMoney: 52,
  oDeliveryDetails: [{ iSKUId: 1, iSendQuantity: 10 }],
};
const rebate = { rebateNo: 'FL-1', rebateReturnProducts: [{ id: 7, quantity: '24', surplusQuantity: 24 }] };

test.each<[string, object, object]>([
  [
    'a status and a stock',
    order,
    { ...order, cStatusCode: 'SUBMITORDER', oOrderDetails: [{ ...first, oSKU: {} }, second] },
  ],
  ['the order of its lines', order, { ...order, oOrderDetails: [second, first] }],
  ['how numbers are written', order, { ...order, fPayMoney: '120.00', fRebateCashMoney: 0 }],
  ['a line of which nothing is left', order, { ...order, oOrderDetails: [first, second, { iSKUId: 3, iQuantity: 0 }] }],
  ['what follows from its goods', delivery, { ...delivery, fTotalMoney: 50, fPayMoney: 40 }],
  ['a part of a cent', order, { ...order, fPayMoney: 119.9968 }],
  [
    'what is left of a rebate',
    rebate,
    { ...rebate, rebateReturnProducts: [{ id: 7, quantity: 24, surplusQuantity: 4 }] },
  ],
  ['a reply that holds nothing', {}, { cPayNo: 'TK-1', iAmount: 0 }],
])('%s changes no amount', (_what, one, other) => {
  expect(amountsText(other)).toBe(amountsText(one));
});

test.each<[string, object, object]>([
  ['a quantity', order, { ...order, oOrderDetails: [first, { ...second, iQuantity: 4 }] }],
  ['other goods', order, { ...order, oOrderDetails: [first, { ...second, iSKUId: 4 }] }],
  ['a price', order, { ...order, fPayMoney: 99 }],
  ['a rebate', delivery, { ...delivery, fRebateToCashMoney: 5 }],
  ['goods that are granted', rebate, { ...rebate, rebateReturnProducts: [{ id: 7, quantity: 48 }] }],
  ['money that is granted', { rebateNo: 'FL-2', rebateMoney: 500 }, { rebateNo: 'FL-2', rebateMoney: 50 }],
  ['a charge', { expenseOrderNo: 'FYD-1', price: 126.5 }, { expenseOrderNo: 'FYD-1', price: 88 }],
])('%s is an amount', (_what, one, other) => {
  expect(amountsText(other)).not.toBe(amountsText(one));
});

const terms = {
  ...order,
  cReceiver: '周雨桐',
  iSettlementId: 3,
  dHopeReceiveDate: '2026-12-28',
  oShippingChoice: { id: 1, cName: '送货上门' },
};
const goodsBack = { oSaleReturnDetails: [{ iSKUId: 1, iStockId: 601 }, { iSKUId: 2 }] };

test.each<[string, object, object]>([
  ['a status, an amount and a memo', terms, { ...terms, cStatusCode: 'SUBMITORDER', fPayMoney: 99, oOrderMemos: [{}] }],
  ['how the server writes them', terms, { ...terms, iSettlementId: '3', iCorpFinanId: null }],
  ['the hour of a day', terms, { ...terms, dHopeReceiveDate: '2026-12-28 00:00:00' }],
  ['an organisation where the server chooses it', terms, { ...terms, settlementOrgId: 910 }],
  ['the order of its lines', goodsBack, { oSaleReturnDetails: [...goodsBack.oSaleReturnDetails].reverse() }],
])('%s changes no terms', (_what, one, other) => {
  expect(termsText(other)).toBe(termsText(one));
});

test.each<[string, object, object]>([
  ['a receiver', terms, { ...terms, cReceiver: '李大壮' }],
  ['a way to ship', terms, { ...terms, oShippingChoice: { id: 2, cName: '客户自提' } }],
  ['the account of a payment', { iCorpFinanId: 7 }, { iCorpFinanId: 8 }],
  ['where a refund goes', { cRefundPayDirection: 'ADVANCE' }, { cRefundPayDirection: 'OFFLINE' }],
  ['the end of a rebate', {}, { validEndDate: '2026-12-31 23:59:59' }],
  ['a warehouse', goodsBack, { oSaleReturnDetails: [{ iSKUId: 1, iStockId: 602 }, { iSKUId: 2 }] }],
  ['an organisation', { settlementOrgId: 910 }, { settlementOrgId: 920 }],
])('%s is one of the terms', (_what, one, other) => {
  expect(termsText(other, true)).not.toBe(termsText(one, true));
});
