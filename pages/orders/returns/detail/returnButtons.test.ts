import { expect, test } from 'vitest';
import type { Rights } from '../../../../app/session';
import type { SaleReturnStatus } from '../../../../records/saleReturn';
import { dealerRights, managerRights } from '../../../../server/people/rights';
import { type ReturnSide, returnButtons, sideOf } from './returnButtons';

const rightsOf = (names: string[]): Rights => Object.fromEntries(names.map((name) => [name, true as const]));
const all = rightsOf([...managerRights, ...dealerRights]);

test.each<[SaleReturnStatus, ReturnSide, Rights, string]>([
  ['SUBMITSALERETURN', 'manager', all, '驳回 审核'],
  ['SUBMITSALERETURN', 'manager', rightsOf(['returnedPurchaseConfirm']), '审核'],
  ['SUBMITSALERETURN', 'onBehalf', all, '编辑 删除'],
  ['SUBMITSALERETURN', 'customer', all, '编辑 删除'],
  ['CONFIRMSALERETURNORDER', 'manager', all, '回退'],
  ['CONFIRMSALERETURNORDER', 'onBehalf', all, '回退 填写物流 退货'],
  ['CONFIRMSALERETURNORDER', 'customer', all, '填写物流 退货'],
  ['CONFIRMSALERETURNORDER', 'customer', {}, '填写物流'],
  ['SALERETURNING', 'manager', {}, '确认收货'],
  ['SALERETURNING', 'onBehalf', all, '填写物流'],
  ['SALERETURNING', 'customer', all, '填写物流'],
  ['ENDSALERETURN', 'manager', all, ''],
  ['OPPOSESALERETURN', 'customer', all, ''],
])('%s: what a %s can do with these rights', (status, side, rights, texts) => {
  expect(
    returnButtons(status, side, rights)
      .map(({ text }) => text)
      .join(' '),
  ).toBe(texts);
});

test.each<[isStaff: boolean, isOnBehalf: boolean, fromCorp: string | undefined, side: ReturnSide]>([
  [true, false, undefined, 'manager'],
  [true, true, 'true', 'onBehalf'],
  [true, false, 'false', 'customer'],
  [false, false, 'true', 'customer'],
])('a manager: %s, on behalf of a customer: %s, fromCorp=%s: the side is %s', (isStaff, isOnBehalf, fromCorp, side) =>
  expect(sideOf({ isStaff, isOnBehalf }, fromCorp)).toBe(side),
);
