/*
 * Takes an order through the checkout, its rebates and its added products, and checks mostly
 * against the order the server holds in the end. openCheckout fills the cart before the page is
 * used, so its callers start from one known line; openRebates leads on to the rebates, and submit
 * sends the order and returns the stored one. Several tests end the login or make a request fail
 * halfway and check what becomes of unfinished entries. Faults hold until they are cleared.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { sum } from '../records/decimal';
import { tierPrice } from '../records/product';
import type { Article } from '../server/goods/articles';
import { sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import { rebatesOf } from '../server/orders/rebates';
import { answer, type Client, current, endLogins, inClient, logIn, open, openClient, tap, toast } from './client';

const DEALER = 2001;

/** Settles a cart with a hundred bags of nuts in it. */
async function openCheckout({ user = 'dealer', agentId = DEALER } = {}): Promise<Client> {
  const client = await openClient({
    user,
    // The cart is emptied first so that the order has this line and no other. The agentId has to
    // go with the user who logs in, as with hidden and 2002 in the last test.
    prepare: (world) => {
      world.cart.lines = [];
      world.tenant.options.OPENAUXUNIT = true;
      putInCart(world.cart, agentId, sample.plain, 100);
    },
  });
  await client.page.click('[data-view=view-4]');
  await tap(client.page, '立即结算');
  await current(client.page).locator('.line-entry').first().waitFor();
  return client;
}

const bar = (page: Page) => current(page).locator('.bottom-bar');
const rebate = (page: Page, title: string) => current(page).locator('.card', { hasText: title });

async function openRebates(page: Page) {
  // Sums can still change while a line has no price. Where no such line is left, the wait ends at
  // once.
  await current(page).locator('.unpriced').first().waitFor({ state: 'detached' });
  await current(page)
    .getByText(/本次使用 .* 元返利/)
    .click();
  await rebate(page, '三季度达量返利').waitFor();
}

/** Sends the order and answers with what the server holds of it. */
async function submit({ page, world }: Client) {
  // Counted before the tap: once the number has risen by one, the last order is the one just sent.
  const count = world.orders.length;
  await tap(page, '提交订单');
  await expect.poll(() => world.orders.length).toBe(count + 1);
  return world.orders.at(-1)!;
}

