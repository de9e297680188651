import type { Attachment } from './attachment';
import type { OrderCoupon } from './coupon';
import type { Numeric } from './decimal';
import type { OrderSku } from './product';
import type { OrderRebate } from './rebate';
import type { Unit } from './unit';

/** What the server lets a manager do with what is left to deliver of an order, or of one of its lines. */
interface Closable {
  isShowClosedDetail?: boolean;
  isShowOpenDetail?: boolean;
}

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

export interface OrderDetail extends Closable {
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
  /** Where the line itself has none, its quantities stand here. */
  SkuSpecItems?: { iQuantity: Numeric; iAuxUnitQuantity?: Numeric }[];
  /** What a line of rebate goods comes from: the rebate, and the product that it grants. */
  cRebateNo?: string;
  iRebateReturnProductId?: number;
  /** What is left of it is not delivered any more. */
  bClosed?: boolean;
  /** The line has come from the product picker. */
  bNewOrderDetail?: boolean;
}

/** A gift that a promotion offers, and how much of it has been chosen. */
export interface OrderGiveaway {
  /** Tells it apart while gifts are chosen. */
  idkey?: string;
  iProductId: number;
  iSkuId: number;
  bizId?: number;
  bizProductId: number;
  bizSkuId?: number | null;
  saleOrgId?: number;
  /** In the gift's main unit; absent: none. */
  iQuantity?: Numeric;
  /** The most that may be chosen, where the purchase counts in pieces. */
  iCanUseiQuantity?: Numeric;
  fSalePrice?: Numeric;
  /** What a gift of the purchased product itself is worth. */
  fSaleCost?: Numeric;
  /** The gift is the purchased product itself. */
  bOriginal?: boolean;
  hasSpecs?: boolean;
  oProduct?: { id: number; cName: string; cCode?: string; imgUrl?: string; oUnit?: Unit };
  oSku?: { id: number; cCode?: string; cSpecDescription?: string };
  /** The user has added it from the catalogue. */
  bUserSelected?: boolean;
}

/** Gifts of which the user chooses, up to a number or an amount for each time the step is reached. */
export interface OrderGiveawayGroup {
  /** 2 the purchased product itself, 3 any product of the catalogue, else the listed gifts. */
  iGiveawayType: number;
  iGiveawayNum?: Numeric;
  iGiveawayMoney?: Numeric;
  /** The share of the purchase, where gifts are bounded by one. */
  iGiveawayPercent?: Numeric;
  disabled?: boolean;
  lsGiveaways: OrderGiveaway[];
}

export interface GiveawayStep {
  iOriginalStepId: number;
  /** The threshold: a quantity or an amount, as the promotion counts. */
  iQuantity: Numeric;
  /** Every further multiple of the threshold earns the gifts again. */
  bCapping?: boolean;
  lsGiveawayGroups: OrderGiveawayGroup[];
}

/** A product of a set that earns gifts. */
export interface GroupProe {
  oProduct: { cName: string; oUnit?: Unit };
  /** How much of it has been ordered, and how much one set takes. */
  iOrderQuantity: Numeric;
  consumerSpending: Numeric;
  iQuantity: Numeric;
}

/** The purchase that earns gifts. */
export interface PreProGroup {
  oProduct?: { cName: string };
  iProductId?: number;
  iSKUId?: number;
  /** The quantity and the amount that count for the promotion, and what of the quantity is still free. */
  iQuantity: Numeric;
  iTotalMoney: Numeric;
  iNotUsedPreNum?: Numeric;
  lsProductClasses?: { cName: string }[];
  /** Only where a set of products earns the gifts. */
  lsGroupProes?: GroupProe[];
  iOriginalStepId?: number;
  lsGiveawaySteps: GiveawayStep[];
}

/** What a group has when it stands for a gift promotion. */
interface GiftPromotion {
  cApportionType?: string;
  /** The promotion's own name, for when `cApportionName` is empty. */
  cEntityGiveawayPreName?: string;
  /** "SINGLEPRODUCT", "SINGLECLASS", "COMBINATIONPRODUCT": by product, by class, by sets of products. */
  cPromotionType?: string;
  /** Gifts are bounded 1 by their amount, 2 by their number. */
  iGiveawayRule?: number;
  /** The purchase counts in pieces, not in money. Absent: in pieces. */
  bCalcWithNum?: boolean;
  /** Gifts are bounded by a share of the purchase. */
  bCalcWithDisCount?: boolean;
  bEntireGroup?: boolean;
  pEndDate?: string;
  lsPreProGroups?: PreProGroup[];
  /** The user has chosen its gifts. */
  bUserSelected?: boolean;
}

/** A promotion for the whole order. */
export interface PromotionOffer {
  id: number;
  pName: string;
}

