/*
 * Tests the client where it meets things that are not its own: framed sites, files, a tenant's
 * scripts and logins that come from WeChat. The tests call the app's globals through page.evaluate
 * and judge the result by the page, by localStorage and by the server's state in world. What has
 * to outlast one such call, like the answers of a frame or the list of papers, is kept on the
 * page's window and read by a later call, which works only as long as the page is not loaded anew.
 * Waits for a window, a document or a response are set up before the step that causes them, so
 * that a quick one is not missed.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { router } from '../app/router';
import type { Attachment } from '../records/attachment';
import { seed } from '../server/people/accounts';
import type { FrameOptions } from '../services/device/frames';
import { answer, current, inClient, logIn, loseAnswer, open, openClient, opens, toast } from './client';

/**
 * The page's globals as far as these tests use them. The first two are put there by the tests
 * themselves, the others belong to the app.
 */
interface ClientWindow {
  answers: unknown[];
  papers: Attachment[];
  myApp: { open(url: string, query: object): Promise<boolean> };
  vn: {
    native: {
      frames(options: FrameOptions, answered?: (answer: unknown) => void): void;
      openWebView(url: string, isOuter: boolean, activeType: string): void;
      openNewView(options: { url: string; activeType: string }): void;
    };
    rest: {
      uploadPaper(
        path: string,
        input: HTMLInputElement,
        success: (reply: unknown) => void,
        failure: (text: string) => void,
      ): void;
      loadPopNotices(): Promise<void>;
      appContext: { context?: { cUserName?: string }; isSingleBiz: boolean };
    };
  };
}

/**
 * Gives window this narrower type within the module and creates nothing. It may be used only
 * inside functions that run in the page, since Node has no window.
 */
declare const window: ClientWindow;

/** A site of somebody else, whose page shows what it is told and answers with its own address. */
async function outsideSite(): Promise<string> {
  // No port is given, so the system picks a free one. Two sites on the same host thus differ in
  // their port and therefore in their origin, which is what the frame test relies on.
  const server = createServer((_, response) => {
    // Without the charset the Chinese label could be misread, and the button would not be found by
    // its text.
    response.setHeader('content-type', 'text/html; charset=utf-8');
    response.end(`<button onclick="parent.postMessage(location.origin, '*')">答复</button><output></output>
      <script>
        addEventListener('message', ({ data }) => {
          document.querySelector('output').textContent = data.order + data.context.user.fullName;
        });
      </script>`);
  }).listen();
  // Ends the server with the test that asked for the site, so this function can only be called
  // while a test is running.
  onTestFinished(() => void server.close());
  return `http://localhost:${(server.address() as AddressInfo).port}`;
}

/**
 * The event by which the page learns of the phone's back key.
 */
const pressBack = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('backEvent')));

test('a framed page is told its data and may answer; a site that took its place may not', async () => {
  const { page } = await openClient({ user: 'dealer' });
  const [own, foreign] = await Promise.all([outsideSite(), outsideSite()]);
  await page.evaluate((url) => {
    window.answers = [];
    // The callback stays in the page, since a function cannot be passed out of evaluate; it
    // collects its answers for the check at the end.
    window.vn.native.frames({ url, name: '选择门店', data: { order: 'UO-1' } }, (answer) =>
      window.answers.push(answer),
    );
  }, own);
  const frame = page.frameLocator('#popup-frame');
  // The order number comes from the data passed in and the name from the context that the client
  // adds, so both have arrived.
  await frame.getByText('UO-1周雨桐').waitFor();

  const shown = page.frames().at(-1)!;
  // Only the frame's content changes; the frame itself stays open, as it would if the page inside
  // followed a link.
  await shown.goto(foreign);
  await frame.getByText('答复').click();
  // The foreign page has been told nothing. Its answer must not close the frame either, because
  // the next step loads the first site into it again.
  expect(await frame.locator('output').textContent()).toBe('');
  await shown.goto(own);
  await frame.getByText('答复').click();
  await page.locator('.popup-frame').waitFor({ state: 'detached' });
  // Both sites sent their own address, and only the one for which the frame was opened is listed.
  expect(await page.evaluate(() => window.answers)).toEqual([own]);
});

