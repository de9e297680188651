/*
 * Drives the client in a browser page and checks what its form screens hand back to the page that
 * opened them, along with a month picker and the places where the tenant's own fields are read.
 * `openClient` supplies the `page` together with a `world`, whose records, options and faults the
 * tests change directly, before the client starts through `prepare` or later in between. Form
 * tests go through `openFrom`, which opens a screen and leaves a hook on the opener; `handedBack`
 * then waits for what that hook has stored on the browser's window. One stored result exists at a
 * time, and each `openFrom` discards the one before.
 */
import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { archive, type FieldDefinition } from '../records/defines';
import type { World } from '../server/world';
import { answer, type Client, current, join, open, openClient, tap, toast } from './client';

/**
 * What the hook in `openFrom` keeps of a return. It has to survive the trip out of the browser as
 * plain data, so the container element is reduced to a yes or no there.
 */
interface HandedBack {
  from?: string;
  query: Record<string, unknown>;
  /** The opener's own element came back. */
  sameContainer: boolean;
}

/**
 * The globals that the callbacks run in the browser rely on. `handedBack` belongs to these tests
 * and is put there by `openFrom`.
 */
type ClientWindow = Window & {
  myApp: { open(url: string, query: object): Promise<boolean> };
  DovrikApp: { pages: Record<string, { prototype: object }> };
  handedBack?: HandedBack;
};

/** Opens a screen from the page on display, as its openers do. */
async function openFrom(page: Page, url: string, query: object) {
  // The callback runs inside the browser and can't see the variables of this function, so address
  // and query travel as its one argument and have to be serialisable. The container is a live
  // element and is therefore looked up on the inside.
  await page.evaluate(
    async ([address, given]) => {
      const client = window as unknown as ClientWindow;
      // The `data-controller` of this element is the key under which its class is found in
      // `DovrikApp.pages` below.
      const opener = document.querySelector<HTMLElement>('.view.tab-active > .page-current')!;
      const container = opener.firstElementChild;
      // Without this, the second `openFrom` of a test would let `handedBack` return the result of
      // the first at once.
      delete client.handedBack;
      // The hook goes on the prototype, so that the opener, which already exists, finds it too. It
      // stays there afterwards, but the next `openFrom` from the same kind of page replaces it
      // with one that knows the new container.
      Object.assign(client.DovrikApp.pages[opener.dataset.controller!]!.prototype, {
        afterFromPageBack({
          fromPage,
          query: result,
        }: {
          fromPage?: { name: string };
          query: Record<string, unknown>;
        }) {
          // Identity of the element can be tested only here in the browser; the rest of the query
          // goes on without it, as plain data.
          const { container: returned, ...rest } = result;
          client.handedBack = { from: fromPage?.name, query: rest, sameContainer: returned === container };
        },
      });
      // Not awaited, so `openFrom` returns while the screen may still be loading, or may never
      // open; what follows must wait for something visible. The container comes last in the spread
      // and wins over one in the given query.
      void client.myApp.open(address as string, { ...(given as object), container });
    },
    [url, query] as const,
  );
}

async function handedBack(page: Page): Promise<HandedBack> {
  // Polls until the hook has stored a result, and fails by timeout if the screen never returns to
  // its opener.
  const result = await page.waitForFunction(() => (window as unknown as ClientWindow).handedBack);
  return (await result.jsonValue())!;
}

/**
 * The label matches as a part of the field's text, so it must be one that no other field on the
 * screen contains.
 */
const field = (page: Page, label: string) => current(page).locator('.field', { hasText: label });

async function choose(page: Page, label: string, choice: string) {
  await field(page, label).click();
  const wheel = page.locator('.layer.open');
  await wheel.locator('.wheel-item', { hasText: choice }).click();
  // 完成 must not be pressed while the wheel still marks another item, so this waits until the
  // tapped one carries the mark.
  await wheel.locator('.wheel-item.chosen', { hasText: choice }).waitFor();
  await wheel.getByText('完成').click();
}

/**
 * Switches on the options in place. It takes just the `world`, so that it can be called in
 * `prepare`, before there is a page.
 */
const allOptions = ({ world }: Pick<Client, 'world'>) =>
  Object.assign(world.tenant.options, { OPENSTOCK: true, SETTINGTRANSACTIONTYPES: true, PRODUCTREADYDATE: true });

