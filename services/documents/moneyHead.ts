import type { Numeric } from '../../records/decimal';
import { price } from '../goods/productView';
import { html, type TemplateResult, when } from '../ui';

interface MoneyHeadOptions {
  title: string | TemplateResult;
  amount: Numeric;
  note?: string;
  /** What has become of it: amounts with their names. */
  parts: [name: string, amount: string][];
}

/** What a money document comes to. */
export const moneyHead = ({ title, amount, note, parts }: MoneyHeadOptions): TemplateResult => html`
  <section class="card money-head">
    <p class="cell-note">${title}</p>
    ${price(amount)} ${when(note, () => html`<p class="cell-note">${note}</p>`)}
    <dl class="money-parts">
      ${parts.map(([name, part]) => html`<div><dt class="cell-note">${name}</dt><dd>${part}</dd></div>`)}
    </dl>
  </section>`;
