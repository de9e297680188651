/*
 * Reads one delivery and shows its parties, goods, papers and amounts above a bar of the actions
 * open to the user. The delivery comes first, then its definitions and flags together, while the
 * logistics arrive on their own and redraw when ready. A tap runs an action, and its outcome goes
 * to the base class to follow up. Coming back from a page that may have changed the delivery reads
 * it again.
 */
import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { unmasked } from '../../../app/reply';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { isStaff } from '../../../app/session';
import type { Delivery } from '../../../records/delivery';
import { actionBar } from '../../../services/documents/actionBar';
import { amountsText } from '../../../services/documents/amountsText';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { fetchDeliveryFlags } from '../../../services/documents/deliveryRequests';
import { documentOwner } from '../../../services/documents/orderParts';
import { readDefinitions } from '../../../services/documents/readDefinitions';
import { storedKinds } from '../../../services/documents/storedKinds';
import { canPrint } from '../../../services/printing/printDeliveries';
import { DrawnRows, html, navbar, oneAtATime, texts, toast, when } from '../../../services/ui';
import { actOnDelivery } from './actOnDelivery';
import { DeliveryLogistics } from './DeliveryLogistics';
import { type DeliveryAction, deliveryButtons } from './deliveryButtons';
import { deliveryAmounts, deliveryGoods, deliveryHead, deliveryPapers, deliveryParties } from './deliveryView';
import { OpenedDelivery } from './openedDelivery';

const t = texts('pages', 'deliveryInfo');

/** The screens on which a delivery is changed, paid or signed for. */
const CHANGING = ['electronicInvoice', 'NewPaybill', 'OrderStatusPay', 'signInOrders'];

/**
 * What the user had before his eyes when he tapped: the money and the amounts. It is handed to
 * isStillAsRead while an action is carried out, so a value added here becomes part of that
 * comparison.
 */
const agreedTo = ({ delivery }: OpenedDelivery) => [delivery.fRealMoney, amountsText(storedKinds.delivery, delivery)];

/** Goods on their way, for the customer who waits for them and for his supplier. */
export class DeliveryInfoController extends DocumentScreen<OpenedDelivery> {
  private logistics!: DeliveryLogistics;
  private drawn!: DrawnRows;

  async preprocess(content: HTMLElement, url: string, next: (content: HTMLElement) => void) {
    // next is called just when the address has an oid, since read() has nothing to ask for without
    // one. An address with no query at all gives no oid either and ends in the notice.
    if (new URLSearchParams(url.split('?')[1]).get('oid')) next(content);
    else toast(t('发货单编号为空！'), 'tips');
  }

  protected override get record() {
    return this.document?.delivery;
  }

  override pageInit() {
    // Both helpers exist before the base class starts, because read() loads the logistics and the
    // view draws with them.
    this.logistics = new DeliveryLogistics(() => this.update());
    this.drawn = new DrawnRows(() => this.update());
    super.pageInit();
  }

  afterFromPageBack({ fromPage }: Page) {
    // If nothing has been read yet there is nothing to renew.
    if (this.document && CHANGING.includes(fromPage?.name ?? '')) void this.renew();
  }

  protected async read() {
    const reply = await rest.getJSON<Delivery | null>({
      url: router.HTTP_DELIVERY_LOAD,
      params: { cDeliveryNo: this.page.query.oid },
      isAwaited: true,
      error: this.refused,
    });
    // Keeps two cases apart: no reply gives undefined, as for a failed read, and a reply without
    // data gives null, as for a delivery that isn't there.
    if (!reply?.data) return reply && null;
    const delivery = reply.data;
    // Asked for together to save a round trip. Both need the delivery first, for its bizId and for
    // the flags.
    const [definitions, flags] = await Promise.all([
      readDefinitions(router.HTTP_DELIVERY_GETDELIVERYDEFINES, delivery.bizId),
      fetchDeliveryFlags([delivery], false),
    ]);
    // Which buttons and fields apply can't be told from half an answer, so a missing part counts
    // as a failed read.
    if (!definitions || !flags) return undefined;
    // Not awaited, so the delivery appears without waiting for its logistics. The callback given
    // in pageInit redraws the screen when they come.
    void this.logistics.load(delivery.cDeliveryNo);
    // One delivery was asked about, so its flags are the first of the list.
    return new OpenedDelivery(delivery, unmasked(reply)!, definitions, flags[0]);
  }

  private readonly run = oneAtATime(async (kind: DeliveryAction) => {
    // Taken before the wait, so that follow() knows on which page the action began.
    const { page } = this;
    const outcome = await actOnDelivery(kind, this.document!, () => this.isStillAsRead(agreedTo));
    // 'done' is followed with true and 'refused' with false. A stopped action or one without an
    // outcome changes nothing here.
    if (outcome && outcome !== 'stopped') await this.follow(outcome === 'done', page);
  });

  view() {
    const { document, logistics } = this;
    return html`
      ${navbar({ title: isStaff() ? t('发货单详情') : t('收货单详情'), note: documentOwner(document?.delivery.oAgent) })}
      <div class="page-content">
        ${this.content(
          (opened) => html`
            ${deliveryHead(opened.delivery)} ${deliveryParties(opened, logistics.view(opened.delivery))}
            ${deliveryGoods(opened, this.drawn)} ${deliveryPapers(opened.delivery)} ${deliveryAmounts(opened.delivery)}`,
        )}
      </div>
      ${when(document, () => this.bar(document!))}`;
  }

  /**
   * Which buttons appear is decided by deliveryButtons from the delivery, its flags and these
   * conditions. The bar is built on each redraw, so an option or a printer state that has changed
   * counts from the next one.
   */
  private bar({ delivery, flags, side, rights, hasNotes }: OpenedDelivery) {
    const hasInvoices = !!option('ELEINVOICE');
    const conditions = { side, rights, hasNotes, hasInvoices, canPrint: canPrint() };
    return actionBar(deliveryButtons(delivery, flags, conditions), this.run);
  }
}
publish({ DeliveryInfoController });
