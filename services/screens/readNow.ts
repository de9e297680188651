import { busy, texts, toast } from '../ui';

const t = texts('services', 'readNow');

/**
 * Reads a record again before it is saved. Answers nothing when it didn't come, or when it is gone (the reading says so
 * with null): the user has been told.
 */
export async function readNow<Fields>(reading: Promise<Fields | null | undefined>): Promise<Fields | undefined> {
  const record = await busy(reading);
  if (record === null) toast(t('该记录已删除'), 'tips');
  return record ?? undefined;
}

/** The record of a list that has no request of its own: null when it is gone. */
export async function rowIn<Row extends { id?: number }>(
  list: Promise<Row[] | undefined>,
  id: unknown,
): Promise<Row | null | undefined> {
  const rows = await list;
  return rows && (rows.find((row) => String(row.id) === String(id)) ?? null);
}
