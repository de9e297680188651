/*
 * Drives the client in a browser against a test server through the ways in which a login begins,
 * lasts and ends: password, SMS code, links, tokens in the address, demos and tourists. A test
 * opens a client, may change the server's world (accounts, logins, faults), and then checks what
 * the client shows, keeps in localStorage or asks of the server. When a test ends a login at the
 * server, it follows this with a request or a reload, through which the client learns of it. Waits
 * for a request are set up before the step that sends it.
 */
import { expect, test } from 'vitest';
import { router } from '../app/router';
import {
  answer,
  type Client,
  comesToRest,
  current,
  endLogins,
  inClient,
  logIn,
  open,
  openClient,
  tap,
  toast,
} from './client';

/**
 * The function runs in the browser and can't see key, so the key goes along as an argument. A key
 * that isn't there gives null, and any value comes back as text, which is why user ids are turned
 * into numbers before they are compared.
 */
const stored = ({ page }: Client, key: string) => page.evaluate((name) => localStorage.getItem(name), key);

/** The tabs in the bar, once a login has brought it up. */
async function tabs({ page }: Client): Promise<string[]> {
  // Many tests call this just for the wait and drop the names: the bar without the class below is
  // their sign that somebody is in.
  await page.waitForSelector('.tabbar:not(.below)');
  return page.locator('.tabbar-link > span:last-child').allInnerTexts();
}

/**
 * Works only after the client has asked for a code for this number; before that there is no entry,
 * and reading its code throws.
 */
const codeFor = ({ world }: Client, mobile: string) => world.codes.get(mobile)!.code;

test('a new device sees the welcome slides once, then the login', async () => {
  const { page } = await openClient({ newDevice: true });
  await page.getByText('跳过').click();
  await page.waitForSelector('#mylogin');
  await page.reload();
  await page.waitForSelector('#mylogin');
  // count() doesn't wait, so the login popup must be there first. Otherwise a page that is still
  // loading would pass as one without slides.
  expect(await page.getByText('跳过').count()).toBe(0);
});

test('a missing field, a wrong password and a dead or broken server are told and change nothing', async () => {
  const client = await openClient();
  const { page, world } = client;
  // The reason may come as a toast or in an open layer, so either is accepted. first() is needed
  // because a locator that matches several elements can't be waited for.
  const logInFails = async (reason: string) => {
    await page.click('.login-button');
    await toast(page).or(page.locator('.layer.open')).getByText(reason).first().waitFor();
  };
  await logInFails('请输入用户名');
  await page.fill('[name=key]', 'dealer');
  await logInFails('请输入密码');
  await page.fill('[name=password]', 'wrong');
  await logInFails('用户名或密码错误');
  // Two kinds of fault lead to the same message: first the silent one, then an answer that arrives
  // but is HTML instead of JSON.
  world.faults.set(router.HTTP_AGENT_LOGIN, { silent: true });
  await logInFails('你的网络信号好像飞走了...');
  await answer(page, '稍后再试');
  await answer(page, '知道了');
  world.faults.set(router.HTTP_AGENT_LOGIN, { answer: '<html>502</html>' });
  await logInFails('你的网络信号好像飞走了...');
  // Checked once after all five failures: had any of them stored a token, it would still be there.
  // The name stays in its field, so that he needn't type it again.
  expect(await stored(client, 'qztoken')).toBeNull();
  expect(await page.inputValue('[name=key]')).toBe('dealer');
});

test('a person with two accounts chooses one; closing the chooser logs nobody in', async () => {
  const client = await openClient();
  const { page, world } = client;
  // He is known by his number, too, as an address book holds it.
  await page.fill('[name=key]', '+86 138 0000 0007');
  await page.fill('[name=password]', '123456');
  await page.click('.login-button');
  await page.getByText('请选择账号').waitFor();
  await page.locator('.account-chooser [aria-label=关闭]').click();
  // The password was right, but without a choice of account no token may be stored. The next tap
  // on the button brings the chooser again.
  expect(await stored(client, 'qztoken')).toBeNull();
  await page.click('.login-button');
  await page.locator('.open .account-chooser .cell', { hasText: '订货端' }).click();
  await expect.poll(() => tabs(client)).toEqual(['首页', '分类', '闪订', '购物车', '我的']);
  // A Map keeps the order in which keys were added, so the last value is the user of the newest
  // login. It must be the account that was chosen, not just any of this person's.
  expect([...world.session.logins.values()].at(-1)).toBe(Number(await stored(client, 'userId')));
});

