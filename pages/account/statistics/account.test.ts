/*
 * Checks how `toAccount` cuts one flat list into the opening row, groups by month and the totals.
 * Each case gives the rows and the expected titles with their voucher numbers.
 */
import { expect, test } from 'vitest';
import type { AccountRow } from '../../../records/statistics';
import { toAccount } from './account';

const row = (cVoucherNo: string, month: number, year = 2026): AccountRow => ({ cVoucherNo, year, month });
const [opening, totals] = [{ cVoucherTypeName: '期初余额' }, { fOrderPrice: 1 }];

// D gets a second heading for January because only neighbouring rows are joined; E shows that the
// year counts too.
test.each<[string, AccountRow[], [string, string[]][]]>([
  ['nothing', [], []],
  ['one row is both ends', [opening], []],
  ['no documents', [opening, totals], []],
  [
    'a heading for each change of the month',
    [opening, row('A', 1), row('B', 1), row('C', 2), row('D', 1), row('E', 1, 2027), totals],
    [
      ['2026-1', ['A', 'B']],
      ['2026-2', ['C']],
      ['2026-1', ['D']],
      ['2027-1', ['E']],
    ],
  ],
])('%s', (_, rows, months) => {
  const account = toAccount(rows);
  // For an empty list both ends are undefined; for a single row both are that row.
  expect([account.opening, account.totals]).toEqual([rows[0], rows.at(-1)]);
  expect(account.months.map(({ title, rows: own }) => [title, own.map(({ cVoucherNo }) => cVoucherNo)])).toEqual(
    months,
  );
});
