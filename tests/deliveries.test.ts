/*
 * Follows deliveries from dispatch to receipt, with dealer, manager and driver acting on one
 * server world, and compares the screens with the records in it. Helpers open a page by its
 * address, read its state and buttons, and fill its fields; join adds a second person whose page
 * can go stale while the first one acts. Failures come in two kinds that the app must tell apart:
 * a silent fault, after which nothing has been stored, and loseAnswer, where the server has done
 * the work but the page doesn't hear of it. Much of the checking is therefore about repeating a
 * step without doing it twice.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { Delivery } from '../records/delivery';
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
  tap,
  toast,
} from './client';

/** Two products on their way to the dealer: 120 boxes of juice and 12 bottles of oil. */
const SENT = 'FHDD-2001-0003';
/**
 * The order that SENT belongs to; it ends once everything in that delivery has been received.
 */
const ORDER = 'XSDD-2001-0002';

/**
 * Turns on receipt by notes, in which quantities are signed for and then audited. Without it the
 * dealer gets the single button 确认收货 for the whole delivery.
 */
const withNotes = (world: World) => {
  world.tenant.unitOptions[11] = { RECEIVINGNOTE: true };
};

/**
 * Matches the named page only while it is the current one of its stack, so waiting for detached
 * also succeeds when the page is merely covered or left.
 */
const shown = (page: Page, name: string) => page.locator(`[data-page=${name}].page-current`);
const buttons = (page: Page) => current(page).locator('.action-bar .button').allInnerTexts();
/**
 * Returns the record in the world itself and not a copy: what a test assigns to it is what the
 * server works with from then on.
 */
const findDelivery = ({ deliveries }: World): Delivery => deliveries.find(({ cDeliveryNo }) => cDeliveryNo === SENT)!;

/** Fills a field from the list that it opens. */
async function choose(page: Page, field: string, name: string, index = 0) {
  // index tells apart fields of the same name, one for each product line: 1 is the warehouse of
  // the second line.
  await current(page).getByRole('button', { name: field }).nth(index).click();
  await shown(page, 'SmartSelectListPage').getByText(name).click();
  // Until the list has gone, it and not the form is the current page, and the next step would look
  // for its field there.
  await shown(page, 'SmartSelectListPage').waitFor({ state: 'detached' });
}

/** Opens the delivery and reads where it stands and what can be done with it. */
async function reads(page: Page, state: string, actions: string[]) {
  // Opens the page anew each time, so what is read is the server's present state and not what an
  // earlier visit left on the screen.
  await open(page, `pages/deliveryInfo.html?oid=${SENT}`);
  await shown(page, 'deliveryInfo').locator('.order-state', { hasText: state }).waitFor();
  // The comparison is exact: a button too many fails it just as one too few does.
  await expect.poll(() => buttons(page)).toEqual(actions);
}

const quantity = (page: Page, product: string) => current(page).getByRole('textbox', { name: `签收数量 ${product}` });

