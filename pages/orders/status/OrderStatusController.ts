/*
 * Draws the steps of an order as a timeline below its number and date. The base class loads the
 * order, orderSteps() works out how far it has come, and a rejected order has the states and marks
 * of those steps overridden here.
 */
import { publish } from '../../../app/pageLoader';
import type { Order } from '../../../records/order';
import { html, icon, texts } from '../../../services/ui';
import { OrderSideScreen } from './OrderSideScreen';
import { isRejected, orderSteps } from './orderSteps';
import { timeline } from './timeline';

const t = texts('pages', 'orderStatus');

/** How far an order has come. */
export class OrderStatusController extends OrderSideScreen {
  protected readonly title = t('订单状态');
  protected readonly missing = t('单据编号不能为空');

  protected side(order: Order) {
    // A rejected order shows all its steps as current. With three steps the marks are a check, 2
    // and 3, and the reason stands under the third.
    const rejected = isRejected(order);
    const steps = orderSteps(order);
    const reason = t('取消原因：{0}', order.cOpposeMemo ?? '');
    return html`
      <div class="card">
        <div class="cell">
          <span class="cell-text">
            ${order.cOrderNo}<span class="cell-note pick-note">${t('单据日期 ：')}${order.dOrderDate}</span>
          </span>
        </div>
      </div>
      ${timeline(
        steps.map((step, index) => ({
          ...step,
          state: rejected ? 'current' : step.state,
          mark: rejected && index === 0 ? icon('check') : index + 1,
          note: rejected && index === steps.length - 1 ? reason : undefined,
        })),
      )}`;
  }
}
publish({ OrderStatusController });
