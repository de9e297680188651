/*
 * Checks that a keyword works both as an expression and as plain text.
 */
import { expect, test } from 'vitest';
import { anything, toSearch } from './keyword';

const names = ['仓库(北京)', '仓库(上海)', '门店'];

// As an expression the brackets in "仓库(北京)" would only group, so that row is found through the
// plain text.
test.each<[keyword: string, found: string[]]>([
  ['^仓库', ['仓库(北京)', '仓库(上海)']],
  ['仓库(北京)', ['仓库(北京)']],
  [' 门店 ', ['门店']],
  ['', names],
])('"%s" finds what is called so', (keyword, found) => {
  expect(names.filter(toSearch(keyword, anything))).toEqual(found);
});

test('a bracket that is still open leaves the list as it was', () => {
  const earlier = toSearch('仓库', anything);
  expect(names.filter(toSearch('仓库(', earlier))).toEqual(names.slice(0, 2));
});
