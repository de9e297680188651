/*
 * Tests the cart model through `formatData`, from the server's records to what is shown, saved and
 * ordered. Small builders make lines and packages with defaults, and a test overrides only the
 * fields it is about. The tests then change quantities or ticks on the loaded model and read the
 * outcome from its totals, counts, request parameters and status. The default line is 3 pieces at
 * 2.5, so an amount of 7.5 stands for one such line.
 */
import { expect, test } from 'vitest';
import type { CartGroup, CartLine, ShoppingCart } from '../../records/cart';
import type { Product } from '../../records/product';
import {
  type CartModel,
  type CartPackage,
  type CartSettings,
  type CartSku,
  formatData,
  hasChoice,
  packageItems,
  productTotal,
  quantityItems,
} from './cartModel';

const piece = { cName: '瓶', unitPrecision: 0, unitRoundType: 0 };
/**
 * Twelve pieces make a box, and boxes are counted to two decimals.
 */
const box = { iConversionRate: 12, oUnit: { cName: '箱', unitPrecision: 2, unitRoundType: 0 } };
/**
 * Without decimals in its money, so that 7.5 comes out as 8.
 */
const yuan = { currTypeSign: '￥', moneyDigit: 0, moneyRount: 0 };

/**
 * `product` and `sku` are merged into the nested records, while the other fields replace those of
 * the line itself.
 */
interface LineFields extends Partial<Omit<CartLine, 'oSKU'>> {
  product?: Partial<Product>;
  sku?: Partial<CartLine['oSKU']>;
}

/** A line of product 1 from supplier 11. Its SKU has the line's own id, ten times. */
function line(id: number, { product, sku, ...fields }: LineFields = {}): CartLine {
  // The line takes its `iProductId` from here, so a test that changes the product's id needs to do
  // so only once. Fields given for the line are spread last and still win.
  const oProduct = { id: 1, bizId: 11, bizProductId: 111, cName: '高粱酒', oUnit: piece, ...product };
  return {
    id,
    iSKUId: id * 10,
    iProductId: oProduct.id,
    bizId: 11,
    bizProductId: 111,
    saleOrgId: 7,
    fSalePrice: 2.5,
    iQuantity: 3,
    oSKU: { id: id * 10, oProduct, ...sku },
    ...fields,
  };
}

/**
 * Two packages hold 4 and 1 pieces, so a single one needs 2 and 0.5. The odd half is there to show
 * rounding.
 */
const group = (fields: Partial<CartGroup> = {}): CartGroup => ({
  iCombinationGroupId: 5,
  cPreName: '早餐组合',
  iGroupQuantity: 2,
  iPromotionType: 1,
  bVlid: true,
  oGroup: { iMinOrderQuantity: 3 },
  lsCarts: [line(51, { iQuantity: 4 }), line(52, { iQuantity: 1, product: { id: 2 } })],
  ...fields,
});

/**
 * Loads a copy, so tests can load the same records again with other settings without one load
 * affecting the next.
 */
const load = (cart: ShoppingCart, settings: Partial<CartSettings> = {}): CartModel =>
  formatData(structuredClone(cart), {
    openAuxUnit: true,
    ...settings,
  });

const sku = (cart: CartModel, id: number) => cart.find(`line ${id}`) as CartSku;
const packageOf = (cart: CartModel) => cart.find('package 5') as CartPackage;
const quantitiesOf = (cart: CartModel) =>
  packageOf(cart).products.flatMap(({ skus }) => skus.map(({ quantity }) => quantity.main));

test('an empty reply is an empty cart', () => {
  expect(load({}).empty()).toBe(true);
  expect(load({ carts: [line(1)] }).empty()).toBe(false);
});

