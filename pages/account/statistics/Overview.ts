/*
 * Shows the amounts ordered in a chosen year, quarter and month, with a bar chart by month and a
 * rose chart by quarter below them. `begin` starts a visit: it goes back to today's periods and
 * requests the three totals and both lists for the charts. A chosen period passes through
 * `withPeriod` into `show`, which asks for the three totals again and leaves the charts alone. The
 * loaders store their results in fields and call `changed`; `view` builds its markup from those
 * fields. Two counters let replies that come too late be dropped.
 */
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Numeric } from '../../../records/decimal';
import { masked, money, price } from '../../../services/goods/productView';
import { chooseFromWheel, html, icon, loadFailed, showError, skeletonRows, texts } from '../../../services/ui';
import { barChart, roseChart } from '../../../services/ui/charts';
import { type Periods, periodsAt, withPeriod } from './periods';

const t = texts('pages', 'overview');

const COLOURS = ['#3a7bd5', '#3edec0', '#ffbe58', '#e8684a'];

/**
 * Both the order of the rows in the card and the order in which the totals are requested.
 */
const KINDS = ['year', 'quarter', 'month'] as const;

const URLS: Record<keyof Periods, string> = {
  year: router.HTTP_ORDER_ORDERPRICEFORYEAR,
  quarter: router.HTTP_ORDER_ORDERPRICEFORQUARTER,
  month: router.HTTP_ORDER_ORDERPRICEFORMONTH,
};

/** For each kind of period what the user can choose from. */
function choicesOf(kind: keyof Periods): { value: number; text: string }[] {
  const thisYear = new Date().getFullYear();
  const quarters = [t('第一季度'), t('第二季度'), t('第三季度'), t('第四季度')];
  const months = [t('一月'), t('二月'), t('三月'), t('四月'), t('五月'), t('六月')];
  const laterMonths = [t('七月'), t('八月'), t('九月'), t('十月'), t('十一月'), t('十二月')];
  // A year is its own value, and only this one and the last are offered.
  if (kind === 'year') return [thisYear, thisYear - 1].map((year) => ({ value: year, text: t('{0}年', year) }));
  const names = kind === 'quarter' ? quarters : [...months, ...laterMonths];
  // The position gives the number: index 2 becomes 3, the third quarter or March, which fits the
  // ranges in `Periods`.
  return names.map((text, index) => ({ value: index + 1, text }));
}

interface Charts {
  months: string[];
  /** One for each of the months. */
  prices: Numeric[];
  /** One in which nothing was ordered may have no amount. */
  quarters: { name: string; value?: Numeric }[];
}

/** What was ordered in a year, a quarter and a month, and how that went on. */
export class Overview {
  private periods = periodsAt(new Date());
  /** Absent while they are on their way, nothing when they failed. */
  private totals: Partial<Record<keyof Periods, Numeric | null>> = {};
  /**
   * Undefined while loading, null when one of the two requests failed. `view` draws a skeleton for
   * the first and the offer to retry for the second.
   */
  private charts?: Charts | null;
  /**
   * Raised by `show`. A total whose request began under a lower number is dropped.
   */
  private latest = 0;
  /**
   * Raised by `begin` and kept apart from `latest`, so that choosing a period doesn't discard
   * chart data still on its way.
   */
  private visit = 0;

  constructor(
    private readonly changed: () => void,
    /** What every request says of the supplier. */
    private readonly supplier: () => { bizId?: number },
  ) {}

  begin(): void {
    this.visit += 1;
    // Must come before `show`, which calls `changed`: otherwise the charts of the last visit would
    // be drawn once more.
    this.charts = undefined;
    this.show(periodsAt(new Date()));
    void this.loadCharts();
  }

  private show(periods: Periods): void {
    this.latest += 1;
    this.periods = periods;
    // All three rows go back to loading, even if one period was chosen, because a quarter changes
    // the month as well and a year concerns all three.
    this.totals = {};
    this.changed();
    for (const kind of KINDS) void this.loadTotal(kind);
  }

