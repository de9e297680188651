import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { router } from '../app/router';
import type { Order } from '../records/order';
import type { World } from '../server/world';
import { type Client, current, inClient, isUsed, logIn, newPhone, openClient, toast } from './client';

/** Somebody else on a phone of his own, at the same server. */
async function join({ url }: Client, user: string): Promise<Page> {
  const phone = await newPhone();
  onTestFinished(() => phone.close());
  await phone.addInitScript(isUsed);
  const page = await phone.newPage();
  page.setDefaultTimeout(8000);
  await page.goto(url);
  await logIn({ page }, user);
  return page;
}

const detail = (page: Page) => page.locator('[data-page=orderInfo].page-current');
const dialog = (page: Page) => page.locator('.layer-dialog.open');
const sheet = (page: Page) => page.locator('.layer-sheet.open');
const press = (page: Page, text: string) => detail(page).getByRole('button', { name: text, exact: true }).click();
const answer = (page: Page, text: string) => dialog(page).getByRole('button', { name: text, exact: true }).click();
const buttons = (page: Page) => detail(page).locator('.action-bar .button').allInnerTexts();

const findOrder = ({ orders }: World, number: string): Order => orders.find(({ cOrderNo }) => cOrderNo === number)!;

async function openOrder(page: Page, number: string) {
  await inClient(page, ({ myApp }, oid) => myApp.open(`pages/orderDetail.html?oid=${oid}`), number);
  await detail(page).getByText(number).waitFor();
}

const left = (page: Page) => detail(page).waitFor({ state: 'detached' });

test('of two managers with the same order, the slower one is told and sees what the other has done', async () => {
  const number = 'XSDD-2001-0004';
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const other = await join(client, 'manager');
  await openOrder(page, number);
  await openOrder(other, number);
  expect(await buttons(page)).toEqual(['确认订单', '驳回', '编辑', '去付款']);

  await press(page, '驳回');
  await sheet(page).getByText('确定').click();
  await toast(page).getByText('请输入驳回理由').waitFor();
  await sheet(page).getByLabel('驳回理由').fill('本月信用额度已用完 & 请先付款');
  await sheet(page).getByText('确定').dblclick();
  await left(page);
  expect(findOrder(world, number)).toMatchObject({
    cStatusCode: 'OPPOSE',
    cOpposeMemo: '本月信用额度已用完 & 请先付款',
  });

  await press(other, '确认订单');
  await toast(other).getByText('订单已驳回').waitFor();
  await detail(other).locator('.order-state', { hasText: '已驳回' }).waitFor();
  expect(await buttons(other)).toEqual([]);
  await detail(other).locator('.order-state').click();
  await current(other).getByText('取消原因：本月信用额度已用完 & 请先付款').waitFor();
});

test('an order is confirmed once the manager has agreed to its stock, its credit and its prices', async () => {
  const number = 'XSDD-2001-0004';
  const client = await openClient({
    user: 'manager',
    prepare: (world) => {
      world.tenant.options.ORDERPRICECHECK = true;
      world.tenant.unitOptions[11] = { CREDITWORTHREMIND: 'ORDERCONTROL' };
      world.credit.lines[2001] = 10;
      findOrder(world, number).oOrderDetails[0]!.fSalePrice = 1;
    },
  });
  const { page, world } = client;
  await openOrder(page, number);
  world.faults.set(router.HTTP_ORDER_GETEXCEEDINVENTORYORDER, {
    answer: { code: 200, data: { isControl: 'false', isExceed: true, message: '松林记手剥山核桃库存不足' } },
  });
  await press(page, '确认订单');
  await dialog(page).getByText('库存不足').waitFor();
  await answer(page, '取消');
  await press(page, '确认订单');
  await answer(page, '确定');
  await dialog(page).getByText('不能提交该订单').waitFor();
  await answer(page, '我知道了');
  expect(findOrder(world, number).cStatusCode).toBe('SUBMITORDER');

  world.credit.lines[2001] = 1_000_000;
  world.faults.clear();
  await detail(page).locator('.navbar-link.back').click();
  await left(page);
  await openOrder(page, number);
  await press(page, '确认订单');
  await dialog(page).getByText('是否继续确认订单？').waitFor();
  await answer(page, '确认订单');
  await left(page);
  expect(findOrder(world, number)).toMatchObject({ cStatusCode: 'CONFIRMORDER', cNextStatus: 'DELIVERGOODS' });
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
  await press(page, '确定');
  await toast(page).getByText('您好像没输入留言信息～').waitFor();
  await memo.fill('好'.repeat(300));
  await detail(page).getByText('您还能输入0个字符').waitFor();
  await press(page, '确定');
  await detail(page).getByText('留言(1)').waitFor();
  expect(findOrder(world, number).oOrderMemos).toMatchObject([{ cRemark: '好'.repeat(255) }]);

  await press(page, '提交');
  await left(page);
  expect(findOrder(world, number)).toMatchObject({ cStatusCode: 'SUBMITORDER', cNextStatus: 'CONFIRMORDER' });
});

test('a manager closes a line that can’t be delivered, opens it again, and leads the order back', async () => {
  const number = 'XSDD-2001-0003';
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const order = findOrder(world, number);
  await openOrder(page, number);
  const row = detail(page).locator('.line-entry').first();
  await row.getByText('关闭', { exact: true }).click();
  await sheet(page).getByLabel('关闭原因').fill('本批次已售罄');
  await sheet(page).getByText('确定').click();
  await row.getByText('已关闭').waitFor();
  // Nothing else was ordered.
  expect(order.cNextStatusName).toBe('已关闭');

  await row.getByText('打开', { exact: true }).click();
  await answer(page, '确定');
  await row.getByText('已关闭').waitFor({ state: 'detached' });
  await press(page, '回退');
  await left(page);
  expect(order).toMatchObject({
    cNextStatus: 'CONFIRMORDER',
    oStatusRecord: [{ cName: '已回退' }, { cName: '已打开' }, {}, {}, {}],
  });

  await openOrder(page, number);
  await detail(page).locator('input[type=date]').fill('2099-01-05');
  await toast(page).getByText('更改成功').waitFor();
  expect(order.dSendDate).toBe('2099-01-05');
});
