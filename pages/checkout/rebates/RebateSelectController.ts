/*
 * Lets the user decide how much of each rebate an order uses, and hands the choice back to the
 * screen that opened this one. Rows are loaded page by page, and what the order already uses is
 * written into them as they arrive. Typed amounts, amounts from the server and chosen goods are
 * all stored on the row objects themselves, from which the draft, the totals and the final choice
 * are worked out. Since requests overlap with typing, a counter decides whether a fill reply still
 * applies. Nothing can be confirmed until every used rebate has been loaded or the list has ended.
 */
import { publish } from '../../../app/pageLoader';
import { fetchPage } from '../../../app/query';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor } from '../../../app/session';
import { back } from '../../../app/views';
import { type Numeric, sum } from '../../../records/decimal';
import { isInGoods, type OrderRebate } from '../../../records/rebate';
import { couponAmount } from '../../../services/documents/couponCard';
import { rebateCard } from '../../../services/documents/rebateCard';
import { signedMoney } from '../../../services/goods/productView';
import { totalBar } from '../../../services/goods/totalBar';
import { documentBelow, endWriting, UnsavedForm } from '../../../services/screens/UnsavedForm';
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
import { inOrderCurrency } from '../amounts';
import type { RebateQuery } from '../subScreens';
import { chooseRebateGoods } from './chooseRebateGoods';
import { quantityOf, takeLines, takenGoods, unitName } from './rebateGoods';
import { grantedProduct } from './rebateGoodsView';
import { choiceOf, excess, missing, type RebateEntry, restore, totalsOf, usedMoney } from './rebateUse';

const t = texts('pages', 'rebateSelect');

const PAGE_SIZE = 10;

/** The customer's rebates, and how much of each the order uses. */
export class RebateSelectController extends Screen {
  private order!: RebateQuery['orderInfo'];
  private control!: RebateQuery['rebateControl'];
  /** What the order used when the screen was opened, or what the last login has left. */
  private inUse: OrderRebate[] = [];
  private readonly unsaved = new UnsavedForm<OrderRebate[]>();
  private list!: PagedList<RebateEntry>;
  /** The server fills in amounts, also on each further page. */
  private isFilling = false;
  /** Counts changes and requests to fill in amounts: a reply from before the last one is dropped. */
  private changes = 0;
  /** The rows for which that has been done. */
  private filled?: RebateEntry[];
  /** Those of which the server has said how much to use. */
  private answered: RebateEntry[] = [];
  /** The rebates whose goods are shown. */
  private unfolded = new Set<string>();

  pageInit(page: Page) {
    const { selectItems, orderInfo, rebateControl } = page.query as RebateQuery;
    // The order and its limits must be set before the list is refreshed below, because the request
    // for a page sends the order along.
    this.order = orderInfo;
    this.control = rebateControl;
    // The order may have come to use others since.
    const left = this.unsaved.open(documentBelow(page, selectItems));
    if (!left) endWriting(page.url);
    // A draft that was left wins over what the opener passed in. It is recorded again at once, so
    // that it is there before the first row has loaded.
    this.inUse = left ?? selectItems.resultArray;
    this.unsaved.typed(this.inUse);
    this.isFilling = false;
    // Raising the count drops a fill reply that is still under way from an earlier opening.
    this.changes += 1;
    this.unfolded = new Set();
    this.list = new PagedList(
      (page) => this.fetchPage(page),
      () => this.listChanged(),
      ({ cRebateNo }) => cRebateNo,
    );
    void this.list.refresh();
  }

  beforeRemove(page: Page) {
    // Another page being removed must not close the draft of the one now shown.
    if (page === this.page) this.unsaved.close();
  }

  override update() {
    inOrderCurrency(this.order, () => super.update());
  }

  private get rebates(): RebateEntry[] {
    return this.list.rows ?? [];
  }

  /** What the order uses can stand on a page that has not been loaded yet. */
  private get isMissing(): boolean {
    // Before the first page has arrived this is true as well. Once the list is complete it is
    // false even if a used rebate never turned up, or the screen would stay locked for good.
    return !this.list.rows || (!this.list.complete && missing(this.inUse, this.rebates).length > 0);
  }

  private async fetchPage(page: number) {
    // The list is held on to because pageInit may put a new one in its place while the request
    // runs.
    const { list } = this;
    const loaded = await fetchPage<RebateEntry>({
      url: format(router.HTTP_REBATE_GETUSABLEREBATESFORALL, PAGE_SIZE, page),
      body: { order: this.order },
      page,
      pageSize: PAGE_SIZE,
      quiet: page > 1 && !this.isMissing,
    });
    // Rows that exist already when page 1 arrives mean a refresh, so what was typed is dropped. On
    // the very first load there are none, and a restored draft survives.
    if (loaded && page === 1 && list.rows && list === this.list) this.dropTyped();
    for (const rebate of loaded?.rows ?? []) restore(rebate, this.inUse);
    return loaded;
  }

