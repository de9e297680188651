/*
 * Orders goods in the browser as different users and compares what the page shows with what the
 * server's world holds afterwards. A test opens its own client, goes through openProduct or choose
 * to a product, works in the chooser with field and tapInChooser, and then reads the cart through
 * cartOf or the draft orders directly. Options of the tenant are set before the page loads or
 * followed by a reload. Sending happens in the background, so the cart and drafts are often
 * polled.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { Article } from '../server/goods/articles';
import { sample } from '../server/goods/catalogueSeed';
import type { World } from '../server/world';
import { answer, type Client, compose, current, inClient, loseAnswer, open, openClient, tap, toast } from './client';

/**
 * Looks only in an open layer, so a chooser that is closed counts as absent.
 */
const chooser = (page: Page) => page.locator('.layer.open .chooser');
/**
 * A product sold in two units has one field for each, and the unit in the label tells them apart.
 */
const field = (page: Page, unit: string) => chooser(page).getByLabel(`订购数量(${unit})`).locator('input');
/**
 * Without `exact` a name would also match buttons that merely contain it.
 */
const tapInChooser = (page: Page, text: string) =>
  chooser(page).getByRole('button', { name: text, exact: true }).click();

/**
 * Waits for the product's name in the head, so that the next step does not act on the page that
 * was current before. The ® is taken out of the name first, as the comparison is with the head's
 * text.
 */
async function openProduct(page: Page, { id, bizProductId, cName }: Article) {
  const address = `pages/productDetail.html?pid=${id}&bizProductId=${bizProductId}`;
  await open(page, address);
  await current(page)
    .locator('.detail-head', { hasText: cName.replace('®', '') })
    .waitFor();
}

/**
 * Ends as soon as the chooser is there, which may be before its SKUs have arrived; taps and fills
 * wait for their own targets.
 */
async function choose(page: Page, article: Article, button = '订购商品') {
  await openProduct(page, article);
  await tap(page, button);
  await chooser(page).waitFor();
}

/**
 * Handed over as `prepare` by tests that need a quantity in boxes beside the one in the base unit.
 */
const withBoxes = ({ tenant }: World) => {
  tenant.options.OPENAUXUNIT = true;
};

/** A tap as Safari does it: its end comes after the focus, and puts the cursor behind the text unless that is prevented. */
const tapField = (input: Locator) =>
  input.evaluate((field: HTMLInputElement) => {
    // dispatchEvent answers false when a listener prevented the event, so the focus follows only
    // an unprevented mousedown, as in a browser.
    const happens = (type: string) => field.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true }));
    if (happens('mousedown')) field.focus();
    // Positions beyond the end are cut to the length of the text, so 9 means behind a short
    // number. It also drops a selection made on focus.
    field.setSelectionRange(9, 9);
    happens('mouseup');
  });

/**
 * Leaves out the lines of agent 2003 and keeps three fields only, so that the tests can compare
 * the whole list exactly.
 */
const cartOf = ({ world }: Client, article: Article) =>
  world.cart.lines
    .filter(({ agentId, bizProductId }) => agentId !== 2003 && bizProductId === article.bizProductId)
    .map(({ iSKUId, iQuantity, iAuxUnitQuantity }) => ({ iSKUId, iQuantity, iAuxUnitQuantity }));

test('a dealer finds a juice, chooses its flavour and size and orders three boxes', async () => {
  const client = await openClient({ user: 'dealer', prepare: withBoxes });
  const { page } = client;
  const juice = sample.twoSpecs;
  await tap(page, '商品名称/编码/条形码');
  await current(page).locator('[type=search]').fill(juice.cName);
  await current(page).locator('[type=search]').press('Enter');
  await current(page).locator('.product-name', { hasText: juice.cName }).click();
  await tap(page, '订购商品');

  // Grapefruit comes in the small size only.
  await tapInChooser(page, '西柚');
  expect(await chooser(page).getByRole('button', { name: '1L', exact: true }).isDisabled()).toBe(true);
  // A flavour without a size is no complete choice, so the tap must lead to a message and not to a
  // request.
  await tapInChooser(page, '加入购物车');
  await toast(page).getByText('请选择正确的商品属性').waitFor();
  await tapInChooser(page, '300ml');
  // What is typed takes the place of the 1.
  await tapField(field(page, '箱'));
  await page.keyboard.type('3');
  // A box holds 12, so 3 boxes fill the other field with 36. Had the 3 been added to the 1, the
  // number would be different.
  expect(await field(page, '盒').inputValue()).toBe('36');
  // Changing the flavour and changing it back must not reset the quantity.
  await tapInChooser(page, '橙子');
  await tapInChooser(page, '西柚');
  await chooser(page).getByText('共36盒').waitFor();
  await tapInChooser(page, '加入购物车');
  await toast(page).getByText('加入购物车成功！').waitFor();
  const grapefruit = juice.lsProductSkus.find(({ cSpecDescription }) => cSpecDescription === '口味:西柚;规格:300ml')!;
  // iQuantity counts in the base unit and iAuxUnitQuantity in boxes: 36 and 3 are the same amount.
  const line = { iSKUId: grapefruit.id, iQuantity: 36, iAuxUnitQuantity: 3 };
  expect(cartOf(client, juice)).toEqual([line]);

  // Without its flavour it is no SKU any more, not even the last one.
  await tapInChooser(page, '西柚');
  await tapInChooser(page, '立即订购');
  await toast(page).getByText('请选择正确的商品属性').waitFor();
  // Neither way of ordering may have gone through: no draft exists, and the cart still has just
  // the line from before.
  expect(client.world.draftOrder.drafts).toEqual([]);
  expect(cartOf(client, juice)).toEqual([line]);
});

