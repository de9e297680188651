/*
 * Drives the payment screens of the shop in a browser and checks both what the user sees and which
 * vouchers the ledger then holds. Each test opens its own client with a world object that the test
 * reads and changes directly, as a stand-by for the server's side: it sets faults, receives money
 * or alters vouchers between two taps. The usual path goes from the payment form through a
 * submission to the provider's frame or straight to a recorded voucher. Reads of the world do not
 * retry, so a wait for something visible has to come before them.
 */
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { archive, fieldType } from '../records/defines';
import { paymentStatus } from '../records/payment';
import { sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import { balanceOf, moneyOf, receive } from '../server/payments/ledger';
import type { Relation } from '../server/people/company';
import type { World } from '../server/world';
import {
  answer,
  current,
  endLogins,
  hold,
  inClient,
  join,
  logIn,
  loseAnswer,
  open,
  openClient,
  shopOpens,
  tap,
  toast,
} from './client';

/** 1252 to pay, of which 200 wait for the supplier's word. */
const orderNo = 'XSDD-2001-0004';

/**
 * Leaving query out, or passing undefined, opens the form for the order above. A query with bizId
 * but no orderNo opens it for money paid ahead, where the amount has to be typed.
 */
const openPayment = (page: Page, query = `orderNo=${orderNo}&bizId=11&orgId=110`) =>
  open(page, `pages/newpaybill.html?${query}`);

/** What the customer has paid since the start. */
const newVouchers = ({ payments }: World, before: number) => payments.vouchers.slice(before);

/**
 * A frame locator is resolved at each use, so this works for a second provider page after the
 * first was closed.
 */
const provider = (page: Page) => page.frameLocator('#popup-frame');

/** Turns away from the provider without a choice. */
async function closeProvider(page: Page) {
  await page.getByRole('button', { name: '关闭' }).click();
  // The frame has to be gone before the test goes on, or the next wait for the provider's text
  // could find the old page.
  await page.locator('#popup-frame').waitFor({ state: 'detached' });
}

/** Who has begun a payment may still pay it, so he is asked before he begins another one. */
async function payAgain(page: Page) {
  // Use this only where a question is due. With no earlier payment in doubt its text never shows,
  // and the wait runs into its time limit.
  await tap(page, '提交');
  await page.getByText('之前的付款页面或付款码也仍可付款').waitFor();
  await answer(page, '确定');
}

test('an order is paid at the provider, begun anew after it was cancelled there', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const before = world.payments.vouchers.length;
  await open(page, `pages/orderDetail.html?oid=${orderNo}`);
  await tap(page, '去付款');
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  await tap(page, '提交');
  // The provider is asked for 1252 - 200 = 1052: money that waits for confirmation is not asked
  // for again.
  await provider(page).getByText('￥1052.00').waitFor();
  await provider(page).getByRole('button', { name: '取消付款' }).click();
  await page.locator('#popup-frame').waitFor({ state: 'detached' });
  expect(moneyOf(world, orderNo).status).toBe('CONFIRMPAYMENT');

  await payAgain(page);
  await provider(page).getByRole('button', { name: '确认付款' }).click();
  await toast(page).getByText('支付成功').waitFor();
  await current(page).getByText('账单详情').waitFor();
  await current(page).getByText('已确认').waitFor();
  await tap(page, '返回');
  // Nothing is left to pay: the order says so without being opened again.
  await current(page).getByText('订单详情').waitFor();
  await current(page).getByRole('button', { name: '去付款' }).waitFor({ state: 'detached' });
  // toMatchObject compares the length of an array too, so exactly two vouchers were added. The
  // first belongs to the cancelled attempt and may hold anything, hence {}.
  expect(newVouchers(world, before)).toMatchObject([{}, { iAmount: 1052, iPayMentStatusCode: 2 }]);
  expect(moneyOf(world, orderNo)).toMatchObject({ paid: 1052, unpaid: 0 });
});

test.each([
  ['twice', [0, 100]],
  ['late', [3000]],
])('the provider answers %s: the order is paid once', async (_, answers) => {
  const { page, world } = await openClient({
    user: 'dealer',
    // The list has one entry for each answer of the provider: two for the case "twice", a single
    // big one for "late". Other tests pass an empty list, and then no answer comes at all.
    prepare: ({ provider }) => Object.assign(provider, { answers }),
  });
  const before = world.payments.vouchers.length;
  await openPayment(page);
  await tap(page, '在线支付');
  await current(page).getByText('云桥企业网银').click();
  await current(page).getByText('总付款额').waitFor();
  // The double click tries to submit twice. A second click that got through would add a voucher
  // and break the count below.
  await current(page).getByRole('button', { name: '提交' }).dblclick();
  // This channel costs extra: 1058.31 is 1052 plus 6.31, which fits 0.6 percent (1052 × 0.006 =
  // 6.312). The voucher still records 1052, as the surcharge settles nothing of the order.
  await provider(page).getByText('￥1058.31').waitFor();
  await provider(page).getByRole('button', { name: '确认付款' }).click();
  await page.locator('#popup-frame').waitFor({ state: 'detached' });
  await toast(page).getByText('支付成功').waitFor();
  expect(newVouchers(world, before)).toMatchObject([{ iAmount: 1052, iPayMentStatusCode: 2 }]);
  expect(moneyOf(world, orderNo)).toMatchObject({ paid: 1052, unpaid: 0 });
});

test('while the provider does not answer, the screen waits, and nobody waits once it is left', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: ({ provider }) => Object.assign(provider, { answers: [], refusal: '余额不足' }),
  });
  await openPayment(page);
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  await tap(page, '提交');
  await provider(page).getByRole('button', { name: '确认付款' }).click();
  await provider(page).getByText('余额不足').waitFor();
  world.provider.refusal = '';
  await provider(page).getByRole('button', { name: '确认付款' }).click();
  await page.locator('#popup-frame').waitFor({ state: 'detached' });
  await current(page).getByText('正在等待支付结果…').waitFor();
  // The money was given at the provider but no answer came, so a second submission has to ask
  // first. Declining leaves one trade and the waiting message in place.
  await tap(page, '提交');
  await page.getByText('只是尚未到账').waitFor();
  await answer(page, '取消');
  await current(page).getByText('正在等待支付结果…').waitFor();
  expect(world.provider.trades).toHaveLength(1);

  await tap(page, '返回');
  // The money comes in only after the screen was left. A screen that still polled would now get a
  // result and show it, or at least send another request.
  receive(world, world.payments.vouchers.at(-1)!);
  let asked = 0;
  page.on('request', (request) => {
    if (request.url().includes('getPaymentDetail')) asked += 1;
  });
  // An absence can't be waited for, so a fixed time passes instead. It has to be longer than the
  // pause between two polls, or the zero below would mean nothing.
  await page.waitForTimeout(2500);
  expect(asked).toBe(0);
  expect(await page.locator('.toast').count()).toBe(0);
});

