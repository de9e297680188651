import { FloatCalc, type Numeric, toDecimal } from './decimal';
import type { Product, ProductSku } from './product';
import { decimalsOf, type ProductAuxUnit, type Unit, unitConvert, unitPreciseCalc, unknownUnit } from './unit';

/** A quantity in the main unit and, where a SKU has one, in the auxiliary unit: texts, as typed and as sent. */
export interface QuantityPair {
  main: string;
  aux?: string;
}

/** Which of the two quantities are typed; the other one follows. */
export type Entry = 'main' | 'aux' | 'both';

/** In which units a SKU is ordered, and how much of it. */
export interface QuantityRules {
  unit: Unit;
  auxUnit?: ProductAuxUnit;
  entry: Entry;
  /** In the main unit; 0: none. */
  minimum: number;
  /** In the main unit; absent: none. */
  limit?: number;
}

/** How the tenant sells in auxiliary units. */
export interface UnitSettings {
  /** The option `OPENAUXUNIT`. */
  openAuxUnit: boolean;
  /** The option `AUXUNITCONVERSIONRATE` says that each SKU may have a conversion rate of its own. */
  skuRates?: boolean;
}

export function quantityRules(
  { oUnit, isAuxUnitOrder }: Pick<Product, 'oUnit' | 'isAuxUnitOrder'>,
  sku: Pick<ProductSku, 'oProductAuxUnit' | 'iConversionRate' | 'iMinOrderQuantity' | 'iSkuLimitQuantity'>,
  { openAuxUnit, skuRates }: UnitSettings,
): QuantityRules {
  const { oProductAuxUnit } = sku;
  const iConversionRate = (skuRates && sku.iConversionRate) || oProductAuxUnit?.iConversionRate;
  const auxUnit =
    openAuxUnit && oProductAuxUnit?.oUnit && iConversionRate ? { ...oProductAuxUnit, iConversionRate } : undefined;
  const entries: Record<string, Entry> = { AUXUNIT: 'aux', ONLYUNIT: 'main' };
  return {
    unit: oUnit ?? unknownUnit,
    auxUnit,
    entry: auxUnit ? (entries[isAuxUnitOrder ?? ''] ?? 'both') : 'main',
    minimum: Number(sku.iMinOrderQuantity) || 0,
    limit: Number(sku.iSkuLimitQuantity) || undefined,
  };
}

/** What is still being typed may be no number yet. */
export function numberIn(typed: Numeric | null | undefined): number {
  const number = Number(typed ?? 0);
  return Number.isFinite(number) ? number : 0;
}

const toMain = ({ unit, auxUnit }: QuantityRules, aux: Numeric): number =>
  Number(unitConvert(2, numberIn(aux), unit, auxUnit));

/** The pair when the main quantity is typed. */
export function fromMain({ unit, auxUnit }: QuantityRules, quantity?: Numeric | null): QuantityPair {
  const main = String(quantity ?? '');
  const aux = auxUnit && String(unitConvert(1, numberIn(main), unit, auxUnit));
  return { main, aux: main === '' && aux ? '' : aux };
}

/** The pair when the auxiliary quantity is typed. */
export const fromAux = (rules: QuantityRules, aux: Numeric): QuantityPair => ({
  main: aux === '' ? '' : String(toMain(rules, aux)),
  aux: String(aux),
});

/** How many whole auxiliary units come to a main quantity, if any do: one roll of 33.3 m also to 33 m, without decimals. */
export function wholeUnitsIn(rules: QuantityRules, main: Numeric): number | undefined {
  const whole = Math.round(FloatCalc.divide(numberIn(main), rules.auxUnit!.iConversionRate));
  return whole > 0 && toMain(rules, whole) === numberIn(main) ? whole : undefined;
}

/** The quantity with which a line opens. The server may name the main one only. */
export function openedPair(rules: QuantityRules, main: Numeric, aux?: Numeric | null): QuantityPair {
  const pair = fromMain(rules, main);
  if (!rules.auxUnit || !(aux || rules.entry === 'aux')) return pair;
  return { ...pair, aux: String(aux || wholeUnitsIn(rules, main) || pair.aux) };
}

