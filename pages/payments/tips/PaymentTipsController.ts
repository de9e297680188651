import { isWeiXin } from '../../../app/host';
import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import { currentPage } from '../../../app/views';
import { html, navbar, texts, toast } from '../../../services/ui';
import { watchPayment } from '../pay/watchPayment';

const t = texts('pages', 'paymentTips');

const PERIOD = 3000;

/** The address names the login: it is not kept once the client goes on, nor found again by a step back. */
function forgetLogin(): void {
  const [root, query] = location.href.split('pages/paymentTips.html');
  if (query !== undefined) history.replaceState(history.state, '', root);
}

/** WeChat doesn't let its users pay elsewhere: they go on in another browser, and this screen waits for them. */
export class PaymentTipsController extends Screen {
  pageInit({ query }: Page) {
    const { iPaymentVoucherId, iCyberbankId, cPayNo } = query;
    if (isWeiXin() && iPaymentVoucherId && iCyberbankId && cPayNo) void this.awaitPayment(cPayNo);
  }

  beforeRemove() {
    forgetLogin();
    addEventListener('popstate', forgetLogin);
  }

  private async awaitPayment(cPayNo: string) {
    const { page } = this;
    const isPaid = await watchPayment(cPayNo, () => currentPage() === page, { period: PERIOD, isPatient: true });
    forgetLogin();
    if (!isPaid) return;
    toast(t('付款成功！'), 'success');
    location.reload();
  }

  view() {
    return html`
      ${navbar({ title: t('支付提示页面') })}
      <div class="page-content payment-tips">
        <img src="img/open-in-browser.svg" alt="" />
        <ol class="card">
          <li class="cell">${t('1. 点击右上角的“···”')}</li>
          <li class="cell">${t('2. 选择“在浏览器打开”')}</li>
          <li class="cell">${t('3. 在浏览器中完成支付，然后返回这里')}</li>
        </ol>
      </div>`;
  }
}
publish({ PaymentTipsController });