test('who comes back before the server knows of his payment does not pay again unawares, in whatever way', async () => {
  const { page, world, url } = await openClient({
    user: 'dealer',
    prepare: ({ provider }) => Object.assign(provider, { answers: [] }),
  });
  const before = world.payments.vouchers.length;
  // For the order the amount is filled in by the form. With a query the money is paid ahead,
  // nothing tells how much is due, and 500 has to be typed.
  const begin = async (query?: string, channel = '云桥收银台') => {
    await openPayment(page, query);
    await tap(page, '在线支付');
    await current(page).getByText(channel).click();
    if (query) await current(page).locator('[name=iAmount]').fill('500');
    await tap(page, '提交');
  };
  const pay = async () => {
    await provider(page).getByRole('button', { name: '确认付款' }).click();
    await page.locator('#popup-frame').waitFor({ state: 'detached' });
  };
  // undefined picks the default query, so the first round pays the order and the second pays
  // ahead. Both kinds have to be remembered.
  for (const query of [undefined, 'bizId=11']) {
    await begin(query);
    await pay();
    // Some providers take the client's place, and some hosts log the user in anew.
    await page.goto(`${url}/qellogin?code=dealer`);
    // The goto loads the page anew, so nothing in its memory survives. The question below can come
    // only from what was kept elsewhere.
    await current(page).waitFor();
    await begin(query, '云桥企业网银');
    await page.getByText('只是尚未到账').waitFor();
    await answer(page, '取消');
    // After the question was declined the form still watches the earlier voucher: once its money
    // comes, the bill opens without another tap.
    receive(world, world.payments.vouchers.at(-1)!);
    await current(page).getByText('账单详情').waitFor();
  }
  // Each round begins twice but stops the second time at the question, so there are two vouchers
  // and not four.
  expect(newVouchers(world, before)).toMatchObject([{ iAmount: 1052 }, { iAmount: 500 }]);

  // What he knows of doesn't keep him from paying ahead again, nor does money that his bank has refused since.
  await begin('bizId=11');
  await pay();
  await begin('bizId=11');
  await answer(page, '确定');
  await provider(page).getByText('￥500.00').waitFor();
  // Two vouchers from the loop, one that was begun unasked and one that was begun after the
  // question was confirmed: 2 + 1 + 1 = 4.
  expect(newVouchers(world, before)).toHaveLength(4);

  // A voucher that was closed meanwhile takes no money.
  await closeProvider(page);
  world.payments.vouchers.at(-1)!.iPayMentStatusCode = paymentStatus.closed;
  // No question comes this time. If one did, the wait for the provider's amount would run out
  // behind it.
  await tap(page, '提交');
  await provider(page).getByText('￥500.00').waitFor();
  expect(newVouchers(world, before)).toHaveLength(5);
});

test('who has begun a payment while he ordered for a customer is asked on his own side, too', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const { code, name } = world.company.customers.find(({ agentId }) => agentId === 2001)!;
  await page.click('[data-view=view-3]');
  await current(page).getByPlaceholder('客户名称').fill(code);
  await page.keyboard.press('Enter');
  await current(page).locator('.customer', { hasText: name }).getByText('代下单').click();
  await shopOpens(page);
  const submit = async () => {
    await openPayment(page);
    await tap(page, '在线支付');
    await current(page).getByText('云桥收银台').waitFor();
    await tap(page, '提交');
  };
  await submit();
  await closeProvider(page);
  await tap(page, '返回');
  await page.click('[data-view=view-5]');
  await tap(page, '返回管理端');
  await page.locator('[data-view=view-3]', { hasText: '客户' }).waitFor();
  // What was begun while he stood in for the customer has to be found here, so the record must not
  // depend on the role in which it was made.
  await submit();
  await page.getByText('只是尚未到账').waitFor();
  await answer(page, '取消');
  // An earlier version kept the customer in his place.
  await page.evaluate(() => {
    localStorage.begunPayments = localStorage.begunPayments.replace(/"ownerId":"\d+"/, '"userId":"2001"');
  });
  // The stored record now has a userId of 2001 in place of its ownerId, and the same question must
  // still come. Without the g flag, replace changes the first match only.
  await tap(page, '提交');
  await page.getByText('只是尚未到账').waitFor();
});

test('of an order that a colleague has paid in part meanwhile only the rest is due', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  // Both pages work on the same world, so what the colleague pays changes the order under a form
  // that is already open.
  const colleague = await join(client, 'dealer');
  await openPayment(page);
  await tap(page, '在线支付');
  await current(page).getByText('云桥企业网银').click();
  await current(page).getByText('总付款额').waitFor();
  await openPayment(colleague);
  await current(colleague).locator('[name=iAmount]').fill('500');
  await tap(colleague, '提交');
  await toast(colleague).getByText('付款成功').waitFor();
  // The form still holds the old sum, so this submission is stopped and the figures are loaded
  // anew: 1052 - 500 = 552, plus 3.31 for the channel, makes 555.31. Only the next tap, with the
  // new sum in view, begins the payment.
  await tap(page, '提交');
  await toast(page).getByText('待付金额已变化，请核对后重新提交').waitFor();
  await current(page).locator('.bottom-bar').getByText('555.31').waitFor();
  await tap(page, '提交');
  await provider(page).getByText('￥555.31').waitFor();
  // These are the 200 from the start and the 500 of the colleague. The online payment that was
  // just begun is not among them, because an attempt without money must not lower what is due.
  expect(moneyOf(world, orderNo)).toMatchObject({ unconfirmed: 700 });
});

