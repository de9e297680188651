import { html, type TemplateResult } from './html';

interface SideLink {
  text: string;
  isOn: boolean;
  tapped: () => void;
  /** It belongs to the one above it. */
  isBelow?: boolean;
}

/** A column of names; what belongs to the chosen one stands beside it. */
export const sideLinks = (links: SideLink[]): TemplateResult => html`
  <nav class="side-links">
    ${links.map(
      ({ text, isOn, tapped, isBelow }) => html`
        <button
          class="side-link ${isOn ? 'on' : ''} ${isBelow ? 'below' : ''}"
          aria-pressed=${isOn ? 'true' : 'false'}
          @click=${tapped}
        >${text}</button>`,
    )}
  </nav>`;
