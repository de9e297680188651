/*
 * Runs the document lists and document pages as a dealer or a manager would use them, and checks
 * the outcome both on screen and in the server's `world`. Small locator helpers at the top find
 * the current list, its rows, tabs and filter panel. Many tests are about timing: `world.faults`
 * delays or fails a call, `hold` keeps one back until `release`, and meanwhile the test taps,
 * leaves or changes sides. The last test alters stored documents behind an open page, to see that
 * agreeing to outdated content is refused.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { paymentStatus } from '../records/payment';
import type { StoredNote } from '../server/orders/receivingNotes';
import type { World } from '../server/world';
import { answer, type Client, current, hold, join, open, openClient, shopOpens, tap, toast } from './client';

const list = (page: Page) => page.locator('[data-page=orderLists].page-current');
/**
 * The last of the open panels is the one on top when a choice opens above the filter. The locator
 * is resolved anew at each use, so after that choice closes it means the filter again.
 */
const panel = (page: Page) => page.locator('.layer-panel.open').last();
/**
 * Reads what is there at the moment without waiting, so callers first wait for a row they expect.
 */
const numbers = (page: Page) => list(page).locator('.document-head b').allInnerTexts();
/**
 * Hides the browser's global of the same name throughout this module.
 */
const document = (page: Page, number: string) => list(page).locator('.document', { hasText: number });
const detail = (page: Page) => page.locator('[data-page=orderInfo].page-current');
const tab = (page: Page, text: string) => list(page).getByRole('button', { name: text }).first().click();

async function openList({ page }: Pick<Client, 'page'>, query = '') {
  await open(page, `pages/ordersList.html${query}`);
  // An empty list counts as loaded too, otherwise a search without results would hang here.
  await list(page).locator('.document, .empty').first().waitFor();
}

async function chooseType(page: Page, name: string) {
  await list(page).locator('.title-menu').click();
  await page.locator('.layer-menu.open').getByRole('menuitem', { name, exact: true }).click();
}

async function search(page: Page, fill: () => Promise<void>) {
  await list(page).getByRole('button', { name: '筛选' }).click();
  await fill();
  await panel(page).getByText('完成').click();
  // Satisfied once no open panel is left, so the rows can be tapped afterwards.
  await panel(page).waitFor({ state: 'detached' });
}

/** Twenty orders more, the latest of which are the last. */
function addOrders({ orders }: World) {
  // The numbers run from XSDD-2001-0101 to XSDD-2001-0120. Each is a deep copy, so renaming the
  // customer of one order later leaves the other nineteen alone.
  const [first] = orders;
  for (let number = 101; number <= 120; number += 1) {
    orders.push({ ...structuredClone(first!), id: number, cOrderNo: `XSDD-2001-0${number}` });
  }
}

test('a search is still there, with its place in the list, after a document was opened', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: addOrders });
  await openList({ page });
  await search(page, async () => {
    // Matches the twenty added orders but none numbered like XSDD-2001-0005.
    await panel(page).getByLabel('订单编码').fill('2001-01');
    await panel(page).getByText('未付款', { exact: true }).click();
  });
  await document(page, 'XSDD-2001-0120').waitFor();
  // Goes down in stages, since the rows further down need not exist until those above them have
  // been scrolled to.
  await document(page, 'XSDD-2001-0114').scrollIntoViewIfNeeded();
  await document(page, 'XSDD-2001-0108').scrollIntoViewIfNeeded();
  await document(page, 'XSDD-2001-0103').scrollIntoViewIfNeeded();
  const before = await list(page)
    .locator('.page-content')
    .evaluate(({ scrollTop }) => scrollTop);

  await document(page, 'XSDD-2001-0103').click();
  await detail(page).getByText('XSDD-2001-0103').waitFor();
  // Changed on the server while the document is open. Seeing the new name after going back proves
  // that the list was read again and not just shown from memory.
  world.orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0104')!.oAgent.cName = '改名后的商行';
  const asked: string[] = [];
  // Listens from here on, so that the requests made while scrolling don't count. Going back may
  // ask for the orders once, and this one reply has to bring all twenty rows.
  page.on('request', (request) => asked.push(request.url()));
  await current(page).locator('.navbar-link.back').click();
  await document(page, 'XSDD-2001-0104').getByText('改名后的商行').waitFor();
  expect(await numbers(page)).toHaveLength(20);
  expect(asked.filter((url) => url.includes(router.HTTP_ORDER_GETORDERS.split('?')[0]!))).toHaveLength(1);
  // The same position to the pixel, although the rows have been renewed.
  expect(
    await list(page)
      .locator('.page-content')
      .evaluate(({ scrollTop }) => scrollTop),
  ).toBe(before);

  await list(page).getByRole('button', { name: '筛选' }).click();
  expect(await panel(page).getByLabel('订单编码').inputValue()).toBe('2001-01');
  // Resetting and then closing without 完成 must not touch the list, which still shows the twenty
  // orders found.
  await panel(page).getByText('重置').click();
  await panel(page).getByRole('button', { name: '关闭' }).click();
  expect(await numbers(page)).toHaveLength(20);
});