test.each(['openWebView', 'openNewView'] as const)(
  'in the app %s closes once its page says it is paid, or with the back key',
  async (open) => {
    // Here open is the name of the method under test and hides the imported helper.
    const { page, url } = await openClient({ path: '/?host=app', user: 'dealer' });
    // The test answers for the payment page with a lone input, whose value is all that the client
    // has to go by.
    await page.route('**/pay', (route) => route.fulfill({ contentType: 'text/html', body: '<input id="payStatus">' }));
    const openPayment = () =>
      page.evaluate(
        ([way, address]) => {
          // Runs in the page, where the test's variables are unknown; that is why the method and
          // the address are handed over as arguments.
          const { native } = window.vn;
          if (way === 'openWebView') native.openWebView(address, true, 'ostrelwap');
          else native.openNewView({ url: address, activeType: 'ostrelwap' });
        },
        [open, `${url}/pay`] as const,
      );
    // The payment page lies two frames deep, inside a frame of the web view.
    const status = page.frameLocator('#commonWebView').frameLocator('iframe').locator('#payStatus');
    await openPayment();
    await status.waitFor();
    await page.getByLabel('The phone').click();
    await page.getByText('Back key').click();
    await page.locator('#commonWebView').waitFor({ state: 'detached' });

    // Opened a second time, which also shows that closing with the back key leaves nothing in the
    // way of another payment.
    await openPayment();
    await status.fill('paySuccess');
    await toast(page).getByText('支付成功!').waitFor();
    // Looked at once and without waiting, so the view must be gone by the time the message shows.
    expect(await page.locator('#commonWebView').count()).toBe(0);
  },
);

