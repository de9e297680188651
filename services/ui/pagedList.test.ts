/*
 * Checks how a `PagedList` loads, retries, restarts and renews its pages. `slowList` notes
 * requests in `asked` in the order they are made, and `reply` answers the latest; a test that
 * needs another order answers `asked[n]` itself. Many calls to the list are left unawaited, since
 * the test has yet to give the answer they wait for. Rows are mostly single letters, so that a
 * joined string shows gaps, doubles and order.
 */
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
  /** Capital letters are what the screen leaves out. */
  const reply = async (text?: string, total = 4) => {
    const received = [...(text ?? '')];
    const rows = received.filter((row) => row === row.toLowerCase());
    // No text stands for a request that failed. Otherwise `received` holds the capitals too, so
    // 'aZ' is two rows received and one shown.
    asked.at(-1)!.answer(text === undefined ? undefined : { rows, total, received });
    // Gives the list a turn to take in the answer before the test goes on.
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
  // All 4 of 4 rows are there, so this asks for nothing, just as the calls made during a running
  // request do.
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
  // The late answer to page 2 comes before that of the restart; neither its row nor its total of 9
  // may stay.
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
  // Asking for more after a failure must not change what `retry` loads: after a failed refresh
  // 'xy' replaces 'ab', after a failed next page it joins it.
  void list.more();
  void list.retry();
  await reply('xy');
  expect([list.failed, list.rows?.join('')]).toEqual([false, rows]);
});

test('rows that are left out count as received, and a page without any other is not the end', async () => {
  const { list, asked, reply } = slowList();
  void list.refresh();
  await reply('XY', 5);
  await reply('aZ', 5);
  // Two and two make 4 of 5 received, though only 'a' is shown. The second page was asked for
  // without a call to `more`, as the first had nothing to show.
  expect(list.complete).toBe(false);
  void list.more();
  await reply('b', 5);
  expect([list.rows, list.complete]).toEqual([['a', 'b'], true]);
  expect(asked.map(({ page }) => page)).toEqual([1, 2, 3]);

  void list.refresh();
  await reply('XY', 3);
  const renewed = list.renew();
  await reply('XY', 3);
  // The renewed page shows no row either, so another request has to follow by itself, the seventh
  // in all. It may take longer than the one turn that `reply` waits.
  await expect.poll(() => asked.length).toBe(7);
  await reply('c', 3);
  await renewed;
  expect([list.rows, list.complete]).toEqual([['c'], true]);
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
  // Both pages are asked for together. If the second fails, 'A' and 'B' are dropped as well, and
  // the list doesn't count as failed.
  asked[3]!.answer(last);
  await renewed;
  expect([list.rows?.join(''), list.loading, list.failed]).toEqual([rows, false, false]);
});

test('a next page that was on its way when the list was renewed is not left out', async () => {
  const { list, asked, reply } = slowList();
  void list.refresh();
  await reply('ab', 6);
  void list.more();
  await reply('cd', 6);
  void list.more();
  const { rows } = list;
  const renewed = list.renew();
  // One failed page ends the renewal without new rows. Page 3, still unanswered in `asked[2]`,
  // must then be asked for again.
  asked[3]!.answer(undefined);
  asked[4]!.answer({ rows: ['c', 'd'], total: 6 });
  await renewed;
  // New rows, if only in name: who stands near the end asks again.
  expect(list.rows).not.toBe(rows);
  void list.more();
  await reply('ef', 6);
  expect([list.rows?.join(''), asked.map(({ page }) => page)]).toEqual(['abcdef', [1, 2, 3, 1, 2, 3]]);

  // Nor are those that were there while the first was asked for again.
  void list.refresh();
  void list.renew();
  // The seventh request is the refresh; the renewal after it still covers all three pages, not
  // just the first.
  expect(asked.slice(7).map(({ page }) => page)).toEqual([1, 2, 3]);
});

test('a long list is renewed in few requests, and goes on after the last of them', async () => {
  const all = [...'abcdefghijk'];
  const asked: number[][] = [];
  const fetchPage = async (page: number, pages: number) => {
    asked.push([page, pages]);
    // A page is one row here, and `pages` tells how many of them a request takes together.
    return { rows: all.slice((page - 1) * pages, page * pages), total: all.length };
  };
  const list = new PagedList(fetchPage, () => {});
  await list.refresh();
  for (let more = 0; more < 4; more++) await list.more();
  // Five pages are loaded by now. They are renewed as two requests of three pages each, which
  // makes six rows, one more than before.
  await list.renew(4);
  expect([list.rows?.join(''), asked.slice(5)]).toEqual([
    'abcdef',
    [
      [1, 3],
      [2, 3],
    ],
  ]);
  while (!list.complete) await list.more();
  expect(list.rows).toEqual(all);
});

test.each([
  ['once, for new rows have moved the others on, and goes on', ['ab', 'cd', 'cd', 'ef'], 'abcdef', false],
  ['again and again, and has ended', ['ab', 'cd', 'cd', 'cd'], 'abcd', true],
  ['again and again without a row to be shown, and has ended', ['ab', 'XY', 'XY', 'XY'], 'ab', true],
])('a page comes again %s', async (_, pages, rows, complete) => {
  const { list, reply } = slowList();
  void list.refresh();
  for (const page of pages) {
    // An endless total is never reached by counting, so only repeated pages can end the list: 'cd'
    // coming twice doesn't, a third time does.
    await reply(page, Number.POSITIVE_INFINITY);
    void list.more();
  }
  expect([list.rows?.join(''), list.complete]).toEqual([rows, complete]);
});

test('a list that has become much shorter ends, also where its last page comes again for each that was there', async () => {
  let all = [...'abcde'];
  // A page beyond the end brings the last row again instead of nothing.
  const fetchPage = async (page: number) => ({ rows: [all[page - 1] ?? all.at(-1)!], total: Number.POSITIVE_INFINITY });
  const list = new PagedList(fetchPage, () => {});
  await list.refresh();
  for (let more = 0; more < 4; more++) await list.more();
  all = ['a'];
  // Pages that held 'b' to 'e' would now bring 'a' too; it may be listed only once.
  await list.renew();
  expect([list.rows, list.complete]).toEqual([['a'], true]);
});

test('a list is renewed unseen, also after the user has asked for its first page', async () => {
  const { list, reply } = slowList();
  void list.refresh();
  await reply('ab');
  void list.renew();
  // The refresh before must not leave `refreshing` set: a renewal counts as loading only.
  expect([list.loading, list.refreshing]).toEqual([true, false]);
});
