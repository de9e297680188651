/*
 * Decides what may be done with a delivery in its present state, and moves it from one state to
 * the next. The flags from flagsOf are both sent to the client for its buttons and checked again
 * by deliveryFor, so what is shown and what is allowed follow the same conditions. An endpoint
 * first gets its delivery through deliveryFor with a rule, then changes it, mostly through
 * advance, which brings the order up to date as well. The path is NOTDELIVER, DELIVERING,
 * DELIVERED, with a way back from DELIVERING only.
 */
import { router } from '../../app/router';
import type { Delivery, DeliveryFlags } from '../../records/delivery';
import { checkRight, type Side } from '../asker';
import { now } from '../dates';
import { type Call, type Endpoint, post, refuse } from '../endpoints';
import { moneyOf } from '../payments/ledger';
import { customersOf } from '../people/customers';
import type { World } from '../world';
import { findDelivery, newDelivery, reachDelivery } from './deliveries';
import { orderFor, settle } from './orderActions';
import { findOrder } from './orderStore';
import { notesOf, receivable } from './receivedQuantities';
import { leftOf } from './sentQuantities';

export const seed = () => ({});

/** What may be done with a delivery as it stands. */
function flagsOf(world: World, delivery: Delivery): DeliveryFlags {
  const { id, cStatusCode, cDeliveryNo, cSettVoucherType, bizId = 0, oDeliveryDetails } = delivery;
  const isWaiting = cStatusCode === 'NOTDELIVER';
  const isOnItsWay = cStatusCode === 'DELIVERING';
  // An option of the delivery's supplier. With it goods are received by notes, perhaps in parts,
  // and without it the buyer takes the whole delivery at once.
  const hasNotes = !!world.tenant.unitOptions[bizId]?.RECEIVINGNOTE;
  const isLeft = oDeliveryDetails.some((line) => receivable(world, delivery, line) > 0);
  // Receiving and taking exclude each other through hasNotes. An audit can be taken back only
  // while no receiving note exists, as a note would otherwise belong to a delivery that was never
  // sent.
  return {
    id,
    isShowDeletedBtn: isWaiting,
    isShowConfirmBtn: isWaiting,
    isShowModifyBtn: isWaiting,
    isShowUnConfirmBtn: isOnItsWay && notesOf(world, delivery).length === 0,
    isShowReceiveBtn: isOnItsWay && hasNotes && isLeft,
    isShowTakeDeliveryBtn: isOnItsWay && !hasNotes,
    isShowOpenInvoiceBtn: !isWaiting && !delivery.invoiceSerialNo,
    isShowPayBtn: !isWaiting && cSettVoucherType === 'SHIPPING' && moneyOf(world, cDeliveryNo).unpaid > 0,
  };
}

/**
 * What an action demands: the asker's side, his right where one is named, and a flag that is set
 * at this moment.
 */
interface Rule {
  /** Absent where the side alone decides. */
  right?: string;
  flag: keyof DeliveryFlags;
  by: Side;
}

export const modify: Rule = { right: 'deliveryOrderEdit', flag: 'isShowModifyBtn', by: 'manager' };
export const invoice: Rule = { right: 'deliveryOpenInvoice', flag: 'isShowOpenInvoiceBtn', by: 'manager' };
const audit: Rule = { right: 'deliveryAuditing', flag: 'isShowConfirmBtn', by: 'manager' };
const unaudit: Rule = { right: 'deliveryBackConfirm', flag: 'isShowUnConfirmBtn', by: 'manager' };
const remove: Rule = { right: 'invoiceDel', flag: 'isShowDeletedBtn', by: 'manager' };
/**
 * Without a right, any asker on the buyer's side will do, as long as the delivery is on its way
 * and its supplier doesn't use receiving notes.
 */
const take: Rule = { flag: 'isShowTakeDeliveryBtn', by: 'buyer' };

/** Sending what is left of an order. */
export const create = { right: 'createDeliveryOrder', flag: 'isShowCreateDeliveryBtn', by: 'manager' } as const;