test('lines are put together by product and supplier, suppliers stay together', () => {
  const other = { bizId: 12, bizProductId: 112 };
  const carts = [
    line(1),
    line(2, { ...other, bizName: '临浦' }),
    line(3, { product: { id: 2 } }),
    line(4),
    line(5, other),
  ];
  const shape = (cart: CartModel) =>
    cart.products.map(({ bizName, skus }) => [bizName, ...skus.map((one) => one.record.id)]);
  expect(shape(load({ carts }))).toEqual([
    ['', 1, 4],
    ['', 3],
    ['临浦', 2, 5],
  ]);
  const bizGroups = [
    { bizId: 11, bizName: '沅禾' },
    { bizId: 12, bizName: '临浦粮油' },
  ];
  // Names from `bizGroups` take precedence over the one on a line.
  expect(shape(load({ carts, bizGroups })).map(([name]) => name)).toEqual(['沅禾', '沅禾', '临浦粮油']);
  expect(productTotal(load({ carts }).products[0]!)).toEqual({ quantity: 6, auxUnitQuantity: 0 });
});

test('a package holds its lines by product', () => {
  const lsCarts = [line(51), line(52, { product: { id: 2 } }), line(53, { sku: { cSpecDescription: '口味:原味' } })];
  const [one] = load({ cartgroups: [group({ lsCarts })] }).groups;
  expect(one!.products.map(({ skus }) => skus.map(({ record }) => record.id))).toEqual([[51, 53], [52]]);
  expect(hasChoice(one!)).toBe(true);
});

test('a line is counted in both units, at the SKU’s own rate where it has one', () => {
  const lineOf = (settings: Partial<CartSettings>) => {
    // At the product's rate 30 pieces are 30 / 12 = 2.5 boxes; at the SKU's own rate they are 30 /
    // 10 = 3.
    const record = line(1, { iQuantity: 30, sku: { oProductAuxUnit: box, iConversionRate: 10 } });
    return sku(load({ carts: [record] }, settings), 1).quantity;
  };
  expect(lineOf({})).toEqual({ main: '30', aux: '2.5' });
  expect(lineOf({ skuRates: true })).toEqual({ main: '30', aux: '3' });
  expect(lineOf({ openAuxUnit: false })).toEqual({ main: '30', aux: undefined });
});

test('what the server says in the auxiliary unit holds as long as it comes to the same main quantity', () => {
  const oProductAuxUnit = { ...box, iConversionRate: 33.3 };
  // Dividing 33 by 33.3 would give 0.99, but the server's 1 comes to 33 whole pieces and is kept.
  // For 66 its 1 doesn't fit, so 66 / 33.3 = 1.98 is shown.
  const rolls = (iQuantity: number, iAuxUnitQuantity = 1) =>
    sku(load({ carts: [line(1, { iQuantity, iAuxUnitQuantity, sku: { oProductAuxUnit } })] }), 1).quantity.aux;
  expect([rolls(33), rolls(66)]).toEqual(['1', '1.98']);
  // It may only have divided.
  expect(rolls(43, 43 / 33.3)).toBe('1.29');
});

// Six pieces at 2.5 cost 15.00. An empty field and a lone point cost nothing, but the typed text
// stays as it is so that the user can go on typing.
test.each<[typed: string, currency: CartSettings['currency'], total: string]>([
  ['6', undefined, '15.00'],
  ['3', yuan, '8'],
  ['', undefined, '0.00'],
  ['.', undefined, '0.00'],
])('a line of "%s" pieces costs %s %s', (main, currency, total) => {
  const cart = load({ carts: [line(1)] }, { currency });
  cart.enter(sku(cart, 1), { main });
  expect(sku(cart, 1)).toMatchObject({ quantity: { main }, total });
});

