/*
 * Drives a real selection with SKUs built by the same conversion that lists use, so the quantity
 * rules and rounding are exercised too. The helpers make SKUs from short overrides and turn typed
 * text into a pair of main and auxiliary quantity. The tests then follow that pair into request
 * lines, counts and totals. Order matters in the price tests: entries looked up earlier stand for
 * requests still under way.
 */
import { expect, test } from 'vitest';
import type { Product, ProductSku } from '../../../records/product';
import { fromAux, fromMain } from '../../../records/quantityPair';
import { QuickSelection } from './QuickSelection';
import { fromPresale, type PresaleProduct, type QuickSku, toQuickProduct } from './quickProducts';

const bottle = { cName: '瓶', unitPrecision: 0, unitRoundType: 0 };
const carton = { iConversionRate: 12, oUnit: { cName: '箱', unitPrecision: 2, unitRoundType: 0 } };
const yuan = { currTypeSign: '￥', moneyDigit: 1, moneyRount: 0 };

/** The SKUs of a product of supplier 11, the first of which has the id 71. */
function skusOf(skus: Partial<ProductSku>[], product: Partial<Product> = {}) {
  // The overrides are spread last, so a test can replace the running id or the price of 2.5, even
  // with an empty price.
  const lsProductSkus = skus.map((sku, index) => ({ id: 71 + index, fSalePrice: 2.5, ...sku }));
  const record = { id: 7, bizId: 11, bizProductId: 117, saleOrgId: 110, cName: '高粱酒', oUnit: bottle, ...product };
  return toQuickProduct({ ...record, lsProductSkus }, { openAuxUnit: true }).skus;
}

/** What a quantity comes to when it is typed in the unit of its SKU. */
const typed = ({ rules }: QuickSku, text: string) => (rules.entry === 'aux' ? fromAux : fromMain)(rules, text);

/**
 * Picks are applied in order, and naming a SKU twice changes its quantity instead of adding a
 * line.
 */
function pick(...picks: [QuickSku, string][]): QuickSelection {
  const selection = new QuickSelection();
  for (const [sku, text] of picks) selection.set(sku, typed(sku, text));
  return selection;
}

const inCartons = { isAuxUnitOrder: 'AUXUNIT' };

test('each SKU is a line of its own and keeps its place when its quantity changes', () => {
  const [red, blue] = skusOf([{}, { id: 72 }], { orgId: 5 }) as [QuickSku, QuickSku];
  // Setting a key that the map already holds keeps its position, so red stays ahead of blue
  // although its 3 comes last.
  const selection = pick([red, '1'], [blue, '2'], [red, '3']);
  const named = { iProductId: 7, bizId: 11, bizProductId: 117, saleOrgId: 110, salesOrgId: 110, orgId: 5 };
  expect(selection.collect()).toEqual([
    { ...named, iSKUId: 71, iQuantity: '3' },
    { ...named, iSKUId: 72, iQuantity: '2' },
  ]);
  selection.del(red);
  expect(selection.collect()).toHaveLength(1);
});

// With 12 bottles to a carton, 5 bottles are 5 / 12 = 0.42 cartons at two decimals, and 2 cartons
// are 24 bottles.
test.each([
  ['in bottles', {}, '5', { iQuantity: '5', iAuxUnitQuantity: '0.42' }],
  ['in cartons', inCartons, '2', { iQuantity: '24', iAuxUnitQuantity: '2' }],
])('a quantity %s is sent in both units', (_, product, text, sent) => {
  const [sku] = skusOf([{ oProductAuxUnit: carton }], product);
  expect(pick([sku!, text]).collect()[0]).toMatchObject(sent);
});

// Without decimals, 5 / 12 of a box rounds to 0, and a zero auxiliary quantity is left out of the
// line instead of being sent as 0.
test('no box is sent where the pieces make none', () => {
  const wholeBoxes = { ...carton, oUnit: { ...carton.oUnit, unitPrecision: 0 } };
  const [sku] = skusOf([{ oProductAuxUnit: wholeBoxes }]);
  expect(pick([sku!, '5']).collect()[0]?.iAuxUnitQuantity).toBeUndefined();
});

test('the totals follow quantities and prices, rounded with every line', () => {
  const [one, two, three] = skusOf([
    { fSalePrice: 0.33, oProductAuxUnit: carton },
    { fSalePrice: 0.13 },
    { fSalePrice: '' },
  ]) as [QuickSku, QuickSku, QuickSku];
  // The lines come to 12 × 0.33 = 3.96, 1 × 0.13 and, for the empty price, 0. Only the first SKU
  // has cartons, and its 12 bottles make the one that is counted.
  const selection = pick([one, '12'], [two, '1'], [three, '2']);
  expect(selection.count()).toEqual({ kinds: 3, quantity: 15, auxQuantity: 1 });
  expect(selection.total()).toBe('4.09');
  // 3.96 becomes 4.0 before 0.13 is added.
  expect(selection.total(yuan)).toBe('4.1');
  selection.clear();
  expect([selection.total(), selection.count().kinds]).toEqual(['0.00', 0]);
});

test('a price that comes late counts only for the quantity it was asked for', () => {
  const [sku] = skusOf([{}]) as [QuickSku];
  const selection = pick([sku, '10']);
  // Each change stores a new entry, so this one still says 10 after the quantity becomes 50, just
  // as a pending request would.
  const ten = selection.find(sku)!;
  selection.set(sku, typed(sku, '50'));
  const fifty = selection.find(sku)!;
  expect(selection.total()).toBe('125.00');
  selection.setPrice(fifty, 2);
  // This answer is dropped because it was asked for 10 and the entry now holds 50, so the total
  // stays at 50 × 2.
  selection.setPrice(ten, 2.2);
  expect(selection.total()).toBe('100.00');

  // The old price stands until the new one is there.
  selection.set(sku, typed(sku, '10'));
  expect(selection.total()).toBe('20.00');
  // Quantities are compared, not entry objects: the old request counts again once the quantity is
  // back at 10.
  selection.setPrice(ten, 2.2);
  expect(selection.total()).toBe('22.00');

  selection.del(sku);
  // A late price must not bring a removed SKU back.
  selection.setPrice(ten, 2.2);
  expect(selection.list).toEqual([]);
});

test('a presale product is counted like any other and names its presale', () => {
  const product: PresaleProduct = {
    id: 8,
    bizId: 11,
    bizProductId: 118,
    name: '脐橙',
    isAuxUnitOrder: 'AUXUNIT',
    unit: { name: '件', unitPrecision: 0, unitRoundType: 0 },
    lsProductSkus: [
      {
        id: 81,
        salePrice: 40,
        minOrderQuantity: 24,
        productAuxUnit: { conversionRate: 12, unit: { name: '箱', unitPrecision: 0, unitRoundType: 0 } },
      },
    ],
  };
  // Ordering by carton makes the typed 3 mean 3 × 12 = 36 pieces, which at 40 each cost 1440.
  const [sku] = toQuickProduct(fromPresale(product), { openAuxUnit: true }, 703).skus as [QuickSku];
  const selection = pick([sku, '3']);
  expect(selection.isPresale).toBe(true);
  expect(selection.collect()).toMatchObject([{ iQuantity: '36', iAuxUnitQuantity: '3', presaleId: 703 }]);
  expect(selection.total()).toBe('1440.00');
});
