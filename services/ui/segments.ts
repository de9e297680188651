import { createRef, html, icon, ref, type TemplateResult, when } from './html';
import { menuAt } from './menu';
import { showInRow } from './showInRow';
import { texts } from './texts';

const t = texts('services', 'segments');

interface SegmentsOptions<Value> {
  items: {
    value: Value;
    text: string;
    /** Something waits there: says so. */
    waiting?: string;
  }[];
  /** The one in force. */
  value: Value;
  choose: (value: Value) => void;
}

/** Names side by side that part a page: one of them is in force. */
export const segments = <Value>({ items, value, choose }: SegmentsOptions<Value>): TemplateResult => html`
  <div class="segments">
    ${items.map(
      (item) => html`
        <button
          class="segment ${item.value === value ? 'active' : ''}"
          aria-pressed=${item.value === value ? 'true' : 'false'}
          @click=${() => choose(item.value)}
        >
          ${item.text}${when(item.waiting, () => html`<span class="badge dot" role="img" aria-label=${item.waiting}></span>`)}
        </button>`,
    )}
  </div>`;

/** The same for many or long names: a button at their end lists them all. */
export function manySegments<Value>({ items, value, choose }: SegmentsOptions<Value>): TemplateResult {
  const row = createRef<HTMLElement>();
  // `row` is empty once the names are drawn again.
  const show = (chosen: Value, names = row.value!.firstElementChild!) => {
    choose(chosen);
    const active = names.querySelector('.active');
    if (active) showInRow(names, active);
  };
  const chooseFromAll = async ({ currentTarget }: Event) => {
    const button = currentTarget as Element;
    const entries = items.map(({ text }) => text);
    const inForce = items.findIndex((item) => item.value === value);
    const chosen = await menuAt(button, entries, inForce);
    if (chosen !== undefined) show(items[chosen]!.value, button.previousElementSibling!);
  };
  return html`
    <div class="many-segments" ${ref(row)}>
      ${segments({ items, value, choose: (chosen) => show(chosen) })}
      <button class="all-segments" aria-label=${t('全部')} @click=${chooseFromAll}>${icon('chevron-down')}</button>
    </div>`;
}
