/** Joins parts of an address. Whether a "/" stands between them is seen from the first two alone. */
export function combine(base: string, path: string, ...further: string[]): string {
  return [base, path, ...further].join(base.endsWith('/') || path.startsWith('/') ? '' : '/');
}

/** The raw value of a query parameter, its name compared without regard to case; "" when there is none. */
export function getUrlParam(name: string, url: string = location.href): string {
  for (const piece of url.slice(url.indexOf('?') + 1).split('&')) {
    const end = piece.indexOf('=');
    if (piece.slice(0, Math.max(end, 0)).toUpperCase() === name.toUpperCase()) return piece.slice(end + 1);
  }
  return '';
}

export type PlainObject = Record<string, unknown>;

export function isPlainObject(value: unknown): value is PlainObject {
  if (typeof value !== 'object' || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === null || prototype === Object.prototype;
}

let serial = Math.floor(Math.random() * 100_000);

/** A key for a new line of a document. The last five digits differ within a millisecond. */
export function getGUID(): string {
  serial = (serial + 1) % 100_000;
  return `${String(Date.now()).slice(4)}-${String(serial).padStart(5, '0')}`;
}

/**
 * The record that a JSON text holds, nothing for any other text. The server leaves raw line breaks
 * inside of strings, which JSON doesn't allow.
 */
export function parseJson(text: unknown): PlainObject | undefined {
  if (typeof text !== 'string') return undefined;
  const sound = text.replace(/"(?:[^"\\]|\\.)*"/g, (string) => string.replace(/\n/g, '\\n').replace(/\r/g, '\\r'));
  try {
    const value: unknown = JSON.parse(sound);
    return isPlainObject(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

/** Removes the page's scripts or style sheets whose address contains the name. */
export function removeLinkNode(fileName: string, kind: 'js' | 'css'): void {
  const [selector, address] = kind === 'js' ? ['script[src]', 'src'] : ['link[rel~=stylesheet]', 'href'];
  for (const element of document.querySelectorAll(selector)) {
    if (element.getAttribute(address)?.includes(fileName)) element.remove();
  }
}

/** Fails when the work takes too long. */
export const inTime = <T>(work: Promise<T>, patience: number): Promise<T> =>
  Promise.race([
    work,
    new Promise<never>((_, reject) => setTimeout(() => reject(new Error('It takes too long')), patience)),
  ]);
