/** An id that none of the records has. */
export const nextId = (records: { id?: number }[]): number => Math.max(0, ...records.map(({ id = 0 }) => id)) + 1;