  /** A list that begins anew shows again what the order uses. */
  private dropTyped() {
    this.inUse = (this.page.query as RebateQuery).selectItems.resultArray;
    this.unsaved.typed(this.inUse);
  }

  private choiceChanged() {
    // Used rebates that no loaded row stands for are added, otherwise the draft would lose them
    // when something is typed early.
    this.unsaved.typed([...choiceOf(this.rebates).resultArray, ...missing(this.inUse, this.rebates)]);
    this.update();
  }

  private listChanged() {
    this.update();
    // Loading goes on by itself until each used rebate has its row: with one in 25th place, three
    // pages of ten are fetched.
    if (this.isMissing) {
      void this.list.more();
      return;
    }
    const { rows } = this.list;
    // Rows are compared by identity, so a redraw with the same array doesn't ask the server again.
    if (!this.isFilling || rows === this.filled) return;
    this.filled = rows;
    // A list that begins anew shows again what the order uses.
    const beginsAnew = this.rebates.length <= PAGE_SIZE && this.inUse.length > 0;
    // With ten rows or fewer and something in use, the restored amounts stand. After the next page
    // there are more than ten, and filling goes on.
    if (!beginsAnew) void this.fill();
  }

  private async fill(showPreloader = false) {
    this.changes += 1;
    // These are read after the count has been raised, so the reply is checked against this very
    // request. The rows are kept too, as more may load meanwhile.
    const { changes, order, rebates, answered, list } = this;
    // Once he has been told, nothing more is filled in until he asks again.
    const stop = () => {
      if (list === this.list) this.isFilling = false;
    };
    // What is empty further up is to stay so.
    const isLeftEmpty = (rebate: RebateEntry) => answered.includes(rebate) && !Number(rebate.fOrderRebateMoney);
    // Rebates in goods are left out, and so are those that were answered before and are empty now,
    // which the user may have cleared. A row that has just loaded isn't in answered and is sent.
    const inMoney = rebates.filter((rebate) => !isInGoods(rebate) && !isLeftEmpty(rebate));
    const reply = await rest.postData<{ rebateId: number; orderRebateMoney: Numeric }[] | null>({
      url: router.HTTP_REBATE_REBATEAUTOUSED,
      params: {
        rebateAutoUsedVo: {
          maxRebateMoney: order.fMaxRebateMoney,
          maxRebateRuleMoney: order.fMaxRebateRuleMoney,
          orderMaxRebateMoney: this.control.orderMaxRebateMoney,
          orderCashMaxRebateMoney: this.control.orderCashMaxRebateMoney,
          rebateIds: inMoney.map(({ id }) => id),
          usedRebates: usedMoney(inMoney).filter(({ fOrderRebateMoney }) => fOrderRebateMoney),
          orderNo: order.cOrderNo ?? null,
        },
      },
      isRead: true,
      showPreloader,
      quiet: !showPreloader,
      refused: stop,
      netError: showPreloader ? stop : undefined,
    });
    // If the user typed an amount meanwhile, the count has moved on and his entry stays.
    if (!reply || changes !== this.changes) return;
    this.answered = rebates;
    for (const { rebateId, orderRebateMoney } of reply.data ?? []) {
      // The reply is matched by id among the rows that were sent. A rebate it doesn't name keeps
      // its amount.
      const rebate = inMoney.find(({ id }) => id === rebateId);
      if (rebate) rebate.fOrderRebateMoney = orderRebateMoney;
    }
    this.choiceChanged();
  }

  private fillAll() {
    this.isFilling = true;
    // The present rows are marked as done, so that listChanged doesn't ask for them a second time.
    // Emptying answered lets cleared amounts be filled again.
    this.filled = this.list.rows;
    this.answered = [];
    void this.fill(true);
  }

  private enter(rebate: RebateEntry, typed: string) {
    const most = rebate.fSurplusMoney ?? 0;
    const isTooMuch = Number(typed) > Number(most);
    if (isTooMuch) toast(t('最多可使用{0}元', most), 'tips');
    // With 50 left, typing 80 gives 50 and a hint. An empty text counts as 0 in the comparison and
    // is stored as it is.
    rebate.fOrderRebateMoney = isTooMuch ? most : typed;
    this.changes += 1;
    this.choiceChanged();
  }

