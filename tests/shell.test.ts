/*
 * Checks how the client moves between pages and tabs, and how it copes when files, answers or
 * tenant scripts are late, lost or refused. Each test opens a client of its own and then bends its
 * surroundings: `world` changes what the server answers, while `page.route` holds back or drops
 * requests. Where something must not happen, a test first waits for a sign that it could have
 * happened, or for the client to come to rest, because an immediate check would pass too easily.
 * Waiters for a request or response are set up before the step that causes it, so that a quick one
 * isn't missed.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import keys from '../resources/texts/keys.json';
import { answer, comesToRest, current, endLogins, inClient, logIn, open, openClient, tap } from './client';

/**
 * Runs inside the page, either through `evaluate` or as source text within a longer expression, so
 * it must not use anything from this module.
 */
const brand = () => getComputedStyle(document.documentElement).getPropertyValue('--brand').trim();

test('the back key closes what lies on top, then goes back, then leaves at the second press', async () => {
  const { page } = await openClient({ user: 'dealer' });
  const pressBack = () => page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await page.click('[data-view=view-3]');
  await tap(page, '全部商品');
  // No page has been opened here: the first press only takes the tab back from all products to the
  // recently ordered ones.
  await pressBack();
  await current(page).getByRole('button', { name: '最近订购', pressed: true }).waitFor();
  await page.click('[data-view=view-1]');
  await open(page, 'pages/smartSelect.html', { pageTitle: '选择' });
  await current(page).getByText('选择').waitFor();
  // The question lies over an opened page, so two presses are needed: the first removes the
  // dialog, the second the page beneath it.
  await inClient(page, ({ vn }) => vn.confirm('问题'));
  await page.getByRole('dialog', { name: '问题' }).waitFor();
  await pressBack();
  await page.locator('.dialog').waitFor({ state: 'detached' });
  await pressBack();
  await current(page).getByText('查看全部商品').waitFor();
  // Leaving ends in `history.back`. Replacing it turns that into a title that can be read, while
  // the page stays open for the checks.
  await page.evaluate(() => {
    history.back = () => {
      document.title = 'left';
    };
  });
  await pressBack();
  expect(await page.title()).not.toBe('left');
  await pressBack();
  expect(await page.title()).toBe('left');
});

test('a page that is still loading when the user wishes something else stays away', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await current(page).getByText('查看全部商品').waitFor();
  // Each paused request leaves its release function here, which lets the test decide when both
  // pages arrive.
  const held: (() => void)[] = [];
  await page.route(/rotues=pages%2F(accountSafety|ordersList)/, async (route) => {
    await new Promise<void>((resolve) => held.push(resolve));
    await route.continue();
  });
  const opened = inClient(page, ({ myApp }) =>
    Promise.all([myApp.open('pages/accountSafety.html'), myApp.open('pages/ordersList.html'), myApp.back()]),
  );
  // Both files must be under way before they are released; otherwise one page might be given up
  // without ever having been loaded.
  await expect.poll(() => held.length).toBe(2);
  for (const release of held) release();
  // Both opens report false, as the later wish has overtaken them. The result of `back` is cut
  // off.
  expect((await opened).slice(0, 2)).toEqual([false, false]);
  await current(page).getByText('查看全部商品').waitFor();
});

test('a tab waits as it was left, the cart and those of another login begin anew', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page } = client;
  const tapTab = (tab: number) => page.click(`[data-view=view-${tab}]`);
  const content = () => current(page).locator('.page-content');
  const position = () => content().evaluate((element) => element.scrollTop);
  // The last card has to be there first, or the content could be too short to scroll down to 300.
  await current(page).locator('.product-card').last().waitFor();
  await content().evaluate((element) => element.scrollTo(0, 300));
  await tapTab(4);
  await current(page).getByText('购物车').first().waitFor();
  // The class marks this very element. A cart page without it, further down, must have been built
  // anew.
  await current(page).evaluate((element) => element.classList.add('seen'));
  await tapTab(1);
  await current(page).locator('.product-card').first().waitFor();
  expect(await position()).toBe(300);
  await tapTab(4);
  await page.locator('.view.tab-active > .page-current:not(.seen)').waitFor();

  // The first tap returns to the tab as it was left; the second, on the tab already shown, scrolls
  // it to the top.
  await tapTab(1);
  await tapTab(1);
  await expect.poll(position).toBe(0);
  // Home is scrolled again and left in the background, so a position of 0 after the next login
  // can't come from the double tap above.
  await content().evaluate((element) => element.scrollTo(0, 300));
  await tapTab(2);
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await logIn(client, 'chain');
  await current(page).locator('.product-card').first().waitFor();
  expect(await position()).toBe(0);
});

