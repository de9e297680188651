/*
 * Takes orders through their life in the browser: submitting, confirming, refusing, delivering,
 * closing, paying and returning. The tests often change the server's `world` behind the page's
 * back, or use a second user, and then check that the page reports the change and reads the
 * document again. `hold`, `loseAnswer` and `world.faults` decide when and how a reply arrives,
 * which makes races between a tap and a late answer repeatable. The outcome is usually checked
 * twice, by the state and buttons on the screen and by the order in `world`. Orders from
 * `findOrder` are the server's own objects, so writing to them changes what the next reading
 * returns.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { Order } from '../records/order';
import { paymentStatus } from '../records/payment';
import { reach } from '../server/orders/orderSteps';
import { testClient } from '../server/testClient';
import type { World } from '../server/world';
import {
  answer,
  comesToRest,
  current,
  endLogins,
  hold,
  join,
  logIn,
  loseAnswer,
  open,
  openClient,
  tap,
  toast,
} from './client';

/**
 * Covers only the order page that is in front, so it stops matching as soon as another page takes
 * its place; `left` relies on that.
 */
const detail = (page: Page) => page.locator('[data-page=orderInfo].page-current');
const dialog = (page: Page) => page.locator('.layer-dialog.open');
const sheet = (page: Page) => page.locator('.layer-sheet.open');
/**
 * Returns the labels in the order of the screen without waiting, and an empty list while no button
 * is there. Callers therefore poll it.
 */
const buttons = (page: Page) => detail(page).locator('.action-bar .button').allInnerTexts();

/**
 * Hands out the live object, not a copy. A number that doesn't exist gives undefined despite the
 * declared type, and fails at its first use.
 */
const findOrder = ({ orders }: World, number: string): Order => orders.find(({ cOrderNo }) => cOrderNo === number)!;

/**
 * Waiting for the number makes sure that the order itself has been read, not merely that its page
 * was opened.
 */
async function openOrder(page: Page, number: string) {
  await open(page, `pages/orderDetail.html?oid=${number}`);
  await detail(page).getByText(number).waitFor();
}

const left = (page: Page) => detail(page).waitFor({ state: 'detached' });

test('an order runs from its submission to its end, and both sides read the same', async () => {
  const number = 'XSDD-2001-0005';
  const client = await openClient({
    user: 'dealer',
    prepare: (world) => {
      world.tenant.unitOptions[11] = { MOBILEORDERSIMPLEOPERATION: true, CREDITWORTHREMIND: 'ORDERCONTROL' };
    },
  });
  const { page: dealer, world } = client;
  const manager = await join(client, 'manager');
  // Opens the order afresh each time, so that the page shows what the server has now and not what
  // it had before the other side acted. The buttons must match completely and in order: one too
  // many fails as well.
  const reads = async (page: Page, state: string, actions: string[]) => {
    await openOrder(page, number);
    await detail(page).locator('.order-state', { hasText: state }).waitFor();
    await expect.poll(() => buttons(page)).toEqual(actions);
  };
  const leave = async (page: Page) => {
    await detail(page).locator('.navbar-link.back').click();
    await left(page);
  };

  await reads(dealer, '待提交', ['再次购买', '提交', '编辑', '删除']);
  await tap(dealer, '提交');
  // Submitting closes the page by itself. Where a step leaves it open, `leave` goes back by hand.
  await left(dealer);
  await reads(manager, '待确认', ['确认订单', '驳回', '编辑', '去付款']);
  await tap(manager, '确认订单');
  await left(manager);

  await reads(dealer, '待发货', ['再次购买', '去付款']);
  await leave(dealer);
  await reads(manager, '待发货', ['回退', '关闭', '一键发货', '去付款']);
  // A double click must send the goods once; the count of deliveries below would show a second
  // one.
  await detail(manager).getByText('一键发货').dblclick();
  await detail(manager).locator('.order-state', { hasText: '待收货' }).waitFor();
  await detail(manager).getByText('发货/收货记录(1)').click();
  // The rest of the filter's result lands in `others`, whose length must be 0. Only then does
  // `delivery` surely mean the one that the page made.
  const [delivery, ...others] = world.deliveries.filter(({ cOrderNo }) => cOrderNo === number);
  expect([delivery!.cStatusCode, others.length]).toEqual(['DELIVERING', 0]);
  await detail(manager).getByText(`发货单号：${delivery!.cDeliveryNo}`).waitFor();
  await detail(manager).getByText('弃审', { exact: true }).waitFor();
  await leave(manager);

  await reads(dealer, '待收货', ['再次购买', '查看收货单', '去付款']);
  await leave(dealer);
  // The goods are received by a request without a browser, so neither open page takes part in it.
  // `reads` then finds the new state by reading the order again.
  const atServer = testClient(client.url);
  await atServer.login('dealer');
  await atServer.post(router.HTTP_DELIVERY_TACK, { deliveryNo: delivery!.cDeliveryNo });
  await reads(dealer, '已完成', ['再次购买', '退货', '去付款']);
  await reads(manager, '已完成', ['去付款']);
});

