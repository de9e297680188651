import type { Attachment } from './attachment';
import type { Numeric } from './decimal';
import type { ProductSku } from './product';
import type { ProductAuxUnit, Unit } from './unit';

/** "SALE": ordered goods; "GIFT": of a promotion or added by hand; "REBATE": goods taken as a rebate. */
export type OrderProductType = 'SALE' | 'GIFT' | 'REBATE';

/** A line's share in a discount. */
export interface OrderProductApportion {
  cApportionName: string;
  /** "PARTICULARLY": a special discount; "REBATE": a rebate. */
  cApportionType: 'PARTICULARLY' | 'REBATE' | (string & {});
  cOrderProductType: OrderProductType;
  fApportionMoney: Numeric;
}

/** A SKU as an order's line carries it, with its product's picture and units. */
export interface OrderSku extends Partial<ProductSku> {
  id: number;
  oProduct: { imgUrl?: string; isAuxUnitOrder?: string; oUnit?: Unit };
  oProductAuxUnit?: ProductAuxUnit | null;
}

export interface OrderDetail {
  /** Ties the line to what the screens hold of it. The server returns it unchanged. */
  idKey: string;
  /** The server's own id, once the order has been saved. */
  id?: number;
  cOrderProductType: OrderProductType;
  iProductId: number;
  iSKUId: number;
  cProductName: string;
  cProductCode?: string;
  cSkuCode?: string;
  cErpCode?: string;
  cProductImgUrl?: string;
  oSKU: OrderSku;
  /** "颜色:红;尺码:L". */
  cSpecDescription?: string;
  cProductUnitName?: string;
  cProductAuxUnitName?: string;
  iQuantity: Numeric;
  iAuxUnitQuantity?: Numeric | null;
  iConversionRate?: number;
  iMinOrderQuantity?: number;
  /** The list price, the price agreed upon and the line's amount. Texts when they are hidden. */
  fSalePrice?: Numeric;
  fTransactionPrice?: Numeric;
  fSalePayMoney?: Numeric;
  /** What a line of rebate goods costs the rebate. */
  fSaleCost?: Numeric;
  fPromotionMoney?: Numeric;
  fParticularlyMoney?: Numeric;
  fPointsMoney?: Numeric;
  oOrderProductApportions?: OrderProductApportion[];
  /** 1 discount, 2 cut, 3 gift. */
  lsPromotionFlags?: number[];
  /** The gift was added by hand. */
  bUserAddGiveaway?: boolean;
  /** The `index` of the line's group; 0 or absent: none. */
  iGroupIndex?: number;
  iGroupId?: number;
  /** The package that the line belongs to. */
  iComPreGroupId?: number;
  bizId?: number;
  bizProductId?: number;
  bizSkuId?: number | null;
  salesOrgId?: number;
  /** The same as `salesOrgId`, under the name that some readers know. */
  saleOrgId?: number;
  iSaleOrgId?: number;
  cSaleOrgName?: string;
  iStockId?: number | null;
  stockOrgId?: number | null;
  oStock?: { cName?: string } | null;
  iTransactionTypeId?: number | null;
  oTransactionType?: { id?: number; cName?: string } | null;
  dSendDate?: string | null;
  oOrderDetailDefine?: Record<string, unknown> | null;
  detailDefine?: string;
  cMemo?: string | null;
  /** What a line of rebate goods comes from. */
  iRebateReturnProductId?: number;
  /** The line has come from the product picker. */
  bNewOrderDetail?: boolean;
}

export interface PromotionOffer {
  id: number;
  pName: string;
}

/** Lines that belong together: a package, a promotion with its gifts, or (index 0) the whole order. */
export interface OrderDetailGroup {
  index: number;
  id?: number;
  iComPromotionGroupId?: number | null;
  iGroupQuantity?: Numeric;
  iMinOrderQuantity?: number;
  /** 1 discount, 2 cut, 3 gift, 4 fixed price. */
  iPreType?: number;
  cApportionName?: string;
  bizId?: number;
  /** The user chooses the group's gifts. */
  bCanChangeGiveaway?: boolean;
  /** The gifts that were added by hand. */
  bUserAddGiveawayGroup?: boolean;
  /** Offers for the whole order, and which of them is in force. */
  lsMoneyPromotions?: PromotionOffer[];
  lsGiveawayPromotions?: PromotionOffer[];
  iEntityMoneyPreId?: number | null;
  iEntityGiveawayPreId?: number | null;
}

export interface OrderBizGroup {
  bizId: number;
  bizName?: string;
  freight?: Numeric;
}

/** "TOPRODUCT", "TOORDER", "TOCASH": a deduction in cash, "NUMBERPRODUCT": goods. */
export type RebateWay = 'TOPRODUCT' | 'TOORDER' | 'TOCASH' | 'NUMBERPRODUCT';

