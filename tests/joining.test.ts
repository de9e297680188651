/*
 * Drives the app in a browser page and checks how people get into it and keep their accounts:
 * joining a company, registering, replacing passwords, and proving or changing phone numbers and
 * e-mail addresses. Each test opens a client, whose page is worked like a user's and whose world
 * is the state of the simulated server. Captchas and sent codes are read straight out of that
 * world, so a step has to wait until the page has fetched its picture or the code has been sent.
 * Failures are arranged just before the tap they should hit, by an entry in world.faults, a lost
 * or held answer, or ended logins. The results are then checked both on the screen and in the
 * records of the world.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { World } from '../server/world';
import {
  answer,
  type Client,
  compose,
  current,
  endLogins,
  hold,
  inClient,
  logIn,
  loseAnswer,
  open,
  openClient,
  shopOpens,
  tap,
  toast,
} from './client';

/** Reads the picture on screen. */
const captchaOf = (world: World): string => [...world.captchas.values()].at(-1)!;

/**
 * Waits for the picture before reading the world, because captchaOf takes the newest captcha
 * there. Read too early, that could still be the one of an earlier picture.
 */
const typeCaptcha = async ({ page, world }: Client) => {
  // While there is no picture the optional chaining gives undefined, which just keeps the wait
  // going.
  await page.waitForFunction(
    () => (document.querySelector('.page-current .captcha img') as HTMLImageElement)?.complete,
  );
  await current(page).locator('[name=captcha]').fill(captchaOf(world));
};

/**
 * Throws if no code has been stored for the receiver, so callers first wait for the sign that it
 * was sent. The key is the bare address, such as 13967500182 without +86.
 */
const typeCode = async ({ page, world }: Client, receiver: string) =>
  current(page).locator('[name=validCode]').fill(world.codes.get(receiver)!.code);

/**
 * Replaces what a field holds, one field after another in the order of the object. Names are
 * looked up on the current page only, so a page lying below with the same names isn't touched.
 */
const fill = async (page: Page, fields: Record<string, string>) => {
  for (const [name, value] of Object.entries(fields)) await current(page).locator(`[name=${name}]`).fill(value);
};

/**
 * Gives the text at this moment and doesn't wait for a certain value. Where the value arrives
 * later, wrap it in expect.poll, as the test of the licence does.
 */
const typedIn = (page: Page, name: string) => current(page).locator(`[name=${name}]`).inputValue();

/** Shows that an address is the user's, and goes on. */
async function prove(client: Client, address: string, button: string) {
  const { page } = client;
  await typeCaptcha(client);
  await tap(page, '获取验证码');
  // The code must be in the world before typeCode looks for it. This is the wording of the pages
  // that prove an address; registration and password recovery use other toasts, so this helper
  // doesn't fit them.
  await toast(page).getByText('发送校验码成功').waitFor();
  await typeCode(client, address);
  await tap(page, button);
}

/**
 * For use after loseAnswer: the first tap reaches the server but its answer is lost, the dialog is
 * put off, and the second tap meets a server that has already done the work.
 */
async function tryAgain(page: Page, button: string) {
  await tap(page, button);
  await answer(page, '稍后再试');
  await tap(page, button);
}

/** Fills in all that a newcomer is asked for. */
async function fillRegistration(client: Client) {
  // Stops short of tapping 确认, so that the caller can first arrange what becomes of that request.
  const { page } = client;
  const account = '13967500182';
  await fill(page, { account });
  await typeCaptcha(client);
  await tap(page, '获取验证码');
  await toast(page).getByText('验证码已发送！').waitFor();
  await typeCode(client, account);
  await tap(page, '下一步');
  await fill(page, { password: 'cao-e 2026', passwordConfirm: 'cao-e 2026', name: '曹娥江酒业', alias: 'caoe' });
  await fill(page, { fullName: '章慧敏' });
  // Many have their number in their address.
  const email = `${account}@cao-e.example`;
  // Typed key by key, unlike fill, so the field passes through the bare number 13967500182 on its
  // way to the full address. The check after it shows that nothing was cut off or rewritten
  // meanwhile.
  await current(page).locator('[name=email]').pressSequentially(email);
  expect(await typedIn(page, 'email')).toBe(email);
}

/**
 * The label is matched by a pattern, as the tappable row may hold more text than the label. The
 * wheel is confirmed with the 完成 of the open layer, not with one elsewhere on the page.
 */
async function chooseChannel(page: Page, channel: string) {
  await tap(page, /主营渠道/);
  await page.locator('.wheel-item', { hasText: channel }).click();
  await page.locator('.layer.open').getByText('完成').click();
}