test('a reply that comes after another list was chosen stays away', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await openList({ page });
  // Meant for the reply to 待发货 alone: the fault is cleared before the next tap, so 待收货 overtakes
  // it.
  world.faults.set(router.HTTP_ORDER_GETORDERS, { delay: 700 });
  await tab(page, '待发货');
  world.faults.clear();
  await tab(page, '待收货');
  await document(page, 'XSDD-2001-0002').waitFor();
  expect(await numbers(page)).toEqual(['XSDD-2001-0002']);

  world.faults.set(router.HTTP_ORDER_GETORDERS, { delay: 700 });
  await tab(page, '全部');
  await chooseType(page, '收货单');
  await document(page, 'FHDD-2001-0004').waitFor();
  // Longer than the delay of 700 ms, so the outdated reply has arrived by the time the rows are
  // compared.
  await page.waitForTimeout(900);
  expect(await numbers(page)).toEqual(['FHDD-2001-0004', 'FHDD-2001-0003', 'FHDD-2001-0002', 'FHDD-2001-0001']);
});

test('every kind of documents has its tabs and opens its own page', async () => {
  const { page } = await openClient({ user: 'dealer' });
  // The query picks the kind of document, so the list opens on the returns without the menu.
  await openList({ page }, '?selectedOrderType=saleReturnOrder');
  await expect.poll(() => list(page).locator('h1').innerText()).toBe('退货单');
  await tab(page, '退货中');
  await document(page, 'THD-2001-0003').waitFor();
  expect(await numbers(page)).toEqual(['THD-2001-0003']);
  // For each kind, a tab and the numbers it must show, in this order and with no others.
  const shown: [type: string, tab: string, numbers: string[]][] = [
    ['费用单', '待付款', ['FYD-2001-0002', 'FYD-2001-0001']],
    ['退款单', '全部', ['TK-2001-0007']],
    ['返利单', '不可用', ['FL-2001-8006']],
    ['提现单', '待提现', ['TX-2001-0003', 'TX-2001-0002']],
  ];
  for (const [type, name, expected] of shown) {
    await chooseType(page, type);
    await tab(page, name);
    // Waits for a row of the new kind, because the rows of the previous one may still be there
    // right after the tap.
    await document(page, expected[0]!).waitFor();
    expect(await numbers(page)).toEqual(expected);
  }

  // What leads back to the list without a choice finds the last one.
  await list(page).locator('.navbar-link.back').click();
  // The old list must be gone, so that what is found next comes from remembering the choice and
  // not from a page left over.
  await list(page).waitFor({ state: 'detached' });
  await openList({ page });
  // The menu calls this kind 提现单, while the heading reads 提款单.
  await expect.poll(() => list(page).locator('h1').innerText()).toBe('提款单');
  await expect.poll(() => list(page).locator('.segment.active').innerText()).toBe('待提现');
});