test('a payment that was begun at the checkout when the login ended goes on from the order', async () => {
  const client = await openClient({
    user: 'dealer',
    prepare: ({ cart }) => putInCart(cart, 2001, sample.plain, 3),
  });
  const { page, world } = client;
  await open(page, 'pages/scart.html');
  await tap(page, '立即结算');
  await tap(page, '提交订单');
  await answer(page, '去付款');
  // This is a locator and not an element, so it also finds the field in the form that is opened
  // from the order later on.
  const remark = current(page).locator('[name=remark]');
  await remark.fill('周三已汇出');
  await endLogins(client);
  await tap(page, '提交');
  await logIn(client, 'dealer');
  // Placing the order appended it, so it is the last one. The form is now reached by another way
  // than from the checkout, and the remark has to be found again all the same.
  await open(page, `pages/orderDetail.html?oid=${world.orders.at(-1)!.cOrderNo}`);
  await tap(page, '去付款');
  // The field may be there before its text has been put back, so a single read could see it empty;
  // poll repeats the read.
  await expect.poll(() => remark.inputValue()).toBe('周三已汇出');
});

test('who pays an order that has been deleted meanwhile is told so', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await openPayment(page);
  await current(page).getByText('现金结算').waitFor();
  // Set after the form has loaded, so that only the submission meets the missing order. The reply
  // has code 200 and no data: success of the request must not be taken for an existing order.
  await page.route('**/getVoucherByVoucherNO*', (route) => route.fulfill({ json: { code: 200, data: null } }));
  await tap(page, '提交');
  await toast(page).getByText('单据不存在或已删除').waitFor();
});

test('an order is paid from two prepayments, never with more than is due', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await openPayment(page);
  // The slow list lets the first confirmation be tapped before any amounts are there. The proposal
  // has to be applied nevertheless, with three prepayments that make 1,052.00.
  world.faults.set(router.HTTP_PAYMENT_GETNOTUSEDPAYMENTSBYORG, { delay: 500 });
  await tap(page, '余额支付');
  await tap(page, '确定');
  await current(page).getByText('3张，共1,052.00').waitFor();
  await tap(page, '余额支付');
  const fields = current(page).getByLabel('使用金额');
  await expect.poll(() => fields.count()).toBe(4);
  // The proposal goes down the list until the sum due is reached: 358.80 and 60.50 leave 632.70
  // for the third prepayment, and nothing for the fourth.
  expect(await fields.evaluateAll((inputs) => inputs.map((input) => (input as HTMLInputElement).value))).toEqual([
    '358.80',
    '60.50',
    '632.70',
    '',
  ]);
  // An amount above what the prepayment can give is cut down to that, here from 999 to 358.8.
  await fields.nth(0).fill('999');
  expect(await fields.nth(0).inputValue()).toBe('358.8');
  await fields.nth(0).fill('');
  await fields.nth(1).fill('');
  // Full-width digits and a Chinese full stop, as an input method may produce them, are read as
  // 500.5. With the 632.70 that is still in the third field this makes 1133.20, more than 1052.
  // The check runs when the field is left, hence the blur.
  await fields.nth(3).fill('５００。5');
  await fields.nth(3).blur();
  await toast(page).getByText('付款价格大于订单金额!订单金额为￥1052').waitFor();
  await fields.nth(3).fill('.5');
  await fields.nth(3).blur();
  expect(await fields.nth(3).inputValue()).toBe('0.5');
  // 632.70 + 419.30 = 1052.00, exactly the most that is accepted.
  await fields.nth(3).fill('419.3');
  await tap(page, '确定');
  await current(page).getByText('2张，共1,052.00').waitFor();
  await current(page).getByRole('button', { name: '提交' }).dblclick();
  await toast(page).getByText('付款成功').waitFor();
  expect(moneyOf(world, orderNo)).toMatchObject({ paid: 1052, unpaid: 0 });
  // toBe compares exactly, so the balance has to be the very number that this subtraction gives,
  // and 1052 may be taken off only once in spite of the double click.
  expect(balanceOf(world, 2001)).toBe(17_119.3 - 1052);
});

test('an earlier list of prepayments that comes late proposes no amounts any more', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await openPayment(page);
  // asked resolves when the first request for the list has gone out, and release lets it continue.
  // The second opening below is not held, so its answer overtakes the first.
  const { asked, release } = await hold(page, router.HTTP_PAYMENT_GETNOTUSEDPAYMENTSBYORG);
  await tap(page, '余额支付');
  await asked;
  await tap(page, '返回');
  await tap(page, '余额支付');
  const fields = current(page).getByLabel('使用金额');
  await expect.poll(() => fields.count()).toBe(4);
  // These amounts replace the proposal. If the late list proposed again, the result would be three
  // prepayments and 1,052.00 instead of one and 100.00.
  for (const [index, amount] of ['100', '', '', ''].entries()) await fields.nth(index).fill(amount);
  // The wait is set up before the release, or the response could pass unseen. finished() then
  // waits until its body has come, too.
  const late = page.waitForResponse('**/getNotUsedPaymentsByOrg?*');
  release();
  await (await late).finished();
  await tap(page, '确定');
  await current(page).getByText('1张，共100.00').waitFor();
});

test('what was paid for an order moves to its delivery once, though the answer got lost', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const [order, delivery] = ['XSDD-2001-0002', 'FHDD-2001-0003'];
  await open(page, `pages/newpaybill.html?orderNo=${delivery}&bizId=11&orgId=110`, { isDelivery: true });
  await tap(page, '预付转移');
  const field = current(page).getByLabel('使用金额');
  await expect.poll(() => field.inputValue()).toBe('2250.60');
  // Less than the 2250.60 due, so that 1250.60 stays open and a second transfer of 1000 would
  // still fit. Otherwise the limit on the amount alone could keep the repetition out.
  await field.fill('1000');
  await tap(page, '确定');
  await loseAnswer(page, 'savePvfOrderToDelivery');
  await tap(page, '提交');
  await answer(page, '稍后再试');
  await tap(page, '提交');
  await toast(page).getByText('待付金额已变化，请核对后重新提交').waitFor();
  // The choice of prepayments was dropped together with the outdated sum, so one more tap finds
  // nothing selected and sends nothing.
  await tap(page, '提交');
  await toast(page).getByText('没有选择支付单信息').waitFor();
  expect(moneyOf(world, delivery)).toMatchObject({ paid: 1000, unpaid: 1250.6 });
  expect(moneyOf(world, order)).toMatchObject({ paid: 2250.6, unpaid: 0 });
});

