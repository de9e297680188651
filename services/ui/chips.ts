import { shownField } from './form';
import { html, ref, type TemplateResult, when } from './html';
import { showInRow } from './showInRow';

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
  /** However many there are, they take one row above what they decide on, with the one that is on in view. */
  inOneRow?: boolean;
}

/** The row is on the page only after it has been drawn. */
const showChosen = (chip?: Element) => chip && queueMicrotask(() => showInRow(chip.parentElement!, chip));

/** Small buttons side by side, some of which are on. */
export const chips = <Value>({ items, isOn, tapped, inOneRow }: ChipsOptions<Value>): TemplateResult => html`
  <div class="chips ${inOneRow ? 'one-row' : ''}">
    ${items.map(
      ({ value, text, note, disabled }) => html`
        <button
          class="chip reach ${isOn(value) ? 'on' : ''}"
          aria-pressed=${isOn(value) ? 'true' : 'false'}
          ?disabled=${disabled}
          ${ref(inOneRow && isOn(value) ? showChosen : undefined)}
          @click=${() => tapped(value)}
        >
          ${text}${when(note, () => html`<small>${note}</small>`)}
        </button>`,
    )}
  </div>`;

interface ChipsFieldOptions<Value> {
  label: string;
  items: Chip<Value>[];
  value?: Value;
  choose: (value: Value) => void;
  readOnly?: boolean;
}

/** A row of a form with a few things to choose from, all in sight. */
export function chipsField<Value>({ label, items, value, choose, readOnly }: ChipsFieldOptions<Value>): TemplateResult {
  if (readOnly) return shownField(label, items.find((item) => item.value === value)?.text);
  return html`
    <div class="field of-chips">
      <span class="field-label">${label}</span>
      ${chips({ items, isOn: (one) => one === value, tapped: choose })}
    </div>`;
}
