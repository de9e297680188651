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

/** What a document says in numbers, however the server writes, rounds or sorts them. */
export function amountsText(document: object): string {
  const fields = document as Fields;
  const { lines, quantity, amounts } = KINDS.find((kind) => fields[kind.lines]) ?? VOUCHER;
  const quantityOf = (line: Fields) => numberIn(line[quantity] as Numeric);
  const goods = ((fields[lines] ?? []) as Fields[])
    .filter((line) => quantityOf(line) !== 0)
    .map((line) => `${line.iSKUId ?? line.deliveryDetailId ?? line.id}:${quantityOf(line)}`);
  return [...amounts.map((name) => roundMoney(numberIn(fields[name] as Numeric))), ...goods.sort()].join();
}
