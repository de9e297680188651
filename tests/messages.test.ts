/*
 * Exercises what the app tells its users: messages, notices, broadcasts, statistics, accounts,
 * help and page counts. The tests drive a browser page and also hold the `world` that the server
 * answers from, so a step can be prepared or broken on the server and its effect read on the
 * screen. A reply is replaced through `world.faults`, keyed by the router's address, and stays
 * replaced until the faults are cleared. Expected totals are computed from the orders in `world`,
 * not written down as numbers. Locators wait for the screen, while plain reads such as `count()`
 * do not, so these follow a wait that settles the page.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { World } from '../server/world';
import { answer, current, hold, inClient, join, open, openClient, tap, toast } from './client';

/**
 * Waits for the title and returns nothing; a wrong page shows as a timeout here. It serves as the
 * proof that a navigation has ended before the next step acts.
 */
const title = (page: Page, text: string) => current(page).locator('.navbar-title', { hasText: text }).waitFor();
/**
 * The locator is looked up anew at each use, so one kept in a variable can still be used to wait
 * for its message to vanish. `first()` avoids an error when several messages name the same
 * document.
 */
const message = (page: Page, number: string) => current(page).locator('.message', { hasText: number }).first();

/**
 * Reads `written` at each call, so it also works after a test has replaced that array. A name
 * without an account makes this throw instead of returning an empty list.
 */
const bulletinsOf = (world: World, name: string) => {
  const { userId } = world.accounts.find(({ user }) => user.cUserName === name)!.user;
  return world.bulletins.written.filter((bulletin) => bulletin.userId === userId);
};

test('what a manager does with an order reaches its dealer, who opens it from the message', async () => {
  const client = await openClient({
    user: 'dealer',
    // Without earlier bulletins the badge starts hidden, and the one bulletin expected later can
    // only come from the manager's confirmation.
    prepare: (world) => {
      world.bulletins.written = [];
    },
  });
  const { page, world } = client;
  const mark = page.locator('count-badge[of=messages]').first();
  await mark.waitFor({ state: 'hidden' });
  const manager = await join(client, 'manager');
  await open(manager, 'pages/orderDetail.html?oid=XSDD-2001-0004');
  await tap(manager, '确认订单');
  // The tap may return before the server has written the bulletin, hence the poll. The manager's
  // own list is checked after it, when a bulletin wrongly sent to him would have had its chance to
  // appear.
  await expect.poll(() => bulletinsOf(world, 'dealer').length).toBe(1);
  expect(bulletinsOf(world, 'manager')).toEqual([]);

  // The dealer's page is told of the change by this event, and only then is the badge awaited.
  await page.evaluate(() => document.dispatchEvent(new Event('messageChange')));
  await mark.waitFor();
  await tap(page, '消息');
  await message(page, 'XSDD-2001-0004').getByText('订单已确认').waitFor();
  await message(page, 'XSDD-2001-0004').getByText('￥1,252.00').waitFor();
  // Two quick clicks must open the order once. If they opened it twice, the single 返回 below would
  // lead to another 订单详情 and not to 消息中心.
  await message(page, 'XSDD-2001-0004').dblclick();
  await title(page, '订单详情');
  await tap(page, '返回');
  await title(page, '消息中心');
  expect(await message(page, 'XSDD-2001-0004').getByLabel('未读').count()).toBe(0);
  await tap(page, '返回');
  await mark.waitFor({ state: 'hidden' });
  // Matching an array also compares its length, so this proves that there is still exactly one
  // bulletin, now marked as read.
  expect(bulletinsOf(world, 'dealer')).toMatchObject([{ readed: true }]);
});

test('a manager whom a message leads to a payment sees whose it is', async () => {
  const { page } = await openClient({ user: 'manager' });
  await open(page, 'pages/messageCenter.html');
  await current(page).getByText('SK-2001-0010').click();
  await title(page, '收款单详情');
  await current(page).getByText('绍兴市柯桥区百味源副食商行').waitFor();
});

