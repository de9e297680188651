/*
 * Walks refunds, rebates, withdrawals, payments and expense orders through writing, changing and
 * auditing, as the supplier's staff and as the customer. The tests act in the browser and then
 * read the records of the simulated world, which they also alter directly to play a colleague, a
 * refusal by the server or a record that has gone. Where two sides take part, a second page joins
 * the same world, so what one does is there for the other. Many steps first provoke a refusal and
 * then correct the form.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { Article } from '../server/goods/articles';
import { sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import type { World } from '../server/world';
import {
  agree,
  answer,
  current,
  endLogins,
  inClient,
  join,
  logIn,
  loseAnswer,
  open,
  openClient,
  tap,
  toast,
} from './client';

/**
 * The first tap opens the field's choices, which then are the current page. Several entries may
 * contain the name, so the first one is taken.
 */
const choose = async (page: Page, field: RegExp, name: string) => {
  await tap(page, field);
  await current(page).getByText(name).first().click();
};

test('a refund is written once, though its answer got lost, and changed until it is audited', async () => {
  const { page, world } = await openClient({ user: 'platform' });
  const { vouchers } = world.payments;
  // The world comes with vouchers of its own, so only the difference in their number tells how
  // many were written.
  const before = vouchers.length;
  await open(page, 'corpPages/refundOrderModify.html');
  await tap(page, '确定');
  await toast(page).getByText('请选择客户').waitFor();
  await choose(page, /客户名称/, '嘉兴市南湖区万家惠连锁超市有限公司');
  // The financial organization depends on the sales organization, so asking for it first must be
  // refused.
  await tap(page, /财务组织/);
  await toast(page).getByText('请选择销售组织').waitFor();
  await choose(page, /销售组织/, '沅禾酒水食品');
  await choose(page, /财务组织/, '沅禾财务中心');
  // Wide digits and an ideographic full stop are accepted as a number, and the third decimal
  // doesn't survive: 120.505 is stored as 120.5.
  await current(page).getByLabel('退款金额').fill('１２０。505');
  await tap(page, '线下退款');
  // The server writes the refund, but the client never hears of it and can't know whether it did.
  await loseAnswer(page, 'saveRefund');
  await tap(page, '确定');
  await answer(page, '稍后再试');
  // The amount is changed between the two attempts. The second must find the refund already
  // written, say that it lacks this change, and leave 120.5 stored with no second voucher.
  await current(page).getByLabel('退款金额').fill('130');
  await tap(page, '确定');
  await page.getByText('其中没有您之后的修改').waitFor();
  await answer(page, '取消');
  await current(page).getByText('新增退款单').waitFor({ state: 'detached' });
  expect(vouchers.length).toBe(before + 1);
  const refund = vouchers.at(-1)!;
  expect(refund).toMatchObject({
    cPayType: 'REFUND',
    iAgentId: 2003,
    salesOrgId: 110,
    settlementOrgId: 910,
    iAmount: 120.5,
    cRefundPayDirection: 'OFFLINE',
  });

  await open(page, `pages/refundOrderInfo.html?oid=${refund.cPayNo}`);
  await tap(page, '编辑');
  await current(page).getByText('嘉兴市南湖区万家惠连锁超市有限公司').waitFor();
  // The customer is shown but is no button any more: a stored refund can't be moved to another
  // one.
  expect(
    await current(page)
      .getByRole('button', { name: /客户名称/ })
      .count(),
  ).toBe(0);
  // One character more than fits: the toast appears and 255 are kept.
  await current(page).getByLabel('备注').fill('长'.repeat(256));
  await toast(page).getByText('最多只能输入255个字').waitFor();
  // Waiting begins before the tap, since the request may leave at once.
  const sent = page.waitForRequest('**/saveRefund?*');
  await tap(page, '确定');
  // The number and the creation date go back to the server as they were stored, which marks this
  // as a change of that refund and not a new one.
  expect((await sent).postDataJSON().refund).toMatchObject({
    cPayNo: refund.cPayNo,
    dPayCreateDate: refund.dPayCreateDate,
  });
  await toast(page).getByText('保存成功').waitFor();
  expect(vouchers.at(-1)).toMatchObject({ ...refund, remark: '长'.repeat(255) });
});