test('of two managers with the same order, the slower one is told and sees what the other has done', async () => {
  const number = 'XSDD-2001-0004';
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const other = await join(client, 'manager');
  await openOrder(page, number);
  await openOrder(other, number);
  // Both pages have read the order as waiting before either acts; the second one's buttons are out
  // of date from the moment of the refusal.
  await expect.poll(() => buttons(page)).toEqual(['确认订单', '驳回', '编辑', '去付款']);
  await detail(page).locator('.navbar').getByText('绍兴市柯桥区百味源副食商行').waitFor();

  await tap(page, '驳回');
  await sheet(page).getByText('确定').click();
  await toast(page).getByText('请输入驳回理由').waitFor();
  // The `&` is there on purpose: sent unescaped in a query or a form body, it would end the value,
  // and the reason would arrive cut off.
  await sheet(page).getByLabel('驳回理由').fill('本月信用额度已用完 & 请先付款');
  // The second click of the pair must not turn the refusal into an error: the page still has to
  // close.
  await sheet(page).getByText('确定').dblclick();
  await left(page);
  expect(findOrder(world, number)).toMatchObject({
    cStatusCode: 'OPPOSE',
    cOpposeMemo: '本月信用额度已用完 & 请先付款',
  });

  // This page still offers 确认订单 for an order that has been refused meanwhile. The server's answer
  // has to win, and the page has to read the order again.
  await tap(other, '确认订单');
  await toast(other).getByText('订单已驳回').waitFor();
  await detail(other).locator('.order-state', { hasText: '已驳回' }).waitFor();
  // An empty list is also what `buttons` gives before anything is drawn, so the new state is
  // awaited first.
  await expect.poll(() => buttons(other)).toEqual([]);
  await detail(other).locator('.order-state').click();
  await current(other).getByText('取消原因：本月信用额度已用完 & 请先付款').waitFor();
});

test('who is refused, or left without an answer, sees also the deliveries as they are now', async () => {
  const client = await openClient({
    user: 'manager',
    prepare: (world) => {
      world.tenant.unitOptions[11] = { MOBILEORDERSIMPLEOPERATION: true };
    },
  });
  const { page, world } = client;
  await openOrder(page, 'XSDD-2001-0003');
  await detail(page).getByText('发货/收货记录(1)').click();
  const { cDeliveryNo } = world.deliveries.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0003')!;
  const colleague = testClient(client.url);
  await colleague.login('manager');
  // The colleague approves the delivery without the page knowing, which leaves its 审核 button out
  // of date.
  await colleague.post(router.HTTP_DELIVERY_CONFIRM, { cDeliveryNos: [cDeliveryNo] });
  await tap(page, '审核');
  await answer(page, '确定');
  // The refusal must refresh the open list of deliveries too, not only the order's own state.
  await detail(page).getByText('单据状态：已发货').waitFor();
  await detail(page).getByRole('button', { name: '弃审' }).waitFor();
  expect(await detail(page).getByRole('button', { name: '审核', exact: true }).count()).toBe(0);

  // Brings the order straight to the confirmed state on the server, without going through the
  // screens.
  reach(findOrder(world, 'XSDD-2001-0004'), 'CONFIRMORDER');
  await openOrder(page, 'XSDD-2001-0004');
  // The server carries out the delivery, but the page never hears of it. Declining to try again
  // must still lead to a new reading, which shows the one delivery that was made.
  await loseAnswer(page, router.HTTP_DELIVERY_BATCHDELIVERY);
  await tap(page, '一键发货');
  await answer(page, '稍后再试');
  await detail(page).getByText('发货/收货记录(1)').waitFor();
});

