/*
 * Plays the journeys of a supplier's staff through the customer page: taking up, changing and
 * approving customers, and looking after what hangs on them in its tabs. The helpers find rows by
 * label and inputs by name on the page in view, and `choose` goes through a picker page and back.
 * Every test starts its own server and compares what the user sees with `world`, where the record,
 * the credit line, the customer list and the accounts are kept apart. Refusals and lost answers
 * are brought about before the tap that meets them.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { World } from '../server/world';
import { answer, current, endLogins, inClient, join, logIn, loseAnswer, open, openClient, tap, toast } from './client';

const DEALER = 2001;

const row = (page: Page, label: string) => current(page).locator('.field', { hasText: label });
const field = (page: Page, name: string) => current(page).locator(`[name=${name}]`);
const notice = (page: Page, text: string) => toast(page).getByText(text).waitFor();
/**
 * Opens the picker behind a row and taps the texts in turn, such as province, city and district,
 * or two warehouses and then 确定. The picker is a page of its own. Leaving out customerDetail makes
 * the first tap wait for it, instead of hitting the same text on the form below.
 */
const choose = async (page: Page, label: string, ...texts: string[]) => {
  await row(page, label).click();
  const picker = page.locator('.tab-active > .page-current:not([data-page=customerDetail])');
  for (const text of texts) await picker.getByText(text).first().click();
};
const prepare = ({ tenant, accounts }: World) => {
  const hidden = { cSettingCode: 'HIDPRICE', cFieldsCode: 'cusCreLine', cReplaceValue: '***', checkZero: true };
  // Replaces the manager's whole list, so the credit line is the one thing hidden from him.
  accounts.find(({ user }) => user.cUserName === 'manager')!.hiddenPrices = [hidden];
  tenant.options.OPENSTOCK = true;
  tenant.unitOptions[11] = { CREDITWORTHREMIND: 'ORDERCONTROL' };
};

test('a manager takes up a new customer, who gets a login', async () => {
  const { page, world } = await openClient({ user: 'manager', prepare });
  const before = world.company.customers.length;
  await open(page, 'corpPages/customerDetail.html?isNew=true');
  // The checks report one thing at a time: first the missing name, then, once that is filled in,
  // the missing warehouse.
  await tap(page, '保存');
  await notice(page, '客户名称不能为空！');
  await field(page, 'name').fill('诸暨山下湖珍珠酒行');
  await tap(page, '保存');
  await notice(page, '仓库不能为空！');
  await choose(page, '仓库', '杭州下沙中心仓', '宁波北仑港保税仓', '确定');
  await field(page, 'zipCode').fill('３１２０３０');
  await row(page, '合作模式').click();
  await page.locator('.layer.open').getByText('[02]代销').click();
  await page.locator('.layer.open').getByText('完成').click();
  await field(page, 'userName').fill('zhuji');
  await field(page, 'fullName').fill('何珍珠');
  await field(page, 'mobile').fill('12345');
  await tap(page, '保存');
  await notice(page, '手机请输入正确的电话号码');
  await field(page, 'mobile').fill('13705750099');
  await tap(page, '保存');
  // A customer without credit control needs a confirmation. 取消 leads back to the form with nothing
  // sent, so that control can be switched on and a line entered.
  await page.getByText('该客户确实不控制信用？').waitFor();
  await answer(page, '取消');
  await row(page, '信用控制').click();
  // Typed key by key instead of set at once: the field has to take each digit although the credit
  // line is hidden from this manager.
  await field(page, 'cusCreLine').pressSequentially('80000');
  await tap(page, '保存');
  await notice(page, '保存成功');
  await current(page).getByText('客户信息').waitFor({ state: 'detached' });

  expect(world.company.customers).toHaveLength(before + 1);
  const customer = world.company.customers.at(-1)!;
  // Nobody typed the code, it was proposed for the new customer. The full-width postcode has
  // become the number 312030.
  expect(customer).toMatchObject({
    code: 'KH00035',
    address: { zipCode: 312030 },
  });
  // The numbers 601 and 602 are the two warehouses ticked above, and 代销 is kept without its [02].
  // The login name carries the supplier's suffix here, while the account below is plain zhuji.
  expect(world.customerRecords[customer.agentId]).toMatchObject({
    stockIds: [601, 602],
    agentDefine: { define41: '代销' },
    user: { userName: 'zhuji@yuanhe', countryCode: '86' },
  });
  expect(world.credit.lines[customer.agentId]).toBe(80000);
  expect(world.accounts.at(-1)?.user).toMatchObject({ cUserName: 'zhuji', agentId: customer.agentId });
});

