import { html } from 'hono/html';
import { router } from '../../app/router';
import { type Endpoint, get, refuse } from '../endpoints';

export const seed = () => ({});

export const endpoints: Endpoint[] = [
  // The form leads straight to the page that the payment service returns to.
  get(router.HTTP_BASE_NEWONLINEPAY4ALIPAY, async ({ query }) => {
    const { iPaymentVoucherId, corpCyberBankId } = query;
    if (!iPaymentVoucherId || !corpCyberBankId) throw refuse('支付单不存在');
    return String(
      await html`<form action="/pages/mobilePaySuccess.html">
        <input type="hidden" name="outer_trade_no" value="${iPaymentVoucherId}" />
      </form>`,
    );
  }),
];
