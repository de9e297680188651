/*
 * Walks through the package screens (组合套餐) in a browser page and checks what they show and, where
 * something is put in the cart or ordered, what reaches the server's world. Tests get a client
 * from start, act through locators that find a product by its visible name, and then read the
 * world directly. The expected numbers rest on the seeded articles and packages.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { Article } from '../server/goods/articles';
import { sample } from '../server/goods/catalogueSeed';
import { packages } from '../server/goods/packages';
import { putPackageInCart } from '../server/orders/cart';
import type { World } from '../server/world';
import { answer, type Client, current, open, openClient, tap, toast } from './client';

const DEALER = 2001;
const HIDDEN = 2002;
const CHAIN = 2003;

const start = (user = 'dealer', prepare?: (world: World) => void): Promise<Client> =>
  openClient({
    user,
    // The cart is emptied and the option set before the test's own prepare runs, so a package that
    // a test puts in the cart survives. The other way round it would be wiped.
    prepare: (world) => {
      world.cart.lines = [];
      world.tenant.options.OPENAUXUNIT = true;
      prepare?.(world);
    },
  });

const product = (page: Page, { cName }: Article) => current(page).locator('.package-product', { hasText: cName });
/**
 * The screen puts a space between specs, '口味:苹果 规格:300ml', where the data has a semicolon, so
 * specs is the shown form and not the one skuId takes. last() leaves one match, as Playwright
 * refuses to act on several.
 */
const flavour = (page: Page, article: Article, specs: string) =>
  product(page, article).locator('.goods-line', { hasText: specs }).last();
const add = (place: Locator) => place.getByLabel('选购').click();

const openProduct = (page: Page, { id, bizProductId }: Article) =>
  open(page, `pages/productDetail.html?pid=${id}&bizProductId=${bizProductId}`);

async function enter(place: Locator, quantity: string) {
  await place.locator('input').first().fill(quantity);
  await place.locator('input').first().blur();
}

/** What is wrong with the packages, as the dialog says it. */
async function problems(page: Page): Promise<string> {
  const dialog = page.locator('.open .dialog', { hasText: '所选数量不符合要求' });
  const text = await dialog.locator('.dialog-text').innerText();
  await answer(page, '确认');
  return text;
}

/**
 * Needs an exact match of the description. An unknown one fails with a TypeError while the file
 * loads, before any test runs.
 */
const skuId = ({ lsProductSkus }: Article, specs: string) =>
  lsProductSkus.find(({ cSpecDescription }) => cSpecDescription === specs)!.id;

const [juice, chips, nuts, liquor, coldTea] = [
  sample.twoSpecs,
  sample.discounted,
  sample.plain,
  sample.cartonsOnly,
  sample.oneSpec,
];
const orange = skuId(juice, '口味:橙子;规格:300ml');
const apple = skuId(juice, '口味:苹果;规格:300ml');
const only = ({ lsProductSkus }: Article) => lsProductSkus[0]!.id;

/**
 * Keeps the order of the lines, so the comparisons check order as well as content. Number evens
 * out quantities that come as text, such as '5' and 5.
 */
const held = (lines: { iSKUId: number; iQuantity: unknown }[]) =>
  lines.map(({ iSKUId, iQuantity }) => [iSKUId, Number(iQuantity)]);

test('two packages of a product are put together in other flavours and ordered at once', async () => {
  const { page, world } = await start();
  await openProduct(page, nuts);
  await tap(page, '组合套餐');
  await product(page, juice).waitFor();
  await tap(page, '立即订购');
  await toast(page).getByText('请选择商品').waitFor();

  await tap(page, '选择');
  await add(flavour(page, juice, '口味:苹果 规格:300ml'));
  // Orange still stands at the package's 12, so 7 of apple make 19, which is 7 too many. Lowering
  // orange to 5 gives 5 + 7 = 12 and settles it.
  await enter(flavour(page, juice, '口味:苹果 规格:300ml'), '7');
  await tap(page, '立即订购');
  expect(await problems(page)).toBe(`${packages.party.cName}\n${juice.cName} 超出7`);
  await enter(flavour(page, juice, '口味:橙子 规格:300ml'), '5');

  await tap(page, packages.office.cName);
  await tap(page, '选择');
  const count = current(page).getByLabel('套数');
  // 2 is below the minimum of 3, so the count goes up to 3, and one more click makes 4. That is 48
  // bottles of liquor, 12 to a package.
  await enter(count, '2');
  await toast(page).getByText('组合套餐最小起订量为3').waitFor();
  await count.getByLabel('增加').click();
  await product(page, liquor).getByText('(48瓶)').waitFor();

  // What was chosen before is still there, and shows as it will be ordered.
  await tap(page, packages.party.cName);
  await product(page, juice).getByText('12/12').waitFor();
  expect(await flavour(page, juice, '口味:橙子 规格:300ml').locator('input').inputValue()).toBe('5');
  await tap(page, '已选清单');
  const sheet = page.locator('.open .sheet');
  const amounts = await sheet.locator('.goods-amount').allInnerTexts();
  await sheet.getByLabel('关闭').click();
  await tap(page, '立即订购');
  await current(page).locator('.line-package').nth(1).waitFor();

  const { order } = world.draftOrder.drafts[0]!;
  expect(held(order.oOrderDetails)).toEqual([
    ...[
      [orange, 5],
      [apple, 7],
      [only(chips), 6],
      [only(nuts), 2],
    ],
    ...[
      [only(liquor), 48],
      [only(coldTea), 40],
      [only(nuts), 4],
    ],
  ]);
  // Groups without a quantity drop out through the empty array. One party package and four office
  // packages remain.
  expect(order.oOrderDetailGroups?.flatMap(({ iGroupQuantity }) => iGroupQuantity ?? [])).toEqual([1, 4]);
  const payable = order.oOrderDetails.map(({ fSalePayMoney }) => Number(fSalePayMoney));
  // Strips everything but digits and the point: '¥1,234.50' becomes 1234.5.
  expect(amounts.map((text) => Number(text.replace(/[^\d.]/g, '')))).toEqual(payable);

  // What has been ordered is chosen no longer.
  await tap(page, '提交订单');
  await page.locator('.layer-dialog.open').getByLabel('关闭').click();
  await product(page, juice).waitFor();
  await tap(page, '立即订购');
  await toast(page).getByText('请选择商品').waitFor();
});

