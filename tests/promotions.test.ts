/*
 * Follows a dealer through promotions: from a picture on the home screen to the grouped overview,
 * on to one promotion and to a product. Expected names come from the same seed the server uses, so
 * changing the seed changes the expectations with it. Where the seed has no fitting case, a fault
 * on the route supplies a made-up answer. Menus and sections are checked by position as well as by
 * text, since a tap in the menu has to scroll the page.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { sample } from '../server/goods/catalogueSeed';
import { promotions } from '../server/goods/promotionSeed';
import { current, open, openClient, tap, toast } from './client';

const names = (page: Page) => current(page).locator('.promotion-heading h2').allInnerTexts();
const products = (page: Page) => current(page).locator('.product-card');

test('a dealer follows a picture of the home screen to all products of a promotion, and to one of them', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const banner = world.home.banners.find(({ carouselType }) => carouselType === 2)!;
  await current(page).getByLabel(banner.memo!).first().click();
  await current(page).locator('.promotion-banner').waitFor();
  // The expected order is that of the seed, not that of the ids in the banner, because the filter
  // walks through promotions.
  const behind = promotions.filter(({ id }) => banner.promotionIds!.includes(id)).map(({ name }) => name);
  await expect.poll(() => names(page)).toEqual(behind);

  // The last one is taken because it lies furthest down, so that choosing it from the menu has
  // some way to go.
  const last = behind.at(-1)!;
  await tap(page, '全部');
  await page.getByRole('menuitem', { name: last }).click();
  const section = current(page).locator('.promotion-section', { hasText: last });
  await expect.poll(() => current(page).locator('.segment.active').innerText()).toBe(last);
  await section.getByText('更多').click();
  await current(page).locator('.navbar-title', { hasText: last }).waitFor();
  // Read before the tap, because afterwards the detail page is current and its heading is compared
  // with this name.
  const name = await products(page).first().locator('.product-name').innerText();
  await products(page).first().click();
  await current(page).locator('.detail-head', { hasText: name }).waitFor();
});

test('the menu leads to a promotion far below, and shows its name', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await open(page, 'pages/promotionGroup.html');
  const last = promotions.at(-1)!.name;
  await tap(page, '全部');
  await page.getByRole('menuitem', { name: last }).click();
  // The element must lie within the window from left to right, but only its top is checked
  // vertically, so one that runs below the lower edge still counts as seen.
  const isSeen = (place: Locator) =>
    place.evaluate((element) => {
      const { left, right, top } = element.getBoundingClientRect();
      return left >= 0 && right <= innerWidth && top >= 0 && top < innerHeight;
    });
  await expect.poll(() => isSeen(current(page).locator('.segment.active', { hasText: last }))).toBe(true);
  await expect.poll(() => isSeen(current(page).locator('.promotion-heading', { hasText: last }))).toBe(true);
});

test('a promotion of many products comes page by page', async () => {
  const asked: string[] = [];
  const { page } = await openClient({ user: 'dealer' });
  // The listener is attached before the page opens, so the request for page 1 is caught too.
  page.on('request', (request) => {
    const url = new URL(request.url());
    if (url.pathname.endsWith('/detail/product')) asked.push(url.searchParams.get('pageindex')!);
  });
  const large = promotions.find(({ name }) => name === '白酒整单满额折')!;
  await open(page, `pages/promotionDetail.html?promotionId=${large.id}&promotionName=${large.name}`);
  await expect.poll(() => products(page).count()).toBe(18);
  await products(page).last().scrollIntoViewIfNeeded();
  await expect.poll(() => products(page).count()).toBeGreaterThan(18);
  // Exactly two requests in this order: a page asked for twice, or a third one fetched early,
  // would show up here.
  expect(asked).toEqual(['1', '2']);
});

test('one promotion needs no menu; one without products is none; hidden prices stay hidden', async () => {
  const { page, world } = await openClient({ user: 'hidden' });
  // Promotions call these values name and salePrice, unlike the seed's cName. The answer carries a
  // real price, so *** cannot be explained by a missing one.
  const card = { ...sample.plain, name: sample.plain.cName, salePrice: 32.8 };
  // The arguments become the array of promotions. A further call replaces the earlier answer,
  // which is how the same route serves several cases.
  const offer = (...data: object[]) =>
    world.faults.set(router.HTTP_PRODUCT_LOADALLPROMOTIONS, { answer: { code: 200, data } });
  offer({ promotionId: 1, promotionName: '一', products: [card] });
  await open(page, 'pages/brandPromotion.html?ids=1&title=x');
  await expect.poll(() => products(page).locator('.price').allInnerTexts()).toEqual(['***']);
  expect(await current(page).locator('.segments, .promotion-heading').count()).toBe(0);

  // The second promotion comes without a list of products, and so it must not get an entry in the
  // menu.
  offer({ promotionId: 1, promotionName: '一', products: [card] }, { promotionId: 2, promotionName: '二' });
  await open(page, 'pages/promotionGroup.html');
  await expect.poll(() => current(page).locator('.segment').allInnerTexts()).toEqual(['一']);

  world.faults.set(router.HTTP_PRODUCT_LOADALLPROMOTIONS, { answer: { code: 999, message: '活动已结束' } });
  await open(page, 'pages/brandPromotion.html?ids=2&title=y');
  await toast(page).getByText('活动已结束').waitFor();
  // The answer is exchanged before the retry is tapped. A success without data has to end in the
  // notice that there are no promotions, not in a failure.
  world.faults.set(router.HTTP_PRODUCT_LOADALLPROMOTIONS, { answer: { code: 200, data: null } });
  await tap(page, '重新加载');
  await current(page).getByText('啊哦，暂无相关促销信息～').waitFor();
});
