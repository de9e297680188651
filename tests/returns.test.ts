/*
 * Follows returns of goods through the browser, from the form over refusal, approval and receipt
 * to what the server holds in the end. The helpers find the current page by its `data-page` name;
 * the tests act through them and then compare the text shown and the last entry of
 * `world.returns`. Faults, aborted routes and lost answers are set before the step that meets
 * them. Tests also write to `world` in between, to play a colleague or a server in another state.
 * Several amounts rest on a price of 4.5 for 乌龙茶, so 3 pieces make 13.5.
 */
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { FloatCalc, sum } from '../records/decimal';
import type { Delivery } from '../records/delivery';
import { tierPrice } from '../records/product';
import { sample } from '../server/goods/catalogueSeed';
import type { World } from '../server/world';
import {
  answer,
  current,
  endLogins,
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

const page = (on: Page, name: string) => on.locator(`[data-page=${name}].page-current`);
const form = (on: Page) => page(on, 'newReturnOrder');
const detail = (on: Page) => page(on, 'orderCancelInfo');
const buttons = (on: Page) => detail(on).locator('.action-bar .button').allInnerTexts();

/**
 * Opens the return by its number and checks what this user may do with it. The wait for the state
 * comes first: a page that has not loaded shows no buttons, and an expected `[]` would pass at
 * once. The buttons must match in text and order.
 */
async function reads(on: Page, number: string, state: string, actions: string[]) {
  await open(on, `pages/orderCancelInfo.html?oid=${number}`);
  await detail(on).locator('.order-state', { hasText: state }).waitFor();
  await expect.poll(() => buttons(on)).toEqual(actions);
}

/**
 * `detached` is met as soon as nothing matches, so it also holds when the page was not there to
 * begin with. Call it only after the page has been seen, as `reads` ensures.
 */
const left = (on: Page) => detail(on).waitFor({ state: 'detached' });

async function leave(on: Page) {
  await detail(on).locator('.navbar-link.back').click();
  await left(on);
}

const photo = { name: '破损.png', mimeType: 'image/png', buffer: Buffer.from('photo') };
/**
 * `hasText` looks for a part of the text, so 山核桃 also finds 手剥山核桃. Clicks and fills need a single
 * match; where one product comes from two deliveries, the lines are told apart by `.line-package`
 * instead.
 */
const entry = (on: Page, name: string) => form(on).locator('.line-entry', { hasText: name });
const total = (on: Page) => form(on).locator('.total-amount');
/**
 * Hands out the very object in `world.returns`, not a copy: a test that writes to it changes what
 * the server holds. With no returns it would be `undefined`, despite the type.
 */
const latest = ({ returns }: World) => returns.at(-1)!;

/**
 * Sends the form as well as filling in the reason. It does not wait for the outcome, since the tap
 * may end in a saved return, a toast or a dialog; the caller waits for the one it expects.
 */
async function explain(on: Page, reason: string) {
  await form(on).getByLabel('退货原因').fill(reason);
  await tap(on, '确定');
}

test('a return is refused with a reason; mended, and with a photo, it is approved and finished, and both sides read where it stands', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page: dealer, world } = client;
  const manager = await join(client, 'manager');

  await open(dealer, 'pages/newReturnOrder.html?type=add&oid=XSDD-2001-0001');
  await entry(dealer, '乌龙茶').getByLabel('退货数量').last().fill('3');
  await tap(dealer, '确定');
  await toast(dealer).getByText('请输入退货理由').waitFor();
  await form(dealer).locator('textarea:focus').waitFor();
  // The `&` is there to show that the reason reaches the server whole; in a URL-encoded body a
  // bare one would part two fields.
  await explain(dealer, '瓶盖漏液 & 标签脱落');
  await form(dealer).waitFor({ state: 'detached' });
  const first = latest(world);
  expect(first).toMatchObject({ cReasonMark: '瓶盖漏液 & 标签脱落' });

  await reads(manager, first.cSaleReturnNo, '待审核', ['驳回', '审核']);
  await tap(manager, '驳回');
  await manager.locator('textarea:focus').fill('请只退漏液的瓶子');
  await manager.locator('.layer-sheet').getByText('确定').click();
  await left(manager);
  await reads(dealer, first.cSaleReturnNo, '已驳回', []);
  await detail(dealer).getByText('请只退漏液的瓶子').waitFor();
  await leave(dealer);

  await open(dealer, 'pages/newReturnOrder.html?type=add&oid=XSDD-2001-0001');
  await form(dealer).locator('input[type=file]').setInputFiles(photo);
  await form(dealer).getByText('附件(1)').waitFor();
  // The first 删除 brings up the checkboxes, the second removes what is ticked. Without 山核桃 the
  // saved return has a single line, as the last check demands.
  await form(dealer).getByLabel('删除').click();
  await entry(dealer, '山核桃').getByRole('checkbox').click();
  await tap(dealer, '删除');
  await entry(dealer, '山核桃').waitFor({ state: 'detached' });
  await explain(dealer, '瓶盖漏液');
  await form(dealer).waitFor({ state: 'detached' });
  const { cSaleReturnNo } = latest(world);
  await reads(manager, cSaleReturnNo, '待审核', ['驳回', '审核']);
  await reads(dealer, cSaleReturnNo, '待审核', ['编辑', '删除']);
  await tap(dealer, '编辑');
  await entry(dealer, '乌龙茶').getByLabel('退货数量').last().fill('3');
  await tap(dealer, '确定');
  await form(dealer).waitFor({ state: 'detached' });

  // The manager's page still holds the return as it was before the dealer's edit. The first 审核 is
  // therefore turned down with a toast, and the second goes through.
  await tap(manager, '审核');
  await toast(manager).getByText('单据已有变化').waitFor();
  await tap(manager, '审核');
  await left(manager);
  await reads(dealer, cSaleReturnNo, '待退货', ['填写物流', '退货']);
  await tap(dealer, '退货');
  await left(dealer);
  await reads(manager, cSaleReturnNo, '退货中', ['确认收货']);
  // Two quick clicks must do no more than one receipt: the page closes and the return reads 已完成.
  await detail(manager).getByText('确认收货').dblclick();
  await left(manager);
  await reads(dealer, cSaleReturnNo, '已完成', []);
  expect(latest(world)).toMatchObject({
    fPayMoney: 13.5,
    oSaleReturnDetails: [{ fReturnQuantity: 3 }],
    oAttachments: [{ cOriginalName: '破损.png' }],
  });
});

