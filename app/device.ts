import { isApp } from './host';
import { settings } from './settings';

/** Where something lies that the server names. Relative addresses are its own, also in the app, whose pages are files. */
export const serverAddress = (address: string): string =>
  isApp()
    ? new URL(address.replace(/^\.?\/(?!\/)/, ''), `${settings.serviceUrl}/`).href
    : new URL(address, document.baseURI).href;

/** An address that a page may lead to; scripts and local files are none. People leave out the "http://" of "www.…". */
export function outsideAddress(address: string): string | undefined {
  try {
    const { protocol, href } = new URL(serverAddress(address.replace(/^\s*(?=www\.)/i, 'http://')));
    return protocol === 'http:' || protocol === 'https:' ? href : undefined;
  } catch {
    return undefined;
  }
}

interface Device {
  /** Shows an outside page. */
  openWebView(address: string): void;
  /** Opens a server-defined menu or link. */
  openLink(link: { url?: string; openType?: number }): Promise<void>;
  /** Scans a code and answers with its text, if this screen is to deal with it. Absent where nothing can scan. */
  scan?(): Promise<string | undefined>;
  /** Scans a code and opens what it leads to. */
  scanAndOpen(): Promise<void>;
}

/** What the core and the screens ask of the phone. The device services fill it in before anything else runs. */
export const device = {} as Device;
