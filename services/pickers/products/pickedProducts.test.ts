/*
 * Checks how picks become the products that are handed back. The picks are made with the real
 * selection and unit conversion, so the expected numbers cover these as well. Each call of `pick`
 * starts a selection of its own, and the tests vary the unit, the supplier and the identity of the
 * product record.
 */
import { expect, test } from 'vitest';
import type { Product } from '../../../records/product';
import { fromAux, fromMain } from '../../../records/quantityPair';
import { QuickSelection } from '../../goods/quick/QuickSelection';
import { toQuickProduct } from '../../goods/quick/quickProducts';
import { pickedProducts } from './pickedProducts';

const bottle = { cName: '瓶', unitPrecision: 0, unitRoundType: 0 };
/**
 * A carton holds 12 bottles and is counted to two decimals, while bottles are whole.
 */
const oProductAuxUnit = { iConversionRate: 12, oUnit: { cName: '箱', unitPrecision: 2, unitRoundType: 0 } };
const tea: Product = {
  ...{ id: 7, bizId: 11, bizProductId: 117, saleOrgId: 110, cName: '乌龙茶', oUnit: bottle },
  lsProductSkus: [
    { id: 71, fSalePrice: 4.5, oProductAuxUnit },
    { id: 72, fSalePrice: 5, oProductAuxUnit },
    { id: 73, fSalePrice: 6 },
  ],
};

/** Picks the first two SKUs: 6 bottles of one, and 2 cartons of the other where they are ordered so. */
function pick(product: Product, openAuxUnit = true) {
  const selection = new QuickSelection();
  const { skus } = toQuickProduct(product, { openAuxUnit });
  selection.set(skus[0]!, fromMain(skus[0]!.rules, '6'));
  selection.set(skus[1]!, (skus[1]!.rules.entry === 'aux' ? fromAux : fromMain)(skus[1]!.rules, '2'));
  // An empty quantity must not come back, so the results hold two SKUs and not three.
  selection.set(skus[2]!, { main: '' });
  return selection.list;
}

// 6 bottles are 6 / 12 = 0.5 cartons, and 2 bottles are 0.1666…, rounded to 0.17. Where the entry
// is in cartons, the second SKU's 2 become 2 × 12 = 24 bottles. With auxiliary units off, there is
// no second quantity.
test.each([
  [
    'main',
    undefined,
    true,
    [
      ['6', '0.5'],
      ['2', '0.17'],
    ],
  ],
  [
    'auxiliary',
    'AUXUNIT',
    true,
    [
      ['6', '0.5'],
      ['24', '2'],
    ],
  ],
  [
    'only',
    undefined,
    false,
    [
      ['6', undefined],
      ['2', undefined],
    ],
  ],
])('quantities typed in the %s unit are handed back in both', (_, isAuxUnitOrder, openAuxUnit, quantities) => {
  const [product] = pickedProducts(pick({ ...tea, isAuxUnitOrder }, openAuxUnit), {});
  expect(product!.lsProductSkus.map((sku) => [sku.iQuantity, sku.iAuxUnitQuantity])).toEqual(quantities);
});

// Both products have the id 7, so only the supplier's fields can keep them apart.
test('each supplier’s product is one entry; gifts by hand are marked', () => {
  const elsewhere = { ...tea, bizId: 12, bizProductId: 127, saleOrgId: 120 };
  const products = pickedProducts([...pick(tea), ...pick(elsewhere)], { type: 'chooseGift' });
  expect(products).toMatchObject([
    { iProductId: 7, bizId: 11, salesOrgId: 110, lsProductSkus: [{ id: 71, unit: '瓶' }, { id: 72 }] },
    { iProductId: 7, bizId: 12, salesOrgId: 120 },
  ]);
  expect(products[0]!.lsProductSkus[0]).toMatchObject({ cOrderProductType: 'GIFT', bUserAddGiveaway: true });
  // The organisation in the query goes before the product's own 110.
  expect(pickedProducts(pick(tea), { salesOrgId: 5 })[0]!.salesOrgId).toBe(5);
  // Read again meanwhile, a product is another record.
  const [one, other] = [pick(tea)[0]!, pick({ ...tea })[1]!];
  // The spread makes a new object with the same ids. Both picks must still land in one entry,
  // which grouping by object identity would not do.
  expect(pickedProducts([one, other], {})).toMatchObject([{ lsProductSkus: [{ id: 71 }, { id: 72 }] }]);
});
