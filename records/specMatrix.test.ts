/*
 * Plays through choosing a SKU by its specifications: what is chosen at first, what a tap changes,
 * which items stay open and which SKU results. A choice maps a group's id to one item's id, and
 * the cases share two groups and three SKUs.
 */
import { expect, test } from 'vitest';
import type { ProductSku, SpecGroup } from './product';
import { firstChoice, skuOf, skusWith, toggleItem } from './specMatrix';

const group = (id: number, ...items: number[]): SpecGroup => ({
  id,
  cName: `${id}`,
  lsSpecItem: items.map((item) => ({ id: item, cSpecItemName: `${item}` })),
});
const sku = (id: number, speciIds: string): ProductSku => ({ id, speciIds });

const colour = group(10, 1, 2);
const size = group(20, 3, 4);
/**
 * No SKU joins 1 with 4. The second one lists its items in another order and with an empty piece,
 * which mustn't matter.
 */
const skus = [sku(100, '1;3'), sku(101, '3;;2'), sku(102, '2;4')];

test.each<[string, Record<number, number>, number[]]>([
  ['nothing', {}, [1, 2, 3, 4]],
  ['the first colour', { 10: 1 }, [1, 2, 3]],
  ['the second colour', { 10: 2 }, [1, 2, 3, 4]],
  ['the second size', { 20: 4 }, [2, 3, 4]],
  ['both', { 10: 1, 20: 3 }, [1, 2, 3]],
])('with %s chosen only what goes with it can be chosen', (_, choice, expected) => {
  // A candidate replaces its own group's choice before SKUs are sought. With colour 1 chosen,
  // colour 2 therefore stays open through SKU 101, while size 4 closes.
  const open = [colour, size].flatMap(({ id, lsSpecItem }) =>
    lsSpecItem.filter((item) => skusWith(skus, choice, id, item.id).length > 0).map((item) => item.id),
  );
  expect(open).toEqual(expected);
});

test.each<[Record<number, number>, number | undefined]>([
  [{ 10: 2, 20: 3 }, 101],
  [{ 10: 1, 20: 4 }, undefined],
  [{ 10: 1 }, undefined],
])('%j leads to SKU %s', (choice, id) => {
  expect(skuOf(skus, [colour, size], choice)?.id).toBe(id);
});

test('without specifications it is the first SKU', () => {
  expect(skuOf([sku(7, '')], [], {})?.id).toBe(7);
  expect(skuOf([], [], {})).toBeUndefined();
});

test('a tap chooses in place of another, and a second one gives up', () => {
  const first = toggleItem({ 20: 3 }, 10, 1);
  expect(toggleItem(first, 10, 2)).toEqual({ 10: 2, 20: 3 });
  expect(toggleItem(first, 10, 1)).toEqual({ 20: 3 });
});

test('what is chosen from the start', () => {
  expect(firstChoice([colour, size])).toEqual({});
  expect(firstChoice([colour, size], '4;2')).toEqual({ 10: 2, 20: 4 });
  // Every group has a single item, so both are chosen without a SKU being named.
  expect(firstChoice([group(10, 1), group(20, 3)])).toEqual({ 10: 1, 20: 3 });
});