test('a delivery arrives two pieces short, and both sides read what is missing until it has come, too', async () => {
  const client = await openClient({
    user: 'dealer',
    prepare: (world) => {
      withNotes(world);
      // OPENSTOCK makes a warehouse compulsory for each line that is received, which the fields
      // marked as required below show.
      Object.assign(world.tenant.options, { OPENSTOCK: true, OPENAUXUNIT: true });
    },
  });
  const { page: dealer, world } = client;
  const manager = await join(client, 'manager');

  await reads(dealer, '已发货', ['签收', '签收记录']);
  await tap(dealer, '签收');
  const juice = quantity(dealer, '果悦源冷压复合果汁');
  await juice.fill('999');
  // The limit is checked when the field is left, hence the blur: 999 is more than the 120 boxes
  // sent.
  await juice.blur();
  await toast(dealer).getByText('最多还可签收120盒').waitFor();
  // Digits in full width, as some keyboards write them, have to count as 118.
  await juice.fill('１１８');
  expect(
    await current(dealer)
      .locator('.field', { has: dealer.locator('.required') })
      .allInnerTexts(),
  ).toEqual(Array(2).fill(expect.stringMatching(/^仓库\s*请选择$/)));
  await tap(dealer, '提交');
  await toast(dealer).getByText('请补充收货商品仓库信息').waitFor();
  await choose(dealer, '仓库', '柯桥总店后仓');
  await choose(dealer, '仓库', '轻纺城北区门店', 1);
  // The double click must give one note and not two; the comparison below also fails if the list
  // has another length.
  await current(dealer).getByRole('button', { name: '提交' }).dblclick();
  await shown(dealer, 'reviceOrder').waitFor({ state: 'detached' });
  expect(world.receivingNotes).toMatchObject([
    {
      statusCode: 'NOTCONFIRM',
      receivingNoteDetails: [{ receiveQuantity: 118, stockId: 651 }, { receiveQuantity: 12 }],
    },
  ]);

  // The note still waits for its audit, so the delivery remains 已发货, but 弃审 is no longer offered
  // to the manager.
  await reads(manager, '已发货', ['开发票', '签收记录']);
  await tap(manager, '签收记录');
  await tap(manager, '审核');
  await current(manager).getByText('已审核').waitFor();

  // Of the 120 boxes 118 are signed for, so the dealer can sign once more.
  await reads(dealer, '已发货', ['签收', '签收记录']);
  await tap(dealer, '签收记录');
  await current(dealer).getByText('QSD-2001-0001').click();
  await shown(dealer, 'signInInfo').getByText('已签收/发货数:118/120(盒)').waitFor();
  // Once audited, a note can be neither changed nor deleted by the dealer.
  await expect.poll(() => buttons(dealer)).toEqual([]);
  await reads(dealer, '已发货', ['签收', '签收记录']);
  await tap(dealer, '签收');
  // The oil came complete and drops out; of the juice 120 - 118 = 2 boxes are left.
  await current(dealer).getByText('1种 2件').waitFor();
  await choose(dealer, '仓库', '轻纺城北区门店');
  await tap(dealer, '提交');
  await shown(dealer, 'reviceOrder').waitFor({ state: 'detached' });

  await open(manager, 'pages/signInInfo.html?oid=QSD-2001-0002');
  await tap(manager, '审核');
  await shown(manager, 'signInInfo').waitFor({ state: 'detached' });
  // With the second note audited the juice is complete, 118 + 2 = 120, and only now do the
  // delivery and its order come to an end.
  await reads(manager, '已收货', ['开发票', '签收记录']);
  await reads(dealer, '已收货', ['签收记录']);
  expect(world.orders.find(({ cOrderNo }) => cOrderNo === ORDER)).toMatchObject({ cStatusCode: 'ENDORDER' });
});

test('a long delivery leads to the line whose warehouse is missing, far below what has been drawn', async () => {
  const { page } = await openClient({
    user: 'dealer',
    prepare: ({ tenant }) => Object.assign(tenant.options, { OPENSTOCK: true }),
  });
  await page.route('**/getNewReceive*', async (route) => {
    const reply = await (await route.fetch()).json();
    const [line] = reply.data.receivingNoteDetails;
    reply.data.receivingNoteDetails = Array.from({ length: 30 }, (_, index) => ({
      ...line,
      deliveryDetailId: index,
      productName: `货品${index}`,
      stockId: index < 29 ? 651 : undefined,
    }));
    await route.fulfill({ json: reply });
  });
  await open(page, `pages/reviceOrder.html?deliveryNo=${SENT}`);
  await quantity(page, '货品0').waitFor();
  // Makes sure that the last line really isn't drawn yet; otherwise the test would prove nothing
  // about being led there.
  expect(await quantity(page, '货品29').count()).toBe(0);
  await tap(page, '提交');
  // The line exists on the page only because the refused submission has brought it into view and
  // marked its field.
  await current(page).locator('.card', { hasText: '货品29' }).locator('.field.missing').click();
  await shown(page, 'SmartSelectListPage').waitFor();
});