/** Makes the user fill in some of the tenant's own fields. */
const demand = ({ documents }: World, names: string[]) => {
  // `flat` copies the lists but not the definitions in them, so the change reaches the stored
  // ones. A name that occurs in several archives becomes required in all of them.
  for (const field of Object.values(documents.definitions).flat()) {
    if (names.includes(field.name)) field.requiredType = 1;
  }
};

test('a dealer fills in the fields of an order', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: (given) => demand(given, ['define1', 'define2']),
  });
  // `define4` goes in as the number 8 and comes back as the text '8'; `define30` isn't touched by
  // the test and has to come back as it was.
  const useDefines = { define4: 8, define30: '原有的值' };
  await openFrom(page, 'pages/useDefines.html?archiveType=1&orderType=order', { useDefines, type: 'order' });

  await tap(page, '确定');
  await toast(page).getByText('请输入必输项！').waitFor();
  // Two fields were made required in `prepare` and both are still empty. The counts here don't
  // wait by themselves; the toast before them shows that the form is there.
  expect(await current(page).locator('.field.missing').allInnerTexts()).toHaveLength(2);
  expect(await current(page).getByText('内部审批意见').count()).toBe(0);

  // The text has 21 characters. The field keeps the first 20, so the result below ends in 加 and
  // has lost 急.
  await field(page, '客户采购单号').locator('input, textarea').fill('CG-2026-1208-00001-加急');
  await toast(page).getByText('字符长度不能超过20').waitFor();
  await field(page, '期望送达日期').locator('input').fill('2026-12-28');
  // The wheel shows the code [02] in front of the name, but the value handed back is the name
  // alone.
  await choose(page, '运输方式', '[02]物流专线（到站自提）');
  // Comes back as '1.25': the unit is dropped, and of the three decimals two remain.
  await field(page, '预估体积').locator('input').fill('1.255立方');
  // The file is made in memory. Its name has to appear in the field before the form is confirmed,
  // because `define7` is expected to hold the address of the stored upload.
  await field(page, '采购合同')
    .locator('input')
    .setInputFiles({ name: '年度合同.pdf', mimeType: 'application/pdf', buffer: Buffer.from('合同') });
  await field(page, '采购合同').getByText('年度合同.pdf').waitFor();
  // Two clicks in quick succession must still give the one complete result checked below.
  await current(page).getByText('确定').dblclick();

  // The first key of the uploads is this test's own file as long as nothing was uploaded before
  // it.
  const address = `/files/${[...world.files.uploads.keys()][0]}`;
  // An exact comparison: fields left empty come back as '', and nothing else of the opening query,
  // such as `type`, may turn up. `define10` has a value that the test never entered, so the screen
  // supplies it.
  expect(await handedBack(page)).toEqual({
    from: 'useDefines',
    sameContainer: true,
    query: {
      archiveType: '1',
      isChangeNum: true,
      useDefine: {
        define1: 'CG-2026-1208-00001-加',
        define2: '2026-12-28',
        define3: '物流专线（到站自提）',
        define4: '8',
        define5: '1.25',
        define6: '',
        define7: address,
        define8: '',
        define10: 'A级',
        define30: '原有的值',
      },
    },
  });
});

test('a manager sets a line’s warehouse, organisation, transaction type and send date', async () => {
  const { page } = await openClient({ user: 'platform', prepare: (world) => allOptions({ world }) });
  const useDefines = { idKey: 'a', iSKUId: 101 };
  const order = { iAgentId: 2003, bizId: 11, oOrderDetails: [{ idKey: 'a', salesOrgId: 110 }] };
  const query = { useDefines, order, type: 'order', iSKUId: 101 };
  await openFrom(page, 'pages/useDefines.html?archiveType=2&orderType=order', query);
  // The wheel item goes on with the available quantity in brackets; the name in the result ends
  // before the bracket.
  await choose(page, '选择仓库', '宁波北仑港保税仓[可用:');
  await choose(page, '组织', '杭州总部');
  await choose(page, '交易类型', '团购销售');
  await field(page, '预计发货日期').locator('input').fill('2026-12-28');
  await tap(page, '确定');
  const { query: result } = await handedBack(page);
  // The line came with `salesOrgId` 110, and choosing 杭州总部 turns the organisation into 120. The
  // warehouse's id is given twice, as the text '602' in `stock.id` and in `iStockId`. Keys not
  // listed here are tolerated.
  expect(result).toMatchObject({
    isChangeNum: false,
    useDefine: {
      idKey: 'a',
      stock: { id: '602', name: '宁波北仑港保税仓', stockOrgId: 110 },
      iStockId: '602',
      simpleOrg: { iSaleOrgId: 120, cSaleOrgName: '杭州总部' },
      transaction: { id: 432, name: '团购销售' },
      dSendDate: '2026-12-28',
    },
  });

  const { useDefine } = result as { useDefine: object };
  const address = 'pages/useDefines.html?archiveType=2&orderType=order&readOnly=true';
  // What was handed back serves as input again, this time to be read only.
  await openFrom(page, address, { useDefines: useDefine });
  await field(page, '选择仓库').getByText('宁波北仑港保税仓').waitFor();
  // A page not yet drawn would also count 0, so the warehouse's name is awaited first.
  expect(await current(page).locator('input, textarea, .field button, .bottom-bar').count()).toBe(0);
});