test('the picture is that of the chosen item, also after one that could not be loaded', async () => {
  const { page } = await openClient({ user: 'dealer' });
  const [orange, apple] = sample.twoSpecs.lsSpecAlbums!.map(({ imgUrl }) => imgUrl);
  // Set up before the chooser opens, so that the very first request for the orange picture fails.
  await page.route(`**${orange}`, (route) => route.abort());
  await choose(page, sample.twoSpecs);
  const picture = chooser(page).locator('.product-picture img');
  await tapInChooser(page, '橙子');
  // The failed picture is hidden; the next one must show again and not inherit that state.
  await picture.waitFor({ state: 'hidden' });
  await tapInChooser(page, '苹果');
  await picture.waitFor();
  expect(await picture.getAttribute('src')).toBe(apple);
});

test('what is sold by the box goes out in whole boxes, and the chooser closes', async () => {
  const client = await openClient({ user: 'dealer', prepare: withBoxes });
  const { page } = client;
  await choose(page, sample.cartonsOnly);
  await chooser(page).getByText('(12瓶)').waitFor();
  await tapInChooser(page, '加入购物车');
  await chooser(page).waitFor({ state: 'detached' });
  // One box of 12 bottles is stored as 12 in the base unit and 1 in boxes.
  expect(cartOf(client, sample.cartonsOnly)).toMatchObject([{ iQuantity: 12, iAuxUnitQuantity: 1 }]);
  // The badge shows 1, not the 12 bottles.
  await expect.poll(() => current(page).locator('count-badge').innerText()).toBe('1');
});

test('the cart’s count is right once the user is asked about what may be in it', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await choose(page, sample.plain);
  // With the answer lost, the page cannot know whether the line is in the cart, so it has to ask.
  // The user puts it off, tries again and cancels, and the badge must still arrive at 1.
  await loseAnswer(page, router.HTTP_SHOPPINGCART_ADD);
  await tapInChooser(page, '加入购物车');
  await answer(page, '稍后再试');
  await tapInChooser(page, '加入购物车');
  await answer(page, '取消');
  await expect.poll(() => current(page).locator('count-badge').innerText()).toBe('1');
});

test('a SKU that names no organisation is ordered in its product’s', async () => {
  const { page } = await openClient({ user: 'dealer' });
  // Lets the real reply through with one field emptied. It has to be in place before the chooser
  // asks for the SKUs.
  await page.route('**/getProductSpeciSkuInfo?*', async (route) => {
    const reply = await (await route.fetch()).json();
    for (const sku of reply.data.lsProductSkus) sku.saleOrgId = null;
    await route.fulfill({ json: reply });
  });
  await choose(page, sample.plain);
  // Waiting starts together with the tap, since a request sent before anyone listens would be
  // missed.
  const [request] = await Promise.all([page.waitForRequest(/ShoppingCartSrv.add/), tapInChooser(page, '加入购物车')]);
  const { saleOrgId } = sample.plain;
  // The request carries the organisation under two spellings, and both must be filled from the
  // product.
  expect(request.postDataJSON().items).toMatchObject([{ saleOrgId, salesOrgId: saleOrgId }]);
});

test('a weight counts while a Chinese keyboard still composes it', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page } = client;
  await choose(page, sample.byWeight);
  // Selecting the text first lets the composed one replace the number already there.
  await field(page, '公斤').selectText();
  await compose(page, ['２。５']);
  // The field keeps the full-width characters, as rewriting them would disturb the composition,
  // while the cart below gets 2.5.
  expect(await field(page, '公斤').inputValue()).toBe('２。５');
  await tapInChooser(page, '加入购物车');
  await expect.poll(() => cartOf(client, sample.byWeight)).toMatchObject([{ iQuantity: 2.5 }]);
});