test('who acts on a delivery that somebody else has taken is told, and sees how it stands', async () => {
  const client = await openClient({
    user: 'dealer',
    prepare: ({ tenant }) => Object.assign(tenant.options, { OPENSTOCK: true, USERSELECTSTOCK: true }),
  });
  const { page: dealer, world } = client;
  const manager = await join(client, 'manager');
  // Both pages are opened before anything happens, so that the manager's one is out of date when
  // he acts on it later.
  await reads(manager, '已发货', ['弃审', '开发票']);
  await reads(dealer, '已发货', ['确认收货']);

  // With USERSELECTSTOCK the dealer has to name a warehouse while confirming. An answer without
  // any must end in a message and not in an empty list.
  world.faults.set(router.HTTP_ORGINAZATION_GETMERCHANTBYAGENTID, { answer: { code: 200, data: null } });
  await tap(dealer, '确认收货');
  await answer(dealer, '确定');
  await toast(dealer).getByText('暂无可选仓库').waitFor();
  world.faults.clear();
  await tap(dealer, '确认收货');
  await answer(dealer, '确定');
  await dealer.locator('.layer.open').getByLabel('关闭').click();
  // Closing the list of warehouses calls the receipt off, although the question before it was
  // answered with 确定.
  expect(findDelivery(world).cStatusCode).toBe('DELIVERING');
  await tap(dealer, '确认收货');
  await answer(dealer, '确定');
  await dealer.locator('.layer.open').getByText('柯桥总店后仓').click();
  await shown(dealer, 'deliveryInfo').waitFor({ state: 'detached' });
  expect(findDelivery(world)).toMatchObject({ cStatusCode: 'DELIVERED', deliveryStockId: 651 });

  // The manager's page still offers 弃审 from before the receipt. The server refuses, and the page
  // has to load the delivery again, which leaves him only 开发票.
  await tap(manager, '弃审');
  await answer(manager, '确定');
  await toast(manager).getByText('发货单已收货，不能进行此操作').waitFor();
  await shown(manager, 'deliveryInfo').locator('.order-state', { hasText: '已收货' }).waitFor();
  await expect.poll(() => buttons(manager)).toEqual(['开发票']);
});

test('a driver signs by a scanned address; the customer audits what he has signed', async () => {
  const client = await openClient({
    user: 'dealer',
    prepare: (world) => {
      withNotes(world);
      world.tenant.options.EXTERNALSCANRECEIVE = true;
    },
  });
  const { page, world, url } = client;
  // An address with an unknown company ends no login.
  await page.goto(`${url}/?_redirect=wxScan&comKey=nobody`);
  await toast(page).getByText('企业不存在').waitFor();
  await page.goto(url);
  // The main screen appears without a login, so the dealer's session has outlived the faulty
  // address.
  await page.waitForSelector('.tab-active > .page-current', { state: 'attached' });

  await page.goto(`${url}/?_redirect=wxScan&comKey=yuanhe&oid=FHDD-2001-0004`);
  await toast(page).getByText('发货单未发货，不能签收').waitFor();
  // Scanning works only inside WeChat; elsewhere the number can be typed in instead.
  await tap(page, '扫码');
  await toast(page).getByText('请在微信环境中使用！').waitFor();
  await current(page).getByPlaceholder('请输入').fill(SENT);
  await tap(page, '确定');
  // 120 boxes and 12 bottles make 132 pieces of 2 kinds.
  await shown(page, 'reviceOrder').getByText('2种 132件').waitFor();
  await tap(page, '提交');
  await toast(page).getByText('签收成功！').waitFor();
  await shown(page, 'wxScanCenter').waitFor();
  // The same delivery once more: all of it is on a note that nobody has audited yet, and that
  // alone must rule out a second signature.
  await tap(page, '确定');
  await toast(page).getByText('该发货单无可签收的商品！').waitFor();
  await page.goto(url);
  // The scanned address of a known company has replaced the dealer's login, so he has to log in
  // again.
  await page.waitForSelector('#mylogin');

  await logIn(client, 'dealer');
  // The driver's note covers everything, so the dealer has nothing left to sign, only something to
  // audit.
  await reads(page, '已发货', ['签收记录']);
  await tap(page, '签收记录');
  await tap(page, '审核');
  await current(page).getByText('已审核').waitFor();
  expect(findDelivery(world).cStatusCode).toBe('DELIVERED');
});

