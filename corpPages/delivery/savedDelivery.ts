import type { Delivery } from '../../records/delivery';
import { numberIn } from '../../records/quantityPair';
import { filesWithIdsOf, linesWithIdsOf, withIdOf } from '../../services/documents/storedIds';

/** What the server may have made of a new delivery whose answer got lost. */
export interface SavedDelivery {
  delivery: Delivery;
  /** It can be no other one. */
  isSure: boolean;
}

/** Lines of which nothing is sent are none. */
const goodsOf = ({ oDeliveryDetails }: Delivery): string =>
  oDeliveryDetails
    .filter(({ iSendQuantity }) => numberIn(iSendQuantity) > 0)
    .map(({ iSKUId, iSendQuantity }) => `${iSKUId}:${numberIn(iSendQuantity)}`)
    .sort()
    .join();

/**
 * Recognises it among deliveries of the same order, by the keys of its lines. Where the server doesn't keep those, it is
 * the one with the same goods. `areNew`: the order hadn't any of them before.
 */
export function recognise(sent: Delivery, stored: Delivery[], areNew: boolean): SavedDelivery | undefined {
  const keys = new Set(sent.oDeliveryDetails.map(({ idKey }) => idKey));
  const own = stored.find(({ oDeliveryDetails }) => oDeliveryDetails.some(({ idKey }) => keys.has(idKey)));
  if (own) return { delivery: own, isSure: true };
  const alike = stored.find((one) => goodsOf(one) === goodsOf(sent));
  return alike && { delivery: alike, isSure: areNew && !alike.oDeliveryDetails.some(({ idKey }) => idKey) };
}

/** The delivery as it is written now, as a change of the one that the server has. */
export const inPlaceOf = (saved: Delivery, written: Delivery): Delivery => ({
  ...withIdOf(saved, written),
  cDeliveryNo: saved.cDeliveryNo,
  oAttachments: filesWithIdsOf(saved, written),
  oDeliveryDetails: linesWithIdsOf(saved.oDeliveryDetails, written.oDeliveryDetails),
});
