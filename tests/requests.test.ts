/*
 * Checks how the client copes with requests that overlap, fail or get no answer. Each test opens a
 * client, steers the replies through held requests, entries in `world.faults` or page routes, and
 * then reads what the page shows. Waiting until a request has been asked, before the next step, is
 * what fixes the order of events.
 */
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { comesToRest, current, hold, inClient, logIn, openClient } from './client';

test('late replies to an earlier login leave the present one alone', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const count = await hold(page, router.HTTP_SHOPPINGCART_COUNT);
  const rights = await hold(page, router.HTTP_COMMON_QUERYAUTHS);
  const late = inClient(page, ({ vn }) => Promise.all([vn.rest.reloadShoppingCartCount(), vn.rest.loadAuths()]));
  await Promise.all([count.asked, rights.asked]);
  // Both requests must be under way before the manager's login vanishes; otherwise they would not
  // be leftovers of that login.
  world.session.logins.clear();
  await page.evaluate(() => document.dispatchEvent(new Event('messageChange')));
  await page.waitForSelector('#mylogin');

  world.accounts.find(({ user }) => user.cUserName === 'clerk')!.rights = ['agentList'];
  await logIn(client, 'clerk');
  rights.release();
  count.release();
  // The checks wait until both late replies are dealt with. The expected rights are the clerk's
  // `agentList` alone, so anything taken from the manager's reply would show.
  await late;
  expect(await page.locator('#mylogin').count()).toBe(0);
  expect(await page.evaluate(() => localStorage.getItem('qztoken'))).not.toBeNull();
  expect(await inClient(page, ({ vn }) => vn.rest.appContext.corpAutData)).toEqual({ agentList: true });
});

test('of two counts of the cart the one asked for last holds', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const badge = page.locator('.tabbar count-badge[of=cart]');
  const older = await hold(page, router.HTTP_SHOPPINGCART_COUNT);
  world.faults.set(router.HTTP_SHOPPINGCART_COUNT, { answer: { code: 200, data: 7 } });
  const late = inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
  await older.asked;
  await inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
  await expect.poll(() => badge.innerText()).toBe('7');
  world.faults.set(router.HTTP_SHOPPINGCART_COUNT, { answer: { code: 200, data: 6 } });
  // Had the older reply counted, the badge would drop from 7 to 6.
  older.release();
  await late;
  await expect.poll(() => badge.innerText()).toBe('7');
});

test('without a network one dialog says so, however many requests fail; with one, a tab that is looked at again loads', async () => {
  const { page } = await openClient({ user: 'dealer' });
  const tabs = [
    ['view-2', '加载失败', '热门推荐'],
    ['view-3', '加载失败', '没有更多了哦~'],
    ['view-5', '单据菜单加载失败', '订单'],
  ] as const;
  const business = /\/(m|statistic)\//;
  await comesToRest(page);
  await page.route(business, (route) => route.abort());
  for (const [tab, failure] of tabs) {
    const counted = page.waitForEvent('requestfailed', (request) => request.url().includes('/statistic/'));
    await page.click(`[data-view=${tab}]`);
    await counted;
    // A locator click fails when several elements match, so a second dialog would break the test
    // here.
    await page.locator('.open .dialog-button').click();
    await page.locator('.dialog').waitFor({ state: 'detached' });
    await current(page).getByText(failure).waitFor();
  }
  await page.unroute(business);
  for (const [tab, , content] of tabs) {
    await page.click(`[data-view=${tab}]`);
    await current(page).getByText(content).first().waitFor();
  }
});

test('a request that is never answered lets the user go on after a while', async () => {
  const { page } = await openClient({ clock: true });
  await page.route(/passport\/login/, () => {});
  const asked = page.waitForRequest(/passport\/login/);
  await page.fill('[name=key]', 'dealer');
  await page.fill('[name=password]', '123456');
  await page.click('.login-button');
  await asked;
  // The page's clock is moved on by 90 seconds at once, after the request has gone out and while
  // its route leaves it pending.
  await page.clock.runFor(90_000);
  await page.getByText('你的网络信号好像飞走了...').waitFor();
  expect(await page.locator('.busy').count()).toBe(0);
});
