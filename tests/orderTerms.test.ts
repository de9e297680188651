/*
 * Drives the order screen in a browser page while the test itself reads and changes the server's
 * state, the world, so that what the user sees can be compared with what was stored. Dealer orders
 * start from openCheckout, which fills the cart and walks to the screen, and several end in
 * submit, which hands back the stored order; managers open an existing order by its number.
 * Refusals and delays go into world.faults by route, and they have to be there before the tap that
 * is to meet them and be cleared before the retry. Locators are looked up anew at each use, so one
 * can be defined before its screen is open.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import {
  answer,
  type Client,
  current,
  endLogins,
  hold,
  logIn,
  loseAnswer,
  open,
  openClient,
  tap,
  toast,
} from './client';

/**
 * Cart, addresses and contacts are all picked by this id, so it has to be the customer for whom
 * the user 'dealer' logs in.
 */
const DEALER = 2001;

/**
 * Leaves the order screen open with its folded rows unfolded, since the tests go straight on to
 * rows such as the contact or the invoice.
 */
async function openCheckout(): Promise<Client> {
  const client = await openClient({
    user: 'dealer',
    prepare: (world) => {
      // Emptied first, so that the 30 pieces put in next are the whole order, whatever the cart
      // held before.
      world.cart.lines = [];
      putInCart(world.cart, DEALER, sample.plain, 30);
      const options = { SHOWHOPERERECEIVEDATE: true, OPENCOUPONS: true, AGENTSYNCWMB: true, ALLOWMODIFYINVOICE: true };
      // Merged into the existing options rather than put in their place, so the tenant keeps its
      // other settings.
      Object.assign(world.tenant.options, options);
    },
  });
  const { page } = client;
  await page.click('[data-view=view-4]');
  await tap(page, '立即结算');
  await checkout(page).getByText('货品清单').waitFor();
  await tap(page, '展开更多');
  return client;
}

/**
 * A page matches only while it is the current one, so waiting for a screen also waits until it has
 * come to the front.
 */
const screen = (page: Page, name: string) => page.locator(`[data-page=${name}].page-current`);
const checkout = (page: Page) => screen(page, 'EditOrderDetail');
/**
 * The text may be any part of the row, its value as well as its label. That is why a test can
 * click a row by the value it has now and then wait for the same row under its new value.
 */
const row = (page: Page, text: string) => checkout(page).locator('.cell', { hasText: text }).first();
const goBack = (page: Page) => tap(page, '返回');
/**
 * Serves as an assertion: it fails by running out of time if the message never shows.
 */
const notice = (page: Page, text: string) => toast(page).getByText(text).waitFor();

/**
 * The file is made in memory and its type says nothing about its content, so its name is all that
 * tells a PDF from a picture.
 */
const choose = (page: Page, name: string) =>
  current(page)
    .locator('input[type=file]')
    .setInputFiles({ name, mimeType: 'application/octet-stream', buffer: Buffer.alloc(2048, 'a') });

async function submit({ page, world }: Client) {
  // Counted before the tap, so that a fast answer cannot slip in ahead of the count. The last
  // order is the new one only because orders are appended.
  const count = world.orders.length;
  await tap(page, '提交订单');
  await expect.poll(() => world.orders.length).toBe(count + 1);
  return world.orders.at(-1)!;
}

test('an address that is corrected while an order is written stands on it, although the list is late', async () => {
  const { page, world } = await openCheckout();
  await row(page, '周雨桐').click();
  await tap(page, '管理');
  await current(page).getByRole('button', { name: '编辑' }).first().click();
  await current(page).locator('[name=receiver]').fill('欧阳静宜');
  // The order of these steps matters. The save is caught before the tap, the list is slowed down
  // while the save is still waiting, and only then is the save let go, so a list that is read
  // after it is late for certain.
  const saving = await hold(page, router.HTTP_BASE_SAVESHIPTOADDRESS);
  await tap(page, '保存');
  await saving.asked;
  world.faults.set(router.HTTP_AGENT_GETAGENTADDRESSLISTBYAGENTID, { delay: 60_000 });
  saving.release();
  await notice(page, '保存成功');
  await tap(page, '返回');
  // With the list a minute away, the new name has to reach the order from the save itself.
  await row(page, '欧阳静宜').waitFor();
});

