/*
 * Translates an address into a page with its query, or failing that into an outside address.
 * linkTarget reads the query once and hands it to the builder of the first matching route.
 */
import { outsideAddress } from '../../app/device';

/** Where a link of the supplier's web site leads: to a screen of ours, or out. */
export type LinkTarget = { page: string } | { outside: string };

const SCREENS: [route: string, page: (query: URLSearchParams) => string][] = [
  ['agentpage/products/list?', (query) => `pages/products.html?${new URLSearchParams({ id: query.get('id')! })}`],
  ['agentpage/products/index?', productPage],
  ['corppage/products/preview?', productPage],
  ['agentpage/notices/notice?', noticePage],
  ['corp/settings/noticeSetting?', noticePage],
];

function productPage(query: URLSearchParams): string {
  // The id is there because linkTarget looks for a screen only when it isn't empty; a missing
  // bizProductId is passed on as an empty parameter.
  const parameters = { pid: query.get('id')!, bizProductId: query.get('bizProductId') ?? '' };
  return `pages/productDetail.html?${new URLSearchParams(parameters)}`;
}

function noticePage(query: URLSearchParams): string {
  return `pages/noticeDetail.html?${new URLSearchParams({ id: query.get('id')! })}`;
}

export function linkTarget(address: string | null | undefined): LinkTarget | undefined {
  if (!address) return undefined;
  // Without a "?" the whole address is parsed, which opens no screen, since each route ends in
  // "?".
  const query = new URLSearchParams(address.slice(address.indexOf('?') + 1));
  const screen = query.get('id') ? SCREENS.find(([route]) => address.includes(route)) : undefined;
  if (screen) return { page: screen[1](query) };
  const outside = outsideAddress(address);
  return outside ? { outside } : undefined;
}