test('a login by SMS code counts down before it sends another', async () => {
  const client = await openClient();
  const { page, world } = client;
  const dealer = world.accounts.find(({ user }) => user.cUserName === 'dealer')!;
  await page.getByText('验证码登录').click();
  await page.getByText('获取验证码').click();
  await toast(page).getByText('请输入手机号码').waitFor();
  // Another country was chosen last, in a form: nothing shows it here.
  await page.evaluate(
    String.raw`vn.rest.appContext.countryCodes = [{ code: '852', pattern: '^\d{8}$', isDefault: true }]`,
  );
  // A Chinese keyboard types wide digits, and a number that is pasted comes in groups or with its country.
  await page.fill('[name=tel]', ` １${dealer.user.mobile!.slice(1, 3)}-${dealer.user.mobile!.slice(3)}`);
  // A number like 13800000001 was typed as a space, a wide 1, 38, a hyphen and 00000001. The field
  // must hold the eleven plain digits, since it is this form that the codes are looked up by.
  expect(await page.inputValue('[name=tel]')).toBe(dealer.user.mobile);
  await page.fill('[name=tel]', `+86 ${dealer.user.mobile}`);
  // Filling replaces the earlier text, so this checks the country prefix by itself. The
  // eight-digit pattern put into the context above must not get in the way of an eleven-digit
  // number.
  expect(await page.inputValue('[name=tel]')).toBe(dealer.user.mobile);
  await page.getByText('获取验证码').click();
  await page.getByText(/^\d+秒后获取$/).waitFor();
  expect(await page.getByText(/^\d+秒后获取$/).isDisabled()).toBe(true);
  // The wrong code comes first on purpose: it must not use up the one that was sent, which is
  // entered next and still has to work.
  await page.fill('[name=validCode]', '000');
  await page.click('.login-button');
  await toast(page).getByText('验证码错误或已失效').waitFor();
  await page.fill('[name=validCode]', codeFor(client, dealer.user.mobile!));
  await page.click('.login-button');
  expect(await tabs(client)).toHaveLength(5);
});

test('an account with a second factor keeps nothing before the code is right', async () => {
  const client = await openClient();
  const { page, world } = client;
  const { user } = world.accounts.find((account) => account.user.cUserName === 'secure')!;
  // An account may have no country code. The request further down must then carry an empty
  // countryCode and not the word null.
  Object.assign(user, { countryCode: null });
  await page.fill('[name=key]', 'secure');
  await page.fill('[name=password]', '123456');
  await page.click('.login-button');
  await page.getByText('短信验证').waitFor();
  // The number is shown with its middle hidden: 13800000008 becomes 138****0008.
  await page.getByText(`${user.mobile!.slice(0, 3)}****${user.mobile!.slice(-4)}`).waitFor();
  expect(await stored(client, 'qztoken')).toBeNull();
  // The wait begins before the tap, because a request that has already gone out would be missed.
  const asked = page.waitForRequest('**/m/captcha/valid/send/**');
  await page.getByText('获取验证码').click();
  await toast(page).getByText('发送成功!').waitFor();
  expect(new URL((await asked).url()).searchParams.get('countryCode')).toBe('');
  await page.locator('.code-dialog input').fill(codeFor(client, user.mobile!));
  await answer(page, '确定');
  // The token is looked up only after the bar has come, as it may not be stored yet when the
  // dialog has just been answered.
  await tabs(client);
  expect(await stored(client, 'qztoken')).not.toBeNull();
});

test('a login lasts over a restart, also with a damaged context or without network, and ends when the server says so', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  await page.reload();
  await tabs(client);
  // This text can't be parsed as JSON. The start has to get by without the stored context instead
  // of failing or asking for a new login.
  await page.evaluate(() => localStorage.setItem('loginContext', '{broken'));
  await page.reload();
  await tabs(client);
  world.faults.set(router.HTTP_COMMON_QUERYAUTHS, { silent: true });
  await page.reload();
  // Trouble with the network is no reason to log anybody out: the client offers another try, and
  // the stored login still serves once the fault is cleared.
  await page.getByText('点击重试').waitFor();
  world.faults.clear();
  await answer(page, '点击重试');
  await tabs(client);
  await endLogins(client);
  // Ending the logins changes only the server's side. This request is the first to be refused, and
  // the refusal must lead to the login popup and clear the stored context.
  await inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
  await page.waitForSelector('#mylogin');
  expect(await stored(client, 'loginContext')).toBeNull();
});

test.each([
  [
    'dealer',
    [
      router.HTTP_COMMON_GETFUNCTIONOPTIONSBYCODES,
      router.HTTP_COMMON_LOADBIZSOPTIONS,
      router.HTTP_AGENT_GETUSESETTINGFORHIDEPRICE,
      router.HTTP_AGENT_GETPRICEPRECISION,
      router.HTTP_AGENT_GETAGENTLIST,
      router.HTTP_AGENT_GETUSERINFO,
    ],
  ],
  ['manager', [router.HTTP_COMMON_QUERYAUTHS]],
])('a %s doesn’t begin to work while something is missing that every screen counts on', async (user, paths) => {
  const client = await openClient();
  const { page, world } = client;
  // Each path fails alone, so that one which the client doesn't wait for can't hide behind
  // another. The logout at the end of a round brings back the login form for the next.
  for (const path of paths) {
    world.faults.set(path, { silent: true });
    await page.fill('[name=key]', user);
    await page.fill('[name=password]', '123456');
    await page.click('.login-button');
    await page.getByText('加载失败，请稍后再试').waitFor();
    // The failure message has been awaited, so a bar would have had its chance to come. The path
    // is passed along to name the culprit when the check fails.
    expect(await page.locator('.tabbar:not(.below)').count(), path).toBe(0);
    world.faults.clear();
    await answer(page, '点击重试');
    expect(await tabs(client), path).toHaveLength(5);
    await inClient(page, ({ vn }) => vn.rest.outLogin());
  }
});

