import { html, icon, nothing, type TemplateResult } from './html';
import { type PickRow, pickCell, pickText } from './pickList';
import type { TreeNode } from './tree';

/** How a node looks, besides its name. */
interface NodeLook extends Partial<Omit<PickRow, 'key'>> {
  /** It only leads to the nodes below it. */
  isFixed?: boolean;
  /** Beside the arrow of a first-level node. */
  summary?: string;
}

interface TreeListOptions<Item> {
  nodes: TreeNode<Item>[];
  choose: (node: TreeNode<Item>) => void;
  look?: (node: TreeNode<Item>) => NodeLook;
  /** The ids of the first-level nodes that stand open. Without it the whole tree does, and nothing folds. */
  opened?: Set<string>;
  /** Draws the tree again after `opened` has changed. */
  update?: () => void;
  /** Every node shows a box to tick. */
  several?: boolean;
  /** Above the tree: a row for none of its nodes, or for all. */
  head?: TemplateResult | typeof nothing;
}

/** A tree to choose from. Opening a first-level node shows all that lies below it. */
export function treeList<Item>(options: TreeListOptions<Item>): TemplateResult {
  const { nodes, choose, look, opened, update, several, head } = options;

  const fold = ({ id }: TreeNode) => {
    if (!opened?.delete(id)) opened?.add(id);
    update?.();
  };

  const row = (node: TreeNode<Item>, level: number): TemplateResult => {
    const { isFixed, summary, ...rest } = look?.(node) ?? {};
    const folds = opened && level === 1 && node.children.length > 0;
    const isOpen = !folds || opened.has(node.id);
    const pick = { key: node.id, name: node.name, ...rest };
    const expanded = isOpen ? 'true' : 'false';
    const arrow = () => html`<span class="tree-summary">${summary}</span>${icon('chevron-down', isOpen ? 'open' : '')}`;
    const body = () => {
      if (!isFixed) return pickCell(pick, () => choose(node), several);
      if (!folds) return html`<div class="cell tree-heading">${pickText(pick)}</div>`;
      return html`
        <button class="cell" aria-expanded=${expanded} @click=${() => fold(node)}>
          ${pickText(pick)}<span class="tree-arrow">${arrow()}</span>
        </button>`;
    };
    const ownArrow = () => html`
      <button class="tree-arrow" aria-label=${`${node.name}…`} aria-expanded=${expanded} @click=${() => fold(node)}>
        ${arrow()}
      </button>`;
    return html`
      <div class="tree-row" style="--level:${level - 1}">${body()}${folds && !isFixed ? ownArrow() : nothing}</div>
      ${isOpen ? node.children.map((child) => row(child, level + 1)) : nothing}`;
  };

  return html`<div class="card tree">${head ?? nothing}${nodes.map((node) => row(node, 1))}</div>`;
}
