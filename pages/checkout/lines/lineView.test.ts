/*
 * Runs formatDetailData on one order that mixes suppliers, groups and kinds of line, and compares
 * the resulting order of keys. Everything is checked in a single pass, so a line added to the
 * sample shifts the expected lists.
 */
import { expect, test } from 'vitest';
import type { Order, OrderDetail } from '../../../records/order';
import type { LineEntry } from '../../../services/documents/orderGoods';
import { formatDetailData } from './lineView';

/**
 * The defaults make a named sale line of product 7 from supplier 1; each sample overrides only
 * what sets it apart.
 */
const line = (idKey: string, rest: Partial<OrderDetail> = {}) =>
  ({ idKey, iProductId: 7, bizId: 1, cProductName: '矿泉水', cOrderProductType: 'SALE', ...rest }) as OrderDetail;

/**
 * Shortens entries to texts such as 'sale: red,blue', which shows kind, grouping and order at
 * once.
 */
const keysIn = (entries: LineEntry[]) =>
  entries.map(({ kind, lines }) => `${kind}: ${lines.map(({ idKey }) => idKey).join()}`);

test('lines stand by supplier, in their packages, product by product; gifts come last', () => {
  const order = {
    oOrderBizGroups: [{ bizId: 1 }, { bizId: 2 }],
    oOrderDetailGroups: [{ index: 0 }, { index: 1, iComPromotionGroupId: 9 }, { index: 2 }],
    oOrderDetails: [
      line('gift', { cOrderProductType: 'GIFT', iGroupIndex: 2 }),
      line('red'),
      line('other', { iProductId: 8 }),
      line('blue'),
      line('packed', { iGroupIndex: 1 }),
      line('packedGift', { iGroupIndex: 1, cOrderProductType: 'GIFT' }),
      line('promoted', { iGroupIndex: 2 }),
      line('byHand', { cOrderProductType: 'GIFT', bUserAddGiveaway: true }),
      line('rebate', { cOrderProductType: 'REBATE' }),
      line('elsewhere', { bizId: 2 }),
      line('unpriced', { cProductName: undefined }),
      line('stray', { bizId: 3 }),
    ],
  } as unknown as Order;
  // Passing true acts for the company, so byHand stays a handGift; otherwise it would be listed as
  // a gift.
  const view = formatDetailData(order, true);
  // Here stray, whose supplier 3 is not in the order, joins the first supplier, and unpriced is
  // missing because it has no name. The same product stands apart as promoted, since that line
  // belongs to group 2.
  expect(view.map(({ entries }) => keysIn(entries))).toEqual([
    ['sale: red,blue,stray', 'sale: other', 'sale: promoted', 'rebate: rebate', 'handGift: byHand', 'gift: gift'],
    ['sale: elsewhere'],
  ]);
  // Only group 1 has an iComPromotionGroupId and becomes a package; group 2 does not, and its
  // lines stand among the others.
  expect(view[0]!.packages.map(({ group, entries }) => [group.index, ...keysIn(entries)])).toEqual([
    [1, 'sale: packed', 'gift: packedGift'],
  ]);
});
