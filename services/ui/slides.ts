import { html, type TemplateResult } from './html';

/** Full-width slides that snap into place, with dots. `moved` tells which one is in view. */
export function slides(items: TemplateResult[], current: number, moved: (index: number) => void): TemplateResult {
  const scrolled = (event: Event) => {
    const track = event.target as HTMLElement;
    const index = Math.round(track.scrollLeft / track.clientWidth);
    if (index !== current) moved(index);
  };
  return html`
    <div class="slides">
      <div class="slides-track" @scroll=${scrolled}>${items.map((item) => html`<div class="slide">${item}</div>`)}</div>
      <div class="slides-dots">
        ${items.length > 1 ? items.map((_, index) => html`<i class="slides-dot ${index === current ? 'active' : ''}"></i>`) : ''}
      </div>
    </div>`;
}
