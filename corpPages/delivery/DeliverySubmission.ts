import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { pricesHidden } from '../../app/session';
import type { Delivery } from '../../records/delivery';
import { numberIn } from '../../records/quantityPair';
import { changeTaken, tellSaved, wantsAnother } from '../../services/documents/DocumentSaving';
import { fetchDelivery } from '../../services/documents/deliveryRequests';
import { OneTimePost } from '../../services/documents/OneTimePost';
import { busy, ignoreSecondTap, showError, texts, toast } from '../../services/ui';
import { type DeliveryDraft, limitOf, type ServerAmounts, takeAmounts } from './deliveryAmounts';
import { toSend } from './deliveryDraft';
import { inPlaceOf, recognise, type SavedDelivery } from './savedDelivery';

const t = texts('corpPages', 'deliverySubmission');

/**
 * Whether the server has put other rebates in the place of those that the manager had lowered, be it before he saved the
 * delivery: only the first price of a saved one says how much is left.
 */
export const hasLostRebates = (before: DeliveryDraft, after: DeliveryDraft): boolean =>
  !pricesHidden() &&
  (['fRebateToOrderMoney', 'fRebateToCashMoney'] as const).some((rebate) => {
    const own = numberIn(before.delivery[rebate]);
    const hasMore = !!before.delivery.cDeliveryNo && after.left[rebate] > before.left[rebate];
    return (hasMore || own < limitOf(before, rebate)) && own !== numberIn(after.delivery[rebate]);
  });

/** The numbers of an order's deliveries; nothing when there is no answer. Who waits for it is told why. */
async function fetchNumbers(cOrderNo: string, isAwaited: boolean): Promise<string[] | undefined> {
  const reply = await rest.getJSON<{ data?: Delivery[] } | null>({
    url: router.HTTP_DELIVERY_GETDELIVERYLISTBYORDER,
    params: { cOrderNo, pageSize: 999 },
    isAwaited,
    error: isAwaited ? showError : () => {},
  });
  return reply && (reply.data?.data ?? []).map(({ cDeliveryNo }) => cDeliveryNo);
}

/** The way of a delivery to the server. Goods are never sent twice. */
export class DeliverySubmission {
  private readonly post = new OneTimePost();
  /** The deliveries that the order of a new one had before; nothing when that isn't known. */
  private earlier?: string[];
  /** A new one as it was sent, in JSON. */
  private sent = '';
  /** What the server has made of it, though its answer got lost. */
  private saved?: SavedDelivery;

  constructor({ cDeliveryNo, cOrderNo }: Delivery) {
    if (!cDeliveryNo) void this.noteEarlier(cOrderNo);
  }

  private async noteEarlier(cOrderNo: string) {
    const numbers = await fetchNumbers(cOrderNo, false);
    // Later the new one may be among them.
    if (!this.sent) this.earlier = numbers;
  }

  /** Has the server work out what the goods come to. Answers nothing when that failed and the user has been told. */
  readonly price = async (
    draft: DeliveryDraft,
    _changes: unknown,
    signal: AbortSignal,
  ): Promise<DeliveryDraft | undefined> => {
    const saved = await this.findSaved();
    if (saved === undefined) return undefined;
    const delivery = saved ? inPlaceOf(saved.delivery, draft.delivery) : draft.delivery;
    const reply = await rest.postData<ServerAmounts>({
      url: router.HTTP_DELIVERY_GETDELIVERYMONEY,
      params: { datatype: 'json', delivery: toSend({ ...draft, delivery }) },
      isRead: true,
      error: showError,
      signal,
    });
    if (!reply) return undefined;
    const priced = takeAmounts(draft, reply.data);
    if (hasLostRebates(draft, priced)) {
      toast(t('返利金额已重新计算，请核对'), 'tips');
      ignoreSecondTap();
    }
    return priced;
  };

  /** Answers whether the user is done with it: he has been told how it went. */
  async send(draft: DeliveryDraft): Promise<boolean> {
    const found = this.post.mayBeDone ? await busy(this.findSaved(), t('正在确认发货单是否已保存')) : null;
    if (found === undefined) return false;
    const delivery = toSend(draft);
    const text = JSON.stringify(delivery);
    if (found?.isSure) {
      if (text === this.sent) return tellSaved();
      this.sent = '';
      const { cDeliveryNo } = found.delivery;
      const reading = { url: router.HTTP_DELIVERY_LOAD, params: { cDeliveryNo } };
      return changeTaken(cDeliveryNo, reading, router.HTTP_DELIVERY_MODIFY, (stored: Delivery) => ({
        delivery: toSend({ ...draft, delivery: inPlaceOf(stored, draft.delivery) }),
      }));
    }
    if (found) {
      const { cDeliveryNo: number, dCreated: createDate } = found.delivery;
      if (!(await wantsAnother({ number, createDate }, text !== this.sent))) return true;
    }
    this.sent = text;
    const params = { delivery };
    const reply = draft.delivery.cDeliveryNo
      ? await rest.postData({ url: router.HTTP_DELIVERY_MODIFY, params, showPreloader: true, error: showError })
      : await this.post.send(router.HTTP_DELIVERY_SUBMIT, params);
    return !!reply && tellSaved();
  }

  /** Answers with null when there is none, and with nothing when the server doesn't answer: the user has been told. */
  private async findSaved(): Promise<SavedDelivery | null | undefined> {
    if (this.saved) return this.saved;
    if (!this.post.mayBeDone) return null;
    const sent: Delivery = JSON.parse(this.sent);
    const numbers = await fetchNumbers(sent.cOrderNo, true);
    const later = numbers?.filter((number) => !this.earlier?.includes(number));
    const replies = later && (await Promise.all(later.map(fetchDelivery)));
    if (!replies || replies.includes(undefined)) return undefined;
    const deliveries = replies.flatMap((reply) => reply?.data ?? []);
    const found = recognise(sent, deliveries, !!this.earlier);
    if (found?.isSure) this.saved = found;
    return found ?? null;
  }
}
