import { html, type TemplateResult } from './html';

interface SwipeAction {
  text: string;
  tapped: () => void;
}

/** A row that is pushed to the left to show what else can be done with it. */
export const swipeRow = (row: TemplateResult, { text, tapped }: SwipeAction): TemplateResult => html`
  <div class="swipe-row">
    <div class="swipe-content">${row}</div>
    <button class="swipe-action" @click=${tapped}>${text}</button>
  </div>`;
