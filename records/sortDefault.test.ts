/*
 * With B and C both default, C alone moves, within the same array; undefined is handed back.
 */
import { expect, test } from 'vitest';
import { sortDefault } from './sortDefault';

test('the last default entry comes first, in the same list', () => {
  const list = [{ id: 'A' }, { id: 'B', isDefault: true }, { id: 'C', isDefault: true }];
  expect(sortDefault(list)).toBe(list);
  expect(list.map(({ id }) => id)).toEqual(['C', 'A', 'B']);
  expect(sortDefault(undefined)).toBeUndefined();
});