test('what the server refuses keeps nobody out, unless it says what he may do and see', async () => {
  const client = await openClient();
  const { page, world } = client;
  // Unlike a silent fault, this is a proper answer that says no. The client has to tell the two
  // apart: silence on these paths holds a login up, a refusal mostly doesn't.
  const refuse = (...paths: string[]) => {
    for (const path of paths) world.faults.set(path, { answer: { code: 404, message: '未开通' } });
  };
  // The setting for hiding prices is the exception. Without it the client doesn't know whether
  // prices may be seen, so even a refusal stops the login.
  refuse(router.HTTP_AGENT_GETUSESETTINGFORHIDEPRICE);
  await page.fill('[name=key]', 'dealer');
  await page.fill('[name=password]', '123456');
  await page.click('.login-button');
  await page.getByText('加载失败，请稍后再试').waitFor();
  world.faults.clear();
  // Clearing comes first, so that the price setting is answered again. The other five are now
  // refused together, and the products must appear all the same.
  refuse(
    router.HTTP_COMMON_GETFUNCTIONOPTIONSBYCODES,
    router.HTTP_COMMON_LOADBIZSOPTIONS,
    router.HTTP_AGENT_GETPRICEPRECISION,
    router.HTTP_AGENT_GETAGENTLIST,
    router.HTTP_AGENT_GETUSERINFO,
  );
  await answer(page, '点击重试');
  await current(page).locator('.product-card').first().waitFor();
  world.faults.clear();
  // An answer may also succeed and yet hold null where a list of options belongs; the start must
  // survive that as well.
  const units = { code: 200, data: [{ bizId: 1, optionKeyValues: null }] };
  world.faults.set(router.HTTP_COMMON_LOADBIZSOPTIONS, { answer: units });
  await page.reload();
  await current(page).locator('.product-card').first().waitFor();
});

test('a browser that refuses storage keeps nobody out', async () => {
  const { page, url } = await openClient();
  // An init script runs before the page's own scripts, but only from the next navigation on, hence
  // the goto below.
  await page.addInitScript(() => {
    // The error comes from reading window.localStorage itself, not from a call on it, so a try
    // around getItem alone wouldn't catch it if the object is fetched outside.
    const get = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    };
    for (const name of ['localStorage', 'sessionStorage']) Object.defineProperty(window, name, { get });
    Object.defineProperty(document, 'cookie', { get: () => '', set: () => {} });
  });
  await page.goto(url);
  // The slides come again although this client isn't opened as a new device: nothing can be read
  // that says they have been seen.
  await page.getByText('跳过').click();
  await logIn({ page }, 'dealer');
  await current(page).locator('.product-card').first().waitFor();
  // With neither storage nor cookies the login lives in the page's memory. It must still end
  // properly there, or the manager couldn't log in after the dealer.
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await logIn({ page }, 'manager');
});

test('a login that takes too long may be tried again', async () => {
  const client = await openClient({ user: 'dealer', clock: true });
  const { page, world } = client;
  world.faults.set(router.HTTP_COMMON_GETFUNCTIONOPTIONSBYCODES, { delay: 60_000 });
  const asked = page.waitForRequest(`**/${router.HTTP_COMMON_GETFUNCTIONOPTIONSBYCODES}*`);
  await page.reload();
  // The clock may move only once the request is under way. Moved earlier, the 20 seconds could
  // pass before the client has begun to wait for the answer.
  await asked;
  // 20 seconds are enough for the client to give up, while the answer is held back for 60. The
  // offer to retry therefore comes from the client's own limit.
  await page.clock.runFor(20_000);
  world.faults.clear();
  await answer(page, '点击重试');
  expect(await tabs(client)).toHaveLength(5);

  // Nobody waits for a login that has ended.
  world.faults.set(router.HTTP_COMMON_GETFUNCTIONOPTIONSBYCODES, { delay: 60_000 });
  // The server has forgotten the login while the options are still held back. The popup must come
  // without them, and its links must work.
  world.session.logins.clear();
  await page.reload();
  await page.waitForSelector('#mylogin');
  await page.getByText('忘记密码').click();
  await current(page).getByText('找回密码').first().waitFor();
});

