/*
 * Drives the client in a browser through what hangs on a user's account: changing to another one,
 * rights, settings of the device, messages in WeChat and the language. A test opens a client with
 * `openClient`, whose `prepare` and `settings` shape the server's data and the configuration, then
 * acts on the page through the small helpers here. Results are checked on the screen, in the
 * browser's storage and in `world`, the server's state, which tests also change while the client
 * runs. `shownText` waits until the screen is quiet, and `untranslated` builds on it.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import keys from '../resources/texts/keys.json';
import type { World } from '../server/world';
import { answer, comesToRest, current, inClient, logIn, open, openClient, shopOpens, tap } from './client';

/**
 * Gives the object that `world` itself holds, so assigning to it changes the server's data. An
 * unknown name throws here.
 */
const userOf = (world: World, name: string) => world.accounts.find(({ user }) => user.cUserName === name)!.user;
const tab = (page: Page, number: number) => page.click(`[data-view=view-${number}]`);
/**
 * `hasText` also accepts a longer title that contains the text.
 */
const title = (page: Page, text: string) => current(page).locator('.navbar-title', { hasText: text }).waitFor();

/** What stands on the screen once it has come to rest. */
async function shownText(page: Page): Promise<string> {
  // Both waits come before the reading: a screen that is still moving or loading would yield a
  // text without the very words a test looks for or forbids.
  await comesToRest(page, 100);
  await page.locator('.busy').waitFor({ state: 'detached' });
  // `textContent` includes hidden elements, so a remnant that is merely invisible is found too.
  return (await current(page).textContent())!;
}

test('a change to another account leaves nothing of the first one on any screen', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: (world) => {
      // Both accounts now share one mobile number. The next test does the same but leaves the
      // number unverified, and there the change is stopped.
      userOf(world, 'chain').mobile = userOf(world, 'dealer').mobile;
    },
  });
  // A locator is resolved at each use, so this one reads the count of the first account and later
  // that of the second.
  const badge = page.locator('.tabbar count-badge');
  const pages = [
    'addrList.html?edit=true',
    'clientInfor.html',
    'bankInfor.html',
    'userBaseInfor.html',
    'ordersList.html',
  ];
  // Ends on tab 5, the last of the loop. The pages are opened from there, going back is complete
  // when its title shows again, and the button for changing the account is tapped there
  // afterwards.
  const lookThrough = async () => {
    const texts: string[] = [];
    for (const number of [1, 2, 3, 4, 5]) {
      await tab(page, number);
      texts.push(await shownText(page));
    }
    for (const address of pages) {
      await open(page, `pages/${address}`);
      texts.push(await shownText(page));
      await inClient(page, ({ myApp }) => myApp.back());
      await title(page, '我的');
    }
    return texts.join('\n');
  };
  const traces = /周雨桐|百味源|绍兴|XSDD-2001/;
  // Proves that the pattern finds something for the first account; without this the negative
  // checks below would pass with a pattern that matches nothing.
  expect(await lookThrough()).toMatch(traces);
  const inCart = await badge.textContent();

  await tap(page, '切换账号');
  await page.locator('.account-chooser').getByText('沈立群').click();
  // The new account's shop has to be there before the second round, or the first tab could still
  // be read in its old state.
  await current(page).getByText('查看全部商品').waitFor();
  expect(await lookThrough()).not.toMatch(traces);
  expect(await badge.textContent()).not.toBe(inCart);
  const stored = await page.evaluate(() => JSON.stringify(localStorage));
  expect(stored).not.toMatch(traces);
  // The new user's id must be stored, so a storage that was simply emptied doesn't pass.
  expect(stored).toContain(String(userOf(world, 'chain').userId));
});

test('an account that may be somebody else’s has to be proven one’s own before the change', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: (world) => {
      const { mobile } = userOf(world, 'dealer');
      // The number is the same as the dealer's but not verified, which is why the client asks for
      // proof instead of changing at once.
      Object.assign(userOf(world, 'chain'), { mobile, mobileValid: false });
    },
  });
  await tab(page, 5);
  await tap(page, '切换账号');
  await page.locator('.account-chooser').getByText('沈立群').click();
  await page.getByText('系统检测到您要切换账户的【手机】未验证，请立即前往验证！').waitFor();
  await answer(page, '验证手机');
  await title(page, '验证手机号码');
  await current(page).getByText(userOf(world, 'dealer').mobile!).waitFor();
  // The dealer is still the stored user: choosing the other account alone has changed nothing.
  // Storage holds strings, hence the conversion.
  expect(await page.evaluate(() => localStorage.userId)).toBe(String(userOf(world, 'dealer').userId));
});

