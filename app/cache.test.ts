import { expect, test } from 'vitest';
import { cache } from './cache';

test('several entries go at once, and all at logout', () => {
  for (const key of ['address', 'invoice', ' invoice', ',order', 'order', 'get']) cache.set(key, key);
  cache.del('address,invoice,missing');
  cache.del(',order');
  expect(['address', 'invoice', ' invoice', ',order', 'order', 'get'].map((key) => cache.get(key))).toEqual([
    undefined,
    undefined,
    ' invoice',
    undefined,
    'order',
    'get',
  ]);
  cache.clear();
  expect(cache.get('order')).toBeUndefined();
});