/** A finger that comes in at one place, goes its way and is lifted; the back key may be pressed meanwhile. */
async function fingerOn(page: Page) {
  const touch = await page.context().newCDPSession(page);
  return async (from: number, ...way: (number | 'back key')[]) => {
    const y = 300;
    const send = (type: string, touchPoints: { x: number; y: number }[]) =>
      touch.send('Input.dispatchTouchEvent', { type, touchPoints } as never);
    await send('touchStart', [{ x: from, y }]);
    for (const x of way) {
      if (x === 'back key') await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
      else await send('touchMove', [{ x, y }]);
    }
    // A slow finger has to draw the page over half of the screen.
    await page.waitForTimeout(350);
    await send('touchEnd', []);
  };
}

test('a finger from the left edge draws a page off; those below stay as they were left', async () => {
  const { page } = await openClient({ user: 'dealer' });
  const content = () => current(page).locator('.page-content');
  await current(page).locator('.product-card').last().waitFor();
  await content().evaluate((element) => element.scrollTo(0, 300));
  await open(page, 'pages/products.html');
  await open(page, 'pages/messageCenter.html');
  const draw = await fingerOn(page);
  // This finger starts at 60, too far from the edge, and the next one starts at 10 but is lifted
  // at 100, too early. Neither may take the page off.
  await draw(60, 150, 350);
  await draw(10, 60, 100);
  await page.locator('.view > [data-page=messageCenter].page-current').waitFor();
  // The handle is taken while the page is still attached, because a locator would find nothing
  // once it has been removed.
  const left = (await page.locator('[data-page=messageCenter]').elementHandle())!;
  // The key removes the page in the middle of the gesture. The rest of the movement must not draw
  // off the products page as well.
  await draw(10, 60, 'back key', 300);
  await page.locator('[data-page=messageCenter]').waitFor({ state: 'detached' });
  // Its controller knows it as long as the client is open.
  await expect.poll(() => left.evaluate(({ childElementCount }) => childElementCount)).toBe(0);
  await page.locator('.view > [data-page=products].page-current').waitFor();
  await draw(10, 60, 300);
  await page.locator('[data-page=home].page-current').waitFor();
  // Two pages have come and gone above home, which must still stand at the 300 it was scrolled to.
  expect(await content().evaluate((element) => element.scrollTop)).toBe(300);
});

test('a finger leaves a page as its arrow does, and not where there is none', async () => {
  const { page } = await openClient({ user: 'dealer' });
  const draw = await fingerOn(page);
  const still = (name: string) => page.locator(`.view > .page-current[data-page=${name}]`);
  await open(page, 'pages/editOrderDetail.html?type=add&cOrderNo=XSDD-2001-0004');
  const attach = (name: string) =>
    current(page)
      .locator('input[type=file]')
      .setInputFiles({ name, mimeType: 'application/pdf', buffer: Buffer.alloc(2048, 'a') });
  await current(page).getByText('提交订单').waitFor();
  await attach('采购合同.pdf');
  await current(page).getByText('附件(1)').click();
  await attach('补充协议.pdf');
  await current(page).getByText('补充协议.pdf').waitFor();
  // Drawing off the attachments page must hand its list back as the arrow would: one file came
  // from the order and one was added here, hence 2.
  await draw(10, 60, 300);
  await still('EditOrderDetail').getByText('附件(2)').waitFor();
  // An order being edited is left by its own buttons only.
  await draw(10, 60, 300);
  // `still` would succeed at once, even if the page were just about to go. The pause gives a wrong
  // departure time to show.
  await page.waitForTimeout(300);
  await still('EditOrderDetail').waitFor();
  await tap(page, '返回');
  await still('home').waitFor();

  await open(page, 'pages/chooseClient.html');
  await draw(10, 60, 300);
  await page.waitForTimeout(300);
  await still('ChooseClient').waitFor();
});

