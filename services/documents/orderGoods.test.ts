/*
 * Checks how order lines are counted and grouped, with partial records cast to the full types.
 */
import { expect, test } from 'vitest';
import type { Order, OrderDetail } from '../../records/order';
import { countPieces, toEntries } from './orderGoods';

test('quantities add up as decimals; where a line has none, those of its SKUs count', () => {
  const oOrderDetails = [
    { iQuantity: 0.1, iAuxUnitQuantity: 1.5 },
    { iQuantity: '0.2', iAuxUnitQuantity: null },
    { iQuantity: 0, SkuSpecItems: [{ iQuantity: 2, iAuxUnitQuantity: 1 }, { iQuantity: 3 }] },
  ];
  // Pieces are 0.1 + 0.2 + 2 + 3; auxiliary units are 1.5 + 1, the missing ones counting as 0.
  expect(countPieces({ oOrderDetails } as Order)).toEqual({ pieces: 5.3, inAuxUnits: 2.5 });
});

// Without idKey the id is the key, so '1' and '2' stay apart despite the shared product 7.
test('each gift stands for itself, also where no client has given the lines keys', () => {
  const gifts = [1, 2].map((id) => ({ id, iProductId: 7, cOrderProductType: 'GIFT' })) as OrderDetail[];
  expect(toEntries(gifts)).toHaveLength(2);
});
