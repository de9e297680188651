import { open } from '../../../app/views';
import { html, type TemplateResult, when } from '../../ui';
import { documentState, type Ending } from '../documentState';

export interface CardButton {
  text: string;
  /** It leads the document on. */
  strong?: boolean;
  disabled?: boolean;
  press: () => void;
}

interface DocumentCardOptions {
  number: string;
  /** Beside the number: how it came about. */
  marks?: TemplateResult[];
  state?: string;
  /** Absent while it waits for somebody. */
  ending?: Ending;
  /** Whose document it is. */
  party?: string;
  /** A label with what it says; without that it isn't shown. */
  facts: [label: string, value: string | undefined][];
  amount?: { label: string; value: TemplateResult };
  /** The page that a tap opens. */
  page: string;
  buttons?: CardButton[];
}

/** A document in a list. */
export function documentCard(options: DocumentCardOptions): TemplateResult {
  const { number, marks, state, ending, party, facts, amount, page, buttons = [] } = options;
  return html`
    <article class="card document">
      <button class="document-open" @click=${() => open(page)}>
        <span class="document-head">
          <b>${number}</b>${marks}
          ${when(state, () => documentState(state, ending))}
        </span>
        ${when(party, () => html`<span class="document-party">${party}</span>`)}
        ${facts
          .filter(([, value]) => value)
          .map(([label, value]) => html`<span class="cell-note document-fact">${label}${value}</span>`)}
        ${when(amount, () => html`<span class="document-amount">${amount!.label}${amount!.value}</span>`)}
      </button>
      ${when(
        buttons.length > 0,
        () => html`
          <div class="document-buttons">
            ${buttons.map(
              ({ text, strong, disabled, press }) => html`
                <button class="button small ${strong ? 'outline' : 'soft'}" ?disabled=${disabled} @click=${press}>
                  ${text}
                </button>`,
            )}
          </div>`,
      )}
    </article>`;
}