/** Sends the goods of the first delivery once more, with rebates; another seller has sent the same. */
function deliverAgain({ deliveries }: World) {
  const [first] = deliveries as [Delivery];
  // Each copy is cloned before its lines change, so the first delivery stays as it is. The line
  // ids move by `id * 100`, for instance by 9900 for delivery 99, which sets them apart from those
  // of the original; each line then has 10 pieces sent. `rest` comes last and may overrule the
  // other fields.
  const again = (id: number, rest: Partial<Delivery>) => {
    const delivery = structuredClone(first);
    for (const line of delivery.oDeliveryDetails) Object.assign(line, { id: line.id + id * 100, iSendQuantity: 10 });
    deliveries.push(Object.assign(delivery, { id, cDeliveryNo: `FHDD-2001-00${id}`, ...rest }));
  };
  again(98, { bizId: 12 });
  again(99, { fRebateToOrderMoney: 200 });
}

test('one SKU is given back from two deliveries, each with its own quantity and rebate', async () => {
  const { page: dealer, world } = await openClient({ user: 'dealer', prepare: deliverAgain });
  await open(dealer, 'pages/newReturnOrder.html?type=add');
  await tap(dealer, '添加商品');
  const panel = dealer.locator('.open .side-panel');
  const quantityOf = (delivery: string) => panel.locator(`input[aria-label="${delivery}"]`);
  await current(dealer).getByText('乌龙茶').click();
  await quantityOf('FHDD-2001-0001').fill('5');
  // Two inputs, for 0001 and 0099: delivery 0098 has `bizId` 12 and is not offered.
  expect(await panel.locator('input').count()).toBe(2);
  // 70 is more than the 10 sent and falls back to 10, which the total below confirms.
  await quantityOf('FHDD-2001-0099').fill('70');
  await toast(dealer).getByText('最大输入值为10').waitFor();
  await panel.getByText('确定').click();
  await current(dealer).getByText('已选').waitFor();
  await tap(dealer, '确定');

  const [old, late] = ['0001', '0099'].map((number) =>
    form(dealer).locator('.line-package', { hasText: `FHDD-2001-${number}` }),
  );
  // Of the 200 of rebate the return bears the share its goods have in the delivery: 10 pieces at
  // 4.5 are 45, divided by the delivery's total. All the goods come to (5 + 10) * 4.5 = 67.5, and
  // the rebate goes off that. The first delivery's `fTotalMoney` serves, as the copy took it over.
  const rebate = Number(world.deliveries.at(-1)!.fRebateToOrderMoney) * (45 / Number(world.deliveries[0]!.fTotalMoney));
  await total(dealer)
    .getByText((67.5 - rebate).toFixed(2))
    .waitFor();
  // Emptied on the way to another quantity, the rebate is still whole.
  await late!.getByLabel('退货数量').last().fill('');
  await late!.getByLabel('退货数量').last().fill('8');
  // Now 5 + 8 = 13 pieces, worth 58.5. The rebate has not shrunk with the quantity from 10 to 8.
  await total(dealer)
    .getByText((58.5 - rebate).toFixed(2))
    .waitFor();
  // A rebate above the limit is refused and the dialog stays open for another try. With 1 in place
  // of the computed share, 58.5 becomes 57.50.
  await late!.getByText('整单返利').click();
  await dealer.locator('.open .dialog input:focus').fill('99');
  await toast(dealer).getByText('最大整单返利不能超过').waitFor();
  await dealer.locator('.open .dialog input').fill('1');
  await answer(dealer, '确定');
  await total(dealer).getByText('57.50').waitFor();
  await old!.getByText('乌龙茶').waitFor();
  // He tries without them, and takes them back in.
  await late!.getByLabel('退货数量').last().fill('0');
  // The save fails on purpose while the quantity is 0. The line has to stay in the form, so that 8
  // can be entered again, and the typed rebate of 1 still counts with it: 57.5 is what is saved.
  world.faults.set(router.HTTP_SALERETURN_SAVE, { answer: { code: 999, message: '系统繁忙' } });
  await explain(dealer, '临期');
  await toast(dealer).getByText('系统繁忙').waitFor();
  world.faults.clear();
  await late!.getByLabel('退货数量').last().fill('8');
  await tap(dealer, '确定');
  await form(dealer).waitFor({ state: 'detached' });
  expect(latest(world)).toMatchObject({
    fPayMoney: 57.5,
    oSaleReturnDetails: [
      { cDeliveryNo: 'FHDD-2001-0001', fReturnQuantity: 5 },
      { cDeliveryNo: 'FHDD-2001-0099', fReturnQuantity: 8 },
    ],
  });
});

