/*
 * Drives the client through expense orders, refunds, rebates and the bill, and checks both the
 * screen and the records in the server's world. Each test opens a client and works on the `world`
 * that comes with it; `join` adds a second user to the same one. Refusals are planted in
 * `world.faults` and must be cleared before the step that should succeed, while lost or late
 * answers are made by routes in the browser or by `hold`.
 */
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { balanceOf, moneyOf } from '../server/payments/ledger';
import type { World } from '../server/world';
import { agree, answer, current, hold, join, open, openClient, tap, toast } from './client';

/**
 * The id that a new expense order must carry once its customer is chosen by name; balances and
 * bill rows are counted for it too.
 */
const grocer = 2001;

const choose = async (page: Page, field: RegExp, name: string) => {
  await tap(page, field);
  await current(page).getByText(name).click();
};

test('an expense order is written with a file, paid by its customer and audited', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  // Everything from this index on was added by the test.
  const before = world.expenseOrders.length;
  await open(page, 'pages/expenseOrder.html?state=add');
  await tap(page, '保存');
  await toast(page).getByText('请选择客户').waitFor();
  await choose(page, /客户名称/, '绍兴市柯桥区百味源副食商行');
  await choose(page, /费用类型/, '促销费');
  // Full-width digits, a Chinese full stop and a third decimal: the stored price must be the
  // number 120.5.
  await current(page).getByLabel('金额').fill('１２０。505');
  await choose(page, /业务员/, '林晓燕');
  const file = { name: '堆头照片.png', mimeType: 'image/png', buffer: Buffer.from('x') };
  await current(page).locator('input[type=file]').setInputFiles(file);
  // The form is saved only after the file shows in the count, so the stored order can be expected
  // to have it.
  await current(page).getByText('附件(1)').waitFor();

  // The server refuses once. Nothing is filled in again before the next save, so the form must
  // keep its input and its file.
  world.faults.set(router.HTTP_EXPENSEORDER_ADD, { answer: { code: 999, message: '账期已关闭' } });
  await tap(page, '保存');
  await toast(page).getByText('账期已关闭').waitFor();
  world.faults.clear();
  // A double click must store one order. The comparison below needs an array of exactly one, which
  // also proves that the refused save stored nothing.
  await current(page).getByRole('button', { name: '保存' }).dblclick();
  await toast(page).getByText('保存成功!').waitFor();
  expect(world.expenseOrders.slice(before)).toMatchObject([
    {
      agentId: grocer,
      price: 120.5,
      statusCode: 'NOTCONFIRM',
      corpContactUserName: '林晓燕',
      attachments: [{ originalName: file.name }],
    },
  ]);
  const { expenseOrderNo } = world.expenseOrders.at(-1)!;

  const dealer = await join(client, 'dealer');
  await open(dealer, `pages/expenseOrder.html?oid=${expenseOrderNo}`);
  await current(dealer).getByText('尚未支付：￥120.50').waitFor();
  await tap(dealer, '付款');
  await tap(dealer, '余额支付');
  await tap(dealer, '确定');
  await tap(dealer, '提交');
  // Nothing is left to pay: the screen below says so without being opened again.
  await current(dealer).getByText('尚未支付：￥0.00').waitFor();
  // `exact` keeps longer button names that contain 付款 from being counted. `count` does not wait,
  // so the line above has to see the new amount first.
  expect(await current(dealer).getByRole('button', { name: '付款', exact: true }).count()).toBe(0);
  expect(moneyOf(world, expenseOrderNo).status).toBe('FINISHPAYMENT');

  // Back to the manager, whose audit turns the status from NOTCONFIRM into ENDCONFIRM.
  await open(page, `pages/expenseOrder.html?oid=${expenseOrderNo}&fromCorp=true`);
  await tap(page, '审核');
  await toast(page).getByText('审核通过！').waitFor();
  expect(world.expenseOrders.at(-1)!.statusCode).toBe('ENDCONFIRM');
});