// Each row gives a name for the title, the address of a stored voucher, the label of its amount,
// and a way to change that amount on the server behind the client's back.
test.each([
  [
    'refund',
    'corpPages/refundOrderModify.html?cPayNo=TK-2001-0008',
    '退款金额',
    ({ payments }: World, iAmount: number) =>
      Object.assign(payments.vouchers.find(({ cPayNo }) => cPayNo === 'TK-2001-0008')!, { iAmount }),
  ],
  [
    'payment',
    'pages/newpaybill.html?type=payment&cPayNo=SK-2001-0011',
    '支付金额',
    ({ payments }: World, iAmount: number) =>
      Object.assign(payments.vouchers.find(({ cPayNo }) => cPayNo === 'SK-2001-0011')!, { iAmount }),
  ],
  [
    'expense order',
    'pages/expenseOrder.html?oid=FYD-2001-0002',
    '金额',
    ({ expenseOrders }: World, price: number) =>
      Object.assign(expenseOrders.find(({ expenseOrderNo }) => expenseOrderNo === 'FYD-2001-0002')!, { price }),
  ],
])('what was typed into a stored %s outlives a login, but not the change of a colleague', async (...given) => {
  const [, address, label, setAmount] = given;
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const amount = current(page).getByLabel(label);
  // The client learns of the ended login from its next request, which loadAuths provokes. After
  // the new login the same voucher is opened again, so its field shows either what was typed or
  // what is stored.
  const loseLogin = async () => {
    await endLogins(client);
    await inClient(page, ({ vn }) => vn.rest.loadAuths());
    await logIn(client, 'manager');
    await open(page, address);
    await amount.waitFor();
  };
  await open(page, address);
  // The expense order opens for reading and needs this tap before its amount can be typed; the
  // other two addresses lead straight to a form.
  if (address.includes('expense')) await tap(page, '编辑');
  await amount.fill('66');
  await loseLogin();
  expect(await amount.inputValue()).toBe('66');
  // A colleague changes the stored amount. It has the same digits as the 66 typed before, so only
  // a comparison that minds the decimal point notices it.
  setAmount(world, 6.6);
  await loseLogin();
  await toast(page).getByText('单据已有变化').waitFor();
  expect(await amount.inputValue()).toBe('6.6');
  // This time the change comes while the form is open, so it shows only on saving. The save must
  // be refused, and 77 must replace the typed 66.
  setAmount(world, 77);
  await amount.fill('66');
  // The payment form loads its ways to pay separately; saving waits until they are there.
  if (address.includes('newpaybill')) await current(page).getByText('对公转账').first().waitFor();
  // The three forms name their button differently. The anchors keep longer labels with the same
  // words from matching.
  await tap(page, /^(确定|保存|提交)$/);
  await toast(page).getByText('单据已有变化').waitFor();
  if (address.includes('expense')) await tap(page, '编辑');
  await expect.poll(() => amount.inputValue()).toBe('77');
});

test('a refund is written also where the ways to settle it are kept from its writer', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  // From here on this one request is answered with a refusal, while the others work as usual.
  world.faults.set(router.HTTP_BASE_GETSETTLEMENTWAYLIST, { answer: { code: 999, message: '无权查看结算方式' } });
  await open(page, 'corpPages/refundOrderModify.html');
  await toast(page).getByText('无权查看结算方式').waitFor();
  await choose(page, /客户名称/, '绍兴市柯桥区百味源副食商行');
  await current(page).getByLabel('退款金额').fill('35');
  const sent = page.waitForRequest('**/saveRefund?*');
  await tap(page, '确定');
  // With no list to choose from, the field is left out of the request altogether, and the refund
  // is saved nevertheless.
  expect((await sent).postDataJSON().refund).not.toHaveProperty('iSettlementId');
  await toast(page).getByText('保存成功').waitFor();

  const { vouchers } = world.payments;
  const refund = vouchers.at(-1)!;
  await open(page, `pages/refundOrderInfo.html?oid=${refund.cPayNo}`);
  await current(page).getByText(refund.cPayNo).waitFor();
  // The refund vanishes from the server while its page is still open, so the audit must end in a
  // message that it doesn't exist.
  vouchers.pop();
  await tap(page, '审核');
  await agree(page);
  await current(page).getByText('单据不存在').waitFor();
});

