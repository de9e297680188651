/*
 * Base for pages that load one order and show a part of it. A subclass supplies the title, the
 * message for a missing order number and side(), which draws the loaded order. The number comes
 * from the address of the page: without it preprocess() stops the page from opening, so read() can
 * count on it.
 */
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Order } from '../../../records/order';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { html, navbar, showError, type TemplateResult, toast } from '../../../services/ui';

/** A page that shows one side of an order. */
export abstract class OrderSideScreen extends DocumentScreen<Order> {
  protected abstract readonly title: string;
  /** What the user is told when no order is named. */
  protected abstract readonly missing: string;
  protected abstract side(order: Order): TemplateResult;

  async preprocess(content: HTMLElement, url: string, next: (content: HTMLElement) => void) {
    // The page goes on only through next(); leaving it uncalled keeps the page closed while the
    // toast explains why.
    if (new URLSearchParams(url.split('?')[1]).get('orderId')) next(content);
    else toast(this.missing, 'error');
  }

  protected async read() {
    const reply = await rest.getJSON<Order | null>({
      url: router.HTTP_ORDER_GETDETAILFLOW,
      params: { cOrderNo: this.page.query.orderId },
      isAwaited: true,
      error: showError,
    });
    // Keeps two outcomes apart: a missing reply is passed on as it is, while a reply without an
    // order becomes null.
    return reply && (reply.data ?? null);
  }

  view() {
    return html`
      ${navbar({ title: this.title })}
      <div class="page-content">${this.content((order) => this.side(order))}</div>`;
  }
}
