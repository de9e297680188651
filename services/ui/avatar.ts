import { html, icon, type TemplateResult } from './html';
import { hideMissing } from './missingPicture';

/** A user's picture; a sign in its place while he has none or it can't be loaded. */
export const avatar = (address?: string): TemplateResult => html`
  <span class="avatar">
    ${icon('user-round')}
    ${address ? html`<img src=${address} alt="" @error=${hideMissing} />` : ''}
  </span>`;
