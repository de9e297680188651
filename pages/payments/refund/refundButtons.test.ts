/*
 * Checks which buttons a refund offers for its status, its number of uses and the user's rights,
 * comparing the button texts in order.
 */
import { expect, test } from 'vitest';
import type { Rights } from '../../../app/session';
import type { PaymentDetail } from '../../../records/payment';
import { managerRights } from '../../../server/people/rights';
import { refundButtons } from './refundButtons';

const all: Rights = Object.fromEntries(managerRights.map((name) => [name, true as const]));

test.each<[string, unknown, number, Rights, string]>([
  ['to be audited', 4, 0, all, '审核 驳回 编辑 删除'],
  ['to be audited, with one right', 4, 0, { refundReturn: true }, '驳回'],
  ['audited', 2, 0, all, '弃审'],
  ['audited and used', 2, 1, all, ''],
  ['closed', '5', 0, all, '删除'],
  ['in another state', 1, 0, all, ''],
])('a refund that is %s', (_, value, uses, rights, texts) => {
  // Array(1) has one empty slot, which is enough because only the length counts. The closed case
  // gives its status as the string '5', to cover the conversion to a number.
  const refund = { oPaymentStatus: { value }, lsPaymentVerifications: Array(uses) } as PaymentDetail;
  expect(
    refundButtons(refund, rights)
      .map(({ text }) => text)
      .join(' '),
  ).toBe(texts);
});
