/*
 * Checks what `bulletinView` makes of different messages and which days `lastMonths` covers.
 * `about` builds an unread message with a fixed creation time, and each test passes its own
 * current time, so the results do not depend on the day of the run.
 */
import { expect, test } from 'vitest';
import type { Bulletin } from '../../../records/bulletin';
import { bulletinView, lastMonths } from './bulletinView';

/**
 * One day after the messages of `about` were created, so their time includes the date, as in '1-5
 * 09:05'.
 */
const now = new Date('2027-01-06T08:00:00');

const about = (voucherType: string, content: string, voucherName = ''): Bulletin => ({
  bulletinId: 1,
  voucherType,
  created: '2027-01-05 09:05:00',
  readed: false,
  bulletinVo: { title: '已确认', voucherNo: 'A1', voucherName, content },
});

// The raw line break inside a JSON string is not valid JSON, yet the amount must still be read.
test.each<[string, Bulletin, boolean, object]>([
  ['an order', about('ORDER', '{"amount":12.5,"img":"/a.png"}'), false, { amount: 12.5, picture: '/a.png' }],
  ['a raw line break', about('PAYMENT', '{"memo":"a\nb","amount":3}'), false, { document: '支付单号：A1', amount: 3 }],
  ['hidden prices', about('REFUND', '{"amount":3}'), true, { amount: '***' }],
  ['an unnamed return', about('SALERETURN', '{"amount":3}'), false, { document: '退货单号：A1', amount: undefined }],
  ['a named return', about('SALERETURN', '{"amount":3}', '退单'), false, { document: '退单号：A1', amount: 3 }],
  ['no JSON', about('REBATE', '满额返利'), false, { amount: undefined, picture: undefined, time: '1-5 09:05' }],
])('a message about %s', (_, bulletin, isHidden, expected) => {
  expect(bulletinView(bulletin, isHidden, now)).toMatchObject(expected);
});

test('a message of today shows its time only', () => {
  expect(bulletinView(about('ORDER', ''), false, new Date('2027-01-05T23:00:00')).time).toBe('09:05');
});

// Where the earlier month lacks the day, its last day counts: one month before 31 March 2026 is 28
// February.
test.each([
  ['2026-12-23', 1, '2026-11-23'],
  ['2026-01-31', 3, '2025-10-31'],
  ['2026-03-31', 1, '2026-02-28'],
  ['2028-05-31', 3, '2028-02-29'],
])('from %s, %i months back are %s', (today, months, startDate) => {
  expect(lastMonths(months, new Date(`${today}T12:00:00`))).toEqual({ startDate, endDate: today });
});
