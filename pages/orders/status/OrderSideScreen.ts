import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import type { Order } from '../../../records/order';
import { html, loadFailed, navbar, showError, skeletonRows, type TemplateResult, toast } from '../../../services/ui';

/** A page that shows one side of an order. */
export abstract class OrderScreen extends Screen {
  private order?: Order;
  private hasFailed = false;

  protected abstract readonly title: string;
  /** What the user is told when no order is named. */
  protected abstract readonly missing: string;
  protected abstract content(order: Order): TemplateResult;

  async preprocess(content: HTMLElement, url: string, next: (content: HTMLElement) => void) {
    if (new URLSearchParams(url.split('?')[1]).get('orderId')) next(content);
    else toast(this.missing, 'error');
  }

  pageInit() {
    void this.load();
  }

  private async load() {
    const { page } = this;
    this.order = undefined;
    this.hasFailed = false;
    this.update();
    const reply = await rest.getJSON<Order | null>({
      url: router.HTTP_ORDER_GETDETAILFLOW,
      params: { cOrderNo: page.query.orderId },
      isAwaited: true,
      error: showError,
    });
    if (page !== this.page) return;
    this.order = reply?.data ?? undefined;
    this.hasFailed = !this.order;
    this.update();
  }

  view() {
    const content = () => {
      if (this.hasFailed) return loadFailed(() => this.load());
      return this.order ? this.content(this.order) : skeletonRows();
    };
    return html`${navbar({ title: this.title })}<div class="page-content">${content()}</div>`;
  }
}
