/*
 * Drives the client in a browser through checkout and order editing, and checks both what the page
 * shows and what the server's in-memory world holds. Checkout tests mostly start with
 * openCheckout, which fills the cart before the client opens. Tests of stored orders open the
 * client directly and go to the order by its number. From there row finds a line by product name,
 * enter types a quantity, and submit sends the order and returns the server's record of it. Page
 * and server run asynchronously, so steps wait for a visible text, a detached element or a polled
 * value before the next one acts.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { archive, fieldType } from '../records/defines';
import type { Article } from '../server/goods/articles';
import { sample } from '../server/goods/catalogueSeed';
import { packages } from '../server/goods/packages';
import { putInCart, putPackageInCart } from '../server/orders/cart';
import type { World } from '../server/world';
import { answer, type Client, current, endLogins, inClient, logIn, open, openClient, tap, toast } from './client';

const DEALER = 2001;

/** Settles a cart that holds what `fill` has put into it. */
async function openCheckout(fill: (world: World) => void): Promise<Client> {
  const client = await openClient({
    user: 'dealer',
    prepare: (world) => {
      // The cart is emptied first, so only what fill puts in gets settled. fill runs last and can
      // therefore add to or override the options set here.
      world.cart.lines = [];
      Object.assign(world.tenant.options, { OPENAUXUNIT: true });
      fill(world);
    },
  });
  await client.page.click('[data-view=view-4]');
  await tap(client.page, '立即结算');
  // Needs at least one line in the cart: with none, this wait runs into its timeout.
  await current(client.page).locator('.line-entry').first().waitFor();
  return client;
}

const put = ({ cart }: World, article: Article, quantity: number) => putInCart(cart, DEALER, article, quantity);

/**
 * Matches by contained text and takes the first hit, so a product whose name is part of another's
 * could find the wrong line. The locator is resolved anew at each use and survives a redraw of the
 * list.
 */
const row = (page: Page, { cName }: Pick<Article, 'cName'>) =>
  current(page).locator('.line-entry', { hasText: cName }).first();

/** Types into a quantity and leaves it. */
async function enter(place: ReturnType<typeof row>, quantity: string) {
  // The quantity may stand there as plain text that turns into an input when clicked, or be an
  // input already; either is accepted. The two steps after this need exactly one input inside
  // place, as Playwright refuses an ambiguous locator.
  await place.locator('.stepper-value, input').first().click();
  await place.locator('input').fill(quantity);
  await place.locator('input').blur();
}

/** Sends the order and answers with what the server holds of it. */
async function submit({ page, world }: Client) {
  // Counted before the tap, because the order reaches the server some time after it. Once the
  // count has grown by one, the last entry is taken as the new order, which relies on orders being
  // appended.
  const count = world.orders.length;
  await tap(page, '提交订单');
  await expect.poll(() => world.orders.length).toBe(count + 1);
  return world.orders.at(-1)!;
}

/**
 * Reduces an order to name and quantity pairs of its SALE lines, in order, so lines of other types
 * don't disturb a comparison. Number makes quantities held as text and as numbers compare alike.
 */
const sold = (order: World['orders'][number]) =>
  order.oOrderDetails
    .filter(({ cOrderProductType }) => cOrderProductType === 'SALE')
    .map(({ cProductName, iQuantity }) => [cProductName, Number(iQuantity)]);

