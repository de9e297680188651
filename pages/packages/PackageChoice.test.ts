/*
 * Checks how a package fills, splits, restores and reports its quantities, and how a selection
 * keeps several packages in order. Each test builds its package with tea(), changes it through
 * set() or the methods of the choice or selection, and compares the resulting lines, problems and
 * amounts. The expected figures follow from the shares of 12, 6 and 0.3 per package and the price
 * of 4.05.
 */
import { expect, test } from 'vitest';
import type { ComGroup } from '../../records/comGroup';
import { fromAux, fromMain } from '../../records/quantityPair';
import { PackageChoice, type PackageSku } from './PackageChoice';
import { PackageSelection } from './PackageSelection';

const unit = (cName: string, unitPrecision = 0) => ({ cName, unitPrecision, unitRoundType: 0 });

/** Tea in two flavours, 12 bottles a package; wine by the carton of 6, 6 bottles; nuts by weight, 0.3 kg. */
function tea(more: Partial<ComGroup> = {}, ordered: Record<number, number> = {}): PackageChoice {
  // The product gets id + 100 and the package entry id + 200 as bizProductId, so that a test can
  // tell from which of the two a line was filled; orgId 7 and saleOrgId 8 serve the same end.
  const product = (id: number, cName: string, share: number, skus: number[], rest: object = {}) => ({
    iProductId: id,
    bizProductId: id + 200,
    consumerSpending: share,
    oProduct: {
      ...{ id, cName, bizId: 11, bizProductId: id + 100, orgId: 7, saleOrgId: 8, oUnit: unit('瓶') },
      lsProductSkus: skus.map((sku) => ({
        id: sku,
        fSalePrice: 4.05,
        fOriginalSalePrice: 4.5,
        iQuantity: ordered[sku],
      })),
      ...rest,
    },
  });
  const wine = product(2, '酒', 6, [21]);
  // Without an ordered quantity the carton count stays undefined; otherwise it is 1, whatever the
  // number of bottles.
  Object.assign(wine.oProduct.lsProductSkus[0]!, {
    oProductAuxUnit: { iConversionRate: 6, oUnit: unit('箱', 2) },
    iAuxUnitQuantity: ordered[21] && 1,
  });
  const lsProes = [
    product(1, '茶', 12, [11, 12]),
    { ...wine, isAuxUnitOrder: 'AUXUNIT' },
    product(3, '坚果', 0.3, [31], { oUnit: unit('千克', 1) }),
  ];
  const record = {
    id: 5,
    cName: '下午茶',
    iPromotionType: 1,
    iOriginalMoney: 100,
    iPromotionMoney: 90,
    lsProes,
    ...more,
  };
  return new PackageChoice(record as ComGroup, { openAuxUnit: true });
}

const skuOf = ({ products }: PackageChoice, id: number): PackageSku =>
  products.flatMap(({ skus }) => skus).find(({ record }) => record.id === id)!;

function set(choice: PackageChoice, id: number, quantity: number) {
  const sku = skuOf(choice, id);
  sku.isChosen = true;
  // The number is meant in the unit in which the SKU is typed: 2 for the wine means 2 cartons, so
  // 12 bottles.
  sku.quantity = (sku.rules.entry === 'aux' ? fromAux : fromMain)(sku.rules, quantity);
}

const quantities = (choice: PackageChoice) => choice.lines().map(({ iSKUId, iQuantity }) => [iSKUId, iQuantity]);

test('a package begins with its minimum, the first SKU of each product taking the whole share', () => {
  const choice = tea({ iMinOrderQuantity: 2 });
  const common = { iComPreGroupId: 5, iGroupQuantity: 2, bizId: 11, saleOrgId: 7, salesOrgId: 7 };
  expect(choice.lines()).toEqual([
    { ...common, iSKUId: 11, iProductId: 1, bizProductId: 101, iQuantity: 24 },
    { ...common, iSKUId: 21, iProductId: 2, bizProductId: 102, iQuantity: 12, iAuxUnitQuantity: 2 },
    { ...common, iSKUId: 31, iProductId: 3, bizProductId: 103, iQuantity: 0.6 },
  ]);
  // 24 + 12 + 0.6 = 36.6 units at 4.05 make 148.23; at 4.5 they make 164.70, which leaves 16.47
  // saved.
  expect([choice.problems(), choice.total(), choice.saved()]).toEqual([[], 148.23, 16.47]);
});