// Each tap on 立即申请 is refused for one more reason, in the order in which the form checks: company
// name, phone number, required fields, captcha. The steps repair just one of them at a time, so
// their order can't be changed freely.
test('a visitor with a company key joins; what he typed outlasts refusals and the end of his login', async () => {
  const client = await openClient({
    path: '/?comKey=yuanhe',
    // Changes the form that the company asks for. The third field becomes required with two
    // decimals, which 1.25 just fits.
    prepare: ({ joinApplications }) => {
      const fields = joinApplications.fields.yuanhe!;
      Object.assign(fields[2]!, { showCaption: '年销量(万箱)', numPoint: 2, requiredType: 1 });
      // Laid over a copy of the first field, this makes one that is shown with a default but can't
      // be edited. The check of potentialAgentDefine lists only define1 and define3, so define9
      // must not be sent along.
      const shown = { name: 'define9', fieldName: 'define9', isCanOprate: false, defaultValue: '线上' };
      fields.push({ ...fields[0]!, ...shown, requiredType: 0 });
    },
  });
  const { page, world } = client;
  await page.getByText('申请加盟').click();
  await page.getByText('无商家邀请码').click();
  await page.waitForSelector('#mylogin', { state: 'detached' });
  await tap(page, '立即申请');
  await toast(page).getByText('请输入企业名称').waitFor();
  await fill(page, { corpName: '绍兴 A&B 酒业', contact: '章慧敏', mobile: '139', captcha: 'wrong' });
  // Each country has a rule for its numbers.
  await page.waitForFunction('vn.rest.appContext.countryCodes');
  await tap(page, '立即申请');
  await toast(page).getByText('请输入正确的手机号码').waitFor();
  // A refusal also puts the cursor into the field that caused it.
  expect(await page.evaluate(() => document.activeElement?.getAttribute('name'))).toBe('mobile');
  // The blanks are typed on purpose: the application must arrive with 13967500182.
  await fill(page, { mobile: '139 6750 0182', define3: '1.25' });
  await tap(page, '立即申请');
  await toast(page).getByText('请输入必填项').waitFor();
  await chooseChannel(page, '商超');
  await tap(page, '立即申请');
  await toast(page).getByText('图片验证码错误').waitFor();
  expect(await typedIn(page, 'corpName')).toBe('绍兴 A&B 酒业');

  await fill(page, { captcha: 'wrong' });
  // With the login gone, the wrong captcha isn't what gets reported. The page asks for a new
  // captcha instead, and the rest of the form has to stay as typed.
  await endLogins(client);
  await tap(page, '立即申请');
  await toast(page).getByText('请重新输入验证码后提交').waitFor();
  expect(await typedIn(page, 'corpName')).toBe('绍兴 A&B 酒业');
  await typeCaptcha(client);
  await tap(page, '立即申请');
  await page.getByText('信息提交成功！').waitFor();
  const application = world.joinApplications.applicants.at(-1)!;
  // Compared as a whole, so an extra field would fail here, whereas toMatchObject below looks only
  // at the properties it names.
  expect(application.potentialAgentDefine).toEqual({ define1: '商超', define3: '1.25' });
  expect(application).toMatchObject({
    corpId: 1001,
    corpName: '绍兴 A&B 酒业',
    mobile: '13967500182',
    countryCode: '86',
    status: 0,
  });
  await answer(page, '知道了');
  // The visitor has applied but has no account yet, so he ends at the login page.
  await page.waitForSelector('#mylogin');
});

// The manager leaves a draft, the clerk must not see it, and the manager finds it again. It must
// outlast the end of his login as well, and vanish once the application has been sent.
test('an application that was left half done is there for its writer only, and nothing of it is sent unseen', async () => {
  const client = await openClient({ user: 'manager' });
  const { page } = client;
  const visit = () => open(page, 'pages/join.html?alias=yuanhe');
  await visit();
  await fill(page, { corpName: '曹娥江酒业', contact: '章慧敏', mobile: '13967500182' });
  await tap(page, /填写更多信息/);
  await fill(page, { taxNo: '913306040000000000' });
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await logIn(client, 'clerk');
  await visit();
  expect(await typedIn(page, 'corpName')).toBe('');
  // The clerk's form is not only empty but also still folded, since the link to further fields is
  // offered again.
  await current(page).getByText('填写更多信息').waitFor();
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await logIn(client, 'manager');
  await visit();
  // taxNo belongs to the further fields, yet is found here without tapping 填写更多信息. A draft with
  // something in that part must show it, or the user would send data that he can't see.
  expect(await typedIn(page, 'taxNo')).toBe('913306040000000000');

  await chooseChannel(page, '商超');
  await fill(page, { captcha: 'wrong' });
  await endLogins(client);
  await tap(page, '立即申请');
  await toast(page).getByText('请重新输入验证码后提交').waitFor();
  expect(await typedIn(page, 'taxNo')).toBe('913306040000000000');
  await typeCaptcha(client);
  await tap(page, '立即申请');
  await answer(page, '知道了');
  await logIn(client, 'manager');
  await visit();
  // The application went out, so the draft is gone, even for the one who wrote it.
  expect(await typedIn(page, 'corpName')).toBe('');
});

