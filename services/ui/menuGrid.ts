import { html, icon, type TemplateResult } from './html';

interface GridEntry {
  name: string;
  /** Stands in place of the icon. */
  picture?: string;
  icon?: string;
  tapped: () => void;
}

/** A card of pictures with their names, four in a row, each leading somewhere. */
export const menuGrid = (entries: GridEntry[]): TemplateResult => html`
  <nav class="menu-grid">
    ${entries.map(
      (entry) => html`
        <button class="menu-entry" @click=${entry.tapped}>
          <span class="menu-picture">
            ${entry.picture ? html`<img src=${entry.picture} alt="" loading="lazy" />` : icon(entry.icon ?? 'layout-grid')}
          </span>
          ${entry.name}
        </button>`,
    )}
  </nav>`;
