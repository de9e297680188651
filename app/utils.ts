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

type PlainObject = Record<string, unknown>;

export const isArray = Array.isArray;

export function isPlainObject(value: unknown): value is PlainObject {
  if (typeof value !== 'object' || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === null || prototype === Object.prototype;
}

function mergeInto(target: PlainObject, source: PlainObject, deep: boolean): void {
  for (const key in source) {
    const value = source[key];
    // Server data may carry this key; following it would change every object there is.
    if (key === '__proto__' || value === target || value === undefined) continue;
    const present = target[key];
    if (deep && isArray(value)) target[key] = extend(true, isArray(present) ? present : [], value);
    else if (deep && isPlainObject(value)) target[key] = extend(true, isPlainObject(present) ? present : {}, value);
    else target[key] = value;
  }
}

type Source = object | null | undefined;
type Merged<Sources> = Sources extends [infer First, ...infer Rest]
  ? (First extends object ? First : unknown) & Merged<Rest>
  : unknown;

/**
 * Copies the sources' properties into the target and returns it. With true first, nested records and
 * lists are merged as copies. Absent values never overwrite.
 */
export function extend<Target extends object, Sources extends Source[]>(
  deep: boolean,
  target?: Target,
  ...sources: Sources
): Target & Merged<Sources>;
export function extend<Target extends object, Sources extends Source[]>(
  target: Target,
  ...sources: Sources
): Target & Merged<Sources>;
export function extend(first: unknown, ...rest: unknown[]): unknown {
  const deep = first === true;
  const [given, ...sources] = typeof first === 'boolean' ? rest : [first, ...rest];
  const target = (typeof given === 'object' && given) || typeof given === 'function' ? given : {};
  for (const source of sources) mergeInto(target as PlainObject, (source ?? {}) as PlainObject, deep);
  return target;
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

export const isJson = (text: unknown): boolean => parseJson(text) !== undefined;

export function jsLoaded(url: string, onLoaded?: () => void): void {
  const script = document.createElement('script');
  script.src = url;
  script.addEventListener('load', () => onLoaded?.());
  document.head.append(script);
}

/** Runs the handler once the style sheet is there, also when it is there already. */
export function styleOnload(link: HTMLLinkElement, onLoaded: () => void): void {
  if (link.sheet) setTimeout(onLoaded);
  else link.addEventListener('load', () => onLoaded(), { once: true });
}

/** Removes the page's scripts or style sheets whose address contains the name. */
export function removeLinkNode(fileName: string, kind: 'js' | 'css'): void {
  const [selector, address] = kind === 'js' ? ['script[src]', 'src'] : ['link[rel~=stylesheet]', 'href'];
  for (const element of document.querySelectorAll(selector)) {
    if (element.getAttribute(address)?.includes(fileName)) element.remove();
  }
}

/** The markup without its scripts, or without those of one type. Nothing in it runs or loads meanwhile. */
export function removeScriptNode(markup: string, type?: string): string {
  const template = document.createElement('template');
  template.innerHTML = markup;
  for (const script of template.content.querySelectorAll('script')) {
    if (!type || script.type === type) script.remove();
  }
  return template.innerHTML;
}

/** Fails when the work takes too long. */
export const inTime = <T>(work: Promise<T>, patience: number): Promise<T> =>
  Promise.race([
    work,
    new Promise<never>((_, reject) => setTimeout(() => reject(new Error('It takes too long')), patience)),
  ]);
