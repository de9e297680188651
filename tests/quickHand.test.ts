/*
 * Plays a user whose next tap lands before he can have seen what the last one did, and checks that
 * whatever has moved under the finger does not take it. The usual course is to measure a place,
 * act, let the content change, tap the old place and settle, and then look at `world` or at the
 * page that is current. Where the moment matters, hold keeps a request waiting until release is
 * called. Other tests guard the opposite: quick taps that are meant must count, and late pages
 * must open or stay away depending on what happened meanwhile.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import { reach } from '../server/orders/orderSteps';
import { answer, current, hold, open, openClient, tap } from './client';

/** Things move, as they do for most people. */
const context = { reducedMotion: 'no-preference' } as const;

/**
 * Coordinates within the window, not within the page: scrolling or new content leaves them
 * pointing at something else, which is what these tests make use of.
 */
type Place = readonly [x: number, y: number];

/** Where a button stands. */
async function placeOf(page: Page, name: string | RegExp): Promise<Place> {
  const button = current(page).getByRole('button', { name }).first();
  // Scrolling comes before measuring, since it shifts the box. It also waits for the button, so
  // some tests call placeOf merely to make sure that the button is there. A box at x 100 with
  // width 80 gives 140.
  await button.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await button.boundingBox())!;
  return [x + width / 2, y + height / 2];
}

/** Taps before the user can have seen what the last tap has done. */
const tapQuickly = (page: Page, place: Place) => page.touchscreen.tap(...place);

/**
 * The event carries 2 for a quick press and 1 otherwise, which lets the page tell a hasty
 * repetition from a press of its own.
 */
const pressBack = (page: Page, hand?: 'quick') =>
  page.evaluate((detail) => document.dispatchEvent(new CustomEvent('backEvent', { detail })), hand ? 2 : 1);

/** Until all that a tap might have begun has come to an end. */
const settle = (page: Page) => page.waitForTimeout(500);

test.each([
  ['pages/scart.html', '立即结算', '提交订单'],
  ['pages/orderDetail.html?oid=XSDD-2001-0004', '去付款', '提交'],
])('%s: the second tap on "%s" is not for "%s"', async (address, first, second) => {
  const { page, world } = await openClient({
    user: 'dealer',
    context,
    // Without goods in the cart there would be nothing to settle in the first case. The second
    // case does not depend on them.
    prepare: ({ cart }) => putInCart(cart, 2001, sample.plain, 3),
  });
  await open(page, address);
  // Both counts are held, so one body serves both cases: the first could add an order, the second
  // a payment voucher.
  const held = [world.orders.length, world.payments.vouchers.length];
  const place = await placeOf(page, first);
  await page.mouse.click(...place);
  const below = await placeOf(page, second);
  // Guards the test itself. If the second button stood 30 pixels or more away, the tap might miss
  // it and the counts would prove nothing.
  expect(Math.hypot(place[0] - below[0], place[1] - below[1])).toBeLessThan(30);
  await tapQuickly(page, place);
  await settle(page);
  // The second button must still be there: the tap has neither sent the form nor led elsewhere.
  await placeOf(page, second);
  expect([world.orders.length, world.payments.vouchers.length]).toEqual(held);
});

// The pattern is anchored at both ends, so that 提交订单 or a longer label does not pass for 提交.
test.each([
  ['orderLists', 'pages/ordersList.html', /^提交$/],
  ['messageCenter', 'pages/messageCenter.html', '删除'],
])('%s: the second tap on a row is not for what takes its place', async (name, address, button) => {
  const { page } = await openClient({ user: 'dealer', context });
  await open(page, address);
  const place = await placeOf(page, button);
  await page.mouse.click(...place);
  // The second tap follows half a second later, when the list has had time to change. Were it
  // taken by a row, another page would be current at the end.
  await settle(page);
  await tapQuickly(page, place);
  await settle(page);
  await page.locator(`.page-current[data-page=${name}]`).waitFor();
});

