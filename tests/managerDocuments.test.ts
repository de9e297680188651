/*
 * Plays a manager, a clerk and a platform user going through document lists, and checks both what
 * the screen shows and what the simulated world holds. Each test opens its own client, drives it
 * through the small helpers at the top and, where needed, changes world in between: orders are
 * added or faults set for single routes. Tests mostly settle a list with reads before they go on.
 * Checks with count() do not wait, so they come after a step that has proved the screen ready.
 */
import dayjs, { type Dayjs } from 'dayjs';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { World } from '../server/world';
import { current, inClient, open, openClient, tap, toast } from './client';

/**
 * A panel can open on top of the filter, as the one for 制单人员 does, and the last open one is meant.
 * The locator is looked up anew at each use, so once the upper panel has closed the same call
 * means the filter again.
 */
const panel = (page: Page) => page.locator('.layer-panel.open').last();
/**
 * Hides the global of the same name in this file. The text matches as a part, so a whole number
 * has to be given to mean a single document.
 */
const document = (page: Page, number: string) => current(page).locator('.document', { hasText: number });
const tab = (page: Page, text: string) => current(page).locator('.segment', { hasText: text }).click();
const activeTab = (page: Page) => current(page).locator('.segment.active').innerText();

async function reads(page: Page, numbers: string[]) {
  // The end mark or the empty notice must be there first; otherwise an expected [] would match a
  // list that is still loading. The poll then waits for exactly these numbers in this order, which
  // also covers a list that is being replaced.
  await current(page).locator('.list-end, .empty').first().waitFor();
  await expect.poll(() => current(page).locator('.document-head b').allInnerTexts()).toEqual(numbers);
}

async function chooseType(page: Page, name: string) {
  await current(page).locator('.title-menu').click();
  await page.locator('.layer-menu.open').getByRole('menuitem', { name, exact: true }).click();
}

/**
 * Runs fill while the filter is open, then applies it. Waiting until no panel is open keeps the
 * next step from acting on a screen that is still covered. What was set stays for the next search,
 * so a test that wants a fresh start has to tap 清空 in fill.
 */
async function search(page: Page, fill: () => Promise<void>) {
  await tap(page, /筛选/);
  await fill();
  await panel(page).getByText('完成').click();
  await panel(page).waitFor({ state: 'detached' });
}

test('a manager finds what waits for him, leads it on and comes back to the rest', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  // Has to be in the cache before the tab is opened. Here CONFIRMORDER picks the tab 待确认, whereas
  // further down the same word is the status of an order after 确认订单 was tapped.
  await inClient(page, ({ vn }) =>
    vn.cache.set('orderListSearchParamsOnce', { selectedOrderType: 'salesOrder', orderState: 'CONFIRMORDER' }),
  );
  await page.click('[data-view=view-2]');
  await reads(page, ['XSDD-2001-0004', 'XSDD-2002-0001']);
  await expect.poll(() => activeTab(page)).toBe('待确认');

  await search(page, async () => {
    await panel(page).getByText('制单人员').click();
    await panel(page).getByPlaceholder('人员编码/名称/账户').fill('何俊');
    await panel(page).getByRole('button', { name: '搜索' }).click();
    await panel(page).getByText('何俊杰').click();
  });
  // XSDD-2001-0004 drops out because of the writer that was chosen. The button's name then shows
  // that a filter is set.
  await reads(page, ['XSDD-2002-0001']);
  await current(page).getByRole('button', { name: '筛选（已设置）' }).waitFor();
  await document(page, 'XSDD-2002-0001').click();
  await tap(page, '确认订单');
  await expect
    .poll(() => world.orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2002-0001')!.cStatusCode)
    .toBe('CONFIRMORDER');
  await current(page).getByText('啊哦，没有找到相关单据~').waitFor();

  // What the home screen has chosen counts only once.
  await tab(page, '待发货');
  // The filter outlasts the change of tab: the order just confirmed is listed, but not
  // XSDD-2001-0003, which the delivery test finds here without a filter. Tapping the view again
  // must keep 待发货 and not go back to 待确认.
  await reads(page, ['XSDD-2002-0001']);
  await page.click('[data-view=view-2]');
  await reads(page, ['XSDD-2002-0001']);
  await expect.poll(() => activeTab(page)).toBe('待发货');
});

