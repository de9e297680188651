import { fetchRows } from '../../app/query';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { Delivery } from '../../records/delivery';
import { busy, showError, texts } from '../../services/ui';
import type { DeliveryDraft } from './deliveryAmounts';
import { toSend } from './deliveryDraft';

const t = texts('corpPages', 'deliverySubmission');

/** The way of a delivery to the server. Goods are never sent twice. */
export class DeliverySubmission {
  /** The answer to a new delivery got lost: the server may have it. */
  private isInDoubt = false;

  /** Answers whether the server has taken it; if not, the user has been told. */
  async send(draft: DeliveryDraft): Promise<boolean> {
    const saved = this.isInDoubt ? await busy(findSaved(draft.delivery), t('正在确认发货单是否已保存')) : null;
    if (saved === undefined) return false;
    // What has been changed since is a change of the one that the server has.
    const delivery = saved ? inPlaceOf(saved, draft.delivery) : draft.delivery;
    const reply = await rest.postData({
      url: delivery.cDeliveryNo ? router.HTTP_DELIVERY_MODIFY : router.HTTP_DELIVERY_SUBMIT,
      params: { delivery: toSend({ ...draft, delivery }) },
      showPreloader: true,
      error: showError,
      netError: () => {
        this.isInDoubt = !draft.delivery.cDeliveryNo;
      },
    });
    return !!reply;
  }
}

const inPlaceOf = (saved: Delivery, written: Delivery): Delivery => ({
  ...written,
  id: saved.id,
  cDeliveryNo: saved.cDeliveryNo,
  oDeliveryDetails: written.oDeliveryDetails.map((line) => ({
    ...line,
    id: saved.oDeliveryDetails.find(({ idKey }) => idKey === line.idKey)?.id ?? line.id,
  })),
});

/**
 * Looks for a new delivery among those of its order: its lines keep their keys. Answers with null when it isn't there,
 * and with nothing when the server doesn't answer: the user has been told.
 */
async function findSaved({ cOrderNo, oDeliveryDetails }: Delivery): Promise<Delivery | null | undefined> {
  const keys = new Set(oDeliveryDetails.map(({ idKey }) => idKey));
  const deliveries = await fetchRows<Delivery>({
    url: router.HTTP_DELIVERY_GETDELIVERYLISTBYORDER,
    params: { cOrderNo },
  });
  const isSame = (delivery: Delivery) => delivery.oDeliveryDetails.some(({ idKey }) => keys.has(idKey));
  return deliveries && (deliveries.find(isSame) ?? null);
}
