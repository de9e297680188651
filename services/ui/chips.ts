import { html, type TemplateResult, when } from './html';

interface Chip<Value> {
  value: Value;
  text: string;
  /** What is to be known of it, such as "已售罄". */
  note?: string;
  disabled?: boolean;
}

interface ChipsOptions<Value> {
  items: Chip<Value>[];
  isOn: (value: Value) => boolean;
  tapped: (value: Value) => void;
}

/** Small buttons side by side, some of which are on. */
export const chips = <Value>({ items, isOn, tapped }: ChipsOptions<Value>): TemplateResult => html`
  <div class="chips">
    ${items.map(
      ({ value, text, note, disabled }) => html`
        <button
          class="chip ${isOn(value) ? 'on' : ''}"
          aria-pressed=${isOn(value) ? 'true' : 'false'}
          ?disabled=${disabled}
          @click=${() => tapped(value)}
        >
          ${text}${when(note, () => html`<small>${note}</small>`)}
        </button>`,
    )}
  </div>`;
