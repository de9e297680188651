/*
 * Drives the checkout in a browser and checks which gifts reach the order that the server side
 * stores. openCheckout fills the cart, goes from the cart tab to the checkout and returns the
 * client; openGifts moves on to the screen where gifts are chosen, and enter types a quantity
 * there. The locators search the page that current gives, so each helper needs its own screen in
 * front. The tests set faults and read orders in world, the state behind the server, and take the
 * last order as the one just submitted.
 */
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { router } from '../app/router';
import type { Article } from '../server/goods/articles';
import { sample } from '../server/goods/catalogueSeed';
import { packages } from '../server/goods/packages';
import { promotions } from '../server/goods/promotionSeed';
import { putInCart, putPackageInCart } from '../server/orders/cart';
import type { World } from '../server/world';
import { answer, type Client, current, endLogins, logIn, openClient, tap, toast } from './client';

const customers = { dealer: 2001, hidden: 2002 };
const { withGift, fixedPrice, plain, oneSpec, discounted } = sample;

/** Earns two gifts of choice, twice. */
const milk: [Article, number][] = [
  [withGift, 100],
  [fixedPrice, 2],
];

/** Settles a cart with these goods in it. */
async function openCheckout(
  user: keyof typeof customers,
  goods: [Article, number][],
  prepare?: (world: World) => void,
): Promise<Client> {
  const client = await openClient({
    user,
    prepare: (world) => {
      world.cart.lines = [];
      for (const [article, quantity] of goods) putInCart(world.cart, customers[user], article, quantity);
      // Comes last, because the emptying of the cart above would take away what it adds, such as
      // the packages of the first test.
      prepare?.(world);
    },
  });
  await client.page.click('[data-view=view-4]');
  await tap(client.page, '立即结算');
  await current(client.page).getByText('货品清单').waitFor();
  return client;
}

const gift = (page: Page, { cName }: Article) => current(page).locator('.gift-row', { hasText: cName });
/**
 * A product can be bought and given in the same order; the mark 赠品 keeps its bought line out.
 */
const giftLine = (page: Page, { cName }: Article) =>
  current(page).locator('.line-entry', { hasText: cName }).filter({ hasText: '赠品' });
const counts = (page: Page) => current(page).locator('.gift-counts').innerText();
const sheet = (page: Page) => page.locator('.layer-sheet.open');
/**
 * Resolves when no element is marked unpriced any more, and at once if none is, so it belongs
 * after a step that sets the prices in motion.
 */
const priced = (page: Page) => current(page).locator('.unpriced').first().waitFor({ state: 'detached' });

async function openGifts(page: Page) {
  await current(page).getByText('您已满足获赠条件').click();
  await current(page).locator('.gift-counts').waitFor();
}

async function enter(page: Page, article: Article, quantity: string) {
  await gift(page, article).locator('input').fill(quantity);
  await gift(page, article).locator('input').blur();
}

test('a chosen gift, a rebate, a coupon and a package make one order, as it stood on the screen', async () => {
  const { page, world } = await openCheckout('dealer', milk, ({ cart, tenant }) => {
    putPackageInCart(cart, customers.dealer, packages.party, 2);
    Object.assign(tenant.options, { OPENCOUPONS: true, AGENTSYNCWMB: true });
  });
  await current(page).getByText('可用优惠券').click();
  await current(page).getByRole('checkbox', { name: '满500减30' }).click();
  await tap(page, '确定');
  await priced(page);
  await current(page).getByText('元返利').click();
  const rebate = current(page).locator('.card', { hasText: '新店开业支持' });
  await rebate.locator('input').fill('50');
  await rebate.locator('input').blur();
  await tap(page, '确定');
  await current(page).getByText('本次使用').getByText('50').waitFor();

  await openGifts(page);
  await gift(page, plain).getByLabel('减少').click();
  await gift(page, plain).getByLabel('减少').click();
  // The digit is a full-width one, as Chinese keyboards can type it; the order must still hold the
  // number 2.
  await enter(page, oneSpec, '２');
  // The first tap meets a refusal and shows its message. Once the fault is cleared the same tap
  // must open the sheet, so a failed load may not be remembered.
  world.faults.set(router.HTTP_PRODUCT_GETPRODUCTSPECISKUINFO, { answer: { code: 999, message: '商品资料维护中' } });
  await gift(page, oneSpec).getByText('口味:无糖').click();
  await toast(page).getByText('商品资料维护中').waitFor();
  world.faults.clear();
  await gift(page, oneSpec).getByText('口味:无糖').click();
  await sheet(page).getByText('蜜桃').click();
  await sheet(page).getByText('确定').click();
  await gift(page, oneSpec).getByText('口味:蜜桃').waitFor();
  // The two pieces just entered count 48 each, 2 × 48 = 96, which stays within the 100 bought. The
  // 6 includes gifts that were there already.
  await expect.poll(() => counts(page)).toBe('购买数量: 100; 折抵数量: 96; 已选数量: 6;');
  await tap(page, '确定');

  await giftLine(page, oneSpec).getByText('蜜桃').waitFor();
  await priced(page);
  const paid = await current(page).locator('.bottom-bar .price').innerText();
  const count = world.orders.length;
  await tap(page, '提交订单');
  await page.getByText('保存成功！').waitFor();
  expect(world.orders.length).toBe(count + 1);
  const order = world.orders.at(-1)!;
  // Strips the sign and the thousands commas, so a text like ￥1,234.50 becomes 1234.50 and
  // compares with the amount of the order at two decimals.
  expect(Number(order.fPayMoney).toFixed(2)).toBe(paid.replace(/[^\d.]/g, ''));
  expect(order).toMatchObject({
    fCouponsMoney: 30,
    fRebateMoney: 50,
    orderCoupons: [{ couponPk: 'YHQ-0001' }],
    oRebates: [{ cRebateNo: 'FL-2001-8002' }],
  });
  expect(order.oOrderDetailGroups).toContainEqual(
    expect.objectContaining({ iComPromotionGroupId: packages.party.id, iGroupQuantity: 2 }),
  );
  const gifts = order.oOrderDetails.filter(({ cOrderProductType }) => cOrderProductType === 'GIFT');
  expect(gifts.map(({ cSpecDescription, iQuantity }) => [cSpecDescription, iQuantity])).toContainEqual([
    '口味:蜜桃',
    2,
  ]);
});

