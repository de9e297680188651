import { html, repeat, type TemplateResult, texts, when } from '../../services/ui';
import { byMonth, dayOf } from './months';

const t = texts('pages', 'moneyRow');

/** Money by the months in which it moved. */
export const monthCards = <Row>(
  rows: Row[],
  dateOf: (row: Row) => string | undefined,
  draw: (row: Row) => TemplateResult,
): TemplateResult => html`
  ${byMonth(rows, dateOf).map(
    ({ title, rows: own }) => html`
      <section class="card">
        ${when(title, () => html`<h2 class="card-title">${title}</h2>`)}
        ${repeat(own, (row) => row, draw)}
      </section>`,
  )}`;

/** The day at the beginning of a row. */
export function moneyDay(date?: string | null): TemplateResult {
  const { weekday, day } = dayOf(date);
  return html`<span class="money-day">${weekday}<small>${day}</small></span>`;
}

/** Where the money of a voucher comes from, or what it was paid for. */
export function originOf(businessCode?: string): string | undefined {
  const isDocument = ['ORDER', 'EXPENSEORDER', 'SHIPPING'].includes(businessCode ?? '');
  return isDocument ? t('货款') : { RECHARGE: t('预付'), REFUND: t('退款') }[businessCode ?? ''];
}