test('a photo that does not arrive is not kept, and one that cannot be deleted stays', async () => {
  const { page, world } = await openClient({ path: '/?host=app', user: 'dealer', prepare: withNotes });
  const form = shown(page, 'reviceOrder');
  const upload = 'mf/uploadAttachments';
  const takePhoto = async () => {
    await form.getByLabel('添加照片').click();
    await page.locator('.layer.open').getByText('拍照').click();
    await page.getByLabel('album/shop-front.jpg').click();
  };
  await open(page, `pages/reviceOrder.html?deliveryNo=${SENT}`);
  // The upload gets no answer: the picture must not stay in the form as if it had been stored.
  world.faults.set(upload, { silent: true });
  await takePhoto();
  await toast(page).getByText('上传图片时发生网络错误').waitFor();
  expect(await form.locator('.photo img').count()).toBe(0);
  world.faults.delete(upload);
  await takePhoto();
  await form.locator('.photo img').waitFor();
  await takePhoto();
  await form.locator('.photo img').nth(1).waitFor();
  // Two photos are there, and a double click on the first one's button may delete only that one; a
  // single attachment is left below.
  await form.getByLabel('删除').first().dblclick();
  await tap(page, '提交');
  await form.waitFor({ state: 'detached' });
  expect(world.receivingNotes[0]!.attachments).toMatchObject([{ folder: 'signIn', extName: '.jpg' }]);

  // An ending in capitals must still be recognised as that of a picture.
  world.receivingNotes[0]!.attachments[0]!.extName = '.JPG';
  await open(page, 'pages/signInInfo.html?oid=QSD-2001-0001');
  await shown(page, 'signInInfo').locator('.photo img').waitFor();
  await expect.poll(() => buttons(page)).toEqual(['删除', '修改']);
  await tap(page, '修改');
  const deletion = router.HTTP_SIGNIN_DELATTACHMENT;
  world.faults.set(deletion, { answer: { code: 999, message: '照片正在归档' } });
  await form.getByLabel('删除').click();
  await toast(page).getByText('照片正在归档').waitFor();
  expect(await form.locator('.photo img').count()).toBe(1);
  world.faults.delete(deletion);
  // Unlike the refusal before, this deletion is carried out and only its answer gets lost. The
  // second attempt therefore asks for a photo that has already gone, and has to end as a success.
  await loseAnswer(page, deletion);
  await form.getByLabel('删除').click();
  await answer(page, '稍后再试');
  await form.getByLabel('删除').click();
  await form.locator('.photo img').waitFor({ state: 'detached' });
  expect(world.receivingNotes[0]!.attachments).toEqual([]);
  // An emptied quantity is saved as 0 and doesn't drop the line: the note keeps two entries, the
  // juice under id 1 with 120 and the oil without an id.
  await quantity(page, '金穗里古法小榨花生油 5L').fill('');
  await tap(page, '提交');
  await form.waitFor({ state: 'detached' });
  expect(world.receivingNotes[0]!.receivingNoteDetails.map(({ id, receiveQuantity }) => [id, receiveQuantity])).toEqual(
    [
      [1, 120],
      [undefined, 0],
    ],
  );
});

test('what has arrived is signed for once, also when the login ends or the answer gets lost', async () => {
  const client = await openClient({ user: 'dealer', prepare: withNotes });
  const { page, world } = client;
  const form = shown(page, 'reviceOrder');
  await open(page, `pages/reviceOrder.html?deliveryNo=${SENT}`);
  await quantity(page, '果悦源冷压复合果汁').fill('50');
  await quantity(page, '金穗里古法小榨花生油 5L').fill('');
  // The login ends between filling in and submitting, so the submission itself is what runs into
  // it.
  await endLogins(client);
  await tap(page, '提交');
  await logIn(client, 'dealer');
  await open(page, `pages/reviceOrder.html?deliveryNo=${SENT}`);
  // Nothing was filled in again: the form has kept 50 and the empty field over the login, and
  // counts 2 kinds with 50 + 0 pieces.
  await form.getByText('2种 50件').waitFor();
  // This attempt stores nothing, so the next one has to send the note in full.
  world.faults.set(router.HTTP_SIGNIN_SAVE, { silent: true });
  await tap(page, '提交');
  await answer(page, '稍后再试');
  world.faults.clear();
  // Now the note is stored but the page isn't told. The third attempt must find it and say so
  // instead of writing a second one.
  await loseAnswer(page, 'ReceivingNoteSrv/save');
  await tap(page, '提交');
  await answer(page, '稍后再试');
  await tap(page, '提交');
  await toast(page).getByText('刚才的签收单已保存！').waitFor();
  await form.waitFor({ state: 'detached' });
  // Three submissions have left exactly one note.
  expect(world.receivingNotes).toMatchObject([
    { receivingNoteDetails: [{ receiveQuantity: 50 }, { receiveQuantity: 0 }] },
  ]);

  // What a colleague has changed since is not undone.
  const note = world.receivingNotes[0]!;
  const stored = `pages/reviceOrder.html?receiveNoteNo=${note.receiveNoteNo}`;
  const juice = quantity(page, '果悦源冷压复合果汁');
  // The page has to notice that its login is over, for which loadAuths sends a request; then the
  // same note is opened again.
  const logInAgain = async () => {
    await endLogins(client);
    await inClient(page, ({ vn }) => vn.rest.loadAuths());
    await logIn(client, 'dealer');
    await open(page, stored);
    await juice.waitFor();
  };
  await open(page, stored);
  await juice.fill('40');
  await logInAgain();
  // The server still has 50, as before, so the unsent 40 is kept.
  expect(await juice.inputValue()).toBe('40');
  // Now the stored quantity differs from the one that the 40 was based on. The draft has to give
  // way, with a message, and the field shows 45.
  note.receivingNoteDetails[0]!.receiveQuantity = 45;
  await logInAgain();
  await toast(page).getByText('单据已有变化').waitFor();
  expect(await juice.inputValue()).toBe('45');
});

