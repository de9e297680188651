import { html, icon, type TemplateResult } from './html';
import { type Layer, openLayer } from './layers';
import { texts } from './texts';

const t = texts('services', 'sheet');

interface SheetOptions {
  title: () => string;
  /** Drawn again on every `update` of the sheet. */
  content: () => TemplateResult;
  /** A class of its own. */
  style?: string;
  /** Called however the sheet closes. */
  closed?: () => void;
}

/** A titled sheet from the lower edge of the screen. */
export function openSheet({ title, content, style = '', closed }: SheetOptions): Layer {
  const layer: Layer = openLayer(
    'sheet',
    () => html`
      <div class="sheet ${style}">
        <div class="sheet-head">
          <h2 class="sheet-title">${title()}</h2>
          <button class="sheet-button" aria-label=${t('关闭')} @click=${() => layer.close()}>${icon('x')}</button>
        </div>
        <div class="sheet-body">${content()}</div>
      </div>`,
    { closed },
  );
  return layer;
}