test('what a login has opened ends with it', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page } = client;
  await open(page, 'pages/products.html');
  await tap(page, '筛选');
  // The panel has to be open when the login ends, or there would be nothing left over to look for
  // afterwards.
  await page.waitForSelector('.layer-panel.open');
  await endLogins(client);
  await inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
  await page.waitForSelector('#mylogin');
  // Somebody else logs in, since a layer left from the dealer's login would now lie over the
  // manager's screen.
  await logIn(client, 'manager');
  await expect.poll(() => page.locator('.layer').count()).toBe(0);
});

test('a payment link logs in the user it belongs to, in its tab only and unless somebody is logged in', async () => {
  const client = await openClient({ context: { userAgent: 'iPhone MicroMessenger' } });
  const { page, world, url } = client;
  const dealer = world.accounts.find(({ user }) => user.cUserName === 'dealer')!.user;
  // The server knows logins by the whole header value, with Bearer in front; the address carries
  // only what follows it.
  world.session.logins.set('Bearer linked', dealer.userId);
  const whoEnters = async () => {
    await page.goto(`${url}/pages/paymentTips.html?token=linked`);
    await current(page).getByText('支付提示页面').waitFor();
    // The user is read from the running client and not from localStorage, because a login by link
    // isn't meant to be stored there.
    return inClient(page, ({ vn }) => vn.rest.appContext.context.userId);
  };
  expect(await whoEnters()).toBe(dealer.userId);
  // The next dealer has other trade relations.
  expect(await stored(client, 'relationId')).toBeNull();
  // A new page in the same context shares localStorage with the first but has a sessionStorage of
  // its own. The login popup there shows that the link's login stayed in its tab.
  const laterStart = await page.context().newPage();
  await laterStart.goto(url);
  await laterStart.waitForSelector('#mylogin');
  await laterStart.close();
  // In the first tab the login goes on, even at an address without the token.
  await page.goto(url);
  expect(await tabs(client)).toContain('购物车');
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await logIn(client, 'manager');
  const manager = Number(await stored(client, 'userId'));
  // The token is made valid again, so that the manager's staying logged in can't be put down to a
  // link that no longer works.
  world.session.logins.set('Bearer linked', dealer.userId);
  expect(await whoEnters()).toBe(manager);
});

test('who goes on from a payment link has no login in his address, whichever way he steps back', async () => {
  const { page, url } = await openClient({
    path: '/pages/paymentTips.html?token=linked&alipayQR=https://provider.example',
    context: { userAgent: 'Android MicroMessenger' },
    prepare: ({ accounts, session }) => session.logins.set('Bearer linked', accounts[0]!.user.userId),
  });
  await current(page).getByText('支付提示页面').waitFor();
  await tap(page, '返回');
  // The pattern has no wildcard, so the address must have lost its whole query, token included.
  await page.waitForURL(`${url}/`);
  await open(page, 'pages/accountSafety.html');
  // The browser's own way back is tried besides the button. It must close the opened page and not
  // bring up the entry with the token.
  await page.evaluate(() => history.back());
  await page.locator('[data-page=accountSafetyPage]').waitFor({ state: 'detached' });
  await page.waitForURL(`${url}/`);
});

test('a payment that is handed over belongs to the link’s user, and the one logged in here stays so', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world, url } = client;
  const dealer = world.accounts.find(({ user }) => user.cUserName === 'dealer')!.user;
  world.session.logins.set('Bearer linked', dealer.userId);
  const asked = page.waitForRequest(`**/${router.HTTP_BASE_NEWONLINEPAY4ALIPAY}*`);
  await page.goto(`${url}/pages/paymentTips.html?token=linked&iPaymentVoucherId=1&iCyberbankId=1`);
  const { searchParams } = new URL((await asked).url());
  // The request must carry the link's token although the manager is logged in; with his own, the
  // payment would be asked for in the wrong name.
  expect([searchParams.get('token'), searchParams.get('terminal')]).toEqual(['linked', '0']);
  await page.goto(url);
  // Back at the plain address the customers' tab shows that the manager's login has outlived the
  // link.
  await expect.poll(() => tabs(client)).toContain('客户');
});

test('a login by the identity service’s token lasts as long as its page, and changes nothing about the stored one', async () => {
  const client = await openClient({ user: 'chain' });
  const { page, world, url } = client;
  const suppliers = current(page).getByRole('button', { name: '沅禾酒水食品' });
  // The test must not leave the page before this is stored; otherwise the later look at it would
  // find nothing to check.
  await page.waitForFunction('localStorage.headStart');
  await page.goto(`${url}/?zpk_access_token=identity`);
  // It belongs to somebody else, who has one supplier only.
  await current(page).locator('div.home-supplier').waitFor();
  await current(page).locator('.product-card').first().waitFor();
  await page.waitForFunction('!window.headStart');
  // What was stored for chain is still there, and nothing of the login by token has got into it.
  expect(await stored(client, 'headStart')).not.toContain('identity');
  // A bookmark holds a token that has ended.
  world.session.logins.delete('ZPK identity');
  // The token is refused now. Instead of the login popup, the stored login of chain takes over,
  // which the button for one of several suppliers proves.
  await page.goto(`${url}/?zpk_access_token=identity`);
  await suppliers.waitFor();
  await page.goto(url);
  await suppliers.waitFor();
});

