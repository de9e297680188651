import type { Attachment } from './attachment';
import type { CustomerInList } from './customerInList';
import type { Numeric } from './decimal';

/** How a document is paid on the pay screen. The first two make a voucher, the others use money that is there. */
export const payType = { online: 1, offline: 2, balance: 3, transfer: 4 } as const;
export type PayType = (typeof payType)[keyof typeof payType];

/** Of payment and refund vouchers. An online payment waits for the provider, all others for the supplier. */
export const paymentStatus = { confirmed: 2, waiting: 4, closed: 5 } as const;
export type PaymentStatus = (typeof paymentStatus)[keyof typeof paymentStatus];

/** How far an order, a delivery or an expense order is paid. */
export type PayStatus = 'NOTPAYMENT' | 'PARTPAYMENT' | 'CONFIRMPAYMENT' | 'CONFIRMPAYMENT_ALL' | 'FINISHPAYMENT';

/** As long as something is left to pay. */
export const unpaid: string[] = ['NOTPAYMENT', 'PARTPAYMENT', 'CONFIRMPAYMENT'];

/** What money can be used for. */
export type PaidDocument = 'ORDER' | 'EXPENSEORDER' | 'SHIPPING';

/** How much of a voucher went into a document. */
export interface PaymentVerification {
  id: number;
  cVoucherType: PaidDocument | (string & {});
  cVoucherNo: string;
  /** "CANCEL": the document or the voucher has been closed since. */
  cStatus: 'CANCEL' | 'CONFIRM' | 'UNCONFIRM';
  cStatusName?: string;
  iAmount: Numeric;
  dPayDate: string;
}

/** A picture that proves a payment. */
export interface PaymentAttachment extends Attachment {
  cFullUrl?: string;
  /** "C" added on this screen, "U" stored before, "D" marked as removed. */
  actionStatus?: 'C' | 'U' | 'D';
}

/** A bank account as a stored voucher shows it. */
export interface VoucherCard {
  oBank?: { name?: string; phoneImage?: string } | null;
  cBankName?: string;
  cBankAccount?: string;
}

/** What the pay screen records: money that a customer pays to the supplier. */
export interface PaymentVoucher {
  id: number;
  cPayNo: string;
  iAmount: Numeric;
  iPayType: 1 | 2;
  /** The customer's id. */
  agent: number;
  iAgentId?: number;
  bizId?: number;
  salesOrgId?: number;
  settlementOrgId?: number;
  /** The document that it is meant for. */
  cOrderNo?: string;
  /** "QICHU": an opening balance. */
  cVoucherType?: 'NORMAL' | 'QICHU';
  dPayFinishDate?: string;
  dReceiptDate?: string;
  remark?: string;
  iSettlementId?: number | null;
  iAgentFinanId?: Numeric | null;
  iCorpFinanId?: Numeric | null;
  /** The supplier's account at the provider, and the kind of the channel. */
  corpCyberBankId?: number;
  iCyberbankId?: number;
  oPaymentDefine?: Record<string, unknown> | null;
  lsPaymentAttachments?: PaymentAttachment[];
}

/** The same as the server gives it: with what follows from it. */
export interface PaymentDetail extends PaymentVoucher {
  /** A refund is money that the supplier gives back. */
  cPayType: 'PAYMENT' | 'REFUND';
  /** What it was paid for; "RECHARGE": nothing yet. */
  cPayBusinessCode: PaidDocument | 'RECHARGE' | 'REFUND';
  iPayMentStatusCode: PaymentStatus;
  oPaymentStatus?: { value: PaymentStatus; statusName: string; refundStatusName: string };
  oPayType?: { value: number; cName: string };
  /** What has gone into documents, and what is left. */
  iUsedMoney: Numeric;
  iNotUsedMoney: Numeric;
  factorageMoney?: Numeric;
  oAgent?: { id: number; cName: string; cCode?: string; bizId?: number };
  bizName?: string;
  salesOrgName?: string;
  settlementOrgName?: string;
  dPayCreateDate: string;
  dPayCompleteDate?: string;
  cBuyerAccount?: string;
  cCyberbankName?: string;
  cSettlementWay?: string;
  /** Where the money of a refund goes. */
  cRefundPayDirection?: string;
  cRefundPayDirectionName?: string;
  oAgentFinancial?: VoucherCard | null;
  oCorpFinancial?: VoucherCard | null;
  cAgentBank?: string;
  cAgentBankBranch?: string;
  cAgentBankCartNo?: string;
  cCorpBank?: string;
  cCorpBankBranch?: string;
  cCorpBankCartNo?: string;
  cRejectMemo?: string;
  lsPaymentVerifications: PaymentVerification[];
  isShowDeletedBtn?: boolean;
  isShowModifyBtn?: boolean;
  isShowOpposeBtn?: boolean;
  isShowConfirmBtn?: boolean;
  isShowUnConfirmBtn?: boolean;
}

/** A document as the pay screen sees it. */
export interface PayableDocument {
  fPayMoney: Numeric;
  paidMoney: Numeric;
  unConfirmMoney: Numeric;
  unPaidMoney: Numeric;
  /** Only of presale orders: which of the two parts is due. */
  isPresale?: boolean;
  isDepositPeriod?: boolean;
  depositPayment?: Numeric;
  balancePayment?: Numeric;
  bizId?: number;
  bizName?: string;
  salesOrgId?: number;
  salesOrgName?: string;
  settlementOrgId?: number;
  settlementOrgName?: string;
  /** How it was agreed to be paid. */
  iSettlementId?: number | null;
  oAgent?: { id: number; cName: string; bizId?: number };
}

/** A refund as lists have it. */
export type RefundRow = Pick<
  PaymentDetail,
  'id' | 'cPayNo' | 'iPayMentStatusCode' | 'iAmount' | 'dPayCreateDate' | 'salesOrgName' | 'settlementOrgName'
> &
  CustomerInList;

/** How the statuses of refunds are called. */
export interface RefundStatus {
  value: PaymentStatus;
  refundStatusName: string;
  statusName: string;
}