test('wrong quantities are refused or put right, and never sent', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page } = client;
  // Leaves the chooser open with the wrong text still in the field, so cases can follow one
  // another.
  const refused = async (unit: string, typed: string, message: string) => {
    await field(page, unit).fill(typed);
    await tapInChooser(page, '加入购物车');
    await toast(page).getByText(message).waitFor();
  };
  await choose(page, sample.limited);
  await refused('罐', '0', '请输入订购数量');
  await refused('罐', '', '请输入订购数量');
  await refused('罐', 'abc', '请输入订购数量');
  await refused('罐', '25', '订购数量已超出限购数量');
  await field(page, '罐').fill('');
  // Typed key by key, so each character is judged by itself: the minus and the 5 are dropped and
  // '1.' remains. fill would set the whole text at once.
  await field(page, '罐').pressSequentially('-1.5');
  expect(await field(page, '罐').inputValue()).toBe('1.');
  expect(cartOf(client, sample.limited)).toEqual([]);
  await chooser(page).getByLabel('关闭').click();

  await choose(page, sample.minimum);
  await refused('盒', '2', '订购数量不能小于起订量');
  // Tapping the button only refuses the 2; leaving the field is what changes it to the minimum of
  // 6.
  await field(page, '盒').blur();
  await toast(page).getByText('输入数量小于最小起订量，已改为最小起订量').waitFor();
  expect(await field(page, '盒').inputValue()).toBe('6');
  // Putting the number right must not order anything by itself; that takes another tap.
  expect(cartOf(client, sample.minimum)).toEqual([]);
  await tapInChooser(page, '加入购物车');
  await expect.poll(() => cartOf(client, sample.minimum)).toMatchObject([{ iQuantity: 6 }]);
});

test('who may not see prices sees none and orders all the same', async () => {
  const { page, world } = await openClient({ user: 'hidden' });
  const prices = (place: string) => page.locator(`${place} .price`).allInnerTexts();
  await choose(page, sample.tiers);
  await field(page, '桶').fill('36');
  // The set folds equal texts together, so a single visible price would add a second member. It
  // also fails if no price element is found at all.
  expect(new Set([...(await prices('.page-current')), ...(await prices('.chooser'))])).toEqual(new Set(['***']));
  await tapInChooser(page, '立即订购');
  await chooser(page).waitFor({ state: 'detached' });
  expect(world.draftOrder.drafts[0]?.order.oOrderDetails).toMatchObject([
    { iProductId: sample.tiers.id, iQuantity: 36 },
  ]);
  // The fixed price is part of a sentence here and must be masked there as well.
  await openProduct(page, sample.fixedPrice);
  await current(page).getByText('一口价单价￥***').waitFor();
});

test('a presale is chosen first and only ordered at once', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: ({ tenant }) => {
      tenant.options.OPENPRESALE = true;
    },
  });
  await openProduct(page, sample.twoPresales);
  await tap(page, '预售购买');
  // With two presales the user picks one before the chooser opens, and its id, 703, must end up in
  // the draft.
  await page.locator('.action-sheet').getByText('产地鲜橙 第二批').click();
  await chooser(page).waitFor();
  expect(await chooser(page).getByText('加入购物车').count()).toBe(0);
  await tapInChooser(page, '立即订购');
  await expect.poll(() => world.draftOrder.drafts[0]?.order.presaleId).toBe(703);
});

test('who goes back while something loads finds every page as he left it', async () => {
  const { page } = await openClient({ user: 'dealer' });
  const back = () => inClient(page, ({ myApp }) => myApp.back());
  const late: (() => Promise<void>)[] = [];
  // Holds requests back by storing their continuation instead of calling it. release empties the
  // list, so the next wait for a length of 1 starts from zero.
  const holdBack = (path: string) => page.route(path, (route) => void late.push(() => route.continue()));
  const release = () => Promise.all(late.splice(0).map((go) => go()));
  // A locator is looked up at each use, so this means the bar of whichever page is current then.
  const favourite = current(page).locator('.bottom-bar [aria-pressed]');

  // The same product lies above itself, by way of another.
  await openProduct(page, sample.plain);
  await openProduct(page, sample.tiers);
  await openProduct(page, sample.plain);
  await favourite.click();
  await current(page).getByText('已收藏').waitFor();
  await back();
  await current(page).locator('.detail-head', { hasText: sample.tiers.cName }).waitFor();
  await holdBack('**/ProductSrv/getProduct?*');
  const { id, bizProductId } = sample.plain;
  // Uses open directly because openProduct would wait for a head that cannot come while the
  // request is held.
  await open(page, `pages/productDetail.html?pid=${id}&bizProductId=${bizProductId}`);
  await expect.poll(() => late.length).toBe(1);
  // The first step leaves the page that is still loading, the second leaves the other product. The
  // late answer then arrives while the first page of this product is on top.
  await back();
  await back();
  await release();
  // The product was marked on the upper page, now closed; the lower page of the same product must
  // show it too and not be disturbed by the late answer.
  await current(page).getByText('已收藏').waitFor();

  await holdBack('**/getProductSpeciSkuInfo?*');
  await tap(page, '订购商品');
  await expect.poll(() => late.length).toBe(1);
  // It shows what is known, and can be left.
  await chooser(page).getByText(sample.plain.cCode!).waitFor();
  await chooser(page).getByLabel('关闭').click();
  await release();
  // Time for the late answer to take effect; it must not open the chooser again.
  await page.waitForTimeout(300);
  expect(await chooser(page).count()).toBe(0);
});

