/*
 * Drives the checkout page in a browser and compares what the screen says with the orders the
 * server then holds. Each test opens a client whose world is the server's own data, so a test can
 * prepare it, change it behind the page's back and read the result from it. Most tests get to the
 * checkout by filling the cart on the server and settling it; the others open a kept order by its
 * number. Lost answers, refusals and ended logins come from faults set in the world or from
 * intercepted requests. Faults stay in force until they are cleared, so the order of setting,
 * tapping and clearing matters.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { Order } from '../records/order';
import type { Article } from '../server/goods/articles';
import { sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import type { World } from '../server/world';
import {
  answer,
  type Client,
  compose,
  current,
  endLogins,
  hold,
  inClient,
  join,
  logIn,
  loseAnswer,
  open,
  openClient,
  tap,
  toast,
} from './client';

/**
 * The keys double as login names and the numbers are the customer ids under which carts and orders
 * are kept, so both must agree with the accounts in the world.
 */
const customers = { dealer: 2001, hidden: 2002, chain: 2003 };

/**
 * Whatever is left out falls back to the defaults of openCheckout: the dealer with three pieces of
 * the plain article.
 */
interface Start {
  user?: keyof typeof customers;
  goods?: [Article, number][];
  prepare?: (world: World) => void;
}

/** What each client's server holds from the start. */
const earlier = new WeakMap<World, number>();
/**
 * Relies on new orders being appended: it cuts off as many as were counted at the start. With 20
 * orders at the start, the result begins at index 20. A client that was opened without an entry in
 * the map gets the whole list, because slice(undefined) cuts nothing off; tests that do so compare
 * world.orders themselves.
 */
const newOrders = ({ world }: Client) => world.orders.slice(earlier.get(world));

/** The server doesn't know again what it has taken: nobody but the client keeps it from becoming two orders. */
function forgetDrafts(client: Client) {
  // This reaches the orders taken so far, and no later one. A test that sends again and wants the
  // same doubt has to call it again.
  for (const order of newOrders(client)) order.cDraftNo = undefined;
}

/** Settles a cart with these goods in it. */
async function openCheckout({ user = 'dealer', goods = [[sample.plain, 3]], prepare }: Start = {}): Promise<Client> {
  // The user name is needed twice, to log in here and to look up the customer whose cart is filled
  // below.
  const client = await openClient({
    user,
    prepare: (world) => {
      // Counted before the test's own preparation runs, so an order added by prepare would count
      // as a new one.
      earlier.set(world, world.orders.length);
      world.cart.lines = [];
      // Goes through the server's own cart function instead of tapping, so the lines are there
      // before the page loads the cart.
      for (const [article, quantity] of goods) putInCart(world.cart, customers[user], article, quantity);
      // Runs last, so a test can still change the cart, the options or the credit that were set up
      // before it.
      prepare?.(world);
    },
  });
  await client.page.click('[data-view=view-4]');
  await settleCart(client);
  return client;
}

/**
 * Expects the cart to be the current page. It returns once the list of goods is drawn, but the
 * price may still be on its way; amount waits for that.
 */
async function settleCart({ page }: Client) {
  await tap(page, '立即结算');
  await checkout(page).getByText('货品清单').waitFor();
}

/**
 * Several pages can lie on top of each other, even two checkouts, so the locator is tied to the
 * one that is current. Waiting for it to be detached therefore also tells that the checkout has
 * been left.
 */
const checkout = (page: Page) => page.locator('[data-page=EditOrderDetail].page-current');
const dialog = (page: Page) => page.locator('.layer-dialog.open');
const row = (page: Page, { cName }: Article) => checkout(page).locator('.line-entry', { hasText: cName });
/**
 * The file is 2048 bytes of the letter a. What the tests look at is its name and the number of
 * attachments.
 */
const attach = (page: Page, name: string) =>
  current(page)
    .locator('input[type=file]')
    .setInputFiles({ name, mimeType: 'application/octet-stream', buffer: Buffer.alloc(2048, 'a') });
const oneMore = (page: Page, article: Article) => row(page, article).getByLabel('增加').click();
/**
 * The quantity is plain text until it is tapped, and an input afterwards. Locators are resolved
 * anew at each use, so the same call can be clicked as text and then filled as a field; read it
 * with innerText in the first state and with inputValue in the second.
 */
const quantity = (page: Page, article: Article) => row(page, article).locator('.stepper-value, input').first();
/** What is to be paid, once it is the price of what stands on the screen. */
const amount = async (page: Page) => {
  // Resolves at once when nothing is marked as unpriced. Without this wait the text read below
  // could still be the price of the quantity before.
  await checkout(page).locator('.unpriced').first().waitFor({ state: 'detached' });
  return checkout(page).locator('.bottom-bar .price').innerText();
};

/** The server takes the order, but neither its answer arrives nor, for a while, any word of orders. */
async function sendInDoubt(client: Client, button: '保存' | '提交订单') {
  // The button decides which request goes out, saveOrder or submitOrder; the pattern below catches
  // both.
  const { page, world } = client;
  const sending = /(save|submit)Order/;
  // The order of the three steps carries the test. The fetch lets the server take the order, then
  // the list of orders falls silent, and only then does the page see its request fail. Were the
  // list silenced later, the client could look the order up at once and there would be no doubt
  // left.
  await page.route(sending, async (route) => {
    await route.fetch();
    world.faults.set(router.HTTP_ORDER_GETORDERS, { silent: true });
    await route.abort();
  });
  await tap(page, button);
  await dialog(page).getByText('暂时无法确认订单是否已提交').waitFor();
  await answer(page, '知道了');
  // From here on the server answers again. The draft number is wiped as well, so the next
  // submission can't be recognised by the server and the client has to find the order itself.
  await page.unroute(sending);
  world.faults.clear();
  forgetDrafts(client);
}

/** The order doesn't even reach the server. */
async function loseSubmission({ page, world }: Client) {
  // Only the submission is silent. The list of orders still answers, so the client can make sure
  // that nothing has arrived, and says so in a different dialog from the one in sendInDoubt.
  world.faults.set(router.HTTP_ORDER_SUBMIT, { silent: true });
  await tap(page, '提交订单');
  await dialog(page).getByText('订单没有提交成功').waitFor();
  await answer(page, '知道了');
  world.faults.clear();
}

