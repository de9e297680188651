/** An address that a page may lead to; scripts and local files are none. */
export function outsideAddress(address: string): string | undefined {
  try {
    const { protocol, href } = new URL(address, location.href);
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
