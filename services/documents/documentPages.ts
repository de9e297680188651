import type { Order } from '../../records/order';

/** Where each kind of document is shown; its number follows. */
const pages = {
  order: 'pages/orderDetail.html?oid=',
  delivery: 'pages/deliveryInfo.html?oid=',
  receivingNote: 'pages/signInInfo.html?oid=',
  saleReturn: 'pages/orderCancelInfo.html?oid=',
  payment: 'pages/orderStatus-pay.html?cPayNo=',
  expenseOrder: 'pages/expenseOrder.html?oid=',
  refund: 'pages/refundOrderInfo.html?oid=',
  rebate: 'pages/rebateOrderInfo.html?oid=',
  withdrawal: 'corpPages/withdrawalOrderInfo.html?oid=',
  notice: 'pages/noticeDetail.html?id=',
};

export type DocumentKind = keyof typeof pages;

/** The address of a document's own page, for `open`. */
export const documentPage = (kind: DocumentKind, number: string | number): string =>
  pages[kind] + encodeURIComponent(number);

type Payable = Pick<Order, 'cOrderNo' | 'salesOrgId' | 'bizId'>;

/** The address at which an order is paid. It is the same from everywhere: a payment that was cut off is kept by it. */
export const orderPayment = ({ cOrderNo = '', salesOrgId, bizId }: Payable): string =>
  `pages/newpaybill.html?orderNo=${encodeURIComponent(cOrderNo)}&orgId=${salesOrgId ?? ''}&bizId=${bizId ?? ''}`;
