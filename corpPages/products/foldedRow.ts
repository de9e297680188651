import { productName } from '../../services/goods/productView';
import { html, icon, type TemplateResult, texts, when } from '../../services/ui';

const t = texts('corpPages', 'foldedRow');

export interface FoldedRow {
  code?: string;
  name: string;
  /** Below the name. */
  notes: (string | TemplateResult | undefined)[];
  /** What most look for; the details take its place when the row is unfolded. */
  glance: TemplateResult;
  details: [label: string, value: unknown][];
}

const foldedRow = ({ code, name, notes, glance, details }: FoldedRow) => html`
  <details class="folded-row">
    <summary>
      <span class="product-name">${productName(name)}</span>
      <span class="folded-code">
        <span>${t('编码:')}${code}</span>
        <span class="folded-turn">${t('展开')}${icon('chevron-down')}</span>
        <span class="folded-turn">${t('收起')}${icon('chevron-up')}</span>
      </span>
      ${notes.map((note) => when(note, () => html`<span class="folded-note">${note}</span>`))}
      <span class="folded-glance">${glance}</span>
    </summary>
    <dl>${details.map(([label, value]) => html`<dt>${label}</dt><dd>${value}</dd>`)}</dl>
  </details>`;

/** Rows of a table with more columns than a phone has room for. */
export const foldedRows = <Row>(rows: Row[], read: (row: Row) => FoldedRow): TemplateResult =>
  html`<div class="card">${rows.map((row) => foldedRow(read(row)))}</div>`;
