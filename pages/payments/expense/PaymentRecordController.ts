/*
 * Lists the payments of an expense order under a head with its amounts. The order itself is not
 * loaded: the page that opens this one hands it over in the query. read() asks for the payments,
 * and for staff also for the customer's balance, which may come later. Both end up in one Payments
 * record, from which payments() draws; staff see what is due, customers how far they have paid.
 */
import { publish } from '../../../app/pageLoader';
import { readUnmasked } from '../../../app/readUnmasked';
import { router } from '../../../app/router';
import { isStaff } from '../../../app/session';
import type { Numeric } from '../../../records/decimal';
import { type ExpenseOrder, unPaidMoney } from '../../../records/expenseOrder';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { moneyHead } from '../../../services/documents/moneyHead';
import { signedMoney } from '../../../services/goods/productView';
import { html, navbar, texts, when } from '../../../services/ui';
import { moneyDay } from '../moneyRow';
import { type Balance, fetchBalance } from './expenseMoney';

const t = texts('pages', 'paymentRecord');

/** Money that went into an expense order. */
interface ExpensePayment {
  cPaymentStatusName: string;
  /** 0 paid for it, 1 from a prepayment, 2 from a rebate. */
  oVerificactionType?: { value: number } | null;
  /** 1 online, 2 offline, 3 a rebate. */
  oPaymentVoucher?: { iPayType: number } | null;
  /**
   * Shown with a minus sign in front, as money that went out: 30 is passed on as '-30'.
   */
  iAmount: Numeric;
  dPayDate: string;
}

/**
 * What the screen treats as its document: the order, its payments, and the balance as soon as it
 * is there.
 */
interface Payments {
  expense: ExpenseOrder;
  balance?: Balance | null;
  payments: ExpensePayment[];
}

/** What has been paid of an expense order, payment by payment. */
export class PaymentRecordController extends DocumentScreen<Payments> {
  /**
   * The loaded document is a wrapper here, so the base class is pointed to the order inside it.
   */
  protected override get record() {
    return this.document?.expense;
  }

  protected async read() {
    const expense: ExpenseOrder | undefined = this.page.query.expenseOrder;
    // Without an order handed over there is nothing to show, and no request is made.
    if (!expense) return null;
    // Made before the requests, so that the balance has a place to go whichever answer comes
    // first.
    const record: Payments = { expense, payments: [] };
    const takeBalance = (balance: Payments['balance']) => {
      record.balance = balance;
      this.update();
    };
    // Runs beside the reading of the payments and is not awaited. takeBalance() writes into the
    // same record that read() returns and then draws again.
    if (isStaff()) void fetchBalance(expense).then(takeBalance);
    const params = { cOrderNo: expense.expenseOrderNo };
    const payments = await readUnmasked<ExpensePayment[]>(router.HTTP_PAYMENT_GETPAYMENTBYORDERNO, params);
    record.payments = payments ?? [];
    // Undefined and null differ: undefined is passed on and no record results, while null counts
    // as an order without payments and gives a record with an empty list.
    return payments === undefined ? undefined : record;
  }

  view() {
    return html`
      ${navbar({ title: t('费用单付款记录') })}
      <div class="page-content">${this.content((payments) => this.payments(payments))}</div>`;
  }

  private payments({ expense, balance, payments }: Payments) {
    return html`
      ${moneyHead({
        title: t('费用单金额'),
        amount: expense.price,
        parts: isStaff() ? this.due(expense, balance) : this.paid(expense),
      })}
      ${when(
        payments.length > 0,
        () => html`
          <section class="card">
            <h2 class="card-title">${t('付款记录')}</h2>
            ${payments.map((payment) => this.row(payment))}
          </section>`,
      )}`;
  }

  /** For the supplier: what is left, and what the customer has to pay it with. */
  private due(expense: ExpenseOrder, balance?: Balance | null): [string, string][] {
    // An amount that is undefined ends up as '--'. This is used on purpose for a settled order:
    // with nothing left to pay, 0 is turned into undefined and shows as '--' and not as zero
    // money. Funds look the same while the balance has not arrived.
    const unpaid = unPaidMoney(expense);
    // The empty object stands in for a balance that is undefined or null, so the three names are
    // simply undefined.
    const { iPayNotUsedAmount, creditValue, isHideCusCreLine } = balance ?? {};
    const parts: [string, Numeric | undefined][] = [
      [t('未付金额(元)'), Number(unpaid) === 0 ? undefined : unpaid],
      [t('公司资金(元)'), iPayNotUsedAmount],
      ...(isHideCusCreLine ? [[t('信用余额(元)'), creditValue] as [string, Numeric | undefined]] : []),
    ];
    return parts.map(([name, amount]) => [name, amount === undefined ? '--' : signedMoney(amount)]);
  }

  /**
   * The customer's three amounts: confirmed, waiting for the audit, and still open. The first two
   * count as 0 when the order lacks them.
   */
  private paid(expense: ExpenseOrder): [string, string][] {
    return [
      [t('已确认付款(元)'), signedMoney(expense.confirmPrice ?? 0)],
      [t('支付待审核(元)'), signedMoney(expense.unConfirmPrice ?? 0)],
      [t('尚未支付(元)'), signedMoney(unPaidMoney(expense))],
    ];
  }

  private row({ dPayDate, oVerificactionType, oPaymentVoucher, iAmount, cPaymentStatusName }: ExpensePayment) {
    // The value is the index: 1 gives the second text, a prepayment. Without a type the index is
    // -1, which finds nothing, so no tag is drawn.
    const origin = [t('货款'), t('预付'), t('返利')][oVerificactionType?.value ?? -1];
    // Here the numbers begin at 1, so an empty text fills place 0, where a payment without a
    // voucher lands: type 2 gives the offline text, none gives ''.
    const way = ['', t('在线支付'), t('线下支付'), t('返利')][oPaymentVoucher?.iPayType ?? 0];
    return html`
      <div class="cell">
        ${moneyDay(dPayDate)}
        <span class="cell-text">
          ${when(origin, () => html`<span class="tag">${origin}</span> `)}${signedMoney(`-${iAmount}`)}
        </span>
        <span class="cell-value">${cPaymentStatusName}<span class="cell-note pick-note">${way}</span></span>
      </div>`;
  }
}
publish({ PaymentRecordController });
