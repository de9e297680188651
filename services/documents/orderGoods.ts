import { type Numeric, sum } from '../../records/decimal';
import type { Order, OrderDetail, OrderDetailGroup } from '../../records/order';
import { addByMaxPrecise } from '../../records/unit';

/** What stands together in a list of an order's goods: the SKUs of one product, one gift, or one SKU of a rebate. */
export interface LineEntry {
  key: string;
  /** `handGift`: a gift that was added by hand. */
  kind: 'sale' | 'rebate' | 'handGift' | 'gift';
  lines: OrderDetail[];
}

function kindOf({ cOrderProductType, bUserAddGiveaway }: OrderDetail): LineEntry['kind'] {
  if (cOrderProductType === 'REBATE') return 'rebate';
  if (cOrderProductType === 'GIFT') return bUserAddGiveaway ? 'handGift' : 'gift';
  return 'sale';
}

/** Puts lines together, in the order in which each entry begins. */
export function toEntries(lines: OrderDetail[]): LineEntry[] {
  const entries = new Map<string, LineEntry>();
  for (const line of lines) {
    const kind = kindOf(line);
    const key = kind === 'sale' ? `${line.iProductId}/${line.iGroupIndex || 0}` : line.idKey || String(line.id);
    const entry = entries.get(key);
    if (entry) entry.lines.push(line);
    else entries.set(key, { key, kind, lines: [line] });
  }
  return [...entries.values()];
}

export interface PackedLines {
  group: OrderDetailGroup;
  lines: OrderDetail[];
}

/** Tells the lines that belong to a package, in the order in which the packages begin, from all others. */
export function splitPackages(lines: OrderDetail[], groups: OrderDetailGroup[] = []) {
  const packages = new Map<OrderDetailGroup, PackedLines>();
  const others: OrderDetail[] = [];
  for (const line of lines) {
    const group = line.iGroupIndex ? groups.find(({ index }) => index === line.iGroupIndex) : undefined;
    if (!group?.iComPromotionGroupId) others.push(line);
    else if (packages.has(group)) packages.get(group)!.lines.push(line);
    else packages.set(group, { group, lines: [line] });
  }
  return { packages: [...packages.values()], others };
}

const total = (quantities: (Numeric | null | undefined)[]): number =>
  quantities.reduce((all: number, quantity) => addByMaxPrecise(all, quantity || 0), 0);

/** How many pieces an order has, and how many in auxiliary units. */
export function countPieces({ oOrderDetails }: Order): { pieces: number; inAuxUnits: number } {
  const counted = oOrderDetails.flatMap(
    (line): Pick<OrderDetail, 'iQuantity' | 'iAuxUnitQuantity'>[] =>
      (!Number(line.iQuantity) && line.SkuSpecItems) || [line],
  );
  return {
    pieces: total(counted.map(({ iQuantity }) => iQuantity)),
    inAuxUnits: total(counted.map(({ iAuxUnitQuantity }) => iAuxUnitQuantity)),
  };
}

/** What a line costs less by its shares in discounts of one kind. */
export const apportioned = ({ oOrderProductApportions = [] }: OrderDetail, type: 'PARTICULARLY' | 'REBATE'): number =>
  sum(
    oOrderProductApportions
      .filter(({ cApportionType }) => cApportionType === type)
      .map(({ fApportionMoney }) => fApportionMoney),
  );