test('a join link costs nobody his login, and leads a newcomer to the login when he can’t or won’t join', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world, url } = client;
  const link = `${url}/?_redirect=join&alias=yuanhe`;
  // The tab 客户 stands for the manager's own side of the app, so seeing it proves that his login is
  // still in use.
  const isManagers = () => page.locator('.tabbar-link', { hasText: '客户' }).waitFor();
  const pressBack = () => page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  // Loads the app anew from the link, unlike open, which turns to a page inside the running app.
  const visit = async () => {
    await page.goto(link);
    await current(page).getByText('立即申请').waitFor();
  };
  await visit();
  // The server ends the visit.
  world.session.logins.delete([...world.session.logins.keys()].at(-1)!);
  // Some request has to meet the ended login before the page can notice it; this one does.
  await inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
  await page.waitForSelector('#mylogin');
  // Only the newest login was deleted above, the one the link had made. The manager's own is still
  // valid and opens the app from its plain address.
  await page.goto(url);
  await isManagers();
  await visit();
  await pressBack();
  await isManagers();
  // The join page can't get its options and is refused. Someone with a login falls back to his own
  // app, while further down a newcomer without one gets the login page.
  world.faults.set(router.HTTP_AGENT_GETOPTIONTYPESMAP, { answer: { code: 999, message: '系统繁忙' } });
  await page.goto(link);
  await isManagers();

  await inClient(page, ({ vn }) => vn.rest.outLogin());
  // Replaces the refusal set above under the same key: now the server doesn't answer at all, which
  // brings up a dialog to put off.
  world.faults.set(router.HTTP_AGENT_GETOPTIONTYPESMAP, { silent: true });
  await page.goto(link);
  await page.waitForSelector('#mylogin');
  await answer(page, '稍后再试');
  // The failed visit may leave neither a visible tab bar nor a token, or the newcomer would seem
  // logged in.
  expect(await page.locator('.tabbar:not(.below)').count()).toBe(0);
  expect(await inClient(page, ({ vn }) => (vn.rest.appContext as { token?: string }).token)).toBeNull();

  world.faults.clear();
  await visit();
  await pressBack();
  await page.waitForSelector('#mylogin');
  await pressBack();
  // That nothing happens can't be waited for, so a fixed pause gives an unwanted change of page
  // the time to show itself.
  await page.waitForTimeout(300);
  await page.fill('[name=key]', 'secure');
  await page.fill('[name=password]', '123456');
  await page.click('.login-button');
  await page.getByText('短信验证').waitFor();
  await answer(page, '取消');
  await page.waitForTimeout(300);
  // Exactly one login page: cancelling the check by text message must neither close it nor put a
  // second one on top.
  expect(await page.locator('#mylogin').count()).toBe(1);
});

test('who looks at the recovery of passwords by its address goes back to his own login', async () => {
  const { page, url } = await openClient({ user: 'manager' });
  await page.goto(`${url}/?_redirect=forgetPwd`);
  await current(page).getByText('手机号找回密码').waitFor();
  // A double click, because the second click mustn't carry him past his own start page.
  await current(page).getByRole('button', { name: '返回' }).dblclick();
  await page.locator('.tabbar-link', { hasText: '客户' }).waitFor();
  expect(await page.locator('#mylogin').count()).toBe(0);
});

