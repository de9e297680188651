import type { Numeric } from '../../records/decimal';
import { html, nothing, svg, type TemplateResult } from './html';

/** Charts, apart from the other pieces: only screens that draw some load them, with charts.css. */

export interface ChartPart {
  value: number;
  colour: string;
}

/** Of a circle that is 100 long. */
const CIRCUMFERENCE = 100;

/** A ring whose parts show how they share a whole, with `centre` in its middle. */
export function ringChart({ parts, centre }: { parts: ChartPart[]; centre: TemplateResult }): TemplateResult {
  const whole = parts.reduce((total, { value }) => total + Math.max(0, value), 0);
  let start = 0;
  const arcs = parts.map(({ value, colour }) => {
    const length = whole > 0 ? (Math.max(0, value) / whole) * CIRCUMFERENCE : 0;
    const arc = svg`
      <circle
        class="ring-part" r="75.75" pathLength=${CIRCUMFERENCE} stroke=${colour}
        stroke-dasharray="${length} ${CIRCUMFERENCE}" stroke-dashoffset=${-start}
      />`;
    start += length;
    return arc;
  });
  return html`
    <figure class="ring-chart">
      <svg viewBox="-100 -100 200 200" aria-hidden="true"><circle class="ring-part ring-ground" r="75.75" />${arcs}</svg>
      <figcaption>${centre}</figcaption>
    </figure>`;
}

export interface Bar {
  label: string;
  value: number;
  /** How the value is written. */
  text: string;
}

/** A bar for each row, as long as its value, with both written beside it: there may be many rows, and long labels. */
export function barChart(bars: Bar[]): TemplateResult {
  const longest = Math.max(...bars.map(({ value }) => value), 0) || 1;
  return html`
    <ul class="bar-chart">
      ${bars.map(
        ({ label, value, text }) => html`
          <li>
            <span>${label}</span><span class="bar-value">${text}</span>
            <i style="width:${(Math.max(0, value) / longest) * 100}%"></i>
          </li>`,
      )}
    </ul>`;
}

const HOLE = 20;

/** Sectors that share a circle; the larger their value, the farther they reach out, too. */
export function roseChart(parts: ChartPart[]): TemplateResult {
  const whole = parts.reduce((total, { value }) => total + value, 0);
  const largest = Math.max(...parts.map(({ value }) => value));
  let start = 0;
  const sectors = parts.map(({ value, colour }) => {
    if (value <= 0) return nothing;
    // A circle that ends where it began is none.
    const end = start + Math.min(value / whole, 0.9999);
    const radius = HOLE + (100 - HOLE) * (value / largest);
    const point = (turn: number, distance: number) =>
      `${distance * Math.sin(2 * Math.PI * turn)} ${-distance * Math.cos(2 * Math.PI * turn)}`;
    const isLarge = end - start > 0.5 ? 1 : 0;
    const path = [
      `M${point(start, HOLE)}L${point(start, radius)}A${radius} ${radius} 0 ${isLarge} 1 ${point(end, radius)}`,
      `L${point(end, HOLE)}A${HOLE} ${HOLE} 0 ${isLarge} 0 ${point(start, HOLE)}Z`,
    ];
    start = end;
    return svg`<path d=${path.join('')} fill=${colour} />`;
  });
  return html`<svg class="rose-chart" viewBox="-100 -100 200 200" aria-hidden="true">${sectors}</svg>`;
}

interface ChartLine {
  name: string;
  /** What isn't a number counts as 0. */
  values: Numeric[];
}

interface LineChartOptions {
  /** What it shows, for whoever has it read out. */
  name: string;
  /** The names of the points along the chart. */
  points: string[];
  /** Each has a scale of its own, the first at the left. */
  lines: [ChartLine, ChartLine];
  /** The point whose values are written out, by its index. */
  chosen: number;
  choose: (index: number) => void;
}