// Both rows end the same way for the server, which has the order, but differ in what the client
// gets: no answer at all, or one with code 500.
test.each([
  ['got lost', '稍后再试', (route: Route) => route.abort()],
  ['was an error', '', (route: Route) => route.fulfill({ json: { code: 500, message: 'timeout' } })],
])('an expense order whose answer %s is not raised a second time', async (_, button, reply) => {
  const { page, world } = await openClient({ user: 'manager' });
  const before = world.expenseOrders.length;
  await open(page, 'pages/expenseOrder.html?state=add');
  await choose(page, /客户名称/, '绍兴市柯桥区百味源副食商行');
  await choose(page, /费用类型/, '促销费');
  await current(page).getByLabel('金额').fill('88.8');
  await page.route('**/voucher/expense/expenseorder?*', async (route) => {
    // The request does reach the server, which stores the order. Only then is the answer dropped
    // or replaced, so the client can't know that it was saved.
    await route.fetch();
    await reply(route);
  });
  await tap(page, '保存');
  // A row that names a button expects a dialog and presses it; the other waits for a toast.
  if (button) await answer(page, button);
  else await toast(page).waitFor();
  // The second save must ask about the earlier order instead of sending another. The route is
  // still in place, so a second request would store a second order and break the count at the end.
  await tap(page, '保存');
  await page.getByText('刚才的单据可能已保存为').waitFor();
  await answer(page, '取消');
  await current(page).getByText('新增费用单').waitFor({ state: 'detached' });
  expect(world.expenseOrders.length).toBe(before + 1);
});

test('the next expense order begins empty, and a stored one loses the file that was deleted', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  await open(page, 'pages/expenseOrder.html?state=add');
  await choose(page, /客户名称/, '绍兴市柯桥区百味源副食商行');
  // Leaves a customer and an amount behind in a form that is given up. The next form must have
  // neither: saving asks for the customer, and the amount is empty.
  await current(page).getByLabel('金额').fill('0');
  await tap(page, '返回');
  await open(page, 'pages/expenseOrder.html?state=add');
  await tap(page, '保存');
  await toast(page).getByText('请选择客户').waitFor();
  expect(await current(page).getByLabel('金额').inputValue()).toBe('');
  await tap(page, '返回');

  await open(page, 'pages/expenseOrder.html?oid=FYD-2001-0002');
  await tap(page, '编辑');
  // The customer of a stored order is fixed, so tapping the field gives a message instead of a
  // choice.
  await tap(page, /客户名称/);
  await toast(page).getByText('客户信息不可变更').waitFor();
  const file = { name: '合同.pdf', mimeType: 'application/pdf', buffer: Buffer.from('x') };
  await current(page).locator('input[type=file]').setInputFiles(file);
  await tap(page, '保存');
  await toast(page).getByText('保存成功!').waitFor();
  // Opened again after saving, so the file deleted below is the one that came back from the
  // server, not one still held by the form.
  await open(page, 'pages/expenseOrder.html?oid=FYD-2001-0002');
  await tap(page, '编辑');
  await tap(page, /附件\(1\)/);
  await tap(page, '删除');
  await agree(page);
  await toast(page).getByText('删除成功').waitFor();
  await tap(page, '返回');
  await current(page).getByText('附件(0)').waitFor();
  // With the file gone there must still be exactly one input to add another.
  expect(await current(page).locator('input[type=file]').count()).toBe(1);
  await tap(page, '保存');
  await toast(page).getByText('保存成功!').waitFor();
  expect(world.expenseOrders.find(({ expenseOrderNo }) => expenseOrderNo === 'FYD-2001-0002')?.attachments).toEqual([]);
});