test('a transfer whose answer got lost is not recorded again', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const before = world.payments.vouchers.length;
  await openPayment(page);
  await current(page).getByText('现金结算').waitFor();
  await loseAnswer(page, 'paysave');
  await tap(page, '提交');
  await answer(page, '稍后再试');
  await tap(page, '提交');
  await toast(page).getByText('待付金额已变化，请核对后重新提交').waitFor();
  // The 200 from the start and the 1052 of this transfer make 1252 unconfirmed. That leaves 0.00,
  // which is why the next submission is turned down for its amount.
  await current(page).getByText('0.00(1,252.00元未确认)').waitFor();
  await tap(page, '提交');
  await toast(page).getByText('付款金额必须大于0').waitFor();
  expect(newVouchers(world, before)).toHaveLength(1);
});

test('a deposit whose answer got lost is not recorded again while it waits for the supplier', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const before = world.payments.vouchers.length;
  // The real reply is fetched and only its presale fields are replaced, so the other sums still
  // follow the ledger. Deposit and balance make up what is due: 300 + 752 = 1052.
  await page.route('**/getVoucherByVoucherNO*', async (route) => {
    const reply = await (await route.fetch()).json();
    Object.assign(reply.data, { isPresale: true, isDepositPeriod: true, depositPayment: 300, balancePayment: 752 });
    await route.fulfill({ json: reply });
  });
  await openPayment(page);
  await current(page).getByText('现金结算').waitFor();
  await loseAnswer(page, 'paysave');
  await tap(page, '提交');
  await answer(page, '稍后再试');
  await tap(page, '提交');
  await toast(page).getByText('待付金额已变化，请核对后重新提交').waitFor();
  // 200 + 300 = 500 are unconfirmed. During the deposit period the balance of 752 is not asked
  // for, so 0.00 is left although the order is not paid in full.
  await current(page).getByText('0.00(500.00元未确认)').waitFor();
  expect(newVouchers(world, before)).toMatchObject([{ iAmount: 300 }]);
});

test('an order from several suppliers is paid through the usual one', async () => {
  const { page, world } = await openClient({ user: 'chain' });
  // bizId and orgId are there but empty: the link names no supplier, and the client has to settle
  // on one itself.
  await openPayment(page, 'orderNo=XSDD-2003-0001&bizId=&orgId=');
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  await tap(page, '提交');
  await provider(page).getByRole('button', { name: '确认付款' }).click();
  await toast(page).getByText('支付成功').waitFor();
  expect(moneyOf(world, 'XSDD-2003-0001')).toMatchObject({ paid: 5882, unpaid: 0 });
});

test('an order is paid in its own currency, whichever the customer deals in otherwise', async () => {
  const { page, world } = await openClient({
    user: 'chain',
    prepare: ({ company, orders }) => {
      const { relations } = company.customers.find(({ agentId }) => agentId === 2003)!;
      const [drinks, groceries] = relations as [Relation, Relation, Relation];
      const rupiah = relations.at(-1)!.currency;
      // The list now begins with the groceries, in the currency of the last relation, and the
      // drinks come second. A client that took the currency of the first relation would ask for
      // the wrong accounts.
      relations.splice(0, 3, { ...groceries, currency: rupiah }, drinks);
      const order = orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2003-0001')!;
      // The order belongs to the relation that is now second. Its sum carries the kind of error
      // that floating-point arithmetic leaves, and the field has to show 1052 for it.
      Object.assign(order, { bizId: drinks.bizId, salesOrgId: drinks.saleOrgId, fPayMoney: 1052.0000000000002 });
    },
  });
  // Set up before the form opens, because the request may go out while it loads. The ending (&|$)
  // keeps a currencyId such as 10 from passing as 1.
  const accounts = page.waitForRequest(/corprationfinancial.*currencyId=1(&|$)/);
  await openPayment(page, 'orderNo=XSDD-2003-0001&bizId=11&orgId=110');
  await accounts;
  const amount = current(page).locator('[name=iAmount]');
  await expect.poll(() => amount.inputValue()).toBe('1052');
  await current(page).getByText('现金结算').waitFor();
  await amount.fill('100.55');
  await tap(page, '提交');
  await toast(page).getByText('付款成功').waitFor();
  expect(world.payments.vouchers.at(-1)).toMatchObject({ iAmount: 100.55 });
});

test('who closes the provider’s page after he has paid does not pay again in another way', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const before = world.payments.vouchers.length;
  await openPayment(page);
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  // From here on the state of the voucher can't be asked, so the client has to notice by the sum
  // due, which another request tells, that the money has come.
  world.faults.set(router.HTTP_PAYMENT_GETPAYMENTDETAIL, { answer: { code: 999, message: '系统繁忙' } });
  await tap(page, '提交');
  await provider(page).getByText('￥1052.00').waitFor();
  await closeProvider(page);
  receive(world, world.payments.vouchers.at(-1)!);
  await tap(page, '线下支付');
  await tap(page, '提交');
  await toast(page).getByText('待付金额已变化，请核对后重新提交').waitFor();
  expect(newVouchers(world, before)).toMatchObject([{ iPayMentStatusCode: 2 }]);
});

// The replies leave the client equally unsure whether the money was recorded. The third column is
// the button of the dialog that follows, and it is empty where only a toast appears.
test.each([
  ['got lost', '线下支付', '稍后再试', (route: Route) => route.abort()],
  ['was an error', '线下支付', '', (route: Route) => route.fulfill({ json: { code: 500, message: 'timeout' } })],
  ['names no voucher', '在线支付', '', (route: Route) => route.fulfill({ json: { code: 200, data: null } })],
])('money that is paid ahead is not recorded twice unawares when the answer %s', async (_, way, button, reply) => {
  const { page, world } = await openClient({ user: 'dealer' });
  const before = world.payments.vouchers.length;
  await openPayment(page, 'bizId=11');
  await tap(page, way);
  await current(page)
    .getByText(/现金结算|云桥收银台/)
    .waitFor();
  await current(page).locator('[name=iAmount]').fill('500');
  // route.fetch() passes the request on, so the server records the voucher before the client gets
  // its useless reply. Without it there would be nothing to record twice.
  await page.route('**/paysave*', async (route) => {
    await route.fetch();
    await reply(route);
  });
  await tap(page, '提交');
  if (button) await answer(page, button);
  else await toast(page).waitFor();
  await tap(page, '提交');
  await page.getByText('款项可能已经登记').waitFor();
  await answer(page, '取消');
  expect(newVouchers(world, before)).toHaveLength(1);
});

