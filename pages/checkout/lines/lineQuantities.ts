import type { Order, OrderDetail } from '../../../records/order';
import {
  fittingAux,
  fromMain,
  openedPair,
  type QuantityPair,
  type QuantityRules,
  quantityItem,
  quantityRules,
  type UnitSettings,
} from '../../../records/quantityPair';
import { changeLine } from './lineChanges';

/** `forCompany`: a manager who does not order for a customer. He counts in main units. */
export function lineRules(
  { oSKU, iConversionRate, iMinOrderQuantity }: OrderDetail,
  settings: UnitSettings,
  forCompany: boolean,
): QuantityRules {
  const { oProduct, oProductAuxUnit } = oSKU;
  // What a line was ordered by holds, whatever the SKU is sold by now.
  const ownRate = iConversionRate || (settings.skuRates ? oSKU.iConversionRate : undefined);
  const rules = quantityRules(
    oProduct,
    { oProductAuxUnit, iConversionRate: ownRate, iMinOrderQuantity },
    { ...settings, skuRates: true },
  );
  return { ...rules, entry: rules.entry === 'aux' && !forCompany ? 'aux' : 'main' };
}

/** The line with both of its quantities, where the server has named only one, or goes by another rate. */
export function withBothQuantities(line: OrderDetail, settings: UnitSettings): OrderDetail {
  const { iQuantity, iAuxUnitQuantity } = line;
  const rules = lineRules(line, settings, false);
  const { aux } = openedPair(rules, iQuantity, fittingAux(rules, iQuantity, iAuxUnitQuantity));
  return aux ? { ...line, iAuxUnitQuantity: Number(aux) } : line;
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