test('rebates of every way are used on an order as far as they go, and are used up then', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  const use = async (title: string, amount: string) => {
    await rebate(page, title).locator('input').fill(amount);
    await rebate(page, title).locator('input').blur();
  };
  await openRebates(page);
  await use('三季度达量返利', '680');
  // The ideographic full stop is read as a decimal point, so this is 350.5. The 999 after it is
  // cut to the 200 that rebate has.
  await use('陈列费抵现', '350。5');
  await use('新店开业支持', '999');
  await toast(page).getByText('最多可使用200元').waitFor();
  await use('年度忠诚客户奖励', '1000');
  // Rebates are loaded in pages; those of the weeks come once the end of the list is in view.
  await current(page).locator('.list-end').scrollIntoViewIfNeeded();
  await use('第5周动销奖励', '40');
  await use('第8周动销奖励', '55');
  // 680 + 350.5 + 200 + 1000 + 40 + 55 make 2325.5, more than the 1640 this order can take, so
  // confirming is refused. Without the 1000 it is 1325.5.
  await tap(page, '确定');
  await toast(page).getByText('返利金额已超出可用返利金额1640元，请重新填写!').waitFor();
  await use('年度忠诚客户奖励', '');

  await rebate(page, '饮料搭赠返货').getByText('选择商品').click();
  const sku = (code: string) => current(page).locator('.goods-line', { hasText: code });
  const enter = async (code: string, quantity: string) => {
    await sku(code).locator('input').fill(quantity);
    await sku(code).locator('input').blur();
  };
  const [first, second] = sample.twoSpecs.lsProductSkus;
  const [carton] = sample.bottlesOrCartons.lsProductSkus;
  await enter(first!.cCode!, '40');
  // The 9 is cut to 8. With 40 of the first specification and the carton, which counts as 1, that
  // makes the 49 in the bar.
  await enter(second!.cCode!, '9');
  await toast(page).getByText('最多可输入8件').waitFor();
  await enter(carton!.cCode!, '1');
  await tap(page, '确定');
  await bar(page).getByText('商品返利: 2种49件 共8笔').waitFor();
  await tap(page, '确定');

  // The server fills in the rest, but leaving without a choice changes nothing.
  await openRebates(page);
  await tap(page, '自动填充');
  await bar(page).getByText('1,640.00').waitFor();
  await tap(page, '返回');

  // What stands on a page that isn't loaded at once is kept, and taken once, though a new rebate moves it on.
  await page.route(/UsableRebatesForAll.*pageIndex=1&/, async (route) => {
    // The first page is fetched before the new rebate goes in at the front. The next page is then
    // cut from a list moved on by one, so the last rebate of the first page comes again and
    // mustn't count twice.
    const response = await route.fetch();
    world.rebates.unshift({ ...world.rebates[0]!, id: 8099, cRebateNo: 'FL-2001-8099', cTitle: '刚刚批准的返利' });
    await route.fulfill({ response });
  });
  await openRebates(page);
  await bar(page).getByText('1,325.50').waitFor();
  // A double click has to act like a single one: the choice is taken over once.
  await bar(page).getByText('确定').dblclick();
  await current(page).getByText('本次使用').getByText('1,').waitFor();
  const shown = await bar(page).locator('.price').innerText();
  const order = await submit(client);
  expect(shown.replace(/[^\d.]/g, '')).toBe(Number(order.fPayMoney).toFixed(2));
  // The rebates stand in the order of their list, not of the entries above, where 350.5 came
  // before 200.
  expect(order.oRebates!.map(({ cTitle, fOrderRebateMoney }) => [cTitle, fOrderRebateMoney])).toEqual([
    ['三季度达量返利', 680],
    ['新店开业支持', 200],
    ['陈列费抵现', 350.5],
    ['第5周动销奖励', 40],
    ['第8周动销奖励', 55],
  ]);
  // Goods from rebates are order lines of their own type. The one carton is stored as the number
  // of pieces its conversion rate gives.
  const goods = order.oOrderDetails.filter(({ cOrderProductType }) => cOrderProductType === 'REBATE');
  expect(goods.map(({ iSKUId, iQuantity }) => [iSKUId, iQuantity])).toEqual([
    [first!.id, 40],
    [second!.id, 8],
    [carton!.id, carton!.oProductAuxUnit!.iConversionRate],
  ]);
  const left = rebatesOf(world, DEALER);
  expect(left.map(({ cTitle }) => cTitle)).not.toContain('三季度达量返利');
  // Rebates of money have no products, hence the empty default. After 40, 8 and one carton, a
  // quantity of 1 is left of all the goods.
  const products = left.flatMap(({ lsRebateReturnProducts = [] }) => lsRebateReturnProducts);
  expect(sum(products.map(({ iSurplusQuantity }) => iSurplusQuantity))).toBe(1);
});

test('what is emptied after it was filled in stays empty when further rebates come', async () => {
  const { page } = await openCheckout();
  await openRebates(page);
  await tap(page, '自动填充');
  await bar(page).getByText('1,640.00').waitFor();
  const emptied = rebate(page, '年度忠诚客户奖励').locator('input');
  await emptied.fill('');
  await emptied.blur();
  // Once the sum has changed the emptying has been taken over, and further rebates may load. They
  // still get their share of the filling in, here 55, while the field emptied by hand is left
  // alone.
  await bar(page).getByText('1,640.00').waitFor({ state: 'detached' });
  await current(page).locator('.card').last().scrollIntoViewIfNeeded();
  const last = rebate(page, '第8周动销奖励').locator('input');
  await expect.poll(() => last.inputValue()).toBe('55');
  expect(await emptied.inputValue()).toBe('');
});

