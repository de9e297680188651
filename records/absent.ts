import { withoutNoise } from './money';

/** A tenant's own fields: null says there that the user has emptied one, so that it gets no default any more. */
const OWN_FIELDS = /Define$/;

/**
 * The server writes null where it has nothing. Such fields are taken out of a record and all that it holds. Amounts that
 * it has added up in floating point become what they mean.
 */
export function withoutNulls<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  const fields = value as Record<string, unknown>;
  for (const [name, field] of Object.entries(fields)) {
    if (field === null && !Array.isArray(value)) delete fields[name];
    else if (typeof field === 'number') fields[name] = withoutNoise(field);
    else if (!OWN_FIELDS.test(name)) withoutNulls(field);
  }
  return value;
}