test('an invoice profile that is corrected while an order is written goes out as it is now, although the list is late', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  // Corrects the tax number and makes the next reading of the list late by the given time. The
  // delay is set only once the save has been asked for, so whatever is read before it keeps its
  // normal speed.
  const correct = async (taxNum: string, delay: number) => {
    await row(page, '发票信息').click();
    await tap(page, '管理');
    await current(page).locator('.card', { hasText: '专用发票' }).getByRole('button', { name: '编辑' }).click();
    await current(page).locator('[name=taxNum]').fill(taxNum);
    const saving = await hold(page, router.HTTP_AGENT_SAVEAGENTINVOICE);
    await tap(page, '保存');
    await saving.asked;
    world.faults.set(router.HTTP_AGENT_GETAGENTINVOICEBYAGENTID, { delay });
    saving.release();
    await notice(page, '保存成功');
  };
  // Here the list is 1.5 seconds late and the profile is tapped before it need have come, so the
  // row must show the corrected number and not the one from the older list.
  await correct('91330600MA2BXXXX99', 1500);
  await current(page).getByRole('button', { name: '专用发票' }).click();
  await row(page, '91330600MA2BXXXX99').waitFor();

  // The order's own one needs no tap.
  world.faults.clear();
  await correct('91330600MA2BXXXX77', 60_000);
  await goBack(page);
  await row(page, '91330600MA2BXXXX77').waitFor();
  // The row shows what the screen knows; the stored order shows that the same number was also
  // sent.
  expect(await submit(client)).toMatchObject({ cTaxNum: '91330600MA2BXXXX77' });
});

test('an address that is added while an order is written is used on it at once', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  await row(page, '周雨桐').click();
  await tap(page, '新建收货地址');
  // The form is still empty. Its complaints come one at a time: first the receiver, then, with
  // receiver and mobile filled in, the region.
  await tap(page, '保存并使用');
  await notice(page, '请输入收货人信息');
  await current(page).locator('[name=receiver]').fill('欧阳静宜');
  // The first three digits are full-width, as a Chinese keyboard may type them. They are expected
  // in the stored address and on the order as plain digits, 13600000099.
  await current(page).locator('[name=mobile]').fill('１３６00000099');
  await tap(page, '保存并使用');
  await notice(page, '请选择地区');
  await current(page).getByText('所在地区').click();
  // Chosen level by level, from the province down. The three names later stand in the order's
  // address in this order, with the country before them and the street after them.
  for (const region of ['江苏省', '苏州市', '昆山市']) await tap(page, region);
  await current(page).locator('[name=address]').fill('前进中路1号');
  await current(page).getByRole('switch', { name: '设为默认地址' }).click();

  // A refusal must leave the form filled in, because the second tap below saves it without
  // anything being typed again.
  world.faults.set(router.HTTP_BASE_SAVESHIPTOADDRESS, { answer: { code: 999, message: '地址暂时不能保存' } });
  await tap(page, '保存并使用');
  await notice(page, '地址暂时不能保存');
  world.faults.clear();
  await tap(page, '保存并使用');

  await row(page, '中国 江苏省 苏州市 昆山市 前进中路1号').waitFor();
  const own = world.addresses.filter(({ agentId }) => agentId === DEALER);
  // An array in toMatchObject must have the same length, so this also proves that the former
  // default address has lost its mark.
  expect(own.filter(({ isDefault }) => isDefault)).toMatchObject([
    { receiver: '欧阳静宜', mobile: '13600000099', countryCode: '86', area: '昆山市', region: expect.any(Number) },
  ]);
  // The new address is the last of the dealer's own, and its id on the order shows that the order
  // refers to it and does not merely copy its text.
  expect(await submit(client)).toMatchObject({
    iReceiveId: own.at(-1)!.id,
    cReceiver: '欧阳静宜',
    cReceiveMobile: '13600000099',
    cReceiveAddress: '中国 江苏省 苏州市 昆山市 前进中路1号',
  });
});

