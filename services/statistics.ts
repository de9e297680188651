import { rest } from '../app/rest';
import { router } from '../app/router';
import { onPageShown } from '../app/views';
import { painted, showError } from './ui';

/** Reports to the server how often each page is opened. */
export const statistics = {
  router: router.HTTP_STATISTIC_SAVE,
  /** The page view reported last. */
  params: { name: '', url: '', count: 1 },

  async save(): Promise<void> {
    await rest.postData({
      url: statistics.router,
      params: { params: statistics.params },
      error: showError,
    });
  },
};

/** Counts every page once, however often the user comes back to it. */
export function countPageViews(): void {
  const counted = new WeakSet<object>();
  onPageShown.push((page) => {
    if (counted.has(page)) return;
    counted.add(page);
    void painted().then(() => {
      Object.assign(statistics.params, { name: page.name, url: page.url });
      void statistics.save();
    });
  });
}
