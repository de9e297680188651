import type { Order, OrderDetail } from '../../../records/order';
import {
  fromMain,
  type QuantityPair,
  type QuantityRules,
  quantityItem,
  quantityRules,
  type UnitSettings,
} from '../../../records/quantityPair';
import { changeLine } from './lineChanges';

/** `forCorp`: a manager who does not order for a customer. He counts in main units. */
export function lineRules(
  { oSKU, iConversionRate, iMinOrderQuantity }: OrderDetail,
  settings: UnitSettings,
  forCorp: boolean,
): QuantityRules {
  const { oProduct, oProductAuxUnit } = oSKU;
  // What a line was ordered by holds, whatever the SKU is sold by now.
  const ownRate = { ...settings, skuRates: true };
  const rules = quantityRules(oProduct, { oProductAuxUnit, iConversionRate, iMinOrderQuantity }, ownRate);
  return { ...rules, entry: rules.entry === 'aux' && !forCorp ? 'aux' : 'main' };
}

export const pairOfLine = ({ iQuantity, iAuxUnitQuantity }: OrderDetail): QuantityPair => ({
  main: String(iQuantity),
  aux: String(iAuxUnitQuantity ?? ''),
});

/** Gives a line another quantity. Its shares in discounts no longer hold, and gifts are to be found anew. */
export function setQuantity(order: Order, idKey: string, quantity: QuantityPair): void {
  changeLine(order, idKey, (line) => {
    Object.assign(line, quantityItem(quantity));
    delete line.oOrderProductApportions;
  });
  order.bClearGiveaway = true;
}

/** Before they are sent, lines counted in main units get the auxiliary quantity that belongs to them. */
export const checkDetails = (lines: OrderDetail[], settings: UnitSettings): OrderDetail[] =>
  lines.map((line) => {
    const rules = lineRules(line, settings, false);
    if (!rules.auxUnit || rules.entry === 'aux') return line;
    const { aux } = fromMain(rules, line.iQuantity);
    return Number(aux) === Number(line.iAuxUnitQuantity ?? Number.NaN) ? line : { ...line, iAuxUnitQuantity: aux };
  });