// Each case has a name, a fault and the way it shows: a refusal as a toast, a missing answer as a
// dialog to be closed.
test.each([
  [
    'is refused',
    { answer: { code: 999, message: '系统繁忙' } },
    (page: Page) => toast(page).getByText('系统繁忙').waitFor(),
  ],
  ['gets no answer', { silent: true }, (page: Page) => answer(page, '稍后再试')],
])('after a filling in that %s, none follows unasked', async (_case, fault, read) => {
  const { page, world } = await openCheckout();
  await openRebates(page);
  // Counts requests when they are sent, answered or not. Two are expected, the failed one and the
  // one tapped for at the end: neither the entry by hand nor the loading of further rebates may
  // send another.
  let requests = 0;
  page.on('request', (request) => {
    if (request.url().includes('rebateAutoUsed')) requests += 1;
  });
  world.faults.set(router.HTTP_REBATE_REBATEAUTOUSED, fault);
  await tap(page, '自动填充');
  await read(page);
  world.faults.clear();
  await rebate(page, '新店开业支持').locator('input').fill('50');
  await current(page).locator('.card').last().scrollIntoViewIfNeeded();
  await rebate(page, '第8周动销奖励').waitFor();
  await tap(page, '自动填充');
  await bar(page).getByText('1,640.00').waitFor();
  expect(requests).toBe(2);
});

test('what is being taken of rebates waits for the next login, and stands in no other order', async () => {
  const client = await openCheckout();
  const { page } = client;
  const amount = (title: string) => rebate(page, title).locator('input');
  // A locator looks for its element at each use, so this one still works when the view has been
  // built anew after a login.
  const goods = current(page).locator('.goods-line input').first();
  const openGoods = async () => {
    await rebate(page, '饮料搭赠返货').getByText('选择商品').click();
    await goods.waitFor();
  };
  const outlastLogin = async () => {
    // The call that follows lets the page run into the ended login at once, without a tap that
    // could change or confirm the entries.
    await endLogins(client);
    await inClient(page, ({ vn }) => vn.rest.loadAuths());
    await logIn(client, 'dealer');
    await current(page).locator('.line-entry').first().waitFor();
  };
  await openRebates(page);
  await amount('新店开业支持').pressSequentially('50');
  await current(page).locator('.card').last().scrollIntoViewIfNeeded();
  // Neither field is confirmed with 确定, and this one isn't even left, so entries have to be kept
  // while they are typed. 50 + 5.5 give the 55.50 expected after the login.
  await amount('第8周动销奖励').pressSequentially('5.5');
  await outlastLogin();
  await openRebates(page);
  await bar(page).getByText('55.50').waitFor();
  expect(await amount('第8周动销奖励').inputValue()).toBe('5.5');
  await openGoods();
  await goods.fill('7');
  await outlastLogin();
  await openRebates(page);
  await openGoods();
  expect(await goods.inputValue()).toBe('7');
  await outlastLogin();

  // Leaves this order and makes a new one from the same cart. Its rebates have to start empty,
  // with no amount for money and 0 for goods.
  await tap(page, '返回');
  await page.click('[data-view=view-4]');
  await tap(page, '立即结算');
  await openRebates(page);
  expect(await amount('新店开业支持').inputValue()).toBe('');
  await openGoods();
  expect(await goods.inputValue()).toBe('0');
});

test('rebates that are refused can be taken back; those in a unit that is gone can’t be used', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  // Takes away the unit but leaves the rate of 12, on the product as well as on its
  // specifications.
  const inCartons = world.rebates.flatMap(({ lsRebateReturnProducts = [] }) => lsRebateReturnProducts)[1]!;
  for (const record of [inCartons.oProduct, ...inCartons.lsSkusList]) {
    Object.assign(record, { oProductAuxUnit: { iConversionRate: 12, oUnit: null } });
  }
  await openRebates(page);
  await rebate(page, '饮料搭赠返货').getByText('选择商品').click();
  await current(page).getByText('已无辅助单位，不能使用').waitFor();
  await tap(page, '返回');
  await rebate(page, '新店开业支持').locator('input').fill('50');
  world.faults.set(router.HTTP_ORDER_CALCORDERRATE, { answer: { code: 999, message: '返利已被使用' } });
  await tap(page, '确定');
  await toast(page).getByText('返利已被使用').waitFor();
  // Tapped directly, because openRebates first waits for prices, which can't be counted on while
  // the calculation is refused.
  await current(page).getByText('元返利').click();
  await rebate(page, '新店开业支持').locator('input').fill('');
  world.faults.clear();
  await tap(page, '确定');
  expect(await submit(client)).toMatchObject({ fRebateMoney: 0, oRebates: [] });
});