/**
 * Asks the running client, so it also works for logins that aren't stored. Where the context has
 * no cUserName, userName is taken.
 */
const userIn = ({ page }: Pick<Client, 'page'>) =>
  inClient(page, ({ vn }) => vn.rest.appContext.context.cUserName ?? vn.rest.appContext.context.userName);

test('the payment from which somebody returns waits until he has logged in', async () => {
  const client = await openClient({ path: '/?outer_trade_no=SK-2001-0010' });
  const { page } = client;
  // The detour through another page comes before the login on purpose: the payment number from the
  // address must survive it and lead to the payment afterwards.
  await page.getByText('忘记密码').click();
  await current(page).getByText('找回密码').first().waitFor();
  await tap(page, '返回');
  await logIn(client, 'dealer');
  await current(page).getByText('SK-2001-0010').waitFor();
});

test('who has logged in at somebody’s address is not followed by him', async () => {
  const client = await openClient({ path: '/?token=chain&siteheader=1' });
  const { page, world } = client;
  await tabs(client);
  await comesToRest(page);
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await logIn(client, 'dealer');
  // The address still names chain. As the dealer has logged in here since, the end of his login
  // must bring the popup and not chain.
  await endLogins(client);
  await inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
  await logIn(client, 'dealer');
  // Not before: an answer to the page that goes would end it there.
  page.once('framenavigated', () => world.session.logins.clear());
  await page.reload();
  await page.waitForSelector('#mylogin');
  // A start at which nobody is logged in belongs to whom the address names.
  await page.reload();
  await tabs(client);
  // The reload before this one found a login that had ended and showed the popup. This one found
  // none at all, and only then does the address count again.
  expect(await userIn(client)).toBe('chain');
  // He comes back by it, too, when his own login has ended.
  await endLogins(client);
  await inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
  await tabs(client);
  expect(await userIn(client)).toBe('chain');
});

test('a partner’s user who must enter a code comes back by his address, too', async () => {
  const client = await openClient({
    path: '/tplogin?appkey=partner&sign=signed&userkey=secure',
    prepare: ({ accounts, faults }) => {
      const { user } = accounts.find((account) => account.user.cUserName === 'secure')!;
      // An empty token together with a user means that the password's part is done but a code is
      // still wanted. The fault stays set, so the second entry gets the same answer.
      faults.set(router.HTTP_AGENT_TPLOGIN, { answer: { code: 200, data: { token: '', detail: [user] } } });
    },
  });
  const { page } = client;
  await page.getByText('获取验证码').click();
  await toast(page).getByText('发送成功!').waitFor();
  await page.locator('.code-dialog input').fill(codeFor(client, '13800000008'));
  await answer(page, '确定');
  await tabs(client);
  await endLogins(client);
  await inClient(page, ({ vn }) => vn.rest.reloadShoppingCartCount());
  await page.getByText('获取验证码').waitFor();
});

test.each([
  ['a partner’s site', '/tplogin?appkey=partner&sign=signed&userkey=chain', router.HTTP_AGENT_TPLOGIN],
  ['the Qel host', '/qellogin?code=chain', router.HTTP_AGENT_MQELLOGIN],
  ['a member link', '/?source=1&veskToken=member&mobile=13800000002', router.HTTP_AGENT_MEMBERJOIN],
])(
  'who came from %s is still logged in when he returns from paying, though his code has been used',
  async (_, path, login) => {
    const client = await openClient({ path });
    const { page, world, url } = client;
    await tabs(client);
    // From here on the login request is refused, as for a code that works once. Only the login
    // kept from the first visit can bring him in.
    world.faults.set(login, { answer: { code: 999, message: '链接已使用' } });
    // A picture on the same host stands for the payment page: the client is left, but its storage
    // remains.
    await page.goto(`${url}/img/logo.svg`);
    // A link in a text has added to the address.
    await page.goto(`${url}${path}#rules`);
    await tabs(client);
    expect(await userIn(client)).toBe('chain');
    // A login that has ended meanwhile, or another code, takes a new one.
    world.faults.clear();
    world.session.logins.delete(`Bearer ${await stored(client, 'qztoken')}`);
    await page.reload();
    await tabs(client);
    // In the first two addresses only the name changes, in the third only the number, from
    // 13800000002 to 13800000001. Both lead to the dealer, so a kept login of chain must not be
    // used.
    await page.goto(url + path.replace('chain', 'dealer').replace('02', '01'));
    await tabs(client);
    expect(await userIn(client)).toBe('dealer');
  },
);

