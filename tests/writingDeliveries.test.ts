/*
 * Plays a user who writes deliveries, returns and invoices in a real browser page, against a
 * server whose whole state is the `world` object. Each test opens its own client. Where one needs
 * special data, it changes that world through `prepare`. From there it goes by the labels on the
 * screen, and mostly compares what `world` has stored with what was typed. Many steps lose an
 * answer, end a login or let a colleague write in between, so the order of the steps is part of
 * what is tested. Waiting for a price, a toast or a dialog is what keeps the next step from
 * running too early.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { archive } from '../records/defines';
import type { OrderRebate } from '../records/rebate';
import type { World } from '../server/world';
import { answer, current, endLogins, inClient, join, logIn, loseAnswer, open, openClient, tap, toast } from './client';

/** 96 boxes of milk at 5.20, of which 48 wait to be sent with another delivery. */
const ORDER = 'XSDD-2001-0003';

/**
 * The locator is looked up anew at each use, so a constant that holds it outlasts a redrawn page.
 * The name matches as a part of the label, too.
 */
const field = (page: Page, name: string) => current(page).getByRole('textbox', { name });

/** In a list only the quantity in use is a field. */
async function quantityField(page: Page) {
  // The click turns the shown number into a text box; before it there is nothing that `field`
  // could find. It fails when the page has several such groups, so an order with two lines has to
  // choose one itself.
  await current(page).getByRole('group', { name: '发货数量' }).locator('.stepper-value').click();
  return field(page, '发货数量');
}

/**
 * Gives the order 60 of one rebate and 30 of the other. That is more than ten boxes are worth (10
 * × 5.20 = 52) and less than forty are (208), so both the capped and the full case can be reached
 * by the quantity alone.
 */
function useRebates({ documents, orders, tenant }: World) {
  const order = orders.find(({ cOrderNo }) => cOrderNo === ORDER)!;
  // The cast hides that a rebate has just these two fields here; whatever else is read from it is
  // undefined.
  const rebate = (cUseWayCode: OrderRebate['cUseWayCode'], fOrderRebateMoney: number) =>
    ({ cUseWayCode, fOrderRebateMoney }) as OrderRebate;
  order.oRebates = [rebate('TOORDER', 60), rebate('TOCASH', 30)];
  order.oOrderDetails[0]!.oSKU.cSpecDescription = '容量:250ml';
  tenant.unitOptions[11] = { OPENFREIGHT: true };
  tenant.options.OPENSTOCK = true;
  // Taken out before the list is replaced, because both new definitions are copies of it. The one
  // for the lines must be filled in before a delivery is sent. The one for the header is required
  // as well, but has `enableType` 0, and the test that keeps the definitions sends its delivery
  // without ever filling it in.
  const [engraving] = documents.definitions[archive.deliveryLine]!;
  documents.definitions[archive.deliveryLine] = [{ ...engraving!, requiredType: 2 }];
  documents.definitions[archive.deliveryHeader]!.push({ ...engraving!, enableType: 0, requiredType: 1 });
}

