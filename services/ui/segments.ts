import { html, type TemplateResult, when } from './html';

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