/** Lines that belong together: a package, a promotion with its gifts, or (index 0) the whole order. */
export interface OrderDetailGroup extends GiftPromotion {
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

export interface OrderMemo {
  id: number;
  cVoucherNo?: string;
  iUserId?: number | string;
  cRemark?: string;
  dModified?: string;
  /** Both must be set for the user to revise it. */
  isEdit?: boolean;
  bEnable?: boolean;
  oUser?: { cFullName?: string; cUserName?: string; oUserAvatar?: { cUrl?: string } | null; userAvatar?: string };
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
  cInvoiceTypeName?: string;
  oDefaultInvoiceType?: { cName?: string } | null;
  invoiceTitleType?: Numeric;
  cInvoiceTitle?: string;
  cTaxNum?: string;
  cBank?: { id?: number } | null;
  /** The same bank, in an order that is sent. */
  iBankId?: number | null;
  cBankName?: string;
  cSubBankName?: string;
  cBankAccount?: string;
  cBankCode?: string;
  cInvoiceContent?: string;
  cInvoiceAddress?: string;
  cInvoiceTelephone?: string;
  invoiceId?: number;
}

/** Somebody has taken a document a step further. */
export interface StatusRecord {
  cCode?: string;
  cName: string;
  dCreated: string;
  oCreater?: { cFullName?: string };
}

interface OrderAgent {
  id: number;
  agentId?: number;
  cName: string;
  bizId?: number;
  /** False: nothing can be ordered for this customer any more. */
  isEnableAgent?: boolean;
  /** How far the customer's credit goes, and what is left of it. */
  iCusCreLine?: Numeric;
  iCreditValue?: Numeric;
}

/** What of a presale must be paid early, and until when. */
export interface PresaleTerms {
  /** 2: a part of the amount is due before the rest. */
  depositRule?: number;
  depositConfirmRange?: number;
  depositPercent?: number;
  /** So many days (1), hours (2), minutes (3) or seconds (4) after the order's date. */
  depositEndDate?: number;
  depositDealUnit?: number;
}

/** What the server lets be done with an order as it stands now. */
export interface OrderFlags extends Closable {
  isShowConfirmBtn?: boolean;
  isShowOpposeBtn?: boolean;
  isShowDelBtn?: boolean;
  isShowOrderRollBack?: boolean;
  isShowCreateDeliveryBtn?: boolean;
  isShowPayBtn?: boolean;
  isShowSaleReturnBtn?: boolean;
  isShowAgentUserSubmitBtn?: boolean;
}

/** A sales order, from its draft to its end. The server prices it; a screen sends it whole and takes over the reply. */
export interface Order extends InvoiceProfile, OrderFlags {
  /** Names the draft: it becomes one order, however often it is sent. */
  cDraftNo?: string;
  /** These are absent until it has been saved. */
  id?: number;
  cOrderNo?: string;
  /** "SAVEORDER": saved, not submitted. */
  cStatusCode?: string;
  cNextStatus?: string;
  /** What the order waits for, in words. */
  cNextStatusName?: string;
  /** Who took it which step further, the latest first. */
  oStatusRecord?: StatusRecord[];
  /** All steps on its way, and the place of the last one it has reached, from 0. */
  oOrderStatuses?: { cName: string; dCreated?: string | null }[];
  iCurrentStatus?: number;
  /** Why it was rejected. */
  cOpposeMemo?: string;
  /** 1: taken by phone. */
  cSource?: number | string;
  /** Which of the supplier's own systems has taken it over, whether that went well, or why not. */
  cDownloadSource?: number | string;
  isDownSuccess?: boolean;
  cDownloadMsg?: string;
  /** The supplier's notice stands over it. */
  isShowOrderTips?: boolean;
  cPayStatusCode?: string;
  /** Its customer has sent it, not a manager for him. */
  isAgentSubmit?: boolean;
  iAgentId: number;
  /** The trade relation with the customer. */
  agentRelationId?: number;
  oAgent: OrderAgent;
  agentName?: string;
  /** Absent when the order goes to several businesses. */
  bizId?: number;
  bBizs?: boolean;
  oOrderBizGroups: OrderBizGroup[];
  salesOrgId?: number;
  salesOrgName?: string;
  stockOrgId?: number;
  stockOrgIdName?: string;
  settlementOrgId?: number;
  settlementOrgName?: string;
  presaleId?: number | null;
  presale?: PresaleTerms | null;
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
  cReceiveZipCode?: string;
  receiveCountryCode?: string;
  cReceiveContacter?: string;
  cReceiveContacterPhone?: string;
  cReceiveContacterCountryCode?: string;
  countryCode?: string | null;
  dOrderDate?: string;
  dOrderCreateDate?: string;
  dSendDate?: string | null;
  dDeliveryDate?: string | null;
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
  /** To pay before `fRebateCashMoney`, which counts as paid. */
  fPayMoney?: Numeric;
  /** The tax that the prices include. */
  fTaxMoney?: Numeric;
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
  /** What to empty when a line's quantity changes: "oOrderDefine.define4", "oOrderDetailDefine.define22". */
  __outFields?: { clear?: { header?: string[]; body?: string[] } } | null;
}

/** An order as lists have it. */
export interface OrderRow
  extends Pick<
    Order,
    | 'presaleId'
    | 'isAgentSubmit'
    | 'cSource'
    | 'cStatusCode'
    | 'cNextStatusName'
    | 'cDownloadSource'
    | 'isDownSuccess'
    | 'cDownloadMsg'
    | 'iAgentId'
    | 'bizId'
    | 'salesOrgId'
    | 'salesOrgName'
    | 'dOrderDate'
  > {
  id: number;
  cOrderNo: string;
  cOrderPaymentStatusName?: string;
  /** Absent when the customer has been deleted. */
  oAgent?: Pick<OrderAgent, 'cName' | 'isEnableAgent'> | null;
  bizName?: string;
  /** What is to be paid once the rebates are taken off, and the order's amount. */
  fRealMoney: Numeric;
  fPayMoney: Numeric;
  iDetailCount: number;
}

/** What a list needs to know of an order to offer what can be done with it. */
export interface OrderRowFlags extends Pick<OrderFlags, 'isShowPayBtn' | 'isShowSaleReturnBtn'> {
  cNextStatus: string;
  cPayStatusCode?: string;
  bizId?: number;
  /** A part of it has been sent. */
  isDeliverying?: boolean;
}
