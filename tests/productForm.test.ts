/*
 * Drives the manager's product editor, its sub-pages and the tree of product classes in a browser,
 * and compares the outcome with `world`, the state on the server side that a test can read and
 * change. Helpers find a field of the current page by its exact label, fill it, or open its picker
 * and tap rows. Within a test the steps lean on one another: a template has to be chosen before
 * its parameter can be typed, and a fault set in `world.faults` stays in force until it is cleared
 * or replaced. Numbers, pictures and texts entered early are checked again much later, so steps
 * cannot be moved freely.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import {
  agree,
  answer,
  comesToRest,
  current,
  endLogins,
  inClient,
  join,
  logIn,
  loseAnswer,
  open,
  openClient,
  tap,
  toast,
} from './client';

/**
 * The text has to match a label or a shown value exactly. A counter belongs to that text, so
 * waiting for 商品图册(1) also proves that one picture is held.
 */
const field = (page: Page, label: string) =>
  current(page)
    .locator('.field')
    .filter({ has: page.locator('.field-label, .field-value').getByText(label, { exact: true }) });

const type = async (page: Page, label: string, text: string) => {
  await field(page, label).locator('input, textarea').fill(text);
};

/** Opens a picker and taps its rows. */
const choose = async (page: Page, label: string, ...rows: string[]) => {
  // Opening the picker comes first, because the rows are looked for in whatever page is current
  // after it. Rows are tapped in the given order, so a parent class has to precede its child.
  await field(page, label).click();
  // hasText accepts a part of the text: 口味 also fits 口味+规格. The first match wins, so the order of
  // the rows decides between such names.
  for (const row of rows) await current(page).locator('.cell').filter({ hasText: row }).first().click();
};

const takePicture = async (page: Page) => {
  await page.locator('.layer.open').getByText('从相册选择').click();
  await page.getByLabel('album/shop-front.jpg').click();
};

const back = (page: Page) => tap(page, '返回');

/** The server answers these requests of the page before it can draw anything. */
function answerAtOnce(path: string) {
  // This function runs inside the browser through page.evaluate, so it can use its argument and
  // browser globals but nothing else from this module. The former fetch is kept for other
  // addresses.
  const { fetch } = window;
  window.fetch = async (address, init) => {
    // The query is cut off before comparing, since the route may carry one that differs from the
    // request's.
    if (!String(address).includes(path.split('?')[0]!)) return fetch(address, init);
    const request = new XMLHttpRequest();
    // The third argument makes the request synchronous: the script blocks until the answer is
    // there, and the page gets no chance to paint in between.
    request.open(init!.method!, String(address), false);
    for (const [name, value] of new Headers(init!.headers)) request.setRequestHeader(name, value);
    request.send(init!.body as string);
    const reply = JSON.parse(request.responseText);
    // Just ok and json are supplied. A caller that reads the status or the headers of this reply
    // would find undefined.
    return { ok: true, json: async () => reply } as Response;
  };
}

const openForm = (page: Page) => open(page, 'corpPages/addCommodity.html');