/** Begins a return of all the goods of a delivery with rebates. */
async function giveTenBack() {
  const client = await openClient({ user: 'dealer', prepare: deliverAgain });
  const { page: dealer } = client;
  await open(dealer, 'pages/newReturnOrder.html?type=add');
  await tap(dealer, '添加商品');
  await current(dealer).getByText('乌龙茶').click();
  const panel = dealer.locator('.open .side-panel');
  // 10 is all that this delivery sent of it. The form is left open without a reason, and saving is
  // up to the caller.
  await panel.locator('input[aria-label="FHDD-2001-0099"]').fill('10');
  await panel.getByText('确定').click();
  await current(dealer).getByText('已选').waitFor();
  await tap(dealer, '确定');
  return client;
}

test('what comes back for goods follows their quantity, not that which was typed first', async () => {
  const { page: dealer, world } = await giveTenBack();
  // The rebate was worked out for 10 pieces. After the quantity is halved to 5, worth 22.5, the
  // first 确定 only recalculates, and the form stays open until a second one saves.
  await entry(dealer, '乌龙茶').getByLabel('退货数量').last().fill('5');
  await explain(dealer, '临期');
  await toast(dealer).getByText('退货金额已重新计算').waitFor();
  const worth = 22.5 - 200 * (22.5 / Number(world.deliveries[0]!.fTotalMoney));
  await total(dealer).getByText(worth.toFixed(2)).waitFor();
  await tap(dealer, '确定');
  await form(dealer).waitFor({ state: 'detached' });
  expect(latest(world).fPayMoney).toBe(Number(worth.toFixed(2)));
});

