import { expect, test } from 'vitest';
import { amountsText } from './amountsText';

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