test('a company registers, and its first user logs in', async () => {
  const client = await openClient({ path: '/?_redirect=regist' });
  const { page, world } = client;
  await fill(page, { account: '+86 139 6750 0182' });
  // The country code and the blanks are dropped as soon as the text is a whole number: +86 139
  // 6750 0182 becomes 13967500182.
  expect(await typedIn(page, 'account')).toBe('13967500182');
  // The plus sign is part of this address and has to survive both the field and the way to the
  // server.
  const account = 'hr+sales@cao-e.example';
  await fill(page, { account, captcha: 'wrong' });
  await tap(page, '获取验证码');
  await toast(page).getByText('图片验证码错误').waitFor();
  expect(await typedIn(page, 'account')).toBe(account);
  // A refused captcha is used up, so its field is emptied, but the account stays.
  expect(await typedIn(page, 'captcha')).toBe('');
  await typeCaptcha(client);
  await tap(page, '获取验证码');
  await toast(page).getByText('验证码已发送！').waitFor();
  await current(page)
    .getByText(/\d+s后重试/)
    .waitFor();
  await fill(page, { validCode: '000' });
  await tap(page, '下一步');
  await toast(page).getByText('验证码错误或已失效').waitFor();
  await typeCode(client, account);
  await tap(page, '下一步');

  // Two things are wrong at once, the repeated password and an alias that is already in use. The
  // passwords are compared first, so the alias is only refused after they match.
  await fill(page, { password: 'cao-e 2026', passwordConfirm: 'cao-e 2025', name: '曹娥江酒业', alias: 'yuanhe' });
  await fill(page, { fullName: '章慧敏', mobile: '+86 139 6750 0182' });
  await tap(page, '确认');
  await toast(page).getByText('两次密码输入不同').waitFor();
  await fill(page, { passwordConfirm: 'cao-e 2026' });
  await tap(page, '确认');
  await toast(page).getByText('该英文名称已被使用').waitFor();
  await fill(page, { alias: 'caoe' });
  await tap(page, '确认');
  await page.getByText('恭喜您注册成功！').waitFor();
  await page.waitForSelector('.tabbar:not(.below)');
  expect(world.company.companies.at(-1)).toMatchObject({ alias: 'caoe', name: '曹娥江酒业' });
  await page.getByText('恭喜您注册成功！').waitFor({ state: 'detached' });
  // The record with the phone number is the second to last, not the last. If the world comes to
  // add accounts in another order or number, this index has to follow.
  expect(world.accounts.at(-2)!.user.mobile).toBe('13967500182');
  await expect.poll(() => page.locator('.tabbar-link.active').innerText()).toBe('首页');
  // The login that came with the registration must be stored, not just held by the running page.
  await page.reload();
  await page.waitForSelector('.tabbar:not(.below)');
});

test('who may be registered already, since an answer got lost, is led to the login', async () => {
  const client = await openClient({ path: '/?_redirect=regist' });
  const { page } = client;
  await fillRegistration(client);
  // Set after the form is filled in, so that it hits the request that 确认 sends. The account exists
  // from the first tap on, though the page hasn't heard of it.
  await loseAnswer(page, router.HTTP_REGISTER_CHECKACCOUNT);
  await tryAgain(page, '确认');
  await page.getByText('您可能已经注册成功').waitFor();
  await answer(page, '去登录');
  // No password is typed here: the app logs in with what the registration form already held.
  await page.waitForSelector('.tabbar:not(.below)');
});

test('a newcomer gets the app where his browser holds back pop-ups, too', async () => {
  const android = 'https://apps.example/client';
  const client = await openClient({
    path: '/?_redirect=regist',
    settings: { appPages: { android } },
    context: { userAgent: 'Android' },
  });
  const { page } = client;
  await fillRegistration(client);
  // Takes the place of window.open and returns undefined, as if the browser had blocked the
  // window. The addresses are noted, so the test sees each attempt.
  await page.evaluate(() => {
    const opened: unknown[] = [];
    Object.assign(window, { opened, open: (address: string) => void opened.push(address) });
  });
  await tap(page, '确认');
  await answer(page, '下载App');
  // One tap leads to two attempts: the first gives no window, so the page tries the same address
  // once more in another way.
  expect(await page.evaluate('opened')).toEqual([android, android]);
  await answer(page, '去登录');
  await page.waitForSelector('#mylogin');
});

test('a forgotten password is replaced, and the old one refused', async () => {
  const client = await openClient();
  const { page, world } = client;
  const both = '13800000007';
  await page.getByText('忘记密码').click();
  await fill(page, { account: 'both', captcha: 'wrong' });
  await tap(page, '下一步');
  await toast(page).getByText('图片验证码错误').waitFor();
  expect(await typedIn(page, 'account')).toBe('both');
  // This number belongs to two accounts, which is why a chooser follows. The dealer's account is
  // picked there.
  await fill(page, { account: '+86 138 0000 0007' });
  await typeCaptcha(client);
  await tap(page, '下一步');
  await page.locator('.open .account-chooser .cell', { hasText: '订货端' }).click();

  await typeCaptcha(client);
  await tap(page, '获取验证码');
  await toast(page).getByText('发送成功!').waitFor();
  const sent = world.codes.get(both)!;
  const { until } = sent;
  // Makes the right code expire without waiting. The page must refuse it but leave it typed in;
  // once the old time is put back, the very same code is accepted.
  sent.until = 0;
  await typeCode(client, both);
  await tap(page, '下一步');
  await toast(page).getByText('验证码错误或已失效').waitFor();
  expect(await typedIn(page, 'validCode')).toBe(sent.code);
  sent.until = until;
  await tap(page, '下一步');

  // The new password breaks the rules and also differs from its repetition; the rules are reported
  // first.
  await fill(page, { newPwd: '12 3中', renewPwd: '123' });
  await tap(page, '完成');
  await toast(page).getByText('请输入符合规则的新密码').waitFor();
  await fill(page, { newPwd: '123456', renewPwd: '123456' });
  await tap(page, '完成');
  // Nothing was sent and lost before, so the page plainly says that old and new are the same.
  // After an unclear attempt the same refusal is read differently, as the lost answer below shows.
  await page.getByText('新密码不能与原密码相同').waitFor();
  await page.locator('.open .dialog [aria-label=关闭]').click();
  await fill(page, { newPwd: 'new-secret', renewPwd: 'new-secret' });
  await loseAnswer(page, router.HTTP_FORGET_SAVENEWPASSWORD);
  await tryAgain(page, '完成');
  await page.getByText('新密码可能已经设置成功').waitFor();
  await answer(page, '去登陆');

  await page.fill('[name=key]', 'both');
  await page.fill('[name=password]', 'new-secret');
  await page.click('.login-button');
  await page.waitForSelector('.tabbar:not(.below)');
  const [manager, dealer] = world.accounts.filter(({ user }) => user.mobile === both);
  // Both accounts share the number, but only the chosen one may get the new password.
  expect([manager!.password, dealer!.password]).toEqual(['123456', 'new-secret']);
});