test('what is written of goods stays while the server works out their rebates, also after a lost answer', async () => {
  const { page: dealer, world } = await giveTenBack();
  await loseAnswer(dealer, router.HTTP_SALERETURN_SAVE);
  await explain(dealer, '临期');
  await answer(dealer, '稍后再试');

  // The server counts that return, and writes its own prices.
  const ownPrices = async (route: Route) => {
    const response = await route.fetch();
    const json = await response.json();
    // Each price is put back to `oldfTransactionPrice`, so a client that took over the reply would
    // lose the 4 typed below.
    for (const line of json.data.oSaleReturnDetails) line.fTransactionPrice = line.oldfTransactionPrice;
    await route.fulfill({ response, json });
  };
  await dealer.route('**/loadSaleReturnDetails*', ownPrices, { times: 1 });
  const quantity = entry(dealer, '乌龙茶').getByLabel('退货数量').last();
  await entry(dealer, '乌龙茶').getByText('成交价').click();
  await dealer.locator('.open .dialog input:focus').fill('4');
  await answer(dealer, '确定');
  await quantity.fill('5');
  await tap(dealer, '确定');
  await toast(dealer).getByText('退货金额已重新计算').waitFor();

  // Another one leaves out goods of which nothing is left.
  const data = { oSaleReturnDetails: [], oSaleReturnPrices: [] };
  world.faults.set(router.HTTP_SALERETURN_LOADDETAILS, { answer: { code: 200, data } });
  await quantity.fill('3');
  await tap(dealer, '确定');
  await form(dealer).waitFor({ state: 'detached' });
  // The rebate is still the one for 5 pieces at 4, that is the share of 20 in the total, though 3
  // pieces are now given back. The goods count 3 * 4 = 12, and the rebate is taken off that.
  const rebate = Number((200 * (20 / Number(world.deliveries[0]!.fTotalMoney))).toFixed(2));
  expect(latest(world)).toMatchObject({
    fPayMoney: Number(FloatCalc.sub(12, rebate)),
    oSaleReturnDetails: [{ fReturnQuantity: 3, fTransactionPrice: 4 }],
  });
});

test('what a saved return holds can still be given back while it is changed', async () => {
  const { page: dealer, world } = await openClient({
    user: 'dealer',
    // With the three bags of another return, that is the whole delivery.
    prepare: ({ returns }) => {
      Object.assign(returns.at(-1)!, { countryCode: '852', cReceiveMobile: '61234567' });
      Object.assign(returns.at(-1)!.oSaleReturnDetails[0]!, { fReturnQuantity: 17 });
    },
  });
  const { cSaleReturnNo } = latest(world);
  const panel = dealer.locator('.open .side-panel');
  const openPanel = async () => {
    await form(dealer).getByRole('button', { name: '添加商品' }).click();
    await page(dealer, 'chooseReturn').getByText('手剥山核桃').click();
    // The 17 of the return itself count as free again while it is edited, both before and after
    // its line is deleted from the form.
    await panel.getByText('可退货17袋').waitFor();
  };
  await open(dealer, `pages/newReturnOrder.html?type=edit&cSaleReturnNo=${cSaleReturnNo}`);
  await openPanel();
  await panel.getByLabel('减少').click();
  expect(await panel.locator('input').inputValue()).toBe('16');
  await panel.getByText('取消').click();
  await page(dealer, 'chooseReturn').locator('.navbar-link.back').click();

  await form(dealer).getByLabel('删除').click();
  await entry(dealer, '手剥山核桃').getByRole('checkbox').click();
  await tap(dealer, '删除');
  await openPanel();
  await panel.locator('input').fill('17');
  await panel.getByText('确定').click();
  await page(dealer, 'chooseReturn').getByText('确定').click();
  await entry(dealer, '手剥山核桃').waitFor();
  await form(dealer).getByText('61234567').click();
  await page(dealer, 'addressEditPage').getByPlaceholder('收货人姓名').fill('周雨桐');
  await tap(dealer, '保存');
  await form(dealer).getByText('周雨桐').waitFor();
  await tap(dealer, '确定');
  await form(dealer).waitFor({ state: 'detached' });
  expect(latest(world)).toMatchObject({
    cSaleReturnNo,
    cReceiver: '周雨桐',
    countryCode: '852',
    oSaleReturnDetails: [{ fReturnQuantity: 17 }],
  });
});

