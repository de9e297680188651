import { html, type TemplateResult } from './html';
import { ignoreSecondTap } from './secondTap';

interface SwipeAction {
  text: string;
  tapped: () => void;
}

/** A row that is pushed to the left to show what else can be done with it. */
export function swipeRow(row: TemplateResult, { text, tapped }: SwipeAction): TemplateResult {
  const act = () => {
    tapped();
    // The next row may take its place.
    ignoreSecondTap();
  };
  return html`
    <div class="swipe-row">
      <div class="swipe-content">${row}</div>
      <button class="swipe-action" @click=${act}>${text}</button>
    </div>`;
}
