import { html, icon, nothing, type TemplateResult } from './html';
import { type Layer, openLayer, topLayer } from './layers';
import { texts } from './texts';

const t = texts('services', 'sidePanel');

interface SidePanelOptions {
  title: string | TemplateResult;
  /** Drawn again on every `update` of the panel. */
  content: () => TemplateResult;
  /** The buttons below the content. */
  buttons?: () => TemplateResult;
  side?: 'left' | 'right';
  /** The content is a list that scrolls by itself, under its search. */
  isList?: boolean;
  /** Called however the panel closes. */
  closed?: () => void;
}

/**
 * A screen that slides in from the side, for the filters of a list. One that is opened over another
 * covers it and leads back to it: so a row of a filter opens what can be chosen.
 */
export function openSidePanel({ title, content, buttons, side = 'right', isList, closed }: SidePanelOptions): Layer {
  const isDeeper = topLayer()?.kind === 'panel';
  const close = () => layer.close();
  const view = () => html`
    <section class="side-panel ${side} ${isDeeper ? 'deeper' : ''}">
      <header class="side-panel-head">
        ${isDeeper ? html`<button class="navbar-link" aria-label=${t('返回')} @click=${close}>${icon('chevron-left')}</button>` : nothing}
        <h2>${title}</h2>
        ${isDeeper ? nothing : html`<button class="navbar-link" aria-label=${t('关闭')} @click=${close}>${icon('x')}</button>`}
      </header>
      <div class="side-panel-content ${isList ? 'list' : ''}">${content()}</div>
      ${buttons ? html`<footer class="bottom-bar">${buttons()}</footer>` : nothing}
    </section>`;
  const layer: Layer = openLayer('panel', view, { closed });
  return layer;
}
