/**
 * A tenant's own fields: null says there that the user has emptied one, so that it gets no default any more.
 * And what a login hands out for every request to repeat.
 */
const KEPT = /Define$|^parameter$/;

/** What holds an amount, a quantity, a customer's credit, or the status or the kind of a payment. */
const NUMBERS =
  /^f[A-Z]|^i(PayMentStatusCode|PayType|CreditValue|CusCreLine)$|([aA]mount|[bB]alance|[iI]nventory|[mM]oney|[pP]rice|[qQ]uantity|[rR]ate)$/;

const isNumber = (text: string) => /^-?\d+(\.\d+)?$/.test(text);

/**
 * A server that adds up in floating point sends 1052.0000000000002 for 1052. What has no end, like the third of a price,
 * is no such noise and stays.
 */
function meant(number: number): number {
  // Beyond 9e9 there are no digits left for it.
  if (Number.isInteger(number) || Math.abs(number) > 9e9) return number;
  const rounded = Math.round(number * 1e6) / 1e6;
  return Math.abs(rounded - number) < 1e-12 * Math.max(1, Math.abs(number)) ? rounded : number;
}

/**
 * Puts right what the server writes, in a record and in all that it holds: null where it has nothing, which is left out,
 * numbers written as texts, "12.00" for 12, and what it has added up in floating point.
 */
export function tidy<T>(record: T, keepsNulls = false): T {
  return tidied('', record, keepsNulls) as T;
}

/** Large replies pass through here: a copy is made several times faster than fields are deleted. */
function tidied(name: string, value: unknown, keepsNulls: boolean): unknown {
  if (typeof value === 'number') return meant(value);
  if (typeof value === 'string')
    return !keepsNulls && isNumber(value) && NUMBERS.test(name) ? meant(Number(value)) : value;
  if (typeof value !== 'object' || value === null) return value;
  const keeps = keepsNulls || KEPT.test(name);
  if (Array.isArray(value)) return value.map((item) => tidied('', item, keeps));
  const record = value as Record<string, unknown>;
  const copy: Record<string, unknown> = {};
  for (const field in record) {
    if (record[field] !== null || keeps) copy[field] = tidied(field, record[field], keeps);
  }
  return copy;
}