test('what cannot be uploaded leaves the attachments as they were and the screen usable', async () => {
  const { page, world, url } = await openClient({
    user: 'dealer',
    prepare: ({ notices }) => {
      notices.notices = [];
    },
  });
  const saved = { id: 5, cOriginalName: '合同.pdf', cFileSize: 80 };
  // The server needs to know the file as well, since the list passed to the screen is only what
  // the page shows and deleting goes through the server.
  world.files.attachments.push({ ...saved, document: 'saleReturn' });
  await page.evaluate(
    (papers) => {
      // The same array is kept here and given to the screen, so reading it later shows what the
      // screen has changed in it.
      window.papers = papers;
      return window.myApp.open('pages/attachmentManage.html', { papers, orderType: 'saleReturn' });
    },
    [saved],
  );
  const screen = current(page);
  const choose = (name: string, size: number) =>
    screen
      .locator('input[type=file]')
      .setInputFiles({ name, mimeType: 'application/octet-stream', buffer: Buffer.alloc(size, 'a') });

  // One byte more than 5 × 1024 × 1024 = 5,242,880. Exactly that size is accepted further down.
  await choose('大图.png', 5 * 1024 * 1024 + 1);
  await toast(page).getByText('只能上传5M以下的附件').waitFor();
  // The spelling of the ending counts: .Pdf is refused, while .PDF is let through below.
  await choose('对账单.Pdf', 10);
  await toast(page).getByText('不支持此类型的文件!').waitFor();
  world.faults.set('mf/uploadAttachments', { silent: true, delay: 300 });
  await choose('对账单.PDF', 10);
  // Pressed while the upload is still under way, which takes 300 milliseconds here. The screen
  // must stay, report the failure and list only the old file.
  await pressBack(page);
  await toast(page).getByText('文件上传失败!').waitFor();
  await expect.poll(() => screen.locator('.attachment').allInnerTexts()).toEqual([expect.stringContaining('合同.pdf')]);
  expect(world.files.uploads.size).toBe(0);

  world.faults.clear();
  await choose('草稿.txt', 1);
  await screen.getByText('草稿.txt').waitFor();
  await choose('对账单.PDF', 5 * 1024 * 1024);
  await screen.getByText('对账单.PDF').waitFor();
  const contract = screen.locator('.attachment', { hasText: '合同.pdf' });
  const remove = async () => {
    await contract.getByText('删除').click();
    await answer(page, '确定');
  };
  const deletion = router.HTTP_SALERETURN_DELSALERETURNATTACHMENT;
  // Without a network the request cannot have reached the server, so the file is still there for
  // the next try.
  await page.context().setOffline(true);
  await remove();
  await answer(page, '稍后再试');
  await page.context().setOffline(false);
  // A clear refusal, unlike a lost answer, settles the matter: its reason is shown and the file
  // stays in the list.
  world.faults.set(deletion, { answer: { code: 999, message: '退货单已审核，附件不能删除' } });
  await remove();
  await toast(page).getByText('退货单已审核，附件不能删除').waitFor();
  expect(await contract.count()).toBe(1);
  world.faults.clear();
  // The server deletes the file but its answer is lost. The second try is told that the file does
  // not exist, and this must also take it off the list.
  await loseAnswer(page, deletion);
  await remove();
  await answer(page, '稍后再试');
  await remove();
  await toast(page).getByText('附件不存在').waitFor();
  await contract.waitFor({ state: 'detached' });
  expect(world.files.attachments).toEqual([]);
  // A file uploaded just now goes without a question. The second click must not hit the file that
  // moves up into its place.
  await screen.locator('.attachment', { hasText: '草稿.txt' }).getByText('删除').dblclick();
  await pressBack(page);
  await page.waitForSelector('.tabbar:not(.below)');

  const papers = await page.evaluate(() => window.papers);
  // The size is kept in units of 1024 bytes: 5,242,880 / 1024 = 5120.
  expect(papers).toMatchObject([{ originalName: '对账单.PDF', fileSize: 5120 }]);
  // Fetched by the test and not by the page, so the address needs the server's origin in front.
  const stored = await fetch(url + papers[0]!.cUrl);
  expect((await stored.arrayBuffer()).byteLength).toBe(5 * 1024 * 1024);
  // A page counts when it opens, not when the user comes back to it.
  expect(Object.fromEntries(world.statistics)).toEqual({ home: 1, attachmentManage: 1 });
});

test.each([
  ['a window of its own', undefined],
  ['a frame over what is being written, in WeChat', 'iPhone MicroMessenger'],
])('a file of a document that is being written opens in %s', async (_, userAgent) => {
  const { page, world } = await openClient({ user: 'dealer', context: { userAgent } });
  // Put straight into the server's store under the name that the address below asks for, without
  // going through an upload.
  world.files.uploads.set('合同.txt', new File(['一式两份'], '合同.txt', { type: 'text/plain;charset=utf-8' }));
  await open(page, 'pages/enclosureListModify.html', {
    papers: [{ cOriginalName: '合同.txt', cUrl: '/files/合同.txt' }],
    orderType: 'order',
  });
  // Awaited only where a window is expected. In WeChat there is none, and the text is looked for
  // in the frame instead.
  const opened = userAgent ? undefined : page.context().waitForEvent('page');
  await current(page).getByText('合同.txt').click();
  await ((await opened) ?? page.frameLocator('#popup-frame')).getByText('一式两份').waitFor();
  // The frame covers the screen and has to be closed before the list can be used. The deletion
  // that follows shows that the screen below is still alive.
  if (userAgent) await page.getByLabel('关闭').click();
  await current(page).getByText('删除').click();
  await current(page).getByText('没有相关的附件～').waitFor();
});