test('who leaves a page to which an address has led gets to the tab’s own; an order being edited keeps him', async () => {
  const { page, url } = await openClient({ user: 'manager' });
  const still = (name: string) => page.locator(`.view > .page-current[data-page=${name}]`);
  const pressBack = () => page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await page.goto(`${url}/?redirectUrl=pages_editOrderDetail&redirectUrlparam=cOrderNo~XSDD-2001-0004`);
  await still('EditOrderDetail').getByText('实付款').waitFor();
  // The order being edited ignores the back key; only submitting it leads to the tab's own page.
  await pressBack();
  await page.waitForTimeout(300);
  await tap(page, '提交订单');
  await still('indexManage').waitFor();

  await page.goto(`${url}/?redirectUrl=pages_orderDetail&redirectUrlparam=oid~XSDD-2001-0004`);
  await tap(page, '驳回');
  const reason = page.locator('.open .sheet');
  await reason.getByLabel('驳回理由').fill('请先付款');
  await reason.getByText('确定').click();
  await still('indexManage').waitFor();

  // The address still leads to the order after a reload, which now shows it as rejected.
  await page.reload();
  await still('orderInfo').getByText('已驳回').waitFor();
  await pressBack();
  await still('indexManage').waitFor();
  // At the tab's own page a single press doesn't leave the client yet.
  await pressBack();
  await page.waitForTimeout(300);
  await still('indexManage').waitFor();
});

test('who comes back finds his first page asked for ahead, once; nothing of it outlasts the login', async () => {
  // The tenant wears no theme here, but the answer still brings its id.
  const theme = { url: '', isAvailable: false, iCorpId: 1 };
  const client = await openClient({ user: 'dealer', prepare: ({ tenant }) => Object.assign(tenant, { theme }) });
  const { page, world } = client;
  const asked: string[] = [];
  page.on('request', (request) => {
    // Requests sent before the tenant's id is known lack this part. Without it, an early and a
    // later request for the same thing compare as equal; the body is added to tell posts to one
    // address apart.
    const address = request.url().replace('&corpId=1', '');
    if (address.includes('/m/')) asked.push(address + request.postData());
  });
  await current(page).locator('.product-card').first().waitFor();
  await page.reload();
  await current(page).locator('.product-card').first().waitFor();
  const ahead = JSON.parse(await page.evaluate(() => localStorage.headStart)) as { reads: string[] };
  expect(ahead.reads.length).toBeGreaterThan(10);
  // Stragglers from this start would otherwise be counted with the next one. The array is emptied
  // in place because the listener keeps adding to it.
  await comesToRest(page);
  asked.length = 0;
  // The tenant's id, which the theme brings, is missing in some addresses this time.
  world.faults.set(router.HTTP_COMMON_GETTHEMES, { delay: 500 });
  await page.reload();
  await current(page).locator('.product-card').first().waitFor();
  // Keeps each entry that has occurred before: of a, b, a it would return the second a. An empty
  // result means that the page used what was asked for ahead instead of asking again.
  expect(asked.filter((one, index) => asked.indexOf(one) !== index)).toEqual([]);

  const expired = await page.evaluate(() => localStorage.qztoken);
  await endLogins(client);
  await page.reload();
  await logIn(client, 'dealer');
  await page.waitForFunction('localStorage.headStart');
  // What is remembered for the next start must be built anew with the new login, without a trace
  // of the old token.
  expect(await page.evaluate(() => localStorage.headStart)).not.toContain(expired);

  // A token in the address that isn't valid leads to the login form, and the remembered requests
  // have to go too.
  await page.goto(`${client.url}/?source=mall&veskToken=expired`);
  await page.waitForSelector('#mylogin');
  expect(await page.evaluate(() => localStorage.headStart)).toBeUndefined();
});

