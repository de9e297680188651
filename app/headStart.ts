import { onLoginEnd, session } from './session';
import { onDevice, store } from './store';

declare global {
  interface Window {
    /**
     * What the index page has asked for: replies by the JSON text of the request, nothing for one that failed, and by the
     * address of a file whether it has come.
     */
    headStart?: Map<string, Promise<unknown>>;
  }
}

const KEY = 'headStart';

/** What this start has read; absent once its first page stands. */
let reads: Set<string> | undefined = new Set();

/** Sends a request. Fails unless it brings JSON. */
export async function fetchJson(address: string, init: RequestInit): Promise<unknown> {
  const response = await fetch(address, init);
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return response.json();
}

/** The tenant's id joins the addresses once the theme has come: sometimes before other replies, sometimes after. */
const withoutTenant = (request: string): string => request.replace(/corpId=\d+&/, '');

function takeEarlyReply(request: string): Promise<unknown> | undefined {
  for (const [asked, reply] of window.headStart ?? []) {
    if (withoutTenant(asked) !== withoutTenant(request)) continue;
    window.headStart!.delete(asked);
    return reply;
  }
  return undefined;
}

/**
 * Sends a request that changes nothing. What the last start read until its first page stood, the index page has asked
 * for while the scripts were still on their way: the very same request gets that reply.
 */
export async function read(address: string, init: RequestInit): Promise<unknown> {
  const request = JSON.stringify([address, init]);
  reads?.add(request);
  return (await takeEarlyReply(request)) ?? fetchJson(address, init);
}

/** The next start may ask ahead for the files of this first page, and for what has been read until it stood. */
export function endHeadStart(page?: string): void {
  delete window.headStart;
  const seen = reads;
  reads = undefined;
  // A login that isn't stored ends with its page.
  if (!seen || !page || session.token !== store.get('qztoken')) return;
  onDevice.set(KEY, JSON.stringify({ page, reads: [...seen] }));
}

/** What has been read until now is of no use to the next start. */
export function forgetHeadStart(): void {
  delete window.headStart;
  reads?.clear();
  onDevice.remove(KEY);
}

onLoginEnd(forgetHeadStart);
