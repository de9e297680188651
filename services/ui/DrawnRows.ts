import { html, keyed, nothing, type TemplateResult } from './html';
import './MoreRows';

/** How many rows are drawn at once: what a phone shows, and a little more. */
const PART = 6;

/** How much is drawn of a long list that is all there: as far as the user has come. */
export class DrawnRows {
  count = PART;

  constructor(
    /** Draws the screen. */
    private readonly update: () => void,
  ) {}

  /** Stands under the rows that are drawn, of so many, and draws more once the user is near. */
  more(all: number): TemplateResult | typeof nothing {
    if (this.count >= all) return nothing;
    return html`${keyed(this.count, html`<more-rows @near=${() => this.reach(this.count)}></more-rows>`)}`;
  }

  /** Draws the row at this place, too, and some beyond it. */
  reach(index: number): void {
    this.count = Math.max(this.count, index + PART);
    this.update();
  }
}
