/*
 * Tests the server from outside, over HTTP, with a small folder of client files that all tests
 * share. Each test gets its own running server and a client that talks to it. Where a request
 * can't show or cause something, such as a code that was sent, a payment that arrives or a fault,
 * the test reaches into `server.world` directly. Replies of the endpoints carry their outcome in
 * `code`, while the client's files are judged by HTTP status and headers.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { format, router } from '../app/router';
import type { LoginContext, LoginResult } from '../records/session';
import { sample } from './goods/catalogueSeed';
import { putInCart } from './orders/cart';
import { receive } from './payments/ledger';
import { type RunningServer, startServer } from './startServer';
import { testClient } from './testClient';
import { endpoints } from './world';

let server: RunningServer;
let client: ReturnType<typeof testClient>;

let root: string;

beforeAll(async () => {
  root = await mkdtemp(join(tmpdir(), 'client-'));
  // Holds both places that the server fills: the `{}` of the settings and a template tag in the
  // title.
  await writeFile(join(root, 'index.ejs'), '<script id="settings">{}</script><title><%= theme?.cCorpName %></title>');
  // 8 characters 500 times over, 4000 in all, for the test that expects compression.
  await writeFile(join(root, 'main.js'), 'start();'.repeat(500));
  await mkdir(join(root, 'parts'));
  // Expected to be cached as immutable, unlike `main.js`, which must be checked again each time.
  await writeFile(join(root, 'parts/A1B2.js'), 'start();');
});

afterAll(() => rm(root, { recursive: true }));

// Tests log in, use up codes and change `server.world`, so none of them shares a server with
// another.
beforeEach(async () => {
  server = await startServer({ root, settings: { defineRouters: { login: '</script>' } } });
  client = testClient(server.url);
});

afterEach(() => server.close());

describe('a login', () => {
  test('by password lasts until the logout', async () => {
    // 999 is what a refusal without a code of its own comes back as; 900 answers a request that
    // needs a login and has none.
    expect(await client.login('dealer', { password: '654321' })).toMatchObject({ code: 999 });
    expect(await client.get(router.HTTP_AGENT_GETUSERINFO)).toMatchObject({ code: 900 });
    expect(await client.login('dealer')).toMatchObject({ code: 200, data: { relations: [{ bizId: 11 }] } });
    expect(await client.get(router.HTTP_AGENT_GETUSERINFO)).toMatchObject({ data: { userName: 'dealer' } });
    await client.get(router.HTTP_AGENT_MLOGOUT);
    expect(await client.get(router.HTTP_AGENT_GETUSERINFO)).toMatchObject({ code: 900 });
  });

  test('of a person with two accounts needs a choice, which counts once', async () => {
    const { data } = await client.login('both');
    expect(data).toMatchObject({ token: '', needNextLogin: true });
    const { randomCode, detail } = data;
    const stranger = server.world.accounts[0]!.user.userId;
    // `choose` deletes the random code only after its checks, so this refusal leaves it usable for
    // the real choice below.
    expect(await client.login('both', { randomCode, userId: stranger })).toMatchObject({ code: 999 });
    const choice = { randomCode, userId: String(detail[1]!.userId) };
    expect(await client.login('both', choice)).toMatchObject({ data: { detail: [{ isAgent: true }] } });
    // The successful choice has deleted the random code, so repeating it fails.
    expect(await client.login('both', choice)).toMatchObject({ code: 999 });

    // Needs no password, since the two accounts share a number or an e-mail address. The
    // stranger's shares neither and is refused.
    const switched = await client.get<LoginResult>(format(router.HTTP_AGENT_SWITCHLOGININFO, detail[0]!.userId));
    expect(switched.data.detail[0]).toMatchObject({ isAgent: false });
    expect(await client.get(format(router.HTTP_AGENT_SWITCHLOGININFO, stranger))).toMatchObject({ code: 999 });
  });

  test('with a second factor needs the code sent to that number, which counts once', async () => {
    const { data } = await client.login('secure');
    expect(data).toMatchObject({ token: '', detail: [{ hasAuthentication: true }] });
    const { mobile = '', userId } = data.detail[0]!;
    const send = (to: string) => client.post(format(router.HTTP_AGENT_LOGINSENDMSGCODE, to, 'login', '86'));
    expect(await send('13999999999')).toMatchObject({ code: 999 });
    await send(mobile);
    // No message really arrives here, so the code is read from where the server keeps it.
    const validCode = server.world.codes.get(mobile)?.code;
    expect(validCode).toMatch(/^\d{6}$/);
    // The code belongs to the number it was sent to. Trying it with another must fail without
    // using it up.
    expect(await client.login('13800000001', { validCode })).toMatchObject({ code: 999 });
    const reply = await client.login(mobile, { validCode, userId });
    // `enter` clears `hasAuthentication` in its answer, or the client would ask for yet another
    // code.
    expect(reply).toMatchObject({ code: 200, data: { detail: [{ hasAuthentication: false }] } });
    expect(await client.login(mobile, { validCode, userId })).toMatchObject({ code: 999 });
  });

  test('with a password that must be changed is refused with the accounts', async () => {
    // A default password brings the accounts alone. An expired one also brings a random code, with
    // which `reset` in recovery accepts a new password.
    expect(await client.login('fresh')).toMatchObject({ code: 997, data: { detail: [{ mobile: '13800000009' }] } });
    expect(await client.login('expired')).toMatchObject({
      code: 993,
      data: { detail: [{ randomCode: expect.any(String) }] },
    });
  });

  // Each row gives a name, path, body, expected code and, for logins that succeed, the part of the
  // user to look for.
  test.each<[string, string, unknown, number, Partial<LoginContext>?]>([
    ['a tourist', router.HTTP_AGENT_TOURISTLOGIN, { data: 'yuanhe' }, 200, { userType: 6, isAgent: true }],
    ['a tourist of nobody', router.HTTP_AGENT_TOURISTLOGIN, { data: 'nobody' }, 999],
    ['a demo dealer', format(router.HTTP_AGENT_DEMOLOGIN, '00004'), undefined, 200, { isAgent: true }],
    [
      'the demo manager',
      format(router.HTTP_AGENT_DEMOLOGIN, '00024'),
      undefined,
      200,
      { userName: 'demo00024', isAgent: false },
    ],
    [
      'a partner’s user',
      format(router.HTTP_AGENT_TPLOGIN, 'partner', 'signed', 'dealer'),
      {},
      200,
      { cUserName: 'dealer' },
    ],
    ['a forged partner', format(router.HTTP_AGENT_TPLOGIN, 'partner', 'forged', 'dealer'), {}, 999],
  ])('of %s', async (_, path, body, code, user) => {
    const reply = await client.post<LoginResult>(path, body);
    expect(reply.code).toBe(code);
    if (user) expect(reply.data.detail[0]).toMatchObject(user);
  });
});

test('a manager may act for a customer, a dealer may not', async () => {
  const onBehalf = { isAgentOrder: true, iAgentId: 2001, insteadAgent: { agentId: 2001, agentRelationId: 20010 } };
  await client.login('manager');
  Object.assign(client.sender, onBehalf);
  const rights = await client.get<{ name: string }[]>(router.HTTP_COMMON_QUERYAUTHS);
  // This right is in `dealerRights` but not in `managerRights`, so the manager can only have it on
  // the customer's behalf.
  expect(rights.data).toContainEqual({ name: 'agentProductMenu' });
  putInCart(server.world.cart, 2001, sample.plain, 3);
  // Three pieces of one product count as 1: the number is of entries, not of pieces.
  expect(await client.get(router.HTTP_SHOPPINGCART_COUNT)).toMatchObject({ data: 1 });

  const dealer = testClient(server.url);
  await dealer.login('hidden');
  // Shows that the dealer may ask for his own cart, so the 944 below comes from the added fields
  // alone.
  expect(await dealer.get(router.HTTP_SHOPPINGCART_COUNT)).toMatchObject({ data: 0 });
  Object.assign(dealer.sender, onBehalf);
  expect(await dealer.get(router.HTTP_SHOPPINGCART_COUNT)).toMatchObject({ code: 944 });
});

test('what is read no longer counts as unread', async () => {
  await client.login('dealer');
  const popups = () => client.get<{ id: number }[]>(router.HTTP_AGENT_GETAGENTPOPNOTICES);
  const [first, ...others] = (await popups()).data;
  await client.post(format(router.HTTP_AGENT_AGENTPOPNOTICECONFIRM, first!.id), {});
  // Only the confirmed notice is gone; the others stay in their order.
  expect((await popups()).data).toEqual(others);

  const unread = async () => (await client.get<number>(router.HTTP_AGENT_GETBULLETINCOUNTBYUSERID)).data;
  const before = await unread();
  // Looks for a bulletin of this very user that is still unread, as any other would leave his
  // count unchanged.
  const { bulletinId } = server.world.bulletins.written.find(
    ({ userId, readed }) => userId === client.sender.userId && !readed,
  )!;
  await client.post(router.HTTP_AGENT_MODIFYBULLETINSTATUS, [bulletinId]);
  expect(await unread()).toBe(before - 1);
});

test('money that arrives by itself is told to who paid it, too', async () => {
  await client.login('dealer');
  const unread = async () => (await client.get<number>(router.HTTP_AGENT_GETBULLETINCOUNTBYUSERID)).data;
  const before = await unread();
  // Called directly, as no request of the dealer's brings this money in.
  receive(server.world, server.world.payments.vouchers.find(({ cPayNo }) => cPayNo === 'SK-2001-0011')!);
  expect(await unread()).toBe(before + 1);
  // Asking again gives the same number: counting neither marks anything as read nor adds a second
  // message.
  expect(await unread()).toBe(before + 1);
});

test('the same path answers by its method, and only what it understands', async () => {
  await client.login('dealer');
  const binding = { userId: client.sender.userId, openId: 'A&B', weId: 'w1' };
  expect(await client.post(router.HTTP_COMMON_BINDUSER, [binding])).toMatchObject({ code: 200 });
  expect(await client.get(router.HTTP_COMMON_WXUSERSTATUS, { weId: 'w1' })).toMatchObject({ data: [binding] });
  // With `_method` in its body, the POST must no longer reach the handler that took the list
  // above.
  expect(await client.post(router.HTTP_COMMON_BINDUSER, { ...binding, _method: 'DELETE' })).toMatchObject({
    code: 404,
  });
  // A string body goes out as plain text. It also lacks `clientType`, without which the login
  // answers 998.
  const raw = await fetch(`${server.url}/m/passport/login`, { method: 'POST', body: '{"key":"A&B"}' });
  expect(await raw.json()).toMatchObject({ code: 998 });
});

test('a list that takes its query as `querySchema` refuses it without that name', async () => {
  await client.login('dealer');
  const querySchema = { conditions: [], pager: { pageIndex: 1, pageSize: 10 } };
  expect(await client.post(router.HTTP_REFUND_GETREFUNDLISTSCHEMA, { querySchema })).toMatchObject({ code: 200 });
  expect(await client.post(router.HTTP_REFUND_GETREFUNDLISTSCHEMA, querySchema)).toMatchObject({ code: 996 });
});

test('no two families answer the same request', () => {
  // The query is cut off, so two endpoints that differ only there count as the same. A repeated
  // entry would make the `Set` shorter than the list.
  const requests = endpoints.map(({ method, path }) => `${method} ${path.split('?')[0]}`);
  expect(requests).toEqual([...new Set(requests)]);
});

test('an endpoint misbehaves on demand', async () => {
  const ask = () => client.post(router.HTTP_AGENT_LOGIN, { key: 'dealer', password: '123456', clientType: 2 });
  const { faults } = server.world;
  faults.set(router.HTTP_AGENT_LOGIN, { answer: { code: 901, message: '维护中' } });
  expect(await ask()).toEqual({ code: 901, message: '维护中' });
  faults.set(router.HTTP_AGENT_LOGIN, { answer: '<html>' });
  // The answer isn't JSON, so the client fails while parsing it.
  await expect(ask()).rejects.toThrow(SyntaxError);
  faults.set(router.HTTP_AGENT_LOGIN, { silent: true });
  // No reply comes at all, so `fetch` itself fails.
  await expect(ask()).rejects.toThrow('fetch failed');
  // A delay without an `answer` lets the real login go through afterwards.
  faults.set(router.HTTP_AGENT_LOGIN, { delay: 50 });
  const asked = Date.now();
  expect(await ask()).toMatchObject({ code: 200 });
  // One millisecond less than the delay, as timers and `Date.now` round differently.
  expect(Date.now() - asked).toBeGreaterThanOrEqual(49);
});

describe('the client’s files', () => {
  const visit = (path: string, headers = {}) =>
    fetch(server.url + path, { headers: { accept: 'text/html', ...headers } });

  test('start with an index page that holds the server’s values, none of which gets out of its place', async () => {
    server.world.tenant.theme = { url: '', isAvailable: true, endTime: '', iCorpId: 1001, cCorpName: '</title>' };
    // The same character is escaped in two ways: as a JSON escape within the script, which reads
    // it back unchanged, and as an HTML entity in the title.
    expect(await (await visit('/')).text()).toBe(
      '<script id="settings">{"defineRouters":{"login":"\\u003c/script>"}}</script><title>&lt;/title&gt;</title>',
    );
  });

  test('come compressed, are kept as long as they hold, and nothing else is given away', async () => {
    const script = await visit('/main.js');
    // Node's `fetch` asks for compression by itself and leaves this header in place after
    // unpacking.
    expect(Object.fromEntries(script.headers)).toMatchObject({
      'content-type': expect.stringContaining('text/javascript'),
      'content-encoding': 'gzip',
      'cache-control': 'no-cache',
    });
    const again = await visit('/main.js', { 'if-none-match': script.headers.get('etag') });
    // `no-cache` allows keeping a copy but demands asking first; the matching etag then saves
    // sending the file again.
    expect(again.status).toBe(304);
    expect((await visit('/parts/A1B2.js')).headers.get('cache-control')).toContain('immutable');
    // `fetch` resolves a plain `../` before sending, so the slashes are written as `%2f` to reach
    // the server as they stand.
    for (const path of ['/pages/none.html', '/..%2f..%2fetc/passwd', '/%2e%2e/%2e%2e/etc/passwd']) {
      expect((await visit(path)).status, path).toBe(404);
    }
    // Node refuses headers above 16 KB by default, so this passes only with a higher limit.
    expect((await visit('/tplogin', { cookie: 'x'.repeat(40_000) })).status).toBe(200);
  });
});
