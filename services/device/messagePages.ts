const PAGES = new Map([
  ['ORDER', 'pages/orderDetail.html?oid='],
  ['PAYMENT', 'pages/orderStatus-pay.html?cPayNo='],
  ['REFUND', 'pages/orderStatus-pay.html?cPayNo='],
  ['NOTICE', 'pages/noticeDetail.html?id='],
  ['REBATE', 'pages/rebateOrderInfo.html?oid='],
  ['SALERETURN', 'pages/orderCancelInfo.html?oid='],
]);

/** The screen of the document that a message is about; none for a type that we don't know. */
export function messagePage(type: string, number: string | number): string | undefined {
  const page = PAGES.get(type);
  return page && page + encodeURIComponent(number);
}