test('products are picked into an order at the price of their quantity', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  const row = ({ cName }: Article) => current(page).locator('.product-row', { hasText: cName });
  const enter = async (article: Article, quantity: string) => {
    await row(article).getByLabel('选购').first().click();
    await row(article).locator('.stepper-value, input').click();
    await row(article).locator('input').fill(quantity);
    await row(article).locator('input').blur();
  };
  await tap(page, '添加商品');
  await row(sample.soldOut).waitFor();
  expect(await row(sample.soldOut).getByLabel('选购').first().isDisabled()).toBe(true);

  await tap(page, '商品分类');
  await tap(page, '粮油调味');
  // The nuts belong to another class, so their row going away shows that the list of the chosen
  // class has come.
  await row(sample.plain).waitFor({ state: 'detached' });
  await current(page).getByPlaceholder('搜索').fill('花生油');
  await page.keyboard.press('Enter');
  // The answer for ten comes after that for fifty.
  world.faults.set(router.HTTP_PRODUCT_GETDISCOUNTPRICE, { delay: 900 });
  await enter(sample.tiers, '10');
  // The request for ten keeps its delay; clearing the faults affects those sent from now on, so
  // the price of fifty comes first.
  world.faults.clear();
  await row(sample.tiers).locator('.stepper-value, input').click();
  await row(sample.tiers).locator('input').fill('50');
  await row(sample.tiers).locator('input').blur();
  const [tiers] = sample.tiers.lsProductSkus;
  const price = Number(tierPrice(tiers!, 50));
  await row(sample.tiers).getByText(price.toFixed(2)).waitFor();
  // Longer than the delay of 900 ms, so the late answer for ten has arrived and must not have
  // replaced the price of fifty.
  await page.waitForTimeout(1000);
  await row(sample.tiers).getByText(price.toFixed(2)).waitFor();
  await tap(page, '确定');
  await current(page).locator('.line-entry', { hasText: sample.tiers.cName }).waitFor();
  const { oOrderDetails } = await submit(client);
  expect(oOrderDetails.filter(({ cOrderProductType }) => cOrderProductType === 'SALE')).toMatchObject([
    { iSKUId: sample.plain.lsProductSkus[0]!.id, iQuantity: 100 },
    { iSKUId: tiers!.id, iQuantity: 50, fSalePrice: price },
  ]);
});

test('what has been picked for an order outlasts a search, also one without an answer, but not the list', async () => {
  const { page, world } = await openCheckout();
  const row = ({ cName }: Article) => current(page).locator('.product-row', { hasText: cName });
  const search = async (text: string) => {
    await current(page).getByPlaceholder('搜索').fill(text);
    await page.keyboard.press('Enter');
  };
  await tap(page, '添加商品');
  await row(sample.oneSpec).getByLabel('选购').first().click();
  // The first product is picked before this failing search and the second after it; 2种 then shows
  // that both count.
  world.faults.set(router.HTTP_PRODUCT_GETQIUCKALLPRODUCTS, { answer: { code: 999, message: '系统繁忙' } });
  await search(sample.tiers.cName);
  await current(page).getByText('重新加载').waitFor();
  world.faults.clear();
  await tap(page, '重新加载');
  await row(sample.tiers).getByLabel('选购').first().click();
  await bar(page).getByText('2种').waitFor();
  await search(sample.oneSpec.cName);
  // A row has the minus only when it is picked, so a product that a search had removed from the
  // list comes back as picked.
  await row(sample.oneSpec).getByLabel('减少').waitFor();
  await search(sample.tiers.cName);
  await row(sample.tiers).getByLabel('减少').waitFor();
  await tap(page, '确定');
  const lines = current(page).locator('.line-entry');
  for (const { cName } of [sample.plain, sample.oneSpec, sample.tiers])
    await lines.filter({ hasText: cName }).waitFor();
  await tap(page, '添加商品');
  await bar(page).getByText('0种').waitFor();
});

