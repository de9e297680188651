import { html, nothing } from 'lit-html';

export type { TemplateResult } from 'lit-html';
export { nothing, render, svg } from 'lit-html';
export { classMap } from 'lit-html/directives/class-map.js';
export { guard } from 'lit-html/directives/guard.js';
export { keyed } from 'lit-html/directives/keyed.js';
export { live } from 'lit-html/directives/live.js';
export { createRef, type Ref, ref } from 'lit-html/directives/ref.js';
export { repeat } from 'lit-html/directives/repeat.js';
export { styleMap } from 'lit-html/directives/style-map.js';
export { html };

let shapes: Record<string, string> | undefined;

/** An icon of the line set; the build puts those in use into every page. */
export function icon(name: string, style = '') {
  shapes ??= JSON.parse(document.getElementById('icons')!.textContent!) as Record<string, string>;
  return html`<svg class="icon ${style}" viewBox="0 0 24 24" aria-hidden="true" .innerHTML=${shapes[name]}></svg>`;
}

export const when = <T>(condition: unknown, view: () => T): T | typeof nothing => (condition ? view() : nothing);