test('a message whose document is gone is read and stays, until it is deleted', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await open(page, 'pages/messageCenter.html');
  const { vouchers } = world.payments;
  // Removes the voucher from the server's own array while the message about it stays. The number
  // has to exist: `findIndex` would give -1 otherwise, and `splice(-1, 1)` would remove the last
  // voucher instead.
  vouchers.splice(
    vouchers.findIndex(({ cPayNo }) => cPayNo === 'SK-2001-0011'),
    1,
  );
  const gone = message(page, 'SK-2001-0011');
  await gone.click();
  await toast(page).getByText('该单据已删除！').waitFor();
  // The message counts as read although its document could not be opened.
  await gone.getByLabel('未读').waitFor({ state: 'detached' });

  const row = current(page).locator('.swipe-row', { hasText: 'SK-2001-0011' });
  // The row has to be scrolled sideways by 100 pixels before its delete button can be clicked.
  // Used twice: first the server refuses, then it agrees.
  const drop = async () => {
    await row.evaluate((element) => element.scrollTo(100, 0));
    await row.getByRole('button', { name: '删除' }).click();
  };
  world.faults.set(router.HTTP_AGENT_DELBULLETINALL, { answer: { code: 999, message: '消息已锁定' } });
  await drop();
  await toast(page).getByText('消息已锁定').waitFor();
  // The toast has shown that the refusal arrived, so finding the message here means that the
  // refusal did not take it off the list.
  await gone.waitFor();
  world.faults.clear();
  const before = bulletinsOf(world, 'dealer').length;
  await drop();
  await gone.waitFor({ state: 'detached' });
  // Exactly one bulletin goes: a deletion that took more than its own message would fall below
  // `before - 1`.
  await expect.poll(() => bulletinsOf(world, 'dealer').length).toBe(before - 1);

  await tap(page, '清空全部');
  // Declining must leave the button in place, as the next step taps it again.
  await answer(page, '取消');
  await tap(page, '清空全部');
  await answer(page, '确定');
  await current(page).getByText('暂时没有消息！').waitFor();
  expect(await current(page).getByText('清空全部').count()).toBe(0);
  expect(bulletinsOf(world, 'dealer')).toEqual([]);
  // Clearing everything concerns the dealer's messages alone; the manager still has his.
  expect(bulletinsOf(world, 'manager').length).toBeGreaterThan(0);
});

