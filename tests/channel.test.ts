/*
 * Plays a platform user through the pages of a sales channel: trade relations between customers
 * and merchants, the class of a customer, and an address that opens the relations alone. The tests
 * drive the page by its visible texts, mostly from the point where openChannel leaves it. What was
 * chosen is then compared with the world that the server answers from, or with a request that was
 * sent. A toast or a changed row marks the end of a save and is awaited before the world is read.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { answer, current, hold, openClient, tap, toast } from './client';

/** Chooses on the page that a row of a form opens. */
async function choose(page: Page, row: string, text: string) {
  // The id of the form is read before the tap, because afterwards another page becomes the current
  // one and the form itself must not be searched for the text.
  const form = await current(page).getAttribute('data-page');
  await tap(page, new RegExp(row));
  await page.locator(`.tab-active > .page-current:not([data-page=${form}])`).getByText(text, { exact: true }).click();
  // Returns once the form is current again and its row shows the choice, so that the next step
  // doesn't act on the page that is closing.
  await current(page).locator('.field', { hasText: row }).getByText(text).waitFor();
}

/**
 * Waits for the channel's own page before it taps the entry, as the view changes only after the
 * click.
 */
async function openChannel(entry: string) {
  const client = await openClient({ user: 'platform' });
  await client.page.click('[data-view=view-6]');
  await current(client.page).getByText('渠道信息').waitFor();
  await tap(client.page, entry);
  return client;
}

test('a manager makes a trade relation, orders in it, and ends it', async () => {
  const { page, world } = await openChannel('交易关系');
  const customer = world.company.customers.find(
    ({ corpId, name }) => corpId === 1002 && name === '桐庐县富春江镇惠民百货',
  )!;
  await tap(page, '新增交易关系');
  await choose(page, '客户名称', customer.name);
  // With a customer alone the save is refused for want of a merchant, and the departments don't
  // open before an organisation is chosen. The rows are therefore filled from the merchant
  // downwards.
  await tap(page, '保存');
  await toast(page).getByText('请选择商家').waitFor();
  await tap(page, /销售部门/);
  await toast(page).getByText('请选择销售组织').waitFor();
  await choose(page, '商家名称', '沅禾酒水食品');
  await choose(page, '销售组织', '沅禾酒水食品');
  await choose(page, '销售部门', '餐饮渠道部');
  await choose(page, '交易类型', '普通销售');
  // The type is chosen and then taken away again with 无, which is why the stored relation must
  // hold null and not the type.
  await tap(page, /交易类型/);
  await tap(page, '无');
  await tap(page, '保存');
  await toast(page).getByText('保存成功').waitFor();
  const relation = customer.relations.at(-1)!;
  expect(relation).toMatchObject({ bizId: 11, saleOrgId: 110, departmentId: 472, transactionTypeId: null });

  const row = current(page).locator('.swipe-row', { hasText: customer.name });
  // The wait begins together with the click, or a quick request could be missed. The signin header
  // is JSON text, and the id of the new relation in it picks the right request out of the others.
  const [request] = await Promise.all([
    page.waitForRequest((sent) => sent.headers().signin?.includes(`"relationId":${relation.id}`) ?? false),
    row.getByText('代下单').click(),
  ]);
  expect(JSON.parse(request.headers().signin!).representId).toBe(customer.agentId);
  await page.locator('[data-view=view-5]', { hasText: '我的' }).click();
  await tap(page, '返回管理端');

  await page.locator('[data-view=view-6]', { hasText: '渠道' }).click();
  await tap(page, '交易关系');
  await row.locator('.cell-text').click();
  await tap(page, '编辑');
  await tap(page, '删除交易关系');
  await answer(page, '确定');
  await toast(page).getByText('删除成功').waitFor();
  // The row must leave the list, not just the server's data.
  await row.waitFor({ state: 'detached' });
  expect(customer.relations.map(({ id }) => id)).not.toContain(relation.id);
});

