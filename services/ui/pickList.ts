import { html, icon, live, nothing, repeat, type TemplateResult } from './html';
import { empty, skeletonRows } from './navbar';
import { texts } from './texts';
import { chosenMark, tickMark } from './tick';

const t = texts('services', 'pickList');

interface SearchOptions {
  /** What is searched for. */
  value: string;
  placeholder?: string;
  /** Runs at every input. Without it a search counts once it is sent, and ends when the field is emptied. */
  typed?: (text: string) => void;
  /** Runs when the search is sent with the keyboard, or without `typed` by a tap on the magnifier. */
  entered?: (text: string) => void;
}

export function searchBar({ value, placeholder, typed, entered }: SearchOptions): TemplateResult {
  const type = (text: string) => {
    if (typed) typed(text);
    else if (!text && value) entered?.('');
  };
  const enter = (event: Event) => {
    event.preventDefault();
    const input = (event.currentTarget as HTMLElement).querySelector('input')!;
    const text = input.value.trim();
    // A tap on the magnifier beside an empty field: there is nothing to search for yet.
    if (!text && document.activeElement !== input) {
      input.focus();
      return;
    }
    input.blur();
    entered?.(text);
  };
  return html`
    <form class="searchbar" @submit=${enter} @reset=${() => type('')}>
      <label class="searchbar-box">
        ${typed ? icon('search') : html`<button class="searchbar-send" aria-label=${t('搜索')}>${icon('search')}</button>`}
        <input
          type="search"
          enterkeyhint="search"
          placeholder=${placeholder ?? t('搜索')}
          .value=${typed ? live(value) : value}
          @input=${(event: Event) => type((event.target as HTMLInputElement).value)}
        />
        <button type="reset" class="searchbar-clear" aria-label=${t('清空')}>${icon('x')}</button>
      </label>
    </form>`;
}

export interface PickRow {
  key: unknown;
  name: string | TemplateResult;
  note?: string | TemplateResult;
  /** In front of the name: a picture or a badge. */
  picture?: TemplateResult;
  chosen?: boolean;
}

/** What a row says of what it stands for. */
export const pickText = ({ picture, name, note }: PickRow): TemplateResult => html`
  ${picture ?? nothing}
  <span class="cell-text">${name}${note ? html`<span class="cell-note pick-note">${note}</span>` : nothing}</span>`;

/** One row to choose: where several may be ticked it shows a ring, else only the chosen one bears a mark. */
export const pickCell = (row: PickRow, choose: () => void, several = false): TemplateResult => html`
  <button class="cell" aria-pressed=${row.chosen ? 'true' : 'false'} @click=${choose}>
    ${pickText(row)}
    ${several ? tickMark(!!row.chosen) : chosenMark(!!row.chosen)}
  </button>`;

/** Stands in place of what could not be loaded. */
export const loadFailed = (retry: () => void): TemplateResult =>
  empty({
    icon: icon('cloud-off'),
    text: t('加载失败'),
    action: html`<button class="button soft load-again" @click=${retry}>${t('重新加载')}</button>`,
  });

interface PickListOptions<Row extends PickRow> {
  /** Absent while they load. */
  rows?: Row[];
  choose: (row: Row) => void;
  /** Every row shows a box to tick, not only the chosen one. */
  several?: boolean;
  emptyText?: string;
  /** Set when there are no rows because loading them has failed. */
  retry?: () => void;
}

/** The rows of a screen on which something is chosen. */
export function pickList<Row extends PickRow>({
  rows,
  choose,
  several,
  emptyText,
  retry,
}: PickListOptions<Row>): TemplateResult {
  if (retry) return loadFailed(retry);
  if (!rows) return skeletonRows();
  if (rows.length === 0) {
    return empty({ icon: icon('search-x'), text: emptyText ?? t('没有找到相关信息,请您重新搜索!') });
  }
  return html`
    <div class="card">
      ${repeat(
        rows,
        (row) => row.key,
        (row) => pickCell(row, () => choose(row), several),
      )}
    </div>`;
}
