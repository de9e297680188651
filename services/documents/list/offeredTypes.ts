/**
 * The kinds of documents that a reader may choose from, in the order of their rules. One that he was led to is among
 * them. Who may see none still gets the first one, for the server to refuse.
 */
export function offeredTypes<Key extends string, Reader>(
  rules: Record<Key, (reader: Reader) => unknown>,
  reader: Reader,
  asked?: string,
): Key[] {
  const keys = Object.keys(rules) as Key[];
  const offered = keys.filter((key) => rules[key](reader) || key === asked);
  return offered.length > 0 ? offered : keys.slice(0, 1);
}