test.each([
  ['fresh', '检测到密码是默认密码'],
  ['expired', '您的密码已过期'],
])('who may not keep his password sets another before he gets in: %s', async (name, reason) => {
  const client = await openClient();
  const { page, world } = client;
  const { user } = world.accounts.find((account) => account.user.cUserName === name)!;
  await page.fill('[name=key]', name);
  await page.fill('[name=password]', '123456');
  await page.click('.login-button');
  await page.getByText(reason).waitFor();
  await answer(page, '确定');
  // Who still has the default password must first prove his number by a code; for an expired one
  // the page asks for the new password at once.
  if (name === 'fresh') {
    await typeCaptcha(client);
    await tap(page, '获取验证码');
    await toast(page).getByText('发送成功!').waitFor();
    await typeCode(client, user.mobile!);
    await tap(page, '下一步');
  }
  await fill(page, { newPwd: 'new-secret', renewPwd: 'new-secret' });
  await tap(page, '完成');
  await answer(page, '去登录');
  await logIn(client, name, 'new-secret');
});

test('who sets another password at a failing server hears later that it may hold', async () => {
  const client = await openClient();
  const { page, world } = client;
  await page.fill('[name=key]', 'expired');
  await page.fill('[name=password]', '123456');
  await page.click('.login-button');
  await answer(page, '确定');
  await fill(page, { newPwd: 'new-secret', renewPwd: 'new-secret' });
  // The message is empty, so the page has to show a text of its own.
  world.faults.set(router.HTTP_FORGET_SAVENEWPASSWORD, { answer: { code: 500, message: '' } });
  await tap(page, '完成');
  await page.getByText('找回密码失败～').waitFor();
  await page.locator('.open .dialog [aria-label=关闭]').click();
  world.faults.clear();
  // Acts as if the failing server had stored the password after all. The second attempt is then
  // refused as equal to the old one, which after a failure means that the first may have worked.
  world.accounts.find(({ user }) => user.cUserName === 'expired')!.password = 'new-secret';
  await tap(page, '完成');
  await page.getByText('新密码可能已经设置成功').waitFor();
});

test('a user changes his password and logs in again', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page } = client;
  await open(page, 'pages/changePwd.html');
  // The repetition is off by one letter and the old password is wrong. The first is found on the
  // page itself, the second only by the server.
  await fill(page, { oldPwd: 'wrong-one', newPwd: 'new-secret', renewPwd: 'new-secrets' });
  await tap(page, '保存');
  await current(page).getByText('两次密码输入不一致！').waitFor();
  await fill(page, { renewPwd: 'new-secret' });
  await tap(page, '保存');
  await toast(page).getByText('原密码错误').waitFor();
  expect(await typedIn(page, 'newPwd')).toBe('new-secret');
  await fill(page, { oldPwd: '123456' });
  await tap(page, '保存');
  // A changed password ends the login, so the user has to come in again with the new one.
  await page.waitForSelector('#mylogin');
  await logIn(client, 'dealer', 'new-secret');
});

