import { router } from '../../../../app/router';
import { texts } from '../../../ui/texts';
import { flatten, prune, type TreeNode, toTree } from '../../../ui/tree';

const t = texts('services', 'choice');

/** A node of the server's trees. Their fields go by two sets of names. */
export interface Item {
  id: number;
  code?: string;
  cCode?: string;
  name?: string;
  cName?: string;
  iDepth?: number;
  /** Of product classes: their picture, and 1 when they are on the shelf. */
  cImgUrl?: string;
  iStatus?: number;
}

export type Node = TreeNode<Item>;

export type TreeType = 'agentType' | 'agentRegion' | 'productClass' | 'channelAgentCategory' | 'channelAgentArea';

interface TreeKind {
  title: string;
  url: string;
  params?: { idepth: number };
  children: 'subNodes' | 'lsChildClass';
}

const categories = { params: { idepth: 1 }, children: 'subNodes' } as const;

const kinds = (): Record<TreeType, TreeKind> => ({
  agentType: { title: t('选择客户分类'), url: router.HTTP_AGENT_GETAGENTCATEGORYLIST, ...categories },
  agentRegion: { title: t('选择客户区域'), url: router.HTTP_AGENT_GETAGENTAREALISTTREE, children: 'subNodes' },
  productClass: { title: t('选择商品分类'), url: router.HTTP_PRODUCT_GETCLASSES, children: 'lsChildClass' },
  channelAgentCategory: {
    title: t('选择渠道客户分类'),
    url: router.HTTP_AGENT_GETCHANNELAGENTCATEGORY,
    ...categories,
  },
  channelAgentArea: { title: t('选择渠道客户区域'), url: router.HTTP_AGENT_GETCHANNELAGENTAREA, children: 'subNodes' },
});

export const treeKinds: () => Record<string, TreeKind | undefined> = kinds;

/** What an opener asks of the tree. */
export interface TreeQuery {
  type?: string;
  key?: string;
  finalSelection?: boolean;
  singleSelection?: boolean;
  showNone?: boolean;
  /** {id: "3,7"}, or the `data` of an earlier result, or the JSON text of either. */
  selected?: unknown;
  maxDepth?: number;
}

/** The tree of a kind, without product classes that lie too deep. */
export function readTree({ type = '', maxDepth = -1 }: TreeQuery, data: Item[] | null | undefined): Node[] {
  const nodes = toTree(data, treeKinds()[type]?.children ?? 'subNodes');
  if (type !== 'productClass' || maxDepth === -1) return nodes;
  return prune(nodes, ({ item }) => (item.iDepth ?? 0) <= maxDepth);
}

/** The ids that an opener hands over as chosen. */
export function readSelected(selected: unknown): Set<string> {
  let record = selected;
  if (typeof selected === 'string') {
    try {
      record = JSON.parse(selected);
    } catch {
      return new Set();
    }
  }
  if (typeof record !== 'object' || record === null) return new Set();
  const values = Object.values(record).map((value) => (value as { id?: unknown } | null)?.id ?? value);
  return new Set(
    values
      .map(String)
      .join(',')
      .split(',')
      .filter((id) => /^\d+$/.test(id)),
  );
}

/** Stands for the row "无". */
export const NONE = 'none';

const none = { id: null, code: '', name: '', depth: null, status: null };

/** What the opener gets for the ticked nodes, in the order of the tree. */
export function toResult({ key = '', type = '' }: TreeQuery, nodes: Node[], ticks: Set<string>) {
  if (ticks.has(NONE)) {
    return { key, type, id: 'NaN', code: '', name: '', data: JSON.stringify({ NaN: none }) };
  }
  const entries = flatten(nodes)
    .filter(({ id }) => ticks.has(id))
    .map(({ name, item }) => ({
      id: Number(item.id),
      code: type === 'productClass' ? undefined : (item.code ?? item.cCode),
      name,
      depth: Number(item.iDepth),
      status: type === 'productClass' ? Number(item.iStatus) : undefined,
    }));
  const join = (field: 'id' | 'code' | 'name') => entries.map((entry) => entry[field] ?? '').join(',');
  const data = JSON.stringify(Object.fromEntries(entries.map((entry) => [entry.id, entry])));
  return { key, type, id: join('id'), code: join('code'), name: join('name'), data };
}

/** Ticks a node or takes its tick away. "无" goes with no other. */
export function tick(ticks: Set<string>, id: string, isSingle: boolean): Set<string> {
  if (ticks.has(id)) return new Set([...ticks].filter((other) => other !== id));
  if (isSingle || id === NONE) return new Set([id]);
  return new Set([...ticks, id].filter((other) => other !== NONE));
}
