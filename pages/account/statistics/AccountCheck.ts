/*
 * Loads and draws the account between a customer and his supplier for a range of months. A new
 * range or basis leads to load, which clears the old account, draws the waiting state and asks the
 * server. The view then shows the opening balances, the documents by month and a button for the
 * totals. The owner calls begin when it opens this view, and passes in how to redraw and which
 * supplier is meant.
 */
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type Numeric, sum } from '../../../records/decimal';
import type { AccountRow } from '../../../records/statistics';
import { inCurrencyOf, masked, price, signedMoney, unitOf } from '../../../services/goods/productView';
import {
  bottomButton,
  choiceField,
  chooseFromWheel,
  DrawnRows,
  empty,
  html,
  icon,
  loadFailed,
  type MonthRange,
  monthRangeText,
  monthSelect,
  openSheet,
  showError,
  skeletonRows,
  texts,
  when,
} from '../../../services/ui';
import { type Account, toAccount } from './account';
import { periodsAt } from './periods';

const t = texts('pages', 'accountCheck');

/** What the account counts: orders, or what has been sent of them. */
type Basis = 'ORDER' | 'DELIVERY';

/**
 * The clock is read at each call, so begin starts from the month it is by then.
 */
const thisMonth = (): MonthRange => {
  const { year, month } = periodsAt(new Date());
  return { year, startMonth: month, endMonth: month };
};

/** For each kind of document its badge, and its amount with what that is called. */
const documentOf = (row: AccountRow): [badge: string, label: string, amount?: Numeric] | undefined =>
  ({
    EXPENSE: [t('费'), t('费用金额:'), row.fExpenseOrderPrice] as const,
    ORDER: [t('订'), t('订单金额:'), row.fOrderPrice] as const,
    PAYMENT: [t('支'), t('支付金额:'), row.fPaymentPrice] as const,
    REFUND: [t('退'), t('退款金额:'), row.fRefundPrice] as const,
    DELIVERY: [t('发'), t('发货金额:'), row.fOrderPrice] as const,
    REBATE: [t('返'), t('返利金额:'), row.fRebatePrice] as const,
  })[row.cVoucherType ?? ''] as [string, string, Numeric?] | undefined;

/**
 * An undefined amount is shown as 0, so a row may lack any of its prices.
 */
const amountLine = (label: string, amount: Numeric = 0) => html`
  <p class="labelled-amount"><span class="cell-note">${label}</span>${price(masked(amount))}</p>`;

const balanceLine = (label: string, amount: Numeric = 0) => html`
  <p class="labelled-amount cell-note"><span>${label}</span>${masked(signedMoney(amount))}</p>`;

/** What is left after a row. */
const balances = ({ fPayTotalMoney, fRebateTotalMoney }: AccountRow) => html`
  ${balanceLine(t('预付款余额:'), fPayTotalMoney)} ${balanceLine(t('返利余额:'), fRebateTotalMoney)}`;

/** What customer and supplier owe each other: every document of some months, with the balances after it. */
export class AccountCheck {
  private range = thisMonth();
  private basis: Basis = 'ORDER';
  /** Absent while it is on its way, nothing when it failed. */
  private account?: Account | null;
  /**
   * Set by load before there is an account. Only rows reads it, and view calls that only with an
   * account.
   */
  private drawn!: DrawnRows;
  /**
   * Number of the newest request, by which load tells outdated replies.
   */
  private latest = 0;

  /**
   * The supplier is a function because it is asked anew for each request, so another seller takes
   * effect with the next load.
   */
  constructor(
    private readonly changed: () => void,
    private readonly supplier: () => { bizId?: number },
  ) {}

  /**
   * Goes back to the current month and to orders. Calling load alone keeps what the user has
   * chosen.
   */
  begin(): void {
    this.range = thisMonth();
    this.basis = 'ORDER';
    void this.load();
  }

  async load(): Promise<void> {
    this.latest += 1;
    const request = this.latest;
    this.account = undefined;
    // The count of drawn rows belongs to one account, so each load starts a new one.
    this.drawn = new DrawnRows(this.changed);
    this.changed();
    const reply = await rest.getJSON<AccountRow[] | null>({
      url: router.HTTP_ORDER_GETACCOUNTCHECKLISTFORMONTH,
      params: { type: this.basis, ...this.range, ...this.supplier() },
      error: showError,
      isAwaited: true,
    });
    // Two quick changes send requests 1 and 2. If 1 is answered last, latest is already 2 and the
    // outdated reply is dropped.
    if (request !== this.latest) return;
    // Null marks a failure, for which view offers to load again, while undefined draws the
    // skeleton. A reply without data counts as an account without rows.
    this.account = reply ? toAccount(reply.data ?? []) : null;
    this.changed();
  }

