/*
 * Checks the home screen for different kinds of user: counters of waiting documents, figures and
 * charts, the choice of an organisation, the ranking, the side panel and the notice for managers.
 * Expected amounts are taken from the orders in the server's world and expected dates are reckoned
 * from today, so neither is tied to a fixed day. Several tests change that world while the app is
 * open and then go back to a tab, since the app must ask again on such a return. Figures are
 * polled because they are replaced some time after the tap that changes them.
 */
import dayjs from 'dayjs';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { moneyText as money } from '../records/money';
import { comesToRest, current, hold, inClient, logIn, openClient, tap, toast } from './client';

/**
 * Reads the clock anew at each call, so the dates of one test agree only while it runs within a
 * single day.
 */
const daysAgo = (days: number) => dayjs().subtract(days, 'day').format('YYYY-MM-DD');

test('a manager sees what waits for him, goes there, and finds the counts of now when he returns', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    // An age of 100 days puts the order outside the days that the tab 全部 shows by default, while
    // 待确认 must still count and list it.
    prepare: ({ orders }) => {
      // What has waited for long is counted and shown, too.
      orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2002-0001')!.dOrderDate = `${daysAgo(100)} 09:30:00`;
    },
  });
  const counter = (name: string) => current(page).getByRole('button', { name });
  await expect.poll(() => counter('待确认订单').innerText()).toContain('2');
  await counter('待确认订单').click();
  await current(page).getByText('XSDD-2002-0001').waitFor();
  await expect.poll(() => current(page).locator('.segment.active').innerText()).toBe('待确认');
  const numbers = current(page).getByText(/^XSDD-/);
  // The list has to agree with the counter that led here: 2 on the button, 2 numbers below.
  expect(await numbers.count()).toBe(2);

  // The other tabs begin with their usual days, also after a search here.
  const tab = (name: string) => current(page).locator('.segment', { hasText: name }).click();
  // Confirming the filter unchanged is a search too; it must not carry the long range of this tab
  // over to 全部.
  await tap(page, '筛选');
  await page.locator('.layer-panel').getByText('完成').click();
  await tab('全部');
  await current(page).getByText('XSDD-2001-0004').waitFor();
  expect(await current(page).getByText('XSDD-2002-0001').count()).toBe(0);
  // Coming back, the tab has its own range again and so shows the order of 100 days ago.
  await tab('待确认');
  await current(page).getByText('XSDD-2002-0001').waitFor();

  // Moves the orders on at the server without telling the app; the counter can fall from 2 to 0
  // only if the return to the first tab fetches it again.
  for (const order of world.orders) order.cNextStatus = 'DELIVERGOODS';
  await page.click('[data-view=view-1]');
  await expect.poll(() => counter('待确认订单').innerText()).toContain('0');

  for (const [name, title] of [
    ['待确认收款单', '收款单'],
    ['待确认退货单', '退货单'],
  ] as const) {
    await counter(name).click();
    await current(page).locator('.title-menu', { hasText: title }).waitFor();
    // The buttons say 待确认, but the receipts and returns they lead to have to open on the tab 待审核.
    await expect.poll(() => current(page).locator('.segment.active').innerText()).toBe('待审核');
    await page.click('[data-view=view-1]');
  }
});