// The first sending reaches the server but not the user, who then goes on writing. Sending again
// must change the delivery that is already there: the count grows by one in the whole test, and
// the last entry carries the later values.
test('a part of what is left of an order is sent, once, though the first answer gets lost', async () => {
  const { page, world } = await openClient({ user: 'manager', prepare: useRebates });
  await open(page, `pages/orderDetail.html?oid=${ORDER}`);
  await tap(page, '发货');
  await current(page).getByRole('button', { name: '娟姗纯牛奶' }).waitFor();
  await current(page).getByText('已发货/总数量:48/96盒').waitFor();
  await current(page).getByText('容量:250ml').waitFor();
  const quantity = await quantityField(page);
  // Of 96 boxes 48 are left, so 999 is cut down to 48 and doesn't stay in the field.
  await quantity.fill('999');
  await toast(page).getByText('超过最大可发货数量').waitFor();
  expect(await quantity.inputValue()).toBe('48');
  // The first digit has full width, as a Chinese keyboard may write it. It has to be read as 10,
  // which gives 10 × 5.20 = 52.00.
  await quantity.fill('１0');
  await current(page).getByText('52.00').first().waitFor();

  // The rebate of the order is more than these goods are worth.
  const rebate = field(page, '整单返利');
  await rebate.waitFor();
  // The order has 60 to give, but the goods are worth 52, and the smaller of the two is proposed.
  expect(await rebate.inputValue()).toBe('52');
  await rebate.fill('55');
  await toast(page).getByText('本次发货对应的整单返利金额不能超过本次发货单合计金额').waitFor();
  // The Chinese full stop counts as a decimal point, and the freight below loses its third
  // decimal: 52 − 12.5 + 8 = 47.50.
  await rebate.fill('12。5');
  await field(page, '运费').fill('8.009');
  await current(page).getByText('47.50').waitFor();

  await tap(page, '请输入物流信息');
  await tap(page, /物流公司/);
  await tap(page, '浙东快运');
  await field(page, '物流单号').fill('ZD99');
  await tap(page, '保存');
  await current(page).getByText('物流单号：ZD99').waitFor();
  // One character more than the 127 that are kept; the stored remark is compared with 127 at the
  // end.
  await field(page, '给商家留言').fill('请'.repeat(128));
  await toast(page).getByText('超过最大字符数').waitFor();

  // This try is refused, since the required engraving of the line is still empty. The deliveries
  // are counted only after it.
  await tap(page, '确定');
  await toast(page).getByText('表体自定义项【瓶身刻字】不能为空！').waitFor();
  await current(page).getByText('请填写瓶身刻字').click();
  await field(page, '瓶身刻字').fill('开业大吉');
  await tap(page, '确定');
  await current(page).getByText('开业大吉').waitFor();
  const photo = { name: '装车.png', mimeType: 'image/png', buffer: Buffer.from('photo') };
  await current(page).locator('input[type=file]').setInputFiles(photo);
  await current(page).getByText('附件(1)').waitFor();

  const before = world.deliveries.length;
  // The server takes the delivery, but nobody hears of it.
  await loseAnswer(page, router.HTTP_DELIVERY_SUBMIT);
  await tap(page, '确定');
  // The dialog shows that the try is over, so the world can be read right after it without another
  // wait.
  await page.locator('.layer.open').getByRole('button').click();
  expect(world.deliveries).toHaveLength(before + 1);
  expect(world.deliveries.at(-1)).toMatchObject({ fRebateToOrderMoney: 12.5, fRealMoney: 47.5 });
  // The ten that the server has already count for this delivery.
  await quantity.fill('40');
  // Were the ten counted as somebody else's, 38 would be left and 40 would be too many. Accepted,
  // they make 40 × 5.20 = 208.00.
  await current(page).getByText('208.00').nth(1).waitFor();
  await current(page).getByText('附件(1)').click();
  await current(page).locator('input[type=file]').setInputFiles(photo);
  // Both files have the same name, so only a second match proves that the new one has been added
  // beside the first.
  await current(page).getByText('装车.png').nth(1).waitFor();
  await tap(page, '返回');
  await current(page).getByText('附件(2)').waitFor();
  // Neither does he hear of the change.
  await loseAnswer(page, router.HTTP_DELIVERY_MODIFY);
  await tap(page, '确定');
  await answer(page, '稍后再试');
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  await page.locator('[data-page=newDeliverOrder]').waitFor({ state: 'detached' });
  expect(world.deliveries).toHaveLength(before + 1);
  // The new quantity has brought the order's rebate back from 12.5 to its full 60, as the goods
  // now cover it: 208 − 60 + 8 = 156. Freight, logistics number and remark come from before the
  // first sending and must have survived both lost answers.
  expect(world.deliveries.at(-1)).toMatchObject({
    cOrderNo: ORDER,
    fTotalMoney: 208,
    fRebateToOrderMoney: 60,
    fReight: 8,
    fRealMoney: 156,
    cLogisticsBillNo: 'ZD99',
    oShippingMemo: { cRemark: '请'.repeat(127) },
    oDeliveryDetails: [{ iSendQuantity: 40 }],
  });
  expect(world.files.attachments).toHaveLength(2);
});

