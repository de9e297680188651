/*
 * Checks what `extend` copies, overwrites and leaves alone, in deep and shallow merges.
 */
import { expect, test } from 'vitest';
import { extend } from './utils';

test('a deep merge copies what is nested and keeps what has no new value', () => {
  const source: { lines: object[]; unit: object; price?: number; note: string | null } = {
    lines: [{ id: 1 }],
    unit: { name: '箱' },
    price: undefined,
    note: null,
  };
  const merged = extend(true, { unit: { rate: 12 }, price: 5, note: '急' }, null, source);
  expect(merged).toEqual({ lines: [{ id: 1 }], unit: { name: '箱', rate: 12 }, price: 5, note: null });
  // A deep merge rebuilds nested lists and records, so changing the result leaves the source as it
  // was.
  expect(merged.lines[0]).not.toBe(source.lines[0]);
  expect(extend({}, source)).toHaveProperty('lines', source.lines);
  expect(extend(true, [], [1, [2]])).toEqual([1, [2]]);
});

test('a merge never reaches the objects outside of its target', () => {
  // `JSON.parse` makes `__proto__` an own key that the merge loop meets; an object literal would
  // set the prototype instead.
  extend(true, {}, JSON.parse('{"__proto__": {"isAdmin": true}}'));
  expect(({} as { isAdmin?: boolean }).isAdmin).toBeUndefined();
});
