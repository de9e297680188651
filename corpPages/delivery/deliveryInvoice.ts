import type { Delivery } from '../../records/delivery';
import type { Order } from '../../records/order';
import { regs } from '../../records/patterns';
import { texts } from '../../services/ui/texts';

const t = texts('corpPages', 'deliveryInvoice');

/** The only type that is issued electronically. */
export const TYPE = 'ECPLAIN';

/** An invoice for what one delivery comes to, as the server takes it. */
export interface DeliveryInvoice {
  deliveryNo: string;
  /** For a company or for a person. The server knows the second by this spelling. */
  type: 'business' | 'perosn';
  buyerTaxNo: string;
  invoiceTitle: string;
  invoiceType: typeof TYPE;
  invoiceTypeName: string;
  invoiceContent: string;
  email: string;
  /** A text while it is typed. */
  mobile: string | number;
  invoiceMoney: number;
  invoiceTelephone: string;
  bankName: string;
  subBankName: string;
  bankAccount: string;
}

export type InvoicedDelivery = Partial<Pick<Delivery, 'cDeliveryNo' | 'agentEmail' | 'fPayMoney' | 'invoiceSerialNo'>>;

/** Begins with what the order says of its buyer's invoices. */
export const newInvoice = (order: Order, delivery: InvoicedDelivery, invoiceTypeName = ''): DeliveryInvoice => ({
  deliveryNo: delivery.cDeliveryNo ?? '',
  type: 'business',
  buyerTaxNo: order.cTaxNum ?? '',
  invoiceTitle: order.cInvoiceTitle ?? '',
  invoiceType: TYPE,
  invoiceTypeName,
  invoiceContent: order.cInvoiceContent ?? '',
  email: delivery.agentEmail ?? '',
  mobile: order.cInvoiceTelephone ?? '',
  invoiceMoney: Number(delivery.fPayMoney ?? 0),
  invoiceTelephone: '',
  bankName: order.cBankName ?? '',
  subBankName: order.cSubBankName ?? '',
  bankAccount: order.cBankAccount ?? '',
});

/** Which field can't stay as it is, and why. */
export function problemOf(invoice: DeliveryInvoice): { field: keyof DeliveryInvoice; text: string } | undefined {
  const { type, buyerTaxNo, invoiceTitle, email } = invoice;
  const mobile = String(invoice.mobile);
  const checks: [field: keyof DeliveryInvoice, fails: boolean, text: string][] = [
    ['buyerTaxNo', type === 'business' && !buyerTaxNo, t('请输入纳税人识别码')],
    ['buyerTaxNo', type === 'business' && buyerTaxNo.length < 9, t('请输入正确的纳税人识别码')],
    ['invoiceTitle', !invoiceTitle.trim(), t('请输入发票抬头')],
    ['email', !email, t('请输入电子邮箱')],
    ['email', !regs.email.test(email), t('请输入正确格式的邮箱')],
    ['mobile', !mobile, t('请输入手机号码')],
    ['mobile', !regs.phone.test(mobile), t('请输入正确的手机号码')],
  ];
  const failed = checks.find(([, fails]) => fails);
  return failed && { field: failed[0], text: failed[2] };
}