test.each([
  ['alipayQR=javascript%3Aalert(1)', '支付链接无效'],
  ['iPaymentVoucherId=1', '支付渠道暂时无法打开'],
])('a payment that can’t be handed over says why: %s', async (query, message) => {
  // The first query decodes to javascript:alert(1), which is no address of a payment page. The
  // second has to ask the server first, and gets HTML where an answer is expected.
  const { page } = await openClient({
    path: `/pages/paymentTips.html?token=x&${query}`,
    prepare: ({ faults }) => faults.set(router.HTTP_BASE_NEWONLINEPAY4ALIPAY, { answer: '<html>502</html>' }),
  });
  await page.getByText(message).waitFor();
});

test('an address leads to a tab only whom the tab lets in', async () => {
  const client = await openClient({ user: 'clerk' });
  const { page, world, url } = client;
  // The rights are cut down after the login, so the goto below is what makes the client read them
  // anew. The right to the list of orders isn't among them.
  world.accounts.find(({ user }) => user.cUserName === 'clerk')!.rights = ['orderDetail', 'agentList'];
  await page.goto(`${url}/?redirectUrl=corpPages_orderListManage`);
  await toast(page).getByText('没有查看订单列表权限!').waitFor();
  await expect.poll(() => page.locator('.tabbar-link.active').innerText()).toBe('首页');
});

test.each([
  ['request', 'pages_smartSelect&redirectUrlparam=method~POST*serverUrl~https://foreign.example/x'],
  ['text', 'corpPages_productDescription&redirectUrlparam=description~<h1>x</h1>'],
  ['address', 'pages_addr-new&redirectUrlparam=id~1*receiver~x*address~elsewhere'],
])('a link brings no %s of a stranger into the client', async (_, redirect) => {
  const client = await openClient({ user: 'manager' });
  const { page, url } = client;
  await page.goto(`${url}/?redirectUrl=${redirect}`);
  // The link is dropped but the start goes on: the manager gets his usual tabs.
  await expect.poll(() => tabs(client)).toContain('客户');
  expect(await page.evaluate('vn.rest.appContext.isAutoRedirect')).toBe(false);
});

test('logging out leaves nothing of the login behind', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, context } = { page: client.page, context: client.page.context() };
  await expect.poll(() => tabs(client)).toEqual(['首页', '订单', '收款', '客户', '商品']);
  // Two tabs are visited so that their views hold pages. Without them the later count of zero
  // pages would say little.
  await page.click('[data-view=view-4]');
  await page.click('[data-view=view-1]');
  await tap(page, '我的');
  await page.locator('.open .side-panel').getByText('设置').click();
  await tap(page, '退出当前账号');
  await page.waitForSelector('#mylogin');
  // These may outlast a login. The same list serves for localStorage and cookies; any other name
  // in either makes the test fail.
  const kept = ['accountList', 'qzudid', 'showImage', 'systemUsed'];
  const keys = await page.evaluate(() => Object.keys(localStorage).sort());
  expect(keys.filter((key) => !kept.includes(key))).toEqual([]);
  expect((await context.cookies()).map(({ name }) => name).filter((name) => !kept.includes(name))).toEqual([]);
  expect(await page.locator('.view > .page').count()).toBe(0);
  expect(await page.inputValue('[name=password]')).toBe('');
  await logIn(client, 'dealer');
  expect(await tabs(client)).toHaveLength(5);
});

test('visitors try a demo of either side', async () => {
  const client = await openClient();
  const { page, world } = client;
  await page.getByText('立即体验').click();
  await page.getByText('管理端').click();
  await expect.poll(() => tabs(client)).toContain('订单');
  // Storage and cookies are both emptied, so that the next start is a visitor's and the demo's
  // login isn't taken up again.
  await page.evaluate(() => localStorage.clear());
  await page.context().clearCookies();
  await page.goto(`${client.url}/?start=1`);
  await logIn(client, 'dealer');
  const logins = world.session.logins.size;
  // The changed number in the query forces a new load; a changed hash alone would leave the page
  // running.
  await page.goto(`${client.url}/?start=2#agentDemo`);
  await page.getByText('酒水饮料').waitFor();
  // Opening the demo has logged the dealer out at the server, too: one login fewer, and none for
  // the demo until a trade is chosen.
  expect(world.session.logins.size).toBe(logins - 1);
  await page.getByText('酒水饮料').click();
  await expect.poll(() => tabs(client)).toContain('购物车');
  await page.locator('.demo-exit').click();
  await page.waitForSelector('#mylogin');
});

test('an address that offers a demo does so until somebody has logged in there', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page } = client;
  await page.evaluate(() => {
    location.hash = '#demo';
  });
  // Setting the hash doesn't load anything, hence the reloads. The second round shows that the
  // offer isn't used up by being shown, although the dealer is logged in.
  for (let start = 1; start <= 2; start += 1) {
    await page.reload();
    await page.getByText('管理端').waitFor();
  }
  await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await page.locator('.demo-accounts').waitFor({ state: 'detached' });
  await logIn(client, 'chain');
  // The hash is still in the address, but chain has logged in under it, so this start must leave
  // him in.
  await page.reload();
  await tabs(client);
  expect(await userIn(client)).toBe('chain');
});