test.each([
  ['dealer', true],
  ['manager', true],
  ['clerk', false],
  ['tourist', false],
])('only who may order gets the checkout’s files ahead: %s, %s', async (user, isPrepared) => {
  const { page } = await openClient({ path: '/?comKey=yuanhe' });
  const asked: string[] = [];
  page.on('request', (request) => asked.push(request.url()));
  // The product page is fetched ahead for each of these users, so its request shows that fetching
  // ahead has begun. Only after that does the absence of the checkout's files mean anything.
  const preparing = page.waitForRequest(/rotues=pages%2FproductDetail/);
  await (user === 'tourist' ? page.getByText('随便看看').click() : logIn({ page }, user));
  await preparing;
  await comesToRest(page);
  expect(asked.some((address) => address.includes('/EditOrderDetail'))).toBe(isPrepared);
});

test('a page that decides not to open leaves the client free for the next one', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  world.faults.set(router.HTTP_BASE_GETADDRESSFORMOBILEBYPARENT, { answer: { code: 999, message: '地区服务繁忙' } });
  // The refused page reports false. The second open, to the same page, would fail if the first had
  // left the client blocked.
  expect(await open(page, 'corpPages/selectAddress.html')).toBe(false);
  world.faults.clear();
  expect(await open(page, 'corpPages/selectAddress.html')).toBe(true);
});

/**
 * Matches the client's built files, scripts and style sheets alike, but not the requests for data.
 */
const isFile = /\/parts\//;

test('without a network a page that has not been loaded says so, and opens at the next try', async () => {
  const { page } = await openClient({ user: 'dealer' });
  // What is fetched ahead a second after the login has come, too.
  await page.waitForFunction('DovrikApp.pages.EditOrderDetailController');
  await comesToRest(page);
  const kinds = new Set<string>();
  await page.route(isFile, (route) => {
    kinds.add(route.request().resourceType());
    return route.abort();
  });
  const opened = open(page, 'pages/smartSelect.html', { pageTitle: '选择' });
  await page.getByText('网络不给力').first().waitFor();
  // Turns success and failure into true and false within the browser, so a lost file gives a value
  // to check instead of an exception here.
  const showsGifts = () => page.evaluate('qzcommon.showGiftInfo(document.body, 1433).then(() => true, () => false)');
  expect(await showsGifts()).toBe(false);
  // Older browsers never ask again for a module that they didn't get.
  expect([...kinds]).toEqual(['fetch']);
  await page.unroute(isFile);
  await answer(page, '点击重试');
  // The first open has stayed pending while the question was shown; the retry completes that same
  // promise.
  expect(await opened).toBe(true);
  expect(await showsGifts()).toBe(true);
});

test('who taps twice for a page whose file never comes is asked once, and gets it at the next try', async () => {
  const { page } = await openClient({ user: 'dealer', clock: true });
  await current(page).getByText('查看全部商品').waitFor();
  await comesToRest(page);
  // A handler that does nothing leaves the request hanging, neither answered nor failed, so only
  // the client's own time limit can end the wait.
  await page.route(isFile, () => {});
  const opened = [open(page, 'pages/smartSelect.html'), open(page, 'pages/smartSelect.html')];
  const lineOrQuestion = page.locator('.page-loading, .open .dialog');
  await lineOrQuestion.first().waitFor({ state: 'attached' });
  // Each poll moves the page's clock on by five seconds, which reaches the time limit without
  // really waiting. At each step either the loading line or the question has to be there, so that
  // the user isn't left without a sign.
  const isTold = async () => {
    await page.clock.runFor(5000);
    expect(await lineOrQuestion.count()).toBeGreaterThan(0);
    return page.locator('.open .dialog').isVisible();
  };
  await expect.poll(isTold).toBe(true);
  await page.unroute(isFile);
  await answer(page, '点击重试');
  // The second tap replaces the first, whose open reports false, and the one retry serves the
  // second.
  expect(await Promise.all(opened)).toEqual([false, true]);
});

test.each([
  ['its scripts', /\/parts\/.*\.js/],
  ['all its files', isFile],
])('a client that starts without %s says so, and loads itself anew with a tap', async (_, files) => {
  const { page } = await openClient();
  await page.route(files, (route) => route.abort());
  await page.reload();
  const again = page.getByRole('button', { name: '网络不给力，点击重试' });
  // The second case withholds the style sheets too, so the button has to find its place without
  // them: centred within 20 pixels of x = 195 and ending above y = 600.
  const { x, y, width, height } = (await again.boundingBox())!;
  expect(Math.abs(x + width / 2 - 195)).toBeLessThan(20);
  expect(y + height).toBeLessThan(600);
  await page.unroute(files);
  await again.click();
  await page.waitForSelector('#mylogin');
});

