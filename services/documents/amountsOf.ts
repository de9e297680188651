import { numberIn } from '../../records/quantityPair';

type Fields = Record<string, unknown>;

const REBATES = ['fRebateToOrderMoney', 'fRebateToCashMoney'];

/** What of a document counts: its amounts, and how much of what stands in its lines. */
const KINDS = [
  { lines: 'oOrderDetails', quantity: 'iQuantity', amounts: ['fPayMoney', 'fRebateCashMoney'] },
  { lines: 'oDeliveryDetails', quantity: 'iSendQuantity', amounts: ['fTotalMoney', 'fReight', ...REBATES] },
  { lines: 'oSaleReturnDetails', quantity: 'fReturnQuantity', amounts: ['fTotalMoney', ...REBATES] },
  { lines: 'receivingNoteDetails', quantity: 'receiveQuantity', amounts: [] },
  { lines: 'rebateReturnProducts', quantity: 'quantity', amounts: ['rebateMoney'] },
];

/** Vouchers, rebates in money and expense orders have no lines. */
const WITHOUT_LINES = { lines: '', quantity: '', amounts: ['iAmount', 'rebateMoney', 'price'] };

/**
 * The amounts and quantities of a document, however the server writes or sorts them: two with the same say the same in
 * numbers. It may be the only entry of a request's params.
 */
export function amountsOf(document: object): string {
  const [only, ...others] = Object.values(document);
  const fields: Fields = others.length > 0 ? document : { ...only };
  const { lines, quantity, amounts } = KINDS.find((kind) => fields[kind.lines]) ?? WITHOUT_LINES;
  const number = (record: Fields, name: string) => numberIn(record[name] as string | undefined);
  const goods = ((fields[lines] ?? []) as Fields[])
    .filter((line) => number(line, quantity) !== 0)
    .map((line) => `${line.iSKUId ?? line.deliveryDetailId ?? line.id}:${number(line, quantity)}`);
  return [...amounts.map((name) => number(fields, name)), ...goods.sort()].join();
}
