/** The server writes null where it has nothing. In records that are only read, such fields are taken out. */
export function withoutNulls<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  const fields = value as Record<string, unknown>;
  for (const [name, field] of Object.entries(fields)) {
    if (field === null && !Array.isArray(value)) delete fields[name];
    else withoutNulls(field);
  }
  return value;
}