test('sold out SKUs say so, or are not offered where stock is checked', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await choose(page, sample.soldOutSku);
  await chooser(page).getByRole('button', { name: '草莓' }).click();
  // Without the stock check a sold out SKU can still go into the cart, only not be ordered at
  // once.
  expect(await chooser(page).getByText('立即订购').isDisabled()).toBe(true);
  expect(await chooser(page).getByText('加入购物车').isDisabled()).toBe(false);

  world.tenant.options.ORDERINVENTORYCHECK = true;
  // The option is changed on the server side while the page is open, so the page has to load again
  // to work with it.
  await page.reload();
  await page.waitForSelector('.tabbar:not(.below)');
  await choose(page, sample.soldOutSku);
  expect(await chooser(page).getByRole('button', { name: '草莓' }).isDisabled()).toBe(true);
  await chooser(page).getByLabel('关闭').click();
  await openProduct(page, sample.soldOut);
  expect(await current(page).getByText('订购商品').count()).toBe(0);
  await openProduct(page, sample.offShelf);
  expect(await current(page).locator('.bottom-bar').getByText('已下架').isDisabled()).toBe(true);
});

test('a visitor looks at a product and is asked to log in before he orders', async () => {
  const { page } = await openClient({ path: '/?comKey=yuanhe' });
  await page.getByText('随便看看').click();
  await page.waitForSelector('.tabbar:not(.below)');
  await openProduct(page, sample.plain);
  await tap(page, '订购商品');
  await page.locator('.open .dialog').getByText('游客账户不能发生交易').waitFor();
  await answer(page, '关闭');
  // The row with the specifications opens the chooser for a visitor too, but only to look.
  await tap(page, '请选择颜色分类、具体规格');
  await field(page, '袋').waitFor();
  // count does not wait, so the quantity field is awaited first; otherwise zero could just mean
  // that nothing is drawn yet.
  expect(
    await chooser(page)
      .getByText(/加入购物车|立即订购/)
      .count(),
  ).toBe(0);
});

test('the detail folds its promotions, leads to gifts, keeps favourites and enlarges pictures', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await openProduct(page, sample.manyPromotions);
  const promotions = current(page).locator('.promotion');
  await tap(page, '展开更多');
  // Unfolded there are more than 6 promotions, folded again exactly 3.
  expect(await promotions.count()).toBeGreaterThan(6);
  await tap(page, '收起更多');
  expect(await promotions.count()).toBe(3);

  await tap(page, '收藏');
  await current(page).getByText('已收藏').waitFor();
  const { bizProductId } = sample.manyPromotions;
  expect(world.catalogue.favourites[0]).toEqual({ agentId: 2001, bizProductId });

  await current(page).locator('.detail-picture').first().click();
  const picture = page.locator('.pictures img').first();
  expect(await picture.getAttribute('src')).toMatch(/!PL$/);
  // Measured before the double click, as the enlarged width is checked against it: 2.5 times as
  // much.
  const { width } = (await picture.boundingBox())!;
  await picture.dblclick();
  await expect.poll(async () => (await picture.boundingBox())!.width).toBe(width * 2.5);
  // Keeps the single click that closes the pictures apart from the double click before it.
  await page.waitForTimeout(400);
  await page.mouse.click(150, 400);
  // The pictures must be gone before the link on the page beneath can be clicked.
  await page.locator('.pictures').waitFor({ state: 'detached' });

  await current(page).getByRole('link', { name: sample.plain.cName }).click();
  await current(page).locator('.detail-head', { hasText: sample.plain.cName }).waitFor();
});