test('addresses are looked after from an order, whose own one stays', async () => {
  const { page, world } = await openCheckout();
  // Finds a card by any text on it, so it takes a street as readily as a receiver.
  const address = (receiver: string) => current(page).locator('.card', { hasText: receiver });
  // Filters anew at each call, because the list changes during the test. The items are the
  // server's own objects, so writing to one changes what the server will answer.
  const own = () => world.addresses.filter(({ agentId }) => agentId === DEALER);
  await row(page, '周雨桐').click();
  await tap(page, '管理');
  // The address in use is refused at once, while the other one further down is deleted only after
  // a question has been confirmed.
  await address('周雨桐').getByText('删除').click();
  await notice(page, '请勿删除正在使用的地址');
  await address('欧阳静宜').getByText('设为默认').click();
  await notice(page, '修改成功');
  expect(own().filter(({ isDefault }) => isDefault)).toMatchObject([{ receiver: '欧阳静宜' }]);
  await address('李大壮').getByText('删除').click();
  await answer(page, '确定');
  await address('李大壮').waitFor({ state: 'detached' });
  expect(own()).toHaveLength(2);

  // What is corrected in the address in use, the order gets as well.
  const { region, country } = own()[0]!;
  await address('周雨桐').getByText('编辑').click();
  await current(page).locator('[name=address]').fill('轻纺城大道290号');
  await tap(page, '保存');
  await address('轻纺城大道290号').waitFor();
  await tap(page, '管理');
  // Region and country were read before the edit, as the save may change this very object and a
  // later reading would then be compared with itself. Only the street was typed, and the rest must
  // come through the form unharmed.
  expect(own()[0]).toMatchObject({ address: '轻纺城大道290号', country, countryCode: '86' });
  expect(own()[0]!.region).toBe(region);
  // Going back without tapping a card is the point here: the order has to take over the correction
  // although nothing was chosen again.
  await goBack(page);
  await row(page, '轻纺城大道290号').waitFor();

  await row(page, '周雨桐').click();
  await current(page).getByPlaceholder('搜索').fill('笛扬路');
  // The search covers the street and not just the receiver. count() looks once and does not wait,
  // so the list has to be filtered as soon as the text is in.
  expect(await current(page).locator('.card').count()).toBe(1);
  await address('欧阳静宜').getByRole('button').click();
  await row(page, '笛扬路1366号').waitFor();

  // So it does when a colleague has corrected it.
  own().find(({ receiver }) => receiver === '欧阳静宜')!.address = '笛扬路1400号';
  // Opening the list is what brings the colleague's change in. The row is found by its receiver,
  // because the order may still show the old street at this moment.
  await row(page, '欧阳静宜').click();
  await address('笛扬路1400号').waitFor();
  await goBack(page);
  await row(page, '笛扬路1400号').waitFor();
});

