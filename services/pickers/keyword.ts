/** Whether an entry with this text is looked for. */
export type Search = (text: string) => boolean;

export const anything: Search = () => true;

/**
 * A keyword is a regular expression; what is typed is also found as it stands, brackets included.
 * While it is no expression yet, the search before it stays in force.
 */
export function toSearch(keyword: string, earlier: Search): Search {
  const typed = keyword.trim();
  try {
    const pattern = new RegExp(typed);
    return (text) => text.includes(typed) || pattern.test(text);
  } catch {
    return earlier;
  }
}
