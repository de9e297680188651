/*
 * Shows a side panel of filter rows and hands over the values set there once the user confirms
 * them. All rows draw from one working copy of the values, and each change replaces that copy and
 * redraws the panel, so a choice can relabel, reveal or hide other rows at once. Chips load their
 * choices as soon as the panel opens, while trees and lists load when the user taps them. Leaving
 * the panel another way drops the copy.
 */
import { option } from '../../app/options';
import {
  chips,
  choiceField,
  dateField,
  dayPair,
  html,
  icon,
  type Layer,
  nothing,
  numberInput,
  openListPanel,
  openSidePanel,
  openTreePanel,
  patiently,
  skeletonRows,
  switchField,
  type TemplateResult,
  type TreeNode,
  textField,
  texts,
} from '../ui';
import { FoldingChips, filterRow } from './FoldingChips';
import {
  type ChipsRow,
  clearRows,
  type DayRow,
  dayRange,
  type FilterOption,
  type FilterRow,
  type FilterValue,
  type FilterValues,
  finished,
  type ListRow,
  noDays,
  otherEnd,
  type QuickRange,
  type RangeRow,
  type SwitchRow,
  shownRows,
  type TextRow,
  type TreeRow,
  valueIn,
} from './filterForm';

const t = texts('services', 'openFilter');

interface FilterOptions {
  rows: FilterRow[];
  values: FilterValues;
  /** Takes over the new values. Nothing changes when the panel is left another way. */
  done: (values: FilterValues) => void;
}

/** Stands at the right of a list's title, in colour while the list is filtered. */
export const filterButton = (tapped: () => void, isFiltered: boolean): TemplateResult => html`
  <button
    class="navbar-link ${isFiltered ? 'filtered' : ''}"
    aria-label=${isFiltered ? t('筛选（已设置）') : t('筛选')}
    @click=${tapped}
  >
    ${icon('list-filter')}
  </button>`;

/** How long the other rows wait for choices that are loaded, in milliseconds. */
const PATIENCE = 800;