// A new quantity has the rebates worked out again, which overwrites what was typed. Sending has to
// stop at that point and show the new amounts; only the next tap may send them.
test('rebates that the manager had lowered are not used in full before he has seen it', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare: (prepared) => {
      useRebates(prepared);
      // Without this the required engraving would hold up the sending before the rebates matter.
      prepared.documents.definitions = {};
    },
  });
  const before = world.deliveries.length;
  await open(page, `corpPages/newDeliverOrder.html?orderNo=${ORDER}`);
  const quantity = await quantityField(page);
  await field(page, '整单返利').fill('12');
  await field(page, '抵现返利').fill('5');
  // 47 × 5.20 = 244.40 covers 60 and 30 together, so both come back in full, in place of the 12
  // and the 5.
  await quantity.fill('47');
  await tap(page, '确定');
  await toast(page).getByText('返利金额已重新计算').waitFor();
  expect(await field(page, '整单返利').inputValue()).toBe('60');
  expect(world.deliveries).toHaveLength(before);
  await field(page, '整单返利').fill('12');
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  // Only the first rebate has been lowered a second time. The other keeps its recalculated 30, not
  // the 5 from before.
  expect(world.deliveries.at(-1)).toMatchObject({ fRebateToOrderMoney: 12, fRebateToCashMoney: 30 });

  // What is left besides is unknown until the saved delivery is priced anew.
  await open(page, `corpPages/newDeliverOrder.html?deliveryNo=${world.deliveries.at(-1)!.cDeliveryNo}`);
  await (await quantityField(page)).fill('46');
  await tap(page, '确定');
  await toast(page).getByText('返利金额已重新计算').waitFor();
  // The stored delivery still says 12, so the tap that met the new amounts has sent nothing.
  expect(world.deliveries.at(-1)).toMatchObject({ fRebateToOrderMoney: 12 });
});

test('the rebates that are typed hold while another one is corrected and a quantity only left', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare: (prepared) => {
      useRebates(prepared);
      prepared.documents.definitions = {};
      const [line] = prepared.orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0001')!.oOrderDetails;
      const { oOrderDetails } = prepared.orders.find(({ cOrderNo }) => cOrderNo === ORDER)!;
      // The second line is worth 1 × 52, so there is still something to send, and to use rebates
      // on, when the first line's quantity is emptied.
      oOrderDetails.push({ ...line!, id: 9001, iQuantity: 1, fTransactionPrice: 52 });
    },
  });
  let prices = 0;
  // Listens before the page opens, so that a price asked for while it loads would be counted, too.
  page.on('request', (request) => {
    if (request.url().includes('getDeliveryMoney')) prices += 1;
  });
  await open(page, `corpPages/newDeliverOrder.html?orderNo=${ORDER}`);
  // Real keys, unlike `fill`, let the client see each step: 52 is first 5, and an emptied field is
  // first nothing. Selecting everything makes the first key replace the old value.
  const type = async (name: string, ...keys: string[]) => {
    await field(page, name).click();
    await page.keyboard.press('Control+a');
    for (const key of keys) await page.keyboard.press(key);
  };
  await current(page).getByRole('group', { name: '发货数量' }).first().locator('.stepper-value').click();
  await type('发货数量', 'Backspace');
  await current(page).locator('.delivery-amounts').getByText('52.00').waitFor();
  await type('整单返利', '2', '0');
  await type('抵现返利', 'Backspace');
  // 52 is all that the goods are worth and leaves no room for the other rebate. After the
  // correction to 20 that room is back, yet the field that was emptied has to stay empty.
  await type('整单返利', '5', '2');
  await type('整单返利', '2', '0');
  expect(await field(page, '抵现返利').inputValue()).toBe('');
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  // One request for the whole run: typing in the rebates and sending ask for no further price.
  expect(prices).toBe(1);
  expect(world.deliveries.at(-1)).toMatchObject({ fTotalMoney: 52, fRebateToOrderMoney: 20, fRebateToCashMoney: 0 });
});