test('an order is confirmed once the manager has agreed to its stock, its credit and its prices', async () => {
  const number = 'XSDD-2001-0004';
  const client = await openClient({
    user: 'manager',
    // Sets up all three obstacles at once: a credit of 10 that the order exceeds, a price of 1 on
    // its first line, and the options that make both count. The stock is added later as a fault.
    prepare: (world) => {
      world.tenant.options.ORDERPRICECHECK = true;
      world.tenant.unitOptions[11] = { CREDITWORTHREMIND: 'ORDERCONTROL' };
      world.credit.lines[2001] = 10;
      findOrder(world, number).oOrderDetails[0]!.fSalePrice = 1;
    },
  });
  const { page, world } = client;
  await openOrder(page, number);
  // `isControl` comes as the text `'false'`, which JavaScript takes for true when it is tested
  // directly. Read rightly, the shortage is only a question that the manager may answer with 确定.
  world.faults.set(router.HTTP_ORDER_GETEXCEEDINVENTORYORDER, {
    answer: { code: 200, data: { isControl: 'false', isExceed: true, message: '松林记手剥山核桃库存不足' } },
  });
  await tap(page, '确认订单');
  await dialog(page).getByText('库存不足').waitFor();
  // Declining ends the whole confirmation. The next tap starts again with the stock, and only
  // after agreeing does the credit get its turn.
  await answer(page, '取消');
  await tap(page, '确认订单');
  await answer(page, '确定');
  // Credit is no question but a stop: the dialog is closed with 我知道了, and the order stays
  // submitted.
  await dialog(page).getByText('不能提交该订单').waitFor();
  await answer(page, '我知道了');
  expect(findOrder(world, number).cStatusCode).toBe('SUBMITORDER');

  world.credit.lines[2001] = 1_000_000;
  world.faults.clear();
  await detail(page).locator('.navbar-link.back').click();
  await left(page);
  await openOrder(page, number);
  // The dealer changes it while the manager reads.
  findOrder(world, number).fPayMoney = 597;
  // The amount on the screen is no longer the server's, so this tap must confirm nothing. The page
  // shows 597.00 instead, and the manager has to tap again, now knowing the new amount.
  await tap(page, '确认订单');
  await toast(page).getByText('单据已有变化').waitFor();
  await detail(page).locator('.order-sum').getByText('597.00').waitFor();
  expect(findOrder(world, number).cStatusCode).toBe('SUBMITORDER');
  await tap(page, '确认订单');
  // With stock and credit out of the way, only the price of 1 still calls for a question.
  await dialog(page).getByText('是否继续确认订单？').waitFor();
  await answer(page, '确认订单');
  await left(page);
  expect(findOrder(world, number)).toMatchObject({ cStatusCode: 'CONFIRMORDER', cNextStatus: 'DELIVERGOODS' });
});

test('an order from several suppliers is confirmed within the credit of its customer, or of each supplier', async () => {
  const number = 'XSDD-2001-0004';
  const client = await openClient({
    user: 'manager',
    prepare: ({ orders, credit }) => {
      // Two suppliers share the order, so it carries groups and has no `bizId` of its own.
      const oOrderBizGroups = [11, 12].map((bizId) => ({ bizId, bizName: `供应商${bizId}` }));
      const order = orders.find(({ cOrderNo }) => cOrderNo === number)!;
      Object.assign(order, { bizId: null, bBizs: true, oOrderBizGroups });
      // Gives the other orders to another customer, so that this one alone weighs on the credit of
      // 2001. With an amount of 100 the line is 150: the order fits if it is counted once, but
      // would be refused if it were counted on top of itself, as 200.
      for (const other of orders) if (other !== order) other.iAgentId = 2002;
      // Once the order counts, less than its amount is left.
      credit.lines[2001] = 1.5 * Number(order.fPayMoney);
    },
  });
  const { page, world } = client;
  const order = findOrder(world, number);
  await openOrder(page, number);
  const asked = page.waitForRequest(/creditCtrlUse/);
  await tap(page, '确认订单');
  // `get` returns null only if the parameter is absent: for an order from several suppliers no
  // single one may be named, not even by an empty value.
  expect(new URL((await asked).url()).searchParams.get('bizId')).toBeNull();
  await left(page);
  expect(order.cStatusCode).toBe('CONFIRMORDER');

  // Puts the same order back to waiting for confirmation, so that the second half differs from the
  // first only in the credit.
  Object.assign(order, { cStatusCode: 'SUBMITORDER', cNextStatus: 'CONFIRMORDER' });
  world.credit.lines[2001] = 10;
  await openOrder(page, number);
  await tap(page, '确认订单');
  await dialog(page).getByText('不能提交该订单').waitFor();
});