test('notices are opened and their links followed; one that was taken back is gone from the list', async () => {
  const { page, world } = await openClient({ user: 'dealer', notices: true });
  await page.locator('.popup-notices').getByText('查看全部').click();
  await title(page, '公告列表');
  // The markup tests what is kept of a notice's content. Both the `onerror` handler and the script
  // would set `window.broken`, and an element that kept the name or id `broken` would be reachable
  // as `window.broken` too. The fixed block would cover the page and catch the later clicks. The
  // table asks for 900 pixels, so that it has to be scrolled.
  world.notices.notices[0]!.noticeDetail.content =
    '<p>暂停发货<img src="x" onerror="window.broken = true"><script>window.broken = true</script></p>' +
    '<img name="broken" src="x"><b id="broken"></b><div style="position: fixed; inset: 0; z-index: 9999">x</div>' +
    '<table width="900"><tr><td width="800">品名</td><td>到货日期</td></tr></table>';
  await current(page).getByText('节前发货安排').click();
  await current(page).locator('.notice-text', { hasText: '暂停发货' }).waitFor();
  // Any of the three ways to a `window.broken`, by script, by handler or by a kept name or id,
  // makes this fail.
  expect(await page.evaluate('window.broken')).toBeUndefined();
  // The end of a wide table can be reached.
  await current(page)
    .locator('.notice-text')
    .hover({ position: { x: 20, y: 20 } });
  // Each poll turns the wheel again and then measures, so an early turn that had no effect is made
  // up for by the next. The cell follows one that asks for 800 pixels, and has been reached once
  // its left edge lies below 390.
  const scrolledTo = async () => {
    // On a busy machine the browser may not know yet that something can be scrolled there.
    await page.mouse.wheel(900, 0);
    return (await current(page).getByText('到货日期').boundingBox())!.x;
  };
  await expect.poll(scrolledTo).toBeLessThan(390);
  await tap(page, '返回');
  await current(page).getByText('本周主推商品').click();
  await page
    .locator('.page-current[data-page=productDetail] .product-picture, .page-current[data-page=productDetail] .price')
    .first()
    .waitFor();
  await tap(page, '返回');

  // A successful reply without data is treated like a missing notice. The notice still exists in
  // `world`, and its row must still be there for the second click.
  world.faults.set(router.HTTP_AGENT_GETNOTICE, { answer: { code: 200, data: null } });
  await current(page).getByText('开票信息更新提醒').click();
  await toast(page).getByText('这条公告跑丢了，换一条看看吧!').waitFor();
  world.faults.clear();
  // Now the notice is really gone on the server. The toast has the same words as before, so it is
  // the vanishing row that tells the two cases apart.
  world.notices.notices = world.notices.notices.filter(({ id }) => id !== 3);
  await current(page).getByText('开票信息更新提醒').click();
  await toast(page).getByText('这条公告跑丢了，换一条看看吧!').waitFor();
  await current(page).getByText('开票信息更新提醒').waitFor({ state: 'detached' });
  // They don't pop up again while this login lasts.
  await inClient(page, ({ vn }) => (vn.rest as unknown as { loadPopNotices(): Promise<void> }).loadPopNotices());
  expect(await page.locator('.open .popup-notices').count()).toBe(0);
});

test('a tourist is asked to join before he reads the notices', async () => {
  const { page } = await openClient({ path: '/?comKey=yuanhe' });
  await page.getByText('随便看看').click();
  await current(page).locator('.product-card').first().waitFor();
  await open(page, 'pages/noticeList.html');
  await page.locator('.layer.open .dialog').getByText('申请加盟').waitFor();
  // Behind the dialog the list stays empty for a visitor without a login.
  await current(page).getByText('暂无公告').waitFor();
});

test('a broadcast needs its texts, and keeps them when the server refuses it', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  await open(page, 'pages/broadCast.html');
  // A function, because saving and clearing change which object `broadCast` refers to; a value
  // taken here would stay as it was at the start.
  const saved = () => world.notices.broadCast;
  await tap(page, '保存');
  await toast(page).getByText('广播内容不能为空').waitFor();
  await current(page).locator('[name=title]').fill('系统升级');
  await current(page).locator('[name=content]').fill('今晚十点起暂停服务');
  world.faults.set(router.HTTP_BROADCAST_SAVEBROADCAST, { answer: { code: 999, message: '请稍后再发' } });
  await tap(page, '保存');
  await toast(page).getByText('请稍后再发').waitFor();
  world.faults.clear();
  // The fields are not filled again after the refusal, so this save can only succeed with the
  // texts that the page has kept.
  await tap(page, '保存');
  await toast(page).getByText('广播内容已提交！').waitFor();
  expect(saved()).toMatchObject({ title: '系统升级', content: '今晚十点起暂停服务', outhref: '' });
  await open(page, 'pages/broadCast.html');
  await tap(page, '清空');
  await toast(page).getByText('已清除广播！').waitFor();
  expect(saved()).toBeUndefined();
});

