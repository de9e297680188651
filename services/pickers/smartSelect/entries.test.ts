/*
 * Checks how replies of different shapes become rows: which records count, where their values come
 * from, how banks are sorted and which entry is ticked. The address decides some of this, so the
 * same data are tried under several.
 */
import { expect, test } from 'vitest';
import { router } from '../../../app/router';
import { DEFAULT_BANK, type SmartSelectQuery, toEntries } from './entries';

const complete = (address: string) => (address.startsWith('http') ? address : `https://static/${address}`);
/**
 * The last way has an empty list of children and must count as a leaf, like those that have no
 * such list.
 */
const ways = [
  { id: 1, name: '现金' },
  {
    id: 2,
    name: '银行',
    oSubNodes: [
      { id: 3, name: '对公转账' },
      { id: 4, name: '票据', oSubNodes: [{ id: 5, name: '支票' }] },
    ],
  },
  { id: 6, name: '月结', oSubNodes: [] },
];

// The settlement address descends to 1, 3, 5 and 6; under any other address the same records stay
// 1, 2 and 6. A record without the asked field falls back to its id, as the second one with "2".
test.each<[string, string, unknown, SmartSelectQuery, string[]]>([
  [
    'a forest of settlement ways gives its leaves',
    router.HTTP_BASE_GETSETTLEMENTWAYLIST,
    ways,
    {},
    ['1', '3', '5', '6'],
  ],
  ['any other list is flat', 'm/list', ways, {}, ['1', '2', '6']],
  ['a field of the reply may hold the list', 'm/list', { content: ways }, { entity: 'content' }, ['1', '2', '6']],
  [
    'a value may come from another field',
    'm/list',
    [{ id: 1, code: 'A' }, { id: 2 }],
    { fieldValue: 'code' },
    ['A', '2'],
  ],
  ['a reply without a list has no rows', 'm/list', { content: null }, { entity: 'content' }, []],
])('%s', (_, url, data, query, values) => {
  expect(toEntries(data, url, query, complete).map(({ value }) => value)).toEqual(values);
});

// Bank 3 has a full address and moves to the front, bank 1 gets its relative one completed, and
// bank 2 receives the default picture.
test('banks with a logo of their own site come first, and none is without a picture', () => {
  const banks = [{ id: 1, cPhoneImage: 'b.png' }, { id: 2 }, { id: 3, cPhoneImage: 'https://bank/c.png' }];
  expect(toEntries(banks, router.HTTP_BASE_GETBANKS, {}, complete).map(({ cPhoneImage }) => cPhoneImage)).toEqual([
    'https://bank/c.png',
    'https://static/b.png',
    DEFAULT_BANK,
  ]);
});

// The ids and codes are crossed on purpose: "7" is the id of the first record and the code of the
// second, and only the first may be ticked. The text also has to match an id that is a number.
test('the present choice is known by its id, whatever its value is', () => {
  const entries = toEntries(
    [
      { id: 7, code: '8' },
      { id: 8, code: '7' },
    ],
    'm/list',
    { fieldValue: 'code', selectValue: '7' },
    complete,
  );
  expect(entries.map(({ checked }) => checked)).toEqual([true, false]);
});