test('money that is paid ahead online is not paid again while nobody knows whether it has come', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const before = world.payments.vouchers.length;
  await openPayment(page, 'bizId=11');
  await current(page).locator('[name=iAmount]').fill('500');
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  await page.route('**/getPaymentDetail*', (route) => route.abort());
  const begin = async () => {
    await tap(page, '提交');
    await provider(page).getByRole('button', { name: '确认付款' }).waitFor();
    await closeProvider(page);
  };
  await begin();
  receive(world, world.payments.vouchers.at(-1)!);
  // Choosing another channel must not help either: as long as the first voucher can't be asked
  // about, the client shows a notice to acknowledge and begins nothing.
  await current(page).getByText('云桥企业网银').click();
  await tap(page, '提交');
  await answer(page, '知道了');
  expect(newVouchers(world, before)).toHaveLength(1);

  // The screen has gone on asking, and shows what has come.
  await page.unroute('**/getPaymentDetail*');
  await current(page).getByText('账单详情').waitFor();
  expect(newVouchers(world, before)).toMatchObject([{ iAmount: 500, iPayMentStatusCode: 2 }]);
});

test.each([
  ['in the form', undefined],
  ['by an outside page', { amount: 500 }],
])('money paid ahead %s is recorded no second time unasked after the next login', async (_, thirdParam) => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const before = world.payments.vouchers.length;
  const begin = async (given?: object) => {
    await open(page, 'pages/newpaybill.html?bizId=11', { thirdParam: given });
    await current(page).getByText('现金结算').waitFor();
  };
  const isAsked = () => page.locator('.open .dialog').getByText('上次提交没有收到回复').waitFor();
  const logInAgain = async () => {
    await page.locator('#mylogin').waitFor();
    await logIn(client, 'dealer');
  };
  await begin(thirdParam);
  // Typed only once. The later calls with the same thirdParam leave the field alone, yet the
  // voucher in the end is one of 500, so the form has to bring the amount back after a login.
  if (!thirdParam) await current(page).locator('[name=iAmount]').fill('500');
  // Without a login nothing is taken.
  await endLogins(client);
  await tap(page, '提交');
  await logInAgain();
  await begin(thirdParam);
  // Nor is it where another request has learned first that there is none any more.
  const sending = await hold(page, router.HTTP_PAYMENT_SAVE);
  await tap(page, '提交');
  // The save has to be on its way before the logins are cleared, or it might not be sent at all.
  await sending.asked;
  world.session.logins.clear();
  // Another request finds that the login is gone and brings up the login page while the save is
  // still held. void drops the promise, so the test doesn't wait for its outcome.
  await inClient(page, ({ vn }) => void vn.rest.reloadShoppingCartCount());
  await page.locator('#mylogin').waitFor();
  sending.release();
  // The released save reaches the server without a login and records nothing. Its answer has to be
  // dealt with before the next login begins.
  await page.locator('.busy').waitFor({ state: 'detached' });
  await logInAgain();
  await begin(thirdParam);
  await loseAnswer(page, 'paysave');
  await tap(page, '提交');
  await answer(page, '稍后再试');
  await endLogins(client);
  await tap(page, '提交');
  await isAsked();
  // Nor is this, but the one before may have been.
  await answer(page, '确定');
  await logInAgain();
  await begin(thirdParam);
  // The confirmed submission was refused for want of a login, so it settled nothing. The one whose
  // answer got lost is still in doubt, and the question has to come again.
  await tap(page, '提交');
  await isAsked();
  await answer(page, '取消');

  // Another payment is none of that.
  await endLogins(client);
  await inClient(page, ({ vn }) => void vn.rest.reloadShoppingCartCount());
  await logInAgain();
  // The other amount makes this another payment: nothing is asked, although the doubt about the
  // 500 was never settled.
  await begin({ amount: 300 });
  await tap(page, '提交');
  await toast(page).getByText('付款成功').waitFor();
  expect(newVouchers(world, before).map(({ iAmount }) => Number(iAmount))).toEqual([500, 300]);
});

test('money paid ahead is recorded no second time unasked when its form is opened again', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const before = world.payments.vouchers.length;
  const choose = async (name: string) => {
    await tap(page, /客户名称/);
    await current(page).getByText(name).first().click();
    await current(page).getByText('支付方式').waitFor();
  };
  const pay = async (name: string) => {
    await openPayment(page, 'fromCorp=true');
    await choose(name);
    await current(page).locator('[name=iAmount]').fill('500');
    await tap(page, '提交');
  };
  // Waiting until the form is gone, too, keeps the next payment from filling in fields of the old
  // one.
  const isTaken = async () => {
    await toast(page).getByText('付款成功').waitFor();
    await current(page).getByText('支付方式').waitFor({ state: 'detached' });
  };
  const isAsked = () => page.locator('.open .dialog').getByText('上次提交没有收到回复').waitFor();
  await loseAnswer(page, 'paysave');
  await pay('百味源副食商行');
  await answer(page, '稍后再试');
  // He may have put right by whom it is paid.
  await choose('鼎泰来酒业');
  await tap(page, '提交');
  await isAsked();
  await answer(page, '取消');
  await tap(page, '返回');

  // In a form that is opened anew another customer counts as another payment, so nothing is asked.
  // The doubt about the first customer stays until he is chosen again.
  await pay('鼎泰来酒业');
  await isTaken();
  await pay('百味源副食商行');
  await isAsked();
  // Counted while the question is open: the voucher whose answer got lost and the one of the
  // second customer. Nothing has been sent for this attempt yet.
  expect(newVouchers(world, before)).toHaveLength(2);
  await answer(page, '确定');
  await isTaken();
  // The confirmed payment was answered, which ends the doubt, so an equal payment after it passes
  // unasked.
  await pay('百味源副食商行');
  await isTaken();
  expect(newVouchers(world, before).map(({ iAgentId }) => iAgentId)).toEqual([2001, 2002, 2001, 2001]);
});