/** What is said in the auxiliary unit, unless it is older than the main quantity or goes by another rate. */
export const fittingAux = (rules: QuantityRules, main: Numeric, aux?: Numeric | null): Numeric | undefined =>
  aux && rules.auxUnit && Number(fromAux(rules, aux).main) === Number(main) ? aux : undefined;

/** The auxiliary quantity next to a main one that is still enough (`up`) or not too much. */
function auxNear(rules: QuantityRules, main: number, up: boolean): number {
  const rounded = Number(fromMain(rules, main).aux);
  if (up ? toMain(rules, rounded) >= main : toMain(rules, rounded) <= main) return rounded;
  const { iConversionRate, oUnit } = rules.auxUnit!;
  return Number(unitPreciseCalc(FloatCalc.divide(main, iConversionRate), decimalsOf(oUnit), up ? 2 : 1));
}

interface Range {
  /** Absent: any quantity above nothing. */
  min?: number;
  max?: number;
}

/** Between which quantities the minus and the plus of a field lead. */
export function rangeOf(rules: QuantityRules, field: 'main' | 'aux'): Range {
  const { minimum, limit } = rules;
  if (field === 'main') return { min: minimum || undefined, max: limit };
  return {
    min: auxNear(rules, minimum, true) || undefined,
    max: limit === undefined ? undefined : auxNear(rules, limit, false),
  };
}

/** The least that can be ordered, in the unit that is typed; 0: any quantity above nothing. */
export const leastOf = (rules: QuantityRules): number =>
  rangeOf(rules, rules.entry === 'aux' ? 'aux' : 'main').min ?? 0;

/** With which quantity a SKU begins: its minimum, or 1. */
export const startPair = (rules: QuantityRules): QuantityPair =>
  (rules.entry === 'aux' ? fromAux : fromMain)(rules, leastOf(rules) || 1);

/** A quantity that is known already, as this SKU counts it: by the unit that is typed. */
export function pairOf(rules: QuantityRules, main: Numeric, aux?: Numeric | null): QuantityPair {
  if (rules.entry !== 'aux') return fromMain(rules, main);
  return fromAux(rules, aux || auxNear(rules, numberIn(main), true));
}

export type QuantityProblem = 'missing' | 'belowMinimum' | 'aboveLimit';

/** Why a quantity can't be ordered, if so. */
export function quantityProblem(
  { minimum, limit }: QuantityRules,
  { main }: QuantityPair,
): QuantityProblem | undefined {
  const quantity = numberIn(main);
  if (!(quantity > 0)) return 'missing';
  if (quantity < minimum) return 'belowMinimum';
  return limit !== undefined && quantity > limit ? 'aboveLimit' : undefined;
}

/**
 * What becomes of a quantity whose field is left, and what was wrong with it. Too little becomes the minimum, too much
 * the limit. What no quantity at all means is for the screen to say: it stays, unless a tap has led below the minimum.
 */
export function corrected(
  rules: QuantityRules,
  typed: QuantityPair,
  isTapped = false,
): { quantity: QuantityPair; problem?: QuantityProblem } {
  const isBelow = isTapped && numberIn(typed.main) < rules.minimum;
  const problem = isBelow ? 'belowMinimum' : quantityProblem(rules, typed);
  if (problem === 'belowMinimum') return { quantity: startPair(rules), problem };
  if (problem !== 'aboveLimit') return { quantity: typed, problem };
  const highest = rules.entry === 'aux' ? fromAux(rules, rangeOf(rules, 'aux').max!) : fromMain(rules, rules.limit!);
  return { quantity: highest, problem };
}

/** The quantities as a request sends them. */
export function quantityItem({ main, aux }: QuantityPair): { iQuantity: string; iAuxUnitQuantity?: string } {
  const plain = (text: string) => toDecimal(text)?.toFixed() ?? text;
  return { iQuantity: plain(main), ...(aux && { iAuxUnitQuantity: plain(aux) }) };
}
