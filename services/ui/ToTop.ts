/*
 * Defines an element that follows its page's scrolling, shows itself beyond 150 pixels and scrolls
 * the content back up on a click. The first matching scroll event tells it which content to move,
 * so it starts hidden.
 */
import { html, icon, render } from './html';
import { texts } from './texts';

const t = texts('services', 'toTop');

const SHOWN_FROM = 150;

/** `<to-top>` leads back to the beginning of its page once that has been scrolled a little. */
class ToTop extends HTMLElement {
  private content?: Element;

  private readonly scrolled = ({ target }: Event) => {
    if (!(target instanceof Element) || !target.matches('.page-content')) return;
    this.content = target;
    this.hidden = target.scrollTop <= SHOWN_FROM;
  };

  connectedCallback() {
    this.hidden = (this.content?.scrollTop ?? 0) <= SHOWN_FROM;
    // An element's scroll events don't bubble; capturing lets the page hear those of the content
    // inside it.
    this.closest('.page')?.addEventListener('scroll', this.scrolled, { capture: true, passive: true });
    const up = () => this.content?.scrollTo({ top: 0, behavior: 'smooth' });
    render(
      html`<button class="float-button" aria-label=${t('回到顶部')} @click=${up}>${icon('arrow-up-to-line')}</button>`,
      this,
    );
  }
}

customElements.define('to-top', ToTop);
