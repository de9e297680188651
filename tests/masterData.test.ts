/*
 * Takes units and warehouses through adding, changing and deleting in the client, including input
 * that is refused and requests that fail. Each test fills in forms by their labels, then compares
 * the toast, the request sent and the records in world. The steps build on one another: the record
 * added first is the one later edited and removed.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { agree, answer, current, loseAnswer, open, openClient, tap, toast } from './client';

/**
 * The exact label keeps 名称 from also matching a longer label that contains it.
 */
const fill = (page: Page, label: string, text: string) => current(page).getByLabel(label, { exact: true }).fill(text);

test('a unit is added, changed and deleted, but not while products count in it', async () => {
  const { page, world } = await openClient({ user: 'manager' });
  await open(page, 'corpPages/unitsList.html');
  await tap(page, '新增');
  await fill(page, '名称', ' ');
  await tap(page, '保存');
  await toast(page).getByText('名称不能为空').waitFor();
  await fill(page, '名称', '五粮液箱子');
  await tap(page, '保存');
  await toast(page).getByText('名称中文不能超过4位，英文不能超过8位').waitFor();
  // The name before had five Chinese characters and was refused. This one has three and two
  // letters, and its space at the end must be gone from the request.
  await fill(page, '名称', '礼盒装ab ');
  await fill(page, '精确度', '02');
  await tap(page, '保存');
  await toast(page).getByText('精度为整数').waitFor();
  await fill(page, '精确度', '0');
  await tap(page, /舍入方式/);
  await tap(page, '四舍五入');
  // Listening starts before the tap, or a quick request could be missed.
  const sent = page.waitForRequest('**/saveUnit?*');
  await tap(page, '保存');
  // Nothing that is empty, but every zero.
  expect((await sent).postDataJSON()).toEqual({ unit: { name: '礼盒装ab', unitPrecision: '0', unitRoundType: '0' } });

  await tap(page, /礼盒装ab/);
  await tap(page, '编辑');
  // Typed in full-width characters, the code has to come back as plain DW99.
  await fill(page, '编码', 'ＤＷ９９');
  await tap(page, '保存');
  await tap(page, /礼盒装ab.*DW99/);
  await tap(page, '删除计量单位');
  await agree(page);
  await toast(page).getByText('删除成功').waitFor();
  await current(page).getByText('礼盒装ab').waitFor({ state: 'detached' });
  expect(world.units.some(({ name }) => name === '礼盒装ab')).toBe(false);

  Object.assign(world.units[0]!, { outSysKey: null });
  await tap(page, new RegExp(world.units[0]!.name));
  await current(page).getByText('舍入方式').waitFor();
  // Looks only once, so the details have to be on screen first. An empty outSysKey must not be
  // shown as the word null.
  expect(await current(page).getByText('null').count()).toBe(0);
  expect(await current(page).getByText('删除计量单位').count()).toBe(0);
});

test('a warehouse is added with who keeps it, keeps what nobody has changed, and goes unless it is in use', async () => {
  const { page, world } = await openClient({ user: 'platform' });
  // Held for the whole test, so the checks below rely on world changing this same array and not
  // putting a new one in its place.
  const { warehouses } = world.masterData;
  await open(page, 'corpPages/stockList.html');
  await tap(page, '新增');
  await tap(page, /所属部门/);
  await toast(page).getByText('请选择库存组织！').waitFor();
  await tap(page, /库存组织/);
  await tap(page, '杭州总部（库存）');
  await current(page)
    .getByRole('button', { name: /库存组织.*杭州总部/ })
    .waitFor();
  await tap(page, /所属部门/);
  await tap(page, '流通渠道部');
  await tap(page, '确定');
  await toast(page).getByText('请输入仓库编码！').waitFor();
  await fill(page, '仓库编码', 'CK66');
  await fill(page, '仓库名称', '萧山临时周转仓');
  await fill(page, '备注', '旺季使用');
  await tap(page, /负责人/);
  await current(page).getByText('林晓燕').first().click();
  // The contact's phone number arrives after the choice, so the form is sent only once it is
  // filled in.
  await expect.poll(() => current(page).getByLabel('手机号码').inputValue()).not.toBe('');
  await tap(page, '确定');
  await toast(page).getByText('保存成功！').waitFor();
  const added = warehouses.at(-1)!;
  expect(added).toMatchObject({
    code: 'CK66',
    saleOrgId: 120,
    details: { cRemark: '旺季使用', cContactName: '林晓燕' },
  });

  Object.assign(added.details!, { cProvince: '广东省', cCity: '东莞市', cArea: null });
  await tap(page, /萧山临时周转仓/);
  await fill(page, '备注', '');
  const sent = page.waitForRequest('**/saveStock?*');
  await tap(page, '确定');
  const { data } = (await sent).postDataJSON();
  expect(data).toMatchObject({
    id: added.id,
    iCorprationContactsId: added.details!.iCorprationContactsId,
    oAddress: { province: '广东省', city: '东莞市' },
  });
  // toMatchObject overlooks surplus fields, so this needs its own check: a remark that was emptied
  // is left out of the request.
  expect(data).not.toHaveProperty('cRemark');

  const remove = (name: string) => current(page).locator('.swipe-row', { hasText: name }).getByText('删除').click();
  // A warehouse in use is refused at once, with no question to agree to first.
  await remove('临浦粮油储备库');
  await toast(page).getByText('该仓库已被使用，不能删除').waitFor();
  await remove('萧山临时周转仓');
  // Set before agreeing, as the request goes out only then. The row must survive the failure,
  // since it is removed again below.
  world.faults.set(router.HTTP_AGENT_DELSTOCK, { answer: { code: 999, message: '仓库正在盘点' } });
  await agree(page);
  await toast(page).getByText('仓库正在盘点').waitFor();
  world.faults.clear();
  await loseAnswer(page, 'delStock');
  await remove('萧山临时周转仓');
  await answer(page, '确定');
  // Although the user puts it off here, the row has to leave the list, and the warehouse must be
  // gone from world.
  await answer(page, '稍后再试');
  await current(page).getByText('萧山临时周转仓').waitFor({ state: 'detached' });
  expect(warehouses).not.toContainEqual(expect.objectContaining({ code: 'CK66' }));
});
