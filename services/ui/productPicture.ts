import { html, icon, nothing, type TemplateResult } from './html';
import { hideMissing } from './missingPicture';

/** A square picture that loads when it comes into view, with the stock mark over it. */
export function productPicture(address: string | undefined, mark = ''): TemplateResult {
  return html`
    <span class="product-picture">
      ${icon('image')}
      ${address ? html`<img src=${address} loading="lazy" decoding="async" alt="" @error=${hideMissing} />` : nothing}
      ${mark ? html`<span class="product-mark">${mark}</span>` : nothing}
    </span>`;
}
