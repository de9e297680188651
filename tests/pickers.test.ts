/*
 * Plays a user who opens pickers from a page and checks what each picker hands back. openOpener
 * logs a user in, opens the opener page and fills the shared `client`, so it must run before pick,
 * taps or search, which read that variable. pick starts an opener function inside the page, waits
 * until another page lies on top, lets the test tap there and then awaits the answer. Answers are
 * compared as plain data, and a picker left without a choice answers undefined.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { router } from '../app/router';
import { type Client, current, inClient, open, openClient, tap, toast } from './client';
import type { Openers } from './pages/OpenerController';

type Result = Record<string, unknown>;

let client: Client;

/** Opens the page from which the pickers are opened. */
async function openOpener(user: string) {
  client = await openClient({ user });
  await open(client.page, 'pages/opener.html');
  await client.page.locator('.page-current[data-page=opener]').waitFor();
}

/**
 * Gives types to two globals of the opener page: `openers` holds the functions that start a
 * picker, and the last entry of `returned` tells what the picker before handed back.
 */
type OpenerWindow = Window & { openers: Openers; returned: Result[] };

/** Opens a picker, lets the user act on it and answers with what its opener got. */
async function pick<Name extends keyof Openers>(
  opener: Name,
  given: Parameters<Openers[Name]>,
  act: () => Promise<unknown>,
): Promise<unknown> {
  const { page } = client;
  // Not awaited here: the promise settles only once the picker is done, and `act` is what gets it
  // done. Awaiting it at this point would block for good.
  const result = page.evaluate(
    ([name, values]) => {
      const { openers } = window as unknown as OpenerWindow;
      // This body runs in the browser and sees nothing of the test's scope, so name and arguments
      // travel as the second parameter of evaluate.
      return (openers[name] as (...args: unknown[]) => Promise<unknown>)(...values);
    },
    [opener, given as unknown[]] as const,
  );
  // A picker that cannot be used leaves at once.
  await Promise.race([page.locator('.page-current:not([data-page=opener])').waitFor(), result]);
  await act();
  return result;
}

/**
 * Returns a function instead of tapping at once, because the table of cases is built before
 * beforeEach has opened a client. The names are tapped strictly one after the other, as a later
 * one may appear only after the tap before it.
 */
const taps =
  (...names: (string | RegExp)[]) =>
  async () => {
    for (const name of names) await tap(client.page, name);
  };
/**
 * fill replaces the whole text, so a second search does not add to the first and an empty string
 * ends the search.
 */
const search = (text: string) => current(client.page).getByPlaceholder('搜索').fill(text);

