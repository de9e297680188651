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