test('a manager is told what is missing, and a dealer finds what he publishes', async () => {
  const client = await openClient({ user: 'manager' });
  const { page, world } = client;
  await page.click('[data-view=view-4]');
  await current(page).locator('.product-row').first().waitFor();
  const list = current(page).locator('.page-content');
  // The position tells two returns apart: leaving the form without publishing keeps 300, while
  // publishing brings the list back to 0, where the new product is looked for.
  await list.evaluate((element) => element.scrollTo(0, 300));
  const place = () => list.evaluate(({ scrollTop }) => scrollTop);
  await tap(page, '新增商品');
  await back(page);
  await comesToRest(page);
  expect(await place()).toBe(300);
  await tap(page, '新增商品');
  const publish = current(page).getByText('立即发布');
  // The pairs stand in the order in which the form complains. With the code filled in and the name
  // still empty, the next press has to name the name, so swapping two pairs breaks the loop.
  for (const [missing, fill] of [
    ['商品编码不能为空', () => type(page, '商品编码', '00710')],
    ['商品名称不能为空', () => type(page, '商品名称', '鉴湖桂花米酒 500ml')],
    ['商品分类不能为空', () => choose(page, '商品分类', '酒水饮料', '酱香型')],
    ['计价数量单位不能为空', () => choose(page, '计价数量单位', '公斤')],
  ] as const) {
    await publish.click();
    await toast(page).getByText(missing).waitFor();
    await fill();
  }
  // Three decimals are typed on purpose; the published record is expected to hold 18.56.
  await type(page, '销售价格', '18.555');
  // A template may have no parameters.
  await choose(page, '规格模版', '口味');
  await field(page, '规格模版').getByText('口味', { exact: true }).waitFor();
  // The second choice replaces the first, and it brings the parameter 保质期 that is filled in next.
  await choose(page, '规格模版', '口味+规格');
  await type(page, '保质期', '12个月');
  await choose(page, '辅助商品分类', '粮油调味', '面粉', '大米');
  await tap(page, '确定');
  // What becomes of the number is to be seen before it is published.
  await type(page, '起订量', '2.555');
  // This press sends nothing. It turns 2.555 into 2.56 and says so, which is why newProducts is
  // still empty below; a further press does the sending.
  await publish.click();
  await toast(page).getByText('起订量已改为2.56').waitFor();
  expect(world.newProducts).toEqual([]);

  // The refusal must leave the form filled and usable, because the same form is published after
  // the fault is cleared.
  world.faults.set(router.HTTP_PRODUCT_UPDATEPRODUCT, { answer: { code: 999, message: '商品编码00710已存在' } });
  await publish.click();
  await toast(page).getByText('商品编码00710已存在').waitFor();
  world.faults.clear();
  await page.evaluate(answerAtOnce, router.HTTP_PRODUCT_GETMACORPPRODUCTS);
  // Two quick presses may create one product: toMatchObject also compares the length of the array,
  // so a second record would fail. The classes are expected as 大米, 面粉, though they were tapped the
  // other way round.
  await publish.dblclick();
  await toast(page).getByText('保存成功').waitFor();
  expect(world.newProducts).toMatchObject([
    {
      cCode: '00710',
      iStatus: 1,
      fSalePrice: 18.56,
      iMinOrderQuantity: 2.56,
      oUnit: { cName: '公斤' },
      lsProductParameters: [{ cName: '保质期', cParamValue: '12个月' }],
      internal: { bRecommended: false, lsSecondaryClasses: [{ name: '大米' }, { name: '面粉' }] },
    },
  ]);
  await list.getByText('鉴湖桂花米酒 500ml').waitFor();
  expect(await place()).toBe(0);

  // The dealer joins the same world, so he can open the product by the id it received when the
  // manager published it.
  const dealer = await join(client, 'dealer');
  const { bizProductId } = world.newProducts[0]!;
  await open(dealer, `pages/productDetail.html?bizProductId=${bizProductId}`);
  await current(dealer).getByText('鉴湖桂花米酒 500ml').first().waitFor();
});

