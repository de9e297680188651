import { linkIn } from '../../records/patterns';

/** What a scanned text asks for. */
export type ScanAction =
  | { kind: 'join'; alias: string; bizId: string; query: string }
  | { kind: 'scanCentre'; url: string }
  | { kind: 'link'; address: string }
  | { kind: 'page'; url: string };

/** What the link hands on to the page that it asks for. */
function passedOn(link: URL): string {
  const query = new URLSearchParams({ from: 'home' });
  for (const [name, value] of link.searchParams) {
    // Chat apps add a `from` of their own to what is shared.
    if (value && name !== 'from') query.append(name, value);
  }
  return query.toString();
}

export function readScan(text: string): ScanAction {
  const link = linkIn(text);
  if (link) {
    const parameter = (name: string) => link.searchParams.get(name) ?? '';
    const query = passedOn(link);
    switch (parameter('_redirect')) {
      case 'join':
        return { kind: 'join', alias: parameter('alias'), bizId: parameter('bizId'), query };
      case 'wxScan':
        return { kind: 'scanCentre', url: `pages/wxScan.html?${query}` };
      default:
        return { kind: 'link', address: link.href };
    }
  }
  const value = encodeURIComponent(text);
  return /QD-[A-Za-z0-9]+$/.test(text)
    ? { kind: 'page', url: `pages/reviceOrder.html?deliveryNo=${value}` }
    : { kind: 'page', url: `pages/products.html?keyword=${value}&nosort=yes&dataType=searchProduct` };
}

/** WeChat writes the format in front of a bar code: "EAN_13,6901234567892". */
export const withoutFormat = (result: string): string =>
  result.replace(/^(?:(?:EAN|UPC|CODE)_[A-Z\d]+|ITF|CODABAR),/, '');
