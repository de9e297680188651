/*
 * Loads and draws what follows a confirmed order within its screen. load fetches deliveries and
 * receipts side by side; each loader stores its rows, has the screen drawn, and asks for button
 * flags only if there is exactly one row, after which it is drawn again. logistics and records
 * then read the stored fields. Side, rights and order number are taken from screen.opened at every
 * use, so that has to be set before anything here is called.
 */
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { settings } from '../../../app/settings';
import { open } from '../../../app/views';
import type { Numeric } from '../../../records/decimal';
import type { Delivery, DeliveryFlags } from '../../../records/delivery';
import { paymentStatus } from '../../../records/payment';
import { fetchDeliveryFlags } from '../../../services/documents/deliveryRequests';
import { documentPage } from '../../../services/documents/documentPages';
import { infoRow } from '../../../services/documents/orderParts';
import { isTracked, trackingPage } from '../../../services/documents/trackingPage';
import { money } from '../../../services/goods/productView';
import { html, icon, showError, type TemplateResult, texts, when } from '../../../services/ui';
import type { OrderScreen } from './openedOrder';

const t = texts('pages', 'fulfilment');

/** Money that was paid for the order. */
interface Receipt {
  iPaymentId: number;
  /**
   * The receipt's own number. The request in loadReceipts uses the same name for the number of the
   * order.
   */
  cVoucherNo: string;
  /**
   * Compared with paymentStatus.waiting to find receipts still to be confirmed; statusName is
   * merely its text for the reader.
   */
  statusCode: number;
  statusName?: string;
  cPvfStatusName?: string;
  iAmount: Numeric;
  dPayDate?: string;
}

/** More receipts than these are listed elsewhere. */
const MOST_RECEIPTS = 5;

/**
 * What the screen does when a button here is pressed. The functions are taken out of the object
 * before they are called, so they can't rely on this being the object.
 */
export interface FulfilmentActions {
  auditDelivery(delivery: Delivery): void;
  unauditDelivery(delivery: Delivery): void;
  confirmReceipt(paymentId: number): void;
}

/** What became of a confirmed order: its deliveries, and for the supplier its receipts. */
export class Fulfilment {
  deliveries: Delivery[] = [];
  /**
   * Belongs to the single delivery that can unfold. The value with id 0 sets no flag and so allows
   * no button.
   */
  private deliveryFlags: DeliveryFlags = { id: 0 };
  receipts: Receipt[] = [];
  /**
   * Holds for the single receipt, and only if both the server's flag and the user's right allow
   * it.
   */
  private mayConfirmReceipt = false;
  /**
   * Kept outside the templates, so what the user has unfolded stays open when the rows are loaded
   * again.
   */
  private unfolded = new Set<'delivery' | 'receipt'>();

  constructor(private readonly screen: OrderScreen) {}

  /**
   * Counts on an order that has its number already; the assertion checks nothing at run time.
   */
  private get orderNo(): string {
    return this.screen.opened.order.cOrderNo!;
  }

  /** A manager works for his company and may see its deliveries. */
  private get showsRecords(): boolean {
    // Somebody acting on behalf of a customer doesn't pass, even with the right to see deliveries.
    const { side, rights } = this.screen.opened;
    return side === 'company' && !!rights.deliveryOrderList;
  }

  get hasWaitingReceipt(): boolean {
    // Sees the loaded receipts only, and loadReceipts asks for at most five.
    return this.receipts.some(({ statusCode }) => statusCode === paymentStatus.waiting);
  }

  /**
   * The two answers aren't passed on; whoever needs to know whether the rows are current calls the
   * single loaders.
   */
  async load(): Promise<void> {
    await Promise.all([this.loadDeliveries(), this.loadReceipts()]);
  }

