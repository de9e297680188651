import { html, type TemplateResult } from './html';
import { isMotionReduced } from './motion';
import { draw, ignoreSecondTap } from './secondTap';

/** Something drawn over the pages: a dialog, a sheet, a popup, a menu or a side panel. */
export interface Layer {
  kind: 'dialog' | 'sheet' | 'popup' | 'menu' | 'panel';
  /** Draws the layer again after its state has changed. */
  update(): void;
  close(): void;
}

interface LayerOptions {
  /** Read out when it opens, where it has no heading. */
  name?: string;
  /** Called however the layer closes. */
  closed?: () => void;
  /** A tap beside the layer does not close it. */
  fixed?: boolean;
  /** It lies under all others, and stays when they close. */
  isGround?: boolean;
  /** It only tells something, whatever the user is doing: a page that was asked for still opens under it. */
  isMessage?: boolean;
}

/** How long a closed layer takes to leave the screen, in milliseconds. */
const SLIDE = 260;

const open: { layer: Layer; element: HTMLElement; isGround?: boolean; isMessage?: boolean }[] = [];

/** Only what lies on top can be reached: by finger, keyboard or screen reader. */
function coverOthers(): void {
  const top = open.at(-1)?.element;
  for (const element of document.getElementById('app')!.children as HTMLCollectionOf<HTMLElement>) {
    element.inert = top !== undefined && element !== top;
  }
}

export function openLayer(kind: Layer['kind'], view: () => TemplateResult, options: LayerOptions): Layer {
  const element = document.createElement('div');
  element.className = `layer layer-${kind}`;
  element.setAttribute('role', 'dialog');
  element.setAttribute('aria-modal', 'true');
  element.tabIndex = -1;
  const { isGround, isMessage } = options;
  document.getElementById('app')!.insertBefore(element, (isGround && open[0]?.element) || null);
  const focused = document.activeElement as HTMLElement | null;

  const layer: Layer = {
    kind,
    update() {
      const beside = () => options.fixed || layer.close();
      draw(
        html`${kind === 'popup' ? '' : html`<div class="layer-backdrop" @click=${beside}></div>`}${view()}`,
        element,
      );
      const name = options.name ?? element.querySelector('h1, h2')?.textContent?.trim();
      if (name) element.setAttribute('aria-label', name);
    },
    close() {
      const index = open.findIndex((one) => one.layer === layer);
      if (index < 0) return;
      open.splice(index, 1);
      element.classList.remove('open');
      if (isMotionReduced()) element.remove();
      else setTimeout(() => element.remove(), SLIDE);
      coverOthers();
      element.inert = true;
      ignoreSecondTap();
      focused?.focus?.({ preventScroll: true });
      options.closed?.();
    },
  };
  if (isGround) open.unshift({ layer, element, isGround });
  else open.push({ layer, element, isMessage });
  ignoreSecondTap();
  layer.update();
  element.getBoundingClientRect();
  element.classList.add('open');
  if (topLayer() === layer && !element.contains(document.activeElement)) element.focus({ preventScroll: true });
  coverOthers();
  return layer;
}

/** Lets the user type at once into the first field of the layer that has just opened. */
export function typeAtOnce(): void {
  const field = open.at(-1)?.element.querySelector<HTMLInputElement | HTMLTextAreaElement>('input, textarea');
  field?.focus();
  field?.select();
}

/** Draws everything that lies over the pages again. */
export function updateLayers(): void {
  for (const { layer } of [...open]) layer.update();
}

/** Answers later whether something has been opened over the pages since, and is still there. */
export function watchLayers(): () => boolean {
  const known = new Set(open.map(({ layer }) => layer));
  return () => open.some(({ layer, isMessage }) => !isMessage && !known.has(layer));
}

export const topLayer = (): Layer | undefined => open.at(-1)?.layer;

export function closeLayers(kind?: Layer['kind']): void {
  for (const { layer, isGround } of [...open]) {
    if (kind ? layer.kind === kind : !isGround) layer.close();
  }
}
