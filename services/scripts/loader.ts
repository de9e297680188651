import { mayExtend } from '../../app/pageLoader';
import { settings } from '../../app/settings';

/** What tenant scripts find in `vn.loader`. The build does the rest of what a page loader did. */

/** A container that holds the markup. Nothing in it runs or loads before it joins the page. */
export function getNode(markup?: string): HTMLElement | undefined {
  if (!markup) return undefined;
  const container = document.implementation.createHTMLDocument().createElement('div');
  container.innerHTML = markup;
  return container;
}

function isAmong(address: string | undefined, present: string[]): boolean {
  if (!address?.trim()) return true;
  const wanted = new URL(address.trim(), document.baseURI).href.toLowerCase();
  return present.some((known) => known.toLowerCase() === wanted);
}

export const hasScript = (address?: string): boolean =>
  isAmong(
    address,
    [...document.scripts].map(({ src }) => src),
  );

export const hasStyle = (address?: string): boolean =>
  isAmong(
    address,
    [...document.querySelectorAll<HTMLLinkElement>('link[rel=stylesheet]')].map(({ href }) => href),
  );

/** Runs a script file from where tenants' scripts may come. The handler follows in any case, once. */
export function loadScript(address: string, finished = () => {}): void {
  const file = new URL(address, settings.serviceUrl);
  if (!mayExtend(file)) {
    console.warn(`${file.href} isn't loaded: scripts don't come from there`);
    finished();
    return;
  }
  const script = Object.assign(document.createElement('script'), { src: file.href, async: false });
  script.onload = finished;
  script.onerror = finished;
  document.head.append(script);
}