// Covers the plain way from end to end: quantities changed on the page, a remark at its limit, a
// double click, the amount paid and the emptied cart.
test('a cart becomes one order, as it stood on the screen', async () => {
  const client = await openCheckout({
    goods: [
      [sample.plain, 3],
      [sample.tiers, 12],
    ],
  });
  const { page, world } = client;
  await oneMore(page, sample.plain);
  await oneMore(page, sample.plain);
  // Servers count an emoji as two characters: one doesn't fit any more.
  await checkout(page)
    .getByPlaceholder('给商家留言')
    .fill(`送货前请先致电${'🍷'.repeat(125)}`);
  // The seven characters and 125 emojis make 7 + 250 = 257, two more than the 255 that fit. The
  // field drops the last emoji, 7 + 248 = 255, and has nothing left.
  await checkout(page).getByText('您还能输入0个字符').waitFor();
  const paid = await amount(page);
  // Counted at the browser and not at the server, since a server that recognises the draft would
  // hide a second request.
  let sent = 0;
  page.on('request', (request) => {
    if (request.url().includes('submitOrder')) sent += 1;
  });
  // Both clicks come before an answer can, so the button has to be shut by the first of them.
  await checkout(page).getByRole('button', { name: '提交订单' }).dblclick();
  await dialog(page).getByText('保存成功！').waitFor();
  expect(sent).toBe(1);
  const [order, ...others] = newOrders(client);
  expect(others).toEqual([]);
  // Arrays in toMatchObject must have the same length, so this also proves that there is one
  // remark and that there are two lines. The five pieces are the three from the cart and the two
  // taps.
  expect(order).toMatchObject({
    cStatusCode: 'SUBMITORDER',
    cReceiver: '周雨桐',
    oOrderMemos: [{ cRemark: `送货前请先致电${'🍷'.repeat(124)}` }],
    oOrderDetails: [{ iQuantity: 5 }, { iQuantity: 12 }],
  });
  // Strips the currency sign and the thousands separators, so that ￥1,284.80 is compared as
  // 1284.80.
  expect(paid.replace(/[^\d.]/g, '')).toBe(Number(order!.fPayMoney).toFixed(2));
  const told = await dialog(page).innerText();
  // Compared as a pair, so that a failure shows whether the order number or the amount was left
  // out.
  expect([told.includes(order!.cOrderNo!), told.includes(paid)]).toEqual([true, true]);
  expect(world.cart.lines).toEqual([]);
  await answer(page, '继续订货');
  // The way back leads to the cart page that was opened before the order; it has to show what the
  // server holds now, not the goods it was left with.
  await current(page).locator('.navbar-link.back').click();
  await current(page).getByText('购物车里空空如也').waitFor();
});

// Two checkouts are stacked here: the second one is opened from a gift of the first. The one below
// must be priced and sent as it is drawn after the return, not as the upper one left things.
test('who comes back from another order to the one below sends what stands on the screen', async () => {
  const client = await openCheckout({ goods: [[sample.manyPromotions, 60]] });
  const { page } = client;
  await checkout(page).getByRole('button', { name: '优惠说明' }).click();
  const gift = page.locator('.layer.open').getByRole('link').first();
  // Read before the click, because the layer with the link is gone once the article is open.
  const name = await gift.innerText();
  await gift.click();
  await tap(page, '订购商品');
  await page.locator('.layer.open').getByRole('button', { name: '立即订购' }).click();
  await checkout(page).getByText('货品清单(1)').waitFor();
  // Two steps back: from the second checkout to the article, and from there to the first checkout.
  await tap(page, '返回');
  await current(page).getByText('商品详情').waitFor();
  await tap(page, '返回');
  await checkout(page).getByText('货品清单(1)').waitFor();
  await checkout(page).locator('.line-entry', { hasText: name }).waitFor();
  const paid = await amount(page);
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  expect(newOrders(client)).toHaveLength(1);
  expect(paid.replace(/[^\d.]/g, '')).toBe(Number(newOrders(client)[0]!.fPayMoney).toFixed(2));
});

// A typed quantity is usually taken over when its field loses focus. Here the submission starts
// while the field still has it.
test('a quantity is sent as it was typed, also where a tapped button takes no focus', async () => {
  const client = await openCheckout();
  const { page } = client;
  await quantity(page, sample.plain).click();
  await quantity(page, sample.plain).fill('45');
  await checkout(page)
    .getByRole('button', { name: '提交订单' })
    .evaluate((button: HTMLElement) => {
      // Events made by a script move no focus, unlike a click by Playwright. So the field gets no
      // blur, and 45 arrives only if the submission itself takes over what has been typed.
      button.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
      button.click();
    });
  await dialog(page).getByText('保存成功！').waitFor();
  expect(newOrders(client)[0]!.oOrderDetails[0]).toMatchObject({ iQuantity: 45 });
});

test('points that are being typed stay while prices arrive', async () => {
  const client = await openCheckout({
    // The tests that use points set both options.
    prepare: ({ tenant }) => Object.assign(tenant.options, { AGENTSYNCWMB: true, OPENDIRECTRELATIONMEMBER: 'BOTH' }),
  });
  const { page, world } = client;
  // The delay leaves time to type while the price of the fourth piece is still being computed; its
  // arrival must not wipe the field.
  world.faults.set(router.HTTP_ORDER_COMPUTEPROMOTION, { delay: 300 });
  await oneMore(page, sample.plain);
  // Full-width digits, as a Chinese keyboard gives them. They count as 500 points, which are worth
  // 5 yuan in this order.
  await checkout(page).getByLabel('使用积分').fill('５００');
  await amount(page);
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  expect(newOrders(client)).toMatchObject([{ iPoints: 500, fPointsMoney: 5 }]);
});

test('points become no larger number by a point, nor while a Chinese keyboard composes them', async () => {
  const { page, world } = await openCheckout({
    prepare: ({ tenant }) => Object.assign(tenant.options, { AGENTSYNCWMB: true, OPENDIRECTRELATIONMEMBER: 'BOTH' }),
  });
  const field = checkout(page).getByLabel('使用积分');
  await field.selectText();
  // Just dropping the point would make 125 of it, ten times as many points as were meant. What
  // follows the point has to go as well.
  await page.keyboard.type('12.5');
  await field.blur();
  expect(await field.inputValue()).toBe('12');
  await amount(page);

  // Long enough for the composition to begin before the price arrives. A redraw that sets the
  // value in the middle of it would break the composition off.
  world.faults.set(router.HTTP_ORDER_COMPUTEPROMOTION, { delay: 500 });
  await oneMore(page, sample.plain);
  await field.selectText();
  // The list holds the intermediate texts and the last argument the text that is committed.
  // Without it the composition stays open, and the full-width digits must be left alone.
  await compose(page, ['３４']);
  // The new price draws the field again.
  await amount(page);
  expect(await field.inputValue()).toBe('３４');
  // Committing turns the text into plain digits.
  await compose(page, [], '３４');
  expect(await field.inputValue()).toBe('34');

  // More than he has: put right once it has been composed.
  await field.selectText();
  await compose(page, ['99999']);
  expect(await field.inputValue()).toBe('99999');
  await compose(page, [], '99999');
  expect(await field.inputValue()).toBe('36800');
});

