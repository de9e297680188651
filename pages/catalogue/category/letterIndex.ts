import { html, type TemplateResult } from '../../../services/ui';

/** A bar of letters beside a list: a finger on it leads to the group of its letter. */
export function letterIndex(letters: string[]): TemplateResult {
  const lead = (event: PointerEvent) => {
    if (event.buttons === 0) return;
    const bar = event.currentTarget as HTMLElement;
    const { top, height } = bar.getBoundingClientRect();
    const index = Math.floor(((event.clientY - top) / height) * letters.length);
    const group = bar.parentElement!.querySelectorAll('.letter')[Math.min(Math.max(index, 0), letters.length - 1)];
    group?.scrollIntoView();
  };
  return html`
    <div class="letter-index" aria-hidden="true" @pointerdown=${lead} @pointermove=${lead}>
      ${letters.map((letter) => html`<span>${letter}</span>`)}
    </div>`;
}
