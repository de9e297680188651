import { beforeEach, describe, expect, test } from 'vitest';
import { router } from '../app/router';
import { type Client, type ClientWindow, current, inClient, openClient, toast } from './client';

type Result = Record<string, unknown>;

let client: Client;

/** Opens a page that only notes what comes back to it. */
async function openOpener(user: string) {
  client = await openClient({ user });
  const { page } = client;
  const markup = '<div class="page" data-page="opener" data-controller="Opener"></div>';
  await page.route('**/pages/opener.html', (route) => route.fulfill({ body: markup }));
  await inClient(page, (window) => {
    const returned: Result[] = [];
    class Opener {
      afterFromPageBack({ fromPage, query }: { fromPage: { name: string }; query: Result }) {
        returned.push({ from: fromPage.name, ...query });
      }
    }
    window.DovrikApp.pages.Opener = Opener as never;
    Object.assign(window, { returned });
    return window.myApp.open('pages/opener.html');
  });
  await page.locator('.page-current[data-page=opener]').waitFor();
}

/** Opens a picker, lets the user act on it and answers with what the opener got. */
async function pick(url: string, query: object, act: () => Promise<unknown>): Promise<Result> {
  const { page } = client;
  await inClient(
    page,
    (window, [address, handedOver]) => {
      (window as ClientWindow & { returned: Result[] }).returned.length = 0;
      return window.myApp.open(address, handedOver);
    },
    [url, query] as const,
  );
  await act();
  await page.locator('.page-current[data-page=opener]').waitFor();
  return inClient(page, (window) => (window as ClientWindow & { returned: Result[] }).returned[0]!);
}

const tap =
  (...names: (string | RegExp)[]) =>
  async () => {
    for (const name of names) await current(client.page).getByRole('button', { name }).click();
  };
const search = (text: string) => current(client.page).getByPlaceholder('搜索').fill(text);

describe('a manager', () => {
  beforeEach(() => openOpener('manager'));

  test.each<[string, object, (string | RegExp)[], Result]>([
    ['newAgentOptions.html?type=payway', {}, ['在线支付'], { type: 'payway', code: 'ONLINE', text: '在线支付' }],
    ['selectClients.html', { container: 'field' }, ['阿强小店'], { client: { name: '阿强小店' }, container: 'field' }],
    [
      'selectSalesman.html',
      { container: 'field' },
      [/林晓燕/],
      { contact: { fullName: '林晓燕' }, container: 'field' },
    ],
    [
      'selectAddress.html',
      { container: 'field' },
      ['江苏省', '浙江省', '绍兴市', '柯桥区'],
      { container: 'field', name: '浙江省 绍兴市 柯桥区 ', code: 330402, country: '中国' },
    ],
    [
      'tree.html',
      { type: 'agentType', key: 'kind' },
      ['餐饮渠道', '火锅店'],
      { key: 'kind', name: '火锅店', code: '0302' },
    ],
    ['tree.html', { type: 'agentType' }, ['无'], { id: 'NaN', name: '' }],
  ])('gets from %s %j what he taps', async (url, query, names, result) => {
    expect(await pick(`corpPages/${url}`, query, tap(...names))).toMatchObject(result);
  });

  test('gets nothing when he goes back', async () => {
    const leave = tap('返回');
    for (const url of ['newAgentOptions.html?type=stocks', 'tree.html?type=agentType', 'selectAddress.html']) {
      const { from, ...result } = await pick(`corpPages/${url}`, {}, leave);
      expect(result).toEqual({});
    }
  });

  test('ticks several, also over a search', async () => {
    const query = { mulit: true, selectValue: { id: '601,602' } };
    const result = await pick('corpPages/newAgentOptions.html?type=stocks', query, async () => {
      await tap('杭州下沙中心仓')();
      await search('自提点');
      await search('(');
      expect(await current(client.page).locator('.cell').allInnerTexts()).toEqual(['绍兴柯桥前置仓（24小时自提点）']);
      await tap(/自提点/, '确定')();
    });
    expect(result).toMatchObject({ id: '602,603', multi: true, data: [{ code: 'CK02' }, { code: 'CK03' }] });
  });

  test('finds the way to a node of a tree and sees what he has ticked beside its root', async () => {
    const query = { type: 'agentType', singleSelection: false, selected: { id: '314' } };
    const cells = () => current(client.page).locator('.tree .cell-text').allInnerTexts();
    const result = await pick('corpPages/tree.html', query, async () => {
      await current(client.page).getByText('流通渠道').waitFor();
      expect(await cells()).toEqual(['无', '流通渠道', '商超渠道', '餐饮渠道', '团购客户']);
      await search('社区');
      expect(await cells()).toEqual(['流通渠道', '便利店', '社区便利店']);
      await tap('社区便利店')();
      await search('');
      expect(await current(client.page).locator('.tree-summary').allInnerTexts()).toEqual(['社区便利店', '', '火锅店']);
      await tap('确定')();
    });
    expect(result).toMatchObject({ name: '社区便利店,火锅店', id: '306,314' });
  });

  test('is told of a list that does not come, and may try again', async () => {
    client.world.faults.set(router.HTTP_AGENT_AGENTS, { answer: { code: 999, message: '客户服务繁忙' } });
    const result = await pick('corpPages/selectClients.html', {}, async () => {
      await toast(client.page).getByText('客户服务繁忙').waitFor();
      client.world.faults.clear();
      await tap('重新加载', '阿强小店')();
    });
    expect(result).toMatchObject({ client: { name: '阿强小店' } });
  });

  test('leaves a tree that does not come', async () => {
    client.world.faults.set(router.HTTP_PRODUCT_GETCLASSES, { answer: { code: 999, message: '分类服务繁忙' } });
    const { from, ...result } = await pick('corpPages/tree.html', { type: 'productClass' }, () =>
      toast(client.page).getByText('分类服务繁忙').waitFor(),
    );
    expect(result).toEqual({});
  });
});

test('a dealer chooses among his own contacts, the default one first, and a warehouse for a line', async () => {
  await openOpener('chain');
  const contact = await pick('pages/selectContacts.html', {}, async () => {
    const rows = current(client.page).locator('.cell');
    await rows.first().getByText('默认').waitFor();
    await search('采购');
    await current(client.page).getByText('没有找到相关信息').waitFor();
    await search('王');
    await tap(/王芳/)();
  });
  expect(contact).toMatchObject({ contact: { fullName: '王芳' } });

  const orderInfo = { idKey: 'line', stockId: 602 };
  const stock = await pick('pages/selectStock.html?iSkuId=10101&iAgentId=2003', { orderInfo }, tap(/下沙/));
  expect(stock).toMatchObject({ stock: { idKey: 'line', stockId: 601, stockName: '杭州下沙中心仓' } });
});