test('choices that come late or not at all do not disturb who does not wait for them', async () => {
  const { page, world } = await openClient({ user: 'platform', prepare: (given) => allOptions({ world: given }) });
  // One list of choices never arrives and the other takes 600 ms, so the user can leave before
  // either is there.
  world.faults.set(router.HTTP_ORDER_GETTRANSACTIONTYPELIST, { silent: true });
  world.faults.set(router.HTTP_ORDER_GETSKUINVENTORIES, { delay: 600 });
  const query = { useDefines: { idKey: 'a', iSKUId: 101 }, order: {}, type: 'order', iSKUId: 101 };
  await openFrom(page, 'pages/useDefines.html?archiveType=2&orderType=order', query);
  await field(page, '选择仓库').click();
  // Listening starts before the screen is left, and the reply is awaited after that, so that it
  // arrives when its screen is no longer the one in use.
  const stocks = page.waitForResponse((response) => response.url().includes('getSkuInventories'));
  // Goes back by the client's own event on the document instead of a tap on the screen.
  await page.evaluate(() => document.dispatchEvent(new Event('backEvent')));
  await handedBack(page);
  await stocks;
  // Once nothing is busy any more, the late reply has had its chance to open a wheel over the
  // opener; none may be there.
  await page.locator('.busy').waitFor({ state: 'detached' });
  expect(await page.locator('.layer').count()).toBe(0);
});

test('an outside page gets the order with what is filled in, and its answer goes back; on a return it is typed', async () => {
  const { page } = await openClient({
    user: 'dealer',
    prepare: ({ documents: { definitions } }) => {
      // The returns get a single field, the same definition of `define8` that the orders have, so
      // a different behaviour below comes from the kind of document.
      definitions[archive.returnHeader] = definitions[archive.orderHeader]!.filter(({ name }) => name === 'define8');
    },
  });
  // The first line has no `idKey` and must get one; the second must keep its 'b'.
  const order = { cOrderNo: 'X1', oOrderDetails: [{ iSKUId: 1 }, { iSKUId: 2, idKey: 'b' }] };
  const query = { useDefines: { define1: 'CG-1' }, order, type: 'order' };
  await openFrom(page, 'pages/useDefines.html?archiveType=1&orderType=order', query);
  await field(page, '报名促销活动').click();
  // The tap inside the frame ends the screen by itself, without 确定.
  await page.frameLocator('#popup-frame').getByText('年货节满赠').click();
  const { query: result } = await handedBack(page);
  // Here the whole order comes back instead of a `useDefine`, with `isOutUrl` set. `define1`,
  // which was given in `useDefines`, is now part of `oOrderDefine` next to the answer from
  // outside.
  expect(result).toEqual({
    archiveType: '1',
    isOutUrl: true,
    order: {
      cOrderNo: 'X1',
      oOrderDefine: expect.objectContaining({ define1: 'CG-1', define8: '年货节满赠' }),
      oOrderDetails: [
        { iSKUId: 1, idKey: expect.any(String) },
        { iSKUId: 2, idKey: 'b' },
      ],
    },
  });

  await openFrom(page, 'pages/useDefines.html?archiveType=8', { useDefines: {}, order: {}, type: 'saleReturn' });
  await field(page, '报名促销活动').locator('textarea').fill('年货节满赠');
  await tap(page, '确定');
  expect((await handedBack(page)).query).toMatchObject({ useDefine: { define8: '年货节满赠' } });
});

