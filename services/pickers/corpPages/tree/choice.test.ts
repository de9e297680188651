/*
 * Checks a choice all the way round: server data read into a tree, ticks set and removed, the
 * result written, and an earlier result read back as ticks. The two sample trees cover both sets
 * of field names.
 */
import { describe, expect, test } from 'vitest';
import { flatten } from '../../../ui/tree';
import { type Item, NONE, readSelected, readTree, tick, toResult } from './choice';

/**
 * Node 12 has no code, which leaves the gap in "A1,,B" below.
 */
const categories = [
  {
    id: 1,
    code: 'A',
    name: '流通渠道',
    iDepth: 1,
    subNodes: [
      { id: 11, code: 'A1', name: '便利店', iDepth: 2 },
      { id: 12, name: '批发部', iDepth: 2 },
    ],
  },
  { id: 2, code: 'B', name: '团购客户', iDepth: 1 },
];
/**
 * Three levels deep, so that a depth limit of 2 has something to cut off.
 */
const classes = [
  {
    id: 5,
    cName: '酒水',
    cCode: 'FL5',
    iDepth: 1,
    iStatus: 1,
    lsChildClass: [
      {
        id: 6,
        cName: '白酒',
        iDepth: 2,
        iStatus: 0,
        lsChildClass: [{ id: 7, cName: '酱香型', iDepth: 3, iStatus: 1 }],
      },
    ],
  },
];

describe('what an opener hands over as chosen', () => {
  const tree = readTree({ type: 'agentType' }, categories);
  // The tree order is 12, 2, yet reading `data` back gives 2, 12: it is an object keyed by id, and
  // integer keys are enumerated in ascending order.
  const result = toResult({ type: 'agentType' }, tree, new Set(['12', '2']));

  // A choice of none holds an id of null, so the record itself is turned into text, which fails
  // the test for digits. The empty text is no JSON and gives an empty set too.
  test.each<[string, unknown, string[]]>([
    ['one id', { id: 3 }, ['3']],
    ['several ids', { id: '3,7' }, ['3', '7']],
    ['an earlier result', result.data, ['2', '12']],
    ['a choice of none', toResult({}, tree, new Set([NONE])).data, []],
    ['an empty field', { id: '' }, []],
    ['an empty text', '', []],
    ['nothing', undefined, []],
  ])('%s', (_, selected, ids) => {
    expect([...readSelected(selected)]).toEqual(ids);
  });
});

describe('ticking', () => {
  test.each<[string, string[], string, boolean, string[]]>([
    ['a single choice replaces the one before it', ['1'], '2', true, ['2']],
    ['a tap on the present choice takes it back', ['1'], '1', true, []],
    ['several stay side by side', ['1'], '2', false, ['1', '2']],
    ['none takes the place of all', ['1', '2'], NONE, false, [NONE]],
    ['a node takes the place of none', [NONE], '2', false, ['2']],
  ])('%s', (_, before, id, isSingle, after) => {
    // Spreading the set compares the order as well: a new tick goes behind those before it.
    expect([...tick(new Set(before), id, isSingle)]).toEqual(after);
  });
});

describe('the result', () => {
  const ask = (type: string, data: object[], ...ids: string[]) => {
    const query = { type, key: 'field' };
    // `data` is JSON text and is parsed before comparing. Fields that were undefined, such as the
    // code of node 12, are gone from it.
    const { data: json, ...result } = toResult(query, readTree(query, data as Item[]), new Set(ids));
    return { ...result, data: JSON.parse(json) };
  };

  test('names the chosen nodes in the order of the tree', () => {
    // Ticked as 2, 12, 11 but expected as 11, 12, 2: the result follows the tree, not the order of
    // the taps.
    expect(ask('agentType', categories, '2', '12', '11')).toEqual({
      key: 'field',
      type: 'agentType',
      id: '11,12,2',
      code: 'A1,,B',
      name: '便利店,批发部,团购客户',
      data: {
        11: { id: 11, code: 'A1', name: '便利店', depth: 2 },
        12: { id: 12, name: '批发部', depth: 2 },
        2: { id: 2, code: 'B', name: '团购客户', depth: 1 },
      },
    });
  });

  test('of a product class has its status and no code', () => {
    // `toMatchObject` compares just the fields listed here; the `code` of a product class is left
    // undefined and joins to an empty text.
    expect(ask('productClass', classes, '6')).toMatchObject({
      code: '',
      name: '白酒',
      data: { 6: { id: 6, name: '白酒', depth: 2, status: 0 } },
    });
  });

  test('of nothing is empty, of "无" is not a number', () => {
    expect(ask('agentType', categories)).toMatchObject({ id: '', code: '', name: '', data: {} });
    // The id is the text "NaN", while the record under that key holds nulls, which JSON can carry.
    expect(ask('agentType', categories, NONE)).toMatchObject({
      id: 'NaN',
      name: '',
      data: { NaN: { id: null, depth: null, status: null } },
    });
  });
});

// Depth 2 drops the class at depth 3, and -1 means no limit. For `agentType` the limit is ignored:
// nodes 11 and 12 stay although they lie at depth 2.
test.each([
  ['productClass', classes, 2, ['酒水', '白酒']],
  ['productClass', classes, -1, ['酒水', '白酒', '酱香型']],
  ['agentType', categories, 1, ['流通渠道', '便利店', '批发部', '团购客户']],
])('the tree of a %s down to depth %s', (type, data, maxDepth, names) => {
  expect(flatten(readTree({ type, maxDepth }, data as Item[])).map(({ name }) => name)).toEqual(names);
});
