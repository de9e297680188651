/*
 * Spreads a due amount over earlier payments and hands the choice back to whoever asked for it.
 * The query carries the amount, the currency and, through isMove, which payments the server is
 * asked for. Loading fills a map of amount texts by payment id. Typing in a field and leaving it
 * edit that same map, and the totals are worked out from it anew at each drawing. Confirming turns
 * the positive entries into the PrepaidChoice that choosePrepayments returns.
 */
import { publish } from '../../../app/pageLoader';
import { fetchPage } from '../../../app/query';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { pricesHidden } from '../../../app/session';
import { back } from '../../../app/views';
import {
  currencyInUse,
  currencySign,
  inCurrencyOf,
  masked,
  type OfUnit,
  price,
} from '../../../services/goods/productView';
import { totalBar } from '../../../services/goods/totalBar';
import {
  empty,
  html,
  icon,
  navbar,
  numberInput,
  PagedList,
  pagedContent,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { finishedNumber } from '../../../services/ui/typedNumber';
import { moneyDay, monthCards, originOf } from '../moneyRow';
import { limitOf, type Prepayment, propose, takenOf } from './allocation';
import type { PrepaidChoice } from './choosePrepayments';

const t = texts('pages', 'paymentOrderList');

/** The server offers no more than these. */
const OFFERED = 10;

/** Takes money that the customer has paid before for the document that he pays now. */
export class PaymentOrderListController extends Screen {
  /** What is taken of each, by its id. */
  private amounts = new Map<number, string>();
  /** Counts the requests: only the last one proposes amounts. */
  private latest = 0;
  /**
   * The callback takes no page number: load asks for a single page of at most OFFERED rows.
   */
  private list = new PagedList<Prepayment>(
    () => this.load(),
    () => this.update(),
  );

  /**
   * Amounts typed on an earlier visit are dropped before the list starts again, so none can stay
   * behind for an id that is no longer offered.
   */
  pageInit() {
    this.amounts = new Map();
    void this.list.restart();
  }

  /** In whose currency the amounts are. */
  private get payee(): OfUnit {
    // choosePrepayments writes a missing bizId as an empty text, which becomes 0 here.
    return { bizId: Number(this.page.query.bizId) };
  }

  /**
   * Drawing runs inside inCurrencyOf, so that prices in the templates come out in the payee's
   * currency.
   */
  override update() {
    inCurrencyOf(this.payee, () => super.update());
  }

  /** What is due of the document. */
  private get due(): string {
    return this.page.query.salePrice || '0';
  }

  /**
   * choosePrepayments sends 'true' or an empty text, so anything but 'true' means free money.
   */
  private get isMove(): boolean {
    return this.page.query.isMove === 'true';
  }

  private async load() {
    const { agentId, orderNo } = this.page.query;
    this.latest += 1;
    const request = this.latest;
    const page = await fetchPage<Prepayment>({
      url: this.isMove ? router.HTTP_PAYMENT_GETPVFLISTBYORDER : router.HTTP_PAYMENT_GETNOTUSEDPAYMENTSBYORG,
      pageSize: OFFERED,
      params: { agentid: agentId, ...(this.isMove ? { cDeliveryNo: orderNo } : { voucherNos: orderNo }) },
    });
    // An answer overtaken by a newer request ends here, before it can replace the amounts that
    // belong to the newer rows.
    if (!page || request !== this.latest) return undefined;
    const { rows } = page;
    this.amounts = propose(rows, this.due);
    return { rows, total: rows.length };
  }

  /**
   * Caps a single entry at what its prepayment can give: with a limit of 60, a typed 80 becomes
   * 60. Within the limit the text stays exactly as typed, so that a half-written number such as
   * "12." isn't disturbed. The sum of all entries isn't checked until the field is left.
   */
  private type(prepayment: Prepayment, text: string) {
    const limit = limitOf(prepayment);
    this.amounts.set(prepayment.id, Number(text) > limit ? String(limit) : text);
    this.update();
  }

  /**
   * Empties the field just left when all entries together exceed the due amount: with 100 due and
   * 60 entered elsewhere, 50 gives a rest of -10, and the 50 goes while the 60 stays. The check
   * comes before the map is changed, because afterwards the rest would no longer tell that it was
   * too much.
   */
  private leaveField({ id }: Prepayment) {
    const isTooMuch = takenOf(this.amounts, this.due).rest < 0;
    // What is left of a prepayment may have more decimals than can be typed.
    this.amounts.set(id, isTooMuch ? '' : finishedNumber(this.amounts.get(id) ?? ''));
    this.update();
    if (isTooMuch) {
      toast(t('付款价格大于订单金额!订单金额为{0}', (currencySign(this.payee) || '￥') + this.due), 'tips');
    }
  }

  private confirm() {
    if (pricesHidden()) {
      toast(t('隐藏价格模式下不能付款'), 'tips');
      return;
    }
    // A typed 0 is counted as chosen in the bar but isn't handed over; leaving it out doesn't
    // alter the total.
    const taken = [...this.amounts].filter(([, amount]) => Number(amount) > 0);
    if (taken.length === 0) {
      toast(t('请选择要使用的支付单'), 'tips');
      return;
    }
    const paymentOrderList: PrepaidChoice = {
      paymentVerifies: taken.map(([id, iAmount]) => ({ iAmount, iPaymentId: id, id })),
      total: takenOf(this.amounts, this.due).total,
    };
    // The key has to be paymentOrderList, since choosePrepayments reads the answer under that
    // name.
    void back({ paymentOrderList });
  }

  view() {
    const { count, total, rest } = takenOf(this.amounts, this.due);
    const dateOf = ({ dPayCreateDate, dPayDate }: Prepayment) => (this.isMove ? dPayDate : dPayCreateDate);
    return html`
      ${navbar({ title: t('支付单') })}
      ${pagedContent({
        list: this.list,
        rows: (rows) => monthCards(rows, dateOf, (prepayment) => this.row(prepayment, dateOf(prepayment))),
        empty: empty({ icon: icon('wallet'), text: t('没有可以使用的支付单') }),
        end: '',
      })}
      ${totalBar({
        label: t('已选:{0}种', count),
        amount: total,
        note: html`${t('待支付:')}${price(masked(rest.toFixed(2)), 'prepaid-rest')}`,
        button: { text: t('确定'), tapped: () => this.confirm(), disabled: !this.list.rows || rest < 0 },
      })}`;
  }

  private row(prepayment: Prepayment, date?: string) {
    const { cPayNo, cPayBusinessCode, iAmount, iNotUsedMoney = 0 } = prepayment;
    const origin = this.isMove ? undefined : originOf(cPayBusinessCode || 'REFUND');
    return html`
      <label class="cell">
        ${moneyDay(date)}
        <span class="cell-text">
          ${when(origin, () => html`<span class="tag">${origin}</span> `)}${price(iAmount)}
          <span class="cell-note pick-note">
            ${this.isMove ? cPayNo : html`${t('余额')} ${price(iNotUsedMoney, 'prepaid-rest')}`}
          </span>
        </span>
        ${numberInput({
          style: 'prepaid-amount',
          label: t('使用金额'),
          placeholder: '0',
          value: this.amounts.get(prepayment.id) ?? '',
          decimals: currencyInUse(this.payee)?.moneyDigit ?? 2,
          changed: (text) => this.type(prepayment, text),
          left: () => this.leaveField(prepayment),
        })}
      </label>`;
  }
}
publish({ PaymentOrderListController });
