/*
 * Pays an order, or money ahead of any order, through a supplier's payment channels, with a
 * browser, WeChat, an app or a POS terminal as the host. A test narrows the channels with offer
 * while the world is prepared, reaches the payment form, often through payOnline or change, and
 * submits it. The provider's page, a dialog of the phone or a call of receive then brings the
 * money, and moneyOf tells what the order has got. Faults, lost answers and held requests are set
 * up before the step that they concern. Many cases check that money which is already on its way
 * isn't taken twice.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { router } from '../app/router';
import { paymentStatus } from '../records/payment';
import { moneyOf, receive } from '../server/payments/ledger';
import type { World } from '../server/world';
import {
  answer,
  comesToRest,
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

/** 1252 to pay, of which a transfer of 200 waits for the supplier's word. */
const orderNo = 'XSDD-2001-0004';

/** The supplier of the order takes money through these channels, of all that there are. */
const offer =
  (...codes: string[]) =>
  ({ provider }: World) => {
    // Takes the channels of merchant 12 with these codes, gives copies of them to merchant 11 and
    // drops all others. A code that merchant 12 lacks is left out silently.
    const offered = provider.channels.filter(({ bizId, cyberBank }) => bizId === 12 && codes.includes(cyberBank.code));
    provider.channels = offered.map((channel) => ({ ...channel, bizId: 11 }));
  };

/**
 * Goes through the order as a user does and stops at the form with the channels shown. Nothing is
 * submitted yet, so a test can still change amount or channel.
 */
async function payOnline(page: Page) {
  await open(page, `pages/orderDetail.html?oid=${orderNo}`);
  await tap(page, '去付款');
  await current(page).getByText('支付方式').waitFor();
  await tap(page, '在线支付');
  await current(page).getByText('付款方式').waitFor();
}

/**
 * The order is worth 1252 and 200 of it wait as a transfer, so 1052 is what an online payment
 * brings. It polls because the server may hear of the money after the page has moved on.
 */
const isPaid = (world: World) => expect.poll(() => moneyOf(world, orderNo).paid).toBe(1052);

/**
 * Only describes where the provider's page will be. Nothing is looked up until a locator in it is
 * used, so it may be called before the frame exists.
 */
const provider = (page: Page) => page.frameLocator('#popup-frame');

/** Has a payment at hand that was stored before. */
async function change(page: Page, cPayNo: string) {
  await open(page, `pages/newpaybill.html?type=payment&cPayNo=${cPayNo}`);
  await current(page).getByText('支付方式').waitFor();
}

/** The bank sends a code to the user's phone for each payment. */
async function typeCode(page: Page, { codes }: World) {
  // The bank's order number shows that the code has been sent. Reading the codes earlier could
  // give none, or that of a payment before, as the last entry is taken.
  await page.getByText('招行订单号：').waitFor();
  await page
    .locator('.open')
    .getByLabel('验证码')
    .fill([...codes.values()].at(-1)!.code);
}

/**
 * Works for a provider's page that lies in the frame over the client. Where that page takes the
 * client's place, the button has to be sought on the page itself.
 */
const confirmAtProvider = (page: Page) => provider(page).getByRole('button', { name: '确认付款' }).click();

test('a manager confirms a transfer, takes that back and refuses it', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  const openVoucher = async () => {
    await tap(page, /支付单号：SK-2001-0010/);
    await current(page).getByText('收款单详情').waitFor();
  };
  // The detail closes by itself after each decision. It must be gone before the record is opened
  // again, or the next step could hit the old page.
  const back = () => page.locator('[data-page=OrderStatusPay]').waitFor({ state: 'detached' });
  await open(page, `pages/orderDetail.html?oid=${orderNo}`);
  await tap(page, /收款记录/);

  await openVoucher();
  // The first confirmation is answered with an error, whose message must reach the user. The fault
  // stays until it is cleared, which has to come before the real attempt.
  world.faults.set(router.HTTP_PAYMENT_CONFIRM, { answer: { code: 999, message: '账期已关闭' } });
  await tap(page, '确认收款');
  await toast(page).getByText('账期已关闭').waitFor();
  world.faults.clear();
  // A double click must book the transfer once: 200 paid and nothing left unconfirmed.
  await current(page).getByRole('button', { name: '确认收款' }).dblclick();
  await toast(page).getByText('确认成功!').waitFor();
  await back();
  expect(moneyOf(world, orderNo)).toMatchObject({ paid: 200, unconfirmed: 0 });

  await openVoucher();
  // Taking the confirmation back returns the 200 from paid to unconfirmed, so the same voucher can
  // be decided on again.
  await tap(page, '弃审');
  await toast(page).getByText('弃审成功').waitFor();
  await back();
  expect(moneyOf(world, orderNo)).toMatchObject({ paid: 0, unconfirmed: 200 });

  await openVoucher();
  await tap(page, '驳回');
  const sheet = page.locator('.open .sheet');
  // Without a reason the refusal is turned down and the sheet stays open for the text.
  await sheet.getByRole('button', { name: '确定' }).click();
  await toast(page).getByText('请输入驳回理由').waitFor();
  await sheet.getByRole('textbox').fill('未查到该笔到账');
  await sheet.getByRole('button', { name: '确定' }).click();
  await toast(page).getByText('驳回成功').waitFor();
  await back();
  await openVoucher();
  await current(page).getByText('未查到该笔到账').waitFor();
  // A refused transfer counts neither as paid nor as waiting, so the full 1252 is open again.
  expect(moneyOf(world, orderNo)).toMatchObject({ paid: 0, unconfirmed: 0, unpaid: 1252 });
});

/**
 * These are expected under each host below, and the third column there adds what the host has
 * beyond them. Nine channels are offered in all, of which a browser shows six and the app five.
 */
const everywhere = ['alimobilewebapy', 'ChinaUmsH5ALi', 'NorvaleApp', 'QUICKPAY'];

