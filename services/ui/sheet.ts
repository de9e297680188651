import { stayAboveKeyboard } from './aboveKeyboard';
import { createRef, html, icon, ref, type TemplateResult } from './html';
import { type Layer, openLayer } from './layers';
import { texts } from './texts';

const t = texts('services', 'sheet');

interface SheetOptions {
  title: () => string;
  /** Drawn again on every `update` of the sheet. */
  content: () => TemplateResult;
  /** A button in its head. */
  action?: () => TemplateResult;
  /** Stays under the content while that scrolls. */
  foot?: () => TemplateResult;
  /** A class of its own. */
  style?: string;
  /** Called however the sheet closes. */
  closed?: () => void;
}

/** A titled sheet from the lower edge of the screen. */
export function openSheet({ title, content, action, foot, style = '', closed }: SheetOptions): Layer {
  const sheet = createRef<HTMLElement>();
  const layer: Layer = openLayer(
    'sheet',
    () => html`
      <div class="sheet ${style}" ${ref(sheet)}>
        <div class="sheet-head">
          <h2 class="sheet-title">${title()}</h2>${action?.()}
          <button class="sheet-button" aria-label=${t('关闭')} @click=${() => layer.close()}>${icon('x')}</button>
        </div>
        <div class="sheet-body">${content()}</div>
        ${foot?.()}
      </div>`,
    {
      closed() {
        release();
        closed?.();
      },
    },
  );
  const release = stayAboveKeyboard(sheet.value!.parentElement!);
  return layer;
}
