/*
 * Drives a product page that a tenant's script has given a list of SKUs, in a real browser against
 * a simulated server. Each test opens a client on its own world, chooses quantities in the rows of
 * the list, and then compares the list's total, the world's cart and the world's draft order. The
 * tests also end logins halfway to see which choices come back afterwards. The last one runs a
 * small script of its own in place of the list.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { FloatCalc } from '../records/decimal';
import type { Article } from '../server/goods/articles';
import { sample } from '../server/goods/catalogueSeed';
import { skuListScript } from '../server/tenant/tenant';
import type { World } from '../server/world';
import { current, endLogins, inClient, logIn, open, openClient, tap, toast } from './client';

/**
 * Has to run before the client starts, so it is given as prepare or called from one. The auxiliary
 * unit is switched on because the expected lines also carry their quantity in cartons.
 */
const withSkuList = ({ tenant }: World) => {
  tenant.extensions['pages/productDetail.html'] = `/${skuListScript}`;
  tenant.options.OPENAUXUNIT = true;
};
const openProduct = (page: Page, { id, bizProductId }: Article) =>
  open(page, `pages/productDetail.html?pid=${id}&bizProductId=${bizProductId}`);
/**
 * The text matches in part, so a flavour alone finds its row, while orange and apple are named
 * with both of their specs.
 */
const row = (page: Page, specs: string) => current(page).locator('.detail-sku', { hasText: specs });
/**
 * The footer has the class of the rows as well, hence the tag in the selector. Line breaks between
 * its parts become single blanks, so that the total compares as one string.
 */
const total = async (page: Page) => (await current(page).locator('footer.detail-sku').innerText()).replace(/\s+/g, ' ');

test('a tenant’s script puts all SKUs on the product’s page; they are ordered together as they add up', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: withSkuList });
  const juice = sample.twoSpecs;
  await openProduct(page, juice);
  await tap(page, '立即订购');
  await toast(page).getByText('还没选择商品').waitFor();
  // With the list in place, the page's own demand to choose specs must not show up beside the
  // toast.
  expect(await current(page).getByText('请选择颜色分类、具体规格').count()).toBe(0);

  const [orange, apple] = ['口味:橙子 规格:300ml', '口味:苹果 规格:1L'];
  // 选购 puts in the first piece and each 增加 one more: 1 + 1 + 1 = 3.
  await row(page, orange!).getByLabel('选购').click();
  await row(page, orange!).getByLabel('增加').click();
  await row(page, orange!).getByLabel('增加').click();
  await row(page, apple!).getByLabel('选购').click();
  await row(page, apple!).locator('input').fill('24');
  // What is taken back to nothing is no line any more.
  await row(page, '口味:西柚').getByLabel('选购').click();
  await row(page, '口味:西柚').getByLabel('减少').click();
  await row(page, '口味:西柚').getByLabel('选购').waitFor();

  // The catalogue parts specs with semicolons and the list shows them with blanks, so they are
  // made alike before comparing.
  const skuOf = (specs: string) =>
    juice.lsProductSkus.find(({ cSpecDescription }) => cSpecDescription!.replaceAll(';', ' ') === specs)!;
  // Arrays must match in length and order, so a leftover grapefruit line would fail here. Twelve
  // pieces make a carton: 3 / 12 = 0.25 and 24 / 12 = 2.
  const items = [
    { iSKUId: skuOf(orange!).id, iQuantity: 3, iAuxUnitQuantity: 0.25 },
    { iSKUId: skuOf(apple!).id, iQuantity: 24, iAuxUnitQuantity: 2 },
  ];
  // The order's total is compared exactly further down, so the two sums are added with the decimal
  // helper and not with a bare plus.
  const amount = FloatCalc.add(3 * Number(skuOf(orange!).fSalePrice), 24 * Number(skuOf(apple!).fSalePrice));
  await expect.poll(() => total(page)).toBe(`共27盒 ￥${amount.toFixed(2)}`);

  // Lines already in the cart would spoil the comparison by length. The list keeps its quantities
  // after adding to the cart, which is why the order that follows has the same items.
  world.cart.lines = [];
  await tap(page, '加入购物车');
  await expect.poll(() => world.cart.lines).toMatchObject(items);
  await tap(page, '立即订购');
  await current(page).getByText('新增订单').waitFor();
  const { order } = world.draftOrder.drafts[0]!;
  expect(order.oOrderDetails).toMatchObject(items);
  expect(order.fTotalMoney).toBe(amount);
  await tap(page, '提交订单');
  await page.locator('.layer-dialog.open').getByLabel('关闭').click();
  // Once the order is submitted the rows are back at their 选购 button, so nothing can be ordered
  // twice by mistake.
  await row(page, orange!).getByLabel('选购').waitFor();
});

