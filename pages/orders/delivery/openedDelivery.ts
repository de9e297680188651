import { option, unitOption } from '../../../app/options';
import { ownRights, sideInUse } from '../../../app/session';
import type { OrderDefinitions } from '../../../records/defines';
import type { Delivery, DeliveryFlags } from '../../../records/delivery';
import type { Shown, Unmasked } from '../../../records/shown';
import { openLines } from '../detail/openedOrder';

/** A delivery as it was opened, and who reads it. */
export class OpenedDelivery {
  readonly side = sideInUse();
  readonly rights = ownRights();
  readonly hasStocks = !!option('OPENSTOCK');

  /** As the user may see it. */
  readonly delivery: Shown<Delivery>;

  constructor(
    delivery: Shown<Delivery>,
    /** With its true prices. */
    readonly realDelivery: Unmasked<Delivery>,
    readonly definitions: OrderDefinitions,
    /** What can be done with it now. */
    readonly flags: DeliveryFlags = { id: delivery.id },
  ) {
    this.delivery = { ...delivery, oDeliveryDetails: openLines(delivery.oDeliveryDetails) };
  }

  /** Goods are received line by line, with notes. */
  get hasNotes(): boolean {
    return unitOption(this.delivery.bizId, 'RECEIVINGNOTE') === true;
  }
}
