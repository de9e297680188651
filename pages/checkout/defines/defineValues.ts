import { FloatCalc } from '../../../records/decimal';
import {
  type Field,
  type FieldDefinition,
  fieldsOfLine,
  fieldsOnForm,
  missingOnCheckout,
  type OrderDefinitions,
  valuesOfOrder,
} from '../../../records/defines';
import type { Order, OrderDetail } from '../../../records/order';
import type { DefineValues } from '../../../services/pickers/useDefines/fields';

/**
 * The fields that a tenant has defined. Their values stand in the order itself: the head's in `oOrderDefine`,
 * a line's in `oOrderDetailDefine`, where its send date, warehouse and transaction type are repeated.
 */

export interface DefineRules extends OrderDefinitions {
  /** The user is a manager and does not order for a customer. */
  forCompany: boolean;
  /** What stands beside the tenant's own fields. */
  sendDates: boolean;
  transactionTypes: boolean;
  organisations: boolean;
}

type Values = Record<string, unknown>;

const textOf = (value: unknown): string => String(value ?? '').trim();

const headerFields = ({ header, forCompany }: DefineRules) => fieldsOnForm(header, forCompany);

/** Those of all lines: `fieldsOfLine` tells which of them one has. */
const bodyFields = ({ body, forCompany }: DefineRules) => fieldsOnForm(body, forCompany);

/** What an order has, be it empty, then what stood there before, then the default. */
function valuesOf(fields: Field[], given: Values, before: Values): Values {
  const kept = fields.filter(({ name }) => name in before).map(({ name }) => [name, before[name]]);
  return valuesOfOrder(fields, { ...Object.fromEntries(kept), ...given });
}

/** What the list says of a line. */
function summary(line: OrderDetail, fields: Field[], values: Values, rules: DefineRules): string {
  const texts = [
    rules.sendDates && line.dSendDate,
    ...fields.map(({ name }) => values[name]),
    line.iStockId && line.oStock?.cName,
    rules.transactionTypes && line.oTransactionType?.cName,
    rules.organisations && line.cSaleOrgName,
  ];
  return texts
    .map((text) => (text ? textOf(text) : ''))
    .filter(Boolean)
    .join(';');
}

function filledLine(
  line: OrderDetail,
  fields: Field[],
  order: Order,
  rules: DefineRules,
  before?: OrderDetail,
): OrderDetail {
  const { iTransactionTypeId, oTransactionType } = line.iTransactionTypeId || !rules.transactionTypes ? line : order;
  const { idKey, iSKUId, dSendDate, iStockId, stockOrgId, oStock } = line;
  const values = {
    ...valuesOf(fields, line.oOrderDetailDefine ?? {}, before?.oOrderDetailDefine ?? {}),
    idKey,
    iSKUId,
    ...(rules.sendDates && dSendDate && { dSendDate }),
    ...(iStockId && { iStockId, stockOrgId, stock: { id: iStockId, name: oStock?.cName ?? '', stockOrgId } }),
    ...(iTransactionTypeId && {
      iTransactionTypeId,
      transaction: { id: iTransactionTypeId, name: oTransactionType?.cName ?? '' },
    }),
  };
  const filled = { ...line, iTransactionTypeId, oTransactionType, oOrderDetailDefine: values };
  return { ...filled, detailDefine: summary(filled, fields, values, rules) };
}

/** Completes an order: with the defaults, and with what the server has left out of its reply to `before`. */
export function fillDefines(order: Order, rules: DefineRules, before?: Order): void {
  const values = valuesOf(headerFields(rules), order.oOrderDefine ?? {}, before?.oOrderDefine ?? {});
  if (rules.sendDates) values.dSendDate = order.dSendDate ?? '';
  if (order.iTransactionTypeId) values.iTransactionTypeId = order.iTransactionTypeId;
  else delete values.iTransactionTypeId;
  order.oOrderDefine = values;
  const lines = new Map(before?.oOrderDetails.map((line) => [line.idKey, line]));
  const fields = bodyFields(rules);
  order.oOrderDetails = order.oOrderDetails.map((line) =>
    filledLine(line, fieldsOfLine(fields, line), order, rules, lines.get(line.idKey)),
  );
}

/** A reply with the values of the order that was sent, where it has none itself. What it has worked out may be empty. */
export function withDefinesOf(order: Order, reply: Order, worked?: OrderDefinitions): Order {
  const filled = (
    before: Values | null | undefined,
    values: Values | null | undefined,
    definitions: FieldDefinition[] = [],
  ): Values => {
    const formulas = definitions.filter(({ formulaFieldName }) => formulaFieldName).map(({ name }) => name);
    const counts = ([name, value]: [string, unknown]) => textOf(value) || formulas.includes(name);
    return { ...before, ...Object.fromEntries(Object.entries(values ?? {}).filter(counts)) };
  };
  const lines = new Map(order.oOrderDetails.map((line) => [line.idKey, line.oOrderDetailDefine]));
  return {
    ...reply,
    oOrderDefine: filled(order.oOrderDefine, reply.oOrderDefine, worked?.header),
    oOrderDetails: reply.oOrderDetails.map((line) => ({
      ...line,
      oOrderDetailDefine: filled(lines.get(line.idKey), line.oOrderDetailDefine, worked?.body),
    })),
  };
}

