/*
 * Offers the form of a new delivery, prices it while it is being filled in, and stores it when it
 * is sent. Submitting and modifying both go through write, which has linesOf check the quantities
 * and moneyOf the rebates before it touches the stored delivery. All limits are measured against
 * the other deliveries only, so that a delivery being changed doesn't count against itself. What
 * the client sends decides quantities, remarks and the like, while prices, totals and status come
 * from the server.
 */
import { router } from '../../app/router';
import { sum } from '../../records/decimal';
import type { Delivery, DeliveryDetail } from '../../records/delivery';
import type { Order } from '../../records/order';
import type { RebateField } from '../../records/rebate';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { keepFiles } from '../tenant/files';
import type { World } from '../world';
import { amountsOf, carriers, newDelivery, sumsLeft, toLines } from './deliveries';
import { create, deliveryFor, modify } from './deliveryActions';
import { orderFor } from './orderActions';
import { findOrder } from './orderStore';
import { leftOf } from './sentQuantities';

export const seed = () => ({});

/**
 * The body is what the client sent, and its type is not checked at run time, hence the conversions
 * and the checks for undefined and NaN below.
 */
type Sent = Call<{ delivery: Delivery }>;

/** The deliveries besides the one that is written. */
const othersOf = ({ deliveries }: World, { cDeliveryNo }: Delivery): Delivery[] =>
  deliveries.filter((delivery) => delivery.cDeliveryNo !== cDeliveryNo);

/** Its memo and the remark of each line are named, be they empty. */
function checkRemarks({ oShippingMemo, oDeliveryDetails }: Delivery): void {
  const remarks = [oShippingMemo, ...oDeliveryDetails].map((one) => one?.cRemark);
  if (remarks.includes(undefined)) throw refuse('数据不合法！', 998);
}

/** What is written of the order's lines, if there is as much left of them. */
function linesOf(call: Sent, order: Order, id: number): DeliveryDetail[] {
  const { delivery } = call.body;
  checkRemarks(delivery);
  // A shallow copy of the world without the delivery being written, so that leftOf gives its own
  // quantity back. The real list isn't changed. A new delivery has no number yet, so there all
  // stored ones count.
  const world = { ...call.world, deliveries: othersOf(call.world, delivery) };
  const written = new Map(delivery.oDeliveryDetails.map((line) => [line.iOrderDetailId, line]));
  // Goes by the order's lines, so one that isn't written counts as 0. A written line that the
  // order doesn't have is dropped by toLines.
  for (const line of order.oOrderDetails) {
    const quantity = Number(written.get(line.id)?.iSendQuantity ?? 0);
    const left = leftOf(world, order, line);
    // Put this way round it catches NaN too, which neither a test for less than 0 nor the next
    // comparison would.
    if (!(quantity >= 0)) throw refuse('数据不合法！', 998);
    if (quantity > left) throw refuse(`${line.cProductName}最多还可发货${left}${line.cProductUnitName ?? ''}`);
  }
  const quantities = new Map([...written].map(([lineId, { iSendQuantity }]) => [lineId, iSendQuantity]));
  return toLines(order, quantities, id).map((line) => {
    // Can't miss, as toLines only returns lines whose quantity came from this same map.
    const sent = written.get(line.iOrderDetailId)!;
    const { idKey, cRemark, iStockId, oDeliveryDetailDefine } = sent;
    const stock = call.world.masterData.warehouses.find((one) => one.id === Number(iStockId));
    // A line may do without a warehouse, but one that is named must exist.
    if (iStockId && !stock) throw refuse('仓库不存在');
    const oStock = stock && { id: stock.id, cName: stock.name };
    // Later entries win: the server's line replaces the client's prices, quantities and goods, and
    // then the few fields that are the writer's own are put back.
    return { ...sent, ...line, idKey, cRemark, oDeliveryDetailDefine, iStockId: stock?.id, oStock };
  });
}

