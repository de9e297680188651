/*
 * Checks the client on the devices it meets: in the app's shell on Android and iPhone, inside
 * WeChat and in a plain browser. The host and os in the opening address choose the surroundings;
 * prepare changes the imitated world or phone before the client opens, and world.faults makes
 * chosen requests fail. Tests act through visible controls, or call the client's own objects with
 * page.evaluate, and then wait for what the user would see. Waiting for a page, popup or response
 * is begun before the step that causes it, so that a quick result isn't missed.
 */
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { router } from '../app/router';
import type { Attachment } from '../records/attachment';
import type { NativeShell } from '../records/nativeShell';
// @ts-expect-error a plain script
import { build } from '../tools/build.mjs';
import { answer, current, endLogins, hold, logIn, open, openClient, opens, shopOpens, tap, toast } from './client';

/**
 * Describes just those parts of the page's global objects that the tests call. It exists for the
 * type checker; the objects themselves live in the browser.
 */
interface Client {
  nativeShell: NativeShell;
  vn: {
    confirm(message: string): void;
    rest: { backStatus: boolean; initWxJSSDK: boolean; reloadShoppingCartCount(): Promise<unknown> };
    native: {
      barCode(ok?: (text: string) => void): void;
      uploadImage(path: string, folder: string, ok: (file: Attachment) => void, fail?: (text: string) => void): void;
      wxUploadFile(ok: (file: Attachment) => void): void;
      openWebView(url: string, isOuter: boolean): void;
    };
  };
}

/**
 * Hides the DOM's own window type within this module, so that callbacks given to page.evaluate can
 * use nativeShell and vn. Members of the ordinary window have to be reached through globalThis.
 */
declare const window: Client;

async function scan(page: Page, code: string) {
  // Called without a callback, barCode leaves it to the client to act on the code; with one, as in
  // the WeChat test, the text is handed over.
  await page.evaluate(() => window.vn.native.barCode());
  await page.getByRole('button', { name: code }).click();
}

test('in the app a scanned code leads where its kind says', async () => {
  const { page, world } = await openClient({ path: '/?host=app', user: 'dealer' });
  for (const [code, file] of [
    ['A bottle', 'products.html'],
    ['A delivery note', 'reviceOrder.html'],
    ['The scan centre', 'wxScan.html'],
  ] as const) {
    const opened = opens(page, file);
    await scan(page, code);
    await opened;
  }

  await scan(page, 'An invitation');
  await page.getByText('是否确定申请为另一商家的客户？').waitFor();
  await answer(page, '立即申请');
  await toast(page).getByText('申请成功！').waitFor();
  expect(world.relations.applications).toMatchObject([{ alias: 'norvale', bizId: 12 }]);

  await scan(page, 'An advertisement');
  // The advertisement sits two frames deep. Its #app needs only to be attached, not visible, to
  // show that the page was loaded there.
  const advertisement = page.frameLocator('#commonWebView').frameLocator('#embed');
  await advertisement.locator('#app').waitFor({ state: 'attached' });
});

/** An upload that began meanwhile gets no answer in time, and one in the end. */
async function answerTooLate(page: Page, path: string, begin: () => Promise<void>) {
  // Requests to the path are held from here on, so this has to come before the upload begins. Both
  // callers open the client with clock: true, which lets the test jump the five minutes instead of
  // sitting through them.
  const { asked, release } = await hold(page, new RegExp(path));
  await begin();
  await asked;
  await page.clock.fastForward(300_000);
  await toast(page).getByText('上传图片时发生网络错误').waitFor();
  await page.locator('.busy').waitFor({ state: 'detached' });
  // The late answer is awaited to its end, so that what the caller checks next is the state after
  // the client has received it.
  const late = page.waitForResponse(new RegExp(path));
  release();
  await (await late).finished();
}

