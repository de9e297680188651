/*
 * Drives the product list in a browser page: search, sorting, the filter panel, paging, brands,
 * favourites and adding to the cart from a row. Each test opens its own client with openClient,
 * acts on elements found mostly through current(page), and then checks the screen, the query of
 * the request an action caused, or the state in world. Where an answer must be late, failing or
 * fixed, an entry goes into world.faults under a router constant before the action that triggers
 * the request, and is cleared before the step that has to succeed. Expected names, codes and ids
 * come from the catalogue seed.
 */
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { Article } from '../server/goods/articles';
import { articles, sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import { comesToRest, current, hold, inClient, logIn, open, openClient, tap, toast } from './client';

/**
 * A locator is looked up anew at each use, so a call made before a reload still finds the rows
 * that come after it.
 */
const rows = (page: Page) => current(page).locator('.product-row');
/**
 * Reads the text as rendered. The test about returning to a search uses allTextContents instead,
 * because it also needs rows out of sight.
 */
const names = (page: Page) => current(page).locator('.product-name').allInnerTexts();
/**
 * Matches part of the text. The same helper opens the filter panel, whose button sits among the
 * sort buttons.
 */
const sortBy = (page: Page, name: string) => current(page).locator('.sort', { hasText: name }).click();

/**
 * Drops whatever is not a digit or a dot, so "¥1,234.50" becomes 1234.5. A text without digits
 * gives 0, and one holding two decimal prices, such as "1.50-2.50", gives NaN.
 */
async function prices(page: Page): Promise<number[]> {
  const texts = await rows(page).locator('.price').allInnerTexts();
  return texts.map((text) => Number(text.replace(/[^\d.]/g, '')));
}

/** The query of the next request for products, once the action has asked for them. */
async function asked(page: Page, action: () => Promise<unknown>): Promise<Record<string, string>> {
  const isList = (url: string) => /getMUpProducts|getQiuckAllProducts|getPromotionProducts/.test(url);
  // The wait is set up before the action starts, as array elements are evaluated in order; the
  // other way round a quick request could be missed. It ends when the request leaves, not when it
  // is answered, so callers still poll the screen for the result.
  const [request] = await Promise.all([page.waitForRequest((one) => isList(one.url())), action()]);
  // Values arrive decoded and as strings, which is why ids are compared as '16' or through
  // String(). A parameter that was not sent is simply absent from the object.
  return Object.fromEntries(new URL(request.url()).searchParams);
}

async function search(page: Page, text: string) {
  const box = current(page).locator('[type=search]');
  await box.fill(text);
  await box.press('Enter');
}

/** Opens a class of the category tab by its tile. */
async function openClass(page: Page, topClass: string, tile: string) {
  await page.click('[data-view=view-2]');
  await current(page).locator('.side-link', { hasText: topClass }).click();
  // More than one tile may contain the text, and a click on a locator with several matches throws;
  // hence the first.
  await current(page).locator('.class-tile', { hasText: tile }).first().click();
  // Waits for one row only. A test that needs a whole page of them polls the count itself.
  await rows(page).first().waitFor();
}

test('a dealer searches a class, sorts, filters by brand and specification and opens what he found', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await openClass(page, '酒水饮料', '茶饮料');
  const chip = current(page).locator('.search-chip');
  await expect.poll(() => chip.innerText()).toBe('茶饮料');
  // The keyword goes out without the blanks typed around it, and the class stays in force, so the
  // search runs within class 16.
  expect(await asked(page, () => search(page, '  乌龙茶 '))).toMatchObject({ keyword: '乌龙茶', classid: '16' });
  await expect.poll(() => chip.innerText()).toBe('茶饮料 · 乌龙茶');

  expect(await asked(page, () => sortBy(page, '价格'))).toMatchObject({ order: 'salePrice', orderDirection: 'DESC' });
  // Guards the order check below, which an empty or one-row list would pass without proving
  // anything.
  await expect.poll(() => rows(page).count()).toBeGreaterThan(3);
  const found = await prices(page);
  // sort works in place, so a copy is sorted. Without it both sides would be the same array and
  // the comparison could not fail.
  expect(found).toEqual([...found].sort((one, other) => other - one));

  // May be declared before the panel is open, since nothing is looked up until it is used. The
  // last match is taken in case several panels are in the page.
  const panel = page.locator('.open .side-panel').last();
  const finish = () => asked(page, () => panel.getByText('完成').click());
  await sortBy(page, '筛选');
  await panel.getByRole('button', { name: '茶见', exact: true }).click();
  await panel.getByRole('button', { name: '无糖', exact: true }).click();
  // Kept because its specItemIds are the beginning of what the next request must carry.
  const first = await finish();
  expect(first).toMatchObject({ brandId: String(sample.oneSpec.brandId), keyword: '乌龙茶', order: 'salePrice' });

  // Choices add up until they are cleared.
  await sortBy(page, '筛选');
  await panel.getByText('已选 无糖').waitFor();
  await panel.getByRole('button', { name: '蜜桃', exact: true }).click();
  // The new choice is appended to the old one: if the first request sent "7", this one must send
  // "7," followed by one more number.
  expect((await finish()).specItemIds).toMatch(new RegExp(`^${first.specItemIds},\\d+$`));
  await expect.poll(() => names(page)).toContain(sample.oneSpec.cName);

  // What has been cleared still holds for the rows on the screen, until they are asked for again.
  await sortBy(page, '筛选');
  await panel.getByText('清空').click();
  // Closes the panel without finishing, so the cleared choices are never applied by a request.
  await panel.getByLabel('关闭').click();
  await tap(page, '大图显示');
  await tap(page, '列表显示');
  await expect.poll(() => chip.innerText()).toBe('茶饮料 · 乌龙茶');

  const { id, bizProductId, cName } = sample.oneSpec;
  // A double click on the name must open the detail page once. Its request is awaited from before
  // the click.
  const [detail] = await Promise.all([
    page.waitForRequest(/getProduct\?/),
    rows(page).filter({ hasText: cName }).locator('.product-name').dblclick(),
  ]);
  expect(Object.fromEntries(new URL(detail.url()).searchParams)).toMatchObject({
    id: `${id}`,
    bizProductId: `${bizProductId}`,
  });
  // One step back has to reach the list. Had the double click opened two detail pages, the second
  // would still be in front and the next wait would time out.
  await page.locator('.page-current[data-page=productDetail] .back').click();
  await page.locator('.page-current[data-page=products]').waitFor();
});