test('an order goes out as its small screens have made it', async () => {
  const client = await openCheckout();
  const { page, world } = client;
  await row(page, '支付及发运方式').click();
  await screen(page, 'payment').waitFor();
  // Absence proves something only once the screen is there, hence the wait before it.
  expect(await current(page).getByText('支付方式', { exact: true }).count()).toBe(0);
  await tap(page, '现金结算');
  await tap(page, '客户自提');
  await current(page).getByRole('switch').click();
  // Making the choice the usual one is a request of its own. When it is refused, the user is told,
  // but the order must still take the way that was chosen.
  world.faults.set(router.HTTP_AGENT_SAVEAGENTWAYS, { answer: { code: 999, message: '默认方式未保存' } });
  await tap(page, '保存');
  await notice(page, '默认方式未保存');
  await row(page, '发运方式：客户自提').waitFor();
  world.faults.clear();

  await row(page, '联系人：').click();
  await current(page).locator('[name=cReceiveContacter]').fill('');
  await tap(page, '确定');
  await notice(page, '请输入收货联系人姓名');
  // Each number comes with its own country, and nobody's number takes the place of none.
  const [buyer, owner] = world.contacts.customers.filter(({ agentId }) => agentId === DEALER);
  // With 852 on the owner and no number on the third contact, the result can be traced. The owner
  // brings his number and 852, the buyer replaces both with his number and 86, and the last one
  // changes the name only. The order below therefore has the third name with the buyer's mobile
  // and +86.
  Object.assign(owner!, { countryCode: '852' });
  world.contacts.customers.push({ ...buyer!, id: 9001, fullName: '收货处', mobile: '' });
  for (const { fullName } of [owner!, buyer!, { fullName: '收货处' }]) {
    await tap(page, '选联系人');
    await tap(page, new RegExp(fullName));
  }
  await current(page).locator('[name=dHopeReceiveDate]').fill('2099-01-31');
  await tap(page, '确定');
  await row(page, '期望收货日期：2099-01-31').click();
  // A day that has been set can be taken back: the row goes away, and the order is stored with
  // null rather than an empty text.
  await current(page).locator('[name=dHopeReceiveDate]').fill('');
  await tap(page, '确定');
  await row(page, '期望收货日期').waitFor({ state: 'detached' });
  await row(page, '其他').click();
  await current(page).locator('.field', { hasText: '客户采购单号' }).locator('textarea').fill('CG-1');
  // The number of boxes follows from the pallets: 2 give 80, an empty field takes the row away,
  // and 2 again bring 80 back. Both numbers are stored as text, '2' and '80'.
  await current(page).locator('.field', { hasText: '随货托盘数' }).locator('input').fill('2');
  await tap(page, '确定');
  await row(page, '预估箱数：80').waitFor();
  // Defined while the screen is closed, which works because the locator is resolved only when it
  // is filled.
  const pallets = current(page).locator('.field', { hasText: '随货托盘数' }).locator('input');
  await row(page, '其他').click();
  await pallets.fill('');
  await tap(page, '确定');
  await row(page, '预估箱数：').waitFor({ state: 'detached' });
  await row(page, '其他').click();
  await pallets.fill('2');
  await tap(page, '确定');
  await row(page, '预估箱数：80').waitFor();

  await row(page, '可用优惠券').click();
  await current(page).getByRole('checkbox', { name: '满500减30' }).click();
  await tap(page, '确定');
  await row(page, '满500减30(代金券)').waitFor();

  // An order takes files of any size.
  await page.evaluate(() => Object.defineProperty(File.prototype, 'size', { value: 6_000_000 }));
  // Each file in the page now reports 6,000,000 bytes, although choose hands over only 2048.
  await choose(page, '采购合同.pdf');
  await row(page, '附件(1)').click();
  // The refused file must not be counted: after the retry the row says 2, not 3, and the stored
  // order has exactly these two files.
  world.faults.set('mf/uploadAttachments', { answer: { code: 999, message: '附件空间已满' } });
  await choose(page, '门店照片.jpg');
  await notice(page, '附件空间已满');
  world.faults.clear();
  await choose(page, '门店照片.jpg');
  await current(page).getByText('门店照片.jpg').waitFor();
  await goBack(page);
  await row(page, '附件(2)').waitFor();
  await checkout(page).getByPlaceholder('给商家留言').fill('送货前请先致电');

  // The amount is read only when no price is outstanding any more; before that, the bar could show
  // a sum that still changes.
  await checkout(page).locator('.unpriced').first().waitFor({ state: 'detached' });
  const paid = await checkout(page).locator('.bottom-bar .price').innerText();
  const order = await submit(client);
  expect(order).toMatchObject({
    oSettlementWay: { cName: '现金结算' },
    oShippingChoice: { cName: '客户自提' },
    cReceiveContacter: '收货处',
    cReceiveContacterPhone: buyer!.mobile,
    cReceiveContacterCountryCode: '+86',
    dHopeReceiveDate: null,
    oOrderDefine: { define1: 'CG-1', define4: '2', define12: '80' },
    orderCoupons: [{ couponPk: 'YHQ-0001' }],
    oAttachments: [{ cOriginalName: '采购合同.pdf' }, { cOriginalName: '门店照片.jpg' }],
    oOrderMemos: [{ cRemark: '送货前请先致电' }],
  });
  // Compared as a part of the text, since the bar may show more than the bare number.
  expect(paid).toContain(String(order.fPayMoney));
});

