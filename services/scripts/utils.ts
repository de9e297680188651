import { isPlainObject, type PlainObject, parseJson } from '../../app/utils';

/** What tenant scripts find in `vn.utils` and the client itself has no use for. */

export const isArray = Array.isArray;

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

/** The markup without its scripts, or without those of one type. Nothing in it runs or loads meanwhile. */
export function removeScriptNode(markup = '', type?: string): string {
  const template = document.createElement('template');
  template.innerHTML = markup;
  for (const script of template.content.querySelectorAll('script')) {
    if (!type || script.type === type) script.remove();
  }
  return template.innerHTML;
}