test('what closes under the finger lets no quick tap through, and takes nothing along that is below', async () => {
  const { page, world } = await openClient({ user: 'dealer', context });
  const before = world.payments.vouchers.length;
  await open(page, 'pages/newpaybill.html?orderNo=XSDD-2001-0004&bizId=11&orgId=110');
  await tap(page, '线下支付');
  // The form is filled in first, so that a stray tap on 提交 would really produce a voucher. With a
  // field missing, the form itself might refuse and hide the mistake.
  await current(page).getByLabel('银行回单号').fill('20261224001');
  // Measured while the form lies open, because the layer opened next covers it.
  const submit = await placeOf(page, '提交');
  await tap(page, /^收款/);
  await page.locator('.open').getByRole('button', { name: /银行/ }).last().click();
  await tapQuickly(page, submit);
  await settle(page);
  expect(world.payments.vouchers).toHaveLength(before);

  await tap(page, /结算方式/);
  await page.locator('.open .wheel').waitFor();
  await pressBack(page);
  // The first press closes the wheel. The quick one after it must not leave the form as well: the
  // submission below needs the form with its entries and has to add exactly one voucher.
  await pressBack(page, 'quick');
  await settle(page);
  await tap(page, '提交');
  await expect.poll(() => world.payments.vouchers.length).toBe(before + 1);
});

test('an address is chosen: a quick tap elsewhere does not send the order', async () => {
  // Motion is reduced here, unlike in the shared context, so the protection cannot rest on an
  // animation that is still running.
  const { page, world } = await openClient({
    user: 'dealer',
    context: { reducedMotion: 'reduce' },
    prepare: ({ cart }) => putInCart(cart, 2001, sample.plain, 3),
  });
  const before = world.orders.length;
  await open(page, 'pages/scart.html');
  await tap(page, '立即结算');
  const submit = await placeOf(page, '提交订单');
  await tap(page, /周雨桐/);
  await tap(page, /李大壮/);
  await placeOf(page, '提交订单');
  // Even 150 ms after the button is back, a tap at its old place has to be held off.
  await page.waitForTimeout(150);
  await tapQuickly(page, submit);
  await settle(page);
  expect(world.orders).toHaveLength(before);
});

test('a list that is read again moves under the finger: its neighbours stay as they are', async () => {
  const { page, world } = await openClient({ user: 'dealer', context });
  await open(page, 'pages/ordersList.html');
  const place = await placeOf(page, /^提交$/);
  await current(page).getByText('XSDD-2001-0005').click();
  await current(page).getByText('订单详情').waitFor();
  // A colleague has deleted it.
  const deleted = world.orders.findIndex(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0005');
  world.orders.splice(deleted, 1);
  // Set up before going back, since returning makes the list read again. Held like this, the old
  // rows stay in place until release.
  const { asked, release } = await hold(page, router.HTTP_ORDER_GETORDERS);
  await tap(page, '返回');
  await asked;
  await settle(page);
  // The last touch before the answer lies far from the measured place. The tap that follows is
  // therefore no repetition, and what makes it stray is that the list has moved.
  await page.mouse.click(5, 400);
  release();
  // The tap has to come after the row has gone, when the rows below have moved up to the measured
  // place.
  await current(page).getByText('XSDD-2001-0005').waitFor({ state: 'detached' });
  await tapQuickly(page, place);
  await settle(page);
  await page.locator('.page-current[data-page=orderLists]').waitFor();
});

test('addresses are read again and move under the finger: none of them becomes the default', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    context,
    prepare: ({ addresses }) => {
      // With the same address on the cards, their heights do not differ for that reason, so the
      // next card comes to stand where the deleted one stood.
      for (const one of addresses) one.address = '笛扬路1366号';
    },
  });
  await open(page, 'pages/addrList.html?edit=true');
  const card = current(page).locator('.card').nth(1);
  const id = world.addresses.findIndex(({ receiver }) => receiver === '李大壮');
  await card.getByText('李大壮').waitFor();
  const { asked, release } = await hold(page, router.HTTP_AGENT_GETAGENTADDRESSLISTBYAGENTID);
  await card.getByText('编辑').click();
  await current(page).locator('[name=receiver]').waitFor();
  await tap(page, '返回');
  await asked;
  await settle(page);
  // Measured while the old list is still held on the screen; after the deletion this point belongs
  // to another card, or to none.
  const tick = (await card.getByText('设为默认').boundingBox())!;
  await page.mouse.click(5, 400);
  // A colleague has deleted it.
  world.addresses.splice(id, 1);
  release();
  await current(page).getByText('李大壮').waitFor({ state: 'detached' });
  await tapQuickly(page, [tick.x + 5, tick.y + 5]);
  await settle(page);
  // One default address for this dealer, and still the same one: the length of the array is
  // compared too.
  expect(world.addresses.filter(({ agentId, isDefault }) => agentId === 2001 && isDefault)).toMatchObject([
    { receiver: '周雨桐' },
  ]);
});

