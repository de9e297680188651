/*
 * Checks how goods and money of rebates are taken, restored and handed back, and when an order
 * can't use that much. The goods tests change the SKUs in place through `take` or `takeLines` and
 * read the result from the lines, the worth and the room left. The later ones carry an order's
 * entries through `restore` and `choiceOf`, and try `excess` at the edges of its limits. `goods`
 * builds new objects at each call, so no test sees quantities taken by another.
 */
import { describe, expect, test } from 'vitest';
import type { Order } from '../../../records/order';
import { fromAux, fromMain } from '../../../records/quantityPair';
import type { OrderRebate, RebateReturnProduct, RebateWay } from '../../../records/rebate';
import { goodsLines, quantityOf, roomFor, rulesOf, take, takeLines, worthOf } from './rebateGoods';
import { choiceOf, excess, missing, type RebateEntry, restore, totalsOf } from './rebateUse';

const money = (cRebateNo: string, cUseWayCode: RebateWay, fOrderRebateMoney?: number | string): RebateEntry => ({
  ...{ id: 1, agent: 2001, cRebateNo, cUseWayCode, fOrderRebateMoney, fSurplusMoney: 500 },
  dValidEndDate: '2027-01-01',
});

const bottle = { cName: '瓶', unitPrecision: 0, unitRoundType: 0 };
const carton = { iConversionRate: 12, oUnit: { cName: '箱', unitPrecision: 1, unitRoundType: 0 } };

/** Ten of a product with two SKUs, in bottles or in cartons. */
function goods(cUnitType: 'UNIT' | 'AUXUNIT') {
  const product: RebateReturnProduct = {
    ...{ id: 31, cRebateNo: 'G', iProductId: 3, cUnitType, cProductName: '乌龙茶' },
    ...{ iQuantity: 12, iSurplusQuantity: 10, iUsedQuantity: 2 },
    oProduct: { oUnit: bottle, oProductAuxUnit: carton },
    lsSkusList: [
      { id: 301, fSalePrice: 4.5 },
      { id: 302, fSalePrice: 5 },
    ],
  };
  const rebate: RebateEntry = {
    ...{ id: 3, agent: 2001, cRebateNo: 'G', cUseWayCode: 'NUMBERPRODUCT' as const },
    lsRebateReturnProducts: [product],
  };
  const [first, second] = product.lsSkusList;
  return { rebate, product, first: first!, second: second! };
}

describe('goods of a rebate', () => {
  // Of the 10 granted, 6 bottles leave the second SKU 4, and 2.5 cartons leave it 7.5. The first
  // keeps room for 10, since its own quantity doesn't count against it.
  test.each([
    ['UNIT', '6', { iQuantity: '6', iAuxUnitQuantity: '0.5' }, 27, 4],
    ['AUXUNIT', '2.5', { iQuantity: '30', iAuxUnitQuantity: '2.5' }, 135, 7.5],
  ] as const)('SKUs share what is left, in %s', (unit, typed, line, worth, room) => {
    const { rebate, product, first, second } = goods(unit);
    const rules = rulesOf(product, first);
    take(first, unit === 'UNIT' ? fromMain(rules, typed) : fromAux(rules, typed));
    expect(goodsLines(rebate)).toMatchObject([{ iSKUId: 301, iRebateReturnProductId: 31, ...line }]);
    expect([worthOf(first), roomFor(product, second), roomFor(product, first)]).toEqual([worth, room, 10]);
    // The limit is in bottles even where cartons are typed: 7.5 × 12 = 90.
    expect(rulesOf(product, second).limit).toBe(unit === 'UNIT' ? room : room * 12);
  });

  test('taking other goods gives the earlier ones back', () => {
    const { rebate, first, second } = goods('UNIT');
    takeLines(rebate, [{ iRebateReturnProductId: 31, iSKUId: 301, iQuantity: 3 }]);
    // SKU 301 isn't in these lines and falls back to 0. The line's price replaces the 5 of the
    // SKU, so 4 are worth 24.
    takeLines(rebate, [{ iRebateReturnProductId: 31, iSKUId: 302, iQuantity: 4, fSalePrice: 6 }]);
    expect([quantityOf(first).main, quantityOf(second).main, worthOf(second)]).toEqual(['0', '4', 24]);
    takeLines(rebate, []);
    expect(choiceOf([rebate]).resultArray).toEqual([]);
  });

  test('cartons are taken for as many bottles as stand in the order, whatever it calls them', () => {
    const { rebate, first } = goods('AUXUNIT');
    // The bottles decide: 24 make 2 cartons of 12, although the line says 1.
    takeLines(rebate, [{ iRebateReturnProductId: 31, iSKUId: 301, iQuantity: 24, iAuxUnitQuantity: 1 }]);
    expect(quantityOf(first)).toEqual({ main: '24', aux: '2' });
  });

  test('goods that are known by their name only can be taken, too', () => {
    const { rebate, product } = goods('UNIT');
    // `takeLines` must put an empty product here before it works out the rules, which read the
    // unit from it.
    Object.assign(product, { oProduct: undefined });
    takeLines(rebate, [{ iRebateReturnProductId: 31, iSKUId: 301, iQuantity: 3 }]);
    expect(goodsLines(rebate)).toMatchObject([{ iSKUId: 301, iQuantity: '3', cProductName: '乌龙茶' }]);
  });
});