test.each([
  ['a browser', '/', ['APP_WECHAT', 'ChinaUmsPos']],
  ['WeChat', '/?host=weixin', ['ChinaUmsPos', 'ChinaUmsPub', 'JSAPI_WECHAT', 'weixingzh']],
  ['the app', '/?host=app', ['APP_WECHAT']],
  ['a POS terminal', '/?host=pos', ['APP_WECHAT', 'ChinaUmsPos']],
])('%s offers the channels that work there', async (_, path, own) => {
  const special = ['weixingzh', 'ChinaUmsPub', 'ChinaUmsPos', 'APP_WECHAT', 'JSAPI_WECHAT'];
  const { page, world } = await openClient({ path, user: 'dealer', prepare: offer(...everywhere, ...special) });
  const { channels } = world.provider;
  // Nobody knows what kind of channel this is.
  channels.push({ ...channels[0]!, id: 1, cyberBank: null as never });
  await payOnline(page);
  const rows = current(page).locator('.card', { hasText: '付款方式' }).locator('.cell');
  const names = (await rows.allTextContents()).map((text) => text.trim());
  // The rows show names, so they are turned back into codes. The channel without a bank stands
  // last, where the search reaches it only if a name fits no other, and then fails on the null.
  const codes = names.map((name) => world.provider.channels.find((one) => one.cyberBank.name === name)!.cyberBank.code);
  expect(codes.sort()).toEqual([...everywhere, ...own].sort());
  // The first channel is chosen from the start, which is why tests with a single channel submit
  // without tapping it.
  expect(await rows.first().getAttribute('aria-pressed')).toBe('true');
});

test('a browser sends to the app who wants to pay through what works there alone, and saves no payment', async () => {
  const needApp = ['APP_WECHAT', 'ChinaUmsPos', 'ChinaUmsWXApp'];
  const { page, world } = await openClient({ user: 'dealer', prepare: offer(...needApp) });
  // Counted before the three attempts, since a refused channel must leave no voucher behind.
  const { length } = world.payments.vouchers;
  await payOnline(page);
  for (const name of ['招行微信支付', 'POS刷卡', '银联商务（微信App）']) {
    await tap(page, name);
    await tap(page, '提交');
    await toast(page).getByText('请在App中使用该功能').waitFor();
  }
  expect(world.payments.vouchers).toHaveLength(length);

  // The amount of a stored one changes all the same.
  await change(page, 'SK-2001-0010');
  // The stored transfer goes from 200 to 150 although the channel is refused: for a voucher that
  // exists, the amount is saved before the host is checked.
  await current(page).locator('[name=iAmount]').fill('150');
  await tap(page, '在线支付');
  await current(page).getByText('POS刷卡').waitFor();
  await tap(page, '提交');
  await toast(page).getByText('请在App中使用该功能').waitFor();
  expect(world.payments.vouchers.find(({ cPayNo }) => cPayNo === 'SK-2001-0010')!.iAmount).toBe(150);
});

test('a card is signed up and pays with a code', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: offer('OstrelQuickWap') });
  await payOnline(page);
  await tap(page, '提交');
  await current(page).getByText('还没有签约的银行卡').waitFor();
  await tap(page, '去支付');
  await toast(page).getByText('请选择要支付的银行卡').waitFor();
  await tap(page, '新增');
  await current(page).getByText('银行卡号').waitFor();

  const fill = (name: string, text: string) => current(page).getByLabel(name).fill(text);
  await fill('银行卡号', '1234');
  // Leaving the field is what sets off the check of the number, so the test blurs it explicitly.
  await current(page).getByLabel('银行卡号').blur();
  await toast(page).getByText('请输入正确的卡号').waitFor();
  // The number begins with full-width digits, as a Chinese keyboard may type them, and the bank
  // must be found all the same.
  await fill('银行卡号', '６２２８480012345678');
  await current(page).getByLabel('银行卡号').blur();
  await current(page).getByText('钱塘银行').waitFor();
  // A single space must count as empty for the required name.
  await fill('户名', ' ');
  // The full-width digits and the full-width X here, and the prefix and spaces of the phone below,
  // must be gone in the signing: 33010219900101123X and 13700000000.
  await fill('证件编号', '３３010219900101123Ｘ');
  await fill('签约手机号', '+86 137 0000 0000');
  await tap(page, /证件类型/);
  await page.getByRole('button', { name: '完成' }).click();
  await tap(page, '保存');
  await toast(page).getByText('请输入必输项！').waitFor();
  await fill('户名', '周雨桐');
  // Another card, of which more must be known.
  await fill('银行卡号', '5228480012345678');
  // Saving while the bank of the new number is still being looked up has to wait for the answer.
  // Only that tells that expiry and CVV are required, and without the wait the card would go out
  // lacking them.
  const lookUp = await hold(page, router.HTTP_PAYMENT_GETBANKINFO);
  await tap(page, '保存');
  await lookUp.asked;
  lookUp.release();
  await toast(page).getByText('请输入必输项！').waitFor();
  await current(page).getByText('越丰农村商业银行').waitFor();
  // The date is sent as year and month, two digits each: 2029-09-30 becomes 2909.
  await current(page).getByLabel('卡有效期').fill('2029-09-30');
  await fill('卡片CVV码', '123');
  const sign = async (code: string) => {
    await tap(page, '保存');
    const dialog = page.locator('.open .dialog');
    await dialog.getByText('预签约流水号：').waitFor();
    // An empty argument stands for the right code. It is read from the world after the dialog has
    // opened, because each signing may bring a new one.
    await dialog.getByLabel('验证码').fill(code || world.codes.get('13700000000')!.code);
    await answer(page, '确定');
  };
  await sign('1');
  await toast(page).getByText('授权失败').waitFor();
  // The dialog of the failed attempt must be gone, or the next sign could type its code into that
  // one.
  await page.locator('.dialog').waitFor({ state: 'detached' });
  await sign('');
  await toast(page).getByText('授权成功').waitFor();
  // Both attempts are recorded, the refused one first, and the array comparison also fixes their
  // number at two.
  expect(world.signedCards.signings).toMatchObject([
    { cardExpDate: '2909' },
    { cardExpDate: '2909', cardType: 'CC', idCard: '33010219900101123X', mobile: '13700000000' },
  ]);

  await current(page).getByText('5228****5678').waitFor();
  await tap(page, '去支付');
  await page.getByText('137****0000').waitFor();
  await answer(page, '获取验证码');
  await toast(page).getByText('发送成功!').waitFor();
  await page.locator('.open').getByLabel('验证码').fill('1');
  await answer(page, '确定');
  // A wrong code leaves the dialog open, so the right one can be typed into the same field.
  await toast(page).getByText('支付失败:验证码错误').waitFor();
  await page.locator('.open').getByLabel('验证码').fill(world.codes.get('13700000000')!.code);
  // The double click must charge once, as isPaid expects exactly 1052.
  await page.locator('.open .dialog').getByRole('button', { name: '确定' }).dblclick();
  await toast(page).getByText('支付成功').waitFor();
  await isPaid(world);
  await current(page).getByText('订单详情').waitFor();
  // With 1052 paid and 200 waiting, nothing of the 1252 is left to pay, so the button goes.
  await current(page).getByRole('button', { name: '去付款' }).waitFor({ state: 'detached' });
});