test('who has not learnt whether his new password holds hears that it may', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const account = world.accounts.find(({ user }) => user.cUserName === 'dealer')!;
  // Fills in the form without saving, so that a failure can be arranged before the tap.
  const write = async (oldPwd: string, newPwd: string) => {
    await open(page, 'pages/changePwd.html');
    await fill(page, { oldPwd, newPwd, renewPwd: newPwd });
  };
  const learn = async (password: string) => {
    await page.getByText('新密码可能已经设置成功').waitFor();
    await answer(page, '去登录');
    // The dialog has to be gone before the login form is used, as it would lie above it.
    await page.locator('.dialog').waitFor({ state: 'detached' });
    await logIn(client, 'dealer', password);
  };
  await write('123456', 'new-secret');
  world.faults.set(router.HTTP_AGENT_CHANGEPASSWORD, { answer: { code: 500, message: '' } });
  await tap(page, '保存');
  await toast(page).waitFor();
  world.faults.clear();
  // Stored by hand, as the faked answer changed nothing. The next save still sends 123456 as the
  // old password and is refused, but the page adds that the new one may already hold.
  account.password = 'new-secret';
  await tap(page, '保存');
  await page.locator('.open .dialog').getByText('原密码错误').waitFor();
  await learn('new-secret');

  // The server ends all logins with the old one.
  await write('new-secret', 'newer-secret');
  // Here the server really makes the change and only its answer is lost, so the second tap comes
  // from a login that has already ended.
  await loseAnswer(page, router.HTTP_AGENT_CHANGEPASSWORD);
  await tryAgain(page, '保存');
  await learn('newer-secret');
});

test('a verified number gives way to another; a new one outlasts the end of the login', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const { user } = world.accounts.find((account) => account.user.cUserName === 'dealer')!;
  // Needed once more after the new login, since the proof of the old number ended with the old
  // one. The new number that was typed is kept and must be there again.
  const proveOld = async () => {
    await open(page, 'pages/changePhone.html');
    await typeCaptcha(client);
    await tap(page, '获取验证码');
    await toast(page).getByText('发送校验码成功').waitFor();
    await typeCode(client, '13800000001');
    await tap(page, '下一步');
    await toast(page).getByText('您可以修改手机号了').waitFor();
  };
  await proveOld();
  await fill(page, { phone: '13967500182' });
  await endLogins(client);
  await typeCaptcha(client);
  await tap(page, '获取验证码');
  await page.waitForSelector('#mylogin');
  await logIn(client, 'dealer');

  await proveOld();
  expect(await typedIn(page, 'phone')).toBe('13967500182');
  await typeCaptcha(client);
  await tap(page, '获取验证码');
  // Asks the world itself whether the code was sent, because typeCode would throw without it.
  await expect.poll(() => world.codes.has('13967500182')).toBe(true);
  await typeCode(client, '13967500182');
  await tap(page, '保存');
  await toast(page).getByText('保存成功').waitFor();
  expect(user).toMatchObject({ mobile: '13967500182', countryCode: '86', mobileValid: true });
  // The copy in the browser's storage must change too, or the app would show the old number when
  // it next starts from it.
  const stored = await page.evaluate(() => JSON.parse(localStorage.getItem('loginContext')!));
  expect(stored).toMatchObject({ mobile: '13967500182', mobileValid: true });
});

test('the settings show a new number also where the answer got lost and the server names no country', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const { user } = world.accounts.find((account) => account.user.cUserName === 'dealer')!;
  await open(page, 'pages/accountSafety.html');
  await tap(page, /手机验证/);
  await prove(client, '13800000001', '下一步');
  await toast(page).getByText('您可以修改手机号了').waitFor();
  await fill(page, { phone: '13967500182' });
  // Set only now, since proving the old number uses codes as well. It is meant for the last tap of
  // the next prove, which saves the new number.
  await loseAnswer(page, router.HTTP_AGENT_CHECKMSGVALICODE);
  await prove(client, '13967500182', '保存');
  await answer(page, '稍后再试');
  user.countryCode = undefined;
  // Holds back the answer with the user's data: asked resolves once the request is out, and
  // release lets the answer through. Between the two the test can look at the page while it waits.
  const { asked, release } = await hold(page, router.HTTP_AGENT_GETUSERINFO);
  await current(page).locator('.navbar-link.back').click();
  await asked;
  // Only who goes on to prove a number waits for it.
  expect(await page.locator('.busy').count()).toBe(0);
  // Tapped while the data is still held back, so the next page must wait for it and then show the
  // new number, not the old one.
  await tap(page, /手机验证/);
  release();
  await current(page).getByText('+86 13967500182').waitFor();
  await current(page).locator('.navbar-link.back').click();
  await current(page).getByText('+8613967500182').waitFor();
});

