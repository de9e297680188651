import { expect, test } from 'vitest';
import { current, logIn, openClient, toast } from './client';

test('a new device sees the welcome slides once, then the login', async () => {
  const { page } = await openClient({ newDevice: true });
  await page.getByText('跳过').click();
  await page.waitForSelector('#mylogin');
  await page.reload();
  await page.waitForSelector('#mylogin');
  expect(await page.getByText('跳过').count()).toBe(0);
});

test('wrong input is told and changes nothing', async () => {
  const client = await openClient();
  const { page } = client;
  await page.click('.login-button');
  await toast(page).getByText('请输入用户名').waitFor();
  await page.fill('[name=key]', 'dealer');
  await page.click('.login-button');
  await toast(page).getByText('请输入密码').waitFor();
  await page.fill('[name=password]', 'wrong');
  await page.click('.login-button');
  await page.locator('.toast.error').waitFor();
  expect(await page.evaluate(() => localStorage.getItem('qztoken'))).toBeNull();
  expect(await page.inputValue('[name=key]')).toBe('dealer');
});

test('a login lasts over a restart and ends with nothing left behind', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page } = client;
  await current(page).getByText('首页').waitFor();
  await page.reload();
  await current(page).getByText('首页').waitFor();
  expect(await page.locator('#mylogin').count()).toBe(0);
});