test('a picture is uploaded as a smaller copy; one that fails leaves the client free', async () => {
  const { page, world, url } = await openClient({ path: '/?host=app', user: 'dealer', clock: true });
  const upload = () =>
    page.evaluate(
      () =>
        new Promise<Attachment | string>((resolve) => {
          // Success and failure both resolve the promise: an Attachment means the upload worked, a
          // string is the message of the failure.
          window.vn.native.uploadImage('mf/uploadImage', 'potentialAgent', resolve, resolve);
        }),
    );
  const choose = async (way: string) => {
    await page.locator('.layer.open').getByText(way).click();
    await page.getByLabel('album/shop-front.jpg').click();
  };
  const original = () => page.evaluate(() => window.nativeShell.files.size('album/shop-front.jpg'));

  const uploaded = upload();
  await choose('拍照');
  const record = (await uploaded) as Attachment;
  expect(record).toMatchObject({ cFolder: 'potentialAgent', cExtName: '.jpg' });
  const served = await (await fetch(url + record.cUrl)).blob();
  expect(served.size).toBeGreaterThan(0);
  // The limit is 1 MiB, or 1,048,576 bytes. The original is checked to be larger, as otherwise a
  // copy that was never reduced would pass too.
  expect(served.size).toBeLessThanOrEqual(1024 * 1024);
  expect(await original()).toBeGreaterThan(1024 * 1024);

  world.faults.set('mf/uploadImage', { answer: { code: 999, message: '图片不合格' } });
  const refused = upload();
  await choose('从相册选择');
  expect(await refused).toBe('图片不合格');

  world.faults.set('mf/uploadImage', { silent: true });
  // This upload isn't awaited, so closing the page may reject the pending call. The empty catch
  // keeps that from being reported as an unhandled rejection.
  void upload().catch(() => {});
  await choose('从相册选择');
  await toast(page).getByText('上传图片时发生网络错误').waitFor();
  await page.locator('.busy').waitFor({ state: 'detached' });
  // The fault stays set until it is cleared. The next upload must meet a server that answers,
  // since there the delay comes from holding the request.
  world.faults.clear();
  void upload().catch(() => {});
  await answerTooLate(page, 'mf/uploadImage', () => choose('从相册选择'));
  // After a refusal, a silence and a late answer, backStatus must be true again; a value left
  // false by any of them would show here.
  expect(await page.evaluate(() => window.vn.rest.backStatus)).toBe(true);
});

test('a push message opens its document, also when it starts the app', async () => {
  const { page } = await openClient({ path: '/?host=app', user: 'dealer' });
  const send = async (type: string, way: string) => {
    await page.getByLabel('The phone').click();
    await page.getByLabel('Type').selectOption(type);
    await page.getByText(way).click();
  };
  const order = opens(page, 'orderDetail.html');
  await send('ORDER', 'Start the app with it');
  await order;
  const payment = opens(page, 'orderStatus-pay.html');
  await send('REFUND', 'Push this message');
  await payment;
  // A type that the client doesn't know opens no document and leaves a notice instead.
  await send('OTHER', 'Push this message');
  await toast(page).getByText('暂不支持该类型消息查看,未来版本会支持').waitFor();
});

test('a message waits until nothing is asked; who orders for a customer is led back to his own side first', async () => {
  // The document that the address names needn't be the customer's.
  const path = '/?host=app&type=orderdetail&voucherno=UO-2026-0001';
  const { page } = await openClient({ path, user: 'manager' });
  const push = async () => {
    await page.getByLabel('The phone').click();
    await page.getByText('Push this message').click();
  };
  await page.click('[data-view=view-3]');
  await current(page).locator('.customer', { hasText: '体验客户' }).getByText('代下单').click();
  await shopOpens(page);
  // The open question is what keeps the message waiting. It has to be there before the push.
  await page.evaluate(() => window.vn.confirm('是否清空购物车？'));
  await push();
  // Nothing visible marks that a message is being held back, so the test gives it a second to open
  // wrongly. One page in the active tab means that no document was laid on top.
  await page.waitForTimeout(1000);
  expect(await page.locator('.tab-active > .page').count()).toBe(1);
  // Cancelling answers the first question, and only then may the message bring its own about
  // leaving the customer's side.
  await answer(page, '取消');
  await page.getByText('您正在为“体验客户”下单，是否返回管理端查看消息？').waitFor();
  const opened = opens(page, 'orderDetail.html');
  await answer(page, '确定');
  await opened;
  // The tab reading '客户' belongs to the manager's side, so its return shows that ordering for the
  // customer has ended. The document may cover it, hence attached rather than visible.
  await page.locator('[data-view=view-3]', { hasText: '客户' }).waitFor({ state: 'attached' });
});