test('the country chosen last is for new numbers; a stored one that names none stays at home', async () => {
  const { page } = await openClient({
    user: 'dealer',
    prepare: ({ accounts }) => {
      const { user } = accounts.find((account) => account.user.cUserName === 'dealer')!;
      Object.assign(user, { countryCode: null, mobileValid: false });
    },
  });
  // A locator is looked up at each use, so this one serves all the pages opened later.
  const country = current(page).getByLabel('国家或地区');
  // Held before the page opens, so that the user chooses +852 first and the list of countries
  // comes after. The late answer must not undo his choice.
  const late = await hold(page, router.HTTP_BASE_GETMOBILECOUNTRY);
  await open(page, 'pages/contactsNew.html');
  await country.click();
  await page.locator('.wheel-item', { hasText: '+852' }).click();
  await page.locator('.layer.open').getByText('完成').click();
  // Begun before the release, or the answer could pass unnoticed.
  const answered = page.waitForResponse(/mobilecountry/);
  late.release();
  await answered;
  await open(page, 'pages/changePhone.html');
  // The stored number names no country and counts as one at home, so it gets +86 although +852 was
  // chosen last. The empty form after it gets +852.
  await expect.poll(() => country.innerText()).toBe('+86');
  await open(page, 'pages/contactsNew.html?agentId=2001');
  await expect.poll(() => country.innerText()).toBe('+852');
});

test('a number that has been typed loses the country that stands beside it, and no other', async () => {
  const { page } = await openClient({ user: 'dealer' });
  await open(page, 'pages/contactsNew.html');
  const mobile = current(page).locator('[name=mobile]');
  await mobile.pressSequentially('+86 139 6750 0182');
  expect(await mobile.inputValue()).toBe('13967500182');
  await mobile.fill('+861396750018');
  // The cursor goes before the last 8 and a 0 is typed, which for a moment gives +8613967500108, a
  // whole number. Its country must stay while the user edits inside the text: cut off there, the
  // Backspace would leave 1396750018.
  for (const key of ['ArrowLeft', '0', 'Backspace']) await mobile.press(key);
  expect(await mobile.inputValue()).toBe('+861396750018');
  await mobile.fill('');
  const text = '+8613967500182';
  // The same number entered in one piece through an input method, which sends other events than
  // single keys.
  await compose(page, [text], text);
  expect(await mobile.inputValue()).toBe('13967500182');
  await mobile.fill('+852 9123 4567');
  // The field still stands at +86, so only the blanks go. Once +852 is chosen beside it, the
  // number loses that prefix.
  expect(await mobile.inputValue()).toBe('+85291234567');
  await current(page).getByLabel('国家或地区').click();
  await page.locator('.wheel-item', { hasText: '+852' }).click();
  await page.locator('.layer.open').getByText('完成').click();
  await expect.poll(() => mobile.inputValue()).toBe('91234567');
});

test('an e-mail address is verified where the server has null for that, and then gives way to another', async () => {
  const client = await openClient({
    user: 'dealer',
    prepare: ({ accounts }) => {
      const { user } = accounts.find((account) => account.user.cUserName === 'dealer')!;
      // A null has to count as not verified, so the first visit offers 立即验证. Only the second
      // visit, when the address is verified, leads on to changing it.
      Object.assign(user, { email: 'old@baiwei.example', emailValid: null });
    },
  });
  const { page } = client;
  await open(page, 'pages/accountSafety.html');
  await tap(page, /邮箱验证/);
  await prove(client, 'old@baiwei.example', '立即验证');
  await tap(page, /old@baiwei.example/);
  await prove(client, 'old@baiwei.example', '下一步');
  await toast(page).getByText('您可以修改邮箱了').waitFor();
  await fill(page, { email: 'new@baiwei.example' });
  await prove(client, 'new@baiwei.example', '保存');
  await current(page).getByText('new@baiwei.example').waitFor();
});

test('a manager who orders for a customer changes his own address and his own password', async () => {
  const client = await openClient({ user: 'manager' });
  const { page } = client;
  const email = 'sales+desk@yuanhe.example';
  const orderForCustomer = async () => {
    await open(page, 'corpPages/customer.html');
    await current(page).getByText('代下单').first().click();
    await shopOpens(page);
    // Waits until the shop has finished loading, so that the page opened next isn't disturbed by
    // it.
    await page.locator('.busy').waitFor({ state: 'detached' });
  };
  await orderForCustomer();
  await open(page, 'pages/changeEmail.html?valid=false');
  await fill(page, { email });
  await prove(client, email, '立即验证');
  await toast(page).getByText('保存成功').waitFor();
  await page.click('[data-view=view-5]');
  await tap(page, '返回管理端');
  await page.locator('[data-view=view-3]', { hasText: '客户' }).waitFor();
  // Checks that the return to the manager's side was stored, and not just shown.
  await page.reload();
  await page.locator('[data-view=view-3]', { hasText: '客户' }).waitFor();
  await open(page, 'pages/accountSafety.html');
  // The new address must stand with the manager, although it was saved while he acted for a
  // customer.
  await current(page).getByText(email).waitFor();

  await orderForCustomer();
  await open(page, 'pages/changePwd.html');
  await fill(page, { oldPwd: '123456', newPwd: 'new-secret', renewPwd: 'new-secret' });
  await tap(page, '保存');
  await page.waitForSelector('#mylogin');
  await logIn(client, 'manager', 'new-secret');
});

