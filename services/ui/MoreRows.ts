/** `<more-rows>` stands under the rows. A list too short to be scrolled goes on when it is seen. */
export class MoreRows extends HTMLElement {
  private readonly observer = new IntersectionObserver((entries) => {
    if (entries.at(-1)!.isIntersecting) this.dispatchEvent(new Event('seen'));
  });

  connectedCallback() {
    this.observer.observe(this);
  }

  disconnectedCallback() {
    this.observer.disconnect();
  }
}

customElements.define('more-rows', MoreRows);