// Two ways out of a lost answer. Sent again unchanged, the delivery is recognised as saved.
// Changed in between, it can't be written over without the right to edit, so the user learns its
// number and the server keeps the earlier quantity.
test('a delivery is found again where the server keeps no keys, also by who may not change it', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare: ({ accounts }) => {
      const manager = accounts.find(({ user }) => user.cUserName === 'manager')!;
      manager.rights = manager.rights.filter((right) => right !== 'deliveryOrderEdit');
    },
  });
  const before = world.deliveries.length;
  const isListed = () => page.locator('[data-page=newDeliverOrder]').waitFor({ state: 'detached' });
  // Lets the server answer and takes the key out of each line on the way back, so the client must
  // recognise its delivery by something else. The world itself keeps its data.
  await page.route('**/getDeliveryByNo*', async (route) => {
    const reply = await (await route.fetch()).json();
    for (const line of reply.data.oDeliveryDetails) delete line.idKey;
    await route.fulfill({ json: reply });
  });
  await loseAnswer(page, 'submitDelivery');
  // The first price never comes.
  await page.route('**/getDeliveryMoney*', () => {}, { times: 1 });

  await open(page, `corpPages/newDeliverOrder.html?orderNo=${ORDER}`);
  // Begun before the typing, or the request could be over before anybody waits for it. It has to
  // be out before 20 is typed, so that the price for 10 is the one that hangs and 20 × 5.20 =
  // 104.00 arrives on its own.
  const asked = page.waitForRequest('**/getDeliveryMoney*');
  await (await quantityField(page)).fill('10');
  await asked;
  await field(page, '发货数量').fill('20');
  await current(page).locator('.delivery-amounts').getByText('104.00').first().waitFor();
  await tap(page, '确定');
  await answer(page, '稍后再试');
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  await isListed();
  expect(world.deliveries).toHaveLength(before + 1);

  await open(page, `corpPages/newDeliverOrder.html?orderNo=${ORDER}`);
  await (await quantityField(page)).fill('5');
  await loseAnswer(page, 'submitDelivery');
  await tap(page, '确定');
  await answer(page, '稍后再试');
  // The server already has 5. The 6 must neither replace it nor become a third delivery.
  await field(page, '发货数量').fill('6');
  await tap(page, '确定');
  await page.getByText(`刚才的单据已保存为${world.deliveries.at(-1)!.cDeliveryNo}`).waitFor();
  await answer(page, '确定');
  await isListed();
  // Comparing the whole rest of the list checks its length as well: two deliveries, and none for
  // the 6.
  expect(world.deliveries.slice(before)).toMatchObject([
    { oDeliveryDetails: [{ iSendQuantity: 20 }] },
    { oDeliveryDetails: [{ iSendQuantity: 5 }] },
  ]);
});

// Two delivery pages of one order lie above each other, with the order between them. Back on the
// lower one, neither its 10 nor the 40 of the upper one stands there but the 48 that are left, and
// just that has to be sent.
test('who comes back to a delivery below another one of the same order sends what stands on the screen', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  // A message may lead to the order while he writes.
  for (const [pieces, price] of [
    ['10', '52.00'],
    ['40', '208.00'],
  ] as const) {
    await open(page, `pages/orderDetail.html?oid=${ORDER}`);
    await tap(page, '发货');
    await (await quantityField(page)).fill(pieces);
    // The price shows that the quantity has been taken in before the next page is opened on top.
    await current(page).locator('.delivery-amounts').getByText(price).first().waitFor();
  }
  await tap(page, '返回');
  await current(page).getByText('订单详情').waitFor();
  await tap(page, '返回');
  await current(page).getByRole('group', { name: '发货数量' }).getByText('48').waitFor();
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  expect(world.deliveries.at(-1)).toMatchObject({ cOrderNo: ORDER, oDeliveryDetails: [{ iSendQuantity: 48 }] });
});

