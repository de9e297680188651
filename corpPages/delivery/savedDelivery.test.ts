import { expect, test } from 'vitest';
import type { Delivery } from '../../records/delivery';
import { recognise } from './savedDelivery';

const delivery = (cDeliveryNo: string, ...lines: [sku: number, quantity: number | string, key?: string][]) =>
  ({
    cDeliveryNo,
    oDeliveryDetails: lines.map(([iSKUId, iSendQuantity, idKey]) => ({ iSKUId, iSendQuantity, idKey })),
  }) as Delivery;

const sent = delivery('', [1, '10', 'a'], [2, 0, 'b'], [3, '2.50', 'c']);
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
