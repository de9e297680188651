import { html, svg, type TemplateResult } from './html';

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
