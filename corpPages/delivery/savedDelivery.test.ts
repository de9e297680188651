/*
 * Tests how a new delivery whose answer got lost is found again among stored ones, and how a
 * rewritten delivery takes over the ids of the saved one. Both work on small deliveries built from
 * tuples of goods, quantity and key.
 */
import { expect, test } from 'vitest';
import type { Delivery } from '../../records/delivery';
import { inPlaceOf, recognise } from './savedDelivery';

const delivery = (cDeliveryNo: string, ...lines: [sku: number, quantity: number | string, key?: string][]) =>
  ({
    cDeliveryNo,
    oDeliveryDetails: lines.map(([iSKUId, iSendQuantity, idKey]) => ({ iSKUId, iSendQuantity, idKey })),
  }) as Delivery;

/**
 * The line with quantity 0 doesn't count and '2.50' is read as 2.5, so these goods compare as 1:10
 * and 3:2.5, in whatever order the lines stand.
 */
const sent = delivery('', [1, '10', 'a'], [2, 0, 'b'], [3, '2.50', 'c']);
/**
 * Shares key 'c' but not the goods. The key decides, even though `without` stands before it in the
 * list.
 */
const changed = delivery('OWN', [3, 7, 'c']);
const without = delivery('NEW', [3, 2.5], [1, 10]);
const other = delivery('NEW', [1, 10, 'x'], [3, 2.5, 'y']);

test.each([
  ['its own keys', [without, changed], true, { delivery: changed, isSure: true }],
  ['the same goods without keys', [without], true, { delivery: without, isSure: true }],
  ['the same goods, which may have been there before', [without], false, { delivery: without, isSure: false }],
  ['the same goods with keys of somebody else', [other], true, { delivery: other, isSure: false }],
  ['no other goods', [delivery('NEW', [1, 10])], true, undefined],
])('a new delivery is recognised by %s', (_, stored, areNew, found) => {
  expect(recognise(sent, stored, areNew)).toEqual(found);
});

test.each([
  ['its key', ['a', 'b', 'c'], [12, 13, undefined]],
  ['its goods where there are no keys', ['', '', ''], [11, 12, undefined]],
])('what a saved delivery has already is known by %s, each line and file once', (_, [first, second, third], ids) => {
  // Goods 1 has two lines, with ids 11 and 12. Without keys the written lines of goods 1 take
  // these in turn; with keys 'b' and 'c' they take 12 and 13, though 13 held other goods.
  const saved = delivery('OWN', [1, 1, first], [1, 2, second], [2, 3, third]);
  for (const [index, line] of saved.oDeliveryDetails.entries()) line.id = 11 + index;
  const oAttachments = [
    { id: 21, fileName: 'gone.png' },
    { id: 22, fileName: 'kept.png' },
  ];
  const written = {
    ...delivery('', [1, 2, 'b'], [1, 3, 'c'], [3, 4, 'd']),
    oAttachments: [{ cFileName: 'kept.png' }, { cFileName: 'new.png' }, {}],
  };
  const changed = inPlaceOf({ ...saved, oAttachments }, written);
  expect(changed.oDeliveryDetails.map(({ id }) => id)).toEqual(ids);
  expect(changed.oAttachments!.map(({ id }) => id)).toEqual([22, undefined, undefined]);
  expect(inPlaceOf(saved, written).oAttachments).toEqual(written.oAttachments);
});