  /** Answers whether what shows is up to date. `isAwaited`: the user is told if not. */
  async loadDeliveries(isAwaited = false): Promise<boolean> {
    const { side, rights } = this.screen.opened;
    // Wider than showsRecords: a customer needs the deliveries as well, for logistics. Others
    // without the right have nothing to load, which counts as up to date.
    if (side !== 'customer' && !rights.deliveryOrderList) return true;
    const reply = await rest.getJSON<{ data?: Delivery[] } | null>({
      url: router.HTTP_DELIVERY_GETDELIVERYLISTBYORDER,
      params: { cOrderNo: this.orderNo },
      isAwaited,
    });
    // The earlier deliveries stay in place, and false tells the caller that they may be out of
    // date.
    if (!reply?.data) return false;
    this.deliveries = reply.data.data ?? [];
    // Drawn before the flags are asked for, so the deliveries don't wait for the buttons.
    this.screen.update();
    // Several deliveries are shown as a mere link to their list, so only a single one needs flags
    // here, and only for a reader who gets the records.
    if (this.deliveries.length !== 1 || !this.showsRecords) return true;
    // No answer, or one without entries, leaves flags undefined, and the delivery shows without
    // buttons. The result is still true, because the delivery itself is current.
    const [flags] = (await fetchDeliveryFlags(this.deliveries)) ?? [];
    this.deliveryFlags = flags ?? { id: 0 };
    this.screen.update();
    return true;
  }

  /** The same for the receipts. */
  async loadReceipts(isAwaited = false): Promise<boolean> {
    if (!this.showsRecords) return true;
    const reply = await rest.getJSON<{ list?: Receipt[] } | null>({
      url: router.HTTP_ORDER_GETPAYLISTBYORDER,
      params: { pageIndex: 1, pageSize: MOST_RECEIPTS, cVoucherNo: this.orderNo },
      isAwaited,
      error: showError,
    });
    // Not quite as for deliveries: a reply without data counts as up to date and keeps the
    // receipts there were. Only a missing reply answers false.
    if (!reply?.data) return !!reply;
    this.receipts = reply.data.list ?? [];
    this.screen.update();
    // As with deliveries, the button is drawn only for a single receipt, so more than one, or
    // none, needs no second request.
    if (this.receipts.length !== 1) return true;
    const flags = await rest.postData<{ id: number; isShowConfirmBtn?: boolean }[] | null>({
      url: router.HTTP_PAYMENT_GETPAYMENTLISTBTN,
      params: { paymentIds: this.receipts.map(({ iPaymentId }) => iPaymentId) },
      isRead: true,
      quiet: true,
      error: showError,
    });
    // One id was sent, so the first entry is the one that counts. A failed request ends in false
    // and takes the button away.
    this.mayConfirmReceipt = !!flags?.data?.[0]?.isShowConfirmBtn && !!this.screen.opened.rights.receivablesConfrim;
    this.screen.update();
    return true;
  }

  /** Where the goods are on their way. */
  logistics(): TemplateResult[] {
    // No rows of this kind in the q9x environment, whatever deliveries there are.
    if (settings.runtime.env === 'q9x') return [];
    return this.deliveries.map((delivery) => {
      const { oDeliveryStatuse, oCorpLogistics } = delivery;
      const { cName, dCreated } = oDeliveryStatuse ?? {};
      // The time stands in brackets behind the state, so a state without a time reads like
      // "Sent[]". Without a state the text is empty, brackets included. It also goes along to the
      // tracking page.
      const status = cName ? `${cName}[${dCreated ?? ''}]` : '';
      const title = html`
        ${oCorpLogistics?.cFullName || t('无物流公司')} <span class="order-aside">${t('物流信息')}</span>`;
      const follow = () => void open(trackingPage(delivery, status));
      return infoRow(title, [status], isTracked(delivery) ? follow : undefined);
    });
  }

  records(actions: FulfilmentActions): TemplateResult | undefined {
    // Undefined instead of a card with nothing in it. Past this point at least one of the two
    // lists has a row.
    if (!this.showsRecords || this.deliveries.length + this.receipts.length === 0) return undefined;
    return html`
      <section class="card">
        ${when(this.deliveries.length > 0, () => this.deliveryRecords(actions))}
        ${when(this.receipts.length > 0, () => this.receiptRecords(actions))}
      </section>`;
  }