test('the figures are of the days and the customers that he chooses', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const overview = current(page).locator('.card', { hasText: '业务概览' });
  const ordered = overview.locator('.overview-amount').first();
  const { fPayMoney } = world.orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0001')!;
  await overview.getByText('自定义日期').click();
  // The two ends are entered the wrong way round, from 23 back to 26 days ago. The order's amount
  // must appear all the same.
  await page.getByLabel('自定义日期 开始').fill(daysAgo(23));
  await page.getByLabel('自定义日期 结束').fill(daysAgo(26));
  await page.getByText('确定', { exact: true }).click();
  await expect.poll(() => ordered.innerText()).toBe(money(fPayMoney!));

  await overview.getByText('全部分类').click();
  await page.locator('.layer.open').getByText('商超渠道').click();
  // The chosen class of customers has no orders in these days, so the sum is a written zero and
  // not an empty field. Going back to 全部分类 restores the amount without the dates being entered
  // again.
  await expect.poll(() => ordered.innerText()).toBe('0.00');
  await overview.getByText('商超渠道').click();
  await page.locator('.layer.open').getByText('全部分类').click();
  await expect.poll(() => ordered.innerText()).toBe(money(fPayMoney!));

  const trend = current(page).locator('.card', { hasText: '订货统计' });
  await trend.getByText('自定义日期').click();
  await page.getByLabel('自定义日期 开始').fill(daysAgo(24));
  await page.getByText('确定', { exact: true }).click();
  await toast(page).getByText('请选择2个日期').waitFor();
  // The refusal must leave the dialog open with the first date in it, as only the second one is
  // filled in now.
  await page.getByLabel('自定义日期 结束').fill(daysAgo(9));
  await page.getByText('确定', { exact: true }).click();
  // The chart first points at its last day. slice(5) turns a date such as 2031-04-09 into 04-09,
  // the form used in the caption.
  await trend.locator('b', { hasText: daysAgo(9).slice(5) }).waitFor();
  // A click one pixel from the left edge selects the first day of the range, 24 days ago.
  await trend.getByRole('slider').click({ position: { x: 1, y: 40 } });
  await trend.locator('b', { hasText: daysAgo(24).slice(5) }).waitFor();
  // The chart counts in units of ten thousand with two decimals: 12345 would read 1.23.
  await expect
    .poll(() => trend.locator('figcaption strong').first().innerText())
    .toBe((Number(fPayMoney) / 10000).toFixed(2));
});

test('who sees several organisations looks at one of them, and other screens know which', async () => {
  const { page } = await openClient({ user: 'platform' });
  const waiting = current(page).locator('.counter strong');
  // These are the counts over all organisations, in the order orders, receipts, returns. Under
  // 杭州总部 the receipt drops out and the order remains.
  await expect.poll(() => waiting.allInnerTexts()).toEqual(['1', '1', '0']);
  await tap(page, '沅禾酒水食品');
  await page.locator('.open .menu').getByText('杭州总部').click();
  // The order waits at both that supply it.
  await expect.poll(() => waiting.allInnerTexts()).toEqual(['1', '0', '0']);
  // Looks into the app's own context, which the other screens go by, since the new name on the
  // home screen alone would not prove that they learn of the choice.
  const { currentOrg, isProductCenterEnv } = await inClient(page, ({ vn }) => vn.rest.appContext.context);
  expect([currentOrg?.name, isProductCenterEnv]).toEqual(['杭州总部', false]);
  // There the receipts have no tab of their own.
  await tap(page, /待确认收款单/);
  await current(page).locator('.title-menu', { hasText: '收款单' }).waitFor();
  await current(page).locator('.chip.on', { hasText: '杭州总部' }).waitFor();
  await page.click('[data-view=view-1]');
  // Changes back to the whole company, to show that the order list follows a second choice as
  // well.
  await tap(page, '杭州总部');
  await page.locator('.open .menu').getByText('沅禾酒水食品').click();
  await page.click('[data-view=view-2]');
  await current(page).locator('.chip.on', { hasText: '沅禾酒水食品' }).waitFor();
});

test('who gets no answer about his organisations sees the figures and documents of all until it comes', async () => {
  const { page, world } = await openClient({
    user: 'platform',
    clock: true,
    prepare: ({ faults }) => faults.set(router.HTTP_ORGINAZATION_GETORGINAZATIONS, { silent: true }),
  });
  const waiting = current(page).locator('.counter strong').first();
  await waiting.waitFor();
  // The page's clock is under the test's control, so the app's waiting for an answer ends by
  // moving it on and not by sitting the time out.
  await page.clock.runFor(5000);
  await expect.poll(() => waiting.innerText()).toBe('1');
  await page.click('[data-view=view-2]');
  await current(page).locator('.title-menu', { hasText: '订单' }).waitFor();
  await page.clock.runFor(5000);
  await current(page).getByText('XSDD-2003-0001').waitFor();
  world.faults.clear();
  // Tapping the tab that is already open has to ask for the organisations again; now the answer
  // comes and the chip appears.
  await page.click('[data-view=view-2]');
  await current(page).locator('.chip.on', { hasText: '沅禾酒水食品' }).waitFor();
});