test('the filter offers what belongs to the class that is chosen in it', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await open(page, 'pages/products.html?dataType=allProduct');
  await sortBy(page, '筛选');
  const panel = page.locator('.open .side-panel').last();
  const choose = (name: string) => panel.getByRole('button', { name, exact: true }).click();
  // No oil is sugar-free.
  await choose('无糖');
  // count() reads at once and does not wait. The match is on part of a text, so nothing in the
  // panel may contain this word any more.
  expect(await panel.getByText('品牌').count()).toBe(0);
  await panel.getByText('商品分类').click();
  await choose('粮油调味');
  await choose('金穗里');
  const query = await asked(page, () => choose('完成'));
  expect(query).toMatchObject({ classid: `${sample.tiers.classIds[0]}`, brandId: `${sample.tiers.brandId}` });
  // The specification picked first does not occur in the class picked after it, so it must drop
  // out of the query while class and brand stay.
  expect(query).not.toHaveProperty('specItemIds');

  // Two specifications of one name are two.
  const specs = ['500ml', '整箱'].map((cSpecItemName, id) => ({ cName: '规格', lsSpecItem: [{ id, cSpecItemName }] }));
  // Gives two groups with the same name and one item in each: 500ml with id 0 and 整箱 with id 1.
  // Merging the groups by name would lose the distinction that the '|' in the query expresses, and
  // an id of 0 must not be taken for no choice.
  world.faults.set(router.HTTP_PRODUCT_GETCLASSFILTERS, { answer: { code: 200, data: { specs } } });
  await sortBy(page, '筛选');
  await choose('500ml');
  await choose('整箱');
  expect((await asked(page, () => choose('完成'))).specItemIds).toBe('0|1');
});

test('the cart that floats over the list stays under the page it leads to', async () => {
  const { page } = await openClient({
    user: 'dealer',
    // Leaves exactly one line in the cart, for agent 2001, whose lines are the dealer's.
    prepare: ({ cart }) => {
      cart.lines = [];
      putInCart(cart, 2001, sample.plain, 3);
    },
  });
  await openClass(page, '酒水饮料', '茶饮料');
  await tap(page, '购物车');
  const all = current(page).getByRole('checkbox', { name: '全选' });
  // A click waits until the element itself would receive it. If the floating cart button lay over
  // the checkbox, this would run into the three seconds.
  await all.click({ timeout: 3000 });
  // The box was ticked when the cart opened, so one click that arrives turns it off.
  expect(await all.getAttribute('aria-checked')).toBe('false');
});