test('who wrote a document is looked for by a keyword, and only by one', async () => {
  const { page } = await openClient({ user: 'manager' });
  await open(page, 'corpPages/orderListManage.html');
  await tap(page, /筛选/);
  await panel(page).getByText('制单人员').click();
  const field = panel(page).getByPlaceholder('人员编码/名称/账户');
  // Enter on the empty field brings a toast, while clearing the field later brings the same words
  // into the panel itself. Hence the two different locators.
  await field.press('Enter');
  await toast(page).getByText('请输入关键字搜索').waitFor();
  await field.fill('何俊');
  await field.press('Enter');
  await panel(page).getByText('何俊杰').waitFor();
  await panel(page).getByLabel('清空').click();
  await panel(page).getByText('请输入关键字搜索').waitFor();
  // Looks only once, so the prompt has to be awaited first; it shows that the old results have
  // been replaced.
  expect(await panel(page).getByText('何俊杰').count()).toBe(0);
});

test('who is led to documents that he may not see finds those that he may, there and in his tab', async () => {
  const { page } = await openClient({ user: 'clerk' });
  // The address asks for withdrawalOrderList, yet a sales order has to appear, and again in the
  // clerk's own tab. No toast may be left showing after either.
  await open(page, 'corpPages/orderListManage.html?selectedOrderType=withdrawalOrderList&defaultNav=1');
  await document(page, 'XSDD-2001-0004').waitFor();
  await current(page).locator('.navbar-link.back').click();
  await page.click('[data-view=view-2]');
  await document(page, 'XSDD-2001-0004').waitFor();
  expect(await page.locator('.toast').count()).toBe(0);
});

/** One more like the first one. */
function addOrder({ orders }: World, cOrderNo: string, date: Dayjs) {
  const dOrderDate = date.format('YYYY-MM-DD HH:mm:ss');
  // The deep copy keeps nested parts apart from orders[0], so a change to one order does not reach
  // the other. The id grows with the length of the list, which keeps added orders distinct as long
  // as none is removed in between.
  orders.push({ ...structuredClone(orders[0]!), id: 900 + orders.length, cOrderNo, dOrderDate });
}

test('a list that did not come loads again once its manager returns to it', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  world.faults.set(router.HTTP_ORDER_GETALLORDERSFORCORP, { answer: { code: 999, message: '服务繁忙' } });
  await page.click('[data-view=view-2]');
  await current(page).getByText('重新加载').waitFor();
  await page.click('[data-view=view-1]');
  // The fault is lifted only while another view is open. Coming back must therefore load the list
  // by itself, as nobody taps 重新加载.
  world.faults.clear();
  await page.click('[data-view=view-2]');
  await document(page, 'XSDD-2001-0004').waitFor();
});

test('an order that comes while a manager goes down the list shows no other one twice', async () => {
  const evening = dayjs().endOf('day');
  const { page, world } = await openClient({
    user: 'manager',
    prepare(world) {
      // Gives eight orders from 0901 at 23:58 back to 0908 at 23:51, all at the end of today. The
      // order added later is dated 23:59 and so is newer than all of them.
      for (let ago = 1; ago < 9; ago += 1) addOrder(world, `XSDD-2001-090${ago}`, evening.subtract(ago, 'minute'));
    },
  });
  await page.click('[data-view=view-2]');
  await document(page, 'XSDD-2001-0901').waitFor();
  // Comes after the first orders are shown and before more are loaded. It moves the older ones
  // down by one place, so with pages counted by position an order already on screen could arrive a
  // second time.
  addOrder(world, 'XSDD-2001-0910', evening);
  await document(page, 'XSDD-2001-0907').hover();
  await document(page, 'XSDD-2001-0908').waitFor();
  expect(await document(page, 'XSDD-2001-0907').count()).toBe(1);
});

test('a list that stays open shows what comes overnight, also on a phone whose clock is behind', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  await page.click('[data-view=view-2]');
  await tab(page, '待付款');
  await search(page, () => panel(page).getByLabel('订单编码').fill('XSDD-2001'));
  // The list must have been seen empty first, so that the order found later can only come from a
  // new request.
  await reads(page, []);
  await page.click('[data-view=view-1]');
  // Dated a day ahead of the test's clock, as it would look to a phone that is behind. The tab and
  // the order number searched for stay set, so the copy has to match them too.
  addOrder(world, 'XSDD-2001-0990', dayjs().add(1, 'day'));
  await page.click('[data-view=view-2]');
  await reads(page, ['XSDD-2001-0990']);
});