test('without its definitions the screen stays closed and the user is told', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  world.faults.set(router.HTTP_ORDER_GETDEFINES, { answer: { code: 999, message: '服务繁忙' } });
  await openFrom(page, 'pages/useDefines.html?archiveType=1', {});
  await toast(page).getByText('服务繁忙').waitFor();
  // Looks at the whole page, not just the current one, so a screen left half open behind another
  // would be found too.
  expect(await page.getByText('单据扩展项').count()).toBe(0);
});

test('remarks of at most 255 characters are written line by line, and read on the document', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  // The first remark is over the limit from the start, with 260 characters, and is refused on
  // saving although nobody has typed. The second is null and has to come back as ''.
  const lines = [
    { cProductName: '冷萃乌龙茶', iSKUId: 1, idKey: 'a', cMemo: '货'.repeat(260) },
    { cProductName: '手剥山核桃', iSKUId: 2, idKey: 'b', cMemo: null },
  ];
  await openFrom(page, 'pages/addRemarks.html', { orderInfo: { oOrderDetails: lines } });
  await tap(page, '保存备注');
  await toast(page).getByText('商品备注不允许超过255字!').waitFor();
  // Typing is handled differently from saving: of 256 characters 255 stay, and after that the same
  // button succeeds.
  await current(page).locator('textarea').first().fill('请'.repeat(256));
  await toast(page).getByText('最多只能输入255个字').waitFor();
  await tap(page, '保存备注');
  // `from` is the name of the screen's class, not of its address: addRemarks.html reports
  // `viewRemarks`. The product ids 1 and 2 come back as text.
  expect(await handedBack(page)).toMatchObject({
    from: 'viewRemarks',
    query: {
      remark: [
        { val: '请'.repeat(255), skuid: '1', idKey: 'a' },
        { val: '', skuid: '2', idKey: 'b' },
      ],
    },
  });

  // Without an answer the page has to offer a new attempt, which succeeds as soon as the fault is
  // cleared.
  world.faults.set(router.HTTP_DELIVERY_LOAD, { silent: true });
  await openFrom(page, 'pages/viewRemarks.html', { cDeliveryNo: 'FHDD-2001-0001' });
  await answer(page, '知道了');
  world.faults.clear();
  await tap(page, '重新加载');
  await current(page).getByText('已换成本月批次').waitFor();
  expect(await current(page).locator('textarea, .bottom-bar').count()).toBe(0);
});

test('an address needs a mobile number, and comes back with its six fields', async () => {
  const { page, world } = await openClient({ user: 'dealer' });
  const address = { cReceiver: '周雨桐', cReceiveAddress: '绍兴市 柯桥区', cCity: '绍兴市' };
  // Until the countries are there, nobody knows which one is meant.
  world.faults.set(router.HTTP_BASE_GETMOBILECOUNTRY, { silent: true });
  await openFrom(page, 'pages/addressEdit.html', { address, countryCode: 2 });
  await answer(page, '知道了');
  // Without the countries there is nothing to save with, so the button must be missing, not merely
  // fail.
  expect(await current(page).getByText('保存').count()).toBe(0);
  world.faults.clear();
  await tap(page, '重新加载');
  await tap(page, '保存');
  await toast(page).getByText('请输入电话号码').waitFor();
  await current(page).getByPlaceholder('请输入手机号码').fill('61234567');
  await tap(page, '保存');
  // The country goes in as 2 and comes out as '+852', which takes the list of countries. `cCity`
  // was given but is not among the six fields, while the two that were not given come back as ''.
  expect(await handedBack(page)).toEqual({
    from: 'addressEditPage',
    sameContainer: true,
    query: {
      address: {
        cReceiver: '周雨桐',
        countryCode: '+852',
        cReceiveMobile: '61234567',
        cReceiveAddress: '绍兴市 柯桥区',
        cReceiveZipCode: '',
        cRegion: '',
      },
    },
  });
});