// Both requests fail while the page opens. The page must open all the same, and must ask again
// instead of taking no answer for no coupons or no points.
test('coupons and points that got lost while the order opened are asked for when they are tapped', async () => {
  const { page, world } = await openCheckout({
    prepare: ({ tenant, faults }) => {
      Object.assign(tenant.options, { OPENCOUPONS: true, AGENTSYNCWMB: true, OPENDIRECTRELATIONMEMBER: 'BOTH' });
      faults.set(router.HTTP_ORDER_GETORDEVALIDCOUPONS, { silent: true });
      faults.set(router.HTTP_AGENT_DIRECTRELATIONEXIST, { silent: true });
    },
  });
  // The fault is still in force, so the first tap ends in a message. The same tap works after the
  // faults have been cleared.
  await checkout(page).getByText('可用积分').click();
  await answer(page, '知道了');
  world.faults.clear();
  await checkout(page).getByText('可用积分').click();
  await checkout(page).getByLabel('使用积分').waitFor();
  // The dash stands where the number of coupons would be, since none has been learned so far.
  await checkout(page).getByText('可用优惠券(-)').click();
  await current(page).getByText('不可用优惠券(6)').waitFor();
});

// Sixteen pieces at 32.80 make 524.80, enough for the coupon that takes 30 off from 500: 494.80.
// Fourteen make 459.20, so the coupon falls away and the amount changes under the customer's hand.
test('an order that becomes too small for its coupon is not sent before that has been read', async () => {
  const client = await openCheckout({
    goods: [[sample.plain, 16]],
    prepare: ({ tenant }) => Object.assign(tenant.options, { OPENCOUPONS: true, AGENTSYNCWMB: true }),
  });
  const { page } = client;
  await checkout(page).getByText('可用优惠券').click();
  await current(page).getByRole('checkbox', { name: '满500减30' }).click();
  await tap(page, '确定');
  expect(await amount(page)).toBe('￥494.80');
  await quantity(page, sample.plain).click();
  await quantity(page, sample.plain).fill('14');
  // Tapped with the new quantity still in the field. The submission takes it over, finds another
  // amount than the one that was read, and stops at a notice.
  await tap(page, '提交订单');
  await toast(page).getByText('单据已有变化，请核对后再确认').waitFor();
  expect(newOrders(client)).toEqual([]);
  expect(await amount(page)).toBe('￥459.20');
  // The second tap goes through because the new amount has been on the screen by then.
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  expect(newOrders(client)).toMatchObject([{ fPayMoney: 459.2, orderCoupons: [] }]);
});

// The goods are shown under the names of their suppliers, yet are sent together: one order with
// both lines, marked by bBizs.
test('goods of two suppliers make one order', async () => {
  const client = await openCheckout({
    user: 'chain',
    goods: [
      [sample.shared, 8],
      [sample.sharedElsewhere, 12],
    ],
    prepare: (world) => {
      world.tenant.options.ORDERSHOWWAY = true;
    },
  });
  const { page } = client;
  await checkout(page).getByText('沅禾酒水食品').waitFor();
  await checkout(page).getByText('临浦粮油调味').waitFor();
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  expect(newOrders(client)).toMatchObject([{ bBizs: true, oOrderDetails: [{ iQuantity: 8 }, { iQuantity: 12 }] }]);
});

// The screen must show asterisks in each place from which a price could be worked out, while the
// order itself carries the real figures.
test('whoever may not see prices orders at the true ones', async () => {
  const client = await openCheckout({
    user: 'hidden',
    prepare: ({ tenant, coupons }) => {
      Object.assign(tenant.options, { OPENCOUPONS: true, AGENTSYNCWMB: true });
      // The coupons are made over to this customer, who would otherwise be offered none of them.
      for (const coupon of coupons.held) coupon.agentId = customers.hidden;
    },
  });
  const { page } = client;
  await checkout(page).getByText('可用优惠券(0)').waitFor();
  // Has to be in place before the quantity changes, as that is what asks for the coupons again.
  // The answer then waits until release is called.
  const coupons = await hold(page, router.HTTP_ORDER_GETORDEVALIDCOUPONS);
  await oneMore(page, sample.plain);
  await expect.poll(() => amount(page)).toBe('***');
  await coupons.asked;
  // One that suits the order only now is offered, too.
  await checkout(page).getByText('可用优惠券').click();
  // Released after the tap on the coupons, so the answer arrives late and still has to bring the
  // new coupon into view.
  coupons.release();
  const coupon = current(page).getByRole('checkbox', { name: '零食95折' });
  // A part of the order would tell the whole.
  await expect.poll(() => coupon.locator('.coupon-amount').innerText()).toMatch(/^\*{3}\s/);
  await coupon.click();
  await tap(page, '确定');
  await checkout(page).getByText('零食95折(折扣券)').first().waitFor();
  await expect.poll(() => amount(page)).toBe('***');
  // Looks for the price of a piece and for the reduction anywhere on the page, not just in the
  // places that are known to be masked.
  expect(await checkout(page).innerText()).not.toMatch(/32\.80|6\.56/);
  await tap(page, '提交订单');
  await dialog(page).getByText('***').waitFor();
  // Four pieces at 32.80 make 131.20; five percent of that is 6.56, which leaves 124.64.
  expect(newOrders(client)).toMatchObject([
    { fPayMoney: 124.64, orderCoupons: [{ reduceAmount: 6.56 }], oOrderDetails: [{ fSalePrice: 32.8 }] },
  ]);
});

// The shop is switched to a supplier that sells in Rp, then an order in yuan is opened. Each
// amount, also those on the rebate page and in the credit message, must keep the sign of the
// order.
test('an order keeps its currency while another one is in use, and so does its copy', async () => {
  const { page, world } = await openClient({
    user: 'chain',
    prepare: ({ orders, rebates, credit }) => {
      for (const order of orders) if (order.cStatusCode === 'SAVEORDER') order.iAgentId = customers.chain;
      // Of the unit that also sells in the other currency.
      const order = orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2003-0001')!;
      order.oOrderDetails = order.oOrderDetails.slice(1);
      rebates[0]!.agent = customers.chain;
      // So small a credit that submitting is refused, which brings up the message with an amount
      // in it.
      credit.lines[customers.chain] = 10;
    },
  });
  await current(page).locator('.home-supplier').click();
  await page.locator('.open .sheet').getByText('雅加达分公司').click();
  await current(page).locator('.price-sign', { hasText: 'Rp' }).first().waitFor();
  await open(page, 'pages/editOrderDetail.html?cOrderNo=XSDD-2001-0005');
  await checkout(page).getByText('元返利').click();
  await current(page).getByText('总额:￥680.00').waitFor();
  await tap(page, '确定');
  await tap(page, '提交订单');
  await dialog(page).getByText('您的信用额度是:￥10.00').waitFor();
  await answer(page, '我知道了');
  // The copy comes to 3,486.00 and would run into the same limit.
  delete world.credit.lines[customers.chain];

  // With type=add the number names the order to copy, and the page opens as a new order instead of
  // a change.
  await open(page, 'pages/editOrderDetail.html?type=add&cOrderNo=XSDD-2003-0001');
  await checkout(page).getByText('新增订单').waitFor();
  expect(await amount(page)).toBe('￥3,486.00');
  await tap(page, '提交订单');
  await dialog(page).getByText('￥3,486.00').waitFor();
});

