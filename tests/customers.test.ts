/*
 * Drives the customer list and the forms behind it as a manager in a browser page, and checks both
 * what is drawn and what the test server's world holds afterwards. Each test gets its own client
 * from openCustomers, which waits for the first row, so the steps after it find a loaded list.
 * Trouble is arranged through world.faults, keyed by route: a delay keeps a request under way,
 * silent withholds the answer. A fault stays in force until it is cleared, so it has to be lifted
 * before the step that is meant to succeed.
 */
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { answer, type Client, compose, current, openClient, tap, toast } from './client';

/**
 * rest is spread after the user, so a user in it would win over the manager. Waiting for a first
 * row makes this unusable where the list is expected to be empty.
 */
async function openCustomers(rest: Parameters<typeof openClient>[0] = {}) {
  const client = await openClient({ user: 'manager', ...rest });
  await client.page.click('[data-view=view-3]');
  await current(client.page).locator('.customer').first().waitFor();
  return client;
}

/**
 * Reads the rows in their order at one moment, without waiting; wrap it in expect.poll wherever
 * the list may still be changing.
 */
const names = ({ page }: Client) => current(page).locator('.customer-name').allInnerTexts();

/** Pushes a row aside and taps on what lies beside it. */
async function swipeAway(client: Client, name: string) {
  const { page } = client;
  await current(page).locator('.swipe-row', { hasText: name }).getByText('删除').click();
  await page.locator('.layer.open').getByText('确认要删除此条客户信息么？').waitFor();
  // Returns right after the confirmation, not after the deletion, so that callers can look at what
  // happens in between.
  await answer(page, '确定');
}

test('customers are found by what the supplier and the tenant keep about them', async () => {
  const client = await openCustomers({
    prepare: ({ customerRecords }) => {
      // Two customers get the value 代销 in the tenant's field define41, to give the filter below
      // something to match.
      for (const id of [2005, 2006]) {
        customerRecords[id] = { id, code: '', name: '', agentDefine: { define41: '代销' }, corprationContactsId: 1 };
      }
    },
  });
  const { page } = client;
  const choose = (text: string) => page.locator('.layer.open .side-panel').getByText(text, { exact: true }).click();
  await current(page).getByLabel('筛选').click();
  // The order matters: 完成 comes last because the choices take effect only with it.
  for (const text of ['启用', '代销', '客户区域', '全部区域', '完成']) await choose(text);
  await expect.poll(() => names(client)).toEqual(['杭州拱墅老顾烟酒店', '阿强小店']);

  // Of the two names left by the filter only 阿强小店 contains 小店.
  await current(page).getByPlaceholder('客户名称').fill('小店');
  await page.keyboard.press('Enter');
  await expect.poll(() => names(client)).toEqual(['阿强小店']);
  await current(page).getByLabel('筛选').click();
  // The word typed above the list has to turn up in the panel as well, as both stand for one
  // search.
  expect(await page.locator('.layer.open [name=agentKeyword]').inputValue()).toBe('小店');
  await choose('清空');
  // Nothing has changed until "完成".
  await expect.poll(() => names(client)).toEqual(['阿强小店']);
  await choose('完成');
  await expect.poll(async () => (await names(client)).length).toBeGreaterThan(5);
});

test('the next search is written while one is under way, and emptying the field ends it', async () => {
  const client = await openCustomers();
  const { page, world } = client;
  const field = current(page).getByPlaceholder('客户名称');
  // The delay leaves the first search unanswered while the second one is being written.
  world.faults.set(router.HTTP_AGENT_GETAGENTLIST, { delay: 600 });
  await field.fill('小店');
  await page.keyboard.press('Enter');
  // With the old word selected, 老顾 replaces it instead of being appended to it.
  await field.selectText();
  await compose(page, ['老顾']);
  // The first answer arrives while 老顾 stands in the field, not yet sent: it must fill the list and
  // leave the new text alone.
  await expect.poll(() => names(client)).toEqual(['阿强小店']);
  await page.keyboard.press('Enter');
  await expect.poll(() => names(client)).toEqual(['杭州拱墅老顾烟酒店']);
  // No Enter follows here; an empty field alone has to bring all customers back, and keep the
  // focus for further typing.
  await field.fill('');
  await expect.poll(async () => (await names(client)).length).toBeGreaterThan(5);
  expect(await field.evaluate((input) => input === document.activeElement)).toBe(true);
});

