import type { Order } from '../../records/order';
import type { Address, BaseInfo, Invoice, PaymentTerms } from './subScreens';

/** The parts of an order's head as the screens that change them take them, and back into the order. */

export function pick<Field extends string>(record: { [name in Field]?: unknown }, fields: readonly Field[]) {
  return Object.fromEntries(fields.filter((field) => field in record).map((field) => [field, record[field]]));
}

const isFilled = (value: unknown): boolean => value !== undefined && value !== null && value !== '';

/** What is left empty stays as it was. */
function takeFilled<Field extends keyof Order>(
  order: Order,
  part: { [name in Field]?: unknown },
  fields: readonly Field[],
) {
  const filled = fields.filter((field) => isFilled(part[field]));
  Object.assign(order, pick(part, filled));
}

const ADDRESS = [
  ...(['iReceiveId', 'cReceiver', 'cReceiveMobile', 'cReceiveAddress'] as const),
  ...(['cReceiveZipCode', 'receiveCountryCode'] as const),
];

export const addressOf = (order: Order): Address => pick(order, ADDRESS);

/** An address replaces the whole of what the order had: what has been emptied in it is empty there, too. */
export function takeAddress(order: Order, address: Address): void {
  Object.assign(order, Object.fromEntries(ADDRESS.map((field) => [field, address[field]])));
}

const BASE_INFO = [
  ...(['cReceiveContacter', 'cReceiveContacterPhone', 'cReceiveContacterCountryCode', 'countryCode'] as const),
  ...(['dOrderDate', 'dSendDate', 'dHopeReceiveDate', 'iCorpContactId', 'cCorpContactUserName', 'fReight'] as const),
];

export const baseInfoOf = (order: Order): BaseInfo => ({
  ...pick(order, [...BASE_INFO, 'bizId', 'isShowHopeReceiveDate', 'isRequiredHopeReceiveDate']),
  agentName: order.oAgent.cName,
  dOrderCreateDate: order.dOrderCreateDate || '--',
});

/** Takes over what was changed: the freight may have been priced anew since it was `shown`. */
export function takeBaseInfo(order: Order, info: BaseInfo, shown: BaseInfo): void {
  const changed = BASE_INFO.filter((field) => info[field] !== shown[field]);
  takeFilled(order, info, changed);
  // Of all this, only the day can be emptied.
  if (info.dHopeReceiveDate === null) order.dHopeReceiveDate = null;
}

const INVOICE = [
  ...(['cInvoiceType', 'invoiceTitleType', 'cInvoiceTitle', 'cTaxNum', 'cBankName', 'cSubBankName'] as const),
  ...(['cBankAccount', 'cBankCode', 'cInvoiceContent', 'cInvoiceAddress', 'cInvoiceTelephone', 'invoiceId'] as const),
];

export const invoiceOf = (order: Order): Invoice => ({
  ...pick(order, INVOICE),
  iBankId: order.cBank?.id ?? null,
  cInvoiceName: order.oDefaultInvoiceType?.cName ?? '',
});

/** Another profile replaces the whole of the one before: what it lacks is empty from now on. */
export function takeInvoice(order: Order, invoice: Invoice): void {
  Object.assign(order, Object.fromEntries(INVOICE.map((field) => [field, invoice[field]])));
  order.cBank = invoice.iBankId ? { id: invoice.iBankId } : null;
  order.oDefaultInvoiceType = { cName: invoice.invoiceTypeName ?? invoice.cInvoiceName };
}

export const paymentTermsOf = (order: Order): PaymentTerms & { bizId?: number } => ({
  bizId: order.bizId,
  paywayCode: order.oPayWayCode?.cCode,
  paywayName: order.oPayWayCode?.cName,
  settlementuid: order.oSettlementWay?.id,
  settlementName: order.oSettlementWay?.cName,
  shippingCode: order.oShippingChoice?.cCode,
  shippingId: order.oShippingChoice?.id,
  shippingName: order.oShippingChoice?.cName,
});

export function takePaymentTerms(order: Order, terms: PaymentTerms): void {
  const { paywayCode, paywayName = '', settlementuid, settlementName = '' } = terms;
  const { shippingCode, shippingId, shippingName = '' } = terms;
  if (paywayCode) order.oPayWayCode = { cCode: paywayCode, cName: paywayName };
  if (settlementuid) order.oSettlementWay = { id: Number(settlementuid), cName: settlementName };
  if (shippingCode) order.oShippingChoice = { id: Number(shippingId), cCode: shippingCode, cName: shippingName };
}