/** A manager who can order three pieces for a customer. */
async function openForManager() {
  // Opened without openCheckout, because a manager first has to choose the customer. So the count
  // of orders and the cart are set up here once more.
  const client = await openClient({
    user: 'manager',
    prepare: (world) => {
      earlier.set(world, world.orders.length);
      world.cart.lines = [];
      putInCart(world.cart, customers.dealer, sample.plain, 3);
    },
  });
  const { page, world } = client;
  // This is the server's own record and not a copy: a test that sets activate on it changes how
  // the server treats the customer from then on.
  const customer = world.company.customers.find(({ agentId }) => agentId === customers.dealer)!;
  return {
    ...client,
    customer,
    // Starts from the manager's tabs and ends at the checkout of the customer. It can be repeated
    // as long as the cart still holds its goods, that is, until an order has been submitted.
    order: async () => {
      await page.locator('[data-view=view-3]', { hasText: '客户' }).click();
      await current(page).getByPlaceholder('客户名称').fill(customer.code);
      await page.keyboard.press('Enter');
      await current(page).locator('.customer', { hasText: customer.name }).getByText('代下单').click();
      await page.locator('[data-view=view-4]', { hasText: '购物车' }).click();
      await settleCart(client);
    },
    logInAgain: async () => {
      await page.locator('#mylogin').waitFor();
      await logIn(client, 'manager');
    },
    /** The way back to the customer ends the login. */
    logInInVain: async (answer?: { code: number }) => {
      // Without an argument the server gives its own reply, for instance for a customer who has
      // been deactivated. With one, that reply is replaced. The parameter hides the imported
      // helper of the same name.
      if (answer) world.faults.set(router.HTTP_AGENT_ADDHOTAGENTS, { answer });
      await page.fill('[name=key]', 'manager');
      await page.fill('[name=password]', '123456');
      // The wait is set up before the click, or a quick answer could be over before anybody
      // listens.
      const answered = page.waitForResponse(`**/${router.HTTP_AGENT_ADDHOTAGENTS}*`);
      await page.click('.login-button');
      await answered;
      // Cleared only after the answer has come; earlier, the request could still get the ordinary
      // reply.
      world.faults.clear();
    },
  };
}

// Three ends of a login: away from the order, on the order of a customer who is then deactivated,
// and on the order of an active one. Just the last leads back to it.
test('a manager orders on behalf of a customer, and goes on with the order only when his login ended on it', async () => {
  const client = await openForManager();
  const { page, customer, order, logInAgain, logInInVain } = client;
  await order();
  await inClient(page, ({ myApp }) => myApp.back());
  // The customer's shop is as open to the manager as before.
  await page.click('[data-view=view-1]');
  await page.locator('[data-page=home].page-current').waitFor();
  await page.click('[data-view=view-5]');
  await tap(page, '返回管理端');
  await page.locator('[data-view=view-3]', { hasText: '客户' }).waitFor();
  // A logout outside the order. The next login must end at the manager's tabs, which order() needs
  // for its first tap.
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await logInAgain();

  await order();
  // The page doesn't notice by itself that its login has ended. It learns of it from the next
  // request, here the one for the price of one more piece.
  await endLogins(client);
  await oneMore(page, sample.plain);
  customer.activate = false;
  await logInInVain();
  await toast(page).getByText('该客户已停用，不能代下单').waitFor();
  // The next login isn't lost, too.
  await logInAgain();
  await page.locator('[data-view=view-3]', { hasText: '客户' }).click();
  await current(page).getByPlaceholder('客户名称').waitFor();
  // Active again, as the last round would otherwise be refused like the one before.
  customer.activate = true;

  await order();
  await endLogins(client);
  await oneMore(page, sample.plain);
  await logInAgain();
  await checkout(page).getByText(customer.name).first().waitFor();
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  // The fourth piece was tapped when the login had already ended, so it must have been kept by the
  // client across the login.
  expect(newOrders(client)).toMatchObject([
    { iAgentId: customers.dealer, isAgentSubmit: false, oOrderDetails: [{ iQuantity: 4 }] },
  ]);
});

// A single failure on the way back says little about the order, so it is tried again at the next
// login. After two in a row the way back is given up, or the manager could be caught between the
// login and the order for good.
test('a manager comes back to the order of his customer although the server has failed him once, but not twice', async () => {
  const client = await openForManager();
  const { page, customer, order, logInAgain, logInInVain } = client;
  await order();
  await checkout(page).getByPlaceholder('给商家留言').fill('尽快');
  await endLogins(client);
  await oneMore(page, sample.plain);
  await logInInVain({ code: 500 });
  await logInAgain();
  await checkout(page).getByText(customer.name).first().waitFor();
  expect(await checkout(page).getByPlaceholder('给商家留言').inputValue()).toBe('尽快');

  // The second round starts from the restored order, so the one failure before it must no longer
  // count.
  await endLogins(client);
  await oneMore(page, sample.plain);
  await logInInVain({ code: 909 });
  await logInInVain({ code: 500 });
  await logInAgain();
  // Nothing leads him away any more.
  await order();
});

// Goes through three sendings of the same order: one whose remark gets no answer, one in doubt,
// and one that succeeds. None may add an order or a second remark.
test('a saved order is changed and submitted, and stays one', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const saved = world.orders.find(({ cStatusCode }) => cStatusCode === 'SAVEORDER')!;
  // Taken from world.orders directly, since this client was opened without an entry for newOrders.
  const count = world.orders.length;
  const url = `pages/editOrderDetail.html?cOrderNo=${saved.cOrderNo}`;
  await open(page, url);
  await checkout(page).getByText('订单修改').waitFor();
  await oneMore(page, sample.discounted);
  await checkout(page).getByPlaceholder('给商家留言').fill('尽快');
  await loseAnswer(page, router.HTTP_ORDER_ADDORDERMEMO);
  await tap(page, '确定');
  await answer(page, '稍后再试');
  await sendInDoubt(client, '提交订单');
  await tap(page, '提交订单');
  await dialog(page).getByText('修改成功！').waitFor();
  await checkout(page).waitFor({ state: 'detached' });
  expect(world.orders.length).toBe(count);
  const changed = world.orders.find(({ cOrderNo }) => cOrderNo === saved.cOrderNo);
  // The one tap raised the quantity to 49, and the repeated sendings must not raise it further.
  // The single memo shows that the lost answer didn't lead to writing it twice.
  expect(changed).toMatchObject({
    cStatusCode: 'SUBMITORDER',
    oOrderDetails: [{ iQuantity: 49 }],
    oOrderMemos: [{ cRemark: '尽快' }],
  });
});