test('a ranking goes from month to month, over the turn of the year', async () => {
  const { page } = await openClient({ user: 'manager' });
  await tap(page, '更多');
  const month = current(page).locator('.filter-pair');
  const next = current(page).getByText('下一月');
  await month.waitFor();
  // Counted only after the month is drawn, as an early zero would prove nothing. There is no way
  // on from the current month.
  expect(await next.count()).toBe(0);
  const begin = (day: dayjs.Dayjs) => page.getByLabel('日期 开始').fill(day.format('YYYY-MM-DD'));
  // From 15 January one step back must give the whole of December: in 2031 that is 2030-12-01 to
  // 2030-12-31.
  await begin(dayjs().month(0).date(15));
  await tap(page, '上一月');
  const year = dayjs().year() - 1;
  await expect.poll(() => month.innerText()).toMatch(new RegExp(`${year}-12-01\\s*至\\s*${year}-12-31`));
  await current(page).getByText('没有查询到数据!').waitFor();
  // Starts one month before the present one, so that a single step arrives at today's month, where
  // 下一月 disappears.
  await begin(dayjs().date(1).subtract(1, 'month'));
  await next.click();
  await next.waitFor({ state: 'detached' });
  await expect.poll(() => month.innerText()).toContain(dayjs().format('MM-01'));
});

test('who may not see statistics still finds his accounts, menus and messages', async () => {
  const client = await openClient({
    prepare: ({ accounts }) => {
      // The two accounts share a mobile number, which gives the clerk another account to switch
      // to.
      const [dealer, clerk] = ['dealer', 'clerk'].map((name) => accounts.find(({ user }) => user.cUserName === name)!);
      dealer!.user.mobile = clerk!.user.mobile;
    },
  });
  const { page } = client;
  // Has to be in place before the login, or the answer about the accounts could slip through
  // before it is held.
  const accounts = await hold(page, router.HTTP_AGENT_GETSWITCHLOGININFO);
  await logIn(client, 'clerk');
  await current(page).getByText('没有查看统计报表权限.').waitFor();
  const panel = page.locator('.layer.open .side-panel');
  const openPanel = () => tap(page, '我的');
  await openPanel();
  await panel.getByText('更多').click();
  await panel.getByText('渠道伙伴培训中心').click();
  await toast(page).getByText('无可跳转地址，请补充').waitFor();
  // The wait is set up before the tap that causes the request. The route is cut at its question
  // mark because the address asked for may carry other parameters.
  const menus = page.waitForResponse((reply) => reply.url().includes(router.HTTP_DEFINES_GETMENUS.split('?')[0]!));
  await openPanel();
  await menus;
  // They come while it is open.
  accounts.release();
  await panel.getByText('切换账号').click();
  await page.getByText('周雨桐').click();
  await page.locator('.tabbar-link.active', { hasText: '首页' }).waitFor();
  await current(page).getByText('查看全部商品').waitFor();
});

test('what the supplier wants its managers to see opens once for each login', async () => {
  const client = await openClient();
  const { page, world, url } = client;
  await logIn(client, 'manager');
  await page.click('[data-view=view-2]');
  // It may come while he is at work.
  world.notices.forManagers = [{ url: `${url}/theme/default/red.css` }];
  // The notice was added after the login, so it can only be found by asking again on the way back
  // to the home screen.
  await page.click('[data-view=view-1]');
  const notice = page.locator('.popup-frame');
  await notice.getByLabel('关闭').click();
  await notice.waitFor({ state: 'detached' });
  await page.click('[data-view=view-1]');
  await current(page).locator('.overview-amount').first().waitFor();
  // A count taken at once could be zero merely because the notice had not opened yet; the screen
  // has to settle first.
  await comesToRest(page);
  expect(await notice.count()).toBe(0);
});
