import { html, icon, type TemplateResult } from './html';

/** A user's picture; a sign in its place while he has none or it can't be loaded. */
export const avatar = (address?: string): TemplateResult => html`
  <span class="avatar">
    ${icon('user-round')}
    ${address ? html`<img src=${address} alt="" @error=${(event: Event) => (event.target as Element).remove()} />` : ''}
  </span>`;
