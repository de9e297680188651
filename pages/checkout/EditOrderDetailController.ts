import { onLogin } from '../../app/afterLogin';
import { cache } from '../../app/cache';
import { option } from '../../app/options';
import { publish } from '../../app/pageLoader';
import { readUnmasked } from '../../app/readUnmasked';
import { actionFor } from '../../app/reply';
import { router } from '../../app/router';
import { type Page, Screen } from '../../app/Screen';
import {
  actsForCompany,
  isLoggedIn,
  isStaff,
  ownerInUse,
  ownRights,
  pricesHidden,
  session,
  tradeInUse,
} from '../../app/session';
import { settings } from '../../app/settings';
import { back, open, renewBelow } from '../../app/views';
import type { Envelope } from '../../records/envelope';
import type { Order } from '../../records/order';
import { forgetCodes } from '../../services/business/codeList';
import { orderFor } from '../../services/business/insteadOrder';
import { fetchSellers, hasNotice, type Seller } from '../../services/business/sellers';
import { askToCheck } from '../../services/documents/checkStillAsRead';
import { mayHaveMemos } from '../../services/documents/memos';
import { documentOwner, orderNotice } from '../../services/documents/orderParts';
import { StoredDocument } from '../../services/documents/StoredDocument';
import { storedKinds } from '../../services/documents/storedKinds';
import { isSameVersion, tellChanged, versionOf } from '../../services/documents/UnsavedDocument';
import type { PickedSku, QuickSelection } from '../../services/goods/quick/QuickSelection';
import { totalBar } from '../../services/goods/totalBar';
import { endWriting } from '../../services/screens/UnsavedForm';
import {
  busy,
  confirm,
  html,
  loadFailed,
  navbar,
  oneAtATime,
  showError,
  showMissing,
  skeletonRows,
  texts,
  when,
} from '../../services/ui';
import { Allowances } from './Allowances';
import { amountOf, inOrderCurrency } from './amounts';
import { Checkout } from './checkout';
import { hasFreight } from './conditions';
import { OrderDefines } from './defines/OrderDefines';
import { pick } from './headParts';
import { LowerPanel } from './LowerPanel';
import { moveToCart, OrderLines } from './lines/OrderLines';
import { OrderHead } from './OrderHead';
import { asCopy, chosenReductions, isWorse, openOrder } from './orderRecord';
import { priceOrder } from './pricing';
import { Submission } from './submission';
import { showChanged, showTaken } from './submitResult';
import type { Sending } from './submitRules';
import { countGoods, totals } from './totals';

const t = texts('pages', 'editOrderDetail');

const DRAFT_KEYS = ['idKey', 'iSKUId', 'iQuantity', 'salesOrgId'] as const;

/** What the server had when the writing began: tells one order from another, and a stored one from its changes. */
const sourceOf = (order: Order): string =>
  order.cOrderNo
    ? versionOf(order)
    : JSON.stringify([
        tradeInUse(),
        order.salesOrgId,
        order.presaleId,
        order.oOrderDetails.map((line) => pick(line, DRAFT_KEYS)),
      ]);

/** The user, and the customer for whom he orders when he is a manager, perhaps by a trade relation. */
const currentWriter = () => ({
  userId: session.context?.userId,
  owner: ownerInUse(),
  trade: tradeInUse(),
  customer: session.insteadAgent,
  isRelationOrder: session.isRelationOrder,
});

/** Only the users of a customer's branches keep orders for later. */
const maySave = ({ cStatusCode }: Order): boolean =>
  !isStaff() &&
  session.context?.userType === 0 &&
  (cStatusCode || 'SAVEORDER') === 'SAVEORDER' &&
  !!ownRights().agentBuyProduct;

/**
 * What was picked in the quick order has gone into this order, unless that holds none of it. Of an order that came another
 * way, goods may have been put into the cart from there: then the rest is still to be ordered.
 */
function forgetPicks({ oOrderDetails }: Order, arePicks: boolean): void {
  const ordered = oOrderDetails.map(({ iSKUId }) => iSKUId);
  const products = oOrderDetails.map(({ iProductId }) => iProductId);
  const picked = cache.get('sanOrderProcuts') as QuickSelection | undefined;
  const isOrdered = ({ record, product, mayBeInCart }: PickedSku) =>
    ordered.includes(record.id) || (mayBeInCart && products.includes(product.id));
  const gone = picked?.list.filter(isOrdered) ?? [];
  if (!arePicks && gone.some(({ mayBeInCart }) => mayBeInCart)) {
    for (const one of picked!.list) if (one.mayBeInCart || gone.includes(one)) picked!.del(one);
  } else if (gone.length > 0) cache.del('sanOrderProcuts');
  void forgetCodes(ordered);
}

