/*
 * Lists the deliveries of one order page by page, as cards on which a delivery can be audited,
 * have its audit taken back, or be paid for. The order number comes from the page's query; every
 * page of the list takes a request for the rows and, unless there are none, one for the flags
 * behind the buttons. Auditing and its reversal go through run, which marks the delivery as busy,
 * makes the change and renews the list, so that the buttons follow the new state.
 */
import { publish } from '../../../app/pageLoader';
import { toPage } from '../../../app/reply';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { isStaff, orderingFor, ownRights, pricesHidden } from '../../../app/session';
import type { Delivery, DeliveryFlags } from '../../../records/delivery';
import { unpaid } from '../../../records/payment';
import {
  auditDelivery,
  fetchDeliveryFlags,
  type Outcome,
  payDelivery,
  unauditDelivery,
} from '../../../services/documents/deliveryRequests';
import { documentPage } from '../../../services/documents/documentPages';
import { endingOf } from '../../../services/documents/documentState';
import { documentCard } from '../../../services/documents/list/documentCard';
import {
  empty,
  html,
  icon,
  type ListPage,
  navbar,
  PagedList,
  pagedContent,
  pagedRows,
  texts,
} from '../../../services/ui';

const t = texts('pages', 'deliveryList');

const PAGE_SIZE = 10;

interface ListedDelivery extends Delivery {
  flags?: DeliveryFlags;
}

/** The deliveries of one order, with what is most often done about them. */
export class DeliveryListController extends Screen {
  /**
   * Made in pageInit, because the order number is known only from the query. The other methods
   * count on pageInit having run.
   */
  private list!: PagedList<ListedDelivery>;
  /** The deliveries on which something is being done. */
  private readonly busy = new Set<string>();

  pageInit({ query }: Page) {
    this.list = new PagedList(
      (page) => this.fetchPage(query.cOrderNo, page),
      () => this.update(),
    );
    void this.list.restart();
  }

  afterFromPageBack() {
    void this.list.comeBack();
  }

  private async fetchPage(cOrderNo: string, page: number): Promise<ListPage<ListedDelivery> | undefined> {
    const reply = await rest.getJSON({
      url: router.HTTP_DELIVERY_GETDELIVERYLISTBYORDER,
      params: { cOrderNo, pageIndex: page, pageSize: PAGE_SIZE },
      isAwaited: page === 1,
    });
    if (!reply) return undefined;
    const { rows: deliveries, total } = toPage<Delivery>(reply.data, page, PAGE_SIZE);
    // An empty page needs no flags, and an empty array is truthy, so a page without rows still
    // comes out. A falsy answer from the flags request makes the whole page undefined, just as a
    // missing reply for the rows does.
    const flags = deliveries.length > 0 ? await fetchDeliveryFlags(deliveries) : [];
    // Flags are matched by id, not by position. A delivery without a match keeps undefined and
    // gets neither of the audit buttons.
    return (
      flags && {
        rows: deliveries.map((delivery) => ({ ...delivery, flags: flags.find(({ id }) => id === delivery.id) })),
        total,
      }
    );
  }

  private async run(delivery: Delivery, change: (delivery: Delivery) => Promise<Outcome>) {
    const { cDeliveryNo } = delivery;
    // A second press is dropped while the first is still at work on the same delivery; others stay
    // usable.
    if (this.busy.has(cDeliveryNo)) return;
    this.busy.add(cDeliveryNo);
    this.update();
    // Only 'stopped' leaves the list alone; after a refusal the rows are fetched again, too. The
    // busy mark goes after the renewal, so the buttons stay disabled until then.
    if ((await change(delivery)) !== 'stopped') await this.list.renew();
    this.busy.delete(cDeliveryNo);
    this.update();
  }

  /**
   * An arrow function in a field, because view hands it on as a bare function and it still needs
   * this.
   */
  private readonly card = (delivery: ListedDelivery) => {
    const { cDeliveryNo, cStatusCode, oDeliveryStatuse, dSendDate = '', flags } = delivery;
    const { cSettVoucherType, cPayStatusCode = '' } = delivery;
    const rights = ownRights();
    // All three must hold: whoever may not see prices gets no payment button, even for an unpaid
    // delivery settled by SHIPPING.
    const isPayable = !pricesHidden() && cSettVoucherType === 'SHIPPING' && unpaid.includes(cPayStatusCode);
    const buttons = [
      {
        text: t('审核'),
        isPossible: flags?.isShowConfirmBtn && rights.deliveryAuditing,
        press: () => this.run(delivery, auditDelivery),
      },
      {
        text: t('弃审'),
        isPossible: flags?.isShowUnConfirmBtn && rights.deliveryBackConfirm,
        press: () => this.run(delivery, unauditDelivery),
      },
      {
        text: t('去付款'),
        isPossible: isPayable,
        press: () => payDelivery(delivery, isStaff()),
        strong: true,
      },
    ];
    return documentCard({
      number: cDeliveryNo,
      state: oDeliveryStatuse?.cName,
      ending: endingOf(cStatusCode),
      facts: [[t('发货时间 : '), dSendDate]],
      page: documentPage('delivery', cDeliveryNo),
      buttons: buttons
        .filter(({ isPossible }) => isPossible)
        .map((button) => ({ ...button, disabled: this.busy.has(cDeliveryNo) })),
    });
  };

  view() {
    return html`
      ${navbar({ title: t('发货单'), note: orderingFor() })}
      ${pagedContent({
        list: this.list,
        rows: (deliveries) => pagedRows(deliveries, ({ id }) => id, this.card),
        empty: empty({ icon: icon('truck'), text: t('没有记录') }),
      })}`;
  }
}
publish({ DeliveryListController });
