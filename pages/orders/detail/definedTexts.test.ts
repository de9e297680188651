/*
 * Checks which of the tenant's own fields, and which other facts, a reader finds on an order and
 * its lines. Three readers that differ only in their side share the same definitions and the same
 * line, so a difference in the text comes from the side or from the order's next step.
 */
import { expect, test } from 'vitest';
import type { FieldDefinition } from '../../../records/defines';
import type { Order, OrderDetail } from '../../../records/order';
import { type DefineConditions, headerValues, lineText } from './definedTexts';

/**
 * 审批 is for the company side alone, and 停用 is left out for everybody, though the line holds an "x"
 * for it. 批次 has no value on the line and falls back to its default.
 */
const definitions = [
  { name: 'a', showCaption: '刻字', enableType: 1 },
  { name: 'b', showCaption: '审批', enableType: 2, isFoot: true },
  { name: 'c', showCaption: '批次', enableType: 3, defaultValue: '半年内' },
  { name: 'd', showCaption: '停用', enableType: 0 },
] as FieldDefinition[];

const manager: DefineConditions = { side: 'company', hasStocks: true, showsOrganisations: true };
const onBehalf: DefineConditions = { ...manager, side: 'onBehalf' };
const customer: DefineConditions = { ...manager, side: 'customer' };

const line = {
  oStock: { cName: '一号库' },
  oTransactionType: { cName: '普通销售' },
  dSendDate: '2026-12-24',
  oOrderDetailDefine: { a: '百年', b: '同意', d: 'x' },
  iSaleOrgId: 1,
  cSaleOrgName: '杭州总部',
} as unknown as OrderDetail;

test.each<[string, DefineConditions, string, string]>([
  ['a manager', manager, 'CONFIRMORDER', '一号库;普通销售;预计发货日期:2026-12-24;百年;同意;半年内;杭州总部'],
  [
    'a manager on behalf of a customer',
    onBehalf,
    'CONFIRMORDER',
    '一号库;普通销售;预计发货日期:2026-12-24;百年;半年内;杭州总部',
  ],
  ['a customer', customer, 'CONFIRMORDER', '一号库;百年;半年内;杭州总部'],
  ['a customer', customer, 'DELIVERGOODS', '一号库;预计发货日期:2026-12-24;百年;半年内;杭州总部'],
])('what %s reads of a line', (_who, conditions, cNextStatus, text) => {
  expect(lineText(line, { cNextStatus } as Order, definitions, conditions)).toBe(text);
});

test('an order without values of its own shows none', () => {
  // Without oOrderDefine not even the default of 批次 appears. With it, an empty value keeps its
  // entry, as headerValues filters nothing out.
  expect(headerValues({ oOrderDefine: null } as Order, definitions, manager)).toEqual([]);
  expect(headerValues({ oOrderDefine: { a: '', b: '同意' } } as unknown as Order, definitions, manager)).toMatchObject([
    { name: '刻字', value: '' },
    { name: '审批', value: '同意', isFoot: true },
    { name: '批次', value: '半年内' },
  ]);
});
