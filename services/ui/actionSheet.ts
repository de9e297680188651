/*
 * Opens a sheet of buttons in a layer and turns the user's choice into a promise. A click stores
 * the value and closes the layer, and the layer's closing settles the promise.
 */
import { html, when } from './html';
import { type Layer, openLayer } from './layers';
import { texts } from './texts';

const t = texts('services', 'actionSheet');

interface Action<T> {
  text: string;
  value: T;
  strong?: boolean;
}

/** Offers a few things to do, from the lower edge of the screen. Answers with the chosen one's value. */
export function chooseAction<T>(actions: Action<T>[], title?: string): Promise<T | undefined> {
  return new Promise((resolve) => {
    // Stays undefined when the sheet closes without a choice, as with the cancel button.
    let answer: T | undefined;
    const choose = (action: Action<T>) => {
      // Set before closing, because `closed` resolves with whatever is here by then.
      answer = action.value;
      layer.close();
    };
    const layer: Layer = openLayer(
      'sheet',
      () => html`
        <div class="sheet action-sheet">
          ${when(title, () => html`<h2 class="action-title">${title}</h2>`)}
          ${actions.map(
            (action) =>
              html`<button class="action ${action.strong ? 'strong' : ''}" @click=${() => choose(action)}>${action.text}</button>`,
          )}
          <button class="action cancel" @click=${() => layer.close()}>${t('取消')}</button>
        </div>`,
      { name: title ?? t('请选择'), closed: () => resolve(answer) },
    );
  });
}