test('who has written a delivery finds it in its list, and behind that the orders that still wait', async () => {
  const { page } = await openClient({ user: 'manager' });
  await page.click('[data-view=view-2]');
  await tab(page, '待发货');
  await reads(page, ['XSDD-2001-0003']);
  await document(page, 'XSDD-2001-0003').click();
  await tap(page, '发货');
  // Hovering waits for the product list and scrolls to it before the form is confirmed.
  await current(page).getByText('商品清单').hover();
  await tap(page, '确定');
  await document(page, 'FHDD-2001-0005').waitFor();
  // Back leads from the deliveries to the order and from there to the list, which must still stand
  // at 待发货 with the order in it.
  await current(page).locator('.navbar-link.back').click();
  await current(page).getByText('货品清单').waitFor();
  await current(page).locator('.navbar-link.back').click();
  await reads(page, ['XSDD-2001-0003']);
  await expect.poll(() => activeTab(page)).toBe('待发货');
});

test('a filter fills in ranges of days, and asks again for choices that did not come', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  await page.click('[data-view=view-2]');
  world.faults.set(router.HTTP_AGENT_GETAGENTLEVELLIST, { answer: { code: 999, message: '客户级别加载失败' } });
  await tap(page, /筛选/);
  await toast(page).getByText('客户级别加载失败').waitFor();
  const long = '金牌（华东大区一级经销商兼区域仓储配送服务合作伙伴）';
  // Replaces the failing answer before the retry, this time with a name long enough to wrap if the
  // title let it.
  world.faults.set(router.HTTP_AGENT_GETAGENTLEVELLIST, { answer: { code: 200, data: [{ id: 1, name: long }] } });
  const levels = panel(page).locator('.filter-row', { hasText: '客户级别' });
  await levels.getByText('点击重试').click();
  await levels.getByRole('button', { name: long }).click();
  await levels.locator('h3', { hasText: long }).waitFor();
  // A range around a text node gives one rectangle for each line that the text takes up, so their
  // number is the number of lines. ownerDocument is used because document means the helper in this
  // file.
  const linesOfTitle = await levels.locator('h3').evaluate((title) => {
    const range = title.ownerDocument.createRange();
    range.selectNode(title.ownerDocument.createTreeWalker(title, NodeFilter.SHOW_TEXT).nextNode()!);
    return range.getClientRects().length;
  });
  expect(linesOfTitle).toBe(1);
  await levels.getByRole('button', { name: '全部' }).click();

  // The list begins with a month, and whoever taps that month means it.
  const lastMonth = panel(page).getByRole('button', { name: '近1个月' }).first();
  const isOn = () => lastMonth.getAttribute('aria-pressed');
  const from = panel(page).locator('[name=orderStartDate]');
  const preset = await from.inputValue();
  // The date is filled in from the start although the button is not pressed. The first tap presses
  // it and keeps the date, the second releases it and empties the field.
  expect(await isOn()).toBe('false');
  await lastMonth.click();
  expect([await isOn(), await from.inputValue()]).toEqual(['true', preset]);
  await lastMonth.click();
  expect([await isOn(), await from.inputValue()]).toEqual(['false', '']);

  // Only the end is filled in; the start has to follow by itself as 2018-01-01, and the list is
  // then asked for that range.
  await panel(page).locator('[name=orderConfirmEnd]').fill('2020-12-31');
  expect(await panel(page).locator('[name=orderConfirmStart]').inputValue()).toBe('2018-01-01');
  await panel(page).getByText('完成').click();
  await current(page).getByText('啊哦，没有找到相关单据~').waitFor();
});

test('a filter offers all customers, also behind one who fills several pages with his trade relations', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare({ company }) {
      // Adds 59 copies of a relation to one customer. He must still be offered once, and those
      // behind him must be reached.
      const { relations } = company.customers.find(({ corpId }) => corpId === 1001)!;
      for (let id = 1; id < 60; id++) relations.push({ ...relations[0]!, id });
    },
  });
  await page.click('[data-view=view-2]');
  await tap(page, /筛选/);
  await panel(page).getByText('客户名称').click();
  const offered = panel(page).locator('.cell');
  const customers = world.company.customers.filter(({ corpId, activate }) => corpId === 1001 && activate);
  // Each round of the poll scrolls to the last row, which makes the list load on, and returns the
  // rows so far. Rows that arrive later are counted in the next round.
  const scroll = async () => {
    await offered.last().scrollIntoViewIfNeeded();
    return offered.count();
  };
  await expect.poll(scroll).toBe(customers.length);
});