test('a customer reads what is due, leaves a memo, and sends the order that he had kept', async () => {
  const number = 'XSDD-2001-0005';
  const client = await openClient({
    user: 'dealer',
    prepare: (world) => {
      findOrder(world, number).presaleId = 701;
    },
  });
  const { page, world } = client;
  await openOrder(page, number);
  await detail(page).getByText('前支付订单金额的30%').waitFor();
  const memo = detail(page).getByLabel('给商家留言');
  // Nothing has been typed yet, so nothing may be sent, and the customer is told so.
  await tap(page, '确定');
  await toast(page).getByText('您好像没输入留言信息～').waitFor();
  // The field takes 255 characters. Of these 300 the last 45 are dropped, which leaves 0 to type
  // and 255 in the stored memo.
  await memo.fill('好'.repeat(300));
  await detail(page).getByText('您还能输入0个字符').waitFor();
  // The login ends while the memo stands in the field. After logging in and opening the order
  // again the counter still reads 0, so the text has outlived the login.
  await endLogins(client);
  await tap(page, '确定');
  await logIn(client, 'dealer');
  await openOrder(page, number);
  await detail(page).getByText('您还能输入0个字符').waitFor();
  // The reply to the first sending gets lost, and the customer taps again. The server must end up
  // with one memo, not two, which the array comparison below checks by its length.
  await loseAnswer(page, router.HTTP_ORDER_ADDORDERMEMO);
  await tap(page, '确定');
  await answer(page, '稍后再试');
  await tap(page, '确定');
  await detail(page).getByText('留言(1)').waitFor();
  expect(findOrder(world, number).oOrderMemos).toMatchObject([{ cRemark: '好'.repeat(255) }]);

  await tap(page, '提交');
  await left(page);
  expect(findOrder(world, number)).toMatchObject({ cStatusCode: 'SUBMITORDER', cNextStatus: 'CONFIRMORDER' });
});