test('an earlier list of signed cards that comes late takes back no card that has been chosen since', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const cards = [7001, 7002].map((id) => ({
    id,
    bankName: '钱塘银行',
    phone: `1370000${id}`,
    cardNo: `6228****${id}`,
  }));
  const { userId } = world.accounts[0]!.user;
  // The first list knows card 7001 alone. Card 7002 joins it while that answer is held back.
  world.signedCards.cards[userId] = cards.slice(0, 1);
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  const list = `**/${router.HTTP_PAYMENT_QUICKPAYBANKLIST}*`;
  await page.route(
    list,
    async (route) => {
      // The order matters: the old list is fetched before the world gets both cards, and is
      // delivered only after release. This makes an answer that is out of date when it arrives.
      const response = await route.fetch();
      world.signedCards.cards[userId] = cards;
      await released;
      await route.fulfill({ response });
    },
    { times: 1 },
  );
  const address = 'pages/ostrelPayBanks.html?payNo=SK-2001-0010&corpCyberBankId=9202';
  await open(page, address);
  // Waits until the old answer has been taken from the server. Leaving the page earlier could let
  // the first request see both cards.
  await expect.poll(() => world.signedCards.cards[userId]).toBe(cards);
  await tap(page, '返回');
  await open(page, address);
  await tap(page, /7002/);
  // The wait is set up before release, or the late answer could pass unseen. Once it has finished,
  // card 7002 must still be the chosen one, which the phone number in the dialog shows.
  const late = page.waitForResponse(list);
  release();
  await (await late).finished();
  await tap(page, '去支付');
  await page.getByText('137****7002').waitFor();
});

test('in the app, an order is paid once with an app that is installed first, though the server hears of it late', async () => {
  const prepare = (world: World) => {
    offer('alimobilewebapy')(world);
    // With no answers left to give, the provider doesn't tell the server of the payment. The money
    // counts only when the test calls receive.
    world.provider.answers = [];
  };
  const { page, world } = await openClient({ path: '/?host=app', user: 'dealer', prepare });
  await payOnline(page);
  await tap(page, '提交');
  await page.getByText('是否立即安装').waitFor();
  // The app is missing at first. After it has been installed the user has to submit again, as the
  // payment doesn't go on by itself.
  await answer(page, '确定');
  await tap(page, '提交');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await toast(page).getByText('用户取消支付操作').waitFor();
  expect(moneyOf(world, orderNo).paid).toBe(0);
  await tap(page, '提交');
  await page.getByRole('button', { name: 'Pay', exact: true }).click();
  await toast(page).getByText('支付成功').waitFor();
  await current(page).getByText('订单详情').waitFor();
  // The app reported success but the server knows of no money, so the order can still be opened
  // for payment. The second submit must warn him, and declining leads to waiting instead of a new
  // trade.
  await payOnline(page);
  await tap(page, '提交');
  await page.getByText('只是尚未到账').waitFor();
  await answer(page, '取消');
  await current(page).getByText('正在等待支付结果…').waitFor();
  // Now the server hears of the payment, and the waiting page must move on without a tap.
  receive(world, world.payments.vouchers.at(-1)!);
  await current(page).getByText('账单详情').waitFor();
  await isPaid(world);
  // Two trades with the same sum paid would mean that the user was charged twice.
  expect(world.provider.trades.filter((trade) => trade.isPaid)).toHaveLength(1);
});

test('in the app, an order is paid with WeChat’s own', async () => {
  const { page, world } = await openClient({ path: '/?host=app', user: 'dealer', prepare: offer('ostrelwap') });
  await payOnline(page);
  await tap(page, /Ostrel微信支付/);
  // The channel is picked by a pattern, as the row may hold more than the name.
  await tap(page, '提交');
  await page.getByRole('button', { name: 'Pay', exact: true }).click();
  await isPaid(world);
});

test('in the app, the code with which somebody else pays goes once it has been sent to him', async () => {
  const { page } = await openClient({ path: '/?host=app', user: 'dealer', prepare: offer('ChinaUmsApp') });
  await payOnline(page);
  await tap(page, '提交');
  await answer(page, '发送到微信');
  await page.getByText('Sent to a chat').waitFor();
  // Returning from the chat must close the dialog with the code and lead to the order.
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await current(page).getByText('订单详情').waitFor();
  await page.locator('.dialog').waitFor({ state: 'detached' });
});

