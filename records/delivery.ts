import type { Attachment } from './attachment';
import type { CustomerInList } from './customerInList';
import type { Numeric } from './decimal';
import type { Logistics } from './logistics';
import type { OrderProductType } from './order';
import type { PayStatus } from './payment';
import type { OrderSku } from './product';

/** Not audited, on its way, received. */
export type DeliveryStatus = 'NOTDELIVER' | 'DELIVERING' | 'DELIVERED';

/** A line of an order, or a part of it, in one delivery. */
export interface DeliveryDetail {
  id: number;
  /** Ties the line to what the screens hold of it. The server returns it unchanged. */
  idKey: string;
  /** The order's line that it comes from. */
  iOrderDetailId?: number;
  cOrderProductType: OrderProductType;
  iGroupId?: number;
  iProductId: number;
  bizProductId?: number;
  iSKUId: number;
  oSKU: OrderSku;
  cProductName: string;
  cProductCode?: string;
  cProductImgUrl?: string;
  /** "颜色:红;尺码:L". */
  cSpecDescription?: string;
  cProductUnitName?: string;
  cProductAuxUnitName?: string;
  /** Ordered, sent so far with all deliveries, and sent with this one. */
  iQuantity: Numeric;
  afterQuantity: Numeric;
  iSendQuantity: Numeric;
  iAuxUnitQuantity?: Numeric | null;
  fTransactionPrice: Numeric;
  fSalePayMoney: Numeric;
  cRemark?: string;
  iStockId?: number | null;
  oStock?: { id?: number; cName?: string } | null;
  oDeliveryDetailDefine?: Record<string, unknown> | null;
  oOrderDetail?: { iQuantity: Numeric } | null;
}

/** Goods of one order that are sent together. */
export interface Delivery extends Logistics {
  id: number;
  cDeliveryNo: string;
  cOrderNo: string;
  cStatusCode: DeliveryStatus;
  oDeliveryStatuse: { cCode: DeliveryStatus; cName: string; dCreated: string };
  dCreated: string;
  dSendDate?: string;
  /** What the editor shows as the order's date. */
  dSystemDate?: string;
  iAgentId: number;
  oAgent: { id: number; cName: string };
  agentEmail?: string;
  bizId?: number;
  bizName?: string;
  salesOrgId?: number;
  salesOrgName?: string;
  settlementOrgId?: number;
  settlementOrgName?: string;
  stockOrgId?: number;
  stockOrgName?: string;
  cReceiver?: string;
  cReceiveMobile?: string;
  cReceiveAddress?: string;
  cReceiveZipCode?: string;
  cReceiveContacter?: string;
  cReceiveContacterPhone?: string;
  oDeliveryDefine?: Record<string, unknown> | null;
  oAttachments?: Attachment[];
  oShippingMemo?: { cRemark?: string } | null;
  fTotalMoney: Numeric;
  fRebateToOrderMoney?: Numeric;
  fRebateToCashMoney?: Numeric;
  fReight?: Numeric;
  fRealMoney: Numeric;
  fPayMoney: Numeric;
  /** "SHIPPING": it is paid by itself, not with its order. */
  cSettVoucherType?: 'SHIPPING' | 'ORDER';
  cPayStatusCode?: PayStatus;
  /** What an electronic invoice was issued for, and its serial number. */
  invoiceMoney?: Numeric;
  invoiceSerialNo?: string;
  /** The customer's own warehouse that has received it. */
  deliveryStockId?: number;
  oDeliveryDetails: DeliveryDetail[];
}

/** A delivery as it is sent: without what the server has only lent. */
export interface WrittenDelivery extends Omit<Delivery, 'oDeliveryDetails'> {
  iLogisticWayName?: string;
  oDeliveryDetails: Omit<DeliveryDetail, 'oSKU' | 'oOrderDetail'>[];
}

/** A delivery as lists have it. */
export type DeliveryRow = Pick<
  Delivery,
  | 'id'
  | 'cDeliveryNo'
  | 'cOrderNo'
  | 'cStatusCode'
  | 'dSendDate'
  | 'bizId'
  | 'bizName'
  | 'salesOrgId'
  | 'salesOrgName'
  | 'fPayMoney'
  | 'cPayStatusCode'
> &
  CustomerInList & { cStatusName?: string };

/** What the server lets be done with a delivery as it stands now. */
export interface DeliveryFlags {
  id: number;
  isShowDeletedBtn?: boolean;
  isShowConfirmBtn?: boolean;
  isShowModifyBtn?: boolean;
  isShowUnConfirmBtn?: boolean;
  isShowOpenInvoiceBtn?: boolean;
  isShowReceiveBtn?: boolean;
  isShowTakeDeliveryBtn?: boolean;
  isShowPayBtn?: boolean;
}
