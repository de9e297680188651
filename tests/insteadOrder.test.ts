/*
 * Covers a manager who orders in the name of a customer and later comes back to his own side.
 * Tests reach the list with openCustomers, step into a shop with orderFor and wait for it with
 * shopOpens; managerSide tells that the way back is done. Two records show whether anything of the
 * customer is left: kept, a snapshot of storage and cookies to compare before and after, and
 * listen, which notes the sender of business requests. In a shop these carry the customer as
 * iAgentId and representId; for the manager himself iAgentId is null and representId is missing.
 */
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { sample } from '../server/goods/catalogueSeed';
import { putInCart } from '../server/orders/cart';
import type { Fault } from '../server/world';
import {
  answer,
  type Client,
  current,
  endLogins,
  hold,
  inClient,
  logIn,
  open,
  openClient,
  shopOpens,
  tap,
  toast,
} from './client';

const tabs = ({ page }: Client) => page.locator('.tabbar-link').allInnerTexts();

/** What this device keeps, once the manager's home has added his company. */
async function kept({ page }: Client) {
  await page.waitForFunction(() => localStorage.loginContext.includes('corpName'));
  // Both lists are sorted and the cookies reduced to name and value, so two snapshots are equal
  // when the content is, whatever the order of writing or the expiry.
  return {
    storage: await page.evaluate(() => Object.entries(localStorage).sort()),
    cookies: (await page.context().cookies()).map(({ name, value }) => [name, value]).sort(),
  };
}

/** For whom each business request from now on is sent. Pages that are fetched ahead are for nobody. */
function listen({ page }: Client) {
  // The listener goes on pushing into this array after the return. A test may empty it with length
  // = 0, but a new array would stay empty.
  const senders: { userId: string | null; iAgentId: string | null; representId?: number }[] = [];
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url());
    const { signin } = request.headers();
    if (!pathname.startsWith('/m/') || pathname.includes('extapiregister') || !signin) return;
    const { representId } = JSON.parse(signin);
    senders.push({ userId: searchParams.get('userId'), iAgentId: searchParams.get('iAgentId'), representId });
  });
  return senders;
}

async function openCustomers(client: Client) {
  await client.page.click('[data-view=view-3]');
  await current(client.page).locator('.customer').first().waitFor();
}

const orderFor = ({ page }: Client, name: string) =>
  current(page).locator('.customer', { hasText: name }).getByText('代下单').click();

/**
 * The third tab bears the name 客户 on the manager's side, while in a shop the same place leads to
 * products, so its name tells which side is in front.
 */
const managerSide = ({ page }: Client) => page.locator('[data-view=view-3]', { hasText: '客户' }).waitFor();

test('a manager orders for a customer and returns as himself', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const before = await kept(client);
  const manager = world.accounts.find(({ user }) => user.cUserName === 'manager')!.user;
  const customer = world.company.customers.find(({ name }) => name.startsWith('杭州拱墅'))!;

  await openCustomers(client);
  await current(page).getByPlaceholder('客户名称').fill(customer.code);
  await page.keyboard.press('Enter');
  await current(page).locator('.customer').nth(1).waitFor({ state: 'detached' });
  const asked = listen(client);
  await orderFor(client, customer.name);
  await shopOpens(page);
  for (const tab of [3, 4]) {
    await page.click(`[data-view=view-${tab}]`);
    await current(page).getByText(customer.name).waitFor();
  }
  await page.click('[data-view=view-5]');
  await current(page).getByText('返回管理端').waitFor();
  const id = String(customer.agentId);
  // The first request goes out with the tap that starts the change and may still name the manager,
  // so it is left out. From the second on, both the address and the header must name the customer.
  expect(asked.slice(1).every((one) => one.iAgentId === id && one.representId === customer.agentId)).toBe(true);

  asked.length = 0;
  await tap(page, '返回管理端');
  await managerSide(client);
  await openCustomers(client);
  // The latest comes first.
  await current(page).locator('.customer').first().getByText(customer.name).waitFor();
  // Without a request the comparison below would hold for two empty lists.
  expect(asked.length).toBeGreaterThan(0);
  // toEqual passes over a representId that is undefined but not one with a number, so this also
  // proves that the header is the manager's own again.
  expect(asked).toEqual(asked.map(() => ({ userId: String(manager.userId), iAgentId: null })));
  expect(await kept(client)).toEqual(before);
});