test('a manager who orders for a customer returns to the page that his link asked for', async () => {
  const { page } = await openClient({
    path: '/?redirectUrl=pages_orderDetail&redirectUrlparam=oid~XSDD-2001-0003',
    user: 'manager',
  });
  await title(page, '订单详情');
  await comesToRest(page);
  await open(page, 'corpPages/customer.html');
  await current(page).locator('.customer', { hasText: '鼎泰来' }).getByText('代下单').click();
  await shopOpens(page);
  await page.locator('.busy').waitFor({ state: 'detached' });
  await tab(page, 5);
  // `count()` in the next line doesn't wait, so a text of the loaded page has to be awaited first;
  // on an empty page the count would be 0 in any case.
  await current(page).getByText('中国浙江省宁波市').waitFor();
  expect(await current(page).getByText('客户信息').count()).toBe(0);
  await tap(page, '返回管理端');
  // The way back leads to the order from the link, not to the list of customers where ordering for
  // one began.
  await title(page, '订单详情');
  await current(page).getByText('XSDD-2001-0003').first().waitFor();
});

test('a link to the tenant’s applications waits for them', async () => {
  const { page } = await openClient({
    path: '/?redirectUrl=pages_applicationCenter',
    user: 'dealer',
    // The menus are delayed so that the link can be followed before they are there.
    prepare: ({ faults }) => faults.set(router.HTTP_DEFINES_GETMENUS, { delay: 300 }),
  });
  await current(page).getByText('经营分析').waitFor();
});

test('a dealer’s documents follow his rights, and menus that did not come are asked for again', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  world.faults.set(router.HTTP_DEFINES_GETMENUS, { silent: true });
  await tab(page, 5);
  await current(page).getByText('单据菜单加载失败').waitFor();
  // Has to come before the tap, or the repeated request would fail like the first.
  world.faults.clear();
  await tap(page, '重新加载');
  await tap(page, '收货单');
  await title(page, '收货单');

  userOf(world, 'hidden').userType = 0;
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await page.fill('[name=key]', 'hidden');
  await page.fill('[name=password]', '123456');
  await page.click('.login-button');
  // The login form disappears once the login is through; the tabs are used after that.
  await page.waitForSelector('#mylogin', { state: 'detached' });
  await tab(page, 5);
  // Awaited before the counts below, which look once and would find nothing on a list that hasn't
  // been drawn.
  await current(page).getByText('返利单').waitFor();
  expect(
    await current(page)
      .getByText(/费用单|退款单/)
      .count(),
  ).toBe(0);
  // A user who may not see prices may not see his funds either.
  expect(await current(page).getByRole('button', { name: '我的资金' }).count()).toBe(0);
});

test('what is set on this device outlasts the login, and who clears it has to log in again', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const { mobile } = userOf(world, 'dealer');
  // Reads the colour in force, wherever it was set. The value of a custom property may carry
  // blanks, hence `trim`.
  const brand = () =>
    page.evaluate(() => getComputedStyle(document.documentElement).getPropertyValue('--brand').trim());
  await tab(page, 5);
  await tap(page, '设置');
  await current(page).getByText(`+86${mobile}`).waitFor();
  const pictures = current(page).getByRole('switch', { name: '列表显示商品图片' });
  await pictures.click();
  await open(page, 'pages/setTheme.html');
  await tap(page, '红色主题');
  await title(page, '设置');
  await expect.poll(brand).toBe('#c8262c');

  await current(page).getByText('清理缓存').click();
  await answer(page, '立即清理');
  await page.waitForSelector('#mylogin');
  // A missing key reads as undefined, and Playwright hands undefined over from the page as it is.
  expect(await page.evaluate(() => [localStorage.qztoken, localStorage.loginContext])).toEqual([undefined, undefined]);
  await logIn(client, 'dealer');
  await open(page, 'pages/accountSafety.html');
  // One tap turned the switch off before the cache was cleared, and it is still off after the new
  // login. The locator finds the switch of the newly opened page.
  expect(await pictures.getAttribute('aria-checked')).toBe('false');
  await open(page, 'pages/setTheme.html');
  await current(page).locator('[aria-pressed=true]', { hasText: '红色主题' }).waitFor();
  await tap(page, '默认主题');
  await title(page, '设置');
  await expect.poll(brand).not.toBe('#c8262c');
});

test('a stored number without a country belongs to that of the supplier, whatever was chosen elsewhere', async () => {
  const { page } = await openClient({
    user: 'dealer',
    settings: { runtime: { isOpenMultilingual: true } },
    prepare: ({ tenant }) => {
      // Makes 62 the one default country. The test then picks +852 for a new address and expects
      // +62 for the stored number, so the earlier choice must not carry over.
      for (const country of tenant.countries) country.isDefault = country.code === '62';
    },
  });
  const dialCode = current(page).locator('.dial-code');
  await open(page, 'pages/addr-new.html?newAddress=true');
  await dialCode.click();
  await page.locator('.wheel').getByText('+852').click();
  await page.getByText('Done', { exact: true }).click();
  await expect.poll(() => dialCode.innerText()).toBe('+852');
  await inClient(page, ({ myApp }) => myApp.back());
  await open(page, 'pages/addr-new.html?id=1', { mobile: '81234567890' });
  await expect.poll(() => dialCode.innerText()).toBe('+62');
});

