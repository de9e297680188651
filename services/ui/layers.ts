import { html, render, type TemplateResult } from './html';

/** Something drawn over the pages: a dialog, a sheet, a popup, a menu or a side panel. */
export interface Layer {
  kind: 'dialog' | 'sheet' | 'popup' | 'menu' | 'panel';
  /** Draws the layer again after its state has changed. */
  update(): void;
  close(): void;
}

interface LayerOptions {
  /** Called however the layer closes. */
  closed?: () => void;
  /** A tap beside the layer does not close it. */
  fixed?: boolean;
}

const open: Layer[] = [];

export function openLayer(kind: Layer['kind'], view: () => TemplateResult, options: LayerOptions = {}): Layer {
  const element = document.createElement('div');
  element.className = `layer layer-${kind}`;
  element.setAttribute('role', 'dialog');
  element.setAttribute('aria-modal', 'true');
  document.getElementById('app')!.append(element);
  const focused = document.activeElement as HTMLElement | null;

  const layer: Layer = {
    kind,
    update() {
      const beside = () => options.fixed || layer.close();
      render(
        html`${kind === 'popup' ? '' : html`<div class="layer-backdrop" @click=${beside}></div>`}${view()}`,
        element,
      );
    },
    close() {
      const index = open.indexOf(layer);
      if (index < 0) return;
      open.splice(index, 1);
      element.classList.remove('open');
      element.style.pointerEvents = 'none';
      setTimeout(() => element.remove(), 260);
      focused?.focus?.({ preventScroll: true });
      options.closed?.();
    },
  };
  open.push(layer);
  layer.update();
  element.getBoundingClientRect();
  element.classList.add('open');
  return layer;
}

/** Draws everything that lies over the pages again. */
export function updateLayers(): void {
  for (const layer of [...open]) layer.update();
}

export const topLayer = (): Layer | undefined => open.at(-1);

export function closeLayers(kind?: Layer['kind']): void {
  for (const layer of [...open]) if (!kind || layer.kind === kind) layer.close();
}