test('a broadcast’s link leads to the site that it names, with or without "http://"', async () => {
  const { page, world, url } = await openClient({ user: 'dealer', clock: true });
  // Each pair holds the link as it was entered and the address that must be requested.
  // `example.com:8080/a` is the awkward one: read as a URL, `example.com:` would be its scheme.
  // `a.html` has a dot as well, but leads to the app's own site.
  const links = [
    ['example.com:8080/a', 'http://example.com:8080/a'],
    ['http://example.cn/b.html', 'http://example.cn/b.html'],
    ['a.html', `${url}/a.html`],
  ] as const;
  for (const [outhref, address] of links) {
    // The link doubles as the id, so each round brings a broadcast with an id not seen before.
    world.notices.broadCast = { id: outhref, title: '系统升级', content: '今晚十点起暂停服务', outhref };
    // A 204 reply keeps the request off the network and leaves the browser on the page it is on,
    // so the next round can go on from there.
    await page.route(address, (route) => route.fulfill({ status: 204 }));
    // Moves the page's clock on by 1,000,000 ms, nearly 17 minutes, so that timers fall due
    // without the test waiting for them.
    await page.clock.fastForward(1_000_000);
    // The wait starts before the dialog is answered; started afterwards, it could miss the
    // request.
    const followed = page.waitForRequest(address);
    await answer(page, `请访问：${outhref}`);
    await followed;
  }
});

/** What stands on the screen for an amount. */
const written = (amount: number) =>
  `￥${amount.toLocaleString('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 })}`;

/**
 * Adds up what agent 2001 has ordered, leaving out orders that were only saved and those without a
 * date. `period` is a prefix of the date: a bare year takes all its months, a year with `-03` only
 * March.
 */
const ordered = (world: World, period: string) =>
  world.orders
    .filter(
      ({ iAgentId, cStatusCode, dOrderDate }) =>
        iAgentId === 2001 && cStatusCode !== 'SAVEORDER' && dOrderDate?.startsWith(period),
    )
    .reduce((total, { fPayMoney }) => total + Number(fPayMoney), 0);

/**
 * `exact` keeps a longer label that contains the text from matching. The sheet must be gone before
 * the next step, or it could still lie over the page.
 */
async function chooseInWheel(page: Page, text: string) {
  const sheet = page.locator('.layer-sheet.open');
  await sheet.getByRole('button', { name: text, exact: true }).click();
  await sheet.getByRole('button', { name: '完成' }).click();
  await sheet.waitFor({ state: 'detached' });
}

test('order statistics agree with the orders, also when the period changes while a reply is late', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const today = new Date();
  const year = today.getFullYear();
  // Set before the page opens, so that the very first request for the year's total is caught.
  const late = await hold(page, router.HTTP_ORDER_ORDERPRICEFORYEAR);
  await open(page, 'pages/dataStatistics.html');
  const total = (index: number) => current(page).locator('.cell-value').nth(index);
  await late.asked;
  // `getMonth()` counts from 0, so January gives `01` after adding one and padding.
  const thisMonth = `${year}-${String(today.getMonth() + 1).padStart(2, '0')}`;
  await total(2)
    .getByText(written(ordered(world, thisMonth)))
    .waitFor();
  // The month's total is already there while the year's still loads: one late figure does not hold
  // up the others.
  expect((await total(0).innerText()).trim()).toBe('加载中..');

  await tap(page, `${year}年`);
  await chooseInWheel(page, `${year - 1}年`);
  await total(0)
    .getByText(written(ordered(world, String(year - 1))))
    .waitFor();
  // Last year's total is on the screen by now, so the next response to match is the held one for
  // this year. It arrives after the newer choice and must be ignored.
  const answered = page.waitForResponse(/orderPriceForYear/);
  late.release();
  await (await answered).finished();
  // Gives the page time to act on the late reply; checking at once would pass even if it overwrote
  // the total a moment later.
  await page.waitForTimeout(100);
  expect((await total(0).innerText()).trim()).toBe(written(ordered(world, String(year - 1))));
  await tap(page, `${year - 1}年`);
  await chooseInWheel(page, `${year}年`);
  await total(0)
    .getByText(written(ordered(world, String(year))))
    .waitFor();
});

