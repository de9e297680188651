/*
 * Runs the list decorators over small packages and cart lines and checks the fields they write
 * into the rows. The builders below supply rows with defaults, and `thunks` supplies an
 * environment, so a test names only what differs. The decorators change rows in place, which is
 * why results are read from the rows that were passed in.
 */
import { expect, test } from 'vitest';
import { createScriptThunks, type DecoratedLine, type Environment, type PackageProduct } from './thunks';

const piece = { cName: '件', unitPrecision: 0, unitRoundType: 0 };
const box = { iConversionRate: 12, oUnit: { cName: '箱', unitPrecision: 2, unitRoundType: 0 } };
const yuan = { currTypeSign: '¥', moneyDigit: 1, moneyRount: 1 };

const thunks = (environment: Partial<Environment> = {}) =>
  createScriptThunks(() => ({ openAuxUnit: true, priceText: '询价', ...environment }));

const line = (fields: Partial<DecoratedLine> = {}): DecoratedLine => ({
  oSKU: { oProductAuxUnit: box, oProduct: { oUnit: piece, isAuxUnitOrder: 'AUXUNIT' } },
  fSalePrice: 0.35,
  iQuantity: 3,
  ...fields,
});

/**
 * The second SKU is empty, so it shows what happens without an auxiliary unit.
 */
const packageProduct = (isAuxUnitOrder = 'AUXUNIT'): PackageProduct => ({
  isAuxUnitOrder,
  oProduct: { oUnit: piece, lsProductSkus: [{ fSalePrice: 2.5, iQuantity: 4, oProductAuxUnit: box }, {}] },
});

test('quantities are entered in the auxiliary unit where tenant, screen and product want it', () => {
  const auxOrder = (environment: Partial<Environment>, openAuxUnit: boolean, isAuxUnitOrder: string) => {
    const product = packageProduct(isAuxUnitOrder);
    thunks(environment).product.auxOrder([product], { openAuxUnit });
    return product.oProduct.lsProductSkus?.map((sku) => [sku.__showAuxUnit, sku.__auxOrder]);
  };
  // `__auxOrder` builds on `__showAuxUnit`, so a SKU without an auxiliary unit gets false for
  // both, whatever the settings say.
  const never = [false, false];
  expect(auxOrder({}, true, 'AUXUNIT')).toEqual([[true, true], never]);
  expect(auxOrder({}, true, 'UNIT')).toEqual([[true, false], never]);
  expect(auxOrder({ openAuxUnit: false }, true, 'AUXUNIT')).toEqual([[true, false], never]);
  // Of the three settings only the screen's option clears both flags; the product's and the
  // tenant's stop just the entry in that unit.
  expect(auxOrder({}, false, 'AUXUNIT')).toEqual([never, never]);
});

test('a cart line shows its price, total, units and promotions', () => {
  const { compose, sku } = thunks();
  const decorate = compose(sku.auxOrder, sku.unit, sku.hidePrice, sku.total, sku.promotionFlags);
  const withProductUnit = { oProduct: { oUnit: piece, oProductAuxUnit: box } };
  // The second line's unit hangs on its product: `unit` falls back to it, but `auxOrder` looks at
  // the SKU alone. Its price of 0 counts as no price, so the text is shown, while 0 × 3 still
  // gives '0.00'.
  const lines = [line({ lsPromotionFlags: [3, 1, 9] }), line({ fSalePrice: 0, oSKU: withProductUnit })];
  decorate(lines, { openAuxUnit: true });
  expect(lines[0]).toMatchObject({ __renderSalePrice: 0.35, __total: '1.05', __renderTotal: '1.05' });
  expect(lines[0].__promotionFlags).toEqual([{ id: 3, name: '赠' }, { id: 1, name: '折' }, { id: 9 }]);
  expect(lines[0].oSKU).toMatchObject({ __auxOrder: true, __unit: { unit: piece, auxUnit: box } });
  expect(lines[1]).toMatchObject({ __renderSalePrice: '询价', __renderTotal: '0.00' });
  expect(lines[1].oSKU).toMatchObject({ __showAuxUnit: false, __unit: { unit: piece, auxUnit: box } });

  decorate(lines, { hidePrice: true });
  for (const { __renderSalePrice, __renderTotal } of lines)
    expect([__renderSalePrice, __renderTotal]).toEqual(['***', '***']);
});

test("a package's total stays exact, a cart line's is rounded by the currency", () => {
  const product = packageProduct();
  thunks().product.total([product]);
  expect(product.oProduct.lsProductSkus?.[0]).toMatchObject({ __total: 10, __renderTotal: '10.00' });

  const inYuan = thunks({ currency: yuan });
  const exact: PackageProduct = { oProduct: { lsProductSkus: [{ fSalePrice: 0.35, iQuantity: 3 }] } };
  inYuan.product.total([exact]);
  // 0.35 × 3 is 1.05: the package keeps that number and rounds only the shown text, to one digit.
  expect(exact.oProduct.lsProductSkus?.[0]).toMatchObject({ __total: 1.05, __renderTotal: '1.0' });
  expect(inYuan.sku.total([line()])?.[0].__total).toBe('1.0');
});

test('decorators run from the last to the first, each time', () => {
  const calls: string[] = [];
  const note = (name: string) => (list: unknown[] | null | undefined) => {
    calls.push(name);
    return list;
  };
  const decorate = thunks().compose(note('a'), note('b'));
  decorate([]);
  decorate(undefined);
  // `compose` reverses a copy of its list; reversed in place, the second call would run a before
  // b.
  expect(calls).toEqual(['b', 'a', 'b', 'a']);
});