test('quantities are typed in the unit in which a product is ordered, and priced as they are sent', async () => {
  const client = await openCheckout((world) => {
    put(world, sample.plain, 10);
    put(world, sample.cartonsOnly, 24);
    put(world, sample.twoSpecs, 30);
    // Prices arrive while the next quantity is being typed.
    world.faults.set(router.HTTP_ORDER_COMPUTEPROMOTION, { delay: 300 });
  });
  const { page } = client;
  // The product goes by cartons of 12 bottles: the 24 put in the cart are 2 cartons, and typing 3
  // makes 36 bottles at 3 × 462.00 = 1,386.00.
  await enter(row(page, sample.cartonsOnly), '3');
  await row(page, sample.cartonsOnly).getByText('(36瓶)').waitFor();
  await row(page, sample.cartonsOnly).getByText('1,386.00').waitFor();
  // Two quick clicks must both count: 30 becomes 32, the figure expected from here on.
  await row(page, sample.twoSpecs).getByLabel('增加').dblclick();
  await row(page, sample.plain).locator('.stepper-value').click();
  await page.keyboard.type('4');
  // The response has to land between the two keys. If it redrew the field, the 4 or the focus
  // would be lost; 45 shows that the first key replaced the old 10 and the second was added to it.
  await page.waitForResponse((response) => response.url().includes('packageSubmitOrderData'));
  await page.waitForTimeout(100);
  await page.keyboard.type('5');
  expect(await row(page, sample.plain).locator('input').inputValue()).toBe('45');
  // A field that was only emptied changes nothing; nothing at all takes the line away.
  await enter(row(page, sample.twoSpecs), '');
  await expect.poll(() => row(page, sample.twoSpecs).locator('input').inputValue()).toBe('32');
  await enter(row(page, sample.plain), '0');
  await row(page, sample.plain).waitFor({ state: 'detached' });
  // What is typed anew and left as it was stays with its own line.
  await row(page, sample.cartonsOnly).locator('.stepper-value').click();
  // The field passes through 5 and empty and ends on 3, its earlier value. Clicking the next line
  // then leaves it, and that line must still read 32 and not take over the 3.
  for (const key of ['5', 'Backspace', '3']) await page.keyboard.press(key);
  await row(page, sample.twoSpecs).locator('.stepper-value').click();
  expect(await row(page, sample.twoSpecs).locator('input').inputValue()).toBe('32');

  // The first product is missing because 0 removed its line. Cartons are sent in bottles, 3 × 12 =
  // 36.
  expect(sold(await submit(client))).toEqual([
    [sample.cartonsOnly.cName, 36],
    [sample.twoSpecs.cName, 32],
  ]);
});

test('cartons of which the server names only the bottles go on as cartons, as many bottles each as when picked', async () => {
  const client = await openCheckout((world) => put(world, sample.plain, 1));
  const { page } = client;
  await current(page).getByLabel('添加商品').click();
  await current(page).locator('.product-row', { hasText: sample.cartonsOnly.cName }).getByLabel('选购').click();
  // Confirmed without touching the quantity, so the line starts at one carton, priced 462.00.
  await tap(page, '确定');
  const liquor = row(page, sample.cartonsOnly);
  await liquor.getByText('462.00').waitFor();
  // Two kinds, and 13 pieces: the 1 put in the cart plus the 12 bottles of the carton.
  await current(page).getByText('2种13件(销售数量:1)').waitFor();
  // Each click adds a carton: 2 × 462.00 = 924.00, then 3 × 462.00 = 1,386.00. Waiting for bottles
  // and amount keeps the next click from overtaking the pricing of this one.
  for (const [bottles, amount] of [
    ['(24瓶)', '924.00'],
    ['(36瓶)', '1,386.00'],
  ] as const) {
    await liquor.getByLabel('增加').click();
    await liquor.getByText(bottles).waitFor();
    await liquor.getByText(amount).waitFor();
  }
  const { oOrderDetails } = await submit(client);
  // Index 1 because the product already in the cart comes first. The order carries both counts, 36
  // bottles and 3 cartons.
  expect(oOrderDetails[1]).toMatchObject({ iQuantity: 36, iAuxUnitQuantity: 3 });
});

test('a specification ordered alone shows its own picture; where prices are hidden, a package tells none either', async () => {
  const { page } = await openCheckout((world) => {
    Object.assign(world.tenant.options, { SHOWPRODUCTSKUIMAGE: true, HIDEPORDERROMOTION: true });
    putPackageInCart(world.cart, DEALER, packages.breakfast, 2);
    put(world, sample.twoSpecs, 30);
  });
  const { imgUrl } = sample.twoSpecs.lsProductSkus[0]!;
  // Guards the check below: if product and specification shared one picture, it would pass
  // whichever was shown.
  expect(imgUrl).not.toBe(sample.twoSpecs.imgUrl);
  const picture = row(page, sample.twoSpecs).getByLabel('查看图片');
  expect(await picture.locator('img').getAttribute('src')).toContain(imgUrl);
  await picture.click();
  await page.locator('.pictures img').waitFor();
  const pack = current(page).locator('.line-package');
  expect(await pack.innerText()).not.toContain('成交价');
  // boundingBox gives null for an element that isn't visible, so the assertion also demands that
  // both are. The link must begin at or below the picture's lower edge: with a picture at 100 that
  // is 60 high, at 160 or more.
  const image = (await pack.locator('.goods-picture').first().boundingBox())!;
  const more = (await pack.getByText('更多').first().boundingBox())!;
  expect(more.y).toBeGreaterThanOrEqual(image.y + image.height);
});

