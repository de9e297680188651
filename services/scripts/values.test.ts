/*
 * Checks the value helpers with records, JSON text, paths, dates and plain objects in place of
 * input elements.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { checkUnitPrecise, createObjByArray, dateSuppleZero, getObjKeys, objToArray, unitPrecise } from './values';

afterEach(() => vi.restoreAllMocks());

test('the values of a record, given as such or as JSON', () => {
  expect([{ a: 1, b: 2 }, '{"a":1,"b":2}'].map(objToArray)).toEqual([
    [1, 2],
    [1, 2],
  ]);
  expect([null, '', {}].map(objToArray)).toEqual([[], [], []]);
  // An empty record gives a lone comma, an absent one an empty text.
  expect([{ a: 1, b: 2 }, '{"a":1,"b":2}', {}, '{}', undefined].map(getObjKeys)).toEqual([
    ',1,2,',
    ',1,2,',
    ',',
    ',',
    '',
  ]);
});

test('a value is set at a path that grows as needed', () => {
  const target = { order: { no: 'A1' } };
  createObjByArray(target, 'order,agent', 'name', '李');
  createObjByArray(target, ['order', 'agent'], 'id', 7);
  // An empty path returns before anything is written, so `lost` must not appear.
  createObjByArray(target, '', 'lost', true);
  expect(target).toEqual({ order: { no: 'A1', agent: { name: '李', id: 7 } } });
});

test.each([
  ['2020-6-9', '2020-06-09'],
  ['2020-12-9', '2020-12-09'],
  ['2020-6-19', '2020-06-19'],
  ['2020/6/9', '2020/6/9'],
])('a phone that writes %s shows %s', (written, shown) => {
  // The form depends on the device's locale, so it is fixed here. In '2020-12-9' the 1 is left
  // alone because a digit follows it; only the 9 gets a zero.
  vi.spyOn(Date.prototype, 'toLocaleDateString').mockReturnValue(written);
  expect(dateSuppleZero(new Date())).toBe(shown);
});

test('an input is held to the unit it carries', () => {
  const input = (value: string, dataset: Record<string, string>) => ({ value, dataset }) as unknown as HTMLInputElement;
  const whole = { unitprecision: '0', unitroundtype: '1' };
  expect(checkUnitPrecise(input('2.7', whole))).toBe(false);
  expect(unitPrecise(input('2.7', whole))).toBe('2');
  expect(unitPrecise(input('.', whole))).toBe('');
  // With an empty precision the text keeps even its last zero.
  expect(unitPrecise(input('2.70', { unitprecision: '', unitroundtype: '1' }))).toBe('2.70');
});