test('inside WeChat, an order is paid over the page', async () => {
  const { page, world } = await openClient({ path: '/?host=weixin', user: 'dealer', prepare: offer('OstrelPub') });
  await payOnline(page);
  // Not awaited here, because the promise resolves only when the page calls the bridge. The first
  // call is swallowed without an answer, and the real invoke is put back before that, so later
  // calls get through.
  const unanswered = page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const bridge = window.WeixinJSBridge!;
        const { invoke } = bridge;
        bridge.invoke = () => {
          bridge.invoke = invoke;
          resolve();
        };
      }),
  );
  await tap(page, '提交');
  // The second submit must come after the swallowed call, or it would be the one that is
  // swallowed.
  await unanswered;
  await tap(page, '提交');
  // The first attempt never got an answer, so he is asked before paying again. A cancelled one is
  // settled, and the submit after it asks nothing.
  await answer(page, '确定');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await tap(page, '提交');
  await page.getByRole('button', { name: 'Pay', exact: true }).click();
  await toast(page).getByText('支付成功').waitFor();
  await isPaid(world);
  await current(page).getByText('订单详情').waitFor();
});

test('a part that was typed comes back once a channel that takes all is left, and stays until it may be paid', async () => {
  const client = await openClient({ user: 'dealer', prepare: offer('NorvaleApp') });
  const { page, world } = client;
  const before = world.payments.vouchers.length;
  // Types the amount while paying in cash is selected, a way that allows parts. Both the user and
  // his colleague start here.
  const type = async (page: Page, amount: string) => {
    await open(page, `pages/newpaybill.html?orderNo=${orderNo}&bizId=11&orgId=110`);
    await current(page).getByText('现金结算').waitFor();
    await current(page).locator('[name=iAmount]').fill(amount);
  };
  const isDue = (amount: string) => current(page).locator('.bottom-bar').getByText(amount).waitFor();
  await type(page, '300');
  await tap(page, '在线支付');
  // This channel takes the whole of what is due, so the typed 300 gives way to 1052. It must be
  // kept aside, as it returns below.
  await isDue('￥1,052.00');
  const colleague = await join(client, 'dealer');
  await type(colleague, '100');
  await tap(colleague, '提交');
  await toast(colleague).getByText('付款成功').waitFor();
  await tap(page, '提交');
  // The colleague has paid 100 of the 1052 in the meantime. The submit notices it and shows 952
  // instead of sending the old sum.
  await isDue('￥952.00');
  await tap(page, '线下支付');
  await isDue('￥300.00');
  await current(page).getByText('现金结算').waitFor();
  // The save reaches the server but its answer doesn't reach the page, which can't tell whether
  // the 300 were stored.
  await loseAnswer(page, 'paysave');
  await tap(page, '提交');
  await answer(page, '稍后再试');
  await tap(page, '提交');
  // 952 less the stored 300 leaves 652. The second submit must find this out and not store the 300
  // again, so just two vouchers are new.
  await isDue('￥652.00');
  expect(world.payments.vouchers.slice(before)).toMatchObject([{ iAmount: 100 }, { iAmount: 300 }]);
});

test('a provider leads back to the client around his page while that lies open, and nobody there later', async () => {
  const { page, url } = await openClient({ path: '/?shop=7', user: 'dealer', prepare: offer('NorvaleApp') });
  // The address to which the provider sends the user after paying, with the voucher's number in
  // the query.
  const returned = `${url}/pages/mobilePaySuccess.html?outer_trade_no=SK-2001-0010`;
  await payOnline(page);
  await tap(page, '提交');
  await provider(page).getByText('￥1052.00').waitFor();
  await page.getByRole('button', { name: '关闭' }).click();
  await page.locator('#popup-frame').waitFor({ state: 'detached' });
  // A page of the same context shares the storage. The provider's page was closed before, so the
  // return must not lead into shop 7 but to the plain client with the query kept.
  const other = await page.context().newPage();
  await other.goto(returned);
  await other.waitForURL(`${url}/?outer_trade_no=SK-2001-0010`);

  await tap(page, '提交');
  // The payment begun before is still open, so a second attempt has to be confirmed.
  await answer(page, '确定');
  await provider(page).getByText('￥1052.00').waitFor();
  // This time the provider's page lies open when the return address is loaded, and the client is
  // found again with its shop.
  await page.goto(returned);
  await page.waitForURL(`${url}/?shop=7`);
});

test('who has paid a part himself reads what is left, though the first answer got lost', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: offer('ChinaUmsH5ALi') });
  await payOnline(page);
  const amount = current(page).locator('[name=iAmount]');
  await amount.fill('300');
  await tap(page, '提交');
  await provider(page).getByText('￥300.00').waitFor();
  await page.getByRole('button', { name: '关闭' }).click();
  await page.locator('#popup-frame').waitFor({ state: 'detached' });
  // A submit that finds another sum due stops with a message and sends nothing. The field then
  // holds what may be paid, which the argument names.
  const isChanged = async (due: string) => {
    await tap(page, '提交');
    await toast(page).getByText('待付金额已变化，请核对后重新提交').waitFor();
    await expect.poll(() => amount.inputValue()).toBe(due);
  };
  // A transfer that the supplier refuses is no payment of his.
  const transfer = world.payments.vouchers.find(({ cPayNo }) => cPayNo === 'SK-2001-0010')!;
  // The closed transfer frees its 200, so 1252 are due instead of 1052. The typed 300 still fits
  // and stays as it is.
  transfer.iPayMentStatusCode = paymentStatus.closed;
  await isChanged('300');
  // His own 300 arrive, and 1252 less 300 leaves 952.
  receive(world, world.payments.vouchers.at(-1)!);
  // The question about the earlier voucher loses its answer once. The page must ask again with the
  // next submit and not take silence for unpaid.
  await loseAnswer(page, router.HTTP_PAYMENT_GETVOUCHERBYVOUCHERNO);
  await tap(page, '提交');
  await answer(page, '知道了');
  await isChanged('952');
});