test('what stands in the field for a memo goes out once the order has, and stays there if the server refuses it', async () => {
  const number = 'XSDD-2001-0005';
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const order = findOrder(world, number);
  // Reads the memos at the time of the call; `submitAndLeave` puts a new array in their place,
  // which a value taken once would miss.
  const said = () => order.oOrderMemos?.map(({ cRemark }) => cRemark);
  const row = current(page).locator('.document', { hasText: number });
  const memo = (of: Page) => detail(of).getByLabel('给商家留言');
  await open(page, 'pages/ordersList.html');
  await row.getByText('待提交').waitFor();
  // Only the memo is refused. The submission itself goes through, so the two outcomes can be told
  // apart.
  world.faults.set(router.HTTP_ORDER_ADDORDERMEMO, { answer: { code: 999, message: '留言暂时不能保存' } });
  await openOrder(page, number);
  await memo(page).fill('周五之前送到');
  await tap(page, '提交');
  await toast(page).getByText('留言暂时不能保存').waitFor();
  await detail(page).locator('.order-state', { hasText: '待确认' }).waitFor();
  await expect.poll(() => buttons(page)).toEqual(['再次购买', '编辑', '删除', '去付款']);
  // The text is still in the field and the server has none of it: the customer can send it again
  // without typing.
  expect([await memo(page).inputValue(), said()]).toEqual(['周五之前送到', []]);

  await tap(page, '返回');
  /** He leaves while the order is on its way. */
  const submitAndLeave = async () => {
    // Starts each run alike: the order is unsent and has no memos, whatever an earlier run left
    // behind.
    reach(order, 'SAVEORDER');
    order.oOrderMemos = [];
    await openOrder(page, number);
    await memo(page).fill('周五之前送到');
    // Keeps the submission waiting until the caller releases it, which lets him act while it is
    // under way.
    const submission = await hold(page, router.HTTP_ORDER_AGENTSUBMITORDERFORSECONDUSER);
    await tap(page, '提交');
    await submission.asked;
    await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
    // The list must still show the old state here, or the later change could not be put down to
    // the released reply.
    await row.getByText('待提交').waitFor();
    return submission;
  };
  // The page of the order is gone when the reply comes, yet the row in the list has to change by
  // itself.
  (await submitAndLeave()).release();
  await row.getByText('待确认').waitFor();

  world.faults.clear();
  const manager = await join(client, 'manager');
  const short = { code: 200, data: { isControl: 'false', isExceed: true, message: '库存不足' } };
  world.faults.set(router.HTTP_ORDER_GETEXCEEDINVENTORYORDER, { answer: short });
  await openOrder(manager, number);
  await memo(manager).fill('周五发货');
  await tap(manager, '确认订单');
  // Declining the question must hold the memo back as well. It is checked at the second question,
  // when the first attempt has long ended, and goes out only with the confirmed order.
  await answer(manager, '取消');
  await tap(manager, '确认订单');
  await dialog(manager).getByText('库存不足').waitFor();
  expect(said()).toEqual([]);
  await answer(manager, '确定');
  await left(manager);
  expect([order.cStatusCode, said()]).toEqual(['CONFIRMORDER', ['周五发货']]);

  // Here a new text is begun on a reopened page while the old submission still runs. The old memo
  // must be sent when that ends, without emptying the field that now holds 还没写完.
  const submission = await submitAndLeave();
  await openOrder(page, number);
  await memo(page).fill('还没写完');
  submission.release();
  await expect.poll(said).toEqual(['周五之前送到']);
  // Clearing the field too late would go unnoticed if it were read at once, so the page is given
  // time to finish.
  await comesToRest(page);
  expect(await memo(page).inputValue()).toBe('还没写完');
});

