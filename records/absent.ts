/**
 * The server writes null where it has nothing. Such fields are taken out, except in the records named by `except`:
 * those in which null says something, and that are sent back.
 */
export function withoutNulls<T>(value: T, except: string[] = []): T {
  if (typeof value !== 'object' || value === null) return value;
  const fields = value as Record<string, unknown>;
  for (const [name, field] of Object.entries(fields)) {
    if (field === null && !Array.isArray(value)) delete fields[name];
    else if (!except.includes(name)) withoutNulls(field, except);
  }
  return value;
}