test('a customer is looked at, and changed; a refusal loses nothing', async () => {
  const { page, world } = await openClient({ user: 'manager', prepare });
  // The form knows nothing of `untouched`. It stands for whatever else a record may hold, and has
  // to survive the save along with the tax number.
  Object.assign(world.customerRecords[DEALER]!, { taxNo: '913306007', untouched: 7 });
  const line = world.credit.lines[DEALER]!;
  // The page's id is the customer's number with a 0 behind it, so 2001 is opened as 20010.
  await open(page, `corpPages/customerDetail.html?id=${DEALER}0`);
  await row(page, '登录账号').getByText('dealer@yuanhe').waitFor();
  expect(await current(page).locator('input, textarea').count()).toBe(0);
  await tap(page, '编辑');
  await row(page, '信用额度').getByText('***').waitFor();
  await row(page, '征信评级').click();
  // The rating is picked on a page inside a frame and has to find its way back into the row. The
  // match is exact because AA is also part of AAA.
  await page.frameLocator('iframe').getByText('AA', { exact: true }).click();
  await row(page, '征信评级').getByText('AA').waitFor();
  await choose(page, '客户分类', '无');
  await choose(page, '专管业务员', '何俊杰');
  await choose(page, '所在地区', '浙江省', '杭州市', '西湖区');
  await field(page, 'outSysKey').fill('ERP-2001');
  world.faults.set(router.HTTP_AGENT_SAVEAGENTINFO, { answer: { code: 999, message: '系统繁忙' } });
  await tap(page, '保存');
  await notice(page, '系统繁忙');
  world.faults.clear();
  await tap(page, '保存');
  await notice(page, '保存成功');
  // The form showed *** for the line, and saving must leave the number itself as it was.
  expect(world.credit.lines[DEALER]).toBe(line);
  expect(world.company.customers.find(({ agentId }) => agentId === DEALER)).toMatchObject({
    category: '',
    address: { country: '中国', province: '浙江省', city: '杭州市', area: '西湖区', address: '轻纺城大道288号' },
  });
  // No category is stored as null here and as an empty text in the customer list. What was typed
  // into `outSysKey` arrives as `erpCode`.
  expect(world.customerRecords[DEALER]).toMatchObject({
    agentCategoryId: null,
    agentDefine: { define45: 'AA' },
    corprationContact: { fullName: '何俊杰' },
    erpCode: 'ERP-2001',
    taxNo: '913306007',
    untouched: 7,
  });
});

test('who changes a customer leaves what a colleague has changed, also after another login', async () => {
  const prepareBoth = (world: World) => {
    prepare(world);
    // Has to come after `prepare`, which hides the credit line. In this test both managers must
    // see and change it.
    world.accounts.find(({ user }) => user.cUserName === 'manager')!.hiddenPrices = [];
  };
  const client = await openClient({ user: 'manager', prepare: prepareBoth });
  const { page, world } = client;
  // Brings the page into editing whether it opens for reading or comes back with a kept entry,
  // where the button is missing. `count` does not wait, so the row has to be there first.
  const edit = async (phone: Page) => {
    await open(phone, `corpPages/customerDetail.html?id=${DEALER}0`);
    await row(phone, '信用额度').waitFor();
    const button = current(phone).getByRole('button', { name: '编辑', exact: true });
    if (await button.count()) await button.click();
  };
  const colleague = await join(client, 'manager');
  // The colleague changes the credit line while the form on the first phone stays open with the
  // older one.
  const lower = async (line: string) => {
    await edit(colleague);
    await field(colleague, 'cusCreLine').fill(line);
    await tap(colleague, '保存');
    await notice(colleague, '保存成功');
  };
  await edit(page);
  await field(page, 'taxNo').fill('913306007');
  await field(page, 'address').fill('镜水路7号');
  await lower('5');
  // Without an answer nothing is sent, and what was typed stays.
  world.faults.set(router.HTTP_AGENT_CORPAGENTINFOVO, { answer: { code: 999, message: '系统繁忙' } });
  await tap(page, '保存');
  await notice(page, '系统繁忙');
  expect(world.customerRecords[DEALER]!.taxNo).toBeUndefined();
  world.faults.clear();
  await tap(page, '保存');
  await notice(page, '保存成功');
  // The first phone read the record before the colleague set 5. Its save adds the tax number and
  // the street but must not put the older line back.
  expect(world.credit.lines[DEALER]).toBe(5);
  expect(world.customerRecords[DEALER]).toMatchObject({
    taxNo: '913306007',
    address: { city: '绍兴市', address: '镜水路7号' },
  });

  await edit(page);
  await field(page, 'taxNo').fill('913306008');
  await lower('6');
  // This ends the colleague's login too, as the server forgets all of them. The request after it
  // is there to let the first phone notice.
  await endLogins(client);
  await inClient(page, ({ vn }) => vn.rest.loadAuths());
  await logIn(client, 'manager');
  await edit(page);
  // What was typed comes back, but the rest is read afresh: the line shows the colleague's 6, not
  // the 5 that stood there when the typing began.
  expect(await field(page, 'taxNo').inputValue()).toBe('913306008');
  expect(await field(page, 'cusCreLine').inputValue()).toBe('6');
  await tap(page, '保存');
  await notice(page, '保存成功');
  expect(world.credit.lines[DEALER]).toBe(6);
});

