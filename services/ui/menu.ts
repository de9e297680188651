import { html } from './html';
import { type Layer, openLayer } from './layers';

/** A small menu beside the tapped element. Answers with the index of the chosen entry. */
export function menuAt(anchor: Element, entries: string[]): Promise<number | undefined> {
  return new Promise((resolve) => {
    let answer: number | undefined;
    const place = anchor.getBoundingClientRect();
    const above = place.top > window.innerHeight / 2;
    const left = Math.min(Math.max(12, place.left), window.innerWidth - 172);
    const vertical = above ? `bottom:${window.innerHeight - place.top + 6}px` : `top:${place.bottom + 6}px`;
    const choose = (index: number) => {
      answer = index;
      layer.close();
    };
    const layer: Layer = openLayer(
      'menu',
      () => html`
        <div class="menu" role="menu" style="left:${left}px;${vertical}">
          ${entries.map(
            (entry, index) =>
              html`<button class="menu-item" role="menuitem" @click=${() => choose(index)}>${entry}</button>`,
          )}
        </div>`,
      { closed: () => resolve(answer) },
    );
  });
}
