/*
 * Checks the functions that add, remove, scale and replace the lines of an order. The orders are
 * small literals with just the fields these functions read, and the functions change them in
 * place. What matters throughout is which lines and groups stay untouched beside those that
 * change.
 */
import { expect, test } from 'vitest';
import type { Order, OrderDetail } from '../../../records/order';
import type { PickedProduct } from '../../../services/pickers/products/pickProducts';
import type { EditedPackage } from '../subScreens';
import { addProducts, removeLines, replacePackage, setPackageCount } from './lineChanges';

const unit = (cName: string, unitPrecision: number, unitRoundType = 0) => ({ cName, unitPrecision, unitRoundType });

/**
 * Each line shares the same product and SKU unless `rest` says otherwise, so that a function going
 * by product instead of `idKey` would be caught.
 */
const line = (idKey: string, rest: Partial<OrderDetail> = {}) =>
  ({
    idKey,
    iProductId: 7,
    cOrderProductType: 'SALE',
    iQuantity: 2,
    oSKU: { id: 71, oProduct: { oUnit: unit('瓶', 0) } },
    ...rest,
  }) as OrderDetail;

const keys = ({ oOrderDetails }: Order) => oOrderDetails.map(({ idKey }) => idKey);

test('only the ticked lines go, whatever else there is of the same product', () => {
  const order = {
    oOrderDetails: [line('sale'), line('package', { iGroupIndex: 1 }), line('rebate', { cOrderProductType: 'REBATE' })],
  } as Order;
  expect(removeLines(order, new Set(['sale'])).map(({ idKey }) => idKey)).toEqual(['sale']);
  expect(keys(order)).toEqual(['package', 'rebate']);
  // Removing goods also marks the order's gifts to be found anew.
  expect(order.bClearGiveaway).toBe(true);
});

test('packages are counted again and again without a piece getting lost', () => {
  const box = { iConversionRate: 12, oUnit: unit('箱', 2) };
  const order = {
    oOrderDetailGroups: [{ index: 0 }, { index: 1, iComPromotionGroupId: 9, iGroupQuantity: 3 }],
    oOrderDetails: [
      line('a', {
        iGroupIndex: 1,
        iQuantity: 3,
        iAuxUnitQuantity: 0.25,
        oSKU: { id: 1, oProduct: { oUnit: unit('瓶', 0) }, oProductAuxUnit: box },
      }),
      line('b', { iGroupIndex: 1, iQuantity: '4.5', oSKU: { id: 2, oProduct: { oUnit: unit('千克', 2) } } }),
      line('c', { iQuantity: 5 }),
    ],
  } as Order;
  const quantities = () => order.oOrderDetails.map(({ iQuantity }) => Number(iQuantity));
  // Each step starts from the result of the one before. The 3 bottles for 3 sets become 7, 1 and
  // 2; the 4.5 kilograms become 10.5, 1.5 and 3. Line 'c' belongs to no package and keeps its 5.
  for (const count of [7, 1, 2]) setPackageCount(order, 1, count);
  expect(quantities()).toEqual([2, 3, 5]);
  // The boxes are rounded to their unit at every step, so errors can add up. The exact value is 2
  // / 12, and a difference below 0.05 is accepted.
  expect(Number(order.oOrderDetails[0]!.iAuxUnitQuantity)).toBeCloseTo(0.17, 1);
  expect(order.oOrderDetailGroups![1]!.iGroupQuantity).toBe(2);
});

