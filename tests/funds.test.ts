/*
 * Checks how a customer's invoice profiles, bank accounts and funds behave on screen and in the
 * server's world. Several tests make a record in the middle of another task and then follow it
 * into the order or payment that was being written. Others hold back, delay, refuse or empty the
 * server's answers to see that the screen neither mixes up suppliers nor loses input. Faults
 * planted in `world.faults` stay until they are cleared or replaced.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import { receive } from '../server/payments/ledger';
import { answer, current, open, openClient, tap, toast } from './client';

const DEALER = 2001;

const field = (page: Page, label: string) => current(page).locator('.field', { hasText: label });
/** One that closes is still to be seen for a moment. */
const sheet = (page: Page) => page.locator('.layer-sheet.open');
/**
 * Fails by running out of time when no such toast appears, so it needs no `expect`.
 */
const notice = (page: Page, text: string) => toast(page).getByText(text).waitFor();

async function chooseBank(page: Page, label: string, bank: string) {
  await field(page, label).click();
  await tap(page, bank);
}

/**
 * From province to city to district: each tap depends on the list that the one before has opened.
 */
async function chooseRegion(page: Page, label: string) {
  await field(page, label).click();
  for (const region of ['浙江省', '绍兴市', '柯桥区']) await tap(page, region);
}

test('an invoice profile that is made while an order is written is used on it', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: (world) => {
      // The cart is reduced to one known line, and the option lets the customer edit invoice
      // profiles.
      world.cart.lines = [];
      putInCart(world.cart, DEALER, sample.plain, 3);
      world.tenant.options.ALLOWMODIFYINVOICE = true;
    },
  });
  await page.click('[data-view=view-4]');
  await tap(page, '立即结算');
  await tap(page, '展开更多');
  await current(page).locator('.cell', { hasText: '发票信息' }).click();
  await tap(page, '新建发票');

  await tap(page, '增值税专用发票');
  await field(page, '抬头类型').click();
  // Confirms the title type as it is offered, which must be stored as `invoiceTitleType` 0.
  await sheet(page).getByRole('button', { name: '完成' }).click();
  await current(page).locator('[name=title]').fill('百味源滨海分公司');
  // The tab and the space around the number must be gone from the stored `taxNum`.
  await current(page).locator('[name=taxNum]').fill('\t91330621MA2XXXXX01 ');
  // A branch depends on a bank. Asking for it first must give a message, and only after bank and
  // region are chosen does the list open.
  await field(page, '支行选择').click();
  await notice(page, '请选择银行信息');
  await chooseBank(page, '开户银行', '江海城市商业银行');
  await chooseRegion(page, '开户地区');
  await field(page, '支行选择').click();
  await tap(page, '柯桥区营业部');
  // Full-width digits mixed with ordinary ones: the stored account must be 330501616.
  await current(page).locator('[name=bankAccount]').fill('３３０５01616');
  await current(page).locator('[name=detailAddress]').fill('镜水路1199号');
  await tap(page, '保存');
  await notice(page, '营业电话不能为空');
  await current(page).locator('[name=telephone]').fill('0575-84120018');
  world.faults.set(router.HTTP_AGENT_SAVEAGENTINVOICE, { answer: { code: 999, message: '税号已被使用' } });
  await tap(page, '保存');
  await notice(page, '税号已被使用');
  world.faults.clear();
  // Counted after the refusal. The array of one expected below shows that neither the refused save
  // nor the double click left an extra profile.
  const before = world.invoiceProfiles.length;
  await current(page).getByRole('button', { name: '保存' }).dblclick();

  // The saved profile appears in the list without being opened anew, and choosing it carries it
  // back to the order.
  await current(page).getByText('百味源滨海分公司').click();
  await current(page).getByText('发票名称：百味源滨海分公司').waitFor();
  await current(page).getByText('开户行：江海城市商业银行柯桥区营业部').waitFor();
  expect(world.invoiceProfiles.slice(before)).toMatchObject([
    { agentId: DEALER, invoiceTitleType: 0, taxNum: '91330621MA2XXXXX01', bankAccount: '330501616', area: '柯桥区' },
  ]);
  const orders = world.orders.length;
  await tap(page, '提交订单');
  // The tap doesn't wait for the order to be stored, so the count is polled before the last order
  // is read.
  await expect.poll(() => world.orders.length).toBe(orders + 1);
  expect(world.orders.at(-1)).toMatchObject({
    cInvoiceType: 'VAT',
    cInvoiceTitle: '百味源滨海分公司',
    invoiceId: world.invoiceProfiles.at(-1)!.id,
    cBank: { id: 703 },
  });
});

