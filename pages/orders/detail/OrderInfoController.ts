import { publish } from '../../../app/pageLoader';
import { unmasked } from '../../../app/reply';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { isStaff, pricesHidden, session } from '../../../app/session';
import { settings } from '../../../app/settings';
import { open } from '../../../app/views';
import type { OrderDefinitions } from '../../../records/defines';
import type { Order, OrderMemo } from '../../../records/order';
import { fetchSellers, hasNotice } from '../../../services/business/sellers';
import { actionBar } from '../../../services/documents/actionBar';
import { documentGone } from '../../../services/documents/DocumentScreen';
import { addMemo, loadMemos, mayHaveMemos, memosView, remarkField } from '../../../services/documents/memos';
import { OneTimePost } from '../../../services/documents/OneTimePost';
import { documentOwner, infoRow, orderNotice } from '../../../services/documents/orderParts';
import { readDefinitions } from '../../../services/documents/readDefinitions';
import { currencyInUse, inCurrencyOf } from '../../../services/goods/productView';
import { UnsavedForm } from '../../../services/screens/UnsavedForm';
import {
  html,
  icon,
  loadFailed,
  navbar,
  nothing,
  oneAtATime,
  readAgain,
  showError,
  skeletonRows,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { chooseMode } from './chooseMode';
import { depositDue, type Paid } from './depositNotice';
import { Fulfilment } from './Fulfilment';
import { OrderActions } from './OrderActions';
import { OrderGoods } from './OrderGoods';
import { OrderInfo } from './OrderInfo';
import { OpenedOrder, type OrderScreen } from './openedOrder';
import { orderButtons } from './orderButtons';

const t = texts('pages', 'orderInfo');

/** The screens on which an order is delivered, paid or sent back. A payment online ends at its voucher. */
const CHANGING = [
  // So are its deliveries called, and its receipts.
  'deliveryLists',
  'newDeliverOrder',
  // Where a new delivery leads.
  'orderListManage',
  'NewPaybill',
  'OrderStatusPay',
  'ostrelPayBanks',
  'newReturnOrder',
  'Bill',
];

/** A sales order, for its customer and for his supplier. */
export class OrderInfoController extends Screen implements OrderScreen {
  opened!: OpenedOrder;
  isSimple = false;
  private state: 'loading' | 'failed' | 'open' | 'gone' = 'loading';
  /** Why the server didn't show the order again. */
  private refusal?: string;
  private memos: OrderMemo[] = [];
  remark = '';
  private readonly unsaved = new UnsavedForm<string>();
  private memoPost = new OneTimePost();
  private deposit = '';
  private tips = '';

  private info!: OrderInfo;
  private goods!: OrderGoods;
  private fulfilment!: Fulfilment;
  private actions!: OrderActions;

  override update() {
    inCurrencyOf(this.opened?.order, () => super.update());
  }

  pageInit({ query }: Page) {
    this.remark = this.unsaved.open(query.oid) ?? '';
    // What the last login has left may have been said.
    this.memoPost = new OneTimePost(!!this.remark);
    this.deposit = '';
    this.tips = '';
    this.fulfilment = new Fulfilment(this);
    this.actions = new OrderActions(this, this.fulfilment);
    this.info = new OrderInfo(this, this.fulfilment, query.isChannel === 'true');
    this.goods = new OrderGoods(this, this.actions.turnLine);
    void this.load();
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  afterFromPageBack(page: Page) {
    if (this.state !== 'open') return;
    if (mayHaveMemos(page)) void this.loadMemos();
    if (!CHANGING.includes(page.fromPage?.name ?? '')) return;
    void this.reload();
    void this.fulfilment.load();
  }

  private async load() {
    const { page } = this;
    this.state = 'loading';
    this.update();
    const order = await this.read();
    if (page !== this.page) return;
    this.state = order ? 'open' : 'failed';
    if (order) {
      this.show(order);
      this.isSimple = order.isSimple;
      void this.fulfilment.load();
      void this.loadTips();
    }
    this.update();
  }

  private async read(known?: OrderDefinitions): Promise<OpenedOrder | undefined> {
    const reply = await rest.getJSON<Order | null>({
      url: router.HTTP_ORDER_GETDETAILFLOW,
      params: { cOrderNo: this.page.query.oid },
      isAwaited: true,
      keepsNulls: true,
      error: (refusal) => {
        showError(refusal);
        if (!known) return;
        // Most likely somebody else has deleted it.
        this.state = 'gone';
        this.refusal = refusal.message;
      },
    });
    if (!reply?.data) return undefined;
    const definitions = known ?? (await readDefinitions(router.HTTP_ORDER_GETORDERDEFINES, reply.data.bizId));
    return definitions && new OpenedOrder(reply.data, unmasked(reply)!, definitions);
  }

  private show(order: OpenedOrder) {
    this.opened = order;
    this.memos = order.order.oOrderMemos ?? [];
    void this.loadDeposit();
  }

  async reload() {
    const { page } = this;
    const order = await this.read(this.opened.definitions);
    if (page !== this.page) return false;
    if (order) this.show(order);
    this.update();
    return !!order;
  }

  reopen() {
    return readAgain(Promise.all([this.reload(), this.fulfilment.load()]));
  }

  /** The notice that some businesses put over their orders. */
  private async loadTips() {
    const { order, side } = this.opened;
    const notice = settings.runtime.pageConfig?.orderDetail;
    if (!notice || !['CONFIRMORDER', 'SUBMITORDER'].includes(order.cNextStatus ?? '')) return;
    const isTold = async () =>
      (await fetchSellers({ quiet: true }))?.some((seller) => seller.id === order.bizId && hasNotice(seller));
    if (!order.isShowOrderTips && !(await isTold())) return;
    this.tips = (side === 'company' ? notice.corpTips : notice.agentTips) ?? '';
    this.update();
  }

  private async loadDeposit() {
    const { order } = this.opened;
    if (!order.presaleId || !order.presale) return;
    const reply = await rest.getJSON({
      url: router.HTTP_ORDER_GETORDERPAYDETAIL,
      params: { cOrderNos: order.cOrderNo },
      error: showError,
    });
    const due = reply && depositDue(order, reply as unknown as Paid, currencyInUse(order)?.moneyDigit ?? 2);
    this.deposit = due ? t('请在{0}前支付订单金额的{1}%，超时支付将自动取消订单', due.until, due.percent) : '';
    this.update();
  }

  private async loadMemos() {
    this.memos = (await loadMemos(this.opened.order.cOrderNo!)) ?? this.memos;
    this.update();
  }

  private write(remark: string) {
    this.remark = remark;
    this.unsaved.typed(remark);
    this.update();
  }

  async sayRemark(remark: string) {
    const isSaid = await addMemo(this.opened.order.cOrderNo!, remark, this.memoPost);
    // He may have opened the order again meanwhile, and be writing something else.
    if (isSaid && remark === this.remark) this.write('');
    return isSaid;
  }

  private readonly sendRemark = oneAtATime(async () => {
    if (!this.remark.trim()) toast(t('您好像没输入留言信息～'), 'tips');
    else if (await this.sayRemark(this.remark)) await readAgain(this.loadMemos());
  });

  private readonly switchMode = oneAtATime(async () => {
    this.isSimple = (await chooseMode(this.isSimple)) ?? this.isSimple;
    this.update();
  });

  view() {
    const { state } = this;
    const mode = () => html`
      <button class="navbar-link" aria-label=${t('切换操作模式')} @click=${this.switchMode}>${icon('repeat')}</button>`;
    const content = () => {
      if (state === 'failed') return loadFailed(() => this.load());
      if (state === 'gone') return documentGone(this.refusal, () => this.load());
      return state === 'open' ? this.order() : skeletonRows();
    };
    return html`
      ${navbar({
        title: t('订单详情'),
        note: documentOwner(state === 'open' ? this.opened.order.oAgent : undefined),
        right: state === 'open' && this.opened.isSimple && isStaff() ? mode() : nothing,
      })}
      <div class="page-content">${content()}</div>
      ${when(state === 'open', () => this.bar())}`;
  }

  private order() {
    const { info, goods, fulfilment, actions } = this;
    return html`
      ${when(this.deposit, () => orderNotice(this.deposit))} ${when(this.tips, () => orderNotice(this.tips))}
      ${info.head()} ${info.rows()} ${goods.view()} ${this.papers()} ${fulfilment.records(actions)} ${info.amounts()}`;
  }

  private papers() {
    const { order, isCustomerDisabled } = this.opened;
    const { cOrderNo = '' } = order;
    const files = order.oAttachments ?? [];
    const { memos, remark } = this;
    const showFiles = () => void open('pages/enclosureList.html', { files });
    return html`
      <section class="card">
        ${infoRow(t('附件({0})', files.length), [], files.length > 0 ? showFiles : undefined)}
        ${when(memos.length > 0, () =>
          memosView({ cOrderNo, memos, isClosed: isCustomerDisabled, isFolded: this.goods.isFolded }),
        )}
        ${
          // Somebody else's may have come while this one was being written.
          when(memos.length === 0 || remark, () =>
            remarkField({ text: remark, changed: (text) => this.write(text), send: this.sendRemark }),
          )
        }
      </section>`;
  }

  private bar() {
    const { order, side, rights, definitions, isCustomerDisabled } = this.opened;
    if (this.page.query.nobutton === 'true' || isCustomerDisabled) return nothing;
    const buttons = orderButtons(
      order,
      {
        side,
        isRelationOrder: session.isRelationOrder,
        rights,
        pricesHidden: pricesHidden(),
        isSimple: this.isSimple,
        hasWaitingReceipt: this.fulfilment.hasWaitingReceipt,
      },
      definitions.header,
    );
    const { running, run } = this.actions;
    return actionBar(
      buttons.map((button) => ({ ...button, disabled: button.kind === running })),
      run,
    );
  }
}
publish({ OrderInfoController });
