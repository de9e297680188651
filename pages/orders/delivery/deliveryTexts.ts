/*
 * Turns the tenant's own fields of a delivery into what the reader may see: captioned values for
 * the header, one joined text for a line. Both let fieldsOnDocument choose the fields, telling it
 * whether the reader is on the company's side. The header follows the order of the definitions, a
 * line that of its own values.
 */
import { fieldsOnDocument, type OrderDefinitions } from '../../../records/defines';
import type { Delivery, DeliveryDetail } from '../../../records/delivery';
import { withFileName } from '../../../services/pickers/useDefines/definedText';
import type { DefineConditions, DefinedValue } from '../detail/definedTexts';

type Conditions = Pick<DefineConditions, 'side' | 'hasStocks'>;

/** The tenant's own fields that a delivery carries. */
export const headerValues = (
  { oDeliveryDefine }: Pick<Delivery, 'oDeliveryDefine'>,
  { header }: OrderDefinitions,
  conditions: Conditions,
): DefinedValue[] =>
  fieldsOnDocument(header, conditions.side === 'company')
    .filter(({ name }) => oDeliveryDefine && name in oDeliveryDefine)
    .map(({ name, showCaption, fieldType }) => ({
      name: showCaption,
      value: String(oDeliveryDefine![name] ?? ''),
      type: fieldType,
    }));

/** What the tenant's own fields say of a line, and from which warehouse it comes. */
export function lineText(
  { oDeliveryDetailDefine, oStock }: Pick<DeliveryDetail, 'oDeliveryDetailDefine' | 'oStock'>,
  { body }: OrderDefinitions,
  conditions: Conditions,
): string {
  // Only names are kept, since a line shows values without captions. With the values c, b and a
  // empty a, a manager reads "C;B" although b is defined before c.
  const shown = fieldsOnDocument(body, conditions.side === 'company').map(({ name }) => name);
  const values = Object.entries(oDeliveryDetailDefine ?? {}).filter(([name]) => shown.includes(name));
  // Empty values and a warehouse that isn't to be shown are falsy and go before the join, so no
  // stray semicolons are left.
  return [...values.map(([, value]) => value && withFileName(String(value))), conditions.hasStocks && oStock?.cName]
    .filter(Boolean)
    .join(';');
}