test('a style sheet that was lost at the start comes a little later', async () => {
  const { page } = await openClient();
  const margin = () => page.evaluate(() => getComputedStyle(document.body).margin);
  const isSheet = /\/parts\/main.*\.css/;
  await page.route(isSheet, (route) => route.abort());
  await page.reload();
  // Browsers give the body a margin of 8px by default and the main sheet sets it to 0, so the
  // margin tells whether the sheet has arrived.
  expect(await margin()).toBe('8px');
  await page.unroute(isSheet);
  await expect.poll(margin).toBe('0px');
});

test('a manager whose first page is lost gets it at the next try, when he logs in and when he comes back', async () => {
  const client = await openClient();
  const { page } = client;
  await page.waitForSelector('#mylogin');
  const isScreen = /\/parts\/IndexManage/;
  // Lifts the block before tapping, so that this retry succeeds; `lose` has to set it again for
  // the next round.
  const tryAgain = async () => {
    const retry = page.locator('.open .dialog').getByText('点击重试');
    await retry.waitFor();
    await page.unroute(isScreen);
    await retry.click();
    await page.locator('[data-page=indexManage].page-current').waitFor();
  };
  const lose = () => page.route(isScreen, (route) => route.abort());
  await lose();
  // Both run together because the login may not be finished until the retry has brought the first
  // page.
  await Promise.all([logIn(client, 'manager'), tryAgain()]);
  // The next start should be that of a returning user, so what it builds on must have been stored
  // before the reload.
  await page.waitForFunction('localStorage.headStart');
  await lose();
  await page.reload();
  await tryAgain();
});

test('a page opens although nobody answers for the tenant’s script', async () => {
  const { page } = await openClient({ user: 'dealer', clock: true });
  await current(page).getByText('查看全部商品').waitFor();
  // The request for the script is left hanging for good. Opening must not be awaited before the
  // clock moves, since only the elapsed time lets it go on.
  await page.route(/extapiregister/, () => {});
  const opened = open(page, 'pages/smartSelect.html');
  await page.clock.runFor(10_000);
  expect(await opened).toBe(true);
});

test('a tenant’s theme colours the client and leaves after its end', async () => {
  const minute = 60_000;
  const client = await openClient({
    prepare: (world) => {
      const endTime = new Date(Date.now() + 3 * minute);
      // Local time with month and day unpadded, as in 2001-4-7 09:05:30. `getMonth` counts from 0,
      // hence the 1.
      const text = `${endTime.getFullYear()}-${endTime.getMonth() + 1}-${endTime.getDate()} ${endTime.toTimeString().slice(0, 8)}`;
      world.tenant.theme = {
        url: './theme/default/red.css',
        isAvailable: true,
        endTime: text,
        iCorpId: 1,
        cCorpName: '元禾',
      };
    },
    clock: true,
  });
  const { page } = client;
  // The comparison has to take place in the page, so the function's source is placed into the
  // expression and called there.
  await page.waitForFunction(`(${brand})() === '#c8262c'`);
  // The page wears it before the client knows until when.
  await page.waitForFunction(() => localStorage.getItem('currentThemeUrl'));
  // The theme ends after 3 minutes. Running the clock for 11 goes well past that, so it must be
  // gone by then, though not at the exact second.
  await page.clock.runFor(11 * minute);
  expect(await page.evaluate(brand)).not.toBe('#c8262c');
});