test('a way to ship that is to be the usual one stands on the order, though the answer is lost or the login has ended', async () => {
  const client = await openCheckout();
  const { page } = client;
  // Stops short of saving, so that each caller can first decide what is to go wrong with the save.
  const prefer = async (way: string) => {
    await row(page, '支付及发运方式').click();
    await tap(page, way);
    await current(page).getByRole('switch').click();
  };
  await loseAnswer(page, router.HTTP_AGENT_SAVEAGENTWAYS);
  await prefer('送货上门');
  await tap(page, '保存');
  // Nothing lies over the order.
  await prefer('客户自提');
  // The logins end after the choice but before the save, so the choice has to outlive the login
  // screen to stand on the order afterwards.
  await endLogins(client);
  await tap(page, '保存');
  await logIn(client, 'dealer');
  await tap(page, '展开更多');
  await row(page, '发运方式：客户自提').waitFor();
});

test('a manager sets who sells, when, and what the freight costs; the customer’s own data stays closed to him', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare: ({ tenant, orders }) => {
      Object.assign(tenant.options, { MODIFYORDERDATE: true, SHOWHOPERERECEIVEDATE: true });
      // Freight is opened for one unit, not in the tenant's general options, so the key must be
      // the unit to which the order belongs.
      tenant.unitOptions[11] = { OPENFREIGHT: true };
      // Only the customer can fill in the day that he has left out.
      for (const order of orders) Object.assign(order, { isRequiredHopeReceiveDate: true, dHopeReceiveDate: null });
    },
  });
  const order = () => world.orders.find(({ cStatusCode }) => cStatusCode === 'SUBMITORDER')!;
  // A deep copy, because saving may change the order in place and nothing would be left to compare
  // with.
  const before = structuredClone(order());
  const url = `pages/editOrderDetail.html?cOrderNo=${before.cOrderNo}`;
  await open(page, url);
  await tap(page, '展开更多');
  await row(page, '联系人：').click();
  await screen(page, 'BaseInfo').waitFor();
  expect(await current(page).locator('[name=cReceiveContacter]').count()).toBe(0);
  await tap(page, /^业务员/);
  await tap(page, /林晓燕/);
  // Full-width digits with a Chinese full stop in place of the decimal point; the order must end
  // up with the number 12.5.
  await current(page).locator('[name=fReight]').fill('１２。５');
  await current(page).locator('[name=dOrderDate]').fill('2026-07-02');
  await tap(page, '确定');
  await row(page, '业务员：林晓燕').waitFor();
  await tap(page, '提交订单');
  // The new salesperson is the sign that the save has arrived, so the other fields are compared
  // only after it.
  await expect.poll(() => order().cCorpContactUserName).toBe('林晓燕');
  // Only the day can be chosen. The time is the part after the space in the old value, and it has
  // to be kept.
  expect(order()).toMatchObject({
    dOrderDate: `2026-07-02 ${before.dOrderDate!.split(' ')[1]}`,
    fReight: 12.5,
    cReceiveContacter: before.cReceiveContacter,
  });
});

