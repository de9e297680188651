/*
 * Opens the manager's product view and checks its lists: searching, filters, paging, sparse
 * records, masked values and rights. Tests steer the server in two ways: `prepare` changes
 * accounts and settings as the client is opened, and `world.faults` delays or replaces the answer
 * of a route. A list is reached through openProducts and then, where another one is wanted,
 * through show, which needs the title menu and therefore a user with several lists. Answers arrive
 * at their own time, so texts and counts are mostly polled instead of read once.
 */
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { type Client, current, open, openClient, tap, toast } from './client';

/**
 * Lists draw their entries in one of two shapes, and this covers both, so that the helpers work
 * whichever list is open.
 */
const rows = ({ page }: Client) => current(page).locator('.product-row, .folded-row');

async function openProducts(client: Client) {
  await client.page.click('[data-view=view-4]');
  await rows(client).first().waitFor();
}

async function show({ page }: Client, name: string) {
  await current(page).locator('.title-menu').click();
  await page.locator('.layer.open .menu-item', { hasText: name }).click();
  // Waits for the title alone. The rows of the new list may still be on their way when this
  // returns, so callers have to wait for them separately.
  await current(page).locator('.title-menu', { hasText: name }).waitFor();
}

const filter = ({ page }: Client) => tap(page, '筛选');
const finish = ({ page }: Client) => page.getByRole('button', { name: '完成' }).click();

test('a manager finds a product that is off the shelf and reads all about it', async () => {
  const client = await openClient({ user: 'manager' });
  const { page } = client;
  await openProducts(client);
  await filter(client);
  await page.locator('[name=productKeyword]').fill('土蜂蜜');
  await page.getByRole('button', { name: '下架' }).click();
  await finish(client);
  // An array with one matcher demands exactly one row. The s flag lets the dots run across line
  // breaks, since innerText puts the parts of a row on several lines.
  await expect.poll(() => rows(client).allInnerTexts()).toEqual([expect.stringMatching(/龙坞茶社土蜂蜜.*SP.*58\.00/s)]);

  await rows(client).getByRole('button').click();
  await current(page).getByText('土蜂蜜 500g', { exact: false }).waitFor();
  await current(page).getByText('商品SKU').click();
  await expect.poll(() => toast(page).innerText()).toBe('该商品无相关SKU信息');
  await tap(page, '商品图册(3)');
  await current(page).getByAltText('商品图片').nth(2).waitFor();
});

test('each list has its own filter, and a late answer stays out of the next one', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  await openProducts(client);
  // The price list is left before its answer can come, 600 ms later. Were that answer drawn, it
  // would land in the discount list opened next.
  world.faults.set(router.HTTP_PRODUCT_GETPRODUCTPRICES, { delay: 600 });
  await show(client, '商品价格表');
  await show(client, '客户折扣');
  await rows(client).first().waitFor();
  await filter(client);
  // One dimension always holds, and names what is searched for.
  await page.getByRole('button', { name: '客户分类' }).click();
  await page.getByLabel('客户分类', { exact: true }).fill('酒楼');
  await finish(client);
  await expect.poll(() => rows(client).count()).toBe(1);
  await rows(client).click();
  await current(page).getByText('旺季餐饮渠道支持').waitFor();
  // 700 ms is longer than the delay of 600, so the late answer has arrived by now, and the single
  // filtered row must still stand alone.
  await page.waitForTimeout(700);
  expect(await rows(client).count()).toBe(1);

  await show(client, '商品库存量');
  // The search for 酒楼 belongs to the discount list; carried over to this one, it would leave fewer
  // rows.
  await expect.poll(() => rows(client).count()).toBeGreaterThan(5);
  // What this list begins with is no search of the user's.
  await current(page).getByLabel('筛选', { exact: true }).waitFor();
});

