/** An address that a page may lead to; scripts and local files are none. */
export function outsideAddress(address: string): string | undefined {
  try {
    const { protocol, href } = new URL(address, location.href);
    return protocol === 'http:' || protocol === 'https:' ? href : undefined;
  } catch {
    return undefined;
  }
}

/** What the core asks of the phone. A plain browser does it this way; the device bridge replaces it. */
export const device = {
  openWebView(address: string): void {
    const safe = outsideAddress(address);
    if (safe) window.open(safe, '_blank', 'noopener');
  },
  /** Scans a code and answers with its text; nothing when this host cannot. */
  scan: undefined as (() => Promise<string | undefined>) | undefined,
};