test('messages through the official account end and begin again in the settings', async () => {
  // The address brings both ids that `officialAccount` needs; if either were missing, `wxBindUser`
  // would return without asking.
  const { page, world } = await openClient({ path: '/?host=weixin&wid=gh_yuanhe&OpenID=o-7', user: 'dealer' });
  const { userId } = userOf(world, 'dealer');
  world.wechat.bindings.push({ userId, openId: 'o-7', weId: 'gh_yuanhe' });
  await open(page, 'pages/accountSafety.html');
  await tap(page, '解除公众号绑定消息');
  await current(page).getByText('建立Dovrik公众号绑定消息').waitFor();
  expect(world.wechat.bindings).toEqual([]);
  await tap(page, '建立Dovrik公众号绑定消息');
  // Agrees to the question of `wxBindUser`; the label changes back after the server has accepted
  // the binding.
  await answer(page, '立即绑定');
  await current(page).getByText('解除Dovrik公众号绑定消息').waitFor();
  expect(world.wechat.bindings).toEqual([{ userId, openId: 'o-7', weId: 'gh_yuanhe' }]);
});

test('a manager chooses with which template his terminal prints receipts', async () => {
  const { page } = await openClient({
    path: '/?host=app',
    user: 'manager',
    settings: { runtime: { isShowPrint: true } },
  });
  await open(page, 'pages/accountSafety.html');
  // The button's name consists of the label and the template in use, so the same row has another
  // name after the choice.
  await tap(page, '发货单小票模版 发货小票（58毫米）');
  await tap(page, '发货小票（80毫米）');
  await current(page).getByRole('button', { name: '发货单小票模版 发货小票（80毫米）' }).waitFor();
  expect(await page.evaluate(() => window.nativeShell!.storage.getItem('currentTpl'))).toBe('RECEIPT80');
});

/** What the server says stays as it is, also where the client has the same words. */
const SAID_BY_SERVER = /^第.季度$|^商品明细$/;

/** The client's own texts that still stand on the screen in Chinese. */
async function untranslated(page: Page): Promise<string[]> {
  // Called for its waiting; the text it returns isn't needed.
  await shownText(page);
  const own = new Set(Object.values(keys).flatMap((texts) => Object.keys(texts)));
  // Takes the text nodes directly below each element, so a text isn't repeated for its ancestors.
  // This function runs in the page and can't see `own`, so the filtering happens afterwards.
  const shown = await current(page).evaluate((screen) =>
    [...screen.querySelectorAll('*')].flatMap((element) => [
      ...[...element.childNodes].filter(({ nodeType }) => nodeType === 3).map(({ textContent }) => textContent),
      element.getAttribute('placeholder'),
      element.ariaLabel,
    ]),
  );
  return shown
    .map((text) => text?.trim() ?? '')
    .filter((text) => /[\u4e00-\u9fa5]/.test(text) && own.has(text) && !SAID_BY_SERVER.test(text));
}

test('after a change of the language all that belongs to the dealer is in English', async () => {
  const client = await openClient({
    settings: { runtime: { isOpenMultilingual: true } },
    prepare: ({ tenant }) => {
      tenant.menus = [];
      Object.assign(tenant.options, { OPENCOUPONS: true, AGENTSYNCWMB: true });
    },
  });
  const { page } = client;
  // `done` is the button's word in the language before the change: "Done" on the way to Chinese,
  // "完成" on the way back.
  const choose = async (from: string, to: string, done: string) => {
    await page.getByText(from).click();
    await page.locator('.wheel').getByText(to).click();
    await page.getByText(done, { exact: true }).click();
  };
  await choose('English', '简体中文', 'Done');
  await page.getByPlaceholder('请输入密码').waitFor();
  await choose('简体中文', 'English', '完成');
  await page.getByPlaceholder('Password').waitFor();
  await logIn(client, 'dealer');
  await tab(page, 5);
  await current(page).getByText('My funds').waitFor();
  const found = { user: await untranslated(page) } as Record<string, string[]>;
  for (const name of [
    ...['accountSafety', 'changePwd', 'changeEmail', 'changePhone', 'serviceTerms', 'setTheme', 'aboutDovrik'],
    ...['userBaseInfor', 'clientInfor', 'contacts', 'contactsNew', 'addrList', 'addr-new', 'invoiceList', 'bankInfor'],
    ...['fund', 'dataStatistics', 'helpCenter', 'contactServe', 'messageCenter'],
  ]) {
    await open(page, `pages/${name}.html`);
    // Waits for a page above the user's own; otherwise the tab's first page could be examined in
    // place of the opened one.
    await page.locator('.tab-active > .page-current:not([data-page=user])').waitFor();
    found[name] = await untranslated(page);
    await inClient(page, ({ myApp }) => myApp.back());
    await title(page, 'Me');
  }
  // Compares all pages at once, so a failure lists each page with the texts left on it.
  expect(Object.entries(found).filter(([, texts]) => texts.length > 0)).toEqual([]);
  // The row of an order names what it counts.
  await open(page, 'pages/editOrderDetail.html?cOrderNo=XSDD-2001-0005');
  await current(page).getByText('Coupons (').waitFor();
});
