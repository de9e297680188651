import type { Logistics } from '../../records/logistics';

/** Something is known of how the goods travel: their way can be followed. */
export const isTracked = (way: Logistics): boolean =>
  [
    way.iLogisticWayId,
    way.cLogisticsBillNo,
    way.cLogisticsUserName,
    way.cLogisticsUserPhone,
    way.cLogisticsCarNum,
  ].some(Boolean);

/** Where the way of goods is followed. `tickTime`: when they arrived, or how far they are. */
export function trackingPage(
  {
    cLogisticsBillNo,
    oCorpLogistics,
    iLogisticWayId,
    cLogisticsUserPhone,
    cLogisticsUserName,
    cLogisticsCarNum,
  }: Logistics,
  tickTime = '',
): string {
  const query = new URLSearchParams({
    billNo: cLogisticsBillNo ?? '',
    logisticName: oCorpLogistics?.cFullName ?? '',
    wayId: String(iLogisticWayId ?? ''),
    phone: cLogisticsUserPhone ?? '',
    name: cLogisticsUserName ?? '',
    cartNum: cLogisticsCarNum ?? '',
    tickTime,
  });
  return `pages/logisticsInfo.html?${query}`;
}
