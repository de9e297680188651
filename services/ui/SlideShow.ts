import { html, nothing, type TemplateResult } from './html';

/** Marks the slide in view with its dot, and turns the slides by itself where `every` says so. */
class SlideShow extends HTMLElement {
  private timer?: ReturnType<typeof setInterval>;
  private current = -1;

  private get track(): HTMLElement {
    return this.firstElementChild as HTMLElement;
  }

  connectedCallback() {
    const every = Number(this.getAttribute('every'));
    if (every) this.timer = setInterval(() => this.turn(), every);
    this.track.addEventListener('scroll', () => this.mark(this.slideInView()), { passive: true });
    // It begins at the first one; to measure that would cost a layout.
    this.mark(0);
  }

  disconnectedCallback() {
    clearInterval(this.timer);
  }

  /** Nothing moves while it isn't seen or is being touched. */
  private turn() {
    const { track } = this;
    if (
      document.hidden ||
      !track.clientWidth ||
      this.checkVisibility?.({ visibilityProperty: true }) === false ||
      this.matches(':active')
    )
      return;
    const next = (this.current + 1) % track.childElementCount;
    track.scrollTo({ left: next * track.clientWidth, behavior: next === 0 ? 'auto' : 'smooth' });
  }

  private slideInView(): number {
    const { track } = this;
    return track.clientWidth ? Math.round(track.scrollLeft / track.clientWidth) : 0;
  }

  private mark(index: number) {
    if (index === this.current) return;
    this.current = index;
    for (const [position, dot] of this.querySelectorAll('.slides-dot').entries()) {
      dot.classList.toggle('active', position === index);
    }
  }
}

customElements.define('slide-show', SlideShow);

interface SlidesOptions {
  /** Milliseconds after which the next one comes by itself. */
  every?: number;
}

/** Full-width slides that snap into place, with dots. */
export function slides(items: TemplateResult[], { every }: SlidesOptions = {}): TemplateResult {
  return html`
    <slide-show class="slides" every=${every && items.length > 1 ? every : nothing}>
      <div class="slides-track">${items.map((item) => html`<div class="slide">${item}</div>`)}</div>
      ${items.length > 1 ? html`<div class="slides-dots">${items.map(() => html`<i class="slides-dot"></i>`)}</div>` : nothing}
    </slide-show>`;
}
