/*
 * Pins down the rules by which an order's base information is opened, judged and merged back. Two
 * opposite sets of rights, `dealer` and `manager`, show that a change gets through only where its
 * user may make it. Merged results are mostly compared with the whole of `info`, so a field that
 * changed by mistake fails the test as well.
 */
import { describe, expect, test } from 'vitest';
import type { BaseInfo } from '../subScreens';
import { type Editing, earliestReceipt, formatTime, openForm, problemOf, resultOf } from './baseInfoForm';

/**
 * Handed in as `today`, so that the expected days don't depend on the clock.
 */
const TODAY = '2026-12-23';
const dealer: Editing = { receiver: true, day: true, salesman: false, freight: false, orderDate: false };
const manager: Editing = { receiver: false, day: false, salesman: true, freight: true, orderDate: true };
/**
 * The country code has no plus sign here, which lets a test see `resultOf` put one before it.
 */
const info: BaseInfo = {
  agentName: '百味源',
  dOrderCreateDate: '--',
  cReceiveContacter: '周雨桐',
  cReceiveContacterPhone: '13600000001',
  cReceiveContacterCountryCode: '62',
  dOrderDate: '2020-07-01 09:05:07',
  isShowHopeReceiveDate: true,
};

test('a changed order date keeps its time of day', () => {
  expect(formatTime('2020-07-02', '2020-07-01 09:05:07')).toBe('2020-07-02 09:05:07');
  // Without an earlier date the time is that of the clock, so only its shape can be checked.
  expect(formatTime('2020-07-02')).toMatch(/^2020-07-02 \d\d:\d\d:\d\d$/);
  expect(formatTime('', '2020-07-01 09:05:07')).toBe('');
});

// The later of today and the day before sending wins: sending on the 30th gives the 29th, while
// sending on December 1st gives November 30th, which is past, so today stands.
test.each([
  ['nothing is known', undefined, TODAY],
  ['goods go out later', '2026-12-30 00:00:00', '2026-12-29'],
  ['goods have gone out', '2026-12-01', TODAY],
])('the calendar begins with the first day that counts: %s', (_, sent, first) => {
  expect(earliestReceipt(sent, TODAY)).toBe(first);
});

// The day is judged before the contact: the first row has both wrong and gets the message about
// the day.
test.each<[string, Partial<BaseInfo>, Editing, string | undefined]>([
  ['yesterday', { dHopeReceiveDate: '2026-12-22', cReceiveContacter: '' }, dealer, '请输入正确的期望收货日期'],
  ['today', { dHopeReceiveDate: TODAY }, dealer, undefined],
  ['no day, which is required', { isRequiredHopeReceiveDate: true }, dealer, '请输入期望收货日期'],
  ['no day, and none is asked', { isRequiredHopeReceiveDate: true, isShowHopeReceiveDate: false }, dealer, undefined],
  [
    'no day, which must be given even where the customer’s data is locked',
    { isRequiredHopeReceiveDate: true, cReceiveContacter: '' },
    { ...dealer, receiver: false },
    '请输入期望收货日期',
  ],
  ['no contact', { cReceiveContacter: ' ' }, dealer, '请输入收货联系人姓名'],
  ['no contact, seen by who can’t change it', { cReceiveContacter: '' }, manager, undefined],
])('%s', (_, part, editing, problem) => {
  expect(problemOf({ ...info, ...part }, editing, TODAY)).toBe(problem);
});

describe('the order gets', () => {
  const edit = (part: Partial<BaseInfo>, editing: Editing) => resultOf({ ...openForm(info), ...part }, info, editing);

  // The freight of 9 is dropped, since a dealer may not change it.
  test('from its customer the receipt; an emptied phone stays as it was', () => {
    expect(edit({ cReceiveContacter: '李大壮', cReceiveContacterPhone: '', fReight: 9 }, dealer)).toEqual({
      ...info,
      cReceiveContacter: '李大壮',
      countryCode: '+62',
      cReceiveContacterCountryCode: '+62',
    });
  });

  test.each([
    ['that nobody touched, as it was', '2026-12-28', '2026-12-28 08:00:00'],
    ['that was chosen', '2026-12-30', '2026-12-30'],
    ['that was emptied, no more', '', null],
  ])('a day %s', (_, dHopeReceiveDate, expected) => {
    // The form holds only the day, 2026-12-28, so an equal day counts as untouched and the full
    // date with 08:00:00 survives.
    const before = { ...info, dHopeReceiveDate: '2026-12-28 08:00:00' };
    expect(resultOf({ ...openForm(before), dHopeReceiveDate }, before, dealer).dHopeReceiveDate).toBe(expected);
  });

  test('from a manager salesman, freight and date', () => {
    const changed = { iCorpContactId: 501, cCorpContactUserName: '林晓燕', fReight: '12.5', dOrderDate: '2020-07-02' };
    expect(edit({ ...changed, cReceiveContacter: '李大壮' }, manager)).toEqual({
      ...info,
      ...changed,
      fReight: 12.5,
      dOrderDate: '2020-07-02 09:05:07',
    });
    // An emptied freight becomes the number 0, which is not filtered out as empty and so replaces
    // 25.5.
    expect(resultOf({ ...info, fReight: '' }, { ...info, fReight: 25.5 }, manager).fReight).toBe(0);
  });
});
