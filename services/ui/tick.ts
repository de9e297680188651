import { html, icon, type TemplateResult, when } from './html';

/** The ring of what may be ticked beside others. */
export const tickMark = (on: boolean): TemplateResult =>
  html`<span class="tick ${on ? 'on' : ''}">${icon('check')}</span>`;

/** Marks the one that is chosen; the others bear nothing. */
export const chosenMark = (on: boolean) => when(on, () => icon('check', 'chosen-mark'));

/** A tick with its name beside it, such as "全选". */
export const labelledTick = (text: string, on: boolean, toggle: () => void): TemplateResult => html`
  <button class="labelled-tick" role="checkbox" aria-checked=${on ? 'true' : 'false'} @click=${toggle}>
    ${tickMark(on)}${text}
  </button>`;

/** A tick before a row of a list. Its label says which row that is. */
export const rowTick = (label: string, on: boolean, toggle: () => void): TemplateResult => html`
  <button class="row-tick" role="checkbox" aria-checked=${on ? 'true' : 'false'} aria-label=${label} @click=${toggle}>
    ${tickMark(on)}
  </button>`;