test('a class of 13 comes in two pages; one that failed is fetched again', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await openClass(page, '酒水饮料', '米酒');
  await expect.poll(() => rows(page).count()).toBe(12);
  const content = current(page).locator('.page-content');
  // Twelve of thirteen are shown, so the list must not yet claim to be at its end.
  expect(await content.getByText('没有更多了哦~').count()).toBe(0);

  // Set after the first page is in, so that it strikes the request for the second, which scrolling
  // to the bottom sets off.
  world.faults.set(router.HTTP_PRODUCT_GETMUPPRODUCTS, { silent: true });
  await content.evaluate((element) => element.scrollTo(0, element.scrollHeight));
  await content.getByText('加载失败').waitFor();
  // Must come before the retry, which would otherwise fail in the same way.
  world.faults.clear();
  await content.getByText('点击重试').click();
  await content.getByText('没有更多了哦~').waitFor();
  // Counts distinct names: if the retry fetched the first page again, there would still be 12.
  expect(new Set(await names(page)).size).toBe(13);
});

test('a search goes on as it was left when the list has been opened once more above it', async () => {
  const { page } = await openClient({ user: 'dealer' });
  // Also of those that are still out of sight.
  const found = () => current(page).locator('.product-name').allTextContents();
  const openAll = async () => {
    await open(page, 'pages/products.html?dataType=allProduct');
    await expect.poll(found).toHaveLength(12);
  };
  await openAll();
  await asked(page, () => search(page, '酒'));
  await expect.poll(found).toHaveLength(12);
  const before = await found();
  // Puts a second list, without a keyword, over the one that was searched.
  await openAll();
  await current(page).locator('.back').click();
  await expect.poll(found).toEqual(before);
  const content = current(page).locator('.page-content');
  // The request after coming back must continue the lower list: page 2 of its own keyword,
  // untouched by the page and query of the list that lay above.
  const next = await asked(page, () => content.evaluate((element) => element.scrollTo(0, element.scrollHeight)));
  expect(next).toMatchObject({ keyword: '酒', currentPage: '2' });
  // The second page is added behind the first twelve, which must keep their order.
  await expect.poll(async () => (await found()).slice(0, 12)).toEqual(before);
});

test('what is found while the same list lies above it is there for who comes back', async () => {
  const { page } = await openClient({ user: 'dealer' });
  const openAll = async () => {
    await open(page, 'pages/products.html?dataType=allProduct');
    await expect.poll(() => rows(page).count()).toBe(12);
  };
  await openAll();
  const { cName, cCode } = sample.plain;
  const late: Route[] = [];
  // Holds the search request by neither continuing nor answering it. void discards the number push
  // returns.
  await page.route(`**/*keyword=${cCode}*`, (route) => void late.push(route));
  await search(page, cCode!);
  // The request must have been caught before the second list is opened, or there would be no late
  // answer to test.
  await expect.poll(() => late.length).toBe(1);
  await openAll();
  // Set up before the request is let go, so its response can't slip by. finished() then waits for
  // the body as well, while the upper list still covers the lower one.
  const found = page.waitForResponse((response) => response.url().includes(`keyword=${cCode}`));
  await late[0]!.continue();
  await (await found).finished();
  await current(page).locator('.back').click();
  await expect.poll(() => names(page)).toEqual([cName]);
});

test('a screen that the first page does not fill gets the next one', async () => {
  // At this height twelve rows leave room, so the thirteenth has to come without any scrolling.
  const { page } = await openClient({ user: 'dealer', context: { viewport: { width: 768, height: 1800 } } });
  await openClass(page, '酒水饮料', '米酒');
  await expect.poll(() => rows(page).count()).toBe(13);
});