test('what is corrected after the answer got lost is not taken for saved, and is received only once', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: withNotes });
  const form = shown(page, 'reviceOrder');
  await open(page, `pages/reviceOrder.html?deliveryNo=${SENT}`);
  await quantity(page, '金穗里古法小榨花生油 5L').fill('');
  await loseAnswer(page, 'ReceivingNoteSrv/save');
  await tap(page, '提交');
  await answer(page, '稍后再试');
  // The server already has a note with 120, while the form now says 110. Reporting it as saved
  // would lose the correction, and sending a second note would receive the juice twice.
  await quantity(page, '果悦源冷压复合果汁').fill('110');
  await tap(page, '提交');
  await page.getByText('其中没有您之后的修改').waitFor();
  await answer(page, '知道了');
  await form.waitFor({ state: 'detached' });

  // Continues with the stored note, where the correction can be made as a change to it.
  await open(page, `pages/reviceOrder.html?receiveNoteNo=${world.receivingNotes[0]!.receiveNoteNo}`);
  await quantity(page, '果悦源冷压复合果汁').fill('110');
  await quantity(page, '金穗里古法小榨花生油 5L').fill('6');
  await loseAnswer(page, 'ReceivingNoteSrv/modify');
  await tap(page, '提交');
  await answer(page, '稍后再试');
  // Sending the same change twice does no harm, as it sets the quantities and doesn't add to them:
  // the result is 110 and 6 in a single note.
  await tap(page, '提交');
  await toast(page).getByText('签收成功！').waitFor();
  expect(world.receivingNotes).toMatchObject([
    { receivingNoteDetails: [{ receiveQuantity: 110 }, { receiveQuantity: 6 }] },
  ]);
});

test('who cannot know whether his note has got there, since a colleague has signed as well, is led to the notes', async () => {
  const client = await openClient({ user: 'dealer', prepare: withNotes });
  const { page, world } = client;
  const colleague = await join(client, 'dealer');
  // Ends with the tap on 提交 and waits for no result, since each caller expects a different one.
  const sign = async (person: Page, juice: string) => {
    await open(person, `pages/reviceOrder.html?deliveryNo=${SENT}`);
    await quantity(person, '果悦源冷压复合果汁').fill(juice);
    await quantity(person, '金穗里古法小榨花生油 5L').fill('');
    await tap(person, '提交');
  };
  world.faults.set(router.HTTP_SIGNIN_SAVE, { silent: true });
  await sign(page, '50');
  await answer(page, '稍后再试');
  // Both dealers use the same server, so the fault has to go before the colleague signs.
  world.faults.clear();
  await sign(colleague, '60');
  await toast(colleague).getByText('签收成功！').waitFor();
  // The form still holds the 50 that were never stored. A note has appeared since, but it is the
  // colleague's, so the app can claim neither success nor failure.
  await tap(page, '提交');
  await page.getByText('无法确认刚才的签收单是否已保存').waitFor();
  await answer(page, '知道了');
  await shown(page, 'reviceOrder').waitFor({ state: 'detached' });

  // After a look at the notes signing anew is allowed: 60 + 50 boxes stay within the 120 sent.
  await sign(page, '50');
  await toast(page).getByText('签收成功！').waitFor();
  expect(world.receivingNotes.map(({ receivingNoteDetails: [juice] }) => juice!.receiveQuantity)).toEqual([60, 50]);
});