test('a tenant’s new colour shows at the next start, also where the server puts it into the page', async () => {
  const wears = (colour: string) => `./theme/default/${colour}.css`;
  const { page, world } = await openClient({
    prepare: ({ tenant }) => {
      tenant.theme = { url: wears('red'), isAvailable: true, endTime: '', iCorpId: 1001, cCorpName: '沅禾' };
    },
  });
  // The address is passed as an argument because the function runs in the page and can't see the
  // test's variables.
  const isKnown = (url: string) => page.waitForFunction((known) => localStorage.currentThemeUrl === known, url);
  await isKnown(wears('red'));
  world.tenant.theme!.url = wears('orange');
  await page.reload();
  await isKnown(wears('orange'));
  // The stored address alone doesn't prove what is worn, so the colour is read once nothing more
  // is loading.
  await comesToRest(page);
  expect(await page.evaluate(brand)).toBe('#b34e08');
});

test('a language change brings all texts in that language', async () => {
  const { page } = await openClient({ settings: { runtime: { isOpenMultilingual: true } } });
  await page.getByPlaceholder('Password').waitFor();
  await page.getByText('English').click();
  await page.locator('.wheel').getByText('简体中文').click();
  await page.getByText('Done', { exact: true }).click();
  await page.getByPlaceholder('请输入密码').waitFor();
  // The texts may not have arrived at the first poll; the fallback makes that an empty list to try
  // again instead of an error.
  await expect.poll(() => inClient(page, ({ vn }) => Object.keys(vn.mult.AllLocaleResource ?? {}))).toContain('zh-cn');
});

test('the client also works in a browser of 2020', async () => {
  const client = await openClient();
  const { page } = client;
  // Init scripts run before the page's own at each later load, so the methods are gone only from
  // the reload on.
  await page.addInitScript(() => {
    for (const owner of [Array.prototype, String.prototype]) Reflect.deleteProperty(owner, 'at');
    Reflect.deleteProperty(String.prototype, 'replaceAll');
    Reflect.deleteProperty(Object, 'hasOwn');
    Reflect.deleteProperty(window, 'structuredClone');
  });
  // Only files requested by fetch are lost; those loaded by tags still come. The question and the
  // retry thus have to work without the removed methods as well.
  await page.route(isFile, (route) => (route.request().resourceType() === 'fetch' ? route.abort() : route.continue()));
  await page.reload();
  const again = page.getByRole('button', { name: '网络不给力，点击重试' });
  await again.waitFor();
  await page.unroute(isFile);
  await again.click();
  await logIn(client, 'hidden');
  await current(page).locator('.product-card', { hasText: '***' }).first().waitFor();
});

test('the client knows its texts by itself, and the server rewords them', async () => {
  const client = await openClient({
    settings: { runtime: { isOpenMultilingual: true } },
    // Without the server's texts, the placeholder awaited below can come only from those the
    // client carries itself.
    prepare: ({ faults }) => faults.set(router.HTTP_COMMON_GETRESOURCES, { silent: true }),
  });
  const { page, world } = client;
  await page.getByPlaceholder('Password').waitFor();
  // The table is keyed by the Chinese text and gives the key used in resource names, which the
  // server's wording then needs behind its prefix.
  const { 请输入密码: password, 忘记密码: forgotten } = keys.app_loginPopup;
  const wording = {
    [`KLX_Dovrik_app_loginPopup_${password}`]: '',
    [`KLX_Dovrik_app_loginPopup_${forgotten}`]: 'Ask our service desk',
  };
  world.faults.set(router.HTTP_COMMON_GETRESOURCES, { answer: { code: 200, data: { 'en-us': wording } } });
  await page.reload();
  await page.getByText('Ask our service desk').waitFor();
  await page.getByPlaceholder('Password').waitFor();

  await page.goto(`${client.url}/pages/app_errorPage.html`);
  await page.getByRole('button', { name: 'Refresh' }).waitFor();
});

