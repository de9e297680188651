/*
 * Records which carrier takes a delivery or a return, and tells how a parcel is getting on. Both
 * modify endpoints find the stored document and pass it to writeInto, which changes it in place.
 * Tracking reads the same fields back and composes its events from the delivery, without asking a
 * carrier.
 */
import { router } from '../../app/router';
import type { Delivery } from '../../records/delivery';
import type { Logistics, Tracking } from '../../records/logistics';
import type { SaleReturn } from '../../records/saleReturn';
import { checkRight } from '../asker';
import { now } from '../dates';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { carriers, findDelivery } from './deliveries';
import { findReturn } from './returns';

export const seed = () => ({});

/** Notes with whom goods travel. */
function writeInto(document: Logistics, written: Logistics): void {
  // The id may arrive as text, hence Number. A missing id becomes NaN, matches no carrier and is
  // refused before anything is written.
  const carrier = carriers.find(({ id }) => id === Number(written.iLogisticWayId));
  if (!carrier) throw refuse('请选择物流公司');
  const { cLogisticsBillNo, cLogisticsUserName, cLogisticsUserPhone, cLogisticsCarNum } = written;
  // Copies just the transport fields, so other changes in the submitted document are ignored. A
  // field left out of the request overwrites the stored one with undefined.
  Object.assign(document, {
    iLogisticWayId: carrier.id,
    oCorpLogistics: carrier,
    cLogisticsBillNo,
    cLogisticsUserName,
    cLogisticsUserPhone,
    cLogisticsCarNum,
  });
}

/** What the carrier says of a parcel, the latest first. */
function eventsOf({ cReceiveAddress = '', cReceiver = '', oDeliveryStatuse, dSendDate }: Delivery): Tracking['data'] {
  // A delivery without a sending date gets the present time, so its events move along with each
  // request.
  const sent = dSendDate ?? now();
  const arrived = oDeliveryStatuse.cCode === 'DELIVERED';
  return [
    ...(arrived ? [{ context: `已签收，签收人：${cReceiver}`, time: oDeliveryStatuse.dCreated }] : []),
    { context: `已离开杭州转运中心，发往${cReceiveAddress}`, time: sent },
    { context: '杭州下沙中心仓已揽收', time: sent },
  ];
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_BASE_GETCORPRATIONLOGISTICSLIST, () =>
    carriers.map(({ id, cFullName }) => ({ id, fullName: cFullName })),
  ),

  post(router.HTTP_DELIVERY_MODIFYLOGISTICS, (call: Call<{ delivery: Delivery }>) => {
    const { delivery } = call.body;
    checkRight(call.asker, 'manager', 'deliveryOrderEdit');
    writeInto(findDelivery(call, delivery.cDeliveryNo), delivery);
  }),

  post(router.HTTP_SALERETURN_MODIFYLOGISTICS, (call: Call<{ saleReturn: SaleReturn }>) => {
    const { saleReturn } = call.body;
    const stored = findReturn(call, saleReturn.cSaleReturnNo);
    checkRight(call.asker, 'buyer');
    // A return can get its carrier in these two states; afterwards the details are fixed.
    if (!['CONFIRMSALERETURNORDER', 'SALERETURNING'].includes(stored.cSaleReturnStatus)) {
      throw refuse('退货单状态已变化，请刷新后重试');
    }
    writeInto(stored, saleReturn);
  }),

  post(router.HTTP_DELIVERY_GETLOGISTICSBYDELIVERYNO, (call: Call<{ delivery: Delivery }>) => {
    const delivery = findDelivery(call, call.body.delivery.cDeliveryNo);
    const { iLogisticWayId, oCorpLogistics, cLogisticsBillNo } = delivery;
    const { cLogisticsUserName, cLogisticsUserPhone, cLogisticsCarNum, oDeliveryStatuse } = delivery;
    // The status date is the time of receipt just while the status is DELIVERED; in other states
    // it would date something else.
    const tackTime = oDeliveryStatuse.cCode === 'DELIVERED' ? oDeliveryStatuse.dCreated : undefined;
    return {
      iLogisticWayId,
      oCorpLogistics,
      cLogisticsBillNo,
      cLogisticsUserName,
      cLogisticsUserPhone,
      cLogisticsCarNum,
      tackTime,
    };
  }),

  // Whoever knows a waybill may follow it, as at the carrier's own counter.
  get(router.HTTP_DELIVERY_GETLOGISTICINFO, ({ world, query }): Tracking => {
    const { cLogisticsBillNo, iCorprationLogisticsId } = query;
    // The carrier must match as well as the number. Without the check for an empty number, a
    // request lacking one would match a delivery that has no waybill yet, since undefined equals
    // undefined.
    const parcel = world.deliveries.find(
      (delivery) =>
        !!cLogisticsBillNo &&
        delivery.cLogisticsBillNo === cLogisticsBillNo &&
        delivery.iLogisticWayId === Number(iCorprationLogisticsId),
    );
    // An unknown parcel is answered in the form of a tracking reply with empty data, not refused.
    if (!parcel) return { status: 201, message: '快递公司参数异常：单号不存在或者已经过期', data: [] };
    return { nu: cLogisticsBillNo, state: parcel.cStatusCode === 'DELIVERED' ? 3 : 0, data: eventsOf(parcel) };
  }),
];
