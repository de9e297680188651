import { FloatCalc, sum } from '../../records/decimal';
import type { Delivery, DeliveryDetail } from '../../records/delivery';
import type { World } from '../world';
import type { StoredNote } from './receivingNotes';

export const notesOf = ({ receivingNotes }: World, { cDeliveryNo }: Delivery): StoredNote[] =>
  receivingNotes.filter(({ deliveryNo }) => deliveryNo === cDeliveryNo);

/** How much of a delivery's line these notes take. */
const receivedWith = (notes: StoredNote[], { id }: DeliveryDetail): number =>
  sum(
    notes
      .flatMap(({ receivingNoteDetails }) => receivingNoteDetails)
      .filter(({ deliveryDetailId }) => deliveryDetailId === id)
      .map(({ receiveQuantity }) => receiveQuantity),
  );

/** How much of a delivery's line may still be received with a note. */
export function receivable(world: World, delivery: Delivery, line: DeliveryDetail, note?: StoredNote): number {
  const others = notesOf(world, delivery).filter((one) => one !== note);
  return Number(FloatCalc.sub(line.iSendQuantity, receivedWith(others, line)));
}

/** Whether all of a delivery has arrived, by its audited notes. */
export function isReceived(world: World, delivery: Delivery): boolean {
  const audited = notesOf(world, delivery).filter(({ statusCode }) => statusCode !== 'NOTCONFIRM');
  return delivery.oDeliveryDetails.every((line) => receivedWith(audited, line) >= Number(line.iSendQuantity));
}
