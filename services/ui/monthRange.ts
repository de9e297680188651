import { bottomButton } from './bottomButton';
import { html, icon, type TemplateResult } from './html';
import { type Layer, openLayer } from './layers';
import { texts } from './texts';

const t = texts('services', 'monthRange');

/** Months of one year, counted from 1. */
export interface MonthRange {
  year: number;
  startMonth: number;
  endMonth: number;
}

/** A range that is being chosen. */
export type MonthSelection = Partial<MonthRange>;

/** What a tap on a month makes of the selection: its start, then its end; the third tap clears it. */
export function monthSelection({ year, startMonth, endMonth }: MonthSelection, month: number): MonthSelection {
  if (!startMonth) return { year, startMonth: month };
  if (endMonth) return {};
  return { year, startMonth: Math.min(startMonth, month), endMonth: Math.max(startMonth, month) };
}

/** How a month looks in the grid. */
export function monthMark({ startMonth = 0, endMonth = startMonth }: MonthSelection, month: number): string {
  if (month < startMonth || month > endMonth) return '';
  const through = startMonth === endMonth ? '' : ' through';
  return (month === startMonth ? 'start' : month === endMonth ? 'end' : '') + through;
}

const twoDigits = (month: number) => String(month).padStart(2, '0');

export function monthRangeText({ year, startMonth, endMonth }: MonthRange, format = 'yyyy-MM~yyyy-MM'): string {
  return format
    .replaceAll('yyyy', String(year))
    .replace('MM', twoDigits(startMonth))
    .replace('MM', twoDigits(endMonth));
}

type Head = MonthRange & { count: number };

const defaultHead = ({ year, startMonth, endMonth, count }: Head) => html`
  <div>${t('开始月份')}<strong>${t('{0}年{1}月', year, startMonth)}</strong></div>
  <div>${t('（共{0}个月）', count)}</div>
  <div>${t('结束月份')}<strong>${t('{0}年{1}月', year, endMonth)}</strong></div>`;

interface MonthSelectOptions {
  /** A tap on it opens the picker, which writes the chosen months into it. */
  input?: HTMLInputElement;
  /** Follows the user's choices until he clears them. */
  value?: MonthSelection;
  defaultYear?: number;
  defaultStartMonth?: number;
  defaultEndMonth?: number;
  cssClass?: string;
  format?: string;
  headbarTemplate?: (head: Head) => TemplateResult;
  onChange?: (picker: MonthPicker, value: MonthRange) => void;
  onClose?: (value: MonthRange) => void;
}

export interface MonthPicker {
  params: MonthSelectOptions;
  input?: HTMLInputElement;
  setValue(value?: MonthRange): void;
  updateValue(value?: MonthRange): void;
  /** Closes the open picker with what is chosen. */
  onPickClose(): void;
  registEvent(): void;
  /** Opens the picker. */
  layout(): void;
}

/** A sheet on which a range of months is chosen. Whichever way it closes, what is chosen counts. */
export function monthSelect(params: MonthSelectOptions): MonthPicker {
  const today = new Date();
  const {
    input,
    defaultYear = today.getFullYear(),
    defaultStartMonth = today.getMonth() + 1,
    defaultEndMonth = today.getMonth() + 1,
    cssClass = '',
    headbarTemplate = defaultHead,
  } = params;
  let selection = params.value ?? {};
  /** The month whose tap has cleared the selection: it counts unless another one follows. */
  let cleared: number | undefined;
  let year = defaultYear;
  let head: Head;
  let layer: Layer | undefined;

  /** The selection with its gaps filled, the earlier month first. */
  function complete(endMonth: number): MonthRange {
    const start = selection.startMonth ?? cleared ?? defaultStartMonth;
    const end = selection.endMonth ?? cleared ?? endMonth;
    return { year: selection.year ?? year, startMonth: Math.min(start, end), endMonth: Math.max(start, end) };
  }

  const refreshHead = (range: MonthRange) => {
    head = { ...range, count: range.endMonth - range.startMonth + 1 };
  };

  const turnYear = (by: number) => {
    year += by;
    selection.year = year;
    refreshHead(Object.assign(selection, complete(defaultEndMonth)));
    layer?.update();
  };

  const tapMonth = (month: number) => {
    const next = monthSelection(selection, month);
    if (next.startMonth) Object.assign(selection, next);
    else selection = next;
    cleared = next.startMonth ? undefined : month;
    const range = complete(selection.startMonth ?? month);
    refreshHead(range);
    if (next.endMonth) picker.updateValue(Object.assign(selection, range));
    layer?.update();
  };

  const closed = () => {
    layer = undefined;
    const range = Object.assign(selection, complete(selection.startMonth ?? defaultStartMonth));
    picker.updateValue(range);
    params.onClose?.(range);
  };

  const view = () => html`
    <div class="sheet month-range ${cssClass}">
      <div class="month-range-head">${headbarTemplate(head)}</div>
      <div class="month-range-year">
        <button aria-label=${t('上一年')} @click=${() => turnYear(-1)}>${icon('chevron-left')}</button>
        <span>${t('{0}年', year)}</span>
        <button aria-label=${t('下一年')} @click=${() => turnYear(1)}>${icon('chevron-right')}</button>
      </div>
      <div class="month-range-months">
        ${Array.from({ length: 12 }, (_, index) => {
          const month = index + 1;
          const mark = monthMark(selection, month);
          return html`
            <button class="month ${mark}" aria-pressed=${mark ? 'true' : 'false'} @click=${() => tapMonth(month)}>
              ${t('{0}月', month)}
            </button>`;
        })}
      </div>
      ${bottomButton(t('确定'), () => layer?.close())}
    </div>`;

  const open = () => {
    if (layer) return;
    year = selection.year ?? defaultYear;
    refreshHead(complete(defaultEndMonth));
    layer = openLayer('sheet', view, { name: t('选择月份'), closed });
  };

  const picker: MonthPicker = {
    params,
    input,
    setValue(value) {
      if (value) selection = value;
      picker.updateValue(value);
    },
    updateValue(value) {
      if (!value) return;
      if (input) input.value = monthRangeText(value, params.format);
      params.onChange?.(picker, value);
    },
    onPickClose: () => layer?.close(),
    registEvent: () => input?.addEventListener('click', open),
    layout: open,
  };
  picker.registEvent();
  return picker;
}
