import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import { current, inClient, openClient } from './client';

const open = (page: Page, address: string) => inClient(page, ({ myApp }, address) => myApp.open(address), address);

/** Where a button stands. */
async function placeOf(page: Page, name: string | RegExp) {
  const button = current(page).getByRole('button', { name }).first();
  await button.click({ trial: true });
  const { x, y, width, height } = (await button.boundingBox())!;
  return [x + width / 2, y + height / 2] as const;
}

test.each([
  ['pages/scart.html', '立即结算', '提交订单', 'scart'],
  ['pages/orderDetail.html?oid=XSDD-2001-0004', '去付款', '提交', 'orderInfo'],
])('%s: the second tap on "%s" is not for "%s"; the arrow takes each one', async (address, first, second, under) => {
  const { page, world } = await openClient({
    user: 'dealer',
    context: { isQuick: true },
    prepare: ({ cart }) => putInCart(cart, 2001, sample.plain, 3),
  });
  await open(page, 'pages/products.html');
  await open(page, address);
  const held = [world.orders.length, world.payments.vouchers.length];
  const place = await placeOf(page, first);
  await page.touchscreen.tap(...place);
  const below = await placeOf(page, second);
  expect(Math.hypot(place[0] - below[0], place[1] - below[1])).toBeLessThan(30);
  await page.touchscreen.tap(...place);
  await page.waitForTimeout(500);
  await placeOf(page, second);
  expect([world.orders.length, world.payments.vouchers.length]).toEqual(held);

  const arrow = await placeOf(page, '返回');
  for (const name of [under, 'products', 'home']) {
    await page.touchscreen.tap(...arrow);
    await page.locator(`.view:not(.sliding) > .page-current[data-page=${name}]`).waitFor();
  }
});

test.each([
  ['orderLists', 'pages/ordersList.html', /^提交$/],
  ['messageCenter', 'pages/messageCenter.html', '删除'],
])('%s: the second tap on a row is not for what takes its place', async (name, address, button) => {
  const { page } = await openClient({ user: 'dealer', context: { isQuick: true } });
  await open(page, address);
  const place = await placeOf(page, button);
  await page.touchscreen.tap(...place);
  await page.waitForTimeout(500);
  await page.touchscreen.tap(...place);
  await page.waitForTimeout(500);
  await page.locator(`.view:not(.sliding) > .page-current[data-page=${name}]`).waitFor();
});

test('neither tap sends a number that has been put right under the finger', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    context: { isQuick: true },
    prepare: ({ orders }) => {
      orders[0]!.oRebates = [{ cRebateNo: 'FL-2001-8001', cUseWayCode: 'TOPRODUCT', fOrderRebateMoney: 80.5 }];
    },
  });
  await open(page, 'corpPages/rebateChange.html?cRebateNo=FL-2001-8001');
  await current(page).getByLabel('备注').fill('季度核算');
  const place = await placeOf(page, '确定');
  await current(page).getByLabel('返利金额').fill('80.4');
  await page.touchscreen.tap(...place);
  await page.touchscreen.tap(...place);
  await page.waitForTimeout(500);
  expect(await current(page).getByLabel('返利金额').inputValue()).toBe('80.5');
  const granted = () => world.rebates.find(({ cRebateNo }) => cRebateNo === 'FL-2001-8001')!.fRebateMoney;
  expect(granted()).toBe(680);
  // Who taps elsewhere on the button has seen it.
  await page.touchscreen.tap(place[0] + 80, place[1]);
  await expect.poll(granted).toBe(80.5);
});

test('the second tap on the button of a filter is not for the tab that lies under it', async () => {
  const { page } = await openClient({ user: 'manager', context: { isQuick: true } });
  await page.click('[data-view=view-2]');
  await current(page).getByRole('button', { name: '筛选' }).click();
  await page.locator('.layer-panel').getByText('完成').dblclick();
  await page.locator('.layer-panel').waitFor({ state: 'detached' });
  await current(page).getByText('XSDD-2001-0004').waitFor();
});

test('the second tap on an organisation is not for the one that has moved under the finger', async () => {
  const { page } = await openClient({
    user: 'platform',
    context: { isQuick: true },
    prepare: ({ company }) => {
      const { units } = company.companies[1]!;
      for (let id = 901; id < 910; id += 1) units.push({ ...units[0]!, saleOrgId: id, orgName: `第${id}分公司` });
    },
  });
  await page.click('[data-view=view-2]');
  const place = await placeOf(page, '第901分公司');
  await page.touchscreen.tap(...place);
  const chosen = current(page).locator('.chip.on');
  await chosen.getByText('901').waitFor();
  await page.waitForTimeout(200);
  await page.touchscreen.tap(...place);
  await page.waitForTimeout(300);
  expect(await chosen.innerText()).toBe('第901分公司');
});

test('the second tap on "展开更多" is not for the row that has come up under it', async () => {
  const { page } = await openClient({
    user: 'dealer',
    context: { isQuick: true },
    prepare: ({ cart }) => putInCart(cart, 2001, sample.plain, 3),
  });
  await page.click('[data-view=view-4]');
  await page.touchscreen.tap(...(await placeOf(page, '立即结算')));
  const place = await placeOf(page, '展开更多');
  await page.touchscreen.tap(...place);
  await placeOf(page, '收起更多');
  await page.touchscreen.tap(...place);
  await page.waitForTimeout(300);
  await placeOf(page, '提交订单');
});
