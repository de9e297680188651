import type { AccountRow } from '../../../records/statistics';

export interface Account {
  opening?: AccountRow;
  months: { title: string; rows: AccountRow[] }[];
  totals?: AccountRow;
}

/** Tells apart what the server sends in one list: the opening row, the documents, the totals. */
export function toAccount(rows: AccountRow[]): Account {
  const months: Account['months'] = [];
  for (const row of rows.slice(1, -1)) {
    const title = `${row.year}-${row.month}`;
    const month = months.at(-1);
    if (month?.title === title) month.rows.push(row);
    else months.push({ title, rows: [row] });
  }
  return { opening: rows[0], months, totals: rows.at(-1) };
}
