import type { Brand } from '../../../records/product';

/** What narrows a product list. */
export interface ProductFilter {
  /** The ids of the chosen specification items, by their row. */
  specItems: Choices<number>;
  /** The chosen parameter values, by their row. */
  paramValues: Choices<string>;
  brands: Brand[];
  category?: {
    id: number | string;
    name?: string;
    /** A brand was opened in it; the server wants to know. */
    ofBrand?: boolean;
  };
}

export type Choices<Value> = Record<string, Value[]>;

export const emptyFilter = (): ProductFilter => ({ specItems: {}, paramValues: {}, brands: [] });

/** Choices add to earlier ones until all of them are cleared. */
export function addChoices<Value>(earlier: Choices<Value>, added: Choices<Value>): Choices<Value> {
  const names = [...new Set([...Object.keys(earlier), ...Object.keys(added)])];
  return Object.fromEntries(
    names.map((name) => [name, [...new Set([...(earlier[name] ?? []), ...(added[name] ?? [])])]]),
  );
}

/** Those of the choices that are on offer. */
export const offeredOf = <Value>(choices: Choices<Value>, offered: Choices<Value>): Choices<Value> =>
  Object.fromEntries(
    Object.entries(choices).map(([name, values]) => [name, values.filter((value) => offered[name]?.includes(value))]),
  );

/** "3,5|7": one of the first two and the third. */
export const joinChoices = (choices: Choices<number | string>): string =>
  Object.values(choices)
    .filter((values) => values.length > 0)
    .map((values) => values.join(','))
    .join('|');

/** How many kinds of choices are in force beside the class. */
export const countChoices = ({ specItems, paramValues, brands }: ProductFilter): number =>
  [...Object.values(specItems), ...Object.values(paramValues), brands].filter((values) => values.length > 0).length;