test('too many gifts are refused, whichever promotion is in view, then lowered and accepted', async () => {
  const { page, world } = await openCheckout('dealer', [...milk, [plain, 45]]);
  // The gifts are found anew, this once.
  await current(page).locator('.line-entry', { hasText: plain.cName }).getByLabel('增加').first().click();
  await openGifts(page);
  await enter(page, plain, '3');
  // A third piece raises the offset from 96 to 3 × 48 = 144, more than the 100 bought, which is
  // what gets refused below.
  await expect.poll(() => counts(page)).toBe('购买数量: 100; 折抵数量: 144; 已选数量: 7;');
  // Puts another promotion in view, so that the refusal has to look beyond the one on the screen.
  await tap(page, '坚果炒货买赠');
  await tap(page, '确定');
  await toast(page).getByText('赠品数量已经超过限制').waitFor();
  // The screen has gone back to what must be changed.
  await enter(page, plain, '');
  expect(await gift(page, plain).locator('input').inputValue()).toBe('0');
  await enter(page, plain, '1');
  await tap(page, '确定');
  await giftLine(page, plain).getByText('×1').waitFor();
  await tap(page, '提交订单');
  await page.getByText('保存成功！').waitFor();
  const gifts = world.orders.at(-1)!.oOrderDetails.filter(({ cOrderProductType }) => cOrderProductType === 'GIFT');
  // The product plain stands in two lines of 1, not in one of 2, and toEqual holds the lines to
  // this order too.
  expect(gifts.map(({ iProductId, iQuantity }) => [iProductId, iQuantity])).toEqual([
    [plain.id, 1],
    [withGift.id, 4],
    [plain.id, 1],
    [discounted.id, 1],
  ]);
});

test('what is cleared is gone from the order, unless the user turns back', async () => {
  const { page } = await openCheckout('hidden', milk);
  await openGifts(page);
  // openGifts has waited for the counts, so this doesn't pass merely because the screen is still
  // empty.
  expect(await current(page).innerText()).not.toContain('32.80');
  const clear = async () => {
    await tap(page, '已选清单');
    await sheet(page).getByText('全部清空').click();
    await answer(page, '确定');
    await sheet(page).waitFor({ state: 'detached' });
    expect(await gift(page, plain).locator('input').inputValue()).toBe('0');
  };
  await clear();
  // Leaving by 返回 drops the clearing: the gift line is still in the checkout and the field shows 2
  // again.
  await tap(page, '返回');
  await giftLine(page, plain).first().waitFor();
  await openGifts(page);
  expect(await gift(page, plain).locator('input').inputValue()).toBe('2');
  await clear();
  // The locator uses nothing but the name, so an object with just that will do. The button 删除 lies
  // outside the row itself, hence the climb of two levels.
  await gift(page, { cName: '原品' } as Article)
    .locator('xpath=../..')
    .getByText('删除')
    .click();
  await expect.poll(() => counts(page)).toBe('购买数量: 100; 折抵数量: 0; 已选数量: 0;');
  await tap(page, '确定');
  await giftLine(page, withGift).waitFor({ state: 'detached' });
  await openGifts(page);
  // A choice of nothing is a choice too: opening the screen again must not bring the 2 back.
  expect(await gift(page, plain).locator('input').inputValue()).toBe('0');
});

