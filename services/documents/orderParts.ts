import { isStaff, orderingFor } from '../../app/session';
import type { Numeric } from '../../records/decimal';
import { signedMoney } from '../goods/productView';
import { html, icon, ignoreSecondTap, type TemplateResult, texts, when } from '../ui';
import { getQRImage } from './documentCode';
import { documentState, type Ending } from './documentState';

const t = texts('services', 'orderParts');

/** The supplier's notice over an order. */
export const orderNotice = (text: string): TemplateResult => html`<p class="order-notice">${icon('info')}${text}</p>`;

/** Tall screens show all that is said of an order at once. */
export const showsAllRows = (): boolean => screen.height > 900;

/** Stands under a document's title and tells a manager whose it is. A dealer sees only his own. */
export const documentOwner = (customer?: { cName?: string } | null): string | undefined =>
  (isStaff() && customer?.cName) || orderingFor();

/** A document's number. A tap shows it as a code to be scanned. */
export const documentNumber = (number: string): TemplateResult => html`
  <button class="order-number reach" aria-label=${t('条码 {0}', number)} @click=${() => getQRImage(number)}>
    ${number}${icon('scan-barcode')}
  </button>`;

type Note = string | TemplateResult | false | undefined;

/** A label without a value says nothing. */
const isTelling = (note: Note): boolean => !!note && !(typeof note === 'string' && /[:：]\s*$/.test(note));

interface HeadOptions {
  state: string;
  /** Absent while it waits for somebody. */
  ending?: Ending;
  number: string;
  /** "发货时间：2026-12-01" */
  note: string;
  /** Beside the number: how the document came about. */
  mark?: string;
}

/** Where a document stands, and which one it is. */
export const documentHead = ({ state, ending, number, note, mark }: HeadOptions): TemplateResult => html`
  <div class="cell order-state">${documentState(state, ending)}</div>
  <div class="cell">
    <span class="cell-text">
      ${documentNumber(number)}${when(mark, () => html`<span class="tag amber">${mark}</span>`)}
      ${when(isTelling(note), () => html`<span class="cell-note order-note">${note}</span>`)}
    </span>
  </div>`;

/** What an order says of one matter. It may lead to more, or to where it is changed. */
export function infoRow(title: string | TemplateResult, notes: Note[], open?: () => void): TemplateResult {
  const text = html`
    <span class="cell-text">
      ${title}
      ${notes.filter(isTelling).map((note) => html`<span class="cell-note order-note">${note}</span>`)}
    </span>`;
  return open
    ? html`<button class="cell" @click=${open}>${text}${icon('chevron-right')}</button>`
    : html`<div class="cell">${text}</div>`;
}

/** Shows the rows above it, or hides all but the first. */
export function moreRow(isOpen: boolean, toggle: () => void): TemplateResult {
  const tapped = () => {
    ignoreSecondTap();
    toggle();
  };
  return html`
    <button class="cell order-more" aria-expanded=${isOpen ? 'true' : 'false'} @click=${tapped}>
      ${isOpen ? t('收起更多') : t('展开更多')}${icon(isOpen ? 'chevron-up' : 'chevron-down')}
    </button>`;
}

/** One of the amounts that an order's total is made of. A discount below nothing makes the order dearer. */
export function totalRow(name: string, sign: '' | '-' | '+', amount: Numeric): TemplateResult {
  const isDearer = sign === '-' && Number(amount) < 0;
  return html`
    <div class="order-total">
      <dt>${name}</dt>
      <dd translate="no">${isDearer ? '+' : sign} ${signedMoney(isDearer ? -Number(amount) : amount)}</dd>
    </div>`;
}