test('a message that waits while a login ends is for the same user only; one that came to a visitor or tourist, for who logs in', async () => {
  const client = await openClient({ path: '/?host=app&_redirect=join&comKey=yuanhe' });
  const { page } = client;
  const push = async (type: string) => {
    await page.getByLabel('The phone').click();
    await page.getByLabel('Type').selectOption(type);
    await page.getByText('Push this message').click();
  };
  const isOpenedFor = async (user: string) => {
    const opened = opens(page, 'orderDetail.html');
    await logIn(client, user);
    await opened;
  };
  // The order matters: the question holds the pushed message back, the login then ends on the
  // server, and the cart request is what lets the client find that out while the message still
  // waits.
  const loseLogin = async () => {
    await page.evaluate(() => window.vn.confirm('是否清空购物车？'));
    await push('ORDER');
    await endLogins(client);
    await page.evaluate(() => window.vn.rest.reloadShoppingCartCount());
  };
  await current(page).getByText('立即申请').waitFor();
  // Nobody is logged in yet, so this message belongs to no user and opens for the manager, the
  // first to log in.
  await push('ORDER');
  await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await isOpenedFor('manager');
  await loseLogin();
  await isOpenedFor('manager');

  await loseLogin();
  // The waiting message came to the manager. The dealer must not get it, though the login happens
  // in the same client.
  await logIn(client, 'dealer');
  // Its turn comes after the other one's.
  await push('OTHER');
  await toast(page).getByText('暂不支持该类型消息查看').waitFor();
  // The toast of the second message shows that the queue has moved past the first, so a single
  // page here means the order was dropped and not merely late.
  expect(await page.locator('.tab-active > .page').count()).toBe(1);

  await loseLogin();
  await page.getByText('随便看看').click();
  // Entering as a tourist takes away the login screen. Losing that state with a message waiting
  // must leave it for whoever logs in next, here the manager.
  await page.waitForSelector('#mylogin', { state: 'detached' });
  await loseLogin();
  await isOpenedFor('manager');
});

test('an iPhone shows what was pushed, and leads to it at a tap', async () => {
  const { page } = await openClient({ path: '/?host=app&os=ios', user: 'dealer' });
  const push = async () => {
    await page.getByLabel('The phone').click();
    await page.getByText('Push this message').click();
  };
  // Three messages in a row bring up the hint about the message centre, and a tap on the first
  // notice must still lead to its order.
  await push();
  await push();
  await push();
  await page.getByText('更多消息请前往消息中心查看').waitFor();
  const order = opens(page, 'orderDetail.html');
  await page.locator('.push-notice').first().click();
  await order;
});

test('without a network the app says so until there is one', async () => {
  const { page } = await openClient({ path: '/?host=app', user: 'dealer' });
  const turn = async (way: string) => {
    await page.getByLabel('The phone').click();
    await page.getByText(way).click();
  };
  await turn('Lose the network');
  // Trying again while the network is still gone must leave the notice standing; it goes once the
  // network is found.
  await answer(page, '点击重试');
  await page.getByText('网络不给力').waitFor();
  await turn('Find the network');
  await page.getByText('网络不给力').waitFor({ state: 'detached' });
});

test('inside WeChat its own scanner and pictures serve', async () => {
  const { page, world } = await openClient({
    path: '/?host=weixin',
    user: 'dealer',
    clock: true,
    // The fault is set before the client opens, so its first request for the ticket fails and the
    // SDK starts unconfigured. Clearing it later lets the retry succeed.
    prepare: ({ faults }) => faults.set(router.HTTP_COMMON_GETJSAPITICKET, { answer: { code: 999 } }),
  });
  const isConfigured = () => page.evaluate(() => window.vn.rest.initWxJSSDK);
  expect(await isConfigured()).toBe(false);
  world.faults.clear();
  // The home screen tries again.
  await page.locator('.tabbar').getByText('首页').click();
  await expect.poll(isConfigured).toBe(true);

  const text = page.evaluate(() => new Promise((resolve) => window.vn.native.barCode(resolve)));
  await page.getByRole('button', { name: 'A bottle' }).click();
  expect(await text).toBe('6900000001011');
  const upload = () =>
    page.evaluate(() => new Promise<Attachment>((resolve) => window.vn.native.wxUploadFile(resolve)));
  const choose = () => page.getByLabel('album/receipt.jpg').click();
  const uploaded = upload();
  await choose();
  // The upload is looked up in the world by its file name, which proves that the picture reached
  // the server and wasn't just reported as sent.
  expect(world.files.uploads.has((await uploaded).cFileName!)).toBe(true);
  void upload().catch(() => {});
  await answerTooLate(page, 'wechatMedia', choose);
});

