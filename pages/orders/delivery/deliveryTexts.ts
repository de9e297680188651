import type { OrderDefinitions } from '../../../records/defines';
import type { Delivery, DeliveryDetail } from '../../../records/delivery';
import { type DefineConditions, type DefinedValue, shownFields } from '../detail/definedTexts';

type Conditions = Pick<DefineConditions, 'side' | 'hasStocks'>;

/** The tenant's own fields that a delivery carries. */
export const headerValues = (
  { oDeliveryDefine }: Pick<Delivery, 'oDeliveryDefine'>,
  { header }: OrderDefinitions,
  conditions: Conditions,
): DefinedValue[] =>
  shownFields(header, conditions)
    .filter(({ name }) => oDeliveryDefine && name in oDeliveryDefine)
    .map(({ name, showCaption }) => ({ name: showCaption, value: String(oDeliveryDefine![name] ?? '') }));

/** What the tenant's own fields say of a line, and from which warehouse it comes. */
export function lineText(
  { oDeliveryDetailDefine, oStock }: Pick<DeliveryDetail, 'oDeliveryDetailDefine' | 'oStock'>,
  { body }: OrderDefinitions,
  conditions: Conditions,
): string {
  const shown = shownFields(body, conditions).map(({ name }) => name);
  const values = Object.entries(oDeliveryDetailDefine ?? {}).filter(([name]) => shown.includes(name));
  return [...values.map(([, value]) => value), conditions.hasStocks && oStock?.cName].filter(Boolean).join(';');
}