test('a package is ordered from the organisation that offers it', async () => {
  const { page, world } = await start('chain', ({ company }) => {
    company.customers.find(({ agentId }) => agentId === CHAIN)!.relations.reverse();
  });
  await openProduct(page, sample.sharedElsewhere);
  await tap(page, '组合套餐');
  await tap(page, '选择');
  await tap(page, '加入购物车');
  await toast(page).getByText('添加购物车成功').waitFor();
  expect(world.cart.lines.map(({ saleOrgId }) => saleOrgId)).toEqual([121, 121]);
});

test('what a package of the cart consists of is changed there', async () => {
  const { page, world } = await start('dealer', ({ cart }) => putPackageInCart(cart, DEALER, packages.party, 1));
  await page.click('[data-view=view-4]');
  await tap(page, '编辑');
  await current(page).locator('.cart-package').getByText('编辑').click();
  await product(page, juice).waitFor();
  await enter(current(page).getByLabel('套数'), '2');
  await tap(page, '确认修改');
  // Two packages need 24 juices and 12 chips while 12 and 6 are still chosen, hence 12 and 6 to
  // go. Raising the count doesn't scale the choice.
  expect(await problems(page)).toContain(`${juice.cName} 还需选择12\n${chips.cName} 还需选择6`);
  await add(flavour(page, juice, '口味:苹果 规格:300ml'));
  await enter(flavour(page, juice, '口味:苹果 规格:300ml'), '24');
  await enter(flavour(page, juice, '口味:橙子 规格:300ml'), '0');
  await enter(product(page, chips), '12');
  await enter(product(page, nuts), '4');

  const url = router.HTTP_SHOPPINGCART_UPDATECOMGROUPCARTS;
  // Until the fault is deleted, the update is answered with an error. The second confirmation
  // enters nothing anew, so the choice has to survive the refusal.
  world.faults.set(url, { answer: { code: 999, message: '购物车服务繁忙' } });
  await tap(page, '确认修改');
  await toast(page).getByText('购物车服务繁忙').waitFor();
  world.faults.delete(url);
  await tap(page, '确认修改');
  await current(page).locator('.cart-package').getByText('×24盒').waitFor();
  expect(held(world.cart.lines)).toEqual([
    [apple, 24],
    [only(chips), 12],
    [only(nuts), 4],
  ]);
});

test('a package is changed while its order is written, by a dealer who may not see prices', async () => {
  const { page, world } = await start('hidden', ({ cart }) => putPackageInCart(cart, HIDDEN, packages.party, 1));
  await page.click('[data-view=view-4]');
  await tap(page, '立即结算');
  const inOrder = current(page).locator('.line-package');
  await inOrder.getByText('编辑').click();
  await add(flavour(page, juice, '口味:苹果 规格:300ml'));
  // add chose 1 of apple, so orange goes down to 11 to keep the 12.
  await enter(flavour(page, juice, '口味:橙子 规格:300ml'), '11');
  // A set folds equal texts together, so this holds only if there is at least one price and all of
  // them are masked.
  expect(new Set(await current(page).locator('.price').allInnerTexts())).toEqual(new Set(['***']));
  await tap(page, '确认修改');
  await inOrder.getByText('×11盒').waitFor();
  const count = world.orders.length;
  await tap(page, '提交订单');
  await expect.poll(() => world.orders.length).toBe(count + 1);
  const { oOrderDetails, fPayMoney } = world.orders.at(-1)!;
  expect(held(oOrderDetails)).toEqual([
    [orange, 11],
    [apple, 1],
    [only(chips), 6],
    [only(nuts), 2],
  ]);
  // The prices are masked on screen only; the order itself still carries its sum.
  expect(Number(fPayMoney)).toBeGreaterThan(100);
});

test('the combinations of a promotion are listed with what they bring', async () => {
  const { page } = await start();
  await openProduct(page, sample.withGift);
  await tap(page, /组合2/);
  const second = current(page).locator('.card', { hasText: '组合2' });
  await second.getByText('X48').waitFor();
  // allInnerTexts doesn't wait for anything, so poll asks again until both gift lines are there,
  // in this order.
  await expect
    .poll(() => second.locator('.goods-line', { hasText: '赠品' }).allInnerTexts())
    .toEqual([expect.stringContaining('X2'), expect.stringContaining('X1')]);
  await second.getByRole('button', { name: '组合2' }).click();
  await second.locator('.promotion-pictures').waitFor();
});