test('a manager closes a line that can’t be delivered, opens it again, and leads the order back', async () => {
  const number = 'XSDD-2001-0003';
  const client = await openClient({
    user: 'manager',
    prepare: (world) => {
      // This order normally comes with a delivery; without it, closing and leading back start from
      // an order of which nothing was sent.
      world.deliveries = [];
    },
  });
  const { page, world } = client;
  const order = findOrder(world, number);
  await openOrder(page, number);
  const row = detail(page).locator('.line-entry').first();
  const reason = sheet(page).getByLabel('关闭原因');
  await row.getByText('关闭', { exact: true }).click();
  await reason.fill('本批次已售罄');
  // Closes the sheet by its own button, so the reason typed so far is neither sent nor lost.
  // `exact` is needed, since 关闭 is also part of the label 关闭原因.
  await sheet(page).getByLabel('关闭', { exact: true }).click();
  // It says nothing of the whole order.
  await detail(page).locator('.action-bar').getByText('关闭', { exact: true }).click();
  expect(await reason.inputValue()).toBe('');
  await sheet(page).getByLabel('关闭', { exact: true }).click();
  await row.getByText('关闭', { exact: true }).click();
  // The reason is kept for the line that it was typed for: the sheet for the whole order was
  // empty, and the line's sheet has its text again.
  expect(await reason.inputValue()).toBe('本批次已售罄');
  await sheet(page).getByText('确定').click();
  await row.getByText('已关闭').waitFor();
  // Nothing else was ordered.
  expect(order.cNextStatusName).toBe('已关闭');

  await row.getByText('打开', { exact: true }).click();
  await answer(page, '确定');
  await row.getByText('已关闭').waitFor({ state: 'detached' });
  await tap(page, '回退');
  await left(page);
  // The newest record stands first. The empty objects match anything, but the number of entries
  // counts: leading back and opening again were each recorded once, on top of three others.
  expect(order).toMatchObject({
    cNextStatus: 'CONFIRMORDER',
    oStatusRecord: [{ cName: '已回退' }, { cName: '已打开' }, {}, {}, {}],
  });

  await openOrder(page, number);
  // Notes the dates in the order in which their requests finish, which shows whether one overtook
  // the other.
  const arrived: string[] = [];
  page.on('requestfinished', (request) => {
    if (request.url().includes('modifySendDate')) arrived.push(request.postDataJSON().dSendDate);
  });
  const first = await hold(page, router.HTTP_ORDER_MODIFYSENDDATE);
  await detail(page).locator('input[type=date]').fill('2099-01-05');
  await first.asked;
  // Chosen while the first date is still held. If the two ran side by side, the second could
  // finish first, and the older date would be the last to reach the server.
  await detail(page).locator('input[type=date]').fill('2099-01-06');
  // Leaves enough time for a request that doesn't wait its turn to overtake the first.
  await page.waitForTimeout(300);
  first.release();
  await expect.poll(() => arrived).toEqual(['2099-01-05', '2099-01-06']);
  await detail(page).getByText('2099-01-06').waitFor();
  expect(order.dSendDate).toBe('2099-01-06');
  await loseAnswer(page, router.HTTP_ORDER_MODIFYSENDDATE);
  // The order comes late: the user goes on without it.
  const reading = `**/${router.HTTP_ORDER_GETDETAILFLOW}?*`;
  const come = page.waitForResponse(reading);
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Fetches the order at once but hands it over only after `released`. The page thus receives a
  // reading from before the last change, and only once, since `times` is 1.
  await page.route(
    reading,
    async (route) => {
      const response = await route.fetch();
      await released;
      await route.fulfill({ response });
    },
    { times: 1 },
  );
  await detail(page).locator('input[type=date]').fill('2099-01-07');
  await answer(page, '稍后再试');
  // The page must be usable again although the reading is still outstanding; otherwise the next
  // date could not be entered.
  await page.locator('.busy').waitFor({ state: 'detached' });
  await detail(page).locator('input[type=date]').fill('2099-01-08');
  await expect.poll(() => order.dSendDate).toBe('2099-01-08');
  release();
  await come;
  // The late reading knows nothing of 2099-01-08. After a moment to take effect, it must not have
  // put the older date back on the screen.
  await page.waitForTimeout(300);
  await detail(page).getByText('2099-01-08').waitFor();
  await tap(page, '展开更多');
  await detail(page).getByText('已回退').click();
  await current(page).locator('.timeline-step.current', { hasText: '已回退' }).waitFor();
});

test('a terminal prints what one tap sends, and one tap takes what was paid', async () => {
  const number = 'XSDD-2001-0004';
  const client = await openClient({
    path: '/?host=pos',
    user: 'manager',
    settings: { runtime: { isShowPrint: true } },
    prepare: (world) => {
      world.tenant.unitOptions[11] = { MOBILEORDERSIMPLEOPERATION: true };
      reach(findOrder(world, number), 'CONFIRMORDER');
    },
  });
  const { page, world } = client;
  // A part of this order was sent before: that receipt is not the one he waits for.
  await openOrder(page, 'XSDD-2001-0003');
  await detail(page).getByText('发货/收货记录(1)').waitFor();
  // The server doesn't answer when asked for the order's deliveries, so the page can't learn the
  // number of the new one. It must say so, and must not print the earlier delivery instead.
  world.faults.set(router.HTTP_DELIVERY_GETDELIVERYLISTBYORDER, { silent: true });
  await tap(page, '一键发货');
  await answer(page, '知道了');
  world.faults.clear();
  await tap(page, '返回');
  await left(page);

  await openOrder(page, number);
  const receipt = world.payments.vouchers.find(({ cOrderNo }) => cOrderNo === number)!;
  expect(receipt.iPayMentStatusCode).toBe(paymentStatus.waiting);
  await detail(page).getByText('更多', { exact: true }).last().click();
  // Reading the order again now takes half a second, so the tap on 一键发货 below falls into that time
  // and has to take effect all the same.
  world.faults.set(router.HTTP_ORDER_GETDETAILFLOW, { delay: 500 });
  await page.getByRole('menuitem', { name: '一键收款' }).click();
  await toast(page).getByText('收款成功').waitFor();
  expect(receipt.iPayMentStatusCode).toBe(paymentStatus.confirmed);

  // Not a tap gets lost while the order is read again.
  await tap(page, '一键发货');
  await left(page);
  await page.getByRole('img', { name: number }).waitFor();
  // Comparing the whole list shows that only the newest delivery was printed: nothing from the
  // first order, and nothing twice.
  expect(world.printing.printed).toEqual([world.deliveries.at(-1)!.cDeliveryNo]);
});