test('a package is counted as a whole; what is ticked goes back to the cart, and nothing else', async () => {
  const client = await openCheckout((world) => {
    world.tenant.options.PRODUCTRETURNSHOPPINGCART = true;
    putPackageInCart(world.cart, DEALER, packages.breakfast, 2);
    put(world, sample.plain, 3);
    put(world, sample.cartonsOnly, 24);
  });
  const { page, world } = client;
  const breakfast = current(page).locator('.line-package');
  // One set is below the package's minimum and is answered with a message. The 10 typed next is
  // accepted and shows 240 boxes, 24 per set.
  await enter(breakfast, '1');
  await toast(page).getByText('不能低于最小起订套数').waitFor();
  await enter(breakfast, '10');
  await breakfast.getByText('×240盒').waitFor();

  await tap(page, '删除');
  // A tick followed by cancel must not be remembered: on the next deletion, confirming with
  // nothing newly ticked has to ask for a choice.
  await row(page, sample.plain).getByRole('checkbox').click();
  await tap(page, '取消');
  await tap(page, '删除');
  // Looked up inside the bottom bar because the same caption also starts the ticking.
  await current(page).locator('.bottom-bar').getByText('删除').click();
  await toast(page).getByText('请选择要删除的商品').waitFor();
  await row(page, sample.cartonsOnly).getByRole('checkbox').click();
  await current(page).locator('.bottom-bar').getByText('删除').click();
  await answer(page, '确定');
  await toast(page).getByText('移入购物车成功').waitFor();

  // Ten sets give 10 × 24 = 240 and 10 × 2 = 20 of the package's parts, followed by the 3 single
  // pieces.
  expect(sold(await submit(client)).map(([, quantity]) => quantity)).toEqual([240, 20, 3]);
  // All three entries were in the cart at the start. After sending, only the one taken out is left
  // there.
  expect(world.cart.lines.map(({ iSKUId }) => iSKUId)).toEqual([sample.cartonsOnly.lsProductSkus[0]!.id]);
});

test('what is taken out of a stored order goes to the cart once that has been changed', async () => {
  const { page, world } = await openClient({
    user: 'dealer',
    prepare: ({ cart, tenant }) => {
      cart.lines = [];
      tenant.options.PRODUCTRETURNSHOPPINGCART = true;
    },
  });
  const cOrderNo = 'XSDD-2001-0004';
  const openOrder = () => open(page, `pages/editOrderDetail.html?cOrderNo=${cOrderNo}`);
  const takeOut = async (article: Article) => {
    await tap(page, '删除');
    await row(page, article).getByRole('checkbox').click();
    await current(page).locator('.bottom-bar').getByText('删除').click();
    await answer(page, '确定');
    await row(page, article).waitFor({ state: 'detached' });
    // Goes on only when no line is waiting for its price any more; with none waiting, it passes at
    // once.
    await current(page).locator('.unpriced').first().waitFor({ state: 'detached' });
  };
  await openOrder();
  await takeOut(sample.plain);
  // Leaving without sending gives up the removal. The second takeOut proves it, since it needs the
  // line to be there again.
  await tap(page, '返回');
  await openOrder();
  await takeOut(sample.plain);
  // What comes back into the order stays there.
  await takeOut(sample.cartonsOnly);
  await current(page).getByLabel('添加商品').click();
  await current(page).locator('.product-row', { hasText: sample.cartonsOnly.cName }).getByLabel('选购').click();
  await tap(page, '确定');
  await row(page, sample.cartonsOnly).waitFor();
  // Nothing may reach the cart before the changed order has been sent.
  expect(world.cart.lines).toEqual([]);
  await tap(page, '提交订单');
  await page.locator('.open .dialog').getByText('修改成功！').waitFor();
  await toast(page).getByText('移入购物车成功').waitFor();
  // Quantity 10 and not 20, although the line was taken out twice: the first removal was given up.
  // The array must match in length too, so the product that was added back may not appear.
  expect(world.cart.lines).toMatchObject([{ bizProductId: sample.plain.bizProductId, iQuantity: 10 }]);
});