test('a rebate is granted for some products, and for money in place of them before its audit', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    // With both options on, a rebate has a source. The form isn't asked for one below, yet 471 is
    // saved, so it comes filled in.
    prepare: ({ tenant }) => Object.assign(tenant.options, { STARTREBATESOURCE: true, REQUIREDEBATESOURCE: true }),
  });
  const swiped = (name: string) => current(page).locator('.swipe-row', { hasText: name });
  // Opens the picker, presses the first 选购 in the row of each product and confirms. Called again,
  // it adds to what was picked before.
  const pick = async (...articles: Article[]) => {
    await tap(page, /选择商品/);
    for (const { cName } of articles) {
      await current(page).locator('.product-row', { hasText: cName }).getByLabel('选购').first().click();
    }
    await tap(page, '确定');
  };
  await open(page, 'corpPages/rebateModify.html');
  await tap(page, '分摊返利');
  // Products can be picked only once the customer is known.
  await tap(page, /选择商品/);
  await toast(page).getByText('请选择客户').waitFor();
  await choose(page, /客户名称/, '绍兴市柯桥区百味源副食商行');
  await pick(sample.plain, sample.tiers);
  await swiped(sample.tiers.cName).waitFor();
  // The button to delete lies behind the row until somebody swipes. Dispatching the event reaches
  // it without a gesture, where a real click would wait for it to be visible.
  await swiped(sample.plain.cName).locator('.swipe-action').dispatchEvent('click');
  await agree(page);
  await swiped(sample.plain.cName).waitFor({ state: 'detached' });
  // The same product is picked a second time and must still give a single entry.
  await pick(sample.tiers);
  await tap(page, '黑名单');
  await tap(page, '确定');
  await toast(page).getByText('请输入返利金额').waitFor();
  await current(page).getByLabel('返利金额').fill('66.6');
  // Only the first of the two dates is set here, and the form refuses to save until the second one
  // follows.
  await current(page).getByLabel('有效期限').fill('2030-01-01');
  await tap(page, '确定');
  await toast(page).getByText('请选择正确的有效期限').waitFor();
  await current(page).locator('[type=date]').nth(1).fill('2030-12-31');
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  const [sku] = sample.tiers.lsProductSkus;
  const rebate = world.rebates.at(-1)!;
  // The blacklist comes out as isWiteList false, and the last day counts in full, up to 23:59:59.
  expect(rebate).toMatchObject({
    agent: 2001,
    cUseWayCode: 'TOPRODUCT',
    fRebateMoney: 66.6,
    rebateSourceId: 471,
    isWiteList: false,
    rebateProducts: [{ productName: sample.tiers.cName, productId: sample.tiers.id, skuId: sku!.id }],
    dValidEndDate: '2030-12-31 23:59:59',
  });
  expect(rebate.rebateProducts).toHaveLength(1);

  await open(page, `pages/rebateOrderInfo.html?oid=${rebate.cRebateNo}`);
  await tap(page, '编辑');
  await tap(page, '直接抵现');
  await tap(page, '期初');
  const sent = page.waitForRequest('**/voucher/rebate?*');
  await tap(page, '确定');
  const body = (await sent).postDataJSON();
  // The number and the creation date stay those of the stored rebate, so the change lands on it
  // instead of granting another.
  expect(body).toMatchObject({ rebateNo: rebate.cRebateNo, createDate: rebate.createDate, voucherType: 'QICHU' });
  // An absent key can't be told by matching an object, so the keys themselves are looked at: money
  // in place of products is sent without an end date.
  expect(Object.keys(body)).not.toContain('validEndDate');
  const changed = { cUseWayCode: 'TOCASH', isWiteList: false, dValidEndDate: undefined };
  // The request has only been sent so far, so the stored rebate is polled until the server has
  // dealt with it.
  await expect.poll(() => world.rebates.at(-1)).toMatchObject(changed);
});

test('a rebate comes to its customer once it is audited, for orders of the products that it is meant for', async () => {
  const [nuts] = sample.plain.lsProductSkus;
  const client = await openClient({
    user: 'manager',
    prepare: ({ cart, rebates }) => {
      // The cart holds nothing but 20 of the one product, so whether a rebate fits depends on that
      // product alone.
      cart.lines = [];
      putInCart(cart, 2001, sample.plain, 20);
      // Both rebates name the same product, one as the only one allowed and the other as the only
      // one excluded. The first waits for its audit and is the FL-2001-8001 opened below, so the
      // order of the two matters.
      const [forNuts, forOthers] = rebates.filter(({ cUseWayCode }) => cUseWayCode === 'TOPRODUCT');
      const products = { rebateProducts: [{ productName: sample.plain.cName, skuId: nuts!.id }] };
      Object.assign(forNuts!, { isAudited: false, cTitle: '坚果专项返利', isWiteList: true, ...products });
      Object.assign(forOthers!, { cTitle: '坚果除外', isWiteList: false, ...products });
    },
  });
  const { page, world } = client;
  await open(page, 'pages/rebateOrderInfo.html?oid=FL-2001-8001');
  await tap(page, '审核');
  await agree(page);
  await toast(page).getByText('确认成功').waitFor();

  // The customer gets a page of his own in the same world and thus sees the rebate just audited.
  const customer = await join(client, 'dealer');
  await customer.click('[data-view=view-4]');
  await tap(customer, '立即结算');
  // The amount within the text varies, so a pattern leaves it open.
  await current(customer)
    .getByText(/本次使用 .* 元返利/)
    .click();
  const rebate = current(customer).locator('.card', { hasText: '坚果专项返利' }).locator('input');
  await rebate.fill('30.5');
  // Leaving the field makes the client take the amount over before it is confirmed.
  await rebate.blur();
  // The other rebate's card has been used already, so the list is drawn and a count of zero means
  // that the excluded one isn't offered.
  expect(await current(customer).getByText('坚果除外').count()).toBe(0);
  await tap(customer, '确定');
  await current(customer).getByText('30.50').first().waitFor();
  await tap(customer, '提交订单');
  await expect.poll(() => world.orders.at(-1)!.oRebates).toMatchObject([{ fOrderRebateMoney: 30.5 }]);

  await open(page, 'pages/rebateOrderInfo.html?oid=FL-2001-8001');
  // Of the 680 granted, the order took 30.50, which leaves 649.50.
  await current(page).getByText('649.50').waitFor();
  // Money of the rebate is in use, so its audit can't be taken back any more; a change is what
  // remains.
  expect(await current(page).getByRole('button', { name: '弃审' }).count()).toBe(0);
  await current(page).getByRole('button', { name: '变更' }).waitFor();
});