/** The delivery that is asked for, if the asker may do this with it now. */
export function deliveryFor(
  call: Pick<Call, 'world' | 'asker'>,
  deliveryNo: unknown,
  { right, flag, by }: Rule,
): Delivery {
  const delivery = findDelivery(call, deliveryNo);
  // Rights come before the state, so an asker without the right is told so and doesn't learn how
  // the delivery stands.
  checkRight(call.asker, by, right);
  if (!flagsOf(call.world, delivery)[flag]) throw refuse(`发货单${delivery.oDeliveryStatuse.cName}，不能进行此操作`);
  return delivery;
}

/** Notes how far a delivery has come, and its order with it. */
export function advance(
  call: Pick<Call, 'world' | 'asker'>,
  delivery: Delivery,
  status: Delivery['cStatusCode'],
): void {
  reachDelivery(delivery, status);
  const order = findOrder(call, delivery.cOrderNo);
  // With several deliveries the order keeps the date of the one sent last.
  if (status === 'DELIVERING') order.dDeliveryDate = now();
  // Runs after each move, forward or back, and once the delivery has its new status.
  settle(call, order, '已弃审');
}

export const endpoints: Endpoint[] = [
  post(router.HTTP_DELIVERY_GETSHOWBTNLIST, (call: Call<{ ids: number[] }>) => {
    // Ids that are unknown or belong to other customers are passed over without a refusal, so the
    // answer may be shorter than the list asked for. It comes in the order of the store.
    const agentIds = customersOf(call).map(({ agentId }) => agentId);
    return call.world.deliveries
      .filter(({ id, iAgentId }) => call.body.ids.includes(id) && agentIds.includes(iAgentId))
      .map((delivery) => flagsOf(call.world, delivery));
  }),

  post(router.HTTP_DELIVERY_CONFIRM, (call: Call<{ cDeliveryNos: string[] }>) => {
    // All are checked before the first is changed, so one refusal leaves the whole batch as it
    // was.
    const deliveries = call.body.cDeliveryNos.map((deliveryNo) => deliveryFor(call, deliveryNo, audit));
    for (const delivery of deliveries) advance(call, delivery, 'DELIVERING');
  }),

  post(router.HTTP_DELIVERY_BACK, (call: Call<{ cDeliveryNo: string }>) =>
    advance(call, deliveryFor(call, call.body.cDeliveryNo, unaudit), 'NOTDELIVER'),
  ),

  post(router.HTTP_DELIVERY_DEL, (call: Call<{ cDeliveryNo: string }>) => {
    const { deliveries } = call.world;
    // The position is found by identity, so deliveryFor must hand out the stored object itself.
    // For a copy indexOf would give -1, and splice would then remove the last delivery.
    deliveries.splice(deliveries.indexOf(deliveryFor(call, call.body.cDeliveryNo, remove)), 1);
  }),

  post(router.HTTP_DELIVERY_TACK, (call: Call<{ deliveryNo: string; deliveryStockId?: number }>) => {
    const delivery = deliveryFor(call, call.body.deliveryNo, take);
    delivery.deliveryStockId = call.body.deliveryStockId;
    advance(call, delivery, 'DELIVERED');
  }),

  // Sends at once all that is left of these orders.
  post(router.HTTP_DELIVERY_BATCHDELIVERY, (call: Call<{ orderNos: string[] }>) => {
    const { world } = call;
    // As with auditing, each order must pass before anything is sent.
    const orders = call.body.orderNos.map((orderNo) => orderFor(call, orderNo, create));
    for (const order of orders) {
      const quantities = new Map(order.oOrderDetails.map((line) => [line.id, leftOf(world, order, line)]));
      const delivery = newDelivery(world.deliveries, order, quantities);
      // Stored before the next round, so that the next delivery gets an id and number of its own,
      // and before advance, which settles the order.
      world.deliveries.push(delivery);
      advance(call, delivery, 'DELIVERING');
    }
    return { success: orders.map(({ cOrderNo }) => cOrderNo), responseWrappers: [] };
  }),
];
