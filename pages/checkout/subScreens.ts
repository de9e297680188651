import { ask } from '../../app/views';
import type { Attachment } from '../../records/attachment';
import type { OrderCoupon, OrderCoupons, UsableCoupon } from '../../records/coupon';
import type { Numeric } from '../../records/decimal';
import type { Order } from '../../records/order';
import type { Product } from '../../records/product';
import type { OrderRebate } from '../../records/rebate';
import type { PickedSku } from '../../services/pickers/products/pickProducts';

/**
 * The screens on which a part of the order is chosen or written. Each takes what it shows at first and
 * hands back what the user has made of it: nothing when he leaves it without a choice.
 */

export type Address = Pick<
  Order,
  'iReceiveId' | 'cReceiver' | 'cReceiveMobile' | 'cReceiveAddress' | 'cReceiveZipCode' | 'receiveCountryCode'
>;

export const chooseAddress = async (address: Address): Promise<Address | undefined> =>
  (await ask<{ addressData?: Address }>('pages/addrList.html?source=order', address))?.addressData;

/** For whom, when and by whom the order is written. */
export interface BaseInfo
  extends Pick<
    Order,
    | 'bizId'
    | 'cReceiveContacter'
    | 'cReceiveContacterPhone'
    | 'cReceiveContacterCountryCode'
    | 'countryCode'
    | 'dOrderDate'
    | 'dSendDate'
    | 'dHopeReceiveDate'
    | 'isShowHopeReceiveDate'
    | 'isRequiredHopeReceiveDate'
    | 'iCorpContactId'
    | 'cCorpContactUserName'
    | 'fReight'
  > {
  /** The customer's name. */
  agentName: string;
  /** "--" when the order has none yet. */
  dOrderCreateDate: string;
  /** The order has freight. */
  showfReight?: boolean;
}

export const editBaseInfo = async (info: BaseInfo): Promise<BaseInfo | undefined> =>
  (await ask<{ baseInfoData?: BaseInfo }>('pages/baseInfo.html', info))?.baseInfoData;

export type Invoice = Pick<
  Order,
  | 'cInvoiceType'
  | 'cInvoiceTitle'
  | 'invoiceTitleType'
  | 'cTaxNum'
  | 'cBankName'
  | 'cSubBankName'
  | 'cBankAccount'
  | 'cBankCode'
  | 'cInvoiceContent'
  | 'cInvoiceAddress'
  | 'cInvoiceTelephone'
  | 'invoiceId'
> & {
  iBankId?: number | null;
  /** The name of its type. */
  cInvoiceName?: string;
  invoiceTypeName?: string;
};

export const chooseInvoice = async (agentId: number, invoice: Invoice): Promise<Invoice | undefined> =>
  (
    await ask<{ invoiceData?: Invoice }>(`pages/invoiceList.html?isSelectModel=true&agentId=${agentId}`, {
      ...invoice,
      agentId,
    })
  )?.invoiceData;

/** How the order is paid, settled and shipped. What was not chosen is an empty text. */
export interface PaymentTerms {
  paywayCode?: string;
  paywayName?: string;
  settlementuid?: Numeric;
  settlementName?: string;
  shippingCode?: string;
  shippingId?: Numeric;
  shippingName?: string;
  /** The pay way is chosen, too. */
  isShowPayway?: boolean;
}

export const choosePaymentTerms = async (terms: PaymentTerms & { bizId?: number }): Promise<PaymentTerms | undefined> =>
  (await ask<{ paymentData?: PaymentTerms }>('pages/payment.html', terms))?.paymentData;

/** The list itself is changed: the login may end while files are being added. */
export const editFiles = async (papers: Attachment[]): Promise<Attachment[] | undefined> =>
  (await ask<{ files?: Attachment[] }>('pages/enclosureListModify.html', { papers, orderType: 'order' }))?.files;

/** `isChecked`: the one in use. */
export type CouponChoices = { [List in keyof OrderCoupons]: (UsableCoupon & { isChecked?: boolean })[] };

/** Hands back `isSelect` with the coupon to use from now on, or with none. */
export const chooseCoupon = (
  order: Order,
  coupons: CouponChoices,
): Promise<{ isSelect?: boolean; coupon?: OrderCoupon } | undefined> => ask('pages/coupons.html', { order, coupons });

/** Takes the order and hands back a copy of it with other gifts. */
export const chooseGifts = async (orderInfo: Order): Promise<Order | undefined> =>
  (await ask<{ order?: Order }>(`pages/fareGift.html?cOrderNo=${orderInfo.cOrderNo ?? ''}`, { orderInfo }))?.order;

export interface RebateQuery {
  /** The rebates in use: money, and one entry for each line of rebate goods. */
  selectItems: { resultArray: OrderRebate[] };
  orderInfo: Order;
  /** How much may be used; the last is what there is to pay without the freight. */
  rebateControl: { orderMaxRebateMoney: Numeric; orderCashMaxRebateMoney: Numeric; fPayMoney: Numeric };
}

export interface RebateChoice {
  rebateAmount?: Numeric;
  resultArray: OrderRebate[];
}

export const chooseRebates = async (query: RebateQuery): Promise<RebateChoice | undefined> =>
  (await ask<{ rebateData?: RebateChoice }>('pages/rebateSelect.html', { type: 'select', ...query }))?.rebateData;

/** A line of a package, as the package editor takes it. */
export interface PackageLine {
  iSKUId: number;
  iQuantity: Numeric;
  iAuxUnitQuantity?: Numeric | null;
  /** The package, and how many sets of it. */
  iComPreGroupId?: number | null;
  iGroupQuantity?: Numeric;
  bizId?: number;
  saleOrgId?: number;
}

/** A package as it was put together: only the chosen SKUs are left in it. */
export interface EditedPackage {
  id: number;
  iGroupQuantity: Numeric;
  lsProes: {
    oProduct: Omit<Product, 'lsProductSkus'> & {
      cERPCode?: string;
      lsProductSkus: (PickedSku & { iComPreGroupId?: number; fSaleCost?: Numeric })[];
    };
  }[];
}

export const editPackage = async (details: PackageLine[]): Promise<EditedPackage | undefined> =>
  (await ask<{ combine?: EditedPackage }>('pages/combineEdit.html', { details }))?.combine;