test('a customer is deleted once the server’s question has been answered; who is refused stays', async () => {
  const client = await openCustomers();
  const { page, world } = client;
  // A deletion empties the relations but leaves the customer in the world, so find still succeeds
  // afterwards.
  const relations = (name: string) => world.company.customers.find((one) => one.name === name)!.relations;

  world.faults.set(router.HTTP_AGENT_DELAGENTS, { delay: 600 });
  await swipeAway(client, '阿强小店');
  // Until the server has done it the row stays, and another tap on it does nothing.
  await current(page).locator('.swipe-row', { hasText: '阿强小店' }).getByText('删除').dispatchEvent('click');
  // dispatchEvent skips Playwright's checks on whether a button can be clicked, so the event does
  // reach the row. No question opens because the row ignores it.
  expect(await page.locator('.layer.open').count()).toBe(0);
  await expect.poll(() => names(client)).toContain('阿强小店');
  await toast(page).getByText('删除成功！').waitFor();
  world.faults.clear();
  expect(relations('阿强小店')).toEqual([]);
  expect(await names(client)).not.toContain('阿强小店');

  const busy = '绍兴市柯桥区百味源副食商行';
  await swipeAway(client, busy);
  await page.getByText('该客户已有业务单据，确定要删除吗？').waitFor();
  await answer(page, '取消');
  // A scrollLeft of 0 means that the row has slid back into place, which it must do after a
  // refusal or a failure.
  const aside = () =>
    current(page)
      .locator('.swipe-row', { hasText: busy })
      .evaluate(({ scrollLeft }) => scrollLeft);
  await expect.poll(aside).toBe(0);
  await expect.poll(() => names(client)).toContain(busy);
  expect(relations(busy)).toHaveLength(1);

  world.faults.set(router.HTTP_AGENT_DELAGENTS, { silent: true });
  await swipeAway(client, busy);
  await answer(page, '稍后再试');
  await expect.poll(aside).toBe(0);
  await expect.poll(() => names(client)).toContain(busy);
  world.faults.clear();
  await swipeAway(client, busy);
  await page.getByText('该客户已有业务单据，确定要删除吗？').waitFor();
  await answer(page, '确定');
  await expect.poll(() => names(client)).not.toContain(busy);
  expect(relations(busy)).toEqual([]);
});

test('an application is corrected, and what was corrected goes into the customer that is made of it', async () => {
  const client = await openCustomers({
    prepare: ({ joinApplications, accounts }) => {
      // The prefix is stored with a plus sign here and expected without it after saving.
      joinApplications.applicants[1]!.countryCode = '+86';
      // Who may correct them finds them.
      const manager = accounts.find(({ user }) => user.cUserName === 'manager')!;
      manager.rights = manager.rights.filter((right) => right !== 'potentialAgent');
    },
  });
  const { page, world } = client;
  const applicant = () => world.joinApplications.applicants.find(({ id }) => id === 2)!;
  const fill = (name: string, text: string) => current(page).locator(`[name=${name}]`).fill(text);

  await tap(page, '潜在客户');
  await tap(page, /老范家炒货/);
  await fill('corpName', '');
  await tap(page, '保存');
  await toast(page).getByText('请输入企业名称').waitFor();
  await fill('corpName', '老范家炒货总店');
  await fill('define4', 'B');
  world.faults.set(router.HTTP_AGENT_SAVEPOTENTIALAGENT, { silent: true });
  await tap(page, '保存');
  await answer(page, '稍后再试');
  world.faults.clear();
  // Nothing is filled in again: the form has to keep the corrections over the failed attempt.
  await tap(page, '保存');
  await toast(page).getByText('保存成功！').waitFor();
  await tap(page, /老范家炒货总店/);
  expect(applicant()).toMatchObject({
    countryCode: '86',
    registerArea: '安吉县',
    potentialAgentDefine: { define4: 'B' },
  });

  // This change is not saved by hand before 核准, yet it has to reach the new customer's fullName.
  // Going back then leaves the application undecided, with status 0.
  await fill('contact', '范大军');
  await tap(page, '核准');
  await current(page).getByText('核准客户').waitFor();
  await expect.poll(() => current(page).locator('[name=fullName]').inputValue()).toBe('范大军');
  await tap(page, '返回');
  await current(page).getByText('范大军').waitFor();
  expect(applicant().status).toBe(0);
});