/** The amounts as they are written, if the order has as much left. */
function moneyOf(call: Sent, order: Order, lines: DeliveryDetail[]) {
  const { delivery } = call.body;
  const left = sumsLeft(order, othersOf(call.world, delivery));
  const { fRebateToOrderMoney = 0, fRebateToCashMoney = 0, fReight = 0 } = delivery;
  // Where the supplier hasn't opened freight, whatever the client names for it counts as 0.
  const hasFreight = !!call.world.tenant.unitOptions[delivery.bizId ?? 0]?.OPENFREIGHT;
  const wanted = {
    fRebateToOrderMoney: Number(fRebateToOrderMoney),
    fRebateToCashMoney: Number(fRebateToCashMoney),
    fReight: hasFreight ? Number(fReight) : 0,
  };
  if (!Object.values(wanted).every((amount) => amount >= 0)) throw refuse('数据不合法！', 998);
  const amounts = amountsOf(lines, wanted);
  // amountsOf has cut the rebates to the worth of the goods, so comparing with its result refuses
  // a rebate that is too large instead of cutting it in silence. With goods for 50 a rebate of 60
  // is refused, even if the order has 60 left.
  const isTooMuch = (field: RebateField) => wanted[field] > Math.min(left[field], amounts[field]);
  if (isTooMuch('fRebateToOrderMoney')) throw refuse('整单返利金额超过订单未发货的返利');
  if (isTooMuch('fRebateToCashMoney')) throw refuse('抵现返利金额超过订单未发货的返利');
  return amounts;
}

/** Takes over what the manager has written, except for what the server alone decides. */
function write(call: Sent, stored: Delivery, order: Order): void {
  const { delivery } = call.body;
  const oDeliveryDetails = linesOf(call, order, stored.id);
  const carrier = carriers.find(({ id }) => id === Number(delivery.iLogisticWayId));
  if (delivery.iLogisticWayId && !carrier) throw refuse('物流公司不存在');
  const { id, cDeliveryNo, cOrderNo, cStatusCode, oDeliveryStatuse, dCreated, iAgentId, oAgent, bizId } = stored;
  // The arguments are worked out before anything is assigned, so a refusal by moneyOf leaves the
  // stored delivery as it was. Here too later entries win: the client's fields come first, then
  // the identity and status that stored already had, then what the server works out.
  Object.assign(stored, {
    ...delivery,
    ...{ id, cDeliveryNo, cOrderNo, cStatusCode, oDeliveryStatuse, dCreated, iAgentId, oAgent, bizId },
    iLogisticWayId: carrier?.id,
    oCorpLogistics: carrier,
    ...moneyOf(call, order, oDeliveryDetails),
    oAttachments: keepFiles(call.world, 'delivery', delivery.oAttachments),
    oDeliveryDetails,
  });
}

/** The goods of a new delivery are named in their SKUs only. */
function toNewLine(line: DeliveryDetail) {
  const { id, idKey, bizProductId, cProductName, cProductCode, cProductImgUrl, ...unnamed } = line;
  const { cProductUnitName, cProductAuxUnitName, cSpecDescription, ...rest } = unnamed;
  return rest;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_DELIVERY_CREATE, (call) => {
    const { world } = call;
    const order = orderFor(call, call.query.cOrderNo, create);
    const left = new Map(order.oOrderDetails.map((line) => [line.id, leftOf(world, order, line)]));
    // Id and number are left out because nothing is stored yet: another delivery may have taken
    // them by the time this one is submitted.
    const { id, cDeliveryNo, ...delivery } = newDelivery(world.deliveries, order, left);
    return {
      ...delivery,
      oOrder: order,
      oDeliveryDetails: delivery.oDeliveryDetails.map((line) => ({
        ...toNewLine(line),
        // Other deliveries may still wait to be audited: what they take can't be sent once more.
        afterQuantity: Number(line.iQuantity) - left.get(line.iOrderDetailId)!,
      })),
    };
  }),

  post(router.HTTP_DELIVERY_GETDELIVERYMONEY, (call: Sent) => {
    const { delivery } = call.body;
    const order = findOrder(call, delivery.cOrderNo);
    // The lines are only summed and not kept, so 0 will do as the delivery's id.
    const fTotalMoney = sum(linesOf(call, order, 0).map(({ fSalePayMoney }) => fSalePayMoney));
    const { fRebateToOrderMoney, fRebateToCashMoney } = sumsLeft(order, othersOf(call.world, delivery));
    return { fTotalMoney, fRebateToOrderMoney, fRebateToCashMoney };
  }),

  post(router.HTTP_DELIVERY_SUBMIT, (call: Sent) => {
    const { world, body } = call;
    const order = orderFor(call, body.delivery.cOrderNo, create);
    // The empty map gives a delivery without lines, for its id, number and head alone. write fills
    // in the rest.
    const delivery = newDelivery(world.deliveries, order, new Map());
    write(call, delivery, order);
    // Added only once write has passed, so a refused delivery leaves no trace in the list.
    world.deliveries.push(delivery);
  }),

  post(router.HTTP_DELIVERY_MODIFY, (call: Sent) => {
    const stored = deliveryFor(call, call.body.delivery.cDeliveryNo, modify);
    // The order is the one the stored delivery belongs to, whatever order number the body names.
    write(call, stored, findOrder(call, stored.cOrderNo));
  }),
];
