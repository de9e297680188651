import { html, type TemplateResult } from './html';

interface ChipsOptions<Value> {
  items: { value: Value; text: string }[];
  isOn: (value: Value) => boolean;
  tapped: (value: Value) => void;
}

/** Small buttons side by side, some of which are on. */
export const chips = <Value>({ items, isOn, tapped }: ChipsOptions<Value>): TemplateResult => html`
  <div class="chips">
    ${items.map(
      ({ value, text }) => html`
        <button class="chip ${isOn(value) ? 'on' : ''}" aria-pressed=${isOn(value) ? 'true' : 'false'} @click=${() => tapped(value)}>
          ${text}
        </button>`,
    )}
  </div>`;
