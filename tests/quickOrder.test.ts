/*
 * Drives the quick order view in a browser and checks the result in the world object behind the
 * server: its drafts, cart lines and orders. Each test opens a client of its own, picks goods
 * through the helpers below and compares what the page shows with what the world holds. A fault
 * put into world.faults stays in force until clear() is called, so it has to be cleared before a
 * step that needs the real answer. Counts and texts are read after a wait for something that
 * belongs to the new state, or by polling.
 */
import type { Locator, Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { FloatCalc } from '../records/decimal';
import { sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import {
  agree,
  answer,
  type Client,
  current,
  endLogins,
  inClient,
  logIn,
  loseAnswer,
  open,
  openClient,
  tap,
  toast,
} from './client';

/** Opens the quick order with these tenant options besides those it has. */
async function openQuickOrder(user: string, options: Record<string, boolean> = {}): Promise<Client> {
  const client = await openClient({
    user,
    // The caller's options are spread last and so win over the two set here. Object.assign writes
    // into the options the tenant already has and leaves the others alone.
    prepare: ({ tenant }) => Object.assign(tenant.options, { OPENAUXUNIT: true, OPENPRESALE: true, ...options }),
  });
  await openTab(client.page);
  return client;
}

async function openTab(page: Page) {
  // Waiting for .chosen-list lets callers address current(page) at once; before that it could
  // still be the view being left.
  await page.click('[data-view=view-3]');
  await current(page).locator('.chosen-list').waitFor();
}

/**
 * hasText matches part of the text, so the name must occur in one row only: a click on a locator
 * that finds several elements throws.
 */
const row = (page: Page, { cName }: { cName: string }) => current(page).locator('.product-row', { hasText: cName });
const add = (place: Locator) => place.getByLabel('选购').first().click();
/**
 * The badge counts lines, not pieces: 50 pieces of one product add 1. With nothing picked there is
 * no badge, so emptiness is tested with count() and not by a 0.
 */
const kinds = (page: Page) => current(page).locator('.chosen-list .badge');

/** Types into a quantity and leaves it. */
async function enter(place: Locator, quantity: string) {
  // A quantity is plain text until it is tapped and an input afterwards; the selector takes
  // whichever is there. Corrections come when the field is left, so the blur is part of the entry.
  await place.locator('.stepper-value, input').first().click();
  await place.locator('input').pressSequentially(quantity);
  await place.locator('input').blur();
}

/** Picks the next ones of the list, each with its own quantity. */
async function pick(page: Page, count: number, quantity: (index: number) => number) {
  // Relies on a picked row losing its enabled button: the locator is evaluated anew in each round,
  // so first() then finds the next product.
  for (let index = 0; index < count; index++) {
    const button = current(page).locator('.product-add:enabled').first();
    // The handle stays with this one row, whereas after the click the button's locator would find
    // the next one.
    const line = await button.locator('..').elementHandle();
    await button.click();
    const plus = await line!.waitForSelector('[aria-label=增加]');
    // Starts at 1 because the pick itself gives one piece: a quantity of 3 takes two taps on the
    // plus.
    for (let more = 1; more < quantity(index); more++) await plus.click();
  }
}

/** What the panel shows of each line: its name, its specifications, its quantity with the unit and its amount. */
async function panelLines(page: Page) {
  await current(page).locator('.chosen-list').click();
  // The callback runs in the page, where nothing of this module exists, so text has to be defined
  // inside it.
  const lines = await page.locator('.quick-picked').evaluateAll((rows) =>
    rows.map((line) => {
      const text = (selector: string) => line.querySelector(selector)?.textContent?.trim() ?? '';
      // A missing element gives an empty text; for the quantity this falls through to the value of
      // the input. The amount loses its currency sign and separators, so 1,386.00 is read as 1386.
      return {
        name: text('.product-name'),
        specs: text('.goods-note'),
        quantity: Number(text('.stepper-value') || line.querySelector('input')?.value),
        unit: text('.quantity-field > span'),
        amount: Number(text('.goods-amount').replace(/[^\d.]/g, '')),
      };
    }),
  );
  return lines;
}

// One line in cartons, one with tiers, then 9, 12 and 7 from the lists make 30. They reach the
// draft in the order of the panel, so the two arrays can be compared whole.
test('thirty products of two classes and a search are ordered in both units as the panel shows them', async () => {
  const client = await openQuickOrder('dealer');
  const { page, world } = client;
  await add(row(page, sample.cartonsOnly));
  await enter(row(page, sample.cartonsOnly), '3');

  await tap(page, '全部商品');
  await tap(page, '粮油调味');
  await tap(page, '食用油');
  // pick() takes from whatever list is there, so a row of the new class has to be seen first.
  await current(page).locator('.product-row', { hasText: sample.tiers.cName }).waitFor();
  await add(row(page, sample.tiers));
  await enter(row(page, sample.tiers), '50');
  await pick(page, 9, (index) => 1 + (index % 3));

  await tap(page, '休闲食品');
  await row(page, sample.plain).waitFor();
  await pick(page, 12, (index) => 1 + (index % 2));

  await tap(page, '最近订购');
  await tap(page, '全部商品');
  await current(page).getByRole('searchbox').fill('牛奶');
  await page.keyboard.press('Enter');
  await row(page, sample.withGift).waitFor();
  await pick(page, 7, () => 2);
  await expect.poll(() => kinds(page).innerText()).toBe('30');

  // The price of 50 pieces has come meanwhile.
  const total = () => current(page).locator('.total-amount .price').innerText();
  const lines = await panelLines(page);
  expect(lines).toHaveLength(30);
  // The price is per piece: three cartons are 36 pieces at 38.5, which is 1386. The second line
  // shows 50 × 116.1 = 5805, the price of its tier.
  expect(lines[0]).toMatchObject({ name: sample.cartonsOnly.cName, quantity: 3, unit: '箱', amount: 36 * 38.5 });
  expect(lines[1]).toMatchObject({ name: sample.tiers.cName, quantity: 50, amount: 50 * 116.1 });
  const shownTotal = (await total()).replace(/[^\d.]/g, '');
  // The view behind the panel has a button of the same name, hence the search within the layer.
  await page.locator('.layer').getByRole('button', { name: '闪订' }).click();

  await expect.poll(() => world.draftOrder.drafts.length).toBe(1);
  const { order } = world.draftOrder.drafts[0]!;
  const ordered = order.oOrderDetails.map((line) => {
    const inCartons = line.cProductName === sample.cartonsOnly.cName;
    // The server separates specifications with semicolons, the panel with spaces. The carton line
    // is compared in its auxiliary unit, 3, but its amount is reckoned from iQuantity, which
    // counts the 36 pieces.
    return {
      name: line.cProductName,
      specs: (line.cSpecDescription ?? '').replaceAll(';', ' '),
      quantity: inCartons ? line.iAuxUnitQuantity : line.iQuantity,
      unit: inCartons ? line.cProductAuxUnitName : line.cProductUnitName,
      // What promotions take off is settled at the checkout.
      amount: FloatCalc.mult(line.fSalePrice ?? 0, line.iQuantity),
    };
  });
  expect(ordered).toEqual(lines);
  expect(order.fTotalMoney).toBe(Number(shownTotal));
});

test('a presale is ordered apart from goods in stock', async () => {
  const { page, world } = await openQuickOrder('dealer', { PRODUCTRETURNSHOPPINGCART: true });
  await add(row(page, sample.twoSpecs));
  // With goods in stock picked, going over to presales asks first. This answer keeps the pick and
  // the list; the other one, further down, empties it.
  await tap(page, '预售商品');
  await answer(page, '我再想想');
  await expect.poll(() => kinds(page).innerText()).toBe('1');
  await row(page, sample.twoSpecs).waitFor();

  // None has begun yet.
  world.faults.set(router.HTTP_PRODUCT_PRESALELIST, { answer: { code: 200, data: [] } });
  await tap(page, '预售商品');
  await answer(page, '立即清空');
  await current(page).getByText('暂无商品，敬请期待哦！').waitFor();
  world.faults.clear();
  await tap(page, '收藏商品');
  await tap(page, '预售商品');
  await add(row(page, sample.threeSpecs));
  // Another presale begins anew without a question.
  await tap(page, '产地鲜橙 第二批');
  await row(page, sample.twoPresales).waitFor();
  // count() doesn't wait, so the row of the new presale has to be there before it.
  expect(await kinds(page).count()).toBe(0);
  await add(row(page, sample.twoPresales));
  expect(await current(page).getByText('加入购物车').count()).toBe(0);
  const total = Number((await current(page).locator('.total-amount .price').innerText()).replace(/[^\d.]/g, ''));
  await tap(page, '闪订');
  // While there is no draft the optional chain gives undefined, the match fails and poll tries
  // again.
  await expect.poll(() => world.draftOrder.drafts[0]?.order).toMatchObject({ presaleId: 703, fPayMoney: total });

  // Nothing of it waits among the goods in stock.
  await tap(page, '删除');
  await current(page).locator('.line-entry').getByRole('checkbox').click();
  await current(page).locator('.bottom-bar').getByText('删除').click();
  await answer(page, '确定');
  await current(page).getByText('请添加要结算的商品').waitFor();
  await tap(page, '返回');
  await openTab(page);
  await expect.poll(() => kinds(page).count()).toBe(0);
  expect(world.cart.lines.filter(({ agentId }) => agentId === 2001)).toEqual([]);
});

test('quantities are corrected when they are left; what has been put into the cart stays picked', async () => {
  const { page, world } = await openQuickOrder('dealer');
  const minimum = row(page, sample.minimum);
  await tap(page, '全部商品');
  await current(page).getByRole('searchbox').fill('桂花糕');
  await page.keyboard.press('Enter');
  await add(minimum);
  await minimum.getByLabel('减少').click();
  await toast(page).getByText('最小订购量不能小于6').waitFor();
  await minimum.locator('.stepper-value').click();
  await page.keyboard.type('2');
  // A tap beside the figures opens nothing: they can be corrected.
  await minimum.locator('input').click({ position: { x: 2, y: 2 } });
  // The tap takes the focus from the field; leaving it turns the 2 into 6 with a message, and the
  // tap goes no further.
  await tap(page, '闪订');
  await toast(page).getByText('订购数量小于最小起订量').waitFor();
  expect(await minimum.locator('input').inputValue()).toBe('6');
  // A user who has typed 2 sees the 6 before he orders.
  expect(world.draftOrder.drafts).toHaveLength(0);

  await current(page).getByRole('searchbox').fill('龙井');
  await page.keyboard.press('Enter');
  await add(row(page, sample.limited));
  // The limit is 25: 99 is cut to it, the plus then changes nothing, and one tap on the minus
  // gives the 24 expected in the cart.
  await enter(row(page, sample.limited), '99');
  await toast(page).getByText('订购数量已超出限购数量').waitFor();
  await row(page, sample.limited).getByLabel('增加').click();
  expect(await row(page, sample.limited).locator('input').inputValue()).toBe('25');
  await row(page, sample.limited).getByLabel('减少').click();

  // toMatchObject also compares the length of arrays, so lines from before would make the check
  // below fail.
  world.cart.lines = [];
  await tap(page, '加入购物车');
  await toast(page).getByText('加入购物车成功').waitFor();
  expect(world.cart.lines).toMatchObject([
    { bizProductId: sample.minimum.bizProductId, iQuantity: 6 },
    { bizProductId: sample.limited.bizProductId, iQuantity: 24 },
  ]);

  // What has been taken out in the panel can be picked again in the list.
  await current(page).locator('.chosen-list').click();
  await page.locator('.swipe-row', { hasText: sample.minimum.cName }).getByText('删除').click();
  await answer(page, '确定');
  // One line is left in the panel. A quantity of 0 takes it out without a question, and the panel
  // closes with its last line.
  await enter(page.locator('.quick-picked'), '0');
  await page.locator('.layer').first().waitFor({ state: 'detached' });
  await row(page, sample.limited).getByLabel('选购').waitFor();
  await current(page).getByText('购物清单为空').waitFor();

  // Half a kilogram less one is nothing, not one.
  await current(page).getByRole('searchbox').fill('SP02067');
  await page.keyboard.press('Enter');
  const grapes = current(page).locator('.product-row', { hasText: 'SP02067' });
  await add(grapes);
  await enter(grapes, '0.5');
  await grapes.getByLabel('减少').click();
  await grapes.getByLabel('选购').waitFor();

  // Whoever comes back finds the list as it is now.
  await page.click('[data-view=view-1]');
  // This empty answer is put in place while another view is shown, so the text for an empty list
  // appears only if coming back asks the server again.
  const nothingLeft = { answer: { code: 200, data: { totalCount: 0, data: [] } } };
  world.faults.set(router.HTTP_PRODUCT_GETQIUCKALLPRODUCTS, nothingLeft);
  await openTab(page);
  await current(page).getByText('暂无商品，敬请期待哦！').waitFor();
});

test('what came into the cart although the answer got lost is not put in twice unseen', async () => {
  const { page, world } = await openQuickOrder('dealer');
  world.cart.lines = [];
  const inCart = () => world.cart.lines.map(({ iQuantity }) => iQuantity);
  await add(row(page, sample.twoSpecs));
  // A silent request isn't carried out: the next tap adds without a question, and the cart holds
  // 1, not 2.
  world.faults.set(router.HTTP_SHOPPINGCART_ADD, { silent: true });
  await tap(page, '加入购物车');
  await answer(page, '稍后再试');
  world.faults.clear();
  await tap(page, '加入购物车');
  await toast(page).getByText('加入购物车成功').waitFor();
  expect(inCart()).toEqual([1]);

  // Here the server does add the product and only the answer is missing, which makes 2. The next
  // tap has to ask, and declining keeps the 2.
  await loseAnswer(page, router.HTTP_SHOPPINGCART_ADD);
  await tap(page, '加入购物车');
  await answer(page, '稍后再试');
  await tap(page, '加入购物车');
  await page.locator('.open .dialog').getByText('是否再次加入').waitFor();
  await answer(page, '取消');
  expect(inCart()).toEqual([2]);

  // A server may also fail after it has done the work. What it refuses it hasn't done.
  const fail = async (route: Route) => {
    // route.fetch lets the server do the work before the page is told of a failure, so 2 becomes 3
    // in spite of the error.
    await route.fetch();
    await route.fulfill({ json: { code: 500, message: 'NullPointerException' } });
  };
  // The path is cut before its query, and the star takes whatever query follows. With times: 1 the
  // next request goes through untouched.
  await page.route(`**/${router.HTTP_SHOPPINGCART_ADD.split('?')[0]}*`, fail, { times: 1 });
  await tap(page, '加入购物车');
  await toast(page).waitFor();
  await tap(page, '加入购物车');
  await page.locator('.open .dialog').getByText('是否再次加入').waitFor();
  await answer(page, '取消');
  expect(inCart()).toEqual([3]);
  // A refusal leaves no doubt about the cart, so the tap after it adds without a question, from 3
  // to 4.
  world.faults.set(router.HTTP_SHOPPINGCART_ADD, { answer: { code: 999, message: '库存不足' } });
  await tap(page, '加入购物车');
  await toast(page).getByText('库存不足').waitFor();
  world.faults.clear();
  await tap(page, '加入购物车');
  await toast(page).getByText('加入购物车成功').waitFor();
  expect(inCart()).toEqual([4]);
});

test('what may be in the cart of one trade relation is asked about there, whatever another one gets meanwhile', async () => {
  const { page, world } = await openQuickOrder('chain');
  world.cart.lines = [];
  const pickRice = async () => {
    await tap(page, '全部商品');
    await current(page).getByRole('searchbox').fill(sample.shared.cCode!);
    await page.keyboard.press('Enter');
    await add(row(page, sample.shared));
  };
  const pickRiceIn = async (relation: string) => {
    await page.click('[data-view=view-1]');
    await current(page).locator('.home-supplier').click();
    await page.locator('.open .sheet').getByText(relation).click();
    await openTab(page);
    await pickRice();
  };
  // The doubtful request belongs to this first relation. A success in the second one mustn't
  // settle it: back here, the tap has to ask.
  await pickRice();
  await loseAnswer(page, router.HTTP_SHOPPINGCART_ADD);
  await tap(page, '加入购物车');
  await answer(page, '稍后再试');
  await pickRiceIn('杭州总部');
  await tap(page, '加入购物车');
  await toast(page).getByText('加入购物车成功').waitFor();
  await pickRiceIn('沅禾酒水食品');
  await tap(page, '加入购物车');
  await page.locator('.open .dialog').getByText('是否再次加入').waitFor();
  // The dialog is still unanswered, so each relation holds the one piece of its first tap, the one
  // with the lost answer included.
  expect(world.cart.lines.map(({ saleOrgId, iQuantity }) => [saleOrgId, iQuantity])).toEqual([
    [110, 1],
    [120, 1],
  ]);
});

test('what one account has picked is gone for another', async () => {
  const client = await openClient();
  const { page, world } = client;
  await page.fill('[name=key]', 'both');
  await page.fill('[name=password]', '123456');
  await page.click('.login-button');
  await page.getByText('订货端：').click();
  await page.waitForSelector('#mylogin', { state: 'detached' });
  await openTab(page);
  await tap(page, '全部商品');
  await add(current(page));
  await page.click('[data-view=view-1]');
  await openTab(page);
  // A mere change of view keeps the pick, so the empty list at the end must come from the change
  // of account.
  await expect.poll(() => kinds(page).innerText()).toBe('1');

  const [manager, dealer] = world.accounts
    .filter(({ user }) => user.cUserName === 'both')
    .map(({ user }) => user.userId);
  // First to the manager, then back to the dealer who made the pick: even for him it is gone. The
  // function runs in the page and sees no variables from here, so the id is passed as an argument.
  for (const id of [manager, dealer]) await inClient(page, ({ vn }, userId) => vn.rest.switchAccent(userId), id);
  await openTab(page);
  await expect.poll(() => kinds(page).count()).toBe(0);
});

test('what was picked waits for the next login when the server has ended the last one, and for an order that holds it', async () => {
  const client = await openQuickOrder('chain');
  const { page, world } = client;
  await page.click('[data-view=view-1]');
  await current(page).locator('.home-supplier').click();
  await page.locator('.open .sheet').getByText('杭州总部').click();
  await openTab(page);
  await tap(page, '全部商品');
  await add(current(page));
  await endLogins(client);
  // The page learns of the ended login through this tap and shows the login instead of a draft;
  // the pick has to survive that.
  await tap(page, '闪订');
  await page.locator('#mylogin').waitFor();
  await logIn(client, 'chain');
  await openTab(page);
  await expect.poll(() => kinds(page).innerText()).toBe('1');

  const count = world.orders.length;
  const submit = async () => {
    await tap(page, '提交订单');
    await answer(page, '关闭');
  };
  // This order comes from the cart and doesn't hold the pick, so the badge stays at 1. The next
  // one, sent from the quick order itself, empties the list; together they make count + 2.
  await page.click('[data-view=view-4]');
  await tap(page, '立即结算');
  await submit();
  await openTab(page);
  await expect.poll(() => kinds(page).innerText()).toBe('1');
  await tap(page, '闪订');
  await submit();
  await current(page).getByText('购物清单为空').waitFor();
  expect(world.orders).toHaveLength(count + 2);
});

test('what gets another specification in the cart is picked no more once it has been ordered', async () => {
  const { page, world } = await openQuickOrder('dealer');
  const [, lowSugar] = sample.oneSpec.lsProductSkus;
  const orderCart = async () => {
    await tap(page, '立即结算');
    await tap(page, '提交订单');
    await answer(page, '关闭');
    await openTab(page);
  };
  await tap(page, '全部商品');
  await current(page).getByRole('searchbox').fill(sample.oneSpec.cName);
  await page.keyboard.press('Enter');
  await add(row(page, sample.oneSpec));
  await tap(page, '加入购物车');
  await toast(page).getByText('加入购物车成功').waitFor();
  await row(page, sample.oneSpec).getByLabel('减少').click();
  // Picked anew it isn't in the cart, where there is only another specification.
  await add(row(page, sample.oneSpec));
  // The cart is changed without the page: it now holds 3 of a specification that the pick never
  // put there, so ordering them must leave the pick.
  world.cart.lines = [];
  putInCart(world.cart, 2001, sample.oneSpec, 3, lowSugar);
  await page.click('[data-view=view-4]');
  await orderCart();
  await expect.poll(() => kinds(page).innerText()).toBe('1');

  // This time the pick is in the cart, though the answer was lost. Its line gets another flavour
  // there but is still the line the pick has made, so ordering it empties the list.
  await loseAnswer(page, router.HTTP_SHOPPINGCART_ADD);
  await tap(page, '加入购物车');
  await answer(page, '稍后再试');
  await page.click('[data-view=view-4]');
  await tap(page, '编辑');
  await tap(page, /口味/);
  const chooser = page.locator('.layer.open');
  await chooser.getByRole('button', { name: '蜜桃' }).click();
  await chooser.getByText('确认修改').click();
  await current(page).getByText('口味:蜜桃').waitFor();
  await tap(page, '完成');
  await orderCart();
  await current(page).getByText('购物清单为空').waitFor();
});

test('what was picked stays when another specification of some of it is ordered by itself', async () => {
  const { page, world } = await openQuickOrder('dealer');
  const { id, bizProductId, lsProductSkus } = sample.oneSpec;
  const orderAnother = async () => {
    await open(page, `pages/productDetail.html?pid=${id}&bizProductId=${bizProductId}`);
    await tap(page, '订购商品');
    const chooser = page.locator('.layer.open');
    await chooser.getByRole('button', { name: '蜜桃' }).click();
    await chooser.getByText('立即订购').click();
    await tap(page, '提交订单');
    await answer(page, '关闭');
    await current(page).getByText('订购商品').waitFor();
    await inClient(page, ({ myApp }) => myApp.back());
    await current(page).locator('.chosen-list').waitFor();
  };
  const find = async (article: { cName: string }) => {
    await current(page).getByRole('searchbox').fill(article.cName);
    await page.keyboard.press('Enter');
    await row(page, article).waitFor();
  };
  await tap(page, '全部商品');
  await find(sample.oneSpec);
  await add(row(page, sample.oneSpec));
  // The refused addition leaves the pick outside the cart, so an order for another flavour doesn't
  // touch it and the badge stays at 1.
  world.faults.set(router.HTTP_SHOPPINGCART_ADD, { answer: { code: 999, message: '库存不足' } });
  await tap(page, '加入购物车');
  await toast(page).getByText('库存不足').waitFor();
  world.faults.clear();
  await orderAnother();
  expect(await kinds(page).innerText()).toBe('1');

  await tap(page, '加入购物车');
  await toast(page).getByText('加入购物车成功').waitFor();
  await current(page).getByRole('searchbox').fill('');
  await page.keyboard.press('Enter');
  await pick(page, 2, () => 1);
  expect(await kinds(page).innerText()).toBe('3');
  // Three are picked, but only the first is in the cart. After this order it alone leaves the
  // list, and the cart goes on holding it.
  await orderAnother();
  // What is in the cart needs no second order.
  await expect.poll(() => kinds(page).innerText()).toBe('2');
  expect(world.cart.lines.some(({ iSKUId }) => iSKUId === lsProductSkus[0]!.id)).toBe(true);

  // Nor does what was taken out of the order that holds the rest.
  await tap(page, '加入购物车');
  await toast(page).getByText('加入购物车成功').waitFor();
  await find(sample.discounted);
  await add(row(page, sample.discounted));
  await tap(page, '闪订');
  await tap(page, '删除');
  // Two picks are in the cart, the third only in this order. It is struck out before the order is
  // sent, yet the list is empty at the end.
  await current(page).locator('.line-entry', { hasText: sample.discounted.cName }).getByRole('checkbox').click();
  await current(page).locator('.bottom-bar').getByText('删除').click();
  await agree(page);
  await current(page).locator('.unpriced').first().waitFor({ state: 'detached' });
  await tap(page, '提交订单');
  await answer(page, '关闭');
  await current(page).getByText('购物清单为空').waitFor();
});

test('what was picked from one supplier is not ordered from the next', async () => {
  const { page } = await openQuickOrder('chain');
  await tap(page, '全部商品');
  await add(current(page));
  await page.click('[data-view=view-1]');
  await current(page).locator('.home-supplier').click();
  // The list has to start empty with the new supplier, and what is picked then is priced in that
  // supplier's currency, as the Rp shows.
  await page.locator('.open .sheet').getByText('雅加达分公司').click();
  await openTab(page);
  await current(page).getByText('购物清单为空').waitFor();
  await tap(page, '全部商品');
  await add(current(page));
  await current(page).locator('.total-amount .price-sign', { hasText: 'Rp' }).waitFor();
});