test('a quantity that is still to be saved gets into no other customer’s cart', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const customers = ['杭州拱墅', '绍兴市柯桥区百味源'].map(
    (name) => world.company.customers.find((customer) => customer.name.startsWith(name))!,
  );
  const [first, next] = customers;
  world.cart.lines = [];
  for (const { agentId } of customers) putInCart(world.cart, agentId, sample.plain, 10);
  await openCustomers(client);
  await orderFor(client, first!.name);
  await shopOpens(page);
  await page.click('[data-view=view-4]');
  // The first step down, 10 to 9, is held on its way; the second, to 8, is tapped while that one
  // is pending, and then the customer is changed.
  const saving = await hold(page, router.HTTP_SHOPPINGCART_UPDATE);
  await current(page).getByLabel('减少').click();
  await saving.asked;
  await current(page).getByLabel('减少').click();
  await page.waitForTimeout(500);
  await page.click('[data-view=view-5]');
  await tap(page, '返回管理端');
  await managerSide(client);
  await openCustomers(client);
  await orderFor(client, next!.name);
  await shopOpens(page);
  const saved = page.waitForResponse(/ShoppingCartSrv.update/);
  saving.release();
  await saved;
  await page.click('[data-view=view-4]');
  await current(page).locator('.cart-product').waitFor();
  // The held 9 still reaches the cart it was meant for. The 8 is dropped, and the other customer's
  // 10 is untouched; sent in his name it could have changed his line.
  expect(world.cart.lines.map(({ iQuantity }) => iQuantity)).toEqual([9, 10]);
});

test('whoever orders for a customer after a colleague on the same phone finds nothing of his', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const account = (name: string) => world.accounts.find(({ user }) => user.cUserName === name)!;
  account('clerk').rights = account('manager').rights;
  const { agentId, name } = world.company.customers.find((customer) => customer.name.startsWith('杭州拱墅'))!;
  world.cart.lines = [];
  putInCart(world.cart, agentId, sample.plain, 10);
  const openCart = async () => {
    await openCustomers(client);
    await orderFor(client, name);
    await shopOpens(page);
    await page.click('[data-view=view-4]');
  };
  await openCart();
  await current(page).locator('.stepper-value').click();
  // The 77 is typed but the field isn't left, so the number is still being edited when the login
  // ends.
  await page.keyboard.type('77');
  await endLogins(client);
  // A request is needed for the page to notice that the login has ended.
  await inClient(page, ({ vn }) => vn.rest.loadAuths());
  await logIn(client, 'clerk');
  await openCart();
  await expect.poll(() => current(page).locator('.stepper-value').innerText()).toBe('10');
});

test('without the right nothing is asked of the server', async () => {
  const client = await openClient({
    user: 'clerk',
    prepare: (world) => {
      world.accounts.find(({ user }) => user.cUserName === 'clerk')!.rights = ['agentList'];
    },
  });
  const { page } = client;
  await openCustomers(client);
  await current(page).getByText('体验客户').waitFor();
  expect(await current(page).getByText('代下单').count()).toBe(0);
  // The second way in, a page opened by its address, offers the customer but has to refuse the tap
  // before a request goes out.
  await open(page, 'pages/chooseClient.html?click=true');
  await current(page).getByText('选择客户').waitFor();
  await current(page).getByText('体验客户').waitFor();
  const asked = listen(client);
  await current(page).getByText('体验客户').click();
  await toast(page).getByText('没有代下单权限!').waitFor();
  expect(asked).toEqual([]);
});