/** An order of the customer takes money of one rebate, and a carton of the goods of another. */
function useRebates({ orders }: World) {
  // The order belongs to the customer who holds both rebates, and what it uses sets the lower
  // limits in the test below: 80.5 in money and one carton of goods.
  const order = orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0004')!;
  order.oRebates = [{ cRebateNo: 'FL-2001-8001', cUseWayCode: 'TOPRODUCT', fOrderRebateMoney: 80.5 }];
  const [line] = order.oOrderDetails;
  // The line is copied and then marked as goods returned by a rebate; 12 pieces are one carton.
  order.oOrderDetails.push({ ...line!, iRebateReturnProductId: 80041, iQuantity: 12, iAuxUnitQuantity: 1 });
}

test('a rebate in use is changed, but never below what has been used', async () => {
  const { page, world } = await openClient({ user: 'manager', prepare: useRebates });
  const grant = (number: string) => world.rebates.find(({ cRebateNo }) => cRebateNo === number)!;
  await open(page, 'pages/rebateOrderInfo.html?oid=FL-2001-8001');
  await tap(page, '变更');
  await tap(page, '确定');
  await toast(page).getByText('请输入变更备注').waitFor();
  // Each gift takes two UTF-16 units, so the text has 4 + 22 = 26 of them. Ten whole gifts are
  // stored, 24 units, and no half of a character is left at the end.
  await current(page)
    .getByLabel('备注')
    .fill(`季度核算${'🎁'.repeat(11)}`);
  // A tenth below the 80.5 already used: the field is put up to that amount, and this tap saves
  // nothing.
  await current(page).getByLabel('返利金额').fill('80.4');
  await tap(page, '确定');
  await toast(page).getByText('输入数量不能小于80.5').waitFor();
  expect(await current(page).getByLabel('返利金额').inputValue()).toBe('80.5');
  // A manager who has typed less sees what is possible before he saves it.
  expect(grant('FL-2001-8001').fRebateMoney).toBe(680);
  await current(page).getByLabel('返利金额').fill('800');
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  expect(grant('FL-2001-8001')).toMatchObject({ fRebateMoney: 800, memo: `季度核算${'🎁'.repeat(10)}` });

  // The second rebate gives goods instead of money, so its limit is counted in the unit of each
  // line.
  await open(page, 'pages/rebateOrderInfo.html?oid=FL-2001-8004');
  await tap(page, '变更');
  await current(page).getByLabel('备注').fill('少发一箱');
  const goods = current(page).locator('.line-entry', { hasText: sample.bottlesOrCartons.cName });
  const cartons = goods.locator('input');
  // One carton has been used, so 0 is put back to 1. As with the money, the first tap only
  // corrects and the second one saves.
  await cartons.fill('0');
  await goods.getByText('已使用:1箱').waitFor();
  await tap(page, '确定');
  await toast(page).getByText('输入数量不能小于1').waitFor();
  expect(await cartons.inputValue()).toBe('1');
  expect(grant('FL-2001-8004').memo).not.toBe('少发一箱');
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  // The first line keeps its 48, and the line in cartons goes down to the one already used.
  expect(grant('FL-2001-8004').lsRebateReturnProducts!.map(({ iQuantity }) => iQuantity)).toEqual([48, 1]);
});

