import { html } from './html';
import { type Layer, openLayer } from './layers';
import { chosenMark } from './tick';

/** A small menu beside the tapped element. One entry may be in force already. Answers with the index of the chosen one. */
export function menuAt(anchor: Element, entries: string[], inForce?: number): Promise<number | undefined> {
  return new Promise((resolve) => {
    let answer: number | undefined;
    const place = anchor.getBoundingClientRect();
    const above = place.top > window.innerHeight / 2;
    const horizontal =
      place.left > window.innerWidth / 2
        ? `right:${Math.max(12, window.innerWidth - place.right)}px`
        : `left:${Math.max(12, place.left)}px`;
    // What it hangs on may lie beyond the screen.
    const edge = Math.max(0, above ? window.innerHeight - place.top : place.bottom);
    const side = above ? 'bottom' : 'top';
    const vertical = `${side}:calc(max(${edge}px, var(--safe-${side})) + 6px);max-height:${window.innerHeight - edge - 18}px`;
    const choose = (index: number) => {
      answer = index;
      layer.close();
    };
    const layer: Layer = openLayer(
      'menu',
      () => html`
        <div class="menu" role="menu" style="${horizontal};${vertical}">
          ${entries.map(
            (entry, index) =>
              html`
              <button class="menu-item ${index === inForce ? 'on' : ''}" role="menuitem" @click=${() => choose(index)}>
                ${entry}${chosenMark(index === inForce)}
              </button>`,
          )}
        </div>`,
      { name: anchor.ariaLabel ?? anchor.textContent!.trim(), closed: () => resolve(answer) },
    );
  });
}