test('an applicant becomes a customer with what his application says, and only once when the answer got lost', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  // The server's own object, so its status can be read again after the approval.
  const applicant = world.joinApplications.applicants[0]!;
  await open(page, `corpPages/customerDetail.html?id=${applicant.id}&type=review`);
  await current(page).getByText('核准客户').waitFor();
  expect(await field(page, 'fullName').inputValue()).toBe('钮志远');
  await field(page, 'userName').fill('nanxun');
  await row(page, '合作模式').click();
  // The layer is closed without a tap on any of its options.
  await page.locator('.layer.open').getByText('完成').click();
  const before = world.company.customers.length;
  await loseAnswer(page, 'agentinfovo');
  await tap(page, '保存');
  await answer(page, '确定');
  await answer(page, '稍后再试');
  // The first attempt did reach the server, and just its answer was lost. The second one must end
  // in the question and send nothing, or there would be two customers more instead of one.
  await tap(page, '保存');
  await answer(page, '确定');
  await answer(page, '返回列表查看');
  await current(page).getByText('核准客户').waitFor({ state: 'detached' });
  expect(world.company.customers).toHaveLength(before + 1);
  expect(applicant.status).toBe(1);
  expect(world.company.customers.at(-1)).toMatchObject({ name: applicant.corpName, contact: '钮志远' });
});

const openTab = (page: Page, name: string) => current(page).locator('.segment', { hasText: name }).click();

test('a manager looks after a customer’s people, addresses, accounts and invoices', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  await open(page, `corpPages/customerDetail.html?id=${DEALER}0`);
  await openTab(page, '联系人');
  await tap(page, '新增联系人');
  await field(page, 'fullName').fill('诸葛晓明');
  await field(page, 'mobile').fill('13912345678');
  await tap(page, '保存');
  await current(page).getByText('诸葛晓明').waitFor();
  // The contact belongs to the customer whose page is open, although a manager entered it.
  expect(world.contacts.customers.at(-1)).toMatchObject({ agentId: DEALER, fullName: '诸葛晓明' });

  await openTab(page, '收货地址');
  await current(page).getByText('李大壮').click();
  await field(page, 'receiver').fill('李小壮');
  await tap(page, '保存');
  await current(page).getByText('李小壮').waitFor();

  await openTab(page, '银行账户信息');
  await current(page).getByText('越丰农村商业银行').click();
  await tap(page, '停用银行信息');
  await current(page).locator('.cell', { hasText: '越丰农村商业银行' }).getByText('已停用').waitFor();

  await openTab(page, '发票信息');
  const remove = async () => {
    await current(page).locator('.swipe-row', { hasText: '线下联系' }).getByText('删除').click();
    await answer(page, '确定');
  };
  // After the refusal the invoice has to stay in the list, since the second call looks for the
  // same row.
  world.faults.set(router.HTTP_AGENT_DELETEINVOICEBYID, { answer: { code: 999, message: '发票信息已被使用' } });
  await remove();
  await notice(page, '发票信息已被使用');
  world.faults.clear();
  await remove();
  await current(page).getByText('线下联系').waitFor({ state: 'detached' });
});

