/*
 * Plays a dealer's work with the cart in a browser: changing, typing, ticking, deleting and
 * ordering, also while answers are late, lost or out of order. `openCart` fills an emptied cart in
 * `world`, the server's state; the tests then act on the page and read the outcome from `world`
 * with `quantities` and `draftOf`. A change made straight in `world.cart` plays the part of
 * somebody else using the same cart. The page saves and reloads in the background, so results are
 * polled, and a wait for a response is set up before the step that causes it.
 */
import type { Locator, Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { Article } from '../server/goods/articles';
import { articles, sample } from '../server/goods/catalogueSeed';
import { packages } from '../server/goods/packages';
import { putInCart, putPackageInCart } from '../server/orders/cart';
import type { World } from '../server/world';
import {
  answer,
  type Client,
  current,
  endLogins,
  hold,
  inClient,
  logIn,
  loseAnswer,
  open,
  openClient,
  tap,
  toast,
} from './client';

/**
 * Ids of the customers whose carts are filled, by login name. `User` is derived from the keys, so
 * a cart can't be opened for a login without an id here.
 */
const customers = { dealer: 2001, hidden: 2002, chain: 2003 };
type User = keyof typeof customers;

/** Opens the cart tab with what `fill` has put into an empty cart. */
async function openCart(user: User, fill: (world: World, agentId: number) => void): Promise<Client> {
  const agentId = customers[user];
  const client = await openClient({
    user,
    prepare: (world) => {
      world.cart.lines = [];
      // The options are set before `fill` runs, so a test can add to them or override them there.
      Object.assign(world.tenant.options, { OPENAUXUNIT: true, ORDERINVENTORYCHECK: true });
      fill(world, agentId);
    },
  });
  await client.page.click('[data-view=view-4]');
  // The bar at the bottom shows that the cart has been drawn; tests tap right after this.
  await current(client.page).locator('.bottom-bar').waitFor();
  return client;
}

/**
 * Keeps the order of the lines in the cart, so expected lists go by position.
 */
const quantities = ({ world }: Client) => world.cart.lines.map(({ iQuantity }) => iQuantity);
/**
 * Finds by name, so an article that stands in several lines yields several rows. Tests with such
 * articles search by supplier or by SKU instead.
 */
const row = (page: Page, { cName }: Article) => current(page).locator('.cart-product', { hasText: cName });
const tick = (place: Locator) => place.getByRole('checkbox').first().click();
const plus = (place: Locator) => place.getByLabel('增加').first().click();

/** Imitates a browser that translates the page: it puts a font element in the place of each text, now and later. */
function translate() {
  // Everything needed is defined inside, because `translate` is sent to the page as text and can't
  // reach anything of this module.
  const translateAll = () => {
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    // The nodes are collected first: replacing one while the walker stands on it would take it out
    // of the tree and end the walk early.
    const texts: Text[] = [];
    while (walker.nextNode()) texts.push(walker.currentNode as Text);
    for (const text of texts) {
      // Passing over text inside a font element also stops the observer, which is called again for
      // the changes made here, from wrapping without end.
      if (!text.data.trim() || text.parentElement!.closest('font, script, [translate=no]')) continue;
      const font = document.createElement('font');
      // The changed currency sign gives away a translated price: the test that uses this expects ￥
      // in the total.
      font.append(text.data.replace('￥', '$'));
      text.replaceWith(font);
    }
  };
  translateAll();
  new MutationObserver(translateAll).observe(document.body, { childList: true, subtree: true });
}

/** Types into a quantity and leaves it. */
async function enter(place: Locator, quantity: string) {
  // Either element may be showing the quantity, depending on whether the field is being edited.
  await place.locator('.stepper-value, input').first().click();
  // What is typed replaces the old quantity: 7 typed into a field with 3 gives 7, not 37.
  await place.locator('input').pressSequentially(quantity);
  await place.locator('input').blur();
}

async function leaveCheckout(page: Page) {
  // Going back before the checkout is there would leave the cart instead.
  await page.locator('.page-current[data-page=EditOrderDetail]').waitFor();
  await inClient(page, ({ myApp }) => myApp.back());
}

/**
 * Undefined as long as there is no draft, so it can be polled until the order has reached the
 * server.
 */
const draftOf = ({ world }: Client) => {
  const [draft] = world.draftOrder.drafts;
  return draft && { cartIds: draft.cartIds, quantities: draft.order.oOrderDetails.map(({ iQuantity }) => iQuantity) };
};

test('two suppliers sell the same rice: every tap touches one of them only', async () => {
  const client = await openCart('chain', (world, agentId) => {
    world.tenant.options.ORDERSHOWWAY = true;
    putInCart(world.cart, agentId, sample.shared, 8);
    putInCart(world.cart, agentId, sample.sharedElsewhere, 12);
    putInCart(world.cart, agentId, sample.plain, 3);
  });
  const { page, world } = client;
  // The name can't tell the two apart, so the row is found through the card of its supplier.
  const of = (supplier: string) =>
    current(page).locator('.card', { hasText: supplier }).locator('.cart-product').first();
  const [drinks, groceries] = [of('沅禾酒水食品'), of('临浦粮油调味')];

  await plus(groceries);
  await plus(groceries);
  // Two taps raise 12 to 14, while the other supplier's 8 stays.
  await expect.poll(() => quantities(client)).toEqual([8, 14, 3]);

  await current(page).getByText('全部货品(3)').waitFor();
  await tick(groceries);
  await current(page).getByText('全部货品(2)').waitFor();
  await tap(page, '立即结算');
  // The unticked 14 is missing from the draft but remains in the cart, as the next line checks.
  await expect.poll(() => draftOf(client)?.quantities).toEqual([8, 3]);
  expect(quantities(client)).toEqual([8, 14, 3]);
  await leaveCheckout(page);

  await tap(page, '编辑');
  // Editing has ticks of its own: the drinks were already ticked for ordering, yet this tap
  // selects them, and nothing else is deleted.
  await tick(drinks);
  await tap(page, '删除');
  await answer(page, '确定');
  await expect.poll(() => quantities(client)).toEqual([14, 3]);
  await tick(groceries);
  await tap(page, '移至收藏');
  await expect.poll(() => quantities(client)).toEqual([3]);
  // The id belongs to the product as this supplier sells it, so the favourite can't be the other
  // supplier's rice.
  expect(world.catalogue.favourites[0]).toMatchObject({ bizProductId: sample.sharedElsewhere.bizProductId });
});

test('typed quantities are saved as they are meant, bad ones refused', async () => {
  const client = await openCart('dealer', (world, agentId) => {
    putInCart(world.cart, agentId, sample.plain, 3);
    putInCart(world.cart, agentId, sample.byWeight, 2.5);
    putInCart(world.cart, agentId, sample.cartonsOnly, 24);
  });
  const { page } = client;
  for (const [text, answer] of [
    ['-3', '数量不能为负数'],
    ['a', '数量错误'],
  ] as const) {
    await row(page, sample.plain).locator('.stepper-value, input').first().click();
    // Inserts the text in one go without key presses, unlike `enter`.
    await page.keyboard.insertText(text);
    await toast(page).getByText(answer).waitFor();
    expect(await row(page, sample.plain).locator('input').inputValue()).toBe('3');
  }
  await enter(row(page, sample.byWeight), '1.238');
  await enter(row(page, sample.cartonsOnly), '3');
  await row(page, sample.cartonsOnly).getByText('(36瓶)').waitFor();
  // The weight is cut to two decimals, not rounded: 1.238 becomes 1.23. Three cartons of 12
  // bottles are saved as 36. The first line still has 3, as both bad inputs were refused.
  await expect.poll(() => quantities(client)).toEqual([3, 1.23, 36]);
  await enter(row(page, sample.plain), '0');
  await toast(page).getByText('数量错误').waitFor();
  // Zero is refused as well, and the last good quantity returns to the field.
  await expect.poll(() => row(page, sample.plain).locator('input').inputValue()).toBe('3');

  // The back key leads away from a field that still has the focus.
  await open(page, 'pages/scart.html');
  await row(page, sample.plain).locator('.stepper-value').click();
  await page.keyboard.type('7');
  await inClient(page, ({ myApp }) => myApp.back());
  await expect.poll(() => quantities(client)).toEqual([7, 1.23, 36]);
});

test('a cart that the browser translates shows what is ordered', async () => {
  const client = await openCart('dealer', (world, agentId) => putInCart(world.cart, agentId, sample.plain, 3));
  const { page, world } = client;
  await page.evaluate(translate);
  const total = current(page).locator('.total');
  // Two rounds, because the second change meets texts that have already been wrapped by the first
  // translation.
  for (const quantity of [4, 5]) {
    await plus(row(page, sample.plain));
    await total.getByText(`1种${quantity}件`).waitFor();
  }
  // Read before the checkout covers the cart, and compared afterwards with the amount the server
  // calculated.
  const shown = await total.locator('.price').innerText();
  await tap(page, '立即结算');
  await expect.poll(() => draftOf(client)?.quantities).toEqual([5]);
  expect(shown).toBe(`￥${Number(world.draftOrder.drafts[0]!.order.fPayMoney).toFixed(2)}`);
});

test('a quantity is saved under the user’s hands: typing, ticks and the list stay where they are', async () => {
  const others = articles[11]!.filter(({ id, productTip }) => id > 200 && productTip !== 0).slice(0, 30);
  const client = await openCart('dealer', (world, agentId) => {
    for (const article of others) putInCart(world.cart, agentId, article, 5);
    // The delayed cart arrives while the user is already typing in another line, which is the
    // moment this test is about.
    world.faults.set(router.HTTP_SHOPPINGCART_GETCARTSWITHGROUPINFO, { delay: 300 });
  });
  const { page } = client;
  const at = (index: number) => current(page).locator('.cart-product').nth(index);
  // Further lines are drawn as they are reached.
  for (const index of [7, 15, 21]) await at(index).scrollIntoViewIfNeeded();
  await plus(at(20));
  await at(21).locator('.stepper-value').click();
  await page.keyboard.type('1');
  await tick(at(19));
  await at(21).locator('.stepper-value, input').click();
  await page.keyboard.type('1');
  const place = () => at(21).boundingBox();
  const before = await place();
  const loaded = page.waitForResponse((response) => response.url().includes('getCartsWithGroupInfo'));
  await expect.poll(() => quantities(client)[20]).toBe(6);
  await loaded;
  await page.keyboard.type('7');
  // Gives the cart that has just arrived time to be drawn; a redraw that spoils the field or moves
  // the list would go unnoticed without this pause.
  await page.waitForTimeout(400);
  expect(await at(21).locator('input').inputValue()).toBe('17');
  expect(await place()).toEqual(before);
  expect(await at(19).getByRole('checkbox').getAttribute('aria-checked')).toBe('false');
  await page.keyboard.press('Tab');
  await expect.poll(() => quantities(client)[21]).toBe(17);

  // The cart that is on its way has everything ticked.
  await tap(page, '立即结算');
  // Of 30 lines, the one unticked during the reload is left out.
  await expect.poll(() => draftOf(client)?.quantities.length).toBe(29);
});

test.each(['its tab', 'a product'])(
  'a quantity that found no network holds in the cart that %s opens',
  async (from) => {
    const client = await openCart('dealer', (world, agentId) => putInCart(world.cart, agentId, sample.plain, 3));
    const { page, world } = client;
    world.faults.set(router.HTTP_SHOPPINGCART_UPDATE, { silent: true });
    // Raises 3 to 4 on the page while the server keeps 3, as the saving fails.
    await plus(row(page, sample.plain));
    await answer(page, '稍后再试');
    world.faults.clear();

    // The cart begins anew when the user comes back to its tab.
    await page.click('[data-view=view-1]');
    const loaded = page.waitForResponse((response) => response.url().includes('getCartsWithGroupInfo'));
    // Both ways read the cart anew, and the answer still says 3. The 4 has to survive that and
    // reach the server with the order.
    if (from === 'its tab') await page.click('[data-view=view-4]');
    else await open(page, 'pages/scart.html');
    await loaded;
    await tap(page, '立即结算');
    await expect.poll(() => draftOf(client)?.quantities).toEqual([4]);
    expect(quantities(client)).toEqual([4]);
  },
);

test('a cart that arrives after a later one hides nothing that has come in since', async () => {
  const client = await openCart('dealer', (world, agentId) => putInCart(world.cart, agentId, sample.plain, 3));
  const { page, world } = client;
  // Stops a reading of the cart on its way: `asked` tells that it was sent, `release` lets it go
  // on.
  const holdCart = () => hold(page, router.HTTP_SHOPPINGCART_GETCARTSWITHGROUPINFO);
  const arrival = () => page.waitForResponse((response) => response.url().includes('getCartsWithGroupInfo'));
  // Visiting a product and returning makes the cart tab read the cart again.
  const comeBack = async () => {
    await row(page, sample.plain).locator('.product-name').click();
    await current(page).locator('.detail-head').waitFor();
    await inClient(page, ({ myApp }) => myApp.back());
  };
  /** What was read when there were only so many lines arrives now. */
  const deliver = async ({ release }: { release: () => void }, count: number) => {
    const { lines } = world.cart;
    // The server answers when the request is released, so the lines are cut down for that time to
    // give the answer an old state.
    world.cart.lines = lines.slice(0, count);
    const late = arrival();
    release();
    // The shortened lines have to stay until the answer is complete; they are put back right after
    // it.
    await (await late).finished();
    world.cart.lines = lines;
  };
  const first = await holdCart();
  await comeBack();
  await first.asked;
  putInCart(world.cart, customers.dealer, sample.oneSpec, 1);
  // This second reading isn't held and overtakes the first, so the page already shows the new line
  // when the old answer comes.
  await comeBack();
  await row(page, sample.oneSpec).locator('.stepper-value').click();
  await page.keyboard.type('7');
  // The old answer knows one line only and comes while the 7 is being typed into the other; that
  // row and its input must stay.
  await deliver(first, 1);
  const saved = arrival();
  await row(page, sample.oneSpec).locator('input').blur();
  await expect.poll(() => quantities(client)).toEqual([3, 7]);
  await saved;

  const second = await holdCart();
  await comeBack();
  await second.asked;
  const latest = arrival();
  await comeBack();
  await latest;
  // This time the late answer is an empty cart, which must not bring the badge down from 2.
  await deliver(second, 0);
  // The right outcome is that nothing changes, so there is nothing to wait for; a wrong badge gets
  // time to appear.
  await page.waitForTimeout(300);
  expect(await page.locator('[data-view=view-4] .badge').innerText()).toBe('2');
});

test('a quantity that is being typed when the login ends is there after the next one', async () => {
  const client = await openCart('dealer', (world, agentId) => putInCart(world.cart, agentId, sample.plain, 3));
  const { page } = client;
  await row(page, sample.plain).locator('.stepper-value').click();
  await page.keyboard.type('7');
  await endLogins(client);
  // Any request after the end of the login makes the client notice it. The field still has the
  // focus, so the 7 has not been left or confirmed by the user.
  await inClient(page, ({ vn }) => vn.rest.loadAuths());
  await logIn(client, 'dealer');
  await page.click('[data-view=view-4]');
  await row(page, sample.plain).waitFor();
  await tap(page, '立即结算');
  await expect.poll(() => draftOf(client)?.quantities).toEqual([7]);
});

test('ticks last as long as the cart is open; what was changed elsewhere is shown', async () => {
  const client = await openCart('dealer', (world, agentId) => {
    putInCart(world.cart, agentId, sample.plain, 3);
    putInCart(world.cart, agentId, sample.byWeight, 2.5);
    putInCart(world.cart, agentId, sample.cartonsOnly, 24);
  });
  const { page, world } = client;
  const isTicked = (article: Article) => row(page, article).getByRole('checkbox').getAttribute('aria-checked');
  await tick(row(page, sample.plain));
  const reloaded = page.waitForResponse((response) => response.url().includes('getCartsWithGroupInfo'));
  const minus = row(page, sample.byWeight).getByLabel('减少');
  // Two steps lead from 2.5 to 0.5, and the third tap must not go below. `force` skips
  // Playwright's checks, so it clicks even a button that has been disabled.
  for (let taps = 0; taps < 3; taps += 1) await minus.click({ force: true });
  await expect.poll(() => quantities(client)).toEqual([3, 0.5, 24]);
  await reloaded;
  // What is typed anew and left as it was hides no later change.
  const saved = page.waitForResponse((response) => response.url().includes('ShoppingCartSrv/update'));
  await row(page, sample.plain).locator('.stepper-value').click();
  // Ends at the same 3 as before. The server then gets 5 more, and the page has to show 8: a typed
  // value that changed nothing must not cover the new one.
  for (const key of ['5', 'Backspace', '3']) await page.keyboard.press(key);
  await row(page, sample.cartonsOnly).locator('.product-name').click();
  await current(page).locator('.detail-head').waitFor();
  await saved;
  putInCart(world.cart, customers.dealer, sample.plain, 5);
  putInCart(world.cart, customers.dealer, sample.oneSpec, 1);
  await inClient(page, ({ myApp }) => myApp.back());
  await row(page, sample.oneSpec).waitFor();
  expect(await row(page, sample.plain).locator('input').inputValue()).toBe('8');
  // A line that was unticked stays so after the reload, while a new line starts ticked.
  expect([await isTicked(sample.plain), await isTicked(sample.oneSpec)]).toEqual(['false', 'true']);

  // Removes the line sold by weight behind the page's back. The first attempt to order therefore
  // shows the change, and the second goes through with 24 and 1, without the unticked line.
  world.cart.lines.splice(1, 1);
  await tap(page, '立即结算');
  await toast(page).getByText('购物车已发生变化').waitFor();
  await row(page, sample.byWeight).waitFor({ state: 'detached' });
  await tap(page, '立即结算');
  await expect.poll(() => draftOf(client)?.quantities).toEqual([24, 1]);
  await tap(page, '提交订单');
  const closing = page.locator('.layer-dialog.open').getByLabel('关闭');
  await closing.waitFor();
  // What has been ordered can't be ordered again, even if the cart can't be read.
  world.faults.set(router.HTTP_SHOPPINGCART_GETCARTSWITHGROUPINFO, { silent: true });
  await closing.click();
  await answer(page, '知道了');
  await current(page).getByText('重新加载').waitFor();
  // Without a readable cart there must be no button to order with; the old lines could be ordered
  // twice.
  expect(await current(page).getByText('立即结算').count()).toBe(0);
  world.faults.clear();
  await tap(page, '重新加载');
  // The number counts ticked lines: the unticked one is all that is left in the cart.
  await current(page).getByText('全部货品(0)').waitFor();
  expect(await isTicked(sample.plain)).toBe('false');
});

test('what a colleague puts into the cart is shown before it is ordered', async () => {
  const client = await openCart('dealer', (world, agentId) => putInCart(world.cart, agentId, sample.plain, 3));
  const { page, world } = client;
  const changed = () => toast(page).getByText('购物车已发生变化').waitFor();
  putInCart(world.cart, customers.dealer, sample.oneSpec, 500);
  await plus(row(page, sample.plain));
  await tap(page, '立即结算');
  await changed();
  // The added 500 were not yet on the screen when the button was tapped, so no draft may exist.
  expect(draftOf(client)).toBeUndefined();
  await tick(row(page, sample.oneSpec));

  // Somebody else sets 900 where this page has 4. The next taps count on from the page's own
  // number to 5 and 6, and the message tells of the change.
  world.cart.lines[0]!.iQuantity = 900;
  putInCart(world.cart, customers.dealer, sample.byWeight, 70);
  await plus(row(page, sample.plain));
  await changed();
  await tick(row(page, sample.byWeight));
  await plus(row(page, sample.plain));
  await tap(page, '立即结算');
  await expect.poll(() => draftOf(client)?.quantities).toEqual([6]);
});

test('a quantity that is raised in a cart over this one is no change of somebody else', async () => {
  const client = await openCart('dealer', (world, agentId) => putInCart(world.cart, agentId, sample.plain, 3));
  const { page } = client;
  await row(page, sample.plain).locator('.product-name').click();
  await tap(page, /购物车/);
  await row(page, sample.plain).waitFor();
  // Holds the saving of the 4, so that the carts below are left and read while the server may
  // still have 3.
  const saving = await hold(page, router.HTTP_SHOPPINGCART_UPDATE);
  await plus(row(page, sample.plain));
  await saving.asked;
  await tap(page, '返回');
  await current(page).locator('.detail-head').waitFor();
  const reading = await hold(page, router.HTTP_SHOPPINGCART_GETCARTSWITHGROUPINFO);
  await tap(page, '返回');
  await reading.asked;
  await tap(page, '立即结算');
  // The reading goes first and can still bring the old 3. It must not be taken for somebody else's
  // change, which would stop the order.
  reading.release();
  saving.release();
  await expect.poll(() => draftOf(client)?.quantities).toEqual([4]);
});

test('the lines of a package follow its count, from its minimum on', async () => {
  const client = await openCart('dealer', (world, agentId) => {
    putPackageInCart(world.cart, agentId, packages.breakfast, 2);
    putPackageInCart(world.cart, agentId, packages.over, 1);
  });
  const { page } = client;
  const breakfast = current(page).locator('.card', { hasText: packages.breakfast.cName });
  await enter(breakfast, '10');
  // One set holds 24 and 2 pieces, so ten sets make 240 and 20. The other package keeps its 5 and
  // 2.
  await expect.poll(() => quantities(client)).toEqual([240, 20, 5, 2]);
  await enter(breakfast, '1');
  await toast(page).getByText('不能低于最小起订量2').waitFor();
  // One set is below the minimum, so the count becomes 2, which gives 48 and 4.
  await expect.poll(() => quantities(client)).toEqual([48, 4, 5, 2]);
  await plus(breakfast);
  await tap(page, '立即结算');
  // Three sets; the package that is over is not part of the order.
  await expect.poll(() => draftOf(client)?.quantities).toEqual([72, 6]);
  await leaveCheckout(page);

  // The one that is over can only be deleted.
  const over = current(page).locator('.card', { hasText: packages.over.cName });
  expect(await over.getByRole('checkbox').isVisible()).toBe(false);
  await tap(page, '编辑');
  // The editor begins with the count that has just been tapped.
  await plus(breakfast);
  await breakfast.getByText('编辑').click();
  await current(page).locator('.package-product').first().waitFor();
  // The fourth set was tapped just before, and the editor must not begin with the 3 from the last
  // order.
  expect(await current(page).getByLabel('套数').locator('input').inputValue()).toBe('4');
  await tap(page, '返回');
  // While editing, the package that is over does have a checkbox, so that it can be deleted.
  await tick(over);
  await tap(page, '删除');
  await answer(page, '确定');
  await expect.poll(() => quantities(client)).toEqual([96, 8]);
});

test('a dealer who may not see prices orders all the same', async () => {
  const client = await openCart('hidden', (world, agentId) => {
    putPackageInCart(world.cart, agentId, packages.party, 1);
    putInCart(world.cart, agentId, sample.oneSpec, 2);
    putInCart(world.cart, agentId, sample.oneSpec, 3, sample.oneSpec.lsProductSkus[1]);
    putInCart(world.cart, agentId, sample.plain, 4);
  });
  const { page, world } = client;
  // A set drops repetitions: it equals one entry of stars if there are prices and each of them is
  // hidden.
  const prices = async () => new Set(await current(page).locator('.price').allInnerTexts());
  expect(await prices()).toEqual(new Set(['***']));
  await plus(row(page, sample.plain));
  await expect.poll(() => quantities(client).at(-1)).toBe(5);
  expect(await prices()).toEqual(new Set(['***']));
  await tap(page, '立即结算');
  // The lines of the package come first in the draft; the last three are the single articles.
  await expect.poll(() => draftOf(client)?.quantities.slice(-3)).toEqual([2, 3, 5]);
  // The server still calculates the amount that this user isn't shown.
  expect(world.draftOrder.drafts[0]!.order.fPayMoney).toBeGreaterThan(0);
});

test('another SKU is chosen for one line; what is sold out is named before it can be ordered', async () => {
  const client = await openCart('dealer', (world, agentId) => {
    putInCart(world.cart, agentId, sample.oneSpec, 2);
    putInCart(world.cart, agentId, sample.oneSpec, 3, sample.oneSpec.lsProductSkus[1]);
    // Twelve lines in between push the sold-out one far down, so that the page has to scroll to it
    // after the dialog.
    for (const article of articles[11]!.filter(({ id, productTip }) => id > 200 && productTip !== 0).slice(0, 12)) {
      putInCart(world.cart, agentId, article, 5);
    }
    putInCart(world.cart, agentId, sample.soldOut, 1);
  });
  const { page, world } = client;
  await tap(page, '立即结算');
  await page.locator('.open .dialog').getByText('[已售罄]').waitFor();
  await answer(page, '确认');
  await expect.poll(async () => (await row(page, sample.soldOut).boundingBox())!.y).toBeLessThan(700);
  await tap(page, '编辑');
  const [sugarFree, , peach] = sample.oneSpec.lsProductSkus;
  // Passes on the server's real answer with the minimum of the first SKU raised to 6. It applies
  // to one request; later ones get the true minimum.
  const sixAtLeast = async (route: Route) => {
    const response = await route.fetch();
    const json = await response.json();
    json.data.lsProductSkus[0].iMinOrderQuantity = 6;
    await route.fulfill({ response, json });
  };
  await page.route(`**/${router.HTTP_PRODUCT_GETPRODUCTSPECISKUINFO}*`, sixAtLeast, { times: 1 });
  await tap(page, '口味:低糖');
  const chooser = page.locator('.layer.open');
  // The minimum of one that is only looked at isn't taken along.
  await chooser.getByRole('button', { name: '无糖' }).click();
  // Looking at this SKU lifts the line's 3 to 6. After the change to the other one it has to be 3
  // again, as the cart below confirms.
  await chooser.getByText('共6瓶').waitFor();
  await chooser.getByRole('button', { name: '蜜桃' }).click();
  await chooser.getByText('确认修改').click();
  await current(page).getByText('口味:蜜桃').waitFor();
  expect(world.cart.lines.slice(0, 2)).toMatchObject([
    { iSKUId: sugarFree!.id, iQuantity: 2 },
    { iSKUId: peach!.id, iQuantity: 3 },
  ]);

  // It joins the line that has this SKU already; without an answer the user finds the cart as it is now.
  await loseAnswer(page, 'updateSku');
  await tap(page, '口味:蜜桃');
  await chooser.getByRole('button', { name: '无糖' }).click();
  await chooser.getByText('确认修改').click();
  await answer(page, '稍后再试');
  await current(page).getByText('口味:蜜桃').waitFor({ state: 'detached' });
  await chooser.waitFor({ state: 'detached' });
  // The 2 of the existing line and the 3 of the changed one are now a single line of 5.
  expect(world.cart.lines[0]).toMatchObject({ iSKUId: sugarFree!.id, iQuantity: 5 });
});