test('a tenant’s script may offer demo accounts of its own', async () => {
  const { page, errors } = await openClient();
  // Not awaited here: the promise is settled by the tap on the account, which comes further down,
  // and waiting now would block the test for good.
  const chosen = inClient(
    page,
    ({ myApp }) =>
      new Promise((resolve) => {
        const accounts = [{ name: '茶叶', icon: 'leaf', key: '00099' }];
        myApp
          .demoShow({ accounts, onSelect: (_: unknown, key: string) => resolve(key) })
          .open()
          .showClientEx();
      }),
  );
  await page.getByText('茶叶').click();
  expect(await chosen).toBe('00099');
  await page.locator('.demo-accounts').waitFor({ state: 'detached' });
  // Who has written the script learns why there was no icon.
  expect(new Set(errors.splice(0))).toEqual(new Set(['The build has seen no icon leaf']));
});

test('a company’s own address lets tourists look around', async () => {
  const client = await openClient({ path: '/?comKey=yuanhe' });
  const { page, world } = client;
  expect(await page.getByText('立即体验').count()).toBe(0);
  // The answer claims success but has no data. The tourist must be told so and be able to try
  // again.
  world.faults.set(router.HTTP_AGENT_TOURISTLOGIN, { answer: { code: 200, data: null } });
  await page.getByText('随便看看').click();
  await toast(page).getByText('登录未返回有效数据').waitFor();
  world.faults.clear();
  await page.getByText('随便看看').click();
  await expect.poll(() => tabs(client)).toContain('分类');
  expect(await open(page, 'pages/wxScan.html?comKey=yuanhe')).toBe(true);
  expect(await inClient(page, ({ vn }) => vn.rest.checkTourist())).toBe(true);
  await page.getByText('游客账户不能发生交易').waitFor();
  await answer(page, '立即登录');
  await page.waitForSelector('#mylogin');
});

test('a tourist who comes back without the company in the address applies to the same one', async () => {
  const { page, url } = await openClient({ path: '/?comKey=yuanhe' });
  await page.getByText('随便看看').click();
  await page.locator('.tabbar-link', { hasText: '分类' }).waitFor();
  // Same browser, but without comKey. The company must now come from what the client has kept, as
  // the alias in the awaited request shows.
  await page.goto(url);
  await page.click('[data-view=view-5]');
  const asked = page.waitForRequest(/define.*alias=yuanhe/);
  await tap(page, '申请加盟');
  await asked;
  await current(page).getByText('请填写以下信息').waitFor();
});

test.each([
  ['a partner’s site', '/tplogin?appkey=partner&sign=signed&userkey=chain'],
  ['the Qel host', '/qellogin?code=chain'],
  ['a WeChat site', '/?token=chain&siteheader=1'],
])('%s logs its user in by the address; who has several suppliers says whom he pays', async (_, path) => {
  const client = await openClient({ path });
  expect(await tabs(client)).toContain('购物车');
  await open(client.page, 'pages/newpaybill.html');
  // The field for the payee is the proof that chain was recognised with his several suppliers and
  // not merely let in.
  await current(client.page).getByText('收款方').waitFor();
});

test('a link opens its page also for whom the only tab is one that the deployment has elsewhere', async () => {
  const { page } = await openClient({
    path: '/?redirectUrl=pages_ordersList',
    settings: { defineRouters: { pages: [{ path: 'pages/user.html', router: '/own-page' }] } },
    user: 'dealer',
    prepare: ({ accounts }) => {
      const dealer = accounts.find(({ user }) => user.cUserName === 'dealer')!;
      // Without this right, the tab that remains is the user page, which the settings place at an
      // address outside the client.
      dealer.rights = dealer.rights.filter((right) => right !== 'agentProductMenu');
    },
  });
  await current(page).locator('.document').first().waitFor();
  // Stepping back from the linked page leaves nothing to show in the client, so only now does it
  // go to the deployment's own page.
  await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await page.waitForURL('**/own-page?*');
});

