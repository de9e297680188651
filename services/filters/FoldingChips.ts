import { chips, html, icon, type TemplateResult, texts, when } from '../ui';

const t = texts('services', 'foldingChips');

/** Of a row with more choices than these, only the first ones show until it is unfolded. */
const MANY = 9;

/** A titled row of a filter; the note says what is chosen. */
export const filterRow = (title: string, content: unknown, note?: string, more?: unknown): TemplateResult => html`
  <section class="filter-row">
    <h3><span>${title}${when(note, () => html`<small>${note}</small>`)}</span>${more}</h3>
    ${content}
  </section>`;

interface Choice<Value> {
  value: Value;
  text: string;
}

interface ChipRow<Value> {
  title: string;
  note?: string;
  /** In front of the others, and never folded away. */
  all?: Choice<Value>;
  items: Choice<Value>[];
  isOn: (value: Value) => boolean;
  tapped: (value: Value) => void;
}

/** The rows of a filter in which chips are tapped. A long one can be unfolded. */
export class FoldingChips {
  /** By their titles. */
  private readonly unfolded = new Set<string>();

  constructor(private readonly changed: () => void) {}

  row<Value>({ title, note, all, items, isOn, tapped }: ChipRow<Value>): TemplateResult {
    const isLong = items.length > MANY;
    const isShown = ({ value }: Choice<Value>, index: number) =>
      !isLong || this.unfolded.has(title) || index < MANY || isOn(value);
    const shown = items.filter(isShown);
    return filterRow(
      title,
      when(items.length, () => chips({ items: all ? [all, ...shown] : shown, isOn, tapped })),
      note,
      when(isLong, () => this.foldButton(title, items.length)),
    );
  }

  private foldButton(title: string, count: number) {
    const isOpen = this.unfolded.has(title);
    const turn = () => {
      if (!this.unfolded.delete(title)) this.unfolded.add(title);
      this.changed();
    };
    return html`
      <button class="link soft reach" aria-expanded=${isOpen ? 'true' : 'false'} @click=${turn}>
        ${isOpen ? t('收起') : t('全部{0}项', count)}${icon(isOpen ? 'chevron-up' : 'chevron-down')}
      </button>`;
  }
}