// Each row gives a title, the request that goes wrong, how it does so and the message the user
// sees. The flag silent stands for no answer at all; an answer with code 999 is a refusal whose
// own message is shown.
test.each<[string, string, Fault, string]>([
  ['a dead network', router.HTTP_AGENT_ADDHOTAGENTS, { silent: true }, '网络不给力，请检查网络设置后重试'],
  [
    'rights that are refused',
    router.HTTP_COMMON_QUERYAUTHS,
    { answer: { code: 999, message: '权限服务繁忙' } },
    '权限服务繁忙',
  ],
  ['rights that never come', router.HTTP_COMMON_QUERYAUTHS, { silent: true }, '网络不给力，请检查网络设置后重试'],
])('after %s the manager is where and who he was', async (_, path, fault, message) => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  const before = await kept(client);
  await openCustomers(client);
  world.faults.set(path, fault);
  await orderFor(client, '体验客户');
  await page.getByText(message).waitFor();
  // While it is busy the app may still be undoing the change, so storage is compared only
  // afterwards.
  await page.locator('.busy').waitFor({ state: 'detached' });
  expect(await kept(client)).toEqual(before);
  await expect.poll(() => tabs(client)).toContain('客户');

  world.faults.clear();
  // The message for a dead network is a dialog that has to be answered before the list can be used
  // again; a refusal leaves nothing to close.
  if (fault.silent) await answer(page, '知道了');
  await orderFor(client, '体验客户');
  await shopOpens(page);
});

test('a customer’s shop opens in the relation that was tapped, also where the server doesn’t list it', async () => {
  const client = await openClient({ user: 'platform' });
  const { page, world } = client;
  await openCustomers(client);
  // Set only now, with the list already on the screen, so it is stepping into the shop that meets
  // the refusal.
  world.faults.set(router.HTTP_AGENT_GETAGENTLIST, { answer: { code: 999, message: '暂无数据权限' } });
  await orderFor(client, '雅加达分公司');
  await toast(page).getByText('暂无数据权限').waitFor();
  await shopOpens(page);
  // The sign Rp shows that the relation of the tapped row is in use, though the list that would
  // name it was refused.
  await current(page).locator('.price-sign', { hasText: 'Rp' }).first().waitFor();
});

test('customers of whom the server names no trade relation are offered one by one', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  // These customers have a number and a name and nothing about a relation; each must still get a
  // row of its own, none of them marked as chosen.
  const content = ['甲商行', '乙商行', '丙商行'].map((name, index) => ({ agentId: index + 1, name }));
  world.faults.set(router.HTTP_AGENT_GETAGENTLIST, { answer: { code: 200, data: { content, totalElements: 3 } } });
  await open(page, 'pages/chooseClient.html?click=true');
  await current(page).getByText('丙商行').waitFor();
  expect(await current(page).locator('.cell[aria-pressed=false]').count()).toBe(3);
});

test('an order says whose it is, whomever the manager orders for', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  await openCustomers(client);
  await orderFor(client, '体验客户');
  await shopOpens(page);
  const { cOrderNo, oAgent } = world.orders.find((order) => order.oAgent.cName !== '体验客户')!;
  await open(page, `pages/orderDetail.html?oid=${cOrderNo}`);
  await current(page).locator('.navbar', { hasText: oAgent.cName }).waitFor();
});

test('a server that refuses the customer ends the login', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  await openCustomers(client);
  // Deactivated after the list was loaded, so the row can still be tapped and the refusal comes
  // from the server.
  world.company.customers.find(({ name }) => name === '体验客户')!.activate = false;
  await orderFor(client, '体验客户');
  await toast(page).getByText('该客户已停用，不能代下单').waitFor();
  await page.waitForSelector('#mylogin');
  expect(await page.evaluate(() => localStorage.getItem('userId'))).toBeNull();
});