test('orders are submitted, deleted and paid right in the list', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await openList({ page });
  const tapOn = (number: string, text: string) =>
    document(page, number).getByRole('button', { name: text, exact: true }).click();

  // A refusal must show the server's message and leave the button in place, since the same tap is
  // repeated once the fault is gone.
  world.faults.set(router.HTTP_ORDER_AGENTSUBMITORDERFORSECONDUSER, { answer: { code: 999, message: '额度不足' } });
  await tapOn('XSDD-2001-0005', '提交');
  await toast(page).getByText('额度不足').waitFor();
  world.faults.clear();
  await tapOn('XSDD-2001-0005', '提交');
  await toast(page).getByText('提交订单成功').waitFor();
  await document(page, 'XSDD-2001-0005').getByText('待确认').waitFor();

  await tapOn('XSDD-2001-0005', '删除');
  await answer(page, '确定');
  await document(page, 'XSDD-2001-0005').waitFor({ state: 'detached' });
  // The row has vanished from the screen; this makes sure the order is gone on the server as well.
  expect(world.orders.some(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0005')).toBe(false);

  await tapOn('XSDD-2001-0004', '去付款');
  await page.locator('[data-page=NewPaybill].page-current').waitFor();
});

// Both cases go through the same steps, with different users and lists. `read` is the call that
// fetches the list, `next` is what the user taps while both actions are still under way, and
// `waiting` counts in the world how many rows are not done yet.
test.each([
  {
    user: 'dealer',
    address: 'pages/ordersList.html',
    read: router.HTTP_ORDER_GETORDERS,
    button: '提交',
    numbers: ['XSDD-2001-0005', 'XSDD-2001-0106'],
    next: /^待收货/,
    waiting: ({ orders }: World) => orders.filter(({ cStatusCode }) => cStatusCode === 'SAVEORDER').length,
  },
  {
    user: 'manager',
    address: 'pages/paymentList.html',
    read: router.HTTP_ORDER_GETPAYLISTBYORDER,
    button: '收款确认',
    numbers: ['SK-2001-0010', 'SK-2001-0011'],
    next: /^返回$/,
    // Limited to the two vouchers of the test, as others may be waiting for confirmation too.
    waiting: ({ payments: { vouchers } }: World) =>
      vouchers.filter((one) => [10, 11].includes(one.id) && one.iPayMentStatusCode === paymentStatus.waiting).length,
  },
])('$button: of two rows tapped one right after the other, none is left out', async (listed) => {
  const { user, address, read, button, numbers, next, waiting } = listed;
  const { page, world } = await openClient({
    user,
    prepare: ({ orders, payments: { uses } }) => {
      // Gives each case its second row: a copy of the saved order, and a use that ties payment 11
      // to the same order as payment 10. Both are added in both cases, which does no harm to the
      // one that doesn't need them.
      const saved = orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0005')!;
      orders.push({ ...structuredClone(saved), id: 106, cOrderNo: 'XSDD-2001-0106' });
      uses.push({ ...uses.find(({ paymentId }) => paymentId === 10)!, id: 99, paymentId: 11 });
    },
  });
  await open(page, address, { order: { cOrderNo: 'XSDD-2001-0004' } });
  const row = (number: string) => current(page).locator('.document', { hasText: number });
  await row(numbers[1]!).waitFor();
  // Guards the end of the test: if the rows were not waiting now, reaching 0 would prove nothing.
  expect(waiting(world)).toBe(2);
  // Set once the rows are there, so it slows the reading that a tap on the button brings about.
  // The second tap comes 400 ms after the first, while that reading is still on its way.
  world.faults.set(read, { delay: 1000 });
  // A finger doesn't wait until nothing covers the button.
  const hit = (number: string) => row(number).getByRole('button', { name: button, exact: true }).click({ force: true });
  await hit(numbers[0]!);
  await page.waitForTimeout(400);
  await hit(numbers[1]!);
  // Leaving the tab or the page at once must not drop either action.
  await tap(page, next);
  // Asks the world, since the rows are no longer on display.
  await expect.poll(() => waiting(world)).toBe(0);
});

test('who leaves before the server has answered still finds in the list what has been done', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  // Written with `window` because the bare name means the row helper here.
  const pressBack = () => page.evaluate(() => window.document.dispatchEvent(new Event('backEvent')));
  await openList({ page });
  await document(page, 'XSDD-2001-0005').click();
  world.faults.set(router.HTTP_ORDER_AGENTSUBMITORDERFORSECONDUSER, { delay: 1000 });
  await detail(page).getByRole('button', { name: '提交', exact: true }).click();
  // Goes back about a second before the server answers the submission.
  await pressBack();
  // The old status has to be seen first, which shows that the list was back before the answer; the
  // new one then appears without another tap.
  await document(page, 'XSDD-2001-0005').getByText('待提交').waitFor();
  await document(page, 'XSDD-2001-0005').getByText('待确认').waitFor();
  // The late answer must not lead back a second time or open another list.
  expect(await list(page).count()).toBe(1);
});

