import { html, live, nothing, type TemplateResult } from './html';
import { texts } from './texts';

const t = texts('services', 'dayPair');

export type DayRange = [from: string, to: string];

interface DayPairOptions {
  /** What the days are of, for whoever has them read out. */
  label: string;
  /** Written "yyyy-MM-dd"; empty while there is none. */
  days: DayRange;
  changed: (days: DayRange) => void;
  /** The names of the two fields. */
  names?: DayRange;
  earliest?: string;
  latest?: string;
  /** How a day is written here. */
  written?: (day: string) => string;
}

/** Two ends of a range of days, each chosen with the phone's own calendar. */
export function dayPair(options: DayPairOptions): TemplateResult {
  const { label, days, changed, names, earliest, latest, written = (day) => day } = options;
  const end = (index: 0 | 1, name: string) => {
    const read = ({ target }: Event) => {
      const { value } = target as HTMLInputElement;
      changed(index === 0 ? [value, days[1]] : [days[0], value]);
    };
    return html`
      <label>
        <span class=${days[index] ? '' : 'empty-value'}>${days[index] ? written(days[index]) : t('请选择')}</span>
        <input
          class="field-over"
          type="date"
          name=${names?.[index] ?? nothing}
          min=${earliest ?? nothing}
          max=${latest ?? nothing}
          aria-label=${`${label} ${name}`}
          .value=${live(days[index])}
          @change=${read}
        />
      </label>`;
  };
  return html`<div class="filter-pair">${end(0, t('开始'))} ${t('至')} ${end(1, t('结束'))}</div>`;
}