  /** A single record unfolds; several are listed on a page of their own. */
  private record(kind: 'delivery' | 'receipt', title: string, only: (() => TemplateResult) | false, list: () => void) {
    // With false in place of a template the title is a plain link to the list, and nothing can be
    // unfolded.
    if (!only) return infoRow(title, [], list);
    const isOpen = this.unfolded.has(kind);
    // Works with isOpen as it was when this was drawn; the update afterwards draws the row again
    // with a fresh handler.
    const toggle = () => {
      if (isOpen) this.unfolded.delete(kind);
      else this.unfolded.add(kind);
      this.screen.update();
    };
    return html`
      <button class="cell" aria-expanded=${isOpen ? 'true' : 'false'} @click=${toggle}>
        <span class="cell-text">${title}</span>${icon(isOpen ? 'chevron-up' : 'chevron-down')}
      </button>
      ${when(isOpen, only)}`;
  }

  private deliveryRecords({ auditDelivery, unauditDelivery }: FulfilmentActions) {
    const { deliveries, deliveryFlags, orderNo } = this;
    const { rights } = this.screen.opened;
    // The cast holds because records calls this only if there is a delivery. With several, the
    // first is taken out but never drawn.
    const [delivery] = deliveries as [Delivery];
    // The order number is handed over as a value too, besides the address that each caller puts
    // together.
    const list = (address: string) => void open(`pages/deliveryList.html?${address}`, { cOrderNo: orderNo });
    // A function, so that the template is built only while the record is unfolded. Both buttons
    // need the flag and the right together, the same pairs as in the list of deliveries.
    const only = () => html`
      ${infoRow(
        t('发货单号：{0}', delivery.cDeliveryNo),
        [t('单据状态：{0}', delivery.oDeliveryStatuse?.cName ?? ''), t('发货时间：{0}', delivery.dSendDate ?? '')],
        () => list(`cOrderNo=${delivery.cOrderNo}&fromCorp=true`),
      )}
      <div class="order-record-buttons">
        ${when(
          deliveryFlags.isShowConfirmBtn && rights.deliveryAuditing,
          () => html`<button class="button small" @click=${() => auditDelivery(delivery)}>${t('审核')}</button>`,
        )}
        ${when(
          deliveryFlags.isShowUnConfirmBtn && rights.deliveryBackConfirm,
          () => html`<button class="button soft small" @click=${() => unauditDelivery(delivery)}>${t('弃审')}</button>`,
        )}
      </div>`;
    const title = t('发货/收货记录({0})', deliveries.length);
    // For several deliveries the condition gives false, which makes record draw the link instead.
    return this.record('delivery', title, deliveries.length === 1 && only, () => list(`cOrderNo=${orderNo}`));
  }

  private receiptRecords({ confirmReceipt }: FulfilmentActions) {
    const { receipts } = this;
    // Holds for the same reason as with deliveries: records makes sure that there is a receipt.
    const [receipt] = receipts as [Receipt];
    const only = () => html`
      ${infoRow(
        t('支付单号：{0}', receipt.cVoucherNo),
        [
          t('收款状态：{0}', receipt.statusName ?? ''),
          t('核销状态：{0}', receipt.cPvfStatusName ?? ''),
          t('支付金额：{0}', money(receipt.iAmount)),
          t('支付时间：{0}', receipt.dPayDate ?? ''),
        ],
        () => void open(`${documentPage('payment', receipt.cVoucherNo)}&fromCorp=true`),
      )}
      ${when(
        this.mayConfirmReceipt,
        () => html`
          <div class="order-record-buttons">
            <button class="button small" @click=${() => confirmReceipt(receipt.iPaymentId)}>${t('收款确认')}</button>
          </div>`,
      )}`;
    // This list gets the whole opened order, where the list of deliveries gets its number.
    const list = () => void open('pages/paymentList.html', { order: this.screen.opened.order });
    return this.record('receipt', t('收款记录({0})', receipts.length), receipts.length === 1 && only, list);
  }
}