test('what is being picked for an order waits for the next login, as long as the order holds the same', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  const row = ({ cName }: Article) => current(page).locator('.product-row', { hasText: cName });
  const pickUntilCutOff = async () => {
    await row(sample.oneSpec).getByLabel('选购').first().click();
    // The login ends between the two taps, so the second one, which raises the quantity to 2,
    // leads to the login view.
    await endLogins(client);
    await row(sample.oneSpec).getByLabel('增加').click();
    await page.locator('[name=key]').waitFor();
    // With this answer 2 × 61.5 = 123.00 shows that the second tap was kept and that the price is
    // asked for after the login.
    world.faults.set(router.HTTP_PRODUCT_GETDISCOUNTPRICE, { answer: { code: 200, data: 61.5 } });
    await logIn(client, 'dealer');
  };
  await tap(page, '添加商品');
  await pickUntilCutOff();
  await tap(page, '添加商品');
  await bar(page).getByText('123.00').waitFor();
  world.faults.clear();
  await tap(page, '确定');
  await current(page).locator('.line-entry', { hasText: sample.oneSpec.cName }).waitFor();

  await tap(page, '添加商品');
  await bar(page).getByText('0种').waitFor();
  await pickUntilCutOff();
  // The plus changes the order while picks are waiting. They were made for the order as it was, so
  // they are dropped.
  await current(page).locator('.line-entry', { hasText: sample.oneSpec.cName }).getByLabel('增加').click();
  await tap(page, '添加商品');
  await row(sample.oneSpec).waitFor();
  await bar(page).getByText('0种').waitFor();
});

test('a manager leaves out of an order what its customer may not buy', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const cOrderNo = 'XSDD-2001-0004';
  const refused = { code: 200, data: { noAuthIds: [sample.tiers.id] } };
  // The answer names this product whatever is sent, so both confirmations below meet the refusal.
  world.faults.set(router.HTTP_PRODUCT_ORDERVALID, { answer: refused });
  await open(page, `pages/editOrderDetail.html?cOrderNo=${cOrderNo}`);
  await tap(page, '添加商品');
  const add = ({ cName }: Article) =>
    current(page).locator('.product-row', { hasText: cName }).getByLabel('选购').first().click();
  await add(sample.tiers);
  await tap(page, '确定');
  await page.locator('.open .dialog').getByText(`[${sample.tiers.cName}（${sample.tiers.cCode}）]没有权限`).waitFor();
  // Cancelling leaves out the refused product. Nothing else is picked yet, so the user has to
  // choose again; the second time oneSpec remains and goes into the order.
  await answer(page, '取消');
  await page.locator('.dialog').waitFor({ state: 'detached' });
  await toast(page).getByText('请重新选择商品！').waitFor();
  await add(sample.oneSpec);
  await tap(page, '确定');
  await answer(page, '取消');
  const lines = current(page).locator('.line-entry');
  await lines.filter({ hasText: sample.oneSpec.cName }).waitFor();
  expect(await lines.filter({ hasText: sample.tiers.cName }).count()).toBe(0);
});

test('whoever may not see prices picks at the true ones', async () => {
  const { page } = await openCheckout({ user: 'hidden', agentId: 2002 });
  await tap(page, '添加商品');
  const row = current(page).locator('.product-row', { hasText: sample.oneSpec.cName });
  await row.getByText('***').first().waitFor();
  await row.getByLabel('选购').first().click();
  // Set up before the tap and awaited after it, or the request could pass unnoticed. The page
  // shows ***, but what it sends has to carry the real price of 4.5.
  const priced = page.waitForRequest('**/packageSubmitOrderData*');
  await tap(page, '确定');
  const { order } = (await priced).postDataJSON();
  expect(order.oOrderDetails.at(-1)).toMatchObject({ cProductName: sample.oneSpec.cName, fSalePrice: 4.5 });
});
