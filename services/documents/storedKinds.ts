import type { Numeric } from '../../records/decimal';
import type { Delivery, WrittenDelivery } from '../../records/delivery';
import type { ExpenseOrder, WrittenExpense } from '../../records/expenseOrder';
import type { Logistics } from '../../records/logistics';
import type { Order } from '../../records/order';
import type { PaymentDetail } from '../../records/payment';
import type { Rebate } from '../../records/rebate';
import type { ReceivingNote } from '../../records/receivingNote';
import type { SaleReturn } from '../../records/saleReturn';

/** What tells a line from the others, and how much of it there is, or in which warehouse. */
type OfLine = [key: Numeric | undefined, value: Numeric | null | undefined];

/**
 * What people decide in a kind of document. A colleague's change to anything else goes unnoticed, and is written over.
 * What is written says its amounts and quantities where the document that was read does, and may lack the rest.
 */
export interface StoredKind<Document, Written = Document> {
  /** Money that is paid, granted or charged, unless it follows from the goods. */
  amounts: (document: Written) => (Numeric | undefined)[];
  quantities: (document: Written) => OfLine[] | undefined;
  /** Where goods and money go, and on which terms. Nothing that the server changes by itself. */
  terms: (document: Document) => unknown[];
  /** Into which warehouses its goods go, where people say so. */
  stocks: (document: Document) => OfLine[] | undefined;
  /** They count where users see organisations. Elsewhere the server fills them in. */
  organisations: (document: Document) => unknown[];
}

const receiver = (to: Order | Delivery | SaleReturn) => [
  to.cReceiver,
  to.cReceiveMobile,
  to.cReceiveAddress,
  to.cReceiveZipCode,
];

const logistics = (by: Logistics) => [
  by.iLogisticWayId,
  by.cLogisticsBillNo,
  by.cLogisticsUserName,
  by.cLogisticsUserPhone,
  by.cLogisticsCarNum,
];

const organisations = (of: { salesOrgId?: number; settlementOrgId?: number }) => [of.salesOrgId, of.settlementOrgId];

const none = () => [];

const order: StoredKind<Order> = {
  amounts: ({ fPayMoney, fRebateCashMoney }) => [fPayMoney, fRebateCashMoney],
  quantities: ({ oOrderDetails }) => oOrderDetails?.map(({ iSKUId, iQuantity }) => [iSKUId, iQuantity]),
  terms: (one) => [
    ...receiver(one),
    one.cReceiveContacter,
    one.dHopeReceiveDate,
    one.oShippingChoice,
    one.cInvoiceTitle,
    one.cTaxNum,
    one.oPayWayCode,
    one.oSettlementWay,
    one.iSettlementId,
  ],
  stocks: none,
  organisations,
};

const delivery: StoredKind<Delivery, WrittenDelivery> = {
  amounts: ({ fReight, fRebateToOrderMoney, fRebateToCashMoney }) => [fReight, fRebateToOrderMoney, fRebateToCashMoney],
  quantities: ({ oDeliveryDetails }) => oDeliveryDetails?.map(({ iSKUId, iSendQuantity }) => [iSKUId, iSendQuantity]),
  terms: (one) => [...receiver(one), one.cReceiveContacter, ...logistics(one)],
  stocks: none,
  organisations,
};

const saleReturn: StoredKind<SaleReturn> = {
  amounts: (one) => [one.fTotalMoney, one.fRebateToOrderMoney, one.fRebateToCashMoney],
  quantities: ({ oSaleReturnDetails }) =>
    oSaleReturnDetails?.map(({ iSKUId, fReturnQuantity }) => [iSKUId, fReturnQuantity]),
  terms: (one) => [...receiver(one), ...logistics(one)],
  stocks: ({ oSaleReturnDetails }) => oSaleReturnDetails?.map(({ iSKUId, iStockId }) => [iSKUId, iStockId]),
  organisations,
};

const receivingNote: StoredKind<ReceivingNote> = {
  amounts: none,
  quantities: ({ receivingNoteDetails }) =>
    receivingNoteDetails?.map(({ deliveryDetailId, receiveQuantity }) => [deliveryDetailId, receiveQuantity]),
  terms: none,
  stocks: ({ receivingNoteDetails }) =>
    receivingNoteDetails?.map(({ deliveryDetailId, stockId }) => [deliveryDetailId, stockId]),
  organisations: none,
};

/** What is written of a payment or a refund, as far as it is compared. */
export type WrittenPayment = Partial<Pick<PaymentDetail, 'iAmount'>>;

const payment: StoredKind<PaymentDetail, WrittenPayment> = {
  amounts: ({ iAmount }) => [iAmount],
  quantities: none,
  terms: (one) => [one.iSettlementId, one.iAgentFinanId, one.iCorpFinanId, one.cRefundPayDirection],
  stocks: none,
  organisations,
};

/** The same of a rebate. Only one in goods has lines. */
export type WrittenRebate = Pick<Rebate, 'rebateMoney' | 'rebateReturnProducts'>;

const rebate: StoredKind<Rebate, WrittenRebate> = {
  amounts: ({ rebateMoney }) => [rebateMoney],
  quantities: ({ rebateReturnProducts }) => rebateReturnProducts?.map(({ id, quantity }) => [id, quantity]),
  terms: ({ useWayCode, validStartDate, validEndDate }) => [useWayCode, validStartDate, validEndDate],
  stocks: none,
  organisations,
};

const expenseOrder: StoredKind<ExpenseOrder, WrittenExpense> = {
  amounts: ({ price }) => [price],
  quantities: none,
  terms: none,
  stocks: none,
  organisations,
};

/** Every kind of document that is changed once it is stored. */
export const storedKinds = { order, delivery, saleReturn, receivingNote, payment, rebate, expenseOrder };