describe('a manager', () => {
  beforeEach(() => openOpener('manager'));

  // Per opener: its arguments, the names to tap in order, and the fields that the answer must at
  // least have. The mapped type ties the arguments to the opener of the same name.
  const cases: { [Name in keyof Openers]?: [Parameters<Openers[Name]>, (string | RegExp)[], Result] } = {
    chooseOption: [['payway'], ['在线支付'], { type: 'payway', code: 'ONLINE', text: '在线支付' }],
    chooseCustomer: [[], ['阿强小店'], { name: '阿强小店' }],
    chooseBillCustomer: [[], [/阿强小店/], { cName: '阿强小店' }],
    chooseSalesman: [[], [/林晓燕/], { fullName: '林晓燕' }],
    chooseRegion: [
      [],
      ['江苏省', '浙江省', '绍兴市', '柯桥区'],
      { name: '浙江省 绍兴市 柯桥区 ', code: 330402, country: '中国' },
    ],
    chooseNodes: [
      ['agentType', { key: 'kind', singleSelection: undefined }],
      ['餐饮渠道', '火锅店'],
      { key: 'kind', name: '火锅店', code: '0302' },
    ],
  };

  test.each(Object.entries(cases))('gets with %s what he taps', async (opener, [given, names, result]) => {
    expect(await pick(opener as keyof Openers, given as never, taps(...names))).toMatchObject(result);
  });

  test('gets a city that has no counties', async () => {
    // Two taps are enough here, where the region in the table above takes more. The third name is
    // still present, as an empty string, so the answer keeps its three places.
    const region = await pick('chooseRegion', [], taps('广东省', '东莞市'));
    expect(region).toMatchObject({ names: ['广东省', '东莞市', ''], code: 440200 });
  });

  test('gets nothing when he leaves a picker another way', async () => {
    const { page } = client;
    expect(await pick('chooseOption', ['stocks'], taps('返回'))).toBeUndefined();
    // The promise gives undefined, yet the record of the return holds `from`, so the opener can
    // tell which picker was left.
    expect(await page.evaluate(() => (window as unknown as OpenerWindow).returned.at(-1))).toEqual({
      from: 'newAgentOptions',
    });
    // Leaves without going back: the opener page is opened afresh over the picker, and the promise
    // that waits must settle all the same.
    const replace = () => inClient(page, ({ myApp }) => myApp.open('pages/opener.html', {}, { alone: true }));
    expect(await pick('chooseRegion', [], replace)).toBeUndefined();
    const changeTab = () => page.evaluate(() => document.getElementById('view-3')!.dispatchEvent(new Event('show')));
    expect(await pick('chooseNodes', ['agentType'], changeTab)).toBeUndefined();
  });

  test('gets one answer however often he taps', async () => {
    // Both pickers are started in one go, before a tap can reach either. Results keep the order of
    // the calls: the first call ends with undefined and the second gets the customer.
    const twice = client.page.evaluate(() => {
      const { openers } = window as unknown as OpenerWindow;
      return Promise.all([openers.chooseCustomer(), openers.chooseCustomer()]);
    });
    await current(client.page).getByRole('button', { name: '阿强小店' }).dblclick();
    expect(await twice).toEqual([undefined, expect.objectContaining({ name: '阿强小店' })]);
    // The second click of the double click must not lead beyond the opener.
    await client.page.locator('.page-current[data-page=opener]').waitFor();
  });

  test('ticks several, also over a search', async () => {
    // 601 and 602 are ticked at the start. Tapping 杭州下沙中心仓, which is 601, takes its tick away, and
    // 自提点 adds 603, which leaves '602,603'. The tick on 602 survives although the search hides its
    // row.
    const result = await pick('chooseOptions', ['stocks', { current: '601,602' }], async () => {
      await tap(client.page, '杭州下沙中心仓');
      await search('自提点');
      // A lone bracket would be a broken regular expression, and the name contains the full-width
      // （, so this text must be taken literally and still match across widths.
      await search('(');
      await expect
        .poll(() => current(client.page).locator('.cell').allInnerTexts())
        .toEqual(['绍兴柯桥前置仓（24小时自提点）']);
      await taps(/自提点/, '确定')();
    });
    expect(result).toMatchObject({ id: '602,603', multi: true, data: [{ code: 'CK02' }, { code: 'CK03' }] });
  });

  test('finds the way to a node of a tree and sees what he has ticked beside its root', async () => {
    const query = { singleSelection: false, selected: { id: '314' } };
    const cells = () => current(client.page).locator('.tree .cell-text').allInnerTexts();
    const result = await pick('chooseNodes', ['agentType', query], async () => {
      await current(client.page).getByText('流通渠道').waitFor();
      expect(await cells()).toEqual(['无', '流通渠道', '商超渠道', '餐饮渠道', '团购客户']);
      await search('社区');
      // Only the last name contains 社区; the two before it are its ancestors, kept so that the way
      // to the node stays visible.
      expect(await cells()).toEqual(['流通渠道', '便利店', '社区便利店']);
      await tap(client.page, '社区便利店');
      await search('');
      // The node ticked now stands beside 流通渠道 and the one given as 314 beside 餐饮渠道; 商超渠道 between
      // them has an empty summary. Clearing the search first brings the roots back.
      await expect
        .poll(() => current(client.page).locator('.tree-summary').allInnerTexts())
        .toEqual(['社区便利店', '', '火锅店']);
      await tap(client.page, '确定');
    });
    expect(result).toMatchObject({ name: '社区便利店,火锅店', id: '306,314' });
  });

  test('is told of a list that does not come, and may try again', async () => {
    client.world.faults.set(router.HTTP_AGENT_AGENTS, { answer: { code: 999, message: '客户服务繁忙' } });
    const result = await pick('chooseCustomer', [], async () => {
      await toast(client.page).getByText('客户服务繁忙').waitFor();
      // The fault has to go before 重新加载 is tapped, or the second attempt would fail like the
      // first.
      client.world.faults.clear();
      await taps('重新加载', '阿强小店')();
    });
    expect(result).toMatchObject({ name: '阿强小店' });
  });

  test('is told of a tree that does not come, and leaves it without a choice', async () => {
    client.world.faults.set(router.HTTP_PRODUCT_GETCLASSES, { answer: { code: 999, message: '分类服务繁忙' } });
    const leave = async () => {
      await toast(client.page).getByText('分类服务繁忙').waitFor();
      await current(client.page).getByText('重新加载').waitFor();
      await tap(client.page, '返回');
    };
    // A failed load does not reject the promise; going back from it counts as leaving without a
    // choice.
    expect(await pick('chooseNodes', ['productClass'], leave)).toBeUndefined();
  });
});