test.each<[what: string, change: (choice: PackageChoice) => void, problems: string[]]>([
  ['split over two flavours', (choice) => [set(choice, 11, 5), set(choice, 12, 7)], []],
  ['one flavour too many', (choice) => set(choice, 12, 3), ['茶 超出3']],
  ['too little', (choice) => [set(choice, 11, 5), set(choice, 31, 0.1)], ['茶 还需选择7', '坚果 还需选择0.2']],
  ['two cartons', (choice) => set(choice, 21, 2), ['酒 超出6']],
  [
    'nothing of a product',
    (choice) => [set(choice, 11, 0), choice.remove(skuOf(choice, 21))],
    ['茶 未选择商品', '酒 未选择商品'],
  ],
  ['fewer than the minimum', (choice) => [set(choice, 12, 3), choice.setCount(0)], ['低于最小起订套数']],
])('%s', (_what, change, problems) => {
  // Every case starts from one package with the first SKUs filled. Setting flavour 12 to 3
  // therefore comes on top of the 12 bottles of flavour 11, which gives 15 and an excess of 3.
  const choice = tea();
  change(choice);
  expect(choice.problems().map(({ product, text }) => [product, text].filter(Boolean).join(' '))).toEqual(problems);
});

test('what has been ordered begins as it was, also at another count, and comes back without the rest', () => {
  // One carton came with a bottle less.
  const choice = tea({ iGroupQuantity: 1, iMinOrderQuantity: 2 }, { 11: 9, 12: 3, 21: 5 });
  // Typed over on purpose: setCount goes back to the record of an ordered package, so the 24 must
  // give way to the 9.
  set(choice, 11, 24);
  choice.setCount(2);
  expect(quantities(choice)).toEqual([
    [11, 9],
    [12, 3],
    [21, 5],
  ]);
  expect(choice.lines()[0]).toMatchObject({ bizProductId: 201, saleOrgId: 8, salesOrgId: 8 });
  expect(choice.lines()[2]!.iAuxUnitQuantity).toBe(1);
  choice.remove(skuOf(choice, 12));
  set(choice, 21, 2);
  expect(choice.trimmed()).toMatchObject({
    id: 5,
    iGroupQuantity: 2,
    lsProes: [
      { oProduct: { id: 1, lsProductSkus: [{ id: 11, iQuantity: 9, iComPreGroupId: 5 }] } },
      { oProduct: { id: 2, lsProductSkus: [{ id: 21, iQuantity: 12, iAuxUnitQuantity: 2, iComPreGroupId: 5 }] } },
    ],
  });
});

test('half a carton in a package is typed by the piece', () => {
  const choice = tea({}, {});
  const [, wine] = choice.record.lsProes;
  // Half of a carton of 6. The choice is built anew below because the entry unit is settled in the
  // constructor.
  wine!.consumerSpending = 3;
  const { rules, quantity } = skuOf(new PackageChoice(choice.record, { openAuxUnit: true }), 21);
  expect([rules.entry, quantity]).toEqual(['main', { main: '3', aux: '0.5' }]);
});

test('only what has been chosen is ordered, the package counted last at the end', () => {
  const selection = new PackageSelection();
  const [first, second] = [tea(), tea({ id: 6, iOriginalMoney: 30 })];
  // Only flavour 12 stays chosen, with its starting quantity of 1; the proposed first SKUs are
  // dropped.
  selection.addSku(first, skuOf(first, 12));
  expect(quantities(first)).toEqual([[12, 1]]);
  selection.add(second);
  selection.setCount(first, 3);
  expect(selection.packages).toEqual([second, first]);
  // Three SKUs of the second package and four of the first make 7. The first now stands last, so
  // the list amount is 100 × 3.
  expect([selection.size, selection.listAmount()]).toEqual([7, 300]);
  expect(quantities(first)).toEqual([
    [11, 36],
    [12, 1],
    [21, 18],
    [31, 0.9],
  ]);

  for (const sku of second.chosen) selection.removeSku(second, sku);
  expect(selection.packages).toEqual([first]);
  selection.clear();
  expect([selection.size, selection.lines(), selection.total()]).toEqual([0, [], 0]);
  // The count of 3 outlives the clearing, so the first SKUs are filled for three packages again,
  // while flavour 12 stays out.
  selection.add(first);
  expect(quantities(first)).toEqual([
    [11, 36],
    [21, 18],
    [31, 0.9],
  ]);
});