test('a range of months follows the taps into its field, and counts once however it closes', async () => {
  const { page } = await openClient({ user: 'dealer' });
  const entry = 'services/ui/monthRange.ts';
  // Bundled in memory as a script that puts the module's exports on the global `ui`, so the picker
  // can be tried alone, without a screen that uses it.
  const script = await build({ entryPoints: [entry], bundle: true, format: 'iife', globalName: 'ui', write: false });
  await page.addScriptTag({ content: script.outputFiles[0]!.text });
  await page.evaluate(() => {
    const { ui } = window as unknown as { ui: typeof import('../services/ui/monthRange') };
    const input = document.createElement('input');
    input.id = 'months';
    document.querySelector('.page-current .page-content')!.prepend(input);
    // The array is shared with the window, so later calls of `onClose` can be read from outside.
    // Each value is copied, and a later change to the object can't alter an entry already there.
    const chosen: object[] = [];
    Object.assign(window, { chosen });
    ui.monthSelect({
      input,
      value: { year: 2026, startMonth: 3, endMonth: 3 },
      onClose: (value) => chosen.push({ ...value }),
    });
  });
  // Anchored on both ends, because a plain text match for 2月 would also find 12月.
  const month = (name: string) => page.locator('.month', { hasText: new RegExp(`^\\s*${name}\\s*$`) });
  const text = () => page.inputValue('#months');
  await page.click('#months');
  await month('8月').click();
  expect(await page.locator('.month.start').count()).toBe(0);
  // The later tap is on the earlier month, and the field still runs from 02 to 05, which makes 4
  // months with both ends counted.
  await month('5月').click();
  await month('2月').click();
  expect(await text()).toBe('2026-02~2026-05');
  await page.getByText('（共4个月）').waitFor();
  // Moves the range by a year and leaves its months alone. The tap beside the panel then closes it
  // and keeps this range.
  await page.getByLabel('下一年').click();
  await page.locator('.layer-backdrop').click({ position: { x: 100, y: 100 } });
  expect(await text()).toBe('2027-02~2027-05');
  // The old picker must be gone before the next opens, or its months would be matched as well.
  await page.locator('.month-range').waitFor({ state: 'detached' });
  await page.click('#months');
  await month('11月').click();
  await page.getByText('确定', { exact: true }).click();
  expect(await text()).toBe('2027-11~2027-11');
  // One entry for each closing, the first by the backdrop and the second by 确定. The single tap on
  // 11月 counts as a range of one month.
  expect(await page.evaluate(() => (window as unknown as { chosen: object[] }).chosen)).toEqual([
    { year: 2027, startMonth: 2, endMonth: 5 },
    { year: 2027, startMonth: 11, endMonth: 11 },
  ]);
});

test('who reads a line finds its warehouse behind it; where there is nothing, no way leads there', async () => {
  const client = await openClient({
    user: 'dealer',
    prepare: (world) => {
      const { definitions } = world.documents;
      world.tenant.options.OPENSTOCK = true;
      // What is left is for managers.
      definitions[archive.returnLine] = [{ ...definitions[archive.returnLine]![0]!, enableType: 2 }];
      // Each line of the orders and deliveries gets this warehouse, while the lines of the returns
      // get a transaction type, which the manager's part of the test looks for.
      const stored = { iStockId: 601, oStock: { id: 601, cName: '下沙仓' } };
      for (const { oOrderDetails } of world.orders) for (const line of oOrderDetails) Object.assign(line, stored);
      for (const { oDeliveryDetails } of world.deliveries) {
        for (const line of oDeliveryDetails) Object.assign(line, stored);
      }
      for (const { oSaleReturnDetails } of world.returns) {
        for (const line of oSaleReturnDetails) Object.assign(line, { oTransactionType: { cName: '普通销售' } });
      }
    },
  });
  const { page, world } = client;
  for (const address of ['orderDetail.html?oid=XSDD-2001-0002', 'deliveryInfo.html?oid=FHDD-2001-0003']) {
    await open(page, `pages/${address}`);
    await current(page).locator('.line-defines', { hasText: '下沙仓' }).first().click();
    await field(page, '选择仓库').getByText('下沙仓').waitFor();
  }
  await open(page, 'pages/newReturnOrder.html?type=add&oid=XSDD-2001-0001');
  await current(page).getByText('下沙仓').first().waitFor();
  // The warehouse is readable on the line itself. The one definition left for return lines isn't
  // meant for a dealer, so there must be no link to more.
  expect(await current(page).getByText('更多').count()).toBe(0);
  await open(page, 'pages/useDefines.html?archiveType=9', { useDefines: { stock: { id: 601, name: '下沙仓' } } });
  await field(page, '选择仓库').getByText('下沙仓').waitFor();

  // Emptied before the manager joins, so that his client can't have read the old list.
  world.documents.definitions[archive.returnLine] = [];
  const manager = await join(client, 'manager');
  await open(manager, 'pages/orderCancelInfo.html?oid=THD-2001-0004&fromCorp=true');
  const line = current(manager).locator('.line-entry').first();
  await line.getByText('普通销售').waitFor();
  expect(await line.getByText('更多').count()).toBe(0);
});