test('a manager gives a special discount on a line of an order, and a sample for free', async () => {
  const { page, world } = await openClient({
    user: 'manager',
    prepare: ({ tenant }) => Object.assign(tenant.options, { OPENAUXUNIT: true, USERSELECTGIVEAWAY: true }),
  });
  const cOrderNo = 'XSDD-2001-0004';
  // Functions rather than values, so that each poll reads the world as it is now, even if saving
  // has put a new object in place of the old one.
  const order = () => world.orders.find((one) => one.cOrderNo === cOrderNo)!;
  const line = () => order().oOrderDetails.find(({ iProductId }) => iProductId === sample.plain.id)!;
  const before = Number(line().fSalePayMoney);
  await open(page, `pages/editOrderDetail.html?cOrderNo=${cOrderNo}`);

  await row(page, sample.plain).locator('.line-price').click();
  const field = (label: string) => page.locator('.open .dialog .field', { hasText: label }).locator('input');
  // Lowering the amount by 28 must show a discount of 28.00 and recompute the unit price over the
  // line's 10 pieces. With an amount of 280, that would be 252 / 10 = 25.20.
  await field('金额').fill(String(before - 28));
  await page.locator('.open .dialog').getByText('特殊优惠').getByText('28.00').waitFor();
  expect(Number(await field('成交价').inputValue())).toBeCloseTo((before - 28) / 10, 2);
  await answer(page, '确定');
  await row(page, sample.plain).getByText('特殊优惠').getByText('28.00').waitFor();

  // A sample may be less than can be ordered.
  await tap(page, '选择赠品');
  const { cName } = sample.minimum;
  await current(page).getByPlaceholder('搜索').fill(cName);
  await page.keyboard.press('Enter');
  const product = current(page).locator('.product-row', { hasText: cName });
  await product.getByLabel('选购').click();
  // The sample is picked with 1 and raised once on the order, which gives the 2 expected on the
  // last line.
  await enter(product, '1');
  await tap(page, '确定');
  await row(page, sample.minimum).getByLabel('增加').click();
  await tap(page, '提交订单');
  await expect.poll(() => Number(line().fSalePayMoney)).toBe(before - 28);
  expect(Number(order().fParticularlyMoney)).toBe(28);
  expect(order().oOrderDetails.at(-1)).toMatchObject({ iProductId: sample.minimum.id, iQuantity: 2 });

  // Another quantity ends it: the manager reads that first.
  await page.locator('[data-page=EditOrderDetail]').waitFor({ state: 'detached' });
  await open(page, `pages/editOrderDetail.html?cOrderNo=${cOrderNo}`);
  await row(page, sample.plain).locator('.stepper-value').click();
  await row(page, sample.plain).locator('input').fill('12');
  await tap(page, '提交订单');
  await toast(page).getByText('单据已有变化，请核对后再确认').waitFor();
  // The order was answered with a request to check it again, so the server still holds the
  // discount of the first save.
  expect(Number(order().fParticularlyMoney)).toBe(28);
});

test('an order is sent once all that it must have is filled in, its lines’ own fields too', async () => {
  const client = await openCheckout((world) => {
    put(world, sample.plain, 10);
    world.tenant.options.SHOWHOPERERECEIVEDATE = true;
    const { definitions } = world.documents;
    // Goes through the definitions of every archive, so the header's field and the lines' field
    // both become required.
    for (const field of Object.values(definitions).flat()) {
      if (['define1', 'define21'].includes(field.name)) field.requiredType = 1;
    }
    const button = { name: 'define40', fieldName: 'define40', fieldType: fieldType.button };
    definitions[archive.orderHeader]!.push({
      ...button,
      id: 40,
      showCaption: '通知仓库',
      outerDataUrl: 'outside/notify',
    });
  });
  const { page } = client;
  await tap(page, '通知仓库');
  await toast(page).getByText('通知仓库：已受理').waitFor();
  const fill = async (label: string, text: string) => {
    await current(page).locator('.field', { hasText: label }).locator('textarea').fill(text);
    await tap(page, '确定');
  };
  // With both required fields empty, the header's is reported first. The line's message can only
  // be expected once the header is filled in.
  await tap(page, '提交订单');
  await toast(page).getByText('表头自定义项【客户采购单号】不能为空！').waitFor();
  await current(page).getByText('客户采购单号：必填').click();
  await fill('客户采购单号', 'CG-1');
  await current(page).getByText('客户采购单号：CG-1').waitFor();

  await tap(page, '提交订单');
  await toast(page).getByText('表体自定义项【瓶身刻字】不能为空！').waitFor();
  await row(page, sample.plain).getByText('更多').click();
  await fill('瓶身刻字', '福');
  await row(page, sample.plain).getByText('福').waitFor();
  await tap(page, '添加商品备注');
  await current(page).locator('.remark-line textarea').fill('轻放');
  await tap(page, '保存备注');
  // Prices that come anew leave all of this as it is.
  await row(page, sample.plain).getByLabel('增加').click();

  await tap(page, '收起更多');
  // Sets the flag on the order cached in the client, after the other required fields are filled,
  // so the missing date is what stops the next sending.
  await inClient(page, ({ vn }) => {
    Object.assign(vn.cache.get('order') as object, { isRequiredHopeReceiveDate: true });
  });
  await tap(page, '提交订单');
  await toast(page).getByText('请输入期望收货日期！').waitFor();
  await current(page).getByText('期望收货日期：请选择').click();
  await current(page).locator('[name=dHopeReceiveDate]').fill('2099-01-05');
  await tap(page, '确定');

  const { oOrderDefine, oOrderDetails, dHopeReceiveDate } = await submit(client);
  // 11 is the 10 from the cart plus the one added after the remark and the engraving were written.
  // Both must have outlived the new pricing.
  expect([dHopeReceiveDate, oOrderDefine, oOrderDetails[0]]).toMatchObject([
    '2099-01-05',
    { define1: 'CG-1' },
    { iQuantity: 11, cMemo: '轻放', oOrderDetailDefine: { define21: '福' } },
  ]);
});

