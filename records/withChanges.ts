/**
 * A record with what somebody has changed in it. Of its `parts`, such as an address with fields of its own, he has changed
 * single fields, too.
 */
export function withChanges<Fields extends object>(
  record: Fields,
  changes: Partial<Fields>,
  parts: readonly (keyof Fields)[] = [],
): Fields {
  const changed = { ...record, ...changes };
  for (const part of parts) {
    if (changes[part]) changed[part] = { ...record[part], ...changes[part] };
  }
  return changed;
}