test('a search that answers late does not mix with the one after it', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  // Set before the tab is opened, because opening it is what asks for the classes.
  world.faults.set(router.HTTP_PRODUCT_GETUPCLASSES, { answer: { code: 999, message: '系统繁忙' } });
  await page.click('[data-view=view-2]');
  await current(page).getByText('重新加载').waitFor();
  // Without its classes the shop stays open.
  await current(page).getByText('推荐分类').waitFor();
  world.faults.clear();
  await tap(page, '重新加载');
  await current(page).getByRole('button', { name: '酒水饮料' }).waitFor();
  await tap(page, '搜索商品');
  await rows(page).first().waitFor();
  world.faults.set(router.HTTP_PRODUCT_GETMUPPRODUCTS, { delay: 700 });
  // Returns as soon as the slow request is out, leaving its answer 700 ms behind and the skeletons
  // on the screen.
  await asked(page, () => search(page, '酱油'));
  expect(await current(page).locator('.skeleton').count()).toBeGreaterThan(0);
  // Lets the second search be answered without the delay, so that it overtakes the first.
  world.faults.clear();
  // The keyword is percent-encoded in the address, so it has to be encoded to be found there.
  const late = page.waitForResponse((response) => response.url().includes(encodeURIComponent('酱油')));
  await search(page, sample.plain.cCode!);
  await expect.poll(() => names(page)).toEqual([sample.plain.cName]);
  await late;
  // Checked again once the older answer is in; the check before it may have passed while that
  // answer was still on its way.
  await expect.poll(() => names(page)).toEqual([sample.plain.cName]);

  await search(page, '没有这种商品');
  await current(page).getByText('没有查找到商品哦~').waitFor();
  // A click on the chip takes the search away, and the first page of twelve comes back.
  await current(page).locator('.search-chip').click();
  await expect.poll(() => rows(page).count()).toBe(12);
});

test('a banner that comes late moves nothing under the finger', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  // The delay leaves time to measure the heading before the banner arrives.
  world.faults.set(router.HTTP_PRODUCT_ADVERTISEMENTIMAGELIST, { delay: 1000 });
  await page.click('[data-view=view-2]');
  await current(page).locator('.side-link', { hasText: '酒水饮料' }).click();
  // Rounded to whole pixels, so that fractions in the layout don't count as movement.
  const top = () =>
    current(page)
      .locator('.class-heading', { hasText: '白酒' })
      .evaluate((heading) => Math.round(heading.getBoundingClientRect().top));
  const before = await top();
  await current(page).locator('.class-banner').waitFor();
  expect(await top()).toBe(before);
});

test('brands lead to their products, within a class or without', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  // Nothing else tells the products of this class apart.
  world.faults.set(router.HTTP_PRODUCT_GETCLASSFILTERS, { answer: { code: 200, data: { specs: null, params: null } } });
  await page.click('[data-view=view-2]');
  await current(page).locator('.side-link', { hasText: '酒水饮料' }).click();
  const brand = current(page).locator('.brand-logo', { hasText: '茶见' });
  const inClass = await asked(page, () => brand.click());
  // A brand reached from within a class carries that class as cid, whereas a class opened by its
  // tile is sent as classid.
  expect(inClass).toMatchObject({ brandId: String(sample.oneSpec.brandId), cid: '1' });
  await rows(page).first().waitFor();

  // What limits the list can be seen, and goes when the filter is cleared.
  const chip = current(page).locator('.search-chip');
  await expect.poll(() => chip.innerText()).toBe('茶见 · 酒水饮料');
  await sortBy(page, '筛选');
  await page.locator('.open .side-panel').getByText('清空').click();
  const cleared = await asked(page, () => page.locator('.open .side-panel').getByText('完成').click());
  // Parameters that were not sent read as undefined: brand and class are both gone from the query,
  // and the chip with them.
  expect([cleared.brandId, cleared.cid, await chip.count()]).toEqual([undefined, undefined, 0]);
  await current(page).locator('.back').click();

  await tap(page, '品牌分类');
  const ofBrand = await asked(page, () => current(page).locator('.cell', { hasText: '茶见' }).click());
  expect(ofBrand.brandId).toBe(inClass.brandId);
  expect(ofBrand).not.toHaveProperty('cid');
  // The filter shows it, and lets go of it.
  await sortBy(page, '筛选');
  // Found by its pressed state, which proves the brand was preselected; the click then releases
  // it.
  await page.locator('.open .side-panel').getByRole('button', { name: '茶见', pressed: true }).click();
  const ofAll = await asked(page, () => page.locator('.open .side-panel').getByText('完成').click());
  expect(ofAll).not.toHaveProperty('brandId');
  // A tenant's script names its id alone.
  await open(page, `pages/products.html?brandid=${inClass.brandId}`);
  await sortBy(page, '筛选');
  // With an id and no name in the address, the filter shows a general label for the chosen brand.
  await page.locator('.open .side-panel').getByRole('button', { name: '已选品牌', pressed: true }).waitFor();
});

