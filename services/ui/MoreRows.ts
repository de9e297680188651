import { painted } from './painted';

/** `<more-rows>` stands under rows that go on. It tells once when the user has come within half a screen of it. */
class MoreRows extends HTMLElement {
  private observer?: IntersectionObserver;

  async connectedCallback() {
    // The rows above it go on the screen first.
    await painted();
    if (!this.isConnected) return;
    const told = (entries: IntersectionObserverEntry[]) => {
      if (entries.at(-1)!.isIntersecting) this.dispatchEvent(new Event('near'));
    };
    this.observer = new IntersectionObserver(told, { root: this.closest('.page-content'), rootMargin: '50% 0px' });
    this.observer.observe(this);
  }

  disconnectedCallback() {
    this.observer?.disconnect();
  }
}

customElements.define('more-rows', MoreRows);
