import { type Article, article, type Draft, worth } from './articles';
import { assortments, brandNames } from './assortment';
import { samples, thirteen } from './samples';

/** The same numbers at every start. */
function dice(seed: number) {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let value = Math.imul(state ^ (state >>> 15), 1 | state);
    value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value;
    return ((value ^ (value >>> 14)) >>> 0) / 2 ** 32;
  };
}

const brandsOf = (trade: keyof typeof brandNames) => brandNames[trade].split(' ').map((entry) => entry.slice(1));

/** Every name of the assortment with every brand of its trade. */
function* makeDrafts(): Generator<Draft> {
  const roll = dice(7);
  const between = (low: number, high: number) => low + Math.floor(roll() * (high - low + 1));
  let id = 100;
  for (const { classes, brands: trade, names, sizes, flavours, ...goods } of assortments) {
    for (const brand of brandsOf(trade)) {
      for (const kind of names) {
        const hasSpecs = !!flavours || roll() < 0.2;
        const specs = { ...(flavours && { 口味: flavours }), 规格: sizes };
        for (const [index, size] of hasSpecs ? ([[0, '']] as const) : sizes.entries()) {
          id += 1;
          yield {
            ...goods,
            id,
            name: `${brand}${kind} ${size}`.trim(),
            classPath: classes.join('/'),
            brand,
            price: Math.round(goods.price * worth(sizes, index) * (8.5 + roll() * 5)) / 10,
            specs: hasSpecs ? specs : undefined,
            stock: roll() < 0.04 ? 0 : between(8, 3000),
            sales: between(0, 9000),
            tiers:
              roll() < 0.25
                ? [
                    [10, 49, 95],
                    [50, 0, 90],
                  ]
                : undefined,
          };
        }
      }
    }
  }
}

const named = Object.entries(samples).map(([key, draft], index) => ({ ...draft, key, id: index + 1 }));

const drafts: Draft[] = [
  ...named,
  ...thirteen.map((draft, index) => ({ ...draft, id: 81 + index })),
  // Mixed, so that a list doesn't go on with a hundred spirits.
  ...[...makeDrafts()].sort((one, other) => ((one.id * 397) % 4001) - ((other.id * 397) % 4001)),
];

const isGrocery = ({ classPath }: Draft) => classPath.startsWith('粮油调味');
const isShared = ({ id }: Draft) => id <= 100 || id % 3 === 0;

/** What each business unit sells, by its id. Both sell some of the groceries, each at its own price. */
export const articles: Record<number, Article[]> = {
  11: drafts.filter((draft) => !isGrocery(draft) || isShared(draft)).map((draft) => article(draft, 11)),
  12: drafts.filter(isGrocery).map((draft) => article({ ...draft, price: Math.round(draft.price * 9.7) / 10 }, 12)),
};

/** A product as the other unit sells it. */
export const soldElsewhere = ({ id }: Article): Article => articles[12]!.find((one) => one.id === id)!;

const byKey = Object.fromEntries(named.map(({ key, id }) => [key, articles[11]!.find((one) => one.id === id)!]));

/** The products that stand for a case each. */
export const sample = {
  ...(byKey as Record<keyof typeof samples, Article>),
  /** `shared`, as the other supplier sells it. */
  sharedElsewhere: soldElsewhere(byKey.shared!),
};