test('a price is read with all its decimals, and a stock once, though the server gives its page again', async () => {
  const client = await openClient({
    user: 'manager',
    prepare: ({ tenant }) => {
      // With two decimals 0.0375 would read 0.04; four are needed to show the price as it is.
      tenant.pricePrecision.unitPricePrecision = 4;
    },
  });
  const { page, world } = client;
  await openProducts(client);
  const screw = { product: { code: 'SP9', name: '木螺丝', unit: { name: '颗' } }, price: 0.0375 };
  world.faults.set(router.HTTP_PRODUCT_GETPRODUCTPRICES, { answer: { code: 200, data: { content: [screw] } } });
  await show(client, '商品价格表');
  await current(page).getByText('￥0.0375/颗').waitFor();

  // The fault gives the same ten stocks whichever page is asked for. If scrolling to the end asks
  // again, the repeated entries must not be added: 10 rows, not 20.
  const stocks = Array.from({ length: 10 }, (_, index) => ({ oProduct: { cCode: `SP${index}`, cName: '木螺丝' } }));
  const answer = { code: 200, data: { data: stocks, totalCount: 10 } };
  world.faults.set(router.HTTP_PRODUCT_GETINVENTORIES, { answer });
  await show(client, '商品库存量');
  await rows(client).last().scrollIntoViewIfNeeded();
  await current(page).getByText('没有更多了哦~').waitFor();
  expect(await rows(client).count()).toBe(10);
});

test('a product of which little is known can be read', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const product = { cCode: 'SP9', cName: '散装桂圆', oUnit: { cName: '公斤' }, hasSpecs: true };
  // Null is a value here and differs from a missing key: defaults in a destructuring would not
  // apply to it. The auxiliary unit is harsher still, an object that exists but holds nulls.
  const unknown = { fSalePrice: null, iMinOrderQuantity: null, iOrder: null, lsAlbums: null, lsProductSkus: null };
  const data = { product: { ...product, ...unknown, oProductAuxUnit: { oUnit: null, iConversionRate: null } } };
  world.faults.set(router.HTTP_PRODUCT_GETCORPPRODUCT, { answer: { code: 200, data } });
  await open(page, 'corpPages/productDetailManage.html?pid=9&bizid=9');
  await current(page).getByText('主：公斤;', { exact: true }).waitFor();
  // Looks through the whole text of the page, so a null printed beside any label would be found.
  expect(await current(page).innerText()).not.toContain('null');
  await current(page).getByText('商品SKU').click();
  await current(page).getByText('商品属性').waitFor();
});

test('a discount that is hidden from a manager shows its mask', async () => {
  const client = await openClient({
    user: 'clerk',
    prepare: (world) => {
      const clerk = world.accounts.find(({ user }) => user.cUserName === 'clerk')!;
      // With this single right the product view opens on the discounts, so no call of show is
      // needed.
      clerk.rights = ['agentSalesShow'];
      // The mask replaces the number alone; the page still adds its percent sign, hence ***%.
      clerk.hiddenPrices = [{ cSettingCode: 'HIDPRICE', cFieldsCode: 'iRate', cReplaceValue: '***' }];
    },
  });
  await openProducts(client);
  await expect.poll(() => rows(client).first().innerText()).toContain('***%');
});

test('a manager sees the lists and tools that he has rights for', async () => {
  const client = await openClient({
    user: 'clerk',
    prepare: (world) => {
      const clerk = world.accounts.find(({ user }) => user.cUserName === 'clerk')!;
      // One right gives one list. There is nothing to switch to, so the title must not offer a
      // menu, and one link is left in the bar.
      clerk.rights = ['productPriceShow'];
    },
  });
  const { page } = client;
  await openProducts(client);
  // Polling for the title comes first: the counts below do not wait, and a count of 0 would also
  // hold on a page not yet drawn.
  await expect.poll(() => current(page).locator('h1').innerText()).toBe('商品价格表');
  expect(await current(page).locator('.title-menu').count()).toBe(0);
  expect(await current(page).locator('.navbar-link').count()).toBe(1);
});