test('who acts on a document that somebody else has deleted finds it gone, but not one whose server is busy', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await openOrder(page, 'XSDD-2001-0005');
  const busy = { answer: { code: 999, message: '系统繁忙，请稍后再试' } };
  world.faults.set(router.HTTP_ORDER_AGENTSUBMITORDERFORSECONDUSER, busy);
  // Both the submission and the reading after it fail. The page can then only say that the server
  // is busy and offer to load again; it must not claim that the order is gone.
  world.faults.set(router.HTTP_ORDER_GETDETAILFLOW, busy);
  await tap(page, '提交');
  await detail(page).getByText('系统繁忙').waitFor();
  world.faults.clear();
  await tap(page, '重新加载');
  await detail(page).getByText('XSDD-2001-0005').waitFor();
  // Now the order is really deleted while the page still shows it, so the same tap has to end in
  // 单据不存在 and without buttons.
  world.orders.splice(world.orders.indexOf(findOrder(world, 'XSDD-2001-0005')), 1);
  await tap(page, '提交');
  await detail(page).getByText('单据不存在').waitFor();
  await expect.poll(() => buttons(page)).toEqual([]);

  await open(page, 'pages/orderCancelInfo.html?oid=THD-2001-0004');
  await current(page).getByText('THD-2001-0004').waitFor();
  // Empties the server's array in place. The return that the page shows is gone when 退货 is tapped.
  world.returns.splice(0);
  await tap(page, '退货');
  await current(page).getByText('单据不存在').waitFor();
  expect(await current(page).locator('.action-bar').count()).toBe(0);
});

test('a tap right after a refusal counts, even if the document is never read again', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const number = 'SK-2001-0005';
  const voucher = world.payments.vouchers.find(({ cPayNo }) => cPayNo === number)!;
  await open(page, `pages/orderStatus-pay.html?cPayNo=${number}&fromCorp=true`);
  await current(page).getByText('弃审').waitFor();
  world.faults.set(router.HTTP_PAYMENT_BACK, { answer: { code: 999, message: '系统繁忙，请稍后再试' } });
  // After a refusal the page reads the payment again, and that reply is a minute away. The next
  // tap must not wait for it.
  world.faults.set(router.HTTP_PAYMENT_GETPAYMENTDETAIL, { delay: 60_000 });
  await tap(page, '弃审');
  await toast(page).getByText('系统繁忙').waitFor();
  // Lifts the refusal alone. `clear()` would also remove the delay, and the second tap would no
  // longer happen during the reading.
  world.faults.delete(router.HTTP_PAYMENT_BACK);
  await tap(page, '弃审');
  await expect.poll(() => voucher.iPayMentStatusCode).toBe(paymentStatus.waiting);
});