test('what is being picked to be given back waits for the next login', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page: dealer } = client;
  const goods = page(dealer, 'chooseReturn').getByText('乌龙茶');
  const openPicker = async () => {
    await open(dealer, 'pages/newReturnOrder.html?type=add');
    await tap(dealer, '添加商品');
    await goods.waitFor();
  };
  await openPicker();
  await goods.click();
  await dealer.locator('.open .side-panel input').first().fill('5');
  await dealer.locator('.open .side-panel').getByText('确定').click();
  // The pick is confirmed in the panel but not yet in the picker when the login ends. The click
  // after it meets the missing login; the next picker must still hold the 5.
  await endLogins(client);
  await goods.click();
  await logIn(client, 'dealer');
  await openPicker();
  await tap(dealer, '确定');
  await entry(dealer, '乌龙茶').waitFor();
  expect(await entry(dealer, '乌龙茶').locator('input').inputValue()).toBe('5');
});

test('what the server refuses or never answers takes nothing from the form, nor does the end of a login', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page: dealer, world } = client;
  const count = world.returns.length;
  await open(dealer, 'pages/newReturnOrder.html?type=add&oid=XSDD-2001-0001');
  await entry(dealer, '乌龙茶').getByLabel('退货数量').last().fill('2');
  await form(dealer).getByLabel('退货原因').fill('破损');
  // The tap on 确定 comes after the login has ended and saves nothing. The quantity 2 must be back
  // when the form is opened again: the last check finds it in the saved return.
  await endLogins(client);
  await tap(dealer, '确定');
  await logIn(client, 'dealer');
  await open(dealer, 'pages/newReturnOrder.html?type=add&oid=XSDD-2001-0001');

  await dealer.route('**/mf/uploadAttachments*', (route) => route.abort());
  await form(dealer).locator('input[type=file]').setInputFiles(photo);
  await toast(dealer).getByText('文件上传失败').waitFor();
  await form(dealer).getByText('附件(0)').waitFor();

  // Deleting a line asks the server for the details again. As that fails, 山核桃 stays, and its 16
  // pieces are in the return saved later.
  world.faults.set(router.HTTP_SALERETURN_LOADDETAILS, { answer: { code: 999, message: '系统繁忙，请稍后再试' } });
  await form(dealer).getByLabel('删除').click();
  await entry(dealer, '山核桃').getByRole('checkbox').click();
  await tap(dealer, '删除');
  await toast(dealer).getByText('系统繁忙').waitFor();
  await tap(dealer, '取消');
  await entry(dealer, '山核桃').waitFor();

  // The server takes the return, but its answer never arrives.
  await loseAnswer(dealer, 'saveSaleReturn');
  await tap(dealer, '确定');
  await answer(dealer, '稍后再试');
  // Kept in a variable, because `latest` would give one of the six added next.
  const taken = latest(world);
  // Colleagues go on giving goods back, and the supplier has seen to this return.
  const others = [1, 2, 3, 4, 5, 6].map((number) => ({
    ...taken,
    cSaleReturnNo: `THD-${number}`,
    oSaleReturnDetails: [],
  }));
  world.returns.push(...others);
  taken.cSaleReturnStatus = 'CONFIRMSALERETURNORDER';
  await form(dealer).getByLabel('退货原因').fill('破损漏液');
  await tap(dealer, '确定');
  // The second 确定 finds the return that is already there, past six newer ones and with another
  // status, and names it instead of saving again. Hence one more return than before, plus those
  // six.
  await dealer.locator('.open .dialog').getByText(`刚才的单据已保存为${taken.cSaleReturnNo}`).waitFor();
  await answer(dealer, '确定');
  await form(dealer).waitFor({ state: 'detached' });
  expect(world.returns).toHaveLength(count + 1 + others.length);
  expect(taken.oSaleReturnDetails.map(({ fReturnQuantity }) => fReturnQuantity)).toEqual([2, 16]);
});

