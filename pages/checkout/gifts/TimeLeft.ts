/*
 * Draws the time left until the moment in its attribute: at once when the attribute is set, then
 * each second until the element leaves the page.
 */
import { qzFormatDate } from '../../../records/date';
import { html, render, texts } from '../../../services/ui';
import { timeUntil } from './timeUntil';

const t = texts('pages', 'timeLeft');

/** `<time-left until="2027-01-31 23:59:59">` counts down while it is on the screen. */
class TimeLeft extends HTMLElement {
  static readonly observedAttributes = ['until'];
  private timer?: ReturnType<typeof setInterval>;

  connectedCallback() {
    this.timer = setInterval(() => this.draw(), 1000);
  }

  disconnectedCallback() {
    clearInterval(this.timer);
  }

  attributeChangedCallback() {
    this.draw();
  }

  private draw() {
    const until = qzFormatDate(this.getAttribute('until'));
    // Without a readable date the element keeps what it showed before.
    if (!(until instanceof Date)) return;
    // Of 03 04 05 06 the first is the days and the rest becomes 04:05:06.
    const [days, ...clock] = timeUntil(until, Date.now());
    render(html`${t('距结束')} <b>${days}</b> ${t('天')} <b>${clock.join(':')}</b>`, this);
  }
}

customElements.define('time-left', TimeLeft);