test('the lines of a package follow its count from what was loaded', () => {
  const cart = load({ cartgroups: [group()] });
  // Each step starts from the loaded 4 and 1 for two packages, not from the step before: one
  // package gives 2 and 0.5, rounded to 1, yet ten give 20 and 5, not 10. An empty count leaves
  // the lines alone, and three give 6 and 1.5, rounded to 2.
  for (const [main, quantities] of [
    ['1', ['2', '1']],
    ['10', ['20', '5']],
    ['', ['20', '5']],
    ['3', ['6', '2']],
  ] as const) {
    cart.enter(packageOf(cart), { main });
    expect([main, quantitiesOf(cart)]).toEqual([main, quantities]);
  }
  expect(packageItems(packageOf(cart))).toEqual([
    {
      iComPreGroupId: 5,
      iGroupQuantity: 3,
      iSKUId: 510,
      iQuantity: 6,
      bizId: 11,
      bizProductId: 111,
      saleOrgId: 7,
      salesOrgId: 7,
    },
    expect.objectContaining({ iSKUId: 520, iQuantity: 2 }),
  ]);
});

test('a tick on one supplier’s product leaves the other’s alone', () => {
  const other = { bizId: 12, bizProductId: 112, iSKUId: 10 };
  const cart = load({ carts: [line(1), line(2), line(3, other)] });
  expect([cart.checkStatus(), cart.count().types]).toEqual([true, 3]);
  cart.check(cart.products[1]!, false);
  expect(cart.params('delete')).toEqual([1, 2]);
  cart.check(sku(cart, 1), false);
  expect([cart.checkStatus(cart.products[0]), cart.checkStatus(), cart.total()]).toEqual([false, false, '7.5']);
  cart.check(sku(cart, 1), true);
  // The first product is complete again, but the other supplier's is still without its tick, so
  // the whole cart isn't.
  expect([cart.checkStatus(cart.products[0]), cart.checkStatus()]).toEqual([true, false]);
});

test('edit mode has ticks of its own; the totals follow the others', () => {
  const cart = load({ carts: [line(1), line(2)], cartgroups: [group()] });
  cart.check(sku(cart, 1), false);
  cart.edit(true);
  expect([cart.checkStatus(), cart.params('delete'), cart.count().types]).toEqual([false, [], 3]);
  cart.check(packageOf(cart), true);
  // A package can be deleted but not moved to the favourites, so `move` stays empty.
  expect([cart.params('delete'), cart.params('move')]).toEqual([[51, 52], []]);
  cart.edit(false);
  // The earlier ticks are back, with the lines of the package first. Entering edit mode again
  // forgets the tick set there.
  expect(cart.params('delete')).toEqual([51, 52, 2]);
  cart.edit(true);
  expect(cart.params('delete')).toEqual([]);
});

test('an invalid package can only be deleted', () => {
  const cart = load({ carts: [line(1)], cartgroups: [group({ bVlid: false })] });
  cart.checkAll(false);
  cart.checkAll(true);
  // The invalid package isn't ticked along with the rest, and it doesn't keep the cart from
  // counting as fully ticked.
  expect([cart.checkStatus(), cart.count().types, cart.total(), cart.params('settlement').length]).toEqual([
    true,
    1,
    '7.5',
    1,
  ]);
  cart.edit(true);
  cart.check(packageOf(cart), true);
  expect(cart.params('delete')).toEqual([51, 52]);
});

test('a cart that is loaded again keeps its ticks; what is new in it is ticked', () => {
  const before = load({ carts: [line(1), line(2)], cartgroups: [group()] });
  before.check(sku(before, 1), false);
  before.check(packageOf(before), false);
  const cart = load({ carts: [line(1), line(2), line(3)], cartgroups: [group()] });
  cart.keepTicks(before);
  expect(cart.params('delete')).toEqual([2, 3]);
});

test('counts and money add up in decimals and follow the currency', () => {
  const aux = { sku: { oProductAuxUnit: box } };
  const carts = [
    line(1, { iQuantity: 0.1, fSalePrice: 1, ...aux }),
    line(2, { iQuantity: 0.2, fSalePrice: 1 }),
    line(3, aux),
  ];
  const cart = load({ carts, cartgroups: [group()] });
  // The pieces are 0.1 + 0.2 + 3 + 4 + 1 = 8.3, where binary fractions could leave a tail. The
  // boxes are 0.1 / 12, rounded to 0.01, plus 3 / 12 = 0.25.
  expect(cart.count()).toEqual({ types: 5, count: 8.3, auxCount: 0.26 });
  expect(cart.total()).toBe('20.3');
  // Each line is rounded from 7.5 to 8 before adding, which gives 16 and not 15.
  expect(load({ carts: [line(1), line(2)] }, { currency: yuan }).total()).toBe('16');
});