test('a file in a field of the tenant’s own opens by its name, wherever it is read, also above another one', async () => {
  const file = '采购合同.pdf';
  // The second file name is long, to press on the layout, and no such file is stored; the links
  // followed below are those of the first.
  const values = {
    define70: `/files/${file}`,
    define71: '/files/2026年第三季度城东冷链仓送货单（客户已签收盖章）.pdf',
  };
  const { page } = await openClient({
    user: 'manager',
    prepare: (world) => {
      const { documents, files, orders, deliveries, returns, payments, customerRecords } = world;
      const contract = documents.definitions[archive.orderHeader]!.find(({ name }) => name === 'define7')!;
      const definition = { ...contract, name: 'define70', fieldName: 'define70', showCaption: '合同', isFoot: true };
      const ofApplicants: FieldDefinition[] = world.joinApplications.fields.yuanhe!;
      // A set, because the same array may be registered under more than one key and would then get
      // the two fields twice.
      const lists = new Set([...Object.values(documents.definitions), ofApplicants]);
      const next = { ...definition, name: 'define71', fieldName: 'define71', showCaption: '送货单' };
      for (const fields of lists) fields.push(definition, next);
      // Stored as plain text despite its name, so the browser can show the words that the test
      // looks for in the frame.
      files.uploads.set(file, new File(['一式两份'], file, { type: 'text/plain' }));
      for (const order of orders) {
        order.oOrderDefine = values;
        for (const line of order.oOrderDetails) line.oOrderDetailDefine = values;
      }
      for (const delivery of deliveries) {
        delivery.oDeliveryDefine = values;
        for (const line of delivery.oDeliveryDetails) line.oDeliveryDetailDefine = values;
      }
      for (const one of returns) one.saleReturnDefine = values;
      for (const voucher of payments.vouchers) voucher.oPaymentDefine = values;
      for (const record of Object.values(customerRecords)) record.agentDefine = values;
      world.joinApplications.applicants[0]!.potentialAgentDefine = values;
    },
  });
  const links = () => current(page).locator('.text-link', { hasText: file });
  const read = async (address: string, count: number, unfold = false) => {
    // The promise of `open` is returned to the outside, so this waits until the client has
    // finished opening.
    await page.evaluate((to) => (window as unknown as ClientWindow).myApp.open(to, {}), address);
    if (unfold) await tap(page, '展开更多');
    await expect.poll(() => links().count(), { message: address }).toBe(count);
    for (const link of await links().all()) {
      // Mouse clicks go to coordinates of the visible window and don't scroll, so the link must be
      // in view before its box is measured.
      await link.scrollIntoViewIfNeeded();
      const { x, y, width, height } = (await link.boundingBox())!;
      // A finger may be a little too low.
      await page.mouse.click(x + width / 2, y + height / 2 + 18);
      await answer(page, '尝试打开');
      await page.frameLocator('#popup-frame').getByText('一式两份').waitFor();
      // The viewer has to be closed before the next link can be tapped.
      await page.getByLabel('关闭').click();
    }
  };
  // Reads the same file again through the fields of a line, where it must occur once, and returns
  // to the document for whatever follows.
  const readLine = async () => {
    await current(page).locator('.line-defines', { hasText: file }).first().click();
    await current(page).getByText('单据扩展项').waitFor();
    await expect.poll(() => links().count()).toBe(1);
    await tap(page, '返回');
  };
  await read('pages/orderDetail.html?oid=XSDD-2001-0003', 2, true);
  const title = current(page).locator('.order-total dt').getByText('送货单');
  // Next to the long file name the caption must not be squeezed into several lines; a height under
  // 30 pixels stands for one.
  expect((await title.boundingBox())!.height).toBeLessThan(30);
  await readLine();
  await read('pages/deliveryInfo.html?oid=FHDD-2001-0001', 1);
  await readLine();
  await read('pages/orderCancelInfo.html?oid=THD-2001-0004&fromCorp=true', 2, true);
  await read('pages/orderStatus-pay.html?cPayNo=SK-2001-0011&fromCorp=true', 1);
  await read('corpPages/customerDetail.html?id=20010&isDirect=true', 1);
  await read('pages/editPotentialAgent.html?id=1', 1);
});
