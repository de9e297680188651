import { FloatCalc } from '../../records/decimal';
import { fromAux, fromMain, type QuantityPair, type QuantityRules, quantityRules } from '../../records/quantityPair';
import { type GrantedGoods, type GrantedUnit, usedOf } from '../../records/rebate';
import type { Unit } from '../../records/unit';
import { unitSettings } from '../../services/goods/unitSettings';

const toUnit = ({ name, unitPrecision = 2, unitRoundType = 0 }: GrantedUnit): Unit => ({
  cName: name,
  unitPrecision,
  unitRoundType,
});

/** How a granted product is counted: in the unit in which it was granted, and not below what has been taken of it. */
export function grantedRules(line: GrantedGoods): QuantityRules {
  const { unit, productAuxUnit } = line.product ?? {};
  const isInAux = line.unitType === 'AUXUNIT';
  const settings = unitSettings();
  const rate = productAuxUnit?.conversionRate;
  return quantityRules(
    { oUnit: unit && toUnit(unit), isAuxUnitOrder: isInAux ? 'AUXUNIT' : 'ONLYUNIT' },
    {
      oProductAuxUnit:
        productAuxUnit?.unit && rate ? { iConversionRate: rate, oUnit: toUnit(productAuxUnit.unit) } : undefined,
      iMinOrderQuantity: Number(FloatCalc.mult(usedOf(line), isInAux && rate ? rate : 1)),
    },
    // It may have been granted before the tenant stopped selling in auxiliary units.
    { ...settings, openAuxUnit: isInAux || settings.openAuxUnit },
  );
}

/** How much of it is granted now. */
export const grantedQuantity = (rules: QuantityRules, { quantity, auxQuantity }: GrantedGoods): QuantityPair =>
  rules.entry === 'aux' && auxQuantity ? fromAux(rules, auxQuantity) : fromMain(rules, quantity ?? '');
