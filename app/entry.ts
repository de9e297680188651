import { getUrlParam } from './utils';

function decodedParam(name: string, query: string): string {
  try {
    return decodeURIComponent(getUrlParam(name, query));
  } catch {
    return '';
  }
}

/** A decoded parameter of the address with which the client was opened; "" when it is missing or damaged. */
export const entryParam = (name: string): string => decodedParam(name, location.search);

/** The last one where several have this name: a page on the way here has added it. */
export const lastEntryParam = (name: string): string =>
  decodedParam(name, `?${location.search.slice(1).split('&').reverse().join('&')}`);

/** "#demo" or "#agentDemo" where the address asks for a demo, otherwise "". */
export const demoWanted = (): string => (/^#(demo|agentDemo)$/.test(location.hash) ? location.hash : '');

/** The tenant's company key in the address, under either of its names. */
export const companyKey = (): string => entryParam('comKey') || entryParam('alias');

/** Every parameter of the address that has a value, written into a new one, decoded and encoded once. */
export function passOnEntry(extra: Record<string, string> = {}): string {
  const query = new URLSearchParams(extra);
  for (const [name, value] of new URLSearchParams(location.search)) if (value) query.append(name, value);
  return query.toString();
}
