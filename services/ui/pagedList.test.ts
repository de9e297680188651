import { expect, test } from 'vitest';
import { type ListPage, PagedList } from './pagedList';

/** A list whose pages arrive when the test says so. */
function slowList() {
  const asked: { page: number; answer: (reply?: ListPage<string>) => void }[] = [];
  const fetchPage = (page: number) =>
    new Promise<ListPage<string> | undefined>((answer) => {
      asked.push({ page, answer });
    });
  const list = new PagedList(fetchPage, () => {});
  const reply = async (rows?: string, total = 4, hidden?: number) => {
    asked.at(-1)!.answer(rows === undefined ? undefined : { rows: [...rows], total, hidden });
    await Promise.resolve();
  };
  return { list, asked, reply };
}

test('pages follow each other until all rows are there', async () => {
  const { list, asked, reply } = slowList();
  void list.refresh();
  void list.more();
  await reply('ab');
  void list.more();
  void list.more();
  await reply('cd');
  void list.more();
  expect(list.rows).toEqual(['a', 'b', 'c', 'd']);
  expect(asked.map(({ page }) => page)).toEqual([1, 2]);
});

test('what was asked for before a restart does not get into the list', async () => {
  const { list, asked, reply } = slowList();
  void list.refresh();
  await reply('ab');
  void list.more();
  void list.restart();
  asked[1]!.answer({ rows: ['old'], total: 9 });
  await reply('xy', 2);
  expect([list.rows, list.total, list.loading]).toEqual([['x', 'y'], 2, false]);
});

test.each<[string, (list: PagedList<string>) => Promise<void>, string]>([
  ['a next page', (list) => list.more(), 'abxy'],
  ['the first page, pulled anew over old rows,', (list) => list.refresh(), 'xy'],
])('%s that failed is the one that is tried again', async (_, load, rows) => {
  const { list, reply } = slowList();
  void list.refresh();
  await reply('ab');
  void load(list);
  await reply();
  expect([list.failed, list.rows?.join('')]).toEqual([true, 'ab']);
  void list.more();
  void list.retry();
  await reply('xy');
  expect([list.failed, list.rows?.join('')]).toEqual([false, rows]);
});

test('rows that are left out count as received, and a page without any other is not the end', async () => {
  const { list, asked, reply } = slowList();
  void list.refresh();
  await reply('', 5, 2);
  await reply('a', 5, 1);
  expect(list.complete).toBe(false);
  void list.more();
  await reply('b', 5);
  expect([list.rows, list.complete]).toEqual([['a', 'b'], true]);
  expect(asked.map(({ page }) => page)).toEqual([1, 2, 3]);
});

test.each([
  ['replaces all its pages at once', { rows: ['C'], total: 3 }, 'ABC'],
  ['keeps them when one fails', undefined, 'abc'],
])('a list that is renewed %s', async (_, last, rows) => {
  const { list, asked, reply } = slowList();
  void list.refresh();
  await reply('ab', 3);
  void list.more();
  await reply('c', 3);
  const renewed = list.renew();
  asked[2]!.answer({ rows: ['A', 'B'], total: 3 });
  asked[3]!.answer(last);
  await renewed;
  expect([list.rows?.join(''), list.loading, list.failed]).toEqual([rows, false, false]);
});

test('a list is renewed unseen, also after the user has asked for its first page', async () => {
  const { list, reply } = slowList();
  void list.refresh();
  await reply('ab');
  void list.renew();
  expect([list.loading, list.refreshing]).toEqual([true, false]);
});