test('what is chosen a second time stays, and a product whose answer got lost is looked for', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  await openForm(page);
  // Takes the last matching cell where choose would take the first, so a cell higher up with the
  // same text does no harm.
  const chooseClass = async () => {
    await choose(page, '商品分类', '酒水饮料');
    await current(page).locator('.cell').filter({ hasText: '酱香型' }).last().click();
  };
  await chooseClass();
  await choose(page, '计价数量单位', '公斤');
  await type(page, '起订量', '2.5');
  await choose(page, '规格模版', '口味+规格');
  await type(page, '保质期', '12个月');

  // Choosing the same values again must not reset what depends on them: the quantity 2.5 goes with
  // the unit, and 12个月 with the template.
  await chooseClass();
  await choose(page, '计价数量单位', '公斤');
  await choose(page, '规格模版', '口味+规格');
  await field(page, '商品分类').getByText('酱香型').waitFor();
  expect(await field(page, '起订量').locator('input').inputValue()).toBe('2.5');
  expect(await field(page, '保质期').locator('input').inputValue()).toBe('12个月');

  // Classes that did not come are no choice of none.
  world.faults.set(router.HTTP_PRODUCT_GETCLASSES, { answer: { code: 999, message: '商品分类正在整理' } });
  await field(page, '辅助商品分类').click();
  await current(page).getByText('加载失败').waitFor();
  expect(await current(page).getByText('确定').count()).toBe(0);
  await back(page);

  await type(page, '商品编码', '00711');
  await type(page, '商品名称', '鉴湖桂花米酒 1L');
  // The product reaches the server although its answer is lost. The later refusal, that code 00711
  // exists, shows that the first request was carried out.
  await loseAnswer(page, 'updateProduct');
  await tap(page, '放入仓库');
  // Putting it off keeps the form with its entries, so the next tap can meet the question again
  // and submit.
  await answer(page, '稍后再试');
  await tap(page, '放入仓库');
  await answer(page, '再次提交');
  await page.locator('.open .dialog').getByText('商品编码00711已存在').waitFor();
  await agree(page);
  await page.locator('[data-page=addCommodity]').waitFor({ state: 'detached' });
  // One record, not two, and with status 0, where publishing gives 1.
  expect(world.newProducts).toMatchObject([{ cCode: '00711', iStatus: 0 }]);
});

test('a product gets its description, its pictures and its files', async () => {
  const client = await openClient({ path: '/?host=app', user: 'manager' });
  const { page } = client;
  // Interrupts the work with a lost login. The logins end first, then a request from inside the
  // client runs into that, and only then does the manager log in again. What he had entered must
  // be there when the form is reopened.
  const logInAgain = async () => {
    await endLogins(client);
    await inClient(page, ({ vn }) => vn.rest.loadAuths());
    await logIn(client, 'manager');
  };
  const addPicture = async (count: number) => {
    await tap(page, '上传图片');
    await takePicture(page);
    // nth counts from 0, so for a count of 2 this waits for the picture at index 1.
    await current(page)
      .locator('.photo img')
      .nth(count - 1)
      .waitFor();
  };
  await openForm(page);

  await field(page, '商品图册(0)').click();
  await addPicture(1);
  await logInAgain();
  await openForm(page);
  await field(page, '商品图册(1)').click();
  await addPicture(2);
  // Two pictures are there. The second click of the pair must not delete the one that has moved up
  // to first place, so the counter has to read 1.
  await current(page).getByLabel('删除').first().dblclick();
  await back(page);
  await field(page, '商品图册(1)').waitFor();

  await field(page, '商品描述').click();
  const texts = current(page).locator('.description textarea');
  await texts.fill('糯米冬酿');
  await logInAgain();
  await openForm(page);
  await field(page, '商品描述').getByText('已添加').click();
  expect(await texts.first().inputValue()).toBe('糯米冬酿');
  await tap(page, '添加图片');
  await takePicture(page);
  await texts.nth(1).fill('冷藏更佳');
  await tap(page, '提交');
  await field(page, '商品描述').getByText('已添加').click();
  // evaluateAll does not wait, so the second text area has to be present before the values are
  // read.
  await texts.nth(1).waitFor();
  expect(await texts.evaluateAll((all) => all.map((one) => (one as HTMLTextAreaElement).value))).toEqual([
    '糯米冬酿',
    '冷藏更佳',
  ]);
  // Who leaves takes nothing away; who submits nothing does.
  const empty = async () => {
    const picture = current(page).locator('.description-picture');
    // It reaches below the screen.
    await picture.evaluate((button) => button.style.setProperty('height', '150vh'));
    // The button is now one and a half screens high, yet the menu it opens has to lie within the
    // window, or 删除 could not be reached.
    await picture.click();
    const remove = page.locator('.layer.open').getByText('删除');
    expect(await remove.evaluate((entry) => entry.getBoundingClientRect().bottom <= innerHeight)).toBe(true);
    await remove.click();
    for (const text of await texts.all()) await text.fill('');
  };
  await empty();
  await back(page);
  await field(page, '商品描述').getByText('已添加').click();
  await empty();
  await tap(page, '提交');
  // An exact match is needed, because 已添加 contains 添加 as well.
  await field(page, '商品描述').getByText('添加', { exact: true }).waitFor();

  // The extension is in capitals and the content is plain text, so the name and the type alone
  // mark it as a PDF.
  const report = { name: '检验报告.PDF', mimeType: 'application/pdf', buffer: Buffer.from('合格') };
  await field(page, '附件(0)').locator('input').setInputFiles(report);
  await current(page).getByText('上传附件').waitFor();
  await current(page).getByText('检验报告.PDF').waitFor();
  await back(page);
  await field(page, '附件(1)').waitFor();
});