  private async chooseGoods(rebate: RebateEntry) {
    const lines = await chooseRebateGoods(rebate, this.order);
    // Without lines the earlier choice stays. The count isn't raised here, since a fill reply
    // writes only to rebates in money.
    if (!lines) return;
    takeLines(rebate, lines);
    this.choiceChanged();
  }

  private toggleGoods({ cRebateNo }: RebateEntry, isEmpty: boolean) {
    // With no goods chosen there is nothing to unfold, only a hint. Otherwise delete tells whether
    // the rebate was open and closes it in one step; if it wasn't, it is added.
    if (isEmpty) toast(t('请先选择商品！'), 'tips');
    else if (!this.unfolded.delete(cRebateNo)) this.unfolded.add(cRebateNo);
    this.update();
  }

  private confirm() {
    // A limit that is exceeded is reported and the screen stays open. The choice holds loaded rows
    // alone, which is why the button is disabled while any used one is missing.
    const problem = excess(this.order, usedMoney(this.rebates));
    if (problem) toast(problem, 'tips');
    else void back({ rebateData: choiceOf(this.rebates) });
  }

  view() {
    const fill = html`
      <button class="navbar-link" ?disabled=${this.isMissing} @click=${() => this.fillAll()}>${t('自动填充')}</button>`;
    return html`
      ${navbar({ title: t('我的返利'), note: orderingFor(), right: fill })}
      ${pagedContent({
        list: this.list,
        rows: (rebates) =>
          html`${rebates.map((rebate) => (isInGoods(rebate) ? this.inGoods(rebate) : this.inMoney(rebate)))}`,
        empty: empty({ icon: icon('badge-percent'), text: t('您还没有可用的返利喔！') }),
        end: t('没有更多了哦〜'),
      })}
      ${this.bar()}`;
  }

  private inMoney(rebate: RebateEntry) {
    const { fRebateMoney = 0, fSurplusMoney = 0, fOrderRebateMoney = '' } = rebate;
    const enter = (text: string) => this.enter(rebate, text);
    const field = html`
      <label class="rebate-use">
        ${t('使用')}
        ${numberInput({
          label: t('使用{0}的金额', rebate.cRebateNo),
          value: String(fOrderRebateMoney),
          decimals: 2,
          changed: enter,
          // What is left of a rebate may have more decimals than can be typed.
          left: () => enter(finishedNumber(String(fOrderRebateMoney))),
        })}
        ${t('元返利')}
      </label>`;
    const amount = html`
      ${couponAmount(fSurplusMoney)}
      <span>${t('总额:')}${signedMoney(fRebateMoney)}</span>`;
    return html`<section class="card">${rebateCard({ rebate, amount, more: field })}</section>`;
  }

  private inGoods(rebate: RebateEntry) {
    const granted = rebate.lsRebateReturnProducts ?? [];
    const taken = takenGoods(rebate);
    // A rebate that was unfolded is drawn closed once its last goods are taken away, though its
    // number stays in the set.
    const isOpen = this.unfolded.has(rebate.cRebateNo) && taken.length > 0;
    const amount = html`
      <b>${sum(granted.map(({ iSurplusQuantity }) => iSurplusQuantity))}</b>
      <span>${t('总数:')}${sum(granted.map(({ iQuantity }) => iQuantity))}</span>`;
    const choose = html`
      <button class="button small soft" @click=${() => this.chooseGoods(rebate)}>${t('选择商品')}</button>`;
    return html`
      <section class="card">
        ${rebateCard({ rebate, amount, more: choose })}
        <button
          class="cell"
          aria-expanded=${isOpen ? 'true' : 'false'}
          @click=${() => this.toggleGoods(rebate, taken.length === 0)}
        >
          <span class="cell-text">${t('已选商品')}</span>
          <span class="cell-value">${when(taken.length, () => t('{0}种', taken.length))}</span>
          ${isOpen ? icon('chevron-up') : icon('chevron-down')}
        </button>
        ${when(isOpen, () =>
          taken.map(({ product, skus }) =>
            grantedProduct(product, skus, (sku) => {
              const { main, aux } = quantityOf(sku);
              return `${product.cUnitType === 'UNIT' ? main : aux}${unitName(product)}`;
            }),
          ),
        )}
      </section>`;
  }

  private bar() {
    // The totals are worked out anew from the rows at each draw, so no sum has to be kept in step
    // with them.
    const { money, kinds, pieces, count } = totalsOf(this.rebates);
    return totalBar({
      label: t('抵扣金额: '),
      amount: money,
      note: t('商品返利: {0}种{1}件 共{2}笔', kinds, pieces, count),
      button: { text: t('确定'), tapped: () => this.confirm(), disabled: this.isMissing },
    });
  }
}
publish({ RebateSelectController });