test('an expense order and its payments don’t wait for the funds of the customer', async () => {
  const { page } = await openClient({ user: 'manager' });
  // Keeps the answer about the balance back until `release`. The order has to show its amounts
  // without it and add 公司资金 once it comes.
  let funds = await hold(page, router.HTTP_PAYMENT_GETBALANCE);
  await open(page, 'pages/expenseOrder.html?oid=FYD-2001-0002');
  const amounts = current(page).getByRole('button', { name: '未付金额' });
  await amounts.waitFor();
  expect(await amounts.innerText()).not.toContain('公司资金');
  funds.release();
  await amounts.getByText('公司资金').waitFor();
  // Held again before the click, because the payments page asks for the balance itself and shows
  // `--` until it is there.
  funds = await hold(page, router.HTTP_PAYMENT_GETBALANCE);
  await amounts.click();
  await current(page).getByText('--').waitFor();
  funds.release();
  await current(page).getByText('--').waitFor({ state: 'detached' });

  // Nobody is stopped where they don't come.
  await page.route('**/getBalance*', (route) => route.abort());
  // Listened for before going back, or the failure could pass unnoticed. Waiting for it makes sure
  // that editing is tried after the balance has failed.
  const failed = page.waitForEvent('requestfailed', (request) => request.url().includes('getBalance'));
  await tap(page, '返回');
  await failed;
  await tap(page, '编辑');
  await current(page).getByLabel('备注').waitFor();
});

test('whoever may not see the price of an expense order doesn’t lose it by changing the rest', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    // The manager gets `***` in place of the price, so the form never shows him the real amount.
    prepare: ({ accounts }) => {
      const manager = accounts.find(({ user }) => user.cUserName === 'manager')!;
      manager.hiddenPrices = [{ cSettingCode: 'HIDPRICE', cFieldsCode: 'price', cReplaceValue: '***' }];
    },
  });
  await open(page, 'pages/expenseOrder.html?oid=FYD-2001-0002');
  await current(page).getByText('***').first().waitFor();
  await tap(page, '编辑');
  await current(page).getByLabel('备注').fill('二月');
  await tap(page, '保存');
  await toast(page).getByText('保存成功!').waitFor();
  const expense = world.expenseOrders.find(({ expenseOrderNo }) => expenseOrderNo === 'FYD-2001-0002');
  // Only the remark was changed. The price must still be 126.5, neither emptied nor overwritten by
  // the mask.
  expect(expense).toMatchObject({ price: 126.5, remark: '二月' });
});

test('a refund is confirmed, taken back and rejected; the balance follows', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const before = balanceOf(world, grocer);
  const refund = world.payments.vouchers.find(
    ({ cPayType, iPayMentStatusCode }) => cPayType === 'REFUND' && iPayMentStatusCode === 4,
  )!;
  // Each step opens the refund anew and so starts from its stored status.
  const show = () => open(page, `pages/refundOrderInfo.html?oid=${refund.cPayNo}`);
  await show();
  await tap(page, '审核');
  await agree(page);
  await toast(page).getByText('确认成功！').waitFor();
  // Confirming the refund adds 66 to the balance, and taking that back must give exactly the
  // earlier figure.
  expect(balanceOf(world, grocer)).toBe(before + 66);

  await show();
  await tap(page, '弃审');
  await agree(page);
  await toast(page).getByText('弃审成功！').waitFor();
  expect(balanceOf(world, grocer)).toBe(before);

  await show();
  await tap(page, '驳回');
  const sheet = page.locator('.open .sheet');
  // Without a reason the rejection is stopped, and the sheet stays open for it to be filled in.
  await sheet.getByText('确定').click();
  await toast(page).getByText('请输入驳回理由').waitFor();
  await sheet.getByRole('textbox').fill('金额与退货单不符');
  // Somebody else was faster: the screen shows what has become of it.
  refund.iPayMentStatusCode = 2;
  // The screen still believes in status 4 while the record now has 2. The server's refusal must
  // lead to a fresh look, which shows 弃审, the button of a confirmed refund.
  await sheet.getByText('确定').click();
  await toast(page).getByText('退款单状态已变化，请刷新后重试').waitFor();
  await page.locator('.open .sheet').getByLabel('关闭').click();
  await current(page).getByRole('button', { name: '弃审' }).waitFor();
});

