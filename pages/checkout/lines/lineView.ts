import type { Order, OrderBizGroup, OrderDetail, OrderDetailGroup } from '../../../records/order';
import { type LineEntry, splitPackages, toEntries } from '../../../services/documents/orderGoods';

export interface PackageView {
  group: OrderDetailGroup;
  entries: LineEntry[];
}

/** What one supplier delivers. */
export interface BusinessView {
  biz: OrderBizGroup;
  packages: PackageView[];
  entries: LineEntry[];
}

const ORDER: LineEntry['kind'][] = ['sale', 'rebate', 'handGift', 'gift'];

/** Who acts for his company adds gifts by hand, and changes them; for others these are gifts like any. */
function entriesOf(lines: OrderDetail[], forCompany: boolean): LineEntry[] {
  const entries = toEntries(lines).map(
    (entry): LineEntry => (entry.kind === 'handGift' && !forCompany ? { ...entry, kind: 'gift' } : entry),
  );
  return ORDER.flatMap((kind) => entries.filter((entry) => entry.kind === kind));
}

/** The lines of an order as its list shows them: by supplier, first the packages, then product by product. */
export function formatDetailData(
  { oOrderDetails, oOrderDetailGroups, oOrderBizGroups }: Order,
  forCompany: boolean,
): BusinessView[] {
  const bizs = new Map(oOrderBizGroups.map((biz) => [biz.bizId, { biz, lines: [] as OrderDetail[] }]));
  const [first] = bizs.values();
  for (const line of oOrderDetails) {
    // What the screen has just added gets its name with its price.
    if (line.cProductName) (bizs.get(line.bizId!) ?? first)?.lines.push(line);
  }
  return [...bizs.values()].map(({ biz, lines }) => {
    const { packages, others } = splitPackages(lines, oOrderDetailGroups);
    return {
      biz,
      packages: packages.map((packed) => ({ group: packed.group, entries: entriesOf(packed.lines, forCompany) })),
      entries: entriesOf(others, forCompany),
    };
  });
}
