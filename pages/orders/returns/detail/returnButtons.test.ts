/*
 * Checks which buttons a return offers for a status, side and set of rights, and from which side a
 * user deals with it. The button texts are joined in order, so a changed sequence fails as well.
 */
import { expect, test } from 'vitest';
import type { Rights, Side } from '../../../../app/session';
import type { SaleReturnStatus } from '../../../../records/saleReturn';
import { dealerRights, managerRights } from '../../../../server/people/rights';
import { returnButtons, sideOf } from './returnButtons';

const rightsOf = (names: string[]): Rights => Object.fromEntries(names.map((name) => [name, true as const]));
const all = rightsOf([...managerRights, ...dealerRights]);

// Confirming receipt and entering logistics ask for no right, so they remain even with `{}`. With
// the confirm right alone, the company loses 驳回 but keeps 审核.
test.each<[SaleReturnStatus, Side, Rights, string]>([
  ['SUBMITSALERETURN', 'company', all, '驳回 审核'],
  ['SUBMITSALERETURN', 'company', rightsOf(['returnedPurchaseConfirm']), '审核'],
  ['SUBMITSALERETURN', 'onBehalf', all, '编辑 删除'],
  ['SUBMITSALERETURN', 'customer', all, '编辑 删除'],
  ['CONFIRMSALERETURNORDER', 'company', all, '回退'],
  ['CONFIRMSALERETURNORDER', 'onBehalf', all, '回退 填写物流 退货'],
  ['CONFIRMSALERETURNORDER', 'customer', all, '填写物流 退货'],
  ['CONFIRMSALERETURNORDER', 'customer', {}, '填写物流'],
  ['SALERETURNING', 'company', {}, '确认收货'],
  ['SALERETURNING', 'onBehalf', all, '填写物流'],
  ['SALERETURNING', 'customer', all, '填写物流'],
  ['ENDSALERETURN', 'company', all, ''],
  ['OPPOSESALERETURN', 'customer', all, ''],
])('%s: what the side “%s” can do with these rights', (status, side, rights, texts) => {
  expect(
    returnButtons(status, side, rights)
      .map(({ text }) => text)
      .join(' '),
  ).toBe(texts);
});

// An absent `fromCorp` leaves the own side as it is. 'false' turns a company user into a customer,
// but 'true' never turns a customer into the company.
test.each<[ownSide: Side, fromCorp: string | undefined, side: Side]>([
  ['company', undefined, 'company'],
  ['onBehalf', 'true', 'onBehalf'],
  ['company', 'false', 'customer'],
  ['customer', 'true', 'customer'],
])('own side: %s, fromCorp=%s: the side is %s', (ownSide, fromCorp, side) =>
  expect(sideOf(ownSide, fromCorp)).toBe(side),
);