test('goods that go back are handed to a carrier, and those that come are followed', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  // The same object is compared after saving, so it has to be looked up while its status is still
  // the one searched for.
  const found = world.returns.find(({ cSaleReturnStatus }) => cSaleReturnStatus === 'CONFIRMSALERETURNORDER')!;
  const openForm = () =>
    open(page, 'pages/addLogisticsInfo.html?type=saleReturn&bizId=11', {
      orderDetail: { cSaleReturnNo: found.cSaleReturnNo },
    });
  await openForm();
  await tap(page, '保存');
  await toast(page).getByText('请选择物流公司').waitFor();
  await choose(page, '物流公司', '浙东快运');
  await tap(page, '保存');
  // The form names one gap at a time, first the carrier and then the telephone number.
  await toast(page).getByText('请输入手机号').waitFor();
  await current(page).getByLabel('物流单号').fill('ZD7730020001');
  await current(page).getByLabel('司机电话').fill('１３９６７５００１８２');
  // Saving runs into the ended login; opened again, the form has to bring back the carrier and
  // both numbers, as none of them is entered a second time.
  await endLogins(client);
  await tap(page, '保存');
  await logIn(client, 'dealer');
  await openForm();
  // The double click must not disturb the saving, and the number typed in full width arrives in
  // plain digits.
  await current(page).getByText('保存').dblclick();
  await shown(page, 'addrNewPage').waitFor({ state: 'detached' });
  expect(found).toMatchObject({
    iLogisticWayId: 802,
    cLogisticsBillNo: 'ZD7730020001',
    cLogisticsUserPhone: '13967500182',
  });

  // A waybill with a wrong digit leads nowhere until it is corrected.
  await open(page, 'pages/orderCancelInfo.html?oid=THD-2001-0003');
  await tap(page, '展开更多');
  const live = shown(page, 'orderCancelInfo').getByRole('button', { name: '实时物流' });
  await live.waitFor();
  // The carrier's news begins with a place in 【】, so without the bracket the button has none to
  // show.
  expect(await live.innerText()).not.toContain('【');
  await tap(page, '填写物流');
  await current(page).getByLabel('物流单号').fill('ZD7730016524');
  await current(page).getByLabel('司机电话').fill('13967500182');
  await tap(page, '保存');
  // The button has to refresh after the correction without the return being opened again.
  await live.getByText('【').waitFor();

  await open(page, `pages/orderDetail.html?oid=${ORDER}`);
  await tap(page, '展开更多');
  await current(page).getByText('越海冷链物流有限公司').click();
  await shown(page, 'logisticsPage').getByText('杭州下沙中心仓已揽收').waitFor();
  await open(page, 'pages/logisticsInfo.html?wayId=801&billNo=unknown');
  await tap(page, '返回订单');
  // The way back from the unknown waybill leads to the page opened before it, with its contents
  // still there.
  await shown(page, 'logisticsPage').getByText('杭州下沙中心仓已揽收').waitFor();

  // The supplier's own truck.
  Object.assign(findDelivery(world), { iLogisticWayId: null, oCorpLogistics: null, cLogisticsBillNo: null });
  await open(page, `pages/orderDetail.html?oid=${ORDER}`);
  await tap(page, '展开更多');
  await current(page).getByText('无物流公司').click();
  await shown(page, 'logisticsPage').getByText('裘建军').waitFor();
  // Without a carrier there is nothing to look up, so the driver is shown and no message about a
  // failed search may stand beside him.
  expect(await shown(page, 'logisticsPage').getByText('未查到此物流信息').count()).toBe(0);
});

/** One more of the same order, of which the server says neither the customer nor the seller. */
function addDelivery(world: World) {
  // Each addition makes the list longer and so gives a new id: with 8 deliveries in the world it
  // is 908, and the number FHDD-2001-0908.
  const id = 900 + world.deliveries.length;
  const unknown = { oAgent: null, salesOrgId: null, bizId: null } as object;
  const cDeliveryNo = `FHDD-2001-0${id}`;
  // A deep copy, so that changing the new delivery's nested records doesn't touch SENT.
  const sent = structuredClone(findDelivery(world));
  // The later spread wins: the nulls replace the customer and seller copied from SENT.
  world.deliveries.push({ ...sent, ...unknown, id, cDeliveryNo, cSettVoucherType: 'SHIPPING' });
}

