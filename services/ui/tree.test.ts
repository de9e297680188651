/*
 * Builds one tree with `toTree` and runs the searching, pruning and flattening functions on it.
 * The tests can share it because `searchTree` and `prune` return copies of the nodes. `shape`
 * turns a result into a short string, so that order and nesting are compared at once.
 */
import { describe, expect, test } from 'vitest';
import { flatten, prune, rootAbove, searchTree, type TreeNode, toTree } from './tree';

/**
 * Number and string ids, `name` and `cName`, and an empty, null or absent child list are mixed on
 * purpose: `toTree` must level them.
 */
const tree = toTree(
  [
    {
      id: 1,
      name: '零售终端',
      subNodes: [
        {
          id: 11,
          name: '便利店',
          subNodes: [
            { id: '111', cName: '社区便利店' },
            { id: 112, name: '加油站便利店' },
          ],
        },
        { id: 12, name: '烟酒店', subNodes: [] },
      ],
    },
    { id: 2, name: '餐饮', subNodes: null },
  ],
  'subNodes',
);

/** "1(11 12)": a node and those below it. */
const shape = (nodes: TreeNode[]): string =>
  nodes.map(({ id, children }) => (children.length ? `${id}(${shape(children)})` : id)).join(' ');

test('a tree keeps the server’s order and knows its leaves', () => {
  expect(shape(tree)).toBe('1(11(111 112) 12) 2');
  expect(
    flatten(tree)
      .filter(({ isLeaf }) => isLeaf)
      .map(({ name }) => name),
  ).toEqual(['社区便利店', '加油站便利店', '烟酒店', '餐饮']);
  expect(toTree(undefined, 'subNodes')).toEqual([]);
});

describe('searchTree', () => {
  test.each([
    ['社区', '1(11(111))'],
    ['便利店', '1(11(111 112))'],
    // What lies below a match shows only when it matches itself.
    ['零售', '1'],
    ['店', '1(11(111 112) 12)'],
    ['没有', ''],
  ])('%s keeps the way to every match', (word, expected) => {
    const found = searchTree(tree, ({ name }) => name.includes(word));
    expect(shape(found)).toBe(expected);
    // `isLeaf` is copied from the full tree: "零售" finds node 1 without children, yet it is no
    // leaf.
    expect(found.every(({ id, isLeaf }) => isLeaf === (id === '2'))).toBe(true);
  });
});

test('what is left out takes its subtree with it, and its parent is no leaf for that', () => {
  const cut = prune(tree, ({ id }) => id !== '11');
  expect(shape(cut)).toBe('1(12) 2');
  // Both children of node 1 have two-digit ids and go; its `isLeaf` stays false.
  expect(prune(tree, ({ id }) => id.length < 2)[0]).toMatchObject({ children: [], isLeaf: false });
});

test.each([
  ['111', '1'],
  ['12', '1'],
  ['1', undefined],
  ['9', undefined],
])('%s lies under the root %s', (id, root) => {
  // Only nodes below a root are searched, so the root "1" itself gives undefined, like the unknown
  // "9".
  expect(rootAbove(tree, id)?.id).toBe(root);
});