test('classes of products are added, changed and deleted, but not while they hold products', async () => {
  const client = await openClient({ path: '/?host=app', user: 'manager' });
  const { page, world } = client;
  await open(page, 'corpPages/treeCommodityList.html');
  // Matches a name or a code, since it looks for a part of the row's text; MJ01 finds the new
  // class as well as its name would.
  const row = (name: string) => current(page).locator('.tree-row').filter({ hasText: name }).locator('button').first();
  const save = () => tap(page, '保存');

  await tap(page, '新增');
  await choose(page, '上级分类', '酒水饮料');
  await save();
  await toast(page).getByText('分类名称不能为空').waitFor();
  // These are 21 characters, twice ten and one more, just above the limit of 20.
  await type(page, '分类名称', '一二三四五六七八九十一二三四五六七八九十一');
  await type(page, '分类编码', 'MJ01');
  await save();
  await toast(page).getByText('分类名称不能超过20位').waitFor();
  await type(page, '分类名称', '米酒');
  await choose(page, '规格模版', '口味+规格');
  await field(page, '分类图片').click();
  await takePicture(page);
  await save();
  await toast(page).getByText('保存成功').waitFor();
  // Kept for comparison after the edit, which does not touch the picture and so must not lose it.
  const { cImgUrl } = world.classes.at(-1)!;
  expect(world.classes.at(-1)).toMatchObject({
    cName: '米酒',
    cCode: 'MJ01',
    iParentId: 1,
    iSPTemplateId: expect.any(Number),
    iStatus: 1,
  });

  await tap(page, '酒水饮料…');
  await row('MJ01').click();
  await field(page, '上级分类').getByText('酒水饮料').waitFor();
  await tap(page, '编辑');
  await type(page, '分类名称', '甜米酒');
  // 无 takes the template away again; the saved class must then have no iSPTemplateId rather than
  // the old one.
  await choose(page, '规格模版', '无');
  await current(page).getByRole('switch').click();
  await save();
  await row('甜米酒').getByText('下架').waitFor();
  expect(world.classes.at(-1)).toMatchObject({ cName: '甜米酒', cImgUrl, iParentId: 1, iStatus: 0 });
  expect(world.classes.at(-1)!.iSPTemplateId).toBeUndefined();

  // This class holds products, so the server's refusal arrives after the question has been agreed
  // to, and the class page stays open until the test goes back.
  await row('酱香型').click();
  await tap(page, '删除分类');
  await agree(page);
  await toast(page).getByText('该分类下有商品，不能删除').waitFor();
  await back(page);
  await row('甜米酒').click();
  // The double click is followed by one agreement, which has to be enough to delete the class.
  await current(page).getByText('删除分类').dblclick();
  await agree(page);
  await toast(page).getByText('删除成功').waitFor();
  await row('甜米酒').waitFor({ state: 'detached' });
});
