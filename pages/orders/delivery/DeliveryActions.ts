/*
 * Carries out the buttons of an opened delivery and tells the screen what to do next. run marks
 * the action as going on, start picks the matching function, and the outcome decides between
 * reading anew, leaving and staying. Actions that open another page or show something answer
 * undefined, which leaves the screen as it is.
 */
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { open } from '../../../app/views';
import { frames } from '../../../services/device/frames';
import { chooseOwnStock } from '../../../services/documents/chooseOwnStock';
import {
  auditDelivery,
  deleteDelivery,
  type Outcome,
  payDelivery,
  unauditDelivery,
} from '../../../services/documents/deliveryRequests';
import { printDeliveries } from '../../../services/printing/printDeliveries';
import { confirm, once, showError, texts, toast } from '../../../services/ui';
import type { DeliveryAction } from './deliveryButtons';
import type { OpenedDelivery } from './openedDelivery';

const t = texts('pages', 'deliveryActions');

/**
 * The part of the screen that the actions need. The opened delivery is looked up at each tap, so a
 * reload in between is taken into account.
 */
interface DeliveryScreen {
  readonly opened: OpenedDelivery;
  update(): void;
  /** Reads the delivery anew: somebody else may have worked on it. */
  reload(): Promise<void>;
  /** Goes back, unless the user has moved on himself. */
  leave(): void;
}

/** What a tap on the buttons of a delivery does. */
export class DeliveryActions {
  /** What a tap has started, and is still going on. */
  running?: DeliveryAction;

  constructor(private readonly screen: DeliveryScreen) {}

  readonly run = once(async (kind: DeliveryAction) => {
    // Set before the first redraw, so that the screen can show which action is under way, and
    // cleared before the second, ahead of a reload or a departure.
    this.running = kind;
    this.screen.update();
    const outcome = await this.start(kind);
    this.running = undefined;
    this.screen.update();
    // A refusal leads to a fresh read, because the delivery on the screen may be out of date.
    // 'stopped' and undefined match neither line, and the screen stays.
    if (outcome === 'refused') await this.screen.reload();
    if (outcome === 'done') this.screen.leave();
  });

  private start(kind: DeliveryAction): Promise<Outcome | undefined> {
    const { delivery, realDelivery, isCorpUser } = this.screen.opened;
    // Without a default a missing salesOrgId would be written into the address as the text
    // 'undefined'.
    const { cDeliveryNo, cOrderNo, salesOrgId = '' } = delivery;
    // Opening a page has no outcome of its own. The explicit undefined keeps run from reloading or
    // leaving after it.
    const show = async (address: string, query = {}, replace = false) => {
      await open(address, query, { replace });
      return undefined;
    };
    // The record must name each DeliveryAction, so a new kind without a function doesn't compile.
    // The entries are functions, and nothing runs until the chosen one is called.
    const actions: Record<DeliveryAction, () => Promise<Outcome | undefined>> = {
      print: async () => {
        await printDeliveries([delivery]);
        return undefined;
      },
      del: () => deleteDelivery(delivery),
      audit: () => auditDelivery(delivery),
      edit: () => show(`corpPages/newDeliverOrder.html?deliveryNo=${cDeliveryNo}`, {}, true),
      auditBack: () => unauditDelivery(delivery),
      // The invoice page receives realDelivery, whereas the other entries work from delivery.
      addInvoice: () =>
        show(`corpPages/electronicInvoice.html?cOrderNo=${cOrderNo}&cDeliveryNo=${cDeliveryNo}`, {
          delivery: realDelivery,
        }),
      signIn: () => show(`pages/reviceOrder.html?deliveryNo=${cDeliveryNo}`, {}, true),
      received: () => this.receive(),
      signInOrder: () => show(`pages/signInOrders.html?deliveryNo=${cDeliveryNo}&orgId=${salesOrgId}`),
      loadInvoice: () => this.showInvoice(),
      // The payment's result is not passed on, so run neither reloads nor leaves because of it.
      toPay: async () => {
        await payDelivery(delivery, isCorpUser, { replace: true });
        return undefined;
      },
    };
    return actions[kind]();
  }

  /** All of it has arrived. A customer with a stock of his own says where he puts it. */
  private async receive(): Promise<Outcome> {
    const { delivery, isCorpUser } = this.screen.opened;
    // A declined question answers 'stopped', so nothing is posted and the delivery stays open.
    if (!(await confirm(t('是否确认已收到货？'), { title: t('提示信息') }))) return 'stopped';
    // A corp user is not asked and gets an empty object, which passes the next check and leaves
    // stockId undefined. For a customer, no answer from the chooser ends the receipt before
    // anything is posted.
    const stock = isCorpUser ? {} : await chooseOwnStock(delivery.iAgentId);
    if (!stock) return 'stopped';
    const reply = await rest.postData({
      url: router.HTTP_DELIVERY_TACK,
      params: { deliveryNo: delivery.cDeliveryNo, deliveryStockId: stock.stockId },
      showPreloader: true,
      error: showError,
    });
    // The error has been shown by then. 'refused' makes run read the delivery again.
    if (!reply) return 'refused';
    toast(t('收货成功'), 'success');
    return 'done';
  }

  private async showInvoice(): Promise<undefined> {
    const { invoiceSerialNo = '' } = this.screen.opened.delivery;
    const reply = await rest.postData<Record<string, { shareUrl?: string } | undefined> | null>({
      url: router.HTTP_DELIVERY_INVOICENOTICES,
      params: [invoiceSerialNo],
      showPreloader: true,
      isRead: true,
      error: showError,
    });
    // The reply is keyed by serial number, so the same number that was asked for picks the entry.
    const invoice = reply?.data?.[invoiceSerialNo];
    // An entry with a shareUrl opens in a frame, and one without it means the invoice is still
    // being issued. With no entry, as after a failed request, nothing more is shown here.
    if (invoice?.shareUrl) frames({ url: invoice.shareUrl, title: t('电子发票'), addParams: false });
    else if (invoice) toast(t('开票中，请稍后再查'), 'tips');
  }
}
