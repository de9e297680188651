/*
 * Shows one refund and runs what a manager chooses to do with it. The refund is read by the number
 * in the page's query and drawn by refundView; staff also get a bar with the buttons that
 * refundButtons allows. A pressed button passes its kind to run, which picks the matching action.
 */
import { publish } from '../../../app/pageLoader';
import { router } from '../../../app/router';
import { isStaff, ownRights } from '../../../app/session';
import { open } from '../../../app/views';
import type { PaymentDetail } from '../../../records/payment';
import { actionBar } from '../../../services/documents/actionBar';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { html, navbar, oneAtATime, texts, when } from '../../../services/ui';
import { type RefundAction, refundButtons } from './refundButtons';
import { refundView } from './refundView';

const t = texts('pages', 'refundOrderInfo');

/** Money that the supplier gives back, for both sides. Managers decide on it. */
export class RefundOrderInfoController extends DocumentScreen<PaymentDetail> {
  protected read() {
    return this.readMoney(router.HTTP_REFUND_GETREFUNDDETAIL, { cPayNo: this.page.query.oid });
  }

  private readonly run = oneAtATime(async (kind: RefundAction) => {
    // The document is there whenever a button is: the bar is drawn only once it has been read.
    const { cPayNo } = this.document!;
    const params = { cPayNo };
    // The record type demands an entry for each kind of button, so a new kind can't be added
    // without its action. The entries are functions, so building the record starts nothing.
    const actions: Record<RefundAction, () => unknown> = {
      confirm: () =>
        this.act({
          question: t('是否要确认此退款单？'),
          url: router.HTTP_REFUND_CONFIRM,
          params,
          done: t('确认成功！'),
          agreed: ({ iAmount }) => iAmount,
        }),
      del: () =>
        this.act({ question: t('是否要删除此退款单？'), url: router.HTTP_REFUND_DEL, params, done: t('删除成功！') }),
      refundAbandon: () =>
        this.act({ question: t('是否要弃审此退款单？'), url: router.HTTP_REFUND_BACK, params, done: t('弃审成功！') }),
      refundReturn: () => this.reject((cMemo) => ({ url: router.HTTP_REFUND_OPPOSE, params: { cPayNo, cMemo } })),
      // The number is put into the address by hand and has to be encoded here.
      edit: () => open(`corpPages/refundOrderModify.html?cPayNo=${encodeURIComponent(cPayNo)}`, {}, { replace: true }),
    };
    await actions[kind]();
  });

  view() {
    const { document } = this;
    return html`
      ${navbar({ title: t('退款单详情') })}
      <div class="page-content">${this.content(refundView)}</div>
      ${when(isStaff() && document, () => actionBar(refundButtons(document!, ownRights()), this.run))}`;
  }
}
publish({ RefundOrderInfoController });