  private chooseMonths = () =>
    monthSelect({
      value: { ...this.range },
      // The selector worked on a copy, so this.range changes only here.
      onClose: (range) => {
        this.range = range;
        void this.load();
      },
    }).layout();

  private chooseBasis = async () => {
    const items = [
      { value: 'ORDER' as const, text: t('订单') },
      { value: 'DELIVERY' as const, text: t('发货单') },
    ];
    const basis = await chooseFromWheel({ title: t('对账依据'), items, value: this.basis });
    // Closed without a choice: the basis stays and nothing is loaded.
    if (!basis) return;
    this.basis = basis;
    void this.load();
  };

  private showTotals(totals: AccountRow) {
    // Read once as the sheet opens, so its amounts keep the currency of this supplier.
    const { bizId } = this.supplier();
    // Orders and deliveries both come in fOrderPrice; only the label follows the basis.
    const amounts = () => html`
      <div class="account-totals">
        ${amountLine(this.basis === 'ORDER' ? t('订货金额:') : t('发货金额:'), totals.fOrderPrice)}
        ${amountLine(t('费用金额:'), totals.fExpenseOrderPrice)} ${amountLine(t('支付金额:'), totals.fPaymentPrice)}
        ${amountLine(t('退款金额:'), totals.fRefundPrice)} ${amountLine(t('返利金额:'), totals.fRebatePrice)}
        ${amountLine(t('抵现金额:'), totals.fRebateTOCashPrice)}
        ${amountLine(t('预付款余额:'), totals.fPayTotalMoney)} ${amountLine(t('返利余额:'), totals.fRebateTotalMoney)}
      </div>`;
    // The content is a function of its own that can run outside the screen's update, so it sets
    // the currency itself.
    openSheet({
      title: () => t('合计'),
      content: () => inCurrencyOf(unitOf(bizId), amounts),
    });
  }

  view() {
    const { account, range, basis } = this;
    const totals = account?.totals;
    return html`
      <div class="page-content">
        <section class="card">
          ${choiceField({ label: t('对账月份'), value: monthRangeText(range), choose: this.chooseMonths })}
          ${choiceField({
            label: t('对账依据'),
            value: basis === 'ORDER' ? t('订单') : t('发货单'),
            choose: () => void this.chooseBasis(),
          })}
        </section>
        ${account === null ? loadFailed(() => void this.load()) : account ? this.rows(account) : skeletonRows()}
      </div>
      <div class="floating"><to-top></to-top></div>
      ${when(totals, () => bottomButton(t('合计'), () => this.showTotals(totals!)))}`;
  }

  private rows({ opening, months }: Account) {
    // Without an opening row there is nothing to show, and the months are not looked at.
    if (!opening) return empty({ icon: icon('scale'), text: t('没有往来记录') });
    const badge = this.basis === 'ORDER' ? t('订') : t('发');
    // Rows still to be drawn, shared by all months. With a count of 20 and months of 15, 10 and 8
    // rows, the first shows 15, the second 5, and the third is left out with its heading.
    let left = this.drawn.count;
    const drawn = months.flatMap(({ title, rows }) => {
      // After the second month of that example left is -5. Without Math.max, slice would take that
      // as all rows but the last five.
      const shown = rows.slice(0, Math.max(0, left));
      left -= rows.length;
      return shown.length > 0 ? { title, shown } : [];
    });
    return html`
      <section class="card account-row">
        <h2><span class="tag">${badge}</span> ${opening.cVoucherTypeName}</h2>
        ${balances(opening)}
      </section>
      ${drawn.map(
        ({ title, shown }) => html`
          <section class="card"><h2 class="card-title">${title}</h2>${shown.map(documentRow)}</section>`,
      )}
      ${this.drawn.more(sum(months.map(({ rows }) => rows.length)))}`;
  }
}

/**
 * Draws one document with its amount and the balances after it. A cVoucherType that documentOf
 * doesn't list gives undefined, and the row is left out.
 */
function documentRow(row: AccountRow) {
  const document = documentOf(row);
  return when(document, () => {
    const [badge, label, amount] = document!;
    return html`
      <div class="account-row">
        <h3><span class="tag">${badge}</span> ${row.cVoucherNo}</h3>
        ${amountLine(label, amount)}
        <p class="cell-note">${t('单据日期:')}${row.year}-${row.month}-${row.day}</p>
        ${balances(row)}
      </div>`;
  });
}
