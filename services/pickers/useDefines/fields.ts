import type { Side } from '../../../app/session';
import { archive, type Field, type FieldDefinition, fieldType, textOnForm } from '../../../records/defines';
import type { TenantOptions } from '../../../records/options';

interface Named {
  id: string | number;
  name: string;
}

export interface Stock extends Named {
  stockOrgId?: number;
}

/** What the server tells of one warehouse and one SKU. */
export interface StockRow {
  iStockId: number;
  oStock?: { cName?: string };
  stockOrgId?: number;
  notusedInventoryDisplay?: string | number | null;
}

export interface Organisation {
  iSaleOrgId: number;
  cSaleOrgName: string;
}

/** The values of a document's own fields, or of one of its lines', with what else the screen sets. */
export interface DefineValues {
  /** The key of an order's or a delivery's line, and that of a return's. */
  idKey?: string;
  idkey?: string;
  iSKUId?: number;
  stock?: Stock;
  transaction?: Named;
  simpleOrg?: Organisation;
  dSendDate?: string;
  [field: string]: unknown;
}

export interface Sections {
  stock: boolean;
  organisation: boolean;
  transaction: boolean;
  sendDate: boolean;
  /** The send date can be changed. */
  sendDateOpen: boolean;
}

interface Circumstances {
  side: Side;
  archiveType: number;
  orderType: string | null;
  /** The tenant has several organisations. */
  isManyOrgan: boolean;
  option: (code: keyof TenantOptions) => unknown;
}

/** Whether the fields are those of an order or of its lines. */
export const isOfOrder = (archiveType: number): boolean =>
  archiveType === archive.orderHeader || archiveType === archive.orderLine;

/** What the screen offers besides the tenant's own fields. */
export function sectionsFor(circumstances: Circumstances): Sections {
  const { side, archiveType, orderType, isManyOrgan, option } = circumstances;
  const isLineWithStock = archiveType === archive.orderLine || archiveType === archive.deliveryLine;
  const sendDate = !!option('PRODUCTREADYDATE') && orderType === 'order';
  return {
    stock: isLineWithStock && !!option('OPENSTOCK') && (side !== 'customer' || !!option('USERSELECTSTOCK')),
    // Nothing else keeps one.
    organisation: archiveType === archive.orderLine && isManyOrgan && option('SHOWAGENTORG') !== 'NONE',
    transaction: isOfOrder(archiveType) && !!option('SETTINGTRANSACTIONTYPES') && side !== 'customer',
    sendDate,
    sendDateOpen: sendDate && side === 'company',
  };
}

export const isNumberField = (field: FieldDefinition): boolean =>
  field.fieldType === fieldType.integer || field.fieldType === fieldType.decimal;

const isChosen = (choice?: Named) => choice?.id !== undefined && choice.id !== null && choice.id !== '';

/** The values with another warehouse, whose organisation goes with it. */
export const withStock = (values: DefineValues, { iStockId, oStock, stockOrgId }: StockRow): DefineValues => ({
  ...values,
  stock: { id: iStockId, name: oStock?.cName ?? '', stockOrgId },
  stockOrgId,
});

/** The result record: the values as the opener gave them, overwritten by what stands in the form. */
export function resultOf(fields: Field[], values: DefineValues, sections: Sections): DefineValues {
  const result = structuredClone(values);
  for (const field of fields) if (field.isOperable) result[field.fieldName] = textOnForm(field, values);

  const { stock, transaction, simpleOrg } = result;
  // An empty choice would be taken over by every line of the document.
  if (!isChosen(stock)) delete result.stock;
  else if (sections.stock) result.iStockId = stock!.id = String(stock!.id);
  if (!isChosen(transaction)) delete result.transaction;
  else if (sections.transaction) result.iTransactionTypeId = transaction!.id;
  // Documents list the values in words: they expect the name under this key.
  if (sections.organisation && simpleOrg) result.iSaleOrgId = simpleOrg.cSaleOrgName;
  return result;
}

interface DocumentLine {
  idKey?: string;
  idkey?: string;
  salesOrgId?: number | null;
  iTransactionTypeId?: number | null;
  [field: string]: unknown;
}

/** The order, delivery or return that the fields belong to. */
export interface BusinessDocument {
  iAgentId?: number;
  bizId?: number;
  oOrderDetails?: DocumentLine[];
  oDeliveryDetails?: DocumentLine[];
  oSaleReturnDetails?: DocumentLine[];
  [field: string]: unknown;
}

const LINES = { order: 'oOrderDetails', delivery: 'oDeliveryDetails', saleReturn: 'oSaleReturnDetails' } as const;

export type DocumentType = keyof typeof LINES;

/** The line that the values belong to; none when they are the document's own. */
export function lineOf(
  document: BusinessDocument,
  type: DocumentType,
  { idKey, idkey }: DefineValues,
): DocumentLine | undefined {
  const key = type === 'saleReturn' ? idkey : idKey;
  return key ? document[LINES[type]]?.find((line) => (line.idKey ?? line.idkey) === key) : undefined;
}

/** What an outside page works on: the order with the result in its place, and the index of the line it belongs to. */
export function orderWith(
  document: BusinessDocument,
  result: DefineValues,
): { data: BusinessDocument; index?: number } {
  const data = structuredClone(document);
  const { idKey, stock, transaction, simpleOrg } = result;
  const lines = data.oOrderDetails ?? [];
  const type = transaction && {
    iTransactionTypeId: Number(transaction.id),
    oTransactionType: { id: transaction.id, cName: transaction.name },
  };
  if (!idKey) {
    Object.assign(data, { oOrderDefine: result }, type);
    for (const line of lines) if (!line.iTransactionTypeId) Object.assign(line, type);
    return { data };
  }
  const index = lines.findIndex((line) => line.idKey === idKey);
  if (index < 0) return { data };
  const place = stock && { iStockId: stock.id, stockOrgId: stock.stockOrgId };
  Object.assign(lines[index]!, { oOrderDetailDefine: result }, type, place, simpleOrg);
  return { data, index };
}