/** A rebate in use on an order. */
export interface OrderRebate {
  cRebateNo?: string;
  cUseWayCode: RebateWay;
  fOrderRebateMoney?: Numeric;
  iRebateReturnProductId?: number;
  iSKUId?: number;
  iQuantity?: Numeric;
  iAuxUnitQuantity?: Numeric | null;
  cOrderProductType?: 'REBATE';
  detail?: OrderDetail[];
  [field: string]: unknown;
}

export interface OrderCoupon {
  /** The coupon's serial. */
  couponPk: string;
  /** 1 "代金券", 2 "折扣券", 5 "计次卡", 6 "兑换". */
  type: number;
  title: string;
}

export interface OrderMemo {
  id?: number;
  cRemark: string;
  dCreated?: string;
  iUserId?: number | string;
  oUser?: { cFullName?: string; oUserAvatar?: { cUrl?: string } | null };
}

interface PayWay {
  cCode: string;
  cName: string;
}

interface SettlementWay {
  id: number;
  cCode?: string;
  cErpCode?: string;
  cName: string;
  iCorpId?: number;
  iDepth?: number;
  iOrder?: number;
  iParentId?: number | null;
  bAccountNotBlank?: boolean;
}

interface ShippingChoice {
  id: number;
  cCode: string;
  cErpCode?: string;
  cName: string;
  iCorpId?: number;
}

interface InvoiceProfile {
  /** "NONE": no invoice. */
  cInvoiceType?: string;
  oDefaultInvoiceType?: { cName?: string } | null;
  invoiceTitleType?: Numeric;
  cInvoiceTitle?: string;
  cTaxNum?: string;
  cBank?: { id?: number } | null;
  cBankName?: string;
  cSubBankName?: string;
  cBankAccount?: string;
  cBankCode?: string;
  cInvoiceContent?: string;
  cInvoiceAddress?: string;
  cInvoiceTelephone?: string;
  invoiceId?: number;
}

/** A sales order, from its draft to its end. The server prices it; a screen sends it whole and takes over the reply. */
export interface Order extends InvoiceProfile {
  /** Absent until it has been saved. */
  cOrderNo?: string;
  /** "SAVEORDER": saved, not submitted. */
  cStatusCode?: string;
  cNextStatus?: string;
  cPayStatusCode?: string;
  iAgentId: number;
  oAgent: { id: number; cName: string; bizId?: number; iCusCreLine?: Numeric; iCreditValue?: Numeric };
  agentName?: string;
  /** Absent when the order goes to several businesses. */
  bizId?: number;
  bBizs?: boolean;
  oOrderBizGroups: OrderBizGroup[];
  salesOrgId?: number;
  presaleId?: number | null;
  /** "FIRSTPAY": payment before delivery. */
  oPayWayCode?: PayWay | null;
  oSettlementWay?: SettlementWay | null;
  oShippingChoice?: ShippingChoice | null;
  cOrderPayType?: string;
  iSettlementId?: number;
  cShippingChoiceCode?: string;
  shippingChoiceId?: number;
  iReceiveId?: number;
  cReceiver?: string;
  cReceiveMobile?: string;
  cReceiveAddress?: string;
  cReceiveContacter?: string;
  cReceiveContacterPhone?: string;
  cReceiveContacterCountryCode?: string;
  countryCode?: string | null;
  dOrderDate?: string;
  dOrderCreateDate?: string;
  dSendDate?: string | null;
  dHopeReceiveDate?: string | null;
  isShowHopeReceiveDate?: boolean;
  isRequiredHopeReceiveDate?: boolean;
  iCorpContactId?: number | null;
  cCorpContactUserName?: string;
  fTotalMoney?: Numeric;
  fPromotionMoney?: Numeric;
  fParticularlyMoney?: Numeric;
  /** Rebates used as a discount, and those used as cash. */
  fRebateMoney?: Numeric;
  fRebateCashMoney?: Numeric;
  fCouponsMoney?: Numeric;
  iPoints?: Numeric;
  fPointsMoney?: Numeric;
  fReight?: Numeric;
  fPayMoney?: Numeric;
  isCanUsedRebate?: boolean;
  fMiniRebateRuleMoney?: Numeric;
  fMaxRebateMoney?: Numeric;
  fMaxRebateRuleMoney?: Numeric;
  /** "old": the promotion's money is fixed. */
  cSeparatePromotionType?: string;
  /** Asks the server to find the gifts anew. */
  bClearGiveaway?: boolean;
  oOrderDetails: OrderDetail[];
  oOrderDetailGroups?: OrderDetailGroup[];
  oRebates?: OrderRebate[];
  orderCoupons?: OrderCoupon[];
  oOrderMemos?: OrderMemo[];
  oAttachments?: Attachment[];
  cRemark?: string;
  oOrderDefine?: Record<string, unknown> | null;
  iTransactionTypeId?: number | null;
  oTransactionType?: { id?: number; cName?: string } | null;
  __outFields?: unknown;
}