test('an order whose goods have become dearer since it was kept is not sent before that has been read', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const cOrderNo = 'XSDD-2001-0004';
  // Looked up anew at each call, because a change may put another record in the place of the old
  // one.
  const orderNow = () => world.orders.find((order) => order.cOrderNo === cOrderNo)!;
  const [carton] = orderNow().oOrderDetails;
  // 24 pieces at 30 make 720, and ten of the plain article at 32.80 make 328: together the 1048
  // that the order was kept with. At today's prices 924 and, for eleven pieces, 360.80 make
  // 1,284.80.
  Object.assign(carton!, { fSalePrice: 30, fTransactionPrice: 30, fSalePayMoney: 720 });
  Object.assign(orderNow(), { fTotalMoney: 1048, fPayMoney: 1048 });
  await open(page, `pages/editOrderDetail.html?cOrderNo=${cOrderNo}`);
  await quantity(page, sample.plain).click();
  await quantity(page, sample.plain).fill('11');
  await tap(page, '提交订单');
  await toast(page).getByText('单据已有变化，请核对后再确认').waitFor();
  // The first tap must leave the kept order as it was; the new amount is written after it has been
  // shown and submitted again.
  expect(orderNow()).toMatchObject({ fPayMoney: 1048 });
  expect(await amount(page)).toBe('￥1,284.80');
  await tap(page, '提交订单');
  await dialog(page).getByText('修改成功！').waitFor();
  expect(orderNow()).toMatchObject({ fPayMoney: 1284.8 });
});

// First the writer's own change survives a login. Then changes by somebody else win over it, once
// noticed after a login and once while submitting.
test('what a colleague changes in an order while somebody else writes it is not undone', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const order = world.orders.find(({ cStatusCode }) => cStatusCode === 'SUBMITORDER')!;
  const [line] = order.oOrderDetails;
  const first = checkout(page).locator('.line-entry').first();
  const logInAgain = async () => {
    await endLogins(client);
    // A request of its own is needed to run into the ended login, as nothing else on the page asks
    // the server at this moment.
    await inClient(page, ({ vn }) => vn.rest.loadAuths());
    await logIn(client, 'manager');
    await first.waitFor();
  };
  const url = `pages/editOrderDetail.html?cOrderNo=${order.cOrderNo}`;
  await open(page, url);
  await first.getByLabel('增加').click();
  await logInAgain();
  // The record on the server hasn't changed, so the quantity that was raised by one must still be
  // there.
  await first.getByText(String(Number(line!.iQuantity) + 1), { exact: true }).waitFor();
  // Changed on the server while the page holds an unsent quantity. The page then shows the order
  // of the server, with the new receiver and the old quantity, and tells that it has changed.
  order.cReceiver = '诸葛晓明';
  await logInAgain();
  await toast(page).getByText('单据已有变化').waitFor();
  await checkout(page).getByText('诸葛晓明').waitFor();
  await first.getByText(String(line!.iQuantity), { exact: true }).waitFor();

  // A second page with a login of its own, so that two people have the same order open.
  const colleague = await join(client, 'manager');
  await open(colleague, url);
  await checkout(colleague).getByLabel('增加').first().click();
  await tap(colleague, '提交订单');
  await dialog(colleague).getByText('修改成功！').waitFor();
  const changed = world.orders.find(({ cOrderNo }) => cOrderNo === order.cOrderNo)!;
  const quantity = Number(changed.oOrderDetails[0]!.iQuantity);
  // line is still the record from before the colleague's change, so the two numbers can be
  // compared.
  expect(quantity).toBeGreaterThan(Number(line!.iQuantity));
  await tap(page, '提交订单');
  await toast(page).getByText('单据已有变化').waitFor();
  await first.getByText(String(quantity), { exact: true }).waitFor();
  // toContain compares by identity. The colleague's record must still be the very object in the
  // list, which proves that the refused submission has put nothing in its place.
  expect(world.orders).toContain(changed);
  await tap(page, '提交订单');
  await dialog(page).getByText('修改成功！').waitFor();
});

/**
 * Turns the dealer's account into one of the kind that can save an order without submitting it. It
 * has to run during preparation, before the login.
 */
const asBranch = ({ accounts }: World) => {
  accounts.find(({ user }) => user.cUserName === 'dealer')!.user.userType = 0;
};

test('a branch keeps an order for later, and orders a copy of it for another day', async () => {
  const client = await openCheckout({
    prepare: (world) => {
      asBranch(world);
      world.tenant.options.SHOWHOPERERECEIVEDATE = true;
    },
  });
  const { page } = client;
  await attach(page, '采购合同.pdf');
  await checkout(page).getByText('附件(1)').waitFor();
  await tap(page, '保存');
  await dialog(page).getByText('保存成功！').waitFor();
  // count() doesn't wait, so it is asked after the dialog has been found open.
  expect(await dialog(page).getByText('去付款').count()).toBe(0);
  const [kept] = newOrders(client);
  expect(kept).toMatchObject({ cStatusCode: 'SAVEORDER' });
  await dialog(page).getByLabel('关闭').click();
  await checkout(page).waitFor({ state: 'detached' });

  // A date long past on the kept order. The copy must not take it over silently but has to ask for
  // a new one.
  Object.assign(kept!, { isRequiredHopeReceiveDate: true, dHopeReceiveDate: '2020-05-04' });
  const url = `pages/editOrderDetail.html?type=add&cOrderNo=${kept!.cOrderNo}`;
  await open(page, url);
  await checkout(page).getByText('新增订单').waitFor();
  await tap(page, '提交订单');
  await toast(page).getByText('请输入期望收货日期！').waitFor();
  await checkout(page).getByText('期望收货日期：请选择').click();
  await current(page).locator('[name=dHopeReceiveDate]').fill('2099-01-05');
  await tap(page, '确定');
  // Loses the copy on its way once, so the next tap also shows that a repeated submission makes
  // one order of it.
  await loseSubmission(client);
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  expect(newOrders(client)).toMatchObject([
    { cStatusCode: 'SAVEORDER' },
    { cStatusCode: 'SUBMITORDER', dHopeReceiveDate: '2099-01-05' },
  ]);
  // Whoever deletes the file of the one leaves that of the other.
  const [first, second] = newOrders(client).map(({ oAttachments = [] }) => oAttachments[0]!.id);
  expect(first).not.toBe(second);
});