test('what is no favourite any more is gone from them when the dealer comes back', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await open(page, 'pages/products.html?dataType=favoriteProduct&nosort=yes');
  const { cName } = sample.twoSpecs;
  await rows(page).filter({ hasText: cName }).locator('.product-name').click();
  await tap(page, '已收藏');
  // Needs the exact text, as the label before the change contains this word too. Waiting for it
  // makes sure the change has shown before going back.
  await current(page).getByText('收藏', { exact: true }).waitFor();
  await current(page).locator('.back').click();
  await expect.poll(() => names(page)).toEqual([sample.tiers.cName, sample.offShelf.cName]);
});

const quickAdd = { QUICKADDCARTWITHSIGNSKU: true, OPENAUXUNIT: true, OPENPRESALE: true };

test('one tap puts a product without a choice into the cart, at its minimum; presales are offered first', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: ({ tenant }) => Object.assign(tenant.options, quickAdd),
  });
  await page.click('[data-view=view-2]');
  await tap(page, '搜索商品');
  await rows(page).first().waitFor();
  // A code narrows the list to one row, so the cart button below is unambiguous.
  await search(page, sample.cartonsOnly.cCode!);
  await expect.poll(() => names(page)).toEqual([sample.cartonsOnly.cName]);
  await rows(page).getByLabel('加入购物车').click();
  await toast(page).getByText('加入购物车成功！').waitFor();
  const sku = sample.cartonsOnly.lsProductSkus[0]!;
  // The cart also holds lines of other agents, hence the filter. A minimum of 10 in cartons of 12
  // rounds up to one carton, which gives a quantity of 12 and an auxiliary quantity of 1.
  expect(world.cart.lines.filter(({ agentId }) => agentId === 2001)).toEqual([
    // Its minimum is 10 bottles, and it is sold in cartons of 12 only.
    expect.objectContaining({ iSKUId: sku.id, iQuantity: 12, iAuxUnitQuantity: 1, saleOrgId: sku.saleOrgId }),
  ]);
  await current(page).locator('.floating .badge').getByText('1').waitFor();

  await search(page, sample.twoPresales.cCode!);
  await expect.poll(() => names(page)).toEqual([sample.twoPresales.cName]);
  await rows(page).getByLabel('加入购物车').click();
  await expect
    .poll(() => page.locator('.menu-item').allInnerTexts())
    .toEqual(['现货购买', '产地鲜橙 第一批', '产地鲜橙 第二批']);
  await page.locator('.menu-item').last().click();
  await page.locator('.open .sheet').getByText('立即订购').waitFor();
  // Asked after the sheet is there, since count() doesn't wait. A presale can be ordered from it
  // but not put into the cart.
  expect(await page.locator('.open .sheet').getByText('加入购物车').count()).toBe(0);
});

