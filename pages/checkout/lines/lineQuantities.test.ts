/*
 * Checks how a checkout line takes a quantity typed in either unit, and how its second quantity is
 * filled in before sending and after a server reply. Lines come from lineOf as partial objects
 * cast to OrderDetail. The first table follows a typed text through lineRules, the matching
 * conversion and setQuantity; the later tests call checkDetails and withBothQuantities directly.
 */
import { expect, test } from 'vitest';
import type { Order, OrderDetail } from '../../../records/order';
import { fromAux, fromMain } from '../../../records/quantityPair';
import { checkDetails, lineRules, setQuantity, withBothQuantities } from './lineQuantities';

const settings = { openAuxUnit: true };

interface Case {
  order?: string;
  /** How a part of a box is rounded, and to how many decimals. */
  roundType?: number;
  decimals?: number;
  rate?: number;
}

/**
 * A rate of 0 makes oProductAuxUnit itself 0, so such a line has no auxiliary unit. What rest
 * holds is spread last and replaces the defaults.
 */
const lineOf = ({ order, roundType = 0, decimals = 0, rate = 12 }: Case, rest: Partial<OrderDetail> = {}) =>
  ({
    idKey: 'a',
    iQuantity: 1,
    oSKU: {
      id: 7,
      oProduct: { isAuxUnitOrder: order, oUnit: { cName: '瓶', unitPrecision: 0, unitRoundType: 0 } },
      oProductAuxUnit: rate && {
        iConversionRate: rate,
        oUnit: { cName: '箱', unitPrecision: decimals, unitRoundType: roundType },
      },
    },
    oOrderProductApportions: [{}],
    ...rest,
  }) as unknown as OrderDetail;

// With 12 to a box, 13 pieces come to 1.08 boxes and are rounded up to 2, while the pieces stay
// 13. With 5 to a box, 0.5 boxes make 2.5 pieces, rounded to 3.
test.each<[string, Case, boolean, string, object]>([
  ['a dealer types pieces, boxes are rounded up', { roundType: 2 }, false, '13', { main: '13', aux: '2' }],
  ['a dealer types boxes', { order: 'AUXUNIT' }, false, '2', { main: '24', aux: '2' }],
  ['a manager types pieces of the same', { order: 'AUXUNIT' }, true, '24', { main: '24', aux: '2' }],
  [
    'half a box is rounded to whole pieces',
    { order: 'AUXUNIT', decimals: 1, rate: 5 },
    false,
    '0.5',
    { main: '3', aux: '0.5' },
  ],
  ['there are no boxes', { rate: 0 }, false, '13', { main: '13' }],
])('%s', (_, given, forCompany, typed, sent) => {
  const order = { oOrderDetails: [lineOf(given)] } as Order;
  const rules = lineRules(order.oOrderDetails[0]!, settings, forCompany);
  // The entry unit tells which unit the typed text counts. For a manager it is the main one even
  // where the product is ordered by AUXUNIT.
  setQuantity(order, 'a', (rules.entry === 'aux' ? fromAux : fromMain)(rules, typed));
  const { iQuantity, iAuxUnitQuantity, oOrderProductApportions } = order.oOrderDetails[0]!;
  expect({ main: iQuantity, aux: iAuxUnitQuantity }).toEqual(sent);
  // The line starts with one share, so undefined proves that setQuantity has deleted the shares.
  expect([oOrderProductApportions, order.bClearGiveaway]).toEqual([undefined, true]);
});

test('what is sent names the boxes that the pieces make, unless boxes are ordered', () => {
  const lines = [
    lineOf({}, { iQuantity: 24, iAuxUnitQuantity: 9 }),
    lineOf({}, { iQuantity: 24 }),
    lineOf({}, { iQuantity: 24, iAuxUnitQuantity: '2.0' }),
    lineOf({ order: 'AUXUNIT' }, { iQuantity: 24, iAuxUnitQuantity: 9 }),
    lineOf({ rate: 6 }, { iQuantity: 48, iConversionRate: 12 }),
  ];
  // In turn: 9 is corrected to 2, a missing value is filled in, '2.0' equals 2 as a number and
  // keeps its text, 9 stands because boxes are ordered, and 48 / 12 gives 4 by the line's own
  // rate, not the product's 6.
  const sent = checkDetails(lines, settings);
  expect(sent.map(({ iAuxUnitQuantity }) => iAuxUnitQuantity)).toEqual(['2', '2', '2.0', 9, '4']);
});

test.each<[what: string, named: Partial<OrderDetail>, boxes: number]>([
  ['only the pieces', { iQuantity: 24 }, 2],
  ['half a box that makes whole pieces', { iQuantity: 6, iAuxUnitQuantity: 0.5 }, 0.5],
  ['boxes of another rate', { iQuantity: 24, iAuxUnitQuantity: 4 }, 2],
])('the server names %s', (_, named, boxes) => {
  // The line's rate of 12 outranks the product's 6. So 24 pieces named as 4 boxes become 2, while
  // 6 pieces as 0.5 boxes already agree.
  const line = lineOf({ order: 'AUXUNIT', decimals: 1, rate: 6 }, { ...named, iConversionRate: 12 });
  expect(withBothQuantities(line, settings)).toMatchObject({ iQuantity: named.iQuantity, iAuxUnitQuantity: boxes });
});