// What has been typed outlives a login, both for a new delivery and for a stored one. It ends when
// it is saved, or when the stored delivery has changed on the server in the meantime.
test('a delivery is still there for its writer when his login has ended meanwhile', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const address = `corpPages/newDeliverOrder.html?orderNo=${ORDER}`;
  await open(page, address);
  const quantity = await quantityField(page);
  // The login ends before the typing, so it is the typing that leads to the login screen, and the
  // 7 has to be kept although the server never took it.
  await endLogins(client);
  await quantity.fill('7');
  await page.waitForSelector('#mylogin');
  await logIn(client, 'manager');
  await open(page, address);
  expect(await field(page, '发货数量').inputValue()).toBe('7');
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  expect(world.deliveries.at(-1)).toMatchObject({ cOrderNo: ORDER, fTotalMoney: 36.4 });
  await open(page, address);
  // 48 − 7 = 41 are left, so the saved 7 is not offered once more as something unfinished.
  await current(page).getByRole('group', { name: '发货数量' }).getByText('41').waitFor();

  const delivery = world.deliveries.at(-1)!;
  const stored = `corpPages/newDeliverOrder.html?deliveryNo=${delivery.cDeliveryNo}`;
  const logInAgain = async () => {
    await endLogins(client);
    // Makes the client ask the server for something, so that it notices the ended login without a
    // change to the form.
    await inClient(page, ({ vn }) => vn.rest.loadAuths());
    await logIn(client, 'manager');
    await open(page, stored);
  };
  await open(page, stored);
  await (await quantityField(page)).fill('9');
  await tap(page, '添加商品备注');
  await field(page, '备注').fill('轻放');
  await logInAgain();
  await field(page, '发货数量').waitFor();
  expect(await field(page, '发货数量').inputValue()).toBe('9');
  // Another document that he has looked at takes nothing away.
  await open(page, 'pages/expenseOrder.html?oid=FYD-2001-0001&fromCorp=true');
  await tap(page, '返回');
  await tap(page, '添加商品备注');
  expect(await field(page, '备注').inputValue()).toBe('轻放');
  // What a colleague has changed meanwhile is not undone.
  delivery.oDeliveryDetails[0]!.iSendQuantity = 5;
  // The quantity has just been set to 5 in the server's own record. The 9 rests on the older
  // state, so it is dropped with a message.
  await logInAgain();
  await toast(page).getByText('单据已有变化').waitFor();
  await current(page).getByRole('group', { name: '发货数量' }).getByText('5').waitFor();
});

// Before it writes, the client compares the stored delivery with the one it started from. A
// foreign change stops it and loads the new state; a change that it sent itself, without hearing
// the answer, does not.
test('nobody writes over what a colleague has changed in a delivery, but everybody over his own lost try', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const address = 'corpPages/newDeliverOrder.html?deliveryNo=FHDD-2001-0004';
  // Searched for at each call, so the checks hold whether saving alters the record or puts a new
  // one in its place.
  const delivery = () => world.deliveries.find(({ cDeliveryNo }) => cDeliveryNo === 'FHDD-2001-0004');
  const memo = field(page, '给商家留言');
  await open(page, address);
  await memo.fill('轻放');
  const colleague = await join(client, 'manager');
  await open(colleague, address);
  await (await quantityField(colleague)).fill('24');
  await tap(colleague, '确定');
  await toast(colleague).getByText('保存成功').waitFor();

  // Without knowing what the delivery says now, nothing is sent, and nothing lost.
  await page.route('**/getDeliveryByNo*', (route) => route.abort(), { times: 1 });
  await tap(page, '确定');
  await answer(page, '知道了');
  expect(await memo.inputValue()).toBe('轻放');
  await tap(page, '确定');
  await toast(page).getByText('单据已有变化').waitFor();
  await current(page).getByRole('group', { name: '发货数量' }).getByText('24').waitFor();
  expect(await memo.inputValue()).toBe('');
  // The colleague's 24 boxes, 24 × 5.20 = 124.80, are untouched by both taps.
  expect(delivery()).toMatchObject({ fTotalMoney: 124.8, oDeliveryDetails: [{ iSendQuantity: 24 }] });
  delivery()!.cReceiver = '诸葛晓明';
  // The quantity is the same this time; a different receiver alone must stop the sending, too.
  await tap(page, '确定');
  await toast(page).getByText('单据已有变化').waitFor();

  await current(page).getByText('诸葛晓明').click();
  await current(page).getByPlaceholder('收货人姓名').fill('李大壮');
  await tap(page, '保存');
  await (await quantityField(page)).fill('36');
  await loseAnswer(page, router.HTTP_DELIVERY_MODIFY);
  await tap(page, '确定');
  await answer(page, '稍后再试');
  expect(delivery()).toMatchObject({ oDeliveryDetails: [{ iSendQuantity: 36 }] });
  // The server says 36 while the page was loaded with 24. That difference is his own doing, so 30
  // goes through, together with the receiver from the lost try.
  await field(page, '发货数量').fill('30');
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  expect(delivery()).toMatchObject({ cReceiver: '李大壮', oDeliveryDetails: [{ iSendQuantity: 30 }] });
});