test('who has asked for a page that never comes is led back once his document is done', async () => {
  const { page } = await openClient({ user: 'manager' });
  await open(page, 'pages/orderStatus-pay.html?cPayNo=SK-2001-0011&fromCorp=true');
  // From here the confirmation is held, so the order of the two outcomes is in the test's hands:
  // the payment is confirmed first, and the requested page fails after that.
  const done = await hold(page, router.HTTP_PAYMENT_CONFIRM);
  await tap(page, '确认收款');
  await done.asked;
  // Taken out of the promise below, so that the test can let the request fail when it chooses.
  let lose = () => {};
  const lost = new Promise<void>((resolve) => {
    lose = resolve;
  });
  // Keeps back requests whose address contains "statistic" until `lose` is called, and then breaks
  // them off.
  await page.route(/statistic/i, (route) => lost.then(() => route.abort()));
  // Not awaited yet: it can't settle before the page has been lost and the question about it
  // answered.
  const opened = open(page, 'pages/statisticPage.html');
  done.release();
  await toast(page).getByText('确认成功').waitFor();
  lose();
  await answer(page, '取消');
  // `open` reports the failure as false instead of throwing. The payment page, which had stayed
  // for the sake of the new one, must then close after all.
  expect(await opened).toBe(false);
  await page.locator('[data-page=OrderStatusPay]').waitFor({ state: 'detached' });
});

test('a manager searches orders by product, and deliveries by customer and by category', async () => {
  const { page } = await openClient({ user: 'manager' });
  await openList({ page });
  await search(page, async () => {
    await panel(page).getByText('特定商品').click();
    await panel(page).getByPlaceholder('商品编码/名称').fill('乌龙茶');
    await panel(page).getByPlaceholder('商品编码/名称').press('Enter');
    await panel(page).getByText('茶见冷萃乌龙茶 500ml').click();
  });
  // The mark at the end of the list shows that all results are in, so the comparison can't pass on
  // a part of them.
  await list(page).getByText('没有更多了哦~').waitFor();
  expect(await numbers(page)).toEqual(['XSDD-2001-0001']);

  await chooseType(page, '发货单');
  await search(page, async () => {
    await panel(page).getByText('客户名称').click();
    await panel(page).getByPlaceholder('客户名称').fill('鼎泰来');
    await panel(page).getByPlaceholder('客户名称').press('Enter');
    await panel(page).getByText('宁波海曙鼎泰来酒业经营部').click();
  });
  // This customer has no deliveries, so the filter by name must leave the list empty.
  await list(page).getByText('啊哦，没有找到相关单据~').waitFor();
  await search(page, async () => {
    // The previous choice is still in the filter. It is reset first, or the category would be
    // combined with a customer who has no deliveries.
    await panel(page).getByText('宁波海曙鼎泰来酒业经营部').waitFor();
    await panel(page).getByText('重置').click();
    await panel(page).getByText('客户分类').click();
    await panel(page).getByRole('button', { name: '流通渠道…' }).click();
    await panel(page).getByText('批发部').click();
  });
  await document(page, 'FHDD-2001-0001').waitFor();
});

