/*
 * Draws a card with a line chart of amounts and counts for either orders or deliveries, over a
 * period and category that the user can choose. A new kind or scope goes through ask(), which
 * forgets the picked point and requests the figures anew. view() then shows a retry line, a
 * skeleton, a notice or the chart, whichever fits the state of the figures. Picking a point in the
 * chart fetches nothing: it only stores the index and reports a change.
 */
import { settings } from '../../app/settings';
import type { Numeric } from '../../records/decimal';
import type { MonthAndPrice } from '../../records/statistics';
import { html, segments, texts } from '../../services/ui';
import { lineChart } from '../../services/ui/charts';
import { Figures } from './Figures';
import { inUnit } from './inUnit';
import { lastDays } from './periods';
import { retryLine } from './retryLine';
import { Scope } from './Scope';
import { fetchCourse } from './statistics';

const t = texts('corpPages', 'trendCard');

/** How orders or deliveries went on. */
export class TrendCard {
  readonly figures: Figures<MonthAndPrice>;
  private readonly scope: Scope;
  private kind: 'order' | 'delivery' = 'order';
  /** The point whose values are written out; at first the latest at which there was something. */
  private point?: number;

  constructor(private readonly changed: () => void) {
    this.scope = new Scope({
      presets: [
        { text: t('近7天'), period: () => lastDays(7) },
        { text: t('近30天'), period: () => lastDays(30) },
        { text: t('本年'), period: () => ({ timeType: 'YEAR', startDate: '', endDate: '' }) },
      ],
      first: 2,
      needsTwoDays: true,
      changed: () => this.ask(),
    });
    // The callback reads the kind and the condition when it is called, so both must be set before
    // the figures are asked for.
    this.figures = new Figures(() => fetchCourse(this.kind, this.scope.condition), changed);
  }

  private ask(): void {
    // The point is an index into the months of one answer; in the next answer the same index may
    // be another month.
    this.point = undefined;
    void this.figures.ask();
  }

  private choose = (kind: 'order' | 'delivery') => {
    // Choosing the same kind again would otherwise drop the picked point and repeat the request.
    if (kind === this.kind) return;
    this.kind = kind;
    this.ask();
  };

  view(retry: () => void) {
    const { value, isOutdated, hasFailed } = this.figures;
    const kinds = segments({
      items: [
        { value: 'order', text: t('订货统计') },
        { value: 'delivery', text: t('发货统计') },
      ],
      value: this.kind,
      choose: this.choose,
    });
    const content = () => {
      // A failure goes before any value still held. An undefined value gives the skeleton, while
      // null is unpacked as an empty object and ends at the notice.
      if (hasFailed) return retryLine(retry);
      if (value === undefined) return html`<div class="skeleton"></div>`;
      const { months, prices, orderCounts } = value ?? {};
      return months?.length && prices && orderCounts
        ? this.chart(months, prices, orderCounts)
        : html`<p class="nothing">${t('暂无数据')}</p>`;
    };
    return html`
      <section class="card">
        <header class="card-head">${kinds} ${this.scope.categoryLink()}</header>
        <div class="card-scope">${this.scope.periodChips()}</div>
        <div class="trend ${isOutdated ? 'outdated' : ''}">${content()}</div>
      </section>`;
  }

  private chart(months: string[], prices: Numeric[], orderCounts: Numeric[]) {
    // Label and divisor both hang on this setting and must change together: 25000 is written as
    // 25.00 in thousands or 2.50 in ten-thousands.
    const isMultilingual = settings.runtime.isOpenMultilingual;
    const isOrder = this.kind === 'order';
    const amountName = isMultilingual
      ? isOrder
        ? t('订货金额(千元)')
        : t('发货金额(千元)')
      : isOrder
        ? t('订货金额(万元)')
        : t('发货金额(万元)');
    // Counts of 0, 3, 0 become -1, 1, -1, so the maximum is index 1. If nothing is above zero the
    // result is negative, and the last month is chosen instead.
    const busy = orderCounts.map((count, index) => (Number(count) > 0 ? index : -1));
    const latest = Math.max(...busy);
    return lineChart({
      name: isOrder ? t('订货统计') : t('发货统计'),
      points: months,
      lines: [
        { name: amountName, values: prices.map((amount) => inUnit(amount, isMultilingual ? 1000 : 10000)) },
        { name: isOrder ? t('订货量(笔)') : t('发货量(笔)'), values: orderCounts },
      ],
      chosen: Math.min(this.point ?? (latest < 0 ? months.length - 1 : latest), months.length - 1),
      choose: (point) => {
        this.point = point;
        this.changed();
      },
    });
  }
}
