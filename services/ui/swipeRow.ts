import { html, type TemplateResult } from './html';
import { ignoreSecondTap } from './secondTap';

interface SwipeAction {
  text: string;
  /** Until what it does has ended, the row takes no taps; then it slides back. */
  tapped: () => unknown;
}

async function act({ currentTarget }: Event, tapped: SwipeAction['tapped']): Promise<void> {
  const row = (currentTarget as Element).closest('.swipe-row')!;
  if (row.ariaBusy) return;
  row.ariaBusy = 'true';
  try {
    const work = tapped();
    // The next row may take its place, now or in the end.
    ignoreSecondTap();
    await work;
  } finally {
    row.ariaBusy = null;
    if (row.isConnected) row.scrollTo({ left: 0, behavior: 'smooth' });
    else ignoreSecondTap();
  }
}

/** A row that is pushed to the left to show what else can be done with it. */
export const swipeRow = (row: TemplateResult, { text, tapped }: SwipeAction): TemplateResult => html`
  <div class="swipe-row">
    <div class="swipe-content">${row}</div>
    <button class="swipe-action" @click=${(event: Event) => act(event, tapped)}>${text}</button>
  </div>`;
