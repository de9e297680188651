/*
 * Opens the home screen in a browser and checks what it shows while suppliers, rights, terms and
 * notices change and requests fail. prepare alters the world, the state the server answers from,
 * before the start; world.faults makes single requests go unanswered, come late or get a set
 * answer. Leaving for another tab and coming back is how the tests make the home look again at
 * what may have changed, in several cases after the page's clock has been put six minutes ahead.
 * Waits for a request are set up before the tap that causes it, or a quick answer would be missed.
 */
import dayjs from 'dayjs';
import type { Page, Request } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { sample } from '../server/goods/catalogueSeed';
import type { World } from '../server/world';
import { answer, current, logIn, open, openClient, tap, toast } from './client';

test('a dealer changes the supplier, and with it products and currency', async () => {
  const { page, world } = await openClient({ user: 'chain' });
  const home = current(page);
  await home.locator('.product-card').first().waitFor();
  expect(await home.locator('.price-sign').first().textContent()).toBe('￥');
  // With the new supplier's products held back, only the removal of the old ones can empty the
  // screen.
  world.faults.set(router.HTTP_PRODUCT_GETMUPPRODUCTS, { silent: true });
  world.faults.set(router.HTTP_PRODUCT_GETRECOMMENDEDPRODUCTS, { silent: true });
  // Waits until something has been stored, otherwise its absence after the change would prove
  // nothing.
  await page.waitForFunction('localStorage.headStart');
  await home.locator('.home-supplier').click();
  await page.locator('.open .sheet').getByText('雅加达分公司').click();
  // The old prices would be wrong in the new currency.
  await home.locator('.product-card').first().waitFor({ state: 'detached' });
  // Nor is the old home asked for ahead.
  expect(await page.evaluate(() => localStorage.headStart)).toBeUndefined();
  world.faults.clear();
  await page.reload();
  await home.locator('.price-sign', { hasText: 'Rp' }).first().waitFor();
  // Another window may change what is stored: this one stays with its supplier when it loads the suppliers again.
  await page.evaluate(() => localStorage.clear());
  // Storage and cookies are gone, so nothing in them names the supplier and the running page has
  // to know it by itself.
  await page.context().clearCookies();
  // Only the page's clock moves. Six minutes are enough for the supplier list to be fetched again,
  // which renewed waits for.
  await page.clock.setFixedTime(dayjs().add(6, 'minute').toDate());
  const renewed = page.waitForResponse((response) => response.url().includes(router.HTTP_AGENT_GETAGENTLIST));
  await page.click('[data-view=view-2]');
  await page.click('[data-view=view-1]');
  await renewed;

  // An order stays in the currency in which it was written; where several come into question, no sign is better than a wrong one.
  await open(page, 'pages/ordersList.html');
  // The pattern allows nothing but white space between the label and the number, so a currency
  // sign there would fail.
  await current(page)
    .locator('.document', { hasText: 'XSDD-2003-0001' })
    .getByText(/应付金额：\s*5,882\.00/)
    .waitFor();
  const order = world.orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2003-0001')!;
  // With a bizId the order shows ￥, although the supplier chosen above sells in Rp.
  order.bizId = 11;
  await open(page, 'pages/newpaybill.html?orderNo=XSDD-2003-0001');
  await current(page).locator('.bottom-bar').getByText('￥5,882.00').waitFor();
  expect(await page.locator('.home-supplier').textContent()).toContain('临浦粮油调味');

  await open(page, 'pages/dataStatistics.html');
  await current(page).locator('.price-sign', { hasText: '￥' }).first().waitFor();
});

test('the chosen supplier stays so for who comes by a token, and whatever another window does', async () => {
  const { page, world, url } = await openClient();
  const dealer = world.accounts.find(({ user }) => user.cUserName === 'chain')!.user;
  // Makes the token in the address below a valid login of this dealer: the key is the token with
  // ZPK before it.
  world.session.logins.set('ZPK chain', dealer.userId);
  const seeChoice = (window: Page) => current(window).getByRole('button', { name: '临浦粮油调味' }).waitFor();
  const choose = async (window: Page) => {
    await window.locator('.home-supplier').click();
    await window.locator('.open .sheet').getByText('雅加达分公司').click();
    await seeChoice(window);
  };
  await page.goto(`${url}/?zpk_access_token=chain`);
  await choose(page);
  await page.reload();
  await seeChoice(page);

  await page.goto(url);
  await logIn({ page }, 'chain');
  await current(page).locator('.product-card').first().waitFor();
  // A second page of the same context shares storage and cookies with the first, like another
  // window of one browser.
  const other = await page.context().newPage();
  await other.goto(url);
  await choose(other);
  await page.clock.setFixedTime(dayjs().add(6, 'minute').toDate());
  const renewed = page.waitForResponse((response) => response.url().includes(router.HTTP_AGENT_GETUSERINFO));
  await page.click('[data-view=view-2]');
  await page.click('[data-view=view-1]');
  // The response counts only when its body has arrived too; the reload of the other window then
  // shows whether this renewal overwrote the choice stored there.
  await (await renewed).finished();
  await current(page).locator('.product-card').first().waitFor();
  await other.reload();
  await seeChoice(other);
});