test('what is added to a return whose answer got lost comes to the one that is there', async () => {
  const { page: dealer, world } = await openClient({ user: 'dealer' });
  await open(dealer, 'pages/newReturnOrder.html?type=add&oid=XSDD-2001-0001');
  await form(dealer).locator('input[type=file]').setInputFiles(photo);
  await form(dealer).getByText('附件(1)').waitFor();
  await loseAnswer(dealer, router.HTTP_SALERETURN_SAVE);
  await explain(dealer, '破损');
  await answer(dealer, '稍后再试');
  const { id, oSaleReturnDetails, oAttachments } = latest(world);

  await form(dealer).getByText('附件(1)').click();
  await page(dealer, 'attachmentManage').locator('input[type=file]').setInputFiles(photo);
  await page(dealer, 'attachmentManage').getByText('破损.png').nth(1).waitFor();
  await tap(dealer, '返回');
  await form(dealer).getByText('附件(2)').waitFor();
  const sent = dealer.waitForRequest('**/modifySaleReturn*');
  await loseAnswer(dealer, router.HTTP_SALERETURN_MODIFY);
  await tap(dealer, '确定');
  await answer(dealer, '稍后再试');
  // The second attempt changes the saved return rather than adding one: it carries the ids of the
  // return, its lines and the first photo. The `{}` stands for the second photo, of which no id is
  // asked.
  expect((await sent).postDataJSON().saleReturn).toMatchObject({
    id,
    oSaleReturnDetails: oSaleReturnDetails.map((line) => ({ id: line.id })),
    oAttachments: [{ id: oAttachments![0]!.id }, {}],
  });

  // The change has arrived, too: it is read before anything is sent again.
  await dealer.route('**/getSaleReturnBySaleReturnNo*', (route) => route.abort(), { times: 1 });
  await tap(dealer, '确定');
  await answer(dealer, '知道了');
  await loseAnswer(dealer, router.HTTP_SALERETURN_MODIFY);
  await tap(dealer, '确定');
  await answer(dealer, '稍后再试');
  // Sending the second photo again has not stored it again: two files for two photos.
  expect(world.files.attachments).toHaveLength(2);
  // Taking the return away from the server makes the next change fail. The message then has to
  // name both the saved number and the lost changes, in a dialog and without a toast.
  const { cSaleReturnNo } = world.returns.pop()!;
  await tap(dealer, '确定');
  await dealer.getByText(`刚才的单据已保存为${cSaleReturnNo}，之后的修改没有保存：单据不存在`).waitFor();
  expect(await toast(dealer).count()).toBe(0);
  await answer(dealer, '确定');
  await form(dealer).waitFor({ state: 'detached' });
});

test('a return whose answer got lost is not saved twice at a server that keeps no keys', async () => {
  const { page: dealer, world } = await openClient({ user: 'dealer' });
  const count = world.returns.length;
  await open(dealer, 'pages/newReturnOrder.html?type=add&oid=XSDD-2001-0001');
  await entry(dealer, '乌龙茶').getByLabel('退货数量').last().fill('2');
  await loseAnswer(dealer, 'saveSaleReturn');
  await explain(dealer, '破损');
  await answer(dealer, '稍后再试');
  const taken = latest(world);
  // Without `idkey` on its lines the saved return can no longer be told for certain. The dialog
  // therefore says 可能已保存, and declining it closes the form without a second save.
  for (const line of taken.oSaleReturnDetails) line.idkey = '';
  await tap(dealer, '确定');
  await dealer.locator('.open .dialog').getByText(`可能已保存为${taken.cSaleReturnNo}`).waitFor();
  await answer(dealer, '取消');
  await form(dealer).waitFor({ state: 'detached' });
  expect(world.returns).toHaveLength(count + 1);
});

function attach(world: World, cOriginalName: string) {
  const files = latest(world).oAttachments!;
  // The id is one more than the files so far, so the first gets 1. After this push `files.length`
  // equals that id, and both lists name the file alike; swapping the two pushes would break that.
  files.push({ id: files.length + 1, cOriginalName });
  world.files.attachments.push({ id: files.length, document: 'saleReturn' });
}

test('a saved return that a colleague changes while its writer has no login stays as it is then', async () => {
  const client = await openClient({ user: 'dealer', prepare: (given) => attach(given, '旧照片.jpg') });
  const { page: dealer, world } = client;
  const address = `pages/newReturnOrder.html?type=edit&cSaleReturnNo=${latest(world).cSaleReturnNo}`;
  const reason = form(dealer).getByLabel('退货原因');
  const logInAgain = async () => {
    await endLogins(client);
    // Asking for the rights now gives the client a request that meets the ended login, before
    // `logIn` signs in anew.
    await inClient(dealer, ({ vn }) => vn.rest.loadAuths());
    await logIn(client, 'dealer');
    await open(dealer, address);
    await reason.waitFor();
  };
  await open(dealer, address);
  await reason.fill('两袋都已过期');
  // A file that he deletes is gone at once.
  await form(dealer).getByText('附件(1)').click();
  await page(dealer, 'attachmentManage').getByText('删除').click();
  await answer(dealer, '确定');
  await toast(dealer).getByText('删除成功').waitFor();
  // His own deletion does not count as a change by a colleague, so his reason is given back.
  await logInAgain();
  expect(await reason.inputValue()).toBe('两袋都已过期');
  await form(dealer).getByText('附件(0)').waitFor();
  attach(world, '质检报告.pdf');
  await logInAgain();
  await toast(dealer).getByText('单据已有变化').waitFor();
  await form(dealer).getByText('附件(1)').waitFor();
  await reason.fill('两袋都已过期');
  latest(world).cReasonMark = '只退一袋';
  await logInAgain();
  await toast(dealer).getByText('单据已有变化').waitFor();
  expect(await reason.inputValue()).toBe('只退一袋');
});