test('a tenant’s script extends a screen, if need be at a later try; one from elsewhere is not fetched', async () => {
  const fetched: string[] = [];
  const { page, world } = await openClient({
    prepare: ({ tenant, faults }) => {
      tenant.extensions['pages/quickOrder.html'] = '/extension.js';
      tenant.extensions['pages/user.html'] = 'https://elsewhere.example/extension.js';
      faults.set(router.HTTP_BASE_EXTAPIREGISTER, { answer: { code: 999, message: '扩展服务繁忙' } });
    },
    route: async (route) => {
      fetched.push(new URL(route.request().url()).origin);
      // The script is the body of a function that returns its hooks. This one puts a product's
      // name into the title, which shows that it ran and found the screen already drawn.
      await route.fulfill({
        body: "return { pageInit({ container }) { document.title = container.querySelector('.product-name').innerText; } };",
      });
    },
    user: 'dealer',
  });
  await page.click('[data-view=view-3]');
  await current(page).getByText('最近订购').waitFor();
  expect(await page.title()).toBe('Dovrik');
  world.faults.clear();
  // A second tap on the same tab asks for the registration again, which failed the first time;
  // that failure must not be remembered.
  await page.click('[data-view=view-3]');
  await page.waitForFunction(() => document.title !== 'Dovrik');
  await page.click('[data-view=view-5]');
  await current(page).getByText('我的资金').waitFor();
  // One request in all: the script for the user page lies at another origin and was never asked
  // for, although that page has opened.
  expect(fetched).toHaveLength(1);
});

test('a tenant’s script that comes late doesn’t run for the next user', async () => {
  let release = () => {};
  // The executor runs at once, so `release` is already the real function when the test calls it.
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  const { page } = await openClient({
    prepare: ({ tenant }) => {
      tenant.extensions['pages/quickOrder.html'] = '/extension.js';
    },
    route: (route) => released.then(() => route.fulfill({ body: 'window.isLate = true;' })),
  });
  const asked = page.waitForRequest('**/extension.js');
  await logIn({ page }, 'dealer');
  // The script has to be under way before the logout, otherwise it would never arrive late.
  await asked;
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await logIn({ page }, 'manager');
  const came = page.waitForResponse('**/extension.js');
  release();
  // Only after the whole response is in and the client is at rest does the missing flag show that
  // the script was held back.
  await (await came).finished();
  await comesToRest(page);
  expect(await page.evaluate('window.isLate')).toBeUndefined();
});

test('a tenant’s script loads further ones from where scripts may come, each known by its address', async () => {
  const { page } = await openClient({
    user: 'manager',
    settings: { runtime: { extendScriptOrigins: ['elsewhere.example', 'https://scripts.example:443/'] } },
  });
  await page.route('**/part.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: 'window.part = document.currentScript.src;' }),
  );
  // The callback must come for a refused script too, or the promise would never settle.
  // `window.part` keeps its last value, so the refused address has to be tried first.
  const load = async (address: string) => {
    await page.evaluate(`new Promise((loaded) => vn.loader.loadScript('${address}', loaded))`);
    return page.evaluate('window.part');
  };
  expect(await load('https://elsewhere.example/part.js')).toBeUndefined();
  expect(await load('https://scripts.example/part.js')).toBe('https://scripts.example/part.js');
  expect(await load('/part.js')).toContain('/part.js');
  // The first address differs from the loaded one in case and by a trailing space, and still
  // counts as known.
  const known = await page.evaluate(`['/PART.js ', '/other.js', ''].map(vn.loader.hasScript)`);
  expect(known).toEqual([true, false, true]);
});

test('an odd record costs its own row; a page that can’t be drawn may be loaded again', async () => {
  const { page, world, errors } = await openClient({ user: 'dealer' });
  // Home shows the same notices.
  await current(page).getByText('节前发货安排').first().waitFor();
  const rows = [{ id: 1, title: '春节放假安排' }, null];
  world.faults.set(router.HTTP_AGENT_GETAGENTNOTICES, { answer: { code: 200, data: { content: rows } } });
  await open(page, 'pages/noticeList.html');
  await current(page).getByText('春节放假安排').waitFor();
  await current(page).getByText('这条内容暂时无法显示').waitFor();

  world.faults.set(router.HTTP_STATISTIC_GET, { answer: { code: 200, data: [null] } });
  await open(page, 'pages/statisticPage.html');
  await current(page).getByText('加载失败').waitFor();
  // Exactly one error since the start: the page that couldn't be drawn reports one, the odd notice
  // above none. `splice` also takes it out of the shared list.
  expect(errors.splice(0)).toHaveLength(1);
  world.faults.clear();
  await tap(page, '重新加载');
  await current(page).getByText('访问次数').waitFor();
  await tap(page, '返回');
  await current(page).getByText('公告列表').waitFor();
});