test('taps through a list are all taken, one after the other', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: ({ tenant, cart, faults }) => {
      tenant.options.QUICKADDCARTWITHSIGNSKU = true;
      cart.lines = [];
      // Slower than the taps, so several of them fall into the time of one request.
      faults.set(router.HTTP_SHOPPINGCART_ADD, { delay: 300 });
    },
  });
  await page.click('[data-view=view-2]');
  await tap(page, '全部商品');
  // Products with a single SKU need no choice, so one tap on the row is enough.
  const single = articles[11]!.filter(({ lsProductSkus }) => lsProductSkus.length === 1).slice(0, 3);
  const add = ({ cName }: Article) => rows(page).filter({ hasText: cName }).getByLabel('加入购物车');
  // The counter hides the imported tap helper inside this loop.
  for (let tap = 0; tap < 5; tap++) await add(single[0]!).click();
  await add(single[1]!).click();
  await add(single[2]!).click();
  const wanted = single.map(({ bizProductId }) => bizProductId);
  // Five taps on the first product make one line, not five, and the lines stand in the order of
  // the first taps.
  await expect.poll(() => world.cart.lines.map(({ bizProductId }) => bizProductId)).toEqual(wanted);
  await expect.poll(() => world.cart.lines[0]!.iQuantity).toBe(5);
  // The refusal below is used up by the next add request, so none from the taps above may still be
  // on its way.
  await comesToRest(page);

  // One that is refused isn't forgotten over the next one, which follows at once.
  const refuse = async (route: Route) => {
    // Keeps the refusal back long enough for the tap on the second product to come in between.
    await page.waitForTimeout(500);
    await route.fulfill({ json: { code: 999, message: '库存不足' } });
  };
  // Cuts the constant at its query and lets the asterisk match whatever parameters follow. Used
  // once, it leaves the next request to the server.
  await page.route(`**/${router.HTTP_SHOPPINGCART_ADD.split('?')[0]}*`, refuse, { times: 1 });
  await add(single[0]!).click();
  await add(single[1]!).click();
  await toast(page).getByText('部分商品未加入购物车').waitFor();
  // The second product goes from 1 to 2, so the refusal before it did not stop it.
  await expect.poll(() => world.cart.lines[1]!.iQuantity).toBe(2);

  // Whoever logs in next doesn't wait for what has been tapped before.
  const held = await hold(page, router.HTTP_SHOPPINGCART_ADD);
  await add(single[0]!).click();
  await held.asked;
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await logIn({ page }, 'chain');
  await page.click('[data-view=view-2]');
  await tap(page, '全部商品');
  await add(single[0]!).click();
  // Agent 2003 gets a line while the earlier request is still held; a queue shared between the two
  // users would block here.
  await expect.poll(() => world.cart.lines.some(({ agentId }) => agentId === 2003)).toBe(true);
  held.release();
});

test('products that get to the cart after the user are shown there before he settles', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: ({ tenant, cart }) => {
      tenant.options.QUICKADDCARTWITHSIGNSKU = true;
      cart.lines = [];
    },
  });
  await page.click('[data-view=view-2]');
  await tap(page, '全部商品');
  const [first, second, third] = articles[11]!.filter(({ lsProductSkus }) => lsProductSkus.length === 1);
  const inCart = ({ cName }: Article) => current(page).locator('.cart-product', { hasText: cName });
  /** Taps them, and is in the cart before the server has answered. */
  const hurry = async (...products: Article[]) => {
    // Held before the first tap, so none of these products can reach the cart ahead of the user.
    const held = await hold(page, router.HTTP_SHOPPINGCART_ADD);
    for (const { cName } of products) await rows(page).filter({ hasText: cName }).getByLabel('加入购物车').click();
    await held.asked;
    // The cart's own answer has to come in while the additions are held; that makes it a cart
    // without them.
    const cart = page.waitForResponse((response) => response.url().includes('getCartsWithGroupInfo'));
    await tap(page, '购物车');
    await cart;
    return held;
  };
  const two = await hurry(first!, second!);
  // The cart was emptied at the start and both additions are pending, so it shows as empty until
  // they are released.
  await current(page).getByText('购物车里空空如也').waitFor();
  two.release();
  await inCart(first!).waitFor();
  await inCart(second!).waitFor();
  await tap(page, '返回');

  const one = await hurry(third!);
  // Settles while the third product is still pending. Its arrival must stop the order and show the
  // changed cart, so no draft may exist yet.
  await tap(page, '立即结算');
  one.release();
  await toast(page).getByText('购物车已发生变化').waitFor();
  await inCart(third!).waitFor();
  expect(world.draftOrder.drafts).toEqual([]);
  await tap(page, '立即结算');
  // The second attempt goes through, with the two products from before and the late one.
  await expect.poll(() => world.draftOrder.drafts[0]?.order.oOrderDetails.length).toBe(3);
});

test('a tourist who wants to buy is asked to log in', async () => {
  const { page, world } = await openClient({
    path: '/?comKey=yuanhe',
    prepare: ({ tenant }) => Object.assign(tenant.options, quickAdd),
  });
  // Counted beforehand, as the cart is not emptied here; the refused tap must leave the number as
  // it was.
  const lines = world.cart.lines.length;
  await page.getByText('随便看看').click();
  // Waits until the tab bar has come into view, after which its tabs can be clicked.
  await page.waitForSelector('.tabbar:not(.below)');
  await page.click('[data-view=view-2]');
  await tap(page, '全部商品');
  await rows(page).getByLabel('加入购物车').first().click();
  await page.getByText('游客账户不能发生交易').waitFor();
  expect(world.cart.lines).toHaveLength(lines);
});