/** The end of a scale on which this number finds room: one that has a round half, too. */
export function scaleEnd(value: number): number {
  const unit = 10 ** Math.floor(Math.log10(value));
  const end = value > 0 ? [2, 4, 6, 8, 10].find((step) => step * unit >= value)! * unit : 0;
  return Number(end.toPrecision(2));
}

function scaleOf(values: Numeric[]): { ends: [high: number, low: number]; placeOf: (value: Numeric) => number } {
  const numbers = values.map((value) => Number(value) || 0);
  const low = -scaleEnd(-Math.min(...numbers, 0));
  const high = scaleEnd(Math.max(...numbers, 0)) || (low ? 0 : 2);
  return { ends: [high, low], placeOf: (value) => ((high - (Number(value) || 0)) / (high - low)) * 100 };
}

/** How many points are named below the chart. */
const NAMED = 5;

/** Two lines over the same points. A finger on the chart chooses a point, whose values stand above it. */
export function lineChart({ name, points, lines, chosen, choose }: LineChartOptions): TemplateResult {
  const last = points.length - 1;
  const placeOf = (index: number) => (last === 0 ? 50 : (index / last) * 100);
  const scales = lines.map(({ values }) => scaleOf(values));
  const step = Math.ceil(points.length / NAMED);
  const axis = ([high, low]: [number, number]) => html`
    <span class="line-chart-axis"><i>${high}</i><i>${Number(((high + low) / 2).toPrecision(3))}</i><i>${low}</i></span>`;
  const path = ({ values }: ChartLine, index: number) => svg`
    <polyline points=${values.map((value, point) => `${placeOf(point)},${scales[index]!.placeOf(value)}`).join(' ')} />`;
  const dot = ({ values }: ChartLine, index: number) => html`
    <i class="line-chart-dot" style="left:${placeOf(chosen)}%;top:${scales[index]!.placeOf(values[chosen] ?? 0)}%"></i>`;
  const legend = ({ name: line, values }: ChartLine) => html`<span>${line}<strong>${values[chosen]}</strong></span>`;
  const written = [points[chosen], ...lines.map((line) => `${line.name} ${line.values[chosen]}`)].join(', ');
  const turnTo = (index: number) => {
    const point = Math.min(last, Math.max(0, index));
    if (point !== chosen) choose(point);
  };
  const touch = ({ currentTarget, clientX, movementX, movementY }: MouseEvent) => {
    // The finger scrolls the page.
    if (Math.abs(movementY) > Math.abs(movementX)) return;
    const { left, width } = (currentTarget as Element).getBoundingClientRect();
    turnTo(Math.round(((clientX - left) / width) * last));
  };
  const press = ({ key }: KeyboardEvent) => {
    if (key === 'ArrowLeft') turnTo(chosen - 1);
    if (key === 'ArrowRight') turnTo(chosen + 1);
  };
  return html`
    <figure class="line-chart">
      <figcaption>${legend(lines[0])}<b>${points[chosen]}</b>${legend(lines[1])}</figcaption>
      ${axis(scales[0]!.ends)}
      <div
        class="line-chart-plot"
        role="slider"
        tabindex="0"
        aria-label=${name}
        aria-valuemin="0"
        aria-valuemax=${last}
        aria-valuenow=${chosen}
        aria-valuetext=${written}
        @click=${touch}
        @pointermove=${touch}
        @keydown=${press}
      >
        <svg viewBox="0 0 100 100" preserveAspectRatio="none" aria-hidden="true">${lines.map(path)}</svg>
        <i class="line-chart-mark" style="left:${placeOf(chosen)}%"></i>
        ${lines.map(dot)}
        ${points.map((point, index) =>
          (last - index) % step === 0
            ? html`<span class="line-chart-point" style="left:${placeOf(index)}%">${point}</span>`
            : nothing,
        )}
      </div>
      ${axis(scales[1]!.ends)}
    </figure>`;
}
