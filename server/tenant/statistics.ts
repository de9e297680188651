/*
 * Counts how often pages were opened, in a map from page name to number that lives in
 * `world.statistics` until it is cleared.
 */
import { router } from '../../app/router';
import { type Endpoint, open, refuse } from '../endpoints';

interface PageView {
  name: string;
  url: string;
  count: number;
}

/** How often each page was opened. */
export const seed = () => new Map<string, number>();

export const endpoints: Endpoint[] = [
  open.post<{ params: PageView }>(router.HTTP_STATISTIC_SAVE, ({ world, body }) => {
    const { name, url, count } = body.params;
    // A report stands for exactly one opening; others are refused before the map changes. The
    // `url` must be given but is not kept, so pages with the same name share a count.
    if (!name || !url || count !== 1) throw refuse('无效的数据', 996);
    world.statistics.set(name, (world.statistics.get(name) ?? 0) + count);
  }),

  open.get(router.HTTP_STATISTIC_GET, ({ world }) => [...world.statistics].map(([name, count]) => ({ name, count }))),

  open.post(router.HTTP_STATISTIC_DEL, ({ world }) => world.statistics.clear()),
];