/** An order from its draft to the moment when it is sent, or one that is changed. */
export class EditOrderDetailController extends Screen {
  private checkout?: Checkout;
  private source?: string;
  private writer?: ReturnType<typeof currentWriter>;
  private state: 'loading' | 'failed' | 'open' = 'loading';
  private isSent = false;
  /**
   * How many more logins may try to lead back to it. Two, once a login has ended on its page: the server may fail on the
   * way, which ends the first one, too.
   */
  private waysBack = 0;
  private sellers: Seller[] = [];
  private readonly stored = new StoredDocument(storedKinds.order);

  private readonly defines = new OrderDefines(() => this.checkout!);
  private allowances!: Allowances;
  private head!: OrderHead;
  private lines!: OrderLines;
  private panel!: LowerPanel;
  private submission!: Submission;

  constructor() {
    super();
    // The login may end while an order is being written: its writer goes on with it after the next one.
    onLogin.push(() => {
      const { writer, waysBack } = this;
      if (waysBack === 0 || !writer || writer.userId !== session.context?.userId) return undefined;
      return () => void this.goOn(writer);
    });
  }

  private async goOn({ customer, isRelationOrder }: ReturnType<typeof currentWriter>) {
    if (customer && isLoggedIn()) {
      let isRefused = false;
      const failed = ({ code }: Envelope) => {
        isRefused = actionFor(code) === 'refused';
      };
      await orderFor(customer, { isRelationOrder, failed });
      // What the server refuses, it refuses the next time, too. A failure may have passed by then.
      if (!isLoggedIn()) this.waysBack = isRefused ? 0 : this.waysBack - 1;
    }
    if (this.writer?.trade !== tradeInUse()) return;
    const { url, query } = this.page;
    await open(url, { arePicks: query.arePicks });
  }

  /** Whether the order is still being written by the user who began it, and for the same customer. */
  private get isWriting(): boolean {
    return this.writer?.owner === ownerInUse();
  }

  /** The notice that some businesses put over their orders. */
  private get notice() {
    return settings.runtime.pageConfig?.orderDetail;
  }

  async preprocess(content: HTMLElement, _url: string, next: (content: HTMLElement) => void) {
    if (this.notice) {
      const sellers = await fetchSellers();
      if (!sellers) return;
      this.sellers = sellers;
    }
    next(content);
  }

  pageInit() {
    this.isSent = false;
    void this.load();
  }

  afterFromPageBack(page: Page) {
    if (this.state === 'open' && mayHaveMemos(page)) void this.panel.loadMemos();
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.waysBack = isLoggedIn() ? 0 : 2;
  }

  private async load() {
    const { page } = this;
    this.state = 'loading';
    this.update();
    const isOpen = await this.read();
    if (page !== this.page) return;
    this.state = isOpen ? 'open' : 'failed';
    this.update();
  }

  private async read(): Promise<boolean> {
    const { page } = this;
    const { cOrderNo, type } = page.query;
    const isInDoubt = this.isWriting && this.submission.isInDoubt;
    const read = cOrderNo && type !== 'add' ? this.stored.read : readUnmasked;
    const order = await read<Order>(
      cOrderNo ? router.HTTP_ORDER_GETORDERDETAIL : router.HTTP_ORDER_GETNEWORDER,
      cOrderNo && { cOrderNo, ...(type === 'add' && { source: 'copyOrder' }) },
      isInDoubt ? () => {} : showError,
    );
    if (page !== this.page) return false;
    // The server has no draft any more of an order that it has taken.
    if (order?.oOrderDetails) this.begin(type === 'add' ? asCopy(order) : order);
    else if (!isInDoubt) return false;
    if (!(await this.defines.load(this.checkout!.order))) return false;
    this.defines.fill(this.checkout!.order);
    return true;
  }

  override update() {
    inOrderCurrency(this.checkout?.order, () => super.update());
  }

  private newCheckout(loaded: Order): Checkout {
    const checkout: Checkout = new Checkout(
      openOrder(loaded),
      async (order, changes, signal) => {
        const priced = await priceOrder(order, changes, signal, this.defines.definitions, checkout.freight);
        // The last line of a supplier may have gone.
        if (!priced || (priced.bizId !== order.bizId && !(await this.defines.load(priced)))) return undefined;
        this.defines.fill(priced, order);
        return priced;
      },
      () => this.changed(checkout),
    );
    if (loaded.cOrderNo && isStaff() && hasFreight(checkout.order)) checkout.freight = checkout.order.fReight;
    return checkout;
  }

  /** Goes on with an order that was never left by its way back, unless this is another one. */
  private begin(loaded: Order) {
    const source = sourceOf(loaded);
    const isSame = isSameVersion(source, this.source) && this.isWriting;
    if (loaded.cOrderNo && this.isWriting && !isSame) tellChanged();
    const checkout = isSame && this.checkout ? this.checkout : this.newCheckout(loaded);
    if (checkout !== this.checkout) {
      endWriting(this.page.url);
      this.submission = new Submission(this.stored, () => this.missing(), this.leave);
    }
    this.checkout = checkout;
    this.source = source;
    this.writer = currentWriter();
    const update = () => this.update();
    this.allowances = new Allowances(update);
    this.head = new OrderHead(checkout, this.defines, update);
    this.lines = new OrderLines(checkout, this.defines, update);
    this.panel = new LowerPanel(checkout, this.allowances, update);
    void this.allowances.loadPoints(checkout.order);
    this.changed(checkout);
    void checkout.settled();
  }