test('a withdrawal is agreed to by the supplier and carried out by its customer', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  // This is the world's own record, not a copy, so its status can be read again after each step: 0
  // when waiting, 1 when agreed to, 3 when paid out.
  const withdrawal = world.withdrawals.find(({ statusCode }) => statusCode === 0)!;
  const address = `corpPages/withdrawalOrderInfo.html?oid=${withdrawal.withdrawalNo}`;
  const customer = await join(client, 'dealer');
  await open(customer, address);
  await current(customer).getByText('待审核').first().waitFor();
  // The status has been awaited, so the page is drawn: the customer has nothing to press before
  // the supplier agrees.
  expect(await current(customer).locator('.action-bar').count()).toBe(0);

  await open(page, address);
  // The first audit is refused by the server. The page must show the reason and keep its button,
  // so that the second attempt can succeed once the fault is cleared.
  world.faults.set(router.HTTP_WITHDRAWAL_CONFIRM, { answer: { code: 999, message: '账户已冻结' } });
  await tap(page, '审核');
  await agree(page);
  await toast(page).getByText('账户已冻结').waitFor();
  world.faults.clear();
  await tap(page, '审核');
  await agree(page);
  await toast(page).getByText('确认成功！').waitFor();
  expect(withdrawal.statusCode).toBe(1);

  // The customer's page still shows the status from before, so he leaves it and opens it again to
  // get the button for the payout.
  await inClient(customer, ({ myApp }) => myApp.back());
  await open(customer, address);
  await tap(customer, '提现');
  await agree(customer);
  await toast(customer).getByText('提现成功！').waitFor();
  expect(withdrawal).toMatchObject({ statusCode: 3, payName: '周雨桐' });
});

test('vouchers open also where the server has null', async () => {
  const { page } = await openClient({ user: 'manager' });
  // These names keep their values, since they carry the answer itself, the numbers and states, and
  // the amounts and products the pages can't do without. Whatever has another name becomes null.
  const known = [
    ...['code', 'message', 'data', 'cPayNo', 'iAmount', 'iPayMentStatusCode', 'rebateNo', 'rebateStatus'],
    ...['useWayCode', 'rebateMoney', 'withdrawalNo', 'statusCode', 'amount', 'rebateReturnProducts'],
    ...['productName', 'price'],
  ];
  // The real answer is fetched first and then thinned out, so the test follows the server's own
  // data instead of a made-up reply.
  await page.route(/get(Refund|Payment)Detail|\/(rebate\/FL|withdrawal\/TX|expenseorder\/detail)/i, async (route) => {
    const reply = await (await route.fetch()).text();
    // The reviver is also called for the root, with an empty name, and for array entries, with
    // their index; both must pass or the whole answer would be null. It works from the inside out,
    // so an object under an unlisted name is lost with all it holds.
    const wiped = (name: string, value: unknown) =>
      !name || /^\d+$/.test(name) || known.includes(name) ? value : null;
    await route.fulfill({ json: JSON.parse(reply, wiped) });
  });
  // Each address comes with a text that shows up once its voucher is drawn; without that wait the
  // check could pass on an empty page.
  for (const [address, text] of [
    ['pages/orderStatus-pay.html?cPayNo=SK-2001-0010', '余额'],
    ['pages/expenseOrder.html?oid=FYD-2001-0001', '未付金额：￥'],
    ['pages/refundOrderInfo.html?oid=TK-2001-0008', '退款金额'],
    ['corpPages/refundOrderModify.html?cPayNo=TK-2001-0008', '退款金额'],
    ['pages/rebateOrderInfo.html?oid=FL-2001-8007', '返利金额'],
    ['corpPages/rebateModify.html?cRebateNo=FL-2001-8007', '返利金额'],
    ['corpPages/rebateChange.html?cRebateNo=FL-2001-8001', '返利金额'],
    ['corpPages/rebateChange.html?cRebateNo=FL-2001-8004', '返货商品清单'],
    ['corpPages/withdrawalOrderInfo.html?oid=TX-2001-0004', '提现金额'],
  ] as const) {
    await open(page, address);
    await current(page).getByText(text).first().waitFor();
    // What stands in input fields isn't part of innerText, so their values are collected on their
    // own. A null turned into text would show in either place.
    const typed = await current(page)
      .locator('input, textarea')
      .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));
    expect([await current(page).innerText(), ...typed].join()).not.toMatch(/null|undefined/);
  }
  // One that is gone says so.
  await open(page, 'corpPages/rebateModify.html?cRebateNo=FL-0');
  await current(page).getByText('单据不存在').waitFor();
});
