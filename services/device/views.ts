import { outsideAddress } from '../../app/device';
import { isAndroid, shell } from '../../app/host';
import { isMultilingual } from '../../app/multilingual';
import { settings } from '../../app/settings';
import type { ChildView } from '../../records/nativeShell';

/** Pages of the client that the server delivers in the user's language. */
const TRANSLATED = ['pages/barCode.html', 'pages/scanCode.html'];

let current: ChildView | null = null;

/** The child web view opened last, while it is open. */
export const openedView = (): ChildView | null => current;

function openChild(url: string, extras?: Record<string, unknown>, id = 'commonWebView'): ChildView {
  const child = shell()!.views.open({ url: new URL(url, document.baseURI).href, id, extras });
  child.on('closed', () => {
    if (current === child) current = null;
  });
  current = child;
  return child;
}

const onServer = (url: string) => `${settings.serviceUrl}/${url}`;

/** Where a page of the client lies that stands alone. */
const ownPage = (url: string) => (isMultilingual() && TRANSLATED.includes(url) ? onServer(url) : url);

/** Shows the page on which one barcode after the other is scanned. It keeps them itself, for this user. */
export const openCodeScanner = (userName: string): ChildView =>
  openChild(ownPage('pages/scanCode.html'), { userName }, 'pages/scanCode.html');

/** Shows a page over the client; a host without child views goes to it. Outside pages get a frame with a way back. */
export function openWebView(url: string, isOuter = false, activeType = ''): ChildView | null {
  const address = outsideAddress(url);
  if (!shell()) {
    if (address) location.href = address;
    return null;
  }
  if (!isOuter) return openChild(ownPage(url));
  if (!address) return null;
  const host = `pages/externalPage.html?outsideurl=${encodeURIComponent(address)}&activeType=${activeType}`;
  return openChild(isAndroid() ? onServer(host) : host);
}

interface OutsidePage {
  url: string;
  activeType?: string;
  name?: string;
  title?: string;
}

/** Shows an outside page under a title bar of ours. */
export function openNewView({ url, activeType, name, title }: OutsidePage): ChildView | null {
  const address = outsideAddress(url);
  if (!address) return null;
  if (shell()) {
    return openChild('pages/externalsPage.html', { redictUrl: address, activeType, title: name || title });
  }
  location.href = address;
  return null;
}
