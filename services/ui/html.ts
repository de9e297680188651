import { html, nothing } from 'lit-html';
import { guard as litGuard } from 'lit-html/directives/guard.js';
import { repeat as litRepeat } from 'lit-html/directives/repeat.js';
import { texts } from './texts';

export type { TemplateResult } from 'lit-html';
export { nothing, render, svg } from 'lit-html';
export { keyed } from 'lit-html/directives/keyed.js';
export { live } from 'lit-html/directives/live.js';
export { createRef, ref } from 'lit-html/directives/ref.js';
export { html };

const t = texts('services', 'html');

/** Draws a part of a list. What can't be drawn costs its own place, not the whole page. */
export function drawSafely(view: () => unknown): unknown {
  try {
    return view();
  } catch (failure) {
    console.error(failure);
    return html`<p class="list-end">${t('这条内容暂时无法显示')}</p>`;
  }
}

export const repeat = <Row>(rows: Iterable<Row>, keyOf: (row: Row) => unknown, draw: (row: Row) => unknown): unknown =>
  litRepeat(rows, keyOf, (row) => drawSafely(() => draw(row)));

/** Draws again only after one of the values has changed. */
export const guard = (values: unknown[], view: () => unknown): unknown => litGuard(values, () => drawSafely(view));

let shapes: Record<string, string> | undefined;

/** An icon of the line set; the build puts those into every page that the sources name as an `icon`. */
export function icon(name: string, style = '') {
  shapes ??= JSON.parse(document.getElementById('icons')!.textContent!) as Record<string, string>;
  // Journeys fail where this does. A user loses only the icon: tenant scripts, too, may name one that isn't there.
  console.assert(shapes[name], 'The build has seen no icon', name);
  return html`<svg class="icon ${style}" viewBox="0 0 24 24" aria-hidden="true" .innerHTML=${shapes[name]}></svg>`;
}

export const when = <T>(condition: unknown, view: () => T): T | typeof nothing => (condition ? view() : nothing);
