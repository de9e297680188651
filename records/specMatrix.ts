import type { ProductSku, SpecGroup } from './product';

/** The chosen item of each specification group, by the group's id. */
export type SpecChoice = Readonly<Record<number, number>>;

function specItemIds({ speciIds, lsSkuSpecItems }: ProductSku): number[] {
  const ids = (speciIds ?? '').split(';').filter(Boolean).map(Number);
  return ids.length > 0 ? ids : (lsSkuSpecItems ?? []).map(({ id }) => id);
}

/** The SKUs that an item leads to, with what is chosen in the other groups. Without any it can't be chosen. */
export function skusWith(skus: ProductSku[], choice: SpecChoice, groupId: number, itemId: number): ProductSku[] {
  const wanted = Object.values({ ...choice, [groupId]: itemId });
  return skus.filter((sku) => {
    const ids = specItemIds(sku);
    return wanted.every((id) => ids.includes(id));
  });
}

/** Chooses an item in place of another of its group; the chosen one is given up. */
export function toggleItem(choice: SpecChoice, groupId: number, itemId: number): SpecChoice {
  const { [groupId]: before, ...others } = choice;
  return before === itemId ? others : { ...others, [groupId]: itemId };
}

/** What is chosen from the start: the items of a SKU, or all where there is nothing to choose. */
export function firstChoice(groups: SpecGroup[], speciIds = ''): SpecChoice {
  const isSettled = hasNoChoice(groups);
  const ids = specItemIds({ id: 0, speciIds });
  return Object.fromEntries(
    groups.flatMap(({ id, lsSpecItem }) => {
      const item = lsSpecItem.find((one) => isSettled || ids.includes(one.id));
      return item ? [[id, item.id]] : [];
    }),
  );
}

export const hasNoChoice = (groups: SpecGroup[]): boolean => groups.every(({ lsSpecItem }) => lsSpecItem.length === 1);

export const isComplete = (groups: SpecGroup[], choice: SpecChoice): boolean => groups.every(({ id }) => id in choice);

/** The SKU of a complete choice; the first one where there are no specifications. */
export function skuOf(skus: ProductSku[], groups: SpecGroup[], choice: SpecChoice): ProductSku | undefined {
  if (groups.length === 0) return skus[0];
  const chosen = Object.values(choice);
  return skus.find((sku) => {
    const ids = specItemIds(sku);
    return isComplete(groups, choice) && ids.length === chosen.length && chosen.every((id) => ids.includes(id));
  });
}