export function openFilter({ rows, values, done }: FilterOptions): void {
  // Replaced with each change and never altered in place, so the caller's values stay as they were
  // until `done` runs.
  let chosen = values;
  const foldingChips = new FoldingChips(() => panel.update());
  /** Loaded once while the panel is open. */
  const options = new Map<ChipsRow, FilterOption[] | 'failed'>();
  // Keyed by the row object itself, so the caller's rows must stay the same objects while the
  // panel is open.
  const trees = new Map<TreeRow, TreeNode[]>();
  /** What was tapped last since the panel has opened. */
  const quickRanges = new Map<RangeRow, QuickRange>();

  // A field set to undefined keeps its key but counts as empty, since `valueIn` reads it as ''.
  // Fields not named in `changed` keep their values.
  function set(changed: FilterValues) {
    chosen = { ...chosen, ...changed };
    panel.update();
  }

  const choose = (field: string, value?: FilterValue) => set({ [field]: value });

  const textRow = ({ label, field, placeholder }: TextRow) =>
    textField({
      label: typeof label === 'string' ? label : label(chosen),
      placeholder,
      name: field,
      keyboard: 'code',
      value: valueIn(chosen, field),
      changed: (value) => choose(field, { value }),
    });

  // Values are strings, so switching off stores "false" instead of removing the field.
  const switchRow = ({ label, field }: SwitchRow) =>
    switchField(label, valueIn(chosen, field) === 'true', (on) => choose(field, { value: String(on) }));

  // Shows the name stored with the value, as the value alone is only a key. A value without a name
  // therefore reads like no choice at all.
  const choiceRow = (row: TreeRow | ListRow) =>
    choiceField({
      label: row.label,
      value: chosen[row.field]?.name ?? (row.kind === 'list' && row.isField ? '' : t('全部')),
      choose: () => (row.kind === 'tree' ? openTree(row) : openList(row)),
    });

  // An empty tree is kept as well. Only a load that answered nothing is tried again when the tree
  // is next opened.
  async function loadTree(row: TreeRow) {
    const nodes = trees.get(row) ?? (await row.load());
    if (nodes) trees.set(row, nodes);
    return nodes;
  }

  const openTree = (row: TreeRow) =>
    openTreePanel({
      title: row.title,
      all: row.all,
      current: valueIn(chosen, row.field),
      load: () => loadTree(row),
      // Without a node the field is emptied, which means all of them.
      choose: (node) => choose(row.field, node && { value: node.id, name: node.name }),
    });

  // Takes `fetchPage` out of the row and wraps it, so that each page arrives with the current
  // entry marked. Keys may be numbers while stored values are strings, hence the comparison as
  // strings.
  function openList({ field, fetchPage, ...row }: ListRow) {
    const current = valueIn(chosen, field);
    openListPanel({
      ...row,
      async fetchPage(page, keyword) {
        const found = await fetchPage(page, keyword);
        return found && { ...found, rows: found.rows.map((one) => ({ ...one, chosen: String(one.key) === current })) };
      },
      choose: ({ key, name }) => choose(field, { value: String(key), name }),
    });
  }

  function amountsRow(row: RangeRow) {
    const { label, fields } = row;
    const input = (field: string, name: string) => {
      const control = numberInput({
        name: field,
        label: `${label} ${name}`,
        placeholder: t('请输入'),
        value: valueIn(chosen, field),
        decimals: 2,
        // Typing only stores the value. Were the other end moved here too, typing "15" as the
        // upper end above a lower end of 10 would pass through "1" and pull the lower end down to
        // 0.
        changed: (value) => choose(field, { value }),
        // The value must be stored first, because `otherEnd` reads both ends from `chosen`. In a
        // row that moves along, leaving a lower end of 10 with an upper end of 5 makes the upper
        // end 11; leaving the upper end instead makes the lower one 4.
        left(value) {
          choose(field, { value });
          set(otherEnd(row, chosen, field));
        },
      });
      return html`<label>${control}</label>`;
    };
    return filterRow(
      label,
      html`<div class="filter-pair">${input(fields[0], t('最低'))} - ${input(fields[1], t('最高'))}</div>`,
    );
  }

  const earliest = option('SHOWHISTORYDATA') ? '2014-01-01' : '2018-01-01';

  const dayRow = ({ label, field }: DayRow) =>
    dateField({
      label,
      name: field,
      from: earliest,
      value: valueIn(chosen, field),
      changed: (value) => choose(field, { value }),
    });

  function daysRow(row: RangeRow) {
    const { label, fields, anyDay } = row;
    // A chip is lit only if it was tapped last and both days still match it. Changing a day by
    // hand puts it out, and when the panel opens none is lit.
    const isOn = (range: QuickRange) => {
      const days = dayRange(fields, range);
      return quickRanges.get(row) === range && fields.every((field) => valueIn(chosen, field) === valueIn(days, field));
    };
    // Tapping a lit chip opens the range again. `isOn` has to be asked before the tap is
    // remembered: otherwise days that happen to match already would be removed by the first tap.
    const tapped = (range: QuickRange) => {
      const days = isOn(range) ? noDays(fields) : dayRange(fields, range);
      quickRanges.set(row, range);
      set(days);
    };
    return filterRow(
      label,
      html`
        ${dayPair({
          label,
          names: fields,
          days: [valueIn(chosen, fields[0]), valueIn(chosen, fields[1])],
          earliest: anyDay ? undefined : earliest,
          // No list knows a range without its first day.
          changed: ([from, to]) =>
            set({ [fields[0]]: { value: from || (to && earliest) }, [fields[1]]: { value: to } }),
        })}
        ${chips<QuickRange>({
          items: [
            { value: 'week', text: t('近7天') },
            { value: 'month', text: t('近1个月') },
            { value: 'quarter', text: t('近3个月') },
          ],
          isOn,
          tapped,
        })}`,
    );
  }

  // An absent entry means loading, so a new attempt deletes the old result first to bring the
  // skeleton back. 'failed' is stored in place of nothing, which lets the row offer another try.
  async function loadOptions(row: ChipsRow) {
    if (Array.isArray(row.options)) return;
    options.delete(row);
    panel.update();
    options.set(row, (await row.options()) ?? 'failed');
    panel.update();
  }

  function chipsRow(row: ChipsRow) {
    const { label, field } = row;
    const offered = Array.isArray(row.options) ? row.options : options.get(row);
    if (!offered) return filterRow(label, html`<div class="skeleton"></div>`, chosen[field]?.name);
    if (offered === 'failed') {
      const again = html`<button class="link reach" @click=${() => loadOptions(row)}>${t('点击重试')}</button>`;
      return filterRow(label, nothing, chosen[field]?.name ?? t('加载失败'), again);
    }
    // An unset field counts as the first choice where the row has one, else as "全部", whose value
    // is ''.
    const current = valueIn(chosen, field) || (row.first ?? '');
    const all = row.first ? undefined : { value: '', text: t('全部') };
    return foldingChips.row({
      title: label,
      note: chosen[field]?.name ?? [all, ...offered].find((one) => one?.value === current)?.text,
      all,
      items: offered,
      isOn: (value) => value === current,
      tapped: (value) => {
        // "全部" and the first choice are both stored as no value. If `first` is "a", tapping "a"
        // empties the field, and `current` falls back to "a".
        const option = value !== row.first && offered.find((one) => one.value === value);
        choose(field, option ? { value, name: option.text } : undefined);
      },
    });
  }

  function draw(row: FilterRow) {
    switch (row.kind) {
      case 'text':
        return textRow(row);
      case 'day':
        return dayRow(row);
      case 'switch':
        return switchRow(row);
      case 'tree':
      case 'list':
        return choiceRow(row);
      case 'amounts':
        return amountsRow(row);
      case 'days':
        return daysRow(row);
      case 'chips':
        return chipsRow(row);
    }
  }

  const somethingStays = rows.some((row) => 'stays' in row && row.stays);
  // Changes only the panel; the list learns of it with "完成". Forgetting the quick ranges also puts
  // out the chips of a range that keeps its days.
  const reset = () => {
    quickRanges.clear();
    chosen = clearRows(rows, chosen);
    panel.update();
  };

  // Values of hidden rows stay in `chosen` until here, so they are back if their row reappears
  // while the panel is open.
  const finish = () => {
    panel.close();
    done(finished(rows, chosen));
  };

  /** What lies below choices would move when they come, so the rows wait for them a moment. */
  let isDrawn = false;
  // May run twice, once when patience ends and once when all choices have come; the second run
  // only redraws.
  const drawRows = () => {
    isDrawn = true;
    panel.update();
  };

  const panel: Layer = openSidePanel({
    title: t('筛选'),
    content: () => (isDrawn ? html`${shownRows(rows, chosen).map(draw)}` : skeletonRows()),
    buttons: () => html`
      <button class="button soft" @click=${reset}>${somethingStays ? t('重置') : t('清空')}</button>
      <button class="button" @click=${finish}>${t('完成')}</button>`,
  });

  // Has to come after `panel` is assigned, because `loadOptions` updates the panel before it first
  // waits.
  const choices = rows.map((row) => row.kind === 'chips' && loadOptions(row));
  void patiently(Promise.all(choices), drawRows, PATIENCE).then(drawRows);
}