test('a manager searches what customers have paid, and sees what they get back', async () => {
  const { page } = await openClient({ user: 'manager' });
  await page.click('[data-view=view-5]');
  await tab(page, '已审核');
  await search(page, async () => {
    await panel(page).getByText('线下支付').click();
    expect(await panel(page).getByText('支付方式').count()).toBe(0);
    await panel(page).getByText('在线支付').click();
    await panel(page).getByText('支付方式').waitFor();
  });
  await reads(page, ['SK-2001-0004', 'SK-2001-0006']);
  // Adds to 在线支付 from the search before, and none of the two receipts found there was paid this
  // way.
  await search(page, () => panel(page).getByText('微信', { exact: true }).click());
  await reads(page, []);
  await search(page, async () => {
    // Without clearing, the payment choices would still hold and hide SK-2001-0002, which was not
    // among the online ones.
    await panel(page).getByText('清空').click();
    await panel(page).getByLabel('核销单号').fill('FYD-2001');
  });
  await reads(page, ['SK-2001-0002']);
  await document(page, 'SK-2001-0002').click();
  await tap(page, '弃审');
  await current(page).getByText('啊哦，没有找到相关单据~').waitFor();

  await chooseType(page, '退款单');
  await tab(page, '待审核');
  await reads(page, ['TK-2001-0008']);
  await chooseType(page, '返利单');
  await tab(page, '待审核');
  await reads(page, ['FL-2001-8007']);
});

test('a manager of several organisations sees the documents of one at a time', async () => {
  const { page, world } = await openClient({ user: 'platform' });
  const organisation = (name: string) => current(page).locator('.chip', { hasText: name });
  await page.click('[data-view=view-2]');
  await chooseType(page, '收款单');
  await reads(page, ['SK-2003-0017', 'SK-2003-0014']);
  await organisation('杭州总部').click();
  await reads(page, ['SK-2003-0015']);
  await chooseType(page, '费用单');
  await reads(page, []);

  // They are asked for again after a while. Without them the manager sees the documents of all.
  await page.clock.setFixedTime(dayjs().add(11, 'minute').toDate());
  // Set only after the organisations came once, so this is a failed renewal. The chosen chip has
  // to go with the others, and FYD-2003-0001, which 杭州总部 did not show, appears.
  world.faults.set(router.HTTP_ORGINAZATION_GETORGINAZATIONS, { answer: { code: 999, message: '组织服务繁忙' } });
  await page.click('[data-view=view-2]');
  await toast(page).getByText('组织服务繁忙').waitFor();
  await reads(page, ['FYD-2003-0001']);
  expect(await organisation('杭州总部').count()).toBe(0);
});

// In this form of address an underscore stands for the slash in the page's path and ~ for the
// equals sign of its parameter. The second address names another type, which must win over the one
// shown before.
test('an address leads to the documents that it names, whatever the user has looked at before', async () => {
  const { page } = await openClient({
    path: '/?redirectUrl=corpPages_orderListManage&redirectUrlparam=selectedOrderType~saleReturnOrder',
    user: 'manager',
  });
  await reads(page, ['THD-2001-0005', 'THD-2001-0004', 'THD-2001-0003', 'THD-2001-0002', 'THD-2001-0001']);
  await open(page, 'corpPages/orderListManage.html?selectedOrderType=deliveryOrder');
  await document(page, 'FHDD-2001-0003').waitFor();
});

/** A customer of the platform gives goods back to somebody else who sells there, and another to the platform itself. */
function giveBack({ returns }: World) {
  const [first] = returns;
  // The pair differs in the seller: THD-2003-0901 belongs in the list of what others sell, and
  // THD-2003-0902 is there to prove that the platform's own is left out.
  for (const [id, bizId, bizName] of [
    [901, 12, '临浦粮油调味'],
    [902, 11, '沅禾酒水食品'],
  ] as const) {
    returns.push({ ...structuredClone(first!), id, cSaleReturnNo: `THD-2003-0${id}`, agent: 2003, bizId, bizName });
  }
}

test('a manager looks at what others sell on his platform', async () => {
  const { page } = await openClient({ user: 'platform', prepare: giveBack });
  await open(page, 'corpPages/channelOrder.html?selectedOrderType=salesOrder');
  await reads(page, ['XSDD-2003-0001']);
  await document(page, 'XSDD-2003-0001').getByText('供应商：沅禾酒水食品、临浦粮油调味').waitFor();
  await document(page, 'XSDD-2003-0001').click();
  await current(page).getByText('货品清单').waitFor();
  // The bar is looked for once the goods are shown, since it would be missing from a page still
  // loading as well. A manager gets no actions on what others have sold.
  expect(await current(page).locator('.bottom-bar').count()).toBe(0);
  await current(page).locator('.navbar-link.back').click();

  await chooseType(page, '退货单');
  await reads(page, ['THD-2003-0901']);
  await document(page, 'THD-2003-0901').getByText('供应商：临浦粮油调味').click();
  await current(page).getByText('合计金额').waitFor();
  expect(await current(page).locator('.bottom-bar').count()).toBe(0);
});
