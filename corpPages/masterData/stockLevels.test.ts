/*
 * Checks that a new stock figure replaces the one a warehouse had, or is added at the end if it
 * had none.
 */
import { expect, test } from 'vitest';
import { levelOf, withInventory } from './stockLevels';

test('what lies in a warehouse is changed, or counted for the first time', () => {
  const north = {
    iStockId: 1,
    oStock: { cName: '北仓' },
    iInventory: 50,
    iUsedInventory: 20,
    iNotUsedInventory: 30,
  };
  const changed = withInventory([north], levelOf([north], 1), 15);
  // 15 in stock less 20 taken by orders is -5: the shortage stays negative and is not cut off at
  // 0.
  expect(changed).toEqual([{ ...north, iInventory: 15, iNotUsedInventory: -5 }]);
  const south = levelOf([north], 2, '南仓');
  expect(withInventory([north], south, 8)).toEqual([
    north,
    { iStockId: 2, oStock: { cName: '南仓' }, iInventory: 8, iUsedInventory: 0, iNotUsedInventory: 8 },
  ]);
});
