/*
 * Checks which buttons a rebate offers, by their texts and in their order. Each case joins a kind
 * of rebate, in money or goods, with a status and a set of rights, and is judged at a fixed
 * moment.
 */
import { expect, test } from 'vitest';
import type { Rights } from '../../../app/session';
import type { Rebate } from '../../../records/rebate';
import { managerRights } from '../../../server/people/rights';
import { rebateButtons } from './rebateButtons';

const all: Rights = Object.fromEntries(managerRights.map((name) => [name, true as const]));
/**
 * Months count from 0, so this is noon on 15 June, within the last day of the audited samples.
 */
const now = new Date(2020, 5, 15, 12);
/**
 * The amounts differ in type on purpose: 100 and "100.00" must count as equal for the rebate to be
 * untouched.
 */
const money = { useWayCode: 'TOORDER', rebateMoney: 100, surplusMoney: '100.00', usedMoney: 0 } as const;
const usedMoney = { ...money, surplusMoney: 60, usedMoney: 40 };
const goods = { useWayCode: 'NUMBERPRODUCT', hasUsed: false } as const;
/**
 * The first product is unused, so the case passes only if one used product among several is
 * enough.
 */
const usedGoods = { ...goods, hasUsed: true, rebateReturnProducts: [{ usedQuantity: 0 }, { usedQuantity: 2 }] };
const audited = { rebateStatus: 'ENDCONFIRM', validEndDate: '2020-06-15 23:59:59' } as const;
const written = { rebateStatus: 'NOTCONFIRM' } as const;

test.each<[string, object, Rights, string]>([
  ['not audited, in money', { ...money, ...written }, all, '审核 编辑 删除'],
  ['not audited, in goods', { ...goods, ...written }, all, '审核 删除'],
  ['not audited, without rights', { ...money, ...written }, {}, ''],
  ['untouched, in money', { ...money, ...audited }, all, '弃审'],
  ['untouched, in goods', { ...goods, ...audited }, all, '弃审'],
  ['in use, in money', { ...usedMoney, ...audited }, all, '变更'],
  ['in use, in goods', { ...usedGoods, ...audited }, { payRebateChange: true }, '变更'],
  ['in use and over', { ...usedMoney, ...audited, validEndDate: '2020-06-14 23:59:59' }, all, ''],
  ['in use without limit', { ...usedMoney, ...audited, validEndDate: undefined }, all, ''],
])('a rebate that is %s', (_, rebate, rights, texts) => {
  const buttons = rebateButtons(rebate as Rebate, rights, now);
  expect(buttons.map(({ text }) => text).join(' ')).toBe(texts);
});
