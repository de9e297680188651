import { fetchRows } from '../../app/query';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { Delivery } from '../../records/delivery';
import { OneTimePost } from '../../services/documents/OneTimePost';
import { busy, showError, texts } from '../../services/ui';
import { type DeliveryDraft, type ServerAmounts, takeAmounts } from './deliveryAmounts';
import { toSend } from './deliveryDraft';

const t = texts('corpPages', 'deliverySubmission');

/** The way of a delivery to the server. Goods are never sent twice. */
export class DeliverySubmission {
  /** How a new delivery is sent. */
  private readonly post = new OneTimePost();

  /** Has the server work out what the goods come to. Answers nothing when that failed and the user has been told. */
  readonly price = async (
    written: DeliveryDraft,
    _changes: unknown,
    signal: AbortSignal,
  ): Promise<DeliveryDraft | undefined> => {
    const draft = await this.known(written);
    if (!draft) return undefined;
    const reply = await rest.postData<ServerAmounts>({
      url: router.HTTP_DELIVERY_GETDELIVERYMONEY,
      params: { datatype: 'json', delivery: toSend(draft) },
      isRead: true,
      error: showError,
      signal,
    });
    return reply && takeAmounts(draft, reply.data);
  };

  /** Answers whether the server has taken it; if not, the user has been told. */
  async send(written: DeliveryDraft): Promise<boolean> {
    const draft = await busy(this.known(written), this.post.mayBeDone ? t('正在确认发货单是否已保存') : undefined);
    if (!draft) return false;
    const params = { delivery: toSend(draft) };
    const reply = draft.delivery.cDeliveryNo
      ? await rest.postData({ url: router.HTTP_DELIVERY_MODIFY, params, showPreloader: true, error: showError })
      : await this.post.send(router.HTTP_DELIVERY_SUBMIT, params);
    return !!reply;
  }

  /** What has been changed since the server took a new delivery is a change of that one. */
  private async known(draft: DeliveryDraft): Promise<DeliveryDraft | undefined> {
    if (!this.post.mayBeDone || draft.delivery.cDeliveryNo) return draft;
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
  const rows = await fetchRows<Delivery>({
    url: router.HTTP_DELIVERY_GETDELIVERYLISTBYORDER,
    params: { cOrderNo },
  });
  // The list may come without their lines.
  const replies = await Promise.all(
    (rows ?? []).map(({ cDeliveryNo }) =>
      rest.getJSON<Delivery | null>({
        url: router.HTTP_DELIVERY_LOAD,
        params: { cDeliveryNo },
        isAwaited: true,
        error: showError,
      }),
    ),
  );
  if (!rows || replies.includes(undefined)) return undefined;
  const isSame = (delivery?: Delivery | null) => delivery?.oDeliveryDetails.some(({ idKey }) => keys.has(idKey));
  return replies.map((reply) => reply?.data).find(isSame) ?? null;
}