test('a deployment may have a login page and tab pages of its own elsewhere', async () => {
  const client = await openClient({
    path: '/?shop=7',
    settings: {
      defineRouters: {
        login: '/own-login?from=client',
        pages: [{ path: 'pages/category.html', router: '/own-catalogue' }, { path: 'pages/user.html' }],
      },
    },
  });
  const { page, world, url } = client;
  // The login address already has a query, so the client's own is joined to it with & and not with
  // a second question mark.
  await page.waitForURL('**/own-login?from=client&shop=7');
  const entry = 'zpk_access_token=identity';
  await page.goto(`${url}/?${entry}`);
  await tabs(client);
  await page.click('[data-view=view-5]');
  // The entry for this tab names no router, so the page opens within the client, while the
  // catalogue below leaves it.
  await current(page).getByText('我的资金').waitFor();
  await page.click('[data-view=view-2]');
  await page.waitForURL(`**/own-catalogue?${entry}`);
  await page.goto(`${url}/?${entry}&redirectUrl=pages_ordersList`);
  await current(page).locator('.document').first().waitFor();
  await page.goto(`${url}/?${entry}`);
  await tabs(client);
  // The browser keeps the client as it is left, which has nothing on it by then.
  const login = `**/own-login?from=client&${entry}`;
  // Status 204 makes the browser stay on the page it has, so the client can be looked at after it
  // has tried to leave. The route works once; the next try goes through.
  await page.route(login, (route) => route.fulfill({ status: 204 }), { times: 1 });
  const isLeft = page.waitForResponse(login);
  // void drops what outLogin returns, so that the call doesn't wait on a page that is about to be
  // left.
  await inClient(page, ({ vn }) => void vn.rest.outLogin());
  await isLeft;
  const steps = () => page.evaluate(() => history.length);
  const before = await steps();
  // persisted says that the page came back from the browser's cache without being loaded. No
  // script starts anew then, so the client must react to the event itself.
  await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
  await page.waitForURL(login);
  // The next step back leads on.
  expect(await steps()).toBe(before);

  // That page brings another token for one that has ended, and isn't asked again when that is refused, too.
  world.session.logins.set('ZPK fresh', world.accounts[0]!.user.userId);
  // The fresh token may stand before or after the ended one. Both orders must work, so neither the
  // first nor the last can simply be taken.
  for (const query of [`${entry}&zpk_access_token=fresh`, `zpk_access_token=fresh&${entry}`]) {
    await page.goto(`${url}/?${query}`);
    await tabs(client);
  }
  await page.goto(`${url}/?zpk_access_token=ended`);
  await page.waitForURL('**/own-login?from=client&zpk_access_token=ended');
  // Two tokens show that the login page has been visited already. If the client went there again,
  // the two could send him back and forth without end; it shows its own popup instead.
  await page.goto(`${url}/?zpk_access_token=ended&zpk_access_token=refused`);
  await toast(page).getByText('登录已失效').waitFor();
  await page.waitForSelector('#mylogin');
});

test('an address that logs nobody in leads to the login popup', async () => {
  // Both tourist parameters are there, but no company answers to this comKey, so the start must
  // end at the popup and not hang.
  const { page } = await openClient({ path: '/?touristLogin=true&comKey=nobody' });
  await page.waitForSelector('#mylogin');
});

test('what speaks for a visitor inside WeChat is no login', async () => {
  const context = { userAgent: 'Android MicroMessenger' };
  const { page } = await openClient({ newDevice: true, path: '/?comKey=yuanhe', context });
  // Waiting for the token first makes sure that the slides and the popup are checked while it is
  // present. A token alone must not count as somebody logged in.
  await page.waitForFunction('vn.rest.appContext.token');
  await page.getByText('跳过').click();
  await page.waitForSelector('#mylogin');
  expect(await page.evaluate('vn.rest.appContext.token')).toBeTruthy();
});

test('a link scanned at the login screen is told who comes, where the build asks for it', async () => {
  const { page } = await openClient({
    path: '/?host=weixin&comKey=norvale',
    settings: { runtime: { addLinkParams: true } },
  });
  await page.waitForFunction('vn.rest.initWxJSSDK');
  await page.getByText('申请加盟').click();
  await page.getByText('有商家邀请码').click();
  await page.getByRole('button', { name: 'An advertisement' }).click();
  // Nobody is logged in, yet the frame's address still carries the userId parameter that the
  // setting asks for.
  await page.waitForSelector('iframe[src*="page=advertisement&userId="]');
});

test('a usage-analytics client on the page learns who logged in', async () => {
  const analytics = { productionKey: '0123456789abcdef', testKey: 'fedcba9876543210', uploadUrl: 'https://up.example' };
  const client = await openClient({ settings: { analytics } });
  const { page } = client;
  await page.addInitScript(() => {
    const calls: unknown[][] = [];
    // The Proxy answers to any method name with a function that notes the name and its argument. A
    // call the test doesn't expect is thus recorded as well, instead of throwing.
    const usageAnalytics = new Proxy({}, { get: (_, name) => (argument: unknown) => calls.push([name, argument]) });
    Object.assign(window, { calls, usageAnalytics });
  });
  // The init script takes effect with this load, so the recorder is in place before the client
  // starts.
  await page.reload();
  await logIn(client, 'manager');
  await page.waitForFunction('calls.length === 5');
  const calls = (await page.evaluate('calls')) as [string, unknown][];
  const profile = expect.objectContaining({ terminal: 'manageAPP_1', user_id: await stored(client, 'userId') });
  // The order counts, too: the client is set up with the production key, then the user is named
  // and described, and only then is the login tracked.
  expect(calls).toEqual([
    ['init', { appKey: analytics.productionKey, uploadUrl: analytics.uploadUrl }],
    ['alias', await stored(client, 'userId')],
    ['setProfile', profile],
    ['registerSuperProperties', profile],
    ['track', 'login_in'],
  ]);
});
