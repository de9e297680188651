import { publish } from '../../../app/pageLoader';
import { fetchPage } from '../../../app/query';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { session } from '../../../app/session';
import { open } from '../../../app/views';
import { type PaymentDetail, paymentStatus } from '../../../records/payment';
import { documentPage } from '../../../services/documents/documentPages';
import { endingOf } from '../../../services/documents/documentState';
import { inCurrencyOf, price, signedMoney, unitOf } from '../../../services/goods/productView';
import {
  empty,
  html,
  icon,
  navbar,
  PagedList,
  pagedContent,
  showError,
  swipeRow,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { moneyDay, monthCards, originOf } from '../moneyRow';

const t = texts('pages', 'bill');

/** A tall phone shows more of them. */
const pageSize = () => (screen.height < 900 ? 10 : Math.ceil(screen.height / 70));

const ANY = -1;

/** The customer's payments and refunds by months: all of them, or those of which money is left. */
export class BillController extends Screen {
  private list = new PagedList<PaymentDetail>(
    (page) => this.fetchPage(page),
    () => this.update(),
    ({ cPayNo }) => cPayNo,
  );

  override update() {
    inCurrencyOf(unitOf(this.page.query.bizId), () => super.update());
  }

  pageInit() {
    void this.list.restart();
  }

  /** A voucher that was open may have changed. */
  afterFromPageBack() {
    void this.list.comeBack();
  }

  private get isPrepaid(): boolean {
    return this.page.query.type === 'bill';
  }

  private async fetchPage(page: number) {
    const { bizId } = this.page.query;
    return fetchPage<PaymentDetail>({
      url: this.isPrepaid ? router.HTTP_PAYMENT_GETNOTUSEDPAYMENTSPAGER : router.HTTP_PAYMENT_GETPAYMENTS,
      params: { status: ANY, paytype: ANY, ...(session.context?.isMultBiz && bizId && { bizId }) },
      page,
      pageSize: pageSize(),
    });
  }

  /** The row is gone at once. Should the server refuse, it comes back with the next look at the list. */
  private async remove(voucher: PaymentDetail) {
    const { list } = this;
    list.rows = list.rows?.filter((one) => one !== voucher);
    this.update();
    const reply = await rest.postData({
      url: router.HTTP_PAYMENT_DEL,
      params: { paymentId: voucher.id },
      error: showError,
    });
    if (reply?.code === 200) toast(t('删除成功'), 'success');
    await list.renew();
  }

  view() {
    return html`
      ${navbar({ title: this.isPrepaid ? t('预付款账户') : t('账单') })}
      ${pagedContent({
        list: this.list,
        rows: (vouchers) =>
          monthCards(
            vouchers,
            ({ dPayCreateDate }) => dPayCreateDate,
            (voucher) => this.row(voucher),
          ),
        empty: empty({ icon: icon('receipt-text'), text: t('啊哦，您还没有相关的账单信息～') }),
      })}`;
  }

  private row(voucher: PaymentDetail) {
    const { cPayNo, cPayType, cPayBusinessCode, dPayCreateDate, iAmount, iNotUsedMoney } = voucher;
    const { oPaymentStatus, oPayType, iPayMentStatusCode, isShowDeletedBtn } = voucher;
    // Money in the prepayment account still waits for its use.
    const ending = this.isPrepaid ? undefined : endingOf(oPaymentStatus?.value);
    const origin = originOf(cPayBusinessCode);
    const show = () => {
      if (cPayType === 'PAYMENT') void open(documentPage('payment', cPayNo));
      if (cPayType === 'REFUND') void open(documentPage('refund', cPayNo));
    };
    const row = html`
      <button class="cell" @click=${show}>
        ${moneyDay(dPayCreateDate)}
        <span class="cell-text">
          ${when(origin, () => html`<span class="tag">${origin}</span> `)}${price(iAmount)}
          ${when(
            iNotUsedMoney !== undefined,
            () => html`<span class="cell-note pick-note">${t('余额')}${signedMoney(iNotUsedMoney)}</span>`,
          )}
        </span>
        <span class="cell-value">
          ${when(oPaymentStatus, () => html`<span class="tag ${ending ? 'grey' : 'amber'}">${oPaymentStatus!.refundStatusName}</span>`)}
          <span class="cell-note pick-note">${oPayType?.cName}</span>
        </span>
      </button>`;
    const isDeletable = Number(iPayMentStatusCode) === paymentStatus.waiting && isShowDeletedBtn;
    return isDeletable ? swipeRow(row, { text: t('删除'), tapped: () => this.remove(voucher) }) : row;
  }
}
publish({ BillController });