describe('what an order uses', () => {
  // It names no rebate, as a line that the order has already, so it can only be matched through
  // the id of the granted product, 31.
  const line: OrderRebate = {
    ...{ iRebateReturnProductId: 31, iSKUId: 302, iQuantity: 24, iAuxUnitQuantity: 2 },
    ...{ cOrderProductType: 'REBATE', cUseWayCode: 'NUMBERPRODUCT' },
  };

  test('is found again on its rebates, wherever they stand', () => {
    const inUse = [money('A', 'TOCASH', 20.5), line];
    const { rebate } = goods('AUXUNIT');
    const loaded = [money('B', 'TOORDER'), money('A', 'TOCASH')];
    expect(missing(inUse, loaded)).toEqual([line]);
    loaded.push(rebate);
    expect(missing(inUse, loaded)).toEqual([]);
    for (const one of loaded) restore(one, inUse);
    // B has no amount and counts nowhere. The pieces are the 2 cartons, not their 24 bottles, and
    // the count is one rebate in money plus one SKU.
    expect(totalsOf(loaded)).toEqual({ money: 20.5, kinds: 1, pieces: 2, count: 2 });
    expect(choiceOf(loaded)).toMatchObject({
      rebateAmount: 20.5,
      resultArray: [
        { cRebateNo: 'A', fOrderRebateMoney: 20.5 },
        { cRebateNo: 'G', detail: [{ iSKUId: 302, iQuantity: '24' }] },
      ],
    });
    // What was handed back is taken in its other form, too.
    const again = goods('AUXUNIT').rebate;
    // These entries do name their rebate and keep the goods under `detail`, so `restore` has to
    // unpack them first.
    restore(again, choiceOf(loaded).resultArray);
    expect(totalsOf([again]).pieces).toBe(2);
  });

  test('an emptied field uses nothing, a nought is still a choice', () => {
    // Only the empty text means unused. A typed '0' stays in the result with an amount of 0, so
    // that B is kept although it adds nothing.
    const { rebateAmount, resultArray } = choiceOf([money('A', 'TOORDER', ''), money('B', 'TOORDER', '0')]);
    expect([rebateAmount, resultArray.map(({ cRebateNo }) => cRebateNo)]).toEqual([0, ['B']]);
    expect(resultArray[0]).not.toHaveProperty('dValidEndDate');
  });
});

test('an order that names no ceiling may use as much as it costs', () => {
  const order = { fPayMoney: 900 } as Order;
  // 500 + 400 is exactly the 900 to pay, and the amount must exceed that to be turned down.
  expect(excess(order, [money('A', 'TOPRODUCT', 500), money('B', 'TOORDER', 400)])).toBeUndefined();
  expect(excess(order, [money('A', 'TOPRODUCT', 901)])).toBe('返利金额大于订单金额，请重新选择');
});

// The cases also fix the order of the checks: 900.01 breaks the limit of 499.99 as well, yet the
// message about the order's amount comes first. 200 + 100.01 stays within the total and fails only
// on the 300 for the lines.
test.each([
  [
    'fits to the cent',
    [
      ['TOPRODUCT', 300],
      ['TOORDER', 100],
      ['TOCASH', 99.99],
    ],
    undefined,
  ],
  [
    'too much on the lines, though each alone would fit',
    [
      ['TOPRODUCT', 200],
      ['TOPRODUCT', 100.01],
    ],
    '分摊返利金额已超过订单最大可分摊返利金额300元，请重新填写!',
  ],
  [
    'too much in all',
    [
      ['TOORDER', 250],
      ['TOCASH', 250],
    ],
    '返利金额已超出可用返利金额499.99元，请重新填写!',
  ],
  ['more than the goods cost', [['TOCASH', 900.01]], '返利金额大于订单金额，请重新选择'],
] as [string, [RebateWay, number][], string | undefined][])('%s', (_, used, problem) => {
  const limits = { fMaxRebateMoney: 300, fMaxRebateRuleMoney: 499.99 };
  // The rebate already deducted is added back and the freight left out: 810 + 100 − 10 = 900 is
  // the most that rebates may cover.
  const order = { fPayMoney: 810, fRebateMoney: 100, fReight: 10, ...limits } as Order;
  expect(
    excess(
      order,
      used.map(([way, amount]) => money('A', way, amount)),
    ),
  ).toBe(problem);
});
