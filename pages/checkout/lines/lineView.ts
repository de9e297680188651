import type { Order, OrderBizGroup, OrderDetail, OrderDetailGroup } from '../../../records/order';

/** What stands together in the list: the ordered SKUs of one product, one gift, or one SKU of a rebate. */
export interface LineEntry {
  key: string;
  /** Managers add gifts by hand, and change them; for others these are gifts like any. */
  kind: 'sale' | 'rebate' | 'handGift' | 'gift';
  lines: OrderDetail[];
}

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

function kindOf({ cOrderProductType, bUserAddGiveaway }: OrderDetail, forCorp: boolean): LineEntry['kind'] {
  if (cOrderProductType === 'REBATE') return 'rebate';
  if (cOrderProductType === 'GIFT') return bUserAddGiveaway && forCorp ? 'handGift' : 'gift';
  return 'sale';
}

function toEntries(lines: OrderDetail[], forCorp: boolean): LineEntry[] {
  const entries = new Map<string, LineEntry>();
  for (const line of lines) {
    const kind = kindOf(line, forCorp);
    const key = kind === 'sale' ? `${line.iProductId}/${line.iGroupIndex || 0}` : line.idKey;
    const entry = entries.get(key);
    if (entry) entry.lines.push(line);
    else entries.set(key, { key, kind, lines: [line] });
  }
  return ORDER.flatMap((kind) => [...entries.values()].filter((entry) => entry.kind === kind));
}

/** The lines of an order as its list shows them: by supplier, first the packages, then product by product. */
export function formatDetailData(
  { oOrderDetails, oOrderDetailGroups = [], oOrderBizGroups }: Order,
  forCorp: boolean,
): BusinessView[] {
  const packages = new Map(
    oOrderDetailGroups
      .filter((group) => group.index && group.iComPromotionGroupId)
      .map((group) => [group.index, group]),
  );
  const bizs = new Map(oOrderBizGroups.map((biz) => [biz.bizId, { biz, lines: [] as OrderDetail[] }]));
  const [first] = bizs.values();
  for (const line of oOrderDetails) {
    // What the screen has just added gets its name with its price.
    if (line.cProductName) (bizs.get(line.bizId!) ?? first)?.lines.push(line);
  }
  return [...bizs.values()].map(({ biz, lines }) => {
    const packageOf = ({ iGroupIndex = 0 }: OrderDetail) => packages.get(iGroupIndex);
    const groups = new Set(lines.map(packageOf).filter((group) => group !== undefined));
    return {
      biz,
      packages: [...groups].map((group) => ({
        group,
        entries: toEntries(
          lines.filter((line) => packageOf(line) === group),
          forCorp,
        ),
      })),
      entries: toEntries(
        lines.filter((line) => !packageOf(line)),
        forCorp,
      ),
    };
  });
}