/**
 * Uses up 80.50 of a rebate through an order. The customer then sees 599.50 left, which together
 * make 680.00.
 */
const useRebate = ({ orders }: World) => {
  const order = orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0004')!;
  order.oRebates = [{ cRebateNo: 'FL-2001-8001', cUseWayCode: 'TOPRODUCT', fOrderRebateMoney: 80.5 }];
};

test('a rebate that is partly used tells its customer what is left, and its supplier who used it', async () => {
  const client = await openClient({ user: 'dealer', prepare: useRebate });
  const { page } = client;
  await open(page, 'pages/rebate.html');
  const card = (number: string) => current(page).locator('.card', { hasText: number });
  await card('FL-2001-8001').getByText('599.50').waitFor();
  // Not yet confirmed, so its customer doesn't see it. It appears at the end, after the manager's
  // approval.
  expect(await card('FL-2001-8007').count()).toBe(0);

  const manager = await join(client, 'manager');
  await open(manager, 'pages/rebateOrderInfo.html?oid=FL-2001-8001');
  await current(manager).locator('.cell', { hasText: 'XSDD-2001-0004' }).getByText('80.50').waitFor();
  // Waits for the buttons to be drawn, because the count below doesn't wait and would also be 0 on
  // an empty page. A rebate in use can be changed but not taken back.
  await current(manager).getByRole('button', { name: '变更' }).waitFor();
  expect(await current(manager).getByRole('button', { name: '弃审' }).count()).toBe(0);

  await open(manager, 'pages/rebateOrderInfo.html?oid=FL-2001-8007');
  await tap(manager, '审核');
  await agree(manager);
  await toast(manager).getByText('确认成功').waitFor();
  await tap(page, '返回');
  await open(page, 'pages/rebate.html');
  await card('FL-2001-8007').getByText('1,200.00').first().waitFor();
});

test('the bill goes on past its first page after it was loaded again, and loses what is deleted', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: ({ payments }) => {
      const [first] = payments.vouchers;
      // Adds 18 payments with ids 100 to 117, enough to need more than one load. Each amount
      // equals its id, so ￥117.00 finds the payment with id 117.
      for (let id = 100; id < 118; id += 1) {
        payments.vouchers.push({ ...first!, id, cPayNo: `SK-${id}`, iAmount: id, iPayMentStatusCode: 4 });
      }
    },
  });
  const own = () => world.payments.vouchers.filter(({ iAgentId }) => iAgentId === grocer).length;
  const rows = current(page).locator('.cell');
  // Scrolling to the last row makes the list fetch more. This repeats until there are as many rows
  // as the world has payments for the customer, a number taken once at the start.
  const toEnd = async () => {
    await expect
      .poll(async () => {
        await rows.last().scrollIntoViewIfNeeded();
        return rows.count();
      })
      .toBe(own());
  };
  await open(page, 'pages/bill.html');
  await toEnd();
  await rows.last().click();
  await current(page).getByText('账单详情').waitFor();
  await tap(page, '返回');
  await current(page).getByText('账单', { exact: true }).waitFor();
  // The list must be able to go on again after the return, not just at the first opening.
  await toEnd();

  const before = own();
  world.faults.set(router.HTTP_PAYMENT_DEL, { answer: { code: 999, message: '支付单已处理' } });
  const remove = () => current(page).locator('.swipe-row', { hasText: '￥117.00' }).getByText('删除').click();
  await remove();
  await toast(page).getByText('支付单已处理').waitFor();
  // A refused deletion has to leave the row where it was.
  await current(page).locator('.swipe-row', { hasText: '￥117.00' }).waitFor();
  world.faults.clear();
  await remove();
  await toast(page).getByText('删除成功').waitFor();
  await expect.poll(() => rows.count()).toBe(before - 1);
  expect(world.payments.vouchers.some(({ id }) => id === 117)).toBe(false);
});