test('a plain browser says what it cannot do, and goes to outside pages itself', async () => {
  const { page, url } = await openClient({ user: 'dealer' });
  await tap(page, '扫一扫');
  await toast(page).getByText('请在App或微信公众号中使用该功能！').waitFor();
  // An address that is a script must not take the client away, as the next call still needs it.
  // The relative address after it resolves against the client's own, giving /img/logo.svg under
  // its url.
  await page.evaluate(() => window.vn.native.openWebView('javascript:document.write(1)', true));
  await page.evaluate(() => window.vn.native.openWebView('img/logo.svg', true));
  await page.waitForURL(`${url}/img/logo.svg`);
});

test('an app that is too old only leads to its successor', async () => {
  const { page } = await openClient({
    path: '/?host=app',
    prepare: ({ phone }) => {
      // Compared as text, '10.0.0' would sort before the current '2.6.0'. The versions have to be
      // compared number by number for the app to count as too old.
      phone.newest.version = '10.0.0';
    },
  });
  await page.getByText('(当前版本:2.6.0)').waitFor();
  const successor = page.waitForEvent('popup');
  await page.getByText('下载最新版').click();
  await successor;
  await page.getByText('The app has quit').waitFor();
});

test('nothing of the imitated phones is in a production build', async () => {
  const outdir = await mkdtemp(join(tmpdir(), 'production-'));
  onTestFinished(() => rm(outdir, { recursive: true }));
  const { inputs } = await build({ production: true, outdir });
  // The inputs are keyed by source path, so this catches imitation code bundled into another
  // output file, which the check of file names below would miss.
  expect(Object.keys(inputs).filter((file) => file.startsWith('hosts/'))).toEqual([]);
  expect(await readdir(outdir)).not.toContain('hosts.js');
  expect(await readFile(join(outdir, 'index.html'), 'utf8')).not.toContain('host');
});

test('Android’s keyboard moves the lower buttons away, turning the phone does not', async () => {
  const { page } = await openClient({ path: '/?host=app', user: 'dealer' });
  const tabs = page.locator('.tabbar');
  // Turning the phone makes the page lower, 844 to 390, but also changes its width. The click on a
  // tab succeeds only if the lower buttons are still within reach.
  await page.setViewportSize({ width: 844, height: 390 });
  await tabs.getByText('分类').click();
  await page.setViewportSize({ width: 390, height: 844 });
  await open(page, 'pages/smartSelect.html', { serverUrl: 'm/archives/system/mobilecountry' });
  await current(page).getByPlaceholder('搜索').focus();
  // Here the height falls from 844 to 500 while the width stays 390 and a field has the focus,
  // which is how an opening keyboard looks to the page.
  await page.setViewportSize({ width: 390, height: 500 });
  await page.waitForSelector('.keyboard-open', { state: 'attached' });
});

test('in WeChat on Android the back key closes a window that shows nothing but the client', async () => {
  const { page, url } = await openClient({ path: '/?host=weixin', user: 'dealer' });
  const opened = page.waitForEvent('popup');
  // The address is passed as an argument because the callback runs in the page and can't see the
  // test's variables. void keeps evaluate from trying to return the new window.
  await page.evaluate((address) => void globalThis.open(address), `${url}/?host=weixin`);
  const client = await opened;
  await current(client).getByText('查看全部商品').waitFor();
  await client.evaluate(() => history.back());
  await client.evaluate(() => history.back());
  await client.getByText('The window is closed').waitFor();
});