// Goes through one refusal after another on the same checkout, and ends by looking whether
// quantity and remark are still as they were typed.
test('refusals are told, and nothing of the order is lost', async () => {
  const client = await openCheckout({
    prepare: (world) => {
      world.credit.lines[customers.dealer] = 10;
    },
  });
  const { page, world } = client;
  await checkout(page).getByPlaceholder('给商家留言').fill('尽快');
  const refused = async (button: string, text: string) => {
    await tap(page, '提交订单');
    await dialog(page).getByText(text).waitFor();
    await answer(page, button);
    // Waits until the dialog is gone, or the next round could find the old one still open.
    await dialog(page).waitFor({ state: 'detached' });
  };

  const message = '松林记手剥山核桃的起订量为6袋';
  // The credit is too small at this point already, so this also shows that the minimum quantity is
  // told first.
  world.faults.set(router.HTTP_ORDER_GETCHECKMINQUANTITY, {
    answer: { code: 200, data: { isQuanExceed: true, message } },
  });
  await refused('我再改改', message);
  world.faults.clear();

  await refused('我知道了', '该订单提交会超出信用余额，不能提交该订单!');
  delete world.credit.lines[customers.dealer];

  // The message holds a link as markup. The dialog has to show its words and not the tags.
  const places = { answer: { code: 999, message: '仓库盘点中，详见<a href="https://example.com/a">公告</a>' } };
  world.faults.set(router.HTTP_ORDER_SUBMIT, places);
  await refused('修改订单', '仓库盘点中，详见公告');
  const dearer = '订单金额已由98.4变为120，是否继续？';
  world.faults.set(router.HTTP_ORDER_SUBMIT, { answer: { code: 987, message: dearer } });
  await tap(page, '提交订单');
  // Agreeing sends the order again with isVerify=false. The fault is still set, so the server asks
  // once more, and this time the question is declined.
  const sentAgain = page.waitForRequest(/submitOrder.*&isVerify=false/);
  await answer(page, '确定');
  await sentAgain;
  await answer(page, '取消');
  world.faults.clear();

  expect(newOrders(client)).toEqual([]);
  await quantity(page, sample.plain).click();
  // Far more than there is in stock. The refusal must leave the number in the field, so that the
  // customer can see what was refused.
  await quantity(page, sample.plain).fill('100000');
  await quantity(page, sample.plain).blur();
  await tap(page, '提交订单');
  await toast(page).getByText('库存不足').waitFor();
  expect(await quantity(page, sample.plain).inputValue()).toBe('100000');
  expect(await checkout(page).getByPlaceholder('给商家留言').inputValue()).toBe('尽快');
});

// The first calculation is slow and the second fails, so the taps run ahead of the prices. The
// five pieces must stay on the screen, and nothing may be sent before they have a price.
test('what could not be priced stands on the screen, and is what is sent', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  world.faults.set(router.HTTP_ORDER_COMPUTEPROMOTION, { delay: 600 });
  await oneMore(page, sample.plain);
  // Shorter than the delay of 600, so the first calculation is still unanswered when the next tap
  // comes.
  await page.waitForTimeout(400);
  world.faults.set(router.HTTP_ORDER_COMPUTEPROMOTION, { answer: { code: 999, message: '促销服务繁忙' } });
  await oneMore(page, sample.plain);
  await toast(page).getByText('促销服务繁忙').waitFor();
  await expect.poll(() => quantity(page, sample.plain).innerText()).toBe('5');
  // An answer without any amount in it. Submitting must stop here instead of sending the last
  // amount that was known.
  world.faults.set(router.HTTP_ORDER_COMPUTEPROMOTION, { answer: { code: 201 } });
  await tap(page, '提交订单');
  await toast(page).getByText('金额计算失败').waitFor();
  expect(newOrders(client)).toEqual([]);
  world.faults.clear();
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  // Five pieces at 32.80 make 164: the tap whose calculation failed is part of the order and of
  // its price.
  expect(newOrders(client)).toMatchObject([{ fPayMoney: 164, oOrderDetails: [{ iQuantity: 5 }] }]);
});

// Unlike in sendInDoubt the list of orders answers, so the client can look for its order right
// away and report success with its number.
test.each(['no answer', 'an error'])('an order that was taken with %s is found again', async (answered) => {
  const client = await openCheckout();
  const { page } = client;
  await page.route('**/submitOrder*', async (route) => {
    await route.fetch();
    // In both cases the server has already taken the order by the fetch above.
    await (answered === 'an error' ? route.fulfill({ json: { code: 500, message: '系统繁忙' } }) : route.abort());
  });
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  await expect.poll(() => dialog(page).innerText()).toContain(newOrders(client)[0]!.cOrderNo);
});

// The danger is a mix-up: the client looks for its second order and finds the first, which holds
// the same goods.
test('the same goods are ordered twice at a server that keeps no keys, though the second answer gets lost', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  const [first] = newOrders(client);
  // Without keys on the lines the client is left with the goods, the time and what it knew before.
  for (const line of first!.oOrderDetails) line.idKey = '';
  // Keeps the day and moves the time to its last second, so the first order doesn't look older
  // than the second.
  first!.dOrderDate = `${first!.dOrderDate!.slice(0, 10)} 23:59:59`;
  await answer(page, '继续订货');
  await current(page).locator('.navbar-link.back').click();
  putInCart(world.cart, customers.dealer, sample.plain, 3);
  // The goods were put into the cart on the server, which the page can't know. Leaving the tab and
  // coming back gives it a reason to load the cart again.
  await page.click('[data-view=view-1]');
  await page.click('[data-view=view-4]');
  await settleCart(client);

  await loseSubmission(client);
  await page.route('**/submitOrder*', async (route) => {
    await route.fetch();
    // Wiped between taking the order and losing the answer, so the client doesn't get to see the
    // keys when it searches.
    for (const line of newOrders(client)[1]!.oOrderDetails) line.idKey = '';
    await route.abort();
  });
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  const [, second, ...others] = newOrders(client);
  expect(others).toEqual([]);
  // The number must be that of the second order; naming the first would mean the mix-up has
  // happened.
  await expect.poll(() => dialog(page).innerText()).toContain(second!.cOrderNo);
});

// Follows one checkout through a submission that never arrived, one that did without an answer,
// and a last one with different goods. The last must replace the order in doubt.
test('a connection lost while submitting makes one order, not two, and loses none', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  await loseSubmission(client);
  expect(newOrders(client)).toEqual([]);

  await sendInDoubt(client, '提交订单');
  // Colleagues go on ordering for the same shop.
  const kept = world.orders.find(({ cStatusCode }) => cStatusCode === 'SAVEORDER')!;
  const { dOrderDate } = newOrders(client)[0]!;
  const others = ['0101', '0102', '0103', '0104', '0105', '0106'].map((number) => `XSDD-2001-${number}`);
  // They bear the same time as the order in doubt and come after it in the list, so the newest
  // order is not the one to look for.
  world.orders.push(...others.map((cOrderNo) => ({ ...kept, cOrderNo, dOrderDate })));
  // Not a line is left of what was sent.
  await checkout(page).getByLabel('添加商品').click();
  const { cName, id } = sample.oneSpec;
  await current(page).locator('.product-row', { hasText: cName }).getByLabel('选购').first().click();
  await tap(page, '确定');
  await row(page, sample.oneSpec).waitFor();
  await quantity(page, sample.plain).click();
  // Zero removes the line once the field is left, so the order has no article in common with what
  // was sent.
  await quantity(page, sample.plain).fill('0');
  await quantity(page, sample.plain).blur();
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  // The changed order keeps its place before those of the colleagues, and each of these is
  // untouched.
  expect(newOrders(client)).toMatchObject([
    { oOrderDetails: [{ iProductId: id }] },
    ...others.map((cOrderNo) => ({ cOrderNo })),
  ]);
});

