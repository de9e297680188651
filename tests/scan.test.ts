/*
 * Drives barcode ordering from the scanned code to the submitted order, in the app, WeChat and Qel
 * hosts. `hold` types a code in place of a camera, a dialog then takes the quantity, and the list
 * adds up what was scanned until it is settled into a draft order. The codes are kept in
 * localStorage under a key whose prefix depends on the host, with a user name in each entry, so
 * some tests read or fill that store directly. Quantities carry over from step to step, so
 * changing one also changes the totals expected further down.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { ScanCode } from '../records/scanCode';
import { sample } from '../server/goods/catalogueSeed';
import { answer, current, endLogins, logIn, open, openClient, shopOpens, tap, toast } from './client';

const UNKNOWN = '6999999999999';
const barcodeOf = (article: { lsProductSkus: { cBarCode: string }[] }) => article.lsProductSkus[0]!.cBarCode;
const [nuts, oil, grapes, candy] = [sample.plain, sample.tiers, sample.byWeight, sample.sameBarcode].map(barcodeOf);

/**
 * In the app the scanner is a frame of its own, and its questions stand in a second frame inside
 * it. Locators on the page itself reach into neither.
 */
const scanner = (page: Page) => page.frameLocator('[id="pages/scanCode.html"]');
const overScanner = (page: Page) => scanner(page).frameLocator('iframe');
const hold = async (page: Page, code: string) => {
  await page.getByPlaceholder('Anything else').fill(code);
  await page.keyboard.press('Enter');
};
const openList = (page: Page, query = {}) => open(page, 'pages/scanCodeList.html', query);
const row = (page: Page, code: string) => current(page).locator('.swipe-row', { hasText: code });
const shown = (page: Page) => current(page).locator('.scan-count').innerText();
const settle = (page: Page) => tap(page, '去结算');
/**
 * Gives the entries of all users, not just of the one logged in, and an empty array where nothing
 * has been stored.
 */
const stored = (page: Page): Promise<ScanCode[]> =>
  page.evaluate(() => JSON.parse(localStorage.getItem('phone:codeList') ?? '[]'));

test('a shelf of codes is scanned in the app and ordered as it stands in the list', async () => {
  const { page, world } = await openClient({ path: '/?host=app', user: 'dealer' });
  await page.evaluate(() => {
    // This entry belongs to another user. It counts among the six stored before the order is
    // submitted, and must be the only one left afterwards.
    const others = [{ barcode: '6900000001011', count: 7, userName: 'somebody' }];
    localStorage.setItem('phone:codeList', JSON.stringify(others));
  });
  await page.click('[data-view=view-3]');
  await tap(page, '扫码订');

  await hold(page, 'no code!');
  await page.getByText('继续扫描').click();
  // `more` is the number of taps on plus after the first piece. Nuts come as 1 + 2 and later once
  // more as 1, which makes 4 in a single row.
  for (const [code, more] of [
    [nuts, 2],
    [oil, 0],
    [candy, 1],
    [UNKNOWN, 0],
    [nuts, 0],
  ] as const) {
    await hold(page, code!);
    for (let count = 0; count < more; count++) await overScanner(page).getByLabel('增加').click();
    await overScanner(page).getByText('加入清单').click();
  }
  await page.getByRole('button', { name: 'Leave' }).click();
  await scanner(page).getByText('手动输入').click();
  // The zero-width space in front and the full-width digit in place of the first 6 have to be
  // normalised, or the code would not find the grapes.
  await overScanner(page)
    .getByPlaceholder('请输入条形码')
    .fill(`\u200b${grapes!.replace('6', '６')}`);
  await overScanner(page).getByText('确定').click();
  await overScanner(page).locator('input').fill('1.25');
  await overScanner(page).getByText('加入清单').click();
  await page.getByRole('button', { name: 'Leave' }).click();
  await expect.poll(() => scanner(page).locator('.badge').innerText()).toBe('5');
  await scanner(page).getByText('已选清单').click();
  // 4 nuts, 1 oil, 2 candy, 1 unknown and 1.25 grapes make 9.25 pieces of 5 kinds. The badge above
  // counts kinds only.
  await expect.poll(() => shown(page)).toBe('5种9.25件');

  await row(page, oil!).getByLabel('增加').click();
  await row(page, oil!).locator('.stepper-value').click();
  // The tap on plus has brought oil from 1 to 2. A typed 0 neither removes the row nor stays:
  // leaving the field restores the 2.
  await row(page, oil!).locator('input').fill('0');
  await row(page, oil!).locator('input').blur();
  expect(await row(page, oil!).locator('input').inputValue()).toBe('2');

  // Two rows hold up the first attempt: the unknown code, and the candy, which needs a choice of
  // article. The second attempt goes on without the unknown one.
  await settle(page);
  await answer(page, '我再改改');
  await row(page, UNKNOWN).getByText('未找到该商品！').waitFor();
  await row(page, candy!).getByText('选择商品').click();
  await page.locator('.layer.open').getByText('口味:抹茶').click();
  await row(page, candy!).getByText('口味:抹茶').waitFor();
  await settle(page);
  await answer(page, '继续提交');
  await current(page).getByText('新增订单').waitFor();

  const lines = world.draftOrder.drafts[0]!.order.oOrderDetails;
  expect(lines.map(({ iSKUId, iQuantity }) => [iSKUId, iQuantity])).toEqual(
    expect.arrayContaining([
      [sample.plain.lsProductSkus[0]!.id, 4],
      [sample.tiers.lsProductSkus[0]!.id, 2],
      [sample.byWeight.lsProductSkus[0]!.id, 1.25],
      [sample.sameBarcode.lsProductSkus[1]!.id, 2],
    ]),
  );
  // `arrayContaining` would let further lines pass; the length shows that the unknown code has
  // become none.
  expect(lines).toHaveLength(4);
  // Five scanned codes and the other user's one: a draft alone takes nothing off the list, only
  // submitting does.
  expect(await stored(page)).toHaveLength(6);

  await tap(page, '提交订单');
  await expect.poll(() => stored(page)).toMatchObject([{ userName: 'somebody', count: 7 }]);
});

