/*
 * Carries out the button pressed on an opened delivery. Auditing, deleting and receiving answer
 * with an outcome, from which the caller can tell whether something changed; printing, paying,
 * invoices and the other screens end in undefined. The check that the delivery is still as read is
 * passed on for the audit and the receipt only, the two steps by which somebody agrees to its
 * contents.
 */
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { ownAgentId } from '../../../app/session';
import { open } from '../../../app/views';
import type { Delivery } from '../../../records/delivery';
import type { Unmasked } from '../../../records/shown';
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
import { confirm, showError, texts, toast } from '../../../services/ui';
import type { DeliveryAction } from './deliveryButtons';
import type { OpenedDelivery } from './openedDelivery';

const t = texts('pages', 'actOnDelivery');

type Check = () => Promise<boolean>;

/** All of it has arrived. A customer with a stock of his own says where he puts it. */
async function receive({ delivery, side }: OpenedDelivery, isStillAsRead: Check): Promise<Outcome> {
  // The check comes after the question, so that it also covers the time the question stood open. A
  // no skips it altogether.
  if (!(await confirm(t('是否确认已收到货？'))) || !(await isStillAsRead())) return 'stopped';
  // Whoever isn't the customer gets an empty object, which is truthy: the receipt goes on with an
  // undefined stock id. A falsy answer from chooseOwnStock ends it before anything is sent. The
  // delivery's agent goes before the user's own.
  const stock = side === 'customer' ? await chooseOwnStock(delivery.iAgentId ?? ownAgentId()) : {};
  if (!stock) return 'stopped';
  const reply = await rest.postData({
    url: router.HTTP_DELIVERY_TACK,
    params: { deliveryNo: delivery.cDeliveryNo, deliveryStockId: stock.stockId },
    showPreloader: true,
    error: showError,
  });
  if (!reply) return 'refused';
  toast(t('收货成功'), 'success');
  return 'done';
}

async function showInvoice({ invoiceSerialNo = '' }: Delivery) {
  const reply = await rest.postData<Record<string, { shareUrl?: string } | undefined> | null>({
    url: router.HTTP_DELIVERY_INVOICENOTICES,
    params: [invoiceSerialNo],
    showPreloader: true,
    isRead: true,
    error: showError,
  });
  // The answer is keyed by serial number. An entry with a shareUrl is opened, one without it is
  // reported as still being issued, and with no entry at all nothing more is said here.
  const invoice = reply?.data?.[invoiceSerialNo];
  if (invoice?.shareUrl) frames({ url: invoice.shareUrl, title: t('电子发票'), addParams: false });
  else if (invoice) toast(t('开票中，请稍后再查'), 'tips');
}

/**
 * Does what a button of a delivery says. Answers what has come of it, unless it only led to another screen. Nobody agrees
 * to a delivery that isn't still as he has read it.
 */
export async function actOnDelivery(
  kind: DeliveryAction,
  opened: OpenedDelivery,
  isStillAsRead: Check,
): Promise<Outcome | undefined> {
  const { delivery, realDelivery, side } = opened;
  const { cDeliveryNo, cOrderNo, salesOrgId = '' } = delivery;
  // Passed along for editing, signing and paying, so that the next screen replaces this one. The
  // invoice form and the signing records are opened without it.
  const inItsPlace = { replace: true };
  switch (kind) {
    case 'audit':
      return auditDelivery(delivery, isStillAsRead);
    case 'auditBack':
      return unauditDelivery(delivery);
    case 'del':
      return deleteDelivery(delivery);
    case 'received':
      return receive(opened, isStillAsRead);
    case 'print':
      await printDeliveries([delivery]);
      break;
    case 'edit':
      await open(`corpPages/newDeliverOrder.html?deliveryNo=${cDeliveryNo}`, {}, inItsPlace);
      break;
    case 'addInvoice':
      // The invoice gets the delivery with its true prices, not the one the user sees. `satisfies
      // Unmasked` lets the compiler object if the masked one is put here.
      await open(`corpPages/electronicInvoice.html?cOrderNo=${cOrderNo}&cDeliveryNo=${cDeliveryNo}`, {
        delivery: realDelivery satisfies Unmasked,
      });
      break;
    case 'signIn':
      await open(`pages/reviceOrder.html?deliveryNo=${cDeliveryNo}`, {}, inItsPlace);
      break;
    case 'signInOrder':
      await open(`pages/signInOrders.html?deliveryNo=${cDeliveryNo}&orgId=${salesOrgId}`);
      break;
    case 'loadInvoice':
      await showInvoice(delivery);
      break;
    case 'toPay':
      // The flag is true for the company's own side and also for somebody acting on behalf of a
      // customer.
      await payDelivery(delivery, side !== 'customer', inItsPlace);
  }
  return undefined;
}
