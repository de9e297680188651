/*
 * Plays the journeys of a customer's own user through his company data, contacts, addresses and
 * profile, in a real browser against a test server. Each test gets fresh data from `openClient`,
 * so nothing carries over from one to the next. Steps go through the visible labels, while results
 * are mostly read straight from `world`, the server's own state. A fault has to be set in
 * `world.faults` before the tap whose request it should hit, and it stays in force until it is
 * cleared.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import {
  answer,
  type Client,
  current,
  endLogins,
  inClient,
  logIn,
  loseAnswer,
  open,
  openClient,
  tap,
  toast,
} from './client';

const DEALER = 2001;

const field = (page: Page, name: string) => current(page).locator(`[name=${name}]`);
/**
 * Waits for a message that came up after the last tap. One that was already there is marked old by
 * that tap, so the same text has to be shown again to count.
 */
const notice = (page: Page, text: string) => toast(page).getByText(text).waitFor();

test('a dealer corrects what his supplier keeps about him; what he did not touch stays', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: ({ customerRecords }) => {
      // The code and the name start out empty. `outSysKey` is never entered in the form, so
      // finding it after the save shows that the rest of the record was kept.
      customerRecords[DEALER] = { id: DEALER, code: '', name: '', taxNo: '913306007', outSysKey: 'ERP-2001' };
    },
  });
  await open(page, 'pages/clientInfor.html');
  await tap(page, '编辑');
  await field(page, 'name').fill('绍兴百味源食品有限公司');
  // An emptied field does not wipe what the supplier has: the record is still expected to hold
  // 913306007 after the save.
  await field(page, 'taxNo').fill('');
  await field(page, 'address').fill('轻纺城大道300号');
  await tap(page, '结算方式 请选择');
  await tap(page, '现金结算');
  await tap(page, /所在地区/);
  await tap(page, '中国');
  await page.locator('.layer.open').getByText('印度尼西亚').click();
  for (const region of ['东爪哇省', '泗水市', 'Gubeng']) await tap(page, region);
  // The first save is refused. Nothing is filled in again before the second one, so that can
  // succeed with the full data only if the form has kept every entry.
  world.faults.set(router.HTTP_AGENT_SAVEAGENTINFO, { answer: { code: 999, message: '系统繁忙' } });
  await tap(page, '保存');
  await notice(page, '系统繁忙');
  world.faults.clear();
  await tap(page, '保存');
  await notice(page, '保存客户信息成功');
  expect(world.customerRecords[DEALER]).toMatchObject({
    name: '绍兴百味源食品有限公司',
    taxNo: '913306007',
    outSysKey: 'ERP-2001',
    address: { country: '印度尼西亚', city: '泗水市', area: 'Gubeng', address: '轻纺城大道300号' },
  });
  // The payment method is missing from the comparison above. That it was saved shows only here,
  // when the page is opened afresh.
  await open(page, 'pages/clientInfor.html');
  await current(page).getByText('绍兴百味源食品有限公司').waitFor();
  await current(page).getByText('现金结算').waitFor();
});

test('who may not see amounts reads no credit, and saves the true one', async () => {
  // This user reads *** in place of the credit line. The mask must not find its way into the
  // record: after he saves another field, the line there is still 50000.
  const hidden = { cSettingCode: 'HIDPRICE', cFieldsCode: 'cusCreLine', cReplaceValue: '***' };
  const { page, world } = await openClient({
    user: 'hidden',
    prepare: ({ accounts }) => {
      accounts.find(({ user }) => user.cUserName === 'hidden')!.hiddenPrices.push(hidden);
    },
  });
  await open(page, 'pages/clientInfor.html');
  await current(page).locator('.field', { hasText: '信用额度' }).getByText('***').waitFor();
  await tap(page, '编辑');
  // Typed in full-width characters, as a Chinese keyboard may give them, and expected in the
  // record as plain 91330203MA2.
  await field(page, 'taxNo').fill('９１３３０２０３ＭＡ２');
  await tap(page, '保存');
  await notice(page, '保存客户信息成功');
  expect(world.customerRecords[2002]).toMatchObject({ taxNo: '91330203MA2', cusCreLine: 50000 });
});