test('an order that is read again gets other buttons under the finger: it is not led back', async () => {
  const { page, world } = await openClient({ user: 'manager', context });
  const order = world.orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0004')!;
  await open(page, `pages/orderDetail.html?oid=${order.cOrderNo}`);
  await tap(page, '去付款');
  await current(page).getByRole('button', { name: '提交' }).waitFor();
  // A colleague confirms it.
  reach(order, 'CONFIRMORDER');
  // Returning reads the order again. As long as that is held, the buttons of the old status remain
  // and 驳回 can be measured.
  const { asked, release } = await hold(page, router.HTTP_ORDER_GETDETAILFLOW);
  await tap(page, '返回');
  await asked;
  await settle(page);
  const place = await placeOf(page, '驳回');
  await current(page).getByText('单据日期').click();
  release();
  // Waits until the new status has drawn its buttons. The old place of 驳回 is tapped only then,
  // when 回退 may lie under it.
  await placeOf(page, '回退');
  await tapQuickly(page, place);
  await settle(page);
  // Had 回退 taken the tap, the order would have left the status that the colleague gave it.
  expect(order.cStatusCode).toBe('CONFIRMORDER');
});

test('a page that comes late stays away from what has been opened meanwhile', async () => {
  const { page } = await openClient({ user: 'dealer', context });
  await open(page, 'pages/addrList.html?edit=true');
  await current(page).getByText('周雨桐').waitFor();
  // Holds the loading of the page itself, not of its data; the slash in its address is encoded as
  // %2F. A plain route name would not match here.
  const { asked, release } = await hold(page, /rotues=pages%2Faddr-new/);
  await current(page).getByRole('button', { name: '编辑' }).first().click();
  await asked;
  // The dialog is opened by the user while the page is on its way, so the page that arrives late
  // has to give way to it.
  await current(page).getByRole('button', { name: '删除' }).first().click();
  await page.locator('.open .dialog').waitFor();
  release();
  await settle(page);
  await page.locator('.page-current[data-page=addrListPage]').waitFor();
});

test('a page that comes late opens under a message that nobody has asked for', async () => {
  const { page } = await openClient({
    user: 'dealer',
    context,
    notices: true,
    prepare: ({ faults }) => faults.set(router.HTTP_AGENT_GETAGENTPOPNOTICES, { delay: 1500 }),
  });
  // Keeps the page back until the notices are up. They come late by themselves, 1500 ms after
  // being asked for.
  const { release } = await hold(page, /rotues=pages%2FordersList/);
  // Not awaited here: it cannot finish before release, so waiting at this point would never end.
  // The result true shows that a message opened by nobody does not stop the page, as a dialog of
  // the user's would.
  const opened = open(page, 'pages/ordersList.html');
  await page.locator('.popup-notices').waitFor();
  release();
  expect(await opened).toBe(true);
});