test('who shows that another account’s number is his changes to that account', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const target = world.accounts.find(({ user }) => user.cUserName === 'manager')!.user;
  const query = `type=1&userId=${target.userId}&mobile=${target.mobile}`;
  await open(page, `pages/validateInfo.html?${query}`);
  await typeCaptcha(client);
  await tap(page, '获取校验码');
  await toast(page).getByText('发送校验码成功').waitFor();
  await typeCode(client, target.mobile!);
  // The code is accepted but changing to the other account fails. The second tap gets there
  // without a new code, so the proof must still count.
  world.faults.set(router.HTTP_AGENT_SWITCHLOGININFO, { answer: { code: 999, message: '系统繁忙' } });
  await tap(page, '立即验证');
  await toast(page).getByText('验证成功！3秒后切换账户！').waitFor();
  await toast(page).getByText('系统繁忙').waitFor();
  world.faults.clear();
  await tap(page, '立即验证');
  await page.locator('.tabbar-link', { hasText: '客户' }).waitFor();
});

test('a photographed licence fills in the application; of two pictures of one name only the tapped one goes', async () => {
  const client = await openClient({
    path: '/?host=app&_redirect=join&alias=yuanhe&bizId=11',
    settings: { isDefineJoin: true },
  });
  const { page, world } = client;
  // Picks a picture from the album by its name and waits until the app has dealt with it.
  const photograph = async (name: string) => {
    await page.getByLabel(`album/${name}`).click();
    await page.locator('.busy').waitFor({ state: 'detached' });
  };
  await tap(page, '拍摄营业执照');
  await photograph('receipt.jpg');
  await toast(page).getByText('营业执照图片不符合要求，请重新上传').waitFor();
  // Reading a picture needs a login too. When it has ended, the user is asked for a new captcha
  // instead of hearing that the picture is unfit.
  await endLogins(client);
  await tap(page, '拍摄营业执照');
  await photograph('receipt.jpg');
  await toast(page).getByText('请重新输入验证码后提交').waitFor();
  // The licence doesn't say it.
  await tap(page, /填写更多信息/);
  // Typed before the licence is read: what the licence lacks must not empty a field the user has
  // filled in.
  await fill(page, { businessScope: '酒水批发' });
  await tap(page, '拍摄营业执照');
  await photograph('licence.jpg');
  await expect.poll(() => typedIn(page, 'corpName')).toBe('绍兴市上虞区曹娥江酒业商行');
  expect(await current(page).locator('.photo img').count()).toBe(1);

  const add = async () => {
    await tap(page, '上传营业执照');
    await page.locator('.layer.open').getByText('从相册选择').click();
    await photograph('receipt.jpg');
  };
  // The upload goes unanswered and must leave no picture behind. The count below is therefore 3,
  // the licence and two receipts, and not 4.
  world.faults.set('mf/uploadImage', { silent: true });
  await add();
  await toast(page).getByText('上传图片时发生网络错误').waitFor();
  world.faults.clear();
  await add();
  await add();
  await expect.poll(() => current(page).locator('.photo img').count()).toBe(3);
  // Removes the first receipt. The next one moves into its place, so the second click of the
  // double click could hit that; 2 pictures must remain, not 1.
  await current(page).locator('.photo-remove').nth(1).dblclick();
  expect(await current(page).locator('.photo img').count()).toBe(2);

  await chooseChannel(page, '餐饮');
  await fill(page, { mobile: '+86 139 6750 0182' });
  await tap(page, /注册地区/);
  // From the largest to the smallest, as the choice of one region leads to the list of those
  // within it.
  for (const region of ['浙江省', '绍兴市', '上虞区']) await tap(page, region);
  await typeCaptcha(client);
  await tap(page, '立即申请');
  await page.getByText('信息提交成功！').waitFor();
  const applicant = world.joinApplications.applicants.at(-1);
  // corpType and registerFund aren't typed by the test, whereas businessScope is the text entered
  // by hand.
  expect(applicant).toMatchObject({
    bizId: '11',
    mobile: '13967500182',
    corpType: 'IndividualBusiness',
    registerFund: 50,
    businessScope: '酒水批发',
    registerCountry: '中国',
    registerArea: '上虞区',
    potentialAgentDefine: { define1: '餐饮', define2: '长期' },
  });
  expect(applicant!.businessLicences?.map(({ originalName }) => originalName)).toEqual(['licence.jpg', 'receipt.jpg']);
});
