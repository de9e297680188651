import type { Layer } from './layers';
import { skeletonRows } from './navbar';
import { pickCell } from './pickList';
import { openSidePanel } from './sidePanel';
import { rootAbove, type TreeNode } from './tree';
import { treeList } from './treeList';

interface TreePanelOptions<Item> {
  title: string;
  /** The row for none of the nodes in particular, such as "全部分类". */
  all: string;
  /** The id of the chosen node; its branch stands open. */
  current?: number | string;
  /** Answers nothing when the nodes could not be loaded: the user has been told, and the panel closes. */
  load: () => Promise<TreeNode<Item>[] | undefined>;
  choose: (node?: TreeNode<Item>) => void;
}

/** Shows a tree over a panel, to choose one of its nodes or all. */
export function openTreePanel<Item>({ title, all, current = '', load, choose }: TreePanelOptions<Item>): void {
  let nodes: TreeNode<Item>[] | undefined;
  const opened = new Set<string>();
  const pick = (node?: TreeNode<Item>) => {
    panel.close();
    choose(node);
  };
  const isCurrent = (id: string) => id === String(current);
  const panel: Layer = openSidePanel({
    title,
    content: () =>
      nodes
        ? treeList({
            nodes,
            opened,
            head: pickCell({ key: '', name: all, chosen: isCurrent('') }, () => pick()),
            look: ({ id }) => ({ chosen: isCurrent(id) }),
            choose: pick,
            update: () => panel.update(),
          })
        : skeletonRows(),
  });
  void load().then((found) => {
    if (!found) {
      panel.close();
      return;
    }
    nodes = found;
    const root = rootAbove(nodes, String(current));
    if (root) opened.add(root.id);
    panel.update();
  });
}