test('who leaves while the next page is on its way keeps the form that he has opened since', async () => {
  const { page } = await openClient({
    user: 'dealer',
    context,
    prepare: ({ cart }) => putInCart(cart, 2001, sample.plain, 3),
  });
  await open(page, 'pages/scart.html');
  await tap(page, '立即结算');
  await tap(page, '提交订单');
  const { asked, release } = await hold(page, /rotues=pages%2Fnewpaybill/);
  await answer(page, '去付款');
  await asked;
  // Leaving withdraws the wish for the payment page, though its request is still held. When it is
  // released, the address form opened since must remain current.
  await tap(page, '返回');
  await page.locator('.page-current[data-page=scart]').waitFor();
  await open(page, 'pages/addr-new.html?newAddress=true');
  release();
  await settle(page);
  await current(page).locator('[name=receiver]').waitFor();
});

test('neither tap sends a number that has been put right under the finger', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    context,
    prepare: ({ orders }) => {
      // An order has used 80.5 of this rebate. The 80.4 typed below lies under that and is put
      // right to 80.5.
      orders[0]!.oRebates = [{ cRebateNo: 'FL-2001-8001', cUseWayCode: 'TOPRODUCT', fOrderRebateMoney: 80.5 }];
    },
  });
  await open(page, 'corpPages/rebateChange.html?cRebateNo=FL-2001-8001');
  await current(page).getByLabel('备注').fill('季度核算');
  const place = await placeOf(page, '确定');
  await current(page).getByLabel('返利金额').fill('80.4');
  await page.mouse.click(...place);
  await tapQuickly(page, place);
  await settle(page);
  expect(await current(page).getByLabel('返利金额').inputValue()).toBe('80.5');
  // A function, so that polling reads the server's amount anew instead of comparing an old copy.
  const granted = () => world.rebates.find(({ cRebateNo }) => cRebateNo === 'FL-2001-8001')!.fRebateMoney;
  // The first tap corrected the number and the second must not send what the user has not seen:
  // 680 stands. A later tap at the same place does send it, and 80.5 arrives.
  expect(granted()).toBe(680);
  await page.mouse.click(...place);
  await expect.poll(granted).toBe(80.5);
});

test('a tap right after "完成" is neither for the filter, which is gone, nor for an order that lay under it', async () => {
  const { page } = await openClient({ user: 'manager' });
  await page.click('[data-view=view-2]');
  // Measured before the filter covers the list. The tap later goes 200 pixels to the right of this
  // text, at a point that the order may take once the filter is gone.
  const order = (await current(page).getByText('XSDD-2001-0004').boundingBox())!;
  await tap(page, '筛选');
  await page.locator('.layer-panel').getByText('完成').click();
  await tapQuickly(page, [order.x + 200, order.y]);
  await settle(page);
  await page.locator('.page-current[data-page=orderListManage]').waitFor();
});

test('the second tap on an organisation is not for the one that has moved under the finger', async () => {
  const { page } = await openClient({
    user: 'platform',
    context,
    prepare: ({ company }) => {
      const { units } = company.companies[1]!;
      // Adds nine organisations, 901 to 909, copied from the first one, so that there are
      // neighbours which can move under the finger.
      for (let id = 901; id < 910; id += 1) units.push({ ...units[0]!, saleOrgId: id, orgName: `第${id}分公司` });
    },
  });
  await page.click('[data-view=view-2]');
  const place = await placeOf(page, '第901分公司');
  await page.mouse.click(...place);
  const chosen = current(page).locator('.chip.on');
  await chosen.getByText('901').waitFor();
  await page.waitForTimeout(200);
  await tapQuickly(page, place);
  await settle(page);
  // 第902分公司 or another neighbour here would mean that the second tap had changed the choice.
  expect(await chosen.innerText()).toBe('第901分公司');
});

