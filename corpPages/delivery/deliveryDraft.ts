import { getGUID } from '../../app/utils';
import type { OrderDefinitions } from '../../records/defines';
import type { Delivery, DeliveryDetail, WrittenDelivery } from '../../records/delivery';
import { numberIn } from '../../records/quantityPair';
import type { PricedDocument } from '../../services/documents/PricedDocument';
import { type DeliveryDraft, realMoney, takeAmounts } from './deliveryAmounts';
import { fillDefines } from './deliveryDefines';

/** The delivery being written, as all parts of the screen share it. */
export type DeliveryEditor = PricedDocument<DeliveryDraft, 'quantities'>;

/**
 * Makes a delivery ready to be written: each of its lines has a key, and no list is missing. The lines of a new one get
 * keys of their own in any case: by those of the order, all its deliveries would look the same.
 */
export function openDelivery(loaded: Delivery, definitions: OrderDefinitions, hasFreight: boolean): DeliveryDraft {
  const keyOf = ({ idKey }: DeliveryDetail) => (loaded.cDeliveryNo && idKey) || getGUID();
  const delivery = fillDefines(
    {
      ...loaded,
      iLogisticWayId: loaded.iLogisticWayId ?? loaded.oCorpLogistics?.id,
      oAttachments: loaded.oAttachments ?? [],
      oDeliveryDetails: loaded.oDeliveryDetails.map((line) => ({ ...line, idKey: keyOf(line) })),
    },
    definitions,
  );
  return takeAmounts({ delivery, hasFreight, left: { fRebateToOrderMoney: 0, fRebateToCashMoney: 0 } }, loaded);
}

/** What the goods of a line are called and how they look. Those of a new delivery say so in their SKU only. */
export function goodsOf(line: DeliveryDetail) {
  const { bizProductId, cName = '', cCode, imgUrl, oUnit } = line.oSKU?.oProduct ?? {};
  return {
    bizProductId: line.bizProductId ?? bizProductId,
    cProductName: line.cProductName ?? cName,
    cProductCode: line.cProductCode ?? cCode,
    cProductImgUrl: line.cProductImgUrl ?? imgUrl,
    cProductUnitName: line.cProductUnitName ?? oUnit?.cName ?? '',
    cSpecDescription: line.cSpecDescription || line.oSKU?.cSpecDescription,
  };
}

export function changeLine(
  { delivery }: DeliveryDraft,
  idKey: string | undefined,
  change: (line: DeliveryDetail) => DeliveryDetail,
): void {
  delivery.oDeliveryDetails = delivery.oDeliveryDetails.map((line) => (line.idKey === idKey ? change(line) : line));
}

/** The delivery as the server takes it. */
export function toSend(draft: DeliveryDraft): WrittenDelivery {
  const { oOrder, ...delivery } = draft.delivery as Delivery & { oOrder?: unknown };
  return {
    ...delivery,
    iLogisticWayName: delivery.oCorpLogistics?.cFullName ?? '',
    fRebateToOrderMoney: numberIn(delivery.fRebateToOrderMoney),
    fRebateToCashMoney: numberIn(delivery.fRebateToCashMoney),
    ...(draft.hasFreight && { fReight: numberIn(delivery.fReight) }),
    fRealMoney: realMoney(draft),
    oShippingMemo: { ...delivery.oShippingMemo, cRemark: delivery.oShippingMemo?.cRemark ?? '' },
    oDeliveryDetails: delivery.oDeliveryDetails.map(({ oSKU, oOrderDetail, ...line }) => ({
      ...line,
      iSendQuantity: numberIn(line.iSendQuantity),
      cRemark: line.cRemark ?? '',
    })),
  };
}