/** Empties what the server says no longer holds when the quantity of a line has changed. */
export function clearDefines(order: Order, idKey: string): void {
  const { header = [], body = [] } = order.__outFields?.clear ?? {};
  const emptied = (values: Values | null | undefined, place: string, names: string[]): Values =>
    Object.fromEntries(
      Object.entries(values ?? {}).map(([name, value]) => [name, names.includes(`${place}.${name}`) ? '' : value]),
    );
  order.oOrderDefine = emptied(order.oOrderDefine, 'oOrderDefine', header);
  order.oOrderDetails = order.oOrderDetails.map((line) =>
    line.idKey === idKey
      ? { ...line, oOrderDetailDefine: emptied(line.oOrderDetailDefine, 'oOrderDetailDefine', body) }
      : line,
  );
}

const typeOf = ({ transaction }: DefineValues) =>
  transaction && {
    iTransactionTypeId: Number(transaction.id),
    oTransactionType: { id: Number(transaction.id), cName: transaction.name },
  };

/**
 * Takes over what has been entered for the whole order. Another transaction type holds for all its lines, another day on
 * which it is sent for those that have none of their own.
 */
export function setHeaderDefines(order: Order, entered: DefineValues, rules: DefineRules): void {
  const names = headerFields(rules).map(({ name }) => name);
  order.oOrderDefine = {
    ...order.oOrderDefine,
    ...Object.fromEntries(names.filter((name) => name in entered).map((name) => [name, entered[name]])),
  };
  const chosen = typeOf(entered);
  const type = chosen?.iTransactionTypeId === order.iTransactionTypeId ? undefined : chosen;
  Object.assign(order, type);
  const { dSendDate: before } = order;
  const dSendDate = (rules.sendDates && entered.dSendDate) || undefined;
  if (dSendDate) order.dSendDate = dSendDate;
  const hasOwnDate = (line: OrderDetail) => line.dSendDate && line.dSendDate !== before;
  order.oOrderDetails = order.oOrderDetails.map((line) => ({
    ...line,
    ...type,
    dSendDate: dSendDate && !hasOwnDate(line) ? dSendDate : line.dSendDate,
  }));
  fillDefines(order, rules);
}

/** Takes over what has been entered for one line. The order is sent with its last line. */
export function setLineDefines(order: Order, entered: DefineValues, rules: DefineRules): void {
  const { idKey, stock, simpleOrg, dSendDate } = entered;
  const place = stock && {
    iStockId: Number(stock.id),
    stockOrgId: stock.stockOrgId,
    oStock: { cName: stock.name },
  };
  order.oOrderDetails = order.oOrderDetails.map((line) =>
    line.idKey === idKey
      ? {
          ...line,
          ...typeOf(entered),
          ...place,
          ...simpleOrg,
          dSendDate: dSendDate || line.dSendDate,
          oOrderDetailDefine: entered,
        }
      : line,
  );
  if (rules.sendDates && dSendDate) {
    order.dSendDate = order.dSendDate ? FloatCalc.compareDate(order.dSendDate, dSendDate) : dSendDate;
  }
  fillDefines(order, rules);
}

/** A field as it stands on the checkout. */
export interface ShownDefine {
  caption: string;
  value: string;
  type: number;
  isFoot?: boolean;
}

export const shownDefines = ({ oOrderDefine }: Order, rules: DefineRules): ShownDefine[] =>
  headerFields(rules).map(({ name, showCaption, fieldType: type, isFoot }) => ({
    caption: showCaption,
    value: textOf(oOrderDefine?.[name]),
    type,
    isFoot,
  }));

/** What is missing: of the order's own fields, and when there is nothing, of its lines'. */
export function missingDefines(order: Order, rules: DefineRules): { header: string[]; body: string[] } {
  const captions = (fields: FieldDefinition[]) => [...new Set(fields.map(({ showCaption }) => showCaption))];
  const header = captions(missingOnCheckout(headerFields(rules), order.oOrderDefine));
  const fields = bodyFields(rules);
  const ofLines = order.oOrderDetails.flatMap((line) =>
    missingOnCheckout(fieldsOfLine(fields, line), line.oOrderDetailDefine),
  );
  return { header, body: header.length > 0 ? [] : captions(ofLines) };
}
