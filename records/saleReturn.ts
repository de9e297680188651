import type { Attachment } from './attachment';
import type { CustomerInList } from './customerInList';
import type { Numeric } from './decimal';
import type { Logistics } from './logistics';
import type { OrderProductType } from './order';
import type { OrderSku } from './product';

/** Waits for the supplier's word, then for the goods; they are on their way back; they are there; or it was refused. */
export type SaleReturnStatus =
  'SUBMITSALERETURN' | 'CONFIRMSALERETURNORDER' | 'SALERETURNING' | 'ENDSALERETURN' | 'OPPOSESALERETURN';

/** "DELIVERYEND": goods of certain deliveries; "NONE": goods without a source. */
export type SaleReturnSource = 'DELIVERYEND' | 'NONE';

/** The part of a return that comes from one delivery, in money. */
export interface SaleReturnPrice {
  /** The delivery's number; absent without a source. */
  cVoucherNo?: string;
  cSaleReturnNo?: string;
  fTotalMoney: Numeric;
  fPayMoney: Numeric;
  fRebateToOrderMoney?: Numeric;
  fRebateToCashMoney?: Numeric;
  /** The most that the two rebates may be. */
  oldfRebateToOrderMoney?: Numeric;
  oldfRebateToCashMoney?: Numeric;
}

export interface SaleReturnDetail {
  id?: number;
  /** Ties the line to what the screens hold of it. The server returns it unchanged. */
  idkey: string;
  /** Where the goods come from. */
  cOrderNo?: string;
  cDeliveryNo?: string;
  iDeliveryDetailId?: number;
  cSaleReturnNo?: string;
  cOrderProductType?: OrderProductType;
  iGroupId?: number;
  cErpCode?: string;
  iProductId: number;
  iSKUId: number;
  bizProductId?: number;
  bizSkuId?: number | null;
  bizId?: number;
  salesOrgId?: number;
  oSKU?: OrderSku;
  cProductCode?: string;
  cProductName: string;
  cProductImgUrl?: string;
  /** "颜色:红;尺码:L". */
  cSpecDescription?: string;
  cProductUnitName?: string;
  cProductAuxUnitName?: string;
  iConversionRate?: number;
  fSalePrice?: Numeric;
  fTransactionPrice: Numeric;
  fSalePayMoney: Numeric;
  /** The source line's price, and the amount of all that can be returned of it. */
  oldfTransactionPrice?: Numeric;
  oldfSalePayMoney?: Numeric;
  fReturnQuantity: Numeric;
  iAuxUnitQuantity?: Numeric | null;
  /** Delivered, and already given back with other returns. */
  fSendQuantity?: Numeric;
  fAlreadyQuantity?: Numeric;
  fSaleReturnQuantity?: Numeric;
  iStockId?: number | null;
  stockOrgId?: number | null;
  oStock?: { id?: number; cName?: string } | null;
  stockVo?: { cName?: string } | null;
  saleReturnDetailDefine?: Record<string, unknown> | null;
  oTransactionType?: { cName?: string } | null;
  iSaleOrgId?: number;
  cSaleOrgName?: string;
}

/** A SKU that a customer has received lately, with how much of it. */
export interface ReturnableSku {
  iSKUId: number;
  cProductName: string;
  cProductCode?: string;
  cSpecDescription?: string;
  iSendQuantity: Numeric;
  /** Given back, or about to be. Absent: nothing. */
  fSaleReturnQuantity?: Numeric;
}

/** The same of one delivery's line: what a return's line is made of. */
export interface ReturnableLine
  extends ReturnableSku,
    Pick<
      SaleReturnDetail,
      | 'cOrderNo'
      | 'cOrderProductType'
      | 'iGroupId'
      | 'cErpCode'
      | 'iProductId'
      | 'fSalePrice'
      | 'fTransactionPrice'
      | 'fSalePayMoney'
      | 'iStockId'
      | 'cProductUnitName'
      | 'cProductAuxUnitName'
      | 'iAuxUnitQuantity'
      | 'iConversionRate'
      | 'cProductImgUrl'
      | 'oSKU'
    > {
  /** The delivery's line. */
  id: number;
  cDeliveryNo: string;
}

/** Goods that a customer gives back. */
export interface SaleReturn extends Logistics {
  id?: number;
  /** Absent until it has been saved. */
  cSaleReturnNo?: string;
  cSaleReturnStatus?: SaleReturnStatus;
  cSaleReturnSourceType?: SaleReturnSource;
  /** "1": taken by phone. */
  cSource?: string;
  /** The order from which it was started. */
  cOrderNo?: string;
  dCreatedDate?: string;
  /** The customer's id. */
  agent?: number;
  oAgent?: { id: number; cName?: string } | null;
  bizId?: number;
  bizName?: string;
  merchant?: { name?: string; bizType?: number } | null;
  salesOrgId?: number;
  saleOrgId?: number;
  salesOrgName?: string;
  salesOrg?: { name?: string } | null;
  cReceiver?: string;
  cReceiveMobile?: string;
  cReceiveAddress?: string;
  cReceiveZipCode?: string;
  /** Without its "+". */
  countryCode?: string;
  cReasonMark?: string;
  /** Why it was refused. */
  cOpposeMemo?: string;
  /** The customer's own warehouse that has sent it. */
  deliveryStockId?: number;
  fTotalMoney: Numeric;
  fPayMoney: Numeric;
  fRebateToOrderMoney?: Numeric;
  fRebateToCashMoney?: Numeric;
  oAttachments?: Attachment[];
  saleReturnDefine?: Record<string, unknown> | null;
  oSaleReturnPrices: SaleReturnPrice[];
  oSaleReturnDetails: SaleReturnDetail[];
}

/** A return as lists have it. */
export type SaleReturnRow = Pick<
  SaleReturn,
  | 'id'
  | 'cSaleReturnNo'
  | 'cSaleReturnStatus'
  | 'bizId'
  | 'bizName'
  | 'salesOrgId'
  | 'salesOrgName'
  | 'fTotalMoney'
  | 'dCreatedDate'
> &
  CustomerInList;
