import type { Numeric } from '../../records/decimal';
import { roundMoney } from '../../records/money';
import { numberIn } from '../../records/quantityPair';

type Fields = Record<string, unknown>;

const REBATES = ['fRebateToOrderMoney', 'fRebateToCashMoney'];

/** What users change of a document: amounts, and how much of what stands in its lines. */
const KINDS = [
  { lines: 'oOrderDetails', quantity: 'iQuantity', amounts: ['fPayMoney', 'fRebateCashMoney'] },
  { lines: 'oDeliveryDetails', quantity: 'iSendQuantity', amounts: ['fReight', ...REBATES] },
  { lines: 'oSaleReturnDetails', quantity: 'fReturnQuantity', amounts: ['fTotalMoney', ...REBATES] },
  { lines: 'receivingNoteDetails', quantity: 'receiveQuantity', amounts: [] },
];

/** Money that is paid, granted or charged; only rebates in goods have lines. */
const VOUCHER = {
  lines: 'rebateReturnProducts',
  quantity: 'quantity',
  amounts: ['iAmount', 'rebateMoney', 'price'],
};

const nameOf = (line: Fields) => line.iSKUId ?? line.deliveryDetailId ?? line.id;

/** What a document says in numbers, however the server writes, rounds or sorts them. */
export function amountsText(document: object): string {
  const fields = document as Fields;
  const { lines, quantity, amounts } = KINDS.find((kind) => fields[kind.lines]) ?? VOUCHER;
  const quantityOf = (line: Fields) => numberIn(line[quantity] as Numeric);
  const goods = ((fields[lines] ?? []) as Fields[])
    .filter((line) => quantityOf(line) !== 0)
    .map((line) => `${nameOf(line)}:${quantityOf(line)}`);
  return [...amounts.map((name) => roundMoney(numberIn(fields[name] as Numeric))), ...goods.sort()].join();
}

/** Where goods and money go, and on which terms. People decide on these, never the server by itself. */
const TERMS = [
  ...['cReceiver', 'cReceiveMobile', 'cReceiveAddress', 'cReceiveZipCode', 'dHopeReceiveDate', 'oShippingChoice'],
  ...['cReceiveContacter', 'cInvoiceTitle', 'cTaxNum'],
  ...['iLogisticWayId', 'cLogisticsBillNo', 'cLogisticsUserName', 'cLogisticsUserPhone', 'cLogisticsCarNum'],
  ...['oPayWayCode', 'oSettlementWay', 'iSettlementId', 'iAgentFinanId', 'iCorpFinanId', 'cRefundPayDirection'],
  ...['useWayCode', 'validStartDate', 'validEndDate'],
];

/** Where users see organisations, they decide on these, too. Elsewhere the server fills them in. */
const ORGANISATIONS = ['salesOrgId', 'settlementOrgId'];

/** A way by its name, a date by its day. */
const textOf = (value: unknown): string =>
  String((value as Fields | undefined)?.cName ?? value ?? '').replace(/ \d\d:\d\d:\d\d$/, '');

/** What a document says of its terms, and into which warehouses its goods go. */
export function termsText(document: object, hasOrganisations = false): string {
  const fields = document as Fields;
  const names = hasOrganisations ? [...TERMS, ...ORGANISATIONS] : TERMS;
  const lines = (fields.oSaleReturnDetails ?? fields.receivingNoteDetails ?? []) as Fields[];
  const stocks = lines.map((line) => `${nameOf(line)}:${line.iStockId ?? line.stockId ?? ''}`);
  return [...names.map((name) => textOf(fields[name])), ...stocks.sort()].join();
}
