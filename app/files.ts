/** Nothing has come of a file for so long: the user's next try asks for it anew. */
const PATIENCE = 14_000;

export const absolute = (address: string): string => new URL(address, document.baseURI).href;

/** Fetches a file of the client to its last byte. */
export async function fetchFile(address: string): Promise<Response> {
  const stopped = new AbortController();
  let watch: ReturnType<typeof setTimeout> | undefined;
  const waitOn = () => {
    clearTimeout(watch);
    watch = setTimeout(() => stopped.abort(), PATIENCE);
  };
  try {
    waitOn();
    const response = await fetch(absolute(address), { signal: stopped.signal });
    const reader = response.body?.getReader();
    do waitOn();
    while (reader && !(await reader.read()).done);
    return response;
  } finally {
    clearTimeout(watch);
  }
}

async function bring(address: string): Promise<void> {
  // The index page asks ahead for the first page's.
  const early = window.headStart?.get(address);
  if (early && (await early)) return;
  const { ok, status } = await fetchFile(address);
  if (!ok) throw new Error(`${address}: HTTP ${status}`);
}

/** What lies in the browser's cache, or is on its way there. */
const cached = new Map<string, Promise<void>>();

function cache(address: string): Promise<void> {
  const known = cached.get(address);
  if (known) return known;
  const coming = bring(address);
  cached.set(address, coming);
  coming.catch(() => cached.delete(address));
  return coming;
}

/** Safari asks again for a module that didn't come, and keeps no files in a private window: there each would come twice. */
const isSafari = navigator.vendor.startsWith('Apple');

/**
 * Brings files into the browser's cache, from where scripts are imported then. Chromium up to 152 remembers of a module that
 * it didn't come: as long as the client is open, it fails without being asked for, and so do all that need it.
 */
export async function cacheFiles(addresses: string[]): Promise<void> {
  if (!isSafari) await Promise.all(addresses.map(cache));
}

/** All the files that a module takes which our own code imports, itself first. The build writes this into the index page. */
const modules: Record<string, string[]> = JSON.parse(document.getElementById('modules')?.textContent || '{}');

/** The build puts this in the place of our own `import()`. */
async function obtain(module: string): Promise<unknown> {
  const files = modules[module]!;
  await cacheFiles(files);
  return import(absolute(files[0]!));
}
Object.assign(window, { obtain });