test('a bank account that is added while a payment is written is used for it', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  // Reads the list from the world at each call, so what is added later is seen.
  const accounts = () => world.bankAccounts.accounts;
  await open(page, 'pages/newpaybill.html?orderNo=XSDD-2001-0004&bizId=11&orgId=110');
  await current(page).getByText('江海城市商业银行').waitFor();
  // This amount has to survive both trips to the form for a new card.
  await current(page).locator('[name=iAmount]').fill('321.5');
  // Turning back chooses nothing: the card in force stays.
  const payer = current(page).getByRole('button', { name: /汇款/ });
  await payer.click();
  await sheet(page)
    .getByRole('button', { name: /越丰农村商业银行/ })
    .click();
  await payer.click();
  await sheet(page).getByRole('button', { name: '使用新卡' }).click();
  await current(page).getByText('新增银行信息').waitFor();
  await tap(page, '返回');
  await payer.getByText('越丰农村商业银行').waitFor();

  // The second trip ends with a saved account, which must replace the card chosen before.
  await payer.click();
  await sheet(page).getByRole('button', { name: '使用新卡' }).click();
  await chooseBank(page, '选择银行', '东湖银行');
  await field(page, '开户支行').click();
  // Here the region is what a branch needs; without it the field only gives a message.
  await notice(page, '请选择地区');
  await chooseRegion(page, '所在地区');
  await field(page, '开户支行').click();
  await tap(page, '柯桥区支行');
  // The spaces between the groups of digits are not stored: 622843012901.
  await current(page).locator('[name=bankAccount]').fill('6228 4301 2901');
  await current(page).getByRole('switch', { name: '默认银行信息' }).click();
  const before = accounts().length;
  await current(page).getByRole('button', { name: '保存' }).dblclick();
  await payer.getByText('东湖银行 柯桥区支行').waitFor();
  expect(await current(page).locator('[name=iAmount]').inputValue()).toBe('321.5');
  expect(accounts().slice(before)).toMatchObject([{ agentId: DEALER, bankAccount: '622843012901', isEnabled: true }]);
  // The new account was made the default, so the one before must have lost that mark.
  expect(accounts().filter(({ agentId, isDefault }) => agentId === DEALER && isDefault)).toHaveLength(1);

  await tap(page, '提交');
  await notice(page, '付款成功');
  // The payment refers to the new account by its id, not just by the name shown.
  expect(world.payments.vouchers.at(-1)).toMatchObject({ iAmount: 321.5, iAgentFinanId: accounts().at(-1)!.id });
});

test('funds that arrive late never show under another supplier', async () => {
  const { page, world } = await openClient({ user: 'chain' });
  const total = current(page).locator('.fund-total');
  // The button that opens the menu bears the name of the supplier in force, so `from` must be the
  // one now shown.
  const chooseSupplier = async (from: string, to: string) => {
    await tap(page, from);
    await page.locator('.layer-menu.open').getByRole('menuitem', { name: to }).click();
  };
  await open(page, 'pages/fund.html');
  await total.getByText('6,000.00').waitFor();

  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route('**/getAgentFund*bizId=12*', async (route) => {
    await held;
    await route.continue();
  });
  // Set up before the supplier is changed, so the held answer can't be missed.
  const late = page.waitForResponse(/getAgentFund.*bizId=12/);
  await chooseSupplier('沅禾酒水食品', '临浦粮油调味');
  // The total of the first supplier must go at once, not stay under the second one's name while
  // the answer is held.
  await total.waitFor({ state: 'detached' });
  await chooseSupplier('临浦粮油调味', '沅禾酒水食品');
  await total.getByText('6,000.00').waitFor();
  release();
  await (await late).finished();
  // Gives the client time to draw the late answer wrongly. Without the pause the check could pass
  // before that happened.
  await page.waitForTimeout(200);
  await expect.poll(() => total.innerText()).toBe('6,000.00');
  // The same request goes straight through now, since `held` is already resolved.
  await chooseSupplier('沅禾酒水食品', '临浦粮油调味');
  await total.getByText('12,000.00').waitFor();

  // What was paid in meanwhile counts as soon as the user is back.
  await chooseSupplier('临浦粮油调味', '沅禾酒水食品');
  await tap(page, '账单');
  await current(page).getByText('余额￥').first().waitFor();
  // The payment is credited while the bill lies on top. Back on the funds, the total must have
  // grown by 1,234,567.89, from 6,000.00 to 1,240,567.89.
  receive(world, world.payments.vouchers.find(({ remark }) => remark === '年度框架协议首付款')!);
  await tap(page, '返回');
  await total.getByText('1,240,567.89').waitFor();
});

