import DOMPurify from 'dompurify';
import { unsafeHTML } from 'lit-html/directives/unsafe-html.js';

/** Markup that the server sends for reading: without scripts, forms or anything that acts. */
export const richText = (markup: string | null | undefined) =>
  unsafeHTML(DOMPurify.sanitize(markup ?? '', { FORBID_TAGS: ['form', 'style', 'iframe'], ADD_ATTR: ['target'] }));
