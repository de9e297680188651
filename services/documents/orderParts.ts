import type { Numeric } from '../../records/decimal';
import { currencySign, money } from '../goods/productView';
import { html, icon, nothing, type TemplateResult, texts, when } from '../ui';

const t = texts('services', 'orderParts');

/** The supplier's notice over an order. */
export const orderNotice = (text: string): TemplateResult => html`<p class="order-notice">${icon('info')}${text}</p>`;

/** Tall screens show all that is said of an order at once. */
export const showsAllRows = (): boolean => screen.height > 900;

/** A label without a value says nothing. */
const isTelling = (note: string | false | undefined): note is string => !!note && !/[:：]$/.test(note);

/** What an order says of one matter. It leads on, unless there is nothing more to see or to change. */
export const infoRow = (
  title: string | TemplateResult,
  notes: (string | false | undefined)[],
  open?: () => void,
): TemplateResult => html`
  <button class="cell" ?disabled=${!open} @click=${open ?? nothing}>
    <span class="cell-text">
      ${title}
      ${notes.filter(isTelling).map((note) => html`<span class="cell-note order-note">${note}</span>`)}
    </span>
    ${when(open, () => icon('chevron-right'))}
  </button>`;

/** Shows the rows above it, or hides all but the first. */
export const moreRow = (isOpen: boolean, toggle: () => void): TemplateResult => html`
  <button class="cell order-more" aria-expanded=${isOpen ? 'true' : 'false'} @click=${toggle}>
    ${isOpen ? t('收起更多') : t('展开更多')}${icon(isOpen ? 'chevron-up' : 'chevron-down')}
  </button>`;

/** One of the amounts that an order's total is made of. */
export const totalRow = (name: string, sign: '' | '-' | '+', amount: Numeric): TemplateResult => html`
  <div class="order-total">
    <dt>${name}</dt>
    <dd>${sign} ${when(!Number.isNaN(Number(amount)), currencySign)}${money(amount)}</dd>
  </div>`;