test('a tenant’s script gets the reply of its upload as it is, or the reason why there is none', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const upload = (name: string) =>
    page.evaluate(
      (fileName) =>
        new Promise((resolve) => {
          // A script cannot create a FileList directly, but a DataTransfer yields one for the
          // input.
          const files = new DataTransfer();
          files.items.add(new File(['a'], fileName));
          const input = Object.assign(document.createElement('input'), { type: 'file', files: files.files });
          // Success and failure end in the same resolve, so the test sees whichever comes: a reply
          // as an object or a reason as text.
          window.vn.rest.uploadPaper('mf/uploadAttachments', input, resolve, resolve);
        }),
      name,
    );
  expect(await upload('合同')).toBe('不支持此类型的文件!');
  const refusal = { code: 500, message: '附件已满' };
  world.faults.set('mf/uploadAttachments', { answer: refusal });
  // The refusal comes back whole, with its code, and is not turned into a message.
  expect(await upload('合同.pdf')).toEqual(refusal);
  // A reply that is no JSON, as a gateway might send, counts as no reply at all.
  world.faults.set('mf/uploadAttachments', { answer: '<html>502</html>' });
  expect(await upload('合同.pdf')).toBe('文件上传失败!');
});

test('a notice is marked as read; once closed, they wait for the next login', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    notices: true,
    prepare: ({ notices }) => {
      // Wider than a phone's screen, so the notice has content that could itself take a sideways
      // movement.
      for (const { noticeDetail } of notices.notices)
        noticeDetail.content = '<table width="900"><tr><td>品名</td></tr></table>';
    },
  });
  // The void keeps evaluate from waiting for the promise, which may stay open as long as the
  // notices are on the screen.
  const load = () => page.evaluate(() => void window.vn.rest.loadPopNotices());
  const notices = page.locator('.popup-notices');
  await load();
  world.faults.set(router.HTTP_AGENT_AGENTPOPNOTICECONFIRM, { answer: { code: 999, message: '公告已撤回' } });
  await notices.getByText('标为已读').first().click();
  await toast(page).getByText('公告已撤回').waitFor();
  world.faults.clear();
  await notices.getByText('标为已读').first().click();
  // Exact, because the button's label contains the same two characters.
  await notices.getByText('已读', { exact: true }).waitFor();
  const dealer = world.accounts.find(({ user }) => user.cUserName === 'dealer')!;
  // Two clicks were made, but the first was refused, so exactly one notice counts as read.
  expect(world.notices.notices.filter(({ readBy }) => readBy.includes(dealer.user.userId))).toHaveLength(1);

  // The wheel turns over the wide table, and the slide has to change all the same.
  await notices.locator('.rich-text').first().hover();
  await page.mouse.wheel(300, 0);
  await notices.locator('.slides-dot:nth-child(2).active').waitFor();
  await pressBack(page);
  await notices.waitFor({ state: 'detached' });
  // Awaited this time, so that the count is taken after loading has ended and not before a notice
  // could appear.
  await page.evaluate(() => window.vn.rest.loadPopNotices());
  expect(await notices.count()).toBe(0);
});

/**
 * A second run of the seed, apart from the one in the server. The ids match only as long as the
 * seed gives the same ones each time.
 */
const accounts = seed();
/**
 * The name alone is not enough, since 'both' stands for two accounts that differ in isAgent.
 */
const idOf = (name: string, isAgent: boolean) =>
  accounts.find(({ user }) => user.cUserName === name && user.isAgent === isAgent)!.user.userId;

const officialAccount = '/?host=weixin&wid=gh_yuanhe&OpenID=o-7';

test.each([
  ['the account that logs in', true],
  ['another account of the same person', false],
])('the link of a WeChat message opens its document after the login, for %s', async (_, isAgent) => {
  const userId = idOf('both', isAgent);
  // The number contains an ampersand, written as %26, and must stay encoded all the way; otherwise
  // it would be cut to UO-1.
  const client = await openClient({ path: `${officialAccount}&orderType=ORDER&no=UO-1%261&userId=${userId}` });
  const { page } = client;
  const opened = opens(page, 'orderDetail.html?oid=UO-1%261');
  await page.fill('[name=key]', 'both');
  await page.fill('[name=password]', '123456');
  await page.click('.login-button');
  // The same account is chosen in both cases. In the second one the message is meant for the other
  // account, so the client has to change over to it.
  await page.locator('.account-chooser .cell', { hasText: '订货端' }).click();
  await opened;
  // The account the message was sent to is the one logged in at the end, whichever was chosen.
  // localStorage holds text, hence the conversion.
  expect(await page.evaluate(() => localStorage.getItem('userId'))).toBe(String(userId));
});