/**
 * A supplier and its sales organisation. The position in the list that the first test below builds
 * makes the id: 11 for drinks, 12 for groceries, which is the `bizId` checked at the end.
 */
const drinks = ['沅禾酒水食品', '沅禾酒水食品'] as const;
const groceries = ['临浦粮油调味', '杭州总部'] as const;

test('goods without a source are picked from the catalogue, for the supplier that has been chosen', async () => {
  const { page: dealer, world } = await openClient({
    user: 'chain',
    prepare: ({ tenant, faults }) => {
      tenant.options.SHOWSALERETURNNONESOURCE = true;
      const data = [drinks, groceries].map(([name], index) => ({ id: 11 + index, name, bizType: 1 }));
      faults.set(router.HTTP_ORGINAZATION_GETLIST, { answer: { code: 200, data } });
    },
  });
  await open(dealer, 'pages/newReturnOrder.html?type=add');
  // Each has organisations of its own.
  for (const [seller, organisation] of [groceries, drinks, groceries]) {
    // Groceries comes first and last, so that the organisation has to change both ways and 12 is
    // the supplier left chosen.
    await form(dealer).getByRole('button', { name: '商家' }).click();
    await tap(dealer, seller);
    await form(dealer)
      .getByRole('button', { name: `销售组织 ${organisation}` })
      .waitFor();
  }
  await tap(dealer, '无来源');
  const rows = current(dealer).locator('.product-row');
  const pick = async (place: number) => {
    await form(dealer).getByRole('button', { name: '添加商品' }).click();
    await rows.nth(place).getByLabel('选购').first().click();
  };
  // Picking the same row twice makes one line with quantity 2, not two lines.
  await pick(0);
  await tap(dealer, '确定');
  await pick(0);
  await tap(dealer, '确定');
  await form(dealer).getByText('货品清单(1)').waitFor();
  // Nine new products move the others on: the last rows of a page come again with the next one.
  world.faults.set(router.HTTP_PRODUCT_GETPRODUCTSWITHSKU, { delay: 300 });
  await pick(1);
  // Set only once the first page is shown and a row picked, so the next page is cut from a longer
  // list. The pick must survive the repeated rows: two products in the form, with quantities 2 and
  // 1.
  world.newProducts = Array.from({ length: 9 }, (_, id) => ({ ...sample.sharedElsewhere, id, bizProductId: id }));
  await rows.nth(9).scrollIntoViewIfNeeded();
  await rows.nth(10).waitFor();
  await tap(dealer, '确定');
  await form(dealer).getByText('货品清单(2)').waitFor();
  await explain(dealer, '滞销');
  await form(dealer).waitFor({ state: 'detached' });
  const saved = latest(world);
  const lines = saved.oSaleReturnDetails;
  expect(lines).toMatchObject([
    { bizId: 12, fReturnQuantity: 2 },
    { bizId: 12, fReturnQuantity: 1 },
  ]);
  expect(saved).toMatchObject({
    cSaleReturnSourceType: 'NONE',
    bizId: 12,
    salesOrgId: 120,
    fPayMoney: sum(lines.map((line) => FloatCalc.mult(line.fTransactionPrice ?? 0, line.fReturnQuantity ?? 0))),
  });
  await open(dealer, `pages/newReturnOrder.html?type=edit&cSaleReturnNo=${saved.cSaleReturnNo}`);
  await form(dealer).getByLabel('退货数量').last().fill('5');
  await tap(dealer, '确定');
  await form(dealer).waitFor({ state: 'detached' });
  expect(latest(world).oSaleReturnDetails.at(-1)).toMatchObject({ fReturnQuantity: 5 });
});

