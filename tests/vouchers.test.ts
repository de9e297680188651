import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { current, inClient, join, openClient, toast } from './client';

const open = (page: Page, address: string) => inClient(page, ({ myApp }, to) => myApp.open(to), address);

const tap = (page: Page, name: string | RegExp) =>
  current(page)
    .getByRole('button', { name, exact: typeof name === 'string' })
    .click();

async function agree(page: Page) {
  await page.locator('.dialog').getByRole('button', { name: '确定' }).click();
  await page.locator('.dialog').waitFor({ state: 'detached' });
}

test('a withdrawal is agreed to by the supplier and carried out by its customer', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const withdrawal = world.withdrawals.find(({ statusCode }) => statusCode === 0)!;
  const address = `corpPages/withdrawalOrderInfo.html?oid=${withdrawal.withdrawalNo}`;
  const customer = await join(client, 'dealer');
  await open(customer, address);
  await current(customer).getByText('待审核').first().waitFor();
  expect(await current(customer).locator('.action-bar').count()).toBe(0);

  await open(page, address);
  world.faults.set(router.HTTP_WITHDRAWAL_CONFIRM, { answer: { code: 999, message: '账户已冻结' } });
  await tap(page, '审核');
  await agree(page);
  await toast(page).getByText('账户已冻结').waitFor();
  world.faults.clear();
  await tap(page, '审核');
  await agree(page);
  await toast(page).getByText('确认成功！').waitFor();
  expect(withdrawal.statusCode).toBe(1);

  await inClient(customer, ({ myApp }) => myApp.back());
  await open(customer, address);
  await tap(customer, '提现');
  await agree(customer);
  await toast(customer).getByText('提现成功！').waitFor();
  expect(withdrawal).toMatchObject({ statusCode: 3, payName: '周雨桐' });
});