test('a dealer chooses among his own contacts, the default one first, and a warehouse for a line', async () => {
  await openOpener('chain');
  const contact = await pick('chooseContact', [], async () => {
    const rows = current(client.page).locator('.cell');
    await rows.first().getByText('默认').waitFor();
    // A search without a match shows its message first, and the next search must bring rows back
    // from that empty state.
    await search('采购');
    await current(client.page).getByText('没有找到相关信息').waitFor();
    await search('王');
    await tap(client.page, /王芳/);
  });
  expect(contact).toMatchObject({ fullName: '王芳' });

  // The line starts with stock 602 and comes back with 601 under the same idKey, by which the
  // answer can be matched to its line.
  const line = { idKey: 'line', stockId: 602 };
  const query = { orderInfo: line, iSkuId: 10101, iAgentId: 2003 };
  const result = await pick('ask', ['pages/selectStock.html', query], taps(/下沙/));
  expect(result).toMatchObject({ stock: { idKey: 'line', stockId: 601, stockName: '杭州下沙中心仓' } });
});

test('a list from any endpoint hands back the first row tapped', async () => {
  await openOpener('dealer');
  const countries = {
    pageTitle: '国家',
    serverUrl: 'm/archives/system/mobilecountry?isChange=1',
    fieldName: 'viewName',
    selectValue: 2,
  };
  // 中国香港 is shown as pressed because selectValue is 2. Two rows are then tapped in a row, and the
  // answer stays with the first, value 3, whatever the second tap does.
  const chosen = await pick('chooseEntry', [countries], async () => {
    await current(client.page).locator('[aria-pressed=true]', { hasText: '中国香港' }).waitFor();
    await taps('中国台湾', 'Indonesia')();
  });
  expect(chosen).toMatchObject({ value: '3', name: '中国台湾' });

  // A user who leaves it before the choice is handed back stays on the page below.
  await client.page.emulateMedia({ reducedMotion: 'no-preference' });
  const leaveAtOnce = async () => {
    await tap(client.page, '中国台湾');
    // Long enough for the tap to count, short enough that the choice has not been handed back yet.
    await client.page.waitForTimeout(250);
    await tap(client.page, '返回');
  };
  expect(await pick('chooseEntry', [countries], leaveAtOnce)).toBeUndefined();
  // Gives a late hand-back time to happen. If it still went back a page, the opener would be gone
  // in the next check.
  await client.page.waitForTimeout(700);
  await client.page.locator('.page-current[data-page=opener]').waitFor();
});
