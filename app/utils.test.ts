/*
 * Pins down the edge cases of the small helpers for addresses, records, keys and JSON texts. Each
 * row of a table runs as a test of its own, so a failure names its input.
 */
import { expect, test } from 'vitest';
import { combine, getGUID, getUrlParam, isPlainObject, parseJson } from './utils';

// Names match in any letter case, values come back undecoded, and a name without an equals sign
// gives an empty text.
test.each([
  ['OPENID', 'https://shop.example/?openid=x&b=1', 'x'],
  ['b', 'openid=x&b=a%20b==', 'a%20b=='],
  ['next', 'https://shop.example/?next=/a?b=1&c', '/a?b=1'],
  ['c', 'https://shop.example/?next=/a?b=1&c', ''],
])('the parameter %s of %s is "%s"', (name, url, value) => {
  expect(getUrlParam(name, url)).toBe(value);
});

test('plain records', () => {
  expect([{}, Object.create(null), { a: 1 }].every(isPlainObject)).toBe(true);
  expect([null, undefined, 1, 'a', [], new Date(), () => 1].some(isPlainObject)).toBe(false);
});

test('keys of lines made at once all differ', () => {
  // So many keys in one go share milliseconds, so the clock alone couldn't keep them apart.
  const ids = Array.from({ length: 5000 }, getGUID);
  expect(new Set(ids).size).toBe(ids.length);
  expect(ids.every((id) => /^\d{9}-\d{5}$/.test(id))).toBe(true);
});

test('a JSON text may hold raw line breaks, in its strings and between them', () => {
  expect(parseJson('{\n  "title": "第一行\r\n第\\"二\\"行",\n  "amount": 5\n}')).toEqual({
    title: '第一行\r\n第"二"行',
    amount: 5,
  });
  // Valid JSON that isn't a record gives nothing, just like broken text.
  expect(['', '订单已确认', '[1]', '12', 'null', '{"a":', undefined].some(parseJson)).toBe(false);
});

// In the last row the base brings its own slash, and the further parts then follow without one: b
// and c become bc.
test.each([
  [['a/', 'b'], 'a/b'],
  [['a', '/b'], 'a/b'],
  [['a', 'b', 'c'], 'a/b/c'],
  [['a/', 'b', 'c'], 'a/bc'],
])('%j makes %s', ([base, path, ...further], address) => {
  expect(combine(base, path, ...further)).toBe(address);
});
