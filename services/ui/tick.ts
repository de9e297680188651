import { html, icon, type TemplateResult } from './html';

/** A tick with its name beside it, such as "全选". */
export const labelledTick = (text: string, on: boolean, toggle: () => void): TemplateResult => html`
  <button class="labelled-tick" role="checkbox" aria-checked=${on ? 'true' : 'false'} @click=${toggle}>
    <span class="tick ${on ? 'on' : ''}">${icon('check')}</span>${text}
  </button>`;