test('gifts that were chosen are not replaced by others before that has been read', async () => {
  const { page, world } = await openCheckout('dealer', milk);
  await openGifts(page);
  await enter(page, plain, '0');
  await enter(page, oneSpec, '2');
  await tap(page, '确定');
  await giftLine(page, oneSpec).waitFor();
  await priced(page);
  const count = world.orders.length;
  const quantity = current(page).locator('.line-entry', { hasText: withGift.cName }).first();
  await quantity.locator('.stepper-value').click();
  await quantity.locator('input').fill('101');
  await tap(page, '提交订单');
  await toast(page).getByText('单据已有变化，请核对后再确认').waitFor();
  // The first tap only brings the new gifts onto the screen; the second one, after they can be
  // read, makes the order.
  expect(world.orders.length).toBe(count);
  await giftLine(page, plain).first().waitFor();
  await tap(page, '提交订单');
  await page.getByText('保存成功！').waitFor();
});

test('where any product will do, it is picked from the catalogue', async () => {
  const { page, world } = await openCheckout('dealer', [[sample.threeSpecs, 18]]);
  await openGifts(page);
  await tap(page, '去选择');
  const { cName } = discounted;
  await current(page).getByPlaceholder('搜索').fill(cName);
  await page.keyboard.press('Enter');
  const product = current(page).locator('.product-row', { hasText: cName });
  await product.getByLabel('选购').click();
  for (let more = 0; more < 2; more += 1) await product.getByLabel('增加').click();
  await tap(page, '确定');
  await gift(page, discounted).getByText('26.40').waitFor();
  // One tap on 选购 and two on 增加 make three pieces. At 26.40 each they come to 79.20, so 78.40 of
  // the 157.60 was chosen before. One piece of plain less is enough to get the gifts accepted.
  await expect.poll(() => counts(page)).toBe('购买金额: 3,024.00; 折抵金额: 3,000.00; 已选金额: 157.60;');
  await tap(page, '确定');
  await toast(page).getByText('赠品数量已经超过限制').waitFor();
  await gift(page, plain).getByLabel('减少').click();
  await tap(page, '确定');
  await giftLine(page, discounted).getByText('×3').waitFor();
  await tap(page, '提交订单');
  await page.getByText('保存成功！').waitFor();
  expect(world.orders.at(-1)!.oOrderDetails).toMatchObject([
    { iProductId: sample.threeSpecs.id },
    { iProductId: plain.id, iQuantity: 3 },
    { iProductId: discounted.id, iQuantity: 3 },
  ]);
});

test('gifts that are being chosen wait for the next login, each for its own group and order', async () => {
  const [rule] = promotions.find(({ name }) => name === '礼盒满额随心选')!.rules.pricepre!;
  const groups = rule!.pricePreferentialItem[0]!.lsGiveawayGroups!;
  // Adds a second group like the first, with no gifts listed, before the checkout is opened. The
  // seed is shared by the tests in this file, so the group is taken out again even if the test
  // fails.
  groups.push({ ...groups[0]!, lsGiveaways: [] });
  onTestFinished(() => void groups.pop());
  const client = await openCheckout('dealer', [[sample.threeSpecs, 18]]);
  const { page } = client;
  const product = current(page).locator('.product-row', { hasText: oneSpec.cName });
  // The text picked is what the bottom bar must show, such as 1种 for one kind, and proves what the
  // picker starts with.
  const openPicker = async (group: number, picked: string) => {
    await current(page).getByRole('button', { name: '去选择' }).nth(group).click();
    await product.waitFor();
    await current(page).locator('.bottom-bar').getByText(picked).waitFor();
  };
  // Tapping 增加 with the login gone brings up the login; after it the checkout is in front, so
  // openGifts can follow.
  const outlastLogin = async () => {
    await endLogins(client);
    await product.getByLabel('增加').click();
    await logIn(client, 'dealer');
  };
  const chosen = () => gift(page, plain).locator('input').inputValue();
  await openGifts(page);
  await enter(page, plain, '2');
  await openPicker(0, '0种');
  await product.getByLabel('选购').first().click();
  await outlastLogin();
  await openGifts(page);
  expect(await chosen()).toBe('2');
  await openPicker(0, '1种');
  await outlastLogin();
  await openGifts(page);
  await openPicker(1, '0种');
  await product.getByLabel('选购').first().click();
  await outlastLogin();

  await tap(page, '返回');
  await page.click('[data-view=view-4]');
  await tap(page, '立即结算');
  await openGifts(page);
  // The same cart, but a new checkout: neither the 2 typed earlier nor the kind picked last may
  // come along.
  expect(await chosen()).not.toBe('2');
  await openPicker(1, '0种');
});