test('the invoice of a delivery is issued once, with what its order says of the buyer', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const delivery = world.deliveries.find(({ cDeliveryNo }) => cDeliveryNo === 'FHDD-2001-0003')!;
  // A sum as text, with the remainder of binary fractions; the invoice has to say 2250.6.
  delivery.fPayMoney = '2250.6000000000004';
  await open(page, 'pages/deliveryInfo.html?oid=FHDD-2001-0003');
  await tap(page, '开发票');
  await field(page, '发票抬头').waitFor();
  expect(await field(page, '纳税人识别号').inputValue()).toBe('913300000000002001');
  // Emptied, and then the buyer is switched to a private one. The request must still carry the
  // number that the order gave.
  await field(page, '纳税人识别号').fill('');
  await tap(page, '个人');
  await tap(page, '开票');
  await toast(page).getByText('请输入电子邮箱').waitFor();
  await field(page, '邮箱地址').fill('zhou@example.com');
  await field(page, '手机号码').fill('１３８00000001');

  // The server issues it, and fails before it can say so.
  await page.route(`**/${router.HTTP_DELIVERY_SAVEINVOICE.split('?')[0]}*`, async (route) => {
    await route.fetch();
    await route.fulfill({ json: { code: 500, message: 'timeout' } });
  });
  // The text must match what the client sends letter for letter, or the wait runs out. Requests
  // without a body have null here.
  const sent = page.waitForRequest((request) => !!request.postData()?.includes('perosn'));
  await tap(page, '开票');
  expect((await sent).postDataJSON()).toMatchObject({ buyerTaxNo: '913300000000002001' });
  await page.locator('.toast.error').waitFor();
  await tap(page, '开票');
  await toast(page).getByText('开票成功').waitFor();
  await page.locator('[data-page=deliveryInfo].page-current').waitFor();
  expect(delivery).toMatchObject({ invoiceMoney: 2250.6, invoiceSerialNo: 'FP20010003' });
  // The delivery shows at once what has been done.
  await current(page).getByRole('button', { name: '开发票' }).waitFor({ state: 'detached' });
});

test('an invoice outlasts the login; one that was issued without an answer has no later changes, and the user is told', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const begin = async () => {
    await open(page, 'pages/deliveryInfo.html?oid=FHDD-2001-0003');
    await tap(page, '开发票');
  };
  await begin();
  await field(page, '邮箱地址').fill('zhou@example.com');
  await field(page, '手机号码').fill('13800000001');
  await endLogins(client);
  await tap(page, '开票');
  await logIn(client, 'manager');
  await begin();
  // Asked repeatedly, since the field can be there before the kept text is filled in.
  await expect.poll(() => field(page, '邮箱地址').inputValue()).toBe('zhou@example.com');
  await loseAnswer(page, router.HTTP_DELIVERY_SAVEINVOICE);
  await tap(page, '开票');
  await answer(page, '稍后再试');
  // Typed after the invoice was issued, so it can't be part of it; the next tap has to say so and
  // issue nothing new.
  await field(page, '发票抬头').fill('百味源商贸');
  await tap(page, '开票');
  await page.locator('.open .dialog').getByText('刚才的发票已开具，其中没有您之后的修改。').waitFor();
  await answer(page, '知道了');
  await page.locator('[data-page=deliveryInfo].page-current').waitFor();
  expect(world.deliveries.find(({ cDeliveryNo }) => cDeliveryNo === 'FHDD-2001-0003')?.invoiceSerialNo).toBeTruthy();
});

