import DOMPurify from 'dompurify';
import { unsafeHTML } from 'lit-html/directives/unsafe-html.js';
import { html } from './html';

// An element's name would take the place of what the client finds by that name in the window.
DOMPurify.addHook('uponSanitizeAttribute', (element, attribute) => {
  if (attribute.attrName === 'name' && element.localName !== 'map') attribute.keepAttr = false;
});

const allowed = {
  USE_PROFILES: { html: true },
  FORBID_TAGS: ['form', 'style', 'iframe'],
  FORBID_ATTR: ['id'],
  ADD_ATTR: ['target'],
};

/** Markup that the server sends for reading: without scripts, forms or anything that acts, and in its own place. */
export const richText = (markup: string | null | undefined) =>
  html`<div class="rich-text">${unsafeHTML(DOMPurify.sanitize(markup ?? '', allowed))}</div>`;
