import { html, type TemplateResult } from './html';

/** A part of a person's name on one of so many colours, always the same for the same id. */
export const personBadge = (text: string, id: number, colours = 8): TemplateResult =>
  html`<span class="person-badge" style="--colour:${id % colours}" aria-hidden="true">${text}</span>`;