test('what a manager types before he learns that the customer’s data is locked neither stands there nor counts', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare: ({ tenant }) => {
      tenant.unitOptions[11] = { OPENFREIGHT: true };
    },
  });
  const { cOrderNo, fReight = 0 } = world.orders.find(({ cStatusCode }) => cStatusCode === 'SUBMITORDER')!;
  await open(page, `pages/editOrderDetail.html?cOrderNo=${cOrderNo}`);
  await tap(page, '展开更多');
  world.faults.set(router.HTTP_AGENT_GETAGENTEVNINFO, { answer: { code: 200, data: { cantmaintance: true } } });
  // The answer that locks the data is held back, which leaves the screen open for typing until the
  // lock is released.
  const lock = await hold(page, router.HTTP_AGENT_GETAGENTEVNINFO);
  await row(page, '联系人：').click();
  await tap(page, /^业务员/);
  await tap(page, /林晓燕/);
  // Bound to the field and not to its input, because the input disappears when the lock arrives
  // and the same field then shows plain text.
  const field = current(page).locator('.field', { hasText: '运费' });
  await field.locator('input').fill('');
  // Typed key by key and broken off after the point, so the lock meets a number that is not
  // finished.
  await field.locator('input').pressSequentially('12.');
  lock.release();
  await field.locator('input').waitFor({ state: 'detached' });
  // The stored freight is back, 0 if the order had none, and the salesperson picked in the
  // meantime is gone as well.
  expect(await field.locator('.field-value').innerText()).toBe(String(fReight));
  expect(await current(page).getByText('林晓燕').count()).toBe(0);
});

test('a manager who may not see the freight neither reads nor changes it', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare: ({ accounts, tenant }) => {
      tenant.unitOptions[11] = { OPENFREIGHT: true };
      const manager = accounts.find(({ user }) => user.cUserName === 'manager')!;
      // This manager gets three asterisks in place of the freight, and they must not find their
      // way into the order when he saves.
      manager.hiddenPrices = [{ cSettingCode: 'HIDPRICE', cFieldsCode: 'fReight', cReplaceValue: '***' }];
    },
  });
  const order = world.orders.find(({ cStatusCode }) => cStatusCode === 'SUBMITORDER')!;
  await open(page, `pages/editOrderDetail.html?cOrderNo=${order.cOrderNo}`);
  await tap(page, '展开更多');
  await row(page, '联系人：').click();
  await screen(page, 'BaseInfo').waitFor();
  await current(page).locator('.field', { hasText: '运费' }).getByText('***').waitFor();
  // Something else is changed so that there is a save to judge; without one, an untouched freight
  // would prove nothing.
  await tap(page, /^业务员/);
  await tap(page, /林晓燕/);
  await tap(page, '确定');
  await row(page, '业务员：林晓燕').waitFor();
  await tap(page, '提交订单');
  await expect
    .poll(() => world.orders.find(({ cOrderNo }) => cOrderNo === order.cOrderNo))
    .toMatchObject({
      cCorpContactUserName: '林晓燕',
      fReight: order.fReight,
    });
});

