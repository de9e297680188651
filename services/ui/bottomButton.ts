import { html, type TemplateResult } from './html';

/** The one thing to do on a screen, in reach of the thumb. */
export const bottomButton = (text: string, press: () => void): TemplateResult => html`
  <footer class="bottom-bar"><button class="button wide" @click=${press}>${text}</button></footer>`;
