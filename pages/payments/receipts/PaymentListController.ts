/*
 * Shows the payments of the order in the page's query as a paged list of cards and lets a user
 * confirm one. Each page of rows takes two requests: the rows themselves, then one flag per row,
 * which is joined with the user's own right to decide whether a card gets its button. A press on
 * that button reads the order's payments again, compares the amount with the one on the card, and
 * only then posts the confirmation and renews the list. The set of ids under way links this to the
 * drawing, where it disables the button.
 */
import { publish } from '../../../app/pageLoader';
import { fetchPage, fetchRows } from '../../../app/query';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { ownRights, rememberSide } from '../../../app/session';
import type { Numeric } from '../../../records/decimal';
import type { PaymentStatus } from '../../../records/payment';
import { checkRowStillAsRead } from '../../../services/documents/checkStillAsRead';
import { documentPage } from '../../../services/documents/documentPages';
import { endingOf } from '../../../services/documents/documentState';
import { documentCard } from '../../../services/documents/list/documentCard';
import { readFlags } from '../../../services/documents/readFlags';
import { inCurrencyOf, price } from '../../../services/goods/productView';
import {
  empty,
  html,
  icon,
  type ListPage,
  navbar,
  PagedList,
  pagedContent,
  pagedRows,
  showError,
  texts,
  toast,
} from '../../../services/ui';

const t = texts('pages', 'paymentList');

/** A payment for an order, as the order's list has it. */
interface Receipt {
  iPaymentId: number;
  cVoucherNo: string;
  statusCode: PaymentStatus;
  statusName: string;
  typeName: string;
  iAmount: Numeric;
  dPayDate: string;
  isShowConfirmBtn?: boolean;
}

/** What has been paid for one order. A user with the right to it confirms it here. */
export class PaymentListController extends Screen {
  /**
   * Both callbacks are arrow functions, so they find this screen when the list calls them later:
   * one loads a page by its number, the other redraws.
   */
  private list = new PagedList<Receipt>(
    (page) => this.fetchPage(page),
    () => this.update(),
  );
  /** The receipts that are just being confirmed. */
  private readonly busy = new Set<number>();

  /**
   * Drawing happens inside the callback because the cards format amounts with price(), which is
   * given no currency of its own.
   */
  override update() {
    inCurrencyOf(this.page.query.order, () => super.update());
  }

  pageInit() {
    void this.list.restart();
  }

  afterFromPageBack() {
    void this.list.comeBack();
  }

  private async fetchPage(page: number): Promise<ListPage<Receipt> | undefined> {
    const found = await fetchPage<Receipt>({
      url: router.HTTP_ORDER_GETPAYLISTBYORDER,
      params: { cVoucherNo: this.page.query.order?.cOrderNo },
      page,
      pageSize: 10,
    });
    // An undefined or empty page goes back as it is, so the flags are not requested for an empty
    // list of ids.
    if (!found || found.rows.length === 0) return found;
    const flags = await readFlags<Pick<Receipt & { id: number }, 'id' | 'isShowConfirmBtn'>[]>({
      url: router.HTTP_PAYMENT_GETPAYMENTLISTBTN,
      params: { paymentIds: found.rows.map(({ iPaymentId }) => iPaymentId) },
      none: [],
    });
    const mayConfirm = ownRights().receivablesConfrim;
    // A payment that the flags don't name yields undefined here and so gets no button.
    const isOffered = ({ iPaymentId }: Receipt) => flags?.find(({ id }) => id === iPaymentId)?.isShowConfirmBtn;
    // Without flags the whole page is given up, even though its rows have arrived. Otherwise the
    // server's flag is overwritten with the combined answer, so the card has one field to look at.
    return (
      flags && {
        ...found,
        rows: found.rows.map((receipt) => ({ ...receipt, isShowConfirmBtn: mayConfirm && isOffered(receipt) })),
      }
    );
  }

  private async isStillAsRead({ iPaymentId, iAmount }: Receipt): Promise<boolean> {
    // Must be taken before the request: the function it returns is asked after the wait whether
    // the side is still the same.
    const isSameSide = rememberSide();
    const receipts = await fetchRows<Receipt>({
      url: router.HTTP_ORDER_GETPAYLISTBYORDER,
      params: { cVoucherNo: this.page.query.order?.cOrderNo },
    });
    // It can't be confirmed on a side that the manager has left meanwhile.
    if (!isSameSide()) {
      toast(t('收款没有确认成功'), 'error');
      return false;
    }
    if (!receipts) return false;
    const now = receipts.find((receipt) => receipt.iPaymentId === iPaymentId);
    // A payment that is no longer among the rows is compared as undefined. The callback lets the
    // check renew the list.
    return checkRowStillAsRead(iAmount, now?.iAmount, () => this.list.renew());
  }

  /**
   * Takes the receipt as it was drawn, so the amount compared is the one the user saw when
   * pressing.
   */
  private async confirm(receipt: Receipt) {
    const { iPaymentId } = receipt;
    if (this.busy.has(iPaymentId)) return;
    // The id goes in before the first await, so a second press on the same payment ends at the
    // check above. Other payments can be confirmed meanwhile.
    this.busy.add(iPaymentId);
    this.update();
    if (await this.isStillAsRead(receipt)) {
      const reply = await rest.postData({
        url: router.HTTP_PAYMENT_CONFIRM,
        params: { paymentId: iPaymentId },
        error: showError,
      });
      if (reply?.code === 200) toast(t('确认成功!'), 'success');
      // The list is renewed whatever the reply was; only the success message depends on code 200.
      await this.list.renew();
    }
    // Released after the renewal, so the button stays disabled until the list has been read again.
    this.busy.delete(iPaymentId);
    this.update();
  }

  /**
   * An arrow function in a field, because pagedRows gets it as a bare function and it still needs
   * this screen's busy set.
   */
  private readonly card = (receipt: Receipt) => {
    const { iPaymentId, cVoucherNo, statusCode, statusName, typeName, iAmount, dPayDate, isShowConfirmBtn } = receipt;
    return documentCard({
      number: cVoucherNo,
      state: statusName,
      ending: endingOf(statusCode),
      facts: [
        [t('付款类型：'), typeName],
        [t('付款时间：'), dPayDate],
      ],
      amount: { label: t('支付金额：'), value: price(iAmount) },
      page: `${documentPage('payment', cVoucherNo)}&fromCorp=true`,
      buttons: isShowConfirmBtn
        ? [
            {
              text: t('收款确认'),
              strong: true,
              disabled: this.busy.has(iPaymentId),
              press: () => this.confirm(receipt),
            },
          ]
        : [],
    });
  };

  view() {
    return html`
      ${navbar({ title: t('收款单') })}
      ${pagedContent({
        list: this.list,
        rows: (receipts) => pagedRows(receipts, ({ iPaymentId }) => iPaymentId, this.card),
        empty: empty({ icon: icon('receipt-text'), text: t('啊哦，您还没有相关的单据信息～') }),
      })}`;
  }
}
publish({ PaymentListController });