test('who changes a payment may go on with it, though another part of its order has been paid', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: offer('ChinaUmsH5ALi') });
  const close = async (amount: string) => {
    await provider(page).getByText(amount).waitFor();
    await page.getByRole('button', { name: '关闭' }).click();
    await page.locator('#popup-frame').waitFor({ state: 'detached' });
  };
  await payOnline(page);
  await current(page).locator('[name=iAmount]').fill('300');
  await tap(page, '提交');
  await close('￥300.00');
  // The number is taken now, because the next submit stores another voucher behind this one.
  const { cPayNo } = world.payments.vouchers.at(-1)!;
  // 752 is what remains of 1052 beside the first 300, so both parts together fit the order
  // exactly.
  await current(page).locator('[name=iAmount]').fill('752');
  await tap(page, '提交');
  await answer(page, '确定');
  await close('￥752.00');
  receive(world, world.payments.vouchers.at(-1)!);
  // With 752 paid, 300 are left, just the sum of the first voucher. The money of the other part
  // must not block it.
  await change(page, cPayNo);
  await current(page).getByText('付款方式').waitFor();
  await tap(page, '提交');
  await answer(page, '确定');
  await provider(page).getByText('￥300.00').waitFor();
});

test('a payment that has been made on another phone while it was changed is shown', async () => {
  const client = await openClient({ user: 'dealer', prepare: offer('ChinaUmsH5ALi') });
  const { page, world } = client;
  await payOnline(page);
  await tap(page, '提交');
  await provider(page).getByText('￥1052.00').waitFor();
  const colleague = await join(client, 'dealer');
  await change(colleague, world.payments.vouchers.at(-1)!.cPayNo);
  // The colleague's form has to be loaded before the payment is confirmed, so that it shows a
  // state that is then out of date.
  await current(colleague).getByText('付款方式').waitFor();
  await confirmAtProvider(page);
  await isPaid(world);
  // The submit finds the voucher paid and opens its detail instead of a provider's page.
  await tap(colleague, '提交');
  await current(colleague).getByText('账单详情').waitFor();
});

test('who can’t pay through WeChat where he is pays in another way', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: offer('OstrelPub', 'ChinaUmsH5ALi') });
  await payOnline(page);
  await tap(page, /公众号支付/);
  await tap(page, '提交');
  // Outside WeChat this channel is refused at once, and the form stays usable for another one.
  await toast(page).getByText('请在微信环境中使用').waitFor();
  await tap(page, /银联商务/);
  await tap(page, '提交');
  await confirmAtProvider(page);
  await isPaid(world);
});

test('a card that a terminal has charged is not charged again, whoever is logged in when the server hears of it', async () => {
  const client = await openClient({ path: '/?host=pos', user: 'dealer', prepare: offer('ChinaUmsPos') });
  const { page, world } = client;
  await payOnline(page);
  await tap(page, '提交');
  // The terminal counts in fen, a hundredth of a yuan: 1052 becomes 105200.
  await page.getByText('105200 fen').waitFor();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await toast(page).getByText('交易已取消').waitFor();
  // From here on the terminal charges cards but the server refuses to hear of it, so the client
  // has to keep the charge.
  world.faults.set(router.HTTP_PAYMENT_NEWPAYMENTNOTIFY, { answer: { code: 999, message: '系统繁忙' } });
  await tap(page, '提交');
  await page.getByRole('button', { name: 'Charge', exact: true }).click();
  await toast(page).getByText('支付失败:系统繁忙').waitFor();
  // The second submit reports the kept charge again and meets the same error. It doesn't open the
  // terminal's dialog.
  await tap(page, '提交');
  await toast(page).getByText('支付失败:系统繁忙').waitFor();

  // It holds up nothing else.
  await open(page, 'pages/newpaybill.html?bizId=11');
  // Money paid ahead belongs to no order, so the charge kept for the order doesn't stand in its
  // way: 50 becomes 5000 fen.
  await current(page).locator('[name=iAmount]').fill('50');
  await tap(page, '在线支付');
  await current(page).getByText('POS刷卡').waitFor();
  await tap(page, '提交');
  await page.getByText('5000 fen').waitFor();
  await page.getByRole('button', { name: 'Charge', exact: true }).click();
  await toast(page).getByText('支付失败:系统繁忙').waitFor();
  // Nor further money that is paid ahead, if that is wished.
  await tap(page, '提交');
  await answer(page, '确定');
  await page.getByText('5000 fen').waitFor();
  await page.getByRole('button', { name: 'Cancel' }).click();

  world.faults.clear();
  // The kept charge must outlive the login and a reload, and be reported for the order even when a
  // manager submits instead of the dealer.
  await endLogins(client);
  await page.reload();
  await logIn(client, 'manager');
  await open(page, `pages/newpaybill.html?orderNo=${orderNo}&bizId=11&orgId=110`);
  await tap(page, '在线支付');
  await current(page).getByText('POS刷卡').waitFor();
  await tap(page, '提交');
  await toast(page).getByText('之前的付款已经到账').waitFor();
  await isPaid(world);
  // Counting doesn't wait, so it comes after the toast, by which time a dialog would have opened.
  expect(await page.getByText('Charge a card?').count()).toBe(0);
});

test('a card that was charged for a payment that was changed is not charged again for its order', async () => {
  const { page, world } = await openClient({ path: '/?host=pos', user: 'dealer', prepare: offer('ChinaUmsPos') });
  const isRefused = () => toast(page).getByText('支付失败:系统繁忙').waitFor();
  await payOnline(page);
  await tap(page, '提交');
  // Cancelling at the terminal leaves the voucher stored, and the next steps open this one to
  // change it.
  await page.getByRole('button', { name: 'Cancel' }).click();
  await toast(page).getByText('交易已取消').waitFor();
  world.faults.set(router.HTTP_PAYMENT_NEWPAYMENTNOTIFY, { answer: { code: 999, message: '系统繁忙' } });
  await open(page, `pages/newpaybill.html?type=payment&cPayNo=${world.payments.vouchers.at(-1)!.cPayNo}`);
  await current(page).getByText('POS刷卡').waitFor();
  await tap(page, '提交');
  await page.getByRole('button', { name: 'Charge', exact: true }).click();
  await isRefused();
  // The order is paid from its own page now, not through the changed voucher. The same error shows
  // that the kept charge was reported again, found by its order.
  await payOnline(page);
  await tap(page, '提交');
  await isRefused();
  expect(await page.getByText('Charge a card?').count()).toBe(0);
});