test('a customer looks after his invoice profiles and bank accounts', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: ({ tenant }) => {
      tenant.options.ALLOWMODIFYINVOICE = true;
    },
  });
  const row = (text: string) => current(page).locator('.card', { hasText: text });
  const own = () => world.invoiceProfiles.filter(({ agentId }) => agentId === DEALER);
  await open(page, 'pages/invoiceList.html?isSelectModel=false');
  await tap(page, '管理');
  await row('滨海新区').getByText('设为默认').click();
  // The profile made the default moves to the top, and the check below allows only one default.
  await expect.poll(() => current(page).locator('.card').first().innerText()).toContain('滨海新区');
  expect(own().filter(({ isDefault }) => isDefault)).toMatchObject([{ invoiceType: 'VAT' }]);
  // The deletion is refused once and then repeated on the same row, which must still be there for
  // it.
  world.faults.set(router.HTTP_AGENT_DELETEINVOICEBYID, { answer: { code: 999, message: '发票信息正在使用' } });
  await row('不开发票').getByText('删除').click();
  await answer(page, '立即删除');
  await notice(page, '发票信息正在使用');
  world.faults.clear();
  await row('不开发票').getByText('删除').click();
  await answer(page, '立即删除');
  await row('不开发票').waitFor({ state: 'detached' });
  expect(own()).toHaveLength(2);

  await open(page, 'pages/bankInfor.html');
  const account = (bank: string) => current(page).getByRole('button', { name: bank });
  await account('越丰农村商业银行').click();
  await tap(page, '停用银行信息');
  await account('越丰农村商业银行').getByText('已停用').waitFor();
  await account('钱塘银行').click();
  await tap(page, '启用银行信息');
  // Seeing another account shows that the list is back before the state of this one is judged.
  await account('江海城市商业银行').waitFor();
  await account('钱塘银行').getByText('已停用').waitFor({ state: 'detached' });

  // A user who has gone back while it is saved sees the new number all the same.
  await account('钱塘银行').click();
  await current(page).locator('[name=bankAccount]').fill('571908846110999');
  // One second is long enough to go back before the answer. The list is then already on screen and
  // has to take over the new number by itself.
  world.faults.set(router.HTTP_AGENT_SAVEAGENTFINANCIAL, { delay: 1000 });
  await tap(page, '保存');
  await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await account('571908846110999').waitFor();

  await account('江海城市商业银行').click();
  await tap(page, '删除银行信息');
  await answer(page, '确定');
  await account('江海城市商业银行').waitFor({ state: 'detached' });
  // Exactly these two are left, in this order: the one stopped above, and the one started and
  // renumbered. The deleted account is gone from the world.
  expect(world.bankAccounts.accounts.filter(({ agentId }) => agentId === DEALER)).toMatchObject([
    { id: 1, isEnabled: false },
    { id: 3, isEnabled: true },
  ]);
});

test('money, cards, coupons and invoice profiles show also where the server has null', async () => {
  const { page } = await openClient({ user: 'dealer' });
  // The names of fields that are set to null wherever they occur in the answers.
  const empty = [
    ...['iNotUsedMoney', 'start_amount', 'title', 'content', 'bankEntity', 'bankName', 'invoiceTypeName'],
    ...['oPaymentStatus', 'oPayType'],
  ];
  await page.route(/getPayments|coupon\/query|invoice\/query|financial\/query|corprationfinancial/, async (route) => {
    const reply = await (await route.fetch()).text();
    // `JSON.parse` calls this for every value at any depth. Arrays under these names are kept, so
    // lists stay lists and only single values and objects become null.
    const wiped = (name: string, value: unknown) => (empty.includes(name) && !Array.isArray(value) ? null : value);
    await route.fulfill({ json: JSON.parse(reply, wiped) });
  });
  for (const [address, text] of [
    ['bill.html', '￥200.00'],
    ['myCoupons.html', '满0元使用'],
    ['invoiceList.html', '默认'],
    ['bankInfor.html', '默认'],
    ['newpaybill.html?orderNo=XSDD-2001-0004&bizId=11&orgId=110', '钱塘银行'],
  ] as const) {
    await open(page, `pages/${address}`);
    // The text proves that the page has drawn its records; otherwise an empty screen would pass
    // the check below.
    await current(page).getByText(text).first().waitFor();
    expect(await current(page).innerText()).not.toMatch(/null|undefined|余额￥0/);
  }
});