test('a trade relation keeps the product group that was chosen where the server’s list names none', async () => {
  const { page, world } = await openChannel('交易关系');
  await page.route('**/agentrelation/list?*', async (route) => {
    const reply = await (await route.fetch()).text();
    // Renames the start of the key, so "productGroupId" becomes "unknownId": the reply stays valid
    // JSON but names no group.
    await route.fulfill({ body: reply.replace(/"productGroup/g, '"unknown') });
  });
  const customer = world.company.customers.find(({ corpId, name }) => corpId === 1002 && name === '临安山核桃人家')!;
  await current(page).getByText(customer.name).first().click();
  await tap(page, '编辑');
  await choose(page, '商品分组', '酒水饮料');
  // Saves three times with the state switched in between. Each request must carry 482 again, so
  // neither the first save nor the nameless list may empty the group.
  for (const _ of [1, 2, 3]) {
    const [request] = await Promise.all([page.waitForRequest(/agentrelation\?/), tap(page, '保存')]);
    expect(request.postDataJSON().productGroupId).toBe(482);
    await toast(page).getByText('保存成功').waitFor();
    await current(page).locator('.field', { hasText: '商品分组' }).getByText('酒水饮料').waitFor();
    await current(page).getByText('状态').click();
  }
});

test('a merchant who is chosen again brings back his own terms, as they were saved last', async () => {
  const { page, world } = await openChannel('交易关系');
  const customer = world.company.customers.find(({ corpId, name }) => corpId === 1002 && name === '临安山核桃人家')!;
  const relation = customer.relations.find(({ bizId }) => bizId === 12)!;
  // The group is set in the world and touched nowhere on the page, so 483 at the end shows that it
  // came back with the merchant.
  relation.productGroupId = 483;
  await tap(page, '经销商');
  await current(page).getByText(customer.name).click();
  await tap(page, '编辑');
  await choose(page, '销售部门', '电商与团购部');
  await tap(page, '保存');
  await toast(page).getByText('保存成功').waitFor();
  await choose(page, '商家名称', '沅禾酒水食品');
  await choose(page, '销售组织', '沅禾酒水食品');
  // The detour over the other merchant has replaced organisation and department. Coming back must
  // bring 120 and the 473 that was saved a moment ago.
  await choose(page, '商家名称', '临浦粮油调味');
  await tap(page, '保存');
  await toast(page).getByText('保存成功').waitFor();
  expect(customer.relations.find(({ id }) => id === relation.id)).toMatchObject({
    saleOrgId: 120,
    departmentId: 473,
    productGroupId: 483,
  });
});

test('the supplier and his organisation bring theirs back, too, also after a save with another merchant', async () => {
  const { page, world } = await openChannel('交易关系');
  const customer = world.company.customers.find(({ corpId, name }) => corpId === 1002 && name === '临安山核桃人家')!;
  // Leaves the customer a single relation, the supplier's, so the comparisons below cover all that
  // he has.
  customer.relations = customer.relations.filter(({ bizId }) => bizId === 11);
  const terms = { saleOrgId: 110, departmentId: 473, productGroupId: 483 };
  Object.assign(customer.relations[0]!, terms);
  await tap(page, '经销商');
  await tap(page, '平台');
  await current(page).getByText(customer.name).click();
  await tap(page, '编辑');
  const save = async () => {
    await tap(page, '保存');
    await toast(page).getByText('保存成功').waitFor();
  };
  await choose(page, '商家名称', '临浦粮油调味');
  await choose(page, '销售组织', '杭州总部');
  await save();
  // Comparing the whole array also checks its length: the save moves the one relation to the other
  // merchant and adds none. The old department and group don't go with it.
  expect(customer.relations).toMatchObject([{ saleOrgId: 120, departmentId: null, productGroupId: null }]);
  await choose(page, '商家名称', '沅禾酒水食品');
  await choose(page, '销售组织', '沅禾酒水食品');
  await save();
  expect(customer.relations).toMatchObject([terms]);
});

test('who goes back before a trade relation has been switched off sees it in the list', async () => {
  const { page } = await openChannel('交易关系');
  const row = current(page).locator('.swipe-row', { hasText: '临安山核桃人家' });
  await row.locator('.cell-text').click();
  await tap(page, '编辑');
  await current(page).getByText('状态').click();
  // The save is held before the tap, and asked resolves once it is under way. Going back therefore
  // happens while the server hasn't answered, and the list first shows the relation as still
  // active.
  const { asked, release } = await hold(page, router.HTTP_AGENT_POSTAGENTRELATIONS);
  await tap(page, '保存');
  await asked;
  await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await row.getByText('代下单').waitFor();
  release();
  await row.getByText('已禁用').waitFor();
});

test('a customer of the channel is classed anew', async () => {
  const { page, world } = await openChannel('客户');
  const customer = world.company.customers.find(({ corpId, name }) => corpId === 1002 && name === '临安山核桃人家')!;
  await current(page).getByText(customer.name).click();
  await choose(page, '客户级别', '金牌');
  await tap(page, '保存');
  await toast(page).getByText('保存成功').waitFor();
  // The category is compared as well, since a save of the level must not change it.
  expect(customer).toMatchObject({ level: '金牌', category: '批发部' });
});

test('whom an address leads to the trade relations sees nothing else until he orders in one', async () => {
  const { page } = await openClient({
    user: 'platform',
    path: '/?redirectUrl=corpPages_channelAgentRelation',
  });
  const bar = page.locator('#homeNavBar');
  // Counting doesn't wait, so the page and the lowered bar are awaited first. Otherwise a missing
  // back button could just mean that nothing was drawn yet.
  const isAlone = async () => {
    await current(page).getByText('渠道交易关系').waitFor();
    await expect.poll(() => bar.getAttribute('class')).toContain('below');
    expect(await current(page).getByLabel('返回').count()).toBe(0);
  };
  await isAlone();
  await current(page).getByText('代下单').first().click();
  await bar.getByText('我的').click();
  await tap(page, '返回管理端');
  await isAlone();
});