test('a switch to another customer that fails stays with the first', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  await openCustomers(client);
  await orderFor(client, '体验客户');
  await shopOpens(page);
  const picks = current(page).locator('.chosen-list .badge');
  await page.click('[data-view=view-3]');
  await tap(page, '全部商品');
  await current(page).getByLabel('选购').first().click();
  await page.click('[data-view=view-1]');
  await tap(page, '切换客户');
  await current(page).locator('.navbar-link.back').click();
  await page.click('[data-view=view-3]');
  await expect.poll(() => picks.allInnerTexts()).toEqual(['1']);

  await page.click('[data-view=view-1]');
  await tap(page, '切换客户');
  const [first, other] = ['体验客户', '阿强小店'].map(
    (name) => world.company.customers.find((one) => one.name === name)!,
  );
  await current(page).locator('[aria-pressed=true]', { hasText: first!.name }).waitFor();
  world.faults.set(router.HTTP_AGENT_ADDHOTAGENTS, { silent: true });
  await current(page).getByText(other!.name).click();
  await answer(page, '知道了');
  // Listens after the failed change: the list asked for next must still go out for the first
  // customer, in the address and in the header.
  const asked = listen(client);
  await tap(page, '全部客戶');
  await expect.poll(() => asked.length).toBeGreaterThan(0);
  expect(asked.every((one) => one.iAgentId === String(first!.agentId) && one.representId === first!.agentId)).toBe(
    true,
  );

  world.faults.clear();
  await current(page).getByText(other!.name).click();
  await shopOpens(page);
  // The last request names the new customer, and the pick made for the first one must not come
  // along to his list.
  expect(asked.at(-1)).toMatchObject({ iAgentId: String(other!.agentId), representId: other!.agentId });
  await page.click('[data-view=view-3]');
  await current(page).getByText('购物清单为空').waitFor();
});

test('who taps the customer for whom he orders already finds his shop as he left it', async () => {
  const client = await openClient({ user: 'manager' });
  const { page } = client;
  await openCustomers(client);
  await orderFor(client, '体验客户');
  await shopOpens(page);
  await page.click('[data-view=view-3]');
  await tap(page, '全部商品');
  await current(page).getByLabel('选购').first().click();
  await page.click('[data-view=view-1]');
  await tap(page, '切换客户');
  await current(page).locator('[aria-pressed=true]', { hasText: '体验客户' }).click();
  await current(page).getByText('查看全部商品').waitFor();
  await page.click('[data-view=view-3]');
  // Unlike a real change, choosing the customer who is already chosen keeps the pick.
  await expect.poll(() => current(page).locator('.chosen-list .badge').allInnerTexts()).toEqual(['1']);
});

test('a restart leads back to the customer only where the address asks for a page', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world, url } = client;
  const before = await kept(client);
  await openCustomers(client);
  await orderFor(client, '体验客户');
  await shopOpens(page);
  // A link that is opened in another window concerns the manager himself.
  const other = await page.context().newPage();
  await other.goto(`${url}/?redirectUrl=pages_user`);
  await managerSide({ ...client, page: other });
  await other.close();
  // The same address in the window that is ordering leads back into the shop, with the customer's
  // rights loaded.
  await page.goto(`${url}/?redirectUrl=pages_user`);
  await current(page).getByText('返回管理端').waitFor();
  const rights = () => inClient(page, ({ vn }) => vn.rest.appContext.autData);
  expect(await rights()).toMatchObject({ agentProductMenu: true });
  await tap(page, '返回管理端');
  await managerSide(client);
  expect(await kept(client)).toEqual(before);
  await page.reload();
  await tap(page, '返回管理端');
  await current(page).getByText('业务概览').waitFor();

  await openCustomers(client);
  await orderFor(client, '体验客户');
  await shopOpens(page);
  // An address without a page starts on the manager's side, and the rights in force are his own
  // again.
  await page.goto(url);
  await managerSide(client);
  expect(await rights()).toEqual(await inClient(page, ({ vn }) => vn.rest.appContext.corpAutData));

  // What a link names may be another customer's.
  const order = world.orders.find(({ iAgentId }) => iAgentId === 2001)!;
  await page.goto(`${url}/?redirectUrl=pages_orderDetail&redirectUrlparam=oid~${order.cOrderNo}`);
  await current(page).getByText(order.cOrderNo!).waitFor();
  await inClient(page, ({ myApp }) => myApp.back());
  await openCustomers(client);
  await orderFor(client, '体验客户');
  await shopOpens(page);
  // The address names a particular order. The reload therefore opens it as the manager himself,
  // although he was ordering for a customer, and the stored state is back to what it was before.
  await page.reload();
  await current(page).getByText(order.cOrderNo!).waitFor();
  expect(await page.evaluate('vn.rest.appContext.isAgentOrder')).toBe(false);
  expect(await kept(client)).toEqual(before);
});
