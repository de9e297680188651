/*
 * Pins down how a quantity in bottles and its counterpart in boxes are derived from each other,
 * limited and corrected. A short case passes through `rulesOf` into `quantityRules`, and the
 * resulting rules go to the function under test, so a change in how rules are built shows up in
 * many tests at once. Quantities are compared as texts, because a half-typed value has to survive.
 * The tests share no state and need no order.
 */
import { expect, test } from 'vitest';
import type { ProductSku } from './product';
import {
  corrected,
  fromAux,
  fromMain,
  openedPair,
  pairOf,
  quantityItem,
  quantityProblem,
  quantityRules,
  rangeOf,
  startPair,
  type UnitSettings,
} from './quantityPair';

const unit = (cName: string, unitPrecision: number) => ({ cName, unitPrecision, unitRoundType: 0 });

interface Case extends Partial<ProductSku> {
  order?: string;
  /** Bottles in a box. */
  rate?: number;
  /** Decimals of a box. */
  decimals?: number;
}

/**
 * The default of 12 replaces only an absent rate, so `rate: 0` stays 0 and yields a SKU without an
 * auxiliary unit. `sku` is spread last, which lets a case put in its own `oProductAuxUnit`.
 */
const rulesOf = ({ order, rate = 12, decimals = 0, ...sku }: Case, settings: UnitSettings = { openAuxUnit: true }) =>
  quantityRules(
    { oUnit: unit('瓶', 0), isAuxUnitOrder: order },
    { oProductAuxUnit: rate ? { iConversionRate: rate, oUnit: unit('箱', decimals) } : null, ...sku },
    settings,
  );

// With a minimum of 15, 15 / 12 = 1.25 rounds to 1 box, which holds only 12 bottles, so `auxNear`
// rounds up to 2 boxes and 24 bottles.
test.each<[string, Case, { main: string; aux?: string }]>([
  ['one piece', { rate: 0 }, { main: '1' }],
  ['the minimum', { rate: 0, iMinOrderQuantity: 6 }, { main: '6' }],
  ['one piece, and its part of a box', { decimals: 2 }, { main: '1', aux: '0.08' }],
  ['one whole box', { order: 'AUXUNIT' }, { main: '12', aux: '1' }],
  ['the boxes that hold the minimum', { order: 'AUXUNIT', iMinOrderQuantity: 10 }, { main: '12', aux: '1' }],
  [
    'a box more when the minimum is rounded down',
    { order: 'AUXUNIT', iMinOrderQuantity: 15 },
    { main: '24', aux: '2' },
  ],
])('a SKU begins with %s', (_, sku, pair) => {
  // `toEqual` ignores keys that are undefined, so `{ main: '1' }` also matches a pair whose `aux`
  // is undefined.
  expect(startPair(rulesOf(sku))).toEqual(pair);
});

test('an auxiliary unit of which nothing is known is none', () => {
  const oProductAuxUnit = { iConversionRate: 12, oUnit: null } as unknown as ProductSku['oProductAuxUnit'];
  expect(fromMain(rulesOf({ oProductAuxUnit }), null)).toEqual({ main: '' });
});

test("a product is sold also where its main unit, or a unit's precision, is missing", () => {
  const oProductAuxUnit = { iConversionRate: 12, oUnit: { cName: '箱' } };
  const rules = quantityRules({ isAuxUnitOrder: 'AUXUNIT' }, { oProductAuxUnit }, { openAuxUnit: true });
  expect(startPair(rules)).toEqual({ main: '12', aux: '1' });
  expect(fromMain(rules, 7)).toEqual({ main: '7', aux: '0.58' });
});

test('limits may come as texts', () => {
  // "0.00" is a truthy text, so it has to become a number before `||` can turn it into no limit.
  const limits = { iSkuLimitQuantity: '0.00', iMinOrderQuantity: '2.00' } as unknown as Case;
  expect(rulesOf({ rate: 0, ...limits })).toMatchObject({ minimum: 2, limit: undefined });
});

test('without auxiliary units there is one quantity', () => {
  const rules = rulesOf({ order: 'AUXUNIT' }, { openAuxUnit: false });
  expect(rules.entry).toBe('main');
  expect(startPair(rules)).toEqual({ main: '1', aux: undefined });
});

test('a SKU may have a conversion rate of its own, where the tenant keeps one', () => {
  const rate = (iConversionRate?: number, skuRates = true) =>
    rulesOf({ iConversionRate }, { openAuxUnit: true, skuRates }).auxUnit?.iConversionRate;
  expect([rate(6), rate(), rate(6, false)]).toEqual([6, 12, 12]);
});

test('one quantity follows the other while it is typed', () => {
  const rules = rulesOf({ decimals: 2 });
  expect(fromMain(rules, '30')).toEqual({ main: '30', aux: '2.5' });
  expect(fromAux(rules, '3')).toEqual({ main: '36', aux: '3' });
  // 0.3 boxes are 3.6 bottles, rounded to 4 since bottles have no decimals. The typed 0.3 stays,
  // although 4 bottles would convert back to 0.33.
  expect(fromAux(rules, '0.3')).toEqual({ main: '4', aux: '0.3' });
  expect(fromMain(rules, '')).toEqual({ main: '', aux: '' });
  // A lone "." counts as 0 in the other unit but stays in its own field, so that typing can go on.
  expect(fromAux(rules, '.')).toEqual({ main: '0', aux: '.' });
});

