import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor, session } from '../../../app/session';
import { back, currentPage } from '../../../app/views';
import type { OrderDefinitions } from '../../../records/defines';
import type { Delivery } from '../../../records/delivery';
import { actionBar } from '../../../services/documents/actionBar';
import { fetchDeliveryFlags } from '../../../services/documents/deliveryRequests';
import { canPrint } from '../../../services/printing/printDeliveries';
import { html, loadFailed, navbar, showError, skeletonRows, texts, toast, when } from '../../../services/ui';
import { DeliveryActions } from './DeliveryActions';
import { DeliveryLogistics } from './DeliveryLogistics';
import { deliveryButtons } from './deliveryButtons';
import { deliveryAmounts, deliveryGoods, deliveryHead, deliveryPapers, deliveryParties } from './deliveryView';
import { OpenedDelivery } from './openedDelivery';

const t = texts('pages', 'deliveryInfo');

/** The screens on which a delivery is changed, paid or signed for. */
const CHANGING = ['electronicInvoice', 'NewPaybill', 'OrderStatusPay', 'signInOrders'];

/** Goods on their way, for the customer who waits for them and for his supplier. */
export class DeliveryInfoController extends Screen {
  opened!: OpenedDelivery;
  private state: 'loading' | 'failed' | 'open' = 'loading';
  private logistics!: DeliveryLogistics;
  private actions!: DeliveryActions;

  async preprocess(content: HTMLElement, url: string, next: (content: HTMLElement) => void) {
    if (new URLSearchParams(url.split('?')[1]).get('oid')) next(content);
    else toast(t('发货单编号为空！'), 'tips');
  }

  pageInit() {
    this.logistics = new DeliveryLogistics(() => this.update());
    this.actions = new DeliveryActions(this);
    void this.load();
  }

  afterFromPageBack({ fromPage }: Page) {
    if (this.state === 'open' && CHANGING.includes(fromPage?.name ?? '')) void this.reload();
  }

  private async load() {
    this.state = 'loading';
    this.update();
    await this.read();
    if (this.state === 'loading') this.state = 'failed';
    this.update();
  }

  async reload() {
    await this.read();
    this.update();
  }

  private async read() {
    const { page } = this;
    const reply = await rest.getJSON<Delivery | null>({
      url: router.HTTP_DELIVERY_LOAD,
      params: { cDeliveryNo: page.query.oid },
      isAwaited: true,
      error: showError,
    });
    const delivery = reply?.data;
    if (!delivery) return;
    const [definitions, flags] = await Promise.all([this.readDefinitions(delivery), fetchDeliveryFlags([delivery])]);
    if (!definitions || !flags || page !== this.page) return;
    this.opened = new OpenedDelivery(delivery, reply.oldData?.data ?? delivery, definitions, flags[0]);
    this.state = 'open';
    void this.logistics.load(delivery.cDeliveryNo);
  }

  private async readDefinitions({ bizId }: Delivery): Promise<OrderDefinitions | undefined> {
    const reply = await rest.getJSON<Partial<OrderDefinitions> | null>({
      url: router.HTTP_DELIVERY_GETDELIVERYDEFINES,
      params: { bizId },
      isAwaited: true,
      error: showError,
    });
    return reply && { header: reply.data?.header ?? [], body: reply.data?.body ?? [] };
  }

  leave() {
    if (currentPage() === this.page) void back();
  }

  view() {
    const { state } = this;
    const content = () => {
      if (state === 'failed') return loadFailed(() => this.load());
      return state === 'open' ? this.delivery() : skeletonRows();
    };
    return html`
      ${navbar({ title: session.corpUser ? t('发货单详情') : t('收货单详情'), note: orderingFor() })}
      <div class="page-content">${content()}</div>
      ${when(state === 'open', () => this.bar())}`;
  }

  private delivery() {
    const { opened, logistics } = this;
    const { delivery } = opened;
    return html`
      ${deliveryHead(delivery)} ${deliveryParties(opened, logistics.view(delivery))} ${deliveryGoods(opened)}
      ${deliveryPapers(delivery)} ${deliveryAmounts(delivery)}`;
  }

  private bar() {
    const { opened, actions } = this;
    const { delivery, flags, isCorpUser, isOnBehalf, rights, hasNotes } = opened;
    const hasInvoices = !!option('ELEINVOICE');
    const conditions = { isCorpUser, isOnBehalf, rights, hasNotes, hasInvoices, canPrint: canPrint() };
    const buttons = deliveryButtons(delivery, flags, conditions);
    return actionBar(
      buttons.map((button) => ({ ...button, disabled: button.kind === actions.running })),
      actions.run,
    );
  }
}
publish({ DeliveryInfoController });