test('what an earlier version has kept of money paid ahead by card is shown to who has paid it, and pays ahead', async () => {
  const { page, world } = await openClient({ path: '/?host=pos', user: 'dealer', prepare: offer('ChinaUmsPos') });
  const { userId } = world.accounts.find(({ user }) => user.cUserName === 'dealer')!.user;
  const payAhead = async (payer: unknown) => {
    // Set anew in each round, because the round ends by clearing the faults so that the next
    // report gets through.
    world.faults.set(router.HTTP_PAYMENT_NEWPAYMENTNOTIFY, { answer: { code: 999, message: '系统繁忙' } });
    await open(page, 'pages/newpaybill.html?bizId=11');
    await current(page).locator('[name=iAmount]').fill('50');
    await tap(page, '在线支付');
    await current(page).getByText('POS刷卡').waitFor();
    await tap(page, '提交');
    await page.getByRole('button', { name: 'Charge', exact: true }).click();
    await toast(page).getByText('支付失败:系统繁忙').waitFor();
    // Rewrites what the phone has stored into the earlier shape: the first subject becomes the
    // userId of the payer, and the newer record goes. The text is passed as an argument, since
    // code that runs in the page can't see the variables of the test.
    await page.evaluate((known) => {
      localStorage.removeItem('begunPayments');
      localStorage['phone:posCharges'] = localStorage['phone:posCharges'].replace(/"subject":"[^"]*"/, known);
    }, `"userId":${payer}`);
    world.faults.clear();
  };
  const cancel = () => page.getByRole('button', { name: 'Cancel' }).click();
  // Kept under a payer who isn't this user, the charge is not taken for his, and the terminal asks
  // for a card again.
  await payAhead(0);
  await tap(page, '提交');
  await cancel();
  await payAhead(userId);
  // The charge is his own, but it was paid ahead, so the payment of an order still goes to the
  // terminal.
  await payOnline(page);
  await tap(page, '提交');
  await cancel();
  await payAhead(userId);
  // His own charge and again money paid ahead: the submit reports it, the server accepts it, and
  // no card is asked for.
  await tap(page, '提交');
  await toast(page).getByText('之前的付款已经到账').waitFor();
});

test('a terminal goes on when the server knew of a charge already, and doesn’t take it twice', async () => {
  const { page, world } = await openClient({ path: '/?host=pos', user: 'dealer', prepare: offer('ChinaUmsPos') });
  await payOnline(page);
  // The server books the charge and only its answer is lost, so the order is paid while the client
  // still keeps the charge as unreported.
  await loseAnswer(page, 'newPaymentNotify');
  await tap(page, '提交');
  await page.getByRole('button', { name: 'Charge', exact: true }).click();
  await answer(page, '稍后再试');
  await isPaid(world);
  // The server now answers a repeated report with an error that says the charge is booked. The
  // client must read this as success, or it would report the same charge for ever.
  world.faults.set(router.HTTP_PAYMENT_NEWPAYMENTNOTIFY, { answer: { code: 999, message: '交易已入账' } });
  await tap(page, '提交');
  await toast(page).getByText('之前的付款已经到账').waitFor();
});

test('a bank’s form leads to its own page and back', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: offer('OstrelGatewayMobile') });
  await payOnline(page);
  await tap(page, '提交');
  // This channel needs a bank as well, and the submit is refused until one is chosen.
  await toast(page).getByText('请选择付款银行').waitFor();
  await tap(page, /付款银行/);
  await page.getByRole('button', { name: '钱塘银行' }).click();
  await tap(page, '提交');
  await confirmAtProvider(page);
  await current(page).getByText('账单详情').waitFor();
  await isPaid(world);
});

test('who leaves before the provider has answered is led nowhere', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: offer('CustomChannelMobile') });
  world.faults.set(router.HTTP_BASE_NEWONLINEPAY, { delay: 1000 });
  await payOnline(page);
  // Both waits are set up before the submit. The second tells when the request is out, the first
  // when the late answer has come.
  const answered = page.waitForResponse(/newOnlinePay/);
  const asked = page.waitForRequest(/newOnlinePay/);
  await tap(page, '提交');
  await asked;
  // Going back while the answer is delayed closes the payment form. The answer then belongs to a
  // page that is gone.
  await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await current(page).getByText('订单详情').waitFor();
  await answered;
  // That nothing opens can't be awaited, so the client gets a moment to react to the answer before
  // the frames are counted.
  await page.waitForTimeout(300);
  expect(await page.locator('#popup-frame').count()).toBe(0);
});

// These channels differ in how they are handed to the provider, but for the user the way there and
// back is the same.
test.each(['alimobilewebapy', 'NewAlipayWap', 'ostrelwap', 'ChinaUmsH5ALi'])(
  'the provider’s page of %s opens over the client and leads back to the order',
  async (code) => {
    const { page, world } = await openClient({ user: 'dealer', prepare: offer(code) });
    await payOnline(page);
    await tap(page, '提交');
    await confirmAtProvider(page);
    await current(page).getByText('订单详情').waitFor();
    await isPaid(world);
  },
);

test('where the browser opens no new window, the provider’s page takes the client’s place and leads back to it', async () => {
  const { page, world, url } = await openClient({ user: 'dealer', prepare: offer('OstrelJsAlipay') });
  await payOnline(page);
  // A null from window.open is how a browser tells that it blocked the window. The provider's
  // button is therefore sought on the page itself and not in a frame.
  await page.evaluate(() => {
    window.open = () => null;
  });
  await tap(page, '提交');
  await page.getByRole('button', { name: '确认付款' }).click();
  await isPaid(world);
  await page.waitForURL(`${url}/`);
});