test('a manager who has edited a customer’s order is not offered what only that customer may do', async () => {
  const { page } = await openClient({ user: 'manager' });
  await openList({ page });
  const buttons = document(page, 'XSDD-2001-0004').locator('.document-buttons .button');
  await expect.poll(() => buttons.allInnerTexts()).toEqual(['去付款']);
  // Taps on the number, as a tap on a button of the row would start its action instead of opening
  // the order.
  await document(page, 'XSDD-2001-0004').getByText('XSDD').click();
  await detail(page).getByRole('button', { name: '编辑', exact: true }).click();
  await page.locator('[data-page=EditOrderDetail].page-current .line-entry').first().waitFor();
  // Set up before the tap, so a quick reply can't be missed. The old buttons already look right;
  // only after this reply does the comparison say something about the renewed ones.
  const renewed = page.waitForResponse((response) => response.url().includes('getOrderListBtn'));
  await tap(page, '返回');
  await renewed;
  await list(page).waitFor();
  await expect.poll(() => buttons.allInnerTexts()).toEqual(['去付款']);
});

test('a manager who orders for a customer finds the documents of this one only', async () => {
  const { page } = await openClient({ user: 'manager' });
  await page.click('[data-view=view-3]');
  await current(page).locator('.customer', { hasText: '鼎泰来' }).getByText('代下单').click();
  await shopOpens(page);
  // The list is opened once entering the shop has finished, so that it belongs to the chosen
  // customer.
  await page.locator('.busy').waitFor({ state: 'detached' });
  await openList({ page });
  // Numbers with 2001 belong to another customer, whom the manager could see before he entered
  // this shop.
  expect(await numbers(page)).toEqual(['XSDD-2002-0002', 'XSDD-2002-0001']);
  await expect.poll(() => list(page).locator('h1').innerText()).toContain('宁波海曙鼎泰来酒业经营部');
});

test('a manager who leaves a customer’s shop before an order has been submitted there is told', async () => {
  const { page } = await openClient({ user: 'manager' });
  await page.click('[data-view=view-3]');
  await current(page).locator('.customer', { hasText: '百味源' }).getByText('代下单').click();
  await shopOpens(page);
  await page.click('[data-view=view-5]');
  await current(page).getByText('返回管理端').waitFor();
  await openList({ page });
  // Held after the list has loaded. The next reading is the one that the tap on 提交 causes, as the
  // order is read again before it is submitted.
  const reading = await hold(page, router.HTTP_ORDER_GETORDERS);
  await document(page, 'XSDD-2001-0005').getByRole('button', { name: '提交', exact: true }).click();
  await reading.asked;
  await tap(page, '返回');
  await tap(page, '返回管理端');
  // The shop has to be left completely before the reading is released, otherwise the order might
  // still go through in the customer's name.
  await page.locator('[data-view=view-3]', { hasText: '客户' }).waitFor();
  reading.release();
  // The order is given up, but not in silence: the manager learns of it although he is already
  // elsewhere.
  await toast(page).getByText('订单没有提交成功').waitFor();
});

test('an order is not submitted in the name of a customer to whose shop the manager is just going', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  await page.click('[data-view=view-3]');
  await current(page).locator('.customer', { hasText: '百味源' }).getByText('代下单').click();
  await shopOpens(page);
  await openList({ page });
  const reading = await hold(page, router.HTTP_ORDER_GETORDERS);
  await document(page, 'XSDD-2001-0005').getByRole('button', { name: '提交', exact: true }).click();
  await reading.asked;
  // Stretches the change of customer to a second, so that the reading can be released in the
  // middle of it.
  world.faults.set(router.HTTP_AGENT_ADDHOTAGENTS, { delay: 1000 });
  // Set up before the tap on the customer, to know for sure that the change has begun when the
  // reading is let go.
  const going = page.waitForRequest(/addHotAgents/);
  // The toast alone wouldn't rule out that the order was sent as well, so the requests are
  // recorded and must still be none when the new shop is open.
  const submitted: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes(router.HTTP_ORDER_AGENTSUBMITORDERFORSECONDUSER)) submitted.push(request.url());
  });
  await open(page, 'pages/chooseClient.html?click=true');
  await current(page).getByText('鼎泰来').click();
  await going;
  reading.release();
  await toast(page).getByText('订单没有提交成功').waitFor();
  await shopOpens(page);
  expect(submitted).toEqual([]);
});