test('money that is paid ahead to one supplier is no payment to another', async () => {
  const { page, world } = await openClient({ user: 'chain' });
  const before = world.payments.vouchers.length;
  const begin = async (bizId: number) => {
    await openPayment(page, `bizId=${bizId}`);
    if (bizId === 11) {
      await tap(page, /销售组织/);
      await current(page).getByPlaceholder('搜索').waitFor();
      await current(page).getByText('沅禾酒水食品').click();
      await current(page).getByText('沅禾财务中心').waitFor();
    }
    await tap(page, '在线支付');
    await current(page).getByText('云桥收银台').click();
    await current(page).locator('[name=iAmount]').fill('500');
    await tap(page, '提交');
  };
  const isTold = async () => {
    await toast(page).getByText('之前的付款已经到账').waitFor();
    await current(page).getByText('账单详情').waitFor();
  };
  // The second round has to reach the provider without a question, although the payment to the
  // first supplier is still open.
  for (const bizId of [11, 12]) {
    await begin(bizId);
    await provider(page).getByText('￥500.00').waitFor();
    await closeProvider(page);
    await tap(page, '返回');
  }
  const vouchers = newVouchers(world, before);
  expect(vouchers).toMatchObject([{ bizId: 11 }, { bizId: 12 }]);
  // Both are received only after both were begun. Money that came earlier could stop the second
  // round in the loop.
  for (const voucher of vouchers) receive(world, voucher);
  await begin(11);
  await isTold();

  // An earlier version kept the payer alone.
  await page.evaluate(() => {
    localStorage.begunPayments = localStorage.begunPayments.replace(/"subject":"[^"]*"/, '"subject":"2003"');
  });
  // The stored subject is now the bare 2003. The payment still has to be recognised by it, so the
  // customer is told of the money that has come and no third voucher appears.
  await begin(12);
  await isTold();
  expect(newVouchers(world, before)).toHaveLength(2);
});

test('of several online payments that were begun, an earlier one may be the one that has come', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const before = world.payments.vouchers.length;
  await openPayment(page, 'bizId=11');
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  // Nothing is open yet when 500 is submitted. The 600 follows an attempt that was left without a
  // choice, so it has to pass the question.
  for (const amount of ['500', '600']) {
    await current(page).locator('[name=iAmount]').fill(amount);
    await (amount === '500' ? tap(page, '提交') : payAgain(page));
    await provider(page).getByText(`￥${amount}.00`).waitFor();
    await closeProvider(page);
  }
  // The money comes for the first voucher, not for the latest. A client that remembered only its
  // last attempt would see the 600 unpaid and begin a third payment for the 700.
  receive(world, newVouchers(world, before)[0]!);
  await current(page).locator('[name=iAmount]').fill('700');
  await tap(page, '提交');
  await current(page).getByText('账单详情').waitFor();
  expect(newVouchers(world, before)).toHaveLength(2);
});

test('a payment that was begun for an order is still one of it after it was changed', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await openPayment(page);
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  await tap(page, '提交');
  await closeProvider(page);
  // Read at once, because at(-1) is this voucher only as long as no newer one has been added.
  const { cPayNo } = world.payments.vouchers.at(-1)!;
  const change = async () => {
    await openPayment(page, `type=payment&cPayNo=${cPayNo}`);
    await current(page).getByText('云桥收银台').waitFor();
  };
  await change();
  // He thinks better of a transfer of which no answer has come: none counts for the order.
  await tap(page, '线下支付');
  await loseAnswer(page, 'paysave');
  await payAgain(page);
  await answer(page, '稍后再试');
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  await payAgain(page);
  await closeProvider(page);
  expect(moneyOf(world, orderNo).unpaid).toBe(1052);
  await openPayment(page);
  await current(page).getByText('现金结算').waitFor();
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  await payAgain(page);
  await provider(page).getByRole('button', { name: '确认付款' }).click();
  await current(page).getByText('账单详情').waitFor();

  // What was given up isn't paid besides unawares, nor where the server doesn't tell what is due. Who wishes it may.
  await change();
  await tap(page, '提交');
  await answer(page, '取消');
  // Now the client can't learn from the sum due that the order has been paid, so the question is
  // all that keeps the customer from paying twice unawares. payAgain would wait in vain if it were
  // left out.
  world.faults.set(router.HTTP_PAYMENT_GETVOUCHERBYVOUCHERNO, { answer: { code: 999, message: '单据不存在' } });
  // Nobody writes over a transfer that a colleague has made of it meanwhile.
  const transfer = Object.assign(world.payments.vouchers.find((voucher) => voucher.cPayNo === cPayNo)!, {
    iPayType: 2,
  });
  await payAgain(page);
  await provider(page).getByText('￥1052.00').waitFor();
  // toContain compares by identity. A voucher with the same number is not enough: the very object
  // that was altered above must still be in the list and not have been replaced by a save.
  expect(world.payments.vouchers).toContain(transfer);
});

test('the provider asks for the amount to which a payment was changed', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const { length } = world.payments.vouchers;
  // Looked up at each call, since a save may put another object in the list, and a reference kept
  // from before would then show old values.
  const voucher = () => world.payments.vouchers.find(({ cPayNo }) => cPayNo === 'SK-2001-0011')!;
  const proofs = [{ id: 1, cUrl: 'proof.png', cOriginalName: 'proof.png' }];
  const { iSettlementId } = Object.assign(voucher(), { lsPaymentAttachments: proofs });
  await open(page, 'pages/newpaybill.html?type=payment&cPayNo=SK-2001-0011');
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  const enter = (amount: string) => current(page).locator('[name=iAmount]').fill(amount);
  // The server has the first change by now, whatever it says of the next one.
  await enter('1500');
  await loseAnswer(page, 'paysave');
  await tap(page, '提交');
  await answer(page, '稍后再试');
  await enter('1600');
  world.faults.set(router.HTTP_PAYMENT_SAVE, { answer: { code: 999, message: '暂不能修改' } });
  await tap(page, '提交');
  await toast(page).getByText('暂不能修改').waitFor();
  world.faults.clear();
  // No provider page was opened before the 2000, so only the 800 and the 700 have to pass the
  // question. The last round breaks off before closing, which leaves the page for 700 open to be
  // paid.
  for (const amount of ['2000', '800', '700']) {
    await current(page).getByText('云桥收银台').waitFor();
    await enter(amount);
    await (amount === '2000' ? tap(page, '提交') : payAgain(page));
    await provider(page).getByText(`￥${amount}.00`).waitFor();
    if (amount === '700') break;
    await closeProvider(page);
    // Until he pays it is the transfer that it was.
    expect(voucher()).toMatchObject({ iPayType: 2, lsPaymentAttachments: [{ cUrl: 'proof.png' }] });
    // Compared as numbers, because the id may be kept as text after a save.
    expect(Number(voucher().iSettlementId)).toBe(iSettlementId);
  }
  await provider(page).getByRole('button', { name: '确认付款' }).click();
  await current(page).getByText('账单详情').waitFor();
  expect(world.payments.vouchers).toHaveLength(length);
  expect(voucher()).toMatchObject({ iAmount: 700, iPayMentStatusCode: 2 });
});