test('who may not pay inside WeChat goes on in another browser, and the client knows when he has paid', async () => {
  const { page, world, url } = await openClient({
    path: '/?host=weixin',
    user: 'dealer',
    prepare: offer('alimobilewebapy'),
    context: { userAgent: 'iPhone MicroMessenger' },
  });
  await payOnline(page);
  // The bodies of the statistics are collected, because the address of this page carries the login
  // and must not be sent along with the view.
  const counted: (string | null)[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/statistic/')) counted.push(request.postData());
  });
  await tap(page, '提交');
  await current(page).getByText('在浏览器打开').waitFor();
  // Waits until the view has been counted. Before that an empty list of tokens would prove
  // nothing.
  await expect.poll(() => counted.some((view) => view?.includes('paymentTips'))).toBe(true);
  expect(counted.filter((view) => view?.includes('token'))).toEqual([]);
  // Opened from the browser and not from the context, so it shares no storage with the first page.
  // What it knows of the login comes from the address alone.
  const other = await page.context().browser()!.newPage();
  onTestFinished(() => other.close());
  await other.goto(page.url());
  await other.getByRole('button', { name: '确认付款' }).click();
  await isPaid(world);
  await other.getByText('账单详情').waitFor();
  expect(other.url()).toBe(`${url}/`);
  // What the address said of the login is gone.
  await page.waitForURL(`${url}/`);
});

test('an official account leads through WeChat’s login to a page that pays, and that to the client', async () => {
  const { page, world, url } = await openClient({
    path: '/?host=weixin',
    user: 'dealer',
    prepare: offer('weixingzh'),
    settings: { weixinLogin: '/provider/weixinLogin' },
  });
  await payOnline(page);
  await tap(page, '提交');
  await page.getByText('请完成支付!').waitFor();
  // The page that pays gets the id of the provider's trade in its address, in the form that WeChat
  // expects.
  expect(new URL(page.url()).searchParams.get('package')).toBe(`prepay_id=${world.provider.trades[0]!.id}`);
  // Stands in for WeChat: puts a bridge in place that reports success at once, then fires the
  // event that tells a page the bridge is ready.
  await page.evaluate(() => {
    const invoke = (_: string, order: object, answered: (answer: object) => void) => {
      document.title = JSON.stringify(order);
      answered({ err_msg: 'get_brand_wcpay_request:ok' });
    };
    Object.assign(window, { WeixinJSBridge: { invoke } });
    document.dispatchEvent(new Event('WeixinJSBridgeReady'));
  });
  await page.waitForURL(`${url}/`);
  // A step back doesn't lead to that page once more.
  await page.goBack();
  expect(page.url()).toBe(`${url}/?host=weixin`);
});

test.each([
  ['weixingzh', 'weixin'],
  ['ChinaUmsH5ALi', 'app'],
  ['OstrelJsAlipay', 'app'],
  ['OstrelJsAlipay', 'browser'],
])('who comes back from the provider of %s (%s) pays again, and sees it once he has paid', async (code, host) => {
  const { page, world } = await openClient({
    path: `/?host=${host}`,
    user: 'dealer',
    prepare: offer(code),
    settings: { weixinLogin: '/provider/weixinLogin' },
  });
  const { vouchers } = world.payments;
  // A number, fixed now, whereas vouchers is the live array that grows with each submit.
  const { length } = vouchers;
  // The phone keeps the client as it is left.
  await page.route('**/provider/**', (route) => route.fulfill({ status: 204 }));
  await payOnline(page);
  await tap(page, '提交');
  await current(page).getByText('正在等待支付结果…').waitFor();
  await tap(page, '提交');
  await answer(page, '确定');
  // Each of the two submits has stored a voucher of its own, and the last one is what the money is
  // booked on below.
  await expect.poll(() => vouchers.length).toBe(length + 2);
  // The money comes while he is asked whether to pay once more.
  await tap(page, '提交');
  await page.locator('.open .dialog').waitFor();
  receive(world, vouchers.at(-1)!);
  await current(page).getByText('账单详情').waitFor();
  // The waiting page and the open question may both react to the money. Once all is still, the
  // detail must have opened a single time.
  await comesToRest(page);
  expect(await current(page).getByText('账单详情').count()).toBe(1);
});

test('a bank with which the user has agreed sends him a code for each payment', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: offer('QUICKPAY') });
  await payOnline(page);
  await tap(page, '提交');
  // Agreeing doesn't pay. The frame closes by itself and the payment has to be submitted again,
  // now with a code.
  await provider(page).getByRole('button', { name: '同意开通快捷支付' }).click();
  await page.locator('#popup-frame').waitFor({ state: 'detached' });
  await tap(page, '提交');
  await page.getByText('招行订单号：').waitFor();
  await answer(page, '确定付款');
  await toast(page).getByText('请输入短信验证码').waitFor();
  await typeCode(page, world);
  // The code may be used for one payment, and a double click must not send it twice.
  await page.getByRole('button', { name: '确定付款' }).dblclick();
  await toast(page).getByText('支付成功').waitFor();
  await isPaid(world);
});

test('a manager who orders for a customer pays at the bank with which he has agreed', async () => {
  const { page, world } = await openClient({ user: 'manager', prepare: offer('QUICKPAY') });
  // The agreement is entered under the manager's own id, read before he starts to order for the
  // customer. If the client asked under the customer, the bank would want a new agreement instead
  // of a code.
  world.cmb.agreed.push(String(await inClient(page, ({ vn }) => vn.rest.appContext.context.userId)));
  await page.click('[data-view=view-3]');
  await current(page).locator('.customer', { hasText: '百味源' }).getByText('代下单').click();
  await shopOpens(page);
  await open(page, `pages/newpaybill.html?orderNo=${orderNo}&bizId=11&orgId=110`);
  await tap(page, '在线支付');
  await current(page).getByText('招行快捷支付').waitFor();
  await tap(page, '提交');
  await typeCode(page, world);
  await answer(page, '确定付款');
  await isPaid(world);
});