// A refusal of the change says nothing about the first sending, so the order stays in doubt and
// leaving the page must ask first.
test('an order in doubt stays one when a change of it is refused, and is not left unasked', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  await sendInDoubt(client, '提交订单');
  await oneMore(page, sample.plain);
  world.faults.set(router.HTTP_ORDER_SUBMIT, { answer: { code: 999, message: '仓库盘点中' } });
  await tap(page, '提交订单');
  await dialog(page).getByText('仓库盘点中').waitFor();
  // This button leads away from the checkout, which brings up the question. Cancelling it stays on
  // the page with the order.
  await answer(page, '返回');
  await dialog(page).getByText('刚才的订单可能已经提交').waitFor();
  await answer(page, '取消');
  world.faults.clear();

  // The change is made without an answer, at a server that keeps no keys.
  await loseAnswer(page, router.HTTP_ORDER_SUBMIT);
  await tap(page, '提交订单');
  await answer(page, '知道了');
  // Needed again although sendInDoubt has done it, because the last submission has written to the
  // order since.
  forgetDrafts(client);
  for (const line of newOrders(client)[0]!.oOrderDetails) line.idKey = '';
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  expect(newOrders(client)).toMatchObject([{ oOrderDetails: [{ iQuantity: 4 }] }]);
});

/** Nothing but the goods tells one version of his order from another. */
const withoutCredit = ({ credit }: World) => {
  credit.lines = {};
};

// Four pieces are sent, then five, both without an answer, then four again. A client that compares
// with its first sending would take the order for done, while the server holds five.
test('an order that was changed without an answer is sent again as it was first', async () => {
  const client = await openCheckout({ prepare: withoutCredit });
  const { page } = client;
  await oneMore(page, sample.plain);
  await sendInDoubt(client, '提交订单');
  await oneMore(page, sample.plain);
  await loseAnswer(page, router.HTTP_ORDER_SUBMIT);
  await tap(page, '提交订单');
  await answer(page, '知道了');
  expect(newOrders(client)).toMatchObject([{ oOrderDetails: [{ iQuantity: 5 }] }]);
  await row(page, sample.plain).getByLabel('减少').click();
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  expect(newOrders(client)).toMatchObject([{ oOrderDetails: [{ iQuantity: 4 }] }]);
});

// The order was saved, not submitted, before its answer got lost. Finding it must not pass for
// success: it has to be submitted under the ids it got on the server.
test('an order that was kept without an answer is still to be submitted', async () => {
  const client = await openCheckout({
    prepare: (world) => {
      asBranch(world);
      withoutCredit(world);
    },
  });
  const { page, world } = client;
  await oneMore(page, sample.plain);
  await checkout(page).getByPlaceholder('给商家留言').fill('尽快');
  await attach(page, '合同.pdf');
  await checkout(page).getByText('附件(1)').waitFor();
  await sendInDoubt(client, '保存');
  const [kept] = newOrders(client) as [Order];
  const { id, oOrderDetails } = kept;
  // Ids the client can have learned only by reading the kept order back. Their presence in the
  // request shows that it changes that order instead of describing a new one.
  kept.oOrderDefine = { id: 81 };
  oOrderDetails[0]!.oOrderDetailDefine = { id: 82 };
  const sent = page.waitForRequest('**/submitOrder*');
  await loseAnswer(page, router.HTTP_ORDER_SUBMIT);
  await tap(page, '提交订单');
  await answer(page, '知道了');
  expect((await sent).postDataJSON().neworder).toMatchObject({
    id,
    oOrderDefine: { id: 81 },
    oOrderDetails: [{ id: oOrderDetails[0]!.id, oOrderDetailDefine: { id: 82 } }],
  });
  // The file went up with the first sending and must not be attached a second time.
  expect(world.files.attachments).toHaveLength(1);
  expect(newOrders(client)).toMatchObject([{ cStatusCode: 'SUBMITORDER', oOrderMemos: [{ cRemark: '尽快' }] }]);

  // The supplier has confirmed it: nothing can be changed any more, and nothing is left to do.
  newOrders(client)[0]!.cStatusCode = 'CONFIRMORDER';
  await oneMore(page, sample.plain);
  await tap(page, '提交订单');
  await dialog(page).getByText('订单已处理，不能再修改').waitFor();
  await answer(page, '修改订单');
  // Back to the quantity the server holds. The order can't be changed any more, but as nothing
  // differs from it, submitting ends in success.
  await row(page, sample.plain).getByLabel('减少').click();
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
});

// Puts nulls into the server's answers in place of fields that are absent or empty, and checks
// that none of them reaches the screen or stops the submission.
test('an order opens and is sent also where the server has null, and adds up in floating point', async () => {
  const fields = {
    order: ['oRebates', 'orderCoupons', 'oOrderMemos', 'oAttachments', 'presaleId'],
    group: ['lsMoneyPromotions', 'lsGiveawayPromotions', 'lsPreProGroups', 'iEntityMoneyPreId'],
    line: ['oOrderProductApportions', 'lsPromotionFlags', 'cSpecDescription', 'iAuxUnitQuantity', 'dSendDate'],
    rebate: ['lsRebateReturnProducts', 'cTitle'],
  };
  const addNulls = (records: Record<string, unknown>[] = [], names: string[]) => {
    // Turning the value into text makes undefined, null, an empty string and an empty array all
    // empty, so these become null. 0 and false turn into words of their own and stay as they are.
    for (const record of records) for (const name of names) if (!String(record[name] ?? '')) record[name] = null;
  };
  const { page, world } = await openClient({ user: 'dealer' });
  await page.route(/OrderSrv|RebateSrv|PromotionSrv/, async (route) => {
    const response = await route.fetch();
    const json = await response.json();
    const { data } = json;
    if (data?.oOrderDetails) {
      addNulls([data], fields.order);
      // A trace of floating point, far below a cent. Comparing amounts exactly would take it for a
      // change of price.
      data.fPayMoney += 1e-13;
    }
    // Just the answer for an existing order loses its customer, not those that compute a price.
    if (data?.cOrderNo && route.request().url().includes('getOrderDetail')) data.oAgent = null;
    addNulls(data?.oOrderDetailGroups, fields.group);
    addNulls(data?.oOrderDetails, fields.line);
    // Its SKU has been deleted.
    if (data?.oOrderDetails?.[0]) data.oOrderDetails[0].oSKU = null;
    addNulls(data?.data, fields.rebate);
    // Status and headers are those of the real answer; the body is replaced by the altered one.
    await route.fulfill({ response, json });
  });
  const order = world.orders.find(({ cStatusCode }) => cStatusCode === 'SAVEORDER')!;
  // It was written elsewhere: here nobody could type that.
  order.cRemark = '3-5号送到';
  await open(page, `pages/editOrderDetail.html?cOrderNo=${order.cOrderNo}`);
  await tap(page, '展开更多');
  await checkout(page).getByText('单据日期').click();
  await current(page).getByText('下单日期').waitFor();
  await tap(page, '返回');
  await oneMore(page, sample.discounted);
  await checkout(page).getByText('元返利').click();
  await current(page).getByText('三季度达量返利').waitFor();
  await tap(page, '确定');
  await checkout(page).getByText('本次使用').waitFor();
  await expect.poll(() => amount(page)).toMatch(/\d/);
  // Catches a null that was drawn as text, as well as a sum that was computed from one.
  expect(await checkout(page).innerText()).not.toMatch(/null|undefined|NaN/);
  await tap(page, '提交订单');
  await dialog(page).getByText('修改成功！').waitFor();
});