test('another organisation asks for its own warehouse; what is kept for nobody’s login names none', async () => {
  const { page, world } = await openClient({ user: 'platform', prepare });
  await open(page, 'corpPages/customerDetail.html?id=21010');
  await tap(page, '编辑');
  await choose(page, '默认交易组织', '沅禾酒水食品');
  await row(page, '仓库').getByText('杭州下沙中心仓').waitFor();
  // The warehouse filled in for the other organisation does not come along: saving now complains
  // that there is none.
  await choose(page, '默认交易组织', '杭州总部');
  await tap(page, '保存');
  await notice(page, '仓库不能为空！');
  await choose(page, '默认交易组织', '沅禾酒水食品');
  await choose(page, '仓库', '杭州下沙中心仓', '宁波北仑港保税仓', '确定');
  await row(page, '仓库').getByText('杭州下沙中心仓,宁波北仑港保税仓').waitFor();

  await openTab(page, '发票信息');
  await tap(page, '新建发票');
  await tap(page, '不开发票');
  await tap(page, '保存');
  await current(page).getByText('线下联系').waitFor();
  expect(world.invoiceProfiles.at(-1)).toMatchObject({ agentId: 2101, invoiceType: 'NONE' });
  // A manager's login must not be put down as the owner of the customer's invoice data, so the
  // property is missing altogether.
  expect(world.invoiceProfiles.at(-1)).not.toHaveProperty('userId');

  const { accounts } = world.bankAccounts;
  // A copy that already has an owner, put last in the list. Saving it has to change it in place,
  // so it is still the last one afterwards and still belongs to user 21.
  accounts.push({ ...accounts[0]!, id: 9, agentId: 2101, userId: 21, bankAccount: '6228430129017730009' });
  await openTab(page, '银行账户信息');
  await current(page).getByText('越丰农村商业银行').click();
  await tap(page, '保存');
  await notice(page, '保存银行信息成功');
  expect(world.bankAccounts.accounts.at(-1)).toMatchObject({ id: 9, userId: 21 });
});

test('warehouses that aren’t listed stay the customer’s until they are unticked; a code that the server doesn’t know is typed', async () => {
  const { page, world } = await openClient({ user: 'manager', prepare });
  // Warehouse 699 is the customer's, though the picker's own list lacks it. Its name is known just
  // from the record, where `stocks` runs parallel to `stockIds`.
  Object.assign(world.customerRecords[DEALER]!, {
    stockIds: [601, 699],
    stocks: [{ name: '中心仓' }, { name: '保密仓' }],
  });
  const toggle = async (warehouse: string) => {
    await open(page, `corpPages/customerDetail.html?id=${DEALER}0`);
    await tap(page, '编辑');
    await choose(page, '仓库', warehouse, '确定');
    await tap(page, '保存');
    await notice(page, '保存成功');
    return world.customerRecords[DEALER]!.stockIds;
  };
  // A tap on a warehouse turns its tick over. The first call adds 602 and must not lose 699, the
  // second unticks 699 and leaves 601 and 602.
  expect(await toggle('宁波北仑港保税仓')).toEqual([601, 602, 699]);
  expect(await toggle('保密仓')).toEqual([601, 602]);

  // The request for a new code succeeds but brings none. The code is then asked for before
  // anything else, and filling it in works only if the field can be edited.
  world.faults.set(router.HTTP_AGENT_CREATENEWCODE, { answer: { code: 200, data: null } });
  await open(page, 'corpPages/customerDetail.html?isNew=true');
  await tap(page, '保存');
  await notice(page, '客户编码不能为空！');
  await field(page, 'code').fill('KH-A1');
});

test('who may not edit customers only looks; points and coupons show where they are in use', async () => {
  const { page } = await openClient({
    user: 'clerk',
    prepare: ({ tenant }) => {
      Object.assign(tenant.options, { OPENDIRECTRELATIONMEMBER: 'BOTH', OPENCOUPONS: true, AGENTSYNCWMB: true });
    },
  });
  const segment = (name: string) => current(page).locator('.segment', { hasText: name });
  await open(page, `corpPages/customerDetail.html?id=${DEALER}0`);
  await openTab(page, '联系人');
  expect(await current(page).locator('.contact-name').first().isDisabled()).toBe(true);
  expect(await current(page).locator('.navbar-side:last-child button').count()).toBe(0);
  expect(await segment('积分').count()).toBe(0);
  await openTab(page, '优惠券');
  await current(page).getByText('中秋满减').waitFor();

  // The same customer, now opened as a direct one: that is what brings up the tab for points,
  // which was missing above.
  await open(page, `corpPages/customerDetail.html?id=${DEALER}0&isDirect=true`);
  await openTab(page, '积分');
  await current(page).getByText('可用积分 36800').waitFor();
  await current(page).getByText('会员升级礼').scrollIntoViewIfNeeded();
  await current(page).getByText('没有更多了哦~').waitFor();

  // Without the right to edit, the page for a new customer still opens, but has nothing to type
  // into. A row is awaited first, as an empty page would have no inputs either.
  await open(page, 'corpPages/customerDetail.html?isNew=true');
  await notice(page, '没有编辑客户权限!');
  await row(page, '客户编码').waitFor();
  expect(await current(page).locator('input, textarea').count()).toBe(0);
});
