/*
 * Checks the page address for each known message type, that the number is escaped (`UO-1&2`
 * becomes `UO-1%262`), and that `constructor`, which a plain object would inherit, finds no page.
 */
import { expect, test } from 'vitest';
import { messagePage } from './messagePages';

test.each([
  ['ORDER', 'UO-1&2', 'pages/orderDetail.html?oid=UO-1%262'],
  ['PAYMENT', 'P7', 'pages/orderStatus-pay.html?cPayNo=P7'],
  ['REFUND', 'P8', 'pages/orderStatus-pay.html?cPayNo=P8'],
  ['NOTICE', 12, 'pages/noticeDetail.html?id=12'],
  ['REBATE', 'R1', 'pages/rebateOrderInfo.html?oid=R1'],
  ['SALERETURN', 'T1', 'pages/orderCancelInfo.html?oid=T1'],
  ['constructor', 'X', undefined],
])('a message of type %s', (type, number, page) => {
  expect(messagePage(type, number)).toBe(page);
});