// The login ends twice: on the attachments page above the checkout, and on the checkout during a
// change. Both times the order comes back with what had been entered.
test('a login that ends in the middle leads back to the order', async () => {
  const client = await openCheckout();
  const { page } = client;
  await checkout(page).getByPlaceholder('给商家留言').fill('尽快');
  await attach(page, '采购合同.pdf');
  await checkout(page).getByText('附件(1)').click();
  await attach(page, '门店照片.jpg');
  await current(page).getByText('门店照片.jpg').waitFor();
  await endLogins(client);
  await inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
  await page.locator('#mylogin').waitFor();
  // Set up before the login, since both counts are asked for as a result of it and could otherwise
  // be missed.
  const counted = Promise.all([/unreadcount/, /ShoppingCartSrv\/count/].map((count) => page.waitForResponse(count)));
  await logIn(client, 'dealer');
  await checkout(page).getByText('附件(2)').waitFor();
  await counted;
  await endLogins(client);
  await oneMore(page, sample.plain);
  await page.locator('#mylogin').waitFor();
  await logIn(client, 'dealer');
  await checkout(page).getByText('货品清单').waitFor();
  // The request for the fourth piece ran into the ended login, and the piece must be there
  // nevertheless.
  await expect.poll(() => quantity(page, sample.plain).innerText()).toBe('4');
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  expect(newOrders(client)).toMatchObject([{ oOrderDetails: [{ iQuantity: 4 }], oOrderMemos: [{ cRemark: '尽快' }] }]);
});

// The remark serves as a marker: it must come back with the order it was written in, and must not
// turn up in another that holds the same goods.
test('an order belongs to the trade relation and the presale in which it is written, also after the end of a login', async () => {
  const client = await openClient({
    user: 'chain',
    prepare: (world) => {
      earlier.set(world, world.orders.length);
      world.cart.lines = [];
      // The same article in the same quantity for two sale units, so the goods alone can't tell
      // the two orders apart.
      for (const saleOrgId of [120, 121]) {
        putInCart(world.cart, customers.chain, sample.sharedElsewhere, 3, undefined, { saleOrgId });
      }
    },
  });
  const { page, world } = client;
  // Some servers keep no keys.
  await page.route('**/getNewOrder*', async (route) => {
    const response = await route.fetch();
    // Blanks the key of each line in a new draft, so the client can't use it to tell drafts apart
    // either.
    await route.fulfill({ response, body: (await response.text()).replace(/"idKey":"[^"]*"/g, '"idKey":""') });
  });
  const remark = checkout(page).getByPlaceholder('给商家留言');
  const currency = (sign: string) => current(page).locator('.price-sign', { hasText: sign }).first().waitFor();
  // Ends by waiting for the currency at the checkout as well, which shows that the order belongs
  // to the supplier just chosen.
  const settleAt = async (supplier: string, sign: string) => {
    await current(page).locator('.home-supplier').click();
    await page.locator('.open .sheet').getByText(supplier).click();
    await currency(sign);
    await page.click('[data-view=view-4]');
    await settleCart(client);
    await currency(sign);
  };
  await settleAt('雅加达分公司', 'Rp');
  await remark.fill('尽快');
  await endLogins(client);
  await oneMore(page, sample.sharedElsewhere);
  await page.locator('#mylogin').waitFor();
  await logIn(client, 'chain');
  await currency('Rp');
  expect(await remark.inputValue()).toBe('尽快');

  // Opened alone, so the earlier checkout isn't lying below and what it kept can come back only
  // from what the client has stored.
  await inClient(page, ({ myApp }) => myApp.open('pages/home.html', undefined, { alone: true }));
  await settleAt('杭州总部', '￥');
  expect(await remark.inputValue()).toBe('');

  // The next draft holds the same goods, of a presale.
  await remark.fill('尽快');
  // The draft now differs from the one before by its presale alone, so the remark must stay
  // behind.
  world.draftOrder.drafts[0]!.order.presaleId = 703;
  await inClient(page, ({ myApp }) => myApp.open('pages/home.html', undefined, { alone: true }));
  await open(page, 'pages/editOrderDetail.html');
  await checkout(page).getByText('货品清单').waitFor();
  expect(await remark.inputValue()).toBe('');
});

// The server turned the order away for want of a login, so there is no doubt whether it was taken,
// and going back must not ask.
test('an order that was refused because the login had ended is gone on with, and left without a question', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  await page.route('**/submitOrder*', async (route) => {
    world.session.logins.clear();
    // The server's drafts go too, so the order that is shown after the login can't rest on them.
    world.draftOrder.drafts = [];
    await route.continue();
  });
  await tap(page, '提交订单');
  await page.locator('#mylogin').waitFor();
  await logIn(client, 'dealer');
  await checkout(page).getByText('货品清单').waitFor();
  await checkout(page).locator('.navbar-link.back').click();
  await checkout(page).waitFor({ state: 'detached' });
  expect(newOrders(client)).toEqual([]);
});

// The server takes the order, and the login ends before its answer is passed on. Submitting again
// after the login must find that order and not make another.
test('an order that was taken while the login ended is found again after the next one', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  await page.route('**/submitOrder*', async (route) => {
    const response = await route.fetch();
    world.session.logins.clear();
    // Another request runs into the ended login while the submission is still open, so the login
    // page can come before the answer.
    await inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
    await route.fulfill({ response });
  });
  await tap(page, '提交订单');
  await page.locator('#mylogin').waitFor();
  // Done before the login, so the server can't help to recognise the order when it is submitted
  // again.
  forgetDrafts(client);
  await logIn(client, 'dealer');
  await tap(page, '提交订单');
  await dialog(page).getByText('保存成功！').waitFor();
  expect(newOrders(client)).toHaveLength(1);
});
