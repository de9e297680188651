/*
 * Table-driven tests for `amountsText` and `termsText`, which reduce a document to one line of
 * text so that two states of it can be compared. Each function gets two tables: pairs that must
 * give the same text, then pairs that must give different ones. A row holds a label that completes
 * the test's title, the name of a kind, and the two documents. The fixtures are shared between
 * rows, so a row that varies one spreads it into a new object instead of changing it in place.
 */
import { expect, test } from 'vitest';
import { amountsText, termsText } from './amountsText';
import { type StoredKind, storedKinds } from './storedKinds';

type KindName = keyof typeof storedKinds;

/** The documents here have only those of their fields that matter. */
const kindOf = (name: KindName) => storedKinds[name] as StoredKind<object>;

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
/**
 * The second line has quantity 0, so it drops out of the amounts text. It stays useful for the
 * terms, where the warehouses of lines are compared.
 */
const goodsBack = {
  oSaleReturnDetails: [
    { iSKUId: 1, fReturnQuantity: 2, iStockId: 601 },
    { iSKUId: 2, fReturnQuantity: 0 },
  ],
};
const arrived = { receivingNoteDetails: [{ deliveryDetailId: 5, receiveQuantity: 10, stockId: 601 }] };
const rebate = { rebateNo: 'FL-1', rebateReturnProducts: [{ id: 7, quantity: '24', surplusQuantity: 24 }] };

// Numbers are compared by value: '120.00' equals 120, a rebate of 0 equals a missing one, and
// 119.9968 is rounded to 120 first. A delivery's totals may fall from 52 to 50 and 40 without a
// difference, because its quantity, still 10, is compared itself.
test.each<[string, KindName, object, object]>([
  [
    'a status and a stock',
    'order',
    order,
    { ...order, cStatusCode: 'SUBMITORDER', oOrderDetails: [{ ...first, oSKU: {} }, second] },
  ],
  ['the order of its lines', 'order', order, { ...order, oOrderDetails: [second, first] }],
  ['how numbers are written', 'order', order, { ...order, fPayMoney: '120.00', fRebateCashMoney: 0 }],
  [
    'a line of which nothing is left',
    'order',
    order,
    { ...order, oOrderDetails: [first, second, { iSKUId: 3, iQuantity: 0 }] },
  ],
  ['what follows from its goods', 'delivery', delivery, { ...delivery, fTotalMoney: 50, fPayMoney: 40 }],
  ['a part of a cent', 'order', order, { ...order, fPayMoney: 119.9968 }],
  [
    'what is left of a rebate',
    'rebate',
    rebate,
    { ...rebate, rebateReturnProducts: [{ id: 7, quantity: 24, surplusQuantity: 4 }] },
  ],
  ['a reply that holds nothing', 'payment', {}, { cPayNo: 'TK-1', iAmount: 0 }],
])('%s changes no amount', (_what, name, one, other) => {
  expect(amountsText(kindOf(name), other)).toBe(amountsText(kindOf(name), one));
});

// The counterpart to the table above: a delivery's totals are ignored there, yet a cash rebate
// that goes from missing to 5 must show here. A line that loses its quantity of 10 counts as a
// change too.
test.each<[string, KindName, object, object]>([
  ['a quantity', 'order', order, { ...order, oOrderDetails: [first, { ...second, iQuantity: 4 }] }],
  ['other goods', 'order', order, { ...order, oOrderDetails: [first, { ...second, iSKUId: 4 }] }],
  ['a price', 'order', order, { ...order, fPayMoney: 99 }],
  ['a rebate', 'delivery', delivery, { ...delivery, fRebateToCashMoney: 5 }],
  ['goods that are granted', 'rebate', rebate, { ...rebate, rebateReturnProducts: [{ id: 7, quantity: 48 }] }],
  ['money that is granted', 'rebate', { rebateNo: 'FL-2', rebateMoney: 500 }, { rebateNo: 'FL-2', rebateMoney: 50 }],
  ['goods that come back', 'saleReturn', goodsBack, { oSaleReturnDetails: [{ iSKUId: 1, fReturnQuantity: 3 }] }],
  ['goods that have arrived', 'receivingNote', arrived, { receivingNoteDetails: [{ deliveryDetailId: 5 }] }],
  ['money that is paid', 'payment', { cPayNo: 'SK-1', iAmount: 500 }, { cPayNo: 'SK-1', iAmount: 50 }],
  ['a charge', 'expenseOrder', { expenseOrderNo: 'FYD-1', price: 126.5 }, { expenseOrderNo: 'FYD-1', price: 88 }],
])('%s is an amount', (_what, name, one, other) => {
  expect(amountsText(kindOf(name), other)).not.toBe(amountsText(kindOf(name), one));
});

const terms = {
  ...order,
  cReceiver: '周雨桐',
  iSettlementId: 3,
  dHopeReceiveDate: '2026-12-28',
  oShippingChoice: { id: 1, cName: '送货上门' },
};

// The date row passes because a time at the end of a value is cut off, and '3' equals 3 because
// both become text. The reversed lines are a copy, since `reverse` works in place: on the fixture
// itself it would turn both documents round and the row would prove nothing.
test.each<[string, KindName, object, object]>([
  [
    'a status, an amount and a memo',
    'order',
    terms,
    { ...terms, cStatusCode: 'SUBMITORDER', fPayMoney: 99, oOrderMemos: [{}] },
  ],
  ['how the server writes them', 'order', terms, { ...terms, iSettlementId: '3', oPayWayCode: null }],
  ['the hour of a day', 'order', terms, { ...terms, dHopeReceiveDate: '2026-12-28 00:00:00' }],
  ['an organisation where the server chooses it', 'order', terms, { ...terms, settlementOrgId: 910 }],
  [
    'the order of its lines',
    'saleReturn',
    goodsBack,
    { oSaleReturnDetails: [...goodsBack.oSaleReturnDetails].reverse() },
  ],
])('%s changes no terms', (_what, name, one, other) => {
  expect(termsText(kindOf(name), other)).toBe(termsText(kindOf(name), one));
});

test.each<[string, KindName, object, object]>([
  ['a receiver', 'order', terms, { ...terms, cReceiver: '李大壮' }],
  ['a way to ship', 'order', terms, { ...terms, oShippingChoice: { id: 2, cName: '客户自提' } }],
  ['the account of a payment', 'payment', { iCorpFinanId: 7 }, { iCorpFinanId: 8 }],
  ['where a refund goes', 'payment', { cRefundPayDirection: 'ADVANCE' }, { cRefundPayDirection: 'OFFLINE' }],
  ['the end of a rebate', 'rebate', {}, { validEndDate: '2026-12-31 23:59:59' }],
  ['a carrier', 'delivery', { iLogisticWayId: 801 }, { iLogisticWayId: 802 }],
  ['a warehouse', 'saleReturn', goodsBack, { oSaleReturnDetails: [{ iSKUId: 1, iStockId: 602 }, { iSKUId: 2 }] }],
  ['a customer’s own warehouse', 'receivingNote', arrived, { receivingNoteDetails: [{ deliveryDetailId: 5 }] }],
  ['an organisation', 'order', { settlementOrgId: 910 }, { settlementOrgId: 920 }],
])('%s is one of the terms', (_what, name, one, other) => {
  // The flag adds organisations to the terms. Only the last row depends on it: 910 and 920 differ
  // here, while the table above leaves the flag out and ignores an added 910.
  expect(termsText(kindOf(name), other, true)).not.toBe(termsText(kindOf(name), one, true));
});