test('a supplier who accepts the dealer later can be chosen without another start', async () => {
  // Finds the customer by having more than one relation, so it must run before the others are cut
  // off.
  const chain = ({ company }: World) => company.customers.find(({ relations }) => relations.length > 1)!;
  let accept = () => {};
  const { page } = await openClient({
    user: 'chain',
    prepare: (world) => {
      const { relations } = chain(world);
      // splice leaves just the first relation in the same array. accept later pushes the rest back
      // into it, so the server sees them without a restart.
      const later = relations.splice(1);
      accept = () => relations.push(...later);
    },
  });
  const home = current(page);
  const choice = home.getByRole('button', { name: '沅禾酒水食品' });
  await home.locator('.product-card').first().waitFor();
  // count doesn't wait, hence the wait for the products before it. With one supplier there is
  // nothing to choose and no button.
  expect(await choice.count()).toBe(0);
  accept();
  await page.clock.setFixedTime(dayjs().add(6, 'minute').toDate());
  await page.click('[data-view=view-2]');
  await page.click('[data-view=view-1]');
  await choice.click();
  await page.locator('.open .sheet').getByText('临浦粮油调味').first().waitFor();
});

test('a menu of the tenant opens the screen it stands for, but not every one for a tourist', async () => {
  const { id, bizProductId } = sample.plain;
  const { page } = await openClient({
    path: '/?comKey=yuanhe',
    prepare: ({ tenant }) => {
      // The menu entry keeps its label but points to a product, in a form of address that the app
      // has to translate into its own.
      tenant.menus[0]!.children![0]!.url = `/agentpage/products/index?id=${id}&bizProductId=${bizProductId}`;
    },
  });
  await page.getByText('随便看看').click();
  await tap(page, '我的订单');
  await toast(page).getByText('游客模式暂时不能查看该单据信息').waitFor();
  const asked = page.waitForRequest((request) => request.url().includes(`&id=${id}&bizProductId=${bizProductId}`));
  await tap(page, '促销专区');
  await asked;
});

test('a dealer accepts the terms before he reads the notices', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    notices: true,
    prepare: ({ tenant }) => {
      tenant.options.SERVICETERMS = true;
    },
  });
  await answer(page, '同意');
  await page.locator('.popup-notices').getByText('标为已读').first().click();
  await page.locator('.popup-notices').getByText('已读').first().waitFor();
  expect(world.home.agreed).toHaveLength(1);
});

test('who has gone on before the notices came sees them when he returns', async () => {
  const { page } = await openClient({ user: 'dealer', notices: true });
  const notices = page.locator('.popup-notices');
  await current(page).locator('.product-card').first().waitFor();
  await page.click('[data-view=view-1]');
  await page.click('[data-view=view-2]');
  // Absence can be seen only by waiting: the time is there for notices that would open on the
  // wrong screen.
  await page.waitForTimeout(3500);
  expect(await notices.count()).toBe(0);
  await page.click('[data-view=view-1]');
  await notices.waitFor();
});

test('who got no answer to the question for the terms is asked when he returns, and no more where there are none', async () => {
  const client = await openClient({
    prepare: ({ tenant, faults }) => {
      tenant.options.SERVICETERMS = true;
      faults.set(router.HTTP_COMMON_ISCONFIRMEDSERVICETERMS, { silent: true });
    },
  });
  const { page, world } = client;
  const isQuestion = (request: Request) => request.url().includes('existconfirm');
  const unanswered = page.waitForEvent('requestfailed', isQuestion);
  await logIn(client, 'dealer');
  await unanswered;
  const comeBack = async () => {
    await page.click('[data-view=view-2]');
    await page.click('[data-view=view-1]');
  };
  // Now the server answers, with null for no terms. Since the first question failed, coming back
  // must repeat it.
  world.faults.set(router.HTTP_COMMON_ISCONFIRMEDSERVICETERMS, { answer: { code: 200, data: null } });
  const answered = page.waitForEvent('requestfinished', isQuestion);
  await comeBack();
  await answered;
  let questions = 0;
  // Counts from here on, after the repeated question has been answered; a further return must not
  // ask again.
  page.on('request', (request) => {
    if (isQuestion(request)) questions += 1;
  });
  await comeBack();
  await page.waitForTimeout(500);
  expect(questions).toBe(0);
});

