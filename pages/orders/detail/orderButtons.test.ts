/*
 * Checks which buttons the detail screen offers on an order, and in which order. A few base
 * conditions and a few order flags are combined in a table, and the button texts are joined by
 * blanks, so one expected string covers both the choice and the sequence. A second test looks at
 * the tenant's own buttons, with the rights emptied.
 */
import { expect, test } from 'vitest';
import type { FieldDefinition } from '../../../records/defines';
import type { Order } from '../../../records/order';
import { dealerRights, managerRights } from '../../../server/people/rights';
import { type ButtonConditions, orderButtons } from './orderButtons';

/**
 * Gives each listed name the value true. A name that isn't listed reads as undefined, which counts
 * as a missing right.
 */
const rightsOf = (names: string[]) => Object.fromEntries(names.map((name) => [name, true as const]));

const manager: ButtonConditions = {
  side: 'company',
  isRelationOrder: false,
  rights: rightsOf(managerRights),
  pricesHidden: false,
  isSimple: false,
  hasWaitingReceipt: false,
};
const onBehalf: ButtonConditions = { ...manager, side: 'onBehalf' };
const simple = { ...manager, isSimple: true, hasWaitingReceipt: true };
/**
 * Takes over the manager's conditions, but with the dealer's rights: the two sides look up
 * different names, such as orderPay and agentOrderPay.
 */
const customer: ButtonConditions = { ...manager, side: 'customer', rights: rightsOf(dealerRights) };

const submitted = {
  cNextStatus: 'CONFIRMORDER',
  isShowConfirmBtn: true,
  isShowOpposeBtn: true,
  isShowDelBtn: true,
  isShowPayBtn: true,
};
const confirmed = {
  cNextStatus: 'DELIVERGOODS',
  isShowOrderRollBack: true,
  isShowClosedDetail: true,
  isShowOpenDetail: true,
  isShowCreateDeliveryBtn: true,
};
const sent = { cNextStatus: 'TAKEDELIVERY', isShowSaleReturnBtn: true };
const saved = { cNextStatus: 'SUBMITORDER', isShowAgentUserSubmitBtn: true, isShowDelBtn: true };

// Where two sets of flags are spread together, the later cNextStatus wins. With confirmed and sent
// it is TAKEDELIVERY, so nothing can be edited, and the flags for closing, opening and delivering
// have no effect on behalf of a customer.
test.each<[string, Partial<Order>, ButtonConditions, string]>([
  ['a manager', submitted, manager, '确认订单 驳回 编辑 去付款'],
  ['a manager without rights', submitted, { ...manager, rights: {} }, ''],
  ['a manager on behalf of a customer', submitted, onBehalf, '确认订单 驳回 删除 编辑 去付款 再次购买'],
  ['a manager ordering through a relation', submitted, { ...manager, isRelationOrder: true }, '确认订单 驳回 编辑'],
  ['a manager', confirmed, manager, '回退 关闭 打开 发货'],
  ['a manager who saves taps', confirmed, simple, '回退 关闭 打开 一键发货 一键收款'],
  ['a manager on behalf of a customer', { ...confirmed, ...sent }, onBehalf, '再次购买 退货'],
  ['a manager', saved, manager, ''],
  ['a customer', saved, customer, '再次购买 提交 编辑 删除'],
  ['a customer', submitted, customer, '再次购买 编辑 删除 去付款'],
  ['a customer who may not see prices', submitted, { ...customer, pricesHidden: true }, '再次购买 编辑 删除'],
  ['a customer', sent, customer, '再次购买 退货 查看收货单'],
])('what %s can do with an order: %j', (_who, order, conditions, texts) => {
  const buttons = orderButtons(order as Order, conditions, []);
  expect(buttons.map(({ text }) => text).join(' ')).toBe(texts);
});

test('the tenant’s own buttons belong to everybody or to one side', () => {
  const button = (enableType: number, type = 15) =>
    ({ name: `define${enableType}`, showCaption: `${enableType}`, fieldType: type, enableType }) as FieldDefinition;
  // The last definition differs from the first in its fieldType alone, 5 instead of 15, and is
  // expected on neither side.
  const definitions = [button(1), button(2), button(3), button(1, 5)];
  // Without rights no built-in row passes the filter, not even one that is possible with an empty
  // order, such as 再次购买 for a customer.
  const textsFor = (conditions: ButtonConditions) =>
    orderButtons({} as Order, { ...conditions, rights: {} }, definitions).map(({ text }) => text);
  expect(textsFor(manager)).toEqual(['1', '2']);
  expect(textsFor(customer)).toEqual(['1', '3']);
});