test('what is written on the lines of an order waits for the next login, and belongs to these lines', async () => {
  const client = await openCheckout((world) => put(world, sample.plain, 10));
  const { page } = client;
  const remark = current(page).locator('.remark-line textarea');
  const engraving = current(page).locator('.field', { hasText: '瓶身刻字' }).locator('textarea');
  // The order matters: the logins end, the client calls loadAuths without a valid one, then logs
  // in again. Waiting for the line makes sure that the checkout is back before the test goes on.
  const outlastLogin = async () => {
    await endLogins(client);
    await inClient(page, ({ vn }) => vn.rest.loadAuths());
    await logIn(client, 'dealer');
    await row(page, sample.plain).waitFor();
  };
  const openFields = () => row(page, sample.plain).getByText('更多').click();
  await tap(page, '添加商品备注');
  await remark.fill('轻放');
  // The remark hasn't been saved at this point, so what is found later is the unfinished text
  // itself.
  await outlastLogin();
  await openFields();
  await engraving.fill('福');
  await outlastLogin();
  await openFields();
  expect(await engraving.inputValue()).toBe('福');
  await tap(page, '返回');
  await tap(page, '添加商品备注');
  // By now the remark has outlived two logins, and writing the engraving in between hasn't
  // displaced it.
  expect(await remark.inputValue()).toBe('轻放');
  await outlastLogin();

  // The next order of the same goods begins without it.
  await tap(page, '返回');
  await page.click('[data-view=view-4]');
  await tap(page, '立即结算');
  await tap(page, '添加商品备注');
  expect(await remark.inputValue()).toBe('');
});

test('what was being written in a stored order when the login ended is gone with the changes that are given up', async () => {
  const client = await openClient({ user: 'dealer' });
  const { page, world } = client;
  const cOrderNo = 'XSDD-2001-0004';
  const { oOrderDetails } = world.orders.find((order) => order.cOrderNo === cOrderNo)!;
  // Gives each line a fixed key, its id as text, before the order is first opened.
  for (const line of oOrderDetails) line.idKey = String(line.id);
  const openOrder = async () => {
    await open(page, `pages/editOrderDetail.html?cOrderNo=${cOrderNo}`);
    await row(page, sample.plain).waitFor();
  };
  const rebate = current(page).locator('.card', { hasText: '新店开业支持' });
  // Pairs the way into each place with the field found there. Locators look nothing up until used,
  // so they can be built before the fields exist. Inside the loops, enter is this way in and not
  // the helper for quantities.
  const places = [
    { enter: () => tap(page, '添加商品备注'), field: current(page).locator('.remark-line textarea').first() },
    { enter: () => row(page, sample.plain).getByText('更多').click(), field: current(page).getByLabel('瓶身刻字') },
    {
      // The caption names an amount, which the pattern leaves open.
      enter: () =>
        current(page)
          .getByText(/本次使用 .* 元返利/)
          .click(),
      field: rebate.locator('input'),
    },
  ];
  await openOrder();
  // The login ends while each field is still being written in, so three unfinished entries have
  // piled up before the order is left.
  for (const { enter, field } of places) {
    await enter();
    await field.fill('8');
    await endLogins(client);
    await inClient(page, ({ vn }) => vn.rest.loadAuths());
    await logIn(client, 'dealer');
    await row(page, sample.plain).waitFor();
  }
  await tap(page, '返回');
  await openOrder();
  // All three must be empty after reopening. Going back each time returns to the order, from which
  // the next place is entered.
  for (const { enter, field } of places) {
    await enter();
    expect(await field.inputValue()).toBe('');
    await tap(page, '返回');
  }
});