test('a delivery that comes while a manager goes down those of its order shows no other one twice', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare: (world) => {
      for (let count = 0; count < 12; count += 1) addDelivery(world);
    },
  });
  const numbers = current(page).locator('.document-head b');
  await open(page, `pages/deliveryList.html?cOrderNo=${ORDER}`);
  // Ten rows are on the screen before the list grows, so the rest is fetched from a server whose
  // list has changed meanwhile.
  await numbers.nth(9).waitFor();
  addDelivery(world);
  // Hovering scrolls the tenth row into view, which makes the list fetch more. The newcomer can
  // push a row already seen into that next portion.
  await numbers.nth(9).hover();
  await current(page).getByText(SENT).waitFor();
  const seen = await numbers.allInnerTexts();
  // A Set drops repetitions, so the two lists are equal only if no number occurs twice.
  expect(seen).toEqual([...new Set(seen)]);

  const asked = page.waitForRequest('**/paytype?*');
  await current(page).getByRole('button', { name: '去付款' }).first().click();
  // Customer and seller are null in the added deliveries; written into the address as they are,
  // they would be sent as the word null.
  expect((await asked).url()).not.toContain('null');
  await shown(page, 'NewPaybill').waitFor();
});

test('one tenant asks the carrier how a delivery travels, and leads on to its way', async () => {
  const { page } = await openClient({ user: 'dealer', settings: { runtime: { env: 'q9x' } } });
  await reads(page, '已发货', ['确认收货']);
  // A pattern, because the entry shows the carrier's news next to its title.
  await tap(page, /物流信息/);
  await shown(page, 'logisticsPage').getByText('杭州下沙中心仓已揽收').waitFor();
});

test('a manager audits a delivery in the list of its order, and prints it on his terminal', async () => {
  const { page, world } = await openClient({
    path: '/?host=pos',
    user: 'manager',
    settings: { runtime: { isShowPrint: true } },
  });
  await open(page, 'pages/deliveryList.html?cOrderNo=XSDD-2001-0003');
  await current(page).getByRole('button', { name: '审核' }).waitFor();
  // Holds back the reloading of the list, to show the moment after the audit when the old row is
  // still on the screen.
  const list = await hold(page, router.HTTP_DELIVERY_GETDELIVERYLISTBYORDER);
  await tap(page, '审核');
  await answer(page, '确定');
  await list.asked;
  // Until the new list arrives the button stays disabled, so the delivery can't be audited a
  // second time from a row that is out of date.
  expect(await current(page).getByRole('button', { name: '审核' }).isEnabled()).toBe(false);
  list.release();
  await shown(page, 'deliveryLists').locator('.document-state', { hasText: '已发货' }).waitFor();
  await current(page).getByText('FHDD-2001-0004').click();
  await shown(page, 'deliveryInfo').locator('.order-state', { hasText: '已发货' }).waitFor();
  // 打印 stands beside the usual two because the app runs on the terminal with isShowPrint set.
  await expect.poll(() => buttons(page)).toEqual(['打印', '弃审', '开发票']);
  await tap(page, '打印');
  await page.getByRole('img', { name: 'FHDD-2001-0004' }).waitFor();
  await page.getByRole('img', { name: '249.60' }).waitFor();
  // One tap prints one slip, recorded by the delivery's number.
  expect(world.printing.printed).toEqual(['FHDD-2001-0004']);
  await page.getByRole('button', { name: 'Leave' }).click();
  await tap(page, '弃审');
  await answer(page, '确定');
  // Taking the audit back returns to the list, which must already show the new state.
  await shown(page, 'deliveryLists').locator('.document-state', { hasText: '未发货' }).waitFor();

  // Where the server doesn't say what can be done, there is still much to read.
  world.faults.set(router.HTTP_DELIVERY_GETSHOWBTNLIST, { answer: { code: 999, message: '系统繁忙' } });
  // The request for the buttons fails with a message of its own; the rest of the page must not
  // depend on it.
  await current(page).getByText('FHDD-2001-0004').click();
  await toast(page).getByText('系统繁忙').waitFor();
  await shown(page, 'deliveryInfo').getByText('实际发货金额').waitFor();
});