test('an account lists orders or deliveries, with totals that agree', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await open(page, 'pages/dataStatistics.html');
  await tap(page, '订单统计总览');
  await page.getByRole('menuitem', { name: '往来对账' }).click();
  const row = (number: string) => current(page).locator('.account-row', { hasText: number });
  const order = world.orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0004')!;
  // The first seven characters are the year and the month, which also serve as the period for
  // `ordered`.
  const month = order.dOrderDate!.slice(0, 7);
  const range = current(page).locator('.field', { hasText: '对账月份' });
  if (!(await range.innerText()).includes(month)) {
    // The order is from yesterday, which was last month.
    await range.click();
    if (month.endsWith('-12')) await page.getByLabel('上一年').click();
    // The months are counted from 0 on the sheet: `03` becomes 3 and picks `nth(2)`. After the
    // clicks the range must be that single month, as the totals below are compared with it. The
    // loop's counter hides the imported `tap`, which therefore can't be called inside.
    for (let tap = 0; tap < 3; tap += 1)
      await page
        .locator('.month')
        .nth(Number(month.slice(5)) - 1)
        .click();
    await page.locator('.layer-sheet.open').getByRole('button', { name: '确定' }).click();
  }
  await row('XSDD-2001-0004')
    .getByText(written(Number(order.fPayMoney)))
    .waitFor();
  await tap(page, '合计');
  await page
    .locator('.account-totals')
    .getByText(written(ordered(world, month)))
    .waitFor();
  await page.locator('.layer-sheet.open').getByRole('button', { name: '关闭' }).click();

  // The refusal meets the change from orders to deliveries. The order's row must go nevertheless,
  // since it would otherwise stand under a heading that it doesn't belong to.
  world.faults.set(router.HTTP_ORDER_GETACCOUNTCHECKLISTFORMONTH, { answer: { code: 999, message: '账期未开' } });
  await current(page).locator('.field', { hasText: '对账依据' }).click();
  await chooseInWheel(page, '发货单');
  await toast(page).getByText('账期未开').waitFor();
  expect(await row('XSDD-2001-0004').count()).toBe(0);
  world.faults.clear();
  await tap(page, '重新加载');
  await current(page).locator('.account-row').first().waitFor();
  expect(await row('XSDD-2001-0004').count()).toBe(0);
});

test('help, statistics and addresses show also where the server has null', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  // Uses a fault for a reply that counts as successful, code 200, but carries the given data, here
  // null in places where the pages expect lists or texts.
  const reply = (url: string, data: unknown) => world.faults.set(url, { answer: { code: 200, data } });
  reply(router.HTTP_AGENT_GETHELPCATEGORIES, [{ name: '下单与支付', subArticle: null }]);
  reply(router.HTTP_ORDER_GETORDERPRICEBYMONTH, null);
  reply(router.HTTP_ORDER_GETORDERPRICEBYQUARTER, null);
  reply(router.HTTP_AGENT_GETAGENTADDRESSLISTBYAGENTID, [{ id: 1, receiver: null, mobile: null, city: '绍兴市' }]);
  // The second entry is a text that must still appear on the page although part of its data is
  // null.
  for (const [address, shown] of [
    ['helpCenter', '下单与支付'],
    ['dataStatistics', '季度订货金额'],
    ['addrList', '绍兴市'],
  ]) {
    await open(page, `pages/${address}.html`);
    await current(page).getByText(shown!).first().waitFor();
  }
});

test('the counts of opened pages are shown by their names, and begin anew', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  // One page that has a name to show and one that has none: `scart` appears as 购物车,
  // `orderListManage` under its own key.
  world.statistics.set('scart', 41).set('orderListManage', 7);
  await open(page, 'pages/statisticPage.html');
  const bar = (text: string) => current(page).locator('.bar-chart li', { hasText: text });
  await bar('购物车').getByText('41').waitFor();
  await bar('orderListManage').getByText('7').waitFor();
  await tap(page, '重置统计');
  await answer(page, '确定');
  await toast(page).getByText('统计重置成功！').waitFor();
  await bar('购物车').waitFor({ state: 'detached' });
  expect(world.statistics.has('scart')).toBe(false);
});
