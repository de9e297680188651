/*
 * Joins the draft of a delivery to the server's pricing. The base class is handed a function that
 * posts the draft in its sendable form and merges the amounts of the reply into it.
 */
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { PricedDocument } from '../../services/documents/PricedDocument';
import { showError } from '../../services/ui';
import { type DeliveryDraft, type ServerAmounts, takeAmounts } from './deliveryAmounts';
import { toSend } from './deliveryDraft';

/** Has the server work out what the goods of a delivery come to. */
async function price(draft: DeliveryDraft): Promise<DeliveryDraft | undefined> {
  const reply = await rest.postData<ServerAmounts>({
    url: router.HTTP_DELIVERY_GETDELIVERYMONEY,
    params: { datatype: 'json', delivery: toSend(draft) },
    isRead: true,
    error: showError,
  });
  // Without a reply nothing is merged, and the caller gets that empty reply instead of a draft.
  return reply && takeAmounts(draft, reply.data);
}

/** The delivery being written. */
export class DeliveryEditor extends PricedDocument<DeliveryDraft, 'quantities'> {
  constructor(draft: DeliveryDraft, update: () => void) {
    super(draft, price, update);
  }
}
