import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { moneyOf } from '../server/payments/ledger';
import { current, inClient, openClient, toast } from './client';

/** 1252 to pay, of which a transfer of 200 waits for the supplier's word. */
const orderNo = 'XSDD-2001-0004';

async function tap(page: Page, name: string | RegExp) {
  // Playwright takes aim at where a button stood while its page slid in.
  await page.locator('.router-transition').waitFor({ state: 'detached' });
  await current(page).getByRole('button', { name }).click();
}

test('a manager confirms a transfer, takes that back and refuses it', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const openVoucher = async () => {
    await tap(page, /支付单号：SK-2001-0010/);
    await current(page).getByText('收款单详情').waitFor();
  };
  const back = () => page.locator('[data-page=OrderStatusPay]').waitFor({ state: 'detached' });
  await inClient(page, ({ myApp }, no) => myApp.open(`pages/orderDetail.html?oid=${no}`), orderNo);
  await tap(page, /收款记录/);

  await openVoucher();
  world.faults.set(router.HTTP_PAYMENT_CONFIRM, { answer: { code: 999, message: '账期已关闭' } });
  await tap(page, '确认收款');
  await toast(page).getByText('账期已关闭').waitFor();
  world.faults.clear();
  await current(page).getByRole('button', { name: '确认收款' }).dblclick();
  await toast(page).getByText('确认成功!').waitFor();
  await back();
  expect(moneyOf(world, orderNo)).toMatchObject({ paid: 200, unconfirmed: 0 });

  await openVoucher();
  await tap(page, '弃审');
  await toast(page).getByText('弃审成功').waitFor();
  await back();
  expect(moneyOf(world, orderNo)).toMatchObject({ paid: 0, unconfirmed: 200 });

  await openVoucher();
  await tap(page, '驳回');
  const sheet = page.locator('.sheet');
  await sheet.getByRole('button', { name: '确定' }).click();
  await toast(page).getByText('请输入驳回理由').waitFor();
  await sheet.getByRole('textbox').fill('未查到该笔到账');
  await sheet.getByRole('button', { name: '确定' }).click();
  await toast(page).getByText('驳回成功').waitFor();
  await back();
  await openVoucher();
  await current(page).getByText('未查到该笔到账').waitFor();
  expect(moneyOf(world, orderNo)).toMatchObject({ paid: 0, unconfirmed: 0, unpaid: 1252 });
});
