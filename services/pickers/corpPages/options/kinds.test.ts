/*
 * Checks the helpers that turn server replies into rows, query values into ticks, and chosen rows
 * into the result handed back. The cases run plain data through toRows and toTicks and compare
 * what comes out of oneChoice and severalChoices, with no screen involved.
 */
import { describe, expect, test } from 'vitest';
import { type Item, type Option, oneChoice, severalChoices, toRows, toTicks } from './kinds';

/**
 * The id 37 contains both 3 and 7, so matching ids by part of their text instead of as a whole
 * would show up in the test of several choices.
 */
const stocks = [
  { id: 3, code: 'CK03', name: '中心仓' },
  { id: 7, code: 'CK07', name: '保税仓' },
  { id: 37, code: 'CK37', name: '前置仓' },
  { id: 9, code: 'CK09', name: '自提点' },
];

describe('one choice', () => {
  // The kinds differ in what they keep: payway drops its id, a val of 0 still becomes the id '0',
  // and productUnit packs its rounding into ext as JSON where productAuxUnit leaves ext empty.
  test.each<[string, unknown, Option & { ext?: string }]>([
    ['stocks', stocks, { code: 'CK03', text: '中心仓', id: '3' }],
    ['payway', [{ cCode: 'ONLINE', cName: '在线支付', id: 5 }], { code: 'ONLINE', text: '在线支付' }],
    ['productTemplate', [{ id: 4, cName: '颜色+尺码', code: 'X' }], { text: '颜色+尺码', id: '4' }],
    ['productUnitRoundType', [{ val: 0, name: '四舍五入' }], { text: '四舍五入', id: '0' }],
    [
      'productUnit',
      [{ id: 2, name: '公斤', unitPrecision: 2, unitRoundType: 0 }],
      { text: '公斤', id: '2', ext: '{"unitPrecision":2,"unitRoundType":0}' },
    ],
    ['productAuxUnit', [{ id: 2, name: '箱', unitPrecision: 2 }], { text: '箱', id: '2' }],
    ['expenseType', { types: [{ id: 8, name: '陈列费' }] }, { text: '陈列费', id: '8' }],
    [
      'salesman',
      { content: [{ id: 1, code: 'YW1', fullName: '何俊杰', mobile: '135' }] },
      { code: 'YW1', text: '何俊杰;135;\n', id: '1' },
    ],
  ])('%s hands back the fields it has', (type, data, option) => {
    // Each case lists only what is special to it; an empty ext and the type are filled in here.
    expect(oneChoice(type, toRows(type, data)[0]!)).toEqual({ ext: '', ...option, type });
  });
});

test.each([
  ['stocks', undefined],
  ['stocks', { content: [] }],
  ['expenseType', null],
  ['salesman', { content: 'none' }],
  ['unheard of', [{ id: 1 }]],
])('%s without a list has no rows', (type, data) => {
  expect(toRows(type, data)).toEqual([]);
});

test('several choices come in the order of the list, whatever was ticked first', () => {
  // The ticks go from 3,7 to 7 and then to 7,9. The stock with id 9 is last in the list as well,
  // so id, text and data all follow that order.
  const ticks = toTicks({ id: '3,7' });
  ticks.delete('3');
  ticks.add('9');
  const { id, text, data, multi } = severalChoices('stocks', toRows('stocks', stocks as Item[]), ticks);
  expect({ id, text, multi }).toEqual({ id: '7,9', text: '保税仓,自提点', multi: true });
  expect(data).toEqual([
    { code: 'CK07', text: '保税仓', id: '7' },
    { code: 'CK09', text: '自提点', id: '9' },
  ]);
});

// Ids are read from an object's id and become strings; an empty id, a bare number or nothing at
// all ticks nothing.
test.each([
  [{ id: 3 }, ['3']],
  [{ id: '' }, []],
  [7, []],
  [undefined, []],
])('%j ticks %j', (selectValue, ids) => {
  expect([...toTicks(selectValue)]).toEqual(ids);
});