test('picked products become lines; gifts added by hand share one group', () => {
  const order = {
    dSendDate: '2026-12-28',
    oOrderDetails: [line('a', { dSendDate: '2026-12-24' })],
    oOrderDetailGroups: [{ index: 0 }],
  } as Order;
  const gift = { cOrderProductType: 'GIFT', bUserAddGiveaway: true } as const;
  const product: PickedProduct = {
    iProductId: 7,
    bizId: 11,
    bizProductId: 70,
    cName: '矿泉水',
    cCode: 'KQ',
    oUnit: unit('瓶', 0),
    salesOrgId: 110,
    lsProductSkus: [
      { id: 71, cCode: 'KQ-1', iQuantity: '24', iAuxUnitQuantity: '2' },
      { id: 72, iQuantity: '1', ...gift },
    ],
  };
  addProducts(order, [product]);
  // `saleOrgId` goes before `salesOrgId`, which is why this gift ends up with 120 although the
  // product still carries 110.
  addProducts(order, [{ ...product, saleOrgId: 120, lsProductSkus: [{ id: 73, iQuantity: '1', ...gift }] }]);
  const [old, sale, ...gifts] = order.oOrderDetails;
  // The order's day is filled in just where a line has none: the old line keeps the 24th, the new
  // ones get the 28th.
  expect(old!.dSendDate).toBe('2026-12-24');
  expect(sale).toMatchObject({
    cOrderProductType: 'SALE',
    iSKUId: 71,
    iProductId: 7,
    cProductName: '矿泉水',
    cProductCode: 'KQ',
    cSkuCode: 'KQ-1',
    cProductUnitName: '瓶',
    iQuantity: 24,
    iAuxUnitQuantity: 2,
    salesOrgId: 110,
    saleOrgId: 110,
    dSendDate: '2026-12-28',
    oSKU: { id: 71, oProduct: { oUnit: { cName: '瓶' } } },
  });
  expect(gifts.map(({ salesOrgId, ...one }) => [one.cOrderProductType, one.iGroupIndex, salesOrgId])).toEqual([
    ['GIFT', 2, 110],
    ['GIFT', 2, 120],
  ]);
  // The new group's index is the number of groups plus one, here 1 + 1 = 2. The second call finds
  // that group by its flag and adds no other.
  expect(order.oOrderDetailGroups).toEqual([
    { index: 0 },
    { index: 2, bUserAddGiveawayGroup: true, cApportionName: '手工赠品' },
  ]);
  // Two of the lines were picked as the same product, yet all four need keys of their own, because
  // lines are found by `idKey`.
  expect(new Set(keys(order)).size).toBe(4);
});

test('a package put together anew takes the place of its lines, and of no others', () => {
  const order = {
    oOrderDetails: [
      line('a', { iGroupIndex: 1, iSKUId: 72, cMemo: '易碎', oOrderDetailDefine: { id: 5, define1: '急' } }),
      line('b', { iGroupIndex: 2 }),
      line('c'),
    ],
    oOrderDetailGroups: [
      { index: 1, iComPromotionGroupId: 8, iGroupQuantity: 1 },
      { index: 2, iComPromotionGroupId: 8, iGroupQuantity: 1 },
    ],
  } as Order;
  const product = { id: 7, bizId: 11, bizProductId: 70, saleOrgId: 110, cName: '矿泉水' };
  const edited: EditedPackage = {
    id: 8,
    iGroupQuantity: 3,
    lsProes: [{ oProduct: { ...product, lsProductSkus: [{ id: 72, iQuantity: 6, fSalePrice: 1.1 }] } }],
  };
  // Both groups hold package 8, so its id alone does not decide. Line 'a' stands in group 1, and
  // that settles which one is replaced.
  replacePackage(order, 'a', edited);
  // The lines of other groups keep their order and move up; the new ones are put at the end.
  expect(keys(order).slice(0, 2)).toEqual(['b', 'c']);
  // Quantity and price come from the edited package, the remark and the defines from the old line
  // with the same SKU. The sum must be exactly 6.6, where plain floating point makes 6 × 1.1 =
  // 6.6000000000000005.
  expect(order.oOrderDetails.slice(2)).toMatchObject([
    {
      iSKUId: 72,
      iGroupIndex: 1,
      iQuantity: 6,
      fSalePayMoney: 6.6,
      saleOrgId: 110,
      salesOrgId: 110,
      cMemo: '易碎',
      oOrderDetailDefine: { define1: '急' },
    },
  ]);
  // `toMatchObject` lets extra fields pass, so it needs a check of its own that the old record's
  // id was not carried over.
  expect(order.oOrderDetails.at(-1)!.oOrderDetailDefine).not.toHaveProperty('id');
  expect(order.oOrderDetailGroups!.map(({ iGroupQuantity }) => iGroupQuantity)).toEqual([3, 1]);
});
