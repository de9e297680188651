import type { Numeric } from '../../records/decimal';
import { nextId } from '../ids';
import type { World } from '../world';
import { type Article, bizProductIdOf } from './articles';
import { articles } from './catalogueSeed';

/** Every product by its id. Those that are added in some world have ids that no other one knows. */
const byBizProductId = new Map(
  Object.values(articles)
    .flat()
    .map((article) => [article.bizProductId, article]),
);

/** All that the units sell, off the shelf or not; what is new comes first. */
export const allArticles = ({ newProducts }: World): Article[] => [...newProducts, ...Object.values(articles).flat()];

export const soldIn = (world: World, bizId: number): Article[] =>
  allArticles(world).filter((article) => article.bizId === bizId);

export const findArticle = (bizProductId: Numeric | undefined): Article | undefined =>
  byBizProductId.get(Number(bizProductId));

/** A product as one unit sells it. */
export const articleIn = (bizId: Numeric | undefined, id: Numeric | undefined): Article | undefined =>
  findArticle(bizProductIdOf(Number(bizId), Number(id)));

export const freeProductId = (): number => nextId([...byBizProductId.values()]);

/** Adds a product, or puts it in the place of what it was. */
export function keepArticle(world: World, article: Article): void {
  world.newProducts = [article, ...world.newProducts.filter(({ id }) => id !== article.id)];
  byBizProductId.set(article.bizProductId, article);
}
