/** A tenant's own fields: null says there that the user has emptied one, so that it gets no default any more. */
const OWN_FIELDS = /Define$/;

/** What holds an amount, a quantity, or the status of a payment. */
const NUMBERS =
  /^f[A-Z]|^iPayMentStatusCode$|([aA]mount|[bB]alance|[iI]nventory|[mM]oney|[pP]rice|[qQ]uantity|[rR]ate)$/;

const isNumber = (text: string) => /^-?\d+(\.\d+)?$/.test(text);

/**
 * A server that adds up in floating point sends 1052.0000000000002 for 1052. What has no end, like the third of a price,
 * is no such noise and stays.
 */
function meant(number: number): number {
  // Beyond that there are no digits left for it.
  if (Math.abs(number) > 9e9) return number;
  const rounded = Math.round(number * 1e6) / 1e6;
  return Math.abs(rounded - number) < 1e-12 * Math.max(1, Math.abs(number)) ? rounded : number;
}

/**
 * Puts right what the server writes, in a record and in all that it holds: null where it has nothing, which is taken
 * out, numbers written as texts, "12.00" for 12, and what it has added up in floating point.
 */
export function tidy<T>(record: T, keepsNulls = false): T {
  if (typeof record !== 'object' || record === null) return record;
  const fields = record as Record<string, unknown>;
  for (const [name, field] of Object.entries(fields)) {
    if (typeof field === 'number') fields[name] = meant(field);
    else if (typeof field === 'string') {
      if (!keepsNulls && isNumber(field) && NUMBERS.test(name)) fields[name] = meant(Number(field));
    } else if (field !== null) tidy(field, keepsNulls || OWN_FIELDS.test(name));
    else if (!keepsNulls && !Array.isArray(record)) delete fields[name];
  }
  return record;
}