test('who may not see prices changes a delivery and a return without changing what they are worth', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare: ({ accounts, returns }) => {
      const account = (name: string) => accounts.find(({ user }) => user.cUserName === name)!;
      account('manager').hiddenPrices = account('hidden').hiddenPrices;
      returns[3]!.cSaleReturnStatus = 'SUBMITSALERETURN';
    },
  });
  // Finds amounts with two decimals that begin with a digit from 1 to 9, such as 124.80; 0.00 may
  // stand on the page.
  const readsNoPrice = async () => expect((await current(page).innerText()).match(/[1-9][\d,]*\.\d\d/g)).toBeNull();

  await open(page, 'pages/deliveryInfo.html?oid=FHDD-2001-0004');
  await tap(page, '编辑');
  await (await quantityField(page)).fill('24');
  await current(page).getByText('(1箱)').waitFor();
  await readsNoPrice();
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  // 24 × 5.20 = 124.80: the total follows the quantity although the page showed no price.
  expect(world.deliveries.at(-1)).toMatchObject({ cDeliveryNo: 'FHDD-2001-0004', fTotalMoney: 124.8 });

  await open(page, 'pages/deliveryInfo.html?oid=FHDD-2001-0003');
  await tap(page, '开发票');
  await field(page, '发票抬头').waitFor();
  await readsNoPrice();

  // A deep copy, because saving may write into the very record that is compared afterwards.
  const before = structuredClone(world.returns[3]!);
  await open(page, `corpPages/editReturnOrder.html?cSaleReturnNo=${before.cSaleReturnNo}`);
  const warehouses = current(page).getByRole('button', { name: '更多', exact: false }).filter({ hasText: '仓' });
  await warehouses.nth(1).click();
  await tap(page, '杭州下沙中心仓');
  await current(page).getByText('杭州下沙中心仓').waitFor();
  await readsNoPrice();
  await tap(page, '确定');
  await toast(page).getByText('保存成功').waitFor();
  const [first, second] = world.returns[3]!.oSaleReturnDetails;
  // `toEqual` treats undefined like a missing field, so the first line must be as before and name
  // no warehouse. Only the second line, whose picker was used, gets one, and it keeps its amount.
  expect(first).toEqual({ ...before.oSaleReturnDetails[0], iStockId: undefined });
  expect(second).toMatchObject({ iStockId: 601, fSalePayMoney: before.oSaleReturnDetails[1]!.fSalePayMoney });
});

test('a delivery and a return open also where the server has null, and what is gone says so', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const empty = [
    ...['cReceiveZipCode', 'cLogisticsBillNo', 'cLogisticsUserName', 'oCorpLogistics', 'oAttachments', 'dSendDate'],
    ...[
      'fTotalMoney',
      'fRebateToOrderMoney',
      'fRebateToCashMoney',
      'fReight',
      'cSpecDescription',
      'oStock',
      'cRemark',
      'stockVo',
    ],
    ...['oAgent', 'oSKU', 'iQuantity', 'iSendQuantity', 'fTransactionPrice', 'fSalePayMoney', 'cProductUnitName'],
  ];
  await page.route(/getDeliveryByNo|getSaleReturnBySaleReturnNo/, async (route) => {
    const reply = await (await route.fetch()).json();
    const { oDeliveryDetails, oSaleReturnDetails, oSaleReturnPrices = [] } = reply.data;
    // A delivery and a return name their lines differently, and a delivery has no list of prices,
    // hence the fallbacks. The header, each line and each price get null for all the names, also
    // for those they never had.
    for (const record of [reply.data, ...(oDeliveryDetails ?? oSaleReturnDetails), ...oSaleReturnPrices]) {
      for (const field of empty) record[field] = null;
    }
    await route.fulfill({ json: reply });
  });
  for (const address of [
    'pages/deliveryInfo.html?oid=FHDD-2001-0004',
    'corpPages/newDeliverOrder.html?deliveryNo=FHDD-2001-0004',
    `corpPages/editReturnOrder.html?cSaleReturnNo=${world.returns[0]!.cSaleReturnNo}`,
  ]) {
    await open(page, address);
    // Without this wait an empty page would pass the check below, which only looks for what must
    // not be there.
    await current(page).getByText('合计金额').waitFor();
    expect(await current(page).innerText()).not.toMatch(/null|undefined|NaN|\{0\}/);
  }
  // An old link says what has become of the order.
  await open(page, 'corpPages/newDeliverOrder.html?orderNo=XSDD-0');
  await current(page).getByText('单据不存在').waitFor();
});