  /** Why the order can't be sent yet. What its head lacks may be folded away: the user is led there. */
  private missing() {
    const { defines, head } = this;
    const missing = defines.missing();
    const lacksDate = !missing && head.lacksDate;
    if (defines.headLacks || lacksDate) {
      head.unfold();
      showMissing(this.page.container);
    }
    return lacksDate ? t('请输入期望收货日期！') : missing;
  }

  private changed(checkout: Checkout) {
    if (checkout !== this.checkout || !this.isWriting) return;
    cache.set('order', checkout.order);
    if (checkout.isPriced) void this.allowances.refresh(checkout.order);
    this.update();
  }

  /** Nobody goes on with this order. */
  private forget() {
    this.source = undefined;
    this.writer = undefined;
    cache.del('order');
  }

  private readonly leave = oneAtATime(async () => {
    const mayBeTaken = this.isWriting && this.submission.mayBeTaken;
    if (mayBeTaken && !(await confirm(t('刚才的订单可能已经提交，再次下单可能重复。是否离开本页？')))) return;
    this.forget();
    await back();
  });

  private readonly send = oneAtATime(async (sending: Sending) => {
    const { checkout } = this;
    if (!checkout || this.isSent) return;
    // Noted before its prices settle: from then on it is another record, and awaits nothing any more.
    const seen = {
      order: checkout.order,
      chosen: chosenReductions(checkout.order),
      choosesPromotions: checkout.awaits('promotions'),
      showsOldPrices: !!this.page.query.cOrderNo && checkout.isAsOpened && !pricesHidden(),
    };
    if (!(await busy(checkout.settled()))) return;
    const { order } = checkout;
    if (isWorse(order, seen)) {
      askToCheck();
      return;
    }
    const taken = await this.submission.send(order, sending);
    if (!taken) return;
    this.isSent = true;
    this.forget();
    if (order.cOrderNo) {
      await showChanged(taken);
      // One at a time: what the cart refuses keeps nothing else out of it.
      for (const items of checkout.forCart) if (items.length > 0) await moveToCart(items);
      return;
    }
    forgetPicks(order, !!this.page.query.arePicks);
    if (this.page.query.isChosenBelow) renewBelow(this.page);
    await showTaken(taken, sending, order);
  });

  view() {
    const { cOrderNo, type } = this.page.query;
    const { checkout, state } = this;
    const content = () => {
      if (state === 'failed') return loadFailed(() => this.load());
      return state === 'open' && checkout ? this.order(checkout) : skeletonRows();
    };
    return html`
      ${navbar({
        title: cOrderNo && type !== 'add' ? t('订单修改') : t('新增订单'),
        note: documentOwner(state === 'open' ? checkout?.order.oAgent : undefined),
        back: this.leave,
      })}
      <div class="page-content">${content()}</div>
      ${when(state === 'open' && checkout, () => this.lines.bar() ?? this.bar(checkout!))}`;
  }

  private order({ order, isPriced }: Checkout) {
    const notice = this.noticeFor(order);
    return html`
      ${when(notice, () => orderNotice(notice!))}
      ${this.head.view()} ${this.lines.view()}
      ${this.panel.view()}
      <div class=${isPriced ? '' : 'unpriced'}>${totals(order, this.defines.totals())}</div>`;
  }

  private noticeFor({ oOrderDetails }: Order): string | undefined {
    const telling = this.sellers.filter(hasNotice).map(({ id }) => id);
    if (!oOrderDetails.some(({ bizId }) => bizId && telling.includes(bizId))) return undefined;
    return actsForCompany() ? this.notice?.corpTips : this.notice?.agentTips;
  }

  private bar({ order, isPriced, hasFailed }: Checkout) {
    const { kinds, pieces, inAuxUnits } = countGoods(order);
    const count = t('{0}种{1}件', kinds, pieces) + (option('OPENAUXUNIT') ? t('(销售数量:{0})', inAuxUnits) : '');
    const save = { text: t('保存'), tapped: () => this.send('save') };
    const submit = { text: t('提交订单'), tapped: () => this.send('submit') };
    // A manager orders by his own rights, also on behalf of a customer.
    const { agentOrderSubmit, agentBuyProduct } = ownRights();
    const [button, other] = [
      ...(agentOrderSubmit && agentBuyProduct ? [submit] : []),
      ...(maySave(order) ? [save] : []),
    ];
    return totalBar({
      left: this.defines.buttons(),
      label: t('实付款: '),
      amount: amountOf(order, 'fPayMoney'),
      isOld: !isPriced,
      note: hasFailed ? t('金额待更新') : count,
      button,
      other,
    });
  }
}
publish({ EditOrderDetailController });
