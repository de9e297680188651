/** A node of a tree that the server sent, whatever its fields are called there. */
export interface TreeNode<Item = unknown> {
  /** As text: some trees have numbers, others digits. */
  id: string;
  name: string;
  /** Nothing lies below it, not even what a search or a limit has left out. */
  isLeaf: boolean;
  children: TreeNode<Item>[];
  item: Item;
}

interface ServerNode {
  id?: number | string;
  name?: string;
  cName?: string;
}

export const toTree = <Item extends ServerNode>(items: Item[] | null | undefined, children: string): TreeNode<Item>[] =>
  (items ?? []).map((item) => {
    const below = toTree(item[children as keyof Item] as Item[] | undefined, children);
    return {
      id: String(item.id),
      name: item.name ?? item.cName ?? '',
      isLeaf: below.length === 0,
      children: below,
      item,
    };
  });

/** All nodes, each before those below it. */
export const flatten = <Item>(nodes: TreeNode<Item>[]): TreeNode<Item>[] =>
  nodes.flatMap((node) => [node, ...flatten(node.children)]);

/** Leaves nodes out, with all that lies below them. */
export const prune = <Item>(nodes: TreeNode<Item>[], stays: (node: TreeNode<Item>) => boolean): TreeNode<Item>[] =>
  nodes.filter(stays).map((node) => ({ ...node, children: prune(node.children, stays) }));

/** The nodes that match, and those that lead to them. */
export const searchTree = <Item>(
  nodes: TreeNode<Item>[],
  matches: (node: TreeNode<Item>) => boolean,
): TreeNode<Item>[] =>
  nodes.flatMap((node) => {
    const children = searchTree(node.children, matches);
    return children.length > 0 || matches(node) ? [{ ...node, children }] : [];
  });

/** The first-level node under which this one lies. */
export const rootAbove = <Item>(nodes: TreeNode<Item>[], id: string): TreeNode<Item> | undefined =>
  nodes.find((root) => flatten(root.children).some((node) => node.id === id));