// A known auxiliary quantity counts only where that unit alone is typed: 10 bottles with 1 box
// become 12, while 36 with 3 at a rate of 6 become 6 boxes.
test.each<[Case, number, number | undefined, object]>([
  [{ order: 'AUXUNIT' }, 10, 1, { main: '12', aux: '1' }],
  [{ order: 'AUXUNIT' }, 15, undefined, { main: '24', aux: '2' }],
  [{ decimals: 2 }, 30, undefined, { main: '30', aux: '2.5' }],
  [{ rate: 6 }, 36, 3, { main: '36', aux: '6' }],
  [{ rate: 0 }, 36, 3, { main: '36' }],
])('%j counts a known quantity of %s and %s', (sku, main, aux, pair) => {
  expect(pairOf(rulesOf(sku), main, aux)).toEqual(pair);
});

// The main quantity is never changed on opening. For the roll, 33 / 33.3 rounds to 1, and 1 roll
// converts back to 33, so "1" is shown instead of 0.99; 30 bottles fail that check, as 3 boxes
// would be 36.
test.each<[what: string, sku: Case, main: string | number, aux: number | null | undefined, opened: object]>([
  ['both are named', { order: 'AUXUNIT', rate: 24 }, 24, 1, { main: '24', aux: '1' }],
  ['only the pieces', { order: 'AUXUNIT', rate: 24 }, 24, null, { main: '24', aux: '1' }],
  ['only the pieces, no whole boxes', { order: 'AUXUNIT', decimals: 2 }, 30, undefined, { main: '30', aux: '2.5' }],
  ['a box that came a bottle short', { order: 'AUXUNIT', decimals: 2 }, 11, 1, { main: '11', aux: '1' }],
  [
    'a roll of 33.3 m, in whole metres',
    { order: 'AUXUNIT', rate: 33.3, decimals: 2 },
    33,
    null,
    { main: '33', aux: '1' },
  ],
  ['the same, typed in metres', { rate: 33.3, decimals: 2 }, 33, null, { main: '33', aux: '0.99' }],
  ['nothing yet', { order: 'AUXUNIT' }, 0, 0, { main: '0', aux: '0' }],
  ['no other unit', { rate: 0 }, '2.5', 3, { main: '2.5' }],
])('a line opens with its pair: %s', (_, sku, main, aux, opened) => {
  expect(openedPair(rulesOf(sku), main, aux)).toEqual(opened);
});

test('the limit is not passed by whole boxes', () => {
  // 20 / 12 rounds to 2 boxes, but these hold 24 bottles, so the maximum falls to 1.
  expect(rangeOf(rulesOf({ iSkuLimitQuantity: 20 }), 'aux')).toEqual({ max: 1 });
  expect(rangeOf(rulesOf({ iSkuLimitQuantity: 24 }), 'aux')).toEqual({ max: 2 });
  expect(rangeOf(rulesOf({ iMinOrderQuantity: 6, iSkuLimitQuantity: 24 }), 'main')).toEqual({ min: 6, max: 24 });
});

test.each([
  ['', 'missing'],
  ['.', 'missing'],
  ['0', 'missing'],
  ['-3', 'missing'],
  ['abc', 'missing'],
  ['5', 'belowMinimum'],
  ['6', undefined],
  ['24', undefined],
  ['24.1', 'aboveLimit'],
])('"%s" is %s', (main, problem) => {
  expect(quantityProblem(rulesOf({ iMinOrderQuantity: 6, iSkuLimitQuantity: 24 }), { main })).toBe(problem);
});

// At 5 bottles a box, the minimum of 6 needs 2 boxes, hence 10, and the limit of 24 leaves room
// for 4, hence 20.
test.each<[Case, string, string, string | undefined]>([
  [{}, '5', '6', 'belowMinimum'],
  [{}, '7', '7', undefined],
  [{}, '25', '24', 'aboveLimit'],
  [{}, '0', '0', 'missing'],
  [{}, '', '', 'missing'],
  [{ order: 'AUXUNIT', rate: 5 }, '5', '10', 'belowMinimum'],
  [{ order: 'AUXUNIT', rate: 5 }, '30', '20', 'aboveLimit'],
])('%j: a field that is left with "%s" holds "%s"', (sku, typed, main, problem) => {
  const rules = rulesOf({ iMinOrderQuantity: 6, iSkuLimitQuantity: 24, ...sku });
  const { quantity, ...rest } = corrected(rules, { main: typed });
  expect([quantity.main, rest.problem]).toEqual([main, problem]);
});

test('only a 0 that is typed means nothing, not one to which the minus leads', () => {
  const rules = rulesOf({ iMinOrderQuantity: 1 });
  expect(corrected(rules, { main: '0' }).problem).toBe('missing');
  // The third argument marks a tap: 0 is then below the minimum of 1 and is raised to it.
  expect(corrected(rules, { main: '0' }, true)).toMatchObject({ quantity: { main: '1' }, problem: 'belowMinimum' });
});

test('a request names plain numbers', () => {
  expect(quantityItem({ main: '036', aux: '3.' })).toEqual({ iQuantity: '36', iAuxUnitQuantity: '3' });
  // Without an auxiliary quantity its key is left out of the request.
  expect(quantityItem({ main: '1.5' })).toEqual({ iQuantity: '1.5' });
});
