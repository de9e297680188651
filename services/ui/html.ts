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

/** An icon of the line set; the build collects the names in use into one sprite. */
export function icon(name: string, style = '') {
  return html`<svg class="icon ${style}" aria-hidden="true"><use href="#icon-${name}"></use></svg>`;
}

export const when = <T>(condition: unknown, view: () => T): T | typeof nothing => (condition ? view() : nothing);