test('an order names packages first, and every line by its own organisation', () => {
  const lsCarts = [line(51, { iQuantity: 24, iAuxUnitQuantity: 2, saleOrgId: 8, sku: { oProductAuxUnit: box } })];
  const carts = [line(1, { bizSkuId: 99, iProductId: 8 }), line(2, { iQuantity: 12, sku: { oProductAuxUnit: box } })];
  const place = { bizId: 11, bizProductId: 111, iProductId: 1 };
  const org = (id: number) => ({ saleOrgId: id, salesOrgId: id });
  const cart = load({ carts, cartgroups: [group({ lsCarts })] });
  expect(cart.params('settlement')).toEqual([
    {
      id: 51,
      iSKUId: 510,
      iQuantity: 24,
      iAuxUnitQuantity: 2,
      iComPreGroupId: 5,
      iGroupQuantity: 2,
      ...place,
      ...org(8),
    },
    { id: 1, iSKUId: 10, iQuantity: 3, bizSkuId: 99, ...place, iProductId: 8, ...org(7) },
    { id: 2, iSKUId: 20, iQuantity: 12, iAuxUnitQuantity: 1, ...place, ...org(7) },
  ]);
});

test('a quantity is saved with the auxiliary one where that is entered', () => {
  // Both quantities are entered each time; the product's setting decides whether the auxiliary one
  // is sent.
  const save = (isAuxUnitOrder: string) => {
    const cart = load({ carts: [line(1, { product: { isAuxUnitOrder }, sku: { oProductAuxUnit: box } })] });
    cart.enter(sku(cart, 1), { main: '24', aux: '2' });
    return quantityItems(sku(cart, 1));
  };
  const item = { iSKUId: 10, bizId: 11, bizProductId: 111, saleOrgId: 7 };
  expect(save('BOTH')).toEqual([{ ...item, iQuantity: 24 }]);
  expect(save('AUXUNIT')).toEqual([{ ...item, iQuantity: 24, iAuxUnitQuantity: 2 }]);
});

test('products that can’t be ordered are named with the reason, as long as they are ticked', () => {
  const named = (id: number, cName: string, fields: LineFields = {}) =>
    line(id, { ...fields, product: { id, cName, ...fields.product } });
  const carts = [
    named(1, '在售'),
    named(2, '下架', { product: { iStatus: 0 } }),
    named(3, '售罄', { sku: { productTip: 0, cSpecDescription: '口味:原味;规格:1L' } }),
    named(4, '停售', { sku: { iStatus: 0, productTip: 0 } }),
    named(5, '撤下', { sku: { productTip: 1 } }),
    { ...line(6, { iProductId: 6 }), oSKU: null } as unknown as CartLine,
  ];
  const cart = load({ carts });
  expect(cart.status()).toEqual({
    result: false,
    content: [
      { key: 'product 11 2', name: '下架', specs: [] },
      { key: 'product 11 3', name: '售罄', specs: ['口味: 原味,规格: 1L', '[已售罄]'] },
      { key: 'product 11 4', name: '停售', specs: ['[已下架]'] },
      { key: 'product 11 5', name: '撤下', specs: ['[已下架]'] },
      // Deleted from the catalogue.
      { key: 'product 11 6', name: '已下架', specs: [] },
    ],
  });
  // With only the product on sale ticked, the others no longer stand in the way of an order.
  cart.checkAll(false);
  cart.check(sku(cart, 1), true);
  expect(cart.status()).toEqual({ result: true, content: [] });
});