test('a dealer without the right to the home screen begins with the categories', async () => {
  const { page } = await openClient({
    user: 'dealer',
    prepare: ({ accounts }) => {
      const dealer = accounts.find(({ user }) => user.cUserName === 'dealer')!;
      // Without this right the start goes to 分类, and a tap on the home tab brings a message
      // instead of the screen.
      dealer.rights = dealer.rights.filter((right) => right !== 'agentIndex');
    },
  });
  await page.locator('.tabbar-link.active', { hasText: '分类' }).waitFor();
  await page.click('[data-view=view-1]');
  await toast(page).getByText('您没有该权限!').waitFor();
  // Prices are right all the same.
  const { id, bizProductId } = sample.plain;
  await open(page, `pages/productDetail.html?pid=${id}&bizProductId=${bizProductId}`);
  await current(page).locator('.price-sign', { hasText: '￥' }).first().waitFor();
});

test('a manager chooses a customer before he sees the home screen of one', async () => {
  const { page } = await openClient({ path: '/?redirectUrl=pages_home', user: 'manager' });
  await current(page).getByText('选择客户').waitFor();
});

test('the home screen stands still while it loads, and offers to load its products again', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const home = current(page);
  await home.locator('.product-card').first().waitFor();
  for (const url of [router.HTTP_AGENT_GETCORPADIMAGES, router.HTTP_PRODUCT_ADVERTISEMENTIMAGELIST]) {
    // Both picture lists arrive late, so pictures without a reserved place would push down what is
    // already there.
    world.faults.set(url, { delay: 300 });
  }
  await page.reload();
  await home.locator('.product-card').first().waitFor();
  await home.locator('.home-adverts').first().waitFor();
  const shift = await page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const sum = (list: PerformanceObserverEntryList) =>
          resolve(list.getEntries().reduce((total, entry) => total + (entry as unknown as { value: number }).value, 0));
        // The option buffered hands over shifts from before the observer existed. Without shifts
        // it would not call back, so after 500 ms the timer resolves with 0; whichever comes first
        // counts.
        new PerformanceObserver(sum).observe({ type: 'layout-shift', buffered: true });
        setTimeout(resolve, 500, 0);
      }),
  );
  expect(shift).toBeLessThan(0.1);

  world.faults.set(router.HTTP_PRODUCT_GETMUPPRODUCTS, { silent: true });
  await page.reload();
  await home.getByText('加载失败').waitFor();
  world.faults.clear();
  await home.getByText('重新加载').click();
  await home.getByRole('heading', { name: '全部商品' }).waitFor();

  // The banners turn, also in a browser that can't say what is in view.
  await page.evaluate(() => Reflect.deleteProperty(Element.prototype, 'checkVisibility'));
  await home.locator('.home-carousel .slides-dot:nth-child(2).active').waitFor();
});

test('a sheet is read out by its name and keeps the focus; a toast lets taps through and stays with its page', async () => {
  const { page } = await openClient({ user: 'chain' });
  const home = current(page);
  const opener = home.getByRole('button', { name: '沅禾酒水食品' });
  await opener.click();
  const sheet = page.getByRole('dialog', { name: '选择供应商' });
  await sheet.waitFor();
  // The pages under it are out of reach.
  expect(await opener.evaluate((element) => !!element.closest('[inert]'))).toBe(true);
  await page.keyboard.press('Tab');
  // Tab moves the focus, and it must land inside the sheet; closing the sheet gives the focus back
  // to the button that opened it.
  expect(await sheet.evaluate((element) => element.contains(document.activeElement))).toBe(true);
  await sheet.getByRole('button', { name: '关闭' }).click();
  expect(await opener.evaluate((element) => element === document.activeElement)).toBe(true);

  await home.getByRole('button', { name: '扫一扫' }).click();
  // It is gone soon, so the page itself looks what a tap in its middle would meet.
  const met = await page.waitForFunction(() => {
    const { x = 0, y = 0, width = 0, height = 0 } = document.querySelector('.toast')?.getBoundingClientRect() ?? {};
    return width && document.elementFromPoint(x + width / 2, y + height / 2)?.closest('.toast, .page')?.className;
  });
  expect(await met.jsonValue()).toContain('page');
  await page.waitForTimeout(500);
  await home.getByRole('button', { name: '消息' }).click({ trial: true });
  await home.locator('.searchbar-box').click();
  await page.locator('.page-current[data-page=products]').waitFor();
  expect(await page.locator('.toast.shown').count()).toBe(0);
});
