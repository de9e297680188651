import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { moneyOf } from '../server/payments/ledger';
import type { World } from '../server/world';
import { current, inClient, openClient, toast } from './client';

/** 1252 to pay, of which 200 wait for the supplier's word. */
const orderNo = 'XSDD-2001-0004';

const openPayment = (page: Page, query = `orderNo=${orderNo}&bizId=11&orgId=110`) =>
  inClient(page, ({ myApp }, address) => myApp.open(address), `pages/newpaybill.html?${query}`);

const tap = (page: Page, name: string) => current(page).getByRole('button', { name, exact: true }).click();

/** What the customer has paid since the start. */
const newVouchers = ({ payments }: World, before: number) => payments.vouchers.slice(before);

const provider = (page: Page) => page.frameLocator('#popup-frame');

test('an order is paid at the provider, begun anew after it was cancelled there', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const before = world.payments.vouchers.length;
  await openPayment(page);
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  await tap(page, '提交');
  await provider(page).getByText('￥1052.00').waitFor();
  await provider(page).getByRole('button', { name: '取消付款' }).click();
  await page.locator('#popup-frame').waitFor({ state: 'detached' });
  expect(moneyOf(world, orderNo).status).toBe('CONFIRMPAYMENT');

  await tap(page, '提交');
  await provider(page).getByRole('button', { name: '确认付款' }).click();
  await toast(page).getByText('支付成功').waitFor();
  expect(newVouchers(world, before)).toMatchObject([{ iAmount: 1052, iPayMentStatusCode: 2 }]);
  expect(moneyOf(world, orderNo)).toMatchObject({ paid: 1052, unpaid: 0 });
});