test('a manager who leaves his own side before a payment has been confirmed there is told', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  await page.click('[data-view=view-3]');
  // The payments are opened from the customers' view, so that 返回 leads back to the row from which
  // the shop is entered.
  await current(page).locator('.customer', { hasText: '百味源' }).waitFor();
  await open(page, 'pages/paymentList.html', { order: { cOrderNo: 'XSDD-2001-0004' } });
  await current(page).getByRole('button', { name: '收款确认' }).waitFor();
  const reading = await hold(page, router.HTTP_ORDER_GETPAYLISTBYORDER);
  await tap(page, '收款确认');
  await reading.asked;
  await tap(page, '返回');
  await current(page).locator('.customer', { hasText: '百味源' }).getByText('代下单').click();
  await shopOpens(page);
  // Released when the manager already stands in the shop; the confirmation must not follow from
  // there.
  reading.release();
  await toast(page).getByText('收款没有确认成功').waitFor();
  // The voucher still waits on the server, so the message tells the truth.
  expect(world.payments.vouchers.find(({ cPayNo }) => cPayNo === 'SK-2001-0010')).toMatchObject({
    iPayMentStatusCode: paymentStatus.waiting,
  });
});

test('nobody agrees to a document that says something else than he has read', async () => {
  const client = await openClient({ user: 'manager' });
  const { page: manager, world } = client;
  const dealer = await join(client, 'dealer');
  // Compares against all values of a row, because the number sits under a different key in each
  // kind of document.
  const found = <Row>(rows: Row[], number: string) =>
    rows.find((row) => Object.values(row as object).includes(number))!;
  const { vouchers } = world.payments;
  const paid = found(vouchers, 'SK-2001-0011');
  const refund = found(vouchers, 'TK-2001-0008');
  const expense = found(world.expenseOrders, 'FYD-2001-0002');
  const rebate = found(world.rebates, 'FL-2001-8007');
  // Put back to unaudited so that there is something to agree to. `Object.assign` returns the
  // stored rebate itself, so later changes to it reach the server.
  const goodsRebate = Object.assign(found(world.rebates, 'FL-2001-8004'), { isAudited: false });
  const withdrawal = world.withdrawals.find(({ statusCode }) => statusCode === 0)!;
  const delivery = found(world.deliveries, 'FHDD-2001-0004');
  const sent = found(world.deliveries, 'FHDD-2001-0003');
  const saleReturn = found(world.returns, 'THD-2001-0005');
  const submitted = found(world.orders, 'XSDD-2001-0004');
  const order = found(world.orders, 'XSDD-2001-0005');
  const listed = found(vouchers, 'SK-2001-0010');

  // Signing for the goods creates the receiving note that one of the cases needs; it is taken as
  // the first in the world.
  await open(dealer, 'pages/reviceOrder.html?deliveryNo=FHDD-2001-0003');
  await current(dealer).getByRole('textbox', { name: '签收数量 果悦源冷压复合果汁' }).fill('10');
  await tap(dealer, '提交');
  await toast(dealer).getByText('签收成功！').waitFor();
  const [note] = world.receivingNotes as [StoredNote];
  /** Gives each of two lines the quantity of the other. */
  const swap = <Line>([first, second]: Line[], quantity: keyof Line) => {
    // The old quantity is read before it is overwritten. The total stays the same, so a check of
    // sums wouldn't notice the change; the two quantities must differ for there to be one.
    const { [quantity]: before } = first!;
    first![quantity] = second![quantity];
    second![quantity] = before;
  };

  // One document and the button that agrees to it. `isAsked` says that the button puts a question
  // first, and without `person` it is the manager who taps.
  interface Case {
    person?: Page;
    page: string;
    query?: object;
    button: string;
    isAsked?: boolean;
    /** What a colleague does at another phone. */
    change: () => void;
    /**
     * A function, because the status is read again after each attempt.
     */
    state: () => unknown;
  }
  // They run in this order in one world, and each changes a record of its own.
  const cases: Case[] = [
    {
      page: 'pages/paymentList.html',
      query: { order: { cOrderNo: 'XSDD-2001-0004' } },
      button: '收款确认',
      change: () => Object.assign(listed, { iAmount: 20_000 }),
      state: () => listed.iPayMentStatusCode,
    },
    {
      page: 'pages/orderStatus-pay.html?cPayNo=SK-2001-0011&fromCorp=true',
      button: '确认收款',
      change: () => Object.assign(paid, { iAmount: 20_000 }),
      state: () => paid.iPayMentStatusCode,
    },
    {
      page: 'pages/refundOrderInfo.html?oid=TK-2001-0008',
      button: '审核',
      isAsked: true,
      change: () => Object.assign(refund, { iAmount: 8888 }),
      state: () => refund.iPayMentStatusCode,
    },
    {
      page: 'pages/expenseOrder.html?oid=FYD-2001-0002&fromCorp=true',
      button: '审核',
      change: () => Object.assign(expense, { price: 1265 }),
      state: () => expense.statusCode,
    },
    {
      page: 'pages/rebateOrderInfo.html?oid=FL-2001-8007',
      button: '审核',
      isAsked: true,
      change: () => Object.assign(rebate, { fRebateMoney: 12_000 }),
      state: () => rebate.isAudited,
    },
    {
      page: `corpPages/withdrawalOrderInfo.html?oid=${withdrawal.withdrawalNo}`,
      button: '审核',
      isAsked: true,
      change: () => Object.assign(withdrawal, { amount: 99_999 }),
      state: () => withdrawal.statusCode,
    },
    {
      page: 'pages/deliveryInfo.html?oid=FHDD-2001-0004&fromCorp=true',
      button: '审核',
      isAsked: true,
      change: () => Object.assign(delivery.oDeliveryDetails[0]!, { iSendQuantity: 96 }),
      state: () => delivery.cStatusCode,
    },
    // As many pieces as before, but of other goods.
    {
      page: `pages/signInInfo.html?oid=${note.receiveNoteNo}`,
      button: '审核',
      change: () => swap(note.receivingNoteDetails, 'receiveQuantity'),
      state: () => note.statusCode,
    },
    {
      person: dealer,
      page: 'pages/deliveryInfo.html?oid=FHDD-2001-0003',
      button: '确认收货',
      isAsked: true,
      change: () => swap(sent.oDeliveryDetails, 'iSendQuantity'),
      state: () => sent.cStatusCode,
    },
    {
      page: 'pages/orderCancelInfo.html?oid=THD-2001-0005&fromCorp=true',
      button: '审核',
      // The quantity stays and the product changes, so comparing amounts alone wouldn't be enough.
      change: () => Object.assign(saleReturn.oSaleReturnDetails[0]!, { iSKUId: 201 }),
      state: () => saleReturn.cSaleReturnStatus,
    },
    {
      page: 'pages/orderDetail.html?oid=XSDD-2001-0004',
      button: '确认订单',
      change: () => swap(submitted.oOrderDetails, 'iQuantity'),
      state: () => submitted.cStatusCode,
    },
    {
      page: 'pages/rebateOrderInfo.html?oid=FL-2001-8004',
      button: '审核',
      isAsked: true,
      change: () => swap(goodsRebate.lsRebateReturnProducts!, 'iQuantity'),
      state: () => goodsRebate.isAudited,
    },
    {
      person: dealer,
      page: 'pages/ordersList.html',
      button: '提交',
      // Agreed to in the list itself, so here the row is what the dealer has read.
      change: () => Object.assign(order, { fPayMoney: 99_999 }),
      state: () => order.cStatusCode,
    },
  ];
  // `page` is an address in this loop; the browser page is `person`.
  for (const { person = manager, page, query, button, isAsked, change, state } of cases) {
    const agree = async () => {
      await tap(person, button);
      if (isAsked) await answer(person, '确定');
    };
    const offered = current(person).getByRole('button', { name: button, exact: true });
    await open(person, page, query);
    // The document must be on display with its old content before it changes, or there would be
    // nothing outdated to agree to.
    await offered.waitFor();
    const before = state();
    change();
    await agree();
    await toast(person).getByText('单据已有变化').waitFor();
    // The first attempt must be refused and leave the status as it was.
    expect(state()).toBe(before);
    // After the refusal the new content counts as read, so the same taps now succeed without the
    // page being opened again.
    await agree();
    await offered.waitFor({ state: 'detached' });
    expect(state()).not.toBe(before);
  }
});