  private async loadTotal(kind: keyof Periods) {
    const request = this.latest;
    // The year goes with each request: the third quarter of 2026 asks with `year: 2026, quarter:
    // 3`. For the year itself the computed key just writes the same value again.
    const { year } = this.periods;
    const reply = await rest.getJSON<Numeric>({
      url: URLS[kind],
      params: { year, [kind]: this.periods[kind], ...this.supplier() },
      error: showError,
      isAwaited: true,
    });
    // The user may have chosen another period meanwhile.
    if (request !== this.latest) return;
    // A reply without an amount counts as 0. Null is kept for a missing reply, since it turns the
    // cell into a retry button.
    this.totals[kind] = reply ? (reply.data ?? 0) : null;
    this.changed();
  }

  private async loadCharts() {
    const { visit } = this;
    const request = { params: this.supplier(), error: showError, isAwaited: true };
    // The requests run side by side, and neither chart appears until both have been answered. If
    // one fails, the other's data is not used either.
    const [months, quarters] = await Promise.all([
      rest.getJSON<Partial<Charts> | null>({ url: router.HTTP_ORDER_GETORDERPRICEBYMONTH, ...request }),
      rest.getJSON<{ prices?: Charts['quarters'] } | null>({
        url: router.HTTP_ORDER_GETORDERPRICEBYQUARTER,
        ...request,
      }),
    ]);
    if (visit !== this.visit) return;
    this.charts =
      months && quarters
        ? {
            months: months.data?.months ?? [],
            prices: months.data?.prices ?? [],
            quarters: quarters.data?.prices ?? [],
          }
        : null;
    this.changed();
  }

  private async choose(kind: keyof Periods) {
    const value = await chooseFromWheel({ items: choicesOf(kind), value: this.periods[kind] });
    // Without a choice the periods stay as they are and nothing is requested.
    if (value !== undefined) this.show(withPeriod(this.periods, kind, value));
  }

  view() {
    return html`
      <div class="page-content">
        <section class="card">${KINDS.map((kind) => this.total(kind))}</section>
        ${this.charts === null ? loadFailed(() => this.begin()) : this.charts ? charts(this.charts) : skeletonRows(3)}
      </div>`;
  }

  private total(kind: keyof Periods) {
    const amount = this.totals[kind];
    const name = choicesOf(kind).find(({ value }) => value === this.periods[kind])?.text;
    const shown = () => (amount === undefined ? t('加载中..') : price(masked(amount!)));
    // Goes through `show`, so one failed total makes all three load again.
    const retry = () => this.show(this.periods);
    return html`
      <div class="cell">
        <span class="cell-text">
          <button class="period reach" @click=${() => this.choose(kind)}>${name}${icon('chevron-down')}</button>
        </span>
        <span class="cell-value">
          ${amount === null ? html`<button class="link" @click=${retry}>${t('点击重试')}</button>` : shown()}
        </span>
      </div>`;
  }
}

function charts({ months, prices, quarters }: Charts) {
  const written = (value: Numeric) => money(masked(value));
  const bars = months.map((label, index) => {
    const value = prices[index] ?? 0;
    return { label, value: Number(value), text: written(value) };
  });
  // A missing amount becomes NaN in `Number` and then 0, which keeps the sum usable. Colours start
  // again after the fourth; the legend takes them by the same index, so slice and entry match.
  const parts = quarters.map(({ value }, index) => ({ value: Number(value) || 0, colour: COLOURS[index % 4]! }));
  // The base for the percentages: 30 of a whole of 120 is written as 25.00%. With a whole of 0
  // they are left blank, which avoids dividing by zero.
  const whole = parts.reduce((total, { value }) => total + value, 0);
  return html`
    <section class="card"><h2 class="card-title">${t('订货金额(元)')}</h2>${barChart(bars)}</section>
    <section class="card">
      <h2 class="card-title">${t('季度订货金额')}<span class="cell-note">${t('季度统计')}</span></h2>
      ${roseChart(parts)}
      <ul class="quarters">
        ${quarters.map(
          ({ name, value = 0 }, index) => html`
            <li>
              <i style="background:${COLOURS[index % 4]!}"></i>${name}
              <span>${written(value)}</span>
              <small>${whole > 0 ? `${((Number(value) / whole) * 100).toFixed(2)}%` : ''}</small>
            </li>`,
        )}
      </ul>
    </section>`;
}
