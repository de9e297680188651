import { expect, test } from 'vitest';
import { router } from '../app/router';
import { inClient, logIn, openClient } from './client';

test('late word that an earlier login has ended leaves the present one alone', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(
    `**/${router.HTTP_SHOPPINGCART_COUNT}*`,
    async (route) => {
      await held;
      await route.continue();
    },
    { times: 1 },
  );
  const asked = page.waitForRequest(`**/${router.HTTP_SHOPPINGCART_COUNT}*`);
  const late = inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
  await asked;
  world.session.logins.clear();
  await page.evaluate(() => document.dispatchEvent(new Event('messageChange')));
  await page.waitForSelector('#mylogin');
  await logIn(client, 'dealer');
  release();
  await late;
  expect(await page.locator('#mylogin').count()).toBe(0);
  expect(await page.evaluate(() => localStorage.getItem('qztoken'))).not.toBeNull();
});

test('without a network one dialog says so, however many requests fail', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await page.route(/\/(m|statistic)\//, (route) => route.abort());
  const counted = page.waitForEvent('requestfailed', (request) => request.url().includes('/statistic/'));
  await page.click('[data-view=view-2]');
  await counted;
  await page.locator('.dialog-button').click();
  await page.locator('.dialog').waitFor({ state: 'detached' });
});
