/*
 * Checks the cart line that taps on a product produce without opening a chooser. Each case passes
 * a small product through the real quantity rules and looks at the quantities, the organisation or
 * the missing line.
 */
import { expect, test } from 'vitest';
import type { Product, ProductSku } from '../../records/product';
import { quickLine } from './quickAdd';

const sku: ProductSku = { id: 71, bizSkuId: 710, saleOrgId: 5 };
const carton = { iConversionRate: 6, oUnit: { cName: '箱', unitPrecision: 2, unitRoundType: 0 } };
const product = (skus: ProductSku[] | undefined, hasSpecs = false): Product => ({
  id: 7,
  bizProductId: 70,
  bizId: 1,
  cName: '矿泉水',
  hasSpecs,
  lsProductSkus: skus,
});

test('a product without a choice becomes a line of its only SKU', () => {
  expect(quickLine(product([sku]), { openAuxUnit: false })).toEqual({
    bizId: 1,
    bizProductId: 70,
    iProductId: 7,
    iSKUId: 71,
    bizSkuId: 710,
    saleOrgId: 5,
    salesOrgId: 5,
    iQuantity: '1',
  });
});

// The start is one main unit or the minimum, if that is higher: 1 / 6 gives 0.17 cartons and 12 /
// 6 gives 2. A minimum of 0 still starts at 1.
test.each([
  ['one, which is a part of a carton', { oProductAuxUnit: carton }, true, '1', '0.17'],
  ['the minimum', { oProductAuxUnit: carton, iMinOrderQuantity: 12 }, true, '12', '2'],
  ['no cartons while the tenant does not use them', { oProductAuxUnit: carton }, false, '1', undefined],
  ['no cartons where there are none', { oProductAuxUnit: null, iMinOrderQuantity: 0 }, true, '1', undefined],
])('it orders %s', (_, fields, openAuxUnit, iQuantity, iAuxUnitQuantity) => {
  const line = quickLine(product([{ ...sku, ...fields }]), { openAuxUnit });
  expect([line?.iQuantity, line?.iAuxUnitQuantity]).toEqual([iQuantity, iAuxUnitQuantity]);
});

// The SKU's own organisation would win; the product's is only the fallback, and both organisation
// fields get the same value.
test('a SKU that names no organisation is ordered in its product’s', () => {
  const line = quickLine({ ...product([{ id: 71 }]), saleOrgId: 6 }, { openAuxUnit: false });
  expect([line?.saleOrgId, line?.salesOrgId]).toEqual([6, 6]);
});

// Three sixths are exactly 0.5, while tripling the rounded 0.17 would give 0.51, so rounding must
// not pile up with the taps.
test('three taps on a sixth of a carton come to half of it', () => {
  const line = quickLine(product([{ ...sku, oProductAuxUnit: carton }]), { openAuxUnit: true }, 3);
  expect(line).toMatchObject({ iQuantity: '3', iAuxUnitQuantity: '0.5' });
});

// Two things lead to no line: specifications with more than one SKU, and a missing SKU list, which
// is treated as empty.
test.each([
  ['several SKUs to choose from', product([sku, { id: 72 }], true)],
  ['no SKU in its row', product(undefined)],
])('a product with %s opens the chooser', (_, chosen) => {
  expect(quickLine(chosen, { openAuxUnit: false })).toBeUndefined();
});
