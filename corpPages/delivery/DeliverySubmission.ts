import { fetchRows } from '../../app/query';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { Delivery } from '../../records/delivery';
import { busy, showError, texts } from '../../services/ui';
import { type DeliveryDraft, type ServerAmounts, takeAmounts } from './deliveryAmounts';
import { toSend } from './deliveryDraft';

const t = texts('corpPages', 'deliverySubmission');

/** The way of a delivery to the server. Goods are never sent twice. */
export class DeliverySubmission {
  /** The answer to a new delivery got lost: the server may have it. */
  private isInDoubt = false;

  /** Has the server work out what the goods come to. Answers nothing when that failed and the user has been told. */
  readonly price = async (written: DeliveryDraft): Promise<DeliveryDraft | undefined> => {
    const draft = await this.known(written);
    if (!draft) return undefined;
    const reply = await rest.postData<ServerAmounts>({
      url: router.HTTP_DELIVERY_GETDELIVERYMONEY,
      params: { datatype: 'json', delivery: toSend(draft) },
      isRead: true,
      error: showError,
    });
    return reply && takeAmounts(draft, reply.data);
  };

  /** Answers whether the server has taken it; if not, the user has been told. */
  async send(written: DeliveryDraft): Promise<boolean> {
    const draft = await busy(this.known(written), this.isInDoubt ? t('正在确认发货单是否已保存') : undefined);
    if (!draft) return false;
    const isNew = !draft.delivery.cDeliveryNo;
    const reply = await rest.postData({
      url: isNew ? router.HTTP_DELIVERY_SUBMIT : router.HTTP_DELIVERY_MODIFY,
      params: { delivery: toSend(draft) },
      showPreloader: true,
      error: showError,
      netError: () => {
        this.isInDoubt ||= isNew;
      },
    });
    return !!reply;
  }

  /** What has been changed since the server took a new delivery is a change of that one. */
  private async known(draft: DeliveryDraft): Promise<DeliveryDraft | undefined> {
    if (!this.isInDoubt || draft.delivery.cDeliveryNo) return draft;
    const saved = await findSaved(draft.delivery);
    if (saved === undefined) return undefined;
    return saved ? { ...draft, delivery: inPlaceOf(saved, draft.delivery) } : draft;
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