test('in WeChat one code follows the other; the list ends with the order', async () => {
  const { page, world } = await openClient({ path: '/?host=weixin', user: 'dealer' });
  const addScanned = async (code: string, count?: string) => {
    await hold(page, code);
    if (count) await page.locator('.layer.open input').fill(count);
    await answer(page, '加入清单');
  };
  await openList(page, { autoOpen: true });
  await hold(page, '中文');
  await answer(page, '继续扫描');
  // A 0 is raised to the minimum of 1 and still added, so the 2.5 that follows brings the row to
  // 3.5.
  await addScanned(nuts!, '0');
  await toast(page).getByText('订货量最少1件').waitFor();
  await addScanned(nuts!, '2.5');
  await hold(page, oil!);
  await answer(page, '取消');
  await expect.poll(() => shown(page)).toBe('1种3.50件');

  await row(page, nuts!).locator('.stepper-value').click();
  // The typed 4 is not confirmed before the next scan starts, and has to count all the same: 4 + 6
  // + 1 = 11.
  await row(page, nuts!).locator('input').fill('4');
  await tap(page, '扫描条形码');
  await addScanned(nuts!, '6');
  await hold(page, oil!);
  await answer(page, '取消');
  await row(page, nuts!).getByLabel('增加').click();
  await expect.poll(() => shown(page)).toBe('1种11.00件');
  // With the login gone, settling leads to the login form. The list must survive that, since the
  // order below still expects all 11 pieces.
  await endLogins({ page, world });
  await settle(page);
  await page.locator('#mylogin').waitFor();
  await logIn({ page }, 'dealer');
  await openList(page);
  await settle(page);
  await tap(page, '提交订单');
  await expect.poll(() => world.orders.at(-1)?.oOrderDetails).toMatchObject([{ iQuantity: 11 }]);
  // Only who opens the list wants to scan at once.
  await page.locator('.layer-dialog.open').getByLabel('关闭').click();
  await current(page).getByText('还没有扫描商品').waitFor();
  expect(await page.getByPlaceholder('Anything else').count()).toBe(0);
});

test('what a manager scans for one customer stands in no other one’s list', async () => {
  const { page } = await openClient({ path: '/?host=app', user: 'manager' });
  const openFor = async (customer: string) => {
    await page.click('[data-view=view-3]');
    await current(page).locator('.customer', { hasText: customer }).getByText('代下单').click();
    await shopOpens(page);
    await openList(page);
  };
  const leave = async () => {
    await page.click('[data-view=view-5]');
    await tap(page, '返回管理端');
    // `openFor` clicks this tab by its `data-view` alone, so the manager's own tab bar has to be
    // back before the next customer is opened.
    await page.locator('[data-view=view-3]', { hasText: '客户' }).waitFor();
  };
  await openFor('体验客户');
  await current(page).getByLabel('扫描条形码').click();
  await hold(page, nuts!);
  await overScanner(page).getByText('加入清单').click();
  await page.getByRole('button', { name: 'Leave' }).click();
  await scanner(page).getByText('已选清单').click();
  await expect.poll(() => shown(page)).toBe('1种1.00件');
  await current(page).locator('.navbar-link.back').click();
  await leave();
  await openFor('杭州拱墅');
  await current(page).getByText('还没有扫描商品').waitFor();
  await current(page).locator('.navbar-link.back').click();
  await leave();
  // Finding the code again shows that the lists are kept apart by customer, rather than emptied at
  // each change.
  await openFor('体验客户');
  await row(page, nuts!).waitFor();
});

test('without an answer nothing is lost, and the Qel host shows what it keeps', async () => {
  const { page, world } = await openClient({ path: '/qellogin?host=qel&code=dealer' });
  await current(page).locator('.product-card').first().waitFor();
  await page.evaluate((barcode) => {
    const codes = [{ barcode, count: 1, userName: 'dealer' }];
    localStorage.setItem('qel:codeList', JSON.stringify(codes));
  }, nuts);
  await openList(page);
  world.faults.set(router.HTTP_ORDER_GENERATEORDERBYBARCODES, { answer: { code: 999, message: '系统繁忙' } });
  // Two taps bring the stored 1 to 3, and the failed attempt to settle must leave that count
  // alone.
  await row(page, nuts!).getByLabel('增加').dblclick();
  await settle(page);
  await toast(page).getByText('系统繁忙').waitFor();
  await expect.poll(() => shown(page)).toBe('1种3.00件');
  world.faults.clear();
  await settle(page);
  await current(page).getByText('新增订单').waitFor();
  expect(world.draftOrder.drafts[0]!.order.oOrderDetails).toMatchObject([{ iQuantity: 3 }]);

  // Meanwhile it is taken off the shelf.
  await current(page).locator('.navbar-link.back').click();
  // The answer names the code but has no article for it. The trailing star lets the address match
  // with whatever query it carries.
  await page.route(`**/${router.HTTP_ORDER_GENERATEORDERBYBARCODES.split('?')[0]}*`, (route) =>
    route.fulfill({ json: { code: 200, data: { [nuts!]: [] } } }),
  );
  await settle(page);
  await answer(page, '我再改改');
  await row(page, nuts!).getByText('未找到该商品！').waitFor();
});