test('who comes back to an order reads what has become of it meanwhile', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  // Names the page expected in front, so a step fails if going back or forward ended on another
  // one.
  const on = (name: string) => page.locator(`[data-page=${name}].page-current`);
  const goBack = () => current(page).locator('.navbar-link.back').click();
  const row = on('orderLists').locator('.document', { hasText: 'XSDD-2001-0002' });
  await open(page, 'pages/ordersList.html');
  await row.click();
  await detail(page).getByText('查看收货单').click();
  await on('deliveryLists').getByText('FHDD-2001-0003').click();
  await on('deliveryInfo').getByText('确认收货').click();
  await answer(page, '确定');
  await on('deliveryLists').locator('.document-state', { hasText: '已收货' }).waitFor();
  // Changes the amount while the order lies beneath the list of deliveries. 597.00 can then only
  // appear if the order is read again on coming back, and not merely marked as received.
  findOrder(world, 'XSDD-2001-0002').fPayMoney = 597;
  await goBack();
  await detail(page).locator('.order-state', { hasText: '已完成' }).waitFor();
  await detail(page).locator('.order-sum').getByText('597.00').waitFor();
  await expect.poll(() => buttons(page)).toEqual(['再次购买', '退货']);

  await tap(page, '退货');
  await on('newReturnOrder').getByLabel('退货原因').fill('临期');
  await on('newReturnOrder').getByText('确定').click();
  // With the goods returned there is nothing left to return, so the button has to go from the
  // order and, after going back, from its row in the list too.
  await detail(page).getByRole('button', { name: '退货', exact: true }).waitFor({ state: 'detached' });
  await goBack();
  await row.getByText('已完成').waitFor();
  expect(await row.getByRole('button', { name: '退货', exact: true }).count()).toBe(0);
});

/** Gives somebody else all that the first dealer has. */
function handOver({ deliveries, returns }: World, agentId: number) {
  // The owner has a different field in each kind of document: `iAgentId` in a delivery, `agent` in
  // a return.
  for (const delivery of deliveries) delivery.iAgentId = agentId;
  for (const one of returns) one.agent = agentId;
}

test('documents tell nothing of their prices to those who may not see them', async () => {
  // This user belongs to a customer that has no deliveries or returns of his own to open, so he is
  // given those of the first dealer.
  const { page } = await openClient({ user: 'hidden', prepare: (world) => handOver(world, 2002) });
  const reads = async (address: string, known: string) => {
    await open(page, `pages/${address}`);
    await current(page).getByText(known).first().waitFor();
    // Looks for an amount that doesn't start with zero, such as 1,252.00; a plain 0.00 is let
    // through. The known text is awaited before, since an empty page would pass as well.
    expect((await current(page).innerText()).match(/[1-9][\d,]*\.\d\d/g)).toBeNull();
  };
  await reads('orderDetail.html?oid=XSDD-2002-0001', '实付款：');
  await expect.poll(() => buttons(page)).toEqual(['再次购买', '编辑']);
  await reads('deliveryInfo.html?oid=FHDD-2001-0003', '实际发货金额');
  await reads('ordersList.html?selectedOrderType=saleReturnOrder', 'THD-2001-0005');
  await reads('orderCancelInfo.html?oid=THD-2001-0004', '合计金额');
});

test('an order reads well also where the server has null, a SKU that was deleted, or amounts without an end', async () => {
  const { page } = await openClient({ user: 'dealer' });
  // Changes the real reply on its way to the browser, so everything that is not overwritten below
  // stays as the server sends it.
  await page.route('**/getDetailFlow*', async (route) => {
    const reply = await (await route.fetch()).json();
    const nothing = { oSKU: null, oOrderProductApportions: null, cProductUnitName: null, lsPromotionFlags: null };
    const amounts = { fTransactionPrice: 10 / 3, fSalePayMoney: 70 / 3 };
    for (const line of reply.data.oOrderDetails) Object.assign(line, nothing, amounts);
    // The second line gets a SKU whose unit is null, one level deeper than in the other lines,
    // where the whole SKU is missing.
    reply.data.oOrderDetails[1].oSKU = { oProductAuxUnit: { oUnit: null } };
    Object.assign(reply.data, { oOrderDetailGroups: null, oStatusRecord: null, oAgent: null, oOrderStatuses: null });
    await route.fulfill({ json: reply });
  });
  await openOrder(page, 'XSDD-2001-0001');
  await tap(page, '展开更多');
  await detail(page).getByText('茶见冷萃乌龙茶').waitFor();
  const text = await detail(page).innerText();
  expect(text).not.toMatch(/null|undefined|NaN|无法显示/);
  // 10 / 3 has to read ￥3.33 and 70 / 3 ￥23.33. The pattern allows only white space after the
  // second decimal, so an amount that was not rounded fails.
  expect(text).toMatch(/￥3\.33\s*￥23\.33\s/);
  // The state still has to open its own page, although the reply had null for the list of past
  // states.
  await detail(page).getByText('订单状态').click();
  await current(page).getByText('单据日期').waitFor();
});