test('a payment that has never been changed is paid as it stands, though the server takes no change of it', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await openPayment(page, 'type=payment&cPayNo=SK-2001-0011');
  await tap(page, '在线支付');
  const pay = async (amount: string) => {
    await current(page).getByText('云桥收银台').waitFor();
    await current(page).locator('[name=iAmount]').fill(amount);
    await tap(page, '提交');
  };
  world.faults.set(router.HTTP_PAYMENT_SAVE, { silent: true });
  await pay('1500');
  await answer(page, '稍后再试');
  world.faults.set(router.HTTP_PAYMENT_SAVE, { answer: { code: 999, message: '暂不能修改' } });
  await pay('1500');
  await toast(page).getByText('暂不能修改').waitFor();
  // The fault is still set, so a change would be refused again. That the provider opens for 2000
  // shows that this amount needed no change to be taken first.
  await pay('2000');
  await provider(page).getByText('￥2000.00').waitFor();
});

test('a payment that has been confirmed since its change got lost is shown', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  await open(page, 'pages/newpaybill.html?type=payment&cPayNo=SK-2001-0011');
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  await current(page).locator('[name=iAmount]').fill('1500');
  world.faults.set(router.HTTP_PAYMENT_SAVE, { silent: true });
  await tap(page, '提交');
  await answer(page, '稍后再试');
  world.faults.clear();
  // The status changes between the lost answer and the next submission. The client has to look at
  // the voucher again before it goes on, and to show it instead of paying it once more.
  world.payments.vouchers.find(({ cPayNo }) => cPayNo === 'SK-2001-0011')!.iPayMentStatusCode = 2;
  await tap(page, '提交');
  await current(page).getByText('账单详情').waitFor();
});

test('what an outside page has settled stays as it is, and what one fills elsewhere is typed', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare: ({ documents: { definitions } }) => {
      const name = 'define19';
      definitions[archive.payment] = [{ name, fieldName: name, showCaption: '外部单号', fieldType: fieldType.outside }];
    },
  });
  const settled = ['iPayType', 'iSettlementId', 'cVoucherType'];
  const thirdParam = { agent: 2001, amount: 500, disableFields: settled };
  await open(page, 'pages/newpaybill.html?bizId=11', { thirdParam });
  await current(page).getByText('现金结算').waitFor();
  // count() doesn't wait and would give 0 on a form that is still loading, too. The wait above is
  // what gives the zero its meaning.
  expect(
    await current(page)
      .getByRole('button', { name: /在线支付|结算方式|期初/ })
      .count(),
  ).toBe(0);
  await current(page).getByLabel('外部单号').fill('W17');
  await tap(page, '提交');
  await toast(page).getByText('付款成功').waitFor();
  expect(world.payments.vouchers.at(-1)).toMatchObject({ iAmount: 500, oPaymentDefine: { define19: 'W17' } });
});

test('the money goes through the channels of the organisation that gets it', async () => {
  const { page } = await openClient({ user: 'platform' });
  await openPayment(page, 'fromCorp=true');
  await tap(page, '在线支付');
  // The wait for the request starts before the click, or a quick request could be missed. The
  // orgId in the pattern ties it to the organisation that was just chosen.
  const choose = async (field: RegExp, name: string, orgId: number) => {
    await tap(page, field);
    await Promise.all([
      page.waitForRequest(new RegExp(`paytypes.*orgId=${orgId}`)),
      current(page).getByText(name).first().click(),
    ]);
  };
  await choose(/销售组织/, '杭州总部', 920);
  await choose(/财务组织/, '集团财务共享中心', 921);
});

test('money of one customer never comes from the account of another who was chosen before', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const choose = async (name: string) => {
    await tap(page, /客户名称/);
    await current(page).getByText(name).first().click();
    await current(page).getByText('支付方式').waitFor();
  };
  await openPayment(page, 'fromCorp=true');
  await current(page).getByText('现金结算').waitFor();
  // Only the accounts of the first customer are slow. The fault is cleared before the second one
  // is chosen, so that the answer for the first comes last.
  world.faults.set(router.HTTP_AGENT_GETAGENTFINANCIALLISTWITHOUTSTOPED, { delay: 1500 });
  const first = page.waitForRequest(/infrastructure\/financial\/query/);
  await choose('百味源副食商行');
  world.faults.clear();
  await choose('鼎泰来酒业');
  await (await (await first).response())!.finished();
  // The page needs a moment to handle the late answer. Without the pause the check could pass
  // before a wrong account had the chance to appear.
  await page.waitForTimeout(200);
  await current(page)
    .getByRole('button', { name: /汇款 无卡/ })
    .waitFor();
});

test('money of a customer who is chosen last goes to the usual account', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  await openPayment(page, 'fromCorp=true');
  await current(page).getByText('现金结算').waitFor();
  await current(page).locator('[name=iAmount]').fill('500');
  // The list of accounts takes a second, so the form is submitted before it is there. The
  // submission has to wait for it, or the voucher would go out without the usual account.
  world.faults.set(router.HTTP_AGENT_GETCORPRATIONFINNACIALACTIVELIST, { delay: 1000 });
  await tap(page, /客户名称/);
  await current(page).getByText('百味源副食商行').first().click();
  await tap(page, '提交');
  await toast(page).getByText('付款成功').waitFor();
  expect(world.payments.vouchers.at(-1)).toMatchObject({ iAmount: 500, iAgentFinanId: 2, iCorpFinanId: 21 });
});