test('the second tap on "展开更多" is not for the row that has come up under it', async () => {
  const { page } = await openClient({
    user: 'dealer',
    context,
    prepare: ({ cart }) => putInCart(cart, 2001, sample.plain, 3),
  });
  await page.click('[data-view=view-4]');
  await tap(page, '立即结算');
  const place = await placeOf(page, '展开更多');
  await page.mouse.click(...place);
  // The changed label shows that the rows are unfolded. From here on the old place may belong to
  // one of them, and a tap taken by it could lead away from the order.
  await placeOf(page, '收起更多');
  await tapQuickly(page, place);
  await settle(page);
  await placeOf(page, '提交订单');
});

test('quick taps that are meant count: from tab to tab, and piece by piece', async () => {
  const { page } = await openClient({
    user: 'dealer',
    context,
    prepare: ({ cart }) => {
      // The cart is emptied so that the sum at the bottom depends on these three pieces alone.
      cart.lines = [];
      putInCart(cart, 2001, sample.tiers, 3);
    },
  });
  const tab = async (number: number): Promise<Place> => {
    const { x, y, width, height } = (await page.locator(`[data-view=view-${number}]`).boundingBox())!;
    return [x + width / 2, y + height / 2];
  };
  await page.click('[data-view=view-2]');
  for (const number of [3, 5, 1, 4]) await tapQuickly(page, await tab(number));
  const more = await placeOf(page, '增加');
  await page.mouse.click(...more);
  // One click above and nine taps here make ten, so 3 pieces become 13. A single tap swallowed as
  // a repetition would show in the total.
  for (let piece = 2; piece <= 10; piece += 1) await tapQuickly(page, more);
  await current(page).getByText('1种13件').waitFor();

  await tap(page, '立即结算');
  const line = current(page).locator('.line-entry');
  await line.getByText('促销优惠').waitFor();
  // Six clicks, from 12 down to 7. With 7 pieces the promotion is gone, and the next piece brings
  // it back.
  for (let piece = 12; piece >= 7; piece -= 1) await line.getByLabel('减少').click();
  await line.getByText('促销优惠').waitFor({ state: 'detached' });
  const another = await placeOf(page, '增加');
  await page.mouse.click(...another);
  // It moves the button a little.
  await line.getByText('促销优惠').waitFor();
  // The content has just changed and the button has moved, yet this tap is meant: 7 and two more
  // make 9.
  await tapQuickly(page, another);
  await current(page).getByText('1种9件').waitFor();
});

test('a tap that is meant counts beside what has just changed, and under what has just closed', async () => {
  const { page } = await openClient({ user: 'dealer', context });
  await page.click('[data-view=view-2]');
  const place = await placeOf(page, '粮油调味');
  await tap(page, '酒水饮料');
  // The neighbour was measured before the list beside it changed. It has not moved itself, so the
  // quick tap on it has to count.
  await tapQuickly(page, place);
  await current(page).locator('.side-link.on', { hasText: '粮油调味' }).waitFor();

  await open(page, 'pages/addrList.html?edit=true');
  const edit = await placeOf(page, '编辑');
  await current(page).getByRole('button', { name: '删除' }).first().click();
  await answer(page, '取消');
  // No settling between the closing of the dialog and this click, because a button that lay
  // unchanged beneath it must answer at once.
  await page.mouse.click(...edit);
  await page.locator('.page-current[data-page=addrNewPage]').waitFor();
});

test('the second tap on "编辑" does not save the record as it was read', async () => {
  const { page } = await openClient({ user: 'manager', context });
  await open(page, 'corpPages/customerDetail.html?id=20010&isDirect=true');
  const place = await placeOf(page, '编辑');
  await page.mouse.click(...place);
  // Waits until 保存 has appeared, so that the quick tap falls on the editable record. The button
  // must still be offered afterwards, which shows that the record is still being edited.
  await placeOf(page, '保存');
  await tapQuickly(page, place);
  await settle(page);
  await placeOf(page, '保存');
});