test('a payment that was given up at the bank pays its order later, and is not made twice where it came ahead', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: offer('QUICKPAY', 'ChinaUmsH5ALi') });
  world.cmb.agreed.push(String(await inClient(page, ({ vn }) => vn.rest.appContext.context.userId)));
  const begin = async () => {
    await current(page).getByText('招行快捷支付').click();
    await tap(page, '提交');
    await typeCode(page, world);
  };
  const pay = async () => {
    await begin();
    await answer(page, '确定付款');
    await toast(page).getByText('支付成功').waitFor();
    await page.locator('[data-page=NewPaybill]').waitFor({ state: 'detached' });
  };
  // The bank keeps a voucher of its own beside it.
  const handedOver = () => world.payments.vouchers.at(-2)!.cPayNo;
  await payOnline(page);
  await begin();
  // Giving up at the code leaves the voucher stored but unpaid, so it can be opened again and paid
  // through the same bank.
  await answer(page, '我再想想');
  await tap(page, '返回');
  await change(page, handedOver());
  await pay();
  await isPaid(world);

  await open(page, 'pages/newpaybill.html?bizId=11');
  await current(page).locator('[name=iAmount]').fill('500');
  await tap(page, '在线支付');
  await pay();
  // The last voucher is the bank's own, which is confirmed. The one handed over stands before it,
  // and submitting that must not pay the 500 again.
  await open(page, `pages/orderStatus-pay.html?cPayNo=${world.payments.vouchers.at(-1)!.cPayNo}`);
  await current(page).getByText('已确认').waitFor();
  await change(page, handedOver());
  await tap(page, '提交');
  await toast(page).getByText('之前的付款已经到账').waitFor();

  await change(page, 'SK-2001-0010');
  await tap(page, '在线支付');
  await current(page).getByText('银联商务').waitFor();
  // The other channel is awaited first, so that a count of zero means the bank isn't offered and
  // not that the list is still empty.
  expect(await current(page).getByText('招行快捷支付').count()).toBe(0);
});

test('a bank that has the money, though its answer got lost, is not paid once more, nor for a payment that is changed', async () => {
  const { page, world } = await openClient({ user: 'dealer', prepare: offer('QUICKPAY') });
  const { vouchers } = world.payments;
  vouchers.find(({ cPayNo }) => cPayNo === 'SK-2001-0011')!.iPayType = 1;
  world.cmb.agreed.push(String(await inClient(page, ({ vn }) => vn.rest.appContext.context.userId)));
  // Beside the message it checks that no voucher was added, as a new one would be the start of a
  // second payment.
  const submit = async (answered: string) => {
    const { length } = vouchers;
    await tap(page, '提交');
    await toast(page).getByText(answered).waitFor();
    expect(vouchers).toHaveLength(length);
  };
  const payTwice = async (query: string, answered = '之前的付款已经到账') => {
    await open(page, `pages/newpaybill.html?${query}`);
    await current(page).locator('[name=iAmount]').fill('500');
    await tap(page, '在线支付');
    await current(page).getByText('招行快捷支付').waitFor();
    await tap(page, '提交');
    await typeCode(page, world);
    // Lost from here on is the answer to the paying request, so the bank has the money while the
    // client can't know it. The user puts it off, leaves the dialog and submits again.
    await loseAnswer(page, 'quickpaymodelrequest');
    await answer(page, '确定付款');
    await answer(page, '稍后再试');
    await answer(page, '我再想想');
    await submit(answered);
  };
  await payTwice('type=payment&cPayNo=SK-2001-0011');
  // The bank keeps it under a number of its own: the voucher that was handed over still waits.
  for (const [query, answered] of [['bizId=11'], [`orderNo=${orderNo}`, '待付金额已变化']] as const) {
    // Paid ahead, the entry names no answer, and the undefined falls back to the default message.
    // For the order, the 500 lower what is due, so the changed sum is reported first.
    await payTwice(query, answered);
    // Opening the voucher that was handed over must not offer a way round: the client has to find
    // the money under the bank's own number.
    await change(page, vouchers.at(-2)!.cPayNo);
    await current(page).getByText('招行快捷支付').waitFor();
    await submit('之前的付款已经到账');
  }
});

test('a stranger’s page can neither send a form through ours nor lead it to his server', async () => {
  const { page, url } = await openClient();
  const asked: string[] = [];
  const stranger = createServer((request, response) => {
    // Notes the path of each request, so a form that was sent or an address that was opened there
    // would show up as /stolen.
    asked.push(request.url!);
    response.setHeader('content-type', 'text/html');
    response.end(`<iframe src="${url}/pages/form.html"></iframe><script>
      const frame = document.querySelector('iframe');
      const form = '<form action="' + location.origin + '/stolen"><input name="card"></form>';
      frame.onload = () => {
        frame.contentWindow.postMessage({ type: 'string', data: form }, '*');
        frame.contentWindow.postMessage({ type: 'object', url: location.origin + '/stolen', name: 'a', data: 'b' }, '*');
      };
    </script>`);
  }).listen();
  onTestFinished(() => void stranger.close());
  // The server listens on a free port that the system picks, so the port is read from it.
  const home = `http://localhost:${(stranger.address() as AddressInfo).port}`;
  await page.goto(`${home}/page`);
  // Gives both messages time to arrive and act, as there is nothing to wait for if they are
  // ignored.
  await page.waitForTimeout(500);

  const told: string[] = [];
  page.on('dialog', (dialog) => {
    told.push(dialog.message());
    // An open dialog blocks the page, so it is accepted as soon as its text is noted.
    void dialog.accept();
  });
  for (const address of [`${home}/stolen`, 'javascript:alert(1)']) {
    await page.goto(`${url}/pages/alipay.html?payurl=${address}`);
    // Taking the texts out empties the list, so the second address has to bring a message of its
    // own.
    await expect.poll(() => told.splice(0)).toEqual(['支付链接无效，请重新发起支付!']);
  }
  // The browser may ask for the icon by itself. Apart from that, the stranger's server must have
  // seen the visit to its own page and nothing else.
  expect(asked.filter((path) => path !== '/favicon.ico')).toEqual(['/page']);
});