test('a transfer that is changed keeps what is not offered any more, and what only the supplier sees', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const voucher = () => world.payments.vouchers.find(({ cPayNo }) => cPayNo === 'SK-2001-0011')!;
  const { iSettlementId, iCorpFinanId } = Object.assign(voucher(), {
    oPaymentDefine: { define61: '保证金', define62: 'A1', define63: '已核对' },
  });
  // The account is switched off here and the settlement is left out of the list below, so neither
  // is on offer any more. The form has to take both from the voucher itself.
  world.bankAccounts.ofUnits[11]!.find(({ id }) => id === iCorpFinanId)!.isEnabled = false;
  const ways = [{ id: 401, name: '现金结算' }];
  world.faults.set(router.HTTP_BASE_GETSETTLEMENTWAYLIST, { answer: { code: 200, data: ways } });
  await openPayment(page, 'type=payment&cPayNo=SK-2001-0011');
  await current(page)
    .getByRole('button', { name: /结算方式 对公转账/ })
    .waitFor();
  await current(page)
    .getByRole('button', { name: /收款 钱塘银行/ })
    .waitFor();
  await current(page).locator('[name=iAmount]').fill('800');
  await current(page).getByLabel('银行回单号').fill('A2');
  await tap(page, '提交');
  await toast(page).getByText('付款成功').waitFor();
  expect(voucher()).toMatchObject({ iAmount: 800, iCorpFinanId });
  // toEqual permits neither a lost field nor an added one: only define62 was edited, from A1 to
  // A2, and the other two have to come back unchanged.
  expect(voucher().oPaymentDefine).toEqual({ define61: '保证金', define62: 'A2', define63: '已核对' });
  expect(Number(voucher().iSettlementId)).toBe(iSettlementId);
});

test('a payment waits for the fields that the tenant has defined, but not for ever', async () => {
  const { page, world } = await openClient({ user: 'dealer', clock: true });
  const pay = async () => {
    // The hold is set before the form opens, or the request for the fields could slip through. It
    // is returned still closed, so the caller decides when the answer comes.
    const fields = await hold(page, /define\/list/);
    await openPayment(page, 'bizId=11');
    await fields.asked;
    await current(page)
      .getByRole('button', { name: /收款 钱塘银行/ })
      .waitFor();
    await current(page).locator('[name=iAmount]').fill('500');
    // The account and the amount are there by now, so it is the missing answer about the fields
    // that keeps the button disabled.
    expect(await current(page).getByRole('button', { name: '提交' }).isDisabled()).toBe(true);
    return fields;
  };
  const isTaken = async () => {
    await tap(page, '提交');
    await toast(page).getByText('付款成功').waitFor();
    return world.payments.vouchers.at(-1)!.oPaymentDefine;
  };
  (await pay()).release();
  expect(await isTaken()).toMatchObject({ define62: '' });

  const fields = await pay();
  // Ten seconds pass at once on the page's clock, after which the form can be submitted without
  // the fields. The voucher then has no oPaymentDefine at all, unlike the empty define62 above.
  await page.clock.fastForward(10_000);
  expect(await isTaken()).toBeUndefined();
  fields.release();
});

test('a transfer is recorded with a picture as proof and waits for the supplier', async () => {
  const { page, world } = await openClient({
    path: '/?host=app',
    user: 'dealer',
    prepare: ({ tenant }) => {
      // With this option a transfer needs a picture; other tests here record transfers without
      // one.
      tenant.unitOptions[11] = { PAYMENTACCESSORYEXIST: true };
    },
  });
  const before = world.payments.vouchers.length;
  await openPayment(page);
  await tap(page, /结算方式/);
  await page.getByRole('button', { name: '对公转账' }).click();
  await page.getByRole('button', { name: '完成' }).click();
  // A look at the other ways to pay changes nothing.
  await tap(page, '在线支付');
  await current(page).getByText('云桥收银台').waitFor();
  await tap(page, '线下支付');
  await current(page).getByText('对公转账').waitFor();
  await tap(page, /汇款/);
  await page.getByRole('button', { name: '无卡' }).click();
  // The picture and the bank card are both missing. The picture is reported first, so the message
  // about the card can come only after one was added.
  await tap(page, '提交');
  await toast(page).getByText('请上传相关凭证').waitFor();

  const pictures = current(page).getByLabel('查看图片');
  for (const count of [1, 2]) {
    await tap(page, '添加凭证');
    await page.getByText('从相册选择').click();
    await page.getByLabel('album/shop-front.jpg').click();
    await pictures.nth(count - 1).waitFor();
  }
  // The next picture comes under the finger.
  await current(page).getByLabel('删除').first().dblclick();
  // Two taps on the same spot may delete one picture only, and the one that has moved up has to
  // stay.
  expect(await pictures.count()).toBe(1);
  await tap(page, '提交');
  await toast(page).getByText('未选择银行卡').waitFor();
  await tap(page, /汇款/);
  await page.getByRole('button', { name: /越丰农村商业银行/ }).click();
  // After the refusal the form has to keep all that was entered, as the next submission goes out
  // without anything being filled in again.
  world.faults.set(router.HTTP_PAYMENT_SAVE, { answer: { code: 999, message: '账期已关闭' } });
  await tap(page, '提交');
  await toast(page).getByText('账期已关闭').waitFor();
  world.faults.clear();
  // The server may say no more than that it has the voucher.
  await page.route('**/paysave*', async (route) => {
    // The voucher is recorded although the reply names none. That is enough for a transfer,
    // whereas an online payment that gets the same reply is left in doubt.
    await route.fetch();
    await route.fulfill({ json: { code: 200, data: null } });
  });
  await current(page).getByRole('button', { name: '提交' }).dblclick();
  await toast(page).getByText('付款成功').waitFor();
  expect(newVouchers(world, before)).toMatchObject([
    { iPayType: 2, iPayMentStatusCode: 4, iAgentFinanId: 1, lsPaymentAttachments: [{ actionStatus: 'C' }] },
  ]);
  // 200 + 1052 = 1252 wait for confirmation, so nothing is left to pay although the supplier has
  // not confirmed the transfer yet.
  expect(moneyOf(world, orderNo)).toMatchObject({ unconfirmed: 1252, unpaid: 0, status: 'CONFIRMPAYMENT_ALL' });
});