test('a memo that could not be saved keeps its text, and is never said twice; another one is revised', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const order = world.orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0004')!;
  order.oOrderMemos = [{ id: 7, cRemark: '周五之前送到' }];
  const memos = () => order.oOrderMemos?.map(({ cRemark }) => cRemark);
  const url = `pages/allMessage.html?cOrderNo=${order.cOrderNo}`;
  await open(page, url);
  await tap(page, '添加留言');
  await tap(page, '提交');
  await notice(page, '请输入留言!');
  const field = current(page).locator('textarea');
  // Of the 300 characters the first 255 stay in the field; the text is cut, not thrown away.
  await field.fill('长'.repeat(300));
  await notice(page, '最多只能输入255个字');
  expect((await field.inputValue()).length).toBe(255);
  // Deliberately the same words as the memo that is already there, so that equal text alone cannot
  // tell whether this one has been saved.
  await field.fill('周五之前送到');
  world.faults.set(router.HTTP_ORDER_ADDORDERMEMO, { answer: { code: 999, message: '留言暂时不能保存' } });
  await tap(page, '提交');
  await notice(page, '留言暂时不能保存');
  world.faults.clear();
  // The text is neither sent nor lost when the login has ended: after the new login the form opens
  // with it filled in.
  await endLogins(client);
  await tap(page, '提交');
  await logIn(client, 'dealer');
  await open(page, url);
  await tap(page, '添加留言');
  expect(await field.inputValue()).toBe('周五之前送到');
  // This request never reaches the server, while the next one is carried out and only its answer
  // is lost. To the user both look the same.
  await page.route(/addOrderMemo/, (route) => route.abort(), { times: 1 });
  await tap(page, '提交');
  await answer(page, '稍后再试');
  await loseAnswer(page, router.HTTP_ORDER_ADDORDERMEMO);
  await tap(page, '提交');
  await answer(page, '稍后再试');
  // Two quick taps after a save that did arrive. One memo was there, the aborted try added none,
  // the lost one added the second, and these taps must add no third.
  await current(page).getByText('提交').dblclick();
  await screen(page, 'allMessage').getByText('全部留言(2)').waitFor();
  expect(memos()).toEqual(['周五之前送到', '周五之前送到']);

  await current(page)
    .getByText(/周五之前送到/)
    .first()
    .click();
  await current(page).locator('textarea').fill('');
  await tap(page, '提交');
  await notice(page, '修改留言成功!');
  // The memo is empty now and has no text to be found by, so it is taken by its place.
  await current(page).locator('.card .cell').first().click();
  await current(page).locator('textarea').fill('周六也可以');
  // Its writer goes back before it is saved.
  world.faults.set(router.HTTP_ORDER_MODIFYORDERMEMO, { delay: 1000 });
  await tap(page, '提交');
  // Goes back during the second that the save takes. The message and the list must still follow
  // once it is done.
  await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await notice(page, '修改留言成功!');
  await screen(page, 'allMessage').getByText('周六也可以').waitFor();
  expect(memos()).toEqual(['周六也可以', '周五之前送到']);
  // Gives the memo another writer. The list is then left and opened again so that it is read anew,
  // and the memo can no longer be edited.
  Object.assign(order.oOrderMemos![0]!, { iUserId: 1 });
  await goBack(page);
  await open(page, url);
  await tap(page, /周六也可以/);
  await notice(page, '该条留言不可编辑!');
});

test('a memo is said again after another one, and where the earlier ones could not be read at first', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const order = world.orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0004')!;
  order.oOrderMemos = [{ id: 7, cRemark: '周五送' }];
  const send = async (text: string) => {
    await current(page).locator('textarea').fill(text);
    await tap(page, '提交');
  };
  world.faults.set(router.HTTP_ORDER_FINDORDERMEMOS, { silent: true });
  await open(page, 'pages/addMessage.html', { type: 'add', cOrderNo: order.cOrderNo });
  // The earlier memos cannot be read, so nothing is sent blindly: the user gets a message first,
  // and the text stays for the next tap.
  await send('周五送');
  await answer(page, '知道了');
  world.faults.clear();
  await page.route(/addOrderMemo/, (route) => route.abort(), { times: 1 });
  await tap(page, '提交');
  await answer(page, '稍后再试');
  // Both are stored although their answers are lost. The second one differs, so the text that
  // follows is no longer a repetition of the last try.
  for (const text of ['周五送', '周六送']) {
    await loseAnswer(page, router.HTTP_ORDER_ADDORDERMEMO);
    await send(text);
    await answer(page, '稍后再试');
  }
  await send('周五送');
  await notice(page, '增加留言成功!');
  // One memo from the start, two whose answers were lost and the last one make four; the aborted
  // try has left nothing.
  expect(order.oOrderMemos.map(({ cRemark }) => cRemark)).toEqual(['周五送', '周六送', '周五送', '周五送']);

  // The server has no list for an order without memos.
  world.faults.set(router.HTTP_ORDER_FINDORDERMEMOS, { answer: { code: 201, data: '' } });
  await open(page, 'pages/addMessage.html', { type: 'add', cOrderNo: order.cOrderNo });
  await send('不急');
  await notice(page, '增加留言成功!');
});