test('what was written when the login ended is not given back to another supplier', async () => {
  const client = await openClient({ user: 'chain' });
  const { page: dealer } = client;
  const reason = form(dealer).getByLabel('退货原因');
  const openNew = () => open(dealer, 'pages/newReturnOrder.html?type=add');
  await openNew();
  await reason.fill('滞销');
  await endLogins(client);
  await inClient(dealer, ({ vn }) => vn.rest.loadAuths());
  await logIn(client, 'chain');
  await openNew();
  expect(await reason.inputValue()).toBe('滞销');
  await endLogins(client);
  await inClient(dealer, ({ vn }) => vn.rest.loadAuths());
  await logIn(client, 'chain');
  // This time another supplier is chosen before the form opens. Waiting for a price in `Rp` makes
  // sure that the switch has taken effect.
  await current(dealer).locator('.home-supplier').click();
  await dealer.locator('.open .sheet').getByText('雅加达分公司').click();
  await current(dealer).locator('.price-sign', { hasText: 'Rp' }).first().waitFor();
  await openNew();
  await expect.poll(() => reason.inputValue()).toBe('');
});

test('goods without a source come back at the price of their quantity, also at a quick tap', async () => {
  const { page: dealer, world } = await openClient({
    user: 'dealer',
    prepare: ({ tenant }) => {
      tenant.options.SHOWSALERETURNNONESOURCE = true;
    },
  });
  await open(dealer, 'pages/newReturnOrder.html?type=add');
  await tap(dealer, '无来源');
  const pick = async () => {
    await tap(dealer, '添加商品');
    await current(dealer).getByPlaceholder('搜索').fill(sample.tiers.cName);
    await dealer.keyboard.press('Enter');
    const row = current(dealer).locator('.product-row', { hasText: sample.tiers.cName });
    await row.getByLabel('选购').click();
    await row.locator('.stepper-value, input').click();
    await row.locator('input').fill('50');
    await tap(dealer, '确定');
  };
  // The price for 50 pieces arrives after a delay of 500, while 确定 is tapped at once. The form
  // must still end up with the tier price for 50 and not that of a smaller quantity.
  world.faults.set(router.HTTP_PRODUCT_GETDISCOUNTPRICE, { delay: 500 });
  await pick();
  await entry(dealer, sample.tiers.cName).waitFor();
  const price = Number(tierPrice(sample.tiers.lsProductSkus[0]!, 50));
  // Appending `.00` works only as long as the price times 50 is a whole number.
  await form(dealer)
    .getByText(`${FloatCalc.mult(price, 50).toLocaleString('en')}.00`)
    .first()
    .waitFor();

  world.faults.set(router.HTTP_PRODUCT_GETDISCOUNTPRICE, { answer: { code: 999, message: '价格服务繁忙' } });
  // This time no price can be had. The dialog is declined and the picker left, and the line from
  // the first pick keeps its quantity and price.
  await pick();
  await dealer.locator('.open .dialog').getByText('单价没有查到').waitFor();
  await answer(dealer, '取消');
  await current(dealer).locator('.navbar-link.back').click();
  await explain(dealer, '滞销');
  await form(dealer).waitFor({ state: 'detached' });
  expect(latest(world).oSaleReturnDetails).toMatchObject([{ fReturnQuantity: 50, fTransactionPrice: price }]);
});

test('on behalf of a customer goods are given back to whom he buys from', async () => {
  const { page: manager, world } = await openClient({
    user: 'platform',
    prepare: ({ tenant }) => {
      tenant.options.SHOWSALERETURNNONESOURCE = true;
    },
  });
  await manager.click('[data-view=view-3]');
  await current(manager).getByPlaceholder('客户名称').fill('富春江镇惠民百货');
  await manager.keyboard.press('Enter');
  await current(manager).locator('.customer', { hasText: '富春江镇惠民百货' }).getByText('代下单').click();
  await shopOpens(manager);
  await open(manager, 'pages/newReturnOrder.html?type=add');
  // No supplier is chosen here: 12 has to be filled in from the customer, together with
  // organisation 120, though a manager is at work.
  await tap(manager, '无来源');
  await tap(manager, '添加商品');
  await current(manager).getByLabel('选购').first().click();
  await tap(manager, '确定');
  await explain(manager, '滞销');
  await form(manager).waitFor({ state: 'detached' });
  expect(latest(world)).toMatchObject({
    bizId: 12,
    bizName: '临浦粮油调味',
    salesOrgId: 120,
    oSaleReturnDetails: [{ bizId: 12 }],
  });
});