test('a SKU begins with one piece, and what falls or is typed below its minimum becomes that', async () => {
  const { page } = await openClient({
    user: 'dealer',
    prepare: (world) => {
      withSkuList(world);
      // Amounts are rounded as money is, whatever the tenant says of prices.
      Object.assign(world.tenant, { pricePrecision: null });
    },
  });
  await openProduct(page, sample.minimum);
  // A locator looks its element up anew at each use, so this one also serves after the page has
  // been left and come back to.
  const place = row(page, '6盒 起订');
  const quantity = () => place.locator('input').inputValue();
  await place.getByLabel('选购').click();
  await place.getByLabel('增加').click();
  // Going up from 1 to 2 is let pass although the minimum is 6; only the step down brings the
  // correction.
  expect(await quantity()).toBe('2');
  await place.getByLabel('减少').click();
  await toast(page).getByText('最小订购量不能小于6').waitFor();
  expect(await quantity()).toBe('6');
  await place.locator('input').fill('4');
  await place.locator('input').blur();
  expect(await quantity()).toBe('6');
  await expect.poll(() => total(page)).toBe('共6盒 ￥111.00');

  // Who has looked into the cart, and there at the same product, comes back to his own list.
  await open(page, 'pages/scart.html');
  await openProduct(page, sample.minimum);
  await place.getByLabel('选购').waitFor();
  await inClient(page, ({ myApp }) => myApp.back());
  await inClient(page, ({ myApp }) => myApp.back());
  expect(await quantity()).toBe('6');
  // Zero isn't raised to 6 as 4 was: it takes the SKU out of the list.
  await place.locator('input').fill('0');
  await place.locator('input').blur();
  await place.getByLabel('选购').waitFor();

  await openProduct(page, sample.longName);
  await tap(page, '选购');
  await expect.poll(() => total(page)).toBe('共1套 ￥128,888.88');

  // What is sold by the carton only is typed in cartons.
  await openProduct(page, sample.cartonsOnly);
  await tap(page, '选购');
  await current(page).locator('.detail-sku input').fill('3');
  // Three cartons of 12 are 36 bottles, at 38.50 each 1,386.00.
  await expect.poll(() => total(page)).toBe('共36瓶 ￥1,386.00');
});

test('when the login ends, what isn’t in the cart or ordered yet waits in the list', async () => {
  const client = await openClient({ user: 'dealer', prepare: withSkuList });
  const { page } = client;
  const [orange, apple, grapefruit] = ['口味:橙子 规格:300ml', '口味:苹果 规格:1L', '口味:西柚'];
  // The button is pressed with a dead login, which leads to the login form. After logging in, the
  // product is opened again; orange must be unchosen there, since it went into the cart earlier.
  const endLogin = async (button: string, next = '查看全部商品') => {
    await endLogins(client);
    await tap(page, button);
    await logIn(client, 'dealer');
    await current(page).getByText(next).first().waitFor();
    await openProduct(page, sample.twoSpecs);
    await row(page, orange!).getByLabel('选购').waitFor();
  };
  await openProduct(page, sample.twoSpecs);
  await row(page, orange!).getByLabel('选购').click();
  await tap(page, '加入购物车');
  // The toast is awaited so that orange is surely in the cart before the login ends.
  await toast(page).getByText('加入购物车成功！').waitFor();
  await row(page, apple!).getByLabel('选购').click();
  await row(page, apple!).locator('input').fill('24');
  await endLogin('加入购物车');
  await expect.poll(() => total(page)).toMatch('共24盒');

  await row(page, grapefruit!).getByLabel('选购').click();
  await tap(page, '立即订购');
  await current(page).getByText('新增订单').waitFor();
  // Leaving the order without submitting it keeps its goods in the list: 24 apple and 1 grapefruit
  // make the 25 below.
  await tap(page, '返回');
  await endLogin('立即订购');
  await expect.poll(() => total(page)).toMatch('共25盒');
  await tap(page, '立即订购');
  await current(page).getByText('新增订单').waitFor();
  await current(page).locator('.line-entry').first().waitFor();
  // The order opens again by itself.
  await endLogin('提交订单', '新增订单');
  // Counting doesn't wait, but endLogin has already seen a row of the list, so a footer would be
  // there. What the order has taken over no longer waits here.
  expect(await current(page).locator('footer.detail-sku').count()).toBe(0);

  // What is ordered another way after the next login doesn't wait any more.
  await row(page, apple!).getByLabel('选购').click();
  await endLogins(client);
  await tap(page, '加入购物车');
  await logIn(client, 'dealer');
  await current(page).getByText('新增订单').waitFor();
  const { id, bizProductId } = sample.twoSpecs;
  // This address names the product by id, where openProduct writes pid. Apple goes into the cart
  // from here, and the list opened by pid afterwards must not bring back the piece that was
  // waiting.
  await open(page, `pages/productDetail.html?id=${id}&bizProductId=${bizProductId}`);
  await row(page, apple!).getByLabel('选购').click();
  await tap(page, '加入购物车');
  await toast(page).getByText('加入购物车成功！').waitFor();
  await openProduct(page, sample.twoSpecs);
  await row(page, apple!).getByLabel('选购').waitFor();
});

test('a tenant’s script finds the product on its page', async () => {
  const { page } = await openClient({
    user: 'dealer',
    prepare: ({ tenant }) => {
      tenant.extensions['pages/productDetail.html'] = '/extension.js';
    },
    // The script's text is the body of a function: its return hands over the hooks, and pageInit
    // gets the container in which it looks for the heading.
    route: (route) =>
      route.fulfill({
        body: "return { pageInit({ container }) { document.title = container.querySelector('h2').innerText; } };",
      }),
  });
  await openProduct(page, sample.plain);
  // The function runs in the browser and can't see this scope, so the name is passed along as an
  // argument.
  await page.waitForFunction((name) => document.title === name, sample.plain.cName);
});