test('a contact is added, made the default, changed and deleted', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  // A function, because the list has to be filtered anew after each change. It hands out the
  // server's own objects, not copies.
  const own = () => world.contacts.customers.filter(({ agentId }) => agentId === DEALER);
  const before = own().length;
  await open(page, 'pages/contacts.html');
  await tap(page, '新增联系人');
  await tap(page, '保存');
  await notice(page, '请输入姓名');
  await field(page, 'fullName').fill('诸葛晓明');
  await field(page, 'mobile').fill('139');
  await tap(page, '保存');
  await notice(page, '请输入正确的电话号码');
  await field(page, 'mobile').fill('１３９１２３４５６７８');
  // The full-width at sign and the ideographic full stop have to become @ and a plain dot, just as
  // the digits of the mobile number become ASCII.
  await field(page, 'email').fill('zhuge＠baiwei。example');
  await current(page).getByText('默认联系人').click();
  await tap(page, '保存');
  await notice(page, '保存联系人成功！');
  const added = own().at(-1)!;
  expect(added).toMatchObject({
    fullName: '诸葛晓明',
    mobile: '13912345678',
    email: 'zhuge@baiwei.example',
    countryCode: '86',
    isDefault: true,
  });
  // Written into the server's own object, so the client meets it with its next request. The edit
  // that follows must send it back or leave it alone.
  added.outSysKey = 'ERP-9';

  // Looking into the first card alone makes this a check of the order too: the new default contact
  // has to head the list.
  await current(page).locator('.card').first().getByText('诸葛晓明').click();
  await tap(page, '编辑');
  await field(page, 'position').fill('店长');
  await tap(page, '保存');
  await notice(page, '保存联系人成功！');
  expect(own().at(-1)).toMatchObject({ position: '店长', outSysKey: 'ERP-9' });

  await current(page).getByText('诸葛晓明').click();
  await tap(page, '删除联系人');
  await answer(page, '确定');
  await notice(page, '删除联系人成功！');
  expect(own()).toHaveLength(before);
});

/**
 * Ends the login under an open form and logs in again. The cart count is merely a request by which
 * the page finds out. `void` drops its promise, so the call into the page does not wait for the
 * answer.
 */
async function logInAgain(client: Client) {
  await endLogins(client);
  await inClient(client.page, ({ vn }) => void vn.rest.reloadShoppingCartCount());
  await client.page.waitForSelector('#mylogin');
  await logIn(client, 'dealer');
}

test('what was typed when the login ended is there after the next one, unless the user leaves it', async () => {
  const client = await openClient({
    user: 'dealer',
    prepare: ({ tenant }) => {
      tenant.options.ALLOWMODIFYINVOICE = true;
    },
  });
  const { page } = client;
  // Address, field and, where a name won't do, a text of its own: the bank account takes digits.
  // The other entries fall back on the default in the loop below.
  const forms = [
    ['pages/contactsNew.html', 'fullName'],
    ['pages/addr-new.html?newAddress=true', 'receiver'],
    ['pages/userBaseInfoEdit.html?fieldName=department', 'department'],
    ['pages/clientInfor.html', 'name'],
    ['pages/invoice.html', 'title'],
    ['pages/bankNew.html', 'bankAccount', '6228430129011100473'],
    ['pages/newpaybill.html?bizId=11', 'remark'],
  ] as const;
  for (const [url, name, text = '诸葛晓明'] of forms) {
    await open(page, url);
    // This page opens for reading and has its inputs only after 编辑. When it comes back with a kept
    // entry, the field is read without that tap, so it must already be in editing.
    if (name === 'name') await tap(page, '编辑');
    await field(page, name).fill(text);
    await logInAgain(client);
    await open(page, url);
    expect(await field(page, name).inputValue()).toBe(text);
    await tap(page, '返回');
    await current(page).getByText('查看全部商品').waitFor();
    await open(page, url);
    // `count` does not wait, so a field has to be there first, or an unfinished page would pass.
    // `getByText` does not see what stands in an input, which is why the value is checked as well,
    // except where the page opens for reading.
    await current(page).locator('.field').first().waitFor();
    expect(await current(page).getByText(text).count()).toBe(0);
    if (name !== 'name') expect(await field(page, name).inputValue()).toBe('');
  }
});

