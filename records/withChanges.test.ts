import { expect, test } from 'vitest';
import { withChanges } from './withChanges';

interface Fields {
  name?: string;
  line?: number | string;
  ids?: number[];
  level?: { id: number; name: string; code?: string } | null;
  address?: { city?: string; street?: string } | null;
}

test.each<[string, Fields, Partial<Fields>, Fields]>([
  ['what nobody touched is as it is now', { name: '百味源', line: 5 }, {}, { name: '百味源', line: 5 }],
  ['a number as it was typed', { line: 5 }, { line: '80' }, { line: '80' }],
  ['an emptied field', { name: '百味源', line: 5 }, { name: '', line: undefined }, { name: '', line: undefined }],
  ['a list as a whole', { ids: [1, 2] }, { ids: [3] }, { ids: [3] }],
  [
    'something that was chosen, as a whole',
    { level: { id: 1, name: '金牌', code: 'J' } },
    { level: { id: 2, name: '银牌' } },
    { level: { id: 2, name: '银牌' } },
  ],
  ['nothing chosen any more', { level: { id: 1, name: '金牌' } }, { level: null }, { level: null }],
  [
    'a single field of a part',
    { address: { city: '杭州市', street: '文一路1号' } },
    { address: { street: '' } },
    { address: { city: '杭州市', street: '' } },
  ],
  ['a part that wasn’t there', { address: null }, { address: { city: '杭州市' } }, { address: { city: '杭州市' } }],
])('a record keeps %s', (_, record, changes, changed) => {
  expect(withChanges(record, changes, ['address'])).toEqual(changed);
});