test('who is logged in by a WeChat site finds the document of his message, too, if need be at the second try', async () => {
  const userId = idOf('dealer', true);
  const { page, world, url } = await openClient();
  // Set before the page is loaded, because the login with the token starts without a tap. The
  // retry must still know which document the message was about.
  world.faults.set(router.HTTP_AGENT_WXLOGIN, { silent: true });
  await page.goto(`${url}${officialAccount}&token=dealer&siteheader=1&orderType=ORDER&no=UO-1&userId=${userId}`);
  await page.getByText('加载失败，请稍后再试').waitFor();
  world.faults.clear();
  const opened = opens(page, 'orderDetail.html?oid=UO-1');
  await answer(page, '点击重试');
  await opened;
});

test('who comes from an official account may bind to it; who comes without an open id is sent to get one', async () => {
  const client = await openClient({ path: officialAccount, settings: { runtime: { bindWxUser: true } }, clock: true });
  const { page, world, url } = client;
  await logIn(client, 'dealer');
  const userId = idOf('dealer', true);
  // Fires the timers that are due within 3.5 seconds, so that the offer to bind comes without a
  // real wait.
  await page.clock.runFor(3500);
  await answer(page, '立即绑定');
  await expect.poll(() => world.wechat.bindings).toEqual([{ userId, openId: 'o-7', weId: 'gh_yuanhe' }]);
  expect(world.wechat.fans).toEqual([{ userId, openId: 'o-7' }]);

  // Who forwards the address stays himself, and so does who opens it.
  await page.waitForURL(`${url}/?host=weixin&wid=gh_yuanhe`);
  // An address with somebody else's open id is opened, as if it had been forwarded. The id is
  // removed from the address and must not be taken over.
  await page.goto(`${url}/?host=weixin&wid=gh_yuanhe&OpenID=o-8&mode=wechat`);
  await page.waitForURL(`${url}/?host=weixin&wid=gh_yuanhe`);
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await logIn(client, 'dealer');
  // The second login is recorded under o-7 again and not under the forwarded o-8.
  await expect.poll(() => world.wechat.fans.map(({ openId }) => openId)).toEqual(['o-7', 'o-7']);

  // This account has no open id yet. The address gains mode=wechat on the way to get one, and the
  // home screen follows.
  await page.goto(`${url}/?host=weixin&wid=gh_norvale`);
  await page.waitForURL('**/?host=weixin&wid=gh_norvale&mode=wechat');
  await page.waitForSelector('.tabbar:not(.below)');
});

test('a visitor’s late login does not replace the user’s own', async () => {
  const late = { delay: 1500 };
  const client = await openClient({
    path: '/?host=weixin&comKey=norvale',
    // Set before the first page is loaded, since the visitor's login starts by itself; its 1.5
    // seconds give the dealer time to log in first.
    prepare: ({ faults }) => faults.set(router.HTTP_AGENT_TOURISTLOGIN, late),
  });
  const { page } = client;
  const answered = page.waitForResponse((response) => response.url().includes(router.HTTP_AGENT_TOURISTLOGIN));
  await logIn(client, 'dealer');
  // Waits until the visitor's reply has arrived in full, as before that there would be nothing
  // that could replace the dealer's session.
  await (await answered).finished();
  const session = await page.evaluate(() => {
    const { context, isSingleBiz } = window.vn.rest.appContext;
    return { name: context?.cUserName, isSingleBiz };
  });
  expect(session).toEqual({ name: 'dealer', isSingleBiz: true });
});
