import { expect, test } from 'vitest';
import { current, inClient, openClient } from './client';

const brand = () => getComputedStyle(document.documentElement).getPropertyValue('--brand').trim();

test('the back key closes what lies on top, then goes back, then leaves at the second press', async () => {
  const { page } = await openClient({ user: 'dealer' });
  const press = () => page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await inClient(page, ({ myApp }) => myApp.open('pages/smartSelect.html', { pageTitle: '选择' }));
  await current(page).getByText('选择').waitFor();
  await inClient(page, ({ vn }) => vn.confirm('问题', '标题'));
  await page.locator('.dialog').waitFor();
  await press();
  await page.locator('.dialog').waitFor({ state: 'detached' });
  await press();
  await current(page).getByText('查看全部商品').waitFor();
  await page.evaluate(() => {
    history.back = () => {
      document.title = 'left';
    };
  });
  await press();
  expect(await page.title()).not.toBe('left');
  await press();
  expect(await page.title()).toBe('left');
});

test('a page that is still loading when the user wishes something else stays away', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await current(page).getByText('查看全部商品').waitFor();
  const held: (() => void)[] = [];
  await page.route(/extapiregister/, async (route) => {
    await new Promise<void>((resolve) => held.push(resolve));
    await route.continue();
  });
  const opened = inClient(page, ({ myApp }) =>
    Promise.all([myApp.open('pages/products.html'), myApp.open('pages/productDetail.html'), myApp.back()]),
  );
  await expect.poll(() => held.length).toBe(2);
  for (const release of held) release();
  expect((await opened).slice(0, 2)).toEqual([false, false]);
  await current(page).getByText('查看全部商品').waitFor();
});

test('a smart select list hands back the first row tapped, and a plain return hands back nothing', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await page.click('[data-view=view-5]');
  await current(page).getByText('我的').waitFor();
  // The tab's page becomes an opener that keeps what it gets.
  await inClient(page, ({ DovrikApp }) => {
    Object.assign(DovrikApp.pages.UnbuiltController!.prototype, {
      afterFromPageBack(returned: { fromPage?: { name: string }; query: { value?: string; name?: string } }) {
        const { fromPage, query } = returned;
        if (fromPage?.name === 'SmartSelectListPage') document.title = `${query.value} ${query.name}`;
      },
    });
  });
  const openList = () =>
    inClient(page, ({ myApp }) =>
      myApp.open('pages/smartSelect.html', {
        pageTitle: '国家',
        serverUrl: 'm/archives/system/mobilecountry?isChange=1',
        fieldName: 'viewName',
        selectValue: 2,
        backOnSelect: true,
      }),
    );
  await openList();
  await current(page).locator('[aria-pressed=true]', { hasText: '中国香港' }).waitFor();
  await current(page).getByText('中国台湾').click();
  await current(page).getByText('Indonesia').click();
  await page.waitForFunction(() => document.title === '3 中国台湾');
  await openList();
  await current(page).getByText('国家').waitFor();
  await current(page).locator('.back').click();
  await page.waitForFunction(() => document.title === 'undefined undefined');
});

test('a tenant’s theme colours the client and leaves after its end', async () => {
  const minute = 60_000;
  const client = await openClient({
    prepare: (world) => {
      const endTime = new Date(Date.now() + 3 * minute);
      const text = `${endTime.getFullYear()}-${endTime.getMonth() + 1}-${endTime.getDate()} ${endTime.toTimeString().slice(0, 8)}`;
      world.tenant.theme = {
        url: './theme/default/red.css',
        isAvailable: true,
        endTime: text,
        iCorpId: 1,
        cCorpName: '元禾',
      };
    },
    clock: true,
  });
  const { page } = client;
  await page.waitForFunction(`(${brand})() === '#c8262c'`);
  await page.clock.runFor(11 * minute);
  expect(await page.evaluate(brand)).not.toBe('#c8262c');
});

test('a language change brings all texts in that language', async () => {
  const { page } = await openClient({ settings: { runtime: { isOpenMultilingual: true } } });
  await page.getByPlaceholder('Password').waitFor();
  await page.getByText('English').click();
  await page.locator('.wheel').getByText('简体中文').click();
  await page.getByText('Done', { exact: true }).click();
  await page.getByPlaceholder('请输入密码').waitFor();
});

test('a tenant’s script extends a screen; one from elsewhere is not fetched', async () => {
  const fetched: string[] = [];
  const { page } = await openClient({
    prepare: (world) => {
      world.tenant.extensions['pages/quickOrder.html'] = '/extension.js';
      world.tenant.extensions['pages/user.html'] = 'https://elsewhere.example/extension.js';
    },
    route: async (route) => {
      fetched.push(new URL(route.request().url()).origin);
      await route.fulfill({ body: "return { pageInit(page) { document.title = 'extended ' + page.url; } };" });
    },
    user: 'dealer',
  });
  await page.click('[data-view=view-3]');
  await page.waitForFunction(() => document.title === 'extended pages/quickOrder.html');
  await page.click('[data-view=view-5]');
  await current(page).getByText('我的').waitFor();
  expect(fetched).toHaveLength(1);
});
