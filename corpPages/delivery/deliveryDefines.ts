import {
  type FieldDefinition,
  fieldsOnDocument,
  fieldsOnForm,
  missingOnForm,
  type OrderDefinitions,
  valuesOfDelivery,
} from '../../records/defines';
import type { Delivery, DeliveryDetail } from '../../records/delivery';
import { numberIn } from '../../records/quantityPair';
import type { DefineValues } from '../../services/pickers/useDefines/fields';
import { texts } from '../../services/ui/texts';

const t = texts('corpPages', 'deliveryDefines');

/** Only managers write deliveries, and never on behalf of a customer. */
export const READER = { side: 'company', hasStocks: false } as const;

/** The fields that are shown. The server names them only once. */
const fieldsOf = (definitions: FieldDefinition[]) =>
  fieldsOnForm(fieldsOnDocument(definitions, true), true).map((field) => ({ ...field, fieldName: field.name }));

type Values = Record<string, unknown>;

/** A line's own values, with its warehouse. */
function lineValues(line: DeliveryDetail, definitions: FieldDefinition[]): DefineValues {
  const { idKey, iSKUId, iStockId, oStock, oDeliveryDetailDefine } = line;
  return {
    ...valuesOfDelivery(fieldsOf(definitions), oDeliveryDetailDefine),
    ...(iStockId && oStock && { iStockId, stock: { id: iStockId, name: oStock.cName ?? '' } }),
    idKey,
    iSKUId,
  };
}

/** Gives a delivery and its lines a value for each of the tenant's own fields. */
export const fillDefines = (delivery: Delivery, { header, body }: OrderDefinitions): Delivery => ({
  ...delivery,
  oDeliveryDefine: valuesOfDelivery(fieldsOf(header), delivery.oDeliveryDefine),
  oDeliveryDetails: delivery.oDeliveryDetails.map((line) => ({
    ...line,
    oDeliveryDetailDefine: lineValues(line, body),
  })),
});

/** Takes over what has been entered for the whole delivery. */
export function takeHeaderValues(delivery: Delivery, entered: DefineValues): void {
  const values = delivery.oDeliveryDefine ?? {};
  for (const name of Object.keys(values)) if (name in entered) values[name] = entered[name];
  delivery.oDeliveryDefine = values;
}

/** The same of one line, whose warehouse may be another one now. */
export function takeLineValues(line: DeliveryDetail, entered: DefineValues): DeliveryDetail {
  const { stock } = entered;
  return {
    ...line,
    oDeliveryDetailDefine: entered,
    ...(stock && { iStockId: Number(stock.id), oStock: { id: Number(stock.id), cName: stock.name } }),
  };
}

const missingIn = (definitions: FieldDefinition[], values?: Values | null): string[] =>
  missingOnForm(fieldsOf(definitions), values ?? {}).map(({ showCaption }) => showCaption);

/** What a line requires and doesn't have. Nobody is asked about one of which nothing is sent. */
export const missingOfLine = (
  { iSendQuantity, oDeliveryDetailDefine }: DeliveryDetail,
  { body }: OrderDefinitions,
): string[] => (numberIn(iSendQuantity) === 0 ? [] : missingIn(body, oDeliveryDetailDefine));

export function defineProblems(delivery: Delivery, definitions: OrderDefinitions): string[] {
  const ofLines = delivery.oDeliveryDetails.flatMap((line) => missingOfLine(line, definitions));
  return [
    ...missingIn(definitions.header, delivery.oDeliveryDefine).map((caption) =>
      t('表头自定义项【{0}】不能为空！', caption),
    ),
    ...[...new Set(ofLines)].map((caption) => t('表体自定义项【{0}】不能为空！', caption)),
  ];
}