test('a contact whose answer got lost is not made twice unasked, and what was entered waits for who looks', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const added = () => world.contacts.customers.filter(({ fullName }) => fullName === '诸葛晓明');
  const add = () => tap(page, '新增联系人');
  await open(page, 'pages/contacts.html');
  await add();
  await field(page, 'fullName').fill('诸葛晓明');
  await field(page, 'mobile').fill('13912345678');
  world.faults.set(router.HTTP_AGENT_SAVECONTACTER, { silent: true });
  await tap(page, '保存');
  await answer(page, '稍后再试');
  world.faults.clear();
  // The outcome of the first attempt is unknown, so the form asks before it sends anything again.
  // Going back to the list sends nothing: the count of one further down leaves room just for the
  // later attempt.
  await tap(page, '保存');
  await answer(page, '返回列表查看');
  await current(page).getByText('周雨桐').waitFor();
  await add();
  expect(await field(page, 'fullName').inputValue()).toBe('诸葛晓明');

  // Now it does arrive, but the user can't know that, not even after the next login.
  await loseAnswer(page, 'orginazation/contacter');
  await tap(page, '保存');
  await answer(page, '再次提交');
  await answer(page, '稍后再试');
  await logInAgain(client);
  await open(page, 'pages/contacts.html');
  await add();
  await tap(page, '保存');
  await answer(page, '返回列表查看');
  await current(page).getByText('诸葛晓明').waitFor();
  expect(added()).toHaveLength(1);

  // A user who leaves the form that was kept for him wants none of it.
  await add();
  expect(await field(page, 'fullName').inputValue()).toBe('诸葛晓明');
  await tap(page, '返回');
  await current(page).getByText('诸葛晓明').waitFor();
  await add();
  expect(await field(page, 'fullName').inputValue()).toBe('');

  // Another request ends the login before the answer is there.
  await field(page, 'fullName').fill('诸葛晓明');
  await field(page, 'mobile').fill('13912345679');
  await page.route(
    '**/orginazation/contacter*',
    async (route) => {
      // The order makes the case. The server saves the contact first, then the login ends, then
      // the cart request lets the page notice, and only after that does the answer to the save
      // arrive.
      const response = await route.fetch();
      world.session.logins.clear();
      await inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
      await route.fulfill({ response });
    },
    { times: 1 },
  );
  await tap(page, '保存');
  await page.waitForSelector('#mylogin');
  await logIn(client, 'dealer');
  await open(page, 'pages/contacts.html');
  await add();
  await tap(page, '保存');
  await answer(page, '返回列表查看');
  // One contact from the attempt whose answer was lost, one from the attempt cut off by the login.
  // The last tap on 保存 added none.
  expect(added()).toHaveLength(2);
});

test('a new address is the default only when the user says so', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await open(page, 'pages/addr-new.html?newAddress=true');
  await field(page, 'receiver').fill('诸葛晓明');
  await field(page, 'mobile').fill('13912345678');
  await tap(page, /所在地区/);
  for (const region of ['浙江省', '杭州市', '西湖区']) await tap(page, region);
  await tap(page, '保存');
  await notice(page, '保存成功');
  expect(world.addresses.at(-1)).toMatchObject({ receiver: '诸葛晓明', isDefault: false });
});

test('an address that is saved after its user has gone back shows in the list', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await open(page, 'pages/addrList.html?edit=true');
  await current(page).getByText('编辑').first().click();
  await field(page, 'receiver').fill('诸葛晓明');
  // The answer takes a second, which leaves time to go back while the save is still under way. The
  // list is then on screen first and has to take up the new name without being opened again.
  world.faults.set(router.HTTP_BASE_SAVESHIPTOADDRESS, { delay: 1000 });
  await tap(page, '保存');
  await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await current(page).getByText('周雨桐').waitFor();
  await current(page).getByText('诸葛晓明').waitFor();
});

test('where the supplier keeps the data himself, or did not say, nothing can be changed', async () => {
  const { page } = await openClient({
    user: 'dealer',
    prepare: ({ faults }) => {
      // The question whether the customer may change his data is refused. No answer counts as a
      // no, so neither page offers a button on the right of its bar.
      faults.set(router.HTTP_AGENT_GETAGENTEVNINFO, { answer: { code: 999, message: '系统繁忙' } });
    },
  });
  for (const url of ['pages/clientInfor.html', 'pages/contacts.html']) {
    await open(page, url);
    await current(page).locator('.card').first().waitFor();
    expect(await current(page).locator('.navbar-side:last-child button').count()).toBe(0);
  }
});

test('a user changes what can be said about him', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await open(page, 'pages/userBaseInfor.html');
  await tap(page, 'QQ 添加');
  // Five digits led by a zero are refused, while the nine digits below are accepted.
  await field(page, 'qq').fill('01234');
  await tap(page, '保存');
  await notice(page, '请输入正确的QQ号');
  await field(page, 'qq').fill('123456789');
  await tap(page, '保存');
  await notice(page, '保存用户信息成功');
  await tap(page, '返回');
  await current(page).getByText('123456789').waitFor();
  expect(world.accounts.find(({ user }) => user.cUserName === 'dealer')?.user.qq).toBe('123456789');
});
